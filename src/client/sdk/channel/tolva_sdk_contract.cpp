/*
 * Checks channel codes, uids and prices and throws rather than correcting them. Channel first
 * picks a code and then puts it through Account, so both keep to one rule.
 */
#include "client/sdk/channel/tolva_sdk_contract.h"

#include "core/errors.h"
#include "core/text/pattern.h"
#include "core/text/text_utils.h"
#include "core/text/utf16.h"

namespace QuarnCore::Client {

std::string TolvaSdkContract::Account(std::string_view channel, std::string_view uid) {
  constexpr size_t kLongestUid = 128;
  static const Pattern code(R"(\A[0-9A-Za-z-]{1,16}\z)");
  if (!code.Matches(channel) || CUtils::StringEqualsIgnoreCase(channel, "dev")) {
    throw ArgumentError("TolvaSDK channelCode is invalid.");
  }
  if (uid.empty() || Utf16::Length(uid) > kLongestUid) throw ArgumentError("TolvaSDK userId is invalid.");
  return std::string(channel) + "_" + std::string(uid);
}

std::string TolvaSdkContract::Channel(std::string configured, std::string_view nativeChannel, bool testPackage) {
  if (configured.empty() && nativeChannel != "0") configured = nativeChannel;
  // With nothing configured, a native "12" has already been taken above, while "0" ends here as
  // "pilotch". An empty native code does so only for a test package.
  if (configured.empty() && (testPackage || nativeChannel == "0")) configured = TestChannel;
  // Called for its check of the channel alone; "validate" is merely a uid that passes.
  Account(configured, "validate");
  return configured;
}

Decimal TolvaSdkContract::Amount(std::string_view value) {
  // 26 digits and the cents are what a Decimal holds exactly.
  static const Pattern cents(R"(\A0*[0-9]{0,26}(\.[0-9]{0,2}0*)?\z)");
  // The digit search refuses zero, such as "0.00", which the pattern would let through. "12.500"
  // passes because zeros may follow the cents; "12.505" does not.
  if (value.find_first_of("123456789") == value.npos || !cents.Matches(value)) {
    throw ArgumentError("TolvaSDK payment amount must be positive CNY with at most two decimal places.");
  }
  return Decimal::Parse(value);
}

}  // namespace QuarnCore::Client
