/*
 * Keeps one-shot deadlines and repeating handlers in maps that draw their ids from one counter,
 * and calls what is due in a pass. Adding a timer makes sure that the Timer component exists; its
 * late update leads to Check, which settles a pause, then fires deadlines, then runs the second,
 * millisecond and minute ticks. The progress handler of a one-shot lies in a tick map under the id
 * of its deadline, so Remove takes both. Handlers may call back into the manager, so a pass works
 * on copies and looks an id up again before calling it.
 */
#include "client/time/time_manager.h"

#include <algorithm>

#include "client/time/timer.h"
#include "core/numbers/numbers.h"
#include "core/text/strict_numbers.h"
#include "engine/frame/per_engine.h"

namespace QuarnCore::Client {

// `addTime` is in units and may be a fraction. With `maxTime` 2, two ticks of 1.25 give 2.5: the
// second one calls the handler and the 0.5 is lost.
void EveryHandleData::Call(int32_t id, int64_t time, float addTime) {
  curTime += addTime;
  if (curTime < static_cast<float>(maxTime)) return;
  // Set back before the call, so a pass that the handler begins counts from zero, and so does the
  // next one if the handler throws.
  curTime = 0;
  if (const EveryHandle called = handle) called(id, time);  // it may replace itself
}

TimeManager::TimeManager() {
  SetStartTime(1970, 1, 1);
}

TimeManager& TimeManager::Instance() {
  return Engine::PerEngine<TimeManager>();
}

int64_t TimeManager::AddDeadLine(double deadLine, CompleteHandler cHandle, EveryHandle eHandle) {
  return AddOnce({.time = deadLine, .handler = std::move(cHandle)}, everySecond_, std::move(eHandle));
}

int64_t TimeManager::AddDeadLineStr(const std::string& deadLineStr, CompleteHandler cHandle, EveryHandle eHandle) {
  // Without a completion handler the text isn't parsed, so even a malformed one just gives -1.
  // Otherwise "12.5" becomes 12500.
  const double deadLine = cHandle ? ParseNumber<double>(deadLineStr) * 1000 : 0;
  return AddDeadLine(deadLine, std::move(cHandle), std::move(eHandle));
}

int64_t TimeManager::AddCoundDown(int32_t sec, CompleteHandler cHandle, EveryHandle eHandle) {
  // The factor is a double because the product can pass the int32_t range: 3000000 seconds are
  // 3000000000 milliseconds.
  return CountDown(sec * 1000.0, std::move(cHandle), everySecond_, std::move(eHandle));
}

int32_t TimeManager::AddCoundDown2(int64_t sec, CompleteHandler cHandle, EveryHandle eHandle) {
  return CountDown(static_cast<double>(sec), std::move(cHandle), everyMillisecond_, std::move(eHandle));
}

int64_t TimeManager::SetDeadLine(int64_t deadLine, CompleteHandler cHandle, EveryHandle eHandle) {
  return SetDeadLineMs(static_cast<double>(deadLine) * 1000, std::move(cHandle), std::move(eHandle));
}

int64_t TimeManager::SetDeadLineStr(const std::string& deadLine, CompleteHandler cHandle, EveryHandle eHandle) {
  return Instance().AddDeadLineStr(deadLine, std::move(cHandle), std::move(eHandle));
}

int64_t TimeManager::SetDeadLineMs(double deadLine, CompleteHandler cHandle, EveryHandle eHandle) {
  return Instance().AddDeadLine(deadLine, std::move(cHandle), std::move(eHandle));
}

int64_t TimeManager::SetCountDown(int32_t sec, CompleteHandler cHandle, EveryHandle eHandle) {
  return Instance().AddCoundDown(sec, std::move(cHandle), std::move(eHandle));
}

int32_t TimeManager::SetCountDownByMillisecond(int64_t sec, CompleteHandler cHandle, EveryHandle eHandle) {
  return Instance().AddCoundDown2(sec, std::move(cHandle), std::move(eHandle));
}

int32_t TimeManager::AddOnce(Deadline deadline, Ticks& progressTicks, EveryHandle progress) {
  Timer::CreateTimer();
  if (!deadline.handler) return -1;
  // The counter rises first, so the first id is 1. The progress handler below must use the same
  // id, since Tick finds its deadline by it.
  deadlines_.Add(++timeId, std::move(deadline));
  if (progress) progressTicks.handles.Add(timeId, New<EveryHandleData>(std::move(progress), 1));
  return timeId;
}

int32_t TimeManager::CountDown(double milliseconds, CompleteHandler handler, Ticks& progressTicks,
                               EveryHandle progress) {
  // Measured on the elapsed clock: 3000 milliseconds begun at 50000 end at 53000, whatever happens
  // to the wall clock.
  const double end = ElapsedTime() + milliseconds;
  return AddOnce({.time = end, .isCountdown = true, .handler = std::move(handler)}, progressTicks, std::move(progress));
}

int32_t TimeManager::AddEvery(Ticks& ticks, EveryHandle handler, int64_t interval) {
  Timer::CreateTimer();
  if (!handler) return -1;
  ticks.handles.Add(++timeId, New<EveryHandleData>(std::move(handler), interval));
  return timeId;
}

void TimeManager::Remove(int32_t id) {
  deadlines_.Remove(id);
  int32_t left = deadlines_.Count();
  for (Ticks* ticks : {&everySecond_, &everyMillisecond_, &everyMinute_}) {
    ticks->handles.Remove(id);
    left += ticks->handles.Count();
  }
  // Without timers no pass is needed. The next added timer creates the component again.
  if (left == 0) Timer::Dispose();
}

void TimeManager::ClearAll() {
  Timer::Dispose();
  // The id counter is left as it is, so an old id that a caller still holds doesn't hit a newer
  // timer.
  deadlines_.Clear();
  for (Ticks* ticks : {&everySecond_, &everyMillisecond_, &everyMinute_}) ticks->handles.Clear();
  m_IsPause = false;
}

void TimeManager::SetPauseState(bool isPause) {
  TimeManager& manager = Instance();
  manager.m_IsPause = isPause;
  // The pass at once fixes the moment at which a pause begins. At its end the same call shifts the
  // timers and tests them, so handlers can run before this returns.
  manager.Check(DateTime::Now());
}

void TimeManager::Check(const DateTime& t) {
  if (m_IsPause) {
    // Only the first pass of a pause sets this; later ones must not move its beginning.
    if (!m_AfterPauseTime) m_AfterPauseTime = ElapsedTime();
    return;
  }
  if (m_AfterPauseTime) SkipPause();

  const Moment now{ManagerTimeOf(t), ElapsedTime()};
  const double elapsed = now.elapsed;
  // The first pass begins the ticks. Handlers come later: they may begin a pass that is ahead of this one.
  for (Ticks* ticks : {&everySecond_, &everyMillisecond_, &everyMinute_}) ticks->last = std::min(ticks->last, elapsed);
  // Deadlines go before ticks, so a one-shot that ends in this pass gets no further progress call.
  CheckDeadlines(now);
  if (elapsed - everySecond_.last >= everySecond_.unitMS) Tick(everySecond_, now);
  if (elapsed > everyMillisecond_.last) Tick(everyMillisecond_, now);
  // While there are no minute handlers `last` stands still, and the first tick after that carries
  // the whole idle time.
  if (elapsed - everyMinute_.last >= everyMinute_.unitMS && everyMinute_.handles.Count() > 0) Tick(everyMinute_, now);
}

void TimeManager::SkipPause() {
  // The exchange empties the start, so one pause is applied once. From 10000 to 15000 it moves a
  // countdown that ends at 12000 to 17000. A `last` that is still infinite stays so.
  const double length = ElapsedTime() - *std::exchange(m_AfterPauseTime, std::nullopt);
  for (Deadline& deadline : deadlines_.Values()) deadline.time += length;
  for (Ticks* ticks : {&everySecond_, &everyMillisecond_, &everyMinute_}) ticks->last += length;
}

void TimeManager::CheckDeadlines(const Moment& now) {
  std::vector<int32_t> due = std::move(removeList);
  // Only ids are collected here, because handlers may change the map while it would be walked.
  for (const auto& [id, deadline] : deadlines_) {
    if (deadline.Left(now) <= 0 && !deadline.fired) due.push_back(id);
  }
  std::exception_ptr failure;
  try {
    for (const int32_t id : due) {
      Deadline* deadline = deadlines_.Find(id);
      // An earlier handler may have removed this deadline, fired it through a pass of its own, or
      // moved it by ending a pause.
      if (!deadline || deadline->fired || deadline->Left(now) > 0) continue;
      // Marked before the call, so a nested pass doesn't fire it again. The handler is moved out
      // of the entry and therefore outlives it if the call removes it.
      deadline->fired = true;
      std::exchange(deadline->handler, nullptr)(id);
    }
  } catch (...) {
    // Kept until the fired entries are gone. Due ones behind the failing handler aren't fired yet;
    // they stay for a later pass.
    failure = std::current_exception();
  }
  // Removal waits for the handlers: if the last timer adds a successor, the count doesn't reach
  // zero and the Timer component is kept.
  for (const int32_t id : due) {
    if (const Deadline* deadline = deadlines_.Find(id); deadline && deadline->fired) Remove(id);
  }
  due.clear();
  removeList = std::move(due);
  if (failure) std::rethrow_exception(failure);
}

void TimeManager::Tick(Ticks& ticks, const Moment& now) {
  // The clock moves first: a pass that a handler begins must not find the same tick due.
  const double passedMS = now.elapsed - std::exchange(ticks.last, now.elapsed);
  // In units of this tick: 2500 milliseconds are 2.5 for the seconds.
  const float elapsed = static_cast<float>(passedMS) / static_cast<float>(ticks.unitMS);
  auto handles = std::move(ticking_);
  for (const auto& [id, data] : ticks.handles) handles.emplace_back(id, data);
  for (const auto& [id, data] : handles) {
    const Deadline* deadline = deadlines_.Find(id);
    // Skips a handler that was removed since the copy was made, and the progress of a deadline
    // that has fired but still waits for its removal.
    if (ticks.handles.Get(id) != data || (deadline && deadline->fired)) continue;
    int64_t left = deadline ? TruncateToLong(deadline->Left(now)) : 0;
    if (&ticks == &everySecond_) left = ClampToInt(left);
    // Whole units only, the rest is cut off: with 2900 milliseconds left a second handler gets 2,
    // a millisecond handler 2900.
    data->Call(id, left / ticks.unitMS, elapsed);
  }
  // Emptied before it goes back, so the spare room doesn't keep removed handlers alive.
  handles.clear();
  ticking_ = std::move(handles);
}

}  // namespace QuarnCore::Client
