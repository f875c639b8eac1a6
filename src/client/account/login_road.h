#pragma once

#include <functional>
#include <optional>

#include "core/values.h"
#include "engine/frame/frame_time.h"
#include "net/transport/close_reason.h"
#include "reflection/any.h"

namespace QuarnCore::IO {
struct ISerializable;
}
namespace QuarnCore::Protocol {
struct Response;
}

namespace QuarnCore::Client {

// The way into the game server. The player is out, or something is under way (a login, an entry, or both in a row), or
// there is a line whose server answers.
//
// What is under way ends once: with its callback, or with "EVENT_SYS_NOTWORK_DISCONNECTED", which means out. There is
// no line any more then, nobody waits, and every call starts anew. The event comes from `Update`, never from inside a
// call. A new login takes the place of all that came before it, and of that nobody hears any more.
//
// Reconnecting is a wish of its own: while it is on, a player who is out is logged in again. Only the failed attempts
// of a reconnect are told with `Reconnecting` true. Any other end ends the wish, too.
//
// Main thread only; it lasts as long as the engine.
class LoginRoad {
 public:
  using OnAnswered = std::function<void(const Ref<IO::ISerializable>& answer)>;
  using OnEntered = std::function<void(const Ref<Protocol::Response>& response)>;

  static LoginRoad& Instance();

  // For the connect, and then for each request on its line.
  int32_t TimeoutMS = 15000;

  // Connects to the stored server with the stored account. The callback gets the server's answer, good or bad; a
  // refusal has closed the line by then.
  void LogIn(int32_t sessionId, OnAnswered answered);
  // On the line that there is, which a refusal leaves open. It calls nobody, and shows at the end of the request.
  void Enter(const Text& accountUUID, const Text& serverID, OnEntered entered);
  // Both, with what is stored. A refusal of either is told by the event, with its "code" and "msg".
  void QuickLogin(OnEntered entered);

  // ---- Reconnecting: a quick login, and up to six more, each a second after the last one has failed ----

  // Does nothing while something is under way, or while the server answers. A refusal ends it.
  void ReConnect();
  bool Reconnecting() const { return wanted_; }
  // Off ends a reconnect with its attempt; on begins one as soon as there is no line.
  void SetReconnecting(bool reconnecting);

  // ---- For the socket manager ----

  // Tells the end that is still to be told, or begins the attempt that is due.
  void Update();
  void Leave();
  // That of the last one.
  void LineEnded(SandrelClient::CloseReason reason);
  // Closes the line and forgets who waits. It is told only if something was under way; a reconnect goes on.
  void Fail(SandrelClient::CloseReason reason);

 private:
  // An end that is still to be told. The payload is its own, since the bus uses its shared ones again.
  struct End {
    Any Payload;
    bool OfAttempt;
  };

  void Begin(int32_t sessionId, OnAnswered answered);
  void LogInAndEnter(OnEntered entered);
  void RequestEntry(const Text& accountUUID, const Text& serverID, OnEntered answered);
  void Refuse(const Ref<Protocol::Response>& response);
  void Fail(Any payload);
  void EndReconnect();

  int32_t number_ = 0;   // who waits took it as his ticket, which is void once it has changed
  int32_t awaited_ = 0;  // callbacks
  std::optional<End> end_;

  bool wanted_ = false;   // a reconnect
  bool attempt_ = false;  // what is under way is the reconnect's, not a script's
  int32_t failures_ = 0;
  Engine::Countdown pause_{0};
};

}  // namespace QuarnCore::Client
