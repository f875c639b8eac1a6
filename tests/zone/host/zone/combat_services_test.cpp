/*
 * Checks whom a blow may strike and in which directions a launch sends its spells. Both tests call
 * the zone's services directly; the first reads the returned count and the list, the second the
 * events posted after a Step.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/host/combat/attack_source.h"

namespace QuarnCore::Game3D::Host {

namespace {

using CombatServicesTest = ZoneTest;

TEST_F(CombatServicesTest, OnlyLiveVisibleEnemiesAreAttackedAndStayInTheList) {
  Unit(1).BaseSkillID = MeleeSkill(1, 10);
  InstanceUnit& attacker = Add(1, 1, {5, 5, 0});
  UnitList list{&attacker, &Add(1, 1, {7, 5, 0})};
  for (const float y : {7, 9, 11, 13}) list.Add(&Add(1, 2, {7, y, 0}));
  Step();
  // Places 0 and 1 hold the attacker and an ally, and 2 to 5 the enemies, which become one
  // invincible, one invisible, one dead and one plain.
  list[2]->TimeLines().SetInvincibleTimeMS(100);
  list[3]->TimeLines().SetInvisibleTimeMS(100);
  list[4]->Kill();
  // Taken before the attack, which changes the list and moves this unit to the front.
  InstanceUnit* const plain = list[5];

  AttackSource blow(*attacker.Skills().DefaultSkillState(), Attack(10));
  EXPECT_EQ(zone().Combat().unitAttack(attacker, blow, list, CastTarget::Enemy), 1);
  EXPECT_EQ(list[0], plain);
  EXPECT_EQ(plain->CurrentHP(), 90);
}

// A fan of three over an angle of pi/2 has steps of (pi/2) / 2 = pi/4 around direction 0, and a
// fan of one goes straight ahead. A percentage of 0 launches nothing.
TEST_F(CombatServicesTest, APatternSpreadsItsSpells) {
  using enum Zone::LaunchSpell::PosType;
  constexpr float kPi = CMath::PI_F;
  const struct {
    Zone::LaunchSpell::PosType type;
    int32_t count;
    float percent;
    std::vector<float> directions;
  } rows[] = {{POS_TYPE_CYCLE, 4, 100, {0, kPi / 2, kPi, 3 * kPi / 2}},
              {POS_TYPE_FAN, 3, 100, {-kPi / 4, 0, kPi / 4}},
              {POS_TYPE_FAN, 1, 100, {0}},
              {POS_TYPE_CYCLE, 4, 0, {}}};
  Unit(1);
  Spell(1);
  InstanceUnit& launcher = Add(1, 1, {30, 30, 0});
  for (const auto& row : rows) {
    const auto launch = Launch(1);
    launch->PType = row.type;
    launch->Count = row.count;
    launch->Angle = kPi / 2;
    launch->LaunchPercent = row.percent;
    Events.clear();
    zone().Spells().unitLaunchSpell(launcher, launch, 0, {launcher.Position()});
    Step();
    const auto added = Posted<Zone::AddSpellEvent>();
    ASSERT_EQ(added.size(), row.directions.size());
    for (size_t i = 0; i < added.size(); ++i) EXPECT_NEAR(added[i]->direction, row.directions[i], 1e-5);
  }
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
