/*
 * Throws disruptive scripts and senseless numbers at a running zone. Interrupt binds an action to
 * a trigger and then plays a fixed series of happenings, while ActOnARemovedUnit, Turn and AimAt
 * run their actions once through Do. The tests at the end loop over node classes or values and
 * make a temporary RoughStage for each pass, so that its constructor and destructor bracket the
 * zone of that pass. NodeClasses supplies the triggers and actions, so there is no list of them to
 * keep up here.
 */
#include <cmath>

#include "support/zone_trigger/node_classes.h"
#include "zone/data/state/add_records.h"
#include "zone/host/triggers/stage_test.h"

// Scripts that pull the ground from under the simulation. Each case has a zone of its own, and fails by a logged
// error, an object that outlives the zone, or a crash.
namespace QuarnCore::Game3D::Host::ZoneEditor {
namespace {

class RoughStage : public StageTest {
 public:
  // The framework calls TearDown only on fixtures that it creates itself, and these stages are
  // made by hand.
  ~RoughStage() override { TearDown(); }

  // The action runs in the middle of the happening, about the unit that it happens to.
  void Interrupt(const Type& trigger, const char* action) {
    Aura(kAura).ExpectTarget = CastTarget::Self;
    Aura(kAura).BindingBuffs->Add(New<Zone::LaunchBuff>(kBuff));
    // Held before the events are bound, because the action may take a unit out of the zone while
    // the happenings still use it; looking it up by name would then fail.
    const Ref<InstanceUnit> ann = GameData::Instance::Hold(Ann()), bob = GameData::Instance::Hold(Bob());
    // An event without a name is found as "Unnamed", so this switches off the event that is
    // running. It comes before the action so that, say, a kill under a death trigger does not set
    // the event off again.
    const Any deactivate = Node("EventTriggerDeactive", {{"EventName", "Unnamed"}});
    BindEvents({{.triggers = {trigger.Create()}, .actions = {deactivate, Node(action)}}}, ann.get());
    PlayAllHappenings(*ann, *bob);
  }

  // As a delayed run does that comes too late.
  void ActOnARemovedUnit(const Type& action) {
    const Ref<InstanceUnit> unit = GameData::Instance::Hold(Ann());
    RunFor(100);
    Do({Node("RemoveUnitAction"), action.Create()}, unit.get());
    RunFor(100);
  }

  void Turn(float direction) {
    RunFor(100);
    const Any add = Node("AddUnitAction", {{"UnitTemplateID", kPuppet}, {"UnitName", "Eve"}, {"Direction", direction}});
    Do({Node("ForceUnitFaceToAction", {{"Direction", direction}}), add});
    RunFor(100);
    for (const InstanceUnit* unit : {&Ann(), &Named("Eve")}) EXPECT_TRUE(std::isfinite(unit->Direction()));
  }

  void AimAt(const char* node, const char* field, const Vector3& pos) {
    RunFor(100);
    const Any made = Node(node, {{field, At(pos)}});
    if (std::string_view(node) == "AddUnitAction") SetField(made, {"UnitTemplateID", kMonster});
    if (std::string_view(node) == "AddItemAction") SetField(made, {"ItemTemplateID", kGem});
    // Values are wrapped in Say, because a value node does nothing until an action asks for it.
    Do({made.Is<Ref<EventTrigger::AbstractAction>>() ? made : Say(made)});
    RunFor(200);
  }

 private:
  // Pure virtual in testing::Test; the empty body lets the class be created outside TEST_F.
  void TestBody() override {}

