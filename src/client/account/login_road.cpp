/*
 * Takes the player into the game server by one chain of callbacks at a time, and begins a failed
 * reconnect again. `Begin` issues a ticket and opens the line; `RequestEntry` sends the entry
 * under the ticket in force. Each failure meets in `Fail`, which voids the ticket, closes the line
 * and keeps the end for later. `Update` waits until the line is gone, then fires the event or
 * starts the next attempt. `wanted_` outlives single attempts, while `attempt_` marks the one that
 * runs.
 */
#include "client/account/login_road.h"

#include <utility>

#include "client/account/data_mgr.h"
#include "client/developer/hollen_debug_gui.h"
#include "client/events/event_manager.h"
#include "client/network/vq_net_manage.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "protocol/client/session.h"

namespace QuarnCore::Client {
namespace {

namespace Session = Tabrine::Core::Protocol::Client;
using Hollen3D::Debugger;
using Protocol::Response;
using SandrelClient::CloseReason;

// The first attempt is not a retry: after failures 1 to 6 another follows, and the seventh makes 7
// > 6 and ends the reconnect.
constexpr int32_t kMostRetries = 6;
constexpr float kSecondsBetween = 1;

VQNetManage& Net() {
  return VQNetManage::Instance();
}

using Params = EventManager::Params;

void TellDisconnected(const Any& payload) {
  Engine::Guarded([&] { EventManager::Fire(GameEvent::SYS_NOTWORK_DISCONNECTED, {payload}); });
}

}  // namespace

LoginRoad& LoginRoad::Instance() {
  return Engine::PerEngine<LoginRoad>();
}

// ---- Logins and entries ----

void LoginRoad::LogIn(int32_t sessionId, OnAnswered answered) {
  EndReconnect();
  Begin(sessionId, [this, answered](const Ref<IO::ISerializable>& answer) {
    // Counted down before the line is closed and the callback runs. `LineEnded` then finds nobody
    // waiting and does not take the closing for a failure, and an `Enter` from the callback counts
    // from zero.
    --awaited_;
    const auto response = As<Response>(answer);
    if (response && !response->IsSuccess()) Net().CloseLine();
    answered(answer);
  });
}

void LoginRoad::Enter(const Text& accountUUID, const Text& serverID, OnEntered entered) {
  // The entry belongs to the caller, so its failure must not count as one of the reconnect's.
  attempt_ = false;
  ++awaited_;
  RequestEntry(accountUUID, serverID, [this, entered](const Ref<Response>& response) {
    --awaited_;
    if (response->IsSuccess()) entered(response);
  });
}

void LoginRoad::QuickLogin(OnEntered entered) {
  EndReconnect();
  LogInAndEnter(std::move(entered));
}

void LoginRoad::Begin(int32_t sessionId, OnAnswered answered) {
  const AccountData& account = *DataMgr::Instance().AccountData();
  const auto handshake = New<Session::ClientEnterServerRequest>();
  handshake->c2s_accountUUID = account.Account;
  handshake->c2s_token = account.Token;
  handshake->c2s_debug = HollenDebugGUI::DEBUG_MODE;
  handshake->c2s_sessionId = sessionId;

  // An untold end is dropped, and the count is set rather than raised, because the new ticket
  // below voids whoever waited before.
  end_.reset();
  awaited_ = 1;
  const auto unlessVoid = [this, ticket = ++number_, answered](const Ref<IO::ISerializable>& answer) {
    // With ticket 5 given out, a `Fail` raises the number to 6, and a late answer for 5 stops here
    // without touching the newer state.
    if (ticket != number_) return;
    Net().server_connecting = false;
    answered(answer);
  };
  try {
    Net().OpenLine(account.ServerAddress.value_or(""), TimeoutMS, handshake, unlessVoid);
  } catch (const Exception& error) {  // of the address, or of its look-up without a network
    Debugger::LogError(error.Message());
    Fail(CloseReason::Error);
  }
}

void LoginRoad::LogInAndEnter(OnEntered entered) {
  // Held by the callback, so the entry names the account object read here even if `DataMgr` gives
  // out another by then.
  const Ref<AccountData> stored = DataMgr::Instance().AccountData();
  Begin(0, [this, stored, entered](const Ref<IO::ISerializable>& answer) {
    const auto login = As<Response>(answer);
    if (!Response::CheckSuccess(login)) {
      Debugger::Log("error connect");
      return Refuse(login);
    }
    // `awaited_` stays 1 from the login to the end of the entry, so a line lost between the two
    // still counts as a failure.
    RequestEntry(stored->Account, stored->ServerID, [this, entered](const Ref<Response>& response) {
      if (!response->IsSuccess()) return Refuse(response);
      Debugger::Log("Reconnect Success");
      --awaited_;
      entered(response);
    });
  });
}

void LoginRoad::RequestEntry(const Text& accountUUID, const Text& serverID, OnEntered answered) {
  const auto request = New<Session::ClientEnterGameRequest>();
  request->c2s_accountUUID = accountUUID;
  request->c2s_serverID = serverID;
  // Takes the number without raising it: an entry shares the ticket of the login before it and
  // becomes void together with it.
  Net().Request(request, [this, ticket = number_, answered](const auto& error, const Ref<IO::ISerializable>& answer) {
    if (ticket != number_) return;
    if (error) Debugger::LogError("ClientEnterGameRequest error" + error->Message());
    const auto response = As<Response>(answer);
    response ? answered(response) : Fail(Any(EventManager::defaultParam()));
  });
}

// ---- Ends ----

void LoginRoad::Refuse(const Ref<Response>& response) {
  // Clears `attempt_` before `Fail` reads it, so a refusal is not counted and no retry follows.
  EndReconnect();
  const auto payload = New<Params>();
  if (response) *payload = {{"code", response->s2c_code}, {"msg", response->s2c_msg.value_or("")}};
  Fail(Any(payload));
}

void LoginRoad::LineEnded(CloseReason reason) {
  if (awaited_ > 0) Fail(reason);
}

void LoginRoad::Leave() {
  EndReconnect();
  Fail(CloseReason::ClientClose);
}

void LoginRoad::Fail(CloseReason reason) {
  Fail(Any(New<Params>(Params{{"reason", Any(reason)}})));
}

void LoginRoad::Fail(Any payload) {
  // Read and cleared in one step, so a second `Fail` for the same attempt cannot count it twice.
  const bool ofAttempt = std::exchange(attempt_, false);
  if (ofAttempt && ++failures_ <= kMostRetries) Debugger::Log("尝试重连2");
  if (std::exchange(awaited_, 0) > 0) end_ = End{std::move(payload), ofAttempt};
  // Number and count change before the line is closed, so that whatever the closing calls finds a
  // void ticket and nobody waiting.
  ++number_;
  pause_ = Engine::Countdown(kSecondsBetween);
  Net().CloseLine();
}

void LoginRoad::Update() {
  // Advanced ahead of the early returns, so the second also runs while the old line is still
  // closing.
  const bool pausing = !pause_.AdvanceUnscaled();
  if (awaited_ > 0 || Net().HasLine()) return;
  if (end_) {
    // Taken out before the event is fired, since a handler may begin a new login at once.
    const End end = *std::exchange(end_, std::nullopt);
    if (!end.OfAttempt) EndReconnect();
    return TellDisconnected(end.Payload);
  }
  if (!wanted_) return;
  // The seventh failure is told twice: first as the end of its attempt, with `Reconnecting` still
  // true, then by a later `Update` here, with it false.
  if (failures_ > kMostRetries) {
    EndReconnect();
    Debugger::Log("重连结束");
    return TellDisconnected(EventManager::defaultParam());
  }
  if (pausing) return;
  if (failures_ > 0) Debugger::Log(" HollenHelper.WaitForSeconds ReConnect");
  // Set before the login begins, because `Begin` can fail at once and `Fail` must then count the
  // attempt.
  attempt_ = true;
  LogInAndEnter([this](const Ref<Response>& response) {
    Debugger::Log("msg is " + response->ToString());
    EndReconnect();
  });
}

// ---- Reconnecting ----

void LoginRoad::ReConnect() {
  Debugger::Log("重连中");
  if (attempt_) return;
  // A login under way, or a connector that is up and not silent, needs no reconnect, so an earlier
  // wish is dropped as well.
  if (awaited_ > 0 || (Net().IsConnectorUp() && !Net().Connector()->IsSilent())) {
    Debugger::Log("连接状态");
    return EndReconnect();
  }
  wanted_ = true;
  // Only a silent line or none is left here. Once it is gone, `Update` begins the attempt.
  Net().CloseLine();
}

void LoginRoad::SetReconnecting(bool reconnecting) {
  if (reconnecting) {
    wanted_ = true;
  } else {
    // A running attempt has to be given up with its line; otherwise only the wish goes, and an
    // open line stays.
    attempt_ ? Leave() : EndReconnect();
  }
}

void LoginRoad::EndReconnect() {
  wanted_ = attempt_ = false;
  failures_ = 0;
}

}  // namespace QuarnCore::Client
