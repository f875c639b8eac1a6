#include "zone/host/kinds/guard/instance_guard.h"

#include "zone/data/settings/config.h"
#include "zone/host/combat/collider.h"
#include "zone/host/flags/zone_way_point.h"
#include "zone/host/states/follow/routes.h"
#include "zone/host/states/follow/state_follow.h"
#include "zone/host/states/follow/state_follow_and_attack.h"
#include "zone/host/states/wanderings.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceGuard) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceGuard", Base<InstanceUnit>, Implements<IZoneNPC>);
  d.Property("HasNearPlayer", &InstanceGuard::HasNearPlayer);
}

InstanceGuard::InstanceGuard(InstanceZone& zone, const Host::AddUnit& add)
    : InstanceUnit(zone, add), mCheckInGuardLimit(zone.CFG().AI_NPC_CHECK_IN_GUARD_LIMIT_TIME_MS) {
  MarkKind(kKind.bit);
  const UnitInfo& info = *Info();
  if (info.GuardRangeLimit > 0 && info.GuardRange > info.GuardRangeLimit) {
    throw ArgumentError(std::to_string(info.ID) + " GuardRangeLimit 必须大于 GuardRange");
  }
  OnActivated.Subscribe([this](InstanceUnit&) { onUnitActivated(); });
}

InstanceGuard::~InstanceGuard() = default;

// Not as late as onAdded: the area that it is placed in may already hurt it or give it orders.
void InstanceGuard::Init(const Host::AddUnit& add) {
  InstanceUnit::Init(add);
  pursuit_.Init();
}

void InstanceGuard::onAdded() {
  InstanceUnit::onAdded();
  SetOrginPosition(Position());
}

// ---- The step ----

void InstanceGuard::onUpdateAI() {
  updateBlockMap();
  updateTracingTarget();
  updateRunningPath();
  updateGuardTarget();
  updateBackToOrgin();
  updateHate();
  updateView();
}

void InstanceGuard::updateBlockMap() {
  if (IntersectMap() && Parent().Terrain().TouchMap(*this)) SetPos(mOrginPosition, false);
}

void InstanceGuard::updateTracingTarget() {
  pursuit_.Reach().SetBusy(IsEscorting() || (mRunningPath && !mRunningPath->IsDone()));
  pursuit_.Update();
  const Ref<StateFollowAndAttack> tracing = pursuit_.Tracing();
  if (!tracing) return;
  if (tracing->IsCanNotPass) return backToOrgin();

  InstanceUnit& target = tracing->TargetUnit();
  const bool mayAttack = pursuit_.MayAttack(target, AttackReason::Tracing);
  if (!mayAttack) Hate().Remove(target);
  if (!mayAttack || !pursuit_.Reach().CanGetAt(target)) {
    if (States().CurrentState() == tracing.get()) DoSomething();
    // Also a chase that has just begun: it runs on, but neither holds back recovery nor counts for the leash.
    pursuit_.ForgetChase();
  } else if (States().CurrentIs(StateKind::Skill)) {
    tryLaunchRandomSkillAndCancelCurrentSkill(target, false);
  } else if (States().CurrentIs(StateKind::Idle)) {
    tryMoveScatterTarget(target);
  } else if (pursuit_.LooksAgain()) {
    LookWhileHeldUp(*tracing);
  }
}

void InstanceGuard::updateRunningPath() {
  if (!mRunningPath) return;
  if (States().CurrentState() != mRunningPath.get()) {
    if (States().CurrentIs(StateKind::Idle)) changeState(mRunningPath);
  } else if (mRunningPath->IsDone()) {
    mRunningPath = nullptr;
    if (!pursuit_.Tracing()) ForgetEnemies();  // or those whom it had to leave on its way would draw it back
  } else if (mRunningPath->Target()) {
    mOrginPosition = Position();
  }
}

void InstanceGuard::updateGuardTarget() {
  if (IsEscorting()) {
    SetOrginPosition(mGuardTarget->TargetUnit().Position());
  } else {
    mGuardTarget = nullptr;
  }
}

