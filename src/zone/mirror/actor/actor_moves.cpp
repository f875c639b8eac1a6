/*
 * Works out where one step takes the actor and writes the outcome to its local position. A step
 * records its start and offset, crosses the terrain, slides round static blocks and, except in a
 * jump, units, and ends in KeepOut, which undoes it if it still led into a block. The flags and
 * the touched object travel in the Step, while the position is shared by all stages: each reads
 * what the last one left. The elastic push works outside these stages and moves the actor
 * directly.
 */
#include "zone/mirror/actor/actor_moves.h"

#include <cmath>

#include "geometry/vectors/vector_helper.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/data/shapes/zone_shapes.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Game3D::Slave {

using Geometry::VectorHelper::PolarStep;
using Helper::MoveHelper::GetDistance;

// Callers return a Step as a MoveBlockResult, which slices off the start and offset; these matter
// just while the step runs.
struct ActorMoves::Step : MoveBlockResult {
  Vector3 start;
  Vector2 offset;
};

ILayerPlayerPosition& ActorMoves::Body() const {
  return dynamic_cast<ILayerPlayerPosition&>(actor_.LocalPos());
}

ActorMoves::Step ActorMoves::Begin(Vector2 offset) const {
  return {{}, actor_.Position(), offset};
}

void ActorMoves::PreSetPos(const Vector3& pos) {
  actor_.LocalPos().SetPos(pos);
}

bool ActorMoves::TryPlace(Vector3 point) {
  // An actor that doesn't touch the map is placed without asking the terrain.
  if (actor_.TouchMap() && !actor_.Parent().Terrain3D()->TryMoveTo(point)) return false;
  actor_.LocalPos().SetPos(point);
  return true;
}

bool ActorMoves::TryMoveToObjectBorder(const ILayerZoneEntity& touched, const Vector3& start, float addX, float addY) {
  const LayerZone& zone = actor_.Parent();
  if (const IZoneShape* shape = touched.ZoneShape()) {
    Vector2 point(start);
    return shape->MoveBesideBorder(point, {addX, addY}, zone.MinStep()) && TryPlace(Vector3(point, start.Z));
  }
  const auto* unit = dynamic_cast<const LayerUnit*>(&touched);
  if (!unit) return false;
  const float toward = CMath::GetDegree(start.X, start.Y, unit->X(), unit->Y());
  // Heading almost straight at the unit leaves no side to slide to, so the move is refused. The
  // window opens ElasticAngle to one side of the heading.
  if (CMath::RadiansInRange(toward, CMath::GetDegree(addX, addY) - zone.ElasticAngle(), zone.ElasticAngle2()))
    return false;
  // The actor goes to the unit's rim, on the side of the point it aimed for. With block sizes 0.5
  // and 0.4 and a MinStep of 0.1 the reach is 1.0, so a unit at (5, 5) and an aim of (5, 5.6) give
  // (5, 6). The MinStep leaves a gap between the two.
  const float side = CMath::GetDegree(unit->X(), unit->Y(), start.X + addX, start.Y + addY);
  const float reach = actor_.BodyBlockSize() + unit->BodyBlockSize() + zone.MinStep();
  return TryPlace(Vector3(Vector2(unit->Position()) + PolarStep(side, reach), start.Z));
}

bool ActorMoves::CrossTerrain(Step& step) {
  if (!actor_.TouchMap()) {
    Body().Move(step.offset.X, step.offset.Y);
    return true;
  }
  const TryMoveToMapBorderResult outcome = Body().TryMoveToMapBorder(step.offset.X, step.offset.Y);
  // Anything short of ARRIVE counts as touching the map, but just BLOCK ends the step. A blocked
  // step thus carries both flags.
  if (outcome != TryMoveToMapBorderResult::ARRIVE) step.result |= MoveResult::MOVE_RESULT_TOUCH_MAP_ALL;
  if (outcome == TryMoveToMapBorderResult::BLOCK) step.result |= MoveResult::MOVE_RESULT_BLOCK_MAP;
  return outcome != TryMoveToMapBorderResult::BLOCK;
}

ILayerZoneEntity* ActorMoves::BlockEntered(const Vector3& start, bool alsoUnits) const {
  const auto isEntered = [&](const ILayerZoneEntity& block) {
    if (!LayerSpace::TouchObject2(actor_, block)) return false;
    const bool isUnit = dynamic_cast<const LayerUnit*>(&block);
    // A block that isn't a unit counts only if the actor wasn't in it at the start, or it could
    // never walk out of one. For units the touch alone is enough.
    return isUnit ? alsoUnits : !LayerSpace::TryTouchObject2(actor_, start, block);
  };
  // Static blocks don't hold an actor that ignores the map. This switches off KeepOut for it as
  // well.
  if (!actor_.TouchMap()) return nullptr;
  return actor_.Parent().Space().ForEachNearStaticBlock(actor_.X(), actor_.Y(), actor_.BodyBlockSize(), isEntered);
}

