#include "net/connector/push_handler.h"

#include "net/connector/gate_connector.h"

namespace QuarnCore::SandrelClient {

PushHandler::PushHandler(WeakRef<GateConnector> client, int32_t route, PushCallback cb, BinaryPushCallback cbb,
                         bool recursion, bool once)
    : ListenerCallbacks(std::move(cb), std::move(cbb)),
      IsRecursion(recursion),
      client(std::move(client)),
      route(route),
      once_(once) {}

template <class Call>
void PushHandler::Guard(Call call) {
  GateConnector::Reporting(client, [&] {
    if (const auto callbacks = once_ ? Take() : Hold()) call(*callbacks);
  });
}

void PushHandler::Invoke(const Ref<IO::ISerializable>& message) {
  Guard([&](auto& callbacks) { callbacks.typed(message); });
}

void PushHandler::InvokeBin(const IO::BinaryMessage& message) {
  Guard([&](auto& callbacks) { callbacks.binary(message); });
}

void PushHandler::Clear() {
  Dispose();
  if (GateConnector* connector = Client()) connector->push_handler.Remove(shared_from_this());
}

}  // namespace QuarnCore::SandrelClient
