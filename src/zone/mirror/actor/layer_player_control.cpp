/*
 * Moves the actor on the client for one tick and reports the result. Control first steers by stick
 * or at rest, then steps the predicted skill, then the move that a skill may have started, then
 * corrects the place, and last sends a report if it differs from the previous one. The order
 * matters: a skill's step uses the steering of the same tick, and a move begun by a key frame runs
 * in the tick that starts it. The two steering methods change the actor and return the state to
 * report.
 */
#include "zone/data/helpers/move_helper.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/layer_zone.h"

// The tick of an actor that the client moves.
namespace QuarnCore::Game3D::Slave {

bool LayerPlayer::IsCanControlMove() const {
  if (CurrentState() != UnitActionStatus::Skill) return StateHelper::IsControllable(CurrentState());
  // In the skill state without a local action moving is allowed, whereas IsCanControlFaceTo
  // refuses to turn the actor then.
  return !CurrentSkillAction() || CurrentSkillAction()->IsControlMoveable;
}

bool LayerPlayer::IsCanControlFaceTo() const {
  if (CurrentState() != UnitActionStatus::Skill) return StateHelper::IsControllable(CurrentState());
  return CurrentSkillAction() && CurrentSkillAction()->IsControlFaceable;
}

void LayerPlayer::Control(int32_t intervalMS) {
  const Ref<Zone::UnitAxisAction> axis = mSendAxis;
  const UnitActionStatus state =
      axis && axis->distance != 0 ? SteerByStick(axis, intervalMS) : SteerAtRest(axis, intervalMS);
  // The skill is looked up again, since SteerByStick may just have cleared it.
  if (PredictedSkill()) updateSkillAction(intervalMS);
  if (mSkillMove && mSkillMove->Update(intervalMS)) mSkillMove = nullptr;
  // In a state the player controls, the client's place stands and no correction is made. A skill's
  // move is spared too, as pulling the actor back would work against it. A gap exactly as large as
  // the minimum range is still left alone.
  if (StateHelper::NotControllable(CurrentState()) && !mSkillMove &&
      Vector3::Distance(Position(), mPos) > Parent().AsyncUnitPosModifyMinRange) {
    LocalPos().FixPos(mPos, intervalMS);
  }
  if (IsEnable()) ReportPosition(state);
}

// Floating without gravity does not count as a jump, so the given state is kept.
UnitActionStatus LayerPlayer::OrJump(UnitActionStatus grounded) {
  return IsInAir() && !IsZeroGravityFly() ? UnitActionStatus::Jump : grounded;
}

UnitActionStatus LayerPlayer::SteerByStick(const Ref<Zone::UnitAxisAction>& axis, int32_t intervalMS) {
  const auto move = [&] {
    if (!Moves().PreAxisZeroGravity(axis.get(), intervalMS)) Moves().PreAxisMove(*axis, intervalMS);
  };
  if (const auto skill = PredictedSkill()) {
    // The local reference keeps the finished skill alive after clearing, so it can still take the
    // stick below. The direction is reset to the server's before the action goes.
    if (skill->IsDone()) {
      mDirection = ServerDirection();
      clearSkillAction();
    }
    skill->controlMoveTo(axis);
    // IsDone is asked a second time because controlMoveTo can finish a skill that movement
    // cancels. The stick is then sent on, so that the simulation learns of the movement.
    if (skill->IsDone() || skill->IsControlMoveable) SendAction(axis);
    return UnitActionStatus::NA;
  }
  UnitActionStatus state = UnitActionStatus::NA;
  // An action that is not predicted lets the actor walk if it allows so, but the main state is
  // left as it is.
  if (CurrentSkillAction()) {
    if (IsCanControlMove()) Moves().PreAxisMove(*axis, intervalMS);
  } else if (CurrentState() == UnitActionStatus::ClientCustom) {
    state = UnitActionStatus::ClientCustom;
    move();
  } else if (mSkillMove) {
    return state;
  } else {
    state = OrJump(UnitActionStatus::Move);
    if (IsCanControlMove()) {
      move();
      PreSetCurrentMainState(state, nullptr);
    }
  }
  // Turning is checked apart from moving, since an action may allow one and not the other.
  if (IsCanControlFaceTo()) PreFaceTo(axis->faceto);
  return state;
}

// Without any input. Only its own run goes on until the next one: what it has mirrored was the simulation's.
UnitActionStatus LayerPlayer::Unsteered() {
  if (!StateHelper::IsControlMoveable(CurrentState())) return CurrentState();
  // A run goes on without input only if the client itself last reported Move. After a change of
  // mode or the start of guarding mLastSendPos is null, so a mirrored Move ends as Idle, or as
  // Jump in the air.
  const bool runs = mLastSendPos && mLastSendPos->st == UnitActionStatus::Move;
  return runs && CurrentState() == UnitActionStatus::Move ? UnitActionStatus::Move : OrJump(UnitActionStatus::Idle);
}

UnitActionStatus LayerPlayer::SteerAtRest(const Ref<Zone::UnitAxisAction>& axis, int32_t intervalMS) {
  const Ref<Zone::UnitUpdatePosAction> placed = mSendPos;  // never given together with an axis
  UnitActionStatus state = CurrentState();
  if (state == UnitActionStatus::ClientCustom) {
    if (axis) PreFaceTo(axis->faceto);
  } else if (!axis) {
    state = placed ? placed->st : Unsteered();
  } else {
    state = OrJump(UnitActionStatus::Idle);
    if (StateHelper::IsControllable(CurrentState())) {
      // A stick at distance 0 can still move an actor that floats, and the state is then Move
      // instead of Idle.
      if (Moves().PreAxisZeroGravity(axis.get(), intervalMS)) state = UnitActionStatus::Move;
      PreSetCurrentMainState(state, nullptr);
      PreFaceTo(axis->faceto);
    }
  }

  if (const auto skill = PredictedSkill()) {
    // A missing axis is passed on too: it makes the skill forget the point it was walking to.
    skill->controlMoveTo(axis);
  } else if (placed) {
    if (IsCanControlFaceTo()) PreFaceTo(placed->d);
    if (!IsCanControlMove()) return state;
    // While a skill action runs, the actor is placed without touching its main state, which would
    // otherwise leave the skill.
    if (!CurrentSkillAction()) PreSetCurrentMainState(placed->st, nullptr);
    Moves().PreSetPos(placed->pos);
  } else if (StateHelper::IsControlMoveable(CurrentState())) {
    PreSetCurrentMainState(state, nullptr);
  }
  return state;
}

void LayerPlayer::ReportPosition(UnitActionStatus state) {
  const Zone::UnitUpdatePosAction report(ObjectID(), Position(), mDirection, state,
                                         mSendPos ? mSendPos->subst : std::nullopt);
  // An actor that stands still sends one report and then stays silent until its place, direction,
  // state or substate differs.
  if (report.DataEquals(mLastSendPos)) return;
  mLastSendPos = New<Zone::UnitUpdatePosAction>(report);
  SendAction(New<Zone::UnitUpdatePosAction>(report));  // not the one that is kept: the driver sets its sender
}

void LayerPlayer::PreFaceTo(float x, float y) {
  // The actor's own place gives no direction, so the facing is kept.
  if (x != X() || y != Y()) PreFaceTo(CMath::GetDegree(X(), Y(), x, y));
}

void LayerPlayer::PreTurnTo(Vector2 target, float turnSpeed, int32_t intervalMS) {
  PreFaceTo(Helper::MoveHelper::DirectionChange(Vector2(Position()), mDirection, target, turnSpeed, intervalMS));
}

Ref<ISkillAction> LayerPlayer::CreateSkillAction(const Ref<SkillState>& ss) {
  // The choice is made once, when the action is created. PredictedSkill later tells the two kinds
  // apart by their class, not by the present mode.
  if (IsClientControlMove()) return New<PreSkillByClient>(*this, ss);
  return New<PreSkillByServer>(*this, ss);
}

Ref<PreSkillStartMove> LayerPlayer::PreSkillMove(const Zone::StartMove& move) {
  // The skill that began the old move may still hold it, and sees from IsEnd that it is over.
  // Control updates just the new one.
  if (mSkillMove) mSkillMove->Stop();
  return mSkillMove = New<PreSkillStartMove>(*this, move);
}

LayerUnit* LayerPlayer::PreGetSkillAttackableFirstTarget(const Zone::SkillTemplate& skill, bool& directionChange) {
  const auto in_reach = ObjectPool().AllocList<LayerUnit*>();
  Parent().Space().GetSkillAttackableUnits(*this, skill, *in_reach);
  const float half = skill.AttackAngle / 2;
  // The fan is centred on the facing: an AttackAngle of 90 and a facing of 30 give -15 to 75.
  const Geometry::VoxelFan fan(Position(), GetSkillAttackRange(skill), BodyHeight(), mDirection - half,
                               mDirection + half);
  LayerSpace::Nearest<LayerUnit> nearest{Position()};
  for (LayerUnit* unit : *in_reach) {
    // This is overwritten for each unit looked at, and is true when the nearest is returned. With
    // no unit in reach it keeps the caller's value, so the caller has to set it beforehand.
    directionChange = !unit->VoxelHitBody().Intersects(fan);
    if (!directionChange) return unit;
    nearest.Offer(*unit);
  }
  return nearest.found;
}

}  // namespace QuarnCore::Game3D::Slave
