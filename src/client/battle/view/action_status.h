#pragma once

#include <string>
#include <vector>

#include "client/battle/vocabulary.h"
#include "core/function_ref.h"
#include "zone/data/settings/unit_action_definition.h"

namespace QuarnCore::GameData::Zone {
struct SkillTemplate;
}

namespace QuarnCore::Client::Battles {

class HollenBattleUnit;

// How a unit's view shows one of the unit's states. The plain kind plays one animation.
class ActionStatus {
 public:
  ActionStatus(UnitActionStatus status, std::string key, std::string animName, bool bLoop, float speed)
      : Status(status), Key(std::move(key)), ActionName(std::move(animName)), Speed(speed), IsLoop(bLoop) {}
  virtual ~ActionStatus() = default;

  // The one that any unit stopped last.
  static Ref<ActionStatus>& gPrevActionStatus();

  const UnitActionStatus Status;
  const std::string Key;
  int32_t Priority = 0;
  std::string ActionName;
  float Speed;
  bool IsLoop;

  virtual void OnStart(HollenBattleUnit& owner) { Play(owner); }
  virtual void OnStop(HollenBattleUnit&) {}
  virtual void OnUpdate(HollenBattleUnit&, int32_t /*deltaMS*/) {}
  virtual int32_t CompareTo(const ActionStatus& other) const { return Priority - other.Priority; }

 protected:
  void Play(HollenBattleUnit& owner) const;
};

// Plays the key frames that the game's data defines for the state, by the mirror's time, and stays on the last.
class DefinedActionStatus : public ActionStatus {
 public:
  using Definition = Zone::UnitActionDefinitionMap::UnitAction;

  DefinedActionStatus(UnitActionStatus status, std::string key, Ref<Definition> data);

  void OnStart(HollenBattleUnit& owner) override;
  void OnUpdate(HollenBattleUnit& owner, int32_t deltaMS) override;

 protected:
  virtual void NextAction(HollenBattleUnit& owner);

 private:
  void Take(const Zone::UnitActionDefinitionMap::UnitActionKeyFrame& frame);

  const Ref<Definition> _data;
  int32_t next_ = 0;  // among its key frames
  int32_t _currentPassTime = 0;
};

// Plays what each action of the running skill names.
class SkillActionStatus : public ActionStatus {
 public:
  SkillActionStatus(UnitActionStatus status, std::string key) : ActionStatus(status, std::move(key), "", false, 1) {}

  const Ref<ISkillAction>& SkillAction() const { return skillAction; }
  Ref<Zone::SkillTemplate> Data() const;

  void OnStart(HollenBattleUnit&) override {}
  void OnStop(HollenBattleUnit&) override { skillAction = nullptr; }
  virtual void ZUnit_OnSkillActionStart(HollenBattleUnit& owner, const Ref<ISkillAction>& action);

 private:
  Ref<ISkillAction> skillAction;
};

class WinActionStatus final : public ActionStatus {
 public:
  WinActionStatus() : ActionStatus(UnitActionStatus::NA, "WinActionStatus", "win", true, 1) {}
};

// The ways to show one state; the top one counts. Keys are compared without regard to case.
class ActionStack {
 public:
  Ref<ActionStatus> Top() const { return List.empty() ? nullptr : List.back(); }
  // One with an equal key is lifted in the place of the new one. Gives the new top.
  Ref<ActionStatus> Add(const Ref<ActionStatus>& status);
  // These give none for an unknown key.
  Ref<ActionStatus> Get(std::string_view key) const;
  Ref<ActionStatus> Remove(std::string_view key);
  // From the bottom, until the predicate holds, which may change the stack.
  bool Foreach(FunctionRef<bool(ActionStatus&)> predicate) const;

 private:
  std::vector<Ref<ActionStatus>> List;
};

}  // namespace QuarnCore::Client::Battles
