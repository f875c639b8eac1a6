#pragma once

#include "zone/host/kinds/guard/guard_unit.h"
#include "zone/host/kinds/guard/pursuit.h"
#include "zone/host/space/view_trigger.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

class StateAttackTo;
class StateFollowAndGuard;

// The unit that the computer fights with. It watches around itself, chases whom it hates most, alarms its neighbours,
// and goes home when it was led too far. After a fight it takes up its escort, or else its path, or else its post.
class InstanceGuard : public InstanceUnit, public IGuardUnit, public virtual IZoneNPC, protected IViewTriggerListener {
 public:
  static constexpr KindOf<InstanceGuard> kKind{ObjectKind::Guard};
  // A template that sees farther than its leash reaches is an error.
  InstanceGuard(InstanceZone& zone, const Host::AddUnit& add);
  ~InstanceGuard() override;
  void Init(const Host::AddUnit& add) override;

  // (guard, enemy): a handler may keep it from hating one that it has seen or was hurt by.
  VetoEvent<InstanceGuard&, InstanceUnit&> OnEnemyAdded;

  InstanceUnit* TracingTarget() const { return pursuit_.Target(); }
  HateSystem& Hate() const { return pursuit_.Hate(); }
  virtual Vector3 GetOrginPosition() const { return mOrginPosition; }
  bool HasNearPlayer() const { return SpaceUserTag().HasNearPlayer(); }
  // Its step decides this anew.
  virtual void SetEnableView(bool enable);

  // ---- Orders ----
  // One to walk a path or to escort forgets the one before and all enemies, and the guard looks around.

  // Ends a march that has come to its last point, and only waits for room there.
  void SetOrginPosition(const Vector3& pos) override;
  void SetOrginPosition(float x, float y, float z) final { SetOrginPosition(Vector3(x, y, z)); }
  void AttackTo(ZoneWayPoint* start) override;
  void PatrolWith(ZoneWayPoint* start, int32_t holdMinTimeMS, int32_t holdMaxTimeMS) override;
  bool FollowAndAttack(InstanceUnit* target, AttackReason reason) override;
  void GuardUnit(InstanceUnit& vip) override;
  virtual void guardInPosition(const Vector3& pos);
  // Forgets its enemies, and watches again when it is back. On the way home only a hit stops it. Where no way leads
  // home, it guards the place that it has got to.
  virtual void backToOrgin();
  // Wanders around its origin.
  virtual void idleMove(int32_t timeMS, float range);

  void DoSomething() override;
  void ReleaseReferences() override;
  QUARN_DESCRIBED(InstanceGuard);

 protected:
  // Its decision when nothing else runs.
  virtual void guard();
  virtual void OnBackToOrgin() {}

  // ---- The phases of its step ----

  virtual void updateBlockMap();
  virtual void updateTracingTarget();
  virtual void updateRunningPath();
  virtual void updateGuardTarget();
  virtual void updateBackToOrgin();
  virtual void updateHate() { Hate().Update(); }
  virtual void updateView();

  // ---- Enemies and neighbours (guard_senses.cpp) ----

  virtual std::unique_ptr<ViewTrigger> CreateViewTrigger(InstanceZone& zone);
  virtual void onUnitActivated();
  // False when a handler has refused the enemy.
  virtual bool onAddHateLook(InstanceUnit& enemy);
  virtual bool onAddHateDamage(InstanceUnit& attacker, AttackSource& attack, int32_t reduceHP);
  // Alarms the guards of its force.
  virtual void onAddHateGroup(InstanceUnit& enemy);
  // Whether it steps aside from a unit that it overlaps.
  virtual bool tryMoveScatterTarget(const InstanceUnit& target);

  bool Select(ViewTrigger&, InstanceUnit& unit) override;
  void OnObjectEnterView(ViewTrigger&, InstanceUnit& unit) override;
  void onDamaged(InstanceUnit& attacker, AttackSource& attack, int32_t reduceHP) override;
  void onMoveBlockWithObject(InstanceUnit& other) override;
  bool onGetaway(InstanceUnit& mover) override;

  void onAdded() override;
  void onUpdateAI() override;
  void onUpdateRecover() override;
  void onStateChanged(State* old, State& now) override;
  void OnResetAI() override;
  void ClearEvents() override;
  void Disposing() override;

 private:
  // The same orders, as scripts give them.
  void AttackTo(const Ref<IEditWayPoint>& start) final;
  void PatrolWith(const Ref<IEditWayPoint>& start, int32_t holdMinTimeMS, int32_t holdMaxTimeMS) final;
  void GuardUnit(const Ref<IZoneUnit>& vip) final;
  void FollowAndAttack(const Ref<IZoneUnit>& target, AttackReason reason) final;

  bool ChaseMostHated(AttackReason reason) { return FollowAndAttack(pursuit_.MostHated(), reason); }
  const State* StateToCome() const;
  bool IsWatching() const;
  bool IsAtALoss();
  bool IsReturning() const;
  bool IsEscorting() const;
  bool IsLeashed() const;
  bool IsWithinLeash(const Vector3& point) const;
  bool IsTargetWithinLeash() const;
  bool HearsAlarm(const InstanceGuard& alarmed, const InstanceUnit& enemy) const;
  void LookWhileHeldUp(const StateFollowAndAttack& chase);
  void ForgetEnemies();
  void BeginOrder();
  void EndReturn(State& way);
  void ForgetOrders();

  Pursuit pursuit_{*this};
  std::unique_ptr<ViewTrigger> mViewTrigger;  // none until it is activated
  Ref<StateAttackTo> mRunningPath;
  Ref<StateFollowAndGuard> mGuardTarget;
  Ref<State> mBackToPosition;  // also the escort's own state, when it was called off an enemy
  Vector3 mOrginPosition;
  bool mIsShutOut = false;  // beyond its leash, where bodies bar the way home
  TimeInterval mCheckInGuardLimit;
};

}  // namespace QuarnCore::Game3D::Host
