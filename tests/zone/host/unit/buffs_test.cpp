#include "support/zone_host/zone_test.h"
#include "zone/data/messages/events/buff_events.h"
#include "zone/host/unit/buffs/buff_state.h"

namespace QuarnCore::Game3D::Host {

namespace {

class UnitBuffsTest : public ZoneTest {
 protected:
  UnitBuffsTest() : unit((Unit(1), Add(1, 1, {5, 5, 0}))), other(Add(1, 1, {8, 5, 0})) { Step(); }
  bool Give(int32_t buff, int32_t level = 1) { return unit.Buffs().AddBuff(buff, level, other); }

  InstanceUnit& unit;
  InstanceUnit& other;
};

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

}  // namespace

}  // namespace QuarnCore::Game3D::Host
