/*
 * Runs framed sessions over loopback sockets; the parameterized tests run once with the threaded
 * and once with the asynchronous session. A Told listener collects the callbacks as lines of text,
 * and a test takes them with Next, which waits for them, before it compares or goes on. The
 * loopback peer reads and writes raw frames, so the bytes are checked too. Numbered is the one
 * type that the codec knows, and its id is enough to recognize a message in lines and frames
 * alike.
 */
#include <gtest/gtest.h>
#include <condition_variable>
#include <future>
#include <thread>

#include "core/time/clock.h"
#include "io/byte_order.h"
#include "io/codec/wire_codec.h"
#include "io/memory_streams.h"
#include "io/registry/message_factory_generator.h"
#include "net/framed/framing.h"
#include "net/framed/net_client.h"
#include "net/framed/receive_buffer.h"
#include "net/framed/simple_externalizable_codec.h"
#include "net/framed/sockets/abstract_socket_session.h"
#include "net/framed/sockets/net_session_async.h"
#include "net/framed/sockets/net_session_threaded.h"
#include "servers/loopback.h"
#include "support/core/log_recorder.h"

namespace QuarnCore::Net {

// Its body is its id.
struct Numbered : Protocol::NetMessage {
  void WriteExternal(IO::IOutputStream& output) const override { output.PutS32(MessageID()); }
  void ReadExternal(IO::IInputStream& input) override { SetMessageID(input.GetS32()); }
  const Type& RuntimeType() const override { return TypeOf<Numbered>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Tests.Numbered", Base<NetMessage>, IO::MessageTypeAttribute(7));
  }
};

// Has no MessageTypeAttribute and is not registered in NumberCodec, so the codec refuses it and a
// session has to skip it.
struct Unregistered : Protocol::NetMessage {
  void WriteExternal(IO::IOutputStream&) const override {}
  void ReadExternal(IO::IInputStream&) override {}
  const Type& RuntimeType() const override { return TypeOf<Unregistered>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Tests.Unregistered", Base<NetMessage>);
  }
};

namespace {

using Lines = std::vector<std::string>;

Ref<Numbered> Number(int32_t id) {
  const auto message = New<Numbered>();
  message->SetMessageID(id);
  return message;
}

std::string Words(std::vector<int32_t> words) {
  return {reinterpret_cast<const char*>(words.data()), 4 * words.size()};
}

std::string Frame(int32_t id) {
  // The length counts the type and the body but not itself: 4 + 4 = 8, then type 7, then the id. A
  // frame is therefore 12 bytes on the wire.
  return Words({8, 7, id});
}

Ref<Protocol::INetPackageCodec> NumberCodec() {
  const auto types = New<IO::MessageFactoryGenerator>();
  types->RegistExternalizable(TypeOf<Numbered>());
  return New<Protocol::SimpleExternalizableCodec>(types);
}

// What a session tells, from whichever thread.
struct Told : INetSessionListener {
  void sessionOpened(INetSession& session) override { Add("opened", &session); }
  void sessionClosed(INetSession& session) override { Add("closed", &session); }
  void messageReceived(INetSession& session, const Ref<Object>& data) override { Add("got " + IdOf(data), &session); }
  void messageSent(INetSession& session, const Ref<Object>& data) override { Add("sent " + IdOf(data), &session); }
  void onError(INetSession& session, const std::exception_ptr& err) override {
    Add("error " + MessageOf(err), &session);
  }

  static std::string IdOf(const Ref<Object>& data) { return std::to_string(As<Protocol::IMessage>(data)->MessageID()); }
  void Add(const std::string& line, INetSession* session = nullptr) {
    {
      const std::lock_guard guard(lock);
      lines.push_back(line);
      added.notify_all();
    }
    // Runs after the lock is released, since a reaction may close or open the session, which adds
    // lines from within and would lock the mutex twice. The session is dereferenced here, so
    // callers that pass none must leave react unset.
    if (react) react(line, *session);
  }
  // The next lines, once there are so many.
  Lines Next(size_t count) {
    std::unique_lock guard(lock);
    // After 30 seconds it gives back what there is, so a missing line fails a comparison instead
    // of hanging the test. Lines beyond count stay for the next call.
    added.wait_for(guard, std::chrono::seconds(30), [&] { return lines.size() >= count; });
    const Lines next(lines.begin(), lines.begin() + std::min(count, lines.size()));
    lines.erase(lines.begin(), lines.begin() + next.size());
    return next;
  }

  std::function<void(const std::string& line, INetSession& session)> react;
  std::mutex lock;
  std::condition_variable added;
  Lines lines;
};

struct FramedSessionTest : testing::TestWithParam<bool> {
  // Disposed here, in the body, while the members that the callbacks use still exist.
  ~FramedSessionTest() override { session->Dispose(); }

