#include "net/connector/rpc_request_handler.h"

#include "net/connector/gate_connector.h"

namespace QuarnCore::SandrelClient {
RpcRequestHandler::RpcRequestHandler(WeakRef<GateConnector> client, RpcCallback cb, BinaryRpcCallback cbb)
    : ListenerCallbacks(std::move(cb), std::move(cbb)), client(std::move(client)) {}

template <class Response>
auto RpcRequestHandler::ReplyTo(uint32_t send_id) const {
  return [client = client, send_id](const Response& response) {
    if (const auto connector = client.lock()) {
      connector->send(response, Sandrel::MessageType::MSG_RPC_RESPONSE_C2S, send_id);
    }
  };
}

template <class Call>
bool RpcRequestHandler::Guard(Call call) const {
  bool taken = false;
  GateConnector::Reporting(client, [&] {
    const auto callbacks = Hold();
    taken = callbacks && call(*callbacks);
  });
  return taken;
}

bool RpcRequestHandler::Invoke(const Ref<IO::ISerializable>& request, uint32_t send_id) const {
  return Guard([&](auto& callbacks) { return callbacks.typed(request, ReplyTo<Ref<IO::ISerializable>>(send_id)); });
}

bool RpcRequestHandler::InvokeBin(const IO::BinaryMessage& request, uint32_t send_id) const {
  return Guard([&](auto& callbacks) { return callbacks.binary(request, ReplyTo<IO::BinaryMessage>(send_id)); });
}

void RpcRequestHandler::Clear() {
  if (GateConnector* connector = Client()) connector->rpc_request_handler.Remove(shared_from_this());
}

void RpcHandlers::Add(const Ref<RpcRequestHandler>& handler) {
  std::lock_guard guard(lock_);
  list_.Add(handler);
}

void RpcHandlers::Remove(const Ref<RpcRequestHandler>& handler) {
  std::lock_guard guard(lock_);
  list_.Remove(handler);
}

AutoReleaseList<Ref<RpcRequestHandler>> RpcHandlers::All() const {
  auto handlers = CollectionObjectPool<Ref<RpcRequestHandler>>::AllocList();
  std::lock_guard guard(lock_);
  handlers->AddRange(list_);
  return handlers;
}

void RpcHandlers::Clear() {
  ArrayList<Ref<RpcRequestHandler>> dropped;
  std::lock_guard guard(lock_);
  std::swap(dropped, list_);
}

}  // namespace QuarnCore::SandrelClient
