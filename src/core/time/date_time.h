#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace QuarnCore {

// A signed length of time in 100 ns ticks.
class TimeSpan {
 public:
  static constexpr int64_t TicksPerMillisecond = 10'000;
  static constexpr int64_t TicksPerSecond = 1'000 * TicksPerMillisecond;
  static constexpr int64_t TicksPerMinute = 60 * TicksPerSecond;
  static constexpr int64_t TicksPerHour = 60 * TicksPerMinute;
  static constexpr int64_t TicksPerDay = 24 * TicksPerHour;

  constexpr TimeSpan() = default;
  constexpr explicit TimeSpan(int64_t ticks) : ticks_(ticks) {}
  // Exact to the tick; a length no span can hold is an OverflowError.
  static TimeSpan FromMilliseconds(double value);
  static TimeSpan FromSeconds(double value);
  static TimeSpan FromMinutes(double value);
  static TimeSpan FromHours(double value);
  static TimeSpan FromDays(double value);

  constexpr int64_t Ticks() const { return ticks_; }
  // The parts of the written form, all with the span's sign.
  constexpr int Days() const { return static_cast<int>(ticks_ / TicksPerDay); }
  constexpr int Hours() const { return static_cast<int>(ticks_ / TicksPerHour % 24); }
  constexpr int Minutes() const { return static_cast<int>(ticks_ / TicksPerMinute % 60); }
  constexpr int Seconds() const { return static_cast<int>(ticks_ / TicksPerSecond % 60); }
  constexpr int Milliseconds() const { return static_cast<int>(ticks_ / TicksPerMillisecond % 1'000); }
  constexpr double TotalMilliseconds() const { return static_cast<double>(ticks_) / TicksPerMillisecond; }
  constexpr double TotalSeconds() const { return static_cast<double>(ticks_) / TicksPerSecond; }
  constexpr double TotalMinutes() const { return static_cast<double>(ticks_) / TicksPerMinute; }
  constexpr double TotalHours() const { return static_cast<double>(ticks_) / TicksPerHour; }
  constexpr double TotalDays() const { return static_cast<double>(ticks_) / TicksPerDay; }

  // "-1.02:00:03.5000000": days and fraction only where there are some.
  std::string ToString() const;

  constexpr auto operator<=>(const TimeSpan&) const = default;
  constexpr TimeSpan operator-() const { return TimeSpan(-ticks_); }
  constexpr TimeSpan operator+(TimeSpan other) const { return TimeSpan(ticks_ + other.ticks_); }
  constexpr TimeSpan operator-(TimeSpan other) const { return TimeSpan(ticks_ - other.ticks_); }
  constexpr TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
  constexpr TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }

 private:
  int64_t ticks_ = 0;
};

enum class DateTimeKind : uint8_t { Unspecified = 0, Utc = 1, Local = 2 };

// A date and time of day in 100 ns ticks since 0001-01-01, with its kind.
// Comparing and subtracting look at the ticks alone; they convert nothing.
class DateTime {
 public:
  static constexpr int64_t MaxTicks = 3'155'378'975'999'999'999;  // the last tick of year 9999

  constexpr DateTime() = default;
  // Ticks or parts outside the calendar are an ArgumentOutOfRangeError.
  explicit DateTime(int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified);
  DateTime(int year, int month, int day, DateTimeKind kind = DateTimeKind::Unspecified);
  DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond = 0,
           DateTimeKind kind = DateTimeKind::Unspecified);

  static DateTime Now();  // on the device's wall clock
  static DateTime UtcNow();

  constexpr int64_t Ticks() const { return static_cast<int64_t>(data_ & kTicksMask); }
  constexpr DateTimeKind Kind() const {
    return data_ >> 62 == kLocalDaylight ? DateTimeKind::Local : static_cast<DateTimeKind>(data_ >> 62);
  }
  int Year() const;
  int Month() const;
  int Day() const;
  constexpr int Hour() const { return static_cast<int>(Ticks() / TimeSpan::TicksPerHour % 24); }
  constexpr int Minute() const { return static_cast<int>(Ticks() / TimeSpan::TicksPerMinute % 60); }
  constexpr int Second() const { return static_cast<int>(Ticks() / TimeSpan::TicksPerSecond % 60); }
  constexpr int Millisecond() const { return static_cast<int>(Ticks() / TimeSpan::TicksPerMillisecond % 1'000); }
  constexpr int DayOfWeek() const { return static_cast<int>((Ticks() / TimeSpan::TicksPerDay + 1) % 7); }  // 0 Sunday
  constexpr TimeSpan TimeOfDay() const { return TimeSpan(Ticks() % TimeSpan::TicksPerDay); }
  DateTime Date() const { return *this - TimeOfDay(); }  // its midnight

  DateTime AddMilliseconds(double value) const { return *this + TimeSpan::FromMilliseconds(value); }
  DateTime AddSeconds(double value) const { return *this + TimeSpan::FromSeconds(value); }
  DateTime AddDays(double value) const { return *this + TimeSpan::FromDays(value); }

  // The same instant in the other zone, kept within the calendar. An unspecified time counts as being in the zone
  // that is converted from.
  DateTime ToUniversalTime() const;
  DateTime ToLocalTime() const;
  // The same ticks under another kind.
  DateTime WithKind(DateTimeKind kind) const { return DateTime(Ticks(), kind); }

  // The stored form: ticks in bits 0 to 61 and the kind in 62 and 63. A local time is stored as its universal
  // instant and comes back in the reader's zone. Bits that name no date are an ArgumentError.
  int64_t ToBinary() const;
  static DateTime FromBinary(int64_t data);

  // "yyyyMMdd_HHmmss_fff", the form of data files; reading accepts nothing else.
  std::string ToStamp() const;
  static bool TryParseStamp(std::string_view text, DateTime& value);

  // "MM/dd/yyyy HH:mm:ss".
  std::string ToString() const;
  // Reads month/day/year or year-month-day (with "/", "-" or "."), a time of day, or both, the time with optional
  // seconds, fraction, AM or PM, and "Z" or an offset; a time with a zone comes back as local time.
  // A time alone is one of today. Parse reports bad text with a FormatError.
  static bool TryParse(std::string_view text, DateTime& value);
  static DateTime Parse(std::string_view text);

  constexpr std::strong_ordering operator<=>(const DateTime& other) const { return Ticks() <=> other.Ticks(); }
  constexpr bool operator==(const DateTime& other) const { return Ticks() == other.Ticks(); }
  DateTime operator+(TimeSpan span) const;
  DateTime operator-(TimeSpan span) const { return *this + -span; }
  constexpr TimeSpan operator-(const DateTime& other) const { return TimeSpan(Ticks() - other.Ticks()); }
  DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
  DateTime& operator-=(TimeSpan span) { return *this = *this - span; }

 private:
  static constexpr uint64_t kTicksMask = (uint64_t{1} << 62) - 1;
  // A local time that the clock shows twice in a night keeps in its fourth kind that it is the first of the two.
  static constexpr uint64_t kLocalDaylight = 3;

  constexpr DateTime(int64_t ticks, uint64_t kind_bits) : data_(static_cast<uint64_t>(ticks) | kind_bits << 62) {}
  static DateTime LocalFromUtc(int64_t utc_ticks);
  int64_t LocalToUtcTicks() const;

  uint64_t data_ = 0;
};

}  // namespace QuarnCore
