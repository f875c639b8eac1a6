/*
 * Picks one point when built, walks toward it in each update, and gives the decision back through
 * DoSomething when StepToward reports an end or a minimal step.
 */
#include "zone/host/kinds/guard/state_move_away.h"

#include "core/numbers/random_utils.h"
#include "geometry/vectors/vector_helper.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/movement/detours.h"

namespace QuarnCore::Game3D::Host {

StateMoveAway::StateMoveAway(InstanceUnit& owner, const InstanceUnit& mover) : State(owner), target(owner.Position()) {
  // A draw of 0.5 gives offset 0, straight away from the mover; 0 gives a quarter turn.
  const float offset = CUtils::NextFloat(unit.RandomN()) * CMath::PI_F - CMath::PI_DIV_2;
  Geometry::VectorHelper::MovePolar(target, DirectionTo(mover, unit) + offset, unit.BodyBlockSize());
}

void StateMoveAway::onStart() {
  unit.SetActionStatus(UnitActionStatus::Move);
}

void StateMoveAway::onUpdate() {
  unit.SetActionStatus(UnitActionStatus::Move);
  if (StepToward(unit, target, true).HasFlag(RESULTS_MOVE_END | MOVE_RESULT_MIN_STEP)) unit.DoSomething();
}

}  // namespace QuarnCore::Game3D::Host
