#pragma once

#include <functional>

#include "core/values.h"
#include "engine/frame/frame_time.h"
#include "net/transport/close_reason.h"

namespace QuarnCore::IO {
struct ISerializable;
}
namespace QuarnCore::Protocol {
struct Response;
}

namespace QuarnCore::Client {

// The way into the game server, with what is under way on it: a login, an entry, or a reconnect, which repeats both. A
// new login takes the place of all that came before it, and of that nobody hears any more. Everything else ends once:
// with its callback, or with "EVENT_SYS_NOTWORK_DISCONNECTED". Main thread only; it lasts as long as the engine.
class LoginRoad {
 public:
  using OnAnswered = std::function<void(const Ref<IO::ISerializable>& answer)>;
  using OnEntered = std::function<void(const Ref<Protocol::Response>& response)>;

  static LoginRoad& Instance();

  // For the connect, and then for each request on its line.
  int32_t TimeoutMS = 15000;

  // Connects to the stored server with the stored account. The callback gets the server's answer, good or bad.
  void LogIn(int32_t sessionId, OnAnswered answered);
  // On the line that there is. A refusal calls nobody: it shows at the end of the request.
  void Enter(const Text& accountUUID, const Text& serverID, OnEntered entered);
  // Both, with what is stored. A refusal of either ends it like a lost line.
  void QuickLogin(OnEntered entered);

  // ---- Reconnecting: a quick login, and up to six more, each a second after the last one has failed ----

  // Does nothing while there is a line, or a login or a reconnect is under way. A refusal ends it at once.
  void ReConnect();
  // Counts a failed attempt: the next one follows, or the reconnect ends.
  void TryReConnect();
  void EndReconnect();
  bool Reconnecting() const { return reconnect_ != Reconnect::Off; }
  // Off ends a reconnect and its line; on lets the next lost line begin one.
  void SetReconnecting(bool reconnecting);

  // ---- For the socket manager ----

  void Update();
  // That of the last login.
  void LineEnded(SandrelClient::CloseReason reason);

 private:
  enum class Reconnect { Off, Wanted, Trying, Pausing };

  void LogInAndEnter(OnEntered entered);
  void Fail();

  Reconnect reconnect_ = Reconnect::Off;
  int32_t failures_ = 0;
  Engine::Countdown pause_{0};
};

}  // namespace QuarnCore::Client
