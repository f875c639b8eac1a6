/*
 * Drives a GateClient against a game server that the test itself holds, from the handshake over
 * heartbeats and requests to the different ends of a connection. The fixture's subscribers turn
 * callbacks into short texts in events, and reported errors go to errors, so a test compares whole
 * lists and thereby their order too. Connect only starts the work; a test then pumps the client
 * until enough events are there. Enter gives a test an open connection with no events left over,
 * and a ManualClock stands in where time has to be exact.
 */
#include "net/gate_connector.h"

#include <filesystem>

#include "core/clock.h"
#include "core/collections/array.h"
#include "core/errors.h"
#include "net/gate_client.h"
#include "net/gate_client_factory.h"
#include "net/net_test.h"

using namespace QuarnCore;
using namespace QuarnCore::SandrelClient;
using IO::BinaryMessage;
using IO::ISerializable;
using Sandrel::MessageType;
using Sandrel::PackageType;

namespace {

template <class T>
Ref<T> Numbered(int32_t number) {
  auto message = New<T>();
  message->number = number;
  return message;
}

struct ConnectorTest : NetTest {
  ConnectorTest() {
    server.OnLogin([](auto&) { return New<Game::LoginAnswer>(); });
    server.OnRequest(TypeOf<Game::Ask>(), [](const GameServer::Message& request) {
      return Numbered<Game::Tell>(2 * std::dynamic_pointer_cast<Game::Ask>(request)->number);
    });
    client.OnConnected.Subscribe([this](auto&, auto& token) { events.push_back(token ? "connected" : "no token"); });
    client.OnDisconnected.Subscribe([this](CloseReason reason, const Text& message) {
      events.push_back("disconnected " + std::string(NameOf(reason)) + (message ? " " + *message : ""));
    });
    client.NetError.Subscribe([this](const std::exception_ptr& error) { errors.Add(MessageOf(error)); });
  }

  bool Start(int32_t timeout = 30000) {
    auto login = New<Game::Login>();
    login->token = "s3cret";
    return client.Connect(server.Address(), timeout, login, [this](auto&) { events.push_back("entered"); });
  }
  void Enter() {
    // A failed ASSERT leaves only Enter and not the test that called it, which then goes on
    // without a connection. The two events are "connected" and "entered"; what the server has read
    // until then is taken away, so that later counts start after the handshake.
    ASSERT_TRUE(Start());
    ASSERT_TRUE(PumpUntilEvents(2));
    events.clear();
    server.TakeReceived();
  }

  void Ask(int32_t number) {
    client.Request<Game::Tell>(Numbered<Game::Ask>(number), [this](auto& error, const Ref<Game::Tell>& response) {
      events.push_back(error ? error->Message() : std::to_string(response->number));
    });
  }
  void TraceRequests() {
    client.OnRequestStart.Subscribe([this](auto& route, auto&, const Any& state) {
      // Reads the state as a string, so a request that starts while this listens should carry one,
      // as "mark" does.
      events.push_back("start " + route + " " + state.As<std::string>());
    });
    client.OnRequestEnd.Subscribe([this](auto& route, auto& error, auto& response, const Any&) {
      events.push_back("end " + route + (error ? " " + error->Message() : "") + (response ? " answered" : ""));
    });
  }

  // The server has read everything that the client has sent.
  bool ReceivedBy(size_t count) {
    return PumpUntil([&] {
      // TakeReceived empties the server's list, so the packages are gathered in received, and
      // count means all since that was last cleared, not just the new ones.
      for (auto& package : server.TakeReceived()) received.push_back(package);
      return received.size() >= count;
    });
  }

  void Pump() override { client.Update(); }

