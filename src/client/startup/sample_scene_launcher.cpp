#include "client/startup/sample_scene_launcher.h"

#include "engine/platform/application.h"
#include "reflection/type.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/runtime/battle_local.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/mirror/slave_factory.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(SampleSceneLauncher) {
  d.Class("SampleSceneLauncher", Base<Engine::Component>);
  QUARN_FIELD(SceneID);
}

void SampleSceneLauncher::OnStart() {
  constexpr int32_t kForce = 2;
  constexpr int32_t kActorTemplate = 1;
  const std::string editorRoot = Engine::Application::Settings().DataFolder + "/../../editor/GameEditor";
  Game3D::Host::ZoneHostFactory::SetGameEditorRoot(editorRoot);
  Game3D::Slave::ZoneSlaveFactory::SetGameEditorRoot(editorRoot);

  const auto templates =
      GameData::Zone::TemplateManager::DataFactory().CreateEditorTemplates(editorRoot + "/data", false);
  templates->LoadAllTemplates();
  const auto scene = templates->LoadScene(SceneID, /*cache=*/true, /*client_data=*/false, /*clone=*/true);
  New<Game3D::Host::BattleLocalPlaySingle>(templates, scene, kForce, kActorTemplate)->Dispose();
}

}  // namespace QuarnCore::Client
