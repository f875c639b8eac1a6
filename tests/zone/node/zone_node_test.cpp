/*
 * Drives a zone node through its life and checks what its tasks, players and clients get to hear.
 * Most tests use a stepped node: they queue work from the test thread, then call Step, which moves
 * a manual clock and runs Update, so queued work waits for that Step. A recording player keeps the
 * messages delivered to it for the tests to count or compare. Three tests run nodes on pool
 * threads instead, and there they wait for other threads to let go of each node.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "support/zone_node/test_node.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/chat.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/data/messages/packs.h"
#include "zone/data/messages/sync/forced_sync.h"
#include "zone/data/messages/system_messages.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/objects/object_component.h"
#include "zone/host/spells/instance_spell.h"

namespace QuarnCore::Game3D::Host {

// Shows that a node copies its config by its real class: the first test passes one in and casts
// the copy back to this type.
struct RicherConfig : ZoneNodeConfig {
  int32_t extra = 0;
  QUARN_DESCRIBED(RicherConfig);
};

QUARN_DESCRIBE(RicherConfig) {
  d.Class("Tests.RicherConfig", Base<ZoneNodeConfig>);
  QUARN_FIELD(extra);
}

namespace {

using Lines = std::vector<std::string>;

struct RecordingPlayer : HostPlayer {
  using HostPlayer::HostPlayer;

  // The encoded bytes are ignored, since the tests look at message objects and their buffers. What
  // is pending now is added to got, whose counts run on until a test clears it.
  void Deliver(std::span<const uint8_t>) override { got.insert(got.end(), pending.begin(), pending.end()); }
  template <class T>
  std::vector<PlayerMessageEntry> Got() const {
    std::vector<PlayerMessageEntry> found;
    std::ranges::copy_if(got, std::back_inserter(found), [](auto& entry) { return As<T>(entry.message) != nullptr; });
    return found;
  }
  template <class T>
  size_t Count() const {
    return Got<T>().size();
  }
  Lines FirstNames(size_t count) const {
    Lines names;
    for (size_t i = 0; i < std::min(count, got.size()); ++i) names.emplace_back(got[i].message->RuntimeType().Name());
    return names;
  }

  std::vector<PlayerMessageEntry> got;
};

struct ZoneNodeTest : testing::Test {
  ZoneNodeTest() {
    t.Unit(kHero, TestZone::UnitType::TYPE_PLAYER);
    t.Unit(kDummy);
    t.Prepare();
  }
  // A stop asked for by the test thread is carried out in an Update, hence the Step. Tests that
  // have already stopped their node come through here too.
  ~ZoneNodeTest() override {
    node->Stop();
    Step();
  }

  // Rounds up to whole updates of 33 ms: Step(1100) makes 34 of them, as 33 * 33 = 1089 is still
  // below 1100, and moves the clock by 1122 ms. One big jump would not do, because a long gap is
  // cut short, as the first test shows.
  void Step(int32_t timeMS = 33) {
    for (int32_t passed = 0; passed < timeMS; passed += 33) {
      clock.AdvanceMS(33);
      node->Update();
    }
  }
  EditorScene& Start() {
    node->Start(t.Scene, nullptr);
    Step();
    return *node->Zone();
  }
  ZoneNode::ClientTask Enter(const Ref<HostPlayer>& player, std::optional<Vector3> pos, uint8_t force = 1) {
    return node->PlayerEnterAsync(player, t.DataRoot->Templates()->GetUnit(kHero), force, 3, pos);
  }
  // Step has to precede Result, because nobody else runs the stepped node. Asking for the result
  // also makes a failed entry show here and not later in the test.
  Ref<RecordingPlayer> Join(const std::string& uuid, std::optional<Vector3> pos, uint8_t force = 1) {
    const auto player = New<RecordingPlayer>(uuid);
    const ZoneNode::ClientTask entry = Enter(player, pos, force);
    Step();
    entry.Result();
    return player;
  }
  // A task that is still pending also gives "no error", so ask only after the Step in which it
  // should have ended.
  static std::string ErrorOf(const auto& task) { return task.IsFaulted() ? MessageOf(task.Error()) : "no error"; }

  static constexpr int32_t kHero = 1, kDummy = 2;
  ManualClock clock;
  TestZone t;
  const Ref<QuietServer<>> server = New<QuietServer<>>();
  Ref<SteppedNode> node = New<SteppedNode>(server, t.DataRoot, ZoneNodeConfig());
};

// ---- The runner ----

TEST_F(ZoneNodeTest, RunsEachTaskAfterTheStartWhateverFailsAndDropsLostTime) {
  Lines ran;
  // Fails on purpose. It must not keep the second task from running, and both have to wait for the
  // start, though they were queued before it.
  node->QueueTask([&] { throw Exception("first"); });
  node->QueueTask([&] {
    ran.push_back("second");
    // Queued while a step works through its tasks, so it has to wait for the next step.
    node->QueueTask([&] { ran.push_back("queued by it"); });
  });
  node->Start(t.Scene, [&](const Ref<EditorScene>& zone, auto&) { ran.push_back(zone ? "started" : "failed"); });
  EXPECT_THROW(node->Start(t.Scene, nullptr), InvalidOperationError);
  Step();
  EXPECT_EQ(ran, (Lines{"started", "second"}));
  EXPECT_EQ(node->errors, Lines{"first"});

  // A whole second passes before a single Update. The zone is told of 66 ms, twice the 33 of a
  // step, and the tick stands at 2 after two updates: the other 934 ms are dropped, not caught up
  // on.
  clock.AdvanceMS(1000);
  node->Update();
  EXPECT_EQ(ran.back(), "queued by it");
  EXPECT_EQ(node->Zone()->UpdateIntervalMS(), 66);
  EXPECT_EQ(node->ZoneTick(), 2u);

  RicherConfig richer;
  // One 7 sits in the derived class and one in the base, so a sum of 14 shows that the copy lost
  // neither.
  richer.extra = richer.CLIENT_IDLE_TIME_SEC = 7;
  const auto copy = Cast<RicherConfig>(New<SteppedNode>(server, t.DataRoot, richer)->CopyConfig());
  EXPECT_EQ(copy->extra + copy->CLIENT_IDLE_TIME_SEC, 14);
}

TEST_F(ZoneNodeTest, AfterAFailedStartEverybodyHearsThatItIsShutDown) {
  // Queued before a start that fails, it must not be left waiting. It gets the shutdown error,
  // while the start itself reports the real cause.
  const auto early = Enter(New<RecordingPlayer>("a"), {});
  node->OnZoneStart.Subscribe([](auto&) { throw Exception("no start"); });
  const auto start = node->StartAsync(t.Scene);
  Step();
  EXPECT_EQ(ErrorOf(start), "no start");
  EXPECT_EQ(ErrorOf(early), "Zone is Shutdown");
  EXPECT_EQ(ErrorOf(node->QueueSceneTaskAsync([](EditorScene&) {})), "Zone is Shutdown");
  EXPECT_TRUE(node->StopAsync().IsCompleted() && node->Zone()->IsDisposed());

  // A point and a region with the same name make Start throw at the call itself, before any Step.
  t.Point("twice", {1, 1, 0});
  t.Region("twice", {1, 1, 0}, 1);
  node = New<SteppedNode>(server, t.DataRoot, ZoneNodeConfig());
  EXPECT_THROW(node->Start(t.Scene, nullptr), DuplicateKeyError);
  EXPECT_TRUE(node->StopAsync().IsCompleted());
}

TEST_F(ZoneNodeTest, AStartThatNeverGetsItsTurnHearsOfTheStop) {
  node->OnZoneBeginUpdate.Subscribe([](const Ref<EditorScene>& zone) { zone->Tick(); });  // there is none yet
  const auto start = node->StartAsync(t.Scene);
  // The stop overtakes the queued start, whose caller must still get an answer even though the
  // hook above calls through a zone that does not exist yet.
  node->Stop();
  Step();
  EXPECT_EQ(ErrorOf(start), "Zone is Shutdown");
}

TEST_F(ZoneNodeTest, AStopFromOutsideLetsAcceptedWorkRunAndOneFromInsideRefusesIt) {
  for (const bool inside : {false, true}) {
    node = New<SteppedNode>(server, t.DataRoot, ZoneNodeConfig());
    Start();
    std::optional<Threading::Task<int>> accepted;
    node->QueueTask([&] {
      accepted = node->QueuePlayerTaskAsync<int>("nobody", [](InstancePlayer* player) { return player ? 1 : 2; });
      // Both stops are made at the same point of the same task; only the calling thread differs.
      // The join ensures that the outside call is over before the task ends.
      inside ? node->Stop() : std::thread([&] { node->Stop(); }).join();
    });
    Step();
    // From inside, the stop takes effect in this very step and the accepted task is refused. From
    // outside, the node turns new work away at once but needs one more Step, in which the accepted
    // task still runs.
    EXPECT_EQ(node->IsDisposed(), inside);
    EXPECT_THROW(node->QueueTask([] {}), InvalidOperationError);
    Step();
    EXPECT_TRUE(node->IsDisposed());
    EXPECT_EQ(ErrorOf(*accepted), inside ? "Zone is Shutdown" : "no error");
  }
}

TEST_F(ZoneNodeTest, ANodeThatAlwaysOverrunsStillStops) {
  const auto timed = New<ZoneNode>(server, t.DataRoot, ZoneNodeConfig());
  // Makes each update last 100 ms by the clock, so the node is always behind. Queued tasks and the
  // stop must get their turn all the same.
  timed->OnZoneEndUpdate.Subscribe([this](auto&) { clock.AdvanceMS(100); });
  const Ref<EditorScene> zone = timed->StartAsync(t.Scene).Result();
  for (int i = 0; i < 5; ++i) timed->QueueSceneTaskAsync([](EditorScene&) {}).Result();
  EXPECT_EQ(timed->StopAsync().Result(), zone);
  while (timed.use_count() > 1) std::this_thread::yield();
  EXPECT_TRUE(timed->IsDisposed());
}

TEST_F(ZoneNodeTest, ManyNodesShareAFewThreads) {
  std::atomic<size_t> stepping{0};
  const Threading::TaskCompletionSource<> held;
  std::vector<Ref<ZoneNode>> nodes(40);
  for (auto& each : nodes) {
    each = New<ZoneNode>(server, t.DataRoot, ZoneNodeConfig());
    // The node is captured as a plain pointer, since a counted one would make it hold itself and
    // its use count would never fall to 1. Stop comes before the wait, so that each node ends once
    // its step is released.
    each->OnZoneBeginUpdate.Subscribe([&, own = each.get()](auto&) {
      own->Stop();
      ++stepping;
      held.GetTask().Result();
    });
    each->StartAsync(New<Editor::SceneData>());
  }
  std::this_thread::sleep_for(std::chrono::milliseconds(200));
  // Each node that steps blocks its thread. With a thread for every node all 40 would be stepping
  // by now; a lower count means that the others wait for one.
  EXPECT_LT(stepping, nodes.size());
  held.TrySetResult();
  // The hooks refer to stepping and held on this stack, so the test must not return before the
  // threads have let go of the nodes.
  for (const auto& each : nodes) {
    while (each.use_count() > 1) std::this_thread::yield();
  }
}

// Whatever the bound of the pool's threads, more work than that waits here.
TEST_F(ZoneNodeTest, StepsComeHoweverMuchWorkWaitsForThem) {
  const auto timed = New<ZoneNode>(server, t.DataRoot, ZoneNodeConfig());
  timed->StartAsync(t.Scene).Result();
  std::vector<Threading::Task<std::string>> guests;
  for (int32_t i = 0; i < 100; ++i) {
    // Each guest blocks a pool thread until its entry is done, and an entry needs a step of the
    // node. If steps had to queue behind the guests, this would hang.
    guests.push_back(Threading::Task<std::string>::Run([&, player = New<RecordingPlayer>(std::to_string(i))] {
      const auto entry = timed->PlayerEnterAsync(player, t.DataRoot->Templates()->GetUnit(kHero), 1, 1, {});
      return entry.Result()->PlayerUUID();
    }));
  }
  for (int32_t i = 0; i < 100; ++i) EXPECT_EQ(guests[i].Result(), std::to_string(i));
  timed->StopAsync().Result();
  while (timed.use_count() > 1) std::this_thread::yield();
}

TEST_F(ZoneNodeTest, TheHostOutlivesANodeOfWhichNothingIsLeft) {
  Start();
  const auto player = Join("a", Vector3(10, 10, 0));
  const WeakRef<EditorScene> zone = node->Zone();
  node->Stop();
  Step();
  const auto old_call = server->call;
  // Gives up the test's reference to the stopped node. The recorded messages go too, as they could
  // lead back to the zone, which is then expected to have expired.
  node = New<SteppedNode>(New<QuietServer<>>(), t.DataRoot, ZoneNodeConfig());
  player->got.clear();
  EXPECT_TRUE(zone.expired() && !player->BindingPlayer());

  Lines answers;
  player->from_client(New<Zone::Ping>());
  for (const auto& call : {old_call, player->call}) {
    call(nullptr, [&](auto&, const std::exception_ptr& error) { answers.push_back(MessageOf(error)); });
  }
  EXPECT_EQ(answers, Lines(2, "Zone is Shutdown"));
}

// ---- Players ----

TEST_F(ZoneNodeTest, APlayerEntersLosesTheLineLeavesAndFindsItsUnitAgain) {
  t.StartRegion("start", {30, 30, 0}, 2);
  EditorScene& zone = Start();
  const auto player = Join("a", {});  // its own force has no region
  const Ref<InstancePlayer> unit = node->GetPlayer("a");
  EXPECT_LE(Vector3::Distance(unit->Position(), {30, 30, 0}), 2.01f);
  EXPECT_EQ(unit->Alias(), "Sir a");
  const Lines welcome = {"ClientEnterScene", "LockActorEvent", "PlayerSkillActiveChangedEvent", "SyncFlagsEvent",
                         "SyncObjectsEvent"};
  EXPECT_EQ(player->FirstNames(5), welcome);

  // These four calls are handled in order by one Step. got is cleared after they are queued but
  // before they run, so the second welcome comes from the reconnection.
  const auto twice = Enter(player, {});
  const auto stranger = node->PlayerLeaveAsync(New<RecordingPlayer>("b"));
  node->PlayerDisconnect(player, nullptr, nullptr);
  node->PlayerReconnect(player, nullptr, nullptr);
  player->got.clear();
  Step();
  EXPECT_EQ(ErrorOf(twice), "Player already exist : a SceneID : 1 : PlayerEnter");
  EXPECT_EQ(ErrorOf(stranger), "Player not exist : b SceneID :  : PlayerLeave");
  EXPECT_EQ(player->FirstNames(5), welcome);
  EXPECT_TRUE(Enter(nullptr, {}).IsFaulted());

  // With true as the last argument the unit stays in the zone, and the next entry under this name
  // finds the same object. The plain leave further down removes it.
  node->PlayerLeave(player, nullptr, nullptr, true);
  Step();
  EXPECT_EQ(player->life, "connected disconnected disposed ");
  EXPECT_TRUE(As<Zone::PlayerLeaveScene>(player->pending.at(0).message));
  const auto again = Join("a", {});
  EXPECT_EQ(node->GetPlayer("a"), unit);
  node->PlayerLeaveAsync(again);
  Step();
  EXPECT_EQ(zone.Objects().AllUnitsCount(), 0);
  EXPECT_EQ(node->PlayerCount(), 0);
  EXPECT_EQ(node->errors, Lines());
}

// Also one whose record is named after his account, as is that of the hero who then takes the place of his.
TEST_F(ZoneNodeTest, PlayersSeeEachOtherByNameWhoeverCameFirst) {
  for (const bool aoi : {true, false}) {
    node = New<SteppedNode>(server, t.DataRoot, ZoneNodeConfig());
    EditorScene& zone = Start();
    node->SetEnableAOI(aoi);
    const auto record = [&](const char* uuid) {
      // The record is named "a" like the account, so a name taken straight from it would show as
      // "a" and not as the alias "Sir a".
      return ObjectRegistry::UnitRecord(t.DataRoot->Templates()->GetUnit(kHero), uuid, 1, 1, {10, 10, 0}, 0);
    };
    const auto first = New<RecordingPlayer>("a");
    node->PlayerEnter(first, record("a"), nullptr, nullptr);
    const auto second = Join("b", Vector3(12, 10, 0));
    Step(1100);
    // Names travel in two ways: b finds a in its first picture, because a was there before, while
    // a hears of b through an AddUnitEvent.
    const auto picture = As<Zone::SyncObjectsEvent>(second->Got<Zone::SyncObjectsEvent>().at(0).message);
    const auto arrival = As<Zone::AddUnitEvent>(first->Got<Zone::AddUnitEvent>().back().message);
    Lines names = {arrival->Sync->Name.value_or("none")};
    for (const auto& record : *picture->Objects) {
      const auto unit = As<Zone::SyncUnitInfo>(record);
      if (unit->ObjectID != node->GetPlayer("b")->ID()) names.push_back(unit->Name.value_or("none"));
    }
    AddUnit another = record("a");
    node->GetPlayer("a")->RemoveFromParent();
    zone.Objects().AddUnit(another);
    Step(1100);
    names.push_back(As<Zone::AddUnitEvent>(second->Got<Zone::AddUnitEvent>().back().message)->Sync->Name.value_or(""));
    EXPECT_EQ(names, (Lines{"Sir b", "Sir a", "Sir a"})) << aoi;
    node->Stop();
    Step();
  }
}

TEST_F(ZoneNodeTest, AFailedEntryLeavesNothingBehind) {
  EditorScene& zone = Start();
  const auto player = New<RecordingPlayer>("a");
  Lines failures;
  const auto enter = [&](int32_t id) {
    // The success callback throws, so even an entry that passes everything else fails, with
    // "late". Messages are cut to 20 characters, just the length of "Can not add player :".
    node->PlayerEnter(
        player, t.DataRoot->Templates()->GetUnit(id), 1, 1, {}, [](auto&) { throw Exception("late"); },
        [&](const std::exception_ptr& error) { failures.push_back(MessageOf(error).substr(0, 20)); });
    Step();
    EXPECT_EQ(zone.Objects().AllUnitsCount(), 0);
    EXPECT_EQ(node->PlayerCount(), 0);
  };
  // Five attempts, each with its own cause: the callback throws, the dummy is no player, a script
  // throws as the unit is added, a script removes the unit at once, a hook returns false. Both
  // scripts are unsubscribed after their turn, so that no cause hides the next.
  enter(kHero);
  enter(kDummy);
  const EventToken script = zone.OnUnitAdded.Subscribe([](auto&&...) { throw Exception("script"); });
  enter(kHero);
  zone.OnUnitAdded.Unsubscribe(script);
  const EventToken cull = zone.OnUnitAdded.Subscribe([](auto&, InstanceUnit& unit) { unit.RemoveFromParent(); });
  enter(kHero);
  zone.OnUnitAdded.Unsubscribe(cull);
  node->OnPlayerEntering.Subscribe([](auto&&...) { return false; });
  enter(kHero);
  EXPECT_EQ(failures,
            (Lines{"late", "Can not add player :", "script", "Can not add player :", "Can not add player :"}));
  EXPECT_EQ(player->life, "connected disconnected disposed ");

  node->OnPlayerEntering.Clear();
  Join("a", {});
  EXPECT_EQ(node->GetPlayer("a")->Position(), Vector3());
}

TEST_F(ZoneNodeTest, AViewTakesInWithinOneCircleAndLetsGoBeyondAWiderOne) {
  EditorScene& zone = Start();
  const auto player = Join("a", Vector3(10, 10, 0));
  const Ref<InstanceUnit> other = Hold(zone.Objects().AddUnit(kDummy, "", 2, 1, {26, 10, 0}, 0));
  const struct {
    float distance;
    size_t added, removed;
  } walk[] = {{16, 0, 0}, {14, 1, 0}, {18, 1, 0}, {21, 1, 1}, {5, 2, 1}};
  // The expected counts add up over the walk. At 14 the unit comes into view, and at 18 it stays,
  // though 16 was too far to enter. At 21 it is dropped, and at 5 it enters a second time. The gap
  // keeps units at the edge from flickering in and out.
  for (const auto& stop : walk) {
    other->Transport({10 + stop.distance, 10, 0});
    Step(1100);
    EXPECT_EQ(player->Count<Zone::AddUnitEvent>(), stop.added) << stop.distance;
    EXPECT_EQ(player->Count<Zone::RemoveObjectEvent>(), stop.removed) << stop.distance;
  }
  other->RemoveFromParent();
  zone.Objects().AddUnit(kDummy, "", 2, 1, {60, 60, 0}, 0)->RemoveFromParent();
  Step();
  EXPECT_EQ(player->Count<Zone::RemoveObjectEvent>(), 3u);  // the view's own, and the zone's
  EXPECT_EQ(PlayerClient(player, node->GetPlayer("a"), *node, 15, 9).SyncObjectOutRange(), 17);
}

TEST_F(ZoneNodeTest, ASpellThatGoesOnComesIntoViewHoweverRarelyThingsLeaveIt) {
  ZoneNodeConfig config;
  // Far longer than the 2.3 s or so that pass here, so coming into view cannot depend on this
  // interval. The spell's 9000 ms outlast the test as well.
  config.CLIENT_UPDATE_LOOK_OUT_INTERVAL_MS = 60'000;
  node = New<SteppedNode>(server, t.DataRoot, config);
  EditorScene& zone = Start();
  Join("a", Vector3(10, 10, 0));
  AddSpell fire;
  t.Spell(1).MType = SpellTemplate::MotionType::Immovability;
  t.Spell(1).LifeTimeMS = 9000;
  fire.template_ = zone.Templates()->GetSpell(1);
  fire.launch = TestZone::Launch(1);
  fire.sender = fire.launcher = zone.Objects().AddUnit(kDummy, "", 2, 1, {50, 50, 0}, 0);
  fire.startPos = {50, 50, 0};
  const uint32_t id = zone.Objects().AddSpell(fire)->ID();
  Step();
  for (const bool isNear : {false, true}) {
    if (isNear) node->GetPlayer("a")->Transport({48, 50, 0});
    Step(1100);
    EXPECT_EQ(node->GetPlayerClient("a")->ContainsInViewList(id), isNear);
  }
}

TEST_F(ZoneNodeTest, EachEventGoesInOneBufferToThoseWhomItConcerns) {
  EditorScene& zone = Start();
  // a and b stand 4 apart, within each other's view. c is more than 60 away from both and shares
  // only its force with b.
  const Ref<RecordingPlayer> players[] = {Join("a", Vector3(10, 10, 0), 1), Join("b", Vector3(14, 10, 0), 2),
                                          Join("c", Vector3(55, 55, 0), 2)};
  InstancePlayer& a = *node->GetPlayer("a");
  InstanceUnit& dummy = *zone.Objects().AddUnit(kDummy, "", 3, 1, {12, 12, 0}, 0);
  t.Unit(3, TestZone::UnitType::TYPE_SUMMON).LifeTimeMS = 60'000;
  AddUnit summoning = ObjectRegistry::UnitRecord(zone.Templates()->GetUnit(3), "", 1, 1, {8, 8, 0}, 0, &a);
  InstanceUnit& summon = *zone.Objects().AddUnit(summoning);
  Step(1100);

  const auto chat = [&](Zone::ChatMessageType to) {
    const auto event = New<Zone::ChatEvent>(to);
    event->Force = 2;
    event->ToPlayerUUID = "c";
    zone.PostEvent(event);
    return event;
  };
  const auto hit = [&](InstanceUnit& attacker, InstanceUnit& victim) {
    const auto event = New<Zone::UnitHitEvent>();
    event->SetAttacker(Hold(attacker));
    victim.PostEvent(event);
    return event;
  };
  const auto from = [&](InstanceUnit& unit, Ref<Zone::ObjectEvent> event) { return unit.PostEvent(event), event; };
  const auto effect = New<Zone::AddEffectEvent>(0, Vector3(50, 50, 0), 0, nullptr);
  zone.PostEvent(effect);
  // A hit concerns attacker and victim, so b hears nothing when a hits the dummy nearby. A
  // summon's blow also goes to its summoner a, but a blow against the summon reaches nobody. The
  // effect goes by distance: {50, 50} is about 7 from c and over 50 from a and b.
  const std::pair<Ref<Zone::Event>, std::string> cases[] = {{chat(Zone::ChatMessageType::PlayerToAll), "abc"},
                                                            {chat(Zone::ChatMessageType::SystemToForce), "bc"},
                                                            {chat(Zone::ChatMessageType::PlayerToPlayer), "c"},
                                                            {hit(a, dummy), "a"},
                                                            {hit(summon, *node->GetPlayer("b")), "ab"},
                                                            {hit(dummy, summon), ""},
                                                            {from(a, New<Zone::PlayerLeaveScene>()), "a"},
                                                            {from(dummy, New<Zone::UnitForceSyncPosEvent>()), "ab"},
                                                            {effect, "c"}};
  // Looks for the very event object and demands one buffer for all receivers, which means that it
  // was encoded once. Names follow the order of players.
  const auto receivers = [&](const Ref<Zone::Event>& event) {
    std::string names;
    IO::MemoryStream* shared = nullptr;
    for (const auto& player : players) {
      for (const PlayerMessageEntry& entry : player->got) {
        if (entry.message != event) continue;
        EXPECT_TRUE(entry.buffer && (!shared || shared == entry.buffer));
        shared = entry.buffer;
        names += player->uuid;
      }
    }
    return names;
  };
  Step();
  for (const auto& [event, expected] : cases) EXPECT_EQ(receivers(event), expected) << event->RuntimeType().Name();

  players[2]->got.clear();
  node->SetEnableAOI(false);
  const auto open = hit(a, dummy);
  Step();
  EXPECT_EQ(receivers(open), "abc");
  // Five units are in the zone, and 4 is their number without c's own.
  EXPECT_EQ(As<Zone::SyncObjectsEvent>(players[2]->got.at(0).message)->Objects->Count(), 4);
  EXPECT_TRUE(zone.SyncPos());

  // With views back on, a, b and the summon are out of c's range and the dummy is gone, which
  // makes 4 removals.
  node->SetEnableAOI(true);
  dummy.RemoveFromParent();
  Step(1100);
  EXPECT_EQ(players[2]->Count<Zone::RemoveObjectEvent>(), 4u) << "else it would see them stand there for good";
  EXPECT_EQ(players[2]->Count<Zone::AddUnitEvent>(), 0u) << "it knew them all";
}

TEST_F(ZoneNodeTest, WhatEndsWithinItsStepStillReachesThoseWhomItConcerns) {
  EditorScene& zone = Start();
  const auto player = Join("a", Vector3(10, 10, 0)), far = Join("b", Vector3(55, 55, 0));
  InstancePlayer& a = *node->GetPlayer("a");
  InstanceUnit& dummy = *zone.Objects().AddUnit(kDummy, "", 3, 1, {12, 12, 0}, 0);
  t.Unit(3, TestZone::UnitType::TYPE_SUMMON).LifeTimeMS = 60'000;
  AddUnit summoning = ObjectRegistry::UnitRecord(zone.Templates()->GetUnit(3), "", 1, 1, {8, 8, 0}, 0, &a);
  InstanceUnit& bomb = *zone.Objects().AddUnit(summoning);
  const auto hit = New<Zone::UnitHitEvent>();
  hit->SetAttacker(Hold(bomb));
  dummy.PostEvent(hit);
  // The bomb leaves before its hit has been sent. Its summoner must still be found, or a would
  // miss the event.
  bomb.RemoveFromParent();

  // A lifetime of 0 ends the spell in the step that begins it. Its end and the bomb's make the two
  // removals counted below.
  t.Spell(1).LifeTimeMS = 0;
  AddSpell flash;
  flash.template_ = zone.Templates()->GetSpell(1);
  flash.launch = TestZone::Launch(1);
  flash.sender = flash.launcher = &dummy;
  flash.startPos = dummy.Position();
  ASSERT_TRUE(zone.Objects().AddSpell(flash));
  Step();
  EXPECT_EQ(player->Count<Zone::UnitHitEvent>(), 1u);
  EXPECT_EQ(player->Count<Zone::AddSpellEvent>(), 1u);
  EXPECT_EQ(player->Count<Zone::RemoveObjectEvent>(), 2u);
  EXPECT_EQ(far->Count<Zone::UnitHitEvent>(), 0u);
  EXPECT_EQ(far->Count<Zone::AddSpellEvent>(), 0u);
  EXPECT_EQ(node->errors, Lines());
}

TEST_F(ZoneNodeTest, AClientOutlivesItsUnitAndACallAfterItsLeaveIsAnswered) {
  Start();
  const auto player = Join("a", Vector3(10, 10, 0));
  // Only the unit goes, the client stays. The second ClientEnterScene below shows that a
  // reconnection works without a unit.
  node->GetPlayer("a")->RemoveFromParent();
  Step(1100);
  node->PlayerDisconnect(player, nullptr, nullptr);
  node->PlayerReconnect(player, nullptr, nullptr);
  Step(1100);
  EXPECT_EQ(player->Count<Zone::ClientEnterScene>(), 2u);

  Lines answers;
  node->PlayerLeave(player, nullptr, nullptr, true);
  // Queued behind the leave, so the player is gone when the call is handled, and the caller must
  // get an error rather than silence.
  player->call(nullptr, [&](auto&, const std::exception_ptr& error) { answers.push_back(MessageOf(error)); });
  Step();
  EXPECT_EQ(answers, Lines{"Player not exist : a SceneID :  : OnPlayerRpcCall"});
  EXPECT_EQ(node->errors, Lines());
}

TEST_F(ZoneNodeTest, AClientActsOnlyThroughItsOwnUnitAndGetsNoPositionsWhileSilent) {
  Start();
  const auto player = Join("a", Vector3(10, 10, 0));
  Join("b", Vector3(12, 10, 0));
  const Ref<InstancePlayer> a = node->GetPlayer("a"), b = node->GetPlayer("b");
  // Sent by a but carrying b's id; the node has to put a's own id and unit in its place.
  const auto chat = New<Zone::ChatAction>(b->ID());
  const auto pack = New<Zone::PackAction>();
  pack->actions->Add(chat);
  pack->actions->Add(nullptr);
  pack->actions->Add(New<Zone::Ping>());
  player->from_client(pack);
  Step(1100);
  EXPECT_TRUE(chat->object_id == a->ID() && chat->sender == a);
  EXPECT_EQ(player->Count<Zone::Pong>(), 1u);

  const auto sees_a_turn = [&] {
    player->got.clear();
    b->Turn(1);
    Step();
    return player->Count<Zone::SyncPosEvent>() == 1;
  };
  // After 61 s of silence the first turn is still sent, the second is not. After the ping one more
  // step sends nothing, then positions flow again: both changes show one step late.
  clock.AdvanceMS(61'000);
  EXPECT_TRUE(sees_a_turn());
  EXPECT_FALSE(sees_a_turn());
  player->from_client(New<Zone::Ping>());
  EXPECT_FALSE(sees_a_turn());
  EXPECT_TRUE(sees_a_turn());
  EXPECT_EQ(node->errors, Lines());
}

TEST_F(ZoneNodeTest, WhatCouldNotBeSentOnIsNotTakenFromAClient) {
  struct Motto : InstanceObjectComponent {
    // Allows any change from a client, so a refusal of field 3 must come from the length of its
    // text.
    bool IsOverrideFieldFromRemote(int32_t, const Any&) override { return true; }
    const Type& RuntimeType() const override { return TypeOf<Motto>(); }
    static void Describe(TypeBuilder& d) {
      d.Class("Motto", Base<InstanceObjectComponent>, Components::ComponentTagAttribute(5, ""));
    }
  };
  Start();
  const auto player = Join("a", Vector3(10, 10, 0));
  const Ref<InstancePlayer> a = node->GetPlayer("a");
  // 32766 characters are accepted and one more is refused. The shorter state is sent first, so a
  // longer one wrongly taken would overwrite it and show in the check.
  const std::string longest(32766, 'x'), longer = longest + "x";
  const auto chat = New<Zone::ChatAction>(a->ID());
  chat->To = Zone::ChatMessageType::PlayerToAll;
  chat->Message = longer;
  const auto state = [&](const std::string& text) { return New<Zone::UnitSetSubStateAction>(a->ID(), text); };
  const auto motto = New<Motto>();
  a->Components().TryAddComponent(motto);
  const auto change = New<Zone::ComponentFieldChangeAction>();
  change->ComponentTag = motto->Tag();
  change->Fields = New<BitSetFields>();
  change->Fields->SetField(3, longer);
  for (const Ref<Zone::Action>& action : std::initializer_list<Ref<Zone::Action>>{
           state(longest), state(longer), chat, change, New<Zone::UnitClientCustomMoveAction>(a->ID(), longer),
           New<Zone::UnitUpdatePosAction>(a->ID(), a->Position(), 1, a->CurrentActionStatus(), longer)}) {
    player->from_client(action);
  }
  Step();
  EXPECT_EQ(a->CurrentActionSubstate(), longest);
  EXPECT_EQ(player->Count<Zone::ChatEvent>(), 0u);
  EXPECT_FALSE(motto->SyncableFields->ExistsField(3));
  const auto newcomer = Join("b", Vector3(12, 10, 0));
  EXPECT_EQ(newcomer->Count<Zone::SyncObjectsEvent>(), 1u);
  EXPECT_EQ(node->errors, Lines());
}

TEST_F(ZoneNodeTest, AFailureOverOneClientOrInAHookKeepsNobodyFromItsFlush) {
  struct Failing : RecordingPlayer {
    using RecordingPlayer::RecordingPlayer;
    void ClientSend(const PlayerMessageEntry& entry) override {
      fails ? throw Exception("send") : pending.push_back(entry);
    }
    void ClientFlush(GameData::BattleCodec&) override {
      if (fails) throw Exception("flush");
    }
    bool fails = false;
  };
  EditorScene& zone = Start();
  const auto broken = New<Failing>("a");
  Enter(broken, Vector3(10, 10, 0));
  const auto player = Join("b", Vector3(12, 10, 0));
  const auto hears_a_chat = [&] {
    player->got.clear();
    zone.PostEvent(New<Zone::ChatEvent>(Zone::ChatMessageType::SystemToAll));
    Step();
    return player->Count<Zone::ChatEvent>() == 1;
  };
  broken->fails = true;
  EXPECT_TRUE(hears_a_chat());
  // One failure while sending the chat and one while flushing, both reported and neither felt by
  // b. The exchange empties the list for the next part.
  EXPECT_EQ(std::exchange(node->errors, {}), (Lines{"send", "flush"}));

  broken->fails = false;
  node->OnZonePostEvents.Subscribe([](auto&, auto&) { throw Exception("event"); });
  EXPECT_TRUE(hears_a_chat());
  EXPECT_EQ(node->errors, Lines{"event"});
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
