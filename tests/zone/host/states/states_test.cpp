/*
 * Drives one unit through its states by orders, hits and a chase, and checks which states it
 * enters and where it ends up. The fixture puts a foe some way off and writes down the name of
 * each new state, so a test can compare the whole sequence as one string. Stagger is the common
 * disturbance: it hits the unit at once, whatever the unit is doing. Forced orders are also
 * followed through their callbacks, which must report one time per order.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/item_events.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/flags/zone_way_point.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/states/follow/routes.h"
#include "zone/host/states/follow/state_follow_and_attack.h"
#include "zone/host/states/state_pick_object.h"

namespace QuarnCore::Game3D::Host {

namespace {

class UnitStatesTest : public ZoneTest {
 protected:
  UnitStatesTest() {
    Unit(1).BaseSkillID = MeleeSkill(1, 25);
    Unit(1).DamageTimeMS = 200;
    Point("a", {15, 10, 0}, {"b"});
    Point("b", {15, 15, 0});
    unit = &Add(1, 1, {10, 10, 0});
    foe = &Add(1, 2, {25, 20, 0});
    Step();
    // Subscribed after the first step, so what the unit enters on its arrival isn't in the list.
    unit->OnStateChanged.Subscribe(
        [&](InstanceUnit&, State*, State& now) { states += std::string(now.ClassName()) + " "; });
  }
  // Goes straight to doHitAttack with the foe's default skill, so distance and cooldown play no
  // part. It changes the attack that it is given.
  void Stagger(Ref<Zone::AttackProp> attack = Attack(1)) {
    attack->MaskDamage = true;
    attack->Weight = 5;
    AttackSource blow(*foe->Skills().DefaultSkillState(), attack);
    unit->doHitAttack(*foe, blow);
  }

  InstanceUnit* unit = nullptr;
  InstanceUnit* foe = nullptr;
  std::string states;
};

TEST_F(UnitStatesTest, AnEscapeGoesOnAfterAHit) {
  unit->StartEscape(1000, 5);
  RunFor(300);
  // The hit comes 300 ms into an escape of 1000, and the damage state lasts 200, so there is time
  // left to go on with.
  Stagger();
  RunFor(1500);
  EXPECT_EQ(states, "StateEscape StateDamage StateEscape StateIdle ");
}

TEST_F(UnitStatesTest, AUnitThatIsTossedFliesAwayAndIsHurtWhenItLands) {
  const auto toss = Attack(1);
  toss->MaskHitFly = true;
  toss->FlyFallenDownAttack = Attack(20);
  Stagger(toss);
  RunFor(200);
  EXPECT_GT(unit->Z(), 0);
  // This second hit finds the unit in the air: it costs health but posts no second damage event.
  Stagger();
  EXPECT_TRUE(RunUntil([&] { return unit->CurrentActionStatus() == UnitActionStatus::Idle; }));
  EXPECT_EQ(Posted<Zone::UnitDamageEvent>().size(), 1u);
  // 100 - 1 for the toss - 1 for the hit in the air - 20 for the landing.
  EXPECT_EQ(unit->CurrentHP(), 78);
  EXPECT_LT(unit->X(), 9);
}

TEST_F(UnitStatesTest, AHitThrowsPullsAndSlowsDownAsItSays) {
  using enum Zone::AttackProp::HitMoveType;
  // The last number is how far the unit comes nearer to the foe, 9 to its east. Half a second at
  // 10 gives 5. Losing 20 a second, steps of 50 ms run at 10, 9 and so on down to 1, which makes
  // 55 * 0.05 = 2.75. At 20 it would be 10, but the pull ends at the foe's centre after 9, or at
  // his body.
  const struct {
    Zone::AttackProp::HitMoveType type;
    float speed, add, nearer;
  } cases[] = {
      {BySenderPosition, 10, 0, -5}, {BySenderPosition, 10, -20, -2.75f},  // 10 a second at first, nothing at its end
      {ToSenderCenter, 10, 0, 5},    {ToSenderBodySize, 10, 0, 5},
      {ToSenderCenter, 20, 0, 9},    {ToSenderBodySize, 20, 0, 7},  // a step before the bodies touch
  };
  for (const auto& [type, speed, add, nearer] : cases) {
    unit->Transport({16, 20, 0});
    const auto attack = Attack(1);
    attack->HitMoveMType = type;
    attack->HitMove = New<Zone::StartMove>();
    attack->HitMove->SpeedSEC = speed;
    attack->HitMove->SpeedAdd = add;
    attack->HitMove->IsNoneTouch = speed > 10;
    Stagger(attack);
    RunFor(1000);
    EXPECT_NEAR(unit->X() - 16, nearer, 0.6) << static_cast<int32_t>(type) << " " << speed;
    EXPECT_NEAR(unit->Y(), 20, 0.01);
  }
}

TEST_F(UnitStatesTest, AHitLaunchesTheSpellThatItCarriesAtItsVictim) {
  const auto attack = Attack(1);
  attack->Spell = Launch(Spell(1).ID);
  Stagger(attack);
  // The spell must be there right after the hit, without a step in between.
  ASSERT_EQ(zone().Objects().AllSpellsCount(), 1);
  const InstanceSpell& spell = **zone().Objects().AllSpells().begin();
  EXPECT_EQ(spell.Target(), unit);
  EXPECT_EQ(&spell.LauncherOwner(), foe);
  EXPECT_EQ(spell.FromSkillTemplateID(), 1);
}

TEST_F(UnitStatesTest, APickRepeatsWhileItsHandlerAsksAndNamesWhatBrokeItOff) {
  // The handler's false asks for another round, so a pick of 100 ms has started twice by 200.
  unit->StartPickProgressObject(
      *foe, 100, [](auto&&...) { return false; }, "digging");
  RunFor(200);
  EXPECT_EQ(Posted<Zone::UnitStartPickObjectEvent>().size(), 2u);
  // Idling can't break off a pick but moving can, and the event then carries the class name of the
  // state that did it.
  EXPECT_FALSE(unit->StartIdle());
  unit->StartMoveTo({12, 10, 0});
  Step();
  EXPECT_EQ(Posted<Zone::UnitStopPickObjectEvent>().at(0)->StopReason, "StateMove");
}

TEST_F(UnitStatesTest, EachForcedOrderIsCarriedOutAndReportedOnce) {
  using namespace GameData::Instance;
  for (const ForcedOrder& order : {ForcedOrder(ForcedIdle{0.2f}),
                                   {ForcedDoAction{"bow", 0.2f}},
                                   {ForcedMove{{14, 14, 0}}},
                                   {ForcedLaunchSkill{99, false}},
                                   {ForcedFaceTo{2}}}) {
    int32_t done = 0;
    unit->QueueUnitAction(order, [&] { ++done; });
    // An order isn't carried out inside the call that queues it, and its callback waits too.
    EXPECT_EQ(done, 0);
    RunFor(1500);
    EXPECT_EQ(done, 1);
  }
  // Turning to face a direction enters no state, so the last order leaves nothing in this list.
  EXPECT_EQ(states,
            "ForceStateIdleTime StateIdle ForceStateActionTime StateIdle ForceStateMoveTo StateIdle "
            "ForceStateLaunchSkill StateSkill StateIdle ");
  EXPECT_NEAR(unit->X(), 14, 0.5);
  EXPECT_EQ(unit->Direction(), 2);
}

TEST_F(UnitStatesTest, AnOrderToGoWhereSomebodyStandsEndsBesideHim) {
  // The place may lie above or below the foe's feet. The unit can't stand on it either way, so it
  // has to count as reached about 1 away from him.
  for (const float above : {0.f, 0.6f, -1.f}) {
    int32_t done = 0;
    const Vector3 place = foe->Position() + Vector3(0, 0, above);
    unit->QueueUnitAction(GameData::Instance::ForcedMove{place}, [&] { ++done; });
    EXPECT_TRUE(RunUntil([&] { return done == 1; })) << above;
    EXPECT_NEAR(Vector3::Distance(unit->Position(), foe->Position()), 1, 0.3);
    unit->Transport({10, 10, 0});
  }
}

TEST_F(UnitStatesTest, AnOrderThatIsReplacedBeforeItStartsIsReportedToo) {
  using namespace GameData::Instance;
  std::string done;
  const auto note = [&](char letter) { return [&done, letter] { done += letter; }; };
  unit->QueueUnitAction(ForcedIdle{1}, note('i'));
  unit->QueueUnitAction(ForcedLaunchSkill{1, false}, note('s'));
  Step();
  // The idle order never started, but it is reported by the next step, ahead of the order that
  // replaced it.
  EXPECT_EQ(done, "i");
  Step();
  // The skill is chosen but not entered yet. The hit takes its place, so StateSkill is missing
  // from the list below, and the order still has to report.
  ASSERT_EQ(unit->States().NextState()->ClassName(), "StateSkill");
  Stagger();
  RunFor(1000);
  EXPECT_EQ(done, "is");
  EXPECT_EQ(states, "ForceStateLaunchSkill StateDamage StateIdle ");
}

TEST_F(UnitStatesTest, AChaserWalksIntoReachAndStrikes) {
  unit->changeState(New<StateFollowAndAttack>(*unit, *foe, CastTarget::Enemy, false));
  // He has about 18 to walk, and one blow of 25 takes the foe from 100 to 75.
  EXPECT_TRUE(RunUntil([&] { return foe->CurrentHP() == 75; }, 4000));
  EXPECT_EQ(unit->CurrentTargetID(), foe->ID());
}

TEST_F(UnitStatesTest, AFollowerKeepsNearUntilItsTargetIsGone) {
  unit->StartFollowTo(*foe);
  RunFor(4000);
  EXPECT_NEAR(Vector3::Distance(unit->Position(), foe->Position()), 1.35, 0.2);
  foe->RemoveFromParent();
  // The follower has to notice within 100 ms that its target has left the zone, and falls back to
  // idling.
  RunFor(100);
  EXPECT_EQ(states, "StateFollowObject StateIdle ");
}

TEST_F(UnitStatesTest, APatrolPausesAtEachPointAndEndsAtTheLast) {
  unit->changeState(New<StatePatrolWayPoint>(*unit, zone().Flags().getFlagAs<ZoneWayPoint>("a"), 1000, 2000));
  RunFor(1000);
  // The patrol pauses before it sets out too: after 1000 ms the unit hasn't moved.
  EXPECT_EQ(unit->X(), 10);
  // Enough for two walks of 5, from the start to a and on to b, with the pause between them.
  RunFor(6000);
  EXPECT_LE(Vector3::Distance(unit->Position(), {15, 15, 0}), 0.5);
  EXPECT_EQ(states, "StatePatrolWayPoint StateIdle ");
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
