/*
 * Counts a cool-down upwards: a launch sets the pass time to 0, Update adds to it, and the skill
 * is ready once it reaches the total. SetPassTime is where readiness and the stop time are derived
 * from it. SkillMap files the same states in a map and a list, which must change together.
 */
#include "zone/mirror/unit/skill_state.h"

#include "core/numbers/numbers.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Game3D::Slave {

SkillState::SkillState(Ref<Zone::SkillTemplate> data, LayerUnit& owner)
    : Data(std::move(data)),
      owner_(Hold(&owner)),
      total_cd_time_ms(Data->CoolDownMS),
      pass_time_ms(total_cd_time_ms),
      stop_time_ms(total_cd_time_ms) {}

bool SkillState::TryLaunch() const {
  const auto affords = [](int32_t has, int32_t most, int32_t cost, float percentCost) {
    // 30 of 120 is 25 percent, which pays a cost of 25 but not of 26. A percent cost of 0 passes
    // first, without dividing by a maximum that may be 0.
    return has >= cost && (percentCost == 0 || percentCost <= static_cast<float>(has) * 100 / static_cast<float>(most));
  };
  const Ref<LayerUnit> owner = Owner();
  return IsActive() && !IsCD() && affords(owner->HP(), owner->MaxHP(), Data->CostHP, Data->CostHP_Pct) &&
         affords(owner->MP(), owner->MaxMP(), Data->CostMP, Data->CostMP_Pct);
}

uint8_t SkillState::NextAction() const {
  const int32_t count = Data->ActionQueue->Count();
  if (!Data->IsSingleAction || count == 0) return 0;
  const int64_t window = Data->SingleActionCoolDownMS;
  const int32_t length =
      Data->IsCoolDownWithAction ? (*Data->ActionQueue)[CurrentActionID % count]->TotalTimeMS : total_cd_time_ms;
  // With a window of 500, a length of 800 and a stop at 800, a pass time of 1200 still leads to
  // the next action; at 1300 both tests hold and the combination starts again at 0.
  const bool closed = int64_t{pass_time_ms} - stop_time_ms >= window && pass_time_ms >= window + length;
  return closed ? 0 : static_cast<uint8_t>((CurrentActionID + 1) % count);
}

int32_t SkillState::ToFullTimeCD() const {
  if (!Data->IsCoolDownWithAction) return Data->ToUnitSkillTotalTime(Owner()->FastCastRate());
  return Data->IsSingleAction ? (*Data->ActionQueue)[CurrentActionID]->TotalTimeMS : Data->ActionQueueTimeMS();
}

void SkillState::Launch(const Zone::UnitLaunchSkillEvent& evt) {
  percent = 0;
  pass_time_ms = 0;
  // ToFullTimeCD reads this, so it must be set before the total is taken.
  CurrentActionID = evt.action_index;
  action_speed = evt.IsActionSpeedUP() ? evt.action_speed : 1;
  total_cd_time_ms = evt.IsChangeTotalCDTime() ? evt.TotalCDTimeMS : ToFullTimeCD();
}

void SkillState::DecreaseCD(int32_t ms) {
  pass_time_ms = ClampToInt(int64_t{pass_time_ms} + ms);
}

void SkillState::DecreaseCD_Pct(float pct) {
  DecreaseCD(TruncateToInt(static_cast<float>(total_cd_time_ms) * pct));
}

void SkillState::SetPassTime(int32_t passTime) {
  pass_time_ms = passTime;
  const bool ready = pass_time_ms >= total_cd_time_ms;
  // Only the step that first reaches the total counts: with a total of 1000, going from 990 to
  // 1023 makes the stop time 1023. It must come before percent is written, which still tells the
  // former state.
  if (ready && percent < 1) stop_time_ms = pass_time_ms;
  percent = ready ? 1 : std::min(ShareOf(pass_time_ms, total_cd_time_ms), 1.0f);
}

void SkillState::TimeChange(const Zone::PlayerSkillTimeChangedEvent& e) {
  total_cd_time_ms = e.SkillTotalTimeMS;
  SetPassTime(e.SkillPassTimeMS);
}

void SkillState::Update(int32_t intervalMS) {
  if (!IsPauseOnDeactive()) SetPassTime(ClampToInt(int64_t{pass_time_ms} + intervalMS));
}

void SkillMap::Put(const Ref<SkillState>& state) {
  // Looked up before the map is overwritten; otherwise the old state would stay in the list.
  if (const Ref<SkillState> old = Get(state->Data->ID)) list_.Remove(old);
  map_.Put(state->Data->ID, state);
  list_.Add(state);
}

Ref<SkillState> SkillMap::RemoveByKey(int32_t id) {
  Ref<SkillState> removed;
  if (map_.TryRemove(id, removed)) list_.Remove(removed);
  return removed;
}

void SkillMap::Clear() {
  map_.Clear();
  list_.Clear();
}

}  // namespace QuarnCore::Game3D::Slave
