/*
 * Runs the client against a server in the same process over real loopback sockets: entering and
 * leaving, the reasons for an end, timeouts, heartbeats, order and reconnecting. The GateTCPTest
 * cases act on the client and then pump until the expected number of events is there, so events
 * must be cleared before the next step counts anew. The TcpLinkTest cases use a bare link without
 * a client; their Pump does nothing, PumpUntil is just a wait with a limit, and what the link
 * reports reaches the test through atomics.
 */
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>

#include "core/collections/array.h"
#include "core/errors.h"
#include "core/time/clock.h"
#include "net/connector/gate_client_factory.h"
#include "net/connector_test.h"
#include "net/transport/asio.h"
#include "net/transport/network_thread.h"
#include "net/transport/tcp_link.h"

using namespace QuarnCore;
using namespace QuarnCore::SandrelClient;
using IO::BinaryMessage;
using Sandrel::PackageType;

namespace {

struct GateTCPTest : ConnectorTest {};

TEST_F(GateTCPTest, EntersWithTheLoginObjectAndLeaves) {
  EXPECT_EQ(client.RequestTimeoutMS(), 3000);
  ASSERT_TRUE(Start());
  EXPECT_FALSE(client.Connected);
  ASSERT_TRUE(PumpUntilEvents(2));
  EXPECT_EQ(events, (Lines{"connected", "entered"}));
  EXPECT_TRUE(client.Connected && client.IsConnected() && client.IsHandshake());
  EXPECT_NE(As<Game::LoginAnswer>(client.ConnectedToken.Value()), nullptr);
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

TEST_F(GateTCPTest, RefusesAddressesWithoutAPort) {
  // No port, an empty one, one that is no number, and one above 65535, the highest there is. They
  // throw, while a refused second connect returns false.
  for (const char* address : {"localhost", "localhost:", "localhost:http", "127.0.0.1:70000"}) {
    EXPECT_THROW(client.Connect(address, 1000, nullptr, nullptr), Exception) << address;
  }
  EXPECT_FALSE(client.IsConnected());
}

TEST_F(GateTCPTest, TellsWhyAConnectionEnds) {
  struct {
    const char* event;
    // How many lines the case adds to errors. They may come from another thread, so they are
    // awaited apart from the event.
    size_t errors;
    std::function<void()> end;
  } const cases[] = {
      {"disconnected Disconnect", 0, [this] { server.Cut(); }},
      {"disconnected KickByServer go away", 0, [this] { server.Kick("go away"); }},
      // The head of a message that its package has no room for.
      {"disconnected Error EOF of stream", 1,
       [this] {
         // Length 2 holds the type and a single byte of the send number, which needs four.
         server.SendBytes({0x04, 2, 0, 0, 2, 1});
       }},
      {"disconnected Error PkgLength:4194304 out of limit:4194304 ", 1,
       [this] {
         // With 5 bytes for type and route the package length is exactly 4194304, and reaching the
         // limit already counts as exceeding it.
         const int32_t length = 4194304 - 5;
         client.NotifyBinary(BinaryMessage::FromSegment(1, {New<IO::ByteArray>(length), 0, length}));
       }},
  };
  for (const auto& it : cases) {
    Enter();
    it.end();
    ASSERT_TRUE(PumpUntilEvents(1)) << it.event;
    EXPECT_EQ(events, Lines{it.event});
    // Where no error is expected this holds at the first check, so it waits just for the cases
    // with one.
    ASSERT_TRUE(PumpUntil([&] { return errors.Count() == it.errors; }));
    errors.Take();
    events.clear();
  }

  // The server ends together with the lambda, which leaves an address where nobody listens any
  // more.
  const std::string nobody = [] { return GameServer(Game::Codec()).Address(); }();
  // True means no more than that the attempt has begun; the refusal follows as an event.
  EXPECT_TRUE(client.Connect(nobody, 30000, nullptr, nullptr));
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, Lines{"disconnected Error Connection refused"});
}

// Whoever connects to it gets no answer at all: the system's queue of connections is full.
class SilentPort {
 public:
  SilentPort() {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    // The port is still 0 here, so the system picks a free one. getsockname then writes it into
    // the same address, which connect needs next.
    bind(listener_, generic, size);
    listen(listener_, 0);
    getsockname(listener_, generic, &size);
    // Succeeds although nobody accepts, and takes the one place that a backlog of 0 leaves on
    // Linux. Later attempts then hang instead of being refused.
    connect(only_guest_, generic, size);
    port = ntohs(address.sin_port);
  }
  ~SilentPort() {
    close(listener_);
    close(only_guest_);
  }
  int port;

