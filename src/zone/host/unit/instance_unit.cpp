/*
 * Runs a fighting unit's life in the zone, from its template record to its release, and gives it
 * its plain orders. Construction copies the record's values, Init adds what needs virtual calls,
 * and onAdded hands out the starting items and binds the scripts. Each onUpdate then decides first
 * (AI, then states), moves the time lines on, lets the parts work and ends with what the clients
 * are to hear. Orders such as StartMoveTo and StartIdle only build a state and offer it to the
 * state machine, which may refuse it. Most of the other work is handed to the parts, which share
 * the unit's values.
 */
#include "zone/host/unit/instance_unit.h"

#include "zone/data/helpers/move_helper.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/states/basic_states.h"
#include "zone/host/states/follow/state_follow.h"
#include "zone/host/states/state_pick_object.h"
#include "zone/host/states/wanderings.h"
#include "zone/host/unit/unit_cartridge.h"
#include "zone/host/unit/unit_statistic.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceUnit) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceUnit", Base<InstanceZoneEntity>, Implements<IZoneUnit>);
  QUARN_FIELD(HealthRecoveryPoint);
  QUARN_FIELD(ManaRecoveryPoint);
  d.Property("TemplateID", &InstanceUnit::TemplateID);
  d.Property("Name", &InstanceUnit::Name);
  d.Property("PlayerUUID", &InstanceUnit::PlayerUUID);
  d.Property("Alias", &InstanceUnit::Alias);
  d.Property("Force", &InstanceUnit::Force);
  d.Property("Level", &InstanceUnit::Level);
  d.Property("MaxHP", &InstanceUnit::MaxHP);
  d.Property("MaxMP", &InstanceUnit::MaxMP);
  d.Property("MaxSP", &InstanceUnit::MaxSP);
  d.Property("CurrentHP", &InstanceUnit::CurrentHP);
  d.Property("CurrentMP", &InstanceUnit::CurrentMP);
  d.Property("CurrentSP", &InstanceUnit::CurrentSP);
  d.Property("CurrentHP_Pct", &InstanceUnit::CurrentHP_Pct);
  d.Property("CurrentMP_Pct", &InstanceUnit::CurrentMP_Pct);
  d.Property("CurrentMoney", &InstanceUnit::CurrentMoney);
  d.Property("MoveSpeedSEC", &InstanceUnit::MoveSpeedSEC);
  d.Property("FastCastRate", &InstanceUnit::FastCastRate);
  d.Property("Gravity", &InstanceUnit::Gravity);
  d.Property("ZSpeedSEC", &InstanceUnit::ZSpeedSEC);
  d.Property("CurrentTargetID", &InstanceUnit::CurrentTargetID);
  d.Property("CurrentActionSubstate", &InstanceUnit::CurrentActionSubstate);
  d.Property("DeadCount", &InstanceUnit::DeadCount);
  d.Property("RebirthTimeMS", &InstanceUnit::RebirthTimeMS);
  d.Property("IsPlayer", &InstanceUnit::IsPlayer);
  d.Property("IsNature", &InstanceUnit::IsNature);
  d.Property("IsDead", &InstanceUnit::IsDead);
  d.Property("IsActive", &InstanceUnit::IsActive);
  d.Property("IsAttackable", &InstanceUnit::IsAttackable);
  d.Property("IsControllable", &InstanceUnit::IsControllable);
  d.Property("IsSkillControllableByServer", &InstanceUnit::IsSkillControllableByServer);
  d.Property("IsVisible", &InstanceUnit::IsVisible);
  d.Property("IsInvincible", &InstanceUnit::IsInvincible);
  d.Property("IsNoneBlock", &InstanceUnit::IsNoneBlock);
  d.Property("IsStun", &InstanceUnit::IsStun);
  d.Property("IsSilent", &InstanceUnit::IsSilent);
  d.Property("IsNoneSkill", &InstanceUnit::IsNoneSkill);
  // Part reads through a member of the unit, so what a part answers appears under the unit's own
  // name.
  d.Property("IsStateDead", &InstanceUnit::Part<&InstanceUnit::states_, &StateMachine::IsStateDead>);
  d.Property("NextStateQueueCount", &InstanceUnit::Part<&InstanceUnit::states_, &StateMachine::NextStateQueueCount>);
  d.Property("IsPhysicalMove", &InstanceUnit::Part<&InstanceUnit::movement_, &UnitMovement::IsPhysicalMove>);
  d.Property("IsDamageFallingDown", &InstanceUnit::Part<&InstanceUnit::movement_, &UnitMovement::IsDamageFallingDown>);
  d.Property("IsZeroGravityFlyStarted",
             &InstanceUnit::Part<&InstanceUnit::movement_, &UnitMovement::IsZeroGravityFlyStarted>);
  d.Property("SkillCount", &InstanceUnit::Part<&InstanceUnit::skills_, &UnitSkills::SkillCount>);
  d.Property("IsBuffChangeSkills", &InstanceUnit::Part<&InstanceUnit::buffs_, &UnitBuffs::IsBuffChangeSkills>);
  // A property getter takes no argument, so the index is fixed in the template, one instance for
  // each of the eight numbers.
  d.Property("Dummy_0", &InstanceUnit::DummyAt<0>);
  d.Property("Dummy_1", &InstanceUnit::DummyAt<1>);
  d.Property("Dummy_2", &InstanceUnit::DummyAt<2>);
  d.Property("Dummy_3", &InstanceUnit::DummyAt<3>);
  d.Property("Dummy_4", &InstanceUnit::DummyAt<4>);
  d.Property("Dummy_5", &InstanceUnit::DummyAt<5>);
  d.Property("Dummy_6", &InstanceUnit::DummyAt<6>);
  d.Property("Dummy_7", &InstanceUnit::DummyAt<7>);
}

