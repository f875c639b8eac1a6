/*
 * Checks how spells move, grow, strike, chain and end. The fixture gives a caster, enemies and one
 * launch that points at spell template 1; a test shapes the template and the launch, places
 * enemies, casts and then steps the zone by known times. Damage is read as the health lost from
 * 1000, so the numbers tell which strikes landed and how many. The later tests let strikes launch
 * further spells, where the level of the chain has to bring the whole to an end.
 */
#include <map>

#include "core/in_force.h"
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/events/skill_events.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/data/records/attack_prop.h"
#include "zone/host/combat/formula.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/spells/instance_spell.h"

namespace QuarnCore::Game3D::Host {
namespace {

using enum SpellTemplate::MotionType;

// A caster of force 1 at (10, 10) that faces +x, and enemies that do nothing.
class SpellTest : public ZoneTest {
 protected:
  // Caster and enemies share this template, and Lost counts from the same 1000, so the two numbers
  // have to agree.
  SpellTest() { Unit(1).HealthPoint = 1000; }

  // The caster is made at the first call, which also steps the zone once; later calls return the
  // same unit.
  InstanceUnit& Caster() { return *(caster_ = caster_ ? caster_ : &Ready(1, 10, 10)); }
  InstanceUnit& Enemy(float x, float y = 10) { return Ready(2, x, y); }
  static int32_t Lost(const InstanceUnit& unit) { return 1000 - unit.CurrentHP(); }

  SpellTemplate& Kind(SpellTemplate::MotionType motion, int32_t id = 1) {
    SpellTemplate& spell = Spell(id);
    spell.MType = motion;
    spell.BodyHeight = 4;
    spell.LifeTimeMS = 5000;
    return spell;
  }
  static Ref<SpellTemplate::KeyFrame> Hit(int32_t damage, int32_t frameMS = 0) {
    auto frame = New<SpellTemplate::KeyFrame>();
    frame->FrameMS = frameMS;
    frame->Attack = Attack(damage);
    return frame;
  }
  // The spell is held only by the result.
  Ref<InstanceSpell> Cast(const InstanceUnit* target = nullptr, std::optional<Vector3> point = std::nullopt) {
    // Starts the spell from the position that is passed along, not from the body of the caster, so
    // the tests can reckon from (10, 10).
    launch->FromUnitBody = false;
    zone().Spells().unitLaunchSpell(Caster(), launch, 0, {Caster().Position(), target ? target->ID() : 0, point});
    InstanceSpell* last = nullptr;
    // Earlier spells may still be alive, so the one with the highest ID is taken as the one just
    // launched.
    for (InstanceSpell* spell : zone().Objects().AllSpells()) last = !last || spell->ID() > last->ID() ? spell : last;
    return Hold(last);
  }

  // The reference is constant but the launch behind it is not: tests change its radius, height or
  // chain level before they cast.
  const Ref<Zone::LaunchSpell> launch = Launch(1);

 private:
  InstanceUnit& Ready(uint8_t force, float x, float y) {
    InstanceUnit& unit = Add(1, force, {x, y, 0});
    // Time passes for everything already in the zone whenever a unit is added, so enemies are
    // placed before the cast that is to be timed.
    Step();
    return unit;
  }