  std::vector<GameServer::Package> received;
  // Declared last and therefore destroyed first, while the lists that its callbacks write to still
  // exist.
  GateClient client{Game::Codec()};
};

// ---- The connection -------------------------------------------------------------------------------------------------

TEST_F(ConnectorTest, EntersWithTheLoginObjectAndLeaves) {
  EXPECT_EQ(client.RequestTimeoutMS(), 3000);
  ASSERT_TRUE(Start());
  EXPECT_FALSE(client.Connected);
  ASSERT_TRUE(PumpUntilEvents(2));
  EXPECT_EQ(events, (Lines{"connected", "entered"}));
  EXPECT_TRUE(client.Connected && client.IsConnected() && client.IsHandshake());
  EXPECT_NE(std::dynamic_pointer_cast<Game::LoginAnswer>(client.ConnectedToken.Value()), nullptr);
  EXPECT_EQ(client.TotalRecvBytes(), 4 + 14 + 2 + 4);

  // A second connect is refused, but what it says holds from now on.
  EXPECT_FALSE(client.Connect("127.0.0.1:1", 777, nullptr, nullptr));
  EXPECT_TRUE(log.Contains("the socket already connected!"));
  EXPECT_EQ(client.ConnectPort, 1);
  EXPECT_EQ(client.RequestTimeoutMS(), 777);
  EXPECT_TRUE(client.IsConnected());

  events.clear();
  EXPECT_TRUE(client.Disconnect());
  EXPECT_FALSE(client.Disconnect());
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, (Lines{"disconnected ClientClose the socket already disconnected!"}));
  EXPECT_FALSE(client.Connected || client.IsConnected() || client.IsHandshake());
  EXPECT_EQ(errors.Take(), Lines{});
  EXPECT_FALSE(log.Contains("s3cret"));
}

TEST_F(ConnectorTest, RefusesAddressesWithoutAPort) {
  // A port that is missing, not a number or too large (65535 is the highest) throws at the caller,
  // instead of coming back as false or as an event.
  for (const char* address : {"localhost", "localhost:", "localhost:http", "127.0.0.1:70000"}) {
    EXPECT_THROW(client.Connect(address, 1000, nullptr, nullptr), Exception) << address;
  }
  EXPECT_FALSE(client.IsConnected());
}

TEST_F(ConnectorTest, TellsWhyAConnectionEnds) {
  struct {
    const char* event;
    size_t errors;
    std::function<void()> end;
  } const cases[] = {
      {"disconnected Disconnect", 0, [this] { server.Cut(); }},
      {"disconnected KickByServer go away", 0, [this] { server.Kick("go away"); }},
      // The head of a message that its package has no room for.
      {"disconnected Error EOF of stream", 1,
       [this] {
         server.SendBytes({0x04, 2, 0, 0, 2, 1});
       }},
      {"disconnected Error PkgLength:4194304 out of limit:4194304 ", 1,
       [this] {
         // A notification puts 5 bytes before the body, one for the kind and four for the route,
         // which makes 4194304 exactly. The limit itself is already out of bounds, so the longest
         // body is one byte shorter.
         const int32_t length = 4194304 - 5;
         client.NotifyBinary(BinaryMessage::FromSegment(1, {New<IO::ByteArray>(length), 0, length}));
       }},
  };
  for (const auto& it : cases) {
    Enter();
    it.end();
    ASSERT_TRUE(PumpUntilEvents(1)) << it.event;
    EXPECT_EQ(events, Lines{it.event});
    ASSERT_TRUE(PumpUntil([&] { return errors.Count() == it.errors; }));
    errors.Take();
    events.clear();
  }

  // The server is gone again by the time its address is returned, which gives a port with nobody
  // listening. Connect still returns true, and the refusal arrives as an event.
  const std::string nobody = [] { return GameServer(Game::Codec()).Address(); }();
  EXPECT_TRUE(client.Connect(nobody, 30000, nullptr, nullptr));
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, Lines{"disconnected Error Connection refused"});
}

TEST_F(ConnectorTest, GivesUpOnASilentServer) {
  server.AnswerHandshakes = false;
  // The 50 ms cover the handshake as well as the connect, and the end comes without a "connected"
  // before it.
  ASSERT_TRUE(Start(50));
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, Lines{"disconnected TimeOut"});

  server.AnswerHandshakes = true;
  events.clear();
  Enter();
}

