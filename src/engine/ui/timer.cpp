/*
 * Keeps timers in one list and calls those whose time has run out. Calls may start or stop timers
 * while AdvanceAll goes over the list, so Stop only empties an entry, and the sweep at the end of
 * AdvanceAll erases it.
 */
#include "engine/ui/timer.h"

#include <algorithm>
#include <vector>

#include "core/errors.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Engine::Ui {
namespace {

struct RunningTimers {
  struct Entry {
    int32_t id;
    float interval;
    Countdown left;
    bool repeats;
    std::function<void()> call;  // empty once it has ended
  };

  int32_t Add(float seconds, bool repeats, std::function<void()> call) {
    RequireArgument(call, "call");
    // Counted up first, so the first id is 1.
    all.push_back({++lastId, seconds, Countdown(seconds), repeats, std::move(call)});
    return lastId;
  }

  std::vector<Entry> all;
  int32_t lastId = 0;
};

}  // namespace

int32_t Timer::After(float seconds, std::function<void()> call) {
  return PerEngine<RunningTimers>().Add(seconds, false, std::move(call));
}

int32_t Timer::Every(float seconds, std::function<void()> call) {
  return PerEngine<RunningTimers>().Add(seconds, true, std::move(call));
}

void Timer::Stop(int32_t id) {
  auto& all = PerEngine<RunningTimers>().all;
  const auto found = std::ranges::find(all, id, &RunningTimers::Entry::id);
  if (found != all.end()) std::exchange(found->call, nullptr);
}

void Timer::AdvanceAll() {
  auto& all = PerEngine<RunningTimers>().all;
  // The count is taken beforehand: a timer that a call adds waits for the next round.
  for (size_t i = 0, count = all.size(); i < count; ++i) {
    auto& timer = all[i];
    if (!timer.left.AdvanceUnscaled() || !timer.call) continue;
    // Prolonged before the call, because a timer added in it may move the list and leave `timer`
    // dangling.
    timer.left.Prolong(timer.interval);
    Guarded(timer.repeats ? timer.call : std::exchange(timer.call, nullptr));  // a copy: the call may add timers
  }
  std::erase_if(all, [](const auto& timer) { return !timer.call; });
}

}  // namespace QuarnCore::Engine::Ui
