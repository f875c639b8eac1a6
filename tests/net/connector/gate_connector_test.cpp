#include "net/connector/gate_connector.h"

#include "core/collections/array.h"
#include "core/errors.h"
#include "core/time/clock.h"
#include "net/connector_test.h"

using namespace QuarnCore;
using IO::BinaryMessage;
using Sandrel::MessageType;

namespace {

struct GateConnectorTest : ConnectorTest {
  void TraceRequests() {
    client.OnRequestStart.Subscribe([this](auto& route, auto&, const Any& state) {
      events.push_back("start " + route + " " + state.As<std::string>());
    });
    client.OnRequestEnd.Subscribe([this](auto& route, auto& error, auto& response, const Any&) {
      events.push_back("end " + route + (error ? " " + error->Message() : "") + (response ? " answered" : ""));
    });
  }
};

TEST_F(GateConnectorTest, MatchesResponsesToRequests) {
  Enter();
  TraceRequests();
  client.Request<Game::Tell>(
      Numbered<Game::Ask>(4), [this](auto&, auto& response) { events.push_back(std::to_string(response->number)); },
      "mark");
  client.Notify(Numbered<Game::Ask>(0));
  server.Echo(1000);
  const auto bytes = New<IO::ByteArray>(IO::ByteArray{1, 2, 3});
  client.RequestBinary(BinaryMessage::FromSegment(1000, {bytes, 0, 3}),
                       [&](auto& error, const BinaryMessage& response) {
                         EXPECT_EQ(error, nullptr);
                         EXPECT_EQ(response.Route(), 1000);
                         EXPECT_EQ(*response.ToArray(), *bytes);
                         events.push_back("echo");
                       });
  ASSERT_TRUE(PumpUntilEvents(4));
  EXPECT_EQ(events, (Lines{"start Game.Ask mark", "end Game.Ask answered", "8", "echo"}));
  ASSERT_TRUE(ReceivedBy(2));
  EXPECT_EQ(received[0].send_id, 1u);
  EXPECT_EQ(received[1].kind, MessageType::MSG_NOTIFY);
  EXPECT_EQ(As<Game::Tell>(client.GetLastResponse(TypeOf<Game::Tell>()))->number, 8);
  EXPECT_EQ(client.GetLastResponse<Protocol::Response>(), nullptr);
  client.SetIsSaveResponse(false);
  EXPECT_EQ(client.GetLastResponse<Game::Tell>(), nullptr);
}

TEST_F(GateConnectorTest, AsksAllBeforeARequestAndDropsAVetoedOne) {
  Enter();
  TraceRequests();
  for (const bool answer : {false, true}) {
    client.OnBeforeRequest.Subscribe([this, answer](auto&, auto&, auto&) {
      events.push_back("asked");
      return answer;
    });
  }
  Ask(1);
  EXPECT_EQ(events, (Lines{"asked", "asked"}));
  client.Dispose();
  EXPECT_EQ(events, (Lines{"asked", "asked", "disconnected ClientClose"}));
}

TEST_F(GateConnectorTest, AlwaysCallsBackWhateverTheResponse) {
  Enter();
  const auto at_start = client.OnRequestStart.Subscribe([](auto&...) { throw Exception("at the start"); });
  const auto at_end = client.OnRequestEnd.Subscribe([](auto&...) { throw Exception("at the end"); });
  Ask(3);
  ASSERT_TRUE(PumpUntilEvents(1));
  client.OnRequestStart.Unsubscribe(at_start);
  client.OnRequestEnd.Unsubscribe(at_end);
  EXPECT_EQ(events, Lines{"6"});
  EXPECT_EQ(errors.Take(), (Lines{"at the start", "at the end"}));

  const auto answer_with = [&](const char* expected, const std::function<void(uint32_t send_id)>& answer) {
    events.clear();
    server.OnRequest(TypeOf<Game::Ask>(), [](auto&) { return nullptr; });
    server.TakeReceived();
    received.clear();
    Ask(1);
    ASSERT_TRUE(ReceivedBy(1));
    answer(received[0].send_id);
    ASSERT_TRUE(PumpUntilEvents(1));
    EXPECT_EQ(events, Lines{expected});
    EXPECT_EQ(errors.Take(), Lines{expected});
  };
  answer_with("The response is a Game.LoginAnswer, not a Game.Tell",
              [this](uint32_t send_id) { server.Respond(send_id, New<Game::LoginAnswer>()); });
  answer_with("Can not find object codec : ID=99", [this](uint32_t send_id) {
    server.SendBytes({0x04, 9, 0, 0, 2, static_cast<uint8_t>(send_id), 0, 0, 0, Game::kNone, 0, 0, 0});
  });
  answer_with("Game.Tell can't be read : EOF of stream", [this](uint32_t send_id) {
    server.SendBytes({0x04, 10, 0, 0, 2, static_cast<uint8_t>(send_id), 0, 0, 0, Game::kTell, 0, 0, 0, 1});
  });
  EXPECT_TRUE(client.IsConnected());
}

TEST_F(GateConnectorTest, ReportsWhatItCannotEncodeAndStaysConnected) {
  Enter();
  EXPECT_THROW(client.Request(New<Game::Unknown>(), nullptr), Exception);
  client.Notify(New<Game::Unknown>());
  client.NotifyBinary(BinaryMessage::Null());
  EXPECT_EQ(errors.Take(), (Lines{"Can not find object codec : Type=Unknown", "Sending Body Is Empty"}));
  EXPECT_TRUE(log.Contains("Sending Body Is Empty"));
  Ask(2);
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, Lines{"4"});
}