// ---- The step ----

void InstanceUnit::onUpdate() {
  // The flag is set before onInit runs, and this comes ahead of checkUpdate, so even a unit that
  // is paused from the start gets its first state.
  if (!std::exchange(is_init, true)) onInit();
  if (checkUpdate()) {
    // The AI goes before the states, so a state that it orders can already be handled in this
    // step.
    onUpdateAI();
    states_.updateState();
    time_lines_.Update(Parent().UpdateIntervalMS());
    // The AI, a state or a time line may have taken the unit out of the zone; then neither its
    // parts nor its synced fields are touched any more.
    if (!Enable()) return;
    UpdateParts();
  } else {
    time_lines_.Update(0);  // it can be stunned all the same, and clients have to hear of that
  }
  updateSyncFields();
  skills_.updateSyncSkillActives();
}

void InstanceUnit::UpdateParts() {
  // Movement comes first, so the parts after it work with this step's position; OnUpdate comes
  // last and shows its listeners the finished step.
  updatePhysical();
  onUpdateRecover();
  skills_.updateSkills();
  auras_.updateAuras();
  buffs_.updateBuffs();
  inventory_.updateItems();
  OnUpdate(*this);
}

void InstanceUnit::onInit() {
  // Marks every field as changed, so that the sync at the end of this same step starts from the
  // full set.
  values_.Mark(true, Zone::UnitFieldChangedEvent::MASK_ALL);
  // With a SpawnTimeMS of 1500 the unit enters StateSpawn for that time; with 0 or less it decides
  // at once what to do.
  if (mInfo->SpawnTimeMS > 0) {
    changeState(New<StateSpawn>(*this, mInfo->SpawnTimeMS));
  } else {
    DoSomething();
  }
  // Does nothing while a spawn state is waiting; the unit is then woken by a later change of
  // state.
  doActivated();
}

void InstanceUnit::updatePhysical() {
  movement_.Update();
}

void InstanceUnit::onUpdateRecover() {
  // Returning before the timer is updated stops its clock: time spent dead or staggered doesn't
  // count towards the next tick and isn't made up later.
  if (IsDead() || CurrentActionStatus() == UnitActionStatus::Damage) return;
  if (!mRecoveryTime.Update(Parent().UpdateIntervalMS())) return;
  if (HealthRecoveryPoint > 0) AddHP(HealthRecoveryPoint);
  if (ManaRecoveryPoint > 0) AddMP(ManaRecoveryPoint);
}

// ---- Beginning and end ----

InstanceUnit::InstanceUnit(InstanceZone& zone, const Host::AddUnit& add, bool staticBlockable)
    : InstanceZoneEntity(zone, staticBlockable),
      mInfo(add.info),
      mName(add.editor_name.value_or("")),
      mPlayerUUID(add.player_uuid.value_or("")),
      mForce(add.force),
      values_{{mInfo->HealthPoint, 0, mInfo->HealthPoint},
              {mInfo->ManaPoint, 0, mInfo->ManaPoint},
              {mInfo->StaminaPoint, 0, mInfo->StaminaPoint},
              add.level,
              mInfo->MoveSpeedSEC},
      mRecoveryTime(mInfo->RecoveryIntervalMS),
      mSyncInfo(New<Zone::SyncUnitInfo>()) {
  MarkKind(kKind.bit);
  SetBody(mInfo->BodySize, mInfo->BodyHeight);
  // Kept apart from the body's size, so that either can be changed without the other.
  mBodyHitSize = mInfo->BodyHitSize;
  // Without an interval both points keep their default of 0, and recovery adds nothing.
  if (mInfo->RecoveryIntervalMS > 0) {
    HealthRecoveryPoint = mInfo->HealthRecoveryPoint;
    ManaRecoveryPoint = mInfo->ManaRecoveryPoint;
  }
}

