/*
 * Tests how a unit that the client does not steer follows the simulation: its fields and states,
 * its place, turning, jumping and flight, and the times of its skills, buffs and death. Start adds
 * unit 1, and events are applied to it directly. Some of them act at once, others only show in the
 * next tick of 50 ms, so the tests check between ticks where the difference matters. Effects and
 * callbacks write to heard, which also records their order.
 */
#include "support/core/log_recorder.h"
#include "zone/mirror/mirror_test.h"

namespace QuarnCore::Game3D::Slave {
namespace {

using Fields = Zone::UnitFieldChangedEvent;

struct LayerUnitTest : MirrorTest {
  Ref<LayerUnit> Start(Zone::SyncMode mode = Zone::SyncMode::ForceByServer) {
    Enter(mode);
    return Add(1, {10, 10, 0});
  }
  // Launches a buff on unit 1. A passMS above 0 stands for a buff that was already running when
  // the client learned of it.
  void GiveBuff(int32_t id, uint32_t sender, int32_t timeMS = 1000, int32_t passMS = 0) {
    Apply<Zone::UnitLaunchBuffEvent>(1, id, sender, timeMS, false, 1, 1, passMS);
  }
};

TEST_F(LayerUnitTest, TellsOnlyNumbersAndStatesThatChanged) {
  Unit(1).DamageEffect = Effect("blood");
  const auto unit = Start();
  unit->OnHPChanged.Subscribe([this](LayerUnit& it, int32_t old, int32_t now) {
    heard.push_back(FormatText("{0} {1} {2}", old, now, it.HP()));
  });
  unit->OnActionChanged.Subscribe(
      [this](auto&, Status state, auto& by) { heard.push_back(FormatText("{0}{1}", state, by ? " at once" : "")); });
  const auto fields = New<Fields>(1, Fields::MASK_HP | Fields::MASK_LEVEL);
  fields->mask |= Fields::MASK_DUMMY_7;
  // maxHP is filled in without its mask bit, so it must be ignored and MaxHP stays 100.
  fields->currentHP = 60, fields->level = 4, fields->dummy_7 = 9, fields->maxHP = 5;
  zone->doEvent(fields);
  // The same event again changes nothing, and therefore calls no subscriber a second time.
  zone->doEvent(fields);
  Tick(2);
  Apply<Zone::UnitDamageEvent>(1, 100, 0, false, false, nullptr);
  Tick();
  // HP() already returns the new value inside the callback. Idle comes without a causing event,
  // while the damage state carries one and follows its effect.
  EXPECT_EQ(heard, (Lines{"100 60 60", "Idle", "blood", "Damage at once"}));
  EXPECT_EQ(std::tuple(unit->Level(), unit->Dummy_7, unit->MaxHP()), std::tuple(4, 9, 100));
}

TEST_F(LayerUnitTest, IsPlacedAtOnceOnlyWhenTheServerForcesIt) {
  const auto unit = Start();
  Move(1, Vector3(11, 10, 0), Status::Move);
  EXPECT_TRUE(IsAt(*unit, {11, 10, 0}));

  zone->ActorSyncMode = kByClient;
  Move(1, Vector3(11.5f, 10, 0), Status::Idle);
  Tick();
  // Under client mode the unit walks toward the record's place at 0.2 a tick. The 0.5 from 11 to
  // 11.5 therefore takes three ticks, the last one cut short.
  EXPECT_TRUE(IsAt(*unit, {11.2f, 10, 0}));
  Tick(2);
  EXPECT_TRUE(IsAt(*unit, {11.5f, 10, 0}));
  EXPECT_EQ(unit->CurrentState(), Status::Move);  // it learns of its arrival a tick late
  Tick();
  EXPECT_EQ(unit->CurrentState(), Status::Idle);
  Move(1, Vector3(35, 10, 0), Status::Move);
  Tick();
  EXPECT_TRUE(IsAt(*unit, {35, 10, 0}));  // too far to walk
}

TEST_F(LayerUnitTest, WalksThroughTheCornerOfAWallRatherThanOverIt) {
  Enter(kByClient);
  const auto unit = Add(1, {39, 10, 0});
  Move(1, Vector3(42, 10, 0), Status::Move);
  // The 3 to walk need 15 steps of 0.2, so 20 ticks are enough. The height is checked after each,
  // because a climb in between would not show at the end.
  for (int32_t tick = 0; tick < 20; ++tick) {
    Tick();
    EXPECT_EQ(unit->Z(), 0) << unit->X();
  }
  EXPECT_TRUE(IsAt(*unit, {42, 10, 0}));
  Move(1, Vector3(40.5f, 10, 20), Status::Idle);  // onto it
  Tick(2);
  EXPECT_TRUE(IsAt(*unit, {40.5f, 10, 20}));
}

TEST_F(LayerUnitTest, TurnsAtItsSpeedUnlessItIsABuilding) {
  Unit(1).TurnSpeedSEC = 2;
  const auto unit = Start();
  unit->SetDirection(1);
  Tick();
  // A turn speed of 2 a second gives 0.1 in 50 ms.
  EXPECT_FLOAT_EQ(unit->Direction(), 0.1f);
  // The template is changed after the unit was made and still counts, since the unit reads it on
  // each turn. A building then turns fully, without waiting for a tick.
  Unit(1).UType = Zone::UnitInfo::UnitType::TYPE_BUILDING;
  unit->SetDirection(2);
  EXPECT_EQ(unit->Direction(), 2);
}

TEST_F(LayerUnitTest, JumpsUntilItStandsAndFliesWithinItsBand) {
  const auto unit = Start(kByClient);
  Apply<Zone::UnitJumpEvent>(1, 5.0f, 0.0f, 0.0f);
  Tick(5);
  EXPECT_GT(unit->Z(), 0.5f);
  Tick(25);
  EXPECT_TRUE(IsAt(*unit, {10, 10, 0}) && !unit->IsFallingDown());

  const auto flight = New<Zone::ComponentFieldChangeEvent>();
  flight->object_id = 1, flight->ComponentTag = 1, flight->Fields = New<BitSetFields>();
  // Field 0 switches the flight on, field 2 gives the height and field 3 the upper bound of the
  // band.
  flight->Fields->SetField(0, true), flight->Fields->SetField(2, 5.0f), flight->Fields->SetField(3, 10.0f);
  zone->doEvent(flight);
  Tick();
  ASSERT_TRUE(unit->IsZeroGravityFly());
  EXPECT_NEAR(unit->Z(), 5, 0.1f);
  // A rise at 100 for a whole second would go far beyond the band, so the height stops at 10.
  unit->ZeroGravityFly()->ZMove(100, 1000);
  EXPECT_FLOAT_EQ(unit->Z(), 10);

  // A field that is no number or flag changes nothing. Those behind are free.
  const LogRecorder log;
  flight->Fields->SetField(0, New<BitSetFields>()), flight->Fields->SetField(3, "high");
  flight->Fields->SetField(4, "own");
  zone->doEvent(flight);
  Tick();
  EXPECT_TRUE(unit->IsZeroGravityFly());
  EXPECT_EQ(unit->ZeroGravityFly()->MaxPosZ(), 10);
  EXPECT_EQ(unit->ZeroGravityFly()->SyncableFields->GetField<std::string>(4), "own");
  EXPECT_TRUE(log.Contains("Refused field 0") && log.Contains("Refused field 3"));
}

TEST_F(LayerUnitTest, CoolsItsSkillsDown) {
  Skill(5, {100}).CoolDownMS = 4000;
  Unit(1).BaseSkillID = New<Zone::LaunchSkill>(5);
  const auto unit = Start();
  const auto skill = unit->GetSkillState(5);
  EXPECT_TRUE(skill->TryLaunch());  // though it has no mana at all
  const auto faster = New<Fields>(1, Fields::MASK_FCR);
  faster->currentFCR = 0.25f;
  zone->doEvent(faster);
  Launch(1, 5);
  Tick(15);
  // The factor 0.25 shortens 4000 to 3000 ms, of which 15 ticks cover 750, a quarter.
  EXPECT_EQ(std::tuple(skill->FullCDTimeMS(), skill->CDPercent(), skill->TryLaunch()), std::tuple(3000, 0.25f, false));
  // Pausing the skill freezes its cool-down at 750 ms.
  skill->SetActive(SkillActiveState::DeactiveAndPause);
  Tick();
  EXPECT_EQ(skill->PassTimeMS(), 750);
  skill->SetActive(SkillActiveState::Active);
  const auto clear = New<Zone::PlayerCDEvent>(1);
  clear->SetIsAll(true), clear->SetIsClear(true);
  zone->doEvent(clear);
  // The clear event only marks the cool-down as finished; the next tick removes it.
  EXPECT_TRUE(skill->IsCD());
  Tick();
  EXPECT_FALSE(skill->IsCD());
}

TEST_F(LayerUnitTest, APauseStopsTheTimeOfAllButTheDead) {
  Skill(5, {1000}).CoolDownMS = 4000;
  Buff(1);
  const auto unit = Start();
  const auto item = AddItem(2, 3, {12, 10, 0}, 1000);
  const auto spell = AddSpell(3, 4, {14, 10, 0});
  GiveBuff(1, 5);
  Launch(1, 5);
  // Gathers a cool-down, an action, a buff, an item and a spell, so that one comparison covers
  // every clock. The percentage is scaled by 1000, the action's length, which gives its time in
  // ms.
  const auto times = [&] {
    return std::vector{unit->GetSkillState(5)->PassTimeMS(),
                       static_cast<int32_t>(unit->CurrentSkillAction()->ExpirePercent() * 1000),
                       unit->GetBuff(1)->LeftTimeMS(), item->ExpireTimeMS, spell->PassTimeMS()};
  };
  const auto pause = [&](bool on) {
    for (const uint32_t id : {1, 2, 3}) {
      const auto change = New<Zone::PauseStateChangeEvent>();
      change->object_id = id, change->Pause = on;
      zone->doEvent(change);
    }
  };
  Tick(2);
  const auto before = times();
  pause(true);
  Tick(5);
  EXPECT_EQ(times(), before);
  pause(false);
  Tick();
  // Two ticks before the pause and one after it make 150 ms, counted up or down from 1000. The
  // five paused ticks leave no trace and are not made up for.
  EXPECT_EQ(times(), (std::vector{150, 150, 850, 850, 150}));

  pause(true);
  // The field event leaves currentHP unset, which brings the unit to no health before the death
  // event arrives.
  const auto dead = New<Fields>(1, Fields::MASK_HP);
  zone->doEvent(dead);
  Apply<Zone::UnitDeadEvent>(1, 0, false, 1000);
  Tick(5);
  // Though still paused, the dead unit's time runs on: 250 of 1000 ms, and the buff falls from 850
  // to 600.
  EXPECT_EQ(unit->GetDeadTimeCD(), 0.25f);
  EXPECT_EQ(unit->GetBuff(1)->LeftTimeMS(), 600);
  Apply<Zone::UnitRebirthEvent>(1);  // before its time
  EXPECT_EQ(unit->GetDeadTimeCD(), 0);
}

TEST_F(LayerUnitTest, OneThatWasDeadWhenItCameIntoViewWaitsButDiesNoMore) {
  Unit(1).DeadEffect = Effect("dust");
  Start();
  const auto corpse = Record(2, {12, 10, 0});
  // This unit enters with the dead state in its record, so its death is old news. It must count
  // the time to its rebirth but not play the death effect again.
  corpse->status = static_cast<uint8_t>(Status::Dead);
  Apply<Zone::AddUnitEvent>(corpse);
  for (const uint32_t id : {1, 2}) Apply<Zone::UnitDeadEvent>(id, 0, false, 500);
  Tick();
  // One tick is 50 of the 500 ms.
  for (const uint32_t id : {1, 2}) EXPECT_EQ(zone->Objects().GetUnit(id)->GetDeadTimeCD(), 0.1f);
  EXPECT_EQ(heard, Lines{"dust"});
}

TEST_F(LayerUnitTest, PlaysTheActionsOfALaunchWithATickBetween) {
  const auto& actions = *Skill(5, {200, 200, 200}).ActionQueue;
  const auto frame = New<Zone::UnitActionData::KeyFrame>();
  frame->FrameMS = 100;
  frame->ChangeStatus = New<Zone::UnitActionData::StatusChange>();
  frame->ChangeStatus->IsCancelable = true;
  actions[0]->KeyFrames->Add(nullptr);  // as a damaged skill from a server may have it
  actions[0]->KeyFrames->Add(frame);
  const auto unit = Start();
  unit->OnSkillActionStart.Subscribe([this](auto&, auto& action) {
    heard.push_back(FormatText("{0} at {1}", action->CurrentActionIndex(), zone->LocalTimeMS()));
  });
  // The last argument doubles the speed: 200 ms become 100, and the key frame at 100 is due after
  // 50, that is, in the first tick.
  Launch(1, 5, 0, 2);
  const auto action = unit->CurrentSkillAction();
  Tick();
  EXPECT_TRUE(action->IsCancelableByMove);
  Tick(2);
  Apply<Zone::UnitSkillActionChangeEvent>(1, 2);
  Tick(2);
  // Action 0 ends at 100 ms and action 1 starts a tick later, at 150. The change event starts
  // action 2 at once, in the same tick time, without waiting for action 1 to finish.
  EXPECT_EQ(heard, (Lines{"0 at 0", "1 at 150", "2 at 150"}));
  EXPECT_TRUE(action->IsDone() && !unit->CurrentSkillAction() && action->ExpirePercent() == 1);
}

TEST_F(LayerUnitTest, ACombinationStepsOnAndRefusesAnActionThatItLacks) {
  Zone::SkillTemplate& combo = Skill(5, {100, 300});
  combo.IsSingleAction = combo.IsCoolDownWithAction = true;
  combo.SingleActionCoolDownMS = 200;
  Skill(6).IsSingleAction = true;
  const auto unit = Start();
  Launch(1, 5, 2);
  // The refused launch must leave nothing behind, neither a skill state nor a changed unit state.
  // An unknown skill throws instead.
  EXPECT_TRUE(log.Contains("Skill 5 has no action 2") && !unit->GetSkillState(5) &&
              unit->CurrentState() == Status::Idle);
  EXPECT_THROW(Launch(1, 99), Exception);
  Launch(1, 5, 0);
  Tick(5);
  // After 250 ms the next launch would still continue the combination. At 300 ms, the action's 100
  // plus the cool-down of 200, it begins anew with action 0.
  EXPECT_EQ(unit->GetSkillState(5)->NextAction(), 1);
  Tick();
  EXPECT_EQ(unit->GetSkillState(5)->NextAction(), 0);
  // Action 1 is the last of the two, so the next one wraps around to 0.
  Launch(1, 5, 1);
  EXPECT_EQ(std::pair(unit->CurrentSkillAction()->TotalTimeMS(), unit->GetSkillState(5)->NextAction()),
            std::pair(300, uint8_t{0}));
  unit->AddSkill(root->Templates()->GetSkill(6), false);
  // A combination without actions has nothing to wrap around; it must answer 0 rather than divide
  // by zero.
  EXPECT_EQ(unit->GetSkillState(6)->NextAction(), 0);
}

TEST_F(LayerUnitTest, KeepsOneBuffATemplateOrOneASender) {
  Buff(1).IsDuplicating = true;
  Buff(2).IsDuplicating = false;
  const auto unit = Start();
  for (const uint32_t sender : {5, 7}) GiveBuff(1, sender), GiveBuff(2, sender, 0);
  Lines held;
  for (const auto& buff : unit->GetBuffStatus())
    held.push_back(FormatText("{0} of {1}", buff->BuffID(), buff->SenderID));
  // A duplicating template holds one buff for each sender. The other template holds one in all,
  // and it still names its first sender.
  EXPECT_EQ(held, (Lines{"1 of 5", "1 of 7", "2 of 5"}));
  EXPECT_EQ(unit->GetBuff(2)->CDPercent(), 1);  // of no time
  Apply<Zone::UnitStopBuffEvent>(1, 1, 0);
  Apply<Zone::UnitStopBuffEvent>(1, 2, 9);
  // Neither 0 nor 9 is the sender of a held buff, and exactly one of the three goes.
  EXPECT_EQ(unit->GetBuffStatus().Count(), 2);
}

TEST_F(LayerUnitTest, ABuffPlaysItsEffectsAndGivesTheSizeBack) {
  const auto frame = [&](int32_t time, const char* name) {
    const auto made = New<Zone::BuffTemplate::KeyFrame>();
    made->FrameMS = time, made->Effect = Effect(name);
    return made;
  };
  Zone::BuffTemplate& buff = Buff(1);
  buff.BodySize = 3, buff.HitIntervalMS = 1000, buff.HitKeyFrame = frame(0, "hit"), buff.EndKeyFrame = frame(0, "end");
  buff.KeyFrames->Add(frame(50, "early")), buff.KeyFrames->Add(frame(300, "late"));
  const auto unit = Start();
  // The buff joins at 200 of its 400 ms. What was due before, the hit and the frame at 50, must
  // not be played late, so only the frame at 300 is heard.
  GiveBuff(1, 5, 400, 200);
  Tick(6);
  EXPECT_EQ(TakeHeard(), Lines{"late"});
  // Its time is over, but the buff keeps its place and its size until it is stopped or given anew.
  EXPECT_TRUE(unit->GetBuff(1)->IsDone() && unit->BodyBlockSize() == 3);
  GiveBuff(1, 5);
  Tick(2);
  Apply<Zone::UnitStopBuffEvent>(1, 1, 5);
  // From a start at 0 the hit and the early frame play once each. The end effect belongs to the
  // stop event, which also restores the body size.
  EXPECT_EQ(heard, (Lines{"hit", "early", "end"}));
  EXPECT_EQ(unit->BodyBlockSize(), 0.5f);
}

}  // namespace

}  // namespace QuarnCore::Game3D::Slave
