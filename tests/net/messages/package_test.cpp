/*
 * Checks packages byte by byte in both directions, without a socket. A package is one byte of
 * kind, three bytes with the length of what follows, lowest byte first, and then the body. The
 * body of a message opens with a byte for its type, four bytes of send number unless it is a push,
 * and four bytes of route. Sending tests fill one package and compare its whole buffer; receiving
 * tests pass raw bytes through Receive, which must run before anything is read. Both packages are
 * reused within a test, so leftovers of an earlier use would show up.
 */
#include "net/messages/package.h"

#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "net/messages.h"
#include "net/messages/message_pool.h"

using namespace QuarnCore;
using namespace QuarnCore::Sandrel;
using IO::BinaryMessage;
using IO::ByteArray;

namespace {

using Bytes = std::vector<uint8_t>;

struct PackageTest : testing::Test {
  const Ref<IO::MessageFactoryGenerator> codec = Game::Codec();
  SandrelClient::MessagePool::SendMessage sent{*codec};
  SandrelClient::MessagePool::RecvMessage received{*codec};

  Bytes Sent() const { return {sent.Bytes().begin(), sent.Bytes().end()}; }

  // As the transport does it.
  void Receive(const Bytes& bytes) {
    // Empties the package first, as tests call this several times on the same one.
    received.Disposing();
    // The head has to be read before the rest is filled in, since it tells the length. The input
    // must have at least these four bytes.
    received.FillBuffer(std::span(bytes).first(4));
    received.ReadHead();
    received.FillBuffer(std::span(bytes).subspan(4));
    received.BeginBody();
    received.SetBufferPosition(received.BodyStartPistion());
  }

