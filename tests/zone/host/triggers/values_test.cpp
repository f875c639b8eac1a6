/*
 * Checks what value nodes give in a known scene, mostly as tables of a node and its expected text.
 * ExpectValues runs each row through Eval, so a row is an event of its own about Ann. The tests
 * cover objects and places, comparisons and counts, the zone's memory of recent deeds, attributes
 * and members read by name, and variables. Rows lean on the fixture's positions and on whatever
 * the test did before its table, so moving an object or a step changes the expected texts.
 */
#include <numbers>

#include "trigger/runtime/formula_helper.h"
#include "zone/data/room/room_results.h"
#include "zone/host/triggers/stage_test.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {
namespace {

class ZoneValuesTest : public StageTest {
 protected:
  // Rows run in the order given. A failure is reported with the node's type and its sentence,
  // since the texts alone would not tell which row it was.
  void ExpectValues(std::initializer_list<std::pair<Any, std::string>> cases) {
    for (const auto& [value, expected] : cases)
      EXPECT_EQ(Eval(value), expected) << value.GetType()->Name() << ": " << SentenceOf(value);
  }

  // A unit value that yields no unit, for the cases where a script names somebody who is not
  // there.
  const FieldValue nobody{"Unit", Node("UnitValue.NA")};
  const FieldValue bob{"Unit", UnitNamed("Bob")};
};

TEST_F(ZoneValuesTest, NameObjectsAndPlaces) {
  Step();
  // Turns Ann to 90 degrees for the row that measures from a unit's own facing: 180 degrees more
  // make 270, so a radius of 3 leads from 10,10 to 10,7. The polar offset from a plain position
  // ignores the facing and lands at 9,10.
  static_cast<IZoneUnit&>(Ann()).FaceTo(std::numbers::pi_v<float> / 2);
  const Any ann = Node("PositionValue.PositionOfUnit", {{"Unit", UnitNamed("Ann")}});
  // Several rows follow from the fixture. Bob is added after Ann, and at 13,14 he is 3 and 4 away
  // from her, which makes the distance 5. "Wall" is a decoration, so asking for it as a point
  // gives none, and the aura lookup gets a buff's id. A range of 0 pins the random point to its
  // centre. The force 258 finds nobody here, although the force count in the next test takes it
  // for 2.
  ExpectValues({
      {Node("UnitValue.LastAdded"), "Bob"},
      {Node("UnitValue.TemplateUnit", {{"TemplateID", kPuppet}}), "Ann"},
      {Node("UnitValue.NamedUnit", {{"Name", "Bob"}}), "Bob"},
      {Node("UnitValue.RandomForceUnit", {{"Force", 2}}), "Bob"},
      {Node("UnitValue.RandomForceUnit", {{"Force", 258}}), "none"},
      {Node("UnitValue.UnitTarget", {{"Owner", Any()}}), "none"},
      {Node("ItemValue.LastCreated"), "Gem"},
      {Node("ItemTemplateValue.LastCreatedItem"), "#7"},
      {Node("ItemTemplateValue.Instance", {{"Item", Gem()}}), "#7"},
      {Node("AuraTemplateValue.Template", {{"AuraTemplateID", kBuff}}), "none"},
      {FlagNamed("Point", "Post"), "Post"},
      {FlagNamed("Point", "Wall"), "none"},
      {Node("FlagValue.PositionArea", {{"Pos", At(kInField)}}), "Field"},
      {Node("FlagValue.PositionArea", {{"Pos", Nowhere()}}), "none"},
      {Node("PositionValue.CenterOfFlag", {{"Flag", FlagNamed("Point", "Post")}}), "20.0,10.0"},
      {Node("PositionValue.PointWithOffset", {{"SrcPosition", ann}, {"OffsetY", -2.0f}}), "10.0,8.0"},
      {Node("PositionValue.PointWithOffsetVar"), "20.0,20.0"},
      {Node("PositionValue.PointWithOffsetVar", {{"SrcPosition", Nowhere()}, {"OffsetX", Any()}}), "nowhere"},
      {Node("PositionValue.PointWithPolarOffset", {{"SrcPosition", ann}, {"Angle", 180.0f}}), "9.0,10.0"},
      {Node("PositionValue.PointWithPolarOfUnitVar", {{"Radius", 3.0f}, {"Angle", 180.0f}}), "10.0,7.0"},
      {Node("PositionValue.RandomPointInCycle", {{"Position", ann}, {"Range", 0.0f}}), "10.0,10.0"},
      {Node("PositionValue.RandomPointInRound"), "nowhere"},
      {Node("ZoneRealValue.GetTowUnitDistance2D", {{"UnitB", bob.value}}), "5"},
      {Node("ZoneRealValue.GetTowPosAngle", {{"P2", At({0, 1, 0})}}), "1.570796"},
      {Node("ZoneRealValue.GetTowUnitAngle2D", {{"UnitB", nobody.value}}), "0"},
  });
}

TEST_F(ZoneValuesTest, TestAndCount) {
  // A second skill, so that the skill comparison has two existing templates that differ.
  MeleeSkill(kSkill + 1, 0);
  Step();
  const auto skill = [](int32_t id) { return Node("SkillTemplateValue.Template", {{"SkillTemplateID", id}}); };
  // Puts the same value on both sides, so an equality test has to answer True.
  const auto both = [](const Any& value) { return std::vector<FieldValue>{{"Value1", value}, {"Value2", value}}; };
  const FieldValue camp{"Region", Camp()};
  const FieldValue unequal{"Op", Formula::ObjectComparisonOP::NOT_EQUAL};
  // Asked for each unit that the region count goes through, and not for the unit that the event is
  // about.
  const Any iteratedIsAlive = Node("ZoneBooleanValue.UnitIsAlived", {{"Unit", Node("UnitValue.PickingIteratingUnit")}});
  // A comparison without operands finds its sides equal: True for units, and False for buffs once
  // the operator is NOT_EQUAL. A missing unit counts as dead and not as alive. Forces are cut to
  // one byte in these counts, so 258 = 256 + 2 counts as force 2 and 257 as force 1. The camp
  // holds Ann and the gem but not Bob; the plain region count still gives 2, while those by force
  // or by condition give 1.
  ExpectValues({
      {Node("ZoneBooleanValue.UnitComparison"), "True"},
      {Node("ZoneBooleanValue.UnitComparison", {{"Value1", bob.value}, unequal}), "True"},
      {Node("ItemTemplateComparison", {{"Value1", GemTemplate()}}), "False"},
      {Node("BuffTemplateComparison", {unequal}), "False"},
      {Node("SkillTemplateComparison", {{"Value1", skill(kSkill)}, {"Value2", skill(kSkill + 1)}}), "False"},
      {Node("SpellTemplateComparison", both(Node("SpellTemplateValue.Template", {{"SpellTemplateID", kSpell}}))),
       "True"},
      {Node("ZoneBooleanValue.ItemComparison", both(Gem())), "True"},
      {Node("ZoneBooleanValue.FlagComparison", {{"Value1", Camp()}, {"Value2", Field()}}), "False"},
      {Node("ZoneBooleanValue.UnitIsDead", {nobody}), "True"},
      {Node("ZoneBooleanValue.UnitIsAlived", {nobody}), "False"},
      {Node("ZoneBooleanValue.UnitIsPlayer"), "False"},
      {Node("ZoneBooleanValue.UnitIsInRegion", {camp}), "True"},
      {Node("ZoneBooleanValue.UnitIsInRegion", {camp, bob}), "False"},
      {Node("ZoneBooleanValue.ItemIsInRegion", {camp, {"Item", Gem()}}), "True"},
      {Node("ZoneBooleanValue.PositionIsInArea", {{"P", At(kInField)}, {"Area", Field()}}), "True"},
      {Node("ZoneBooleanValue.UnitIsInArea", {{"Area", Field()}}), "False"},
      {Node("ZoneBooleanValue.UnitTouch", {{"Unit2", UnitNamed("Ann")}}), "False"},
      {Node("ZoneBooleanValue.FlagIsSpawnOver", {{"Region", Field()}}), "False"},
      {Node("SpawnTriggerIsSpawnOver", {camp}), "True"},
      {Node("ZoneIntegerValue.ZoneTotalUnitCount"), "2"},
      {Node("ZoneIntegerValue.ZoneTotalForceUnitCount", {{"SelectForce", 258}}), "1"},
      {Node("ZoneIntegerValue.ZoneTotalForceUnitCount"), "0"},
      {Node("ZoneIntegerValue.RegionUnitCount", {camp}), "2"},
      {Node("ZoneIntegerValue.RegionForceUnitCount", {camp, {"Force", 257}}), "1"},
      {Node("ZoneIntegerValue.RegionForceTypeUnitCount", {camp, {"Force", 1}}), "0"},
      {Node("ZoneIntegerValue.RegionExpectUnitCount", {camp, {"Condition", iteratedIsAlive}}), "1"},
      {Node("ZoneIntegerValue.UnitForce", {bob}), "2"},
      {Node("IZoneItemTemplateID", {{"Item", Gem()}}), "7"},
      {Node("ValueItemTemplateID"), "0"},
  });
}

TEST_F(ZoneValuesTest, RememberTheLastOfEachDeed) {
  // Bob stands five away, so the range of 10 lets the hit reach him. The first key frame also
  // launches a spell, which gives the row for the last spell its #8.
  Skill(kSkill).AttackRange = 10;
  (*(*Skill(kSkill).ActionQueue)[0]->KeyFrames)[0]->Spell = Launch(kSpell);
  Step();
  Ann().Caster().launchSkill(kSkill, LaunchSkillParam(Bob().ID()));
  RunFor(500);
  // The none for the last killed is the counterpart of the same row further down, where Bob has
  // died.
  ExpectValues({
      {Node("UnitValue.LastActivated"), "Bob"},
      {Node("UnitValue.LastLaunchSkillUnit"), "Ann"},
      {Node("UnitValue.LastLaunchSkillTarget"), "Bob"},
      {Node("UnitValue.LastAttack"), "Ann"},
      {Node("UnitValue.LastHitted"), "Bob"},
      {Node("UnitValue.LastKilled"), "none"},
      {Node("SkillTemplateValue.LastLaunchSkill"), "#10"},
      {Node("SpellTemplateValue.LastLaunchSpell"), "#8"},
  });

  As<InstanceItem>(static_cast<IZone&>(zone()).GetItemByName("Gem"))->PickItem(Ann());
  // Picking takes 100 ms, and the gem has to be in Ann's inventory before the action below can use
  // it.
  RunFor(300);
  Do({Node("UnitUseInventoryItemAction", {{"Item", GemTemplate()}}), Node("KillUnitAction", {bob})});
  // Bob is dead by now but can still be found by name, because the fixture leaves the dead in the
  // zone for 60,000 ms. The rebirth below depends on that too.
  Bob().PickUnit(Ann());
  ExpectValues({
      {Node("UnitValue.LastPickingItemUnit"), "Ann"},
      {Node("UnitValue.LastPickableUnit"), "Ann"},
      {Node("UnitValue.LastKilled"), "Bob"},
      {Node("ItemValue.LastPickingInstance"), "Gem"},
      {Node("ItemValue.LastGotInstance"), "Gem"},
      {Node("ItemTemplateValue.LastGotIZoneItem"), "#7"},
      {Node("ItemTemplateValue.LastGotInventoryItem"), "#7"},
      {Node("ItemTemplateValue.LastUsedItem"), "#7"},
  });
  Bob().Rebirth(100, 100);
  RunFor(200);
  ExpectValues({{Node("UnitValue.LastRebirth"), "Bob"}});

  // Makes Ann a target of her own aura, so that she enters it without anyone else coming near.
  Aura(kAura).ExpectTarget = CastTarget::Self;
  static_cast<IZoneUnit&>(Ann()).LaunchAura(kAura, 1, 0);
  RunFor(200);
  const Any entered = Node("AuraTemplateValue.LastEnterdAura"), left = Node("AuraTemplateValue.LastLeavedAura");
  ExpectValues({{entered, "#6"}, {left, "none"}});
  static_cast<IZoneUnit&>(Ann()).RemoveAura(kAura);
  // No time is run after the removal, so the leaving must be recorded at once.
  ExpectValues({{left, "#6"}});
}

TEST_F(ZoneValuesTest, ReadAttributesAndMembersByName) {
  // Attributes are lines of key=value. The blanks around 42 are dropped, TRUE counts in capitals
  // too, and a line without an equals sign gives False.
  Scene->Attributes = New<Array<Text>>(std::initializer_list<Text>{"count= 42 ", "rate=2.5", "hard=TRUE", "bare"});
  CFG().UNIT_AI_INTERVAL_MS = 75;
  Unit(kPuppet).Name = "Puppet";
  const auto message = New<ZoneServer::SendMessageR2B>();
  message->Message = "go";
  zone().RecvMessageFromGameServer(message);
  // The zone has a count of 42 as well, so the row that reads the unit's count also shows that the
  // two are kept apart. It expects 0 for this number, while the title, set as text, comes back as
  // it is.
  Ann().SetAttribute("count", 7);
  Ann().SetAttribute("title", "chief");
  const auto key = [](const char* node, const char* name) { return Node(node, {{"Key", name}}); };
  const auto member = [](const char* node, const char* name) { return Node(node, {{"FieldName", name}}); };
  // A value of the wrong kind gives 0 instead of being converted: rate=2.5 read as an integer, or
  // the whole number 75 read as a real. The member names reach methods such as ToString and GetID
  // as well as data. The object count of 3 is Ann, Bob and the gem, and "Ann" against "Puppet"
  // tells a unit's name from that of its template.
  ExpectValues({
      {key("ZoneIntegerValue.ZoneIntegerAttribute", "count"), "42"},
      {key("ZoneIntegerValue.ZoneIntegerAttribute", "rate"), "0"},
      {key("ZoneRealValue.ZoneRealAttribute", "rate"), "2.5"},
      {key("ZoneBooleanValue.ZoneBooleanAttribute", "hard"), "True"},
      {key("ZoneBooleanValue.ZoneBooleanAttribute", "bare"), "False"},
      {Node("ZoneStringValue.ZoneTextAttribute"), "none"},
      {key("ZoneIntegerValue.UnitIntegerAttribute", "count"), "0"},
      {key("ZoneStringValue.UnitTextAttribute", "title"), "chief"},
      {member("ConfigFieldIntegerValue", "UNIT_AI_INTERVAL_MS"), "75"},
      {member("ConfigFieldRealValue", "UNIT_AI_INTERVAL_MS"), "0"},
      {member("ZoneFieldIntegerValue", "MaxUnitCount"), "10000"},
      {member("UnitFieldIntegerValue", "Force"), "1"},
      {member("UnitFieldStringValue", "Name"), "Ann"},
      {member("UnitFieldIntegerValue", "SkillCount"), "1"},
      {member("ZoneFieldIntegerValue", "allObjsCount"), "3"},
      {member("ZoneFieldStringValue", "LastRecvMessageR2B"), "go"},
      {member("UnitTemplateFieldRealValue", "BodySize"), "0.5"},
      {member("UnitTemplateFieldStringValue", "TemplateName"), "Puppet"},
      {member("UnitTemplateFieldStringValue", "ToString"), "2-Puppet"},
      {member("UnitTemplateFieldIntegerValue", "GetID"), "2"},
      {Node("ItemFieldBoolValue", {{"FieldName", "HasPickTimes"}, {"Item", Gem()}}), "True"},
      {member("VirtualUnitFieldIntegerValue", "Force"), "0"},
      {Node("ItemFieldStringValue", {{"FieldName", "Name"}, {"Item", Gem()}}), "Gem"},
      {Node("ItemTemplateFieldBoolValue", {{"FieldName", "Pickable"}, {"Item", GemTemplate()}}), "True"},
  });
}

TEST_F(ZoneValuesTest, VariablesHoldObjectsAndTellAChangeByIdentity) {
  // Starts as null, so that setting Bob for the first time is a change.
  zone().AddEnvironmentVar("VarName", Any(), false);
  // Each listener notes the variable as it reads when the event fires, so the notes show both how
  // often a change was reported and what was seen.
  BindEvents({{.name = "scene",
               .triggers = {Node("EnvironmentVarChange", {{"VarKey", "VarName"}})},
               .actions = {Say(Node("GetEnvironmentAsUnit"))}},
              {.name = "unit",
               .triggers = {Node("SpecifyUnitEnvironmentVarChange", {{"Unit", UnitNamed("Ann")}})},
               .actions = {Say(Node("GetUnitAsString"))}}});
  const Any setBob = Node("SetEnvironmentUnitSV", {{"Value", bob.value}});
  // Three settings make two notes. Bob is set twice, but the second time the variable already
  // holds him and nothing is reported. The position is a change, and read as a unit it gives none.
  Do({setBob, setBob, Node("SetEnvironmentPosition")});
  EXPECT_EQ(Taken(), "Bob none");

  // A name that a node gives creates nothing; a listener reads the value that was just set.
  const Any setText = Node("SetUnitString");
  // The first action finds no variable and leaves no note. The second creates it and notes "text",
  // the third sets the same text again and is silent, and the last now finds the variable and
  // changes it to "new".
  Do({Node("SetUnitStringStringValueKey"), setText, setText, Node("SetUnitStringStringValueKey", {{"Value", "new"}})});
  EXPECT_EQ(Taken(), "text new");
  // The variable holds text here, so reading it as another kind gives that kind's zero: 0 or
  // 0.0,0.0. Without a unit or a key there is nothing to read from, and the position is nowhere.
  ExpectValues({
      {Node("GetUnitAsStringStringValueKey"), "new"},
      {Node("GetUnitAsInteger"), "0"},
      {Node("GetUnitAsPosition"), "0.0,0.0"},
      {Node("GetUnitAsPosition", {nobody}), "nowhere"},
      {Node("GetUnitAsPositionStringValueKey", {{"Key", Node("StringValue.NULL")}}), "nowhere"},
  });
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host::ZoneEditor
