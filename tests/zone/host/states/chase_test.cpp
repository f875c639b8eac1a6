/*
 * Sets a chaser on an enemy in small drawn worlds and waits for a blow to land, which tests the
 * ways and stopping places of StateFollowAndAttack. Worlds and ranges are set up first, then Place
 * adds both units, Chase puts the chaser into the state and Strikes runs the zone until the foe
 * has lost health. Ledges, bridges and stairs put the foe near in a straight line but far on foot.
 * The tests around a ditch also cover units that are pushed, step back or flee close to an edge.
 */
#include "support/zone_host/zone_test.h"
#include "zone/host/states/follow/state_follow_and_attack.h"

namespace QuarnCore::Game3D::Host {

namespace {

// A chaser with a short blow, whose enemy does nothing.
class ChaseTest : public ZoneTest {
 protected:
  static constexpr int32_t kChaser = 1, kFoe = 2, kBlow = 10, kCharge = 11;

  ChaseTest() {
    Unit(kChaser).BaseSkillID = MeleeSkill(kBlow, 25);
    Skill(kBlow).AttackRange = 1;
    Unit(kFoe).HealthPoint = 1000;
  }
  // Fills the pointers that Chase and Strikes use, so it comes before them. A test that loops
  // removes both units before it calls this again, or the old pair would still stand in the way.
  void Place(const Vector3& chaserAt, const Vector3& foeAt) {
    chaser = &Add(kChaser, 1, chaserAt);
    foe = &Add(kFoe, 2, foeAt);
    Step();
  }
  void Chase(int32_t expectedSkill = 0) {
    const auto chase = New<StateFollowAndAttack>(*chaser, *foe, CastTarget::Enemy, false);
    chaser->changeState(chase);
    Step();
    // Set once the state has been entered and has run a step. With 0 the choice of skill stays
    // with the chase.
    if (expectedSkill != 0) chase->SetExpectSkillState(chaser->Skills().GetSkillState(expectedSkill));
  }
  bool Strikes() {
    // Any loss from the full 1000 counts, so another round needs a fresh foe. It gives false when
    // RunUntil's time is up.
    return RunUntil([&] { return foe->CurrentHP() < 1000; });
  }

