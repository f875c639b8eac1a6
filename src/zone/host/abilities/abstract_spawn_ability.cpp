/*
 * Runs a spawner from its binding to a region until its last object is gone. OnStart sets up a
 * timer, each tick of which leads through spawnOnce to SpawnWave, where a subclass makes the
 * objects in SpawnObject and Welcome records and announces them. The zone's removal event comes
 * back through removeSpawned, which stops or restarts the timer once nobody is left. The timer,
 * the two counters and the map of living objects are shared by all these steps, and handlers
 * called along the way may change them.
 */
#include "zone/host/abilities/abstract_spawn_ability.h"

#include "geometry/cmath_random.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

AbstractSpawnAbility::AbstractSpawnAbility(InstanceZone& zone, Ref<Editor::AbilityData> data)
    : Ability(zone, std::move(data)) {
  subscriptions_.push_back(zone.OnObjectRemoved.Listen(Bind(this, &AbstractSpawnAbility::removeSpawned)));
}

AbstractSpawnAbility::~AbstractSpawnAbility() {
  // The timer's callback is bound to this object, so the timer must be stopped before the object
  // goes.
  if (mTimeTask) mTimeTask->Dispose();
}

void AbstractSpawnAbility::OnStart(InstanceAttributes& owner) {
  auto* region = dynamic_cast<ZoneRegion*>(&owner);
  // Any other kind of owner leaves the ability unstarted and without a timer, which is why reset
  // and the clean-up test for one.
  if (!region) return;
  if (mAdded) throw InvalidOperationError("This Trigger already bind a region !!!");
  mAdded = region;
  AddTimer();
  // Both handlers look up mTimeTask when they are called, so they also act on a timer that
  // RestartTimer has put in its place.
  subscriptions_.push_back(region->OnFlagDisabled.Listen([this](InstanceFlag&) { mTimeTask->Pause(); }));
  subscriptions_.push_back(region->OnFlagEnabled.Listen([this](InstanceFlag&) { mTimeTask->Resume(); }));
  region->OnAddSpawnTrigger(*this);
  // A region that is disabled from the start sends no event, so the pause has to be made here.
  if (!region->Enable()) mTimeTask->Pause();
}

void AbstractSpawnAbility::Disposing() {
  subscriptions_.clear();
  ClearAll(OnSpawnUnit, OnSpawnOver, OnLastObjectRemoved);
  if (mTimeTask) mTimeTask->Dispose();
  mSpawnedUnits.Clear();
}

void AbstractSpawnAbility::reset() {
  mTotalSpawnCount = 0;
  // The objects stay in the zone and are merely no longer tracked. mSpawnIndexer is kept, so the
  // entries go on taking turns where they were.
  mSpawnedUnits.Clear();
  if (mTimeTask) RestartTimer();
}

void AbstractSpawnAbility::AddTimer() {
  mTimeTask = Zone().AddTimeTask(mSpawnTimeIntervalMS, mDelayTimeMS, 0, Bind(this, &AbstractSpawnAbility::onTimeSpawn));
}

// Without an interval the timer has ended with its one wave.
void AbstractSpawnAbility::RestartTimer() {
  mTimeTask->Reset();
  if (mTimeTask->IsExit()) AddTimer();
  if (mAdded->Enable()) {
    mTimeTask->Resume();
  } else {
    mTimeTask->Pause();
  }
}

// ---- A wave ----

void AbstractSpawnAbility::spawnOnce(ZoneRegion& region) {
  const int32_t before = mTotalSpawnCount;
  SpawnWave(region);
  // An ended timer will not tick again, so a wave that added nobody starts it over. Disposal is
  // checked first, because a handler may have caused it during the wave.
  if (!IsDisposed() && mTimeTask->IsExit() && mTotalSpawnCount == before) RestartTimer();
}