// Defined here because the header only declares UnitCartridge and IUnitStatistic, and a unique_ptr
// needs the complete type to delete its object.
InstanceUnit::~InstanceUnit() = default;

void InstanceUnit::Init(const Host::AddUnit& add) {
  // Taken once from the template's size, before any buff can change it; later collision decisions
  // rest on this and not on the current size.
  has_body_ = BodyBlockSize() > 0;
  // Until it is activated, a unit in a zone with OBJECT_NONE_TOUCH touches no objects, whether it
  // can move or not; RestoreCollisions then decides anew.
  mIntersectObj = !Parent().CFG().OBJECT_NONE_TOUCH && has_body_;
  ZoneHostFactory& factory = ZoneHostFactory::Factory();
  // The cartridge must be in place before anything calls Cartridge(), which dereferences it
  // unchecked, as onAdded does for the starting items.
  SetCartridge(factory.CreateCartridge(*this));
  SetStatistic(CreateUnitStatistic());
  inventory_.InitBagSlots();
  InitSkills(mInfo->BaseSkillID, mInfo->Skills);
  mUnitVirtual = factory.CreateUnitVirtual(*this);
  FaceTo(add.direction);
}

std::unique_ptr<IUnitStatistic> InstanceUnit::CreateUnitStatistic() {
  return NewUnitStatistic(*this);
}

void InstanceUnit::SetCartridge(std::unique_ptr<UnitCartridge> cartridge) {
  // Checked before the move, so a missing cartridge doesn't displace the one in use.
  Required(cartridge.get());
  cartridge_ = std::move(cartridge);
}

void InstanceUnit::SetStatistic(std::unique_ptr<IUnitStatistic> statistic) {
  Required(statistic.get());
  statistic_ = std::move(statistic);
}

void InstanceUnit::onAdded() {
  InstanceZoneEntity::onAdded();
  if (mUnitVirtual) mUnitVirtual->OnInit(*this);
  mSyncInfo->ObjectID = ID();
  mSyncInfo->SetIsTouchObj(mIntersectObj);
  mSyncInfo->SetIsTouchMap(true);
  mSyncInfo->SetStaticBlockable(StaticBlockable());
  // Both lists of the record may be none. The items need the slots that Init has made.
  if (mInfo->InventoryList) {
    for (const auto& entry : *mInfo->InventoryList) {
      AddItemToEmptyInventory(Cartridge().GetItem(entry->ItemTemplateID), entry->Count);
    }
  }
  if (mInfo->Events) {
    for (const int32_t id : *mInfo->Events) scripts_.BindUnitEvent(id);
  }
}

void InstanceUnit::onRemoved() {
  // Listeners are told first, while the scripts are still bound and the unit still has its place;
  // the effect too is posted before the base class handles the removal.
  OnRemoved(*this);
  ClearBindEvents();
  Parent().PostEffect(ID(), Position(), Direction(), mInfo->RemovedEffect);
  InstanceZoneEntity::onRemoved();
}

void InstanceUnit::ClearEvents() {
  InstanceZoneEntity::ClearEvents();
  ClearUnitEvents();
}

void InstanceUnit::Disposing() {
  // The companion goes first and can still look at the skills, buffs and items that are cleared
  // below.
  if (mUnitVirtual) mUnitVirtual->OnDispose(*this);
  InstanceZoneEntity::Disposing();
  ClearBindEvents();
  clearSkills();
  // This leaves passive buffs and those of equipment standing; ReleaseReferences drops whatever
  // remains, without asking.
  buffs_.ClearBuffs(BuffState::EndResult_ByCode);
  ClearAura();
  clearItemSlots();
}

void InstanceUnit::ReleaseReferences() {
  // Goes straight to the parts, not through the virtual methods that a kind may replace.
  scripts_.ClearBindEvents();
  states_.ReleaseReferences();
  movement_.ReleaseReferences();
  skills_.clearSkills();
  caster_.ReleaseReferences();
  buffs_.ReleaseReferences();
  auras_.ReleaseReferences();
  vars_.ReleaseReferences();
  mUnitVirtual = nullptr;
  // The binding events are emptied only after the scripts were unbound above.
  ClearAllOf<UnitBindingEvents>(*this, OnBindUnitEvt, OnUnBindUnitEvt);
  InstanceZoneEntity::ReleaseReferences();
}

// ---- Deciding ----

