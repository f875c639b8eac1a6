/*
 * Plays a unit's animations by status and keeps the statuses in a stack. A defined status walks
 * through key frames, a skill status follows the actions that it is told of, and both end in Play,
 * which sets speed and animation on the unit. The stack only orders the statuses: it calls neither
 * OnStart nor OnStop, so its user has to.
 */
#include "client/battle/view/action_status.h"

#include <algorithm>

#include "client/battle/view/hollen_battle_unit.h"
#include "core/text/text_utils.h"
#include "engine/frame/per_engine.h"
#include "engine/motion/clip_player.h"
#include "zone/mirror/layer_zone.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Client::Battles {

Ref<ActionStatus>& ActionStatus::gPrevActionStatus() {
  return Engine::PerEngine<Ref<ActionStatus>>();
}

void ActionStatus::Play(HollenBattleUnit& owner) const {
  if (!Alive(owner.Anim)) return;
  owner.SetAnimSpeed(Speed);
  owner.PlayAnim(ActionName, IsLoop);
}

// ---- Defined by the game's data ----

DefinedActionStatus::DefinedActionStatus(UnitActionStatus status, std::string key, Ref<Definition> data)
    : ActionStatus(status, std::move(key), "", false, 1), _data(std::move(data)) {
  // The first frame's values are there before OnStart, for whoever reads the name or speed of a
  // status that has not begun.
  if (_data->ActionQueue->Count() > 0) Take(*(*_data->ActionQueue)[0]);
}

void DefinedActionStatus::Take(const Zone::UnitActionDefinitionMap::UnitActionKeyFrame& frame) {
  ActionName = frame.ActionName.value_or("");
  IsLoop = frame.Cycle;
  Speed = frame.Speed;
}

void DefinedActionStatus::OnStart(HollenBattleUnit& owner) {
  next_ = 0;
  NextAction(owner);
}

void DefinedActionStatus::OnUpdate(HollenBattleUnit& owner, int32_t) {
  const auto& frames = *_data->ActionQueue;
  // next_ is one ahead of the frame that plays: 0 means not started, and the count means that the
  // last frame is on and stays.
  if (next_ == 0 || next_ >= frames.Count()) return;
  _currentPassTime += owner.ZoneObject->Parent().CurrentIntervalMS();
  // What exceeds the frame's time is dropped. With 300 ms and intervals of 200, the change comes
  // at 400 and the next frame starts from 0, not from 100.
  if (_currentPassTime >= frames[next_ - 1]->TimeMS) NextAction(owner);
}

void DefinedActionStatus::NextAction(HollenBattleUnit& owner) {
  _currentPassTime = 0;
  if (next_ >= _data->ActionQueue->Count()) return;
  const auto& frame = *(*_data->ActionQueue)[next_++];
  // A frame without a name still takes its time, while the animation before it goes on.
  if (!frame.ActionName || frame.ActionName->empty()) return;
  Take(frame);
  Play(owner);
}

// ---- Skills ----

Ref<Zone::SkillTemplate> SkillActionStatus::Data() const {
  return skillAction ? skillAction->SkillData() : nullptr;
}

void SkillActionStatus::ZUnit_OnSkillActionStart(HollenBattleUnit& owner, const Ref<ISkillAction>& action) {
  skillAction = action;
  ActionName = action->CurrentActionName().value_or("");
  Speed = action->ActionSpeed();
  if (!ActionName.empty()) Play(owner);
  if (const auto& data = action->CurrentAction(); data && data->ActionEffectFileName) {
    owner.LaunchZoneEffect(*data->ActionEffectFileName, 0);
  }
}

// ---- The stack ----

Ref<ActionStatus> ActionStack::Add(const Ref<ActionStatus>& status) {
  const Ref<ActionStatus> present = Remove(status->Key);
  return List.emplace_back(present ? present : status);
}

Ref<ActionStatus> ActionStack::Get(std::string_view key) const {
  for (const Ref<ActionStatus>& status : List) {
    if (CUtils::StringEqualsIgnoreCase(status->Key, key)) return status;
  }
  return nullptr;
}

Ref<ActionStatus> ActionStack::Remove(std::string_view key) {
  const Ref<ActionStatus> status = Get(key);
  // For an unknown key this looks for null and erases nothing, as Add reads the key of each status
  // and so lets no null in.
  std::erase(List, status);
  return status;
}

bool ActionStack::Foreach(FunctionRef<bool(ActionStatus&)> predicate) const {
  // The copy also keeps the statuses alive: one that the predicate removes is still visited if its
  // turn comes later.
  const std::vector<Ref<ActionStatus>> copy = List;
  return std::ranges::any_of(copy, [&](const Ref<ActionStatus>& status) { return predicate(*status); });
}

}  // namespace QuarnCore::Client::Battles
