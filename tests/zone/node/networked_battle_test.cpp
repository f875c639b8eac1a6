/*
 * Plays a battle between clients on loopback sockets and a node that runs by itself in real time.
 * The fixture starts the node, puts a host before it and grants seats to Ann and Bob. Tests
 * connect clients, and PlayUntil updates all their mirrors on the test's thread until a condition
 * holds. A client that was replaced or cut off stays in `clients`, so its last state can still be
 * compared.
 */
#include <gtest/gtest.h>
#include <set>

#include "net/framed/sockets/net_session_async.h"
#include "net/framed/sockets/net_session_threaded.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/driver/net_connector_battle.h"
#include "zone/node/loopback_host.h"

namespace QuarnCore::Game3D::Host {
namespace {

// One connection of a player, with its mirror. It always brings a grant of its own making along.
class RemoteBattle : public Slave::NetConnectorBattle,
                     public Net::INetSessionListener,
                     public std::enable_shared_from_this<RemoteBattle> {
 public:
  RemoteBattle(const TestZone& t, std::string address, const std::string& uuid, const std::string& token, bool async)
      : NetConnectorBattle(t.DataRoot, nullptr, RoomOf(uuid), OwnGrant(uuid, token), token),
        address_(std::move(address)),
        session_(async ? Ref<Net::INetSession>(New<Net::Sockets::NetSessionAsync>())
                       : New<Net::Sockets::NetSession>()) {
    Layer().ActorSyncMode = Zone::SyncMode::ForceByServer;
    Disconnectd.Subscribe([this](auto&) { lost = true; });
    Layer().GameOver.Subscribe([this](auto&, bool victory, auto&) { won = victory; });
  }

  Net::INetSession& Session() const override { return *session_; }
  void Start() override {
    // The session gets a reference to its listener, so the client must already be owned by a Ref.
    // That is why opening can't move into the constructor, and why the fixture later waits for the
    // reference to be dropped.
    session_->Open(address_, New<GameData::BattleCodec>(Layer().Templates(), false), shared_from_this());
  }
  void Stop() override { session_->Close(); }

  bool lost = false;
  std::optional<bool> won;

 private:
  static Ref<ZoneServer::PlayerWillConnectResponseB2R> RoomOf(const std::string& uuid) {
    const auto room = New<ZoneServer::PlayerWillConnectResponseB2R>();
    room->PlayerUUID = uuid;
    room->Room = New<ZoneServer::RoomInfo>();
    return room;
  }
  static Ref<ZoneServer::PlayerWillConnectRequestR2B> OwnGrant(const std::string& uuid, const std::string& token) {
    const auto grant = New<ZoneServer::PlayerWillConnectRequestR2B>();
    grant->PlayerUUID = uuid;
    grant->Token = token;
    return grant;
  }

  void sessionOpened(Net::INetSession& s) override { callback_sessionOpened(s); }
  void sessionClosed(Net::INetSession& s) override { callback_sessionClosed(s); }
  void messageReceived(Net::INetSession& s, const Ref<Object>& data) override { callback_messageReceived(s, data); }
  void messageSent(Net::INetSession& s, const Ref<Object>& data) override { callback_messageSent(s, data); }
  // Left empty, since the tests learn of a lost line from `lost`.
  void onError(Net::INetSession&, const std::exception_ptr&) override {}

  const std::string address_;
  const Ref<Net::INetSession> session_;
};

struct NetworkedBattleTest : testing::Test {
  NetworkedBattleTest() {
    t.Unit(kHero, TestZone::UnitType::TYPE_PLAYER).BaseSkillID = t.MeleeSkill(kStrike, 50);
    t.Prepare();
    StartZoneNode();
    ZoneNodeConfig config;
    config.GAME_UPDATE_INTERVAL_MS = 10;
    config.CLIENT_UPDATE_LOOK_IN_INTERVAL_MS = 20;
    node = ZoneHostFactory::Factory().CreateServerZoneNode(New<QuietServer<>>(), t.DataRoot, config);
    node->StartAsync(t.Scene).Result();
    host.emplace(node);
    // Both seats must be granted before a client connects, as the host turns away a name it
    // doesn't know. The two differ in force, which decides who has won.
    host->Grant("ann", "ann's secret", kHero, 1, {10, 10, 0});
    host->Grant("bob", "bob's secret", kHero, 2, {11.2f, 10, 0});
  }
  ~NetworkedBattleTest() override {
    // The node stops first, as the host needs it stopped before its own end. Closing the clients
    // and then the host ends the threads that still hold references to them.
    node->Stop();
    for (const auto& client : clients) client->Stop();
    host.reset();
    // The other threads let go of these soon.
    while (node.use_count() > 1) std::this_thread::yield();
    for (const auto& client : clients) {
      while (client.use_count() > 1) std::this_thread::yield();
      // Reached when the fixture holds the last reference, so the mirror isn't taken apart while a
      // session thread uses it.
      client->Dispose();
    }
  }