bool ActorMoves::KeepOut(Step& step) {
  // A slide may have pushed the actor into a second block, and this last look catches that.
  ILayerZoneEntity* const gate = BlockEntered(step.start, false);
  if (!gate) return false;
  actor_.LocalPos().SetPos(step.start);
  step.touched = gate;
  step.result |= MoveResult::MOVE_RESULT_BLOCK_OBJ;
  return true;
}

ActorMoves::Contact ActorMoves::Avoid(Step& step, FunctionRef<ILayerZoneEntity*()> find, bool again) {
  ILayerZoneEntity* const first = find();
  if (!first) return Contact::None;
  step.touched = first;
  // The slide is worked out from the start, and if it fails the actor must be left there and not
  // inside the object.
  actor_.LocalPos().SetPos(step.start);
  if (!TryMoveToObjectBorder(*first, step.start, step.offset.X, step.offset.Y)) return Contact::Blocked;
  ILayerZoneEntity* const second = again ? find() : nullptr;
  // Still finding the first object counts as slid. A different one means the actor is wedged
  // between two, as in a corner, so the step is undone.
  if (!second || second == first) return Contact::Slid;
  step.touched = second;
  actor_.LocalPos().SetPos(step.start);
  return Contact::Blocked;
}

ActorMoves::Contact ActorMoves::AvoidStaticBlocks(Step& step, bool again) {
  return Avoid(
      step, [&] { return BlockEntered(step.start, true); }, again);
}

ActorMoves::Contact ActorMoves::AvoidUnits(Step& step) {
  const auto find = [&]() -> ILayerZoneEntity* {
    return actor_.TouchObj() ? actor_.Parent().Space().TouchUnit(actor_) : nullptr;
  };
  return Avoid(step, find, true);
}

MoveBlockResult ActorMoves::PreBlockMoveInternal(float addX, float addY) {
  Step step = Begin({addX, addY});
  const auto isStopped = [&] {
    const Contact block = AvoidStaticBlocks(step, false);
    // A slide that ends exactly at the start has gained nothing and counts as stuck. Units come
    // second, and touching one discards the slide along the block, since Avoid begins again from
    // the start.
    const bool stuck = block == Contact::Blocked || (block == Contact::Slid && actor_.Position() == step.start);
    return stuck || AvoidUnits(step) == Contact::Blocked;
  };
  if (CrossTerrain(step) && isStopped()) step.result |= MoveResult::MOVE_RESULT_BLOCK_OBJ;
  KeepOut(step);
  return step;
}

MoveBlockResult ActorMoves::PreMoveTo(float angle, float speedSEC, int32_t intervalMS) {
  const Vector2 offset = PolarStep(angle, GetDistance(intervalMS, speedSEC));
  return PreBlockMoveInternal(offset.X, offset.Y);
}

MoveBlockResult ActorMoves::PreMoveTo(float x, float y, float speedSEC, int32_t intervalMS) {
  const auto is_within = [](Vector2 gap, float distance) {
    return std::fabs(gap.X) < distance && std::fabs(gap.Y) < distance;
  };
  const Vector2 start(actor_.Position()), gap = Vector2(x, y) - start;
  if (gap == Vector2::Zero) return {MoveResult::MOVE_RESULT_ARRIVED};
  // The test is a box, not a circle: with a distance of 1, a gap of (0.9, 0.9) is about 1.27 long
  // but is still covered in this one step.
  if (is_within(gap, GetDistance(intervalMS, speedSEC))) {
    MoveBlockResult moved = PreBlockMoveInternal(gap.X, gap.Y);
    if (!moved.HasFlag(MoveResult::RESULTS_MOVE_END)) moved.result |= MoveResult::MOVE_RESULT_ARRIVED;
    return moved;
  }
  MoveBlockResult moved = PreMoveTo(CMath::GetDegree(gap.X, gap.Y), speedSEC, intervalMS);
  // The actor may have been slowed to almost nothing by what it touched; the flag tells this apart
  // from real progress.
  if (is_within(Vector2(actor_.Position()) - start, actor_.Parent().MinStep())) {
    moved.result |= MoveResult::MOVE_RESULT_MIN_STEP;
  }
  return moved;
}

MoveBlockResult ActorMoves::PreJumpTo(float angle, float speedSEC, int32_t intervalMS) {
  Step step = Begin(PolarStep(angle, GetDistance(intervalMS, speedSEC)));
  // Units are not avoided here, except those that are static blocks themselves, which
  // AvoidStaticBlocks also finds.
  if (CrossTerrain(step) && AvoidStaticBlocks(step, true) == Contact::Blocked)
    step.result |= MoveResult::MOVE_RESULT_BLOCK_OBJ;
  KeepOut(step);
  return step;
}

