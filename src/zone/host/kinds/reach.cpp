#include "zone/host/kinds/reach.h"

#include <utility>

#include "geometry/vectors/vector_helper.h"
#include "zone/host/combat/collider.h"
#include "zone/host/kinds/skill_targets.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

bool Reach::CanGetAt(const InstanceZoneObject& object) const {
  constexpr int64_t kAnswerHoldsMS = 1000;
  if (failedMS_ == kNever && !is_allowed_) return unit_.MoveSpeedSEC() != 0 || Strikes(object);
  const int64_t now = unit_.Parent().PassTimeMS();
  Known& known = Recall(object);
  if (now - known.askedMS >= kAnswerHoldsMS) {
    known.answer = Strikes(object) || (HasRested(object, known) && LeadsTo(object));
    known.askedMS = now;
  }
  return known.answer;
}

int64_t Reach::FailedMS(const InstanceZoneObject& object) const {
  const int64_t failedMS = known_.Get(object.ID()).failedMS;
  return failedMS != kNever && Strikes(object) ? kNever : failedMS;
}

// It meets somebody new all day, so now and then it forgets who is gone.
Reach::Known& Reach::Recall(const InstanceZoneObject& object) const {
  if (Known* const known = known_.Find(object.ID())) return *known;
  if (known_.Count() % 64 == 0) {
    const ObjectRegistry& objects = unit_.Parent().Objects();
    for (const auto& [id, known] : std::exchange(known_, {})) {
      if (objects.GetObject(id)) known_.Add(id, known);
    }
  }
  known_.Add(object.ID(), {});
  return known_.At(object.ID());
}

bool Reach::Strikes(const InstanceZoneObject& object) const {
  const auto* const other = object.AsKind<InstanceUnit>();
  return other && HasSkillInReach(unit_, *other, unit_.Position());
}

// With the first rest alone, one whose gate has opened would wait for good beside a nearer closed one; with the second
// alone, it would never get past much loot. One that is busy first gets well away from all of them, however slow it is,
// and then turns back only to whom it still sees, or has just noticed again.
bool Reach::HasRested(const InstanceZoneObject& object, const Known& known) const {
  constexpr int64_t kAfterAnybodyMS = 5000, kNoticeHoldsMS = 5000;
  if (known.failedMS == kNever) return true;
  const int64_t now = unit_.Parent().PassTimeMS(), restMS = now - failedMS_;
  const float distance = Collider::Distance(unit_, object);
  if (restMS < kAfterAnybodyMS) return false;
  if (!is_busy_) return static_cast<float>(now - known.failedMS) >= 1000 * distance;
  const bool isAround = distance <= unit_.Info()->GuardRange || now - known.noticedMS < kNoticeHoldsMS;
  return isAround && unit_.MoveSpeedSEC() * static_cast<float>(restMS) >= 4000 * distance;
}

// Whom it has failed with before isn't let go of with the others, or he would lose his turn.
void Reach::LetGo(const InstanceZoneObject& object, bool bodiesBar) {
  const int64_t now = failedMS_ = unit_.Parent().PassTimeMS();
  Recall(object) = {now, now, Strikes(object)};
  if (!bodiesBar) return;
  const Vector2 here(unit_.Position()), toward = Vector2(object.Position()) - here;
  const ZoneSpace::Around around{here.X, here.Y, unit_.Info()->GuardRange};
  unit_.Parent().Space().Find<InstanceZoneObject>(around, [&](const InstanceZoneObject& other) {
    const Vector2 way = Vector2(other.Position()) - here;
    const bool isBehind = 2 * Vector2::Dot(way, toward) >= way.Length() * toward.Length();  // within 60 degrees
    if (isBehind && known_.Get(other.ID()).failedMS == kNever && !Strikes(other)) Recall(other) = {now, now, false};
    return false;
  });
}

void Reach::Notice(const InstanceZoneObject& enemy) {
  if (Known* const known = known_.Find(enemy.ID())) known->noticedMS = unit_.Parent().PassTimeMS();
}

InstanceUnit* Reach::FindAtHand(FunctionRef<bool(const InstanceUnit&)> suits) const {
  const float walk = unit_.MoveSpeedSEC() / 2;
  InstanceUnit* nearest = nullptr;
  const ZoneSpace::Around here{unit_.X(), unit_.Y(), unit_.Info()->GuardRange};
  unit_.Parent().Space().Find<InstanceUnit>(here, [&](InstanceUnit& other) {
    if (nearest && Collider::DistanceSquared(unit_, *nearest) <= Collider::DistanceSquared(unit_, other)) return false;
    Vector2 ahead(unit_.Position());
    Geometry::VectorHelper::MoveTo(ahead, other.X(), other.Y(), walk);
    if (HasSkillInReach(unit_, other, {ahead, unit_.Z()}) && FailedMS(other) == kNever && suits(other))
      nearest = &other;
    return false;
  });
  return nearest;
}

void Reach::Forget() {
  known_.Clear();
  failedMS_ = kNever;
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

// The areas tell without a search, unless it matters where the way leads: to where it strikes from.
bool Reach::HasWayTo(const InstanceZonePosition& place) const {
  const ZoneTerrain& terrain = unit_.Parent().Terrain();
  const auto& finder = terrain.TerrainWorld()->PathFinder;
  const bool leads =
      finder && unit_.MoveSpeedSEC() != 0 && finder->Connects(unit_.CurrentLayer(), place.CurrentLayer());
  if (!leads || !is_allowed_) return leads;
  const ZoneTerrain::FindPathParams whole;
  Vector3 corner = unit_.Position(), end = place.Position();
  for (auto point = terrain.FindPathByLayer(unit_, place.CurrentLayer(), &whole); point && point->Next();
       point = point->Next()) {
    corner = point->Position();
    if (!is_allowed_(corner)) return false;
  }
  const auto* const enemy = place.AsKind<InstanceUnit>();
  const auto skill = unit_.Skills().DefaultSkill();
  if (enemy) Geometry::VectorHelper::MoveTo3D(end, corner, unit_.GetFollowRange(*enemy, skill.get()).min);
  return is_allowed_(end);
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
