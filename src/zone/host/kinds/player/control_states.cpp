/*
 * Turns a client's input into movement through four states: reported positions, joystick, jumps
 * and the client's own moves. OnControlAction mostly stores what arrives, even while the state
 * isn't current, and the state's start and update apply it to the unit. The jump state and the
 * custom state also act at once on input that comes while they run. Fields that a jump request
 * leaves out arrive as NaN and are filled from the unit, the zone or earlier input.
 */
#include "zone/host/kinds/player/control_states.h"

#include <cmath>

#include "geometry/vectors/vector_helper.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

template <class Action>
const Action* ActionAs(const Zone::ObjectAction& act) {
  return dynamic_cast<const Action*>(&act);
}

// The client gives only the sign; how fast is the unit's own matter.
float SignedSpeed(const InstanceUnit& unit, float input) {
  // With a unit speed of 5, an input of 0.3 gives 5 and one of -0.3 gives -5.
  return unit.MoveSpeedSEC() * Geometry::VectorHelper::GetDirection(input);
}

float SetOr(float value, float otherwise) {
  // NaN stands for a value not given, so that 0 remains a real one.
  return std::isnan(value) ? otherwise : value;
}

void Hover(InstanceUnit& unit) {
  unit.SetGravity(0);
  unit.SetZSpeedSEC(0);
}

UnitActionStatus MoveOrIdle(bool moves) {
  return moves ? UnitActionStatus::Move : UnitActionStatus::Idle;
}

}  // namespace

ControlStates::ControlStates(InstanceUnit& player)
    : Custom(New<StatePlayerCustomAction>(player)),
      Move(New<StatePlayerControlMove>(player)),
      UpdateMove(New<StatePlayerUpdateMove>(player)),
      Jump(New<StateControlJump>(player)) {}

void PlaceAsReported(InstanceUnit& unit, const Zone::UnitUpdatePosAction& report) {
  unit.FaceTo(report.d);
  unit.SetPos(report.pos, unit.IntersectMap());
}

void IStateControllable::OnReconnected() {
  unit.SetActionStatus(unit.CurrentActionStatus());
}

bool IStateControllable::IsCurrent() const {
  return unit.States().CurrentState() == this && !unit.IsDead();
}

// ---- By reports ----

void StatePlayerUpdateMove::OnControlAction(const Zone::ObjectAction& action) {
  if (const auto* report = ActionAs<Zone::UnitUpdatePosAction>(action)) {
    // The position is only kept here; IsPosChanged tells whether the unit is elsewhere.
    act = Report{report->pos, report->st == UnitActionStatus::Move};
  } else if (ActionAs<Zone::UnitStopMoveAction>(action)) {
    LetGo();
  }
}

void StatePlayerUpdateMove::LetGo() {
  // Ends the movement but keeps the reported position, which may not have been taken up yet.
  if (act) act->moves = false;
}

bool StatePlayerUpdateMove::IsPosChanged() const {
  return act && act->pos != unit.Position();
}

void StatePlayerUpdateMove::onUpdate() {
  unit.SetActionStatus(MoveOrIdle(!IsIdle()));
}

// ---- By the joystick ----

void StatePlayerControlMove::OnControlAction(const Zone::ObjectAction& act) {
  if (const auto* axis = ActionAs<Zone::UnitAxisAction>(act)) {
    const auto* flight = ActionAs<Zone::UnitAxis3DAction>(act);
    has_input_ = true;
    is_3d_ = flight != nullptr;
    mAction.distance = axis->distance;
    mAction.angle = axis->angle;
    mAction.faceto = axis->faceto;
    // Plain joystick input sets both flight speeds to 0, so none is left over from earlier 3D
    // input.
    mAction.ZControlSpeed = flight ? flight->ZControlSpeed : 0;
    mAction.XYControlSpeed = flight ? flight->XYControlSpeed : 0;
  } else if (ActionAs<Zone::UnitStopMoveAction>(act)) {
    LetGo();
  }
}

void StatePlayerControlMove::onStart() {
  unit.SetActionStatus(MoveOrIdle(IsMove()));
}

void StatePlayerControlMove::onUpdate() {
  // Before the first input the unit neither turns nor moves.
  unit.SetActionStatus(MoveOrIdle(has_input_ && Steer()));
}

bool StatePlayerControlMove::Steer() {
  unit.FaceTo(mAction.faceto);
  if (is_3d_ && unit.Movement().PreAxisZeroGravity(&mAction, zone.UpdateIntervalMS())) return true;
  // A stick at rest still turns the unit, in the line above, but shows it as idle.
  if (mAction.distance == 0) return false;
  unit.Movement().MoveBlockTo(mAction.angle, SignedSpeed(unit, mAction.distance), zone.UpdateIntervalMS(), true);
  return true;
}