 private:
  const int listener_ = socket(AF_INET, SOCK_STREAM, 0);
  const int only_guest_ = socket(AF_INET, SOCK_STREAM, 0);
};

TEST_F(GateTCPTest, GivesUpOnASilentServer) {
  SilentPort silence;
  // Here the time runs out while connecting. The second attempt gets its connection, but no answer
  // to the handshake; both have to end as TimeOut.
  ASSERT_TRUE(client.Connect("127.0.0.1", silence.port, 50, nullptr, nullptr));
  ASSERT_TRUE(PumpUntilEvents(1));
  server.AnswerHandshakes = false;
  ASSERT_TRUE(Start(50));
  ASSERT_TRUE(PumpUntilEvents(2));
  EXPECT_EQ(events, (Lines{"disconnected TimeOut", "disconnected TimeOut"}));

  server.AnswerHandshakes = true;
  events.clear();
  // After two timeouts the same client must still be able to enter.
  Enter();
}

// A bare connection, which remembers the kind of the last package.
struct Link final : TcpLink {
  Link(NetworkThread& thread, MessagePool& pool) : TcpLink(thread, pool, {}), pool(pool) {}
  Loan<MessagePool::SendMessage> Greet() override {
    auto package = pool.AllocSend();
    package->InitWithSystemMessage(New<Sandrel::SystemHandshake>());
    return package;
  }
  template <class Body>
  void Tell(Sandrel::MessageType type, const Body& body) {
    // The send number is 1 every time, which is enough because no answer is matched to a request
    // here.
    auto package = pool.AllocSend();
    package->InitWithMessage(type, 1, body);
    Send(std::move(package));
  }
  void CountReceived(size_t) override {}
  void Received(MessagePool::RecvMessage& package) override { last = package.PkgType; }
  void Broken(CloseReason, const std::exception_ptr&) override {
    // Closes before the flag is set, so a test that sees broken knows that Close has returned.
    Close();
    broken = true;
  }

  MessagePool& pool;
  std::atomic<PackageType> last{};
  std::atomic<bool> broken{false};
};

struct TcpLinkTest : NetTest {
  void Pump() override {}
  static Net::IPEndPoint Local(int port) { return {Net::IPAddress::Parse("127.0.0.1"), port}; }
  bool IsAnswered() {
    return PumpUntil([this] { return link->last == PackageType::PKG_HANDSHAKE_ACK; });
  }
  // Closes while the pool and the thread still exist, since members are destroyed after this body.
  ~TcpLinkTest() override { link->Close(); }

