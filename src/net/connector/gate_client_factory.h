#pragma once

#include <memory>
#include <string>

#include "core/collections/hash_map.h"
#include "core/in_force.h"

namespace QuarnCore::SandrelClient {

class GateConnector;
class IGateClientAdapter;

struct GateClientConfig {
  int32_t MaxPackageSize = 4 * 1024 * 1024;  // a package as long as this is not sent
  int32_t BufferSize = 4096;                 // of the socket, in each direction
  bool NoDelay = true;
};

// Makes the transports of all connectors and holds their settings.
class GateClientFactory : public Replaceable<GateClientFactory> {
 public:
  static GateClientFactory& Instance();

  GateClientConfig Config;

  // From a host, or a host and port, to what is to be connected to instead.
  void SetAddressMapping(HashMap<std::string, std::string> mapping) { addressMapping = std::move(mapping); }
  bool TryAddressMapping(std::string& host, int32_t& port) const;

  virtual std::unique_ptr<IGateClientAdapter> CreateAdapter(GateConnector& connector) = 0;

 private:
  HashMap<std::string, std::string> addressMapping;
};

// Makes TCP transports.
class IOCPClientFactory : public GateClientFactory {
 public:
  std::unique_ptr<IGateClientAdapter> CreateAdapter(GateConnector& connector) override;
};

}  // namespace QuarnCore::SandrelClient
