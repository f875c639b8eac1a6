/*
 * Registers the client's reflected types and brings the first scene to life. `LoadFirstScene` runs
 * `StartClient` itself, so the classes that a scene names are registered before one is read. It
 * then takes the packaged scene, or the built-in text if there is none, and checks it for the
 * components that the start waits on. Only a scene that passes is loaded into the current one.
 */
#include "client/startup/start_client.h"

#include "client/adapter/adapter_types.h"
#include "client/battle/battle_classes.h"
#include "client/config/game_path.h"
#include "client/developer/fps_logic.h"
#include "client/events/gm_command.h"
#include "client/mini_game/runner_classes.h"
#include "client/network/http/http_request.h"
#include "client/network/http/text_download.h"
#include "client/scenes/scene_classes.h"
#include "client/screen_types.h"
#include "client/scripting/lua_bridge.h"
#include "client/startup/sample_scene_launcher.h"
#include "client/startup/tabrine_main.h"
#include "engine/assets/object_template.h"
#include "engine/assets/packaged_resources.h"
#include "engine/engine_types.h"
#include "engine/scene/scene.h"
#include "protocol/protocol_types.h"
#include "reflection/access/reflection_util.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/loaders/loader_pool.h"
#include "resources/resource_types.h"
#include "zone/host/runtime/zone_host_types.h"

namespace QuarnCore::Client {
namespace {

// Used when no packaged "FirstScene" is found. It has to keep `TabrineMain`, `AssetMgr` and
// `LoaderPool` on objects below the outermost one, or the checks in `LoadFirstScene` refuse it.
constexpr std::string_view kPlainFirstScene = R"(
<object name="FirstScene">
  <object name="Resources">
    <component class="AssetMgr.AssetMgr"/>
    <component class="AssetMgr.LoaderPool"/>
    <component class="AssetMgr.HotUpdate.DownloadMgr"/>
    <component class="AssetMgr.HotUpdate.HotUpdateMgr"/>
  </object>
  <object name="TabrineMain"><component class="TabrineMain"/></object>
</object>)";

const Module& ShellTypes() {
  static const Module module{"Client.Shell",
                             {
                                 &TypeOf<TabrineMain>,
                                 &TypeOf<BuildParams>,
                                 &TypeOf<BattleData>,
                                 &TypeOf<GMCommand>,
                                 &TypeOf<SampleSceneLauncher>,
                                 &TypeOf<HttpRequest>,
                                 &TypeOf<FpsLogic>,
                                 &TypeOf<LuaBridge::QueltSimple>,
                                 &TypeOf<LuaBridge::QueltUpdate>,
                                 &TypeOf<GamePath::AppConfigMgr>,
                             }};
  return module;
}

// Without it the start would wait for ever. The scene's own object is not loaded, only what is below it.
template <class Component>
void RequireIn(const Engine::SceneObject& scene) {
  for (const Ref<Component>& component : scene.AllInTree<Component>()) {
    // One component on a lower object is enough. A component on the outermost object is passed
    // over, so a scene that has it only there ends in the error below.
    if (component->Owner().get() != &scene) return;
  }
  throw InvalidOperationError("The first scene has no object with a component " + TypeOf<Component>().FullName());
}

}  // namespace

void StartClient() {
  // The list holds functions, not modules: each is called at its turn, when the types of those
  // above it have been registered.
  for (const auto types : {
           &Tabrine::Core::ProtocolTypes,  //
           &Game3D::Host::ZoneHostTypes,   //
           &Engine::EngineTypes,           //
           &AssetMgr::ResourceTypes,       //
           &AdapterTypes,                  //
           &ScreenTypes,                   //
           &BattleTypes,                   //
           &SceneTypes,                    //
           &RunnerTypes,                   //
           &ShellTypes,
       }) {
    Reflection::ReflectionUtil::RegistAssembly(types());
  }
}

void LoadFirstScene() {
  StartClient();
  const auto packaged = Engine::PackagedResources::Load<Engine::SceneObject>("FirstScene");
  const Ref<Engine::SceneObject> scene = packaged ? packaged : Engine::ReadObjectTemplate(kPlainFirstScene);
  // These checks come before `Load`, so an incomplete scene fails here with the name of what it
  // lacks. `TabrineMain` drives the start, and its routines poll the other two: `AssetMgr` until
  // it is initialised, `LoaderPool` until it is idle.
  RequireIn<TabrineMain>(*scene);
  RequireIn<AssetMgr::AssetMgr>(*scene);
  RequireIn<AssetMgr::LoaderPool>(*scene);
  Engine::Scene::Current().Load(*scene);
}

}  // namespace QuarnCore::Client
