#include "gameevent/kinds/waits.h"

#include <algorithm>
#include <cmath>

#include "core/numbers/numbers.h"
#include "data/union_value/union_value_serializer.h"

namespace QuarnCore::GameEvent {
namespace {

int64_t WholeSeconds(const DateTime& time) {
  return time.Ticks() / TimeSpan::TicksPerSecond;
}

// Moves `last` to the present when they lie more than `accuracySec` apart.
bool IsTimeToLook(DateTime& last, int32_t accuracySec) {
  const DateTime now = DateTime::Now();
  if (std::abs(WholeSeconds(now) - WholeSeconds(last)) <= accuracySec) return false;
  last = now;
  return true;
}

bool Matches(const TodayTimeEvent::TodayTime& time, const DateTime& now) {
  return (time.Hour < 0 || time.Hour == now.Hour()) && (time.Minute < 0 || time.Minute == now.Minute()) &&
         (time.Second < 0 || time.Second == now.Second());
}

// Whether the clock has shown the time since the last look. What is more than a minute ago has been missed.
bool HasCome(const TodayTimeEvent::TodayTime& time, const DateTime& last, const DateTime& now) {
  const int64_t seen = std::max(WholeSeconds(last), WholeSeconds(now) - 60);
  for (int64_t second = WholeSeconds(now); second > seen; --second) {
    if (Matches(time, DateTime(second * TimeSpan::TicksPerSecond))) return true;
  }
  return false;
}

}  // namespace

QUARN_DESCRIBE(DelaySecEvent) {
  d.Class("QuarnCore.GameEvent.Events.DelaySecEvent", Base<CustomEvent>, EventAttribute("延迟", "Async"));
  QUARN_FIELD(Sec, EventArgumentAttribute("", 0));
}

// A negative delay counts as 0. Ending in the pass that began it, a loop of such waits would never let the pass end.
void DelaySecEvent::OnUpdate(int32_t) {
  if (std::max(Sec, 0.0f) * 1000.0f < static_cast<float>(RunningTimeMS())) Stop(true);
}

QUARN_DESCRIBE(NextFrameEvent) {
  d.Class("QuarnCore.GameEvent.Events.NextFrameEvent", Base<CustomEvent>, EventAttribute("延迟一帧", "Async"));
}

void NextFrameEvent::OnUpdate(int32_t) {
  if (++pass_ >= 2) Stop(true);
}

QUARN_DESCRIBE(WaitAlwaysEvent) {
  d.Class("QuarnCore.GameEvent.Events.WaitAlwaysEvent", Base<CustomEvent>, EventAttribute("永远等待", "Async"));
}

QUARN_DESCRIBE(PeriodicSecEvent) {
  d.Class("QuarnCore.GameEvent.Events.PeriodicSecEvent", Base<CustomEvent>, EventAttribute("间隔时长触发", "Listen"));
  QUARN_FIELD(PeriodSec, EventArgumentAttribute("间隔时长", 0));
  QUARN_FIELD(MaxSec, EventArgumentAttribute("最大持续时间", 1));
}

void PeriodicSecEvent::OnStart() {
  const double period = std::nearbyint(static_cast<double>(PeriodSec * 1000.0f));
  periodMS_ = TruncateToInt(period);
  if (periodMS_ != period) throw OverflowError("The period does not fit 32 bits of milliseconds");
  lastRunningMS_ = 0;
}

// Not in its first update, for a script may listen anew after each trigger, and would never let that pass end.
void PeriodicSecEvent::OnUpdate(int32_t) {
  const int64_t runningMS = RunningTimeMS();
  if (FrameIndex() == 1 || runningMS - lastRunningMS_ < periodMS_) return;
  lastRunningMS_ = runningMS;
  const float seconds = std::min(static_cast<float>(runningMS) / 1000.0f, MaxSec);
  Trigger(UnionValue::Create(Any(seconds)));
  if (seconds >= MaxSec) Stop(true);
}

QUARN_DESCRIBE(TodayTimeEvent::TodayTime) {
  d.Class("QuarnCore.GameEvent.Events.TodayTimeEvent+TodayTime", Base<Object>);
  QUARN_FIELD(Hour);
  QUARN_FIELD(Minute);
  QUARN_FIELD(Second);
}

QUARN_DESCRIBE(TodayTimeEvent) {
  d.Class("QuarnCore.GameEvent.Events.TodayTimeEvent", Base<BaseEvent>,
          EventAttribute("指定的DateTime触发-参数{秒，分，时}", "Listen"));
  QUARN_FIELD(DateTimes, EventArgumentAttribute("时间间隔", 0));
}

void TodayTimeEvent::OnStart() {
  lastDateTime_ = DateTime::Now();
  if (!DateTimes || DateTimes->Length() == 0) Stop(false, "DateTimes?.Length == 0");
}

void TodayTimeEvent::OnUpdate(int32_t) {
  const DateTime before = lastDateTime_;
  if (!IsTimeToLook(lastDateTime_, AccuracySec)) return;
  for (const auto times = DateTimes; const Ref<TodayTime>& time : *times) {
    if (IsStoped()) break;  // by a handler: its `Output` is final
    if (HasCome(*time, before, lastDateTime_)) Trigger(UnionValueSerializer::Serialize(Any(time)));
  }
}

QUARN_DESCRIBE(NewDayEvent) {
  d.Class("QuarnCore.GameEvent.Events.NewDayEvent", Base<CustomEvent>, EventAttribute("新的一天开始了", "Listen"));
}

void NewDayEvent::OnStart() {
  dayStartTime_ = DateTime::Now();
}

void NewDayEvent::OnUpdate(int32_t) {
  if (!IsTimeToLook(lastDateTime_, AccuracySec) || lastDateTime_.Date() == dayStartTime_.Date()) return;
  dayStartTime_ = lastDateTime_;
  Trigger(dayStartTime_.Year(), dayStartTime_.Month(), dayStartTime_.Day(), dayStartTime_.DayOfWeek());
}

}  // namespace QuarnCore::GameEvent
