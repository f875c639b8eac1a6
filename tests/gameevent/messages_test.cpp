/*
 * Takes messages through a channel and through their byte form and back. Delivery depends on the
 * type named at the publish, and encoding on a type number that comes first. Bytes that cannot be
 * read raise an IOError, but an unknown type number yields null and a log entry.
 */
#include "core/collections/array.h"
#include "gameevent/event_fixture.h"
#include "gameevent/messages/event_message_codec.h"

namespace QuarnCore::GameEvent {
namespace {

using MessageTest = EventFixture;
using Bytes = Array<uint8_t>;

// The publish under an empty Any reaches just the untyped subscriber, which then leaves. The
// second reaches the typed one; the third misses it, being published as another type despite
// carrying the same object.
TEST_F(MessageTest, TypedSubscribersMatchTheTypeOfThePublish) {
  MessageChannel channel("c");
  std::string seen;
  channel.Subscribe<Ref<PingPongMessage>>([&](const auto&) { seen += "typed "; });
  EventToken all{};
  all = channel.Subscribe([&](const IMessagePayload&) { seen += "all ", channel.Unsubscribe(all); });
  const auto ping = New<PingPongMessage>();
  channel.Publish(Any(), ping);
  channel.Publish("me", ping);
  channel.Publish<Ref<TargetEventMessage>>("me", ping);
  EXPECT_EQ(seen, "all typed ");
}

TEST_F(MessageTest, BytesFollowTheWireOrder) {
  // Low bytes come first: the type in four bytes, then both texts, each with a two-byte length and
  // two bytes per character, then both numbers.
  EXPECT_EQ(*NewMessage<PingPongMessage>("f", 7, "t", 9)->ToBytes(),
            (Bytes{2, 0, 0, 0, 1, 0, 'f', 0, 1, 0, 't', 0, 7, 0, 0, 0, 9, 0, 0, 0}));
  const auto start = NewMessage<StartEventMessage>("f", 1, "t");
  start->EventDesc = "Some";
  start->Argument = 5;
  const auto report = NewMessage<SyncEventStateMessage>("f", 1, "t", 2);
  report->State = EventState::Failed;
  report->ResultReason = "why";
  report->Content = "what";
  EXPECT_EQ(EventMessage::FromBytes(start->ToBytes())->ToString(), "f->t Some 5");
  EXPECT_EQ(Cast<StartEventMessage>(EventMessage::FromBytes(start->ToBytes()))->MessageID, start->MessageID);
  EXPECT_EQ(start->MessageID->size(), 36u);
  EXPECT_EQ(EventMessage::FromBytes(report->ToBytes())->ToString(), "f->t IsTrigger:False Failed-why what");
}

TEST_F(MessageTest, LongMessagesAreZippedAndDamageRaises) {
  const auto message = New<NamedEventMessage>();
  message->Content = New<Bytes>(102400);
  const auto bytes = message->ToBytes();
  EXPECT_LT(bytes->Length(), 1000);
  EXPECT_EQ(Cast<NamedEventMessage>(EventMessage::FromBytes(bytes))->Content.ToBinary()->Length(), 102400);
  (*bytes)[bytes->Length() - 6] ^= 1;
  for (const Bytes& damaged : {*bytes, Bytes{1, 3, 5, 7}, Bytes{1, 3, 5}}) {
    EXPECT_THROW(EventMessage::FromBytes(New<Bytes>(damaged)), IOError);
  }
  EXPECT_EQ(EventMessage::FromBytes(New<Bytes>(Bytes{6, 0, 0, 0})), nullptr);
  EXPECT_TRUE(log.Contains("Unknow Protocol : >>>6<<<"));
}

}  // namespace
}  // namespace QuarnCore::GameEvent