  InstanceUnit* chaser = nullptr;
  InstanceUnit* foe = nullptr;
};

TEST_F(ChaseTest, AChargeWhoseWayIsTooLongIsPassedOver) {
  // The wall in column 5 is open in the last row alone. The foe is 5 away in a straight line,
  // within the charge's range of 10, but the way round through row 13 is longer than 20.
  std::vector<std::string> rows(14, ".....#.........");
  rows.back() = "...............";
  World = Voxel::DrawnWorlds::Draw(rows);
  Unit(kChaser).Skills->Add(MeleeSkill(kCharge, 1));
  AddAction(kCharge).Attack = Attack(1);
  Skill(kCharge).AttackRange = 10;
  (*Skill(kCharge).ActionQueue)[0]->IsMoveToTarget = true;
  // In the second round the chaser's template doesn't name the short blow any more, so he has to
  // get along with the charge.
  for (const int32_t base : {kBlow, kCharge}) {
    Unit(kChaser).BaseSkillID = New<Zone::LaunchSkill>(base);
    Place({3.5f, 2.5f, 0}, {8.5f, 2.5f, 0});
    Chase(kCharge);
    EXPECT_TRUE(Strikes()) << base;
    chaser->RemoveFromParent();
    foe->RemoveFromParent();
  }
}

TEST_F(ChaseTest, ItsOwnerMayDecideWhatHappensWhereNoWayLeads) {
  // Four blank columns part the two plains.
  World = Voxel::DrawnWorlds::Draw(std::vector<std::string>(8, "........    ........"));
  Place({2.5f, 4.5f, 0}, {17.5f, 4.5f, 0});
  const auto chase = New<StateFollowAndAttack>(*chaser, *foe, CastTarget::Enemy, false);
  const InstanceZonePosition* missed = nullptr;
  chase->SetNoWayAction([&](InstanceUnit&, InstanceZonePosition& target) { missed = &target; });
  chaser->changeState(chase);
  EXPECT_TRUE(RunUntil([&] { return missed == foe; }));
  // The chase doesn't end by itself here: it tells the action which target it missed, and what
  // follows is up to that.
  EXPECT_EQ(chaser->States().CurrentState(), chase.get());
}

TEST_F(ChaseTest, WhoStandsBelowALedgeGoesUpToStrike) {
  // The foe is 4 away on the flat, within the range of 7 from the start, so flat distance alone
  // must not stop the chaser. The one step up is the 1 in the last row.
  World = Voxel::DrawnWorlds::Draw({
      "......222222222",
      "......222222222",
      "......222222222",
      "......222222222",
      "......222222222",
      "......222222222",
      "......222222222",
      "......222222222",
      ".....1222222222",
  });
  Skill(kBlow).AttackRange = 7;
  Place({3.5f, 2.5f, 0}, {7.5f, 2.5f, 2});
  Chase();
  EXPECT_TRUE(Strikes());
}

// The plain runs on below the bridge, so one place can have two floors. The foe is 5 away on the
// flat with a range of 7, but the stairs begin at row 6, away from both units.
TEST_F(ChaseTest, WhoStandsUnderABridgeGoesUpToStrike) {
  World = Voxel::DrawnWorlds::Draw(
      {
          ".....===.......",
          ".....===.......",
          ".....===.......",
          ".....===.......",
          ".....333.......",
          ".....222.......",
          ".....111.......",
          "...............",
      },
      {.finder = Voxel::DrawnWorlds::Finder::Layers});
  Skill(kBlow).AttackRange = 7;
  Place({1.5f, 1.5f, 0}, {6.5f, 1.5f, 4});
  Chase();
  EXPECT_TRUE(Strikes());
}

// From everywhere on the long way up, the foe is near. Whoever cuts it short comes to stand below him, again and again.
TEST_F(ChaseTest, WhoIsBesideALongBridgeGoesAllTheWayUp) {
  std::vector<std::string> rows(19, "...=..............");
  for (const int32_t plain : {0, 17, 18}) rows[plain][3] = '.';
  // Rows 1 to 3 climb by 1, 2, 3 and rows 16 to 14 do so from the other end, so the bridge at 4
  // spans rows 4 to 13. The foe at y 13.75 stands at the head of the far stairs, while the chaser
  // starts level with the near ones.
  for (int32_t step = 0; step < 3; ++step) rows[1 + step][3] = rows[16 - step][3] = "123"[step];
  World = Voxel::DrawnWorlds::Draw(rows, {.finder = Voxel::DrawnWorlds::Finder::Layers});
  Skill(kBlow).AttackRange = 6;
  // Slightly different speeds let the steps end at different places along the way.
  for (const float speed : {6.12f, 6.13f, 6.14f}) {
    Unit(kChaser).MoveSpeedSEC = speed;
    Place({10, 1, 0}, {3.5f, 13.75f, 4});
    Chase();
    EXPECT_TRUE(Strikes()) << speed;
    chaser->RemoveFromParent();
    foe->RemoveFromParent();
  }
}

// From the stairs the foe is near, but straight ahead it goes down again.
TEST_F(ChaseTest, AnArcherClimbsTheStairsOfAWallToTheirHead) {
  std::vector<std::string> rows(9, "..................");
  rows[0] = rows[1] = "444444444444444444";
  // Puts two cells of one height into columns 5 and 6: 3 in row 2, 2 in row 3 and 1 in row 4,
  // rising towards the wall in rows 0 and 1.
  for (int32_t step = 0; step < 3; ++step) rows[2 + step].replace(5, 2, 2, "321"[step]);
  World = Voxel::DrawnWorlds::Draw(rows);
  Skill(kBlow).AttackRange = 7;
  Unit(kChaser).MoveSpeedSEC = 3;
  Place({9.5f, 7.5f, 0}, {10, 1.9f, 4});
  Chase();
  EXPECT_TRUE(Strikes());
}

// He leaps only onto ground of the colour that he stands on, and from most of the way he is near the foe.
TEST_F(ChaseTest, WhoCannotLeapOffACliffTakesItsStairs) {
  // The stairs are in row 16, while he starts at y 3 with the foe less than 9 away on the flat.
  std::vector<std::string> rows(17, "4444444444~.......");
  rows.back() = "4444444444321.....";
  World = Voxel::DrawnWorlds::Draw(rows);
  Skill(kBlow).AttackRange = 8;
  Unit(kChaser).MoveSpeedSEC = 3;
  Place({3, 3, 4}, {11.75f, 2, 0});
  Chase();
  EXPECT_TRUE(Strikes());
}

// Beside a bridge of 2 lies a ditch without a way out.
class DitchTest : public ChaseTest {
 protected:
  DitchTest() {
    // The ditch takes columns 8 to 13 at height 0, so its edges are at x 8 and 14, and the bridge
    // crosses it in rows 6 and 7. A height of 4 therefore shows that a unit hasn't fallen in.
    std::vector<std::string> rows(12, "44444444......44444444");
    rows[6] = rows[7] = "44444444======44444444";
    World = Voxel::DrawnWorlds::Draw(rows);
  }
};

TEST_F(DitchTest, WhoeverStandsOnItsBridgeIsPassed) {
  Unit(3).Weight = 100;
  Unit(3).BodySize = 0.4f;
  // He stands a little off the middle of a bridge two wide, which leaves more room on one side.
  Add(3, 1, {10.5f, 6.7f, 4});
  Place({2.5f, 2.5f, 4}, {18.5f, 2.5f, 4});
  Chase();
  EXPECT_TRUE(Strikes());
}

TEST_F(DitchTest, WhoeverLeapsIntoItIsFollowed) {
  for (const float push : {0.f, 2.f}) {
    Place({2.5f, 2.5f, 4}, {18.5f, 2.5f, 4});
    Chase();
    RunFor(2000);
    ASSERT_EQ(chaser->Z(), 4);  // on the bridge
    foe->Transport({11, 2.5f, 0});
    // PI points west, back the way he came. With a push of 2 he has to find the foe from another
    // place than with 0.
    chaser->Movement().MoveImpactDistance(CMath::PI_F, push, true);
    EXPECT_TRUE(Strikes()) << push;
    chaser->RemoveFromParent();
    foe->RemoveFromParent();
  }
}

TEST_F(DitchTest, WhoeverLeapsOverItIsMetBeyondIt) {
  Place({2.5f, 2.5f, 4}, {15, 2.5f, 4});
  Chase();
  RunFor(2000);
  ASSERT_EQ(chaser->Z(), 4);
  // 8 to the west of x 15 is x 7, just past the edge at 8, on the plain that the chaser came from.
  foe->Movement().StartJumpState(CMath::PI_F, 8, 10.f, 20.f);
  EXPECT_TRUE(Strikes());
  EXPECT_EQ(foe->Z(), 4);
}

TEST_F(DitchTest, AGuardWhoMakesRoomStaysAtItsEdge) {
  Unit(3, UnitType::TYPE_MONSTER);
  InstanceUnit &guard = Add(3, 1, {7.5f, 3, 4}), &mover = Add(kChaser, 1, {6.4f, 3, 4});
  for (int32_t i = 0; i < 40; ++i) {
    Step();
    // Direction 0 is east, so the mover presses the guard at 7.5 towards the edge at 8.
    mover.Movement().MoveBlockTo(0, 4, kStepMS, true);
  }
  EXPECT_EQ(guard.Z(), 4);
}

TEST_F(DitchTest, AnArcherStepsBackNoFartherThanToItsEdge) {
  Unit(kChaser).UType = UnitType::TYPE_MONSTER;
  Skill(kBlow).AttackRange = 8;
  // Keeping 6 away from a foe at 17.5 would put the archer at 11.5, in the ditch, so he has to
  // stop before x 14. An end below 15 shows that he did step back from 16.
  Skill(kBlow).AttackKeepRange = 6;
  Skill(kBlow).CoolDownMS = 1500;
  Place({16, 3, 4}, {17.5f, 3, 4});
  Chase();
  RunFor(10'000);
  EXPECT_LT(chaser->X(), 15);
  EXPECT_EQ(chaser->Z(), 4);
}

TEST_F(DitchTest, WhoeverFleesStaysOnItsBridge) {
  // The order to escape names no direction, so ten units try it in turn, each for longer than its
  // 2000 ms.
  for (int32_t i = 0; i < 10; ++i) {
    InstanceUnit& unit = Add(kFoe, 1, {10.5f, 7, 4});
    Step();
    unit.StartEscape(2000, 10);
    RunFor(2500);
    EXPECT_EQ(unit.Z(), 4);
    unit.RemoveFromParent();
  }
}

TEST_F(ChaseTest, WhoCannotMoveStrikesUpToItsOuterRange) {
  Skill(kBlow).AttackRange = 7;
  // He can't come any nearer, so 6 has to do for a range of 7.
  Unit(kChaser).MoveSpeedSEC = 0;
  Place({10, 10, 0}, {16, 10, 0});
  Chase();
  EXPECT_TRUE(Strikes());
}

TEST_F(ChaseTest, WhoIsHeldUpInHisOuterRangeStrikes) {
  World = Voxel::DrawnWorlds::Draw({"############", "............", "############"});
  Skill(kBlow).AttackRange = 7;
  Unit(3).Weight = 100;
  // The corridor is one wide and this heavy ally fills it. From behind him the foe is 6.5 away,
  // within 7.
  Add(3, 1, {3.5f, 1.5f, 0});
  Place({1.5f, 1.5f, 0}, {8, 1.5f, 0});
  Chase();
  EXPECT_TRUE(Strikes());
}

TEST_F(ChaseTest, ASkillThatIsGoneIsNotUsed) {
  Place({10, 10, 0}, {20, 10, 0});
  Chase();
  // The skill goes while the two are still far outside its range of 1, so Strikes has to run out
  // its time.
  chaser->Skills().RemoveSkill(kBlow);
  EXPECT_FALSE(Strikes());
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
