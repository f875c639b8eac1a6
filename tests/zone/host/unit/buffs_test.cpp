/*
 * Checks what buffs do to a unit as zone time passes: when they hit, what a repeated or rival buff
 * does to one already there, and what survives a death, a purge or a lost aura. A test fills in
 * templates, gives the buff, lets time pass with Step or RunFor, then compares health, flags or
 * posted events. Several tests change a template halfway to steer what the buff already given does
 * next. The aura table builds a new zone for each row, since its rows leave units dead, moved or
 * purged.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/events/buff_events.h"
#include "zone/host/unit/buffs/buff_state.h"

namespace QuarnCore::Game3D::Host {

namespace {

class UnitBuffsTest : public ZoneTest {
 protected:
  // The comma operator makes template 1 exist before the first Add asks for it. The units are
  // created in the order of their declarations below.
  UnitBuffsTest() : unit((Unit(1), Add(1, 1, {5, 5, 0}))), other(Add(1, 1, {8, 5, 0})) { Step(); }
  // The sender is the other unit, and the fourth argument is left out, which the rows named after
  // a skill pass.
  bool Give(int32_t buff, int32_t level = 1) { return unit.Buffs().AddBuff(buff, level, other); }

  InstanceUnit& unit;
  InstanceUnit& other;
};

// Buff 1 hits for 1 at 100 ms, and the listener then gives buff 2 again while the buffs are still
// being walked. The 99 shows that neither the old nor the new buff 2 has dealt its 50, which is
// due at 5000 ms.
TEST_F(UnitBuffsTest, ABuffReplacedDuringTheWalkDoesNothingMoreAndLeavesItsSuccessor) {
  const auto frameAt = [&](int32_t buff, int32_t timeMS, int32_t damage) {
    const auto frame = New<BuffTemplate::KeyFrame>();
    frame->FrameMS = timeMS;
    frame->Attack = Attack(damage);
    Buff(buff).KeyFrames->Add(frame);
  };
  frameAt(1, 100, 1);
  frameAt(2, 5000, 50);
  Give(1);
  Give(2);
  unit.OnDamage.Subscribe([&](auto&&...) { Give(2); });
  RunFor(500);
  EXPECT_EQ(unit.CurrentHP(), 99);
  EXPECT_TRUE(unit.HasBuff(2));
}

// The life of 1000 ms cuts off both the next beat at 1020 and the key frame at 1010. Steps of 33
// go from 990 straight to 1023, past the end and both of these, and must still give three hits.
TEST_F(UnitBuffsTest, ABuffHitsAsOftenInStepsOfAnyLength) {
  const auto hit = Buff(1).HitKeyFrame = New<BuffTemplate::KeyFrame>();
  hit->Attack = Attack(1);
  Buff(1).LifeTimeMS = 1000;
  Buff(1).HitIntervalMS = 340;  // at 0, 340 and 680
  const auto late = New<BuffTemplate::KeyFrame>(*hit);
  late->FrameMS = 1010;
  Buff(1).KeyFrames->Add(late);
  for (const int32_t stepMS : {50, 33, 17}) {
    const int32_t before = unit.CurrentHP();
    Give(1);
    RunFor(1500, stepMS);
    EXPECT_EQ(before - unit.CurrentHP(), 3) << "in steps of " << stepMS;
  }
}

// The ten gives come 400 ms apart. A skill that hits at once makes ten hits, and one that doesn't
// leaves the four beats of 1000 ms. The scene gets the first hit and these four, so 5. The venom
// renews the poison every 100 ms and must not add a hit each time.
TEST_F(UnitBuffsTest, ABuffThatIsGivenAgainKeepsItsBeatUnlessADeedHitsAtOnce) {
  constexpr int32_t kPoison = 1, kVenom = 2;  // which gives the poison
  BuffTemplate& poison = Buff(kPoison);
  for (const int32_t id : {kPoison, kVenom}) Buff(id).HitKeyFrame = New<BuffTemplate::KeyFrame>();
  poison.HitKeyFrame->Attack = Attack(1), poison.HitIntervalMS = 1000, poison.LifeTimeMS = 3000;
  Buff(kVenom).HitKeyFrame->Attack = Attack(0), Buff(kVenom).HitIntervalMS = 100;
  Buff(kVenom).HitKeyFrame->Attack->Buff = New<Zone::LaunchBuff>(kPoison);
  const struct {
    const char* giver;
    bool hitsAtOnce;
    int32_t hits;
    void (*give)(InstanceUnit& unit, InstanceUnit& other);
  } cases[] = {
      {"a skill", false, 4, [](auto& unit, auto& other) { unit.Buffs().AddBuff(kPoison, 1, other, 7); }},
      {"a skill", true, 10, [](auto& unit, auto& other) { unit.Buffs().AddBuff(kPoison, 1, other, 7); }},
      {"a scene", true, 5, [](auto& unit, auto&) { unit.AddBuff(kPoison, 1); }},
      {"a buff that stands before it", true, 4,
       [](auto& unit, auto&) {
         if (!unit.HasBuff(kVenom)) unit.AddBuff(kVenom, 1);
       }},
  };
  // The rows before the last give the poison by itself, so without this the venom would come after
  // it in the order and the last row would test the wrong case.
  Give(kVenom);  // buffs keep the order in which their templates first came
  unit.RemoveBuff(kVenom);
  for (const auto& row : cases) {
    poison.FirstTimeEnable = row.hitsAtOnce;
    for (const int32_t stepMS : {50, 20}) {
      const int32_t before = unit.CurrentHP();
      for (int32_t time = 0; time < 4000; time += 400) row.give(unit, other), RunFor(400, stepMS);
      EXPECT_EQ(before - unit.CurrentHP(), row.hits) << row.giver << " in steps of " << stepMS;
      unit.ClearBuffs();
    }
  }
}

// The buff's spell gives the same buff to those around, its bearer included, so it renews itself.
// As a plague it must keep its beat of 400 ms: 0 to 3600 makes ten hits in 3900 ms. As a bomb it
// must run its full 1000 ms before it spreads again, which leaves room for three ends.
TEST_F(UnitBuffsTest, APlagueOrABombThatSpreadsToAllAroundKeepsToItsTemplate) {
  SpellTemplate& burst = Spell(1);
  burst.MType = SpellTemplate::MotionType::SelectTarget;
  burst.BodySize = 6, burst.BodyHeight = 4, burst.LifeTimeMS = 40;
  burst.HitIntervalKeyFrame = New<SpellTemplate::KeyFrame>();
  burst.HitIntervalKeyFrame->Attack = Attack(0);
  burst.HitIntervalKeyFrame->Attack->Buff = New<Zone::LaunchBuff>(1);
  const auto spreads = New<BuffTemplate::KeyFrame>();
  spreads->Attack = Attack(1), spreads->Spell = Launch(1);
  BuffTemplate& buff = Buff(1);
  buff.LifeTimeMS = 1000, buff.HitIntervalMS = 400;
  InstanceUnit& enemy = Add(1, 2, {6, 5, 0});
  for (const int32_t stepMS : {50, 17}) {
    for (const bool atItsEnd : {false, true}) {
      buff.HitKeyFrame = atItsEnd ? nullptr : spreads;
      buff.EndKeyFrame = atItsEnd ? spreads : nullptr;
      const int32_t before = unit.CurrentHP();
      unit.Buffs().AddBuff(1, 1, enemy, 7);
      RunFor(3900, stepMS);
      EXPECT_EQ(before - unit.CurrentHP(), atItsEnd ? 3 : 10) << "in steps of " << stepMS;
      // The frames go first, so that clearing the buffs can't set off a bomb that is still
      // ticking.
      buff.HitKeyFrame = buff.EndKeyFrame = nullptr;
      for (InstanceUnit* ill : {&unit, &other}) ill->ClearBuffs();
    }
  }
}

// A skill or a used item counts as a deed, but the same item used by the end of a buff doesn't.
// The rival shares category 5 with the bomb and so drives it out.
TEST_F(UnitBuffsTest, OnlyADeedSetsOffTheBombThatItReplacesOrOusts) {
  constexpr int32_t kBomb = 1, kRival = 2, kFuse = 3;  // whose end uses the item
  Buff(kBomb).EndKeyFrame = New<BuffTemplate::KeyFrame>();
  Buff(kBomb).EndKeyFrame->Attack = Attack(1);
  Buff(kBomb).ExclusiveCatgory = Buff(kRival).ExclusiveCatgory = 5;
  Item(1).UseBuffs->Add(New<Zone::LaunchBuff>(kBomb));
  Buff(kFuse).EndKeyFrame = New<BuffTemplate::KeyFrame>();
  Buff(kFuse).EndKeyFrame->Item = New<Zone::UseItem>(1);
  const struct {
    const char* what;
    bool setsOff;
    void (*happens)(InstanceUnit& unit, InstanceUnit& other);
  } cases[] = {
      {"a skill throws it again", true, [](auto& unit, auto& other) { unit.Buffs().AddBuff(kBomb, 1, other, 7); }},
      {"a skill gives a rival", true, [](auto& unit, auto& other) { unit.Buffs().AddBuff(kRival, 1, other, 7); }},
      {"an item is used", true, [](auto& unit, auto&) { unit.Inventory().UseItem(1); }},
      {"a buff uses the item", false, [](auto& unit, auto&) { unit.AddBuff(kFuse, 1), unit.RemoveBuff(kFuse); }},
      {"a scene gives a rival", false, [](auto& unit, auto&) { unit.AddBuff(kRival, 1); }},
  };
  for (const auto& row : cases) {
    // Without its attack, a bomb left from the row before can be cleared at no cost in health.
    Buff(kBomb).EndKeyFrame->Attack = nullptr;
    unit.ClearBuffs();
    Buff(kBomb).EndKeyFrame->Attack = Attack(1);
    Give(kBomb);
    const int32_t before = unit.CurrentHP();
    row.happens(unit, other);
    // The flag compares as 0 or 1, and 1 is just the damage of the bomb.
    EXPECT_EQ(before - unit.CurrentHP(), row.setsOff) << row.what;
  }
}

// The level counts from 0, so a limit of 3 stops at 2 and the fourth give changes nothing. Buff 2
// stands twice, once from each sender, and removing by sender must leave the other one.
TEST_F(UnitBuffsTest, RepeatedBuffsStackUpToTheirLimitOrStandSideBySide) {
  Buff(1).IsOverlay = true;
  Buff(1).MaxOverlay = 3;
  for (const int32_t level : {0, 1, 2, 2}) {
    Give(1);
    EXPECT_EQ(unit.Buffs().GetBuffByID(1)->OverlayLevel(), level);
  }
  Buff(2).IsDuplicating = true;
  unit.Buffs().AddBuff(2, 1, unit);
  Give(2);
  unit.Buffs().RemoveBuffBySender(2, other.ID(), BuffState::EndResult_ByCode);
  EXPECT_EQ(unit.Buffs().GetBuffByID(2)->SenderID(), unit.ID());
}

// The priority equals the id here: 2 keeps out 1 but yields to 3. Buff 4 has no category and
// compares levels instead.
TEST_F(UnitBuffsTest, AWeakerBuffOfTheSameCategoryOrLevelIsRefused) {
  for (const int32_t id : {1, 2, 3}) {
    Buff(id).ExclusiveCatgory = 5;
    Buff(id).ExclusivePriority = id;
  }
  EXPECT_TRUE(Give(2));
  EXPECT_FALSE(Give(1));
  EXPECT_TRUE(Give(3));
  EXPECT_FALSE(unit.HasBuff(2));
  Buff(4).ExclusiveLevel = true;
  EXPECT_TRUE(Give(4, 2));
  EXPECT_FALSE(Give(4, 1));
}

// The buff goes at 500 ms but the timeline's own stun runs to 1000, so the unit is still stunned
// at 900 and idle at 1150.
TEST_F(UnitBuffsTest, AStunLastsAsLongAsAnyOfItsCauses) {
  Buff(1).MakeStun = true;
  Give(1);
  unit.TimeLines().SetStunTimeMS(1000);
  RunFor(500);
  unit.RemoveBuff(1);
  RunFor(400);
  EXPECT_EQ(unit.CurrentActionStatus(), UnitActionStatus::Stun);
  RunFor(250);
  EXPECT_EQ(unit.CurrentActionStatus(), UnitActionStatus::Idle);
}

// The callback counts the ends of the order. Lengthening the stun must not start it afresh in a
// way that cuts the order off.
TEST_F(UnitBuffsTest, AStunThatIsMadeLongerLetsAForcedOrderGoOn) {
  Buff(1).MakeStun = true;
  Give(1);
  int32_t ends = 0;
  unit.QueueUnitAction(GameData::Instance::ForcedIdle{1}, [&] { ++ends; });
  RunFor(200);
  unit.Buffs().GetBuffByID(1)->AddLifeTimeMS(1000);
  RunFor(200);
  EXPECT_EQ(ends, 0);
}

// One attack both kills and stuns, so buff 1 lands on somebody who is dying. Its end would give
// another stun, buff 4, which must not reach the reborn unit either. Buff 2 is given to the corpse
// afterwards and has to survive the rebirth.
TEST_F(UnitBuffsTest, WhatTheKillingBlowGivesEndsWithTheDeathAndWhatASceneGivesStays) {
  Buff(1).MakeStun = Buff(2).IsInvincible = true;
  const auto blow = New<BuffTemplate::KeyFrame>();
  blow->Attack = Attack(1000);
  blow->Attack->Buff = New<Zone::LaunchBuff>(1);
  Buff(3).KeyFrames->Add(blow);
  Buff(1).EndKeyFrame = New<BuffTemplate::KeyFrame>();
  Buff(1).EndKeyFrame->Attack = Attack(0);
  Buff(1).EndKeyFrame->Attack->Buff = New<Zone::LaunchBuff>(4);  // at the return
  Buff(4).MakeStun = true;
  Give(3);
  Step();
  ASSERT_TRUE(unit.IsDead() && unit.IsStun());
  Give(2);
  unit.Rebirth(100, 100);
  RunFor(100);
  EXPECT_TRUE(!unit.IsDead() && !unit.IsStun() && unit.IsInvincible());
}

// The size that blocks follows the buff, 0 to 3 and back, but a unit whose template has no body
// must not begin to collide because of it.
TEST_F(UnitBuffsTest, WhoHasNoBodyBarsNobodysWayAfterABuffGaveHimOne) {
  Unit(2).BodySize = 0;
  InstanceUnit& ghost = Add(2, 1, {20, 20, 0});
  Buff(1).BodySize = 3;
  ghost.AddBuff(1, 1);
  EXPECT_EQ(ghost.BodyBlockSize(), 3);
  RunFor(100);
  EXPECT_FALSE(ghost.IntersectObj());
  ghost.RemoveBuff(1);
  EXPECT_EQ(ghost.BodyBlockSize(), 0);
}

// The added 300 ms move the end from 200 to 500, so the flag holds at 450. There the end frame
// gives the buff anew, and since the flag never lapses no stop is posted. With the frame gone, the
// second life ends at about 700 and posts the one event.
TEST_F(UnitBuffsTest, AFlagLastsAsLongAsABuffWhoseTimeIsChangedAndItsEndIsToldOnce) {
  Buff(1).IsSilent = true;
  Buff(1).LifeTimeMS = 200;
  Buff(1).EndKeyFrame = New<BuffTemplate::KeyFrame>();
  Buff(1).EndKeyFrame->Attack = Attack(0);
  Buff(1).EndKeyFrame->Attack->Buff = New<Zone::LaunchBuff>(1);  // it puts itself on again
  Give(1);
  unit.Buffs().GetBuffByID(1)->AddLifeTimeMS(300);
  RunFor(450);
  EXPECT_TRUE(unit.IsSilent());
  RunFor(100);
  EXPECT_TRUE(unit.IsSilent());
  EXPECT_TRUE(Posted<Zone::UnitStopBuffEvent>().empty());
  Buff(1).EndKeyFrame = nullptr;
  RunFor(200);
  EXPECT_FALSE(unit.IsSilent());
  EXPECT_EQ(Posted<Zone::UnitStopBuffEvent>().size(), 1u);
}

// Removing buff 1 takes away skill 10, and the listener answers with buff 2 before the own skills
// are back. Skill 20 must then stand alone, and skill 5 must still be remembered for the end of
// buff 2.
TEST_F(UnitBuffsTest, WhoHearsOfNewSkillsMayBringTheNextChange) {
  for (const int32_t id : {1, 2}) {
    Buff(id).UnitChangeSkills = true;
    Buff(id).UnitBaseSkillID = MeleeSkill(10 * id, 1);
  }
  const Ref<SkillTemplate> own = (MeleeSkill(5, 1), zone().Templates()->GetSkill(5));
  unit.Skills().AddSkill(own, false);
  unit.OnSkillRemoved.Subscribe([&](InstanceUnit&, SkillState& skill) {
    if (skill.ID() == 10) Give(2);  // in the middle of the return to the own skills
  });
  Give(1);
  unit.RemoveBuff(1);
  ASSERT_EQ(unit.Skills().SkillCount(), 1);
  EXPECT_TRUE(unit.Skills().GetSkillState(20));
  unit.RemoveBuff(2);
  ASSERT_EQ(unit.Skills().SkillCount(), 1);
  EXPECT_TRUE(unit.Skills().GetSkillState(5));
}

// The other unit is 3 away, within the range of 5. Leaving is noticed with a delay, so the check
// allows 1100 ms.
TEST_F(UnitBuffsTest, AnAuraGivesItsBuffsToThoseInside) {
  Buff(1);
  Aura(1).Range = 5;
  Aura(1).BindingBuffs->Add(New<Zone::LaunchBuff>(1));
  unit.LaunchAura(1, 1, 0);
  RunFor(100);
  EXPECT_TRUE(other.HasBuff(1));
  other.Transport({40, 40, 0});
  EXPECT_TRUE(RunUntil([&] { return !other.HasBuff(1); }, 1100));
}

// Both give 1 and the stack 2; the first also the weaker of two rivals, 3, and the second the stronger one, 4.
TEST(UnitAurasTest, WhoLosesABuffWithAnAuraHasWhatTheOthersStillGive) {
  // The bearer stands 3 from each giver and so inside both auras, while the givers are 6 apart and
  // out of each other's range.
  struct Stage : TestZone {
    Stage() : first((Unit(1), Add(1, 1, {20, 20, 0}))) {
      for (const int32_t id : {1, 2, 3, 4}) Buff(id).LifeTimeMS = 10'000;
      Buff(2).IsOverlay = true;
      Buff(2).MaxOverlay = 3;
      Buff(3).ExclusiveCatgory = Buff(4).ExclusiveCatgory = 5;
      Buff(4).ExclusivePriority = 1;
      for (const int32_t id : {1, 2}) {
        Aura(id).Range = 5;
        // The last entry is the rival: aura 1 brings buff 3 and aura 2 brings buff 4.
        for (const int32_t buff : {1, 2, id + 2}) Aura(id).BindingBuffs->Add(New<Zone::LaunchBuff>(buff));
      }
      first.LaunchAura(1, 1, 0);
      RunFor(1000);
      second.LaunchAura(2, 1, 0);
      RunFor(1000);
    }
    InstanceUnit& first;
    InstanceUnit& second = Add(1, 1, {26, 20, 0});
    InstanceUnit& bearer = Add(1, 1, {23, 20, 0});
  };
  const struct {
    const char* what;
    void (*happens)(Stage&);
    const char* buffs;  // afterwards; the stack with its height
  } cases[] = {
      {"nothing", [](Stage&) {}, "1 2x2 4 "},
      {"the first ends", [](Stage& s) { s.first.RemoveAura(1); }, "1 2x1 4 "},
      {"the second ends", [](Stage& s) { s.second.RemoveAura(2); }, "1 2x1 3 "},
      {"he leaves the second",
       [](Stage& s) {
         s.second.Transport({50, 50, 0});
       },
       "1 2x1 3 "},
      {"both end", [](Stage& s) { s.first.Kill(), s.second.Kill(); }, ""},
      {"he dies, and returns at once", [](Stage& s) { s.bearer.Kill(), s.Step(), s.bearer.Rebirth(1, 1); }, "1 2x2 4 "},
      {"a purge, then the second ends", [](Stage& s) { s.bearer.ClearBuffs(), s.second.RemoveAura(2); }, ""},
      {"the second begins anew, and ends when the first one's gifts are over",
       [](Stage& s) {
         // The first aura's gifts began near time 0 and last 10,000 ms. This is about 2000, so
         // 9000 later they have run out, and the end of the second aura must not bring them back.
         s.second.LaunchAura(2, 2, 0);
         s.RunFor(9000);
         s.second.RemoveAura(2);
       },
       ""},
  };
  for (const auto& row : cases) {
    Stage s;
    row.happens(s);
    s.RunFor(1100);
    std::string buffs;
    for (const int32_t id : {1, 2, 3, 4}) {
      if (!s.bearer.HasBuff(id)) continue;
      // The overlay counts from 0, so one is added to show the height of the stack.
      buffs += std::to_string(id) + (id == 2 ? "x" + std::to_string(s.bearer.GetBuffOverlay(id) + 1) : "") + " ";
    }
    EXPECT_EQ(buffs, row.buffs) << row.what;
  }
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