TEST_F(ConnectorTest, KeepsTheHeartbeatAndNoticesItsEnd) {
  ManualClock clock;
  server.HeartbeatIntervalMS = 500;  // 1000 is the least
  Enter();
  constexpr int64_t kBeatBytes = 12;
  const auto beats_in = [&](int64_t milliseconds) {
    const int64_t before = client.TotalSentBytes();
    clock.AdvanceMS(milliseconds);
    client.Update();
    // Beats are counted by the bytes sent during this one Update, so no other traffic may be on
    // its way while it measures.
    return (client.TotalSentBytes() - before) / kBeatBytes;
  };
  EXPECT_EQ(beats_in(1), 1);
  // The interval runs from the first beat: 998 ms later none is due, and 2 more make it 1000.
  EXPECT_EQ(beats_in(998), 0);
  EXPECT_EQ(beats_in(2), 1);
  // The handshake and its answer are of one length, and so are the beats: the last one is answered.
  ASSERT_TRUE(PumpUntil([&] { return client.TotalRecvBytes() == client.TotalSentBytes(); }));

  server.AnswerHeartbeats = false;
  for (int second = 1; second <= 4; ++second) {
    EXPECT_EQ(beats_in(1000), 1);
    Ask(1);  // other traffic does not prove that the server lives
    // Waits for the answer, so that the question's bytes are not counted among the next beat's.
    ASSERT_TRUE(PumpUntilEvents(second));
  }
  events.clear();
  // This is 5000 ms after the last answered beat, where 4000 were still accepted: the client gives
  // up instead of sending another.
  EXPECT_EQ(beats_in(1000), 0);
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, Lines{"disconnected TimeOut"});
}

TEST_F(ConnectorTest, AssemblesPackagesFromSingleBytes) {
  server.ByteByByte = true;
  Enter();
  Ask(21);
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, Lines{"42"});
}

TEST_F(ConnectorTest, CarriesLongAndShortPackagesWhole) {
  Enter();
  server.Echo(1000);
  size_t right = 0;
  // A request adds 13 bytes (4 of package head, 1 of kind, 4 of send id, 4 of route), so 4083
  // makes a package of 4096 bytes and 4084 one of 4097. All ten are requested without waiting for
  // an answer in between.
  const int32_t lengths[] = {300000, 0, 5, 4083, 4084, 100000, 1, 70000, 4096, 2};
  for (const int32_t length : lengths) {
    const auto bytes = New<IO::ByteArray>(length);
    for (int32_t i = 0; i < length; ++i) (*bytes)[i] = static_cast<uint8_t>(i * 31 + length);
    client.RequestBinary(BinaryMessage::FromSegment(1000, {bytes, 0, length}),
                         [&right, bytes](auto&, auto& response) { right += *response.ToArray() == *bytes; });
  }
  EXPECT_TRUE(PumpUntil([&] { return right == std::size(lengths); }));
}

TEST_F(ConnectorTest, SendsInOrderAndNothingBeforeTheHandshake) {
  ASSERT_TRUE(Start());
  int32_t number = 0;
  const auto notify = [&] {
    for (int i = 0; i < 1000; ++i) client.Notify(Numbered<Game::Ask>(number++));
    return client.TotalSentBytes() > 10000;
  };
  ASSERT_TRUE(PumpUntil(notify));
  ASSERT_TRUE(ReceivedBy(500));
  EXPECT_EQ(received[0].type, PackageType::PKG_HANDSHAKE);
  const auto number_of = [](const GameServer::Package& package) {
    // The number follows 4 + 1 + 4 bytes of package head, kind and route; its three low bytes are
    // enough here.
    return package.bytes[9] | package.bytes[10] << 8 | package.bytes[11] << 16;
  };
  // Begins at 2 because 0 is the handshake and 1 the first notification, whose number is left
  // open: what counts is that there is no gap and no swap from there on.
  for (size_t i = 2; i < received.size(); ++i) ASSERT_EQ(number_of(received[i]), number_of(received[i - 1]) + 1);
}

TEST_F(ConnectorTest, ConnectsWhileTheCallerWaits) {
  EXPECT_NE(client.ConnectSync(server.Address(), 30000, New<Game::Login>()), nullptr);
  EXPECT_EQ(client.ConnectSync(server.Address(), 30000, New<Game::Login>()), nullptr);
  client.Disconnect();
  server.AnswerHandshakes = false;
  EXPECT_EQ(client.ConnectSync(server.Address(), 50, New<Game::Login>()), nullptr);
}

