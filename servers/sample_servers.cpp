/*
 * Plays every server that the sample game talks to, on this machine. The constructor registers the
 * handlers: the web server gives update lists, packages and accounts, and the game server answers
 * login, entry, fight seed and fight result. ClientCommand hands a client the web address alone,
 * and the account service's server list leads it on to the game server. Handlers read flags that
 * the owner may set at any time, hence the atomics and the spoiler's lock.
 */
#include "servers/sample_servers.h"

#include "core/text/text_utils.h"
#include "io/files/cfiles.h"
#include "protocol/client/battle.h"
#include "protocol/client/fight.h"
#include "protocol/client/role.h"
#include "protocol/client/session.h"
#include "protocol/data/role.h"
#include "protocol/serializer.h"
#include "servers/account_service.h"

namespace Support {

using namespace QuarnCore;
using namespace Tabrine::Core::Protocol::Client;
using Request = HttpServer::Request;
using Reply = HttpServer::Reply;

namespace {

constexpr const char* kSigningKey = "only-for-the-sample";
// Handed out for each fight, and a result must bring it back.
constexpr const char* kTicket = "fight-1";
constexpr int kWin = 1;
// Coins are computed, not stored: after two victories, 300 + 120 * 2 = 540.
constexpr int kFirstCoins = 300, kCoinsAVictory = 120;

// Empty when there is no such download.
std::string Download(const std::string& name) {
  // An empty file looks the same to callers as a missing one.
  const std::string file = SampleFolder() + "/downloads/" + name;
  if (!IO::CFiles::FileExists(file)) return "";
  const auto bytes = IO::CFiles::ReadAllBytes(file);
  return {bytes->begin(), bytes->end()};
}

}  // namespace

std::string SampleFolder() {
  return SAMPLE_FOLDER;
}

SampleServers::SampleServers() : game_(New<Tabrine::Core::Serializer>()) {
  ServeUpdates();
  // The server list needs the port of `game_`, which is known since members are constructed before
  // this body.
  AccountService::Serve(web_, kSigningKey, AccountService::ServerList("Greenvale", game_.Address()));
  ServeGame();
}

ChildProcess::Command SampleServers::ClientCommand(const std::string& home) const {
  ChildProcess::Command command;
  command.Arguments = {CLIENT_PROGRAM, "--game", SampleFolder() + "/game", "--home", home, "--service", web_.Url(),
                       "--frame-ms",   "40"};
  // The same key as the account service was given in the constructor.
  command.Environment = {std::string("TABRINE_SIGNING_KEY=") + kSigningKey, "no_proxy=127.0.0.1"};
  return command;
}

void SampleServers::OnDownload(Spoiler spoiler) {
  // Waits for a spoiler that is running, so a spoiler must not call OnDownload itself.
  const std::lock_guard guard(spoilerLock_);
  spoiler_ = std::move(spoiler);
}

// "/updates/1.0" lists the packages that a client of that version lacks.
void SampleServers::ServeUpdates() {
  web_.Handle("/updates/", [this](const Request& request) {
    // The port differs from run to run, so the stored list says SERVICE where the web address
    // belongs. Without a list the client is told "[]".
    const std::string packages = Download(IO::CFiles::FileName(request.path) + ".json");
    return Reply::Ok(packages.empty() ? "[]" : CUtils::ReplaceAll(packages, "SERVICE", web_.Url()));
  });
  web_.Handle("/downloads/", [this](const Request& request) {
    const std::string package = Download(IO::CFiles::FileName(request.path));
    Reply reply = package.empty() ? Reply::Status(404) : Reply::Ranged(request, package);
    // Taken after the file is read, so only the spoiler's calls wait for each other. It sees the
    // 404 replies too.
    const std::lock_guard guard(spoilerLock_);
    if (spoiler_) spoiler_(request, reply);
    return reply;
  });
}

void SampleServers::ServeGame() {
  using Message = GameServer::Message;
  game_.OnLogin([this](const Message& message) {
    // Both steps belong to the `if`. With 2 lines to cut, the next two logins are cut and the
    // third stays.
    if (linesToCut_ > 0) --linesToCut_, game_.Cut();
    const auto login = As<ClientEnterServerRequest>(message);
    const auto answer = New<ClientEnterServerResponse>();
    if (login->c2s_token != AccountService::TokenOf(login->c2s_accountUUID.value_or(""))) {
      answer->s2c_code = ConnectorResponse::CODE_TOKEN_ERROR;
    }
    return answer;
  });
  game_.OnRequest(TypeOf<ClientEnterGameRequest>(), [this](const Message&) {
    const auto answer = New<ClientEnterGameResponse>();
    if (RefusesEntry) answer->s2c_code = ClientEnterGameResponse::CODE_ROLE_SUSPEND;
    // The role is pushed before the answer is returned.
    if (!RefusesEntry) PushRole();
    return answer;
  });
  game_.OnRequest(TypeOf<ClientFightRandomSeedRequest>(), [](const Message&) {
    const auto answer = New<ClientFightRandomSeedResponse>();
    answer->RandomUuid = kTicket;
    return answer;
  });
  game_.OnRequest(TypeOf<ClientFightResultRequest>(), [this](const Message& message) -> Message {
    // The exchange uses the flag up, so one report is hit and its result isn't counted. With both
    // flags set, the kick comes first and the cut waits for the next report.
    if (KicksAtResult.exchange(false)) {
      game_.Kick("another device");
      return nullptr;
    }
    if (goesAway_.exchange(false)) {
      // Set before the cut, so that a client which reconnects at once already meets the new count.
      linesToCut_ = laterLines_.load();
      game_.Cut();
      return nullptr;
    }
    const auto report = As<ClientFightResultRequest>(message);
    const auto answer = New<ClientFightResultResponse>();
    if (report->RandomUuid != kTicket || !report->ResultInfo) {
      answer->s2c_code = FightResponse::CODE_FIGHT_RESULT_DATA_ERR;
    } else if (report->ResultInfo->Result == kWin) {
      // A lost fight skips this and still gets an answer without an error code.
      ++victories_;
      PushRole();
    }
    return answer;
  });
}

void SampleServers::PushRole() {
  const auto notify = New<ClientRoleDataNotify>();
  notify->s2c_role = New<Tabrine::Core::Data::ClientRoleData>();
  notify->s2c_role->Name = "Wanderer";
  notify->s2c_role->Level = 7;
  notify->s2c_role->Coin = kFirstCoins + kCoinsAVictory * victories_;
  game_.Push(notify);
}

}  // namespace Support
