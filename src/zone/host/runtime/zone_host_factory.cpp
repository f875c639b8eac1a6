#include "zone/host/runtime/zone_host_factory.h"

#include <atomic>
#include <filesystem>

#include "core/time/date_time.h"
#include "zone/data/scene/scene_data.h"
#include "zone/host/combat/formula.h"
#include "zone/host/runtime/editor_scene.h"
#include "zone/host/runtime/zone_node_config.h"
#include "zone/host/unit/buffs/aura_state.h"
#include "zone/host/unit/buffs/buff_state.h"
#include "zone/host/unit/skills/skill_state.h"
#include "zone/mirror/slave_factory.h"

namespace QuarnCore::Game3D::Host {

namespace {

std::atomic<ZoneHostFactory::NodeMaker> node_maker{nullptr};

class SimpleFormula final : public IFormula {};

// Asks nobody, so quests change only through the handlers.
class SimpleQuestAdapter final : public IQuestAdapter {
 public:
  using IQuestAdapter::IQuestAdapter;
  void DoAcceptQuest(const Text&, const Text&, const Text&) override {}
  void DoCommitQuest(const Text&, const Text&, const Text&) override {}
  void DoDropQuest(const Text&, const Text&, const Text&) override {}
  void DoUpdateQuestStatus(const Text&, const Text&, const Text&, const Text&) override {}
};

}  // namespace

ZoneHostFactory& ZoneHostFactory::Factory() {
  return CurrentOr<SimpleZoneHostFactory>(KeepRoot());
}

std::string ZoneHostFactory::GameEditorRoot() {
  return Slave::ZoneSlaveFactory::GameEditorRoot();
}

void ZoneHostFactory::SetGameEditorRoot(std::string root) {
  Slave::ZoneSlaveFactory::SetGameEditorRoot(std::move(root));
}

ZoneHostFactory::ZoneHostFactory(std::string editorRoot) {
  SetGameEditorRoot(std::move(editorRoot));
}

void ZoneHostFactory::InstallNodeMaker(NodeMaker maker) {
  node_maker = maker;
}

Ref<ZoneNodeConfig> ZoneHostFactory::GetServerConfig() {
  return New<ZoneNodeConfig>();
}

Ref<ZoneNode> ZoneHostFactory::CreateServerZoneNode(Ref<IZoneNodeServer> server, Ref<Editor::EditorTemplates> data_root,
                                                    const ZoneNodeConfig& cfg) {
  const NodeMaker make = node_maker;
  if (!make) throw InvalidOperationError("This program makes no zone nodes: StartZoneNode was not called");
  return make(std::move(server), std::move(data_root), cfg);
}

Ref<EditorScene> ZoneHostFactory::CreateEditorScene(const Ref<Editor::EditorTemplates>& dataRoot,
                                                    const Ref<Editor::SceneData>& data) {
  return InstanceZone::Create<EditorScene>(dataRoot, data, DateTime::UtcNow().Millisecond());
}

Ref<VoxelWorld> ZoneHostFactory::CreateVoxelWorld(InstanceZone&, const Editor::SceneData& data,
                                                  const Editor::EditorTemplates&) {
  return Slave::ZoneSlaveFactory::LoadVoxelWorld(data);
}

std::unique_ptr<ZoneSpaceDivision> ZoneHostFactory::CreateSpaceDivision(InstanceZone& zone) {
  return std::make_unique<ZoneSpaceDivision>(zone);
}

std::unique_ptr<IPostChannel> ZoneHostFactory::CreateChannel(IPostChannel::Audience owner) {
  return std::make_unique<ZoneNodeChannel>(owner);
}

Ref<SkillState> ZoneHostFactory::CreateUnitSkillState(InstanceUnit& owner, const Ref<SkillTemplate>& data,
                                                      const Ref<Zone::LaunchSkill>& launch) {
  return New<SkillState>(owner, data, launch);
}

Ref<BuffState> ZoneHostFactory::CreateUnitBuffState(InstanceUnit& owner, const AddBuff& add) {
  return New<BuffState>(owner, add);
}

Ref<AuraState> ZoneHostFactory::CreateUnitAuraState(InstanceUnit& owner, const Ref<AuraTemplate>& data, int32_t level,
                                                    int32_t fromSkillID) {
  return New<AuraState>(owner, data, level, fromSkillID);
}

SimpleZoneHostFactory::SimpleZoneHostFactory() : ZoneHostFactory(std::filesystem::current_path().string()) {}

Ref<IFormula> SimpleZoneHostFactory::CreateFormula(InstanceZone&) {
  return New<SimpleFormula>();
}

Ref<IQuestAdapter> SimpleZoneHostFactory::CreateQuestAdapter(InstanceZone& zone) {
  return New<SimpleQuestAdapter>(zone);
}

}  // namespace QuarnCore::Game3D::Host