  bool Async() const { return GetParam(); }
  Support::LoopbackPeer Open() {
    EXPECT_TRUE(session->Open(server.Address(), NumberCodec(), told));
    EXPECT_EQ(told->Next(1), Lines{"opened"});
    return server.Accept();
  }

  LogRecorder log;
  Support::LoopbackListener server;
  const Ref<Told> told = New<Told>();
  const Ref<INetSession> session =
      Async() ? Ref<INetSession>(New<Sockets::NetSessionAsync>()) : New<Sockets::NetSession>();
};
INSTANTIATE_TEST_SUITE_P(, FramedSessionTest, testing::Bool(),
                         [](auto& it) { return it.param ? "Async" : "Threaded"; });

TEST_P(FramedSessionTest, SendsInOrderFromTheStartAndSkipsWhatTheCodecRefuses) {
  session->Send(Number(9));  // nowhere to go
  ASSERT_TRUE(session->Open(server.Address(), NumberCodec(), told));
  EXPECT_FALSE(session->Open("other:1", NumberCodec(), told));
  session->Send(Number(1));
  EXPECT_EQ(told->Next(2), (Lines{"opened", "sent 1"}));
  session->Send(New<Unregistered>());
  session->Send(Number(2));
  session->Send(Number(3));
  EXPECT_EQ(told->Next(2), (Lines{"sent 2", "sent 3"}));

  const Support::LoopbackPeer peer = server.Accept();
  EXPECT_EQ(session->RemoteAddress()->ToString(), session->URL());
  EXPECT_TRUE(session->Close());
  EXPECT_FALSE(session->Close());
  // Asks for more than the 36 bytes of three frames, so the 9 that was sent too early would show
  // up here as well; the close ends the read.
  EXPECT_EQ(peer.Read(99), Frame(1) + Frame(2) + Frame(3));
  EXPECT_EQ(told->Next(1), Lines{"closed"});
  EXPECT_EQ(session->TotalSentPackages(), 3);
  EXPECT_EQ(session->TotalSentBytes(), 36);
  EXPECT_TRUE(log.Contains("Unknow Protocol : >>>0x0<<< - Tests.Unregistered"));
}

TEST_P(FramedSessionTest, ReceivesPastUnknownIdsAndFailingListeners) {
  told->react = [](const std::string& line, INetSession&) {
    if (line != "opened" && line != "got 2") throw Exception("over " + line);
  };
  const Support::LoopbackPeer peer = Open();
  // Single-byte writes can split a frame anywhere. The middle one has length 4, a type with no
  // body, and the unregistered type 255: it counts in the 32 bytes (12 + 8 + 12) but not in the
  // two packages.
  for (const char byte : Frame(1) + Words({4, 255}) + Frame(2)) peer.Write({&byte, 1});
  peer.HangUp();
  EXPECT_EQ(told->Next(5), (Lines{"got 1", "error over got 1", "got 2",
                                  Async() ? "error endReceive: Receive 0 bytes!" : "error EOF of stream", "closed"}));
  EXPECT_EQ(session->TotalRecvPackages(), 2);
  EXPECT_EQ(session->TotalRecvBytes(), 32);
  EXPECT_TRUE(log.Contains(">>>0xFF<<<"));
}

TEST_P(FramedSessionTest, ABadFrameEndsItAndItOpensAgain) {
  // The texts differ where the two sessions treat a length differently: after -1 the threaded one
  // goes on to the next word and fails at -2, while the asynchronous one fails at -1 itself. The
  // last frame has 8 bytes of body, of which Numbered reads 4, and the rest left over is an error
  // too.
  const std::pair<std::string, std::string> cases[] = {
      {Words({0}), Async() ? "Receive 0 bytes!" : "received negative trunk size=0"},
      {Words({-1, -2}), Async() ? "received negative trunk size=-1" : "received negative trunk size=-2"},
      {Words({Framing::kMaxBodyLength + 1}), "received trunk size=16777217 out of limit=16777216"},
      {Words({12, 7, 1, 1}), "can not decode full trunk size=12 type=Tests.Numbered"}};
  for (const auto& [bytes, message] : cases) {
    const Support::LoopbackPeer peer = Open();
    peer.Write(bytes);
    EXPECT_EQ(told->Next(2), (Lines{(Async() ? "error endReceive: " : "error ") + message, "closed"}));
    EXPECT_FALSE(session->IsConnected());
    // The asynchronous session has already closed itself, so nothing is left for Close; on the
    // threaded one Close still returns true, though it is no longer connected.
    EXPECT_EQ(session->Close(), !Async());
  }
}

TEST_P(FramedSessionTest, AFailedOpenIsReported) {
  EXPECT_FALSE(session->Open("no port", NumberCodec(), told));
  EXPECT_TRUE(told->Next(1).at(0).starts_with(Async() ? "error \n[Open:]no port\n" : "error /n[Open:]no port/n"));
  EXPECT_FALSE(session->Close());

  server.Close();
  // The asynchronous Open only starts the connect and returns true; the refusal comes later
  // through the listener, followed by "closed" with no "opened" before it.
  EXPECT_EQ(session->Open(server.Address(), NumberCodec(), told), Async());
  EXPECT_NE(told->Next(1).at(0).find("Connection refused"), std::string::npos);
  if (Async()) {
    EXPECT_EQ(told->Next(1), Lines{"closed"});
  }
  EXPECT_EQ(session->Close(), !Async());
}

TEST_P(FramedSessionTest, AFailureOverTheOpeningClosesTheConnection) {
  told->react = [](const std::string& line, INetSession&) {
    if (line == "opened") throw Exception("no");
  };
  const Support::LoopbackPeer peer = Open();
  EXPECT_EQ(told->Next(2).back(), "closed");
  EXPECT_EQ(peer.Read(1), "");
}

TEST_P(FramedSessionTest, TheOldConnectionLeavesOneThatACallbackHasOpenedAlone) {
  told->react = [this](const std::string& line, INetSession& own) {
    if (line != "got 1") return;
    // Replaces the connection from inside its own callback, with frame 2 of the old one already
    // written. That frame must not be reported, nor may the old peer's hang-up end the new
    // connection.
    own.Close();
    own.Open(server.Address(), NumberCodec(), told);
  };
  const Support::LoopbackPeer old = Open();
  old.Write(Frame(1) + Frame(2));
  EXPECT_EQ(told->Next(3), (Lines{"got 1", "closed", "opened"}));
  const Support::LoopbackPeer fresh = server.Accept();
  old.HangUp();
  fresh.Write(Frame(3));
  EXPECT_EQ(told->Next(1), Lines{"got 3"});
  EXPECT_TRUE(session->IsConnected());
}

TEST_P(FramedSessionTest, AClientCompletesEachRequestOnceAndDropsTheRestAtTheClose) {
  ManualClock clock;
  Client::NetClient client(session, NumberCodec());
  const auto tell = [told = told](const char* what) {
    return [=](auto& request) {
      told->Add(what + std::to_string(request.MessageID));
      throw Exception("only logged");
    };
  };
  session->OnSessionClosed.Subscribe([told = told](INetSession&) { told->Add("closed"); });
  ASSERT_TRUE(client.Connect(server.Address()));
  // The client numbers its requests itself from 1, whatever id the message had; SendResponse keeps
  // the 77 that it is given.
  const auto typed = client.SendTRequest<Numbered, Unregistered>(Number(0), tell("answered "), tell("late "));
  client.SendRequest(Number(0), tell("answered "), tell("late "), 0);
  client.SendRequest(Number(0), tell("answered "), tell("late "), 1);
  client.SendResponse(Number(0), 77);

  const Support::LoopbackPeer peer = server.Accept();
  EXPECT_EQ(peer.Read(48), Frame(1) + Frame(2) + Frame(3) + Frame(77));
  // Only the first answer to 1 counts: the repeated one and 77, which no request has, must leave
  // no line.
  peer.Write(Frame(1) + Frame(1) + Frame(77));
  EXPECT_EQ(told->Next(1), Lines{"answered 1"});
  EXPECT_THROW(typed->TResponseMessage(), InvalidCastError);
  // A request is late once more time than its timeout has gone by: 1 ms is over the 0 of request
  // 2, but not over the 1 of request 3. The hang-up then drops 3 without a call.
  clock.AdvanceMS(1);
  EXPECT_EQ(told->Next(1), Lines{"late 2"});
  peer.Write(Frame(2));
  peer.HangUp();
  EXPECT_EQ(told->Next(1), Lines{"closed"});

  session->Close();
  ASSERT_TRUE(client.Connect(server.Address()));
  // Ids go on counting over a reconnect, so this is request 4, and an answer to the dropped 3
  // cannot be taken for it.
  client.SendRequest(Number(0), tell("answered "));
  const Support::LoopbackPeer again = server.Accept();
  again.Write(Frame(3) + Frame(4));
  EXPECT_EQ(told->Next(1), Lines{"answered 4"});
  client.Dispose();
}

TEST(ThreadedSessionTest, WhatIsSentWhileItConnectsWaits) {
  const Support::LoopbackListener server;
  const auto told = New<Told>();
  const auto session = New<Sockets::NetSession>();
  for (int round = 0; round < 50; ++round) {
    const auto opening = std::async(std::launch::async, [&] { session->Open(server.Address(), NumberCodec(), told); });
    while (!session->Session()) std::this_thread::yield();
    // Session() can be set before Open returns, so this may fall in the middle of the connect;
    // fifty rounds make such a moment more likely.
    session->Send(Number(round));
    ASSERT_EQ(server.Accept().Read(12), Frame(round));
    opening.wait();
    session->Close();
  }
}

TEST(AsyncSessionTest, WhatWasSentBeforeTheCloseArrives) {
  const Support::LoopbackListener server;
  const auto told = New<Told>();
  const auto session = New<Sockets::NetSessionAsync>();
  for (int round = 0; round < 50; ++round) {
    // The loop below also throws away the "sent" and "closed" lines that the round before left.
    ASSERT_TRUE(session->Open(server.Address(), NumberCodec(), told));
    while (told->Next(1) != Lines{"opened"}) continue;
    for (const int id : {1, 2, 3}) session->Send(Number(id));
    session->Close();
    // Accepted only after the close: the connection and its 36 bytes wait in the system until
    // then.
    ASSERT_EQ(server.Accept().Read(99), Frame(1) + Frame(2) + Frame(3)) << round;
  }
}

// A message is one byte; 0 is refused.
struct ByteSession : AbstractSocketSession {
  bool doEncode(IO::Stream& output, const Ref<Object>& send_msg, int32_t& sendBytes) override {
    const int32_t id = As<Numbered>(send_msg)->MessageID();
    sendBytes = id != 0;
    if (id != 0) IO::LittleEdian::PutU8(output, static_cast<uint8_t>(id));
    return id != 0;
  }
  bool doDecode(IO::Stream& input, Ref<Object>& msg, int32_t& readBytes) override {
    msg = Number(IO::LittleEdian::GetU8(input));
    readBytes = 1;
    return true;
  }
};

TEST(SocketSessionTest, TellsOfEveryMessageTakenAndEndsWithAFailingSubscriber) {
  const LogRecorder log;
  const Support::LoopbackListener server;
  const auto told = New<Told>();
  const auto session = New<ByteSession>();
  session->OnConnected.Subscribe([=](auto&) { told->Add("connected"); });
  session->OnClosed.Subscribe([=](auto&) { told->Add("closed"); });
  session->OnSent.Subscribe([=](auto&, auto& message) { told->Add("sent " + Told::IdOf(message)); });
  session->OnReceived.Subscribe([](auto&, auto& message) { throw Exception("over " + Told::IdOf(message)); });
  const EventToken errors = session->OnError.Subscribe([=](auto&, auto& error) { told->Add(MessageOf(error)); });

  ASSERT_TRUE(session->ConnectAsync("127.0.0.1", server.Port()));
  EXPECT_FALSE(session->Connect("127.0.0.1", server.Port()));
  EXPECT_TRUE(log.Contains("the socket already connected!"));
  EXPECT_EQ(told->Next(1), Lines{"connected"});
  for (const int id : {0, 65}) session->Send(Number(id));
  // Being told and being counted differ: 0 is told as sent although the encoder refuses it, and
  // only 65 gets into the total and onto the wire, as "A".
  EXPECT_EQ(told->Next(2), (Lines{"sent 0", "sent 65"}));
  EXPECT_EQ(session->TotalSentPackages(), 1);
  const Support::LoopbackPeer peer = server.Accept();
  EXPECT_EQ(peer.Read(1), "A");
  peer.Write("B");
  EXPECT_EQ(told->Next(2), (Lines{"over 66", "closed"}));
  EXPECT_TRUE(session->Close());

  // What the writer has not taken is handed back by the close.
  session->OnError.Unsubscribe(errors);
  // Closes within the connected callback, yet both messages must still be told as sent, ahead of
  // "closed".
  session->OnConnected.Subscribe([](AbstractSocketSession& own) {
    for (const int id : {1, 2}) own.Send(Number(id));
    own.Close();
  });
  session->Connect("127.0.0.1", server.Port());
  EXPECT_EQ(told->Next(4), (Lines{"connected", "sent 1", "sent 2", "closed"}));
  session->SetAttribute("key", 1);
  session->Dispose();
  EXPECT_THROW(session->GetAttribute("key"), KeyNotFoundError);
}

TEST(ReceiveBufferTest, KeepsWhatIsUnread) {
  Utils::ReceiveBuffer buffer(4);
  const uint8_t bytes[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
  buffer.Put(bytes);
  // Ten bytes outgrow the first capacity of 4. Four are then passed over, one more is added behind
  // the unread six, and Over keeps 6 + 1 = 7.
  buffer.Stream().SetPosition(4);
  buffer.Put(std::span(bytes).first(1));
  buffer.Over();
  EXPECT_TRUE(std::ranges::equal(buffer.Stream().Bytes(), std::vector<uint8_t>{4, 5, 6, 7, 8, 9, 0}));
  EXPECT_EQ(buffer.Remaining(), 7);
}

}  // namespace

}  // namespace QuarnCore::Net