TEST_F(ConnectorTest, FollowsTheAddressMapping) {
  IOCPClientFactory factory;
  factory.SetAddressMapping({{"game:1", server.Address()}, {"other", "127.0.0.1"}});
  std::string host = "game";
  int32_t port = 3;
  EXPECT_FALSE(factory.TryAddressMapping(host, port));
  EXPECT_TRUE(client.Connect("game:1", 30000, nullptr, nullptr));
  EXPECT_EQ(client.ConnectPort, server.Port());
  ASSERT_TRUE(PumpUntilEvents(1));
  host = "other";
  EXPECT_TRUE(factory.TryAddressMapping(host, port));
  EXPECT_EQ(host + std::to_string(port), "127.0.0.13");
}

// ---- Requests -------------------------------------------------------------------------------------------------------

TEST_F(ConnectorTest, MatchesResponsesToRequests) {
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
  // The end event comes before the callback's 8. Neither the notification nor the binary request
  // leaves a trace event.
  EXPECT_EQ(events, (Lines{"start Game.Ask mark", "end Game.Ask answered", "8", "echo"}));
  ASSERT_TRUE(ReceivedBy(2));
  EXPECT_EQ(received[0].send_id, 1u);
  EXPECT_EQ(received[1].kind, MessageType::MSG_NOTIFY);
  EXPECT_EQ(std::dynamic_pointer_cast<Game::Tell>(client.GetLastResponse(TypeOf<Game::Tell>()))->number, 8);
  EXPECT_EQ(client.GetLastResponse<Protocol::Response>(), nullptr);
  client.SetIsSaveResponse(false);
  EXPECT_EQ(client.GetLastResponse<Game::Tell>(), nullptr);
}

TEST_F(ConnectorTest, AsksAllBeforeARequestAndDropsAVetoedOne) {
  Enter();
  TraceRequests();
  for (const bool answer : {false, true}) {
    // The false comes first and still holds after the true of the second subscriber, which is
    // asked all the same. A dropped request gets no start, end or callback, not even when Dispose
    // ends the pending ones.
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

TEST_F(ConnectorTest, AlwaysCallsBackWhateverTheResponse) {
  Enter();
  // The throw must not keep the caller's callback from running: it goes to NetError, and the 6
  // still arrives.
  const auto failing =
      client.OnRequestEnd.Subscribe([](auto&, auto&, auto&, auto&) { throw Exception("a subscriber fails"); });
  Ask(3);
  ASSERT_TRUE(PumpUntilEvents(1));
  client.OnRequestEnd.Unsubscribe(failing);
  EXPECT_EQ(events, Lines{"6"});
  EXPECT_EQ(errors.Take(), Lines{"a subscriber fails"});

  const auto answer_with = [&](const char* expected, const std::function<void(uint32_t send_id)>& answer) {
    events.clear();
    // The server stays silent, so that each case can send its own answer with the send id read
    // from the request. Both lists are emptied, which makes received[0] that request.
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
    // Length 9 is the byte 2, four bytes of send id and four of route, with no body. The cast
    // keeps one byte, which is enough for send ids under 256.
    server.SendBytes({0x04, 9, 0, 0, 2, static_cast<uint8_t>(send_id), 0, 0, 0, Game::kNone, 0, 0, 0});
  });
  answer_with("EOF of stream", [this](uint32_t send_id) {
    // Length 10 leaves one byte for the body, too little for the number in a Tell.
    server.SendBytes({0x04, 10, 0, 0, 2, static_cast<uint8_t>(send_id), 0, 0, 0, Game::kTell, 0, 0, 0, 1});
  });
  EXPECT_TRUE(client.IsConnected());
}

TEST_F(ConnectorTest, ReportsWhatItCannotEncodeAndStaysConnected) {
  Enter();
  // A request throws at its caller and is not reported to NetError as well; a notification that
  // cannot be encoded is reported but does not throw.
  EXPECT_THROW(client.Request(New<Game::Unknown>(), nullptr), Exception);
  client.Notify(New<Game::Unknown>());
  client.NotifyBinary(BinaryMessage::Null());
  EXPECT_EQ(errors.Take(), (Lines{"Can not find object codec : Type=Unknown", "Sending Body Is Empty"}));
  EXPECT_TRUE(log.Contains("Sending Body Is Empty"));
  Ask(2);
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, Lines{"4"});
}