void AbstractSpawnAbility::SpawnWave(ZoneRegion& region) {
  if (SpawnTemplateCount() == 0 || (mSpawnWithoutAlive && mSpawnedUnits.Count() > 0)) return;
  TeamFormationGroup team(mTeam, region);
  if (mTeam) LayOut(team);
  for (int32_t place = 0; place < mSpawnOnceCount && !IsSpawnOver() && !IsWaitAlive(); ++place) {
    // A handler of the object before may have ended the zone, or taken the templates away.
    if (IsDisposed() || SpawnTemplateCount() == 0) return;
    // Without a formation, or once its places run out, SpawnObject gets null and a place has to be
    // drawn for the object.
    const std::optional<TeamMember> member = team.PopPos();
    InstanceZoneObject* const object = SpawnObject(member ? &*member : nullptr);
    // Failed attempts count too, so the next one moves on to the next entry.
    ++mSpawnIndexer;
    if (object) Welcome(region, *object);
  }
}

void AbstractSpawnAbility::LayOut(TeamFormationGroup& team) const {
  for (int32_t place = 0; place < mSpawnOnceCount; ++place) {
    // Positions without ground are left out, so the team may have fewer places than the wave has
    // attempts.
    if (const auto member = OnGround(mAdded->GetRandomMovablePos(), nullptr)) {
      team.AddPos(member->X(), member->Y(), member->Z(), member->direction);
    }
  }
  team.ResetPos();
}

void AbstractSpawnAbility::Welcome(ZoneRegion& region, InstanceZoneObject& object) {
  // Counting and storing come before the handlers, so these see totals that already include the
  // object.
  ++mTotalSpawnCount;
  mSpawnedUnits.Put(object.ID(), Hold(object));
  object.UnitTag = mUnitTag;
  OnObjectSpawned(object);
  OnSpawnUnit(region, *this, object);
  Zone().PostEffect(object.ID(), region.Position(), region.Direction(), mSpawnEffect);
  if (IsSpawnOver()) OnSpawnOver(region, *this);
  // One that a handler removed while it was being added would otherwise be waited for forever.
  if (!object.Enable()) removeSpawned(Zone(), object);
}

void AbstractSpawnAbility::removeSpawned(InstanceZone&, InstanceZoneObject& object) {
  // Removals of objects from elsewhere end here, as does a second report of the same object. That
  // lets Welcome call this even if the zone's event has already come.
  if (!mSpawnedUnits.Remove(object.ID())) return;
  if (mSpawnedUnits.Count() > 0) return;
  if (IsSpawnOver()) {
    mTimeTask->Pause();
    OnLastObjectRemoved(*mAdded, *this, object);
  } else if (mResetOnWithoutAlive) {
    RestartTimer();
  }
}

// ---- An attempt ----

void AbstractSpawnAbility::setStartDirection(float direction) {
  if (direction >= 0) mStartDirection = direction;
}

float AbstractSpawnAbility::StartDirection() const {
  return mStartDirection ? *mStartDirection : CMath::RandomRadians(Zone().RandomN());
}

int32_t AbstractSpawnAbility::EntryInTurn() const {
  // After 5 attempts with 3 entries the index is 2. The unsigned casts keep it in range even for a
  // negative counter. There must be at least one entry, which SpawnWave checks before each
  // attempt.
  return static_cast<int32_t>(static_cast<uint32_t>(mSpawnIndexer) % static_cast<uint32_t>(SpawnTemplateCount()));
}

std::optional<TeamMember> AbstractSpawnAbility::DrawPlace(float percent, const TeamMember* member) const {
  // The chance is drawn first, so a failed attempt takes no random numbers for place or facing.
  if (!CUtils::RandomPercent(Zone().RandomN(), percent)) return std::nullopt;
  return OnGround(member ? member->pos : mAdded->GetRandomMovablePos(), member);
}

std::optional<TeamMember> AbstractSpawnAbility::OnGround(const Vector3& pos, const TeamMember* member) const {
  const VoxelLayer* layer = Zone().Terrain().Terrain3D().GetVoxelLayerByPos(pos);
  if (!layer) return std::nullopt;
  // Only x and y of the position are kept; the height comes from the ground layer found there. A
  // facing is drawn only if there is neither a member nor a set direction.
  return TeamMember({pos.X, pos.Y, layer->Upward}, member ? member->direction : StartDirection());
}

}  // namespace QuarnCore::Game3D::Host
