#pragma once

#include <functional>
#include <string>

#include "net/connector/dovrant_client.h"

// A short visit to a game server: logs in, enters the game, stays for a few heartbeats and leaves. What happens is
// logged as it goes.
class Visit {
 public:
  // `over` is called once, when the connection has ended. It is told whether the server had let the client in.
  Visit(std::string address, std::function<void(bool entered)> over);

  // Takes the time since the previous frame.
  void Update(float seconds) { client_.Update(static_cast<int32_t>(seconds * 1000)); }

 private:
  void EnterServer(const std::string& address);
  void EnterGame();
  void Stay();

  const QuarnCore::Ref<QuarnCore::Log::Logger> log_;
  const std::function<void(bool entered)> over_;
  bool entered_ = false;
  Tabrine::Client::Core::DovrantClient client_;
};
