/*
 * Makes things happen in a zone and checks which triggers fire, about whom and with what data.
 * Events bound at the start record their firings, either in the set that ExpectFired compares and
 * empties or as notes read through Taken. After each happening a test lets time pass where it is
 * needed and compares everything heard since the last look, so a surplus firing fails as well. The
 * later tests cover delayed runs, refused pickups, scripts that fail and an event that sets itself
 * off.
 */
#include <set>

#include "support/zone_trigger/node_classes.h"
#include "zone/data/room/room_results.h"
#include "zone/data/state/add_records.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/triggers/stage_test.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {
namespace {

class HappeningsTest : public StageTest {
 protected:
  // An event for each trigger of units in all three scopes; those of one unit watch Ann.
  void WatchEverything() {
    std::vector<Script> scripts;
    // The triggers are found by reflection and chosen by the start of their names. A new class
    // with one of these prefixes joins by itself and fails the test until some happening fires it.
    for (const Type* type : NodeClasses(TypeOf<EventTrigger::AbstractTrigger>())) {
      const std::string name(type->Name());
      if (!name.starts_with("Generic") && !name.starts_with("Specify") && !name.starts_with("Binding")) continue;
      const Any trigger = type->Create();
      if (name.starts_with("Specify")) SetField(trigger, {"Unit", UnitNamed("Ann")});
      // Every name starts out silent and leaves the set at its first firing, so what remains at
      // the end has never fired.
      silent.insert(name);
      // The name is captured by value because the action runs long after this pass of the loop.
      // The unit is read without a check, so each of these triggers must carry one.
      const auto note = [this, name](auto&, const auto& args) {
        silent.erase(name);
        fired.insert(name + ":" + static_cast<const EventArguments&>(args).TriggingUnit->Name().value_or(""));
      };
      scripts.push_back({.name = name, .triggers = {trigger}, .actions = {Call(note)}});
    }
    BindEvents(scripts, &Ann());
  }

  // Exactly these have fired since the last call. "*" stands for all three scopes, about Ann.
  void ExpectFired(std::initializer_list<std::string> names, SourceLocation where = SourceLocation::current()) {
    std::set<std::string> expected;
    for (const std::string& name : names) {
      if (!name.starts_with('*')) {
        expected.insert(name);
        continue;
      }
      for (const char* scope : {"GenericUnit", "SpecifyUnit", "BindingUnit"})
        expected.insert(scope + name.substr(1) + ":Ann");
    }
    EXPECT_EQ(std::exchange(fired, {}), expected) << "line " << where.line();
  }

  void Strike(IZoneUnit& attacker, IZoneUnit& target) {
    attacker.LaunchSkill(kSkill, {.TargetUnitID = target.ObjectID(), .SpellTargetPos = {}});
    // The run has to cover the whole skill, from launch to hit and end, so that all its firings
    // fall into one comparison.
    RunFor(2000);
  }

