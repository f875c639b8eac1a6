#include <algorithm>
#include <tuple>

#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/sync/forced_sync.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

using Fields = Zone::UnitFieldChangedEvent;

// Not a number for a pool without room.
float PercentOf(int32_t value, int32_t max) {
  return static_cast<float>(value) * 100 / static_cast<float>(max);
}

}  // namespace

// ---- Pools

void InstanceUnit::SetMaxHP(int32_t max, bool autoUpdate) {
  values_.Mark(values_.HP.SetMax(max, autoUpdate && !IsDead()), Fields::MASK_HP | Fields::MASK_MAX_HP);
}
void InstanceUnit::SetMaxMP(int32_t max, bool autoUpdate) {
  values_.Mark(values_.MP.SetMax(max, autoUpdate), Fields::MASK_MP | Fields::MASK_MAX_MP);
}
void InstanceUnit::SetMaxSP(int32_t max, bool autoUpdate) {
  values_.Mark(values_.SP.SetMax(max, autoUpdate), Fields::MASK_SP | Fields::MASK_MAX_SP);
}

void InstanceUnit::SetCurrentHP(int32_t hp) {
  values_.Mark(!IsDead() && values_.HP.SetValue(hp), Fields::MASK_HP);
}
void InstanceUnit::SetCurrentMP(int32_t mp) {
  values_.Mark(values_.MP.SetValue(mp), Fields::MASK_MP);
}
void InstanceUnit::SetCurrentSP(int32_t sp) {
  values_.Mark(values_.SP.SetValue(sp), Fields::MASK_SP);
}

void InstanceUnit::AddHP(int32_t hp) {
  values_.Mark(!IsDead() && values_.HP.Add(hp), Fields::MASK_HP);
}
void InstanceUnit::AddMP(int32_t mp) {
  values_.Mark(!IsDead() && values_.MP.Add(mp), Fields::MASK_MP);
}
void InstanceUnit::AddSP(int32_t sp) {
  values_.Mark(!IsDead() && values_.SP.Add(sp), Fields::MASK_SP);
}

float InstanceUnit::CurrentHP_Pct() const {
  return PercentOf(CurrentHP(), MaxHP());
}
float InstanceUnit::CurrentMP_Pct() const {
  return PercentOf(CurrentMP(), MaxMP());
}

// ---- Other values

void InstanceUnit::SetCurrentMoney(int32_t money) {
  const int32_t gained = ClampToInt(int64_t{money} - values_.Money);
  if (values_.Set(values_.Money, money, Fields::MASK_MONEY)) Parent().Reports().cb_unitGotMoneyCallBack(*this, gained);
}
void InstanceUnit::AddMoney(int32_t amount) {
  SetCurrentMoney(ClampToInt(int64_t{values_.Money} + amount));
}
void InstanceUnit::SetLevel(int32_t level) {
  values_.Set(values_.Level, level, Fields::MASK_LEVEL);
}
void InstanceUnit::SetMoveSpeed(float speed) {
  values_.Set(values_.MoveSpeedSEC, std::max(0.0f, speed), Fields::MASK_SPEED);
}
void InstanceUnit::AddMoveSpeedPct(float percent) {
  SetMoveSpeed((percent / 100 + 1) * mInfo->MoveSpeedSEC);
}
void InstanceUnit::SetSkillActionSpeedRate(float rate) {
  values_.SkillActionSpeedRate = std::max(0.0f, rate);
}
void InstanceUnit::SetFastCastRate(float rate) {
  values_.Set(values_.FastCastRate, rate, Fields::MASK_FCR);
}
void InstanceUnit::SetCurrentTargetID(uint32_t id) {
  values_.Set(values_.CurrentTarget, id, Fields::MASK_CURRENTTARGET);
}
void InstanceUnit::SetDummy(size_t index, int32_t value) {
  int32_t& dummy = values_.Dummies.at(index);
  values_.Set(dummy, value, Fields::MASK_DUMMY_0 << index);
}
void InstanceUnit::SetGravity(float gravity) {
  values_.Mark(gravity != Gravity(), Fields::MASK_GRAVITY);
  Body().SetGravity(gravity);
}
void InstanceUnit::SetZoneShape(Ref<Data::IZoneShape> shape) {
  mZoneShape = std::move(shape);
  values_.Mark(true, Fields::MASK_ZONE_SHAPE);
}

// ---- Variables

int32_t InstanceUnit::ListEnvironmentVars(ArrayList<Ref<Data::EnvironmentVar>>& list) const {
  return vars_.List(list);
}

bool InstanceUnit::TryGetEnvironmentVar(const Text& key, Any& value) const {
  return vars_.TryGet(key, value);
}

void InstanceUnit::AddEnvironmentVar(const Text& key, Any value, bool syncToClient) {
  const EnvironmentVars::Change change = vars_.Add(key, value, syncToClient);
  if (change.sync) PostEvent(New<Zone::PlayerSyncEnvironmentVarEvent>(ID(), key, value));
  if (change.changed) OnEnvironmentVarChangeHandler(*this, key, value);
}

// A variable that the client does not follow changes silently.
void InstanceUnit::SetEnvironmentVar(const Text& key, Any value, bool) {
  if (!vars_.Set(key, value, false).sync) return;
  PostEvent(New<Zone::PlayerSyncEnvironmentVarEvent>(ID(), key, value));
  OnEnvironmentVarChangeHandler(*this, key, value);
}

