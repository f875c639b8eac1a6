/*
 * Plays the runner mini game frame by frame and checks what soldiers, gates, walls and bosses do
 * to one another. The fixture builds objects from markup, lets a script start them and collects
 * four script events, which TakeHeard hands over. Contacts follow from start positions and step
 * counts, so a changed speed or size moves them. A Step without a time takes 0.02 s, as 50 steps
 * carry a soldier 5 units.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "client/mini_game/charactor_move.h"
#include "client/mini_game/obstruct.h"
#include "client/mini_game/soldier_ctrl.h"
#include "engine/physics/collider.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/transform.h"
#include "support/client/stage_world.h"

namespace QuarnCore::Client::Runner {
namespace {

using Engine::SceneObject;
using Engine::Vector3;

// Scripts bear the soldiers and set the obstacles up. The player's run 5 units a second toward -z.
class RunnerGame : public testing::Test, public Support::StageWorld {
 protected:
  using StageWorld::Run;

  RunnerGame() {
    for (const char* name : {"AddScore", "SoldierOffset", "SoldierCopy", "BattleEnd"}) {
      Hear(std::string("Event.MiniGame.") + name);
    }
  }
  void TearDown() override { EXPECT_EQ(TakeFailures(), Texts()); }

  Ref<SoldierCtrl> Soldier(int hp, int faction = 1, int z = 0) {
    const auto object = Make(R"(<object name="Soldier">
      <component class="SoldierCtrl"/><component class="Body"/><component class="CapsuleCollider"/>
      <object name="model"/><object name="ying"/><object name="fx_blue" active="false"/></object>)");
    object->GetTransform()->SetParent(lane->GetTransform());
    // Soldier and Obstacle both replace the global it, so a later Run speaks to the one made last.
    // bosses is nil unless the test has set it before.
    SetGlobal("it", object->Get<SoldierCtrl>());
    Run("it:Birth(V3(0, 0, " + std::to_string(z) + "), " + std::to_string(hp) + ", " + std::to_string(faction) +
        ", bosses)");
    return object->Get<SoldierCtrl>();
  }
  Ref<SceneObject> Line(const std::string& name, float z) {
    const auto line = Make("<object name='" + name + R"('><component class="BoxCollider" IsTrigger="true" Size="9,9,1"/>
      <object name="numText"><component class="TextMesh"/></object>
      <object name="fx_boss" active="false"><component class="Particles"/></object></object>)");
    line->GetTransform()->SetPosition({0, 0, z});
    return line;
  }
  // The settings are kind, count, movement and width: "4, 5, 0, 0" is a wall with 5 hit points
  // that stands still.
  Ref<Obstruct> Obstacle(const std::string& settings) {
    const auto obstacle = Line("Obstacle", -4)->Add<Obstruct>();
    SetGlobal("it", obstacle);
    Run("it:Init(" + settings + ") it:SetDestoryEvent(function() note('destroyed') end)");
    return obstacle;
  }

  const Ref<SceneObject> lane = SceneObject::Create("Lane");
};

TEST_F(RunnerGame, ASoldierAndAnObstacleTradeHitPointsUntilOneHasNone) {
  const auto wall = Obstacle("4, 5, 0, 0");
  const auto first = Soldier(3);
  // The soldier's 3 hit points go one at a time, each with an event, and leave the wall 2. The
  // soldier is spent but not yet removed.
  Step(40);
  EXPECT_EQ(TakeHeard(), Texts(3, "SoldierOffset type=3"));
  EXPECT_EQ(wall->numText->Content, "2");
  EXPECT_TRUE(wall->fx_hurt->Owner()->Active());
  EXPECT_TRUE(first->GetTransform()->Find("fx_blue")->Owner()->Active());

  // The wall must be hit as a solid box too. The second soldier pays 2 of its 3 points and still
  // ends at -5, so the wall has not held it up.
  wall->Owner()->Get<Engine::BoxCollider>()->IsTrigger = false;
  const auto second = Soldier(3);
  Step(50);
  EXPECT_EQ(TakeNotes(), "destroyed");
  EXPECT_FALSE(Alive(first) || Alive(wall));
  EXPECT_EQ(second->GetTransform()->LocalScale(), Vector3::One);
  EXPECT_EQ(second->Owner()->Get<Engine::CapsuleCollider>()->Radius, 0.5f);
  EXPECT_NEAR(second->GetTransform()->Position().Z, -5, 0.01);
}

TEST_F(RunnerGame, AGateMultipliesOnceAndATrapTakesEveryHitPoint) {
  const auto gate = Obstacle("2, 3, 0, 0");
  EXPECT_EQ(gate->numText->Content, "X3");
  Soldier(2);
  Step(50);
  // Two hit points times 3 are 6, so 4 are new, as two copies with 2 each. The copies must not be
  // multiplied again by the same gate.
  EXPECT_EQ(TakeHeard(), Texts{"SoldierCopy num=4"});
  ASSERT_EQ(lane->GetTransform()->ChildCount(), 3);
  for (int index = 0; const float x : {-0.06f, 0.06f, 0.02f}) {
    EXPECT_NEAR(lane->GetTransform()->Child(index++)->Position().X, x, 1e-6);
  }
  Obstacle("3, 0, 0, 0")->GetTransform()->SetPosition({0, 0, -8});
  Step(100);
  EXPECT_EQ(TakeHeard(), Texts(6, "SoldierOffset type=3"));
  EXPECT_EQ(lane->GetTransform()->ChildCount(), 0);
}

TEST_F(RunnerGame, EnemiesHurtEachOtherAndOneAtTheDeadLineStopsAll) {
  Line("front_line", -3), Line("dead_line", 3);
  // own and enemy run at each other and trade one point. The enemy then reaches dead_line, and
  // behind, which has met nothing, must stop too.
  const auto own = Soldier(1), enemy = Soldier(3, 2, -4), behind = Soldier(1, 2, -40);
  Step(100);
  EXPECT_EQ(TakeHeard(), (Texts{"AddScore", "SoldierOffset type=1", "BattleEnd isWin=False"}));
  EXPECT_FALSE(Alive(own));
  EXPECT_EQ(enemy->Hp, 2);
  EXPECT_FALSE(enemy->startMove || behind->startMove);
}

TEST_F(RunnerGame, BehindTheFrontLineASoldierHeadsForTheNearestTargetAndScores) {
  const auto bosses = SceneObject::Create("Bosses")->GetTransform();
  SetGlobal("bosses", bosses);
  // From the front line the boss at x = 12 is about 15 units away and the other over 30.
  for (const float x : {-30.0f, 12.0f}) {
    const auto boss = Obstacle("100, 1, 0, 0")->GetTransform();
    boss->SetParent(bosses);
    boss->SetPosition({x, 0, -10});
  }
  Line("front_line", -2);
  Soldier(2);
  Step(200);
  EXPECT_EQ(TakeHeard(), (Texts{"AddScore", "SoldierOffset type=2"}));
  ASSERT_EQ(bosses->ChildCount(), 1);
  EXPECT_EQ(bosses->Child(0)->Position().X, -30);
}

TEST_F(RunnerGame, ObstaclesSwaySwingAndSpin) {
  const auto sway = Obstacle("3, 0, 1, 4")->GetTransform(), swing = Obstacle("3, 0, 2, 91")->GetTransform(),
             spin = Obstacle("3, 0, 3, 0")->GetTransform();
  // The width 91 is halved to 45 whole degrees a side, and 315 is -45. At 30 degrees a second the
  // way across takes 3 s, so the readings at 3.5 s and 7.5 s find it resting at an end.
  EXPECT_NEAR(swing->LocalAngles().Y, 315, 0.01);
  Step(35, 0.1f);
  EXPECT_NEAR(sway->LocalPosition().X, -2, 0.01);
  EXPECT_NEAR(swing->LocalAngles().Y, 45, 0.01);
  EXPECT_NEAR(spin->LocalAngles().Y, 105, 0.01);
  Step(40, 0.1f);
  EXPECT_NEAR(swing->LocalAngles().Y, 315, 0.01);
}

TEST_F(RunnerGame, AHalfTurnAndMoreSwingsThroughTheMiddle) {
  for (const int width : {180, 240, 360}) {
    const auto swing = Obstacle("3, 0, 2, " + std::to_string(width))->GetTransform();
    for (const int quarters : {-1, 0, 1}) {
      // This is a quarter of the way: for 240, 20 steps of 0.1 s turn 60 degrees, from -120 to
      // -60, then to 0 and 60. The shorter way between the ends would pass through 180 instead.
      Step(width / 12, 0.1f);
      const float angle = std::remainder(swing->LocalAngles().Y, 360.0f);
      EXPECT_NEAR(angle, static_cast<float>(quarters * width) / 4, 0.01) << width;
    }
  }
}

TEST_F(RunnerGame, ScriptsGetFramesAndTouches) {
  Run(R"(frames = 0
    function MiniGameUpdate() frames = frames + 1 end
    EventManager.Subscribe("MonsterEvolutionTriggerEnter", function() note("enter") end)
    function LuaTriggerExit(other) note("exit", other.Name) end)");
  Line("Sensor", -2)->Add("MonsterTriggerEvent");
  Soldier(1);
  Step(50);
  Run("note(frames)");
  EXPECT_EQ(TakeNotes(), "enter; exit Soldier; 50");
}

TEST_F(RunnerGame, AnObstacleTellsItsEndOnce) {
  Obstacle("4, 1, 0, 0");
  // The first hit uses up the one hit point; the handler's own DestroySelf and the second hit must
  // not run it again.
  Run("it:SetDestoryEvent(function() note('destroyed') it:DestroySelf() end) it:GetHurt() it:GetHurt()");
  EXPECT_EQ(TakeNotes(), "destroyed");
}

TEST_F(RunnerGame, WhatIsDestroyedIsFreedThoughItsScriptFunctionsHoldIt) {
  const WeakRef<Obstruct> obstacle = Obstacle("3, 0, 0, 0");
  const WeakRef<Engine::Component> sensor = obstacle.lock()->Owner()->Add("MonsterTriggerEvent");
  SetGlobal("sensor", sensor.lock());
  // The obstacle holds the function, which holds the obstacle through held. Neither reference
  // counts nor Lua's collector can break such a ring, so destroying must let the function go.
  Run(R"(local held = {it, sensor}
    function MiniGameUpdate() return held end
    it:SetDestoryEvent(MiniGameUpdate))");
  Step();
  Engine::Destroy(obstacle.lock()->Owner());
  Step(2);
  Run("it, sensor, MiniGameUpdate = nil collectgarbage() collectgarbage()");
  EXPECT_TRUE(obstacle.expired());
  EXPECT_TRUE(sensor.expired());
}

TEST_F(RunnerGame, AWalkerBecomesSixAndThenThirtySix) {
  SceneObject::Create("Walker", lane->GetTransform())->Add<CharactorMove>();
  Step(30, 0.1f);
  EXPECT_EQ(lane->GetTransform()->ChildCount(), 6);
  Step(40, 0.1f);
  EXPECT_EQ(lane->GetTransform()->ChildCount(), 36);
  Step(100, 0.1f);
  EXPECT_EQ(lane->GetTransform()->ChildCount(), 0);
}

}  // namespace
}  // namespace QuarnCore::Client::Runner
