#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "core/log/logger.h"
#include "net/messages.h"
#include "servers/game_server.h"
#include "support/core/log_recorder.h"

// Lines that any thread may add.
class SharedLines {
 public:
  void Add(std::string line);
  std::vector<std::string> Take();
  size_t Count() const;

 private:
  mutable std::mutex lock_;
  std::vector<std::string> lines_;
};

// A server, and what happened on the client's main thread in the order it happened. The client is the test's last
// member, so that it ends before all that its callbacks use.
class NetTest : public testing::Test {
 protected:
  using GameServer = Support::GameServer;
  using Lines = std::vector<std::string>;

  // One frame of the client.
  virtual void Pump() = 0;
  // Pumps until the condition holds; false after half a minute.
  bool PumpUntil(const std::function<bool()>& condition);
  bool PumpUntilEvents(size_t count);

  LogRecorder log;
  GameServer server{Game::Codec()};
  Lines events;
  SharedLines errors;
};