void InstanceGuard::updateBackToOrgin() {
  if (mBackToPosition == mGuardTarget && !IsReturning()) mBackToPosition = nullptr;
  if (!IsLeashed() || !mCheckInGuardLimit.Update(Parent().UpdateIntervalMS())) return;
  mIsShutOut = mIsShutOut && !IsWithinLeash(Position());
  // One that is rooted fights where it stands, and is called back when it can walk.
  if (MoveSpeedSEC() == 0 || ((IsWithinLeash(Position()) || mIsShutOut) && IsTargetWithinLeash())) return;
  // The way there was too long, not the enemy too far: it would set out again and again.
  if (const InstanceUnit* const target = pursuit_.Target(); target && IsWithinLeash(target->Position()))
    pursuit_.Reach().KeepTo([this](const Vector3& point) { return IsWithinLeash(point); });
  backToOrgin();
}

// An escort is back when it is near its companion.
bool InstanceGuard::IsReturning() const {
  if (!mBackToPosition || StateToCome() != mBackToPosition.get()) return false;
  return mBackToPosition != mGuardTarget || (mGuardTarget->IsOutRange() && !mGuardTarget->IsNoWay());
}

const State* InstanceGuard::StateToCome() const {
  const State* const next = States().NextState();
  return next ? next : States().CurrentState();
}

bool InstanceGuard::IsLeashed() const {
  return Info()->GuardRangeLimit > Info()->GuardRange;
}

bool InstanceGuard::IsWithinLeash(const Vector3& point) const {
  return !IsLeashed() || Collider::Intersects(point, mOrginPosition, Info()->GuardRangeLimit);
}

bool InstanceGuard::IsTargetWithinLeash() const {
  const InstanceUnit* const target = pursuit_.Target();
  return !target || (pursuit_.Tracing()->IsActive() &&
                     Collider::Intersects(*this, *target, Info()->GuardRangeLimit + target->BodyHitSize()));
}

bool InstanceGuard::IsEscorting() const {
  return mGuardTarget && mGuardTarget->IsActive();
}

void InstanceGuard::onUpdateRecover() {
  if (!pursuit_.Tracing()) InstanceUnit::onUpdateRecover();
}

// ---- Decisions ----

void InstanceGuard::DoSomething() {
  const InstanceUnit* const target = States().CurrentIs(StateKind::Skill) ? pursuit_.Target() : nullptr;
  if (!target || !tryMoveScatterTarget(*target)) guard();
}

void InstanceGuard::guard() {
  if (ChaseMostHated(AttackReason::Tracing)) return;
  pursuit_.ForgetChase();
  if (IsEscorting()) {
    changeState(mGuardTarget);
  } else if (mRunningPath && !mRunningPath->IsDone()) {
    changeState(mRunningPath);
  } else if (pursuit_.MostHated()) {
    StartIdle();  // which tries the next of them
  } else {
    guardInPosition(mOrginPosition);
  }
}

void InstanceGuard::onStateChanged(State* old, State& now) {
  if (now.Is(StateKind::Idle)) ChaseMostHated(AttackReason::Tracing);
  if (old && old == mBackToPosition.get()) EndReturn(*old);
}

// One that no way leads home would be called back for ever, so it guards the place that it has got to.
// While only bodies bar the way, it goes on trying, with its eyes open.
void InstanceGuard::EndReturn(State& way) {
  mBackToPosition = nullptr;
  const auto* const home = way.AsKind<StateBackToPosition>();
  if (!home || !home->IsDone() || MoveSpeedSEC() == 0 || IsWithinLeash(Position())) return;
  mIsShutOut = home->IsShutIn();
  if (!mIsShutOut) mOrginPosition = Position();
}

void InstanceGuard::OnResetAI() {
  ForgetEnemies();
  DoSomething();
}

// ---- Orders ----

bool InstanceGuard::FollowAndAttack(InstanceUnit* target, AttackReason reason) {
  if (!pursuit_.Admit(target, reason)) {
    // One who can't be attacked for a moment is to be seen anew.
    if (target && mViewTrigger && !Hate().Contains(*target)) mViewTrigger->ForgetViewed(*target);
    return false;
  }
  SetEnableView(false);  // at once, so that all are seen anew after the fight
  pursuit_.Start(*target);
  return true;
}

