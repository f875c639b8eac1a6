#pragma once

#include <cstdint>
#include <string_view>

#include "core/errors.h"

namespace QuarnCore::SandrelClient {

// Why a connection to the game server ended.
enum class CloseReason : int32_t {
  Unknown = 0,
  ClientClose = 1,
  Disconnect = 2,
  KickByServer = 3,
  Error = 4,
  TimeOut = 5
};

constexpr std::string_view NameOf(CloseReason reason) {
  constexpr std::string_view names[] = {"Unknown", "ClientClose", "Disconnect", "KickByServer", "Error", "TimeOut"};
  const auto index = static_cast<size_t>(reason);
  return index < std::size(names) ? names[index] : "";
}

// Why a request has no response.
class GateException : public Exception {
 public:
  using Exception::Exception;

  bool Timeout = false;  // no response came in time
};

}  // namespace QuarnCore::SandrelClient
