// The written forms of DateTime.

#include <cstdio>
#include <optional>

#include "core/errors.h"
#include "core/text/ascii_classes.h"
#include "core/time/date_time.h"

namespace QuarnCore {
namespace {

// A cursor over text that it does not own: a successful read drops what it took from the front. A
// failed one leaves the text as it was, so another form can be tried, and a copy marks a place to
// return to.
class Scanner {
 public:
  explicit Scanner(std::string_view text) : text_(text) {}

  bool AtEnd() const { return text_.empty(); }
  bool Accept(char c) {
    if (text_.empty() || text_.front() != c) {
      return false;
    }
    text_.remove_prefix(1);
    return true;
  }
  // A word of letters, in either case.
  bool AcceptWord(std::string_view upper) {
    if (text_.size() < upper.size()) {
      return false;
    }
    for (size_t i = 0; i < upper.size(); ++i) {
      // Clearing bit 0x20 turns 'p' (0x70) into 'P' (0x50), so `upper` must be given in capitals.
      if ((text_[i] & ~0x20) != upper[i]) {
        return false;
      }
    }
    text_.remove_prefix(upper.size());
    return true;
  }
  void SkipSpace() {
    while (!text_.empty() && IsAsciiSpace(text_.front())) {
      text_.remove_prefix(1);
    }
  }
  // The digits in front of the text, at least `least` and at most `most` of them.
  std::optional<int> Number(size_t least, size_t most) {
    size_t digits = 0;
    int value = 0;
    while (digits < most && digits < text_.size() && IsAsciiDigit(text_[digits])) {
      value = value * 10 + (text_[digits++] - '0');
    }
    // A digit left over after `most` fails the number instead of splitting it: with `most` 2,
    // "123" gives none, not 12.
    if (digits < least || (digits < text_.size() && IsAsciiDigit(text_[digits]))) {
      return std::nullopt;
    }
    text_.remove_prefix(digits);
    return value;
  }
  // Digits after the point as ticks of a second; those below one tick are cut off.
  std::optional<int64_t> Fraction() {
    if (text_.empty() || !IsAsciiDigit(text_.front())) {
      return std::nullopt;
    }
    int64_t ticks = 0;
    int64_t unit = TimeSpan::TicksPerSecond;
    for (; !text_.empty() && IsAsciiDigit(text_.front()); text_.remove_prefix(1)) {
      // The first digit is worth 1'000'000 ticks, so "25" gives 2'500'000. From the eighth digit
      // on the unit is 0: digits are still consumed but add nothing.
      unit /= 10;
      ticks += (text_.front() - '0') * unit;
    }
    return ticks;
  }

