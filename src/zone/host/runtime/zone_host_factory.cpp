/*
 * Supplies a zone with the default version of its replaceable parts, from terrain, channel and
 * units down to skill states and region abilities. Callers reach the factory in force through
 * Factory and call its virtual methods; a derived factory overrides those it wants different. Two
 * things are shared by the whole process: the terrain root, which is kept by the mirror's factory,
 * and the node maker, which must be installed before a server node is asked for.
 * SimpleZoneHostFactory fills in methods that the base leaves pure.
 */
#include "zone/host/runtime/zone_host_factory.h"

#include <atomic>
#include <filesystem>

#include "core/time/date_time.h"
#include "zone/data/scene/scene_abilities.h"
#include "zone/data/scene/scene_data.h"
#include "zone/host/abilities/spawn_item_ability.h"
#include "zone/host/abilities/spawn_unit_ability.h"
#include "zone/host/abilities/transport_abilities.h"
#include "zone/host/combat/formula.h"
#include "zone/host/combat/hate_system.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/kinds/guard/instance_nature.h"
#include "zone/host/kinds/guard/instance_summon.h"
#include "zone/host/kinds/instance_building.h"
#include "zone/host/kinds/instance_manual.h"
#include "zone/host/kinds/instance_trigger_unit.h"
#include "zone/host/kinds/pet/instance_pet.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/runtime/editor_scene.h"
#include "zone/host/runtime/zone_node_config.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/unit/buffs/aura_state.h"
#include "zone/host/unit/buffs/buff_state.h"
#include "zone/host/unit/skills/skill_state.h"
#include "zone/host/unit/unit_cartridge.h"
#include "zone/mirror/slave_factory.h"