TEST_F(GateConnectorTest, FailsRequestsThatGetNoResponseInTime) {
  ManualClock clock;
  server.OnRequest(TypeOf<Game::Ask>(), [](auto&) { return nullptr; });
  ASSERT_TRUE(Start(15000));
  ASSERT_TRUE(PumpUntilEvents(2));
  events.clear();
  client.OnRequestEnd.Subscribe(
      [this](auto&, auto& error, auto&, auto&) { events.push_back(error->Timeout ? "late" : "failed"); });
  Ask(1);
  for (const int64_t away : {60000, 3000, 3000, 3000, 3000}) {
    clock.AdvanceMS(away);
    client.Update();
  }
  EXPECT_EQ(events, Lines{}) << "after five checks, 15 seconds have passed for it";
  clock.AdvanceMS(3000);
  client.Update();
  EXPECT_EQ(events, (Lines{"late", "Request Timeout : Route=Game.Ask SendID=1"}));
  EXPECT_TRUE(client.IsSilent());
  server.Respond(1, New<Game::Tell>());
  ASSERT_TRUE(PumpUntil([&] { return log.Contains("Ignore response message : 1"); }));
  EXPECT_FALSE(client.IsSilent());
}

TEST_F(GateConnectorTest, FailsPendingRequestsBeforeItTellsOfTheEnd) {
  server.OnRequest(TypeOf<Game::Ask>(), [](auto&) { return nullptr; });
  Enter();
  client.OnRequestEnd.Subscribe([this](auto&, auto&, auto&, auto&) { events.push_back("end"); });
  Ask(1);
  client.RequestBinary(BinaryMessage::FromRoute(5), [this](auto& error, const BinaryMessage& response) {
    events.push_back(error->Message() + (response.IsNull() ? " too" : ""));
  });
  server.Cut();
  ASSERT_TRUE(PumpUntilEvents(4));
  EXPECT_EQ(events, (Lines{"end", "closed", "closed too", "disconnected Disconnect"}));

  events.clear();
  Ask(1);  // not sent, as there is no connection
  EXPECT_FALSE(client.Disconnect());
  Ask(1);
  client.Update();
  EXPECT_EQ(events, (Lines{"end", "closed", "end", "closed"}));
}

TEST_F(GateConnectorTest, EndsEverythingInDisposeAndRefusesMore) {
  server.OnRequest(TypeOf<Game::Ask>(), [](auto&) { return nullptr; });
  Enter();
  client.Request(Numbered<Game::Ask>(1), [this](auto& error, auto&) {
    events.push_back(error->Message());
    EXPECT_THROW(Ask(2), InvalidOperationError);
    EXPECT_THROW(client.RequestBinary(BinaryMessage::FromRoute(5), nullptr), InvalidOperationError);
    EXPECT_THROW(Start(), InvalidOperationError);
  });
  client.Dispose();
  EXPECT_EQ(events, (Lines{"closed", "disconnected ClientClose"}));
  EXPECT_TRUE(client.IsDisposed());
  client.Dispose();
  client.Update();
  EXPECT_EQ(events.size(), 2u);
}

TEST_F(GateConnectorTest, AFailingVetoIsReportedAndTheRequestGoesOn) {
  Enter();
  client.OnBeforeRequest.Subscribe([](auto&...) -> bool { throw Exception("before"); });
  Ask(3);
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, Lines{"6"});
  EXPECT_EQ(errors.Take(), Lines{"before"});
}

TEST_F(GateConnectorTest, ADisposeFromACallbackEndsEverythingInside) {
  Enter();
  client.QueueTask([this] {
    client.Dispose();
    events.push_back("disposed");
  });
  client.QueueTask([this] { events.push_back("rest of the batch"); });
  client.Update();
  EXPECT_EQ(events, (Lines{"rest of the batch", "disconnected ClientClose", "disposed"}));
}

TEST_F(GateConnectorTest, APushBeingDecodedComesBeforeTheDisconnect) {
  Enter();
  std::atomic<bool> decoding = false;
  client.Listen<Game::Tell>([this](auto&) { events.push_back("push"); });
  client.NetHandleBodyImmediately.Subscribe([&](auto&) {
    decoding = true;
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  });
  server.Push(Numbered<Game::Tell>(1));
  ASSERT_TRUE(PumpUntil([&] { return decoding.load(); }));
  client.Disconnect();
  ASSERT_TRUE(PumpUntilEvents(2));
  EXPECT_EQ(events, (Lines{"push", "disconnected ClientClose the socket already disconnected!"}));
}

}  // namespace
