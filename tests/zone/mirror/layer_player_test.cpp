/*
 * Tests the client's own actor: how it turns the stick into predicted steps and position reports,
 * what it takes from the simulation's records, and how its moves, skills, agents and inventory
 * behave. Start enters a scene and adds the actor. A test then feeds input through the Send
 * methods or applies server events, runs ticks of 50 ms, and reads the actor's state and the
 * messages collected in sent. The stick acts in the tick that follows it, so the order of sending
 * and ticking matters. A walking actor covers 0.2 in a tick, on which the expected distances rest.
 */
#include "geometry/cmath_random.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/mirror/mirror_test.h"

namespace QuarnCore::Game3D::Slave {
namespace {

using Report = Zone::UnitUpdatePosAction;

struct LayerPlayerTest : MirrorTest {
  Ref<LayerPlayer> Start(Zone::SyncMode mode = kByClient, const Vector3& pos = {10, 10, 0}) {
    Enter(mode);
    return AddActor(pos);
  }
  // Sends the stick anew before each tick, so every one of them has fresh input. It goes through
  // zone->Actor(), so an actor must have been added before; with zero ticks nothing is sent.
  void Push(float angle, int32_t ticks = 1) {
    for (; ticks > 0; --ticks) {
      zone->Actor()->SendUnitAxisAngle(angle, 1, angle);
      Tick();
    }
  }
};

TEST_F(LayerPlayerTest, WalksByTheStickAndReportsOnlyChanges) {
  const auto actor = Start();
  Tick(3);
  EXPECT_EQ(TakeSent<Report>().size(), 1u);
  actor->SendUnitAxisAngle(2, 1, 2);  // only the last input of a tick counts
  Push(0, 2);
  Tick(2);
  const auto reports = TakeSent<Report>();
  // Two steps of 0.2 lead from 10 to 10.4 and make one report each. The two ticks without input
  // add no third, for nothing changes in them.
  ASSERT_EQ(reports.size(), 2u);
  EXPECT_TRUE(IsAt(*actor, {10.4f, 10, 0}) && reports[1]->pos == actor->Position() && reports[1]->st == Status::Move);
  // A stick without length ends the run but still turns the actor, here to 1.
  actor->SendUnitAxisAngle(0, 0, 1);
  Tick();
  EXPECT_EQ(std::pair(actor->CurrentState(), actor->Direction()), std::pair(Status::Idle, 1.0f));
}

TEST_F(LayerPlayerTest, ForwardsTheStickWhenTheServerMovesItAndTakesNoneWhileGuarding) {
  const auto actor = Start();
  sent.clear();
  zone->ActorSyncMode = Zone::SyncMode::ForceByServer;
  Push(0);
  // The change of mode has to go out ahead of the stick. The actor itself stays where it is,
  // because the server now moves it.
  ASSERT_EQ(sent.size(), 2u);
  EXPECT_TRUE(As<Zone::UnitSetSyncModeAction>(sent[0]) && As<Zone::UnitAxisAction>(sent[1]) &&
              IsAt(*actor, {10, 10, 0}));
  // This input is still waiting when the guard goes up, so it must be dropped along with the one
  // that Push sends during the guard.
  actor->SendUnitAxisAngle(0, 1, 0);
  EXPECT_FALSE(actor->SendUpdatePos({}, 0, Status::Idle, {}));
  actor->SendUnitGuard(true);
  Push(0);
  // sent was not emptied since the first Push, so the one stick message counted here is that
  // earlier one.
  EXPECT_EQ(TakeSent<Zone::UnitAxisAction>().size(), 1u);
}

TEST_F(LayerPlayerTest, ShowsWhatTheSimulationHasItDoAsSoonAsItGuards) {
  const auto actor = Start();
  Move(kActorID, {}, Status::Move);
  Tick();
  // While the client steers, a state from the simulation is kept but not shown. Raising the guard
  // gives up steering, and the kept state appears at once, without a tick.
  EXPECT_EQ(actor->CurrentState(), Status::Idle);
  actor->SendUnitGuard(true);
  EXPECT_EQ(actor->CurrentState(), Status::Move);
}

TEST_F(LayerPlayerTest, WithoutInputOnlyItsOwnRunGoesOn) {
  const auto actor = Start();
  // The cases run in turn on the same actor. Each starts from a run of two ticks, then something
  // happens, and 40 ticks without input show whether the run survived it.
  const std::tuple<const char*, std::function<void()>, Status> cases[] = {
      {"its own run", [] {}, Status::Move},
      {"guarding",
       [&] {
         actor->SendUnitGuard(true);
         Move(kActorID, {}, Status::Move);
         actor->SendUnitGuard(false);
       },
       Status::Idle},
      {"the server",
       [&] {
         zone->ActorSyncMode = Zone::SyncMode::ForceByServer;
         Tick();
         Move(kActorID, {}, Status::Move);
         zone->ActorSyncMode = kByClient;
       },
       Status::Idle},
      {"a stun",
       [&] {
         Move(kActorID, {}, Status::Stun);
         Tick();
         Move(kActorID, {}, Status::Move);
       },
       Status::Idle},
      {"a jump",
       [&] {
         actor->SendJump(0, 0, 5);
         Tick();
         actor->SendUnitAxisAngle(0, 0, 0);
       },
       Status::Idle},
  };
  for (const auto& [name, happens, after] : cases) {
    Push(0, 2);
    happens();
    Tick(40);
    EXPECT_EQ(actor->CurrentState(), after) << name;
    // The last report must agree with the state, or the host would go on believing in a run that
    // has ended.
    EXPECT_EQ(TakeSent<Report>().back()->st, after) << name;
  }
}

// Behind the change the host would ignore it.
TEST_F(LayerPlayerTest, ForwardsAPlaceThatItWasGivenBeforeItTellsThatTheServerTakesOver) {
  const auto actor = Start();
  Tick();
  // Drops what the first tick reported, so that only the place and the change of mode remain to be
  // counted and their indexes in sent are fixed.
  sent.clear();
  EXPECT_TRUE(actor->SendUpdatePos({12, 10, 0}, 1, Status::Move, {}));
  zone->ActorSyncMode = Zone::SyncMode::ForceByServer;
  Tick(2);
  ASSERT_EQ(sent.size(), 2u);
  EXPECT_TRUE(As<Zone::UnitSetSyncModeAction>(sent[1]));
  EXPECT_EQ(TakeSent<Report>().at(0)->pos, Vector3(12, 10, 0));
}

// The server's records tell where the actor was some ticks ago.
TEST_F(LayerPlayerTest, LateRecordsPullItBackOnlyWhenItCanNotBeSteered) {
  const auto actor = Start();
  std::vector<Vector3> trail;
  for (size_t tick = 0; tick < 30; ++tick) {
    // From the 16th tick on, each record is 15 ticks old and thus 3 behind the actor. If it were
    // obeyed, the actor would not reach 16, which is 30 steps of 0.2 from 10.
    if (tick >= 15) Move(kActorID, trail[tick - 15], Status::Move);
    Push(0);
    trail.push_back(actor->Position());
  }
  EXPECT_TRUE(IsAt(*actor, {16, 10, 0}));
  // A stun takes the steering away, so the same kind of old place is now obeyed, although the
  // stick is pushed in that tick.
  Move(kActorID, Vector3(13, 10, 0), Status::Stun);
  Push(0);
  EXPECT_TRUE(IsAt(*actor, {13, 10, 0}) && actor->CurrentState() == Status::Stun);

  sent.clear();
  // A forced place holds at once, without a tick, and is answered with a report of the new
  // position.
  Apply<Zone::UnitForceSyncPosEvent>(kActorID, Vector3(20, 20, 0), 1.0f, static_cast<uint8_t>(Status::Idle), Text(),
                                     0.0f);
  EXPECT_TRUE(IsAt(*actor, {20, 20, 0}) && TakeSent<Report>().at(0)->pos == actor->Position());
  // The simulation's jump event does not lift the actor; its own SendJump does, and immediately.
  Apply<Zone::UnitJumpEvent>(kActorID, 5.0f, 0.0f, 0.0f);
  EXPECT_FALSE(actor->IsFallingDown());
  actor->SendJump(0, 0, 5);
  EXPECT_TRUE(actor->IsFallingDown());
}

TEST_F(LayerPlayerTest, SlidesAroundUnitsAndStopsAtWalls) {
  const auto actor = Start();
  const auto other = Add(1, {11.1f, 10, 0});
  ActorMoves& moves = actor->Moves();
  // A step of 0.2 along x would leave 0.9 between the centres, less than the 1 that both bodies
  // need, so the actor does not move at all.
  const MoveBlockResult head_on = moves.PreBlockMove(0.2f, 0);
  EXPECT_TRUE(head_on.HasFlag(MoveResult::MOVE_RESULT_BLOCK_OBJ) && head_on.touched == other.get() &&
              IsAt(*actor, {10, 10, 0}));
  // Unlike the blocked step above, this one slides: it ends at the edge of the other body, with
  // MinStep to spare, and has gained some y on the way.
  EXPECT_EQ(moves.MoveImpactInternal(0.7f, 0.3f).result, MoveImpactResult::MOVE_RESULT_TOUCH_OBJ);
  EXPECT_NEAR(Vector3::Distance(actor->Position(), other->Position()), 1 + zone->MinStep(), 1e-4);
  EXPECT_GT(actor->Y(), 10);

  moves.PreSetPos({10.5f, 10, 0});
  // The centres are 0.6 apart after PreSetPos. The push leads straight away from the other unit
  // until they are 1 apart: 11.1 - 1 = 10.1.
  EXPECT_TRUE(moves.PreElasticOtherObjects() && IsAt(*actor, {10.1f, 10, 0}));
  EXPECT_EQ(moves.PreJumpTo(0, 10, 50).result, MoveResult::MOVE_SMOOTH);

  moves.PreSetPos({39.5f, 10, 0});
  // Only 0.1 is left to go, while a speed of 4 allows 0.2 in 50 ms, so the move arrives.
  EXPECT_TRUE(moves.PreMoveTo(39.6f, 10, 4, 50).HasFlag(MoveResult::MOVE_RESULT_ARRIVED));
  EXPECT_TRUE(moves.PreBlockMove(0.6f, 0).HasFlag(MoveResult::MOVE_RESULT_TOUCH_MAP_ALL));
  EXPECT_LT(actor->X(), 40);
}

// Two units stand before it, around whom it slides.
TEST_F(LayerPlayerTest, NoStepLeadsIntoAClosedGateThatLetsOutWhomItHasClosedOn) {
  Editor::DecorationData& gate = Place(scene->Decorations, "gate", {13, 10, 0});
  gate.Blockable = true;
  gate.RegionType = Editor::DecorationData::Shape::RECTANGLE;
  gate.W = 1;
  gate.H = 6;
  const auto actor = Start();
  Add(1, {12.2f, 8.8f, 0});
  Add(2, {12.2f, 11.4f, 0});
  // The gate is 1 wide and 6 high around (13, 10), which gives x from 12.5 to 13.5 and y from 7 to
  // 13. The actor's centre is what counts, not its body.
  const auto isInGate = [&] { return std::abs(actor->X() - 13) <= 0.5f && std::abs(actor->Y() - 10) <= 3; };
  ActorMoves& moves = actor->Moves();
  PseudoRandom dice(1);
  for (int32_t i = 0; i < 3000; ++i) {
    // The seed is fixed, so a failure comes back at the same step, whose number the assertion
    // prints.
    const float angle = CMath::RandomRadians(dice);
    if (i % 4 == 0) moves.PreElasticOtherObjects();
    if (i % 4 == 1) moves.PreJumpTo(angle, 8, kTickMS);
    if (i % 4 == 2) moves.MoveImpactInternal(angle, 0.4f);
    if (i % 4 == 3) moves.PreMoveTo(angle, 8, kTickMS);
    ASSERT_FALSE(isInGate()) << i;
    // Brings a strayed actor back, so that its steps keep meeting the gate, whose near side is 1.5
    // from this point.
    if (Vector3::Distance(actor->Position(), {11, 10, 0}) > 2) moves.PreSetPos({11, 10, 0});
  }
  // This place lies inside the gate, and PreSetPos puts the actor there all the same. Ten steps of
  // 0.2 must then lead it through to the far side.
  moves.PreSetPos({12.8f, 7.5f, 0});
  for (int32_t i = 0; i < 10; ++i) moves.PreMoveTo(0, 4, kTickMS);
  EXPECT_TRUE(IsAt(*actor, {14.8f, 7.5f, 0}));
}

TEST_F(LayerPlayerTest, PredictsASkillsDashUntilItIsNearItsTarget) {
  Zone::SkillTemplate& skill = Skill(5, {1000});
  skill.AttackBodyTouchRange = 0.2f;
  Zone::UnitActionData& action = *(*skill.ActionQueue)[0];
  action.IsFaceToTarget = true;
  const auto frame = New<Zone::UnitActionData::KeyFrame>();
  frame->Move = New<Zone::StartMove>();
  action.KeyFrames->Add(frame);
  const auto actor = Start();
  Add(1, {10, 13, 0}, 2);
  Launch(kActorID, 5, 0, 1, 1);
  Tick(8);
  // The dash ends 1.5 short of the target's centre at y 13, though the action still has time left
  // after 8 ticks.
  EXPECT_TRUE(IsAt(*actor, {10, 11.5f, 0}));
  EXPECT_EQ(actor->CurrentSkillState(), actor->GetSkillState(5));
  // A record without a place but with another state is enough to end the action.
  Move(kActorID, std::nullopt, Status::Idle);
  EXPECT_EQ(actor->CurrentSkillAction(), nullptr);

  bool turn = true;
  // turn starts as true, so that false shows it was written. The dash already faces the target;
  // after PreFaceTo(0) the target is a quarter turn aside, about 1.57, which is more than the
  // angle of 1.
  EXPECT_TRUE(actor->PreGetSkillAttackableFirstTarget((skill.AttackAngle = 1, skill), turn) && !turn);
  actor->PreFaceTo(0);
  EXPECT_TRUE(actor->PreGetSkillAttackableFirstTarget(skill, turn) && turn);
}

TEST_F(LayerPlayerTest, ASkillStoppedAsItsActionStartsPlaysNoDash) {
  const auto frame = New<Zone::UnitActionData::KeyFrame>();
  frame->Move = New<Zone::StartMove>();
  (*Skill(5, {50, 1000}).ActionQueue)[1]->KeyFrames->Add(frame);
  const auto actor = Start();
  Launch(kActorID, 5);
  // Subscribed after the launch, so the start it hears is that of the second action, the one with
  // the dash. The skill is stopped inside that callback, before the new action's key frames could
  // play.
  actor->OnSkillActionStart.Subscribe([this](auto&...) { Apply<Zone::PlayerSkillStopEvent>(kActorID, 5); });
  Tick(4);
  EXPECT_EQ(actor->CurrentSkillAction(), nullptr);
  EXPECT_TRUE(IsAt(*actor, {10, 10, 0}));
}

TEST_F(LayerPlayerTest, FollowsAChangedActionAndAStoppedPickBeforeTheUnitDoes) {
  Skill(5, {1000, 1000});
  const auto actor = Start();
  Launch(kActorID, 5);
  const auto hear = [this](const char* what) {
    return [this, what](LayerUnit& unit, auto&&...) {
      heard.push_back(FormatText("{0} {1} {2}", what, unit.GetSkillState(5)->CurrentActionID, !!unit.PickEvent()));
    };
  };
  actor->OnSkillActionStart.Subscribe(hear("start"));
  actor->OnSkillActionChanged.Subscribe(hear("change"));
  Apply<Zone::UnitSkillActionChangeEvent>(kActorID, 1);
  // The start of action 1 is told while the skill state still names action 0; the change is told
  // after the state has followed.
  EXPECT_EQ(TakeHeard(), (Lines{"start 0 False", "change 1 False"}));

  Apply<Zone::UnitStartPickObjectEvent>(kActorID, 1000, 0, Text());
  actor->OnActionChanged.Subscribe(hear("idle"));
  actor->OnStopPickObject.Subscribe(hear("stop"));
  Apply<Zone::UnitStopPickObjectEvent>(kActorID, Text());
  // The same holds for the pick: the idle state is announced while PickEvent is still set, and the
  // stop after it is gone.
  EXPECT_EQ(TakeHeard(), (Lines{"idle 1 True", "stop 1 False"}));
}

TEST_F(LayerPlayerTest, ALaunchDropsTheStickAndTheStickCancelsWhatAllowsIt) {
  (*Skill(5, {1000}).ActionQueue)[0]->IsCancelable = true;
  Unit(1).BaseSkillID = New<Zone::LaunchSkill>(5);
  const auto actor = Start();
  actor->SendUnitLaunchSkill(6);
  actor->SendUnitAxisAngle(0, 1, 0);
  actor->SendUnitLaunchNormalAttack();
  Tick();
  // Two launches in one tick make one request, and the stick pushed between them moves nothing.
  EXPECT_TRUE(IsAt(*actor, {10, 10, 0}) && TakeSent<Zone::UnitLaunchSkillRequest>().size() == 1);
  Launch(kActorID, 5);
  Push(2);
  // The action allows cancelling, so the stick ends it here and turns the actor. One stick message
  // goes out to tell the host, although the client steers.
  EXPECT_TRUE(!actor->CurrentSkillAction() && TakeSent<Zone::UnitAxisAction>().size() == 1 && actor->Direction() == 2);
}

TEST_F(LayerPlayerTest, AgentsStartAndEndATickLater) {
  struct Walker : AbstractAgent {
    bool IsEnd() const override { return steps >= 2; }
    bool IsDuplicate() const override { return false; }
    void BeginUpdate(int32_t) override { ++steps; }
    int steps = 0;
  };
  const auto actor = Start();
  const auto attach = [&](const std::string& name) {
    const auto agent = actor->Agents().AddAgentAs(New<Walker>());
    agent->OnStart.Subscribe([this, name](auto&) { heard.push_back("start " + name); });
    agent->OnEnd.Subscribe([this, name](auto&) { heard.push_back("end " + name); });
    return agent;
  };
  const auto first = attach("a"), second = attach("b");
  // An agent that is already attached is refused with a null result.
  EXPECT_EQ(actor->Agents().AddAgent(second), nullptr);
  Tick(3);
  attach("c");
  Apply<Zone::PlayerGuardEvent>(kActorID, true);
  // The agents allow no duplicate: a starts, but with b added it takes no step and tells no end,
  // while b ends after its two steps. The guard reaches c before any tick, so c ends without
  // having started.
  EXPECT_EQ(heard, (Lines{"start a", "start b", "end b", "end c"}));
  EXPECT_EQ(std::tuple(first->steps, second->steps, second->Owner()), std::tuple(0, 2, nullptr));
}

TEST_F(LayerPlayerTest, AnAgentThatWasDroppedInThisPassIsNotStepped) {
  struct Quitter : AbstractAgent {
    bool IsEnd() const override { return false; }
    bool IsDuplicate() const override { return true; }
    void BeginUpdate(int32_t) override { Layer().Dispose(); }
  };
  const auto actor = Start();
  for (int i = 0; i < 2; ++i) actor->Agents().AddAgent(New<Quitter>());
  // The first agent disposes the layer in the middle of the pass. The second must then be left
  // out, as its step would use a layer that is gone.
  EXPECT_NO_THROW(Tick());
  EXPECT_TRUE(zone->IsDisposed());
}

TEST_F(LayerPlayerTest, KeepsItsSlotsAndItsItemsCoolDowns) {
  Unit(1).InventorySize = 2;
  Item(5).UseCoolDownTimeMS = 100;
  const auto actor = Start();
  for (const int32_t slot : {0, 1, 2}) Apply<Zone::UnitSyncInventoryItemEvent>(kActorID, 5, slot, slot + 1);
  Apply<Zone::UnitSyncInventoryItemEvent>(kActorID, 99, 1, 7);
  // The lookup yields the count of 2 that was written to slot 1. Neither the write to slot 2,
  // beyond a size of 2, nor the one with template 99 has altered it.
  const auto slot = actor->Items().GetItemByTemplateID(5);
  EXPECT_EQ(std::pair(slot->Count, slot->Owner.lock()), std::pair(2, Ref<LayerUnit>(actor)));
  Apply<Zone::UnitUseItemEvent>(kActorID, 5);
  Tick();
  EXPECT_EQ(actor->Items().GetCoolDownItem(5)->PassTimeMS(), 50);
  Tick();
  // Two ticks make up the 100 ms, and a finished cool-down is removed rather than kept at its end.
  EXPECT_EQ(actor->Items().GetCoolDownItem(5), nullptr);
}

}  // namespace

}  // namespace QuarnCore::Game3D::Slave
