/*
 * Plays whole scenes and checks only what comes out at the end. The first test turns XML text into
 * scene data, lets four events drive each other through the variables Wave and Dead, and reads the
 * posted game over event. The second builds a spawning region in code, kills what it spawns and
 * compares the notes left by scripts with the spawner's settings. Both change the scene data
 * before they run any time in the zone.
 */
#include "core/text/text_utils.h"
#include "data/xml/xml_util.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/host/triggers/stage_test.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {
namespace {

// Three waves of two; the next comes when the last is dead. A trap kills whatever enters the pit.
constexpr const char* kWaves = R"(
<SceneData type="@editor.SceneData">
  <Regions>
    <element><Name>Pit</Name><X>20</X><Y>20</Y><R>4</R></element>
  </Regions>
  <EnvironmentVars>
    <element type="@editor.ZoneVar"><Key>Wave</Key><Value type="@core.IntegerValue+VALUE"><Value>0</Value></Value></element>
    <element type="@editor.ZoneVar"><Key>Dead</Key><Value type="@core.IntegerValue+VALUE"><Value>0</Value></Value></element>
  </EnvironmentVars>
  <Events>
    <element>
      <Name>NextWave</Name>
      <DelayTimeMS>500</DelayTimeMS>
      <Triggers><Datas>
        <element type="@zone.SceneInitialized"/>
        <element type="@core.EventEndInvoke"><EventName>CountDeath</EventName></element>
      </Datas></Triggers>
      <Conditions><Datas>
        <element type="@core.BooleanCondition">
          <Value type="@core.BooleanValue+IntegerComparison">
            <Value1 type="@core.GetEnvironmentAsInteger"><Key>Dead</Key></Value1>
            <Value2 type="@core.IntegerValue+IntegerOP">
              <Value1 type="@core.GetEnvironmentAsInteger"><Key>Wave</Key></Value1>
              <OP>MUL</OP>
              <Value2 type="@core.IntegerValue+VALUE"><Value>2</Value></Value2>
            </Value2>
          </Value>
        </element>
      </Datas></Conditions>
      <Actions><Datas>
        <element type="@core.SetEnvironmentInteger">
          <Key>Wave</Key>
          <Value type="@core.IntegerValue+IntegerOP">
            <Value1 type="@core.GetEnvironmentAsInteger"><Key>Wave</Key></Value1>
            <Value2 type="@core.IntegerValue+VALUE"><Value>1</Value></Value2>
          </Value>
        </element>
        <element type="@core.IteratorForInt32Action">
          <EndIndex type="@core.IntegerValue+VALUE"><Value>2</Value></EndIndex>
          <Action type="@zone.AddUnitAction">
            <UnitTemplateID>3</UnitTemplateID>
            <Force type="@core.IntegerValue+VALUE"><Value>2</Value></Force>
            <Position type="@zone.PositionValue+RandomPointInFlag">
              <Flag type="@zone.FlagValue+EditorRegion"><EditorName>Pit</EditorName></Flag>
            </Position>
          </Action>
        </element>
      </Datas></Actions>
    </element>
    <element>
      <Name>Trap</Name>
      <DelayTimeMS>300</DelayTimeMS>
      <Triggers><Datas>
        <element type="@zone.UnitEnterRegion"><Region><EditorName>Pit</EditorName></Region></element>
      </Datas></Triggers>
      <Actions><Datas><element type="@zone.KillUnitAction"/></Datas></Actions>
    </element>
    <element>
      <Name>CountDeath</Name>
      <Triggers><Datas><element type="@zone.GenericUnitDead"/></Datas></Triggers>
      <Actions><Datas>
        <element type="@core.SetEnvironmentInteger">
          <Key>Dead</Key>
          <Value type="@core.IntegerValue+IntegerOP">
            <Value1 type="@core.GetEnvironmentAsInteger"><Key>Dead</Key></Value1>
            <Value2 type="@core.IntegerValue+VALUE"><Value>1</Value></Value2>
          </Value>
        </element>
      </Datas></Actions>
    </element>
    <element>
      <Name>Victory</Name>
      <Triggers><Datas>
        <element type="@zone.EnvironmentVarChange"><VarKey type="@core.StringValue+VALUE"><Value>Dead</Value></VarKey></element>
      </Datas></Triggers>
      <Conditions><Datas>
        <element type="@core.BooleanCondition">
          <Value type="@core.BooleanValue+IntegerComparison">
            <Value1 type="@core.GetEnvironmentAsInteger"><Key>Dead</Key></Value1>
            <Value2 type="@core.IntegerValue+VALUE"><Value>6</Value></Value2>
          </Value>
        </element>
      </Datas></Conditions>
      <Actions><Datas>
        <element type="@zone.EventTriggerDeactive"><EventName>NextWave</EventName></element>
        <element type="@zone.GameOverActionVar">
          <WinForce type="@core.IntegerValue+VALUE"><Value>1</Value></WinForce>
          <Message type="@core.StringValue+StringFormat4">
            <FormatString>{0} waves</FormatString>
            <str0 type="@core.StringValue+IntegerToString">
              <Value type="@core.GetEnvironmentAsInteger"><Key>Wave</Key></Value>
            </str0>
          </Message>
        </element>
      </Datas></Actions>
    </element>
  </Events>
</SceneData>)";

