/*
 * Does the arithmetic behind TimeSpan and DateTime: calendar parts to ticks and back, fractional
 * lengths to ticks, and local to universal time and back. Dates pass through a day count, which
 * DaysBefore and CalendarOf map in opposite directions. The C library gives the zone's offset at a
 * universal instant; a local time has no known instant yet, so it is tested against the offsets
 * around it. The private constructor packs ticks and kind bits unchecked, so its callers check or
 * clamp the ticks first.
 */
#include "core/time/date_time.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <ctime>

#include "core/errors.h"
#include "core/time/clock.h"

namespace QuarnCore {
namespace {

struct Calendar {
  int year, month, day;
};

// Days since 0001-01-01 to and from the proleptic Gregorian calendar, on years that begin in March.
constexpr int64_t DaysBefore(int year, int month, int day) {
  int64_t y = month > 2 ? year : year - 1;
  int64_t month_from_march = (month + 9) % 12;
  // Starting in March puts the leap day at the year's end, so January and February count to the
  // year before. The term with 153 gives the days before a month: 31 for April (1), 61 for May
  // (2). For 0001-01-01 the sum is 306 + 1 - 307 = 0.
  return y * 365 + y / 4 - y / 100 + y / 400 + (month_from_march * 153 + 2) / 5 + day - 307;
}
static_assert(DaysBefore(1, 1, 1) == 0 && DaysBefore(1970, 1, 1) == Clock::UnixEpochTicks / TimeSpan::TicksPerDay);

Calendar CalendarOf(int64_t days) {
  int64_t d = days + 306;  // days since 0000-03-01
  // Leap years repeat after an era of 400 years, which has 146'097 days.
  int64_t era = d / 146'097;
  int64_t day_of_era = d % 146'097;
  // Takes out the leap days passed before dividing by 365. Day 1'460 is a 29 February: (1'460 - 1)
  // / 365 gives year 3, where a plain division would already give 4.
  int64_t year_of_era = (day_of_era - day_of_era / 1'460 + day_of_era / 36'524 - day_of_era / 146'096) / 365;
  int64_t day_of_year = day_of_era - (365 * year_of_era + year_of_era / 4 - year_of_era / 100);
  // Inverts the month term of DaysBefore: day 31 gives 157 / 153 = 1, April, and day 30 gives 0,
  // March.
  int64_t month_from_march = (5 * day_of_year + 2) / 153;
  int month = static_cast<int>(month_from_march < 10 ? month_from_march + 3 : month_from_march - 9);
  // January and February belong to the next calendar year, hence the added one.
  return {static_cast<int>(era * 400 + year_of_era + (month <= 2)), month,
          static_cast<int>(day_of_year - (153 * month_from_march + 2) / 5 + 1)};
}

int DaysInMonth(int year, int month) {
  static constexpr int kDays[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
  bool leap = year % 4 == 0 && (year % 100 != 0 || year % 400 == 0);
  return month == 2 && leap ? 29 : kDays[month - 1];
}

bool IsDate(int year, int month, int day) {
  // The month is tested before DaysInMonth is called, which uses it as an index.
  return year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 && day <= DaysInMonth(year, month);
}

int64_t TicksOf(int year, int month, int day, int hour, int minute, int second, int millisecond) {
  if (!IsDate(year, month, day) || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59 ||
      millisecond < 0 || millisecond > 999) {
    throw ArgumentOutOfRangeError("Year, month, day and time of day must name a moment of the calendar");
  }
  return DaysBefore(year, month, day) * TimeSpan::TicksPerDay + hour * TimeSpan::TicksPerHour +
         minute * TimeSpan::TicksPerMinute + second * TimeSpan::TicksPerSecond +
         millisecond * TimeSpan::TicksPerMillisecond;
}

int64_t CheckedTicks(int64_t ticks) {
  if (ticks < 0 || ticks > DateTime::MaxTicks) {
    throw ArgumentOutOfRangeError("Ticks must lie between the years 1 and 9999");
  }
  return ticks;
}

// Clamps where CheckedTicks throws: a zone conversion near either end of the calendar may step
// over it by the offset.
int64_t InCalendar(int64_t ticks) {
  return std::clamp<int64_t>(ticks, 0, DateTime::MaxTicks);
}

// What the device's zone adds to universal time at an instant.
int64_t LocalOffset(int64_t utc_ticks) {
  int64_t since_epoch = utc_ticks - Clock::UnixEpochTicks;
  // Division cuts towards zero, so a negative remainder takes off one more second: half a second
  // before 1970 lies in second -1, not 0.
  std::time_t seconds = since_epoch / TimeSpan::TicksPerSecond - (since_epoch % TimeSpan::TicksPerSecond < 0);
  std::tm local{};
  return localtime_r(&seconds, &local) ? local.tm_gmtoff * TimeSpan::TicksPerSecond : 0;
}

// Both offsets in force around a local time. They differ only next to a change of the clock.
struct Offsets {
  int64_t lower, higher;
  explicit Offsets(int64_t local_ticks) {
    // Local ticks stand in for universal ones here. An offset is shorter than a day, so the two
    // probes lie before and after the true instant.
    int64_t before = LocalOffset(local_ticks - TimeSpan::TicksPerDay);
    int64_t after = LocalOffset(local_ticks + TimeSpan::TicksPerDay);
    lower = std::min(before, after);
    higher = std::max(before, after);
  }
  // An offset fits when the instant it leads to really has it. If clocks go back from 3:00 to
  // 2:00, 2:30 fits both offsets; if they go forward from 2:00 to 3:00, it fits neither.
  static bool Fits(int64_t local_ticks, int64_t offset) { return LocalOffset(local_ticks - offset) == offset; }
};

TimeSpan SpanOf(double value, int64_t unit) {
  double milliseconds = value * static_cast<double>(unit / TimeSpan::TicksPerMillisecond);
  // Negating "less than" makes NaN fail too, before the casts below could meet it.
  if (!(std::abs(milliseconds) < 922'337'203'685'477.0)) {
    throw OverflowError("A time span cannot be that long");
  }
  // In two steps: the ticks of some decades no longer fit a double.
  double whole = std::trunc(milliseconds);
  // For 1.25 ms, `whole` is 1 and `rest` 2'500, together 12'500 ticks.
  double rest = std::round((milliseconds - whole) * TimeSpan::TicksPerMillisecond);
  return TimeSpan(static_cast<int64_t>(whole) * TimeSpan::TicksPerMillisecond + static_cast<int64_t>(rest));
}

}  // namespace

TimeSpan TimeSpan::FromMilliseconds(double value) {
  return SpanOf(value, TicksPerMillisecond);
}
TimeSpan TimeSpan::FromSeconds(double value) {
  return SpanOf(value, TicksPerSecond);
}
TimeSpan TimeSpan::FromMinutes(double value) {
  return SpanOf(value, TicksPerMinute);
}
TimeSpan TimeSpan::FromHours(double value) {
  return SpanOf(value, TicksPerHour);
}
TimeSpan TimeSpan::FromDays(double value) {
  return SpanOf(value, TicksPerDay);
}

std::string TimeSpan::ToString() const {
  // Negated as unsigned, because the lowest int64_t has no positive counterpart.
  uint64_t ticks = ticks_ < 0 ? -static_cast<uint64_t>(ticks_) : static_cast<uint64_t>(ticks_);
  auto part = [&](int64_t unit, int count) {
    return static_cast<unsigned>(ticks / static_cast<uint64_t>(unit) % count);
  };
  std::string text = ticks_ < 0 ? "-" : "";
  if (uint64_t days = ticks / TicksPerDay) {
    text += std::to_string(days) + '.';
  }
  char buffer[32];
  std::snprintf(buffer, sizeof buffer, "%02u:%02u:%02u", part(TicksPerHour, 24), part(TicksPerMinute, 60),
                part(TicksPerSecond, 60));
  text += buffer;
  // The ticks left over from the whole seconds, written with all seven digits: half a second is
  // ".5000000".
  if (unsigned fraction = part(1, TicksPerSecond)) {
    std::snprintf(buffer, sizeof buffer, ".%07u", fraction);
    text += buffer;
  }
  return text;
}

// The cast to uint64_t selects the private constructor; with a DateTimeKind this one would
// delegate to itself.
DateTime::DateTime(int64_t ticks, DateTimeKind kind) : DateTime(CheckedTicks(ticks), static_cast<uint64_t>(kind)) {}

DateTime::DateTime(int year, int month, int day, DateTimeKind kind) : DateTime(year, month, day, 0, 0, 0, 0, kind) {}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond, DateTimeKind kind)
    : DateTime(TicksOf(year, month, day, hour, minute, second, millisecond), static_cast<uint64_t>(kind)) {}

DateTime DateTime::Now() {
  return LocalFromUtc(Clock::Current().UtcTicks());
}
DateTime DateTime::UtcNow() {
  return DateTime(Clock::Current().UtcTicks(), DateTimeKind::Utc);
}

int DateTime::Year() const {
  return CalendarOf(Ticks() / TimeSpan::TicksPerDay).year;
}
int DateTime::Month() const {
  return CalendarOf(Ticks() / TimeSpan::TicksPerDay).month;
}
int DateTime::Day() const {
  return CalendarOf(Ticks() / TimeSpan::TicksPerDay).day;
}

DateTime DateTime::operator+(TimeSpan span) const {
  // Compares the span with the room left on either side, since adding first could overflow.
  if (span.Ticks() > MaxTicks - Ticks() || span.Ticks() < -Ticks()) {
    throw ArgumentOutOfRangeError("The sum lies outside the years 1 to 9999");
  }
  return DateTime(Ticks() + span.Ticks(), data_ >> 62);
}

DateTime DateTime::LocalFromUtc(int64_t utc_ticks) {
  int64_t offset = LocalOffset(utc_ticks);
  int64_t ticks = utc_ticks + offset;
  Offsets around(ticks);
  // The first showing of a repeated hour has the higher offset. When +2 changes to +1 at 3:00,
  // 0:30 and 1:30 universal both show 2:30, and the mark goes to the former alone.
  bool first_of_two = offset == around.higher && offset != around.lower && Offsets::Fits(ticks, around.lower);
  return DateTime(InCalendar(ticks), first_of_two ? kLocalDaylight : static_cast<uint64_t>(DateTimeKind::Local));
}

int64_t DateTime::LocalToUtcTicks() const {
  Offsets around(Ticks());
  // A time that fits both offsets takes the higher only when marked as the first. One that fits
  // neither takes the lower: a skipped 2:30 between +1 and +2 becomes 1:30 universal, which shows
  // as 3:30.
  bool higher = around.higher != around.lower && Offsets::Fits(Ticks(), around.higher) &&
                (data_ >> 62 == kLocalDaylight || !Offsets::Fits(Ticks(), around.lower));
  return Ticks() - (higher ? around.higher : around.lower);
}

DateTime DateTime::ToUniversalTime() const {
  return Kind() == DateTimeKind::Utc ? *this : DateTime(InCalendar(LocalToUtcTicks()), DateTimeKind::Utc);
}

DateTime DateTime::ToLocalTime() const {
  return Kind() == DateTimeKind::Local ? *this : LocalFromUtc(Ticks());
}

int64_t DateTime::ToBinary() const {
  if (Kind() != DateTimeKind::Local) {
    return static_cast<int64_t>(data_);
  }
  // The instant can be negative early in year 1; the mask wraps it into 62 bits, and FromBinary
  // unwraps it. The mark of a repeated hour is not stored, as the instant already settles it.
  uint64_t utc = static_cast<uint64_t>(LocalToUtcTicks()) & kTicksMask;
  return static_cast<int64_t>(utc | static_cast<uint64_t>(DateTimeKind::Local) << 62);
}

DateTime DateTime::FromBinary(int64_t data) {
  uint64_t bits = static_cast<uint64_t>(data);
  int64_t ticks = static_cast<int64_t>(bits & kTicksMask);
  if (bits >> 63 == 0) {
    return DateTime(ticks, static_cast<DateTimeKind>(bits >> 62));
  }
  // The universal instant of a local time may lie up to a day outside the calendar.
  if (ticks > static_cast<int64_t>(kTicksMask) - TimeSpan::TicksPerDay) {
    // Values within a day of the top of the 62 bits were negative when stored: kTicksMask becomes
    // -1 again.
    ticks -= static_cast<int64_t>(kTicksMask) + 1;
  }
  if (ticks > MaxTicks + TimeSpan::TicksPerDay) {
    throw ArgumentError("The stored date lies outside the years 1 to 9999");
  }
  return LocalFromUtc(ticks);
}

}  // namespace QuarnCore
