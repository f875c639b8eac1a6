#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "net/transport/ip_address.h"

namespace QuarnCore::Net {

// Chooses between the two families of a host that has both. The first such host is probed; what was found reachable
// then holds for every host. Usable from any thread.
class AddressChoice {
 public:
  using Probe = std::function<bool(const IPAddress& address)>;

  // The addresses to connect to, all of one family: all of them when there is only one family, else one address.
  // Without a probe that is the first IPv4 address. None when the host has both and neither answers; nothing is
  // remembered then.
  std::vector<IPAddress> Choose(const std::vector<IPAddress>& resolved, const Probe& probe);

 private:
  std::mutex lock_;  // held while probing, so that callers who come meanwhile wait for the outcome
  bool settled_ = false;
  AddressFamily reachable_ = AddressFamily::IPv4;
};

}  // namespace QuarnCore::Net
