/*
 * Picks the scene that starts the client, checks it and loads it into the engine. LoadFirstScene
 * registers the client's types, takes the packaged template or else the built-in text, and lets
 * RequireIn confirm three components before the scene is loaded.
 */
#include "client/startup/first_scene.h"

#include "client/client_types.h"
#include "client/startup/tabrine_main.h"
#include "engine/assets/object_template.h"
#include "engine/assets/packaged_resources.h"
#include "engine/scene/scene.h"
#include "reflection/access/reflection_util.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/loaders/loader_pool.h"

namespace QuarnCore::Client {
namespace {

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

// Without it the start would wait for ever. The scene's own object is not loaded, only what is below it.
template <class Component>
void RequireIn(const Engine::SceneObject& scene) {
  for (const Ref<Component>& component : scene.AllInTree<Component>()) {
    // One component on an object below the scene is enough; one on the scene object itself is
    // passed over.
    if (component->Owner().get() != &scene) return;
  }
  throw InvalidOperationError("The first scene has no object with a component " + TypeOf<Component>().FullName());
}

}  // namespace

void LoadFirstScene() {
  // Comes first because the template text names its components by class string.
  Reflection::ReflectionUtil::RegistAssembly(ClientTypes());
  const auto packaged = Engine::PackagedResources::Load<Engine::SceneObject>("FirstScene");
  const Ref<Engine::SceneObject> scene = packaged ? packaged : Engine::ReadObjectTemplate(kPlainFirstScene);
  // Checked before Load, so a template that lacks one of these throws while the engine has not yet
  // been given any of it.
  RequireIn<TabrineMain>(*scene);
  RequireIn<AssetMgr::AssetMgr>(*scene);
  RequireIn<AssetMgr::LoaderPool>(*scene);
  Engine::Scene::Current().Load(*scene);
}

}  // namespace QuarnCore::Client
