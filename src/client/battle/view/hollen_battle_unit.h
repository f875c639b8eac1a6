#pragma once

#include "client/battle/view/action_status.h"
#include "client/battle/view/hollen_battle_object.h"
#include "reflection/described.h"

namespace QuarnCore::Client::Battles {

// The places on a body where a node may be made.
enum class BodyNodeType : int32_t {
  headPoint = 1,
  wingPoint,
  footPoint,
  hitedPoint,
  leftHandPoint,
  rightHandPoint,
  rightWeaponPoint,
  leftWeaponPoint,
  bodyPoint,
  rightYanPoint,
  leftYanPoint,
};
QUARN_DESCRIBED_ENUM(BodyNodeType);

// The view of a unit: the model that its template names, if the game has one, an animation for each state, and a bar
// over its head. It tells the scripts "Event.Battle.UnitHitEvent".
class HollenBattleUnit : public HollenBattleObject {
 public:
  HollenBattleUnit();

  // None while it waits in its pool.
  Ref<LayerUnit> ZoneUnit() const;
  // The mirror's, less what hits have taken since it last heard of them.
  int32_t HP() const;
  void UpdateRotation() override;
  void Pause();
  // An empty name is that of the type.
  Ref<SceneObject> CreateNode(BodyNodeType bodyType, const std::string& name);

  // ---- Which animation plays: the top of the stack of the unit's state, unless another is locked in ----

  const Ref<ActionStatus>& CurrentActionStatus() const { return current_; }
  Ref<ActionStatus> GetTopActionStatus(UnitActionStatus st) const;
  Ref<ActionStatus> RegistAction(UnitActionStatus st, const Ref<ActionStatus>& status);
  // These two give the one that was removed; with none, nothing has changed.
  Ref<ActionStatus> ReplaceAction(UnitActionStatus st, const Ref<ActionStatus>& dst);
  Ref<ActionStatus> RemoveAction(UnitActionStatus st, std::string_view key);
  bool ForeachAction(UnitActionStatus st, FunctionRef<bool(ActionStatus&)> predicate) const;
  // `bForce` starts the current one anew.
  virtual void ChangeAction(UnitActionStatus st, bool bForce);
  // None lets the unit's state count again.
  void SetLockActionStatus(Ref<ActionStatus> status);

 protected:
  virtual void InitActionStatus();
  virtual void InitHpBar();
  virtual void UpdateAction(int32_t deltaMS);
  virtual void ZUnit_OnActionChanged(UnitActionStatus status) { ChangeAction(status, false); }
  virtual void ZUnit_OnSkillActionStart(const Ref<ISkillAction>& action);

 private:
  void OnInit() override;
  void OnUpdate(int32_t deltaMS) override { UpdateAction(deltaMS); }
  void OnClear() override;
  void Disposing() override { ReleaseAs<HollenBattleUnit>(); }
  float BodyScale() const override;
  void ReportHit(int32_t hp) override;
  void ObjectEvent_UnitDeadEvent() override;

  void StandUp();
  void FollowState();
  void SwitchTo(Ref<ActionStatus> status);

  HashMap<UnitActionStatus, ActionStack> _actionStatus;
  Ref<ActionStatus> current_;
  Ref<ActionStatus> _lockActionStatus;
  std::optional<int32_t> hp_;  // until the mirror knows better
};

}  // namespace QuarnCore::Client::Battles
