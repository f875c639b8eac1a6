#pragma once

#include <optional>

#include "core/collections/hash_map.h"
#include "zone/host/abilities/ability.h"
#include "zone/host/abilities/team_formation_group.h"
#include "zone/host/objects/instance_zone_object.h"

namespace QuarnCore {
class TimeTaskMS;
}  // namespace QuarnCore

namespace QuarnCore::Game3D::Host {

// Fills a region with objects, wave after wave, while the region is enabled. The first wave comes after the delay, or
// without one after an interval. Without an interval there is one wave, which is tried again after the delay for as
// long as it brings nobody. Limits of 0 are none.
class AbstractSpawnAbility : public Ability {
 public:
  using ObjectEvent = Event<ZoneRegion&, AbstractSpawnAbility&, InstanceZoneObject&>;

  AbstractSpawnAbility(InstanceZone& zone, Ref<Editor::AbilityData> data);
  ~AbstractSpawnAbility() override;

  // For each object, be it a unit or an item.
  ObjectEvent OnSpawnUnit;
  // When the total limit is reached.
  Event<ZoneRegion&, AbstractSpawnAbility&> OnSpawnOver;
  // When it is over and its last object has left the zone.
  ObjectEvent OnLastObjectRemoved;

  // ---- Settings; the two times count only before the start ----

  void setDelayTime(int32_t timeMS) { mDelayTimeMS = timeMS; }
  void setSpawnInterval(int32_t timeMS) { mSpawnTimeIntervalMS = timeMS; }
  void setSpawnCount(int32_t count) { mSpawnOnceCount = count; }
  void setLimitedAliveCount(int32_t count) { mLimitedAliveCount = count; }
  void setLimitedSpawnCount(int32_t count) { mLimitedSpawnCount = count; }
  // A wave waits until the objects of earlier ones have left the zone; a corpse has not.
  void setSpawnWithoutAlive(bool wait) { mSpawnWithoutAlive = wait; }
  // The timer starts over whenever the last object has left.
  void setResetOnWithoutAlive(bool restart) { mResetOnWithoutAlive = restart; }
  void setSpawnEffect(Ref<Zone::LaunchEffect> effect) { mSpawnEffect = std::move(effect); }
  void setTeamFormation(Ref<Zone::TeamFormation> team) { mTeam = std::move(team); }
  // A negative one is ignored.
  void setStartDirection(float direction);
  void setUnitTag(Text tag) { mUnitTag = std::move(tag); }
  void setUnitName(Text name) { mUnitName = std::move(name); }
  void setUnitForce(uint8_t force) { mUnitForce = force; }

  // ---- State ----

  // None before the start.
  ZoneRegion* BindingRegion() const { return mAdded; }
  InstanceZone& BindingZone() const { return Zone(); }
  int32_t OnceSpawnCount() const { return mSpawnOnceCount; }
  int32_t LimitedSpawnCount() const { return mLimitedSpawnCount; }
  int32_t LimitedAliveCount() const { return mLimitedAliveCount; }
  int32_t TotalSpawnCount() const { return mTotalSpawnCount; }
  // The attempts so far, failed ones too.
  int32_t SpawnIndexer() const { return mSpawnIndexer; }
  virtual int32_t SpawnTemplateCount() const = 0;
  virtual int32_t AliveCount() const { return mSpawnedUnits.Count(); }
  virtual bool IsSpawnOver() const { return mLimitedSpawnCount > 0 && mTotalSpawnCount >= mLimitedSpawnCount; }
  // Over, and none of its objects is left.
  bool IsDone() const { return IsSpawnOver() && mSpawnedUnits.Count() == 0; }
  // The force of its units; none for a spawner of items.
  virtual std::optional<uint8_t> Side() const { return std::nullopt; }
  bool IsWaitAlive() const { return mLimitedAliveCount > 0 && mSpawnedUnits.Count() >= mLimitedAliveCount; }
  // A draw when none is set.
  float StartDirection() const;
  // Appends those that are a T and still in the zone.
  template <class T>
  void getSpawnedObjects(ArrayList<T*>& list) const {
    for (const auto& object : mSpawnedUnits.Values()) {
      if (T* wanted = CastByKind<T>(object.get())) list.Add(wanted);
    }
  }

  // Forgets what it has spawned, and begins again with the delay.
  void reset();

 protected:
  // One attempt, at the member's place if there is one. Null when it fails.
  virtual InstanceZoneObject* SpawnObject(const TeamMember* member) = 0;
  virtual void OnObjectSpawned(InstanceZoneObject&) {}
  virtual void onTimeSpawn(TimeTaskMS&) { spawnOnce(*mAdded); }
  virtual void removeSpawned(InstanceZone& zone, InstanceZoneObject& object);

  // The entries take turns, by attempt.
  int32_t EntryInTurn() const;
  // Draws the chance, then the place on the ground and the facing; none when the attempt fails.
  std::optional<TeamMember> DrawPlace(float percent, const TeamMember* member) const;

  void OnStart(InstanceAttributes& owner) override;
  void Disposing() override;

  Text mUnitName;
  uint8_t mUnitForce = 0;

 private:
  void spawnOnce(ZoneRegion& region);
  void SpawnWave(ZoneRegion& region);
  void LayOut(TeamFormationGroup& team) const;
  std::optional<TeamMember> OnGround(const Vector3& pos, const TeamMember* member) const;
  void Welcome(ZoneRegion& region, InstanceZoneObject& object);
  void AddTimer();
  void RestartTimer();

  int32_t mSpawnTimeIntervalMS = 0;
  int32_t mDelayTimeMS = 0;
  int32_t mSpawnOnceCount = 0;
  int32_t mLimitedSpawnCount = 0;
  int32_t mLimitedAliveCount = 0;
  bool mSpawnWithoutAlive = true;
  bool mResetOnWithoutAlive = false;
  std::optional<float> mStartDirection;
  Text mUnitTag;
  Ref<Zone::LaunchEffect> mSpawnEffect;
  Ref<Zone::TeamFormation> mTeam;

  ZoneRegion* mAdded = nullptr;
  Ref<TimeTaskMS> mTimeTask;
  int32_t mTotalSpawnCount = 0;
  int32_t mSpawnIndexer = 0;
  HashMap<uint32_t, Ref<InstanceZoneObject>> mSpawnedUnits;
  std::vector<Subscription> subscriptions_;
};

}  // namespace QuarnCore::Game3D::Host