bool InstanceUnit::IsControllable() const {
  return IsActive() && !IsStun() && CurrentActionStatus() != UnitActionStatus::Damage;
}

void InstanceUnit::RestoreCollisions() {
  // Only a movable unit loses its collisions to OBJECT_NONE_TOUCH. With the option on, an
  // immovable unit with a body gets !(false && true) && true, so it blocks from now on, though
  // Init had left it untouchable.
  mIntersectObj = !(Moveable() && Parent().CFG().OBJECT_NONE_TOUCH) && has_body_;
}

void InstanceUnit::doActivated() {
  const State* const next = states_.NextState();
  if (is_activated_ || IsDead() || IsPaused() || (next && next->Is(StateKind::Spawn))) return;
  // Set before the report, so that a call coming back from a listener stops at the guard above.
  is_activated_ = true;
  RestoreCollisions();
  Parent().Reports().cb_unitActivatedCallBack(*this);
}

void InstanceUnit::doAction(const Ref<Zone::ObjectAction>& act) {
  // The kind's own hook acts before the listeners hear of the action.
  onAction(act);
  OnHandleAction(*this, act);
}

void InstanceUnit::ResetAI() {
  // The queue is emptied before the decision, because DoSomething leaves a waiting state alone.
  states_.ClearQueue();
  OnResetAI();
  OnHandleResetAI(*this);
}

void InstanceUnit::DoSomething() {
  if (!states_.NextState()) StartIdle();
}

// ---- Deeds ----

bool InstanceUnit::StartIdle(bool force) {
  return changeState(New<StateIdle>(*this), force);
}
bool InstanceUnit::StartMoveTo(const Vector3& pos) {
  return states_.orderState(New<StateMove>(*this, pos));
}
bool InstanceUnit::StartFollowTo(InstanceZoneObject& target) {
  return changeState(New<StateFollowObject>(*this, target));
}
bool InstanceUnit::StartEscape(int32_t timeMS, float distance) {
  return states_.orderState(New<StateEscape>(*this, timeMS, distance));
}

Ref<StatePickObject> InstanceUnit::StartPickProgressSelf(int32_t timeMS, OnPickDone done, const Text& status) {
  auto pick = New<StatePickObject>(*this, *this, timeMS, status, std::move(done));
  // Forced, unlike the pick of another object below. The unit is its own target here.
  changeState(pick, true);
  return pick;
}

Ref<StatePickObject> InstanceUnit::StartPickProgressObject(InstanceZoneObject& object, int32_t timeMS, OnPickDone done,
                                                           const Text& status) {
  auto pick = New<StatePickObject>(*this, object, timeMS, status, std::move(done));
  // Not forced, so it can be refused. The state is returned either way, and a result is no proof
  // that the pick has begun.
  changeState(pick);
  return pick;
}

void InstanceUnit::FaceTo(float direction) {
  // A unit that can't turn silently keeps its direction; TurnTo passes through here and obeys the
  // same rule.
  if (mInfo->IsTurnable) InstanceZoneEntity::FaceTo(direction);
}

void InstanceUnit::TurnTo(Vector2 target, float turnSpeedSEC, int32_t intervalMS) {
  // At 3 radians a second and an interval of 100 ms, one call turns it by at most 0.3 radians.
  FaceTo(Helper::MoveHelper::DirectionChange(Position(), Direction(), target, turnSpeedSEC, intervalMS));
}

void InstanceUnit::Transport(const Vector3& pos) {
  // A copy, because SetPos changes the position and the report needs the old one.
  const Vector3 from = Position();
  Body().Transport(from, nullptr);  // within a cell it would keep its floor
  SetPos(pos, false);
  SendForceSync();
  Parent().Reports().cb_unitTransportCallBack(*this, from);
}

void InstanceUnit::RemoveFromParent() {
  Parent().Objects().RemoveObjectByID(ID());
}

bool InstanceUnit::tryPickObject(InstanceUnit* other) {
  // The target is set before the pick is judged, so a refused pick changes it all the same; none
  // clears it to 0.
  SetCurrentTargetID(other ? other->ID() : 0);
  return Parent().IsVisibleAOI(*this, other) && TryPickUnit(*this, other);
}

void InstanceUnit::PickUnit(InstanceUnit& other) {
  if (!tryPickObject(&other)) return;
  Parent().Reports().cb_unitPickUnitCallBack(*this, other);
  OnPickUnit(*this, other);
}

void InstanceUnit::DoFinishStory(const Text& story) {
  Parent().Reports().cb_unitFinishStory(*this, story);
}

int32_t InstanceUnit::DeadCount() const {
  // Needs the statistic that Init creates, so it can't be read before that.
  return statistic_->DeadCount();
}

}  // namespace QuarnCore::Game3D::Host
