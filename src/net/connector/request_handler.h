#pragma once

#include <functional>
#include <string>

#include "io/binary_message.h"
#include "io/serializable.h"
#include "net/transport/close_reason.h"

namespace QuarnCore::SandrelClient {

class GateConnector;

// Either an error or a response.
using ResponseCallback = std::function<void(const Ref<GateException>& error, const Ref<IO::ISerializable>& response)>;
using BinaryResponseCallback = std::function<void(const Ref<GateException>& error, const IO::BinaryMessage& response)>;

// A request that waits for its response. One of its two callbacks is set. An error that a callback raises goes to the
// connector's NetError.
class RequestHandler {
 public:
  RequestHandler() = default;
  RequestHandler(GateConnector& client, std::string route, uint32_t send_id, ResponseCallback callback,
                 BinaryResponseCallback callback_bin);

  std::string Route;  // the full name of the request's type, or a route number

  GateConnector& Client() const { return *client; }
  uint32_t SendID() const { return send_id; }
  bool IsBinary() const { return callback_bin != nullptr; }
  // By the time that the connector has counted.
  int64_t StartTimeMS() const { return start_time_ms; }
  // All that the connector had received by then.
  int64_t StartRecvBytes() const { return start_recv_bytes; }

  void Invoke(const Ref<IO::ISerializable>& response) const;
  void InvokeBin(const IO::BinaryMessage& response) const;
  void Invoke(const Ref<GateException>& error) const;
  bool CheckTimeout(int32_t timeout_ms, int64_t now_ms) const { return start_time_ms + timeout_ms < now_ms; }

 private:
  GateConnector* client = nullptr;
  uint32_t send_id = 0;
  ResponseCallback callback;
  BinaryResponseCallback callback_bin;
  int64_t start_time_ms = 0;
  int64_t start_recv_bytes = 0;
};

}  // namespace QuarnCore::SandrelClient
