/*
 * Advances repeating intervals and one-shot countdowns by the milliseconds that the caller passes
 * in; no clock is read here.
 */
#include "core/time/time_expire.h"
#include "core/time/time_interval.h"

namespace QuarnCore {

bool TimeInterval::Update(int32_t intervalMS) {
  if (mIntervalTimeMS < 1) return false;
  bool fired = false;
  const auto fire = [&] {
    fired = true;
    ++mTickCount;
    Handler();
  };
  if (mPassTimeMS == 0 && mTickCount == 0 && mFirstTimeEnable) fire();
  mPassTimeMS += intervalMS;
  // With an interval of 100, a step of 250 fires twice and leaves 50. The interval is tested again
  // each round, so a handler that sets it below 1 ends the loop.
  while (mIntervalTimeMS >= 1 && mPassTimeMS >= mIntervalTimeMS) {
    mPassTimeMS -= mIntervalTimeMS;
    fire();
  }
  return fired;
}

MultiTimeLine::Countdown MultiTimeLine::Add(int32_t timeMS) {
  auto countdown = New<TimeExpireOf<int32_t>>(timeMS);
  Times.Add(countdown);
  return countdown;
}

bool MultiTimeLine::Remove(const Countdown& task) {
  task->End();
  return Times.Remove(task);
}

void MultiTimeLine::Clear() {
  for (const Countdown& countdown : Times) countdown->End();
  Times.Clear();
}

void MultiTimeLine::Update(int32_t intervalMS) {
  // Backwards, so that a removal does not shift the entries still to be visited.
  for (int32_t index = Times.Count() - 1; index >= 0; --index) {
    if (Times[index]->Update(intervalMS)) Times.RemoveAt(index);
  }
}

}  // namespace QuarnCore