 private:
  std::string_view text_;
};

// Turns the constructor's exception into none, so that an impossible date such as 02/30 counts as
// unreadable text.
std::optional<DateTime> MakeDate(int year, int month, int day) {
  try {
    return DateTime(year, month, day);
  } catch (const ArgumentOutOfRangeError&) {
    return std::nullopt;
  }
}

std::optional<DateTime> ReadDate(Scanner& in) {
  auto first = in.Number(1, 4);
  // The separator found here must also stand before the third number: "2024/01-05" fails.
  char separator = in.Accept('/') ? '/' : in.Accept('-') ? '-' : in.Accept('.') ? '.' : '\0';
  auto second = separator ? in.Number(1, 2) : std::nullopt;
  auto third = second && in.Accept(separator) ? in.Number(1, 4) : std::nullopt;
  if (!first || !third) {
    return std::nullopt;
  }
  // A first number above 31 must be a year: "2024-3-5" and "3/5/2024" are both 5 March 2024, while
  // "25/12/2024" fails on month 25. Years are taken as written, so "3/5/24" lies in the year 24.
  return *first > 31 ? MakeDate(*first, *second, *third) : MakeDate(*third, *first, *second);
}

std::optional<TimeSpan> ReadTimeOfDay(Scanner& in) {
  auto hour = in.Number(1, 2);
  auto minute = hour && in.Accept(':') ? in.Number(1, 2) : std::nullopt;
  if (!minute) {
    return std::nullopt;
  }
  int second = 0;
  int64_t fraction = 0;
  if (in.Accept(':')) {
    auto seconds = in.Number(1, 2);
    // Without a point the fraction is zero; a point with no digit after it fails.
    auto ticks = seconds && in.Accept('.') ? in.Fraction() : std::optional<int64_t>(0);
    if (!seconds || !ticks) {
      return std::nullopt;
    }
    second = *seconds;
    fraction = *ticks;
  }
  in.SkipSpace();
  bool pm = in.AcceptWord("PM");
  if (pm || in.AcceptWord("AM")) {
    // On the twelve-hour clock 12 counts as 0: 12:30 AM becomes 0:30 and 12:30 PM stays 12:30. An
    // hour of 0 or 13 with AM or PM fails.
    if (*hour < 1 || *hour > 12) {
      return std::nullopt;
    }
    *hour = *hour % 12 + (pm ? 12 : 0);
  }
  if (*hour > 23 || *minute > 59 || second > 59) {
    return std::nullopt;
  }
  return TimeSpan(*hour * TimeSpan::TicksPerHour + *minute * TimeSpan::TicksPerMinute +
                  second * TimeSpan::TicksPerSecond + fraction);
}

// "Z" or an offset such as "+08:00"; none at the end of the text.
bool ReadZone(Scanner& in, std::optional<TimeSpan>& offset) {
  in.SkipSpace();
  if (in.AtEnd()) {
    return true;
  }
  if (in.AcceptWord("Z")) {
    offset = TimeSpan();
    return true;
  }
  bool west = in.Accept('-');
  if (!west && !in.Accept('+')) {
    return false;
  }
  auto hours = in.Number(1, 2);
  // The minutes may be left out, but not their colon: "+8" and "+08:00" read, while "+0800" fails
  // because `Number` refuses a third digit.
  auto minutes = hours && in.Accept(':') ? in.Number(2, 2) : std::optional<int>(0);
  if (!hours || !minutes || *hours > 14 || *minutes > 59) {
    return false;
  }
  TimeSpan east(*hours * TimeSpan::TicksPerHour + *minutes * TimeSpan::TicksPerMinute);
  offset = west ? -east : east;
  return true;
}

std::optional<DateTime> ReadGeneral(std::string_view text) {
  Scanner in(text);
  in.SkipSpace();
  // A lone time is tried on a copy, so `in` still stands at the start when the text turns out to
  // begin with a date.
  Scanner time_only = in;
  if (auto time = ReadTimeOfDay(time_only)) {
    time_only.SkipSpace();
    // A lone time takes no zone: "10:00Z" fails here, although "1/5/2024 10:00Z" reads.
    return time_only.AtEnd() ? std::optional(DateTime::Now().Date().WithKind(DateTimeKind::Unspecified) + *time)
                             : std::nullopt;
  }
  auto date = ReadDate(in);
  if (!date) {
    return std::nullopt;
  }
  if (!in.AcceptWord("T")) {
    in.SkipSpace();
  }
  if (in.AtEnd()) {
    return date;
  }
  auto time = ReadTimeOfDay(in);
  std::optional<TimeSpan> offset;
  if (!time || !ReadZone(in, offset)) {
    return std::nullopt;
  }
  in.SkipSpace();
  if (!in.AtEnd()) {
    return std::nullopt;
  }
  *date += *time;
  // Taking the offset off gives universal time, 10:00+08:00 being 02:00, which then moves to the
  // device's zone. Without a zone the ticks stay as read and the kind is unspecified.
  return offset ? (*date - *offset).WithKind(DateTimeKind::Utc).ToLocalTime() : *date;
}

}  // namespace

// Ticks below a millisecond and the kind are not written, so a stamp read back can be up to 9'999
// ticks earlier and is of unspecified kind.
std::string DateTime::ToStamp() const {
  char buffer[64];
  int length = std::snprintf(buffer, sizeof buffer, "%04d%02d%02d_%02d%02d%02d_%03d", Year(), Month(), Day(), Hour(),
                             Minute(), Second(), Millisecond());
  return std::string(buffer, static_cast<size_t>(length));
}

bool DateTime::TryParseStamp(std::string_view text, DateTime& value) {
  constexpr std::string_view kForm = "yyyyMMdd_HHmmss_fff";
  // Reset first, so a failed read leaves the first moment of year 1 here.
  value = DateTime();
  if (text.size() != kForm.size()) {
    return false;
  }
  for (size_t i = 0; i < kForm.size(); ++i) {
    if (kForm[i] == '_' ? text[i] != '_' : !IsAsciiDigit(text[i])) {
      return false;
    }
  }
  // The loop above has proved these places to be digits, so `Number` finds exactly `count` of them
  // and the dereference always has a value. In "20240105_...", `number(4, 2)` is 1.
  auto number = [&](size_t at, size_t count) { return *Scanner(text.substr(at, count)).Number(count, count); };
  try {
    value =
        DateTime(number(0, 4), number(4, 2), number(6, 2), number(9, 2), number(11, 2), number(13, 2), number(16, 3));
    return true;
  } catch (const ArgumentOutOfRangeError&) {
    return false;
  }
}

std::string DateTime::ToString() const {
  char buffer[64];
  int length = std::snprintf(buffer, sizeof buffer, "%02d/%02d/%04d %02d:%02d:%02d", Month(), Day(), Year(), Hour(),
                             Minute(), Second());
  return std::string(buffer, static_cast<size_t>(length));
}

bool DateTime::TryParse(std::string_view text, DateTime& value) {
  value = DateTime();
  try {
    if (auto read = ReadGeneral(text)) {
      value = *read;
      return true;
    }
  } catch (const ArgumentOutOfRangeError&) {  // an offset that leaves the calendar
  }
  return false;
}

DateTime DateTime::Parse(std::string_view text) {
  DateTime value;
  if (!TryParse(text, value)) {
    throw FormatError("Not a date and time: \"" + std::string(text) + '"');
  }
  return value;
}

}  // namespace QuarnCore
