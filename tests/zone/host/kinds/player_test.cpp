/*
 * Drives one player unit through the actions a client may send and checks what the host makes of
 * them: where it stands, which state it is in, and which events it posts. Most tests make the hero
 * by their first hero() call, change templates or flags, pass an action through Do, let time run
 * and read the unit or the posted messages. Templates and the world are shared with the live unit,
 * so what its making depends on has to be set before that first call. Two steering modes recur:
 * the host moves the unit by stick and orders, or it takes over the positions that the client
 * reports.
 */
#include <cmath>
#include <limits>

#include "support/zone_host/zone_test.h"
#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/battle_codec.h"
#include "zone/data/messages/chat.h"
#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/messages/events/unit_field_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/data/messages/sync/forced_sync.h"
#include "zone/host/combat/collider.h"
#include "zone/host/kinds/player/state_follow_target.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/states/orders.h"
#include "zone/host/states/skill/state_skill.h"

namespace QuarnCore::Game3D::Host {
namespace {

class PlayerTest : public ZoneTest {
 protected:
  // These are template ids. The hero's unit takes skill 10 as its base skill, so Request(10) means
  // its own melee blow.
  static constexpr int32_t kHero = 1, kDummy = 2;
  // A jump reads NaN as "not set" and falls back to a default, while the other actions tested with
  // it are dropped. Infinity is refused in a jump too.
  static constexpr float kUnset = std::numeric_limits<float>::quiet_NaN();
  static constexpr float kEndless = std::numeric_limits<float>::infinity();

  PlayerTest() {
    Unit(kHero, UnitType::TYPE_PLAYER).BaseSkillID = MeleeSkill(10, 50);
    Unit(kDummy);
  }
  // It stands ready at (10, 10) from its first use.
  InstancePlayer& hero() {
    // Made late on purpose: a test can still change Unit(kHero), skills or World before it first
    // calls hero(). The 150 ms let the newcomer settle before the first action reaches it.
    if (!hero_) {
      hero_ = &AddPlayer(kHero, 1, {10, 10, 0});
      RunFor(150);
    }
    return *hero_;
  }
  // Sends the action, and takes a step.
  void Do(Ref<Zone::ObjectAction> action) {
    // Send without a step lets several actions meet in one and the same step, which some tests
    // need. Do gives each action a step of its own.
    Send(hero(), std::move(action));
    Step();
  }
  // Builds the action from its fields and fills in the leading 0u itself, so
  // Do<Zone::UnitStopMoveAction>() needs no arguments. Action can't be deduced, so a call without
  // angle brackets picks the overload above.
  template <class Action, class... Args>
  void Do(Args... args) {
    Do(New<Action>(0u, args...));
  }
  static Ref<Zone::UnitAxisAction> Axis(float distance, float angle) {
    auto axis = New<Zone::UnitAxisAction>();
    axis->distance = distance;
    // The unit is to face the way it walks, so one angle fills both fields; a NaN passed here
    // spoils both.
    axis->angle = axis->faceto = angle;
    return axis;
  }
  static Ref<Zone::ObjectAction> Report(const Vector3& pos, UnitActionStatus status = UnitActionStatus::Move) {
    return New<Zone::UnitUpdatePosAction>(0u, pos, 0.f, status, Text());
  }
  static Ref<Zone::ObjectAction> Request(int32_t skillID, std::optional<Vector3> pos = {}) {
    return New<Zone::UnitLaunchSkillRequest>(0u, skillID, false, 0u, pos);
  }
  std::string_view Doing() { return hero().States().CurrentState()->ClassName(); }

