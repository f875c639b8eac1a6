/*
 * Describes the launcher's scene field to the reflection, and at the start loads templates and
 * scene from the editor's folder and builds one local battle from them.
 */
#include "client/startup/sample_scene_launcher.h"

#include "client/battle/battle_mgr.h"
#include "engine/platform/application.h"
#include "reflection/type.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/host/runtime/battle_local.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(SampleSceneLauncher) {
  d.Class("SampleSceneLauncher", Base<Engine::Component>);
  QUARN_FIELD(SceneID);
}

void SampleSceneLauncher::OnStart() {
  constexpr int32_t kForce = 2;
  constexpr int32_t kActorTemplate = 1;
  const std::string editorRoot = Engine::Application::Settings().DataFolder + "/../../editor/GameEditor";
  const auto templates = Battles::LoadGameData(editorRoot, editorRoot + "/data");
  const auto scene = templates->LoadScene(SceneID, /*cache=*/true, /*client_data=*/false, /*clone=*/true);
  // Disposed of in the same statement, so the battle lasts no longer than its construction and
  // this object keeps no hold on it.
  New<Game3D::Host::BattleLocalPlaySingle>(templates, scene, kForce, kActorTemplate)->Dispose();
}

}  // namespace QuarnCore::Client
