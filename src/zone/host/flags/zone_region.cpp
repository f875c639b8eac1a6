/*
 * Watches a cylinder or a box through a view trigger, answers what is inside it, and sums up its
 * spawners. Each update first decides whether looking is worthwhile, then looks; the trigger calls
 * back with arrivals and departures, which become enter and leave reports. The geometry queries
 * use the same shape but ask the space directly, so they work without listeners. Spawners register
 * through OnAddSpawnTrigger and call back when their last object is removed, which may raise
 * OnSpawnOver.
 */
#include "zone/host/flags/zone_region.h"

#include <algorithm>

#include "geometry/cmath_random.h"
#include "geometry/vectors/vector_helper.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/scene/scene_objects.h"
#include "zone/host/abilities/abstract_spawn_ability.h"
#include "zone/host/combat/collider.h"
#include "zone/host/space/view_shapes.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(ZoneRegion) {
  d.Class("QuarnCore.Game3D.Host.Instance.ZoneRegion", Base<InstanceFlag>, Implements<IEditRegion>);
}

ZoneRegion::ZoneRegion(InstanceZone& zone, const Ref<Editor::RegionData>& data)
    : InstanceFlag(zone, data), UnitTraffic(zone.ObjectPool()), is_round_(data->IsRound()), W(data->W), H(data->H) {
  MarkKind(kKind.bit);
  // Kept for GetRandomMovablePos, whose walker starts from this layer; without one the
  // construction fails.
  mOrginLayer = zone.Terrain().Terrain3D().GetVoxelLayerByPos(Position());
  if (!mOrginLayer) {
    throw ArgumentError(
        FormatText("RegionData {0} is in blackhole in MapId ={1}", Name().value_or(""), zone.Data()->ID));
  }
  if (is_round_) {
    mViewTrigger = std::make_unique<ViewTriggerCylinderCenter>(zone, Position(), Radius(), BodyHeight());
  } else {
    auto view = std::make_unique<ViewTriggerBoxCenter>(zone, Position(), W, H, BodyHeight());
    // Copied before the view is moved away, so that the box queries and the trigger work with the
    // same bounds.
    box_ = view->Box();
    mViewTrigger = std::move(view);
  }
  mViewTrigger->SetListener(this);
}

Ref<Editor::RegionData> ZoneRegion::Data() const {
  return StaticCast<Editor::RegionData>(EditorData());
}

ViewTrigger& ZoneRegion::View() {
  // Worked out anew on each call, so a listener added or removed takes effect at the next step or
  // the next unit brought in.
  mViewTrigger->SetEnable(Enable() && (HasListeners() || !OnUnitSeen.Empty()));
  return *mViewTrigger;
}

void ZoneRegion::update() {
  View().LookUpdate(Position());
  // Asked after the look, since a handler called there may have switched the region off; it then
  // gets no OnZoneUpdate in this step.
  if (Enable()) OnZoneUpdate(*this);
}

void ZoneRegion::clearEvents() {
  ClearListeners();
  ClearAll(OnUnitSeen, OnZoneUpdate, OnSpawnOver);
  InstanceFlag::clearEvents();
}

void ZoneRegion::Disposing() {
  InstanceFlag::Disposing();
  mViewTrigger->Dispose();
}

void ZoneRegion::ReleaseReferences() {
  mSpawnTriggers.Clear();
  InstanceFlag::ReleaseReferences();
}

// ---- What is inside ----

bool ZoneRegion::IsInRegion(const Vector3& pos) const {
  return is_round_ ? VoxelBody().Intersects(pos) : Collider::Holds(box_, pos);
}

bool ZoneRegion::IsInRegion(const IZoneObject& object) const {
  const auto& body = Required(dynamic_cast<const InstanceZonePosition*>(&object));
  return is_round_ ? Collider::Cylinder_Touch_BlockBody(body, VoxelBody()) : Collider::Box_Touch_BlockBody(body, box_);
}

