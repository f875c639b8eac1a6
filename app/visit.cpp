/*
 * Makes one visit as a chain of callbacks: enter the server, enter the game, stay, disconnect.
 * Update passes the frame's time to the client, and the first step is queued there instead of
 * running in the constructor. A refusal at either step disconnects, and the disconnect handler
 * then reports the result through over_.
 */
#include "visit.h"

#include "core/log/logger.h"
#include "protocol/client/session.h"
#include "protocol/serializer.h"

using namespace QuarnCore;
using namespace Tabrine::Core::Protocol::Client;
using QuarnCore::Protocol::Response;
using SandrelClient::CloseReason;

namespace {

constexpr const char* kAccount = "visitor";
constexpr int32_t kTimeoutMS = 15000;
constexpr int32_t kStayMS = 3000;

}  // namespace

// The callbacks hold `this`, so a visit must stay at its address. client_ is declared last and
// therefore destroyed first, while the logger and over_ that its callbacks use still exist.
Visit::Visit(std::string address, std::function<void(bool entered)> over)
    : log_(Log::LoggerFactory::GetLogger("Visit")), over_(std::move(over)), client_(New<Tabrine::Core::Serializer>()) {
  client_.Connector().OnDisconnected.Subscribe([this](CloseReason reason, const Text& message) {
    log_->InfoFormat("Disconnected: {0} {1}", NameOf(reason), message);
    over_(entered_);
  });
  // From the first frame on, so that `over` finds a complete visit.
  client_.QueueTask([this, address = std::move(address)] { EnterServer(address); });
}

void Visit::EnterServer(const std::string& address) {
  log_->Info("Connecting to " + address);
  auto login = New<ClientEnterServerRequest>();
  login->c2s_accountUUID = kAccount;
  const auto answered = [this](const Ref<IO::ISerializable>& token) {
    const auto response = As<Response>(token);
    log_->InfoFormat("Connected: {0}", response);
    // The cast to void gives both branches of the conditional the same type.
    Response::CheckSuccess(response) ? EnterGame() : void(client_.Connector().Disconnect());
  };
  try {
    client_.Connector().Connect(address, kTimeoutMS, login, answered);
  } catch (const std::exception& error) {
    log_->Error(error.what(), error);
    // This path reports for itself when Connect throws. It passes false, as entered_ is set only
    // after the game's answer.
    over_(entered_);
  }
}

void Visit::EnterGame() {
  auto request = New<ClientEnterGameRequest>();
  request->c2s_accountUUID = kAccount;
  request->c2s_serverID = "1";
  client_.Connector().Request<ClientEnterGameResponse>(request, [this](auto& error, auto& response) {
    if (error) {
      log_->Error("No answer: " + error->Message());
    } else {
      log_->InfoFormat("Answered: {0}", response);
    }
    // Set before the branch, because the disconnect that follows, at once or after the stay, hands
    // this value to over_.
    entered_ = Response::CheckSuccess(response);
    entered_ ? Stay() : void(client_.Connector().Disconnect());
  });
}

void Visit::Stay() {
  // One line a second against a stay of 3000 ms makes about three lines.
  client_.AddTimePeriodicMS(1000, [this](auto&) {
    auto& connector = client_.Connector();
    log_->InfoFormat("In the game: ping {0} ms, {1} bytes sent, {2} received", connector.CurrentPing(),
                     connector.TotalSentBytes(), connector.TotalRecvBytes());
  });
  client_.AddTimeDelayMS(kStayMS, [this](auto&) { client_.Connector().Disconnect(); });
}