MoveImpactResult ActorMoves::PreMoveImpactTo(float x, float y, float speedSEC, int32_t intervalMS) {
  const float distance = GetDistance(intervalMS, speedSEC);
  const Vector2 gap = Vector2(x, y) - Vector2(actor_.Position());
  // Unlike PreMoveTo, a target within reach ends the move without covering the remaining gap.
  if (std::fabs(distance) < actor_.Parent().MinStep() || (std::fabs(gap.X) < distance && std::fabs(gap.Y) < distance)) {
    return {MoveImpactResult::MOVE_RESULT_MIN_STEP};
  }
  return MoveImpactInternal(CMath::GetDegree(gap.X, gap.Y), distance);
}

MoveImpactResult ActorMoves::MoveImpactInternal(float angle, float distance) {
  using enum MoveImpactResult::Flag;
  Step step = Begin(PolarStep(angle, distance));
  MoveImpactResult impact;
  if (CrossTerrain(step)) {
    Contact contact = AvoidStaticBlocks(step, true);
    // The unit stage overwrites the contact, so TOUCH_OBJ tells of units alone: a slide along a
    // static block sets no flag.
    if (contact != Contact::Blocked && (contact = AvoidUnits(step)) != Contact::None)
      impact.result |= MOVE_RESULT_TOUCH_OBJ;
    if (contact == Contact::Blocked) impact.result |= MOVE_RESULT_BLOCK_OBJ;
  } else {
    impact.result |= MOVE_RESULT_BLOCK_MAP;
  }
  if (step.HasFlag(MoveResult::MOVE_RESULT_TOUCH_MAP_ALL)) impact.result |= MOVE_RESULT_TOUCH_MAP;
  if (KeepOut(step)) impact.result |= MOVE_RESULT_BLOCK_OBJ;
  return impact;
}

void ActorMoves::PreAxisMove(const Zone::UnitAxisAction& axis, int32_t intervalMS) {
  const Vector2 offset = PolarStep(axis.angle, GetDistance(intervalMS, actor_.MoveSpeedSEC()));
  PreBlockMove(offset.X, offset.Y);
}

bool ActorMoves::PreAxisZeroGravity(const Zone::UnitAxisAction* axis, int32_t intervalMS) {
  const auto* stick = dynamic_cast<const Zone::UnitAxis3DAction*>(axis);
  if (!stick || !actor_.IsZeroGravityFly()) return false;
  const float fastest = actor_.MoveSpeedSEC();
  // Limits the size and keeps the sign: with a fastest of 5, -8 becomes -5 and 3 stays 3.
  const auto capped = [&](float speed) { return std::copysign(std::min(std::fabs(speed), fastest), speed); };
  actor_.ZeroGravityFly()->ZMove(capped(stick->ZControlSpeed), intervalMS);
  // The height has already changed, so a stick without distance still counts as handled.
  if (stick->distance == 0) return true;
  // A speed of 0 stands for full speed, not for standing still.
  const float speed = stick->XYControlSpeed == 0 ? fastest : capped(stick->XYControlSpeed);
  const Vector2 offset = PolarStep(stick->angle, GetDistance(intervalMS, speed));
  PreBlockMove(offset.X, offset.Y);
  return true;
}

bool ActorMoves::PreElasticOtherObjects() {
  if (!actor_.TouchObj()) return false;
  bool pushed = false;
  actor_.Parent().Space().ForEachNearObjects<LayerUnit>(actor_.X(), actor_.Y(), [&](LayerUnit& unit) {
    if (!unit.TouchObj() || !LayerSpace::TouchObject2(actor_, unit)) return false;
    PreElasticOtherObject(unit);
    pushed = true;
    // False keeps the walk going, so later units are tested against the position that the last
    // push left.
    return false;
  });
  return pushed;
}

void ActorMoves::PreElasticOtherObject(const LayerUnit& o) {
  const Vector2 gap = Vector2(o.Position()) - Vector2(actor_.Position());
  // The step points at the other unit, but its length is negative while they overlap: 0.6 apart
  // with sizes of 0.5 each gives -0.4, which moves the actor 0.4 away.
  const Vector2 offset =
      PolarStep(CMath::GetDegree(gap.X, gap.Y), gap.Length() - (actor_.BodyBlockSize() + o.BodyBlockSize()));
  if (!actor_.TouchMap()) return Body().Move(offset.X, offset.Y);
  // Each axis is tried and undone by itself, so a wall that stops one still lets the other part of
  // the push through.
  for (const Vector2 along : {Vector2(offset.X, 0), Vector2(0, offset.Y)}) {
    const Vector3 before = actor_.Position();
    Body().Move(along.X, along.Y);
    if (actor_.Parent().Space().TouchMap(actor_) || BlockEntered(before, false)) actor_.LocalPos().SetPos(before);
  }
}

}  // namespace QuarnCore::Game3D::Slave