void InstanceGuard::SetOrginPosition(const Vector3& pos) {
  mOrginPosition = pos;
  if (mRunningPath && mRunningPath->HasCome()) mRunningPath = nullptr;
}

void InstanceGuard::BeginOrder() {
  mRunningPath = nullptr;
  mGuardTarget = nullptr;
  ForgetEnemies();
}

void InstanceGuard::AttackTo(ZoneWayPoint* start) {
  BeginOrder();
  mRunningPath = New<StateAttackToZoneWayPoint>(*this, start);
  changeState(mRunningPath);
}

void InstanceGuard::PatrolWith(ZoneWayPoint* start, int32_t holdMinTimeMS, int32_t holdMaxTimeMS) {
  BeginOrder();
  mRunningPath = New<StatePatrolWayPoint>(*this, start, holdMaxTimeMS, holdMinTimeMS);
  changeState(mRunningPath);
}

void InstanceGuard::GuardUnit(InstanceUnit& vip) {
  const Ref<StateFollowAndGuard> present =
      IsEscorting() && &mGuardTarget->TargetUnit() == &vip ? mGuardTarget : nullptr;
  BeginOrder();
  const float distance = 2 * BodyBlockSize() + vip.BodyBlockSize();
  mGuardTarget = present ? present : New<StateFollowAndGuard>(*this, vip, distance, Info()->GuardRange);
  changeState(mGuardTarget);
}

// It also comes here each time that it has stepped aside. In a crowd that can't get at its enemies all of them would
// be seen, and the neighbours alarmed, again and again.
void InstanceGuard::guardInPosition(const Vector3& pos) {
  if (mViewTrigger) {
    mViewTrigger->ClearViewd([this](const InstanceUnit& seen) { return pursuit_.Reach().CanGetAt(seen); });
  }
  changeState(New<StateGuardInPosition>(*this, pos));
}

void InstanceGuard::backToOrgin() {
  ForgetEnemies();
  if (!IsReturning()) {
    mBackToPosition = IsEscorting() ? Ref<State>(mGuardTarget) : New<StateBackToPosition>(*this, mOrginPosition);
    changeState(mBackToPosition);
  }
  OnBackToOrgin();
}

void InstanceGuard::idleMove(int32_t timeMS, float range) {
  changeState(New<StateIdleMove>(*this, mOrginPosition, timeMS, range));
}

void InstanceGuard::AttackTo(const Ref<IEditWayPoint>& start) {
  AttackTo(dynamic_cast<ZoneWayPoint*>(start.get()));
}

void InstanceGuard::PatrolWith(const Ref<IEditWayPoint>& start, int32_t holdMinTimeMS, int32_t holdMaxTimeMS) {
  PatrolWith(dynamic_cast<ZoneWayPoint*>(start.get()), holdMinTimeMS, holdMaxTimeMS);
}

void InstanceGuard::GuardUnit(const Ref<IZoneUnit>& vip) {
  if (auto* const unit = dynamic_cast<InstanceUnit*>(vip.get())) GuardUnit(*unit);
}

void InstanceGuard::FollowAndAttack(const Ref<IZoneUnit>& target, AttackReason reason) {
  auto* const enemy = dynamic_cast<InstanceUnit*>(target.get());
  if (enemy) pursuit_.Reach().Forget();
  FollowAndAttack(enemy, reason);
}

// ---- The end ----

void InstanceGuard::ForgetOrders() {
  mRunningPath = nullptr;
  mGuardTarget = nullptr;
  mBackToPosition = nullptr;
}

void InstanceGuard::ClearEvents() {
  InstanceUnit::ClearEvents();
  OnEnemyAdded.Clear();
}

void InstanceGuard::Disposing() {
  InstanceUnit::Disposing();
  if (mViewTrigger) mViewTrigger->Dispose();
  pursuit_.Clear();
  ForgetOrders();
}

void InstanceGuard::ReleaseReferences() {
  OnEnemyAdded.Clear();
  mViewTrigger = nullptr;
  pursuit_.ReleaseReferences();
  ForgetOrders();
  InstanceUnit::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
