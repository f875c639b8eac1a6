/*
 * Sets walkers against walls, ledges, gates and other bodies and checks that they arrive, or that
 * they report why not. In most tests FindPath names the goal, and the condition given to RunUntil
 * calls Update, whose result flags say how the walk stands. The guard and the wave get no MoveAI
 * from the test and are judged by where they end up. Where one walker serves several rounds, it is
 * transported back and gets a fresh MoveAI, so that no path is carried over.
 */
#include "zone/host/unit/movement/move_ai.h"

#include <algorithm>
#include <cmath>

#include "core/numbers/random.h"
#include "geometry/cmath.h"
#include "support/zone_host/zone_test.h"

namespace QuarnCore::Game3D::Host {
namespace {

class MoveAITest : public ZoneTest {
 protected:
  // A wall from the edge at y = 0 to y = `length`, across x = 10.
  void BuildWall(int32_t length) {
    // With 24 cells a side, a length of 12 leaves the way free from y = 12 on, and a length of 24
    // closes it altogether.
    World = Voxel::TestWorlds::FromHeights(24, 24,
                                           [=](int32_t x, int32_t y) { return x == 10 && y < length ? 20.f : 0.f; });
  }
  InstanceUnit& Walker(const Vector3& pos) {
    Unit(1);
    InstanceUnit& unit = Add(1, 1, pos);
    Step();
    return unit;
  }
  // The first result with one of the flags; an empty one when none comes.
  MoveBlockResult WalkUntil(MoveAI& ai, uint8_t flags) {
    MoveBlockResult step;
    // The condition stores each result, so after a timeout `step` still holds the last one that
    // did not match. The empty result replaces it and makes the caller's HasFlag fail.
    return RunUntil([&] { return (step = ai.Update()).HasFlag(flags); }) ? step : MoveBlockResult{};
  }
};

TEST_F(MoveAITest, SearchesAPathOnlyAtTheWallAndArrivesOnlyAtItsEnd) {
  BuildWall(12);
  InstanceUnit& unit = Walker({5.5f, 5.5f, 0});
  MoveAI ai(unit, true);
  ai.FindPath(Vector3(15.5f, 5.5f, 0));
  ai.Update();
  // He already moves but has no path point: the straight line is tried first, although the wall
  // crosses it.
  EXPECT_FALSE(ai.NextPath());
  EXPECT_EQ(unit.CurrentActionStatus(), UnitActionStatus::Move);

  ASSERT_TRUE(WalkUntil(ai, MOVE_RESULT_ARRIVED).HasFlag(MOVE_RESULT_ARRIVED));
  EXPECT_TRUE(ai.IsInRange({15.5f, 5.5f, 0}, 1));
}

TEST_F(MoveAITest, WalksAroundABodyWithoutArrivingThere) {
  InstanceUnit& unit = Walker({10, 10, 0});
  Unit(2).BodySize = 2;
  Unit(2).Weight = 100;
  Add(2, 2, {15, 10, 0});
  MoveAI ai(unit, true);
  ai.FindPath(Vector3(20, 10, 0));
  ASSERT_TRUE(WalkUntil(ai, MOVE_RESULT_BLOCK_OBJ).HasFlag(MOVE_RESULT_BLOCK_OBJ));
  // Touching the body was reported as a block, not as an end. The narrow range of 0.01 then shows
  // that he reached the point itself.
  ASSERT_TRUE(WalkUntil(ai, MOVE_RESULT_ARRIVED).HasFlag(MOVE_RESULT_ARRIVED));
  EXPECT_TRUE(ai.IsInRange({20, 10, 0}, 0.01f));
}

// Around the end of a wall, for which the path has a point. None of these leaves the walker room to stand on it; the
// guards make some, and return to their posts.
TEST_F(MoveAITest, OneBodyOnTheWayStopsNobody) {
  BuildWall(12);
  Unit(2).Weight = 100;
  Unit(3, UnitType::TYPE_MONSTER);
  InstanceUnit& unit = Walker({7.5f, 5.5f, 0});
  for (const int32_t standing : {2, 3}) {
    for (const Vector3& place : {Vector3(9.5f, 12.5f, 0),
                                 {10.5f, 12.6f, 0},
                                 {11.5f, 12.5f, 0},
                                 {11.4f, 11.5f, 0},
                                 {9.6f, 11.8f, 0},
                                 {10.2f, 13.1f, 0}}) {
      InstanceUnit& body = Add(standing, 1, place);
      unit.Transport({7.5f, 5.5f, 0});
      RunFor(200);
      MoveAI ai(unit, true);
      ai.FindPath(Vector3(14.5f, 5.5f, 0));
      EXPECT_TRUE(RunUntil([&] { return ai.Update().HasFlag(MOVE_RESULT_ARRIVED); })) << standing << place.X;
      EXPECT_TRUE(ai.IsInRange({14.5f, 5.5f, 0}, 0.5f)) << unit.X() << " " << unit.Y();
      body.RemoveFromParent();
    }
  }
}

// They stand in a half circle that is open toward him, and he fits between none of them.
TEST_F(MoveAITest, NobodyStaysInAPocketBetweenStandingBodies) {
  constexpr float kWings = 1.9f, kRadius = 3.2f;
  Unit(2).Weight = 100;
  InstanceUnit& unit = Walker({10, 32, 0});
  for (const int32_t count : {10, 14, 24}) {
    std::vector<InstanceUnit*> idlers;
    for (int32_t i = 0; i < count; ++i) {
      // The angles run evenly from -1.9 to 1.9 around (20, 32). Angle 0 points away from the
      // walker, so the gap is on his side, about 6 wide. With 10 bodies the step is 3.8 / 9 =
      // 0.42, which puts neighbours about 1.34 apart; with 24 it is about 0.53.
      const float angle = kWings * (2 * static_cast<float>(i) / static_cast<float>(count - 1) - 1);
      idlers.push_back(&Add(2, 1, {20 + kRadius * std::cos(angle), 32 + kRadius * std::sin(angle), 0}));
    }
    // Only 0 starts him on the axis of the pocket; the others make one side the shorter way.
    for (const float aside : {-1.f, 0.f, 0.5f, 1.5f}) {
      unit.Transport({10, 32 + aside, 0});
      MoveAI ai(unit, true, 0);
      ai.FindPath(Vector3(30, 32, 0));
      EXPECT_TRUE(RunUntil([&] { return ai.Update().HasFlag(MOVE_RESULT_ARRIVED); }, 20'000)) << count << " " << aside;
    }
    for (InstanceUnit* const idler : idlers) idler->RemoveFromParent();
    Step();
  }
}

// Neither does he stop in a corner between two of them, nor go along with them when they walk.
TEST_F(MoveAITest, ARowOfBodiesCostsNobodyMoreThanTheWayAroundIt) {
  Unit(2).Weight = 100;
  Unit(2).MoveSpeedSEC = 1;
  InstanceUnit& unit = Walker({10, 32, 0});
  for (const bool marches : {false, true}) {
    // Bodies stand 1.4 apart and the row shifts by 0.2 each time, so his line y = 32 meets it at
    // different spots. At place 2 the fifth body is right on it, 26.4 + 4 * 1.4 = 32; at place 0
    // it runs between 31.6 and 33.
    for (int32_t place = 0; place < 12; ++place) {
      std::vector<InstanceUnit*> row;
      for (int32_t i = 0; i < 8; ++i)
        row.push_back(&Add(2, 1, {20, 26 + 0.2f * static_cast<float>(place) + 1.4f * static_cast<float>(i), 0}));
      unit.Transport({10, 32, 0});
      Step();
      if (marches) {
        // At a speed of 1 the 25 units take longer than the 10'000 ms he is given, so the row is
        // still moving across his way until he is past.
        for (InstanceUnit* const each : row) each->StartMoveTo({20, each->Y() + 25, 0});
      }
      MoveAI ai(unit, true, 0);
      ai.FindPath(Vector3(30, 32, 0));
      EXPECT_TRUE(RunUntil([&] { return ai.Update().HasFlag(MOVE_RESULT_ARRIVED); }, 10'000))
          << marches << " " << place;
      for (InstanceUnit* const each : row) each->RemoveFromParent();
      Step();
    }
  }
}

// Fields of standing bodies where neither side alone leads him past: lost, he has to try both again.
TEST(LostWalkerTest, GetsThroughAnyField) {
  for (const int32_t field : {2147, 2163, 2571, 2663, 2887, 3369}) {
    PseudoRandom dice(field);
    TestZone t;
    t.Unit(1);
    t.Unit(2).Weight = 100;
    InstanceUnit& unit = t.Add(1, 1, {12, 32, 0});
    for (int32_t i = 0; i < 8; ++i) {
      // Each body takes two draws, x before y. Another order or an extra draw would give other
      // fields for the same seeds.
      const float x = 18 + 4 * CUtils::NextFloat(dice);
      t.Add(2, 1, {x, 29.5f + 5 * CUtils::NextFloat(dice), 0});
    }
    t.Step();
    MoveAI ai(unit, true, 0);
    ai.FindPath(Vector3(28, 32, 0));
    EXPECT_TRUE(t.RunUntil([&] { return ai.Update().HasFlag(MOVE_RESULT_ARRIVED); }, 30'000)) << field;
  }
}

// The archer sees the target from everywhere on its way, and a straight walk ends below the ledge each time.
TEST_F(MoveAITest, AnArcherGetsUpToATargetOnALedge) {
  // Each string is a row of y and each digit a height. The target stands on the 2s of row 6 and
  // the walker starts in front of them in row 3. The way up leads around the right side to row 9
  // and over the 1s of row 8.
  World = Voxel::TestWorlds::Draw({"#######...", "#.........", "#.........", "#.........", "#.........", "#222222..#",
                                   "#222222..#", "#222222..#", "#111111..#", "#........#", "#........#"});
  Unit(1).BaseSkillID = MeleeSkill(10, 1);
  Skill(10).AttackRange = 7;
  Unit(2);
  InstanceUnit& target = Add(2, 2, {4.27f, 6.49f, 2});
  InstanceUnit& unit = Walker({5.5f, 3.5f, 0});
  // The speed sets how far one update carries him, and so where his straight walk ends below the
  // ledge. Steps of 0.25 are exact in a float, which gives 20 speeds from 2 to 6.75.
  for (float speed = 2; speed < 7; speed += 0.25f) {
    unit.Transport({5.5f, 3.5f, 0});
    unit.SetMoveSpeed(speed);
    MoveAI ai(unit, true);
    ai.FindPath(target);
    EXPECT_TRUE(RunUntil([&] { return ai.Update().touched == &target; })) << speed;
  }
}

TEST_F(MoveAITest, AWayThatABodyClosesForGoodEndsAsNone) {
  // The only opening is the cell at y = 5, and the body added below stands in its middle.
  World = Voxel::TestWorlds::FromHeights(24, 24, [](int32_t x, int32_t y) { return x == 10 && y != 5 ? 20.f : 0.f; });
  Unit(2).Weight = 100;
  InstanceUnit& unit = Walker({7.5f, 5.5f, 0});
  Add(2, 1, {10.5f, 5.5f, 0});
  MoveAI ai(unit, true);
  ai.FindPath(Vector3(14.5f, 5.5f, 0));
  EXPECT_TRUE(RunUntil([&] { return ai.Update().HasFlag(MOVE_RESULT_NO_WAY); }, 30'000));
  EXPECT_TRUE(ai.IsNoWay());
}

TEST_F(MoveAITest, AGuardGetsToItsPostWhenAGateOpensAtLast) {
  World = Voxel::TestWorlds::FromHeights(24, 24, [](int32_t x, int32_t y) { return x == 10 && y != 5 ? 20.f : 0.f; });
  Decoration("gate", {10.5f, 5.5f, 0}, 1).Blockable = true;
  Unit(3, UnitType::TYPE_MONSTER).GuardRange = 3;
  for (const float leash : {0.f, 6.f}) {
    Unit(3).GuardRangeLimit = leash;
    // The round before left the gate open, so it has to be closed again before the guard is set
    // down behind it.
    zone().Flags().setFlag("gate", true);
    InstanceUnit& guard = Add(3, 1, {20.5f, 5.5f, 0});
    Step();
    guard.Transport({2.5f, 5.5f, 0});
    guard.DoSomething();
    // A long wait, so that a guard who gives up for good after some failed searches would be found
    // out once the gate opens.
    RunFor(100'000);
    EXPECT_LT(guard.X(), 10);
    zone().Flags().setFlag("gate", false);
    EXPECT_TRUE(RunUntil([&] { return guard.X() > 20; })) << leash;
    guard.RemoveFromParent();
  }
}

TEST_F(MoveAITest, WhoeverWaitsHisTurnAtAGateGetsThrough) {
  World = Voxel::TestWorlds::FromHeights(
      40, 40, [](int32_t x, int32_t y) { return x == 20 && (y < 20 || y > 22) ? 20.f : 0.f; });
  Unit(1).MoveSpeedSEC = 2;
  std::vector<InstanceUnit*> wave;
  // Counters rather than flags, so that a callback that comes twice is noticed too.
  std::vector<int> ended(30);
  for (int32_t i = 0; i < 30; ++i) {
    // A block 8 wide with gaps of 1.5, kept at the goals so that no two share one. For i = 29 the
    // place is (7.5, 4.5), which leads from (13, 19) to (34, 8).
    const Vector3 place(1.5f * static_cast<float>(i % 8), 1.5f * static_cast<float>(i / 8), 0);
    wave.push_back(&Add(1, 1, place + Vector3(5.5f, 14.5f, 0)));
    // The callback outlives the turn of the loop, so i is copied; `ended` has its full size
    // already and is not moved.
    wave[i]->QueueUnitAction(GameData::Instance::ForcedMove{place + Vector3(26.5f, 3.5f, 0)}, [&, i] { ++ended[i]; });
  }
  EXPECT_TRUE(RunUntil([&] { return std::ranges::count(ended, 0) == 0; }, 300'000));
  EXPECT_EQ(std::ranges::count(ended, 1), 30);
  for (const InstanceUnit* unit : wave) EXPECT_GT(unit->X(), 20);
}

TEST_F(MoveAITest, NobodyGivesUpATargetThatWalksInCircles) {
  Unit(2);
  InstanceUnit& target = Add(2, 1, {34, 32, 0});
  InstanceUnit& unit = Walker({38, 32, 0});
  MoveAI ai(unit, true);
  ai.FindPath(target);
  float angle = 0;
  EXPECT_FALSE(RunUntil(
      [&] {
        // Dividing by the radius of 2 turns a way into an angle: the target covers speed * 0.05
        // along the circle at each call. At a speed of 4 that is 0.1 radians, or 0.2 units.
        angle += unit.MoveSpeedSEC() / 2 * 0.05f;
        target.Transport({32 + 2 * std::cos(angle), 32 + 2 * std::sin(angle), 0});
        return ai.Update().HasFlag(MOVE_RESULT_NO_WAY);
      },
      60'000));
}

TEST_F(MoveAITest, WithoutAWayItHoldsBetweenSearchesAndJumpsAtTheWall) {
  BuildWall(24);
  InstanceUnit& unit = Walker({8.5f, 5.5f, 0});
  MoveAI ai(unit, true);
  int asked = 0;
  // True at the first question and false from the second on. After the true answer he is expected
  // to stay without a next state, and to jump when the hold is over.
  ai.OnFindPathNoWayAction = [&](MoveAI&) { return ++asked < 2; };
  ai.FindPath(Vector3(15.5f, 5.5f, 0));
  ASSERT_TRUE(WalkUntil(ai, MOVE_RESULT_NO_WAY).HasFlag(MOVE_RESULT_NO_WAY));
  EXPECT_TRUE(ai.IsNoWay());
  EXPECT_EQ(asked, 1);
  EXPECT_FALSE(unit.States().NextState());

  // Starts at one step for the update that reported no way. The loop runs no zone step, so the
  // hold has to be counted by the updates themselves.
  int heldMS = kStepMS;
  while (ai.Update().result == MOVE_RESULT_HOLD) heldMS += kStepMS;
  EXPECT_GE(heldMS, 1000);
  EXPECT_LE(heldMS, 2000);
  ASSERT_TRUE(unit.States().NextState());
  EXPECT_EQ(unit.States().NextState()->ClassName(), "StateJump");
}

TEST_F(MoveAITest, TellsWhyItStands) {
  InstanceUnit& unit = Walker({10, 10, 0});
  MoveAI ai(unit, true);
  ai.FindPath(unit.Position());
  EXPECT_EQ(ai.Update().result, MOVE_RESULT_NO_WAY);
  ai.FindPath(Vector3(20, 10, 0));
  ai.Pause();
  // The same goal gave NO_WAY above; after Pause it has to be HOLD.
  ai.FindPath(unit.Position());
  EXPECT_EQ(ai.Update().result, MOVE_RESULT_HOLD);
  ai.FindPath(Vector3(20, 10, 0));
  unit.SetMoveSpeed(0);
  EXPECT_EQ(ai.Update().result, RESULTS_MOVE_END);
  EXPECT_EQ(unit.X(), 10);
}

TEST_F(MoveAITest, ThrowsAHitUnitByTheKindOfTheHit) {
  using enum Zone::AttackProp::HitMoveType;
  const InstanceUnit& source = Walker({10, 10, 0});
  const InstanceUnit& left = Walker({12, 12, 0});
  const InstanceUnit& right = Walker({12, 8, 0});
  EXPECT_FLOAT_EQ(MoveAI::CalculateHitMoveDirection(left, source, BySenderPosition), CMath::PI_F / 4);
  // Only the side counts here: +y of the source gives a quarter turn one way, -y the other,
  // although both units stand diagonally. ToSenderCenter likewise gives PI and not the bearing
  // from (12, 8) to (10, 10), which would be 3/4 PI.
  EXPECT_FLOAT_EQ(MoveAI::CalculateHitMoveDirection(left, source, BySenderLeftRight), CMath::PI_DIV_2);
  EXPECT_FLOAT_EQ(MoveAI::CalculateHitMoveDirection(right, source, BySenderLeftRight), -CMath::PI_DIV_2);
  EXPECT_FLOAT_EQ(MoveAI::CalculateHitMoveDirection(right, source, ToSenderCenter), CMath::PI_F);
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
