/*
 * Checks DateTime and TimeSpan as calendar parts, as a stored 64-bit form and as text, and then
 * the clock that code reads the time from. ZoneForTest puts a zone in force for a scope, because
 * local conversions, parsing with an offset and the stored form of local times depend on it.
 * Expected values are mostly written out, so a change in rounding, range checks or zone rules
 * shows up directly. The last test replaces the running clock with a manual one and lets it go
 * again.
 */
#include "core/time/date_time.h"

#include <gtest/gtest.h>

#include <limits>

#include "core/cutils.h"
#include "core/errors.h"
#include "core/time/clock.h"
#include "support/core/zone_for_test.h"

namespace QuarnCore {
namespace {

TEST(DateTime, CalendarPartsGoBothWays) {
  struct Case {
    int year, month, day, weekday;
  };
  // Weekdays count from Sunday as 0. 1900 was no leap year, so 28 February (3) is followed
  // directly by 1 March (4), while 2000 has a 29 February.
  for (const Case& c : {Case{1, 1, 1, 1}, Case{1900, 2, 28, 3}, Case{1900, 3, 1, 4}, Case{1970, 1, 1, 4},
                        Case{2000, 2, 29, 2}, Case{2024, 12, 31, 2}, Case{9999, 12, 31, 5}}) {
    DateTime date(c.year, c.month, c.day, 23, 59, 58, 123);
    EXPECT_EQ(date.Year(), c.year);
    EXPECT_EQ(date.Month(), c.month);
    EXPECT_EQ(date.Day(), c.day);
    EXPECT_EQ(date.DayOfWeek(), c.weekday) << c.year;
    EXPECT_EQ(date.Hour() * 10000 + date.Minute() * 100 + date.Second(), 235958);
    EXPECT_EQ(date.Millisecond(), 123);
  }
  // A millisecond is 10000 ticks. MaxTicks lies 9999 ticks after the last whole millisecond, and
  // the division drops that rest.
  EXPECT_EQ(DateTime(9999, 12, 31, 23, 59, 59, 999).Ticks() / 10000, DateTime::MaxTicks / 10000);
  EXPECT_THROW(DateTime(2023, 2, 29), ArgumentOutOfRangeError);
  EXPECT_THROW(DateTime(DateTime::MaxTicks + 1), ArgumentOutOfRangeError);
  EXPECT_THROW(DateTime(2024, 1, 1) + TimeSpan(std::numeric_limits<int64_t>::min()), ArgumentOutOfRangeError);
}

TEST(DateTime, StoredFormKeepsKindAndInstant) {
  DateTime utc(2024, 7, 1, 12, 0, 0, 0, DateTimeKind::Utc);
  // The top two bits hold the kind, 1 for Utc and 2 for Local, and the lower 62 the ticks. An
  // unspecified kind leaves them 0, so 5 is stored as 5.
  EXPECT_EQ(static_cast<uint64_t>(utc.ToBinary()), uint64_t{1} << 62 | static_cast<uint64_t>(utc.Ticks()));
  EXPECT_EQ(DateTime::FromBinary(utc.ToBinary()).Kind(), DateTimeKind::Utc);
  EXPECT_EQ(DateTime(5).ToBinary(), 5);

  int64_t stored = 0;
  {
    ZoneForTest zone(kChina);
    DateTime local(2024, 7, 1, 20, 0, 0, 0, DateTimeKind::Local);
    stored = local.ToBinary();
    // A local time is stored as its universal instant: 20:00 in China is 12:00 UTC. Read again
    // under Berlin summer time, the same number shows 14:00.
    EXPECT_EQ(static_cast<uint64_t>(stored), uint64_t{2} << 62 | static_cast<uint64_t>(utc.Ticks()));
    // The universal instant lies before year 1 and wraps around.
    DateTime first(1, 1, 1, 3, 0, 0, 0, DateTimeKind::Local);
    EXPECT_EQ(DateTime::FromBinary(first.ToBinary()), first);
  }
  ZoneForTest zone(kBerlin);
  DateTime read = DateTime::FromBinary(stored);
  EXPECT_EQ(read.Kind(), DateTimeKind::Local);
  EXPECT_EQ(read, DateTime(2024, 7, 1, 14, 0, 0));

  EXPECT_THROW(DateTime::FromBinary(DateTime::MaxTicks + 1), ArgumentError);
  // 3 << 60 is above MaxTicks, yet too far below 2^62 to be an instant shortly before year 1 that
  // wrapped around.
  EXPECT_THROW(DateTime::FromBinary(static_cast<int64_t>(uint64_t{2} << 62 | uint64_t{3} << 60)), ArgumentError);
}

TEST(DateTime, ClockChangesOfTheZone) {
  ZoneForTest zone(kBerlin);
  auto utc = [](int month, int day, int hour) { return DateTime(2024, month, day, hour, 30, 0, 0, DateTimeKind::Utc); };
  // 02:30 shows twice on the last Sunday of October; both come back to their own instant.
  for (int hour : {0, 1}) {
    // 0:30 UTC is still in summer time (+2) and 1:30 UTC in winter time (+1). The local ticks are
    // equal, so the value and its stored form must carry a mark that tells the two apart.
    DateTime local = utc(10, 27, hour).ToLocalTime();
    EXPECT_EQ(local, DateTime(2024, 10, 27, 2, 30, 0));
    EXPECT_EQ(local.ToUniversalTime(), utc(10, 27, hour));
    EXPECT_EQ(DateTime::FromBinary(local.ToBinary()).ToUniversalTime(), utc(10, 27, hour));
  }
  EXPECT_EQ(DateTime(2024, 3, 31, 1, 30, 0).ToUniversalTime(), utc(3, 31, 0));
  // The skipped 02:30 is converted with the winter offset of one hour, which makes it the same
  // instant as 03:30 in summer time.
  EXPECT_EQ(DateTime(2024, 3, 31, 2, 30, 0).ToUniversalTime(), utc(3, 31, 1));  // never shown
  EXPECT_EQ(DateTime(2024, 3, 31, 3, 30, 0).ToUniversalTime(), utc(3, 31, 1));
}

TEST(DateTime, Stamp) {
  DateTime value;
  ASSERT_TRUE(DateTime::TryParseStamp("20240131_235959_123", value));
  EXPECT_EQ(value, DateTime(2024, 1, 31, 23, 59, 59, 123));
  EXPECT_EQ(value.ToStamp(), "20240131_235959_123");
  EXPECT_EQ(DateTime().ToStamp(), "00010101_000000_000");
  // The stamp has a fixed length and digits in fixed places; the sign in "+0240131" would get past
  // a lenient number parser. A failed parse sets the value to zero ticks.
  for (const char* bad : {"", "20240131_235959_12", "20240131_245959_123", "20240231_000000_000", "20240131-235959_123",
                          "+0240131_235959_123", "20240131_235959_1234"}) {
    EXPECT_FALSE(DateTime::TryParseStamp(bad, value)) << bad;
    EXPECT_EQ(value.Ticks(), 0);
  }
}

TEST(DateTime, GeneralText) {
  ZoneForTest zone(kChina);
  DateTime expected(2024, 1, 31, 15, 4, 5);
  EXPECT_EQ(expected.ToString(), "01/31/2024 15:04:05");
  // Text with an offset is turned into local time: 08:04:05+01:00 is 07:04:05Z, which is 15:04:05
  // in China.
  for (const char* text : {"01/31/2024 15:04:05", "2024-1-31 15:04:05", " 2024/01/31  3:04:05 pm ",
                           "2024-01-31T15:04:05", "2024-01-31T07:04:05Z", "2024-01-31T08:04:05+01:00"}) {
    EXPECT_EQ(DateTime::Parse(text), expected) << text;
  }
  EXPECT_EQ(DateTime::Parse("2024-01-31"), DateTime(2024, 1, 31));
  EXPECT_EQ(DateTime::Parse("2024-01-31 00:00:00.25"), DateTime(2024, 1, 31, 0, 0, 0, 250));
  for (const char* bad : {"", "soon", "2024-13-01", "2024-01-31 25:00", "2024-01-31 x", "1/2", "0001-01-01T00:00Z+1"}) {
    EXPECT_THROW(DateTime::Parse(bad), FormatError) << bad;
  }
}

TEST(TimeSpan, TextAndLimits) {
  EXPECT_EQ(TimeSpan::FromHours(26).ToString(), "1.02:00:00");
  EXPECT_EQ((TimeSpan::FromDays(1) + TimeSpan::FromHours(2) + TimeSpan::FromSeconds(3.5)).ToString(),
            "1.02:00:03.5000000");
  EXPECT_EQ((-TimeSpan::FromSeconds(61)).ToString(), "-00:01:01");
  // The smallest tick count has no positive counterpart in int64, so its text cannot be made by
  // simply negating it.
  EXPECT_EQ(TimeSpan(std::numeric_limits<int64_t>::min()).ToString(), "-10675199.02:48:05.4775808");
  EXPECT_EQ(TimeSpan::FromMilliseconds(922337203685476).Ticks(), 9223372036854760000);
  // The limit is stricter than int64 itself: this would be 9223372036854770000 ticks, which is
  // still below the maximum, but it is refused.
  EXPECT_THROW(TimeSpan::FromMilliseconds(922337203685477), OverflowError);
  // NaN compares false with every bound, so a plain range check would let it through.
  EXPECT_THROW(TimeSpan::FromSeconds(std::numeric_limits<double>::quiet_NaN()), OverflowError);
}

TEST(Clock, CodeReadsTheManualClock) {
  ZoneForTest zone(kChina);
  int64_t before = CUtils::TickTimeMS();
  {
    // Universal 16:00 is midnight in China, so CurrentTimeMS gives the local milliseconds from
    // year 1 to 1970.
    ManualClock clock(DateTime(1969, 12, 31, 16, 0, 0).Ticks());
    int64_t start = CUtils::TickTimeMS();
    EXPECT_GE(start, before);
    EXPECT_EQ(CUtils::CurrentTimeMS(), 62'135'596'800'000);
    clock.AdvanceMS(1500);
    EXPECT_EQ(CUtils::TickTimeMS(), start + 1500);
    EXPECT_EQ(DateTime::Now(), DateTime(1970, 1, 1, 0, 0, 1, 500));
    EXPECT_EQ(DateTime::UtcNow().Kind(), DateTimeKind::Utc);
  }
  EXPECT_GT(DateTime::Now().Year(), 1970);
}

}  // namespace
}  // namespace QuarnCore
