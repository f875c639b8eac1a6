/*
 * Connects the script adapter to the running engine and takes it down again. Starting fills the
 * static `Host` with the classes, the script loader and the log functions, then builds the adapter
 * and the two services that use it. The end of the frame loop releases them in reverse: services,
 * script state, host.
 */
#include "client/scripting/script_services.h"

#include "client/bindings/script_classes.h"
#include "data/lua/lua_data_center.h"
#include "data/lua/lua_template_loader.h"
#include "data/lua/vexa_adapter.h"
#include "engine/assets/asset.h"
#include "engine/frame/per_engine.h"
#include "engine/frame_loop.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/loaders/loader_mask_util.h"

namespace QuarnCore::Client {
namespace {

using ClientLua::VexaAdapter;

struct ScriptServices {
  Ref<VexaAdapter> adapter;
  Ref<Lua::LuaDataCenter> dataCenter;
  Ref<Lua::LuaTemplateLoader> templateLoader;
};

// None while the asset manager is missing or still initialising, and when the path gives no text
// file.
Text LoadScriptAsset(const std::string& path) {
  const auto assets = AssetMgr::AssetMgr::instance();
  if (!assets || !assets->initComplete()) return std::nullopt;
  const auto file =
      Cast<Engine::TextFile>(assets->LoadAsset(path, TypeOf<Engine::TextFile>(), AssetMgr::LoaderMaskUtil::SCRIPT));
  return file ? Text(Engine::AsText(*file->Bytes())) : std::nullopt;
}

// Scripts hold the engine's managers, so their state closes while those still stand.
void EndScriptServices() {
  // Releases the references to the adapter before its state is closed.
  Engine::PerEngine<ScriptServices>() = {};
  VexaAdapter::CloseMainState();
  VexaAdapter::Host = {};
}

}  // namespace

void StartScriptServices() {
  VexaAdapter::CloseMainState();  // one of another host would lack the classes
  VexaAdapter::Host = {
      .Classes = ScriptClasses(),
      .StreamingAssetsPath = Engine::Application::Settings().StreamingFolder,
      .LoadScript = &LoadScriptAsset,
      .Log = [](const std::string& text) { Engine::EngineLog::Info(text); },
      .LogWarning = [](const std::string& text) { Hollen3D::Debugger::LogWarning(text); },
      .LogError = [](const std::string& text) { Hollen3D::Debugger::LogError(text); },
  };
  // Subscribed before the services are made, so the cleanup is in place even if one of their
  // constructors throws.
  Engine::FrameLoop::Current().OnEnd.Subscribe(&EndScriptServices);
  ScriptServices& services = Engine::PerEngine<ScriptServices>();
  // Comes first, since both the data center and the loader are built on it.
  services.adapter = New<VexaAdapter>();
  services.dataCenter = New<Lua::LuaDataCenter>(services.adapter, "Data/");
  services.templateLoader = New<Lua::LuaTemplateLoader>(true, services.adapter);
}

}  // namespace QuarnCore::Client
