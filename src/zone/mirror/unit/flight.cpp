/*
 * Holds a unit in the air while its synced switch is on. Each tick OnUpdate() ends a running fall
 * and takes away the vertical speed, unless flight rests. ZMove() raises or lowers the unit by a
 * distance that FixDistance() has first cut to the bounds.
 */
#include "zone/mirror/unit/flight.h"

#include <cmath>

#include "core/log/exception_ext.h"
#include "core/text/text_arg.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/mirror/layer_zone.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Game3D::Slave {

QUARN_DESCRIBE(ZeroGravityFlyComponent) {
  d.Class("QuarnCore.Game3D.Slave.Layer.LayerUnit+ZeroGravityFlyComponent", Base<LayerObjectComponent>,
          Components::ComponentTagAttribute(1, "无重力飞行"));
}

bool ZeroGravityFlyComponent::IsOverrideFieldFromRemote(int32_t index, const Any& value) {
  if (value.IsNull() || index > kMaxPosZ) return true;  // none, or a derived class's own
  try {
    CUtils::ConvertTo(value, index == kIsStarted ? TypeOf<bool>() : TypeOf<float>());
    return true;
  } catch (const Exception& error) {
    ExceptionExt::PrintStackTrace(error, FormatText("Refused field {0} of a flight : ", index));
    return false;
  }
}

void ZeroGravityFlyComponent::OnUpdate(int32_t) {
  if (IsStarted()) {
    const Ref<LayerUnit> unit = Owner();
    if (!mLastStarted) {
      unit->LocalPos().SetSpeedZ(0);
      // A move without length: FixDistance() turns the 0 into whatever brings the unit back inside
      // its bounds.
      ZMove(0, 0);
    }
    // Leaves mLastStarted as it was, so a flight that rests in its first tick does the entry step
    // again.
    if (TryAutoPause()) return;
    unit->EndFall();
    unit->LocalPos().SetSpeedZ(0);
  }
  mLastStarted = IsStarted();
}

bool ZeroGravityFlyComponent::TryAutoPause() const {
  const Ref<LayerUnit> unit = Owner();
  return StateHelper::NotControllable(unit->CurrentState()) || (unit->IsFallingDown() && unit->LocalPos().SpeedZ() > 0);
}

void ZeroGravityFlyComponent::ZMove(float speed, int32_t intervalMS) {
  float distance = Helper::MoveHelper::GetDistance(intervalMS, speed);
  FixDistance(distance);
  if (std::fabs(distance) > 0.01f) Owner()->LocalPos().Fly(distance);
}

void ZeroGravityFlyComponent::FixDistance(float& distance) const {
  const Ref<LayerUnit> unit = Owner();
  const float z = unit->Z();
  float bottom, floor, top;
  unit->Parent().Terrain3D()->TryGetVoxelUpRange(unit->Position(), bottom, floor, top);
  // The order decides, as a later line overrules an earlier one. Under a ceiling 2 above the
  // floor, a body 3 high would be sent to 1 below the floor, and the last line puts it back on the
  // floor.
  distance = std::min(distance, MaxPosZ() - z);
  distance = std::max(distance, MinPosZ() - z);
  distance = std::max(distance, floor + LandOffset() - z);
  distance = std::min(distance, top - unit->BodyHeight() - z);
  distance = std::max(distance, floor - z);
}

}  // namespace QuarnCore::Game3D::Slave
