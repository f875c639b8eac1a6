#include "zone/host/kinds/reach.h"

#include <algorithm>

#include "geometry/vectors/vector_helper.h"
#include "zone/host/combat/collider.h"
#include "zone/host/kinds/skill_targets.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

bool Reach::CanGetAt(const InstanceZoneObject& object) const {
  constexpr int64_t kAnswerHoldsMS = 1000, kLongAgo = INT32_MIN;
  auto known = failures_.find(object.ID());
  if (known == failures_.end()) {
    if (!is_allowed_) return unit_.MoveSpeedSEC() != 0 || Strikes(object);
    known = failures_.emplace(object.ID(), Failure{kLongAgo, kLongAgo, false}).first;
  }
  Failure& failure = known->second;
  const int64_t now = unit_.Parent().PassTimeMS();
  if (now - failure.askedMS >= kAnswerHoldsMS) {
    failure.answer = Strikes(object) || (HasRested(object, now - failure.timeMS) && LeadsTo(object));
    failure.askedMS = now;
  }
  return failure.answer;
}

bool Reach::Strikes(const InstanceZoneObject& object) const {
  const auto* const other = object.AsKind<InstanceUnit>();
  return other && HasSkillInReach(unit_, *other, unit_.Position());
}

// If the rest did not grow with the distance, it would come back to the same loot for ever.
bool Reach::HasRested(const InstanceZoneObject& object, int64_t timeMS) const {
  constexpr float kLeastSEC = 5;
  return static_cast<float>(timeMS) >= 1000 * std::max(kLeastSEC, Collider::Distance(unit_, object));
}

// To fail elsewhere is no rest: among much loot the first would be worth a try again before the last has failed.
void Reach::LetGo(const InstanceZoneObject& object) {
  const ObjectRegistry& objects = unit_.Parent().Objects();
  std::erase_if(failures_, [&](const auto& failure) { return !objects.GetObject(failure.first); });
  const int64_t now = unit_.Parent().PassTimeMS();
  for (auto& [id, failure] : failures_) {
    if (!HasRested(*objects.GetObject(id), now - failure.timeMS)) failure.timeMS = now;
  }
  failures_[object.ID()] = {now, now, Strikes(object)};
}

void Reach::LetGoOfAllAround() {
  const int64_t now = unit_.Parent().PassTimeMS();
  const ZoneSpace::Around here{unit_.X(), unit_.Y(), unit_.Info()->GuardRange};
  unit_.Parent().Space().Find<InstanceZoneObject>(here, [&](const InstanceZoneObject& object) {
    if (!Strikes(object)) failures_[object.ID()] = {now, now, false};
    return false;
  });
}

InstanceUnit* Reach::FindAtHand(FunctionRef<bool(const InstanceUnit&)> suits) const {
  const float walk = unit_.MoveSpeedSEC() / 2;
  InstanceUnit* nearest = nullptr;
  const ZoneSpace::Around here{unit_.X(), unit_.Y(), unit_.Info()->GuardRange};
  unit_.Parent().Space().Find<InstanceUnit>(here, [&](InstanceUnit& other) {
    if (nearest && Collider::DistanceSquared(unit_, *nearest) <= Collider::DistanceSquared(unit_, other)) return false;
    Vector2 ahead(unit_.Position());
    Geometry::VectorHelper::MoveTo(ahead, other.X(), other.Y(), walk);
    if (HasSkillInReach(unit_, other, {ahead, unit_.Z()}) && suits(other)) nearest = &other;
    return false;
  });
  return nearest;
}

void Reach::TryAgain(const InstanceZoneObject& object) {
  failures_.erase(object.ID());
  is_allowed_ = nullptr;
}

bool Reach::LeadsTo(const InstanceZoneObject& object) const {
  if (HasWayTo(object)) return true;
  if (unit_.MoveSpeedSEC() == 0) return false;
  const Vector3 end = EndOfStraightWalk(object.Position());
  if (is_allowed_ && !is_allowed_(end)) return false;
  if (const auto* const other = object.AsKind<InstanceUnit>()) return HasSkillInReach(unit_, *other, end);
  return Collider::Intersects(end, object.Position(), unit_.BodyBlockSize() + object.BodyBlockSize());
}

// The areas tell without a search, unless it matters where the way leads.
bool Reach::HasWayTo(const InstanceZonePosition& place) const {
  const ZoneTerrain& terrain = unit_.Parent().Terrain();
  const auto& finder = terrain.TerrainWorld()->PathFinder;
  if (!finder || unit_.MoveSpeedSEC() == 0) return false;
  const auto* const from = finder->GetMapNode(unit_.CurrentLayer());
  const auto* const to = finder->GetMapNode(place.CurrentLayer());
  if (!from || !to || from->CloseAreaIndex() != to->CloseAreaIndex()) return false;
  if (!is_allowed_) return true;
  const ZoneTerrain::FindPathParams whole;
  auto point = terrain.FindPathByLayer(unit_, place.CurrentLayer(), &whole);
  while (point && is_allowed_(point->Position())) point = point->Next();
  return !point;
}

// Paths know no leaps and avoid some ground, but whoever has none goes straight ahead, and jumps where a wall stops
// him.
Vector3 Reach::EndOfStraightWalk(const Vector3& target) const {
  const ZoneTerrain& terrain = unit_.Parent().Terrain();
  const float leap = unit_.Info()->JumpZSpeed * unit_.Info()->JumpZSpeed / (2 * unit_.Parent().Gravity());
  const float climb = leap + terrain.Terrain3D().StepIntercept();
  return terrain.EndOfStraightWalk(unit_.Position(), target, unit_.BodyHeight(), climb);
}

}  // namespace QuarnCore::Game3D::Host