 private:
  InstancePlayer* hero_ = nullptr;
};

// The host steers here, so the reported (30, 30) must leave no trace. The stick's distance of 1000
// must not raise the speed: from x = 10 at 6 a second it stands at 16 after one second.
TEST_F(PlayerTest, TheJoystickMovesItAtItsOwnSpeedUntilItIsStopped) {
  Do(Report({30, 30, 0}));
  Do(Axis(1000, 0));
  RunFor(1000);
  EXPECT_NEAR(hero().X(), 16, 0.01);
  Do<Zone::UnitStopMoveAction>();
  RunFor(500);
  EXPECT_NEAR(hero().X(), 16, 0.01);
  EXPECT_EQ(hero().CurrentActionStatus(), UnitActionStatus::Idle);
}

TEST_F(PlayerTest, TheJoystickLeadsItOverALedgeAlsoDuringASkill) {
  // Twelve columns of height 4 are followed by eight of plain ground, so the edge lies at x = 12.
  // World has to be replaced before the first hero() call below.
  World = Voxel::DrawnWorlds::Draw(std::vector<std::string>(20, "444444444444........"));
  (*Skill(10).ActionQueue)[0]->TotalTimeMS = 5000;
  (*Skill(10).ActionQueue)[0]->IsControlMoveable = true;
  for (const bool strikes : {false, true}) {
    hero().Transport({10, 10, 4});
    if (strikes) Do(Request(10));
    Do(Axis(1000, 0));
    RunFor(1000);
    // The action lasts 5000 ms, so after one second the second round must still be in its skill.
    // That proves the walk over the edge happened during the skill and not after it.
    EXPECT_EQ(Doing() == "StateSkill", strikes);
    EXPECT_GT(hero().X(), 12) << strikes;
  }
}

TEST_F(PlayerTest, AClientThatMovesItIsBelievedWhileTheUnitCanBeSteered) {
  Do<Zone::UnitSetSyncModeAction>(Zone::SyncMode::MoveByClient_PreSkillByClient);
  EXPECT_FALSE(hero().IsSkillControllableByServer());
  // In this mode the stick must count for nothing. If it did, the unit would drift along x and
  // miss the exact position expected below.
  Do(Axis(1, 0));
  // The reported height lies a little under the ground, and the unit is expected on the ground at
  // z = 0.
  Do(Report({12, 13, -0.2f}));
  RunFor(200);
  EXPECT_EQ(hero().Position(), Vector3(12, 13, 0));
  EXPECT_EQ(hero().CurrentActionStatus(), UnitActionStatus::Move);
  // A client may report where it is, but not that it is dead: the position is taken, and the
  // status comes out as Idle.
  Do(Report({13, 13, 0}, UnitActionStatus::Dead));
  EXPECT_EQ(hero().CurrentActionStatus(), UnitActionStatus::Idle);

  // A stunned unit can't be steered, so its client's word doesn't count either. The extra step
  // lets the stun take hold before the report arrives, and x stays at the 13 of the last accepted
  // report.
  hero().TimeLines().SetStunTimeMS(1000);
  Step();
  Do(Report({20, 20, 0}));
  EXPECT_EQ(hero().X(), 13);
}

TEST_F(PlayerTest, AForcedWalkArrivesWhateverTheClientReportsAndIsToldToIt) {
  Do<Zone::UnitSetSyncModeAction>(Zone::SyncMode::MoveByClient_PreSkillByClient);
  bool arrived = false;
  hero().QueueUnitAction(GameData::Instance::ForcedMove{{16, 10, 0}}, [&] { arrived = true; });
  // Each step brings a report of the starting place, which would pull the unit back if it were
  // believed during the walk. The 60 steps are a bound, so that a walk that never arrives fails at
  // the ASSERT instead of hanging.
  for (int32_t step = 0; step < 60 && !arrived; ++step) Do(Report({10, 10, 0}));
  ASSERT_TRUE(arrived);
  EXPECT_NEAR(hero().X(), 16, 0.6);
  // The client has gone on reporting its own place, so it must be told once where the host has put
  // the unit. A second event, or one with another position, fails.
  const auto told = Posted<Zone::UnitForceSyncPosEvent>();
  ASSERT_EQ(told.size(), 1u);
  EXPECT_EQ(told[0]->Position, hero().Position());
}

TEST_F(PlayerTest, WhatSteeredItInOneModeSaysNothingInTheOther) {
  const auto byClient = New<Zone::UnitSetSyncModeAction>(0u, Zone::SyncMode::MoveByClient_PreSkillByClient);
  const auto byServer = New<Zone::UnitSetSyncModeAction>(0u, Zone::SyncMode::ForceByServer);
  Do(byClient);
  Do(Report({12, 10, 0}));
  EXPECT_EQ(hero().CurrentActionStatus(), UnitActionStatus::Move);
  // The Move status came from the client's report. Once the host steers, no stick is pushed, so
  // the unit has to fall back to Idle.
  Do(byServer);
  RunFor(200);
  EXPECT_EQ(hero().CurrentActionStatus(), UnitActionStatus::Idle);

  Do(Axis(1, 0));
  Do(byClient);
  RunFor(200);
  EXPECT_EQ(hero().CurrentActionStatus(), UnitActionStatus::Idle);
  // The stick pushed before the change of mode must be forgotten for good. The skill is run
  // because a return from StateSkill is a moment when an old stick could be taken up again; the
  // position must still be exactly (20, 10) afterwards.
  Do(Report({20, 10, 0}, UnitActionStatus::Idle));
  Do(byServer);
  Do(Request(10));
  RunFor(3000);
  EXPECT_EQ(hero().Position(), Vector3(20, 10, 0));
}

TEST_F(PlayerTest, DropsActionsWhoseNumbersAreNotFinite) {
  const auto flight = New<Zone::UnitAxis3DAction>();
  // The other fields are given usable values so that the one bad number is the reason for the
  // refusal. In the same way the unit to follow stands at (40, 40), where following it would show
  // as movement.
  flight->distance = 1;
  flight->XYControlSpeed = kUnset;
  const auto follow = New<Zone::UnitFollowTargetAction>(0u, Add(kDummy, 1, {40, 40, 0}).ID());
  follow->minDistance = kUnset;
  const Ref<Zone::ObjectAction> actions[] = {Axis(1, kUnset),
                                             Axis(kEndless, 0),
                                             flight,
                                             follow,
                                             Report({kUnset, 1, 0}),
                                             Request(10, Vector3(kEndless, 0, 0)),
                                             New<Zone::UnitFaceToAction>(0u, kEndless),
                                             New<Zone::UnitAttackToAction>(0u, 1.f, kUnset, 0.f, true),
                                             New<Zone::UnitJumpAction>(0u, 0.f, 1.f, kEndless, 1.f)};
  // Both modes are needed, because the stick is heeded in one and reports in the other: in the
  // wrong mode an action would be ignored anyway, and its check would prove nothing.
  for (const auto mode : {Zone::SyncMode::ForceByServer, Zone::SyncMode::MoveByClient_PreSkillByClient}) {
    Do<Zone::UnitSetSyncModeAction>(mode);
    for (const auto& action : actions) {
      // Gives the index in the array, so a failure names the action that got through.
      SCOPED_TRACE(&action - actions);
      Do(action);
      EXPECT_EQ(Doing(), "StateIdle");
      EXPECT_EQ(hero().Position(), Vector3(10, 10, 0));
      EXPECT_EQ(hero().Direction(), 0);
    }
  }
}

TEST_F(PlayerTest, AJumpTakesDefaultsForWhatIsNotSet) {
  Unit(kHero).JumpZSpeed = 20;
  Do<Zone::UnitJumpAction>(kUnset, kUnset, kUnset, kUnset);
  EXPECT_EQ(hero().CurrentActionStatus(), UnitActionStatus::Jump);
  EXPECT_EQ(hero().Gravity(), zone().Gravity());
  // One step of 0.05 s has passed since the take-off, so gravity has already taken its share from
  // the template's 20.
  EXPECT_NEAR(hero().ZSpeedSEC(), 20 - zone().Gravity() * 0.05f, 0.01);
  // A plain StartIdle is refused in mid-air and the jump goes on to its landing. StartIdle(true),
  // used by other tests, forces its way.
  EXPECT_FALSE(hero().StartIdle());
  ASSERT_TRUE(RunUntil([&] { return Doing() == "StateIdle"; }));
  EXPECT_EQ(hero().Position(), Vector3(10, 10, 0));
}

TEST_F(PlayerTest, ACustomMoveKeepsWhatAJumpLeavesUnsetAndRestoresItAll) {
  Do<Zone::UnitClientCustomMoveAction>(Text("climb"));
  // During a custom move the report is believed although the host steers otherwise. It puts the
  // unit at z = 3, and the unit must hang there without falling for the 300 ms below.
  Do(Report({11, 10, 3}));
  // Sets the second value alone, which becomes the move speed. The unset values must leave the
  // custom move's hold on gravity as it is, or the unit would drop from z = 3.
  Do<Zone::UnitJumpAction>(kUnset, 2.f, kUnset, kUnset);
  RunFor(300);
  EXPECT_EQ(hero().Position(), Vector3(11, 10, 3));
  EXPECT_EQ(hero().MoveSpeedSEC(), 2);

  // The stop has to undo everything at once: the speed goes from 2 back to 6, the substate is
  // cleared, and gravity pulls the unit down again.
  Do<Zone::UnitStopMoveAction>();
  EXPECT_EQ(hero().MoveSpeedSEC(), 6);
  EXPECT_FALSE(hero().CurrentActionSubstate());
  EXPECT_TRUE(RunUntil([&] { return hero().Z() == 0; }));
}

TEST_F(PlayerTest, ACustomMoveGivesBackOnlyTheSpeedThatItHasChanged) {
  // What counts is whether the speed at the end is still the one that the move itself has set. In
  // the second row jumps bring 0 to 2, something else sets 6, and 6 stays. In the last row nobody
  // interferes, so 2 goes back to 0.
  const struct {
    float before, leap, meanwhile, after;
  } cases[] = {
      {0, kUnset, 6, 6},  // it was rooted, and is freed
      {0, 2, 6, 6},
      {6, 2, 0, 0},  // it is rooted
      {0, 2, kUnset, 0},
  };
  for (const auto& [before, leap, meanwhile, after] : cases) {
    hero().SetMoveSpeed(before);
    Do<Zone::UnitClientCustomMoveAction>(Text("climb"));
    // Two jumps, first to 9 and then to leap, show that the speed given back is the one from
    // before the move and not the 9 between. With leap unset there is no jump at all.
    for (const float speed : {9.f, leap}) {
      if (!std::isnan(leap)) Do<Zone::UnitJumpAction>(kUnset, speed, kUnset, kUnset);
    }
    if (!std::isnan(meanwhile)) hero().SetMoveSpeed(meanwhile);
    Do<Zone::UnitStopMoveAction>();
    EXPECT_EQ(hero().MoveSpeedSEC(), after) << before << " " << leap << " " << meanwhile;
  }
}

TEST_F(PlayerTest, ACustomMoveThatDoesNotRunLeavesNothingBehind) {
  const auto custom = New<Zone::UnitClientCustomMoveAction>(0u, Text("climb"));
  Do(custom);
  // Stop, a new custom move and a jump all meet in the next step. The jump's speed of 99 and its
  // other values must not outlive that step's muddle, so speed and gravity are read after 3
  // seconds.
  Send(hero(), New<Zone::UnitStopMoveAction>());
  Send(hero(), custom);
  Do<Zone::UnitJumpAction>(kUnset, 99.f, 0.f, 1.f);
  RunFor(3000);
  EXPECT_EQ(hero().MoveSpeedSEC(), 6) << "it had been stopped";
  EXPECT_EQ(hero().Gravity(), zone().Gravity());

  // Here the move is begun and stopped within one step, so the stop finds nothing running yet. It
  // must still keep the move from starting later.
  Send(hero(), custom);
  Do<Zone::UnitStopMoveAction>();
  EXPECT_EQ(hero().Gravity(), zone().Gravity()) << "it had yet to begin";
  EXPECT_EQ(hero().CurrentActionStatus(), UnitActionStatus::Idle);
  EXPECT_FALSE(hero().CurrentActionSubstate());

  Do(custom);
  hero().TimeLines().SetStunTimeMS(100);
  RunFor(300);
  EXPECT_FALSE(hero().CurrentActionSubstate()) << "a stun has ended it";

  // A forced idle order keeps a custom move from starting. The refused move must not have switched
  // off gravity on its way in.
  hero().changeState(NewIdleOrder(hero(), OrderKind::Forced, 1, nullptr));
  Step();
  Do(custom);
  EXPECT_EQ(hero().Gravity(), zone().Gravity()) << "it was refused";
  EXPECT_EQ(hero().CurrentActionStatus(), UnitActionStatus::Idle);
}

TEST_F(PlayerTest, HugeNumbersOfItsClientLeaveItAtAFinitePlace) {
  // Skill 11 launches a spell and leaps at its target, so wild target points reach both the
  // spell's flight and the hero's own. It joins the template's skills before hero() is first
  // called.
  AddAction(11).Spell = Launch(1);
  (*Skill(11).ActionQueue)[0]->IsJumpToTarget = true;
  Unit(kHero).Skills->Add(New<Zone::LaunchSkill>(11));
  Spell(1).MType = SpellTemplate::MotionType::Cannon;
  InstancePlayer& leader = AddPlayer(kHero, 1, {20, 20, 0}, "leader");
  // Ordinary values stand beside ones that break arithmetic: 1e-40 is below the smallest normal
  // float, 1e20 overflows when squared, and 3e38 when doubled.
  const std::array numbers{0.f, 1.f, 12.f, 1e-40f, 1e9f, -1e9f, 1e20f, 3e38f, -3e38f};
  PseudoRandom random(7);
  const auto any = [&] { return numbers[random.Next(numbers.size())]; };
  const auto point = [&] { return Vector3{any(), any(), any()}; };
  const std::function<Ref<Zone::ObjectAction>()> makers[] = {
      [&] { return Axis(1, any()); },
      [&] { return Report(point()); },
      [&] {
        // A usable x and y with any height gets further than a wholly random point, which mostly
        // lies far off the map.
        return Report({12, 12, any()});
      },
      [&] { return Request(10 + random.Next(2), point()); },
      [&] { return New<Zone::UnitStopMoveAction>(); },
      [&] { return New<Zone::UnitClientCustomMoveAction>(); },
      [&] { return New<Zone::UnitSetSyncModeAction>(0u, static_cast<Zone::SyncMode>(random.Next(3))); },
      [&] {
        // The braces make the any() calls run from left to right; as plain function arguments they
        // could run in any order. The same holds for the attack action below.
        return New<Zone::UnitJumpAction>(Zone::UnitJumpAction{0, any(), any(), any(), any()});
      },
      [&] {
        return New<Zone::UnitAttackToAction>(Zone::UnitAttackToAction{0, any(), any(), any(), true});
      },
      [&] {
        auto follow = New<Zone::UnitFollowTargetAction>(0u, leader.ID());
        follow->minDistance = any(), follow->maxDistance = any(), follow->tpDistance = any();
        follow->slotIndex = random.Next(3);
        return follow;
      },
  };
  for (int32_t round = 0; round < 1500; ++round) {
    Do(makers[random.Next(std::size(makers))]());
    // The leader is brought back regularly, so that following leads to a sensible place again and
    // not just to wherever it has been left.
    if (round % 5 == 0) leader.Transport({20, 20, 0});
    // Most rounds last one step, which lets actions interrupt each other. About one in eight runs
    // on for 1500 ms, so that jumps, skills and spells can play out.
    RunFor(random.Next(8) == 0 ? 1500 : 50);
    for (const InstanceSpell* spell : zone().Objects().AllSpells()) {
      ASSERT_TRUE(std::isfinite(spell->X()) && std::isfinite(spell->Y()) && std::isfinite(spell->Z())) << round;
    }
    const Vector3 pos = hero().Position();
    // Finite numbers are not enough: the unit must also still belong to a cell of the space.
    ASSERT_TRUE(std::isfinite(pos.X) && std::isfinite(pos.Y) && std::isfinite(pos.Z) && hero().CurrentSpaceCell())
        << round << " " << Doing() << " " << pos.X << " " << pos.Y << " " << pos.Z;
    ASSERT_TRUE(std::isfinite(hero().Direction()) && std::isfinite(hero().ZSpeedSEC())) << round << " " << Doing();
  }
}

TEST_F(PlayerTest, ItsPhysicsWaitsForItsClientOfWhichTheSceneHearsOnce) {
  int32_t told = 0;
  // Subscribed before hero() makes the player, so the count covers its arrival, the lost
  // connection and the UnitReadyAction together, and one call is the limit for all of them.
  zone().OnPlayerReady.Subscribe([&](auto&&...) { ++told; });
  hero().OnDisconnected();
  // Without its client it must hang at z = 5; the fall begins when the client says that it is
  // ready.
  hero().Transport({10, 10, 5});
  RunFor(500);
  EXPECT_EQ(hero().Z(), 5);
  Do<Zone::UnitReadyAction>();
  EXPECT_TRUE(RunUntil([&] { return hero().Z() == 0; }));
  EXPECT_EQ(told, 1);
}

TEST_F(PlayerTest, TheLatestRequestWaitsForTheRunningSkill) {
  Unit(kHero).Skills->AddRange(std::array{MeleeSkill(11, 1), MeleeSkill(12, 1)});
  // No skill may break off another, so 11 has to wait for 10. When 12 arrives it takes the waiting
  // place, and 11 is never launched.
  for (const int32_t id : {10, 11, 12}) (*Skill(id).ActionQueue)[0]->IsCancelableBySkill = false;
  std::vector<int32_t> launched;
  const Subscription watch =
      hero().OnLaunchSkill.Listen([&](InstanceUnit&, SkillState& skill) { launched.push_back(skill.ID()); });
  for (const int32_t id : {10, 11, 12}) Do(Request(id));
  RunFor(2000);
  EXPECT_EQ(launched, std::vector({10, 12}));
  std::vector<bool> answers;
  for (const auto& response : Posted<Zone::UnitLaunchSkillResponse>()) answers.push_back(response->IsLaunched);
  // Each request is answered at once and once. Skill 12 is answered with false because it had to
  // wait, and its launch later on brings no second answer.
  EXPECT_EQ(answers, std::vector({true, false, false}));
}

TEST_F(PlayerTest, TheStickAndTheNextSkillCancelOnlyWhatAllowsIt) {
  Unit(kHero).Skills->Add(MeleeSkill(11, 1));
  // A reference into the shared template: the flags changed in each round below apply to the
  // skills that the hero starts from then on.
  Zone::UnitActionData& action = *(*Skill(10).ActionQueue)[0];
  // The long action keeps skill 10 running through both waits of 100 ms, so it is the wish that
  // ends it and not the clock. Without cooldowns it can be started anew in every round.
  action.TotalTimeMS = 5000;
  Skill(10).CoolDownMS = Skill(11).CoolDownMS = 0;
  // Each row allows one way of cancelling and forbids the other, so a wish that looked at the
  // wrong flag would show. In the first row the stick meets a skill that only another skill may
  // cancel, and skill 10 goes on.
  const struct {
    Ref<Zone::ObjectAction> wish;
    bool byMove, bySkill;
    std::string_view after;
  } cases[] = {
      {Axis(1, 0), false, true, "StateSkill 10"},
      {Axis(1, 0), true, false, "StatePlayerControlMove"},
      {Request(11), true, false, "StateSkill 10"},
      {Request(11), false, true, "StateSkill 11"},
  };
  for (const auto& [wish, byMove, bySkill, after] : cases) {
    action.IsCancelable = byMove;
    action.IsCancelableBySkill = bySkill;
    Do(Request(10));
    RunFor(100);
    Do(wish);
    RunFor(100);
    const auto* skill = hero().States().CurrentAs<StateSkill>();
    EXPECT_EQ(skill ? FormatText("{0} {1}", Doing(), skill->SkillData().ID) : std::string(Doing()), after);
    hero().StartIdle(true);
    Step();
  }
  for (const bool byMove : {false, true}) {
    action.IsCancelable = byMove;
    Do(Request(10));
    RunFor(100);
    // A walk ordered on the host obeys the same flag as the stick, and its return value says
    // whether it was accepted.
    EXPECT_EQ(hero().StartMoveTo({20, 10, 0}), byMove);
  }
}

TEST_F(PlayerTest, ASkillThatMayBeSwitchedOffEndsAtItsOwnNextRequestAndAtNoOther) {
  Unit(kHero).Skills->Add(MeleeSkill(11, 1));
  Skill(10).IsManuallyCancelable = true;
  Zone::UnitActionData& action = *(*Skill(10).ActionQueue)[0];
  action.TotalTimeMS = 5000;
  Skill(10).CoolDownMS = Skill(11).CoolDownMS = 0;
  const struct {
    int32_t next;
    bool bySkill;
    // Its own request ends skill 10 only if the action may also be cancelled by a skill: the first
    // row forbids that, and the skill goes on. In the last row it ends, and the hero stays idle
    // although there is no cooldown.
    std::string_view after;
  } cases[] = {{10, false, "StateSkill"}, {11, true, "StateSkill"}, {10, true, "StateIdle"}};
  for (const auto& [next, bySkill, after] : cases) {
    action.IsCancelableBySkill = bySkill;
    Do(Request(10));
    RunFor(100);
    Do(Request(next));
    RunFor(1000);
    EXPECT_EQ(Doing(), after) << next;
    hero().StartIdle(true);
    Step();
  }
  // A request left waiting would come up when the next skill ends. Skill 10 lasts 5000 ms, so if
  // it had begun again after skill 11, the hero would still be in StateSkill after these 2000 ms.
  hero().Caster().launchSkill(11, {});
  RunFor(2000);
  EXPECT_EQ(Doing(), "StateIdle") << "the request that ended the skill has begun it again";
}

TEST_F(PlayerTest, InGuardModeItTakesItemsFirstAndThenTheNearestEnemy) {
  Item(1).Pickable = true;
  Item(1).PickTimeMS = 100;
  Item(1).GotCoolDownTimeMS = 0;
  // The far enemy is added first, so that the order of their making can't pass for nearness. The
  // enemies stand 4 and 2.5 from the hero, and the item 1.5.
  const InstanceUnit& far = Add(kDummy, 2, {14, 10, 0});
  const InstanceUnit& near = Add(kDummy, 2, {10, 12.5f, 0});
  const InstanceItem& item = AddItem(1, 1, {10, 8.5f, 0});
  Do<Zone::UnitGuardAction>(true);
  ASSERT_TRUE(RunUntil([&] { return far.IsDead(); }));
  std::vector<uint32_t> focused;
  for (const auto& focus : Posted<Zone::PlayerFocuseTargetEvent>()) focused.push_back(focus->targetUnitID);
  EXPECT_EQ(focused, std::vector({item.ID(), near.ID(), far.ID()}));
  EXPECT_FALSE(item.Enable());
}

TEST_F(PlayerTest, FightsOnTheWayOnlyWhenItIsToldTo) {
  Unit(kHero).MoveSpeedSEC = 3;
  Do<Zone::UnitGuardAction>(true);
  const InstanceUnit& enemy = Add(kDummy, 2, {30, 12, 0});
  // The enemy stands 2 beside the road and guard mode is on, yet the last argument forbids
  // fighting on the way, so its health must be untouched. The way back with true must kill it.
  Do<Zone::UnitAttackToAction>(50.f, 10.f, 0.f, false);
  ASSERT_TRUE(RunUntil([&] { return hero().X() == 50; }));
  EXPECT_EQ(enemy.CurrentHP(), 100);
  Do<Zone::UnitAttackToAction>(10.f, 10.f, 0.f, true);
  ASSERT_TRUE(RunUntil([&] { return hero().X() == 10; }));
  EXPECT_TRUE(enemy.IsDead());

  Do<Zone::UnitAttackToAction>(10.f, 10.f, 0.f, false);
  RunFor(150);
  EXPECT_EQ(Doing(), "StateIdle") << "it was there already";
}

TEST_F(PlayerTest, FollowsALeaderAlsoThroughATransport) {
  InstancePlayer& leader = AddPlayer(kHero, 1, {20, 10, 0}, "leader");
  Do<Zone::UnitFollowTargetAction>(leader.ID());
  EXPECT_TRUE(RunUntil([&] { return Collider::Distance(hero(), leader) <= 1.5f; }));
  // In a ring, too.
  Send(leader, New<Zone::UnitFollowTargetAction>(0u, hero().ID()));
  Step();
  // No step lies between this and the check, so Transport itself has to bring the follower along.
  // As the two follow each other, it must also not chase round the ring without end.
  leader.Transport({50, 50, 0});
  EXPECT_GT(hero().X(), 45);

  // An order to follow itself ends the following and guard mode, and the client is told so. The
  // leader's next transport then leaves the hero where it is.
  Do<Zone::UnitFollowTargetAction>(hero().ID());
  EXPECT_FALSE(hero().IsGuard());
  EXPECT_FALSE(Posted<Zone::PlayerGuardEvent>().back()->guard());
  leader.Transport({10, 10, 0});
  EXPECT_GT(hero().X(), 45);
}

TEST_F(PlayerTest, AFollowerKeepsItsPlaceInTheColumn) {
  Unit(kHero).BodySize = 1;
  Zone::UnitFollowTargetAction act;
  // With two bodies of size 1 the nearest place is 2 to 3 away. Slot 2 is the third place: 2 * (2
  // + 1) = 6, and again 1 more as the upper bound.
  const FollowOrder first(act, hero(), hero());
  EXPECT_EQ(std::pair(first.minDistance, first.maxDistance), std::pair(2.f, 3.f));
  act.slotIndex = 2;
  const FollowOrder third(act, hero(), hero());
  EXPECT_EQ(std::pair(third.minDistance, third.maxDistance), std::pair(6.f, 7.f));
}

TEST_F(PlayerTest, ADeadOneStillChatsAndAsksButDoesNotMove) {
  using enum Zone::ChatMessageType;
  // Long enough for the hero to stay dead through the whole test.
  Unit(kHero).DeadTimeMS = 60'000;
  hero().Kill();
  Do(Axis(1, 1));
  EXPECT_EQ(hero().Direction(), 0);

  // Two of these four go through. A player may not speak as the system and "nobody" is no player
  // here, while the hero's own id and its force can be reached.
  const std::pair<Zone::ChatMessageType, const char*> chats[] = {
      {SystemToAll, ""}, {PlayerToPlayer, "nobody"}, {PlayerToPlayer, "player"}, {PlayerToForce, ""}};
  for (const auto& [to, uuid] : chats) {
    const auto chat = New<Zone::ChatAction>();
    chat->To = to;
    chat->TargetPlayerUUID = uuid;
    Do(chat);
  }
  const auto posted = Posted<Zone::ChatEvent>();
  ASSERT_EQ(posted.size(), 2u);
  EXPECT_EQ(posted[0]->ToPlayerUUID, "player");
  EXPECT_EQ(posted[1]->Force, 1);

  // One of the two ids is filled in. The answer must hold one entry, so an id without a player is
  // left out and doesn't spoil the rest.
  const auto ids = New<Array<uint32_t>>(2);
  (*ids)[0] = hero().ID();
  Do<Zone::UnitGetStatisticRequest>(ids);
  const auto statistics = Posted<Zone::UnitGetStatisticResponse>().at(0)->Statistics;
  ASSERT_EQ(statistics->Count(), 1);
  EXPECT_EQ(statistics->Get(hero().ID())->DeadCount, 1);
}

TEST_F(PlayerTest, CancelsOnlyBuffsThatAllowIt) {
  Buff(1).IsCancelBySelf = true;
  Buff(2).IsCancelBySelf = false;
  for (const int32_t id : {1, 2}) {
    hero().AddBuff(id, 1);
    Do<Zone::UnitCancelBuffAction>(id);
    EXPECT_EQ(hero().HasBuff(id), id == 2);
  }
}

TEST_F(PlayerTest, ItsQuestsChangeWhenTheQuestSystemConfirms) {
  // This merely asks the quest system. The quest counts as accepted after the adapter's handler
  // has been called, as that system would do, and a step has passed.
  hero().DoAcceptQuest("q", "");
  Step();
  EXPECT_FALSE(hero().IsQuestAccepted("q"));
  zone().QuestAdapter().OnQuestAcceptedHandler("player", "q");
  zone().QuestAdapter().OnQuestStatusChangedHandler("player", "q", "wolves", "3");
  Step();
  EXPECT_TRUE(hero().IsQuestAccepted("q"));
  EXPECT_EQ(hero().GetQuestStatus("q", "wolves"), "3");
  EXPECT_EQ(hero().doQuestCommitted("q")->State, Data::QuestState::Commited);
  EXPECT_FALSE(hero().doQuestDropped("q"));
  EXPECT_FALSE(hero().doQuestAccepted(""));
}

TEST_F(PlayerTest, ItsClientGetsACopyOfItsRecord) {
  hero().Transport({10.123f, 10, 0});
  const Ref<Zone::LockActorEvent> lock = hero().GenLockActorEvent("Ann", 20, 30, 50);
  // The name is put into the copy. If the event shared the hero's own record, the last check would
  // find "Ann" there instead of "player".
  EXPECT_EQ(lock->UnitData->Name, "Ann");
  EXPECT_EQ(lock->UnitData->ObjectID, hero().ID());
  EXPECT_EQ(lock->UnitData->pos, hero().Position());
  EXPECT_EQ(lock->Skills->baseSkill->ID, 10);
  EXPECT_EQ(hero().GenSyncUnitInfo(false)->Name, "player");
}

// A frame that it can't read ends its connection.
TEST_F(PlayerTest, ItsClientCanReadVariablesAndFieldsThatHoldAnObject) {
  const Any dummy = Hold<IZoneUnit>(Add(kDummy, 1, {12, 10, 0}));
  const auto party = New<ArrayList<Ref<IZoneUnit>>>();
  const auto mixed = New<ArrayList<Any>>(), words = New<ArrayList<Any>>();
  const auto places = New<ArrayList<Vector3>>(ArrayList<Vector3>{{1, 2, 3}});
  const auto posts = New<HashMap<std::string, Vector3>>(HashMap<std::string, Vector3>{{"gate", {1, 2, 3}}});
  party->Add(dummy.As<Ref<IZoneUnit>>());
  mixed->Add(party);
  mixed->Add(dummy);
  words->Add("a");
  // The order matters, as the checks go by index: the client gets the first seven, 0 to 6, without
  // their value, and the last three whole. Among the seven are units, lists and maps of unsuitable
  // content, and a very long string.
  const std::pair<Text, Any> variables[] = {{"ally", dummy},
                                            {"party", party},
                                            {"mixed", mixed},
                                            {"saga", std::string(32767, 'x')},
                                            {"places", places},
                                            {"posts", posts},
                                            {"array", New<Array<Vector3>>(2)},
                                            {"words", words},
                                            {"bytes", New<IO::ByteArray>(3)},
                                            {"score", 7}};
  const auto component = New<Zone::ComponentFieldChangeEvent>();
  component->Fields = New<BitSetFields>();
  int32_t slot = 0;
  for (const auto& [key, value] : variables) {
    // Each value travels by three routes, as a variable of the player, as one of the zone and as a
    // component field, because each must keep the frame readable.
    hero().AddEnvironmentVar(key, value, true);
    static_cast<IZone&>(zone()).AddEnvironmentVar(key, value, true);
    component->Fields->SetField(slot++, value);
  }
  Step();

  GameData::BattleCodec codec(DataRoot->Templates(), true);
  // Sends a message through the codec and back, as it would reach the client. A failure on either
  // side is reported here, so callers may ignore the result.
  const auto received = [&](const Ref<Object>& message) {
    IO::ByteSegment bytes;
    Ref<Object> read;
    EXPECT_TRUE(codec.doEncode(message, bytes) && codec.doDecode(bytes, read));
    return read;
  };
  const auto lock = Cast<Zone::LockActorEvent>(received(hero().GenLockActorEvent("Ann", 20, 30, 50)));
  for (const auto& vars : {lock->CurrentPlayerVars, lock->CurrentZoneVars}) {
    for (int32_t i = 0; i < 7; ++i) EXPECT_FALSE((*vars)[i]->Value) << i;
    EXPECT_EQ((*vars)[7]->Value.As<Ref<ArrayList<Any>>>()->Count(), 1);
    EXPECT_EQ((*vars)[8]->Value.As<Ref<IO::ByteArray>>()->Length(), 3);
    EXPECT_EQ((*vars)[9]->Value.As<int32_t>(), 7);
  }
  const auto fields = Cast<Zone::ComponentFieldChangeEvent>(received(component))->Fields;
  for (slot = 0; slot < 10; ++slot) EXPECT_EQ(!fields->GetField<Any>(slot), slot < 7) << slot;
  // What they hold is not looked at; it is enough that each change sent on its own can be encoded
  // and read.
  for (const auto& evt : Posted<Zone::SyncEnvironmentVarEvent>()) received(evt);
  for (const auto& evt : Posted<Zone::PlayerSyncEnvironmentVarEvent>()) received(evt);
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
