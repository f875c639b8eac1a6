/*
 * Checks how a group of events starts, runs and ends as a unit. BindEvents makes a group for the
 * scene or for one unit, and the events find each other by name inside it. The tests cover double
 * names, switching, a start or disposal that fails halfway, and a unit that is removed by its own
 * event.
 */
#include "zone/host/triggers/stage_test.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {
namespace {

using GroupsTest = StageTest;

TEST_F(GroupsTest, OfTwoEventsWithOneNameTheLaterRunsInThePlaceOfTheFirst) {
  const auto saying = [&](const char* name, const char* note) {
    return Script{.name = name, .triggers = {Node("SceneInitialized")}, .actions = {Say(note)}};
  };
  BindEvents({saying("a", "first"), saying("b", "second"), saying("a", "third")});
  Step();
  // The second "a" replaces the script but keeps the first one's place, so "third" is said before
  // "second".
  EXPECT_EQ(Taken(), "third second");
}

TEST_F(GroupsTest, EventsAreSwitchedAndWatchedOnlyWithinTheirGroup) {
  // The same inactive event goes into the scene's group and into Bob's, to show that a name
  // reaches only its own group.
  const Script sleeper{.name = "sleeper",
                       .triggers = {Node("TimeElapsed", {{"TimeSEC", 1.0f}})},
                       .actions = {Say(Node("UnitValue.UnitAPI"))},
                       .active = false};
  BindEvents({sleeper});
  BindEvents(
      {{.name = "watcher", .triggers = {Node("EventEndInvoke", {{"EventName", "sleeper"}})}, .actions = {Say("woke")}},
       {.name = "waker",
        .triggers = {Node("TimeElapsed", {{"TimeSEC", 2.0f}})},
        .actions = {Node("UnitEventTriggerActive", {{"EventName", "sleeper"}})}},
       sleeper},
      &Bob());
  // The sleeper's second starts when it is switched on at about 2000 ms and not at binding, so
  // 2800 ms are still silent and it runs at about 3000 ms.
  RunFor(2800);
  EXPECT_EQ(Taken(), "");
  RunFor(2000);
  // Only Bob's sleeper ran; the scene's would have added a note of its own.
  EXPECT_EQ(Taken(), "Bob woke");
}

TEST_F(GroupsTest, AGroupThatFailsToStartLeavesNoSubscription) {
  const Any unlistenable = Node("ValuedTimeElapsed", {{"TimeSEC", Any()}});
  // "fine" comes first and has subscribed by the time "bad" throws, so the failed start has to
  // undo it.
  EXPECT_THROW(BindEvents({{.name = "fine", .triggers = {Node("GenericUnitDead")}},
                           {.name = "bad", .triggers = {unlistenable}}}),
               NullReferenceError);
  EXPECT_TRUE(zone().OnUnitDead.Empty());
}

TEST_F(GroupsTest, AFailingDisposalSparesNoOtherExecutor) {
  // The executor that throws stands before the other, so stopping at the first error would leave
  // the death subscription behind. The error must still reach the caller.
  const auto group = BindEvents({{.name = "bad", .triggers = {Watcher(nullptr, [] { throw Exception("stuck"); })}},
                                 {.name = "fine", .triggers = {Node("GenericUnitDead")}}});
  EXPECT_THROW(group->Dispose(), Exception);
  EXPECT_TRUE(zone().OnUnitDead.Empty());
  EXPECT_EQ(group->GetEditEvent("fine"), nullptr);
}

TEST_F(GroupsTest, AnEventThatRemovesItsOwnUnitFinishesItsActionsAndLeavesItsListenersRunning) {
  // A template's events are copied through the stored form, so they tell what they did by a variable of the scene.
  const auto tell = [](const Any& unit) { return Node("SetEnvironmentUnitSV", {{"Value", unit}}); };
  zone().AddEnvironmentVar("VarName", Any(), false);
  BindEvents({{.triggers = {Node("EnvironmentVarChange", {{"VarKey", "VarName"}})},
               .actions = {Say(Node("GetEnvironmentAsUnit"))}}});
  const Any bob = UnitNamed("Bob");
  // The order is the point. The listener and Bob's queue are set up before the unit is removed and
  // must outlive it, and the next action still runs and tells "Doomed". The delayed action would
  // tell "Ann", which never comes.
  const std::vector<Any> actions = {
      Node("WhenUnitEnterRegionOnceDo",
           {{"Unit", bob}, {"Region", Camp()}, {"Action", tell(Node("UnitValue.Trigging"))}}),
      Node("ForceUnitControlQueue", {{"Unit", bob},
                                     {"Actions", ListOf({Node("ForceUnitIdleAction", {{"TimeSEC", 0.2f}}),
                                                         Node("ForceUnitMoveAction", {{"Pos", At(kInCamp)}})})}}),
      Node("RemoveUnitAction"),
      tell(Node("UnitValue.UnitAPI")),
      Node("DelayedAction", {{"DelayAction", tell(UnitNamed("Ann"))}}),
      Node("UnitEventTriggerActive", {{"EventName", "Unnamed"}}),
  };
  const auto evt = New<Editor::UnitEvent>();
  evt->Triggers->Datas = Scripts::EventOf({.triggers = {Node("BindingUnitGotBuff")}})->EventTriggers();
  evt->Actions->Datas = Scripts::EventOf({.actions = actions})->EventActions();
  UnitEvent(1).Events->Add(evt);
  // The event is attached to the template before a unit is made from it.
  Unit(4).Events->Add(1);

  IZoneUnit& doomed = Add(4, 1, {30, 30, 0}, "Doomed");
  RunFor(200);
  doomed.AddBuff(kBuff, 1);
  // This is time enough for Bob to reach the camp, and for the delayed action to show if it had
  // survived.
  RunFor(8000);
  EXPECT_EQ(Taken(), "Doomed Bob");
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host::ZoneEditor
