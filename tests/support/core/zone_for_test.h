/*
 * Sets the TZ variable for the length of a scope and sets the saved text again at the end.
 */
#pragma once

#include <cstdlib>
#include <ctime>
#include <string>

namespace QuarnCore {

// The device's time zone while it lives, as in "CST-8".
class ZoneForTest {
 public:
  explicit ZoneForTest(const char* zone) {
    const char* before = std::getenv("TZ");
    // Copied, because setenv may invalidate the pointer that getenv returned.
    before_ = before ? before : "";
    Set(zone);
  }
  ~ZoneForTest() { Set(before_.c_str()); }
  ZoneForTest(const ZoneForTest&) = delete;
  ZoneForTest& operator=(const ZoneForTest&) = delete;

 private:
  static void Set(const char* zone) {
    setenv("TZ", zone, 1);
    tzset();
  }
  std::string before_;
};

// POSIX offsets count westward, so "CST-8" is eight hours ahead of UTC.
inline constexpr char kChina[] = "CST-8";
inline constexpr char kBerlin[] = "CET-1CEST,M3.5.0,M10.5.0/3";
inline constexpr char kNewYork[] = "EST5EDT,M3.2.0,M11.1.0";

}  // namespace QuarnCore