  const Ref<IO::IExternalizableFactory> codec = Game::Codec();
  MessagePool pool{*codec};
  NetworkThread thread;
  const Ref<Link> link = New<Link>(thread, pool);
};

TEST_F(TcpLinkTest, ASilentAddressLeavesTimeForTheNext) {
  SilentPort silence;
  GameServer mute(Game::Codec());
  mute.AnswerHandshakes = false;
  // The first address never connects and the second never answers. If either could use up the
  // whole 1200 ms, the third would not be tried.
  link->Open({Local(silence.port), Local(mute.Port()), Local(server.Port())}, 1200);
  EXPECT_TRUE(IsAnswered());
}

TEST_F(TcpLinkTest, ABusyServerMayTakeMoreThanItsShareToAnswer) {
  server.OnLogin([](auto&) -> GameServer::Message {
    // Half of the 3000 ms would be 1500, so an even split between the two addresses would give up
    // 100 ms before the answer.
    std::this_thread::sleep_for(std::chrono::milliseconds(1600));
    return nullptr;
  });
  link->Open({Local(server.Port()), Local(server.Port())}, 3000);
  EXPECT_TRUE(IsAnswered());
}

TEST_F(TcpLinkTest, ReadsAKickThoughAWriteFailsFirst) {
  // The first flag holds the server's handler, the second holds the link's network thread, so the
  // test decides who goes on and when.
  std::atomic<bool> server_waits = true, link_waits = false;
  const auto wait_while = [](const std::atomic<bool>& waits) {
    while (waits) std::this_thread::yield();
  };
  server.OnRequest(TypeOf<Game::Ask>(), [&](auto&) -> GameServer::Message {
    wait_while(server_waits);
    throw Exception("gone, with unread bytes");  // so that its system refuses what follows
  });
  link->Open({Local(server.Port())}, 30000);
  ASSERT_TRUE(IsAnswered());

  // The server reads nothing behind the first, so that the second stays half written.
  link->Tell(Sandrel::MessageType::MSG_REQUEST_C2S, Ref<IO::ISerializable>(Numbered<Game::Ask>(1)));
  const int32_t length = 4'000'000;
  link->Tell(Sandrel::MessageType::MSG_NOTIFY, BinaryMessage::FromSegment(1, {New<IO::ByteArray>(length), 0, length}));
  int pauses = 0;
  // The condition holds at its 51st check, after 50 sleeps of a millisecond.
  PumpUntil([&] { return ++pauses > 50; });  // a chance for the writes to come to a stand
  // Occupies the network thread, so the link notices neither the kick nor the broken connection
  // until both have happened.
  asio::post(thread.Context(), [&] {
    link_waits = true;
    wait_while(link_waits);
  });
  // The flag is set on the network thread itself, so seeing it proves that the thread is held.
  EXPECT_TRUE(PumpUntil([&] { return link_waits.load(); }));
  server.Kick("go away");
  // Freed after the kick was sent: the handler now throws and the server drops the client. The
  // link stays held until the server counts no client.
  server_waits = false;
  EXPECT_TRUE(PumpUntil([&] { return server.ClientCount() == 0; }));
  link_waits = false;
  EXPECT_TRUE(PumpUntil([&] { return link->broken.load(); }));
  // The kick came in before the connection broke, so it must be read even though the pending write
  // fails.
  EXPECT_EQ(link->last, PackageType::PKG_KICK);
}

TEST_F(GateTCPTest, KeepsTheHeartbeatAndNoticesItsEnd) {
  // Time moves just by the steps given below, so beats don't depend on how fast the test runs.
  ManualClock clock;
  server.HeartbeatIntervalMS = 500;  // 1000 is the least
  Enter();
  // A head of 4 bytes and a time of 8.
  constexpr int64_t kBeatBytes = 12;
  // Counts beats by the bytes sent, so nothing else may be sent during the call.
  const auto beats_in = [&](int64_t milliseconds) {
    const int64_t before = client.TotalSentBytes();
    clock.AdvanceMS(milliseconds);
    client.Update();
    return (client.TotalSentBytes() - before) / kBeatBytes;
  };
  EXPECT_EQ(beats_in(1), 0);  // the first one went out as the line opened
  // 1 and 998 make 999 ms, still short of the interval of 1000; the next 2 ms pass it.
  EXPECT_EQ(beats_in(998), 0);
  EXPECT_EQ(beats_in(2), 1);
  // One step of a minute brings one beat, not sixty, and no timeout.
  EXPECT_EQ(beats_in(60000), 1);  // a pause is no silence of the server
  Ask(1);                         // answered after the last beat
  ASSERT_TRUE(PumpUntilEvents(1));
  events.clear();

  server.AnswerHeartbeats = false;
  // Four unanswered beats are borne. The fifth second sends none and ends the connection.
  for (int second = 1; second <= 4; ++second) {
    EXPECT_EQ(beats_in(1000), 1);
    Ask(1);  // other traffic does not prove that the server lives
    // Events aren't cleared within the loop, so their count equals the number of the second.
    ASSERT_TRUE(PumpUntilEvents(second));
  }
  events.clear();
  EXPECT_EQ(beats_in(1000), 0);
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, Lines{"disconnected TimeOut"});
}

TEST_F(GateTCPTest, AssemblesPackagesFromSingleBytes) {
  // Set before entering, so the handshake's answer comes in single bytes as well.
  server.ByteByByte = true;
  Enter();
  Ask(21);
  ASSERT_TRUE(PumpUntilEvents(1));
  EXPECT_EQ(events, Lines{"42"});
}

TEST_F(GateTCPTest, CarriesLongAndShortPackagesWhole) {
  Enter();
  server.Echo(1000);
  size_t right = 0;
  // A request adds 13 bytes: 4 of head, 1 of type, 4 of send number and 4 of route. So 4083 makes
  // exactly 4096 bytes and 4084 one more.
  const int32_t lengths[] = {300000, 0, 5, 4083, 4084, 100000, 1, 70000, 4096, 2};
  for (const int32_t length : lengths) {
    const auto bytes = New<IO::ByteArray>(length);
    // The pattern depends on position and length, so bytes that are shifted or belong to another
    // package show up.
    for (int32_t i = 0; i < length; ++i) (*bytes)[i] = static_cast<uint8_t>(i * 31 + length);
    // The callback holds its own reference to the array, which must last until the answer can be
    // compared.
    client.RequestBinary(BinaryMessage::FromSegment(1000, {bytes, 0, length}),
                         [&right, bytes](auto&, auto& response) { right += *response.ToArray() == *bytes; });
  }
  EXPECT_TRUE(PumpUntil([&] { return right == std::size(lengths); }));
}

