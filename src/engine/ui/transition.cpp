/*
 * Moves widget values along over time for the transitions of a group. Play lists a transition for
 * the engine and applies its first values; AdvanceAll then advances the listed ones, writes their
 * values through Apply and drops those that no longer play. The group is held weakly, so a
 * transition whose group is gone stops at its next advance.
 */
#include "engine/ui/transition.h"

#include <algorithm>

#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/ui/widgets/group.h"

namespace QuarnCore::Engine::Ui {
namespace {

struct PlayingTransitions {
  std::vector<Ref<Transition>> all;
};

void SetChannel(Widget& widget, Transition::Channel channel, float value) {
  using enum Transition::Channel;
  if (channel == X) widget.Position.X = value;
  if (channel == Y) widget.Position.Y = value;
  if (channel == Alpha) widget.Alpha = value;
  if (channel == Scale) widget.Scale = Vector2(value);
  if (channel == Angle) widget.Angle = value;
}

}  // namespace

void Transition::Play(std::function<void()> done) {
  const Ref<Group> group = group_.lock();
  if (!group || group->IsDisposed()) return;
  done_ = std::move(done);
  began_ = {};
  time_ = 0;
  playing_ = true;
  Paused = false;
  // Playing again while still listed must not add it twice, or it would advance twice in one pass.
  if (!std::exchange(listed_, true)) PerEngine<PlayingTransitions>().all.push_back(shared_from_this());
  for (const Step& step : Steps) {
    if (!group->Find(step.Target)) EngineLog::Warning("A transition finds no widget " + step.Target);
  }
  Apply(*group);
}

void Transition::Stop() {
  playing_ = false;
  done_ = nullptr;
}

void Transition::AdvanceAll() {
  auto& all = PerEngine<PlayingTransitions>().all;
  // A done callback may play other transitions, which appends to this list: hence the index and
  // the fixed count.
  for (size_t i = 0, count = all.size(); i < count; ++i) all[i]->Advance();
  std::erase_if(all, [](const Ref<Transition>& it) { return !(it->listed_ = it->playing_); });
}

void Transition::Advance() {
  const Ref<Group> group = group_.lock();
  if (!group) Stop();
  if (!playing_ || Paused) return;
  float length = 0;
  for (const Step& step : Steps) length = std::max(length, step.Start + step.Seconds);
  time_ += began_.Seconds();
  if (Loops && length > 0) time_ = std::fmod(time_, length);
  Apply(*group);
  if (time_ < length) return;
  playing_ = false;
  // Emptied and marked as ended before the call, so that done may play this transition again.
  if (const auto done = std::exchange(done_, nullptr)) Guarded(done);
}

void Transition::Apply(Group& group) const {
  for (const Step& step : Steps) {
    const Ref<Widget> target = time_ >= step.Start ? group.Find(step.Target) : nullptr;
    if (!target) continue;
    // A step from 10 to 30 with Start 1 and Seconds 2 has share 0.5 at time 2, which gives 20.
    // With 0 seconds the share is 1 at once, without a division.
    const float share = time_ < step.Start + step.Seconds ? (time_ - step.Start) / step.Seconds : 1;
    SetChannel(*target, step.Value, std::lerp(step.From, step.To, share));
  }
}

}  // namespace QuarnCore::Engine::Ui
