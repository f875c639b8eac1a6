/*
 * Declares messages for measuring latency and for reporting text, load and errors. A Ping stamps
 * itself when made, and the Pong built from it carries that stamp back, so no table of open pings
 * is needed.
 */
#pragma once

#include "zone/data/messages/message.h"

namespace QuarnCore::GameData::Zone {

// The payloads of both travel compressed.
struct Ping : Action, SystemMessage {
  int64_t DayOfMS;  // the monotonic clock when it was made
  Text provider;
  Ref<Array<uint8_t>> input;

  Ping();
  QUARN_STREAMED(Ping);
};

struct Pong : Event, SystemMessage {
  int64_t ClientTimeDayOfMS = 0;
  Text output;

  Pong() = default;
  // Copies the stamp unchanged and leaves output unset. If a ping was made at 5000 and its pong
  // arrives at 5080 on the same clock, the round trip took 80 ms. The stamp means nothing against
  // another machine's clock.
  explicit Pong(const Ping& ping) : ClientTimeDayOfMS(ping.DayOfMS) {}
  QUARN_STREAMED(Pong);
};

struct TestMessageBox : Event, SystemMessage {
  Text msg;

  TestMessageBox() = default;
  explicit TestMessageBox(Text text) : msg(std::move(text)) {}
  QUARN_STREAMED(TestMessageBox);
};

struct ServerStatusB2C : Event, SystemMessage {
  int32_t ActiveVornCount = 0;
  int32_t ActiveInstanceZoneCount = 0;
  int32_t AllocVornCount = 0;
  int32_t AllocInstanceZoneCount = 0;

  void Update(int32_t activeObjectCount, int32_t activeZoneCount, int32_t allocObjectCount, int32_t allocZoneCount);
  QUARN_STREAMED(ServerStatusB2C);
};

struct ServerExceptionB2C : Event, SystemMessage {
  Text Message;
  Text StackTrace;

  ServerExceptionB2C() = default;
  ServerExceptionB2C(Text message, Text stackTrace) : Message(std::move(message)), StackTrace(std::move(stackTrace)) {}
  QUARN_STREAMED(ServerExceptionB2C);
};

}  // namespace QuarnCore::GameData::Zone
