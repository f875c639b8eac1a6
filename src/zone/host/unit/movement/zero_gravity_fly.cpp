/*
 * Keeps a unit in the air by taking away its gravity and vertical speed on each update, and moves
 * it up and down within limits. Start writes the limits to the synced fields before it marks the
 * flight as started, and from then on OnUpdate calls Float. ZMove and MoveToTargetZ send their
 * change of height through FixDistance, which cuts it to the altitudes and to the layer. Stop ends
 * the flight and gives the zone's gravity back.
 */
#include "zone/host/unit/movement/zero_gravity_fly.h"

#include <algorithm>
#include <cmath>

#include "zone/data/helpers/move_helper.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(ZeroGravityFlyComponent) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceUnit+ZeroGravityFlyComponent", Base<InstanceObjectComponent>,
          Implements<GameData::Instance::IZoneUnitComponent>, Components::ComponentTagAttribute(1, "无重力飞行"));
  d.Property("IsStarted", &ZeroGravityFlyComponent::IsStarted);
  d.Property("LandOffset", &ZeroGravityFlyComponent::LandOffset);
  d.Property("MinPosZ", &ZeroGravityFlyComponent::MinPosZ);
  d.Property("MaxPosZ", &ZeroGravityFlyComponent::MaxPosZ);
}

void ZeroGravityFlyComponent::SetStarted(bool started) {
  // The member serves IsStarted and the field carries the same value to the synced side, so both
  // are changed only here, together.
  mStarted = started;
  SyncableFields->SetField(kIsStarted, started);
}

void ZeroGravityFlyComponent::Start(const Zone::ZeroGravityFlyOpt& opt, float landOffset) {
  if (opt.StartPosZ != 0) Flyer().Body().FlyTo(opt.StartPosZ);
  // Read after the flight to the start height, since relative limits count from there. At a height
  // of 10, a minimum of 3 and a maximum of 5 give 7 to 15.
  const float z = Flyer().Z();
  Start(landOffset, opt.IsRelativeMinMax ? z - opt.MinPosZ : opt.MinPosZ,
        opt.IsRelativeMinMax ? z + opt.MaxPosZ : opt.MaxPosZ);
}

void ZeroGravityFlyComponent::Start(float landOffset, float minPosZ, float maxPosZ) {
  SyncableFields->SetField(kLandOffset, landOffset);
  SyncableFields->SetField(kMinPosZ, minPosZ);
  SyncableFields->SetField(kMaxPosZ, maxPosZ);
  SetStarted(true);
  // Only a unit that is too low is moved at once. One that is too high is drawn down by
  // FixDistance when it next changes its height.
  if (Flyer().Z() < minPosZ) Flyer().Body().FlyTo(minPosZ);
}

void ZeroGravityFlyComponent::Stop() {
  SetStarted(false);
  // Gravity that is no longer near zero was set by something else in the meantime, and is kept.
  if (std::abs(Flyer().Gravity()) < 0.00001f) Flyer().SetGravity(Flyer().Parent().Gravity());
}

void ZeroGravityFlyComponent::OnUpdate() {
  UnitComponent::OnUpdate();
  if (mStarted && Owner()) Float();
}

// A jump is left to reach its top.
void ZeroGravityFlyComponent::Float() {
  InstanceUnit& unit = Flyer();
  const Ref<FallingDown>& fall = unit.Movement().CurrentFallingDown();
  const bool rising = fall && !fall->IsEnd() && unit.ZSpeedSEC() > 0;
  if (rising || unit.Movement().IsPhysicalMove() || Data::StateHelper::NotControllable(unit.CurrentActionStatus()))
    return;
  // The fall is ended before gravity and vertical speed go, as it would otherwise be left hanging
  // without either.
  if (fall) fall->End();
  unit.SetGravity(0);
  unit.SetZSpeedSEC(0);
}

float ZeroGravityFlyComponent::FixDistance(float dz) const {
  const float z = Flyer().Z();
  // The lower altitude is applied last and wins if the two cross. At a height of 10 with a maximum
  // of 12, a rise of 5 becomes 2.
  dz = std::max(std::min(dz, MaxPosZ() - z), MinPosZ() - z);
  const VoxelLayer* layer = Flyer().CurrentLayer();
  if (!layer) return dz;
  const float lowest = layer->Upward - Flyer().BodyHeight();
  return std::max(std::min(std::max(dz, lowest + LandOffset() - z), layer->top - z), lowest - z);
}

void ZeroGravityFlyComponent::ZMove(float speed, int32_t intervalMS) {
  Flyer().Body().Fly(FixDistance(Helper::MoveHelper::GetDistance(intervalMS, speed)));
}

void ZeroGravityFlyComponent::MoveToTargetZ(float z, float speed, int32_t intervalMS) {
  const float gap = std::max(std::min(z, MaxPosZ()), MinPosZ()) - Flyer().Z();
  // The step never exceeds the gap, so the unit does not swing past the height: with 0.3 to go and
  // a step of 0.5, it moves 0.3.
  const float step = std::min(Helper::MoveHelper::GetDistance(intervalMS, speed), std::abs(gap));
  Flyer().Body().Fly(FixDistance(gap < 0 ? -step : step));
}

MoveBlockResult ZeroGravityFlyComponent::MoveBlockTo(const Vector3& target, float speed, int32_t intervalMS) {
  Flyer().FaceTo(target.X, target.Y);
  // Height and ground distance each get the full speed for the same interval; it is not shared
  // between them.
  MoveToTargetZ(target.Z, speed, intervalMS);
  MoveBlockResult outcome = Flyer().Movement().MoveBlockTo(Vector2(target), speed, intervalMS, true);
  // All flags are replaced here, not just the arrival, so the caller goes on calling until the
  // height is within 0.2 as well.
  if (outcome.HasFlag(MOVE_RESULT_ARRIVED) && std::abs(Flyer().Z() - target.Z) > 0.2f) outcome.result = MOVE_SMOOTH;
  return outcome;
}

}  // namespace QuarnCore::Game3D::Host
