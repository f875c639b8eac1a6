#pragma once

#include <atomic>
#include <optional>
#include <string>
#include <vector>

#include "core/values.h"
#include "net/transport/ip_address.h"

namespace QuarnCore::Net {

// Turns a host name into the addresses to connect to. Looking a name up blocks the caller, and so do the up to two
// probing connects of the first host that has addresses of both families; each step is bounded.
struct IPUtil {
  // The longest that one resolution blocks.
  static constexpr int32_t kResolveLimitMS = 10000;

  // Hosts with both families are reached by their first IPv4 address, without a probe.
  static inline std::atomic<bool> IgnoreCheckIPv6 = false;

  // Addresses of one family, which is given too. An address literal is its own answer and has no host entry. Fails
  // when the name is unknown, with "Host Not Resolved : " when it can't be reached or not be looked up in time.
  static std::vector<IPAddress> GetIPAddress(const std::string& host, int32_t port, AddressFamily& family,
                                             Ref<IPHostEntry>& dns_entries, int32_t limit_ms = kResolveLimitMS);
  static std::vector<IPEndPoint> GetIPEndPoints(const std::string& host, int32_t port, AddressFamily& family,
                                                Ref<IPHostEntry>& dns_entries);
  // The first of them.
  static bool TryGetIPAddress(const std::string& host, int32_t port, std::optional<IPAddress>& address,
                              AddressFamily& family, Ref<IPHostEntry>& dns_entries);
  static bool TryGetIPEndPoint(const std::string& host, int32_t port, std::optional<IPEndPoint>& endpoint,
                               AddressFamily& family, Ref<IPHostEntry>& dns_entries);
  static std::optional<IPEndPoint> ToIPEndPoint(const std::string& host, int32_t port);
  // For "host:port"; none for any other text.
  static std::optional<IPEndPoint> ToIPEndPoint(const std::string& address);

  // Splits "host:port". A port that is no number leaves the host set, and 0; a text of another form leaves neither.
  static bool TryParseHostPort(const std::string& addr, Text& host, int32_t& port);

  // Whether there are addresses and all are of that family.
  static bool IsOnlyIPv6(const std::vector<IPAddress>& addresses);
  static bool IsOnlyIPv4(const std::vector<IPAddress>& addresses);

  // "::ffff:1.2.3.4". An address that is not IPv4 is an ArgumentError.
  static IPAddress MapToIPv6(const IPAddress& addr);
  static IPAddress MapToIPv6(const std::string& ipv4str);
  static bool IsIPv4MappedToIPv6(const IPAddress& addr);

  // The device's own first address of that family.
  static Text GetDefaultHost(AddressFamily family);
};

}  // namespace QuarnCore::Net
