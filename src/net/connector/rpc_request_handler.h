#pragma once

#include <functional>

#include "core/collections/array_list.h"
#include "core/pools/collection_pool.h"
#include "io/binary_message.h"
#include "io/serializable.h"
#include "net/dispatch/listener_callbacks.h"

namespace QuarnCore::SandrelClient {

class GateConnector;

// Sends a response to the call. It may be kept and called later; after the connector's end it does nothing.
using RpcReply = std::function<void(const Ref<IO::ISerializable>& response)>;
using BinaryRpcReply = std::function<void(const IO::BinaryMessage& response)>;
// True: the call is taken, and no other handler is asked.
using RpcCallback = std::function<bool(const Ref<IO::ISerializable>& request, const RpcReply& reply)>;
using BinaryRpcCallback = std::function<bool(const IO::BinaryMessage& request, const BinaryRpcReply& reply)>;

// A handler of the calls that the server makes. It may outlive its connector.
class RpcRequestHandler : public Net::ListenerCallbacks<RpcCallback, BinaryRpcCallback>,
                          public std::enable_shared_from_this<RpcRequestHandler> {
 public:
  RpcRequestHandler(WeakRef<GateConnector> client, RpcCallback cb, BinaryRpcCallback cbb);

  // Null once the connector is gone.
  GateConnector* Client() const { return client.lock().get(); }

  // False when it is disarmed, or fails; the error goes to the connector's NetError.
  bool Invoke(const Ref<IO::ISerializable>& request, uint32_t send_id) const;
  bool InvokeBin(const IO::BinaryMessage& request, uint32_t send_id) const;

  // Unfiles it; it stays armed.
  void Clear();

 private:
  template <class Call>
  bool Guard(Call call) const;
  // Sends one response to the call with that send id.
  template <class Response>
  auto ReplyTo(uint32_t send_id) const;

  const WeakRef<GateConnector> client;
};

// The handlers in the order of filing. Any thread.
class RpcHandlers {
 public:
  void Add(const Ref<RpcRequestHandler>& handler);
  void Remove(const Ref<RpcRequestHandler>& handler);
  AutoReleaseList<Ref<RpcRequestHandler>> All() const;
  void Clear();

 private:
  mutable std::mutex lock_;
  ArrayList<Ref<RpcRequestHandler>> list_;
};

}  // namespace QuarnCore::SandrelClient
