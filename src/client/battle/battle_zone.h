#pragma once

#include <string>
#include <vector>

#include "client/battle/vocabulary.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/described.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {
class EditorTemplates;
struct SceneData;
}  // namespace QuarnCore::GameData::Zone::ZoneEditor

namespace QuarnCore::Game3D::Host {
class BattleLocalPlaySingle;
class InstanceZoneObject;
class StateSkill;
}  // namespace QuarnCore::Game3D::Host

namespace QuarnCore::Client::Battles {

// The set-up of a stage: it puts the scripts' heroes and monsters into the scene's places, and starts the simulation. A
// place is a unit of the scene whose name is a number from 1.
class BattleZone {
 public:
  // Scripts make these.
  struct SlotUnit : Object {
    int32_t FightSlot = 0;
    int32_t TemplateId = 0;
    Text Uuid;  // the scripts' own name for the hero

    QUARN_DESCRIBED(SlotUnit);
  };
  using Slots = ArrayList<Ref<SlotUnit>>;

  // The values of the table that a script function gives; none for any other result.
  static Slots SlotsFrom(const std::string& module, const std::string& func, const std::vector<Any>& args = {});

  // The scene is a copy for this battle alone.
  BattleZone(int32_t stageId, Ref<Editor::SceneData> data) : StageId(stageId), _curSceneData(std::move(data)) {}
  virtual ~BattleZone() = default;

  const int32_t StageId;
  Slots slots;  // of two for one place the later one counts
  // Its view steps and disposes it.
  Ref<Game3D::Host::BattleLocalPlaySingle> CurBattle;

  // Once.
  void StartBattle(const Ref<Editor::EditorTemplates>& templates);
  // A pause lasts until it is lifted. What the scene itself lets sleep goes on sleeping then.
  void PauseUnit(bool p);
  bool IsPaused() const { return isPaused_; }
  // In a pause that unit alone goes on, for as long as the skill and its spells last.
  void DoPauseSkill(uint32_t id, int32_t skill);
  // To be asked before each step. In a pause there is none, unless such a skill plays; then all others stand, also
  // those that have come meanwhile.
  bool MayStep() { return !isPaused_ || StopOthers(); }

 protected:
  virtual void LoadPlayer(Editor::SceneData& sceneData);
  virtual void LoadMonster(Editor::SceneData& sceneData);
  virtual void AddConfigUnit(Editor::SceneData& sceneData);

 private:
  struct PauseSkill {
    int32_t id;
    WeakRef<Game3D::Host::StateSkill> state;
  };

  // Than those who play a pause skill. False when nobody does.
  bool StopOthers();
  // Whether the object is the caster of a pause skill that plays, or a spell of one.
  bool PlaysPauseSkill(Game3D::Host::InstanceZoneObject& object) const;

  const Ref<Editor::SceneData> _curSceneData;
  bool isPaused_ = false;
  std::vector<uint32_t> stopped_;              // by this pause, which wakes them at its end
  HashMap<uint32_t, PauseSkill> pauseSkills_;  // the last of each unit
};

// The set-up of the idle battle, whose monsters come from the scene's first three spawn entries. The formation is
// fetched, but the scene's own units stay.
class GuaJiZone final : public BattleZone {
 public:
  static constexpr const char* kTable = "idlereward.xlsx/idlereward.lua";

  using BattleZone::BattleZone;

 private:
  void LoadPlayer(Editor::SceneData& sceneData) override;
  void LoadMonster(Editor::SceneData& sceneData) override;
  void AddConfigUnit(Editor::SceneData&) override {}
  int32_t CountNpcs() const;
};

}  // namespace QuarnCore::Client::Battles
