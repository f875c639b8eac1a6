/*
 * Builds a unit's copy and carries it through its ticks. What the simulation says lands in mPos,
 * mDirectionChange and mRemoteState; Update() brings the shown position, direction and state after
 * it and announces state changes last. Init() must come before the first tick, since it makes
 * mLocalPos; OnAdded() then brings the auras, the buffs and a jump already under way. In a zone
 * forced by the server the shown position is set outright by SyncPos().
 */
#include "zone/mirror/unit/layer_unit.h"

#include <cmath>

#include "zone/data/helpers/move_helper.h"
#include "zone/mirror/layer_zone.h"
#include "zone/mirror/slave_factory.h"

namespace QuarnCore::Game3D::Slave {

using Zone::UnitSyncModifer;

namespace {

// Pets and triggers never touch objects, whatever was synced. A building goes by its size alone,
// so one of size 0 doesn't either.
bool TouchesObjects(const Zone::UnitInfo& info, const Zone::SyncUnitInfo& syn) {
  using enum Zone::UnitInfo::UnitType;
  if (info.UType == TYPE_PET || info.UType == TYPE_TRIGGER) return false;
  return info.UType == TYPE_BUILDING ? info.BodySize > 0 : syn.IsTouchObj();
}

}  // namespace

// The base reads syn->ObjectID before `syn` is moved from; the later initialisers must use the
// members Info and SyncInfo, not the parameters. A turn speed of NaN in the template stands for
// the configured one.
LayerUnit::LayerUnit(Ref<Zone::UnitInfo> info, Ref<Zone::SyncUnitInfo> syn, LayerZone& parent)
    : LayerZoneEntity(syn->ObjectID, parent),
      Info(std::move(info)),
      SyncInfo(std::move(syn)),
      TurnSpeedSEC(std::isnan(Info->TurnSpeedSEC) ? Templates().CFG->UNIT_TURN_SPEED_SEC : Info->TurnSpeedSEC),
      mDisplayName(ZoneSlaveFactory::Factory().ToClientDisplayName(*Info, *SyncInfo)),
      IsAttackRangeIncludeBodySize(Templates().CFG->OBJECT_ATTACK_RANGE_INCLUDE_BODYSIZE),
      mMoveSpeedSEC(Info->MoveSpeedSEC),
      mBodySize(Info->BodySize),
      mBodyHitSize(Info->BodyHitSize),
      mTouchObj(TouchesObjects(*Info, *SyncInfo)),
      mDirectionChange(SyncInfo->direction) {
  mDirection = SyncInfo->direction;
  ForceState(SyncInfo->status, SyncInfo->sub_status);
  Components.RegisterComponentTag<ZeroGravityFlyComponent>();
}

void LayerUnit::Init() {
  mLocalPos = Parent().Terrain3D()->CreateUnitPosition(*this);
  // Writes into mLocalPos, so that has to be made first.
  ForceSyncPos(SyncInfo->pos);
  DoSync(*SyncInfo->fields);
  ResetSkills();
}

void LayerUnit::OnAdded() {
  SyncAuraStatus(SyncInfo->CurrentAuraStatus);
  SyncBuffStatus(SyncInfo->CurrentBuffStatus);
  StartFly(SyncInfo->speed_z, SyncInfo->fields->currentGravity, kUnset);
}

void LayerUnit::Disposing() {
  LayerZoneEntity::Disposing();
  ClearEvents();
  mBuffStatus.Clear();
  mAuraStatus.Clear();
  mSkillStatus.Clear();
  mEnvironmentVarMap.Clear();
  mChantingSkill.reset();
  mCurrentSkillAction = nullptr;
  mLastLaunchSkill = nullptr;
  mHitFlyState = nullptr;
  mPickEvent = nullptr;
}

// ---- The tick ----

void LayerUnit::UpdateAI() {
  updateSkillAction(Parent().CurrentIntervalMS());
}

void LayerUnit::Update() {
  const int32_t interval = Parent().CurrentIntervalMS();
  // Looked at before this tick's move, so a landing is noticed in the next tick. End() also tells
  // whoever holds the FallingDown that StartFly() gave out.
  if (mHitFlyState && (mHitFlyState->IsEnd || !mLocalPos->IsInAir())) std::exchange(mHitFlyState, nullptr)->End();
  UpdatePos(interval);
  if (mDeadTime && mDeadTime->Update(interval)) mDeadTime.reset();
  if (!IsHeld()) {
    UpdateSkills(interval);
    UpdateBuffs(interval);
    if (mPickEvent) mPickEvent->Update(interval);
  }
  UpdateState(nullptr);
}

// ---- Position ----

void LayerUnit::ForceSyncPos(const Vector3& pos) {
  mPos = pos;
  mLocalPos->SetPos(pos);
}

void LayerUnit::SetDirection(float direction, bool smooth) {
  mDirectionChange = direction;
  if (!smooth) mDirection = direction;
}

void LayerUnit::TurnStep(int32_t intervalMS) {
  if (IsTurning())
    mDirection = Helper::MoveHelper::DirectionChange(mDirection, mDirectionChange, TurnSpeedSEC, intervalMS);
}

bool LayerUnit::IsNeedFixPos(const ILayerUnitPosition& local_pos, const Vector3& remote_pos) const {
  return Vector3::Distance(local_pos.Position(), remote_pos) >= Parent().MinStep();
}

void LayerUnit::UpdatePos(int32_t intervalMS) {
  TurnStep(intervalMS);
  if (Parent().IsForcedByServer()) return;
  mLocalPos->Update(mPos, intervalMS);
  const bool arrived = mLocalPos->FixPos(mPos, intervalMS);
  // The other half of the lag in SyncState(): a unit still shown moving has caught up, so it now
  // takes the state that was held back.
  if (arrived && StateHelper::IsControlMoveable(mCurrentMainState) && !StateHelper::IsControlMoveable(RemoteStatus())) {
    SyncCurrentState(mRemoteState);
  }
}

void LayerUnit::SyncPos(const Zone::UnitSyncPos& pos) {
  if (pos.HasModifer(UnitSyncModifer::LayerUpward)) LayerUpward = pos.LayerUpward();
  if (pos.HasModifer(UnitSyncModifer::Posistion)) {
    mPos = pos.Position();
    if (Parent().IsForcedByServer()) mLocalPos->SetPos(mPos);
  }
  if (pos.HasModifer(UnitSyncModifer::Direction)) {
    mDirectionChange = pos.Direction();
    TurnStep(Parent().CurrentIntervalMS());
  }
  // Comes after the position, because SyncState() measures the lag against the new mPos.
  SyncState(pos);
}

void LayerUnit::DoUnitForceSyncPosEvent(const Zone::UnitForceSyncPosEvent& e) {
  ForceSyncPos(e.Position);
  SetDirection(e.Direction, false);
  LayerUpward = e.LayerUpward;
  ForceState(e.UnitMainState, e.UnitSubState);
}

Ref<FallingDown> LayerUnit::StartFly(float z_speed, float gravity, float z_limit) {
  if (z_speed == 0) return nullptr;
  mLocalPos->StartJump(z_speed, gravity > 0 ? gravity : Parent().Gravity(), z_limit);
  return mHitFlyState = New<FallingDown>();
}

void LayerUnit::EndFall() {
  if (mHitFlyState) mHitFlyState->End();
}

Ref<ZeroGravityFlyComponent> LayerUnit::ZeroGravityFly() {
  Ref<LayerObjectComponent> found;
  Components.TryGetComponent(TypeOf<ZeroGravityFlyComponent>(), found, true);
  return StaticCast<ZeroGravityFlyComponent>(found);
}

bool LayerUnit::IsZeroGravityFly() {
  const auto flight = ZeroGravityFly();
  return flight && flight->IsStarted();
}

// ---- State ----

// A unit that has stopped in the simulation goes on walking here until it has caught up.
void LayerUnit::SyncState(const Zone::UnitSyncPos& pos) {
  // Stored first: the test below reads RemoteStatus(), and UpdatePos() later takes a held-back
  // state from here.
  mRemoteState.Sync(pos);
  // Only Idle is held back. With a MinStep() of 0.1, a body 0.5 away keeps moving and takes just
  // the sub state; one 0.05 away stops at once.
  const bool lags = !Parent().IsForcedByServer() && StateHelper::IsControlMoveable(mCurrentMainState) &&
                    RemoteStatus() == UnitActionStatus::Idle && IsNeedFixPos(*mLocalPos, mPos);
  if (lags) {
    SyncCurrentSubState(pos);
  } else {
    SyncCurrentState(pos);
  }
}

void LayerUnit::SetMainState(UnitActionStatus state) {
  if (std::exchange(mCurrentMainState, state) != state) mMarkMainStateDirty = true;
}

void LayerUnit::ForceSyncCurrentState(UnitActionStatus state, const Text& sub) {
  SetMainState(state);
  if (mCurrentSubState == sub) return;
  mCurrentSubState = sub;
  mMarkSubStateDirty = true;
}

void LayerUnit::SyncCurrentState(const Zone::UnitSyncPos& pos) {
  if (pos.HasModifer(UnitSyncModifer::MainState)) SetMainState(pos.UnitMainState());
  SyncCurrentSubState(pos);
}

void LayerUnit::SyncCurrentSubState(const Zone::UnitSyncPos& pos) {
  // Handing back the current main state leaves it unmarked, so only the sub state can change.
  if (pos.HasModifer(UnitSyncModifer::SubState)) ForceSyncCurrentState(mCurrentMainState, pos.UnitSubState());
}

// Goes through mRemoteState as well. Were only the shown state set, the next arrival in
// UpdatePos() could bring back an older one.
void LayerUnit::ForceState(uint8_t state, const Text& sub) {
  mRemoteState.SetUnitMainState(static_cast<UnitActionStatus>(state));
  mRemoteState.SetUnitSubState(sub);
  SyncCurrentState(mRemoteState);
}

void LayerUnit::DoForceSyncStateEvent(const Zone::UnitForceSyncStateEvent& e) {
  ForceState(e.UnitMainState, e.UnitSubState);
}

// Runs ahead of the simulation: mRemoteState stays as it was, and a later SyncPos() may overrule
// this state.
void LayerUnit::PreSetCurrentMainState(UnitActionStatus state, const Ref<Zone::ObjectEvent>& msg) {
  SetMainState(state);
  UpdateState(msg);
}

void LayerUnit::UpdateState(const Ref<Zone::ObjectEvent>& msg) {
  // The mark is cleared before the call, so a change made by a listener marks it again and isn't
  // lost. The state is passed as a copy, which such a change doesn't alter.
  if (std::exchange(mMarkMainStateDirty, false)) OnActionChanged(*this, UnitActionStatus(mCurrentMainState), msg);
  if (std::exchange(mMarkSubStateDirty, false)) OnSubActionChanged(*this, Text(mCurrentSubState));
}

// An index outside the list counts as off. The list starts empty, so until it is filled no line is
// on.
bool LayerUnit::IsTimeLineEnable(int32_t index) const {
  return index >= 0 && index < mTimeLines.Count() && mTimeLines[index];
}

}  // namespace QuarnCore::Game3D::Slave
