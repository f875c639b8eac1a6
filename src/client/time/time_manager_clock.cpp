/*
 * Turns readings of the device's clocks into manager time and back into dates. A time base and a
 * server offset, shared by all these functions and kept once per engine, define that time:
 * SetStartTime sets the one, SetServerTime the other. Timers take their elapsed time from a
 * separate tick count, which neither of them touches.
 */
#include "client/time/time_manager.h"
#include "core/cutils.h"
#include "core/text/strict_numbers.h"
#include "core/time/clock.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/per_engine.h"

namespace QuarnCore::Client {
namespace {

DateTime DefaultTime() {
  return DateTime(Clock::UnixEpochTicks);
}

struct TimeAxis {
  DateTime startTime = DefaultTime();
  double timeDifference = 0;

  double SinceStart(const DateTime& reading) const { return (reading - startTime).TotalMilliseconds(); }
};

TimeAxis& Axis() {
  return Engine::PerEngine<TimeAxis>();
}

}  // namespace

double TimeManager::ManagerTimeOf(const DateTime& reading) {
  return Axis().SinceStart(reading) + Axis().timeDifference;
}

double TimeManager::ElapsedTime() {
  return static_cast<double>(CUtils::TickTimeMS());
}

double TimeManager::GetNowTime() {
  return ManagerTimeOf(DateTime::Now());
}

double TimeManager::GetNowUtcTimeStamp() {
  return ManagerTimeOf(DateTime::UtcNow());
}

double TimeManager::GetSystemTime() {
  return Axis().SinceStart(DateTime::Now());
}

double TimeManager::RealtimeSinceStartup() {
  return double{Engine::FrameTime::RealSeconds()} * 1000;
}

DateTime TimeManager::GetServerDate() {
  return DefaultTime().AddMilliseconds(GetNowTime());
}

DateTime TimeManager::GetNowUtcDataTime() {
  return DefaultTime().AddMilliseconds(GetNowUtcTimeStamp());
}

void TimeManager::SetServerTime(double t, bool isUtc) {
  // The offset is what is missing from the raw reading: if that is 4200 and `t` is 5000, it
  // becomes 800. It is relative to the base, so set the base first.
  Axis().timeDifference = t - Axis().SinceStart(isUtc ? DateTime::UtcNow() : DateTime::Now());
}

void TimeManager::SetStartTime(int32_t year, int32_t month, int32_t day) {
  Axis().startTime = DateTime(year, month, day);
}

DateTime TimeManager::GetNextDayOfWeekStartTime(int32_t dayofweek) {
  // Sunday is 7 for callers but 0 in the date's own count, hence the remainder.
  const int32_t target = dayofweek >= 2 && dayofweek <= 7 ? dayofweek % 7 : 1;
  const DateTime today = GetNowUtcDataTime().Date();
  // The 6 keeps the sum from going negative, and the 1 makes today's own weekday mean next week.
  // From Wednesday (3) to Monday (1): (1 - 3 + 6) % 7 + 1 = 5 days; from Wednesday to Wednesday:
  // 7.
  return today.AddDays((target - today.DayOfWeek() + 6) % 7 + 1);
}

int64_t TimeManager::TimeData2Timestamp(const Text& timeData) {
  if (!timeData || timeData->empty()) return 0;
  return (DateTime::Parse(*timeData).ToUniversalTime() - DefaultTime()).Ticks() / TimeSpan::TicksPerMillisecond;
}

DateTime TimeManager::ConvertToDateTime(const std::string& timestamp) {
  if (timestamp.size() == 13) return ConvertMSToUtcDateTime(timestamp).ToLocalTime();
  if (timestamp.size() == 10) return ConvertSecondsToUtcTime(timestamp).ToLocalTime();
  return {};
}

DateTime TimeManager::ConvertSecondsToUtcTime(const std::string& timestamp) {
  return DefaultTime().AddSeconds(ParseNumber<double>(timestamp));
}

DateTime TimeManager::ConvertMSToUtcDateTime(const std::string& timeStamp) {
  return DefaultTime().AddMilliseconds(ParseNumber<double>(timeStamp));
}

}  // namespace QuarnCore::Client
