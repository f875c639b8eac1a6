#include "net/connector/gate_client_factory.h"

#include "core/errors.h"
#include "net/transport/gate_tcp.h"
#include "net/transport/ip_util.h"

namespace QuarnCore::SandrelClient {

GateClientFactory& GateClientFactory::Instance() {
  return CurrentOr<IOCPClientFactory>();
}

bool GateClientFactory::TryAddressMapping(std::string& host, int32_t& port) const {
  if (const std::string* other = addressMapping.Find(host)) {
    host = std::string(*other);
    return true;
  }
  const std::string* other = addressMapping.Find(host + ":" + std::to_string(port));
  if (!other) return false;
  Text mapped_host;
  int32_t mapped_port;
  if (!Net::IPUtil::TryParseHostPort(*other, mapped_host, mapped_port)) {
    throw FormatError("The address mapping leads to no host and port : " + *other);
  }
  host = *mapped_host;
  port = mapped_port;
  return true;
}

std::unique_ptr<IGateClientAdapter> IOCPClientFactory::CreateAdapter(GateConnector& connector) {
  return std::make_unique<GateTCP>(connector);
}

}  // namespace QuarnCore::SandrelClient