namespace QuarnCore::Game3D::Host {

namespace {

// A plain function pointer, null until InstallNodeMaker is called. It is atomic so that one thread
// may install it while another makes nodes.
std::atomic<ZoneHostFactory::NodeMaker> node_maker{nullptr};

// Overrides nothing, so the rules are those that IFormula itself implements.
class SimpleFormula final : public IFormula {};

// Asks nobody, so quests change only through the handlers.
class SimpleQuestAdapter final : public IQuestAdapter {
 public:
  using IQuestAdapter::IQuestAdapter;
  // All four requests return without sending or storing a thing, and their arguments are ignored.
  void DoAcceptQuest(const Text&, const Text&, const Text&) override {}
  void DoCommitQuest(const Text&, const Text&, const Text&) override {}
  void DoDropQuest(const Text&, const Text&, const Text&) override {}
  void DoUpdateQuestStatus(const Text&, const Text&, const Text&, const Text&) override {}
};

// What the records of the two spawners have in common.
void ConfigureWaves(AbstractSpawnAbility& spawner, const auto& data) {
  // Takes either record type, as long as its fields have these names; what is spawned is added by
  // the callers.
  spawner.setDelayTime(data.StartTimeDelayMS);
  spawner.setSpawnInterval(data.IntervalMS);
  spawner.setSpawnCount(data.OnceCount);
  spawner.setSpawnEffect(data.SpawnEffect);
  spawner.setLimitedAliveCount(data.AliveLimit);
  spawner.setLimitedSpawnCount(data.TotalLimit);
  spawner.setSpawnWithoutAlive(data.WithoutAlive);
  spawner.setResetOnWithoutAlive(data.ResetOnWithoutAlive);
  spawner.setUnitTag(data.UnitTag);
  spawner.setUnitName(data.UnitName);
  spawner.setUnitForce(data.Force);
  spawner.setStartDirection(data.StartDirection);
}

}  // namespace

ZoneHostFactory& ZoneHostFactory::Factory() {
  // KeepRoot picks the constructor that leaves the root alone. With the public default one, a root
  // set to maps before the first call here would be replaced by the current directory.
  return CurrentOr<SimpleZoneHostFactory>(KeepRoot());
}

std::string ZoneHostFactory::GameEditorRoot() {
  return Slave::ZoneSlaveFactory::GameEditorRoot();
}

void ZoneHostFactory::SetGameEditorRoot(std::string root) {
  Slave::ZoneSlaveFactory::SetGameEditorRoot(std::move(root));
}

ZoneHostFactory::ZoneHostFactory(std::string editorRoot) {
  // The root is shared, not a member, so making another factory this way changes it for the
  // existing ones and the mirror too.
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
  // Read once into a local, so the pointer tested is the one called even if another is installed
  // in between.
  const NodeMaker make = node_maker;
  if (!make) throw InvalidOperationError("This program makes no zone nodes: StartZoneNode was not called");
  return make(std::move(server), std::move(data_root), cfg);
}

Ref<EditorScene> ZoneHostFactory::CreateEditorScene(const Ref<Editor::EditorTemplates>& dataRoot,
                                                    const Ref<Editor::SceneData>& data) {
  // Two scenes made at the same millisecond reading get the same seed. An override can pass a
  // fixed seed instead.
  return InstanceZone::Create<EditorScene>(dataRoot, data, DateTime::UtcNow().Millisecond());
}

Ref<VoxelWorld> ZoneHostFactory::CreateVoxelWorld(InstanceZone&, const Editor::SceneData& data,
                                                  const Editor::EditorTemplates&) {
  // Uses the mirror's loader, so both sides share one way of reading a scene's terrain. The zone
  // and the templates are unnamed here and matter only to overrides.
  return Slave::ZoneSlaveFactory::LoadVoxelWorld(data);
}

std::unique_ptr<ZoneSpaceDivision> ZoneHostFactory::CreateSpaceDivision(InstanceZone& zone) {
  return std::make_unique<ZoneSpaceDivision>(zone);
}

std::unique_ptr<IPostChannel> ZoneHostFactory::CreateChannel(IPostChannel::Audience owner) {
  return std::make_unique<ZoneNodeChannel>(owner);
}

// ---- Its objects ----

Ref<InstanceUnit> ZoneHostFactory::CreateUnit(InstanceZone& zone, const AddUnit& add) {
  using enum UnitInfo::UnitType;
  switch (add.info->UType) {
    case TYPE_PLAYER:
      return New<InstancePlayer>(zone, add);
    case TYPE_PET:
      return New<InstancePet>(zone, add);
    case TYPE_SUMMON:
      return New<InstanceSummon>(zone, add);
    case TYPE_BUILDING:
      return New<InstanceBuilding>(zone, add);
    case TYPE_MANUAL:
      return New<InstanceManual>(zone, add);
    case TYPE_TRIGGER:
      return New<InstanceTriggerUnit>(zone, add);
    case TYPE_NEUTRALITY:
      return New<InstanceNature>(zone, add);
    // Catches every type not listed above, so a new unit type becomes a guard until it gets a
    // case.
    default:
      return New<InstanceGuard>(zone, add);
  }
}

Ref<InstanceSpell> ZoneHostFactory::CreateSpell(InstanceZone& zone, const AddSpell& add) {
  return New<InstanceSpell>(zone, add);
}

Ref<InstanceItem> ZoneHostFactory::CreateItem(InstanceZone& zone, const AddItem& add) {
  return New<InstanceItem>(zone, add);
}

// ---- For a unit ----

std::unique_ptr<UnitCartridge> ZoneHostFactory::CreateCartridge(InstanceUnit& owner) {
  return std::make_unique<UnitCartridge>(owner);
}

Ref<SkillState> ZoneHostFactory::CreateUnitSkillState(InstanceUnit& owner, const Ref<SkillTemplate>& data,
                                                      const Ref<Zone::LaunchSkill>& launch) {
  // Skill, buff and aura states are made through virtual methods like this one, so a derived
  // factory can swap in its own classes.
  return New<SkillState>(owner, data, launch);
}

Ref<BuffState> ZoneHostFactory::CreateUnitBuffState(InstanceUnit& owner, const AddBuff& add) {
  return New<BuffState>(owner, add);
}

Ref<AuraState> ZoneHostFactory::CreateUnitAuraState(InstanceUnit& owner, const Ref<AuraTemplate>& data, int32_t level,
                                                    int32_t fromSkillID) {
  return New<AuraState>(owner, data, level, fromSkillID);
}

// ---- For a region ----

Ref<Ability> ZoneHostFactory::CreateAbility(const Ref<Editor::AbilityData>& data, InstanceAttributes& owner) {
  auto* region = dynamic_cast<ZoneRegion*>(&owner);
  // Spawners and transports need a region; for any other owner the cast gives null and so does
  // this method.
  if (!region) return nullptr;
  // Order matters if record types derive from each other: the first that fits decides, and a
  // record that fits none gives null.
  if (const auto units = As<Editor::SpawnUnitAbilityData>(data)) return CreateSpawnUnit(units, *region);
  if (const auto items = As<Editor::SpawnItemAbilityData>(data)) return CreateSpawnItem(items, *region);
  if (const auto portal = As<Editor::UnitTransportAbilityData>(data)) return CreateUnitTransport(portal, *region);
  if (const auto gate = As<Editor::SceneTransportAbilityData>(data)) return CreateSceneTransport(gate, *region);
  return nullptr;
}

Ref<Ability> ZoneHostFactory::CreateSpawnUnit(const Ref<Editor::SpawnUnitAbilityData>& data, ZoneRegion& region) {
  const auto spawner = New<SpawnUnitAbility>(region.Parent(), data);
  ConfigureWaves(*spawner, *data);
  // Units can come from both lists at once. IDs 7 and 8 with UnitLevel 5 are both added at level
  // 5, while entries of the second list bring their own level and percentage.
  if (data->UnitTemplatesID) spawner->addUnits(*data->UnitTemplatesID, data->UnitLevel);
  if (data->UnitTemplates) {
    for (const auto& entry : *data->UnitTemplates)
      spawner->addUnitInfo(entry->UnitTemplateID, entry->UnitLevel, entry->Percent);
  }
  spawner->setTeamFormation(data->TFormation);
  spawner->setStartPath(region.Parent(), data->StartPointName, data->StartPathHoldMinTimeMS,
                        data->StartPathHoldMaxTimeMS);
  return spawner;
}

Ref<Ability> ZoneHostFactory::CreateSpawnItem(const Ref<Editor::SpawnItemAbilityData>& data, ZoneRegion& region) {
  const auto spawner = New<SpawnItemAbility>(region.Parent(), data);
  ConfigureWaves(*spawner, *data);
  // Without a list the spawner is still returned, just with no items added to it.
  if (data->ItemTemplates) {
    for (const auto& entry : *data->ItemTemplates) spawner->addItemInfo(entry->ItemTemplateID, entry->Percent);
  }
  return spawner;
}

Ref<Ability> ZoneHostFactory::CreateUnitTransport(const Ref<Editor::UnitTransportAbilityData>& data,
                                                  ZoneRegion& region) {
  // Unlike the spawners, it needs no set-up here: the ability gets the whole record.
  return New<TransportUnitAbility>(region.Parent(), data);
}

Ref<Ability> ZoneHostFactory::CreateSceneTransport(const Ref<Editor::SceneTransportAbilityData>& data,
                                                   ZoneRegion& region) {
  return New<TransportSceneAbility>(region.Parent(), data);
}

// ---- The plain rules ----

SimpleZoneHostFactory::SimpleZoneHostFactory() : ZoneHostFactory(std::filesystem::current_path().string()) {}

Ref<IFormula> SimpleZoneHostFactory::CreateFormula(InstanceZone&) {
  return New<SimpleFormula>();
}

Ref<IQuestAdapter> SimpleZoneHostFactory::CreateQuestAdapter(InstanceZone& zone) {
  return New<SimpleQuestAdapter>(zone);
}

std::unique_ptr<HateSystem> SimpleZoneHostFactory::CreateHateSystem(InstanceUnit& owner) {
  // The caller owns the result, and a new one is made on each call, so units don't share one.
  return std::make_unique<SimpleHateSystem>(owner);
}

}  // namespace QuarnCore::Game3D::Host
