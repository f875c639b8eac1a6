/*
 * Prepares the scene data of one battle, starts the simulation on it and decides who may act
 * during a pause. StartBattle gathers slots from the scripts, writes their templates into the
 * scene's units and only then creates the simulation. In a pause, MayStep has StopOthers halt
 * everything except casters and spells of a pause skill; stopped_ remembers whom to wake and
 * pauseSkills_ who may go on. GuaJiZone replaces the filling steps and shares the rest.
 */
#include "client/battle/battle_zone.h"

#include "client/scripting/script_values.h"
#include "client/scripting/util.h"
#include "reflection/type.h"
#include "zone/data/scene/scene_data.h"
#include "zone/host/runtime/battle_local.h"
#include "zone/host/runtime/editor_scene.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/skills/skill_caster.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE(BattleZone::SlotUnit) {
  d.Class("BattleZone+SlotUnit", Base<Object>);
  QUARN_FIELD(FightSlot);
  QUARN_FIELD(TemplateId);
  QUARN_FIELD(Uuid);
}

BattleZone::Slots BattleZone::SlotsFrom(const std::string& module, const std::string& func,
                                        const std::vector<Any>& args) {
  Slots found;
  if (const Any result = Util::CallMethod(module, func, args); IsTable(result)) {
    // The table's keys are ignored; a unit's place comes from its FightSlot.
    for (const auto& [key, value] : PairsOf(result)) found.Add(value.As<Ref<SlotUnit>>());
  }
  return found;
}

void BattleZone::StartBattle(const Ref<Editor::EditorTemplates>& templates) {
  constexpr int32_t kActorTemplate = 1;
  LoadPlayer(*_curSceneData);
  LoadMonster(*_curSceneData);
  // Monsters were added after the heroes, so a monster wins a place that both claim. The
  // simulation is created last, from the scene as filled here.
  AddConfigUnit(*_curSceneData);
  CurBattle = New<Game3D::Host::BattleLocalPlaySingle>(templates, _curSceneData, kActorForce, kActorTemplate);
}

void BattleZone::LoadPlayer(Editor::SceneData&) {
  slots.AddRange(SlotsFrom("battleCtrl", "GetHeroesByArrangement"));
}

void BattleZone::LoadMonster(Editor::SceneData&) {
  slots.AddRange(SlotsFrom("battleCtrl", "GetMonstersByStageId", {StageId}));
}

void BattleZone::AddConfigUnit(Editor::SceneData& sceneData) {
  // Without any slot the scene keeps its own units. With at least one, each numbered place that no
  // slot names is emptied: slots 1 and 2 with templates 501 and 502 turn places 1, 2 and 3 into
  // 501, 502 and 0.
  if (slots.Count() == 0) return;
  for (const Ref<Editor::UnitData>& unit : *sceneData.Units) {
    const int32_t place = WholeNumberIn(unit->Name).value_or(0);
    if (place < 1) continue;
    unit->UnitTemplateID = 0;
    for (const Ref<SlotUnit>& slot : slots) {
      if (slot->FightSlot == place) unit->UnitTemplateID = slot->TemplateId;
    }
  }
}

// ---- The pause ----

void BattleZone::PauseUnit(bool p) {
  // A repeated pause or resume changes nothing.
  if (!CurBattle || p == isPaused_) return;
  isPaused_ = p;
  if (p) {
    StopOthers();
    return;
  }
  for (const uint32_t id : stopped_) {
    // Looked up by id, because an object may have gone during the pause.
    if (auto* object = CurBattle->Zone().Objects().GetObject(id)) object->Pause(false, 0);
  }
  stopped_.clear();
  pauseSkills_.Clear();
}