// ---- What the clients see

void InstanceUnit::GenSyncFields(Fields& fields) const {
  fields.currentHP = CurrentHP();
  fields.currentMP = CurrentMP();
  fields.currentSP = CurrentSP();
  fields.maxHP = MaxHP();
  fields.maxMP = MaxMP();
  fields.maxSP = MaxSP();
  fields.currentSpeed = MoveSpeedSEC();
  fields.currentFCR = FastCastRate();
  fields.currentMoney = CurrentMoney();
  fields.level = Level();
  fields.zoneShape = ZoneShape();
  fields.currentGravity = Gravity();
  fields.currentTarget = CurrentTargetID();
  std::tie(fields.dummy_0, fields.dummy_1, fields.dummy_2, fields.dummy_3, fields.dummy_4, fields.dummy_5,
           fields.dummy_6, fields.dummy_7) = std::tuple_cat(values_.Dummies);
}

void InstanceUnit::updateSyncFields() {
  if (values_.Changed == 0) return;
  auto fields = New<Fields>();
  fields->object_id = ID();
  fields->mask = std::exchange(values_.Changed, 0);
  GenSyncFields(*fields);
  PostEvent(std::move(fields));
}

Ref<Zone::SyncUnitInfo> InstanceUnit::GenSyncUnitInfo(bool net) {
  Zone::SyncUnitInfo& sync = *mSyncInfo;
  sync.TemplateID = TemplateID();
  // A player's may have come from its host, and the unit itself has none.
  if (const Text& name = Name(); !sync.Name || (name && !name->empty())) sync.Name = name;
  sync.PlayerUUID = PlayerUUID();
  sync.status = static_cast<uint8_t>(CurrentActionStatus());
  sync.sub_status = CurrentActionSubstate();
  sync.Force = Force();
  sync.Level = Level();
  sync.pos = Position();
  sync.direction = Direction();
  sync.speed_z = ZSpeedSEC();
  if (net) {
    sync.CurrentBuffStatus = buffs_.GetCurrentBuffStatus();
    sync.CurrentAuraStatus = auras_.GetCurrentAuraStatus();
    sync.fields->mask = Fields::MASK_ALL;
    GenSyncFields(*sync.fields);
  }
  return mSyncInfo;
}

Ref<Zone::SyncObjectInfo> InstanceUnit::GenSyncInfo(bool net) {
  return GenSyncUnitInfo(net);
}

const Text& InstanceUnit::Alias() const {
  return mSyncInfo->Alias;
}
void InstanceUnit::SetPlayerUUID(const Text& uuid) {
  mPlayerUUID = uuid.value_or("");
  mSyncInfo->PlayerUUID = PlayerUUID();  // for its announcement, which may not have been sent yet
}

void InstanceUnit::SetAlias(const Text& alias) {
  if (alias) mSyncInfo->Alias = alias;
}

Ref<Zone::IUnitVisibleData> InstanceUnit::VisibleInfo() const {
  return mSyncInfo->VisibleInfo;
}
void InstanceUnit::SetVisibleInfo(Ref<Zone::IUnitVisibleData> info, bool post) {
  mSyncInfo->VisibleInfo = std::move(info);
  if (post) SyncVisibleInfo();
}
void InstanceUnit::SyncVisibleInfo() {
  PostEvent(New<Zone::UnitVisibleChangedEvent>(ID(), VisibleInfo()));
}

void InstanceUnit::ShowEffect(const Ref<Zone::LaunchEffect>& effect) {
  if (effect) PostEvent(New<Zone::UnitEffectEvent>(ID(), effect));
}

void InstanceUnit::SetActionStatus(UnitActionStatus status) {
  mCurrentActionMainState = status == UnitActionStatus::Move && !Moveable() ? UnitActionStatus::Idle : status;
}
void InstanceUnit::SetActionSubState(const Text& subState, bool force) {
  if (subState || force) mCurrentActionSubState = subState;
}

// A floor that is not at 0 is sent every other step.
void InstanceUnit::updatePos(Zone::UnitSyncPos& cache) {
  if (mPrevActionStatus != CurrentActionStatus()) cache.SetUnitMainState(mPrevActionStatus = CurrentActionStatus());
  if (mPrevActionSubstate != CurrentActionSubstate())
    cache.SetUnitSubState(mPrevActionSubstate = CurrentActionSubstate());
  const VoxelLayer* layer = CurrentLayer();
  if (layer && layer->Upward != mPrevLayerUpward) {
    cache.SetLayerUpward(mPrevLayerUpward = layer->Upward);
  } else {
    mPrevLayerUpward = 0;
  }
}

void InstanceUnit::SendForceSync() {
  PostEvent(New<Zone::UnitForceSyncPosEvent>(ID(), Position(), Direction(), static_cast<uint8_t>(CurrentActionStatus()),
                                             CurrentActionSubstate(), CurrentLayer() ? CurrentLayer()->Upward : 0.0f));
}

void InstanceUnit::SendForceSyncState() {
  // The status may still return within this step to what was sent last.
  if (mPrevActionStatus != CurrentActionStatus()) mPrevActionStatus = UnitActionStatus::NA;
  PostEvent(
      New<Zone::UnitForceSyncStateEvent>(ID(), static_cast<uint8_t>(CurrentActionStatus()), CurrentActionSubstate()));
}

}  // namespace QuarnCore::Game3D::Host
