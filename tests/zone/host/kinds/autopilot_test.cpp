/*
 * Plays a hero who fights and gathers by himself, and checks that no skill, item or enemy that he
 * cannot use or reach makes him stand idle. A test shapes the shared records, sets foes of force 2
 * and items around, and calls Place, which makes the hero and sends the action that starts his
 * guard mode. Then the zone runs until the foe is hurt or dead, the item is taken or the hero has
 * arrived.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/host/objects/instance_item.h"

namespace QuarnCore::Game3D::Host {
namespace {

// A hero in guard mode.
class AutopilotTest : public ZoneTest {
 protected:
  static constexpr int32_t kHero = 1, kFoe = 2, kBlow = 10;

  AutopilotTest() {
    Unit(kHero, UnitType::TYPE_PLAYER).BaseSkillID = MeleeSkill(kBlow, 50);
    Unit(kFoe);
    Item(1).Pickable = true;
    Item(1).PickTimeMS = 100;
    // Items must not vanish with time, since the tests read Enable as not yet taken.
    Item(1).NoLifeTime = true;
    Item(1).GotOnUse = false;
  }
  void Place(const Vector3& pos) {
    hero = &AddPlayer(kHero, 1, pos);
    Send(*hero, New<Zone::UnitGuardAction>(0u, true));
    RunFor(150);
  }

  InstancePlayer* hero = nullptr;
};

TEST_F(AutopilotTest, FightsOnWhileARequestedSkillCoolsDown) {
  Unit(kHero).Skills->Add(MeleeSkill(11, 1));
  Skill(11).CoolDownMS = 60'000;
  Unit(kFoe).HealthPoint = 1000;
  for (const int32_t id : {kBlow, 11}) (*Skill(id).ActionQueue)[0]->IsCancelableBySkill = false;
  const InstanceUnit& foe = Add(kFoe, 2, {12, 10, 0});
  Place({10, 10, 0});
  for (int32_t tap = 0; tap < 20; ++tap) {
    Send(*hero, New<Zone::UnitLaunchSkillRequest>(0u, 11, false, 0u, std::nullopt));
    Step();
  }
  // The requested skill cools down for 60 s, so it can strike once at most in the 5 s that follow.
  // A loss of more than 100 needs the base skill to go on.
  const int32_t before = foe.CurrentHP();
  RunFor(5000);
  EXPECT_LT(foe.CurrentHP(), before - 100);
}

TEST_F(AutopilotTest, TakesLootThatIsSmallerThanItselfOrHangsInTheAir) {
  Item(1).BodySize = 0.2f;
  Unit(kHero).BodySize = 1;
  const InstanceItem& item = AddItem(1, 1, {11.8f, 10, 0});
  const InstanceItem& hanging = AddItem(1, 1, {20, 10, 1.5f});
  Place({10, 10, 0});
  EXPECT_TRUE(RunUntil([&] { return !item.Enable() && !hanging.Enable(); }));
}

TEST_F(AutopilotTest, FightsAlthoughItsBagIsFull) {
  for (const bool goesOn : {false, true}) {
    Item(1).ContinuousPick = goesOn;
    Unit(kHero).InventorySize = 0;
    const InstanceItem& item = AddItem(1, 1, {11, 10, 0});
    const InstanceUnit& foe = Add(kFoe, 2, {13, 10, 0});
    // The second round keeps the first hero, who still stands beside an item that he has no room
    // for.
    if (!hero) Place({10, 10, 0});
    EXPECT_TRUE(RunUntil([&] { return foe.IsDead(); })) << goesOn;
    EXPECT_TRUE(item.Enable());
  }
}

TEST_F(AutopilotTest, FightsAlthoughOnlyItsPlayerHelpsAllies) {
  Unit(kHero).Skills->Add(MeleeSkill(11, 1));
  (*Unit(kHero).Skills)[0]->AutoLaunch = false;
  Skill(11).ExpectTarget = CastTarget::AlliesIncludeSelf;
  Place({10, 10, 0});
  // Alone for 2 s, the hero has time to get stuck on a skill that may not start by itself,
  // although he would be a valid target for it.
  RunFor(2000);
  const InstanceUnit& foe = Add(kFoe, 2, {12, 10, 0});
  EXPECT_TRUE(RunUntil([&] { return foe.IsDead(); }));
}

TEST_F(AutopilotTest, FightsWhomItReachesWhenItCannotMove) {
  Unit(kHero).MoveSpeedSEC = 0;
  // The item 3 away cannot be walked to and must not keep him from the foe 2 away.
  AddItem(1, 1, {13, 10, 0});
  const InstanceUnit& foe = Add(kFoe, 2, {12, 10, 0});
  Place({10, 10, 0});
  EXPECT_TRUE(RunUntil([&] { return foe.IsDead(); }));
}

TEST_F(AutopilotTest, TurnsToWhomItReachesWhenItIsRootedOnItsWayToAnother) {
  Unit(kHero).MoveSpeedSEC = 3;
  Unit(kFoe).HealthPoint = 1000;
  const InstanceUnit& far = Add(kFoe, 2, {22, 10, 0});
  Place({10, 10, 0});
  // In 1.65 s at speed 3 he gets about 5 closer at most, so the far foe is still some 7 away when
  // he is rooted.
  RunFor(1500);
  hero->SetMoveSpeed(0);
  const InstanceUnit& near = Add(kFoe, 2, hero->Position() + Vector3(0, 1.5f, 0));
  EXPECT_TRUE(RunUntil([&] { return near.CurrentHP() < 1000; }));
  EXPECT_EQ(far.CurrentHP(), 1000);
}

TEST_F(AutopilotTest, GoesOnWhereItWasSentWhenItCanMoveAgain) {
  for (const bool attack : {false, true}) {
    Place({10, 10, 0});
    Send(*hero, New<Zone::UnitAttackToAction>(0u, 30.f, 10.f, 0.f, attack));
    RunFor(500);
    hero->SetMoveSpeed(0);
    const InstanceUnit& foe = Add(kFoe, 2, hero->Position() + Vector3(0, 1.5f, 0));
    EXPECT_TRUE(RunUntil([&] { return foe.IsDead(); })) << attack;
    hero->SetMoveSpeed(6);
    EXPECT_TRUE(RunUntil([&] { return hero->X() > 29; })) << attack;
    // Place overwrites the pointer, so the old hero leaves the zone before the next round makes
    // another.
    hero->RemoveFromParent();
  }
}

TEST_F(AutopilotTest, GetsPastAnEnemyToWhomThereIsNoWay) {
  World = Voxel::DrawnWorlds::Draw({
      "..........................................",
      "..........................................",
      "..........................................",
      "..........................................",
      "................#####.....................",
      "................#...#.....................",
      "................#...#.....................",
      "................#...#.....................",
      "................#####.....................",
  });
  // The road along y 2.5 passes the walled-in foe at a distance of 4. The blow reaches only 1,
  // while skill 11 reaches 8 but is meant for allies, so its longer reach must not hold the hero
  // there.
  Unit(kHero).MoveSpeedSEC = 3;
  Skill(kBlow).AttackRange = 1;
  Unit(kHero).Skills->Add(MeleeSkill(11, 1));
  Skill(11).ExpectTarget = CastTarget::AlliesIncludeSelf;
  Skill(11).AttackRange = 8;
  Add(kFoe, 2, {18.5f, 6.5f, 0});
  Place({2.5f, 2.5f, 0});
  Send(*hero, New<Zone::UnitAttackToAction>(0u, 39.5f, 2.5f, 0.f, true));
  EXPECT_TRUE(RunUntil([&] { return hero->X() > 39; }, 120'000));
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
