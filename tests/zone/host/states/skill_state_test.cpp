/*
 * Launches skill 1 and follows it from chant to end, checking what it costs, whom it hits and
 * which events it posts. A test describes the skill's actions, Cast launches it, and RunToEnd runs
 * the zone until the caster has left the skill state. Both units are made by the first Cast and
 * kept, so later casts in a test meet the cooldown, health and combo that earlier ones left.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/events/skill_events.h"
#include "zone/host/states/skill/state_skill.h"

namespace QuarnCore::Game3D::Host {

namespace {

class SkillStateTest : public ZoneTest {
 protected:
  // The caster has skill 1, whose actions the test adds; the target stands that far east.
  StateSkill* Cast(float distance = 2) {
    // The distance counts in the first call alone, since the units exist after that. The result is
    // null when the launch is refused, as during a cooldown.
    if (!caster) {
      Unit(1).BaseSkillID = New<Zone::LaunchSkill>(1);
      Unit(2);
      caster = &Add(1, 1, {10, 10, 0});
      target = &Add(2, 2, {10 + distance, 10, 0});
      Step();
    }
    return caster->Caster().launchSkill(1, LaunchSkillParam(target->ID()));
  }
  Zone::UnitActionData& Action(int32_t index) { return *(*Skill(1).ActionQueue)[index]; }
  bool RunToEnd() {
    // A skill just launched need not be the current state yet, and without this step the wait
    // could be over at once.
    Step();
    return RunUntil([&] { return !caster->States().CurrentIs(StateKind::Skill); });
  }

  InstanceUnit* caster = nullptr;
  InstanceUnit* target = nullptr;
};

TEST_F(SkillStateTest, ASkillChantsPaysHitsAndCoolsDown) {
  MeleeSkill(1, 25);
  Skill(1).ChantTimeMS = 200;
  Skill(1).CostMP = 10;
  Skill(1).CoolDownMS = 1000;
  ASSERT_TRUE(Cast());
  RunFor(200);
  EXPECT_EQ(Posted<Zone::UnitChantSkillEvent>().size(), 1u);
  // The cost waits for the end of the chant: still 100 here, and 90 once the skill has run.
  EXPECT_EQ(caster->CurrentMP(), 100);
  RunToEnd();
  EXPECT_EQ(caster->CurrentMP(), 90);
  EXPECT_EQ(target->CurrentHP(), 75);
  EXPECT_FALSE(Cast());
  // 800 is enough for a cooldown of 1000, because it has been running since before the skill
  // ended.
  RunFor(800);
  EXPECT_TRUE(Cast());
}

TEST_F(SkillStateTest, AChantThatIsBrokenOffCostsNothing) {
  MeleeSkill(1, 25);
  Skill(1).ChantTimeMS = 200;
  Cast();
  Step();
  target->Transport({30, 30, 0});
  RunToEnd();
  EXPECT_TRUE(Posted<Zone::UnitLaunchSkillEvent>().empty());
  EXPECT_EQ(Posted<Zone::PlayerSkillStopEvent>().size(), 1u);
}

TEST_F(SkillStateTest, ASkillThatABuffHasTakenAwayDoesNotBegin) {
  MeleeSkill(1, 25);
  Buff(1).UnitChangeSkills = true;
  ASSERT_TRUE(Cast());
  // The buff comes after the launch was accepted but before the next step, so the skill must be
  // checked again when it begins.
  caster->AddBuff(1, 1);
  RunToEnd();
  EXPECT_TRUE(Posted<Zone::UnitLaunchSkillEvent>().empty());
}

TEST_F(SkillStateTest, NoHitInterruptsAnActionUntilItEnds) {
  for (int32_t i = 0; i < 3; ++i) AddAction(1, 1000);
  for (const int32_t i : {0, 2}) Action(i).IsNoneBlock = true;
  // At a rate of 2 each action of 1000 ms lasts 500. The checks at 450, 750 and 1250 fall into the
  // first, second and third, and death ends the protection before the third would be over at 1500.
  Skill(1).ActionSpeedRate = 2;
  Cast();
  RunFor(450);
  EXPECT_TRUE(caster->IsNoneBlock());
  RunFor(300);
  EXPECT_FALSE(caster->IsNoneBlock());
  RunFor(500);
  EXPECT_TRUE(caster->IsNoneBlock());
  caster->Kill();
  RunFor(100);
  EXPECT_FALSE(caster->IsNoneBlock());
}

TEST_F(SkillStateTest, ALateKeyFrameFiresByTheNextActionsClock) {
  AddAction(1, 100, 200).Attack = Attack(5);
  AddAction(1, 500, 0);
  Cast();
  // A step to begin, the first action's 100, then 150 of the second. The frame at 200 lies beyond
  // its own action's 100, so it waits until the second action's clock shows 200, one step later.
  RunFor(50 + 100 + 150);
  EXPECT_EQ(target->CurrentHP(), 100);
  Step();
  EXPECT_EQ(target->CurrentHP(), 95);
}

TEST_F(SkillStateTest, ASkillEndsHoweverSlowItIs) {
  AddAction(1, 20, 0);
  // 20 ms at this rate would make 20 / 0.001 = 20'000 ms.
  Skill(1).ActionSpeedRate = 0.001f;
  Cast();
  EXPECT_TRUE(RunToEnd());
}

TEST_F(SkillStateTest, AComboGoesOnWhenItIsLaunchedAgainInTime) {
  for (int32_t i = 0; i < 3; ++i) AddAction(1);
  Skill(1).IsSingleAction = true;
  // Each launch plays one action and the next launch goes on from there, which gives 0, 1, 2. The
  // launch after the pause of 2000 begins at 0 again.
  for (const int32_t pauseMS : {0, 0, 2000, 0}) {
    ASSERT_TRUE(Cast());
    RunToEnd();
    RunFor(pauseMS);
  }
  std::vector<int32_t> played;
  for (const auto& launch : Posted<Zone::UnitLaunchSkillEvent>()) played.push_back(launch->action_index);
  EXPECT_EQ(played, std::vector<int32_t>({0, 1, 2, 0}));
}

TEST_F(SkillStateTest, AChargeNeedsTheReachAndGoesOnAtItsTarget) {
  AddAction(1, 500);
  MeleeSkill(1, 25);
  Skill(1).AttackRange = 10;
  Action(0).IsMoveToTarget = true;
  // 8 is within the range of 10, but the charge can't cover it in 500 ms, so the launch is
  // refused. With 2000 ms the same distance will do.
  EXPECT_FALSE(Cast(8));
  Action(0).TotalTimeMS = 2000;
  ASSERT_TRUE(Cast());
  RunFor(1200);
  // The target stands at 18, so the charge stops about 1 short of it and the blow follows without
  // waiting for the full 2000 ms.
  EXPECT_NEAR(caster->X(), 17, 0.6);
  EXPECT_EQ(Posted<Zone::UnitSkillActionChangeEvent>().size(), 1u);
  EXPECT_EQ(target->CurrentHP(), 75);
}

TEST_F(SkillStateTest, ADashStrikesEachUnitOnItsWayOnce) {
  (AddAction(1, 600, 0).Move = New<Zone::StartMove>())->IsNoneTouch = true;
  Action(0).BodyHit = Attack(10);
  Action(0).IsNoneTouch = true;
  Action(0).BodyBlockOnAttackRange = false;
  Cast();
  RunToEnd();
  // The dash of 5 goes right through the target at 12. Their bodies meet for more than a moment,
  // but health falls by 10 just once.
  EXPECT_NEAR(caster->X(), 15, 0.6);
  EXPECT_EQ(target->CurrentHP(), 90);
}

TEST_F(SkillStateTest, APointOutOfReachIsPulledBackHoweverFarItIs) {
  Spell(1).MType = SpellTemplate::MotionType::Immovability;
  AddAction(1).Spell = Launch(1);
  Skill(1).AttackRange = 3;
  Skill(1).IsLaunchBody = false;
  Cast();
  RunToEnd();
  // The range is 3 around (10, 10). A point nearer than that stays as it is, and others keep their
  // direction: {4, 3} has length 5, so it becomes {2.4, 1.8}. The last rows are so far away that
  // the square of the distance doesn't fit into a float.
  const struct {
    Vector2 point, pulled;
  } rows[] = {{{11, 12}, {11, 12}},
              {{50, 10}, {13, 10}},
              {{10, -9e4f}, {10, 7}},
              {{4e7f, 3e7f}, {12.4f, 11.8f}},
              {{1e15f, 3e14f}, {12.87f, 10.86f}},
              {{1e20f, 0}, {13, 10}},
              {{-3e38f, 3e38f}, {7.88f, 12.12f}}};
  for (const auto& row : rows) {
    SCOPED_TRACE(row.point.X);
    Events.clear();
    ASSERT_TRUE(caster->Caster().launchSkill(1, LaunchSkillParam(0, Vector3(row.point, 0))));
    RunToEnd();
    const auto added = Posted<Zone::AddSpellEvent>();
    ASSERT_EQ(added.size(), 1u);
    EXPECT_LT(Vector2::Distance(added[0]->spell_pos, row.pulled), 0.01);
    EXPECT_LT(Vector2::Distance(*added[0]->target_pos, row.pulled), 0.01);
  }
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
