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
  ZoneWayPoint* WayPoint(const std::string& name) { return zone().Flags().getFlagAs<ZoneWayPoint>(name); }
};

TEST_F(GuardTest, MayNotSeeFartherThanItsLeash) {
  Unit(kGuard).GuardRange = Unit(kGuard).GuardRangeLimit = 8;
  AddGuard({10, 10, 0});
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
  lure.StartMoveTo({50, 10, 0});
  const auto goesHome = [&] { return guard.States().CurrentState()->ClassName() == "StateBackToPosition"; };
  ASSERT_TRUE(RunUntil(goesHome));
  EXPECT_EQ(guard.Hate().Count(), 0);
  EXPECT_FALSE(guard.StartMoveTo({40, 40, 0}));
  ASSERT_TRUE(RunUntil([&] { return !goesHome(); }));
  EXPECT_TRUE(IsNear(guard, {10, 10, 0}, 0.5f));
}

TEST_F(GuardTest, TakesUpItsPathAfterAFightAndStaysAtItsEnd) {
  Point("a", {20, 10, 0}, {"b"});
  Point("b", {50, 10, 0});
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

TEST_F(GuardTest, StandsWhileAPatrolHolds) {
  Point("a", {40, 10, 0});
  InstanceGuard& guard = AddGuard({10, 10, 0});
  Step();
  guard.PatrolWith(WayPoint("a"), 1000, 1000);
  RunFor(500);
  EXPECT_EQ(guard.CurrentActionStatus(), UnitActionStatus::Idle);
  RunFor(1000);
  EXPECT_EQ(guard.CurrentActionStatus(), UnitActionStatus::Move);
}

TEST_F(GuardTest, GivesWayOnlyToItsOwnForce) {
  Unit(kGuard).BaseSkillID = nullptr;
  for (const uint8_t force : {1, 2}) {
    const float y = 10.f * force;
    InstanceGuard& guard = AddGuard({12, y, 0});
    InstanceUnit& mover = Add(kDummy, force, {10, y, 0});
    bool gaveWay = false;
    const Subscription watch = guard.OnStateChanged.Listen(
        [&](InstanceUnit&, State*, State& now) { gaveWay |= now.ClassName() == "StateMoveAway"; });
    RunFor(200);
    mover.StartMoveTo({20, y, 0});
    RunFor(500);
    EXPECT_EQ(gaveWay, force == 1);
  }
}

TEST_F(GuardTest, ASummonDiesWithItsTimeOrItsSummoner) {
  Unit(3, UnitType::TYPE_SUMMON).LifeTimeMS = 0;
  Unit(4, UnitType::TYPE_SUMMON).LifeTimeMS = 60'000;
  InstanceUnit& summoner = Add(kDummy, 1, {10, 10, 0});
  const InstanceUnit& brief = Add(3, 1, {20, 10, 0});
  const auto bound = Hold(zone().Summons().summonUnit(summoner, zone().Templates()->GetUnit(4), "", 1, {15, 10, 0}, 0));
  Step();
  EXPECT_TRUE(brief.IsDead());
  EXPECT_FALSE(bound->IsDead());
  summoner.Kill();
  Step();
  EXPECT_TRUE(bound->IsDead());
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
  Hit(second, neutral, 1);
  EXPECT_EQ(neutral.TracingTarget(), &second);
  EXPECT_TRUE(RunUntil([&] { return second.CurrentHP() < 100; }));
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
