/*
 * Narrows a host's resolved addresses to one family, probing at most until one probe has
 * succeeded.
 */
#include "net/transport/address_choice.h"

#include <algorithm>

namespace QuarnCore::Net {

std::vector<IPAddress> AddressChoice::Choose(const std::vector<IPAddress>& resolved, const Probe& probe) {
  const auto first = [&](AddressFamily family) { return std::ranges::find(resolved, family, &IPAddress::Family); };
  const auto ipv4 = first(AddressFamily::IPv4);
  const auto ipv6 = first(AddressFamily::IPv6);
  // Also taken for an empty list, which comes back empty.
  if (ipv4 == resolved.end() || ipv6 == resolved.end()) return resolved;
  if (!probe) return {*ipv4};

  std::lock_guard guard(lock_);
  if (!settled_) {
    // IPv6 is probed only when IPv4 does not answer.
    if (probe(*ipv4)) {
      reachable_ = AddressFamily::IPv4;
    } else if (probe(*ipv6)) {
      reachable_ = AddressFamily::IPv6;
    } else {
      // settled_ stays false, so the next call probes again.
      return {};
    }
    settled_ = true;
  }
  return {reachable_ == AddressFamily::IPv4 ? *ipv4 : *ipv6};
}

}  // namespace QuarnCore::Net