  InstanceUnit* caster_ = nullptr;
};

TEST_F(SpellTest, FliesStraightGathersSpeedAndEndsInTheStepThatSeesItsLifeOver) {
  SpellTemplate& info = Kind(Straight);
  info.LifeTimeMS = 1000, info.MSpeedAdd = 10, info.MSpeed_MAX = 12, info.RotateSpeedSEC = 5;
  const auto spell = Cast();
  Step(100);
  // The spell moves first and gathers speed afterwards: 0.9 in 100 ms is a speed of 9, and an
  // increase of 10 a second then makes it 10.
  EXPECT_FLOAT_EQ(spell->X(), 10.9f);
  EXPECT_FLOAT_EQ(spell->GenSyncSpellInfo()->CurSpeed, 10);
  EXPECT_TRUE(spell->GenSyncSpellInfo()->HasSpeed());
  RunFor(900, 100);
  EXPECT_EQ(spell->Motion().Speed(), 12);
  EXPECT_EQ(spell->Y(), 10) << "its spin must not bend its course";
  // At exactly 1000 ms, its whole life, the spell is still there. The step after that ends it.
  EXPECT_TRUE(spell->Enable());
  Step(100);
  EXPECT_FALSE(spell->Enable());
}

TEST_F(SpellTest, APiercingSpellSweepsItsPathAndStrikesEachUnitOnce) {
  SpellTemplate& info = Kind(Straight);
  // At 80 a second the spell covers the 4 to the second enemy in 50 ms, so enemies can lie between
  // two of its positions. Checking just the places where it stops could miss them.
  info.MSpeedSEC = 80, info.HitIntervalKeyFrame = Hit(7);
  InstanceUnit &passed = Enemy(12), &met_twice = Enemy(14), &aside = Enemy(14, 13);
  Cast();
  RunFor(300);
  EXPECT_EQ(std::vector({Lost(passed), Lost(met_twice), Lost(aside), Lost(Caster())}), std::vector({7, 7, 0, 0}));
}

TEST_F(SpellTest, HitsAreLimitedByFrameAndInAll) {
  SpellTemplate& info = Kind(Immovability);
  info.BodySize = 12, info.HitIntervalMS = 120, info.HitIntervalKeyFrame = Hit(1);
  info.MaxAffectUnit = 2, info.MaxHitCount = 3;
  std::vector<InstanceUnit*> enemies;
  for (const float x : {12, 14, 16, 18, 20}) enemies.push_back(&Enemy(x));
  const auto total = [&] {
    int32_t sum = 0;
    for (const InstanceUnit* enemy : enemies) sum += Lost(*enemy);
    return sum;
  };
  Cast();
  Step();
  EXPECT_EQ(total(), 2);
  RunFor(1000);
  // The first strike takes two of the five enemies, the limit for one frame. The limit of 3 in all
  // leaves one more hit, however many intervals of 120 ms follow.
  EXPECT_EQ(total(), 3);
}

TEST_F(SpellTest, KeyFramesStrikeAtTheirTimeWhatTheGrownShapeCovers) {
  SpellTemplate& info = Kind(AOE);
  info.AOEMType = SpellTemplate::AoeMotionType::Sine, info.LifeTimeMS = 1000, info.BodySize = 6,
  info.HitIntervalMS = 9999;
  // Added out of order on purpose, as they must strike by their time. At 0 ms the shape covers
  // nobody yet, at 500 ms it reaches both enemies, at 900 ms it has shrunk to the near one: 10 +
  // 100 for that and 10 for the far one.
  info.KeyFrames->AddRange(ArrayList{Hit(100, 900), Hit(1, 0), Hit(10, 500)});
  InstanceUnit &near = Enemy(12), &far = Enemy(16);
  const auto spell = Cast();
  RunFor(600, 100);
  EXPECT_FLOAT_EQ(spell->BodySize(), 6);
  RunFor(500, 100);
  EXPECT_EQ(Lost(near), 110);
  EXPECT_EQ(Lost(far), 10);
}

TEST_F(SpellTest, AnAreaThatHasShrunkToNothingStaysSo) {
  Kind(AOE).BodySize = 4;
  // From 4, a loss of 4 a second leaves 2 after 500 ms and nothing after 1000 ms. The spell lives
  // for 5000 ms, so at 2000 ms the size must be held at 0 and not go on to -4.
  Spell(1).MSpeedSEC = -4;
  const auto spell = Cast();
  RunFor(500);
  EXPECT_NEAR(spell->BodySize(), 2, 0.001);
  RunFor(1500);
  EXPECT_EQ(spell->BodySize(), 0);

  // The speed of -4 stays in the template, so the length of the strip shrinks at the same rate.
  Spell(1).BodyShape = SpellTemplate::Shape::Strip;
  Spell(1).Distance = 4;
  const auto strip = Cast();
  RunFor(2000);
  EXPECT_EQ(strip->Motion().Distance(), 0);
}

TEST_F(SpellTest, AMissilePassesOthersAndExplodesOnItsTarget) {
  Kind(Missile).HitOnExplosionKeyFrame = Hit(5);
  // Both stand to the side of the way the caster faces, so the missile has to turn, and its path
  // to the target leads past the other.
  InstanceUnit &between = Enemy(10, 14), &target = Enemy(10, 18);
  const auto spell = Cast(&target);
  ASSERT_TRUE(RunUntil([&] { return !spell->Enable(); }, 2000));
  EXPECT_EQ(std::pair(Lost(between), Lost(target)), std::pair(0, 5));
}

TEST_F(SpellTest, ACannonExplodesWhereItLandsAlsoAlongTheFloor) {
  InstanceUnit &between = Enemy(14), &there = Enemy(20, 11);
  for (const auto anchor : {SpellTemplate::VoxelAnchor::Floating, SpellTemplate::VoxelAnchor::Flooring}) {
    Kind(Cannon).HitOnExplosionKeyFrame = Hit(5);
    Spell(1).BodyVoxelAnchor = anchor;
    const auto spell = Cast(nullptr, Vector3(20, 10, 0));
    ASSERT_TRUE(RunUntil([&] { return !spell->Enable(); }, 2000));
    EXPECT_NEAR(spell->X(), 20, 0.001);
  }
  // The enemy beside the landing point is struck once for each anchor, 5 and 5, while the one on
  // the way stays unhurt.
  EXPECT_EQ(std::pair(Lost(between), Lost(there)), std::pair(0, 10));
}

TEST_F(SpellTest, ASeekerLocksAfterItsCooldownOrAtOnceWithoutOne) {
  SpellTemplate& info = Kind(SeekerMissile);
  info.MSpeedSEC = 4, info.SeekingRange = 20, info.HitOnExplosionKeyFrame = Hit(5);
  InstanceUnit& enemy = Enemy(14, 18);
  const auto late = Cast();
  RunFor(950);
  // The enemy is about 8.9 away and well within the range of 20, so it is the cooldown alone that
  // holds the lock back until the next step.
  EXPECT_EQ(late->TargetID(), 0u);
  Step();
  ASSERT_EQ(Posted<Zone::SpellLockTargetEvent>().size(), 1u);
  EXPECT_EQ(Posted<Zone::SpellLockTargetEvent>()[0]->target_obj_id, enemy.ID());
  EXPECT_TRUE(RunUntil([&] { return Lost(enemy) == 5; }, 3500));

  info.SeekingCooldownMS = 0;
  // Without a cooldown the target is known as soon as the spell is launched, before any step.
  EXPECT_EQ(Cast()->TargetID(), enemy.ID());
}

TEST_F(SpellTest, ABoundSpellKeepsItsOffsetAndGoesWithItsSender) {
  Kind(Binding);
  launch->LaunchSpellRadius = 2;
  const auto spell = Cast();
  Caster().Transport({20, 20, 0});
  Caster().FaceTo(CMath::PI_F / 2);
  Step();
  EXPECT_NEAR(spell->X(), 20, 0.001);
  // The radius of 2 puts the spell ahead of the caster, at (12, 10) when cast. The offset turns
  // with the caster, so after a quarter turn at (20, 20) it points along y and gives (20, 22).
  EXPECT_NEAR(spell->Y(), 22, 0.001);
  Caster().RemoveFromParent();
  Step();
  EXPECT_FALSE(spell->Enable());
}

TEST_F(SpellTest, EachMotionStartsAtAndKeepsToWhatItBelongsTo) {
  struct Case {
    SpellTemplate::MotionType motion;
    Vector2 start, afterBothMoved;
    float size;
    bool outlivesTarget;
  };
  const Vector2 caster(10, 10), casterLater(10, 12), enemy(14, 10), enemyLater(16, 13);
  // Kinds that merely select the target stay where it stood, while the bound ones move along and
  // end with it. A chain sits at the caster but ends with the target as well. The areas grow by
  // 0.9 in the one step of 100 ms, from 1 to 1.9.
  const Case cases[] = {
      {Immovability, caster, caster, 1, true},
      {AOE, caster, caster, 1.9f, true},
      {SelectLauncher, caster, caster, 1, true},
      {SelectTarget, enemy, enemy, 1, true},
      {SeekerSelectTarget, enemy, enemy, 1, true},
      {Binding, caster, casterLater, 1, true},
      {AOE_Binding, caster, casterLater, 1.9f, true},
      {BindingTarget, enemy, enemyLater, 1, false},
      {AOE_BindingTarget, enemy, enemyLater, 1.9f, false},
      {Chain, caster, casterLater, 1, false},
  };
  for (const Case& expected : cases) {
    SCOPED_TRACE(static_cast<int32_t>(expected.motion));
    Kind(expected.motion);
    Caster().Transport({caster, 0});
    InstanceUnit& target = Enemy(enemy.X, enemy.Y);
    const auto spell = Cast(&target);
    EXPECT_EQ(Vector2(spell->Position()), expected.start);
    Caster().Transport({casterLater, 0});
    target.Transport({enemyLater, 0});
    Step(100);
    EXPECT_EQ(Vector2(spell->Position()), expected.afterBothMoved);
    EXPECT_FLOAT_EQ(spell->BodySize(), expected.size);
    target.RemoveFromParent();
    Step();
    EXPECT_EQ(spell->Enable(), expected.outlivesTarget);
    // Half of the lifetime and more is left to a spell that outlives its target, so it is taken
    // out before the next kind is tried.
    zone().Objects().RemoveObject(*spell);
  }
}

TEST_F(SpellTest, AnOrbitCirclesItsBearerAtTheHeightOfItsAnchor) {
  SpellTemplate& info = Kind(Binding);
  info.IsBindingOrbit = true, info.OrbitDistance = 3, info.RotateSpeedSEC = CMath::PI_F, info.BindingOffsetZ = 1;
  info.BodyVoxelAnchor = SpellTemplate::VoxelAnchor::Ceiling;
  const auto spell = Cast();
  EXPECT_EQ(spell->Position(), Vector3(13, 10, Caster().TopZ() + 1));
  // Because of that order the sixth step shows the angle reached by five turns. Five times a tenth
  // of PI is a quarter circle, from (13, 10) to (10, 13).
  RunFor(600, 100);  // it turns after it has moved
  EXPECT_NEAR(spell->X(), 10, 0.001);
  EXPECT_NEAR(spell->Y(), 13, 0.001);
}

TEST_F(SpellTest, ALineStrikesOnlyItsTargetAndOnlyOnceThatIsInReach) {
  SpellTemplate& info = Kind(AOE);
  info.BodyShape = SpellTemplate::Shape::LineToTarget, info.Distance = 1, info.MSpeedSEC = 10;
  info.HitIntervalKeyFrame = Hit(1);
  info.KeyFrames->Add(Hit(100, 0));
  InstanceUnit &between = Enemy(10, 13), &target = Enemy(10, 16.5f);
  const auto spell = Cast(&target);
  // The line starts with a length of 1 and grows by 10 a second, so at 500 ms it is about 6 long
  // and still short of the target at 6.5. The frame at 0 ms with its 100 damage therefore strikes
  // nobody.
  RunFor(500, 100);
  EXPECT_EQ(Lost(target), 0);
  RunFor(500, 100);
  // The strike at intervals lands once, although the line stays on the target, and the enemy that
  // it passes through is spared.
  EXPECT_EQ(std::pair(Lost(between), Lost(target)), std::pair(0, 1));
  EXPECT_FLOAT_EQ(spell->Direction(), CMath::PI_DIV_2);
}

TEST_F(SpellTest, ASpellAndTheSkillThatLaunchedItEndEachOtherAndNoOther) {
  AddAction(7, 500).Spell = launch;
  AddAction(8, 2000);
  for (const int32_t id : {7, 8}) {
    Skill(id).CoolDownMS = 0, Skill(id).AttackRange = 10;
    Unit(1).Skills->Add(New<Zone::LaunchSkill>(id));
  }
  const InstanceUnit& enemy = Enemy(14);
  // Expects no spell in the zone beforehand, since it waits until there is exactly one.
  const auto channel = [&] {
    ASSERT_TRUE(Caster().Caster().launchSkill(7, LaunchSkillParam(enemy.ID())));
    ASSERT_TRUE(RunUntil([&] { return zone().Objects().AllSpellsCount() == 1; }, 300));
  };
  for (const auto motion : {Binding, BindingTarget, Chain, Immovability}) {
    SCOPED_TRACE(static_cast<int32_t>(motion));
    Kind(motion).RemoveOnBindingSkillOver = true;
    channel();
    RunFor(200);
    EXPECT_EQ(zone().Objects().AllSpellsCount(), 1);
    // The action lasts 500 ms and the spell could live for 5000, so its absence after 700 ms is
    // due to the end of the skill.
    RunFor(500);
    EXPECT_EQ(zone().Objects().AllSpellsCount(), 0);
  }

  SpellTemplate& info = Kind(Binding);
  info.RemoveOnBindingSkillOver = false, info.StopBindingSkillOnRemoved = true;
  // In the first round the spell dies after 50 ms and has to stop its skill early. In the second
  // it outlives skill 7 and dies while skill 8 runs, which must go on.
  for (const bool another : {false, true}) {
    info.LifeTimeMS = another ? 1000 : 50;
    channel();
    RunFor(another ? 500 : 200);
    EXPECT_FALSE(Caster().States().CurrentIs(StateKind::Skill));
    if (another) Caster().Caster().launchSkill(8, LaunchSkillParam(enemy.ID()));
    RunFor(600);
    EXPECT_EQ(zone().Objects().AllSpellsCount(), 0);
    EXPECT_EQ(Caster().States().CurrentIs(StateKind::Skill), another);
  }
  // Skill 8 has run for 600 ms and runs for 1100 more, still within its 2000, so only a wrong link
  // to this spell could have ended it.
  Cast();  // which no skill has launched
  RunFor(1100);
  EXPECT_EQ(zone().Objects().AllSpellsCount(), 0);
  EXPECT_TRUE(Caster().States().CurrentIs(StateKind::Skill));
}

TEST_F(SpellTest, WhatASkillsBuffLaunchesEndsWithTheSkillButDoesNotEndIt) {
  SpellTemplate& whirl = Kind(Binding);
  whirl.BodySize = 6, whirl.LifeTimeMS = 100, whirl.HitIntervalKeyFrame = Hit(5);
  whirl.RemoveOnBindingSkillOver = whirl.StopBindingSkillOnRemoved = true;
  Buff(1).HitIntervalMS = 200, Buff(1).HitKeyFrame = New<BuffTemplate::KeyFrame>();
  Buff(1).HitKeyFrame->Spell = launch;
  AddAction(7, 1000, 0).SelfBuff = New<Zone::LaunchBuff>(1);
  Skill(7).AttackRange = 10;
  Unit(1).Skills->Add(New<Zone::LaunchSkill>(7));
  const InstanceUnit& enemy = Enemy(14);
  ASSERT_TRUE(Caster().Caster().launchSkill(7, LaunchSkillParam(enemy.ID())));
  RunFor(900);
  // The buff launches a whirl every 200 ms, from 0 to 800, which makes five strikes of 5. Each
  // whirl is gone after 100 ms, and although it is set to stop its skill, the skill must still be
  // running.
  EXPECT_EQ(Lost(enemy), 25);
  EXPECT_TRUE(Caster().States().CurrentIs(StateKind::Skill));
  RunFor(2000);
  // One more strike may fall as the action reaches its 1000 ms. Anything beyond 30 would mean that
  // whirls were launched after the skill.
  EXPECT_LE(Lost(enemy), 30);
}

TEST_F(SpellTest, AChainBreaksBeyondItsDistance) {
  SpellTemplate& info = Kind(Chain);
  info.Distance = 5, info.HitIntervalMS = 120, info.HitIntervalKeyFrame = Hit(1);
  InstanceUnit& enemy = Enemy(13);
  const auto spell = Cast(&enemy);
  RunFor(150);
  enemy.Transport({20, 10, 0});
  Step();
  EXPECT_FALSE(spell->Enable());
  // Strikes at 0 and at 120 ms give 2. The transport puts the enemy 10 away, beyond the 5 allowed,
  // and the chain ends in the next step without another strike.
  EXPECT_EQ(Lost(enemy), 2);
}

TEST_F(SpellTest, LightningJumpsToNewVictimsAsOftenAsItsLevelAllows) {
  Kind(Missile).HitOnExplosionKeyFrame = Hit(5);
  // The strike launches the same spell again, so nothing but the chain level ends it. Level 2
  // allows two jumps after the first strike: three enemies lose 5 and the fourth is spared.
  Spell(1).HitOnExplosionKeyFrame->Spell = launch;
  launch->ChainLevel = 2, launch->IsAutoSeekingTarget = true;
  launch->SeekingTargetExpect = Zone::SeekingExpect::NearestIgnoreInChain;
  InstanceUnit &a = Enemy(14), &b = Enemy(18), &c = Enemy(22), &d = Enemy(26);
  Cast();
  RunFor(3000);
  EXPECT_EQ(std::vector({Lost(a), Lost(b), Lost(c), Lost(d)}), std::vector({5, 5, 5, 0}));
}

TEST_F(SpellTest, LightningEndsWhoeverSendsItAndWhateverItsHitsLaunch) {
  using enum Zone::LaunchSpell::LaunchSpllSenderUnit;
  std::map<int32_t, int32_t> launched;
  zone().OnObjectAdded.Subscribe([&](InstanceZone&, InstanceZoneObject& object) {
    if (const auto* spell = object.AsKind<InstanceSpell>()) ++launched[spell->TemplateID()];
  });
  Enemy(14), Enemy(18);
  const auto other = Launch(2);
  for (const auto& each : {launch, other}) each->IsAutoSeekingTarget = true;
  launch->ChainLevel = 2;
  for (const auto sender : {Sender, Launcher}) {
    launch->SenderUnit = other->SenderUnit = sender;
    for (const bool in_turn : {false, true}) {
      SCOPED_TRACE(in_turn ? "two that launch each other" : "each strike with its flash");
      // New frames for both templates drop the links that the round before has set.
      for (const int32_t id : {1, 2}) Kind(Missile, id).HitOnExplosionKeyFrame = Hit(5);
      Spell(1).HitOnExplosionKeyFrame->Spell = other;
      (in_turn ? Spell(2).HitOnExplosionKeyFrame->Spell : Spell(1).HitOnExplosionKeyFrame->Attack->Spell) = launch;
      launched.clear();
      Cast();
      RunFor(5000);
      // Spell 1 flies once from the cast and twice more by the chain level. Each of the three
      // brings one spell 2, either as its flash or as its partner in turn, so both count 3.
      EXPECT_EQ(launched, (std::map<int32_t, int32_t>{{1, 3}, {2, 3}}));
    }
  }
}

TEST_F(SpellTest, LightningEndsAlsoWhenABlowOrAnotherSpellBeginsIt) {
  Kind(Missile).HitOnExplosionKeyFrame = Hit(1);
  Spell(1).HitOnExplosionKeyFrame->Spell = launch;
  launch->ChainLevel = 2, launch->IsAutoSeekingTarget = true;
  Kind(Missile, 2).HitOnExplosionKeyFrame = Hit(0);
  SpellTemplate::KeyFrame& arrow = *Spell(2).HitOnExplosionKeyFrame;
  Buff(1).HitKeyFrame = New<BuffTemplate::KeyFrame>();
  // With a life of 500 ms and an interval of 1000 the buff has time for a single strike, so it
  // begins one chain.
  Buff(1).HitKeyFrame->Attack = Attack(0), Buff(1).HitIntervalMS = 1000, Buff(1).LifeTimeMS = 500;
  InstanceUnit &a = Enemy(14), &b = Enemy(18);
  int32_t before = 0;
  // Each round links the launch to one place only and unlinks it afterwards, so the arrow and the
  // buff, which both come in every round, begin a single chain.
  for (Ref<Zone::LaunchSpell>* beginning : {&arrow.Spell, &arrow.Attack->Spell, &Buff(1).HitKeyFrame->Attack->Spell}) {
    *beginning = launch;
    zone().Spells().unitLaunchSpell(Caster(), Launch(2), 0, {Caster().Position(), a.ID()});
    a.Buffs().AddBuff(1, 1, Caster());
    RunFor(5000);
    // The losses add up over the rounds, so the former sum is taken off. What remains is one bolt
    // that begins the chain and two jumps, at 1 damage each.
    EXPECT_EQ(Lost(a) + Lost(b) - std::exchange(before, Lost(a) + Lost(b)), 3);
    *beginning = nullptr;
  }
}

// Rules that make every spell the one of template 2.
struct OneSpellRules final : IFormula {
  bool TryLaunchSpell(InstanceUnit& launcher, Ref<SpellTemplate>& spell) override {
    // The template is passed by reference, so this assignment replaces what the caller goes on to
    // launch.
    spell = launcher.Templates()->GetSpell(2);
    return true;
  }
};
struct OneSpellFactory : SimpleZoneHostFactory {
  Ref<IFormula> CreateFormula(InstanceZone&) override { return New<OneSpellRules>(); }
};

TEST_F(SpellTest, LightningEndsAlsoWhereTheRulesReplaceItsTemplate) {
  // Put in force before the zone is used, because a zone gets its formula from the factory.
  const InForce<OneSpellFactory> factory;
  Kind(Missile), Kind(Missile, 2).HitOnExplosionKeyFrame = Hit(5);
  Spell(2).HitOnExplosionKeyFrame->Spell = launch;
  launch->ChainLevel = 2, launch->IsAutoSeekingTarget = true;
  InstanceUnit &a = Enemy(14), &b = Enemy(18);
  Cast();
  RunFor(5000);
  // Spell 1 has no strike of its own, so the damage comes from spell 2: the cast and two jumps at
  // 5 each. The chain has to count although its template is swapped at each launch.
  EXPECT_EQ(Lost(a) + Lost(b), 15);
}

TEST_F(SpellTest, AnAreaOfAChainSparesWhomThatHasStruckWhateverItHasLaunched) {
  SpellTemplate& info = Kind(SelectTarget);
  info.HitIntervalMS = 200, info.HitIntervalKeyFrame = Hit(5);
  info.HitIntervalKeyFrame->Attack->Spell = Launch(2);
  Kind(SelectTarget, 2);
  launch->ChainLevel = 2, launch->SeekingTargetExpect = Zone::SeekingExpect::NearestIgnoreInChain;
  InstanceUnit& enemy = Enemy(14);
  Cast(&enemy);
  RunFor(1000);
  // An interval of 200 ms leaves room for several strikes in 1000 ms, but a victim once struck is
  // spared. The spell that the strike launches must not make the chain forget it.
  EXPECT_EQ(Lost(enemy), 5);
}

TEST_F(SpellTest, OnTheFloorAMissileStrikesATallBodyAndExplodesAtTheWallThatStopsIt) {
  std::string row(40, '.');
  // A wall three cells thick in every row, which separates the two enemies.
  row.replace(20, 3, "###");
  World = Voxel::TestWorlds::Draw(std::vector<std::string>(40, row));
  SpellTemplate& info = Kind(Missile);
  info.BodyVoxelAnchor = SpellTemplate::VoxelAnchor::Flooring, info.MapBlockExplosion = true;
  info.HitOnExplosionKeyFrame = Hit(5);
  info.HitOnExplosionKeyFrame->Spell = Launch(2);
  // Each explosion leaves one of these behind, and their long life lets the number of spells in
  // the zone count the explosions, at the target as well as at the wall.
  Kind(Immovability, 2).LifeTimeMS = 60'000;
  Unit(1).BodyHeight = 9;
  InstanceUnit &open = Enemy(16), &behind = Enemy(26, 11);
  int32_t explosions = 0;
  for (const InstanceUnit* target : {&open, &behind}) {
    const auto spell = Cast(target);
    EXPECT_TRUE(RunUntil([&] { return !spell->Enable(); }, 3000));
    EXPECT_EQ(zone().Objects().AllSpellsCount(), ++explosions);
  }
  EXPECT_EQ(std::pair(Lost(open), Lost(behind)), std::pair(5, 0));
}

TEST_F(SpellTest, UnderTheOpenSkyASpellOfTheCeilingKeepsItsHeight) {
  Kind(Immovability).BodyVoxelAnchor = SpellTemplate::VoxelAnchor::Ceiling;
  launch->LaunchSpellHeight = 1;
  // No ceiling is above, so the height of the launch remains.
  EXPECT_EQ(Cast()->Z(), 1);
}

TEST_F(SpellTest, ExplodesInTheGround) {
  SpellTemplate& info = Kind(Cannon);
  info.MapBlockExplosion = true, info.HitOnExplosionKeyFrame = Hit(5);
  info.HitOnExplosionKeyFrame->Spell = Launch(2);
  Kind(Immovability, 2);
  launch->LaunchSpellHeight = 1;
  const auto spell = Cast(nullptr, Vector3(40, 10, -9));
  ASSERT_TRUE(RunUntil([&] { return !spell->Enable(); }, 1000));
  // The spell starts 1 above the floor and heads for a point 10 lower and 30 further on. On a
  // straight line it meets the floor after 3, at x 13.
  EXPECT_LT(spell->X(), 14);
  EXPECT_EQ(zone().Objects().AllSpellsCount(), 1);
  Cast(nullptr, Vector3(10.1f, 10, -0.1f));  // which arrives as it touches the ground
  RunFor(500);
  // The spell left by the first explosion still lives, so 2 means that arriving and touching the
  // ground together caused one explosion and not two.
  EXPECT_EQ(zone().Objects().AllSpellsCount(), 2);
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