void ZoneRegion::GetObjectsInRegion(ArrayList<InstanceZoneEntity*>& list) const {
  if (is_round_) {
    Parent().Space().GetObjectsIn(Collider::Cylinder_Touch_BlockBody, VoxelBody(), list);
  } else {
    Parent().Space().GetObjectsIn(Collider::Box_Touch_BlockBody, box_, list);
  }
}

int32_t ZoneRegion::GetObjectsCountInRegion(FunctionRef<bool(InstanceZoneEntity&)> select) const {
  const auto inside = ObjectPool().AllocList<InstanceZoneEntity*>();
  GetObjectsInRegion(*inside);
  return static_cast<int32_t>(
      std::count_if(inside->begin(), inside->end(), [&](auto* object) { return select(*object); }));
}

int32_t ZoneRegion::InRegionUnitCount() const {
  // Counts whatever GetObjectsInRegion finds, ground items included.
  return GetObjectsCountInRegion([](InstanceZoneEntity&) { return true; });
}

Ref<IZoneObject> ZoneRegion::ForEachObjectsInRegion(Visitor<IZoneObject> visitor) {
  // The list is complete before the visitor runs, so a visitor that moves or removes objects does
  // not disturb the search.
  const auto inside = ObjectPool().AllocList<InstanceZoneEntity*>();
  GetObjectsInRegion(*inside);
  return FirstAccepted(*inside, visitor);
}

void ZoneRegion::addInRegionViewed(InstanceUnit& unit) {
  ViewTrigger& view = View();
  if (!view.Enable() || view.InViewed().Contains(Hold(unit))) return;
  // Listed as viewed before the report, so a handler that brings the same unit here again is
  // stopped by the check above.
  view.AddViewed(unit);
  ReportEnter(unit);
}

void ZoneRegion::OnObjectEnterView(ViewTrigger& view, InstanceUnit& unit) {
  OnUnitSeen(*this, unit);
  // Both are asked only now, because an OnUnitSeen handler may have changed either. A unit that
  // fails is forgotten without having been reported as entered.
  if (Enable() && unit.Enable()) {
    ReportEnter(unit);
  } else {
    view.ForgetViewed(unit);  // where it was carried to, an event has closed this region or removed the unit
  }
}

Vector3 ZoneRegion::GetRandomMovablePos() {
  // Drawn into named values, so both shapes use two draws in a fixed order. In a circle the
  // distance is linear in the second draw, which favours the centre: with radius 10, half the
  // points lie within 5. In a box with W = 8, a first draw of 0.25 gives X - 2.
  const float first = CUtils::NextFloat(RandomN());
  const float second = CUtils::NextFloat(RandomN());
  Vector2 goal(X(), Y());
  if (is_round_) {
    Geometry::VectorHelper::MovePolar(goal, first * CMath::PI_MUL_2, second * Radius());
  } else {
    goal = {X() + first * W - W / 2, Y() + second * H - H / 2};
  }
  Voxel::Data::VoxelObject walker(mOrginLayer);
  walker.EnterWorld(Parent().Terrain().TerrainWorld());
  const VoxelLayer* wall = nullptr;
  walker.MoveLinearTo2D(goal, wall);
  return walker.Position();
}

void ZoneRegion::KeepInRegion(Vector3& pos) const {
  if (!is_round_) {
    pos.X = CMath::Clamp(pos.X, box_.Min.X, box_.Max.X);
    pos.Y = CMath::Clamp(pos.Y, box_.Min.Y, box_.Max.Y);
  } else if (const float beyond = CMath::GetDistance(pos.X, pos.Y, X(), Y()) - Radius(); beyond > 0) {
    // Moves the point towards the centre by the excess alone: with radius 10 and a point 13 away,
    // it goes 3 inwards and ends on the rim. The height stays as it was.
    Geometry::VectorHelper::MovePolar(pos, Atan2(Y() - pos.Y, X() - pos.X), beyond);
  }
}

// ---- Spawners ----

void ZoneRegion::OnAddSpawnTrigger(AbstractSpawnAbility& ability) {
  ability.OnLastObjectRemoved.Subscribe(
      [this](ZoneRegion&, AbstractSpawnAbility& done, InstanceZoneObject&) { OnSpawnerDone(done); });
  mSpawnTriggers.Add(&ability);
  // A new spawner reopens the question that IsSpawnOver may already have settled.
  mAllTriggerOver = false;
}

