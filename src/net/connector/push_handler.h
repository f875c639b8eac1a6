#pragma once

#include <functional>

#include "io/binary_message.h"
#include "io/registry/type_codec.h"
#include "net/dispatch/listener_callbacks.h"

namespace QuarnCore::SandrelClient {

class GateConnector;

using PushCallback = std::function<void(const Ref<IO::ISerializable>& message)>;
using BinaryPushCallback = std::function<void(const IO::BinaryMessage& message)>;

// A listener to the pushes of one route. It may outlive its connector.
class PushHandler : public Net::ListenerCallbacks<PushCallback, BinaryPushCallback>,
                    public std::enable_shared_from_this<PushHandler> {
 public:
  // With `once` the first delivery disarms it.
  PushHandler(WeakRef<GateConnector> client, int32_t route, PushCallback cb, BinaryPushCallback cbb, bool recursion,
              bool once = false);

  // Whether it is filed for the subtypes of its route's message type too.
  const bool IsRecursion;

  // Null once the connector is gone.
  GateConnector* Client() const { return client.lock().get(); }
  int32_t Route() const { return route; }

  // Unless it is disarmed. An error of the callback goes to the connector's NetError.
  void Invoke(const Ref<IO::ISerializable>& message);
  void InvokeBin(const IO::BinaryMessage& message);

  // Disarms and unfiles it.
  void Clear();

 private:
  template <class Call>
  void Guard(Call call);

  const WeakRef<GateConnector> client;
  const int32_t route;
  const bool once_;
};

}  // namespace QuarnCore::SandrelClient