  void PlayAllHappenings(IZoneUnit& ann, IZoneUnit& bob) {
    const auto gem = zone().Templates()->GetItem(kGem);
    const auto onGround = As<InstanceItem>(static_cast<IZone&>(zone()).GetItemByName("Gem"));
    RunFor(100);
    AddPlayer(kPlayer, 1, {30, 10, 0}, "Pia");
    ann.AddBuff(kBuff, 1);
    ann.RemoveBuff(kBuff);
    // Two are added and one is used, so one is left for the clearing below if the script has not
    // interfered.
    ann.AddItemToEmptyInventory(gem, 2);
    ann.UseInventoryItemByType(kGem, 1);
    RunFor(100);
    ann.ClearInventoryItemByType(kGem);
    onGround->PickItem(dynamic_cast<InstanceUnit&>(ann));
    // Outlasts the 100 ms that the gem takes to pick up.
    RunFor(300);
    ann.LaunchAura(kAura, 1, 0);
    RunFor(100);
    ann.RemoveAura(kAura);
    // Brings Bob from five away to one away from Ann, for the melee skill.
    bob.Transport({11, 10, 0});
    Slay(ann, bob);
    Slay(bob, ann);
  }

  void Slay(IZoneUnit& attacker, IZoneUnit& target) {
    // With one hit point left, a single hit is enough. The rebirth below matters for the second
    // call, in which the unit just slain has to attack.
    target.SetCurrentHP(1);
    attacker.LaunchSkill(kSkill, {.TargetUnitID = target.ObjectID(), .SpellTargetPos = {}});
    RunFor(1000);
    target.Rebirth(100, 100);
    RunFor(100);
  }
};

class InterruptedHappeningsTest : public testing::TestWithParam<const char*> {};

TEST_P(InterruptedHappeningsTest, LeaveTheZoneSound) {
  for (const Type* trigger : NodeClasses(TypeOf<EventTrigger::AbstractTrigger>())) {
    if (!trigger->Name().starts_with("Generic") && !trigger->Name().starts_with("Binding")) continue;
    SCOPED_TRACE(trigger->Name());
    // The temporary dies at the end of this statement, so errors during its teardown still carry
    // the trigger's name from the trace.
    RoughStage().Interrupt(*trigger, GetParam());
  }
}

// The action name becomes part of the test name, so it may hold only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(By, InterruptedHappeningsTest,
                         testing::Values("RemoveUnitAction", "KillUnitAction", "UnitCleanBuffAction",
                                         "UnitRebrithAction", "ForceUnitIdleAction", "UnitPauseAction"),
                         [](const auto& action) { return std::string(action.param); });

TEST(RoughScriptsTest, EveryActionBearsAUnitThatHasLeftTheZone) {
  for (const Type* action : NodeClasses(TypeOf<EventTrigger::AbstractAction>())) {
    SCOPED_TRACE(action->Name());
    RoughStage().ActOnARemovedUnit(*action);
  }
}

TEST(RoughScriptsTest, PlacesFarOutsideTheZoneDoNoHarm) {
  // Each pair is a node and its field that takes the place. Actions and values are mixed; AimAt
  // tells them apart.
  constexpr std::pair<const char*, const char*> kAimed[] = {
      {"AddUnitAction", "Position"},
      {"AddItemAction", "Position"},
      {"CloneUnitAction", "Position"},
      {"UnitTransportAction", "Pos"},
      {"ForceUnitMoveAction", "Pos"},
      {"AddZoneEffect", "Pos"},
      {"EveryRangedUnitDoAction", "Position"},
      {"FlagValue.PositionArea", "Pos"},
      {"PositionValue.RandomMoveableInRange", "SrcPosition"},
  };
  // 3e9 is finite but above the int32 maximum of 2,147,483,647, so it also tries conversions to
  // whole numbers.
  for (const float far : {-50.0f, 3e9f, -INFINITY, INFINITY, NAN}) {
    for (const auto& [node, field] : kAimed) {
      SCOPED_TRACE(FormatText("{0} at {1}", node, far));
      RoughStage().AimAt(node, field, {far, far, 0});
    }
  }
}

TEST(RoughScriptsTest, NobodyFacesWhereNoNumberPoints) {
  for (const float direction : {-INFINITY, INFINITY, NAN}) RoughStage().Turn(direction);
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host::ZoneEditor