using ScriptedSceneTest = StageTest;

// The scene's start finds Dead 0 equal to Wave 0 × 2, so NextWave sets Wave to 1 and adds two
// units in the pit, where Trap kills them. After the first death 1 differs from 1 × 2 and nothing
// comes; after the second, 2 equals 2 and wave two starts. At Dead 6 and Wave 3 the condition 6 =
// 3 × 2 holds once more, so Victory has to deactivate NextWave, or a fourth wave would follow.
TEST_F(ScriptedSceneTest, XmlAloneSpawnsWavesCountsDeathsAndEndsTheBattle) {
  std::string xml = CUtils::ReplaceAll(kWaves, "@core", "QuarnCore.EventTrigger.Data");
  // The text put in for @zone itself contains @editor, so @editor has to be replaced last.
  // "@zone.KillUnitAction" first becomes "@editor.EventTrigger.KillUnitAction" and then gets its
  // full prefix.
  xml = CUtils::ReplaceAll(xml, "@zone", "@editor.EventTrigger");
  xml = CUtils::ReplaceAll(xml, "@editor", "QuarnCore.GameData.Zone.ZoneEditor");
  const auto read = Xml::XmlUtil::XmlTextToObject<Ref<Editor::SceneData>>(xml);
  // Regions and variables replace those of the fixture, so "Camp" is gone from this scene, whereas
  // the events are added one by one.
  Scene->Regions = read->Regions;
  Scene->EnvironmentVars = read->EnvironmentVars;
  for (const auto& evt : *read->Events) Scene->Events->Add(evt->Clone());  // through the stored form, as in a battle
  // Takes out Ann and Bob, so that the battle is fought by spawned units alone; Bob is of force 2
  // as well and would belong to the force whose dead are counted below.
  Scene->Units->Clear();

  // The script's own delays come to 3 × (500 + 300) = 2400 ms. The rest leaves time for a wave too
  // many, or a second game over, to show itself.
  RunFor(20'000);
  const auto ends = Posted<Zone::GameOverEvent>();
  // Has to stop the test on failure, since the lines below read the first element.
  ASSERT_EQ(ends.size(), 1u);
  EXPECT_EQ(ends[0]->WinForce, 1);
  EXPECT_EQ(ends[0]->message, "3 waves");
  EXPECT_EQ(static_cast<IZone&>(zone()).GetTotalForceDead(2), 6);
}

// Two units are spawned at once, which also uses up the total of two, so the spawner is done when
// both are dead. The three limits and counts noted at the end differ from one another (0, 2 and
// 3), so a mix-up between the nodes would show.
TEST_F(ScriptedSceneTest, ASpawnerIsCountedAndReportsItsEnd) {
  const auto spawner = New<Editor::SpawnUnitAbilityData>();
  spawner->UnitTemplatesID->Add(kPuppet);
  spawner->OnceCount = 2;
  spawner->TotalLimit = 2;
  spawner->AliveLimit = 3;
  spawner->UnitName = "Imp";
  Region("Nest", {40, 20, 0}, 3).Abilities->Add(spawner);
  // The 60,000 ms from the fixture would outlast the 8000 ms that this test waits after the kill.
  Unit(kPuppet).DeadTimeMS = 0;
  const FieldValue nest{"Region", FlagNamed("Region", "Nest")};
  // Bound before any time is run, so that the end of the spawner cannot be missed. The Boolean is
  // worked out when the event fires, not here.
  BindEvents({{.triggers = {Node("SpawnUnitRegionIsDone", {nest})},
               .actions = {Say(Node("ZoneBooleanValue.FlagIsSpawnNoneAlive", {nest}))}}});
  const Any alive = Node("SpawnTriggerAliveCount", {nest});
  // Eval takes its own note back, so asking again and again leaves nothing behind for Taken.
  // Without two living units the kill below would prove nothing.
  ASSERT_TRUE(RunUntil([&] { return Eval(alive) == "2"; }));

  const Any iterated = Node("UnitValue.PickingIteratingUnit");
  // The unit must be named: KillUnitAction without one strikes the unit that the event is about,
  // which under Do is Ann.
  Do({Node("EverySpawnedUnitInRegionDoAction", {nest, {"Action", Node("KillUnitAction", {{"Unit", iterated}})}})});
  RunFor(8000);
  Do({Say(alive), Say(Node("SpawnTriggerTotalSpawnCount", {nest})),
      Say(Node("SpawnTriggerLimitedAliveCount", {nest}))});
  // "True" comes first because the bound event fires during the wait, before the three values are
  // noted. They are the living, the total spawned and the limit of living units.
  EXPECT_EQ(Taken(), "True 0 2 3");
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host::ZoneEditor