TEST_F(ConnectorTest, FailsRequestsThatGetNoResponseInTime) {
  ManualClock clock;
  server.OnRequest(TypeOf<Game::Ask>(), [](auto&) { return nullptr; });
  // The timeout given to Connect also becomes that of the requests: 15000 ms is not yet over it,
  // 18000 is.
  ASSERT_TRUE(Start(15000));
  ASSERT_TRUE(PumpUntilEvents(2));
  events.clear();
  client.OnRequestEnd.Subscribe(
      [this](auto&, auto& error, auto&, auto&) { events.push_back(error->Timeout ? "late" : "failed"); });
  Ask(1);
  clock.AdvanceMS(15000);
  client.Update();  // a scan, but not late yet
  EXPECT_EQ(events, Lines{});
  clock.AdvanceMS(3000);
  client.Update();
  EXPECT_EQ(events, (Lines{"late", "Request Timeout : Route=Game.Ask SendID=1"}));
  server.Respond(1, New<Game::Tell>());
  ASSERT_TRUE(PumpUntil([&] { return log.Contains("Ignore response message : 1"); }));
}

TEST_F(ConnectorTest, FailsPendingRequestsBeforeItTellsOfTheEnd) {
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
  Ask(1);  // lost, as there is no connection
  // Returns false as there is no connection to end, yet it still fails the request that was
  // pending.
  EXPECT_FALSE(client.Disconnect());
  EXPECT_EQ(events, (Lines{"end", "closed"}));
}

TEST_F(ConnectorTest, EndsEverythingInDisposeAndRefusesMore) {
  server.OnRequest(TypeOf<Game::Ask>(), [](auto&) { return nullptr; });
  Enter();
  client.Request(Numbered<Game::Ask>(1), [this](auto& error, auto&) {
    events.push_back(error->Message());
    // These run inside Dispose, while it ends the request: the client refuses new work already
    // then, so no request can be added behind the ending.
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

TEST_F(ConnectorTest, SurvivesAThousandCutsAndReconnects) {
  const auto count = [](const char* directory) {
    return std::distance(std::filesystem::directory_iterator(directory), std::filesystem::directory_iterator());
  };
  server.OnRequest(TypeOf<Game::Ask>(), [](auto&) { return nullptr; });
  ptrdiff_t sockets = 0;
  ptrdiff_t threads = 0;
  int closed = 0;
  for (int i = 0; i < 1000; ++i) {
    events.clear();
    ASSERT_TRUE(Start());
    // Every fourth round does not wait for the handshake. Odd rounds are cut by the server and
    // even ones by the client, so rounds 0, 4 and 8 may leave in the middle of connecting.
    if (i % 4 != 0) {
      ASSERT_TRUE(PumpUntilEvents(2)) << i;
      EXPECT_TRUE(client.IsHandshake());  // whenever the connection before it ends
    }
    client.Request(Numbered<Game::Ask>(i), [&](auto& error, auto&) { closed += error->Message() == "closed"; });
    if (i % 2 != 0) server.Cut();
    if (i % 2 == 0) client.Disconnect();
    ASSERT_TRUE(PumpUntil([&] { return !events.empty() && events.back().starts_with("disconnected"); })) << i;
    // Each round's request has to end once, with "closed", also when it was made before the
    // handshake; a second call or a lost one breaks the sum.
    ASSERT_EQ(closed, i + 1);
    if (i == 10) {
      // The baseline is taken after eleven rounds, with no clients left on the server, so what is
      // opened once and kept does not count as growth. The directory iterator holds a descriptor
      // of its own in both counts.
      ASSERT_TRUE(PumpUntil([&] { return server.ClientCount() == 0; }));
      sockets = count("/proc/self/fd");
      threads = count("/proc/self/task");
    }
  }
  EXPECT_TRUE(PumpUntil([&] { return server.ClientCount() == 0 && count("/proc/self/fd") <= sockets; }));
  EXPECT_TRUE(PumpUntil([&] { return count("/proc/self/task") <= threads; }));
}

}  // namespace