  static std::string ErrorOf(const std::function<void()>& call) {
    try {
      call();
    } catch (const std::exception& error) {
      return error.what();
    }
    return "no error";
  }
};

TEST_F(PackageTest, LaysOutEveryPackageAsTheServerReadsIt) {
  auto ask = New<Game::Ask>();
  ask->number = 0x01020304;
  const auto three = New<ByteArray>(ByteArray{7, 8, 9});
  const auto system = [this](auto message) {
    sent.InitWithSystemMessage(message);
    return Sent();
  };

  sent.InitWithMessage(MessageType::MSG_REQUEST_C2S, 0xA0B0C0D0, Ref<IO::ISerializable>(ask));
  // The length is 1 for the type, 4 for the send number, 4 for the route and 4 for the number
  // field, together 13.
  EXPECT_EQ(Sent(), (Bytes{0x04, 13, 0, 0, 1, 0xD0, 0xC0, 0xB0, 0xA0, Game::kAsk, 0, 0, 0, 4, 3, 2, 1}));
  sent.InitWithMessage(MessageType::MSG_NOTIFY, 5, Ref<IO::ISerializable>(ask));
  // A push carries no send number, so the 5 is dropped and the length falls from 13 to 9.
  EXPECT_EQ(Sent(), (Bytes{0x04, 9, 0, 0, 0, Game::kAsk, 0, 0, 0, 4, 3, 2, 1}));
  sent.InitWithMessage(MessageType::MSG_REQUEST_C2S, 1, BinaryMessage::FromSegment(-2, {three, 1, 2}));
  // The segment starts at index 1 and takes two bytes, hence 8 and 9 without the 7. Route -2 is
  // written as 0xFFFFFFFE.
  EXPECT_EQ(Sent(), (Bytes{0x04, 11, 0, 0, 1, 1, 0, 0, 0, 0xFE, 0xFF, 0xFF, 0xFF, 8, 9}));
  sent.InitWithMessage(MessageType::MSG_NOTIFY, 0, BinaryMessage::FromRoute(3));
  EXPECT_EQ(Sent(), (Bytes{0x04, 5, 0, 0, 0, 3, 0, 0, 0}));

  auto handshake = New<SystemHandshake>();
  handshake->user = New<Game::Login>();
  EXPECT_EQ(system(handshake), (Bytes{0x01, 8, 0, 0, Game::kLogin, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF}));
  auto ack = New<SystemHandshakeAck>();
  ack->remote_info = "A";
  ack->heartbeat_interval_ms = 500;
  // The text "A" takes a count of 1 in two bytes and then one unit of two bytes; 500 is 0x01F4.
  EXPECT_EQ(system(ack), (Bytes{0x02, 12, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF, 1, 0, 'A', 0, 0xF4, 1, 0, 0}));
  auto beat = New<SystemHeartbeat>();
  beat->time = 258;
  EXPECT_EQ(system(beat), (Bytes{0x03, 8, 0, 0, 2, 1, 0, 0, 0, 0, 0, 0}));
  EXPECT_EQ(system(New<SystemKick>()), (Bytes{0x05, 2, 0, 0, 0xFF, 0xFF}));
}

TEST_F(PackageTest, WritesTheLengthInThreeBytesAndRefusesMore) {
  // One array serves all the calls, which differ in how much of it they send.
  const auto body = New<ByteArray>(IProtocol::kLengthLimit);
  const auto send = [&](int32_t length) {
    sent.InitWithMessage(MessageType::MSG_NOTIFY, 0, BinaryMessage::FromSegment(1, {body, 0, length}));
  };
  // The type and the route add 5 bytes, so the package length becomes 66051, which is 0x010203 and
  // is written as 3, 2, 1.
  send(66051 - 5);
  EXPECT_EQ((Bytes{sent.Bytes().begin(), sent.Bytes().begin() + 4}), (Bytes{4, 3, 2, 1}));
  send(0xFFFFFF - 5);
  EXPECT_EQ(sent.PkgLength, 0xFFFFFF);
  EXPECT_THROW(send(0x1000000 - 5), PackageLengthError);
}

TEST_F(PackageTest, RefusesWhatIsNoMessage) {
  const auto notify = MessageType::MSG_NOTIFY;
  EXPECT_EQ(ErrorOf([&] { sent.InitWithMessage(notify, 0, BinaryMessage::Null()); }), "Sending Body Is Empty");
  sent.Disposing();
  EXPECT_EQ(ErrorOf([&] { sent.InitWithMessage(notify, 0, New<Game::Unknown>()); }),
            "Can not find object codec : Type=Unknown");
  EXPECT_EQ(ErrorOf([&] { sent.InitWithSystemMessage(nullptr); }), "Unknown System Message : ");
  sent.InitWithHead(PackageType::PKG_KICK);
  EXPECT_EQ(ErrorOf([&] { sent.BeginEncodeBody(sent.BufferStream(), 3); }), "Only PKG_MESSAGE Can be encode !");
  // The text says that the buffer can't be smaller than the fixed length 4, which is the size of
  // the head.
  EXPECT_EQ(ErrorOf([&] { sent.SetBufferLength(3); }), "缓冲区不能小于固定长度 4");
}

TEST_F(PackageTest, ReadsAMessageOnceForAllItsReaders) {
  // 0x14 is the kind 0x04 with the bit 0x10 set. The final 200 fills the code of the response and
  // leaves no bytes for the number of Tell.
  Receive({0x14, 13, 0, 0, 2, 9, 0, 0, 0, Game::kTell, 0, 0, 0, 200, 0, 0, 0});  // a compressed one is read as it is
  EXPECT_EQ(received.ToString(), "RecvMessage:PkgType=PKG_MESSAGE PkgLength=13 MsgRoute=4");
  EXPECT_EQ(received.MsgSendID, 9u);
  EXPECT_EQ(received.BufferPosition(), 13);
  EXPECT_THROW(received.ReadBody(), Exception);  // cut short behind the code
  EXPECT_THROW(received.ReadBody(), Exception);  // and no half of it is kept
  // A failed read puts the position back to the start of the body: 4 bytes of head and 9 in front
  // of the fields.
  EXPECT_EQ(received.BufferPosition(), 13);
  EXPECT_EQ(received.ReadBodySystemMessage(), nullptr);

  Receive({0x04, 9, 0, 0, 0, Game::kAsk, 0, 0, 0, 4, 3, 2, 1});
  const auto body = received.ReadBody();
  EXPECT_EQ(As<Game::Ask>(body)->number, 0x01020304);
  EXPECT_EQ(received.ReadBody(), body);
  const BinaryMessage bytes = received.ReadBodyBinary();
  EXPECT_EQ(received.ReadBodyBinary().Buffer(), bytes.Buffer());
  received.Disposing();
  // The bytes taken out must outlive the package's next use, so they can't point into a buffer
  // that is emptied here.
  EXPECT_EQ(bytes.Route(), Game::kAsk);
  EXPECT_EQ(*bytes.ToArray(), (ByteArray{4, 3, 2, 1}));
}

TEST_F(PackageTest, ReportsDamagedMessages) {
  // Length 7 covers the type, the send number and just two of the route's four bytes, so Receive
  // itself throws.
  EXPECT_THROW(Receive({0x04, 7, 0, 0, 2, 1, 0, 0, 0, 5, 0}), EOFException);  // the message head is cut
  Receive({0x04, 5, 0, 0, 0, 88, 0, 0, 0});
  // An unknown route passes the head and fails when the body is asked for.
  EXPECT_EQ(ErrorOf([&] { received.ReadBody(); }), "Can not find object codec : ID=88");
  // The body announces a count of 9 and then ends. Reading it twice shows that the failure isn't
  // kept as an empty result.
  Receive({0x05, 2, 0, 0, 9, 0});
  EXPECT_THROW(received.ReadBodySystemMessage(), EOFException);
  EXPECT_THROW(received.ReadBodySystemMessage(), EOFException);
}

}  // namespace
