/*
 * Runs the clock of a buff on a unit and keeps that unit's buffs in order. Sync() sets the level,
 * the time and the effects still to come; OnUpdate() plays those that fall due and moves the clock
 * on, and OnEnd() plays the closing one. A buff whose time is up still stays in the map until
 * RemoveByKey() or Clear() takes it out.
 */
#include "zone/mirror/unit/buff_state.h"

#include <algorithm>

#include "core/numbers/numbers.h"
#include "core/pools/collection_pool.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Game3D::Slave {

BuffState::BuffState(Ref<Zone::BuffTemplate> data, LayerUnit& owner, uint32_t senderID, bool isEquip)
    : Data(std::move(data)), SenderID(senderID), isEquip(isEquip), owner_(Hold(&owner)) {}

int32_t BuffState::LeftTimeMS() const {
  return std::max(0, ClampToInt(int64_t{total_time} - pass_time));
}

void BuffState::Sync(int32_t bufflevel, uint8_t overlayLevel, int32_t totalTime, int32_t passTime) {
  buff_level = bufflevel;
  overlay_level = overlayLevel;
  total_time = totalTime;
  // Only a clock that is set back, or still stands at 0, refills the effects. From 5000 to 2000
  // they are loaded again and those up to 2000 dropped unplayed; from 5000 to 7000 the list is
  // kept and loses those between.
  if (passTime < pass_time || pass_time == 0) {
    interval.Reset(Data->HitIntervalMS);
    keyframes.Clear();
    if (Data->KeyFrames) keyframes.AddRange(Data->KeyFrames);
    pass_time = 0;
  }
  if (pass_time < passTime) {
    interval.SetPassTime(passTime);
    keyframes.PopKeyFrames(passTime, nullptr);
    pass_time = passTime;
  }
  percent = std::min(1.0f, ShareOf(pass_time, total_time));
}

void BuffState::OnUpdate(int32_t intervalMS) {
  if (keyframes.Count() > 0) {
    const Ref<LayerUnit> owner = Owner();
    const auto due = owner->ObjectPool().AllocList<Ref<Zone::BuffTemplate::KeyFrame>>();
    // Taken before the interval is added, so frames are measured against the time at which this
    // tick began.
    keyframes.PopKeyFrames(pass_time, *due);
    for (const auto& frame : *due) owner->PlayEffect(frame->Effect);
  }
  if (interval.Update(intervalMS) && Data->HitKeyFrame) Owner()->PlayEffect(Data->HitKeyFrame->Effect);
  pass_time = ClampToInt(int64_t{pass_time} + intervalMS);
  if (percent < 1) percent = std::min(1.0f, ShareOf(pass_time, total_time));
}

void BuffState::OnEnd() {
  if (Data->EndKeyFrame) Owner()->PlayEffect(Data->EndKeyFrame->Effect);
}

Ref<BuffState> BuffMap::Get(int32_t id, uint32_t senderID) const {
  for (const Ref<BuffState>& state : states_) {
    if (state->BuffID() == id && (!state->Data->IsDuplicating || senderID == 0 || state->SenderID == senderID))
      return state;
  }
  return nullptr;
}

void BuffMap::Put(const Ref<BuffState>& state) {
  int32_t place = states_.Count();
  while (place > 0 && states_[place - 1]->BuffID() != state->BuffID()) --place;
  // `place` is one past the last buff of the same template: into 7, 7, 9 another 7 goes at 2,
  // while an 8 finds no match, ends at 0 and is put last.
  states_.Insert(place > 0 ? place : states_.Count(), state);
}

Ref<BuffState> BuffMap::RemoveByKey(int32_t id, uint32_t senderID) {
  for (int32_t place = 0; place < states_.Count(); ++place) {
    const Ref<BuffState> state = states_[place];
    if (state->BuffID() != id || (state->Data->IsDuplicating && state->SenderID != senderID)) continue;
    states_.RemoveAt(place);
    return state;
  }
  return nullptr;
}

}  // namespace QuarnCore::Game3D::Slave
