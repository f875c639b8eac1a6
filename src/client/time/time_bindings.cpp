/*
 * Registers the time manager with the Lua binder under the name "GameFramework.TimeManager".
 * Scripts reach the shared object through the static property Instance and call the Method entries
 * on it; the Static entries need no object. The static timer functions forward to that same
 * instance, so both routes share one set of ids: an id from SetCountDown can be given to Remove,
 * and one from AddSecond to RemoveTime.
 */
#include "client/bindings/script_classes.h"
#include "client/time/time_manager.h"
#include "lua/binder.h"

namespace QuarnCore::Client {

void BindTimeManager(Lua::Binder& binder) {
  using Time = TimeManager;
  // The strings are what scripts look up, so changing one breaks its callers even if the C++ still
  // builds. Units differ between entries that look alike: AddDeadLine takes milliseconds and
  // SetDeadLine seconds, so the moment 5000 of the first is 5 for the second.
  binder.Class<Time>("GameFramework.TimeManager")
      .StaticProperty("Instance", &Time::Instance)
      .Method("AddDeadLine", &Time::AddDeadLine)
      .Method("AddDeadLineStr", &Time::AddDeadLineStr)
      .Method("AddCoundDown", &Time::AddCoundDown)
      .Method("AddCoundDown2", &Time::AddCoundDown2)
      .Method("AddSecond", &Time::AddSecond)
      .Method("AddSecondInt", &Time::AddSecondInt)
      .Method("AddMillisecond", &Time::AddMillisecond)
      .Method("AddMinute", &Time::AddMinute)
      .Method("Remove", &Time::Remove)
      .Method("Check", &Time::Check)
      .Method("ClearAll", &Time::ClearAll)
      .Static("GetNowTime", &Time::GetNowTime)
      .Static("GetNowUtcTimeStamp", &Time::GetNowUtcTimeStamp)
      .Static("GetNowUtcDataTime", &Time::GetNowUtcDataTime)
      .Static("RealtimeSinceStartup", &Time::RealtimeSinceStartup)
      .Static("SetServerTime", &Time::SetServerTime)
      .Static("GetServerDate", &Time::GetServerDate)
      .Static("GetNextDayOfWeekStartTime", &Time::GetNextDayOfWeekStartTime)
      .Static("TimeData2Timestamp", &Time::TimeData2Timestamp)
      .Static("ConvertToDateTime", &Time::ConvertToDateTime)
      .Static("ConvertSecondsToUtcTime", &Time::ConvertSecondsToUtcTime)
      .Static("ConvertMSToUtcDateTime", &Time::ConvertMSToUtcDateTime)
      .Static("CheckTime", &Time::CheckTime)
      .Static("SetDeadLine", &Time::SetDeadLine)
      .Static("SetDeadLineStr", &Time::SetDeadLineStr)
      .Static("SetDeadLineMs", &Time::SetDeadLineMs)
      .Static("SetCountDown", &Time::SetCountDown)
      .Static("SetCountDownByMillisecond", &Time::SetCountDownByMillisecond)
      .Static("SetEveryMilliSecond", &Time::SetEveryMilliSecond)
      .Static("SetEverySecond", &Time::SetEverySecond)
      .Static("SetEverySecondInt", &Time::SetEverySecondInt)
      .Static("SetEveryMinute", &Time::SetEveryMinute)
      .Static("RemoveTime", &Time::RemoveTime)
      .Static("SetStartTime", &Time::SetStartTime)
      .Static("GetSystemTime", &Time::GetSystemTime)
      .Static("OnDispose", &Time::OnDispose)
      .Static("SetPauseState", &Time::SetPauseState);
}

}  // namespace QuarnCore::Client
