#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace QuarnCore::Net {

enum class AddressFamily : uint8_t { IPv4, IPv6 };

// An address of either family.
class IPAddress {
 public:
  IPAddress() = default;  // 0.0.0.0
  // 4 or 16 bytes in network order; the scope tells the interface of a link-local IPv6 address.
  explicit IPAddress(std::span<const uint8_t> bytes, uint32_t scope_id = 0);

  // None for a text that is no address literal.
  static std::optional<IPAddress> TryParse(const std::string& text);
  // Fails with FormatError instead.
  static IPAddress Parse(const std::string& text);

  AddressFamily Family() const { return family_; }
  std::span<const uint8_t> Bytes() const { return {bytes_.data(), family_ == AddressFamily::IPv4 ? 4u : 16u}; }
  uint32_t ScopeId() const { return scope_id_; }
  std::string ToString() const;

  bool operator==(const IPAddress&) const = default;

 private:
  std::array<uint8_t, 16> bytes_{};
  uint32_t scope_id_ = 0;
  AddressFamily family_ = AddressFamily::IPv4;
};

struct IPEndPoint {
  IPAddress Address;
  int32_t Port = 0;

  // "1.2.3.4:80", "[::1]:80".
  std::string ToString() const;
  bool operator==(const IPEndPoint&) const = default;
};

// The answer of the name service.
struct IPHostEntry {
  std::string HostName;
  std::vector<IPAddress> AddressList;
};

}  // namespace QuarnCore::Net
