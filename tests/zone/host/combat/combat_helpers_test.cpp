/*
 * Checks three combat helpers on small hand-placed scenes: which units an attack shape finds, what
 * an attack's weight lets through, and how lists of hated units order and drop their members. Each
 * test places its own units, steps the zone and then calls the helper directly, without launching
 * a skill.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/records/attack_prop.h"
#include "zone/host/combat/attack_range_helper.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/combat/hate_system.h"

namespace QuarnCore::Game3D::Host {
namespace {

class CombatHelpersTest : public ZoneTest {
 protected:
  CombatHelpersTest() { Unit(1); }
};

TEST_F(CombatHelpersTest, EachShapeTakesItsOwnUnits) {
  InstanceUnit& attacker = Add(1, 1, {40, 40, 0});
  // In the middle, two ahead, behind, beside, and a friend ahead.
  const std::pair<const char*, Vector3> enemies[] = {
      {"m", {20.1f, 20, 0}}, {"a", {22, 20, 0}}, {"A", {25.5f, 20, 0}}, {"b", {16, 20, 0}}, {"s", {20, 24.8f, 0}}};
  for (const auto& [name, pos] : enemies) Add(1, 2, pos, name);
  Add(1, 1, {23.5f, 20, 0}, "f");
  Step();

  using enum Data::AttackShape;
  // Names are sorted by character, so the capital A stands before the small letters. Circle shows
  // what wide does: at 2 it finds b and s, 4 and 4.8 away, and at 5 it reaches inwards to a and m
  // as well.
  const struct {
    Data::AttackShape shape;
    float wide;
    const char* hit;
  } cases[] = {{Round, 1, "abms"},       {Fan, 1, "am"},        {Circle, 2, "bs"},          {Circle, 5, "abms"},
               {Strip, 2, "abm"},        {StripRay, 2, "Aam"},  {StripRayTouchEnd, 2, "m"}, {RectStrip, 2, "am"},
               {RectStripRay, 2, "Aam"}, {WideStrip, 5, "ams"}, {LineToTarget, 1, ""},      {Single, 1, ""}};
  for (const auto& [shape, wide, hit] : cases) {
    AttackRangeHelper range(attacker);
    range.Shape = shape, range.StripWide = wide, range.BodySize = 4.9f, range.Distance = 6, range.FanAngle = 1,
    range.Height = 1;
    UnitList found;
    range.GetShapeAttackable(found, AttackReason::Attack, nullptr, {20, 20, 0});
    std::string names;
    for (const InstanceUnit* unit : found) names += *unit->Name();
    std::ranges::sort(names);
    EXPECT_EQ(names, hit) << "shape " << static_cast<int>(shape);
  }
}

TEST_F(CombatHelpersTest, OnlyAHeavyEnoughAttackStaggers) {
  Unit(1).BaseSkillID = MeleeSkill(7, 1);
  Unit(1).Weight = 5;
  InstanceUnit& unit = Add(1, 1, {10, 10, 0});
  Step();
  const auto attack = Attack(1);
  attack->MaskDamage = attack->MaskHitFly = true;
  attack->CrushPercent = 100;
  // Weight 4 is below the unit's 5 and costs the attack its damage and fly, but neither the hit
  // nor the crush; 5 equals it and is enough.
  for (const int32_t weight : {4, 5}) {
    attack->Weight = weight;
    AttackSource source(*unit.Skills().GetSkillState(7), attack);
    source.Begin(unit);
    EXPECT_TRUE(source.OutHitted && source.OutIsCrush);
    EXPECT_EQ(source.OutIsDamage, weight == 5);
    EXPECT_EQ(source.OutHasFly, weight == 5);
    EXPECT_FALSE(source.GenAttackSource(attack).OutHitted);
  }
}

TEST_F(CombatHelpersTest, ThreatIsSortedTrimmedAndRidOfTheGone) {
  InstanceUnit &owner = Add(1, 1, {10, 10, 0}), &a = Add(1, 2, {12, 10, 0}), &b = Add(1, 2, {14, 10, 0}),
               &c = Add(1, 2, {16, 10, 0});
  Step();
  HateSystem hate(owner, 2, 500);
  hate.Add(a, AttackReason::Look, -5);
  hate.Add(b, AttackReason::Look, 1);
  hate.Add(c, AttackReason::Attack, INT32_MAX);
  // Hate stops at INT32_MAX, so 9 more leave it there instead of wrapping below zero.
  EXPECT_EQ(hate.Add(c, AttackReason::Attack, 9)->HateValue, INT32_MAX);
  EXPECT_EQ(hate.GetHated(), &c);
  // Three are in a list built with 2, and a is the lowest with -5, so it has to go.
  hate.Update();
  EXPECT_FALSE(hate.Contains(a));
  c.Kill();
  EXPECT_EQ(hate.GetHated(), &b);
  EXPECT_EQ(hate.Count(), 1);

  // Distance beats hate here: a is 2 away with 0, b is 4 away with 100.
  SimpleDistanceHateSystem nearest(owner);
  nearest.Add(b, AttackReason::Attack, 100);
  nearest.Add(a, AttackReason::Look, 0);
  EXPECT_EQ(nearest.GetHated(), &a);
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