  std::set<std::string> fired;
  std::set<std::string> silent;
};

TEST_F(HappeningsTest, EachTriggerOfUnitsFiresAtItsOwnHappeningAndNoOther) {
  WatchEverything();
  IZoneUnit& ann = Ann();
  IZoneUnit& bob = Bob();
  RunFor(200);
  // Bob shows up only in the generic scope, since the other two scopes watch Ann.
  ExpectFired({"*Activated", "GenericUnitActivated:Bob"});

  InstancePlayer& player = AddPlayer(kPlayer, 1, {30, 10, 0}, "Pia");
  ExpectFired({"GenericUnitAdded:Pia"});
  RunFor(200);
  ExpectFired({"GenericUnitActivated:Pia", "GenericPlayReady:Pia"});
  Do({Node("RemoveUnitAction")}, &player);
  ExpectFired({"GenericUnitRemoved:Pia"});

  ann.AddBuff(kBuff, 1);
  ExpectFired({"*GotBuff"});
  ann.RemoveBuff(kBuff);
  ExpectFired({"*LoseBuff"});
  ann.AddEnvironmentVar("Mood", 1, false);
  ExpectFired({"SpecifyUnitEnvironmentVarChange:Ann"});
  Ann().PickUnit(Bob());
  ExpectFired({"GenericUnitPickUnit:Ann"});

  const auto gem = zone().Templates()->GetItem(kGem);
  ann.AddItemToEmptyInventory(gem, 1);
  ExpectFired({"*GotItem"});
  ann.ClearInventoryItemByType(kGem);
  ExpectFired({"*LostItem"});
  ann.UseItem(gem, nullptr);
  ExpectFired({"*UseItem"});
  As<InstanceItem>(static_cast<IZone&>(zone()).GetItemByName("Gem"))->PickItem(Ann());
  RunFor(500);
  // Picking up an item that lies in the zone counts as two happenings, the pickup and the gain in
  // the inventory.
  ExpectFired({"*GotIZoneItem", "*GotItem"});

  // The aura has to take its own caster for a target, otherwise Ann would launch it without
  // entering it.
  Aura(kAura).ExpectTarget = CastTarget::Self;
  ann.LaunchAura(kAura, 1, 0);
  RunFor(200);
  ExpectFired({"*LaunchAura", "*EnterAura"});
  ann.RemoveAura(kAura);
  ExpectFired({"*LeaveAura"});

  // Bob is put next to Ann with 1 health left, so that a single strike brings attack, damage, kill
  // and death together.
  bob.Transport({11, 10, 0});
  bob.SetCurrentHP(1);
  Strike(ann, bob);
  ExpectFired({"*LaunchSkill", "BindingUnitSkillEnd:Ann", "BindingUnitAttackPrepare:Ann",
               "BindingUnitAttackCalculation:Ann", "BindingUnitAttack:Ann", "SpecifyUnitAttack:Ann",
               "BindingUnitAttackKill:Ann", "GenericUnitDamaged:Bob", "GenericUnitDead:Bob"});
  // Bob has to live again because he is the attacker in the next strike.
  bob.Rebirth(100, 100);
  RunFor(200);
  ExpectFired({"GenericUnitRebirth:Bob"});
  ann.SetCurrentHP(1);
  Strike(bob, ann);
  ExpectFired({"GenericUnitLaunchSkill:Bob", "*Damaged", "*Dead"});
  ann.Rebirth(100, 100);
  RunFor(200);
  ExpectFired({"*Rebirth"});
  Ann().OnFallDown(Ann());
  ExpectFired({"BindingUnitFallDown:Ann"});
  // Together with the exact comparisons above, this proves that each watched trigger fired at
  // least once.
  EXPECT_EQ(silent, std::set<std::string>());
}

TEST_F(HappeningsTest, TriggersOfTheSceneCarryWhatTheyAreAbout) {
  const Any unit = Say(Node("UnitValue.Trigging"));
  // The trigger's name also names the event. Events of one name replace each other within a group,
  // so each trigger may be passed here just once.
  const auto on = [&](const char* trigger, std::vector<FieldValue> fields, Any about) {
    return Script{.name = trigger, .triggers = {Node(trigger, fields)}, .actions = {Say(trigger), about}};
  };
  const Any region = Say(Node("FlagValue.TriggingRegion"));
  const Any area = Say(Node("FlagValue.TriggingArea"));
  const FieldValue bob{"Unit", UnitNamed("Bob")};
  zone().AddEnvironmentVar("Wave", 0, false);
  BindEvents({
      on("SceneInitialized", {}, unit),
      on("RecvMessageFromGS", {}, Say(Node("ZoneStringValue.ZoneLastRecvMessage"))),
      on("EnvironmentVarChange", {{"VarKey", "Wave"}}, Say(Node("GetEnvironmentAsInteger", {{"Key", "Wave"}}))),
      on("FlagClosedTrigger", {{"Flag", FlagNamed("Decoration", "Wall")}}, Say(Node("FlagValue.TriggingDecoration"))),
      on("FlagOpenedTrigger", {{"Flag", FlagNamed("Decoration", "Wall")}}, region),
      on("AddedItem", {}, Say(Node("ItemTemplateValue.Trigging"))),
      on("UnitEnterRegion", {{"Region", Camp()}}, unit),
      on("UnitLeaveRegion", {{"Region", Camp()}}, region),
      on("UnitEnterRegionOnce", {bob, {"Region", Camp()}}, region),
      on("UnitLeaveRegionOnce", {bob, {"Region", Camp()}}, unit),
      on("UnitEnterArea", {{"Area", Field()}}, area),
      on("UnitLeaveArea", {{"Area", Field()}}, unit),
      on("UnitEnterAreaOnce", {bob, {"Area", Field()}}, unit),
      on("UnitLeaveAreaOnce", {bob, {"Area", Field()}}, area),
      // These never listen: an area is no region, a field is none, and a scene has no bound unit.
      {.name = "deaf",
       .triggers = {Node("UnitEnterRegion", {{"Region", FlagNamed("Region", "Field")}}),
                    Node("UnitEnterArea", {{"Area", Any()}}), Node("BindingUnitActivated")},
       .actions = {Say("never")}},
  });
  RunFor(200);
  // Ann stands in the camp from the start, and being there when the zone starts counts as
  // entering.
  EXPECT_EQ(Taken(), "SceneInitialized none UnitEnterRegion Ann");

  const auto move = [&](const Vector3& to) {
    Do({Node("UnitTransportAction", {{"Pos", At(to)}})}, &Bob());
    RunFor(CFG().AI_VIEW_TRIGGER_CHECK_TIME_MS + 100);  // a move within one cell waits for the next look
    return Taken();
  };
  EXPECT_EQ(move({9, 9, 0}), "UnitEnterRegion Bob UnitEnterRegionOnce Camp");
  EXPECT_EQ(move(kOutside), "UnitLeaveRegion Camp UnitLeaveRegionOnce Bob");
  EXPECT_EQ(move(kInField), "UnitEnterArea Field UnitEnterAreaOnce Bob");
  EXPECT_EQ(move(kOutside), "UnitLeaveArea Bob UnitLeaveAreaOnce Field");
  // Bob enters the camp a second time, and only the lasting trigger hears it; the once trigger was
  // used up by his first visit.
  EXPECT_EQ(move({9, 9, 0}), "UnitEnterRegion Bob");

  const FieldValue wall{"Flag", FlagNamed("Decoration", "Wall")};
  // The wall is open at first, so the first opening changes nothing and gives no note. Setting
  // "Wave" to the value it already has does fire again, while "wave" is another key and stays
  // unheard.
  Do({Node("FlagOpenAction", {wall}), Node("FlagCloseAction", {wall}), Node("FlagOpenAction", {wall}),
      Node("SetEnvironmentInteger", {{"Key", "Wave"}}), Node("SetEnvironmentInteger", {{"Key", "Wave"}}),
      Node("SetEnvironmentInteger", {{"Key", "wave"}}),
      Node("AddItemAction", {{"ItemTemplateID", kGem}, {"Position", At(kInField)}})});
  EXPECT_EQ(
      Taken(),
      "FlagClosedTrigger Wall FlagOpenedTrigger none EnvironmentVarChange 10 EnvironmentVarChange 10 AddedItem #7");

  const auto message = New<ZoneServer::SendMessageR2B>();
  message->Message = "hello";
  zone().RecvMessageFromGameServer(message);
  // No time passes between the message and this check, so the event runs within the call that
  // delivers the message.
  EXPECT_EQ(Taken(), "RecvMessageFromGS hello");
}

TEST_F(HappeningsTest, AHitCarriesItsSkillAndADelayedRunReadsTheLatestDamage) {
  const Any damage = Say(Node("ZoneIntegerValue.AttributesIntegerAttribute", {{"Key", "UnitDamage"}}));
  BindEvents({{.name = "now",
               .triggers = {Node("GenericUnitDamaged")},
               .actions = {Say(Node("SkillTemplateValue.Trigging")), damage}},
              {.name = "later", .triggers = {Node("GenericUnitDamaged")}, .actions = {damage}, .delayMS = 5000}});
  // The strikes are about 2000 ms apart and the delay is 5000 ms, so the second hit lands before
  // the first delayed run. That run reads the damage when it starts and finds 40, not the 25 of
  // the hit that set it off.
  Step();
  static_cast<IZoneUnit&>(Bob()).Transport({11, 10, 0});
  Strike(Ann(), Bob());
  (*(*Skill(kSkill).ActionQueue)[0]->KeyFrames)[0]->Attack->Attack = 40;
  Strike(Ann(), Bob());
  // The second delayed run is due about 5000 ms after the second hit, which lies in the past by
  // now, so this covers it.
  RunFor(5000);
  EXPECT_EQ(Taken(), "#10 25 #10 40 40 40");
}

TEST_F(HappeningsTest, PickTriggersFireFirstAndMayRefuseAlsoWhileInactive) {
  const auto gem = As<InstanceItem>(static_cast<IZone&>(zone()).GetItemByName("Gem"));
  // The group lives for one question only, so no script can influence the answer to the next.
  const auto mayPick = [&](const Script& script) {
    const auto group = BindEvents({script});
    const bool allowed = zone().Reports().cb_unitTryPickItem(Ann(), *gem);
    group->Dispose();
    return allowed;
  };
  const auto refusing = [](const Any& item) { return Node("TryUnitPickItem", {{"Item", item}, {"Condition", false}}); };
  const Any refusingAll = Node("TryUnitPickAnyItem", {{"Condition", false}});
  // The action runs and says "Gem", yet the pickup is allowed: the Item field of the trigger is
  // not read as the gem through ItemValue.Trigging. Through LastPickingInstance it is, and the
  // pickup is refused.
  EXPECT_TRUE(
      mayPick({.triggers = {refusing(Node("ItemValue.Trigging"))}, .actions = {Say(Node("ItemValue.Trigging"))}}));
  EXPECT_FALSE(mayPick({.triggers = {refusing(Node("ItemValue.LastPickingInstance"))}}));
  // Being inactive holds back the actions but not the refusal.
  EXPECT_FALSE(mayPick({.triggers = {refusingAll}, .actions = {Say("never")}, .active = false}));
  // The actions run before the condition is asked, so an event that disposes of itself there no
  // longer refuses.
  EXPECT_TRUE(
      mayPick({.triggers = {refusingAll}, .actions = {Call([](EventExecutor& api, auto&) { api.Dispose(); })}}));
  // A missing condition raises the one error expected below and lets the pickup go ahead.
  EXPECT_TRUE(mayPick({.triggers = {Node("TryUnitPickAnyItem", {{"Condition", Any()}})}}));
  EXPECT_EQ(TakeErrors().size(), 1u);
  EXPECT_EQ(Taken(), "Gem");
  EXPECT_TRUE(zone().OnTryPickItem.Empty());
}

TEST_F(HappeningsTest, ABadScriptStopsNeitherADeathNorTheOtherEvents) {
  // The bad event is bound first, so its error comes before the good event has heard of the death.
  // Its two triggers fire once each, which makes the two errors counted below.
  BindEvents({{.name = "bad",
               .triggers = {Node("GenericUnitDead"),
                            Node("UnitLeaveRegionOnce", {{"Unit", UnitNamed("Ann")}, {"Region", Camp()}})},
               .actions = {Broken()}},
              {.name = "good", .triggers = {Node("GenericUnitDead")}, .actions = {Say(Node("UnitValue.LastKilled"))}}});
  RunFor(200);
  Do({Node("UnitTransportAction", {{"Pos", At({25, 25, 0})}}), Node("KillUnitAction", {{"Unit", UnitNamed("Bob")}})});
  RunFor(200);
  EXPECT_EQ(Taken(), "Bob");
  EXPECT_EQ(TakeErrors().size(), 2u);
  // The death is still counted for Bob's force, here too with 258 cut to 2.
  EXPECT_EQ(Eval(Node("ZoneIntegerValue.TotalForceDeadCount", {{"SelectForce", 258}})), "1");
}

TEST_F(HappeningsTest, AnEventThatSetsItsOwnVariableTwiceComesToAnEnd) {
  zone().AddEnvironmentVar("VarName", 0, false);
  const Any set = Node("SetEnvironmentInteger");
  BindEvents(
      {{.triggers = {Node("EnvironmentVarChange", {{"VarKey", "VarName"}})}, .actions = {Say("run"), set, set}}});
  // Each run sets the variable twice, which would double the runs at every level. The limit
  // therefore has to count all firings that follow from the first one, and not only how deeply
  // they nest.
  Do({set});
  EXPECT_EQ(notes.size(), 63u);  // the firing that began it is the first of 64
  EXPECT_FALSE(TakeErrors().empty());
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host::ZoneEditor
