/*
 * Tests the layer as a whole: its message queue and tasks, loading a scene, the tables of objects,
 * players and flags, requests, space queries and disposal. ProcessMessage and QueueTask only
 * queue, and the next tick works the queue off, while doEvent and Apply act at once, so the tests
 * choose between them by what they need to observe. Many cases let one callback or record fail on
 * purpose and check that the rest goes on. The last test feeds random events to a layer before and
 * after its scene is loaded.
 */
#include "core/time/clock.h"
#include "io/registry/type_codec.h"
#include "support/io/random_objects.h"
#include "support/voxel/test_worlds.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/message_types.h"
#include "zone/data/messages/packs.h"
#include "zone/mirror/mirror_test.h"
#include "zone/mirror/space/voxel_client_terrain.h"

namespace QuarnCore::Game3D::Slave {
namespace {

struct LayerZoneTest : MirrorTest {
  // Records entering, leaving and messages in one list, so that a test can check their order
  // against each other. Subscribed after Enter, it does not hear the loading of the scene.
  void Listen() {
    zone->ObjectEnter.Subscribe([this](auto&, auto& object) { heard.push_back("enter " + object->ToString()); });
    zone->ObjectLeave.Subscribe([this](auto&, auto& object) { heard.push_back("leave " + object->ToString()); });
    zone->ActorAdded.Subscribe([this](auto&, auto&) { heard.push_back("actor"); });
    zone->MessageReceived.Subscribe(
        [this](auto&, auto& message) { heard.emplace_back(message->RuntimeType().Name()); });
  }
  static Ref<Zone::PackEvent> Pack(std::initializer_list<Zone::PackEvent::Element> messages) {
    const auto pack = New<Zone::PackEvent>();
    for (const auto& message : messages) pack->events.Add(message);
    return pack;
  }
};

TEST_F(LayerZoneTest, AppliesPacksInOrderAndGoesOnAfterAFailure) {
  Enter();
  Listen();
  const auto add = New<Zone::AddUnitEvent>(Record(17, {5, 5, 0}));
  // The event is given a sender to show that applying it clears the reference.
  add->sender = New<Zone::Pong>();
  zone->QueueTask([](LayerZone&) { throw Exception("a task fails"); });
  zone->QueueTask([this](LayerZone&) { heard.push_back("task"); });
  zone->ProcessMessage(New<Zone::ClientEnterScene>("", 7, 0, 0.0f, 0.0f, ""));
  // The broken event in the middle must hold back neither the rest of its pack nor the nested one.
  // Packs are opened, so their contents are heard but not the packs themselves.
  zone->ProcessMessage(Pack({add, New<Zone::AddUnitEvent>(nullptr), Pack({New<Zone::RemoveObjectEvent>(17)})}));
  zone->ProcessMessage(New<Zone::UnitRebirthEvent>(17));
  zone->ProcessMessage(New<Zone::ServerStatusB2C>());
  Tick();
  // Tasks run ahead of the messages, and a message is announced after its effect. Those that fail
  // are not announced.
  EXPECT_EQ(heard, (Lines{"task", "enter [17]Guard", "AddUnitEvent", "leave [17]Guard", "RemoveObjectEvent"}));
  EXPECT_EQ(add->sender, nullptr);
  EXPECT_NE(zone->ServerStatus(), nullptr);
  for (const char* line : {"a task fails", "Layer already inited as id=[7] name=[Field]", "Can not find object : 17"}) {
    EXPECT_TRUE(log.Contains(line)) << line;
  }
}

TEST_F(LayerZoneTest, ASceneThatCanNotBeHadLeavesItUnloaded) {
  // An unknown scene must fail before any data is set. The second attempt fails on a terrain name
  // that climbs up through "..", and the layer must then not count as loaded.
  EXPECT_THROW(Apply<Zone::ClientEnterScene>("", 99, 0, 0.0f, 0.0f, ""), Exception);
  EXPECT_EQ(zone->Data(), nullptr);
  scene->VoxelFileName = "/../ground.voxw";
  EXPECT_THROW(Enter(), ArgumentError);
  EXPECT_FALSE(zone->IsLoaded());
}

TEST_F(LayerZoneTest, KeepsOneObjectOfAnIdAndOneEntryOfAPlayer) {
  Enter();
  // Declared outside the loop, since the record of unit 2 is altered again further down.
  Ref<Zone::SyncUnitInfo> record;
  for (const uint32_t id : {1, 2}) {
    record = Record(id, {5, 5, 0});
    record->PlayerUUID = "ann";
    Apply<Zone::AddUnitEvent>(record);
  }
  Listen();
  // A second record for a known id updates the unit in place: nothing enters or leaves.
  EXPECT_TRUE(IsAt(*Add(2, {9, 9, 0}), {9, 9, 0}));
  EXPECT_EQ(TakeHeard(), Lines{"AddUnitEvent"});
  Apply<Zone::RemoveObjectEvent>(1);
  // Unit 2 took over the player's entry when it was added, so the removal of unit 1 must not take
  // that entry away.
  EXPECT_EQ(zone->Objects().GetPlayerUnit("ann")->ObjectID(), 2u);

  const auto all = New<Zone::SyncObjectsEvent>();
  // This record names no template and fails. The unit behind it in the same event still enters,
  // which leaves units 2 and 3.
  all->Objects->Add(New<Zone::SyncSpellInfo>());
  all->Objects->Add(Record(3, {7, 7, 0}));
  zone->doEvent(all);
  EXPECT_TRUE(log.Contains("SyncObject : Can Not Create Object : 0 as"));
  EXPECT_EQ(zone->Objects().UnitsCount(), 2);

  // The layer must remove the entry under the name it was added with. Looked up by the altered
  // record, "ann" would stay behind and name a unit that is gone.
  record->PlayerUUID = "bob";  // as a simulation in this process may change it
  Apply<Zone::RemoveObjectEvent>(2);
  EXPECT_EQ(zone->Objects().GetPlayerUnit("ann"), nullptr);
}

TEST_F(LayerZoneTest, ASubscriberThatFailsForOneRecordLosesNoOther) {
  Enter();
  zone->ObjectEnter.Subscribe([](auto&...) { throw Exception("a view fails"); });
  const auto all = New<Zone::SyncObjectsEvent>();
  for (const uint32_t id : {1, 2}) all->Objects->Add(Record(id, {7, 7, 0}));
  zone->ProcessMessage(all);
  Tick();
  EXPECT_EQ(zone->Objects().UnitsCount(), 2);
}

TEST_F(LayerZoneTest, WhatLeftDuringItsDropEffectDoesNotEnter) {
  Enter();
  Item(5).DropEffect = New<Zone::LaunchEffect>();
  Listen();
  // The drop effect is announced while the item is still being added, and this callback removes
  // the item right then. The layer must notice that and not let it enter afterwards.
  zone->MessageReceived.Subscribe([this](auto&, auto& message) {
    if (As<Zone::AddEffectEvent>(message)) Apply<Zone::RemoveObjectEvent>(1);
  });
  AddItem(1, 5, {3, 3, 0});
  EXPECT_EQ(std::count_if(heard.begin(), heard.end(), [](auto& line) { return line.starts_with("leave"); }), 1);
  EXPECT_EQ(std::count_if(heard.begin(), heard.end(), [](auto& line) { return line.starts_with("enter"); }), 0);
}

TEST_F(LayerZoneTest, TheActorReplacesItsUnitAndDecidesWhoHasWon) {
  Enter();
  zone->GameOver.Subscribe([this](auto&, bool won, auto&) { heard.push_back(won ? "won" : "lost"); });
  // Without an actor there is no side to compare with the winner, so the game counts as lost.
  Apply<Zone::GameOverEvent>(1, "");
  EXPECT_EQ(TakeHeard(), Lines{"lost"});
  Add(kActorID, {5, 5, 0});
  Listen();
  AddActor({5, 5, 0});
  // The plain unit with the actor's id leaves before the actor enters, so no subscriber sees two
  // objects of one id.
  EXPECT_EQ(TakeHeard(), (Lines{"leave [100]Guard", "enter [100]Guard", "actor", "LockActorEvent"}));
  Apply<Zone::RemoveObjectEvent>(kActorID);
  heard.clear();
  Apply<Zone::GameOverEvent>(1, "");
  // The result still follows from the actor's side after its object was removed.
  EXPECT_EQ(heard[0], "won");
}

TEST_F(LayerZoneTest, TimeStandsUntilAnIntervalIsGivenAndThenKeepsTheLast) {
  Enter();
  const auto item = AddItem(1, 5, {3, 3, 0}, 120);
  zone->AddTimePeriodicMS(10, [](auto&) { throw Exception("a timer fails"); });  // and keeps no other back
  zone->AddTimeDelayMS(100, [this](auto&) { heard.push_back("due"); });
  // Runs one update by hand, because the test needs to pass an interval of its own, even 0.
  const auto tick = [&](int32_t interval) {
    zone->BeginUpdate(interval);
    zone->Update();
    return item->ExpireTimeMS;
  };
  // The first 0 finds no earlier interval, so no time passes. The later 0 repeats the 50 before
  // it, and the last step stops at 0 instead of -30.
  EXPECT_EQ((std::vector{tick(0), tick(50), tick(0), tick(50)}), (std::vector{120, 70, 20, 0}));
  // This equals the sum of the intervals passed in: 0 + 50 + 0 + 50.
  EXPECT_EQ(zone->LocalTimeMS(), 100);
  EXPECT_EQ(heard, Lines{"due"});
}

TEST_F(LayerZoneTest, ARequestEndsOnceByItsAnswerOrItsTimeOut) {
  // Time-outs follow this clock and not the ticks, so the test can let a second pass between two
  // of them.
  ManualClock clock;
  Enter();
  AddActor({5, 5, 0});
  const auto ask = [&](ZoneRequest::Handler handler) {
    zone->SendRequest(New<Zone::UnitGetStatisticRequest>(), std::move(handler), 1000);
  };
  const auto answer = [&](int32_t id) {
    const auto response = New<Zone::UnitGetStatisticResponse>(kActorID);
    response->SetMessageID(id);
    zone->doEvent(response);
  };
  const auto hear = [this](ZoneRequest& request) {
    heard.push_back(FormatText("{0} {1}", request.MessageID, request.IsTimeOut ? "late" : "answered"));
  };
  // The three requests get the ids 1 to 3 in order. The handler of 2 asks again from within the
  // time-out pass, which must bear a new request, number 4, being added meanwhile.
  ask([](auto&) { throw Exception("a handler fails"); });
  ask([&](ZoneRequest& request) { hear(request), ask(hear); });
  ask(hear);
  answer(3);
  clock.AdvanceMS(1001);
  Tick();
  // Request 2 has already ended by its time-out, so this answer calls nobody.
  answer(2);
  answer(4);
  EXPECT_EQ(heard, (Lines{"3 answered", "2 late", "4 answered"}));
}

TEST_F(LayerZoneTest, FlagsFollowTheirEventsAndTakeTheirCells) {
  Place(scene->Decorations, "gate", {10, 10, 0}).Blockable = true;
  Place(scene->Areas, "camp", {2, 12, 0});
  Enter();
  zone->FlagTagChanged.Subscribe([this](auto&, LayerFlag& flag) { heard.push_back(*flag.Tag); });
  zone->DecorationChanged.Subscribe([this](auto&, auto& flag) { heard.push_back(flag.Enable ? "on" : "off"); });
  const auto unit = Add(1, {12, 10, 0});
  EXPECT_NE(zone->Space().TouchStaticBlock(*unit), nullptr);
  // Each event is sent twice, and only the first one changes something and is heard.
  for (int i = 0; i < 2; ++i) {
    Apply<Zone::FlagTagChangedEvent>("camp", "taken");
    Apply<Zone::DecorationChangedEvent>("gate", false);
  }
  EXPECT_EQ(zone->Space().TouchStaticBlock(*unit), nullptr);
  // A sync that names no flags puts the gate back to its default, which is on, and the unit would
  // touch it again.
  Apply<Zone::SyncFlagsEvent>();
  EXPECT_EQ(heard, (Lines{"taken", "off", "on"}));

  const auto camp = zone->Objects().GetFlag<LayerEditorArea>("camp");
  // The area of 10 by 10 around (2, 12) reaches from -3 to 7 and from 7 to 17. Widened to whole
  // cells of 8 and held within the grid, it covers 0 to 8 and 0 to 24.
  EXPECT_EQ(camp->AABB, Geometry::BoundingBox({0, 0, -1}, {8, 24, 1}));
  // A place outside the grid counts for the nearest cell, here in the first column. At x 9 the
  // next cell begins, which the area does not take.
  EXPECT_EQ(zone->Space().GetAreaByPos({-50, 20, 0}), camp.get());
  EXPECT_EQ(zone->Space().GetAreaByPos({9, 12, 0}), nullptr);
}

TEST_F(LayerZoneTest, WithoutAGridAnAreaKeepsItsBoxAndQueriesSeeEverything) {
  Place(scene->Areas, "camp", {20, 20, 0});
  Enter(Zone::SyncMode::ForceByServer, 1);
  EXPECT_EQ(zone->Objects().GetFlag<LayerEditorArea>("camp")->AABB, Geometry::BoundingBox({15, 15, -1}, {25, 25, 1}));
  EXPECT_EQ(zone->Space().GetAreaByPos({20, 20, 0}), nullptr);
  const auto far = Add(1, {60, 60, 0});
  // Without cells to narrow the search, a unit far outside the radius is visited too. The callback
  // therefore has to check distances itself; its true ends the search and returns the unit.
  EXPECT_EQ(zone->Space().ForEachNearObjects<LayerUnit>(0, 0, 1, [](auto&) { return true; }), far.get());
}

TEST_F(LayerZoneTest, AWorldWithoutAFinderHasNoWays) {
  using namespace Voxel::TestWorlds;
  for (const Finder finder : {Finder::Layers, Finder::None}) {
    VoxelClientTerrain3D terrain(*zone, Flat(4, 4, {.finder = finder}));
    // A terrain without a finder answers with null instead of failing.
    EXPECT_EQ(terrain.FindPath({0.5f, 0.5f, 0}, {3.5f, 3.5f, 0}) != nullptr, finder != Finder::None);
  }
}

TEST_F(LayerZoneTest, QueriesFindTheNearestThatTheRulesAllow) {
  using enum Zone::SkillTemplate::CastTarget;
  Enter();
  const auto actor = AddActor({10, 10, 0});
  const auto ally = Add(1, {11, 10, 0}), enemy = Add(2, {50, 50, 0}, 2), corpse = Add(3, {10, 11, 0}, 2);
  Apply<Zone::UnitFieldChangedEvent>(3, Zone::UnitFieldChangedEvent::MASK_HP);
  LayerSpace& space = zone->Space();
  // The living enemy is too far away, and the nearer one has no health left, which rules it out.
  EXPECT_EQ(space.GetNearTarget(*actor, 5, Enemy), nullptr);
  Move(2, Vector3(14, 10, 0));
  Tick();
  EXPECT_EQ(space.GetNearTarget(*actor, 5, Enemy), enemy.get());
  // The enemy is now 4 away, outside a range of 3 but inside 5.
  EXPECT_EQ(space.GetNearTarget(*actor, 3, Enemy), nullptr);
  EXPECT_EQ(space.GetNearTarget(*actor, 5, AlliesIncludeSelf), actor.get());
  // Ally and corpse are both 1 away; the dead one is passed over.
  EXPECT_EQ(space.GetNearTarget(*actor, 5, EveryOneExcludeSelf), ally.get());

  Item(5).Pickable = Item(5).DropForAll = true;
  const auto item = AddItem(9, 5, {13, 13, 0});
  // The item is about 4.24 away. The form with a single 5 does not reach it, the one with two
  // does.
  EXPECT_EQ(space.GetNearPickableItem(*actor, 5, false), nullptr);
  EXPECT_EQ(space.GetNearPickableItem(*actor, 5, 5, false), item.get());
}

TEST_F(LayerZoneTest, AComponentSendsItsChangesOnceATick) {
  struct Mood : LayerObjectComponent {
    const Type& RuntimeType() const override { return TypeOf<Mood>(); }
    static void Describe(TypeBuilder& d) {
      d.Class("Mood", Base<LayerObjectComponent>, Components::ComponentTagAttribute(5, ""));
    }
  };
  Enter();
  const auto mood = New<Mood>();
  Add(1, {5, 5, 0})->Components.TryAddComponent(mood);
  // Two writes to one field before the tick are merged: a single message goes out, with the latest
  // value, and the ticks after it send nothing.
  for (const int32_t value : {1, 2}) mood->SyncableFields->SetField(0, value);
  Tick(3);
  const auto changes = TakeSent<Zone::ComponentFieldChangeAction>();
  ASSERT_EQ(changes.size(), 1u);
  EXPECT_EQ(std::pair(changes[0]->ComponentTag, changes[0]->Fields->GetField<int32_t>(0)), std::pair(5, 2));
  // A component belongs to one object, so adding it to a second one throws.
  EXPECT_THROW(mood->InternalAdded(*Add(2, {5, 5, 0})), Exception);
}

TEST_F(LayerZoneTest, ASubscriberMayDisposeItAndWhatLeftIsStillRead) {
  // Counted before anything is added, so that the end can show that no object outlives the layer
  // and the last reference.
  const int32_t before = LayerObject::AllocObjectCount();
  Enter();
  Ref<LayerUnit> kept = Add(1, {5, 5, 0});
  AddSpell(2, 8, {5, 5, 0}, 1, 1);
  zone->GameOver.Subscribe([](LayerZone& layer, auto&...) { layer.Dispose(); });
  // The subscriber disposes the layer while this message is being handled. The one queued behind
  // it must then add nothing, and further ticks must do no harm.
  zone->ProcessMessage(New<Zone::GameOverEvent>(1, ""));
  zone->ProcessMessage(New<Zone::AddUnitEvent>(Record(3, {5, 5, 0})));
  Tick(2);
  EXPECT_FALSE(kept->IsEnable());
  // A held unit is disabled but keeps its last values, so a view can still read them.
  EXPECT_TRUE(IsAt(*kept, {5, 5, 0}) && kept->HP() == 100);
  kept = nullptr;
  EXPECT_EQ(LayerObject::AllocObjectCount(), before);
}

// Every field at random, but ids that often name something that is there.
TEST_F(LayerZoneTest, SurvivesAnyMessagesInAnyOrder) {
  struct Noise : QuarnCore::Test::RandomObjects {
    using RandomObjects::RandomObjects;
    // Keeps most values small, so that random ids, indexes and states often hit what exists: a
    // uint32_t is drawn from 0 to 4 in seven of eight cases. The rest falls through to the fully
    // random value. A field of open type gets a bool, and one that could hold any externalizable
    // object stays empty.
    Any Value(const Type& type) override {
      if (&type == &TypeOf<uint32_t>() && dice.Next(8) > 0) return static_cast<uint32_t>(dice.Next(5));
      if (&type == &TypeOf<int32_t>() && dice.Next(4) > 0) return dice.Next(3);
      if (&type == &TypeOf<uint8_t>() && dice.Next(4) > 0) return static_cast<uint8_t>(dice.Next(4));
      if (&type == &TypeOf<float>() && dice.Next(8) > 0) return static_cast<float>(dice.Next(20));
      if (&type == &TypeOf<IO::IExternalizable>()) return Any();
      return RandomObjects::Value(&type == &TypeOf<Any>() ? TypeOf<bool>() : type);
    }
    PseudoRandom dice{3};
  } noise(GameData::ZoneDataFactory::Factory().PersistCodec(), 5);
  Module module;
  Zone::AddMessageTypes(module);
  std::vector<const Type*> events;
  for (const auto type : module.Types) {
    // Only events that can be created are used. Entering a scene is left out, because the loop
    // does that itself at a fixed step.
    if (TypeOf<Zone::Event>().Accepts(type()) && type().CanCreate() && &type() != &TypeOf<Zone::ClientEnterScene>())
      events.push_back(&type());
  }
  Skill(1, {100, 100});
  Skill(2, {100}).IsSingleAction = true;
  Spell(1).MType = Zone::SpellTemplate::MotionType::Missile;
  Spell(2).MType = Zone::SpellTemplate::MotionType::Binding;
  Buff(1).IsDuplicating = true;
  Item(1);
  int32_t applied = 0;
  zone->ObjectMessageReceived.Subscribe([&](auto&...) { ++applied; });
  for (int i = 0; i < 4000; ++i) {
    // The first 500 messages meet a layer without a scene, the next 2000 one in client mode, and
    // the remaining ones server mode.
    if (i == 500) Enter(kByClient);
    if (i == 2500) zone->ActorSyncMode = Zone::SyncMode::ForceByServer;
    // The noise also removes objects, so units 1 to 4 are added again in turn, one every 100
    // steps.
    if (i > 500 && i % 100 == 0) Add(1 + i / 100 % 4, {5, 5, 0});
    zone->ProcessMessage(
        Cast<Protocol::IMessage>(noise.Make(*events[noise.dice.Next(static_cast<int32_t>(events.size()))])));
    Tick();
  }
  // Guards the test itself: if hardly any message reached an object, surviving them would show
  // little.
  EXPECT_GT(applied, 500);
}

}  // namespace

}  // namespace QuarnCore::Game3D::Slave
