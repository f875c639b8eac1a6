/*
 * Tests the client's battle connector without a network. NotedBattle calls the connector's session
 * callbacks itself, and NotingSession collects what the connector sends. Frame() plays one frame
 * of the client: it gives the time that has passed and then updates, which is when queued tasks
 * run, messages reach the listeners and pings go out.
 */
#include <thread>

#include "zone/mirror/driver/net_connector_battle.h"
#include "zone/mirror/mirror_test.h"

namespace QuarnCore::Game3D::Slave {
namespace {

// Keeps what is sent.
struct NotingSession : Net::INetSession {
  void Send(const Ref<Object>& data) override { sent.push_back(data); }
  std::string ToString() const override { return "line"; }

  bool IsConnected() const override { return true; }
  int64_t TotalSentBytes() const override { return 0; }
  int64_t TotalRecvBytes() const override { return 0; }
  int64_t TotalSentPackages() const override { return std::ssize(sent); }
  int64_t TotalRecvPackages() const override { return 0; }
  Any GetAttribute(const std::string&) const override { return {}; }
  void SetAttribute(const std::string&, const Any&) override {}
  void RemoveAttribute(const std::string&) override {}
  bool ContainsAttribute(const std::string&) const override { return false; }
  std::vector<std::string> GetAttributeKeys() const override { return {}; }
  std::string URL() const override { return {}; }
  std::optional<Net::IPEndPoint> RemoteAddress() const override { return {}; }
  bool Open(const std::string&, Ref<Protocol::INetPackageCodec>, Ref<Net::INetSessionListener>) override {
    return true;
  }
  bool Close() override { return true; }
  void Dispose() override {}

  std::vector<Ref<Object>> sent;
};

// Start, Stop and Receive take the place of the network: each goes straight to the connector's
// callback, on the thread that calls it.
struct NotedBattle : NetConnectorBattle {
  NotedBattle(Ref<Editor::EditorTemplates> root, NotingSession& session)
      : NetConnectorBattle(std::move(root), nullptr, Admission(), nullptr, "ticket"), session(session) {}

  // Static because it supplies an argument for the base constructor, before this object exists.
  // The room and player set here come back in the request to enter.
  static Ref<ZoneServer::PlayerWillConnectResponseB2R> Admission() {
    const auto room = New<ZoneServer::PlayerWillConnectResponseB2R>();
    room->PlayerUUID = "ann";
    room->Room = New<ZoneServer::RoomInfo>();
    room->Room->RoomID = "arena";
    return room;
  }
  Net::INetSession& Session() const override { return session; }
  void Start() override { callback_sessionOpened(session); }
  void Stop() override { callback_sessionClosed(session); }
  void Receive(const Ref<Object>& data) { callback_messageReceived(session, data); }
  void Frame(int32_t intervalMS) { BeginUpdate(intervalMS), Update(); }

  NotingSession& session;
};

struct BattleDriverTest : MirrorTest {
  // Declared before battle, which keeps a reference to it, so that battle is destroyed first.
  NotingSession session;
  std::unique_ptr<NotedBattle> battle = std::make_unique<NotedBattle>(root, session);
};

TEST_F(BattleDriverTest, EntersItsRoomAndPingsByTheMirrorsTime) {
  battle->SetPingIntervalMS(200);
  battle->Start();
  // Three frames of 400 ms give the request to enter and two pings, not one ping for every 200 ms.
  // The interval is measured by the time given to Frame, so the test need not wait.
  for (int frame = 0; frame < 3; ++frame) battle->Frame(400);
  ASSERT_EQ(session.sent.size(), 3u);
  const auto enter = Cast<ZoneServer::EnterRoomRequestC2B>(session.sent[0]);
  EXPECT_EQ((Lines{*enter->RoomID, *enter->PlayerUUID, *enter->Token}), (Lines{"arena", "ann", "ticket"}));
  EXPECT_TRUE(As<Zone::Ping>(session.sent[1]) && As<Zone::Ping>(session.sent[2]));
}

TEST_F(BattleDriverTest, RunsItsTasksBeforeTheMessagesAndGoesOnAfterAFailure) {
  battle->HandleMessage.Subscribe([this](auto&...) { heard.push_back("driver"); });
  battle->Layer().MessageReceived.Subscribe([this](auto&...) { heard.push_back("mirror"); });
  battle->QueueTask([](AbstractBattle&) { throw Exception("a task fails"); });
  std::jthread network([&] { battle->Receive(New<ZoneServer::KickedByServerNotifyB2C>()); });
  battle->KickMessage();  // for the thread sanitizer
  network.join();
  // The kick is known once the message has been received, before any frame, while the listeners
  // below are served by Frame.
  EXPECT_NE(battle->KickMessage(), nullptr);
  battle->Frame(50);
  // The driver's listeners hear the message before the mirror's, and the task that threw has not
  // kept it from either.
  EXPECT_EQ(heard, (Lines{"driver", "mirror"}));
  EXPECT_TRUE(log.Contains("a task fails"));
}

TEST_F(BattleDriverTest, AnAgentThatEndsWithADestroyedDriverSendsNothing) {
  struct Runner : AbstractAgent {
    // The agent does not end by itself, so its OnEnd can only come from the destruction of the
    // driver.
    bool IsEnd() const override { return false; }
    bool IsDuplicate() const override { return false; }
  };
  Enter();
  const auto lock = New<Zone::LockActorEvent>();
  lock->UnitData = Record(kActorID, {5, 5, 0});
  battle->Layer().doEvent(New<Zone::ClientEnterScene>("uuid", scene->ID, 8, 10.0f, 1.0f, "1"));
  battle->Layer().doEvent(lock);
  battle->Actor()->Agents().AddAgent(New<Runner>())->OnEnd.Subscribe([this](AbstractAgent& agent) {
    heard.push_back("end");
    agent.Owner()->SendUnitStopMove();
  });
  // Drops what the setup may have sent, so that anything found later comes from the end of the
  // agent.
  session.sent.clear();
  battle = nullptr;
  // This shows that the handler did run and ask for a stop; without it, an empty session would
  // prove nothing.
  EXPECT_EQ(heard, Lines{"end"});
  EXPECT_TRUE(session.sent.empty());
}

}  // namespace

}  // namespace QuarnCore::Game3D::Slave