TEST_F(GateTCPTest, SendsInOrderAndNothingBeforeTheHandshake) {
  ASSERT_TRUE(Start());
  int32_t number = 0;
  const auto notify = [&] {
    // The numbers go on even in rounds that the client doesn't send yet. So the first to arrive
    // need not be 0, but none may be missing after it.
    for (int i = 0; i < 1000; ++i) client.Notify(Numbered<Game::Ask>(number++));
    return client.TotalSentBytes() > 10000;
  };
  ASSERT_TRUE(PumpUntil(notify));
  ASSERT_TRUE(ReceivedBy(500));
  EXPECT_EQ(received[0].type, PackageType::PKG_HANDSHAKE);
  const auto number_of = [](const GameServer::Package& package) {
    // Four bytes of head, one of type and four of route come before the number, whose lower three
    // bytes are put together here.
    return package.bytes[9] | package.bytes[10] << 8 | package.bytes[11] << 16;
  };
  // Starts at 2, as package 0 is the handshake and each one is compared with the one before it.
  for (size_t i = 2; i < received.size(); ++i) ASSERT_EQ(number_of(received[i]), number_of(received[i - 1]) + 1);
}

TEST_F(GateTCPTest, ConnectsWhileTheCallerWaits) {
  EXPECT_NE(client.ConnectSync(server.Address(), 30000, New<Game::Login>()), nullptr);
  // Still connected, so this gives null just as the failed attempts below do.
  EXPECT_EQ(client.ConnectSync(server.Address(), 30000, New<Game::Login>()), nullptr);
  client.Disconnect();
  server.AnswerHandshakes = false;
  EXPECT_EQ(client.ConnectSync(server.Address(), 50, New<Game::Login>()), nullptr);
  client.Disconnect();
  EXPECT_EQ(client.ConnectSync("::1", 1, 30000, nullptr), nullptr);  // nobody listens there
}

TEST_F(GateTCPTest, FollowsTheAddressMapping) {
  InForce<IOCPClientFactory> factory;
  // A key may name host and port or the host alone.
  factory.SetAddressMapping({{"game:1", server.Address()}, {"other", "127.0.0.1"}});
  std::string host = "game";
  int32_t port = 3;
  // Neither "game:3" nor "game" is a key, so the port has to match too.
  EXPECT_FALSE(factory.TryAddressMapping(host, port));
  EXPECT_TRUE(client.Connect("game:1", 30000, nullptr, nullptr));
  EXPECT_EQ(client.ConnectPort, server.Port());
  ASSERT_TRUE(PumpUntilEvents(1));
  host = "other";
  EXPECT_TRUE(factory.TryAddressMapping(host, port));
  // The entry has no port, so the 3 is kept and stands right behind the new host.
  EXPECT_EQ(host + std::to_string(port), "127.0.0.13");
}

TEST_F(GateTCPTest, SurvivesAThousandCutsAndReconnects) {
  const auto count = [](const char* directory) {
    // The iterator holds a descriptor of its own while it counts, which adds the same to every
    // reading of the fd directory.
    return std::distance(std::filesystem::directory_iterator(directory), std::filesystem::directory_iterator());
  };
  // Gives no answer, so the request stays open until the connection ends and then fails as
  // "closed".
  server.OnRequest(TypeOf<Game::Ask>(), [](auto&) { return nullptr; });
  ptrdiff_t sockets = 0;
  ptrdiff_t threads = 0;
  int closed = 0;
  for (int i = 0; i < 1000; ++i) {
    events.clear();
    ASSERT_TRUE(Start());
    // Every fourth round disconnects without waiting to be connected. Of the others, odd rounds
    // are cut by the server and even ones closed by the client.
    if (i % 4 != 0) {
      ASSERT_TRUE(PumpUntilEvents(2)) << i;
      EXPECT_TRUE(client.IsHandshake());  // whenever the connection before it ends
    }
    client.Request(Numbered<Game::Ask>(i), [&](auto& error, auto&) { closed += error->Message() == "closed"; });
    if (i % 2 != 0) server.Cut();
    if (i % 2 == 0) client.Disconnect();
    ASSERT_TRUE(PumpUntil([&] { return !events.empty() && events.back().starts_with("disconnected"); })) << i;
    // Every request must fail exactly once by now, also one made before the handshake.
    ASSERT_EQ(closed, i + 1);
    if (i == 10) {
      // Measured after a few rounds and with no client left on the server, whose sockets count too
      // because it lives in this process.
      ASSERT_TRUE(PumpUntil([&] { return server.ClientCount() == 0; }));
      sockets = count("/proc/self/fd");
      threads = count("/proc/self/task");
    }
  }
  EXPECT_TRUE(PumpUntil([&] { return server.ClientCount() == 0 && count("/proc/self/fd") <= sockets; }));
  EXPECT_TRUE(PumpUntil([&] { return count("/proc/self/task") <= threads; }));
}

}  // namespace
