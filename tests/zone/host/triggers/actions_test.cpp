/*
 * Runs action nodes of the trigger editor on a small stage and checks what they leave behind. A
 * test builds nodes by name, hands them to Do or binds them to an event, lets zone time pass with
 * Step, RunFor or RunUntil, and then reads the outcome. The outcome comes from evaluating a value
 * node, from notes that Say actions leave for Taken, or from the events posted to clients. Units
 * are mostly named rather than held, so a node finds its unit when it runs.
 */
#include "zone/data/messages/chat.h"
#include "zone/data/messages/events/skill_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/host/kinds/guard/instance_guard.h"
#include "zone/host/triggers/stage_test.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {
namespace {

class ZoneActionsTest : public StageTest {
 protected:
  std::string PlaceOf(const char* name) {
    return Eval(Node("PositionValue.PositionOfUnit", {{"Unit", UnitNamed(name)}}));
  }
  // A walking unit need not stop exactly on its goal, so anything closer than 1.5 counts as
  // arrived.
  bool IsNear(const char* name, const Vector3& pos) {
    return Vector3::Distance(static_cast<IZoneUnit&>(Named(name)).Position(), pos) < 1.5f;
  }
  // Reads all events posted since Events was last cleared, in their order, so a test that plays
  // several rounds has to clear Events between them.
  std::vector<std::string> Played() const {
    std::vector<std::string> names;
    for (const auto& evt : Posted<Zone::UnitDoActionEvent>()) names.push_back(evt->ActionName.value_or(""));
    return names;
  }
};

TEST_F(ZoneActionsTest, ChangeAUnit) {
  Step();
  const FieldValue gem{"Item", GemTemplate()};
  const Any hp = Node("ZoneIntegerValue.UnitHP");
  const Any gems = Node("ZoneIntegerValue.UnitInventoryItemCount", {gem});
  const Any hasBuff = Node("ZoneBooleanValue.UnitExistsBuff", {{"BuffTemplateID", kBuff}});
  const Any hasAura = Node("ZoneBooleanValue.UnitExistsAura", {{"AuraTemplateID", kAura}});
  // The steps share one unit and build on each other, so their order matters. Health goes 100, 40,
  // 60, stays at 60 when the sender is no unit, then 70. The gems go 5, stay at 5 for a count of
  // -1, then 3, 2 and 0.
  const struct {
    Any action;
    Any value;
    std::string expected;
  } steps[] = {
      {Node("UnitAddHPAction", {{"AddHP", -60}}), hp, "40"},
      {Node("UnitAddHPPctAction"), hp, "60"},
      {Node("UnitAddHPToUnitAction", {{"Sender", Node("UnitValue.NA")}}), hp, "60"},
      {Node("UnitAddHPToUnitAction", {{"Sender", UnitNamed("Bob")}}), hp, "70"},
      {Node("UnitAddMoneyAction"), Node("UnitFieldIntegerValue", {{"FieldName", "CurrentMoney"}}), "100"},
      {Node("UnitAddInventoryItemAction", {gem, {"Count", 5}}), gems, "5"},
      {Node("UnitAddInventoryItemAction", {gem, {"Count", -1}}), gems, "5"},
      {Node("UnitDropInventoryItemAction", {gem, {"Count", 2}}), gems, "3"},
      {Node("UnitUseInventoryItemAction", {gem}), gems, "2"},
      {Node("UnitClearInventoryItemAction", {gem}), gems, "0"},
      {Node("UnitAddBuffAction", {{"BuffTemplateID", kBuff}, {"Sender", Node("UnitValue.NA")}}), hasBuff, "True"},
      {Node("UnitCleanBuffAction"), hasBuff, "False"},
      {Node("UnitLaunchAuraAction", {{"AuraTemplateID", kAura}}), hasAura, "True"},
      {Node("UnitRemoveAuraAction", {{"Aura", Node("AuraTemplateValue.LastLaunchedAura")}}), hasAura, "False"},
      {Node("UnitTransportAction", {{"Pos", Nowhere()}}), Node("ZoneBooleanValue.UnitIsInRegion", {{"Region", Camp()}}),
       "True"},
      {Node("UnitTransportAction", {{"Pos", At(kInField)}}), Node("FlagValue.UnitCurrentArea"), "Field"},
      {Node("KillUnitAction"), Node("ZoneIntegerValue.UnitDeadCount"), "1"},
      {Node("UnitRebrithAction"), hp, "20"},
  };
  for (const auto& [action, value, expected] : steps) {
    Do({action});
    // Some of these changes may need zone time to show, so each value is read only after 200 ms
    // have run.
    RunFor(200);
    EXPECT_EQ(Eval(value), expected) << SentenceOf(action);
  }
}

TEST_F(ZoneActionsTest, AddNothingWithoutAPlaceOrWhenTheZoneIsFull) {
  // The limit leaves room for just two more units beside those on the stage: Walker and its clone
  // fill it, and Late comes too late.
  Scene->MaxUnit = 4;
  const auto addAt = [&](const Any& pos, const char* name) {
    return Node("AddUnitAction", {{"UnitTemplateID", kMonster},
                                  {"Position", pos},
                                  {"UnitName", name},
                                  {"Force", 300},
                                  {"StartPoint", FlagNamed("Point", "Post")}});
  };
  // Each adding action is tried once with no place to put its object, and none of those three
  // leaves a trace. The checks sit in the same Do, so they also show that added units count at
  // once.
  Do({addAt(Nowhere(), "Lost"),
      Node("AddItemAction", {{"ItemTemplateID", kGem}, {"Position", Nowhere()}, {"Name", "Lost"}}),
      Node("CloneUnitAction", {{"Position", Nowhere()}}), addAt(At({30, 10, 0}), "Walker"),
      Node("CloneUnitAction", {{"Position", At({40, 50, 0})}, {"SrcUnit", UnitNamed("Walker")}}),
      addAt(At(kInField), "Late"), Say(Node("ZoneIntegerValue.ZoneTotalUnitCount")), Say(Node("ItemValue.LastCreated")),
      Say(Node("UnitValue.LastAdded")), Say(Node("ZoneIntegerValue.UnitForce", {{"Unit", UnitNamed("Walker")}}))});
  // Four units, with Clone as the last added, mean that Late was turned away, and Gem as the last
  // created item means that the lost one was never made. A force is kept in one byte, so 300
  // becomes 300 - 256 = 44.
  EXPECT_EQ(Taken(), "4 Gem Clone 44");
  // The clone is a manual unit although its template says monster. The template is shared by all
  // units made from it, so cloning must leave its type alone.
  EXPECT_NE(dynamic_cast<IZoneManualUnit*>(&Named("Clone")), nullptr);
  EXPECT_EQ(Unit(kMonster).UType, UnitType::TYPE_MONSTER);
}

TEST_F(ZoneActionsTest, LoopsGiveEachPassItsOwnElement) {
  Step();
  const Any unit = Say(Node("UnitValue.PickingIteratingUnit"));
  const Any item = Say(Node("ItemValue.PickingIteratingItem"));
  // The unit loop runs inside the item loop, and its action reads the elements of both. The outer
  // item must therefore stay readable while the inner loop sets its own unit.
  const Any unitsOfCamp =
      Node("EveryUnitInRegionDoAction",
           {{"Region", Camp()}, {"Action", Node("DoAction2", {{"Action1", item}, {"Action2", unit}})}});
  Do({Node("EveryItemInRegionDoAction", {{"Region", Camp()}, {"Action", unitsOfCamp}}), item,
      Node("EveryForceUnitDoAction", {{"SelectForce", 258}, {"Action", unit}})});
  // The third note is none because the item is read again after its loop has ended. Bob comes from
  // force 258, which is cut to a byte: 258 - 256 = 2.
  EXPECT_EQ(Taken(), "Gem Ann none Bob");

  // The item in range has a pass too.
  Do({Node("EveryRangedUnitDoAction",
           {{"Position", At(kInCamp)}, {"Range", 2.0f}, {"Height", 5.0f}, {"Action", unit}})});
  // The order in which the range is searched is of no interest here, so the notes are sorted
  // before they are compared.
  std::ranges::sort(notes);
  EXPECT_EQ(Taken(), "Ann none");
}

TEST_F(ZoneActionsTest, AQueuePlaysItsOrdersInTurnPassesOverNoPlaceAndEndsAtAGap) {
  Step();
  for (const std::string kind : {"ManualUnit", "ForceUnit"}) {
    const auto play = [&](const char* name) {
      return Node(kind + (kind == "ForceUnit" ? "DoAction" : "DoClientAction"),
                  {{"ActionName", name}, {"TimeSEC", 0.2f}});
    };
    // The goals differ because Ann keeps her place between the rounds. With a single goal the
    // second round would find her there already and prove nothing about its move.
    const Vector3 goal{kind == "ForceUnit" ? 10.0f : 16.0f, 6, 0};
    Events.clear();
    // The queue skips the move that has no place and goes on to the next. The empty entry before
    // the last order ends it, so "never" must not be played.
    Do({Node(
        kind + "ControlQueue",
        {{"Unit", UnitNamed("Ann")},
         {"Actions", ListOf({Node(kind + "FaceToAction"), play("bow"), Node(kind + "MoveAction", {{"Pos", Nowhere()}}),
                             Node(kind + "MoveAction", {{"Pos", At(goal)}}),
                             Node(kind + "IdleAction", {{"TimeSEC", 0.2f}}), play("wave"), Any(), play("never")})}})});
    ASSERT_TRUE(RunUntil([&] { return Played().size() == 2; })) << kind;
    // "wave" stands behind the move in the queue, so once it has been played Ann must already be
    // at the goal.
    EXPECT_TRUE(IsNear("Ann", goal)) << kind << " " << PlaceOf("Ann");
    // These two seconds give an order behind the gap the time to show up, if it were still carried
    // out.
    RunFor(2000);
    EXPECT_EQ(Played(), (std::vector<std::string>{"bow", "wave"})) << kind;
  }
}

TEST_F(ZoneActionsTest, NpcsTakeStandingOrders) {
  const FieldValue orc{"Unit", UnitNamed("Orc")}, post{"WayPoint", FlagNamed("Point", "Post")};
  // The goal is captured by value because the returned check outlives this call.
  const auto arrivesAt = [this](const Vector3& goal) { return [this, goal] { return IsNear("Orc", goal); }; };
  const struct {
    Any order;
    std::function<bool()> isDone;
  } cases[] = {
      {Node("NpcFollowAndAttackUnit", {orc, {"Target", UnitNamed("Bob")}}), [this] { return Bob().CurrentHP() < 100; }},
      {Node("NpcAttackToWayPoint", {orc, post}), arrivesAt({20, 10, 0})},
      {Node("NpcPatrolWithWayPoint", {orc, post, {"HoldMaxTimeSEC", 0.1f}}), arrivesAt({20, 10, 0})},
      {Node("NpcFollowAndGuardUnit", {orc, {"VIP", UnitNamed("Ann")}}), arrivesAt(kInCamp)},
  };
  Unit(kMonster).GuardRange = 1;
  Unit(kMonster).BaseSkillID = New<Zone::LaunchSkill>(kSkill);
  // Every order gets a fresh Orc at the same starting point. The orders were built before any Orc
  // existed and find the current one by its name, so the old one has to be removed at the end of
  // each round.
  for (const auto& [order, isDone] : cases) {
    InstanceUnit& guard = Add(kMonster, 1, {16, 16, 0}, "Orc");
    Step();
    // Without this check an order could pass by doing nothing, because its goal was reached from
    // the start.
    ASSERT_FALSE(isDone());
    Do({order});
    EXPECT_TRUE(RunUntil(isDone, 5000)) << SentenceOf(order) << " " << PlaceOf("Orc");
    guard.RemoveFromParent();
  }

  auto& guard = dynamic_cast<InstanceGuard&>(Add(kMonster, 1, {16, 16, 0}, "Orc"));
  // The second order has no place and must leave the guard position set by the first.
  Do({Node("NpcSetGuardPosition", {orc, {"Pos", At({18, 16, 0})}}),
      Node("NpcSetGuardPosition", {orc, {"Pos", Nowhere()}})});
  EXPECT_EQ(guard.GetOrginPosition(), Vector3(18, 16, 0));
}

TEST_F(ZoneActionsTest, SkillOrdersLaunchTheirSkill) {
  Unit(kPuppet).Skills->Add(MeleeSkill(kSkill + 1, 0));
  // With a range of 10 on both skills, Ann can reach Bob from where she stands.
  Skill(kSkill).AttackRange = Skill(kSkill + 1).AttackRange = 10;
  Step();
  const FieldValue ann{"Unit", UnitNamed("Ann")}, second{"SkillTemplateID", kSkill + 1}, chosen{"RandomSkill", false};
  // Three orders name the second skill, so falling back to the base skill would show. The last
  // names a target but no skill and is expected to use kSkill.
  const struct {
    Any order;
    int32_t skill;
  } cases[] = {
      {Node("ManualUnitLaunchSkillAction", {ann, second}), kSkill + 1},
      {Node("ForceUnitLaunchSkillAction", {ann, second, chosen}), kSkill + 1},
      {Node("ManualUnitControlQueue",
            {ann, {"Actions", ListOf({Node("ManualUnitLaunchSkillAction", {second, chosen})})}}),
       kSkill + 1},
      {Node("ManualUnitFocuseAttackAction", {ann, {"Target", UnitNamed("Bob")}}), kSkill},
  };
  for (const auto& [order, skill] : cases) {
    // The same skill is launched in several rounds, and a cooldown left from the round before
    // could hold it back.
    Ann().Skills().ClearAllSkillCD();
    Step();
    Events.clear();
    Do({order});
    RunFor(1500);
    const auto launches = Posted<Zone::UnitLaunchSkillEvent>();
    ASSERT_FALSE(launches.empty()) << SentenceOf(order);
    EXPECT_EQ(launches[0]->skill_id, skill) << SentenceOf(order);
  }
  EXPECT_LT(Bob().CurrentHP(), 100);
}

TEST_F(ZoneActionsTest, OrdersReachUnitsThatHaveNotYetMoved) {
  const auto order = [](const Any& unit) {
    return Node("ManualUnitControlQueue",
                {{"Unit", unit}, {"Actions", ListOf({Node("ManualUnitDoClientAction", {{"ActionName", "bow"}})})}});
  };
  // There is no Step before this event, unlike in the other tests. Ann and the puppet added a
  // moment earlier both get their queue while the scene is starting, and both must play "bow".
  BindEvents({{.triggers = {Node("SceneInitialized")},
               .actions = {order(UnitNamed("Ann")), Node("AddUnitAction", {{"UnitTemplateID", kPuppet}}),
                           order(Node("UnitValue.LastAdded"))}}});
  RunFor(500);
  EXPECT_EQ(Played().size(), 2u);
}

TEST_F(ZoneActionsTest, TwoWaitsInARowBothLast) {
  // One node stands twice in the queue. Should the second wait be taken for the first, "bow" would
  // come after 1000 ms; as it is, nothing has played at 1900 ms and "bow" has by 2900 ms.
  const Any wait = Node("ManualUnitWaitCommandAction", {{"WaitTimeSEC", 1.0f}});
  Step();
  Do({Node("ManualUnitControlQueue",
           {{"Unit", UnitNamed("Ann")},
            {"Actions", ListOf({wait, wait, Node("ManualUnitDoClientAction", {{"ActionName", "bow"}})})}})});
  RunFor(1900);
  EXPECT_EQ(Played().size(), 0u);
  RunFor(1000);
  EXPECT_EQ(Played().size(), 1u);
}

TEST_F(ZoneActionsTest, SpeakToTheClients) {
  using Zone::ChatMessageType;
  const auto talk = [](const Any& unit, bool narrator) {
    return Node("BubbleTalk.TalkInfo", {{"TalkUnit", unit}, {"IsNarrator", narrator}});
  };
  AddPlayer(kPlayer, 1, kInField, "Pia");
  Do({Node("SendChatMessage", {{"Message", ""}}),
      Node("SendChatMessage", {{"SendTo", ChatMessageType::SystemToForce}, {"ToForce", 258}}),
      Node("SendChatMessage", {{"SendTo", ChatMessageType::SystemToPlayer}, {"ToPlayer", UnitNamed("Pia")}}),
      Node("BubbleTalk",
           {{"Talks", ListOf({talk(Any(), true), talk(UnitNamed("Nobody"), false), talk(UnitNamed("Bob"), false)})}}),
      Node("RunClientScriptFileAction"), Node("RunScriptCodeAction", {{"Script", ""}}),
      Node("GameOverAction", {{"WinForce", -1}}), Node("SendMessageToGS"),
      Say(Node("ZoneStringValue.ZoneLastSentMessage"))});
  Step();
  const auto chats = Posted<Zone::ChatEvent>();
  ASSERT_EQ(chats.size(), 2u);
  // ToForce 258 goes out as one byte, which is 2.
  EXPECT_EQ(chats[0]->Force, 2);
  EXPECT_EQ(chats[1]->ToPlayerUUID, Eval(Node("ZoneStringValue.PlayerUUID", {{"Unit", UnitNamed("Pia")}})));
  const auto& bubbles = *Posted<Zone::BubbleTalkEvent>().at(0)->TalkInfos;
  // Three talks give two bubbles: the narrator's goes out with unit 0, the one of the unknown unit
  // is dropped, and Bob's carries his ID.
  ASSERT_EQ(bubbles.Count(), 2);
  EXPECT_EQ(bubbles[0]->TalkUnit, 0u);
  EXPECT_EQ(bubbles[1]->TalkUnit, Bob().ID());
  EXPECT_EQ(Posted<Zone::DoScriptEvent>().size(), 0u);
  EXPECT_EQ(Posted<Zone::ScriptCommandEvent>().size(), 1u);
  // The winning force is a byte too, so -1 arrives as 255.
  EXPECT_EQ(Posted<Zone::GameOverEvent>().at(0)->WinForce, 255);
  EXPECT_EQ(Taken(), "msg");
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host::ZoneEditor
