#include "zone/host/unit/movement/walkers_patience.h"

#include <algorithm>

#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/movement/move_ai.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void WalkersPatience::Reset() {
  next_look_.Reset(kFirstLookMS);
  met_.Clear();
  way_ = kNone;
}

bool WalkersPatience::IsOver(const MoveBlockResult& step, const MoveTarget& target) {
  if (step.touched && IsNew(*step.touched)) next_look_.Reset();
  const bool isHeldUp = IsStoppedByBody(step) && step.touched != target.TargetObject();
  if (!next_look_.Update(walker_.Parent().UpdateIntervalMS()) || !isHeldUp) return false;
  next_look_.Reset(PatienceMS());
  return !GetsNearer(target);
}

// A slow one takes longer for a detour.
int32_t WalkersPatience::PatienceMS() const {
  return std::max(20'000, TruncateToInt(60'000 / walker_.MoveSpeedSEC()));
}

bool WalkersPatience::IsNew(InstanceZonePosition& body) {
  Ref<InstanceZonePosition> met = Hold(body);
  if (met_.Contains(met)) return false;
  met_.Add(std::move(met));
  return true;
}

// By more than a detour brings. A target that walks off may make it longer.
bool WalkersPatience::GetsNearer(const MoveTarget& target) {
  const float before = way_ + Vector3::Distance(target_, target.Pos());
  way_ = WayTo(target);
  target_ = target.Pos();
  return before - way_ >= std::min(3 * walker_.BodyBlockSize(), walker_.MoveSpeedSEC());
}

// As if nobody stood on it. The zone's limit would cut long ways short.
float WalkersPatience::WayTo(const MoveTarget& target) const {
  const ZoneTerrain::FindPathParams whole;
  const auto path = walker_.Parent().Terrain().FindPathByLayer(walker_, target.TargetLayer(), &whole);
  if (!path) return Vector3::Distance(walker_.Position(), target.Pos());
  return Vector3::Distance(walker_.Position(), path->Position()) + path->TotalDistance();
}

}  // namespace QuarnCore::Game3D::Host
