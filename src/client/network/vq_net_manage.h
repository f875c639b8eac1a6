#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/event.h"
#include "core/threading/message_queue.h"
#include "engine/frame/frame_time.h"
#include "net/connector/dovrant_client.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

using SandrelClient::CloseReason;
using SandrelClient::GateException;
class IOrvelNetObserver;

// The socket manager: it owns the client of the game server, pumps it, and is the door for requests and pushes. What
// happens to the connection is told to its observers first, and then changes its own flags. Main thread only; it lasts
// as long as the engine.
class VQNetManage {
 public:
  using NetworkClient = Tabrine::Client::Core::DovrantClient;
  static constexpr int32_t WAIT_TIME = 15;

  enum class SocketType : int32_t { GateSocket = 0, GameSocket = 1 };
  enum class NetWorkState : int32_t { CONNECTED = 0, DISCONNECTED = 1, ERROR = 2 };

  struct NetEventData {
    SocketType Type = SocketType::GameSocket;
    NetWorkState State = NetWorkState::CONNECTED;
    CloseReason Reason = CloseReason::Unknown;
    Text errStr = std::nullopt;
  };

  // Options that go with a typed request, to all three of its phases.
  struct PackExtData : Object {
    PackExtData(bool waiting, bool showError, std::function<void()> timeoutCb = nullptr)
        : IsWaiting(waiting), IsShowError(showError), TimeOutCb(std::move(timeoutCb)) {}

    bool IsWaiting;
    bool IsShowError;
    std::function<void()> TimeOutCb;

    QUARN_DESCRIBED(PackExtData);
  };

  // Its first use builds the client.
  static VQNetManage& Instance();

  // Closes the client that there is, and builds another. Observers and the handlers of the three phases are dropped.
  void InitNetWork();
  void Update(float deltaTime);

  const Ref<NetworkClient>& NetClient() const { return client_; }
  bool IsNet() const { return client_ != nullptr; }
  // Whoever calls it holds the client: a callback inside the call may put another in its place. Without a client this,
  // and all that sends or listens except `Notify`, fails with "NetClient == null".
  Ref<SandrelClient::GateConnector> Connector() const;

  // ---- Traffic. The binary road raises none of the phases ----

  void RequestBinary(const IO::BinaryMessage& data, SandrelClient::BinaryResponseCallback callback) const;
  void NotifyBinary(const IO::BinaryMessage& data) const { Connector()->NotifyBinary(data); }
  void ListenBinary(int32_t route, SandrelClient::BinaryPushCallback callback) const;
  void Request(const Ref<IO::ISerializable>& req, SandrelClient::ResponseCallback callback,
               const Any& option = {}) const;
  // Also to the type's subtypes.
  Ref<SandrelClient::PushHandler> Listen(const Type& type, SandrelClient::PushCallback callback) const;
  void Notify(const Ref<IO::ISerializable>& req) const;
  // Leaves the server, also one that has not answered yet, and calls a reconnect off.
  void Disconnect();

  // The phases of a typed request, with its class's name and its option. No answer holds a request back. The last has
  // the response's code and text, or -1 and the error; a failed response without a text gets that of the scripts' table
  // "MessageCodeAttribute".
  AskEvent<bool, std::string, Any> OnBeforeRequest;
  Event<std::string, Any> OnRequestStart;
  Event<std::string, int32_t, Text, Ref<GateException>, Any> OnRequestEnd;
  // Empty while the scripts have none.
  std::string GetDefaultError();

  // ---- The connection ----

  // For `LoginRoad`. It begins a line, in the place of the one that there is. An address that is malformed or cannot be
  // looked up is an error.
  void OpenLine(const std::string& address, int32_t timeoutMS, const Ref<IO::ISerializable>& login,
                const SandrelClient::ConnectCallback& answered);
  void CloseLine();
  // Until the observers have been told of its end.
  bool HasLine() const { return lines_ > 0; }

  // A login waits for its answer.
  bool server_connecting = false;

  // The game socket is connected from the server's answer to the end of the line, at this moment. The gate's flag
  // changes in the pump, after the observers are told.
  bool IsGateSocketConnected() const { return mGateServerConnected; }
  bool IsGameSocketConnected() const { return client_ && Connector()->IsHandshake(); }
  // Nothing in the client reports an entry.
  bool IsGameEntered() const { return false; }
  // Also before the server has answered.
  bool IsConnectorUp() const { return client_ && Connector()->IsConnected(); }
  // 0 not at all, 1 by mobile data, 2 by a local network.
  static int32_t IsReachable();

  // Those of the gate socket are kept, and never told anything.
  void AttachObserverGate(const Ref<IOrvelNetObserver>& ob) { Attach(mObserversGate, ob); }
  void DetachObserverGate(const Ref<IOrvelNetObserver>& ob) { std::erase(mObserversGate, ob); }
  void AttachObserverGame(const Ref<IOrvelNetObserver>& ob) { Attach(mObserversGame, ob); }
  void DetachObserverGame(const Ref<IOrvelNetObserver>& ob) { std::erase(mObserversGame, ob); }

 private:
  using Observers = std::vector<Ref<IOrvelNetObserver>>;

  static void Attach(Observers& observers, const Ref<IOrvelNetObserver>& ob);
  void Clear();
  void FollowRequests();
  void FollowConnection();
  void RequestEnd(const std::string& route, const Ref<GateException>& excep, const Ref<IO::ISerializable>& answer,
                  const Any& option);
  void OnDisconnected(CloseReason reason, const Text& message);
  void OnNetStateChanged(const NetEventData& state);

  bool built_ = false;
  Observers mObserversGate;
  Observers mObserversGame;
  bool mGateServerConnected = false;
  Engine::FrameMS frameMS_;
  int32_t lines_ = 0;  // only the end of the last one is news
  Text mDefaultError;
  MessageQueue<NetEventData> mNetStateQueue;
  Ref<NetworkClient> client_;  // its thread uses the queue
  std::vector<Subscription> subscriptions_;
};

QUARN_DESCRIBED_ENUM(VQNetManage::SocketType);
QUARN_DESCRIBED_ENUM(VQNetManage::NetWorkState);

class IOrvelNetObserver {
 public:
  virtual ~IOrvelNetObserver() = default;
  // An error is logged, and the others are still told.
  virtual void OnNetStateChanged(const VQNetManage::NetEventData& data) = 0;
};

}  // namespace QuarnCore::Client

namespace QuarnCore::SandrelClient {
QUARN_DESCRIBED_ENUM(CloseReason);
}
