/*
 * Checks what a zone does within its steps and between them: its start, tasks, failing handlers,
 * the limit on units, the coming and going of objects, summons, pauses and variables. Many tests
 * set up work or listeners first, then run the zone and look at the order or the number of calls.
 * Others go on reading a unit after it has left, to show what it keeps and what it lets go.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/host/zone/zone_sync.h"

namespace QuarnCore::Game3D::Host {

namespace {

using ZoneStepTest = ZoneTest;
using Words = std::vector<std::string>;

TEST_F(ZoneStepTest, TheFirstStepStartsTheZoneThenRunsTasksAndHandsOutTheirEvents) {
  Words order;
  zone().OnInit.Subscribe([&](InstanceZone& z) { order.push_back("init " + std::to_string(z.Tick())); });
  zone().OnGameOver.Subscribe([&](InstanceZone&, const auto&) {
    // The event is already among those posted when this listener runs, hence the 1.
    order.push_back("over " + std::to_string(Posted<Zone::GameOverEvent>().size()));
  });
  zone().queueTask([&](InstanceZone& z) {
    order.push_back("task");
    z.GameOver(1, "won");
    // A task queued by a task waits for the next step. If it ran in the same one, a task that
    // queues itself could keep the step from ending.
    z.queueTask([&](InstanceZone&) { order.push_back("next"); });
  });
  Step(1500);
  EXPECT_EQ(order, Words({"init 0", "task", "over 1"}));
  // 1500 ms are given in whole seconds, as 1.
  EXPECT_EQ(zone().PassTimeSEC(), 1);
  Step();
  EXPECT_EQ(order.back(), "next");
}

TEST_F(ZoneStepTest, AFailingTaskActionOrTimerDoesNotLoseTheOthers) {
  Unit(1);
  InstanceUnit& unit = Add(1, 1, {5, 5, 0});
  int32_t runs = 0;
  // Each round fails in three ways, as a task, as a timer and as the handler of an action, so
  // there are 2 * 3 = 6 runs and as many errors. A failure that stopped the others would leave
  // fewer.
  const auto fail = [&](auto&&...) {
    ++runs;
    throw Exception("broken");
  };
  unit.OnHandleAction.Subscribe(fail);
  for (int32_t i = 0; i < 2; ++i) {
    zone().queueTask(fail);
    zone().AddTimeDelayMS(10, fail);
    Send(unit, New<Zone::UnitReadyAction>());
  }
  RunFor(100);
  EXPECT_EQ(runs, 6);
  EXPECT_EQ(TakeErrors().size(), 6u);
}

TEST_F(ZoneStepTest, AFullZoneFailsADirectAdditionAndRefusesASummon) {
  Scene->MaxUnit = 2;
  Unit(1);
  Item(1);
  InstanceUnit& first = Add(1, 1, {5, 5, 0});
  EXPECT_EQ(first.ID(), 1u);
  Zone::SummonUnit summon(1);
  summon.Count = 3;
  // Of the three asked for, one fits beside the first unit; the others are dropped without an
  // exception.
  zone().Summons().unitSummonUnit(first, summon);
  EXPECT_EQ(zone().Objects().AllUnitsCount(), 2);
  EXPECT_ANY_THROW(Add(1, 1, {9, 9, 0}));
  // Items do not count against MaxUnit.
  EXPECT_NO_THROW(AddItem(1, 1, {20, 20, 0}));
}

TEST_F(ZoneStepTest, AnObjectIsRemovedOnceAndCanStillBeRead) {
  Unit(1);
  InstanceUnit& unit = Add(1, 1, {5, 5, 0}, "gone");
  EXPECT_TRUE(zone().Objects().RemoveObject(unit));
  EXPECT_FALSE(zone().Objects().RemoveObject(unit));
  Step();
  EXPECT_EQ(Posted<Zone::RemoveObjectEvent>().size(), 1u);
  EXPECT_FALSE(zone().Objects().GetUnitByName("gone"));
  EXPECT_EQ(unit.Position(), Vector3(5, 5, 0));
}

// Between steps nothing else holds what has left.
TEST(ZoneEnd, AHandlerMayEndTheZoneWhileAnObjectEntersOrLeaves) {
  const std::function<void(InstanceZone&, InstanceUnit&)> deeds[] = {
      [](InstanceZone& zone, InstanceUnit& unit) { zone.Objects().RemoveObject(unit); },
      [](InstanceZone& zone, InstanceUnit&) {
        zone.Objects().AddUnit(1, "", 1, 1, {9, 9, 0}, 0);
      },
      [](InstanceZone& zone, InstanceUnit&) {
        zone.Objects().AddItem(zone.Templates()->GetItem(1), "", {9, 9, 0}, 0, 1, nullptr);
      },
      [](InstanceZone& zone, InstanceUnit& unit) {
        zone.Spells().unitLaunchSpell(unit, TestZone::Launch(1), 0, {unit.Position()});
      },
  };
  for (const auto& deed : deeds) {
    SCOPED_TRACE(&deed - deeds);
    TestZone t;
    t.Unit(1);
    t.Item(1);
    t.Spell(1);
    t.Prepare();
    Ref<EditorScene> zone = InstanceZone::Create<EditorScene>(t.DataRoot, t.Scene, 1);
    InstanceUnit& unit = *zone->Objects().AddUnit(1, "", 1, 1, {5, 5, 0}, 0);
    const auto end = [](InstanceZone& z, InstanceZoneObject&) { z.Dispose(); };
    // Subscribed once the first unit is in, so that the zone is ended by the deed, in the middle
    // of its work, and not by this unit's arrival.
    zone->OnObjectAdded.Subscribe(end);
    zone->OnObjectRemoved.Subscribe(end);
    deed(*zone, unit);
    EXPECT_TRUE(zone->IsDisposed());
    // The exchange drops the Ref held here. An expired WeakRef then shows that the interrupted
    // deed has left no other reference to the zone behind.
    const WeakRef<EditorScene> ended = std::exchange(zone, nullptr);
    EXPECT_TRUE(ended.expired());
  }
}

TEST_F(ZoneStepTest, RemovingTheEarlierOfTwoPlayersWithOneIdentityKeepsTheLater) {
  InstancePlayer& earlier = AddPlayer(1, 1, {5, 5, 0}, "same");
  InstancePlayer& later = AddPlayer(1, 1, {9, 5, 0}, "same");
  earlier.RemoveFromParent();
  // Both players share one UUID, under which the later is now found. Removing the earlier must not
  // take that entry away.
  EXPECT_EQ(zone().Objects().GetPlayerByUUID("same"), &later);
}

TEST_F(ZoneStepTest, ASummonWithoutATemplateIsRefused) {
  Unit(1);
  InstanceUnit& master = Add(1, 1, {5, 5, 0});
  EXPECT_FALSE(zone().Summons().summonUnit(master, nullptr, "", 1, {9, 9, 0}, 0));
  EXPECT_EQ(zone().Objects().AllUnitsCount(), 1);
}

TEST_F(ZoneStepTest, ASummonDiesWithItsLifeTimeUnlessItHasLeft) {
  Unit(1);
  Unit(2).LifeTimeMS = 500;
  InstanceUnit& master = Add(1, 4, {5, 5, 0});
  const auto summon = [&](float x) {
    // Held, because the test reads both summons after they may have left the zone.
    return Hold(zone().Summons().summonUnit(master, zone().Templates()->GetUnit(2), "", 1, {x, 9, 0}, 0));
  };
  const auto stays = summon(5), leaves = summon(9);
  RunFor(400);
  leaves->RemoveFromParent();
  EXPECT_FALSE(stays->IsDead());
  RunFor(200);
  EXPECT_TRUE(stays->IsDead());
  EXPECT_FALSE(leaves->IsDead());
  // The dead summon counts for its master's force, 4. The one that left at 400 ms did not die when
  // its 500 ms were over and is not counted.
  EXPECT_EQ(zone().Objects().GetTotalForceDead(4), 1);
}

TEST_F(ZoneStepTest, APauseStopsAnObjectsClockForItsTime) {
  Unit(1);
  InstanceUnit& unit = Add(1, 1, {5, 5, 0});
  unit.Pause(true, 500);
  RunFor(500);
  EXPECT_FALSE(unit.IsPaused());
  // The paused 500 ms are not made up for: the clock still shows 0 and then moves on by a single
  // step.
  EXPECT_EQ(unit.PassTimeMS(), 0);
  Step();
  EXPECT_EQ(unit.PassTimeMS(), kStepMS);
}

TEST_F(ZoneStepTest, VariablesAreStoredBeforeTheirListenersRun) {
  Unit(1);
  InstanceUnit& unit = Add(1, 1, {5, 5, 0});
  std::vector<int32_t> seen;
  unit.AddEnvironmentVar("n", Any(1), true);
  zone().AddEnvironmentVar("n", Any(1), false);
  unit.OnEnvironmentVarChangeHandler.Subscribe(
      [&](auto&&...) { seen.push_back(unit.GetEnvironmentVarAs<int32_t>("n")); });
  zone().OnEnvironmentVarChangeHandler.Subscribe(
      [&](auto&&...) { seen.push_back(zone().GetEnvironmentVarAs<int32_t>("n")); });
  unit.SetEnvironmentVar("n", Any(2));
  zone().SetEnvironmentVar("n", Any(3), false);
  zone().SetEnvironmentVar("undeclared", Any(4), false);
  // Each listener reads the new value, 2 or 3. Setting a name that was not added calls none of
  // them.
  EXPECT_EQ(seen, std::vector<int32_t>({2, 3}));
}

TEST_F(ZoneStepTest, AUnitThatHasLeftKeepsItsVariablesAndAttributesExceptForObjects) {
  Unit(1);
  InstanceUnit& unit = Add(1, 1, {5, 5, 0});
  // The unit's variables will refer to the unit itself, alone and within a list. If such counted
  // references stayed after it has left, the unit would keep itself alive.
  const Ref<IZoneUnit> self = Hold(unit);
  unit.AddEnvironmentVar("reward", Any(7), false);
  unit.AddEnvironmentVar("rank", Any("captain"), false);
  unit.AddEnvironmentVar("post", Any(Vector3(1, 2, 3)), false);
  unit.AddEnvironmentVar("self", Any(self), false);
  unit.BindAttributes(New<Array<Text>>(std::initializer_list<Text>{"reward=7"}));
  unit.SetAttribute("self", Any(self));
  unit.AddEnvironmentVar("all", Any(New<ArrayList<Ref<IZoneUnit>>>(std::initializer_list<Ref<IZoneUnit>>{self})),
                         false);
  unit.RemoveFromParent();
  // Checked on both sides of the Step, because plain values must survive the removal as well as
  // the step that follows it.
  EXPECT_EQ(unit.GetAttribute("reward"), Any("7"));
  Step();
  EXPECT_EQ(unit.GetAttribute("reward"), Any("7"));
  EXPECT_TRUE(unit.IsAttribute("self") && !unit.GetAttribute("self"));
  EXPECT_EQ(unit.GetEnvironmentVarAs<int32_t>("reward"), 7);
  EXPECT_EQ(unit.GetEnvironmentVarAs<std::string>("rank"), "captain");
  EXPECT_EQ(unit.GetEnvironmentVarAs<Vector3>("post"), Vector3(1, 2, 3));
  for (const char* key : {"self", "all"}) {
    Any value;
    // The names remain known, while their values are emptied.
    EXPECT_TRUE(unit.TryGetEnvironmentVar(key, value) && !value) << key;
  }
}

TEST_F(ZoneStepTest, APictureOfARangeLeavesOutTheFarAndTheViewer) {
  Unit(1);
  InstanceUnit& viewer = Add(1, 1, {5, 5, 0});
  InstanceUnit& near = Add(1, 1, {30, 5, 0});
  Add(1, 1, {50, 50, 0});
  // The unit near is 25 away and so within 30; the third is 45 off on both axes, about 64 away.
  // The last argument leaves the viewer out.
  const auto picture = GetSyncUnitsEventInRange(zone(), viewer.Position(), 30, &viewer);
  ASSERT_EQ(picture->Objects->Count(), 1);
  EXPECT_EQ((*picture->Objects)[0]->ObjectID, near.ID());
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
