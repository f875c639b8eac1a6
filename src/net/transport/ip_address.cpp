/*
 * Converts addresses between text and bytes in network order, for both families, using the
 * platform's parser and printer. The number of bytes decides the family.
 */
#include "net/transport/ip_address.h"

#include <arpa/inet.h>
#include <net/if.h>

#include <algorithm>

#include "core/errors.h"

namespace QuarnCore::Net {

// An IPv4 address leaves the last twelve bytes zero, which lets the default comparison look at the
// whole array.
IPAddress::IPAddress(std::span<const uint8_t> bytes, uint32_t scope_id)
    : scope_id_(scope_id), family_(bytes.size() == 4 ? AddressFamily::IPv4 : AddressFamily::IPv6) {
  if (bytes.size() != 4 && bytes.size() != 16) throw ArgumentError("An IP address has 4 or 16 bytes");
  std::ranges::copy(bytes, bytes_.begin());
}

std::optional<IPAddress> IPAddress::TryParse(const std::string& text) {
  uint8_t bytes[16];
  if (inet_pton(AF_INET, text.c_str(), bytes) == 1) return IPAddress(std::span(bytes, 4));

  const size_t percent = text.find('%');
  // Only the part before the percent sign is parsed here; without one, substr takes the whole
  // text.
  if (inet_pton(AF_INET6, text.substr(0, percent).c_str(), bytes) != 1) return std::nullopt;
  if (percent == std::string::npos) return IPAddress(std::span(bytes));
  // In "fe80::1%eth0" this looks up the index of eth0. Zero means that no such interface exists,
  // so the text is refused.
  const uint32_t scope = if_nametoindex(text.c_str() + percent + 1);
  return scope ? std::optional(IPAddress(std::span(bytes), scope)) : std::nullopt;
}

IPAddress IPAddress::Parse(const std::string& text) {
  auto address = TryParse(text);
  if (!address) throw FormatError("An invalid IP address was specified.");
  return *address;
}

std::string IPAddress::ToString() const {
  char text[INET6_ADDRSTRLEN];
  inet_ntop(family_ == AddressFamily::IPv4 ? AF_INET : AF_INET6, bytes_.data(), text, sizeof text);
  // The scope is printed as a number, such as "fe80::1%2".
  return scope_id_ ? text + ("%" + std::to_string(scope_id_)) : text;
}

std::string IPEndPoint::ToString() const {
  const std::string port = ":" + std::to_string(Port);
  return Address.Family() == AddressFamily::IPv4 ? Address.ToString() + port : "[" + Address.ToString() + "]" + port;
}

}  // namespace QuarnCore::Net
