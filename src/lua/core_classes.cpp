#include "lua/core_classes.h"

#include <algorithm>

#include "core/collections/hash_map.h"
#include "core/time/date_time.h"
#include "lua/binder.h"
#include "lua/fields_by_name.h"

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

template <class K, class V>
void BindMap(Binder& binder, std::string_view name) {
  using Map = HashMap<K, V>;
  auto table = binder.Class<Map>(name);
  if constexpr (std::is_same_v<K, std::string>) {  // `map.key`, as for the maps that no class shows
    table.Property(kOtherMembers, [](Map& map, const K& key) {
      const V* value = map.Find(key);
      return value ? std::optional(*value) : std::nullopt;
    });
  }
  table.Constructor([] { return New<Map>(); })
      .Constructor([](int32_t capacity) { return New<Map>(std::min(capacity, 1 << 16)); })  // only room
      .Constructor([](const Map& other) { return New<Map>(other); })
      .Property("Count", &Map::Count)
      .Method("Get", [](Map& map, const K& key) { return map.Get(key); })
      .Method("Put", &Map::Put)
      .Method("TryAdd", &Map::TryAdd)
      .Method("TryAddOrUpdate", &Map::TryAddOrUpdate)
      .Method("TryGetOrCreate", [](Map& map, const K& key, V& value,
                                   std::function<V(K)> create) { return map.TryGetOrCreate(key, value, create); })
      .Method("RemoveByKey", [](Map& map, const K& key) { return map.RemoveByKey(key); })
      .Method("TryRemove", [](Map& map, const K& key, V& value) { return map.TryRemove(key, value); })
      .Method("PutAll", [](Map& map, const Ref<Map>& other) { map.PutAll(other); })
      .Method("AddAll", [](Map& map, const Ref<Map>& other) { map.AddAll(other); })
      .Method("ContainsKey", [](Map& map, const K& key) { return map.ContainsKey(key); })
      .Method("Clear", &Map::Clear);
}

}  // namespace

void BindCoreClasses(Binder& binder) {
  BindTimes(binder);
  BindMap<int32_t, int32_t>(binder, "QuarnCore.HashMap_Int32_Int32");
  BindMap<std::string, std::string>(binder, "QuarnCore.HashMap_String_String");
  BindMap<std::string, uint8_t>(binder, "QuarnCore.HashMap_String_Byte");
}

}  // namespace QuarnCore::Lua