// ---- Jumps ----

void StateControlJump::OnControlAction(const Zone::ObjectAction& act) {
  if (const auto* axis = ActionAs<Zone::UnitAxisAction>(act)) {
    direction = axis->angle;
    // Taken in before and during a jump, so the stick steers in the air; a distance of 0 stops the
    // sideways movement.
    moveSpeed = SignedSpeed(unit, axis->distance);
    if (IsCurrent()) unit.FaceTo(axis->faceto);
  } else if (const auto* jump = ActionAs<Zone::UnitJumpAction>(act)) {
    direction = SetOr(jump->Direction, direction);
    // Without a speed of its own the jump keeps the one from the last input.
    if (!std::isnan(jump->MoveSpeed)) moveSpeed = SignedSpeed(unit, jump->MoveSpeed);
    speedz = SetOr(jump->ZSpeed, unit.Info()->JumpZSpeed);
    gravity = SetOr(jump->Gravity, zone.Gravity());
    // A further jump request in the air starts a new jump from there.
    if (IsCurrent()) onStart();
  }
}

bool StateControlJump::onBlock(State& newState) {
  // Until the fall has ended only this state itself or one of kind NoneControllable may replace
  // it.
  return !falldown || falldown->IsEnd() || &newState == this || newState.Is(StateKind::NoneControllable);
}

void StateControlJump::onStart() {
  unit.SetActionStatus(UnitActionStatus::Jump);
  falldown = unit.StartJump(speedz, gravity);
}

void StateControlJump::onUpdate() {
  unit.SetActionStatus(UnitActionStatus::Jump);
  if (moveSpeed != 0) unit.Movement().MoveAirTo(direction, moveSpeed, zone.UpdateIntervalMS());
  if (!falldown || falldown->IsEnd()) unit.DoSomething();
}

// ---- The client's own moves ----

void StatePlayerCustomAction::OnControlAction(const Zone::ObjectAction& act) {
  const auto* custom = ActionAs<Zone::UnitClientCustomMoveAction>(act);
  // Stored even before the state starts, because onStart shows it.
  if (custom) sub_state_ = custom->SubState;
  // Only its stop takes back what it changes and shows, so it does that only while it runs.
  if (!IsStarted() || unit.IsDead()) return;
  if (custom) {
    onStart();
  } else if (const auto* jump = ActionAs<Zone::UnitJumpAction>(act)) {
    Leap(*jump);
  } else if (const auto* report = ActionAs<Zone::UnitUpdatePosAction>(act)) {
    PlaceAsReported(unit, *report);
    unit.SetActionSubState(report->subst, false);
  }
}

void StatePlayerCustomAction::Leap(const Zone::UnitJumpAction& jump) {
  unit.SetGravity(SetOr(jump.Gravity, unit.Gravity()));
  unit.SetZSpeedSEC(SetOr(jump.ZSpeed, unit.ZSpeedSEC()));
  if (std::isnan(jump.MoveSpeed)) return;
  // Of several leaps in a row only the first saves the speed. From 5, leaps at 12 and then 15
  // still leave 5 to go back to, where saving each time would leave 12.
  if (!HasLeapSpeed()) speed_before_ = unit.MoveSpeedSEC();
  unit.SetMoveSpeed(jump.MoveSpeed);
  // Read back from the unit, so that HasLeapSpeed compares with what the unit really took on.
  leap_speed_ = unit.MoveSpeedSEC();
}

bool StatePlayerCustomAction::HasLeapSpeed() const {
  // False once something else has set another speed. If the unit was rooted to 0 during a leap at
  // 12, onStop leaves it at 0.
  return leap_speed_ && *leap_speed_ == unit.MoveSpeedSEC();
}

bool StatePlayerCustomAction::onBlock(State& newState) {
  // Current but no longer started means that it has run its course, and any state may follow.
  const bool isOver = IsCurrent() && !IsStarted();
  return isOver || newState.Is(StateKind::NoneControllable);
}

void StatePlayerCustomAction::onStart() {
  Hover(unit);
  unit.SetActionStatus(UnitActionStatus::ClientCustom);
  unit.SetActionSubState(sub_state_, false);
}

// Who was rooted or freed meanwhile stays so.
void StatePlayerCustomAction::onStop() {
  unit.SetActionSubState({}, true);
  // Takes back the hovering that onStart began.
  unit.SetGravity(zone.Gravity());
  unit.SetZSpeedSEC(0);
  // The leap's speed must be compared before it is forgotten below, or the old speed would never
  // return.
  if (HasLeapSpeed()) unit.SetMoveSpeed(speed_before_);
  leap_speed_.reset();
}

}  // namespace QuarnCore::Game3D::Host
