#include "net/connector/gate_client.h"

namespace QuarnCore::SandrelClient {
namespace {

constexpr int32_t kRequestTimerTickMS = 3000;

}  // namespace

GateClient::GateClient(Ref<IO::IExternalizableFactory> codec, const Text& name)
    : GateConnector(std::move(codec), name, "GateClient", kRequestTimerTickMS) {}

GateClient::~GateClient() {
  EndTransport();
  batch_->clear();
}

void GateClient::UpdateTask() {
  const Ref<Batch> batch = batch_;
  tasks.ProcessMessages([&](std::function<void()>& action) { batch->push_back(std::move(action)); });
  while (!batch->empty()) {
    const std::function<void()> action = std::move(batch->front());
    batch->pop_front();
    Reporting(action);
  }
}

}  // namespace QuarnCore::SandrelClient
