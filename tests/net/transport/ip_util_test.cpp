/*
 * Checks the address helpers and the choice between IPv4 and IPv6. The helpers are tried with
 * literals, so no name has to be looked up. The choice gets a probe that records whom it asks and
 * answers from a list the test changes, which shows when it asks and when it relies on an earlier
 * result.
 */
#include "net/transport/ip_util.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "core/errors.h"
#include "net/transport/address_choice.h"

using namespace QuarnCore;
using namespace QuarnCore::Net;

namespace {

const IPAddress kV4 = IPAddress::Parse("10.0.0.1");
const IPAddress kOtherV4 = IPAddress::Parse("10.0.0.2");
const IPAddress kV6 = IPAddress::Parse("2001:db8::1");
using List = std::vector<IPAddress>;

TEST(IPUtil, ResolvesLiteralsToThemselves) {
  for (const auto& [host, expected] : {std::pair("127.0.0.1", AddressFamily::IPv4), {"::1", AddressFamily::IPv6}}) {
    AddressFamily family;
    Ref<IPHostEntry> entries;
    EXPECT_EQ(IPUtil::GetIPAddress(host, 80, family, entries), List{IPAddress::Parse(host)});
    EXPECT_EQ(family, expected);
    // A literal needs no lookup, so there is no host entry to return.
    EXPECT_EQ(entries, nullptr);
  }
  EXPECT_EQ(IPUtil::ToIPEndPoint("127.0.0.1:80")->ToString(), "127.0.0.1:80");
  EXPECT_EQ(IPUtil::ToIPEndPoint("127.0.0.1"), std::nullopt);
}

TEST(IPUtil, SplitsHostAndPort) {
  struct {
    const char* text;
    Text host;
    int32_t port;
    bool parsed;
  } const cases[] = {
      {"10.0.0.1:8080", "10.0.0.1", 8080, true}, {"10.0.0.1:x", "10.0.0.1", 0, false},
      {"10.0.0.1:8x", "10.0.0.1", 0, false},     {"10.0.0.1", std::nullopt, 0, false},
      {"::1:80", std::nullopt, 0, false},
  };
  for (const auto& it : cases) {
    Text host;
    // Starts at -1, so that the 0 expected on failure must have been written by the call.
    int32_t port = -1;
    EXPECT_EQ(IPUtil::TryParseHostPort(it.text, host, port), it.parsed) << it.text;
    EXPECT_EQ(host, it.host) << it.text;
    EXPECT_EQ(port, it.port) << it.text;
  }
}

TEST(IPUtil, MapsIPv4IntoIPv6) {
  const IPAddress mapped = IPUtil::MapToIPv6(IPAddress::Parse("1.2.3.4"));
  EXPECT_EQ(mapped.ToString(), "::ffff:1.2.3.4");
  EXPECT_TRUE(IPUtil::IsIPv4MappedToIPv6(mapped));
  EXPECT_FALSE(IPUtil::IsIPv4MappedToIPv6(IPAddress::Parse("1.2.3.4")));
  EXPECT_FALSE(IPUtil::IsIPv4MappedToIPv6(IPAddress::Parse("::1")));
  // Mapping takes IPv4 alone; an address that is already mapped counts as IPv6.
  EXPECT_THROW(IPUtil::MapToIPv6(mapped), ArgumentError);
}

TEST(IPUtil, TellsTheFamilyOfAList) {
  EXPECT_TRUE(IPUtil::IsOnlyIPv4({kV4, kOtherV4}));
  EXPECT_TRUE(IPUtil::IsOnlyIPv6({kV6}));
  EXPECT_FALSE(IPUtil::IsOnlyIPv4({kV4, kV6}));
  // An empty list belongs to neither family.
  EXPECT_FALSE(IPUtil::IsOnlyIPv4({}));
  EXPECT_FALSE(IPUtil::IsOnlyIPv6({}));
}

TEST(AddressChoice, ProbesTheFirstHostWithBothFamiliesForAll) {
  std::vector<std::string> probed;
  List reachable;
  const auto probe = [&](const IPAddress& address) {
    probed.push_back(address.ToString());
    return std::ranges::find(reachable, address) != reachable.end();
  };

  AddressChoice choice;
  EXPECT_EQ(choice.Choose({kV4, kOtherV4}, probe), (List{kV4, kOtherV4}));
  // With both families but no probe the choice falls on IPv4. Neither this nor the list of one
  // family is remembered, as the next call does probe.
  EXPECT_EQ(choice.Choose({kV6, kV4}, nullptr), List{kV4});
  EXPECT_TRUE(probed.empty());

  // IPv4 is asked first although the list starts with IPv6.
  EXPECT_EQ(choice.Choose({kV6, kV4}, probe), List{});  // nothing answers, and nothing is remembered
  reachable = {kV6};
  EXPECT_EQ(choice.Choose({kV4, kV6}, probe), List{kV6});
  EXPECT_EQ(probed, (std::vector<std::string>{"10.0.0.1", "2001:db8::1", "10.0.0.1", "2001:db8::1"}));
  reachable = {kOtherV4};
  // IPv6 won the round before and is now kept for other hosts too: the probe isn't asked again,
  // though it would favour IPv4.
  EXPECT_EQ(choice.Choose({kOtherV4, kV6}, probe), List{kV6});
  EXPECT_EQ(probed.size(), 4u);

  // What was learned belongs to one object, so a new one probes for itself.
  AddressChoice other;
  EXPECT_EQ(other.Choose({kOtherV4, kV6}, probe), List{kOtherV4});
}

}  // namespace