  RemoteBattle& Connect(const std::string& uuid, const std::string& token) {
    // Mixes both kinds of session: connections 0 and 3 are async, 1 and 2 threaded. In the long
    // test Ann thus goes from async to threaded, and Bob the other way. The returned reference
    // stays good when the vector grows, since the vector holds only Refs.
    clients.push_back(New<RemoteBattle>(t, host->Address(), uuid, token, clients.size() % 3 == 0));
    clients.back()->Start();
    return *clients.back();
  }
  bool PlayUntil(FunctionRef<bool()> done) {
    // Gives up after 6000 frames of at least 5 ms, so 30 seconds or more. `done` is asked once
    // again after the loop, so it has to stay true once it was.
    for (int frame = 0; frame < 6000 && !done(); ++frame) {
      for (const auto& client : clients) {
        client->BeginUpdate(5);
        client->Update();
      }
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return done();
  }
  // Until both are in, and each sees the other.
  bool Meet(RemoteBattle& a, RemoteBattle& b) {
    const auto sees = [](RemoteBattle& one, RemoteBattle& other) {
      return one.Actor() && other.Actor() && one.Layer().Objects().GetUnit(other.Actor()->ObjectID());
    };
    if (!PlayUntil([&] { return sees(a, b) && sees(b, a); })) return false;
    for (RemoteBattle* client : {&a, &b}) client->Actor()->SendReady();
    return true;
  }
  bool StrikeUntil(RemoteBattle& attacker, RemoteBattle& victim, int32_t hp) {
    return PlayUntil([&, wait = 0]() mutable {
      if (victim.Actor()->HP() <= hp) return true;
      // Sent on the calls where `wait` is 0, 200, 400 and so on, about once a second at 5 ms a
      // frame. The repeats help when a strike comes to nothing; the check of HP above ends them.
      if (wait++ % 200 == 0) attacker.Actor()->SendUnitLaunchSkill(kStrike, victim.Actor()->ObjectID());
      return false;
    });
  }

  static constexpr int32_t kHero = 1, kStrike = 10;
  TestZone t;
  Ref<ZoneNode> node;
  std::optional<LoopbackHost> host;
  std::vector<Ref<RemoteBattle>> clients;
};

TEST_F(NetworkedBattleTest, TwoPlayersFightLoseTheLineComeBackAndHearOfTheEnd) {
  RemoteBattle& ann = Connect("ann", "ann's secret");
  RemoteBattle& bob = Connect("bob", "bob's secret");
  ASSERT_TRUE(Meet(ann, bob)) << testing::PrintToString(t.TakeErrors());
  node->QueuePlayerTaskAsync("bob", [](InstancePlayer* player) {
    // Hung on the unit, not on the connection. Bob comes back to this same unit, so the handler
    // set here still ends the game after his line was cut, with force 1, Ann's, as the winner.
    player->OnDead.Subscribe([](InstanceUnit& dead, auto&) { dead.Parent().GameOver(1, "bob is down"); });
  });
  ASSERT_TRUE(StrikeUntil(ann, bob, 50));

  host->CutLine("bob");
  ASSERT_TRUE(PlayUntil([&] { return bob.lost; }));
  EXPECT_FALSE(ann.lost);  // until her next connection takes over
  RemoteBattle& ann_again = Connect("ann", "ann's secret");
  RemoteBattle& bob_again = Connect("bob", "bob's secret");
  // Ann's first line was never cut. It ends because the host hangs up the old line when it admits
  // the new one.
  ASSERT_TRUE(Meet(ann_again, bob_again) && PlayUntil([&] { return ann.lost; }));
  EXPECT_EQ(bob_again.Actor()->ObjectID(), bob.Actor()->ObjectID());
  EXPECT_EQ(bob_again.Actor()->HP(), 50);

  ASSERT_TRUE(StrikeUntil(ann_again, bob_again, 0));
  ASSERT_TRUE(PlayUntil([&] { return ann_again.won && bob_again.won; }));
  EXPECT_TRUE(*ann_again.won && !*bob_again.won);
  // What the cut and replaced sockets may leave behind, depending on which side notices first. An
  // error with other words fails the test.
  const std::set<std::string> of_a_cut_line = {"EOF of stream", "Receive 0 bytes!", "Connection reset by peer",
                                               "Broken pipe"};
  for (const std::string& error : t.TakeErrors()) EXPECT_TRUE(of_a_cut_line.contains(error)) << error;
}

TEST_F(NetworkedBattleTest, AGrantOfTheClientsOwnMakingOpensNoDoor) {
  // The name is one that was granted, but with another token. The host hangs up without asking the
  // node, so nobody is counted there.
  RemoteBattle& forger = Connect("ann", "made up");
  ASSERT_TRUE(PlayUntil([&] { return forger.lost; }));
  EXPECT_EQ(node->PlayerCount(), 0);
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
