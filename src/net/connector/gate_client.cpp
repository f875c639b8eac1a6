#include "net/connector/gate_client.h"

namespace QuarnCore::SandrelClient {
namespace {

constexpr int32_t kRequestTimerTickMS = 3000;

}  // namespace

GateClient::GateClient(Ref<IO::IExternalizableFactory> codec, const Text& name)
    : GateConnector(std::move(codec), name, "GateClient", kRequestTimerTickMS) {}

GateClient::~GateClient() {
  EndTransport();
}

void GateClient::UpdateTask() {
  tasks.ProcessMessages([this](const std::function<void()>& action) {
    try {
      action();
    } catch (...) {
      onError(std::current_exception());
    }
  });
}

}  // namespace QuarnCore::SandrelClient
