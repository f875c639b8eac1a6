/*
 * Changes the numbers of a unit and notes which of them its client must hear about. The setters
 * compare old and new, store the value in values_ or hand it on, and mark a bit in
 * values_.Changed; nothing is sent from here. The marks gather until the unit's next field event
 * takes them. Money is the one value whose change is also reported to the zone right away.
 */
#include "zone/host/unit/unit_values.h"

#include <algorithm>

#include "zone/data/messages/events/unit_field_events.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

using Fields = Zone::UnitFieldChangedEvent;

// Not a number for a pool without room.
float PercentOf(int32_t value, int32_t max) {
  // The value becomes a float before the multiplication, so a large pool can't overflow an
  // integer. 50 of 200 gives 25.
  return static_cast<float>(value) * 100 / static_cast<float>(max);
}

}  // namespace

// ---- Pools ----

void InstanceUnit::SetMaxHP(int32_t max, bool autoUpdate) {
  // For a dead unit autoUpdate is passed as false whatever the caller asked. Both bits are marked
  // together, since a new maximum can move the current value too.
  values_.Mark(values_.HP.SetMax(max, autoUpdate && !IsDead()), Fields::MASK_HP | Fields::MASK_MAX_HP);
}
void InstanceUnit::SetMaxMP(int32_t max, bool autoUpdate) {
  values_.Mark(values_.MP.SetMax(max, autoUpdate), Fields::MASK_MP | Fields::MASK_MAX_MP);
}
void InstanceUnit::SetMaxSP(int32_t max, bool autoUpdate) {
  values_.Mark(values_.SP.SetMax(max, autoUpdate), Fields::MASK_SP | Fields::MASK_MAX_SP);
}

void InstanceUnit::SetCurrentHP(int32_t hp) {
  // The test for death comes first and cuts the expression short, so a dead unit's HP is neither
  // written nor marked.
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
// Does nothing for a dead unit, whereas SetCurrentMP still sets the value.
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

// ---- Other values ----

void InstanceUnit::SetCurrentMoney(int32_t money) {
  // Worked out before Set overwrites the old amount, and in 64 bits: going from -2,000,000,000 to
  // 2,000,000,000 is a gain of 4,000,000,000, which is cut to 2,147,483,647.
  const int32_t gained = ClampToInt(int64_t{money} - values_.Money);
  // Setting the same amount again reports nothing; a loss is reported as a negative gain.
  if (values_.Set(values_.Money, money, Fields::MASK_MONEY)) Parent().Reports().cb_unitGotMoneyCallBack(*this, gained);
}
void InstanceUnit::AddMoney(int32_t amount) {
  // The sum is clamped, not wrapped. Adding 500,000,000 to 2,000,000,000 stops at 2,147,483,647,
  // and the reported gain is the 147,483,647 that fitted.
  SetCurrentMoney(ClampToInt(int64_t{values_.Money} + amount));
}
void InstanceUnit::SetLevel(int32_t level) {
  values_.Set(values_.Level, level, Fields::MASK_LEVEL);
}
void InstanceUnit::SetMoveSpeed(float speed) {
  values_.Set(values_.MoveSpeedSEC, std::max(0.0f, speed), Fields::MASK_SPEED);
}
void InstanceUnit::AddMoveSpeedPct(float percent) {
  // Starts from the template's speed, not the present one, so calls replace each other. With a
  // base of 5, 20 percent gives 6, and 30 percent after that gives 6.5, not 7.8. Below -100
  // percent SetMoveSpeed holds it at 0.
  SetMoveSpeed((percent / 100 + 1) * mInfo->MoveSpeedSEC);
}
void InstanceUnit::SetSkillActionSpeedRate(float rate) {
  // Not marked, because the field event doesn't carry this value.
  values_.SkillActionSpeedRate = std::max(0.0f, rate);
}
void InstanceUnit::SetFastCastRate(float rate) {
  values_.Set(values_.FastCastRate, rate, Fields::MASK_FCR);
}
void InstanceUnit::SetCurrentTargetID(uint32_t id) {
  values_.Set(values_.CurrentTarget, id, Fields::MASK_CURRENTTARGET);
}
void InstanceUnit::SetDummy(size_t index, int32_t value) {
  // at() throws for an index of 8 or more, before the shift below could mark a foreign bit. Index
  // 3 marks MASK_DUMMY_0 << 3, so the dummy bits must stay next to each other and in order.
  int32_t& dummy = values_.Dummies.at(index);
  values_.Set(dummy, value, Fields::MASK_DUMMY_0 << index);
}
void InstanceUnit::SetGravity(float gravity) {
  // The comparison must come before the body takes the new gravity, or there would be no old value
  // left to compare with.
  values_.Mark(gravity != Gravity(), Fields::MASK_GRAVITY);
  Body().SetGravity(gravity);
}
void InstanceUnit::SetZoneShape(Ref<Data::IZoneShape> shape) {
  mZoneShape = std::move(shape);
  // Shapes aren't compared, so setting the same one again also marks it.
  values_.Mark(true, Fields::MASK_ZONE_SHAPE);
}

}  // namespace QuarnCore::Game3D::Host