bool BattleZone::StopOthers() {
  bool plays = false;
  for (auto* object : CurBattle->Zone().Objects().AllObjects()) {
    // What already stands is passed over and not noted, so the end of the pause won't wake an
    // object that was asleep before it.
    if (object->IsPaused()) continue;
    if (PlaysPauseSkill(*object)) {
      plays = true;
      continue;
    }
    object->Pause(true, 0);
    // Say unit 7 is stopped and noted, then woken for a pause skill. When the skill is over it is
    // stopped again here, but not noted twice.
    if (!pauseSkills_.ContainsKey(object->ID())) stopped_.push_back(object->ID());  // a caster stood before
  }
  return plays;
}

bool BattleZone::PlaysPauseSkill(Game3D::Host::InstanceZoneObject& object) const {
  if (const auto* spell = object.AsKind<Game3D::Host::InstanceSpell>()) {
    // A spell goes on only if its launcher's latest pause skill has the same template id; spells
    // from the launcher's other skills stand still.
    const PauseSkill* skill = pauseSkills_.Find(spell->LauncherOwner().ID());
    return skill && skill->id == spell->FromSkillTemplateID();
  }
  const PauseSkill* skill = pauseSkills_.Find(object.ID());
  const Ref<Game3D::Host::StateSkill> state = skill ? skill->state.lock() : nullptr;
  if (!state || state->IsDone()) return false;
  const Game3D::Host::StateMachine& states = state->unit.States();
  // The next state counts too, so a skill that is launched but not yet entered already plays.
  return states.CurrentState() == state.get() || states.NextState() == state.get();
}

void BattleZone::DoPauseSkill(uint32_t id, int32_t skill) {
  auto* unit = CurBattle ? CurBattle->Zone().Objects().GetUnit(id) : nullptr;
  if (!unit) return;
  // A newcomer must get into stopped_ before pauseSkills_ lists it. Otherwise line by line
  // StopOthers would take it for a caster already noted, and the end of the pause would not wake
  // it.
  if (isPaused_) StopOthers();  // this one may have come since the last step
  auto* state =
      unit->Caster().launchSkill(skill, Game3D::Host::LaunchSkillParam(unit->CurrentTargetID(), Vector3(), true));
  // A launch that fails in a pause leaves the unit standing.
  if (isPaused_ && !state) return;
  if (isPaused_) pauseSkills_.Put(id, {skill, StaticCast<Game3D::Host::StateSkill>(state->shared_from_this())});
  unit->Pause(false, 0);
}

// ---- The idle battle ----

void GuaJiZone::LoadPlayer(Editor::SceneData&) {
  slots.AddRange(SlotsFrom("formationCtrl", "GetSlotUnit", {1}));
}

int32_t GuaJiZone::CountNpcs() const {
  const Ref<TableRow> row = FindRow(kTable, "StageId", StageId, "NpcGroup");
  const Any group = row ? row->Get("NpcGroup") : Any();
  if (!group || group == Any("")) return 0;
  int32_t count = 0;
  // Adds 1 for each entry that holds a whole number and 0 for any other.
  for (const auto& [key, entry] : PairsOf(group)) count += WholeNumberIn(entry).has_value();
  return count;
}

void GuaJiZone::LoadMonster(Editor::SceneData& sceneData) {
  constexpr int32_t kPlaces = 3;
  constexpr int32_t kNpcTemplate = 60001;  // whatever the group's entries say
  const int32_t npcs = CountNpcs();
  int32_t place = 0;
  for (const Ref<Editor::RegionData>& region : *sceneData.Regions) {
    for (const auto& ability : *region->Abilities) {
      const auto spawner = As<Editor::SpawnUnitAbilityData>(ability);
      if (!spawner) continue;
      for (const auto& entry : *spawner->UnitTemplates) {
        if (place == kPlaces) return;
        // With two NPCs the three places get 60001, 60001 and 0; with five, all three get 60001.
        // Entries beyond the third keep their template.
        entry->UnitTemplateID = place++ < npcs ? kNpcTemplate : 0;
      }
    }
  }
}

}  // namespace QuarnCore::Client::Battles
