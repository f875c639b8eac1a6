#pragma once

#include <limits>

#include "core/collections/array.h"
#include "core/time/date_time.h"
#include "gameevent/events/custom_event.h"

// The events that wait for time to pass.
namespace QuarnCore::GameEvent {

// Succeeds in the first update in which more than `Sec` seconds have passed.
class DelaySecEvent : public CustomEvent {
 public:
  explicit DelaySecEvent(float sec = 0) : Sec(sec) {}

  float Sec;

  QUARN_DESCRIBED(DelaySecEvent);

 protected:
  void OnUpdate(int32_t ms) override;
};

// Succeeds in the second update in which it runs.
class NextFrameEvent : public CustomEvent {
 public:
  QUARN_DESCRIBED(NextFrameEvent);

 protected:
  void OnUpdate(int32_t ms) override;

 private:
  int32_t pass_ = 0;
};

// Runs until it is stopped.
class WaitAlwaysEvent : public CustomEvent {
 public:
  QUARN_DESCRIBED(WaitAlwaysEvent);
};

// Raises the seconds since its start, at least a period after the last time and not before its second update; succeeds
// when they reach `MaxSec`.
class PeriodicSecEvent : public CustomEvent {
 public:
  float PeriodSec = 0;
  float MaxSec = std::numeric_limits<float>::max();

  QUARN_DESCRIBED(PeriodicSecEvent);

 protected:
  void OnStart() override;
  void OnUpdate(int32_t ms) override;

 private:
  int64_t lastRunningMS_ = 0;
  int32_t periodMS_ = 0;
};

// Looks at the local wall clock about every three seconds, and raises each entry whose time has come meanwhile.
class TodayTimeEvent : public BaseEvent {
 public:
  static constexpr int32_t AccuracySec = 2;

  // A negative field matches any value.
  struct TodayTime : Object {
    int32_t Hour = -1;
    int32_t Minute = -1;
    int32_t Second = 0;

    QUARN_DESCRIBED(TodayTime);
  };

  Ref<Array<Ref<TodayTime>>> DateTimes;

  QUARN_DESCRIBED(TodayTimeEvent);

 protected:
  void OnStart() override;
  void OnUpdate(int32_t ms) override;

 private:
  DateTime lastDateTime_;
};

// Raises year, month, day and day of the week (0 is Sunday) soon after the local date has changed.
class NewDayEvent : public CustomEvent {
 public:
  static constexpr int32_t AccuracySec = 10;

  QUARN_DESCRIBED(NewDayEvent);

 protected:
  void OnStart() override;
  void OnUpdate(int32_t ms) override;

 private:
  DateTime lastDateTime_, dayStartTime_;
};

}  // namespace QuarnCore::GameEvent
