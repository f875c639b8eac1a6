#pragma once

#include <string>
#include <string_view>

#include "core/numbers/decimal.h"

namespace QuarnCore::Client {

// What the channel SDK's values must look like. Each operation is an ArgumentError for one that doesn't.
struct TolvaSdkContract {
  // "channel_uid". A channel is 1 to 16 letters, digits or hyphens and not "dev"; a uid has 1 to 128 UTF-16 units.
  static std::string Account(std::string_view channel, std::string_view uid);
  // The configured code; without one the SDK's own, or "pilotch" when that is "0" or a test package has none.
  static std::string Channel(std::string configured, std::string_view nativeChannel, bool testPackage);
  // Digits with at most one point, above 0, and exact to the cent.
  static Decimal Amount(std::string_view value);

  static constexpr const char* TestChannel = "pilotch";
};

}  // namespace QuarnCore::Client
