#pragma once

#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "core/collections/hash_map.h"
#include "core/time/date_time.h"

namespace QuarnCore::Client {

using CompleteHandler = std::function<void(int32_t id)>;
// `time` is what is left to the deadline of the same id, in the unit of the interval; 0 without a deadline.
using EveryHandle = std::function<void(int32_t id, int64_t time)>;

// A handler that is called whenever `maxTime` units have come together. What is beyond them is dropped.
struct EveryHandleData {
  EveryHandleData(EveryHandle h, int64_t t) : handle(std::move(h)), maxTime(t) {}
  void Call(int32_t id, int64_t time, float addTime);

  EveryHandle handle;
  int64_t maxTime;
  float curTime = 0;
};

// The client's clock and timers. Manager time is the milliseconds from the time base to a reading of the device's
// clock, plus the offset to the server. A deadline is a moment of it, on the local wall clock. Countdowns and intervals
// last as long as they say, also when that clock is set meanwhile.
//
// Timers are tested in the late pass of each frame; a handler may add, remove and pause any. Main thread only; it lasts
// as long as the engine.
class TimeManager {
 public:
  TimeManager();
  static TimeManager& Instance();

  // ---- Timers. Each gives its id, or -1 without its first handler ----

  // Once, also when the handler fails. Until then `eHandle`, if any, is called every second.
  int64_t AddDeadLine(double deadLine, CompleteHandler cHandle, EveryHandle eHandle);
  // In seconds, as a text.
  int64_t AddDeadLineStr(const std::string& deadLineStr, CompleteHandler cHandle, EveryHandle eHandle);
  int64_t AddCoundDown(int32_t sec, CompleteHandler cHandle, EveryHandle eHandle);
  // `sec` is milliseconds, and so is the interval of `eHandle`.
  int32_t AddCoundDown2(int64_t sec, CompleteHandler cHandle, EveryHandle eHandle);

  // The first interval counts from the last tick of its unit, not from this call.
  int64_t AddSecond(EveryHandle eHandle, int64_t t) { return AddSecondInt(std::move(eHandle), t); }
  int32_t AddSecondInt(EveryHandle eHandle, int64_t t) { return AddEvery(everySecond_, std::move(eHandle), t); }
  int64_t AddMillisecond(EveryHandle eHandle, int64_t t) { return AddEvery(everyMillisecond_, std::move(eHandle), t); }
  int32_t AddMinute(EveryHandle eHandle, int64_t t) { return AddEvery(everyMinute_, std::move(eHandle), t); }

  void Remove(int32_t id);
  void ClearAll();
  // One pass, which tests the deadlines at this reading of the clock. An error of a handler ends it.
  void Check(const DateTime& t);

  // ---- The same on the shared instance ----

  static int64_t SetDeadLine(int64_t deadLine, CompleteHandler cHandle, EveryHandle eHandle);  // in seconds
  static int64_t SetDeadLineStr(const std::string& deadLine, CompleteHandler cHandle, EveryHandle eHandle);
  static int64_t SetDeadLineMs(double deadLine, CompleteHandler cHandle, EveryHandle eHandle);
  static int64_t SetCountDown(int32_t sec, CompleteHandler cHandle, EveryHandle eHandle);
  static int32_t SetCountDownByMillisecond(int64_t sec, CompleteHandler cHandle, EveryHandle eHandle);
  static int64_t SetEveryMilliSecond(EveryHandle eHandle, int64_t t) { return Instance().AddMillisecond(eHandle, t); }
  static int64_t SetEverySecond(EveryHandle eHandle, int64_t t) { return Instance().AddSecond(eHandle, t); }
  static int32_t SetEverySecondInt(EveryHandle eHandle, int64_t t) { return Instance().AddSecondInt(eHandle, t); }
  static int32_t SetEveryMinute(EveryHandle eHandle, int64_t t) { return Instance().AddMinute(eHandle, t); }
  static void RemoveTime(int32_t id) { Instance().Remove(id); }
  static void OnDispose() { Instance().ClearAll(); }
  static void CheckTime(const DateTime& t, float /*realSeconds*/) { Instance().Check(t); }
  // A pause moves every deadline and tick by its length, so nothing catches up. Its end is a pass.
  static void SetPauseState(bool isPause);

  // ---- The clock (time_manager_clock.cpp) ----

  // Manager time by the local and by the universal clock.
  static double GetNowTime();
  static double GetNowUtcTimeStamp();
  // The local one without the server's offset.
  static double GetSystemTime();
  static double RealtimeSinceStartup();
  static DateTime GetServerDate();
  static DateTime GetNowUtcDataTime();
  // From now on the reading of that clock is `t` at this moment.
  static void SetServerTime(double t, bool isUtc);
  // The time base. Making an instance sets it back to 1970.
  static void SetStartTime(int32_t year, int32_t month, int32_t day);

  // The next midnight, 1 to 7 days ahead, that begins that day: 1 is Monday, 7 Sunday, any other number Monday.
  static DateTime GetNextDayOfWeekStartTime(int32_t dayofweek);
  // A text that is no date or no number is a FormatError.
  static int64_t TimeData2Timestamp(const Text& timeData);
  // Local time from 13 digits of milliseconds or 10 of seconds; the earliest date for any other length.
  static DateTime ConvertToDateTime(const std::string& timestamp);
  static DateTime ConvertSecondsToUtcTime(const std::string& timestamp);
  static DateTime ConvertMSToUtcDateTime(const std::string& timeStamp);

 private:
  // One moment by both clocks.
  struct Moment {
    double manager;
    double elapsed;  // of the process, by a clock that nobody can set
  };
  struct Deadline {
    double time = 0;
    bool isCountdown = false;  // by the elapsed time
    CompleteHandler handler = nullptr;
    bool fired = false;  // it stays until the end of its pass

    double Left(const Moment& now) const { return time - (isCountdown ? now.elapsed : now.manager); }
  };
  // The handlers of one unit of time.
  struct Ticks {
    const int32_t unitMS;
    // The elapsed time at the last tick, and later than any before the first pass.
    double last = std::numeric_limits<double>::infinity();
    HashMap<int32_t, Ref<EveryHandleData>> handles = {};
  };

  static double ManagerTimeOf(const DateTime& reading);
  static double ElapsedTime();
  int32_t AddOnce(Deadline deadline, Ticks& progressTicks, EveryHandle progress);
  int32_t CountDown(double milliseconds, CompleteHandler handler, Ticks& progressTicks, EveryHandle progress);
  int32_t AddEvery(Ticks& ticks, EveryHandle handler, int64_t interval);
  void SkipPause();
  void CheckDeadlines(const Moment& now);
  void Tick(Ticks& ticks, const Moment& now);

  HashMap<int32_t, Deadline> deadlines_;
  Ticks everySecond_{1000};
  Ticks everyMillisecond_{1};
  Ticks everyMinute_{60000};
  int32_t timeId = 0;
  bool m_IsPause = false;
  std::optional<double> m_AfterPauseTime;  // the elapsed time at which the pause began

  // Room for a pass's copies. A pass takes it along, since a handler may begin another.
  std::vector<int32_t> removeList;
  std::vector<std::pair<int32_t, Ref<EveryHandleData>>> ticking_;
};

}  // namespace QuarnCore::Client
