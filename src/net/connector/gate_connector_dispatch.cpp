// What the connector does with received messages. All of this runs on the network thread.

#include "core/log/logger.h"
#include "net/connector/gate_connector.h"

namespace QuarnCore::SandrelClient {

using IO::BinaryMessage;
using IO::ISerializable;
using Sandrel::IRecvMessage;
using Sandrel::MessageType;

namespace {

// The decoded body of one message for several listeners. A failure is raised once.
class SharedBody {
 public:
  explicit SharedBody(IRecvMessage& msg) : msg_(msg) {}

  // Null when there is none, and after a failure.
  const Ref<ISerializable>& Read() {
    if (!std::exchange(tried_, true)) body_ = msg_.ReadBody();
    return body_;
  }

 private:
  IRecvMessage& msg_;
  bool tried_ = false;
  Ref<ISerializable> body_;
};

}  // namespace

void GateConnector::process_message(IRecvMessage& msg) {
  Reporting([&] {
    bool consumed = false;
    NetHandleMessageImmediately.Each([&](bool answer) { consumed = answer; }, msg);
    if (consumed) return;
    switch (msg.MsgType) {
      case MessageType::MSG_NOTIFY:
        return process_push(msg);
      case MessageType::MSG_RESPONSE_S2C:
        return process_response(msg);
      case MessageType::MSG_RPC_REQUEST_S2C:
        return process_request(msg);
      default:
        return;
    }
  });
}

void GateConnector::process_response(IRecvMessage& msg) {
  NetHandleResponseImmediately(msg);
  RequestHandler request;
  if (!response_map.TryTake(msg.MsgSendID, request)) {
    log->WarnFormat("Ignore response message : {0}", msg.MsgSendID);
    return;
  }
  try {
    if (request.IsBinary()) {
      BinaryMessage body = msg.ReadBodyBinary();
      QueueTask([request = std::move(request), body = std::move(body)] { request.InvokeBin(body); });
    } else {
      Ref<ISerializable> body = msg.ReadBody();
      if (!body) throw Exception("Deserialize response error : " + msg.ToString());
      addLastResponse(body);
      QueueTask([request = std::move(request), body = std::move(body)] { request.Invoke(body); });
    }
  } catch (...) {
    const auto cause = std::current_exception();
    onError(cause);  // first: the callback may run at once
    auto error = New<GateException>(MessageOf(cause), cause);
    QueueTask([request = std::move(request), error = std::move(error)] { request.Invoke(error); });
  }
}

void GateConnector::addLastResponse(const Ref<ISerializable>& body) {
  NetHandleBodyImmediately(body);
  if (body) last_response.Put(body);
}

void GateConnector::process_push(IRecvMessage& msg) {
  const auto listeners = push_handler.Of({msg.MsgRoute});
  if (listeners->Count() == 0) NetHandleNoListeningPush(msg);

  SharedBody body(msg);
  for (const Ref<PushHandler>& listener : *listeners) {
    Reporting([&] {  // after a failure the other listeners still get theirs
      if (listener->IsBinary()) {
        QueueTask([listener, bytes = msg.ReadBodyBinary()] { listener->InvokeBin(bytes); });
      } else if (const Ref<ISerializable>& message = body.Read()) {
        addLastResponse(message);
        QueueTask([listener, message] { listener->Invoke(message); });
      }
    });
  }
}

void GateConnector::process_request(IRecvMessage& msg) {
  const uint32_t send_id = msg.MsgSendID;
  const auto handlers = New<AutoReleaseList<Ref<RpcRequestHandler>>>(rpc_request_handler.All());

  SharedBody body(msg);
  Ref<ISerializable> message;
  BinaryMessage bytes;
  for (const Ref<RpcRequestHandler>& handler : **handlers) {
    Reporting([&] {  // after a failure handlers of the other kind may still take the call
      if (handler->IsBinary()) {
        bytes = msg.ReadBodyBinary();
      } else if (!message && (message = body.Read())) {
        addLastResponse(message);
      }
    });
  }
  QueueTask([handlers, message, bytes, send_id] {
    for (const Ref<RpcRequestHandler>& handler : **handlers) {
      if (handler->IsBinary() ? handler->InvokeBin(bytes, send_id) : message && handler->Invoke(message, send_id))
        return;
    }
  });
}

}  // namespace QuarnCore::SandrelClient
