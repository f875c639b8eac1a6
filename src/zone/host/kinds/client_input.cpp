#include "zone/host/kinds/client_input.h"

#include <cmath>

#include "io/memory_streams.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/messages/actions/move_actions.h"

namespace QuarnCore::Game3D::Host {

namespace {

template <class... Floats>
bool AllFinite(Floats... numbers) {
  return (std::isfinite(numbers) && ...);
}

// A speed or a gravity is summed up step by step, so to be finite is not enough.
bool IsUnsetOrSoundRate(float rate) {
  constexpr float kFastest = 1e9f;
  return !(std::abs(rate) > kFastest);
}

bool IsFinitePoint(const Vector3& point) {
  return AllFinite(point.X, point.Y, point.Z);
}

bool CanBeWritten(const Zone::ObjectAction& act) {
  IO::MemoryOutputStream output(&GameData::ZoneDataFactory::Factory().MessageCodec());
  try {
    act.WriteExternal(output);
    return true;
  } catch (const Exception&) {
    return false;
  }
}

bool HasSoundNumbers(const Zone::ObjectAction& act) {
  using namespace Zone;
  if (const auto* axis = dynamic_cast<const UnitAxisAction*>(&act)) {
    const auto* flight = dynamic_cast<const UnitAxis3DAction*>(axis);
    return AllFinite(axis->distance, axis->angle, axis->faceto) &&
           (!flight || AllFinite(flight->ZControlSpeed, flight->XYControlSpeed));
  }
  if (const auto* report = dynamic_cast<const UnitUpdatePosAction*>(&act)) {
    return IsFinitePoint(report->pos) && AllFinite(report->d);
  }
  if (const auto* launch = dynamic_cast<const UnitLaunchSkillRequest*>(&act)) {
    return !launch->SpellTargetPos || IsFinitePoint(*launch->SpellTargetPos);
  }
  if (const auto* jump = dynamic_cast<const UnitJumpAction*>(&act)) {
    return !std::isinf(jump->Direction) && IsUnsetOrSoundRate(jump->MoveSpeed) && IsUnsetOrSoundRate(jump->ZSpeed) &&
           IsUnsetOrSoundRate(jump->Gravity);
  }
  if (const auto* turn = dynamic_cast<const UnitFaceToAction*>(&act)) return AllFinite(turn->Direction);
  if (const auto* order = dynamic_cast<const UnitAttackToAction*>(&act)) {
    return AllFinite(order->targetX, order->targetY, order->targetZ);
  }
  if (const auto* follow = dynamic_cast<const UnitFollowTargetAction*>(&act)) {
    return AllFinite(follow->minDistance, follow->maxDistance, follow->tpDistance);
  }
  return true;
}

}  // namespace

bool IsSound(const Zone::ObjectAction& act) {
  return HasSoundNumbers(act) && CanBeWritten(act);
}

LaunchSkillParam LaunchParamOf(const Zone::UnitLaunchSkillRequest& request) {
  return LaunchSkillParam(request.TargetObjID, request.SpellTargetPos, request.IsAutoFocusNearTarget());
}

}  // namespace QuarnCore::Game3D::Host
