/*
 * Carries hero data between script tables and the C++ formulas. GetBattleDataHero reads a script
 * table into a Sources, lets HeroAttHelper work out attributes and power, and writes the outcome
 * to new script tables. The remaining functions ask script controllers for monsters, heroes or
 * formations and turn the answers into records. Reading a hero logs its steps and amounts on the
 * way, so the log shows how far a failed call came.
 */
#include "client/battle/heroes/hero_att_helper_client.h"

#include "client/battle/heroes/hero_att_helper.h"
#include "client/scripting/lua_mgr.h"
#include "client/scripting/script_values.h"
#include "client/scripting/util.h"
#include "core/text/number_text.h"
#include "data/lua/lua_system.h"
#include "engine/log/engine_log.h"
#include "protocol/orm/hero.h"
#include "protocol/orm/inventory.h"

namespace QuarnCore::Client::Battles {
namespace {

namespace Records = Tabrine::Core::ORM;

void LogStep(const std::string& step) {
  Engine::EngineLog::Info("GetBattleDataHero " + step);
}

void LogAmount(const std::string& list, const std::string& name, double value) {
  LogStep(list + " name ==  " + name + ":" + ToText(value));
}

// A missing list is an empty one.
std::vector<AttData> ReadBonuses(const Any& list, bool withRatio) {
  std::vector<AttData> bonuses;
  // Script lists count from 1. The first index without an entry ends the loop, so whatever lies
  // behind a gap is not read.
  for (int32_t index = 1; const Any entry = list ? FieldOf(list, index) : Any(); ++index) {
    bonuses.push_back({IntegerOf(FieldOf(entry, "id")), FieldOf(entry, "name").As<std::string>(),
                       NumberOf(FieldOf(entry, "value")),
                       static_cast<uint8_t>(withRatio ? IntegerOf(FieldOf(entry, "isRatio")) : 0)});
  }
  return bonuses;
}

// The fates, aymd, furniture and tree maps are not filled here and stay empty, so for a hero from
// a script they add nothing to attributes or power.
HeroAttHelper::Sources ReadSources(const Any& table) {
  HeroAttHelper::Sources sources;
  // Copied out of its Ref, which ends with this statement; a reference to the map would be left
  // dangling.
  const AttMap raw = *HeroAttHelperClient::GetAttDictionary(FieldOf(table, "baseinfo"));
  // This fails unless the raw map has all twelve growth keys, four each for ATK, DEF and HP.
  sources.baseinfo = HeroAttHelper::GetBaseAtt(raw, IntegerOf(FieldOf(table, "critInit")));
  sources.spAtt = HeroAttHelper::GetSpAtt(raw, ReadBonuses(FieldOf(table, "spInfo"), false));

  LogStep("666 ");
  sources.equipAtt = HeroAttHelper::GetEquipAtt(raw, ReadBonuses(FieldOf(table, "equipAtt"), false));
  for (const auto& [key, value] : sources.equipAtt) LogAmount("equipInfo3", key, value);

  LogStep("777 ");
  sources.PromotePower = NumberOf(FieldOf(table, "PromotePower"));
  sources.BasePower = NumberOf(FieldOf(table, "BasePower"));
  const std::vector<AttData> artifacts = ReadBonuses(FieldOf(table, "artifactAtt"), true);
  // Logged as read here, and again below as sums by key, where a share of the base has already
  // become an amount.
  for (const AttData& entry : artifacts) LogAmount("listArtifact", entry.name, entry.value);
  sources.aritifactAtt = HeroAttHelper::GetArifactAtt(raw, artifacts);
  for (const auto& [key, value] : sources.aritifactAtt) LogAmount("listArtifact333", key, value);
  return sources;
}

// Converts every field without a test for absence, unlike ReadFormation.
Ref<Records::SingleSlotData> ReadSlot(const Any& table) {
  const auto slot = New<Records::SingleSlotData>();
  slot->HeroId = IntegerOf(FieldOf(table, "HeroId"));
  slot->HeroUuid = FieldOf(table, "HeroUuid").As<Text>();
  slot->SlotId = IntegerOf(FieldOf(table, "SlotId"));
  slot->SkinId = IntegerOf(FieldOf(table, "SkinId"));
  slot->Quality = IntegerOf(FieldOf(table, "Quality"));
  slot->Level = IntegerOf(FieldOf(table, "Level"));
  slot->IsTimeLimit = FieldOf(table, "IsTimeLimit").As<bool>();
  return slot;
}

Ref<Records::FormationData> ReadFormation(const Any& table) {
  const auto formation = New<Records::FormationData>();
  // The fields of a formation are optional: an absent one leaves what the new record already
  // holds.
  if (const Any name = FieldOf(table, "Name")) formation->Name = name.ToString();
  if (const Any isHot = FieldOf(table, "IsHot")) formation->IsHot = isHot.As<bool>();
  if (const Any heroes = FieldOf(table, "Heroes")) {
    // The keys are dropped, so the slots stand in the order in which PairsOf yields them.
    for (const auto& [key, hero] : PairsOf(heroes)) formation->Heroes->Add(ReadSlot(hero));
  }
  return formation;
}

}  // namespace

Any HeroAttHelperClient::GetBattleDataHero(const Any& table) {
  LogStep("Begin ");
  const HeroDataTmp hero =
      HeroAttHelper::GetBattleDataHero(IntegerOf(FieldOf(table, "configId")), FieldOf(table, "uuid").As<Text>(),
                                       FieldOf(table, "Model").As<Text>(), ReadSources(table));

  Lua::ILuaSystem& scripts = *LuaMgr::Instance().LuaSystem;
  const Ref<Lua::ILuaTable> attributes = scripts.CreateTable();
  // "POWER" is among these entries, so scripts find the power inside "Attrs" and not beside it.
  // The hero's SkillId and ExAttrs are not passed on.
  for (const auto& [key, value] : hero.Attrs.attMap) attributes->Set(key, value);
  const Ref<Lua::ILuaTable> result = scripts.CreateTable();
  result->Set("configId", hero.configId);
  result->Set("uuid", hero.uuid);
  result->Set("Model", hero.Model);
  // Scripts get the inner table, not the C++ wrapper around it; the same holds for the result.
  result->Set("Attrs", attributes->InnerTable());
  return result->InnerTable();
}

// Builds a new map, so changing it does not touch the script table.
Ref<AttMap> HeroAttHelperClient::GetAttDictionary(const Any& table) {
  const auto map = New<AttMap>();
  for (const auto& [key, value] : PairsOf(table)) map->Add(key.As<std::string>(), NumberOf(value));
  return map;
}

Ref<BattleZone::Slots> HeroAttHelperClient::GetMonstersByStageId(int32_t stageId) {
  return New<BattleZone::Slots>(BattleZone::SlotsFrom("battleCtrl", "GetMonstersByStageId", {stageId}));
}

Ref<BattleZone::Slots> HeroAttHelperClient::GetHeroesByArrangement() {
  return New<BattleZone::Slots>(BattleZone::SlotsFrom("battleCtrl", "GetHeroesByArrangement"));
}

ArrayList<Ref<Records::FormationData>> GenderFormationDataByType(int32_t formationType) {
  ArrayList<Ref<Records::FormationData>> formations;
  // The test keeps PairsOf from being handed whatever else the script function may return.
  if (const Any result = Util::CallMethod("formationCtrl", "GetFormationDataByType", {formationType});
      IsTable(result)) {
    for (const auto& [key, formation] : PairsOf(result)) formations.Add(ReadFormation(formation));
  }
  return formations;
}

}  // namespace QuarnCore::Client::Battles
