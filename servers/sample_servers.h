#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <string>

#include "servers/child_process.h"
#include "servers/game_server.h"
#include "servers/http_server.h"

namespace Support {

// Where the build has packed the sample game.
std::string SampleFolder();

// All that the sample game talks to, on free ports of this machine: one web service for updates and accounts, and a
// game server with one role.
class SampleServers {
 public:
  SampleServers();

  // The client with the sample game, these servers and a fixed clock.
  ChildProcess::Command ClientCommand(const std::string& home) const;

  // ---- Bad days ----

  // Sees each answer to a download of the update, and may spoil it.
  using Spoiler = std::function<void(const HttpServer::Request&, HttpServer::Reply&)>;
  void OnDownload(Spoiler spoiler);
  std::atomic<bool> RefusesEntry{false};
  // When the next result is reported, the game server throws the player out instead of answering.
  std::atomic<bool> KicksAtResult{false};
  // Or it cuts the line, and so many later ones.
  void GoAwayAtResult(int laterLines) { laterLines_ = laterLines, goesAway_ = true; }

  // ---- What they have seen ----

  int Victories() const { return victories_; }

 private:
  void ServeUpdates();
  void ServeGame();
  void PushRole();

  std::mutex spoilerLock_;
  Spoiler spoiler_;
  std::atomic<bool> goesAway_{false};
  std::atomic<int> laterLines_{0}, linesToCut_{0}, victories_{0};
  // Last, since their threads use the rest.
  GameServer game_;
  HttpServer web_;
};

}  // namespace Support
