/*
 * Plays guards, and towards the end summons and neutral units, through fights, marches and
 * returns, and asks where they stand, whom they trace and whom they hate after some time in the
 * zone. A test shapes the shared records, adds units and then gives orders: along way points, to
 * escort a unit, or to take a new post. Hit provokes a guard without a launched skill, RunUntil
 * waits for an outcome, and Strikes is a closing probe that a guard still reacts to a new enemy.
 * Guards stand on force 1 unless a test says otherwise, and their enemies on force 2.
 */
#include "support/zone_host/zone_test.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/combat/collider.h"
#include "zone/host/flags/zone_area.h"
#include "zone/host/flags/zone_way_point.h"
#include "zone/host/kinds/guard/instance_guard.h"
#include "zone/host/kinds/guard/instance_nature.h"

namespace QuarnCore::Game3D::Host {
namespace {

class GuardTest : public ZoneTest {
 protected:
  static constexpr int32_t kGuard = 1, kDummy = 2, kBlow = 10;

  GuardTest() {
    // Guards and dummies share one base skill, so a change of Skill(kBlow) concerns both. Hit
    // needs it too, because it dereferences the attacker's state of that skill.
    Unit(kGuard, UnitType::TYPE_MONSTER).BaseSkillID = Unit(kDummy).BaseSkillID = MeleeSkill(kBlow, 10);
    Unit(kGuard).HealthPoint = 1000;
  }
  InstanceGuard& AddGuard(const Vector3& pos, uint8_t force = 1) {
    return Required(Add(kGuard, force, pos).AsKind<InstanceGuard>());
  }
  // From any distance.
  void Hit(InstanceUnit& attacker, InstanceUnit& target, int32_t damage) {
    AttackSource source(*attacker.Skills().GetSkillState(kBlow), Attack(damage));
    target.doHitAttack(attacker, source);
  }
  static bool IsNear(const InstanceUnit& unit, const Vector3& pos, float range) {
    return Collider::Intersects(unit.Position(), pos, range);
  }
  // Whether a guard that is there attacks who appears beside it.
  testing::AssertionResult Strikes(const InstanceUnit& guard) {
    // The enemy has force 2 and appears 3 to the right, so the ground must be open there and the
    // guard of another force. It is not removed afterwards.
    const InstanceUnit& enemy = Add(kDummy, 2, guard.Position() + Vector3(3, 0, 0));
    if (RunUntil([&] { return enemy.IsDead(); }, 10'000)) return testing::AssertionSuccess();
    return testing::AssertionFailure() << guard.States().CurrentState()->ClassName() << " at " << guard.X();
  }
  ZoneWayPoint* WayPoint(const std::string& name) { return zone().Flags().getFlagAs<ZoneWayPoint>(name); }
  // How many never get to an exit that looks once a second, past friends at their posts, and also when the first ones
  // stand there until it takes them in.
  size_t LeftOfThreeWaves(int32_t ofEach, const std::vector<Vector3>& posts) {
    Unit(kGuard).GuardRange = 8;
    Point("exit", {50, 10, 0});
    for (const Vector3& post : posts) AddGuard(post);
    std::vector<InstanceGuard*> left;
    for (int32_t second = 0; second < 90; ++second) {
      // Waves start at seconds 0, 10 and 20, in columns of four, so the last one has 70 s to
      // arrive. With 12 in each, i / 4 gives columns 0 to 2 and i % 4 gives rows 0 to 3.
      for (int32_t i = 0; i < ofEach && second < 30 && second % 10 == 0; ++i) {
        left.push_back(&AddGuard({10 + 1.1f * static_cast<float>(i / 4), 8 + 1.1f * static_cast<float>(i % 4), 0}));
        left.back()->AttackTo(WayPoint("exit"));
      }
      RunFor(1000);
      // A guard leaves the zone and the list in the same pass, so no later round touches a removed
      // one.
      std::erase_if(left, [](InstanceGuard* guard) {
        const bool leaves = IsNear(*guard, {50, 10, 0}, 2);
        if (leaves) guard->RemoveFromParent();
        return leaves;
      });
    }
    return left.size();
  }
};

TEST_F(GuardTest, MayNotSeeFartherThanItsLeash) {
  Unit(kGuard).GuardRange = Unit(kGuard).GuardRangeLimit = 8;
  AddGuard({10, 10, 0});
  // Equal ranges of 8 were accepted above; 9 against a limit of 8 throws, with the unit's id at
  // the head of the message.
  Unit(kGuard).GuardRange = 9;
  try {
    AddGuard({20, 10, 0});
    FAIL();
  } catch (const ArgumentError& error) {
    EXPECT_STREQ(error.what(), "1 GuardRangeLimit 必须大于 GuardRange");
  }
}

TEST_F(GuardTest, MayBeOrderedAndKilledByTheAreaThatItAppearsIn) {
  Area("trap", {20, 20, 0}, 6, 6);
  InstanceUnit& enemy = Add(kDummy, 2, {5, 5, 0});
  zone().Flags().getFlagAs<ZoneArea>("trap")->OnUnitEnter.Subscribe([&](ZoneArea&, InstanceUnit& unit) {
    EXPECT_TRUE(unit.AsKind<InstanceGuard>()->FollowAndAttack(&enemy, AttackReason::Look));
    unit.Kill();
  });
  const InstanceGuard& guard = AddGuard({20, 20, 0});
  RunFor(200);
  EXPECT_TRUE(guard.IsDead());
  EXPECT_EQ(zone().Objects().GetTotalForceDead(1), 1);
}

TEST_F(GuardTest, KillsWhatItSeesAndReturnsToItsPost) {
  // With a reach of 1 it has to walk to the enemy 5 away, so X beyond 12 shows that it left its
  // post before it came back.
  Skill(kBlow).AttackRange = 1;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  const InstanceUnit& seen = Add(kDummy, 2, {15, 10, 0});
  const InstanceUnit& ally = Add(kDummy, 1, {10, 13, 0});
  const InstanceUnit& unseen = Add(kDummy, 2, {30, 10, 0});
  ASSERT_TRUE(RunUntil([&] { return seen.IsDead(); }));
  EXPECT_GT(guard.X(), 12);
  EXPECT_TRUE(RunUntil([&] { return IsNear(guard, {10, 10, 0}, 0.1f); }));
  EXPECT_EQ(ally.CurrentHP() + unseen.CurrentHP(), 200);
}

TEST_F(GuardTest, ABlindOneChasesWhoHurtItMostAndAlarmsItsNeighbours) {
  Unit(kGuard).GuardRange = 0;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  InstanceGuard& neighbour = AddGuard({10, 14, 0});
  InstanceGuard& stranger = AddGuard({10, 6, 0}, 3);
  InstanceGuard& distant = AddGuard({10, 16, 0});
  InstanceUnit& weak = Add(kDummy, 2, {14, 10, 0});
  InstanceUnit& strong = Add(kDummy, 2, {6, 10, 0});
  RunFor(200);
  EXPECT_FALSE(guard.TracingTarget());

  // weak adds up to 10 and strong to 20, so the guard turns to strong. The neighbour, 4 away,
  // stays with weak, who struck first; 6 away is too far for the alarm, and force 3 does not
  // answer it.
  Hit(weak, guard, 5);
  Hit(strong, guard, 20);
  Hit(weak, guard, 5);
  EXPECT_EQ(guard.TracingTarget(), &strong);
  EXPECT_EQ(neighbour.TracingTarget(), &weak);
  EXPECT_FALSE(stranger.TracingTarget());
  EXPECT_FALSE(distant.TracingTarget());
}

TEST_F(GuardTest, AVetoSparesTheEnemyButNotTheAlarm) {
  InstanceGuard& guard = AddGuard({10, 10, 0});
  InstanceGuard& neighbour = AddGuard({6, 10, 0});
  InstanceUnit& enemy = Add(kDummy, 2, {14, 10, 0});
  // Returning false keeps the enemy out of this guard's own hate, yet the neighbour must still
  // hear of it.
  guard.OnEnemyAdded.Subscribe([](InstanceGuard&, InstanceUnit&) { return false; });
  RunFor(150);
  EXPECT_EQ(guard.Hate().Count(), 0);
  EXPECT_EQ(neighbour.TracingTarget(), &enemy);
}

TEST_F(GuardTest, LedTooFarItForgetsAndTakesNoOrderOnTheWayHome) {
  Unit(kGuard).GuardRangeLimit = 10;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  InstanceUnit& lure = Add(kDummy, 2, {14, 10, 0});
  RunFor(200);
  // The lure runs far past the leash of 10. The hate must already be empty when the return begins,
  // and a move order is refused during it.
  lure.StartMoveTo({50, 10, 0});
  const auto goesHome = [&] { return guard.States().CurrentState()->ClassName() == "StateBackToPosition"; };
  ASSERT_TRUE(RunUntil(goesHome));
  EXPECT_EQ(guard.Hate().Count(), 0);
  EXPECT_FALSE(guard.StartMoveTo({40, 40, 0}));
  ASSERT_TRUE(RunUntil([&] { return !goesHome(); }));
  EXPECT_TRUE(IsNear(guard, {10, 10, 0}, 0.5f));
}

TEST_F(GuardTest, TakesUpItsPathAfterAFightAndStaysAtItsEnd) {
  // The heights 2 and -1 differ from the ground on which the guard walks, so arrival must not
  // depend on them. The enemy stands 3 beside the road between both points.
  Point("a", {20, 10, 2}, {"b"});
  Point("b", {50, 10, -1});
  InstanceGuard& guard = AddGuard({10, 10, 0});
  const InstanceUnit& enemy = Add(kDummy, 2, {35, 13, 0});
  Step();
  guard.AttackTo(WayPoint("a"));
  ASSERT_TRUE(RunUntil([&] { return IsNear(guard, {50, 10, 0}, 1); }));
  EXPECT_TRUE(enemy.IsDead());
  RunFor(3000);
  EXPECT_TRUE(IsNear(guard, {50, 10, 0}, 1));
}

TEST_F(GuardTest, AnEscortCarriesItsPostAlong) {
  InstanceGuard& guard = AddGuard({10, 10, 0});
  InstanceUnit& vip = Add(kDummy, 1, {12, 10, 0});
  Step();
  guard.GuardUnit(vip);
  vip.StartMoveTo({50, 10, 0});
  RunFor(9000);
  EXPECT_EQ(guard.GetOrginPosition(), Vector3(50, 10, 0));
  EXPECT_TRUE(IsNear(guard, vip.Position(), 5));
}

TEST_F(GuardTest, ACorpseNeitherSeesNorAlarms) {
  // The corpse stays for 60 s, longer than the test, and the group range of 8 covers the neighbour
  // 7 away, so the silence comes from death and not from distance.
  Unit(kGuard).DeadTimeMS = 60'000;
  Unit(kGuard).GuardRangeGroup = 8;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  const InstanceGuard& neighbour = AddGuard({17, 10, 0});
  RunFor(200);
  guard.Kill();
  RunFor(200);
  Add(kDummy, 2, {11, 10, 0});
  RunFor(3000);
  EXPECT_EQ(guard.Hate().Count(), 0);
  EXPECT_FALSE(neighbour.TracingTarget());
}

TEST_F(GuardTest, FightsOnOrLooksAroundWhenItsSkillsReturn) {
  Buff(1).UnitChangeSkills = true;
  Buff(1).LifeTimeMS = 3000;
  Unit(3).HealthPoint = 100'000;
  InstanceGuard& fighting = AddGuard({10, 10, 0});
  InstanceGuard& hit = AddGuard({10, 40, 0});
  const InstanceUnit& enemy = Add(3, 2, {13, 10, 0});
  InstanceUnit& archer = Add(kDummy, 2, {50, 40, 0});
  ASSERT_TRUE(RunUntil([&] { return enemy.CurrentHP() < enemy.MaxHP(); }));
  fighting.AddBuff(1, 1);
  hit.AddBuff(1, 1);
  // The buff lasts 3000 ms: the shot falls into it at 1000, and after 2500 more it is over. Then
  // both guards must act again, the one in its fight and the other, which was only shot at from 40
  // away.
  RunFor(1000);
  Hit(archer, hit, 1);
  RunFor(2500);
  const int32_t left = enemy.CurrentHP();
  EXPECT_TRUE(RunUntil([&] { return enemy.CurrentHP() < left; }));
  EXPECT_TRUE(Strikes(hit));
}

TEST_F(GuardTest, ComesHomeAroundAWallAndStaysWhereThereIsNoWay) {
  // The wall at x 20 has one gap at y 12, and beyond it a second wall at y 20 cuts off the far
  // corner. The first trip leads through the gap and back; from the corner there is no way home,
  // and the guard must still fight there.
  World = Voxel::TestWorlds::FromHeights(40, 40, [](int32_t x, int32_t y) {
    return x == 20 && y != 12 ? 20.f : x > 20 && y == 20 ? 20.f : 0.f;
  });
  Skill(kBlow).AttackRange = 1;
  Unit(kGuard).GuardRangeLimit = 12;
  InstanceGuard& guard = AddGuard({18.5f, 8.5f, 0});
  const InstanceUnit& enemy = Add(kDummy, 2, {22.5f, 8.5f, 0});
  ASSERT_TRUE(RunUntil([&] { return enemy.IsDead(); }));
  EXPECT_TRUE(RunUntil([&] { return IsNear(guard, {18.5f, 8.5f, 0}, 1); }));

  guard.Transport({26.5f, 30.5f, 0});
  RunFor(10'000);
  EXPECT_TRUE(Strikes(guard));
}

// It sees its post over the river, and the ford is beyond its leash.
TEST_F(GuardTest, ComesHomeFromTheOtherShore) {
  World = Voxel::TestWorlds::FromHeights(
      40, 40, [](int32_t x, int32_t y) { return (y == 20 || y == 21) && x > 1 ? 20.f : 0.f; });
  Unit(kGuard).GuardRange = 8;
  Unit(kGuard).GuardRangeLimit = 12;
  Unit(kGuard).MoveSpeedSEC = 3;
  InstanceGuard& guard = AddGuard({30.5f, 18.5f, 0});
  RunFor(500);
  guard.Transport({10.5f, 30.5f, 0});
  // Around by the ford the way is about 43 long, some 15 s at speed 3. The post must still be the
  // first one on arrival.
  EXPECT_TRUE(RunUntil([&] { return IsNear(guard, guard.GetOrginPosition(), 1); }, 60'000)) << guard.X();
  EXPECT_EQ(guard.GetOrginPosition(), Vector3(30.5f, 18.5f, 0));
}

TEST_F(GuardTest, BlindOnesThatShareAPostStandStillAroundIt) {
  Unit(kGuard).GuardRange = 0;
  std::vector<InstanceGuard*> guards;
  for (const float x : {7.f, 10.f, 13.f}) guards.push_back(&AddGuard({x, 14, 0}));
  Step();
  for (InstanceGuard* guard : guards) {
    guard->SetOrginPosition(Vector3(10, 10, 0));
    guard->DoSomething();
  }
  // Three bodies cannot share one spot, so being idle within 1.5 of it counts. After that the
  // first guard must not shift at all for 3 s.
  const auto stands = [](const InstanceGuard* guard) {
    return guard->CurrentActionStatus() == UnitActionStatus::Idle && IsNear(*guard, {10, 10, 0}, 1.5f);
  };
  EXPECT_TRUE(RunUntil([&] { return std::ranges::all_of(guards, stands); }));
  const Vector3 place = guards[0]->Position();
  RunFor(3000);
  EXPECT_EQ(guards[0]->Position(), place);
}

TEST_F(GuardTest, BlindOnesPassAWayPointOnWhichSomebodyStands) {
  Unit(kGuard).GuardRange = 0;
  Unit(kDummy).Weight = 100;
  Point("a", {30, 10, 0}, {"b"});
  Point("b", {50, 10, 0});
  // The dummy stands exactly on a, so a guard has to count the point as reached from beside it and
  // go on to b.
  Add(kDummy, 1, {30, 10, 0});
  std::vector<InstanceGuard*> guards;
  for (const float x : {10.f, 12.f, 14.f}) guards.push_back(&AddGuard({x, 10, 0}));
  Step();
  for (InstanceGuard* guard : guards) guard->AttackTo(WayPoint("a"));
  EXPECT_TRUE(RunUntil([&] {
    return std::ranges::all_of(guards, [](const InstanceGuard* guard) { return IsNear(*guard, {50, 10, 0}, 2); });
  }));
}

TEST_F(GuardTest, SetsOutAlsoWhenItWasPushedOffItsFirstWayPoint) {
  Point("a", {10, 10, 0}, {"b"});
  Point("b", {30, 10, 0});
  InstanceGuard& guard = AddGuard({10, 10, 0});
  Step();
  guard.AttackTo(WayPoint("a"));
  Step();
  // The push takes it 1 off the point on which it began, just after the order.
  guard.Movement().MoveImpactDistance(0, 1, true);
  EXPECT_TRUE(RunUntil([&] { return IsNear(guard, {30, 10, 0}, 1); }));
}

TEST_F(GuardTest, WavesGetToTheirExit) {
  EXPECT_EQ(LeftOfThreeWaves(12, {{45, 10, 0}}), 0);
}

TEST_F(GuardTest, WavesGetToTheirExitAroundARowOfFriends) {
  std::vector<Vector3> row;
  // The row spans y 7 to 13 at 2.5 before the exit, so it lies just outside the circle of 2 in
  // which arrivals are taken.
  for (int32_t i = 0; i < 6; ++i) row.emplace_back(47.5f, 7 + 1.2f * static_cast<float>(i), 0);
  EXPECT_EQ(LeftOfThreeWaves(24, row), 0);
}

TEST_F(GuardTest, AFileGathersAroundItsLastWayPointAndRestsUntilItGetsAPost) {
  Unit(kGuard).GuardRange = 1;
  Point("goal", {30, 10, 0});
  std::vector<InstanceGuard*> file;
  for (int32_t i = 0; i < 12; ++i) file.push_back(&AddGuard({10 + 1.1f * static_cast<float>(i), 10, 0}));
  Step();
  // A post given right after the order must not draw the file away from it: the guards are
  // expected within 6 of the goal, not at y 25.
  for (InstanceGuard* guard : file) {
    guard->AttackTo(WayPoint("goal"));
    guard->SetOrginPosition(Vector3(10, 25, 0));  // too early
    guard->DoSomething();
  }
  // The places are noted after 120 s and must be exactly equal 5 s later, so that even slow
  // shoving shows.
  RunFor(120'000);
  std::vector<Vector3> places;
  for (const InstanceGuard* guard : file) places.push_back(guard->Position());
  RunFor(5000);
  for (size_t i = 0; i < file.size(); ++i) {
    EXPECT_EQ(file[i]->Position(), places[i]);
    EXPECT_EQ(file[i]->CurrentActionStatus(), UnitActionStatus::Idle);
    EXPECT_TRUE(IsNear(*file[i], {30, 10, 0}, 6)) << file[i]->X();
  }
  // Being moved 4 to the side sets them in motion again; a post given at this time must be taken,
  // unlike the early one.
  for (InstanceGuard* guard : file) guard->Transport(guard->Position() - Vector3(4, 0, 0));
  RunFor(200);  // on their way back
  for (InstanceGuard* guard : file) {
    guard->SetOrginPosition(Vector3(30, 25, 0));
    guard->DoSomething();
  }
  RunFor(20'000);
  for (const InstanceGuard* guard : file) EXPECT_TRUE(IsNear(*guard, {30, 25, 0}, 6)) << guard->Y();
}

// Who steps aside there steps up or down, too.
TEST_F(GuardTest, ACrowdRestsOnASlope) {
  std::vector<std::string> rows(40, std::string(60, '.'));
  // The digits begin at column 30, so the goal at x 35 lies on the 6, in the middle of the rise
  // from 1 to 9.
  for (std::string& row : rows) row.replace(30, 20, "12345678999999999999");
  World = Voxel::TestWorlds::Draw(rows);
  Point("goal", {35, 20, 0});
  std::vector<InstanceGuard*> crowd;
  for (int32_t i = 0; i < 30; ++i)
    crowd.push_back(&AddGuard({20 - 1.1f * static_cast<float>(i / 6), 17 + 1.1f * static_cast<float>(i % 6), 0}));
  Step();
  for (InstanceGuard* guard : crowd) guard->AttackTo(WayPoint("goal"));
  RunFor(90'000);
  const auto moves = [](const InstanceGuard* guard) { return guard->CurrentActionStatus() != UnitActionStatus::Idle; };
  EXPECT_FALSE(RunUntil([&] { return std::ranges::any_of(crowd, moves); }, 5000));
}

TEST_F(GuardTest, MarchesThroughACampAndOnWhenAGateOpens) {
  Point("camp", {30, 10, 0}, {"goal"});
  Point("goal", {50, 10, 0});
  Decoration("gate", {50, 10, 0}, 1.5f).Blockable = true;
  InstanceGuard& guard = AddGuard({15, 10, 0});
  // The 25 friends form a grid from 27.8 to 32.2 by 7.8 to 12.2, so one of them covers the way
  // point in its centre.
  for (int32_t i = 0; i < 25; ++i) {
    AddGuard({27.8f + 1.1f * static_cast<float>(i / 5), 7.8f + 1.1f * static_cast<float>(i % 5), 0});
  }
  // Here true closes the gate and false opens it. The goal lies in the gate itself, so the guard
  // first has to stand still before it, past x 47, and go on without a new order once it opens.
  zone().Flags().setFlag("gate", true);
  Step();
  guard.AttackTo(WayPoint("camp"));
  const auto stands = [&] { return guard.X() > 47 && guard.CurrentActionStatus() == UnitActionStatus::Idle; };
  EXPECT_TRUE(RunUntil(stands, 60'000)) << guard.X();
  RunFor(3000);
  EXPECT_TRUE(stands()) << guard.X();
  zone().Flags().setFlag("gate", false);
  EXPECT_TRUE(RunUntil([&] { return IsNear(guard, {50, 10, 0}, 0.5f); }));
}

// There is room within the circle, but no way in. Whoever stands alone before a point is walked around.
TEST_F(GuardTest, PassesAWayPointWithinACircleOfFriends) {
  Point("a", {15, 20, 0}, {"b"});
  Point("b", {30, 20, 0});
  for (int32_t i = 0; i < 8; ++i) {
    // Eight friends on a circle of radius 2 stand about 1.53 apart, which is 4 times the sine of
    // 22.5 degrees.
    const float angle = static_cast<float>(i) * CMath::PI_F / 4;
    Add(kDummy, 1, {15 + 2 * std::cos(angle), 20 + 2 * std::sin(angle), 0});
  }
  Add(kDummy, 1, {28, 20, 0});
  InstanceGuard& guard = AddGuard({5, 20, 0});
  Step();
  guard.AttackTo(WayPoint("a"));
  EXPECT_TRUE(RunUntil([&] { return IsNear(guard, {30, 20, 0}, 0.5f); }, 60'000));
}

TEST_F(GuardTest, WaitsForAGateThatStandsCloseBeforeAWayPoint) {
  std::vector<std::string> rows(40, std::string(60, '.'));
  // The wall at x 30 is open in rows 19 and 20 only, and the gate stands in that opening.
  for (int32_t y = 0; y < 40; ++y) rows[y][30] = y == 19 || y == 20 ? '.' : '#';
  World = Voxel::TestWorlds::Draw(rows);
  Decoration("gate", {30.5f, 20, 0}, 1.3f).Blockable = true;
  Point("a", {33, 20, 0}, {"b"});
  Point("b", {10, 30, 0});
  InstanceGuard& guard = AddGuard({20, 20, 0});
  zone().Flags().setFlag("gate", true);
  Step();
  guard.AttackTo(WayPoint("a"));
  // These 60 s give the guard time to take a for passed. As b lies back on its own side, it would
  // then walk away from the gate instead of waiting.
  RunFor(60'000);
  zone().Flags().setFlag("gate", false);
  EXPECT_TRUE(RunUntil([&] { return IsNear(guard, {33, 20, 0}, 0.5f); }));
}

TEST_F(GuardTest, ANewOrderForgetsTheOldOneAndItsEnemies) {
  Point("a", {30, 10, 0}, {"b"});
  Point("b", {50, 10, 0});
  Unit(kGuard).GuardRangeLimit = 0;
  Unit(3).HealthPoint = 100'000;
  Unit(3).BaseSkillID = Unit(kDummy).BaseSkillID;
  InstanceUnit& vip = Add(3, 1, {10, 50, 0});
  InstanceUnit& archer = Add(3, 2, {40, 40, 0});
  const std::function<void(InstanceGuard&)> orders[] = {
      [&](InstanceGuard& guard) { guard.AttackTo(WayPoint("a")); },
      [&](InstanceGuard& guard) { guard.PatrolWith(WayPoint("a"), 100, 100); },
      [&](InstanceGuard& guard) { guard.GuardUnit(vip); },
  };
  const Vector3 ends[] = {{50, 10, 0}, {50, 10, 0}, {10, 50, 0}};
  for (size_t order = 0; order < std::size(orders); ++order) {
    SCOPED_TRACE(order);
    InstanceGuard& guard = AddGuard({20, 10, 0});
    const InstanceUnit& onTheWay = Add(kDummy, 2, {40, 12, 0});
    Step();
    // Each round starts with the escort order and a shot from the archer, so there is an old order
    // and an enemy to forget. The third round repeats the same order, which must forget the archer
    // just as well.
    orders[2](guard);
    RunFor(500);
    Hit(archer, guard, 1);
    RunFor(500);
    ASSERT_EQ(guard.TracingTarget(), &archer);
    orders[order](guard);
    EXPECT_TRUE(RunUntil([&] { return IsNear(guard, ends[order], 3); }));
    RunFor(3000);
    EXPECT_TRUE(IsNear(guard, ends[order], 3));
    // The enemy at x 40 is 2 off the road to b and dies in the first two rounds, but it is not on
    // the way to vip.
    EXPECT_EQ(onTheWay.IsDead(), order < 2);
    EXPECT_TRUE(Strikes(guard));
    guard.Kill();
  }
}

TEST_F(GuardTest, AnEscortCalledOffAnEnemyReturnsAndWatchesOn) {
  Unit(kGuard).GuardRangeLimit = 10;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  InstanceUnit& vip = Add(kDummy, 1, {12, 10, 0});
  Step();
  guard.GuardUnit(vip);
  RunFor(200);
  InstanceUnit& lure = Add(kDummy, 2, {16, 10, 0});
  lure.SetMoveSpeed(5.5f);
  lure.StartMoveTo({60, 10, 0});
  // Past x 20 it is more than 8 from vip, who has not moved, so it has truly left its charge and
  // has to come back by itself.
  ASSERT_TRUE(RunUntil([&] { return guard.X() > 20; }));
  EXPECT_TRUE(RunUntil([&] { return IsNear(guard, vip.Position(), 3); }));
  EXPECT_TRUE(Strikes(guard));
}

TEST_F(GuardTest, BetweenATowerAndItsDefenderItStrikesOne) {
  Unit(4, UnitType::TYPE_BUILDING);
  // In the first row the guard stands about 1.28 from the defender and 2.0 from the tower, both
  // less than its reach of 2.33. It is told to attack the defender but may hit either, so it is
  // enough that the sum of both falls below 200.
  const struct {
    float tower, guard, reach;
    Vector3 defender, pos;
  } wedges[] = {
      {1.14f, 0.76f, 2.33f, {31.7f, 30, 0}, {31.54f, 31.27f, 0}},
      {0.93f, 0.77f, 2.67f, {31.87f, 30, 0}, {30.8f, 31.05f, 0}},
      {0.67f, 0.75f, 2.78f, {31.48f, 30, 0}, {30.93f, 31.15f, 0}},
      {1.57f, 0.55f, 1.95f, {32.21f, 30, 0}, {31.68f, 31.12f, 0}},
      {1.76f, 0.73f, 1.97f, {32.81f, 30, 0}, {32.07f, 31.2f, 0}},
  };
  Unit(kGuard).GuardRange = 0;
  for (const auto& wedge : wedges) {
    SCOPED_TRACE(wedge.tower);
    Unit(4).BodySize = Unit(4).BodyHitSize = wedge.tower;
    Unit(kGuard).BodySize = wedge.guard;
    Skill(kBlow).AttackRange = wedge.reach;
    InstanceUnit& tower = Add(4, 2, {30, 30, 0});
    InstanceUnit& defender = Add(kDummy, 2, wedge.defender);
    InstanceGuard& guard = AddGuard(wedge.pos);
    Step();
    guard.FollowAndAttack(&defender, AttackReason::Look);
    RunFor(3000);
    EXPECT_LT(tower.CurrentHP() + defender.CurrentHP(), 200);
    // The records are shared between rounds, so all three units leave before the next sizes are
    // set.
    tower.RemoveFromParent();
    defender.RemoveFromParent();
    guard.RemoveFromParent();
    Step();
  }
}

TEST_F(GuardTest, ARootedOneStrikesWhomItReachesAndGoesHomeAfterwards) {
  Unit(kGuard).GuardRangeLimit = 10;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  Add(kDummy, 2, {34.5f, 10, 0});
  const InstanceUnit& near = Add(kDummy, 2, {28, 10, 0});
  RunFor(200);
  guard.SetMoveSpeed(0);
  guard.Transport({30, 10, 0});
  EXPECT_TRUE(RunUntil([&] { return near.IsDead(); }));
  // 30 is 20 away from its post, beyond the leash of 10, and 13 only 3 away, well within it; the
  // guard must walk home from both.
  for (const float x : {30.f, 13.f}) {
    guard.SetMoveSpeed(0);
    guard.Transport({x, 10, 0});
    RunFor(500);
    guard.SetMoveSpeed(6);
    EXPECT_TRUE(RunUntil([&] { return IsNear(guard, {10, 10, 0}, 1); })) << x;
  }
}

TEST_F(GuardTest, FightsWhereBodiesShutItOutOfItsLeash) {
  World = Voxel::TestWorlds::FromHeights(40, 20, [](int32_t x, int32_t y) { return x == 20 && y != 10 ? 20.f : 0.f; });
  Decoration("door", {20.5f, 10.5f, 0}, 1).Blockable = true;
  Unit(kGuard).GuardRange = 6;
  Unit(kGuard).GuardRangeLimit = 7;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  RunFor(200);
  // It lands 14 from its post with a leash of 7, and the door stands in the only gap of the wall.
  guard.Transport({24, 10, 0});
  RunFor(30'000);
  EXPECT_TRUE(Strikes(guard));
}

// In a crowd each step aside would alarm all neighbours of all enemies again.
TEST_F(GuardTest, SeesThoseWhomItCannotGetAtOnlyOnceUntilItsMindIsReset) {
  World = Voxel::TestWorlds::FromHeights(40, 20, [](int32_t x, int32_t) { return x == 12 ? 20.f : 0.f; });
  Skill(kBlow).AttackRange = 1;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  Add(kDummy, 2, {14, 10, 0});
  ASSERT_TRUE(RunUntil([&] { return guard.TracingTarget(); }));
  RunFor(10'000);
  ASSERT_FALSE(guard.TracingTarget());
  int32_t seen = 0;
  guard.OnEnemyAdded.Subscribe([&](InstanceGuard&, InstanceUnit&) { return ++seen > 0; });
  // The guard has let go of the enemy behind the wall, so looking around again must not report it
  // as new. Only after ResetAI may it be seen once more.
  for (int32_t i = 0; i < 5; ++i) {
    guard.DoSomething();
    RunFor(1500);
  }
  EXPECT_EQ(seen, 0);
  guard.ResetAI();
  RunFor(1500);
  EXPECT_GT(seen, 0);
}

TEST_F(GuardTest, GoesThroughAllWhomItHatesAndThenHome) {
  Unit(kGuard).GuardRange = 0;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  RunFor(200);
  for (const Vector3& lastAt : {Vector3(20, 12, 0), {10, 60, 0}}) {
    guard.SetMoveSpeed(0);
    guard.Transport({20, 10, 0});
    InstanceUnit* enemy = nullptr;
    int32_t hate = 100;
    // The hits weigh 100, 99, 98 and 97, so the last enemy comes after two that a rooted guard
    // cannot reach. Only in the first round is the last one near, 2 away. Both rounds add up to
    // 788, less than the guard's 1000.
    for (const Vector3& place : {Vector3(22, 10, 0), {10, 40, 0}, {10, 50, 0}, lastAt}) {
      enemy = &Add(kDummy, 2, place);
      Hit(*enemy, guard, hate--);
    }
    RunFor(10'000);
    EXPECT_EQ(enemy->IsDead(), lastAt.X == 20);
    guard.SetMoveSpeed(6);
    EXPECT_TRUE(RunUntil([&] { return IsNear(guard, {10, 10, 0}, 1); })) << lastAt.Y;
  }
}

TEST_F(GuardTest, TurnsToTheNextWhereNoWayLeadsToWhomItHatesMost) {
  World = Voxel::TestWorlds::FromHeights(40, 40, [](int32_t x, int32_t) { return x == 20 ? 20.f : 0.f; });
  Skill(kBlow).AttackRange = 1;
  Unit(kGuard).GuardRange = 0;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  InstanceUnit& enemy = Add(kDummy, 2, {10, 20, 0});
  InstanceUnit& beyond = Add(kDummy, 2, {30, 10, 0});
  // beyond is hit for 50 against 1 but stands behind an unbroken wall, so the guard must kill
  // enemy first. Once beyond is moved to open ground it must be hunted too, without a new hit.
  Hit(beyond, guard, 50);
  Hit(enemy, guard, 1);
  EXPECT_TRUE(RunUntil([&] { return enemy.IsDead(); }));
  beyond.Transport({10, 20, 0});
  EXPECT_TRUE(RunUntil([&] { return beyond.IsDead(); }));
}

TEST_F(GuardTest, LeavesAnEnemyOnAnIslandAloneAndGoesOn) {
  // The blanks form a ring around an island of three by two cells, so islander can be traced but
  // not walked to. The road along y 1.5 passes 3 from it, outside a reach of 1.
  World = Voxel::TestWorlds::Draw({"................................", "................................",
                                   "................................", "........       .................",
                                   "........  ...  .................", "........  ...  .................",
                                   "........       .................", "................................"});
  Skill(kBlow).AttackRange = 1;
  Point("a", {25.5f, 1.5f, 0});
  InstanceGuard& guard = AddGuard({2.5f, 1.5f, 0});
  InstanceUnit& islander = Add(kDummy, 2, {11.5f, 4.5f, 0});
  Step();
  guard.AttackTo(WayPoint("a"));
  EXPECT_TRUE(RunUntil([&] { return guard.TracingTarget() == &islander; }));
  EXPECT_TRUE(RunUntil([&] { return IsNear(guard, {25.5f, 1.5f, 0}, 1); }));
  guard.SetOrginPosition(Vector3(11.5f, 1.5f, 0));
  guard.DoSomething();
  RunFor(10'000);
  EXPECT_TRUE(Strikes(guard));

  // On the near ground the order is taken at once, back on the island it is dropped, and then the
  // same order has to work again: giving up must not last.
  islander.Transport({16.5f, 1.5f, 0});
  static_cast<IZoneNPC&>(guard).FollowAndAttack(Hold(islander), AttackReason::Tracing);
  EXPECT_EQ(guard.TracingTarget(), &islander);
  islander.Transport({11.5f, 4.5f, 0});
  EXPECT_TRUE(RunUntil([&] { return guard.TracingTarget() != &islander; }));
  islander.Transport({16.5f, 1.5f, 0});
  static_cast<IZoneNPC&>(guard).FollowAndAttack(Hold(islander), AttackReason::Tracing);
  EXPECT_EQ(guard.TracingTarget(), &islander);
}

TEST_F(GuardTest, FightsWhoComesUpToItBeforeAClosedDoor) {
  World = Voxel::TestWorlds::FromHeights(40, 20, [](int32_t x, int32_t y) { return x == 30 && y != 10 ? 20.f : 0.f; });
  Skill(kBlow).AttackRange = 1;
  Decoration("door", {30.5f, 10.5f, 0}, 1).Blockable = true;
  AddGuard({27.5f, 10.5f, 0});
  Add(kDummy, 2, {32.4f, 10.5f, 0});
  // For 3 s the guard has only the enemy beyond the door. The newcomer on its own side, about 3.5
  // away, must not be passed over for that one.
  RunFor(3000);
  const InstanceUnit& enemy = Add(kDummy, 2, {27, 7, 0});
  EXPECT_TRUE(RunUntil([&] { return enemy.IsDead(); }, 60'000));
}

TEST_F(GuardTest, RemembersWhileItIsRootedWhomItHates) {
  Unit(kGuard).GuardRange = 0;
  InstanceGuard& guard = AddGuard({10, 10, 0});
  InstanceUnit& archer = Add(kDummy, 2, {25, 10, 0});
  RunFor(200);
  Hit(archer, guard, 1);
  RunFor(500);
  // The archer stands 15 from the post, and 2 s of being unable to move towards it must not wipe
  // it from the hate.
  guard.SetMoveSpeed(0);
  RunFor(2000);
  guard.SetMoveSpeed(6);
  EXPECT_TRUE(RunUntil([&] { return archer.IsDead(); }));
}

TEST_F(GuardTest, StandsWhileAPatrolHolds) {
  Point("a", {40, 10, 0});
  InstanceGuard& guard = AddGuard({10, 10, 0});
  Step();
  guard.PatrolWith(WayPoint("a"), 1000, 1000);
  // The hold is 1000 ms, so the guard still rests at 500 and walks at 1500.
  RunFor(500);
  EXPECT_EQ(guard.CurrentActionStatus(), UnitActionStatus::Idle);
  RunFor(1000);
  EXPECT_EQ(guard.CurrentActionStatus(), UnitActionStatus::Move);
}

TEST_F(GuardTest, GivesWayOnlyToItsOwnForceAndNotWhileItIsRooted) {
  // Without a base skill the guard has no blow for the mover of force 2, so a fight does not blur
  // what is watched.
  Unit(kGuard).BaseSkillID = nullptr;
  const struct {
    uint8_t force;
    bool rooted, givesWay;
  } cases[] = {{1, false, true}, {2, false, false}, {1, true, false}};
  float y = 0;
  for (const auto& [force, rooted, givesWay] : cases) {
    y += 10;
    InstanceGuard& guard = AddGuard({12, y, 0});
    InstanceUnit& mover = Add(kDummy, force, {10, y, 0});
    bool gaveWay = false;
    // Notes the state at the moment it begins, since it may be over again before the 500 ms are.
    const Subscription watch = guard.OnStateChanged.Listen(
        [&](InstanceUnit&, State*, State& now) { gaveWay |= now.ClassName() == "StateMoveAway"; });
    RunFor(200);
    if (rooted) guard.SetMoveSpeed(0);
    mover.StartMoveTo({20, y, 0});
    RunFor(500);
    EXPECT_EQ(gaveWay, givesWay) << y;
  }
}

TEST_F(GuardTest, ASummonDiesWithItsTimeOrItsSummoner) {
  Unit(3, UnitType::TYPE_SUMMON).LifeTimeMS = 0;
  Unit(4, UnitType::TYPE_SUMMON).LifeTimeMS = 60'000;
  InstanceUnit& summoner = Add(kDummy, 1, {10, 10, 0});
  const InstanceUnit& brief = Add(3, 1, {20, 10, 0});
  // The life of 0 ends at the first step. The life of 60 s is still running when the summoner
  // dies, so that second death is due to him.
  const auto bound = Hold(zone().Summons().summonUnit(summoner, zone().Templates()->GetUnit(4), "", 1, {15, 10, 0}, 0));
  Step();
  EXPECT_TRUE(brief.IsDead());
  EXPECT_FALSE(bound->IsDead());
  summoner.Kill();
  Step();
  EXPECT_TRUE(bound->IsDead());
}

TEST_F(GuardTest, ASummonStandsBesideASummonerWhoFacesAWallOrAHole) {
  // Facing 0 looks along the rows to column 4, which the middle rows do not draw, and facing PI
  // looks at the wall in column 0. Z 0 below also rules out the top of that wall.
  World = Voxel::TestWorlds::Draw({".....", "#...", "#...", "#...", "#...", "....."});
  Unit(3, UnitType::TYPE_SUMMON).LifeTimeMS = 60'000;
  InstanceUnit& summoner = Add(kDummy, 1, {2.5f, 3.5f, 0});
  for (const float facing : {0.f, CMath::PI_F}) {
    summoner.FaceTo(facing);
    Zone::SummonUnit summon(3);
    summon.Count = 5;
    zone().Summons().unitSummonUnit(summoner, summon);
  }
  for (const InstanceUnit* unit : zone().Objects().AllUnits()) {
    EXPECT_FALSE(zone().Terrain().IsHole(unit->Position()));
    EXPECT_EQ(unit->Z(), 0);
  }
}

TEST_F(GuardTest, SummonsStandBesideASummonerWhoFacesASteepSlope) {
  World = Voxel::TestWorlds::FromHeights(20, 8, [](int32_t x, int32_t) { return 0.9f * static_cast<float>(x); });
  Unit(3, UnitType::TYPE_SUMMON).LifeTimeMS = 60'000;
  InstanceUnit& summoner = Add(kDummy, 1, {5.5f, 4.5f, 5});
  Zone::SummonUnit summon(3);
  summon.Count = 5;
  zone().Summons().unitSummonUnit(summoner, summon);
  for (const InstanceUnit* unit : zone().Objects().AllUnits()) {
    // Each summon must stand more than 0.5 up the slope from the summoner, so none may end up on
    // his own spot.
    EXPECT_TRUE(unit == &summoner || unit->X() > summoner.X() + 0.5f) << unit->X();
  }
}

TEST_F(GuardTest, ANeutralIsOverlookedAndStrikesBackAtTheLastToHitIt) {
  Unit(3, UnitType::TYPE_NEUTRALITY).BaseSkillID = Unit(kGuard).BaseSkillID;
  auto& neutral = dynamic_cast<InstanceNature&>(Add(3, 3, {10, 10, 0}));
  const InstanceGuard& guard = AddGuard({13, 10, 0});
  InstanceUnit& first = Add(kDummy, 1, {10, 13, 0});
  InstanceUnit& second = Add(kDummy, 1, {10, 7, 0});
  RunFor(1200);
  EXPECT_FALSE(guard.TracingTarget());
  EXPECT_FALSE(neutral.TracingTarget());

  Hit(first, neutral, 20);
  // first hurt it by 20 and second only by 1, but a neutral goes by who hit last, whereas a guard
  // goes by who hurt it most.
  Hit(second, neutral, 1);
  EXPECT_EQ(neutral.TracingTarget(), &second);
  EXPECT_TRUE(RunUntil([&] { return second.CurrentHP() < 100; }));
}

TEST_F(GuardTest, ANeutralOneLetsGoOfWhomItCannotGetAt) {
  World = Voxel::TestWorlds::FromHeights(40, 20, [](int32_t x, int32_t) { return x == 12 ? 20.f : 0.f; });
  Skill(kBlow).AttackRange = 1;
  Unit(3, UnitType::TYPE_NEUTRALITY).BaseSkillID = Unit(kGuard).BaseSkillID;
  InstanceUnit& neutral = Add(3, 3, {10, 10, 0});
  InstanceUnit& near = Add(kDummy, 1, {5, 10, 0});
  Step();
  Hit(near, neutral, 1);
  // The last and hardest hit comes from behind the wall, so near is struck only if the neutral
  // gives that attacker up.
  Hit(Add(kDummy, 1, {16, 10, 0}), neutral, 20);
  EXPECT_TRUE(RunUntil([&] { return near.CurrentHP() < 100; }));
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
