#include "lua/core_classes.h"

#include <algorithm>

#include "core/collections/text_map.h"
#include "core/time/date_time.h"
#include "lua/binder.h"

namespace QuarnCore::Lua {
namespace {

void BindTimes(Binder& binder) {
  binder.Struct<TimeSpan>("System.TimeSpan")
      .Constructor([](int64_t ticks) { return TimeSpan(ticks); })
      .Static("FromMilliseconds", &TimeSpan::FromMilliseconds)
      .Static("FromSeconds", &TimeSpan::FromSeconds)
      .Static("FromMinutes", &TimeSpan::FromMinutes)
      .Static("FromHours", &TimeSpan::FromHours)
      .Static("FromDays", &TimeSpan::FromDays)
      .Property("Ticks", &TimeSpan::Ticks)
      .Property("Days", &TimeSpan::Days)
      .Property("Hours", &TimeSpan::Hours)
      .Property("Minutes", &TimeSpan::Minutes)
      .Property("Seconds", &TimeSpan::Seconds)
      .Property("Milliseconds", &TimeSpan::Milliseconds)
      .Property("TotalMilliseconds", &TimeSpan::TotalMilliseconds)
      .Property("TotalSeconds", &TimeSpan::TotalSeconds)
      .Property("TotalMinutes", &TimeSpan::TotalMinutes)
      .Property("TotalHours", &TimeSpan::TotalHours)
      .Property("TotalDays", &TimeSpan::TotalDays)
      .Method("ToString", &TimeSpan::ToString)
      .Method("__tostring", &TimeSpan::ToString)
      .Method("__add", [](TimeSpan a, TimeSpan b) { return a + b; })
      .Method("__sub", [](TimeSpan a, TimeSpan b) { return a - b; })
      .Method("__lt", [](TimeSpan a, TimeSpan b) { return a < b; })
      .Method("__le", [](TimeSpan a, TimeSpan b) { return a <= b; });

  binder.Struct<DateTime>("System.DateTime")
      .Constructor([](int64_t ticks) { return DateTime(ticks); })
      .Constructor([](int year, int month, int day) { return DateTime(year, month, day); })
      .Constructor([](int year, int month, int day, int hour, int minute, int second) {
        return DateTime(year, month, day, hour, minute, second);
      })
      .Static("Parse", &DateTime::Parse)
      .StaticProperty("Now", &DateTime::Now)
      .StaticProperty("UtcNow", &DateTime::UtcNow)
      .Property("Ticks", &DateTime::Ticks)
      .Property("Year", &DateTime::Year)
      .Property("Month", &DateTime::Month)
      .Property("Day", &DateTime::Day)
      .Property("Hour", &DateTime::Hour)
      .Property("Minute", &DateTime::Minute)
      .Property("Second", &DateTime::Second)
      .Property("Millisecond", &DateTime::Millisecond)
      .Property("DayOfWeek", &DateTime::DayOfWeek)
      .Property("TimeOfDay", &DateTime::TimeOfDay)
      .Property("Date", &DateTime::Date)
      .Method("AddMilliseconds", &DateTime::AddMilliseconds)
      .Method("AddSeconds", &DateTime::AddSeconds)
      .Method("AddDays", &DateTime::AddDays)
      .Method("ToUniversalTime", &DateTime::ToUniversalTime)
      .Method("ToLocalTime", &DateTime::ToLocalTime)
      .Method("ToString", &DateTime::ToString)
      .Method("__tostring", &DateTime::ToString)
      .Method("__add", [](const DateTime& date, TimeSpan span) { return date + span; })
      .Method("__sub", [](const DateTime& date, TimeSpan span) { return date - span; })
      .Method("__sub", [](const DateTime& a, const DateTime& b) { return a - b; })
      .Method("__lt", [](const DateTime& a, const DateTime& b) { return a < b; })
      .Method("__le", [](const DateTime& a, const DateTime& b) { return a <= b; });
}

// Names the map for scripts, so that they can make one.
template <class K, class V>
void BindMap(Binder& binder, std::string_view name) {
  using Map = HashMap<K, V>;
  binder.Class<Map>(name)
      .Constructor([] { return New<Map>(); })
      .Constructor([](int32_t capacity) { return New<Map>(std::min(capacity, 1 << 16)); })  // only room
      .Constructor([](const Ref<Map>& other) { return New<Map>(*other); });
}

}  // namespace

void BindCoreClasses(Binder& binder) {
  BindTimes(binder);
  BindMap<int32_t, int32_t>(binder, "QuarnCore.HashMap_Int32_Int32");
  BindMap<std::string, Text>(binder, "QuarnCore.HashMap_String_String");
  BindMap<std::string, uint8_t>(binder, "QuarnCore.HashMap_String_Byte");
}

}  // namespace QuarnCore::Lua