void ZoneRegion::OnSpawnerDone(const AbstractSpawnAbility& done) {
  const auto isWaitedFor = [&](const AbstractSpawnAbility* other) {
    // A spawner of the same side holds the event back until it is done. One of another side
    // matters only if the finished one has no side. With sides 2, 2 and 3, the end of side 2 needs
    // both of its spawners and ignores side 3.
    return other->Side() == done.Side() ? !other->IsDone() : !done.Side();
  };
  if (std::ranges::none_of(mSpawnTriggers, isWaitedFor)) OnSpawnOver(*this);
}

AbstractSpawnAbility* ZoneRegion::GetSpawnTrigger(const Text& name) const {
  // Searches from the back, so among equal names the one added last is found.
  for (int32_t index = mSpawnTriggers.Count(); index-- > 0;) {
    if (mSpawnTriggers[index]->Name() == name) return mSpawnTriggers[index];
  }
  return nullptr;
}

bool ZoneRegion::IsSpawnOver() {
  const auto isOver = [](const AbstractSpawnAbility* spawner) { return spawner->IsSpawnOver(); };
  // Once true it stays true without asking the spawners again, until another is added. A region
  // without spawners is over at once.
  return mAllTriggerOver = mAllTriggerOver || std::ranges::all_of(mSpawnTriggers, isOver);
}

bool ZoneRegion::IsSpawnNoneAlive() {
  const auto isSpent = [](const AbstractSpawnAbility* spawner) {
    return spawner->IsSpawnOver() && spawner->AliveCount() == 0;
  };
  // Not remembered, unlike IsSpawnOver, and also true without spawners.
  return std::ranges::all_of(mSpawnTriggers, isSpent);
}

int32_t ZoneRegion::SumOfSpawners(int32_t (AbstractSpawnAbility::*count)() const) const {
  // Summed in 64 bits, because two counts of 2,000,000,000 already exceed an int32_t; the total is
  // brought into range at the end.
  int64_t sum = 0;
  for (const AbstractSpawnAbility* spawner : mSpawnTriggers) sum += (spawner->*count)();
  return ClampToInt(sum);
}

int32_t ZoneRegion::TotalSpawnCount() const {
  return SumOfSpawners(&AbstractSpawnAbility::TotalSpawnCount);
}
int32_t ZoneRegion::SpawnOnceCount() const {
  return SumOfSpawners(&AbstractSpawnAbility::OnceSpawnCount);
}
int32_t ZoneRegion::SpawnLimitedCount() const {
  return SumOfSpawners(&AbstractSpawnAbility::LimitedSpawnCount);
}
int32_t ZoneRegion::SpawnAliveLimitedCount() const {
  return SumOfSpawners(&AbstractSpawnAbility::LimitedAliveCount);
}

void ZoneRegion::GetSpawnedObjects(ArrayList<InstanceZoneObject*>& list) const {
  for (const AbstractSpawnAbility* spawner : mSpawnTriggers) spawner->getSpawnedObjects(list);
}

int32_t ZoneRegion::SpawnAliveCount() const {
  const auto spawned = ObjectPool().AllocList<InstanceZoneObject*>();
  GetSpawnedObjects(*spawned);
  return static_cast<int32_t>(std::ranges::count_if(*spawned, [](const InstanceZoneObject* object) {
    // Spawned items fail this cast and are not counted, nor are dead units still on the list.
    const auto* unit = object->AsKind<InstanceUnit>();
    return unit && !unit->IsDead();
  }));
}

Ref<IZoneObject> ZoneRegion::ForEachSpawnedObjectsInRegion(Visitor<IZoneObject> visitor) {
  const auto spawned = ObjectPool().AllocList<InstanceZoneObject*>();
  GetSpawnedObjects(*spawned);
  return FirstAccepted(*spawned, visitor);
}

}  // namespace QuarnCore::Game3D::Host
