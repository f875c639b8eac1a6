/*
 * Opens battle and map scenes from prefab texts, drives their managers from Lua and with simulated
 * touches, and reads the outcome from notes, heard events, the camera rig and the camera stack.
 * The fixture makes the base camera; opening a scene then packages a root, loads it through the
 * manager's own static function and sets both the Lua global "scene" and the rig, so a test must
 * open before it touches or looks at either. Input and tweens take effect as the world is stepped.
 * Failures left unread make a test fail when it is torn down.
 */
#include <gtest/gtest.h>

#include "client/scenes/maps/map_cameras.h"
#include "client/scenes/maps/map_mgr.h"
#include "client/scenes/maps/time_peak_item.h"
#include "client/scenes/new_battle_mgr.h"
#include "engine/motion/clip_player.h"
#include "engine/physics/collider.h"
#include "engine/pictures/capture.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/transform.h"
#include "engine/ui/root.h"
#include "engine/ui/widgets/controls.h"
#include "engine/view/camera.h"
#include "support/client/stage_world.h"

namespace QuarnCore::Client::Scenes {
namespace {

using Engine::InputQueue;

// The model is stored inactive, so its flag shows whether a load has switched it on. In the tile
// only XSL_Plane01 is stored with a collider, and it lies one level below "Left".
const Support::FileTree kSceneAssets{
    {"things/model.prefab", R"(<object name="Model" active="false" position="1,0,0">
      <component class="ShapeRenderer"/>
      <component class="ClipPlayer" FirstClip="hit" FirstClipLoops="false">
        <Clips><item Name="hit" Seconds="1"><Events><item Name="strike" Time="0.1"/></Events></item></Clips>
      </component></object>)"},
    {"things/tile.prefab", R"(<object name="Tile">
      <object name="Left"><object name="XSL_Plane01"><component class="BoxCollider"/></object><object name="Tree"/></object>
      <object name="XSL_Plane0"/></object>)"},
};

// Each root has a rig whose camera sees 96 pixels to a unit. `old` gives the old-style path of an asset.
class ScriptedScenes : public testing::Test, public Support::StageWorld {
 protected:
  using StageWorld::Run;
  // The middle of a screen of 1080 by 1920 pixels. A half height of 10 shows 20 units over 1920
  // pixels, which gives the 96 pixels of a unit.
  static constexpr Vector2 kMiddle{540, 960};

  ScriptedScenes() : StageWorld(kSceneAssets) {
    base = Make(R"(<object name="BaseCamera">
      <component class="Camera" IsMain="true" HalfHeight="7">
        <Stack><item value="First"/><item value="MidBoxCamera"/><item value="Last"/></Stack></component>
      <object name="First"><component class="Camera"/></object><object name="Last"><component class="Camera"/></object>
      <object name="MidBoxCamera"><component class="Camera"/></object>
      <object name="MiniGameCamera"><component class="Camera"/></object></object>)")
               ->Get<Camera>();
    Run("function old(name) return '/things/' .. name .. '.assetbundles' end");
  }
  void TearDown() override { EXPECT_EQ(TakeFailures(), Texts()); }

  // The attributes of the manager name objects of the same prefab, so renaming a child here means
  // changing its attribute too. Without a camera class the rig gets no control component and does
  // not react to touches by one.
  void Open(const std::string& manager, const std::string& root, const std::string& camera = "") {
    Package(root, "<object name='Root'><component class='" + manager + R"(' SceneRoot="Scene" UnitRoot="Units"
        BulletRoot="Bullets" SingleEffectRoot="Singles" UnitPathGo="Holder" CameraRoot="Rig" FightCamera="Rig/Terrain">
        <ClearList><item value="Units"/><item value="Bullets"/></ClearList></component>
      <object name="Scene"/><object name="Units"/><object name="Bullets"/><object name="Singles"/>
      <object name="Holder"><object name="YRoot"><object name="Root"/></object></object>
      <object name="Rig" position="0,0,-10">)" +
                      (camera.empty() ? "" : "<component class='" + camera + "' camera='Rig/Terrain'/>") + R"(
        <object name="Terrain"><component class="Camera" Orthographic="true" HalfHeight="10"/>
          <object name="TerrainEffect"><component class="Camera"/>
            <object name="SceneObject"><component class="Camera"/></object></object></object></object></object>)");
    Run("scene = " + manager + ".LoadBattleRoot()");
    rig = SceneObject::Find("Rig")->GetTransform();
    Step();
  }

  // A click callback may get a text or an object first, so the name is noted in either case. The
  // load finishes some steps later; waiting for "Tile" makes sure that there is something to
  // press.
  void OpenMap(const std::string& manager, const std::string& root, const std::string& camera) {
    Open(manager, root, camera);
    Run(R"(scene:SetCamerClickCallback(function(what, ...) note(type(what) == "string" and what or what.Name, ...) end)
      scene:LoadItem("things/tile", 3, 4, 5, function(item) note(item.Name) end))");
    EXPECT_EQ(AwaitNotes(), "Tile");
  }

  std::string StackOrder() const {
    std::string names;
    for (const auto& camera : *base->Stack) names += camera->Name() + " ";
    return names;
  }
  void Press(Vector2 units = {}) { InputQueue::Press(kMiddle + units * 96), Step(2); }
  void DragTo(Vector2 units) { InputQueue::MoveTo(kMiddle + units * 96), Step(2); }
  // Releasing where the pointer already is adds no movement that could turn a tap into a drag.
  void Release() { InputQueue::Release(Engine::Input::PointerPosition()), Step(); }
  void CoverWithAWidget() {
    const auto cover = New<Engine::Ui::Button>();
    Engine::Ui::Root::Current()->Add(cover);
  }

  Ref<Camera> base;
  Place rig;
};

// Each load is checked by the parent, name and active flag of what its callback receives. The
// bullet's model is handed over still inactive, unlike the others, and an effect without a parent
// ends up in the "Root" of a holder.
TEST_F(ScriptedScenes, ScriptsLoadTheirBattleUntilTheyClearIt) {
  Open("NewBattleMgr", "Battle/BattleRoot");
  EXPECT_EQ(StackOrder(), "First Terrain TerrainEffect MidBoxCamera SceneObject Last ");
  for (const auto& [call, expected] : std::initializer_list<std::pair<std::string, std::string>>{
           {"LoadScene(old 'model', tell)", "Scene/Model(Clone) true"},
           {"LoadActor(old 'model', function(holder, y) tell(y:Find('Root/hero')) end)", "Root/hero true"},
           {"LoadBullet(old 'model', function(holder, y, model) tell(model) end)", "Root/Model(Clone) false"},
           {"LoadEffect(old 'model', scene.SceneRoot, tell, false)", "Scene/Model true"},
           {"LoadEffect(old 'model', nil, tell, false)", "Root/Model true"},
           {"LoadSingleEffect(old 'model', function(holder) tell(holder) end, true)", "Singles/Holder(Clone) true"}}) {
    Run("function tell(t) note(t.Parent.Name .. '/' .. t.Name, t.Owner.Active) end scene:" + call);
    EXPECT_EQ(AwaitNotes(), expected);
  }
  const auto manager = NewBattleMgr::Instance();
  EXPECT_EQ(manager->SingleEffectRoot->Owner()->FirstInTree<Engine::Renderer>()->SortingOrder, -1);
  EXPECT_EQ(manager->BulletRoot->ChildCount(), 2);

  // The holder is remembered before the clearing, to show that it counts as a null parent
  // afterwards. The actor asked for after Clear gets its place below UnitRoot, hence the 1, but
  // neither its callback nor battleMainUpdate is heard for ten steps.
  Run(R"(function battleMainUpdate(seconds) note(seconds) end
    holder = scene.UnitRoot:Child(0)
    scene:Clear()
    scene:LoadActor(old "model", tell))");
  Step(10);
  Run("note(NewBattleMgr.IsNullEffectParent(holder), scene.UnitRoot.ChildCount, scene.BulletRoot.ChildCount)");
  EXPECT_EQ(TakeNotes(), "true 1 0");
  // Loading a scene starts the updates again, one call a step with the seconds of that step.
  Run("scene:LoadScene(old 'model', tell)");
  Step(2, 0.5f);
  EXPECT_EQ(TakeNotes(), "0.5; 0.5");
}

// A second visit, with or without a Clear before it, must give the same number of update calls in
// three steps and the same number of drawn things. An update registered twice or a model left
// behind would raise one of them.
TEST_F(ScriptedScenes, EachVisitCallsAndDrawsAsMuchAsTheFirst) {
  Run("calls = 0 function battleMainUpdate() calls = calls + 1 end");
  for (const auto& [manager, root, file] : {std::tuple("NewBattleMgr", "Battle/BattleRoot", "old 'model'"),
                                            {"PortmapMgr", "Port/PortRoot", "'things/model'"}}) {
    const auto visit = [&, name = std::string(manager), file = std::string(file)] {
      Run("scene = " + name + ".LoadBattleRoot() scene:LoadScene(" + file + ", function() note 'there' end)");
      EXPECT_EQ(AwaitNotes(), "there");
      // Counting starts only once the scene is there, since the steps spent on loading may vary.
      Run("calls = 0");
      Step(3);
      return Eval("calls") + " calls, " + std::to_string(Engine::Capture::ListScreen().size()) + " drawn";
    };
    Open(manager, root);
    const std::string first = visit();
    // Without something drawn the comparisons below would prove nothing about leftovers.
    EXPECT_FALSE(first.ends_with(" 0 drawn"));
    EXPECT_EQ(visit(), first);
    Run("scene:Clear()");
    EXPECT_EQ(visit(), first);
    Run("scene:Clear() " + std::string(manager) + ".LoadBattleRoot():Clear()");
  }
}

TEST_F(ScriptedScenes, ScriptsMoveFadeAndHearTheirModels) {
  Open("NewBattleMgr", "Battle/BattleRoot");
  const auto model = Make(kSceneAssets.at("things/model.prefab"));
  model->SetActive(true);
  SetGlobal("model", model->GetTransform());
  SetGlobal("ani", model->Get<Engine::ClipPlayer>());
  // The event at 0.1 seconds falls into the first half-second step. The second move of the same
  // model replaces the first, whose callback is not heard, so "overtaken" must not appear.
  Run(R"(scene:AddAniEventCb(ani, function(track, event) note("event") end)
    scene:TweenLocalMoveWithCallback(model, 9, 9, 9, 1, function() note("overtaken") end)
    scene:TweenLocalMoveWithCallback(model, 3, 0, 0, 1, function() note("moved") end)
    scene:TweenCameraPos(4, 2, 1, function() note("panned") end))");
  Step(1, 0.5f);
  // Half of the second has passed, so the rig is half way to (4, 2) and keeps its z.
  EXPECT_EQ(rig->Position(), Vector3(2, 1, -10));
  Step(1, 0.5f);
  // The model is at (3, 0) and the rig at (4, 2), one unit to the right and two above it. That
  // gives x = 540 - 96 = 444 and, with y counted from the top, 960 + 192 = 1152.
  Run("local p = scene:GetScreenPos(model) note(p.X, p.Y) scene:FadeSkelder(ani, false, 1, 1, function() note('faded') "
      "end)");
  EXPECT_EQ(TakeNotes(), "event; moved; panned; 444.0 1152.0");
  // With the arguments 1 and 1 the tint is untouched after one second and gone after two, when the
  // callback comes.
  Step(2, 0.5f);
  EXPECT_EQ(model->Get<Engine::ClipPlayer>()->Tint.A, 1);
  EXPECT_EQ(TakeNotes(), "");
  Step(2, 0.5f);
  EXPECT_EQ(model->Get<Engine::ClipPlayer>()->Tint.A, 0);
  // Without a rig the tween does nothing and its callback is not called, so only "faded" is noted.
  Run("scene.CameraRoot = nil scene:TweenCameraPosX(1, 0, function() note('no rig') end)");
  Step();
  EXPECT_EQ(TakeNotes(), "faded");

  Run("ani.Tint = QuarnCore.Engine.Color(1, 1, 1, 1) scene:FadeSkelder(ani, false, 4, 0, nil)");
  Step(3, 0.5f);
  Run("scene:FadeSkelder(ani, true, 1, 0, nil)");
  // Six seconds outlast both fades; a first fade still running beside the second would have pulled
  // the tint to 0.
  Step(12, 0.5f);
  EXPECT_EQ(model->Get<Engine::ClipPlayer>()->Tint.A, 1) << "the earlier fade has ended";
}

TEST_F(ScriptedScenes, CrossedLimitsGiveTheLowerOneToBoundsAndTheUpperOneToCameras) {
  Open("PortmapMgr", "Port/PortRoot", "PortmapCamera");
  EXPECT_EQ(StackOrder(), "First Terrain TerrainEffect SceneObject MiniGameCamera MidBoxCamera Last ");
  const auto map = MapMgr::Instance<PortmapMgr>();
  map->UICamera = map->FightCamera;
  const auto bounds = SceneObject::Create("Bounds")->Add<Engine::Bounds2D>();
  bounds->Size = {10, 100};
  // The camera is 5.625 units wide to each side, more than half of the 10 of the bounds, so the
  // limits cross: -5 + 5.625 = 0.625 below and -0.625 above. An x of 0 is under the lower limit
  // and gets 0.625; an x of 1 is not, but exceeds the upper one and gets -0.625.
  EXPECT_EQ(map->GetRealPosInBound({0, -50, 3}, bounds), Vector3(0.625f, -43, 3));
  EXPECT_EQ(map->GetRealPosInBound({1, 50, 3}, bounds), Vector3(-0.625f, 40, 3));

  // Here the maximum has the last word: with 5 as minimum and 3 as maximum, x becomes 3.
  map->RigControl()->minX = 5, map->RigControl()->maxX = 3;
  Run("scene:SetCameraPos(0, 99)");
  EXPECT_EQ(rig->Position(), Vector3(3, 9, -10));
}

TEST_F(ScriptedScenes, VisitsToAMapLeaveNoCamerasInTheStack) {
  for (int visit = 0; visit < 3; ++visit) {
    Open("PortmapMgr", "Port/PortRoot", "PortmapCamera");
    EXPECT_EQ(StackOrder(), "First Terrain TerrainEffect SceneObject MiniGameCamera MidBoxCamera Last ");
    // Destroyed at once, so that the next Open finds the new rig under the same name and not this
    // one.
    Engine::DestroyNow(rig->Parent()->Owner());
  }
}

TEST_F(ScriptedScenes, ADestroyedSceneIsFreedThoughItsScriptFunctionsHoldIt) {
  Open("NewBattleMgr", "Battle/BattleRoot", "PortmapCamera");
  // Held weakly, or the test itself would keep the manager alive.
  const WeakRef<NewBattleMgr> manager = NewBattleMgr::Instance();
  SetGlobal("eye", rig->Owner()->Get<PortmapCamera>());
  SetGlobal("tile", rig->Owner()->Add<TimePeakItem>());
  // Builds a cycle across both languages: the components hold a script function, and its upvalue
  // holds the components and the scene. Neither side can free it alone, so destroyed objects must
  // let go of their callbacks.
  Run(R"(local held = {scene, eye, tile}
    function battleMainUpdate() return held end
    scene:LoadScene(old "model", function() note("loaded") end)
    eye:SetClickBack2(battleMainUpdate) eye:SetDragBack(battleMainUpdate) tile:SetClickBack(battleMainUpdate))");
  EXPECT_EQ(AwaitNotes(), "loaded");
  Engine::DestroyNow(rig->Parent()->Owner());
  Open("NewBattleMgr", "Battle/BattleRoot");
  // Opening again has replaced "scene", and the remaining globals are dropped here. The second
  // collection is needed because Lua frees an object with a finalizer only in the cycle after the
  // one that ran it.
  Run("eye, tile, battleMainUpdate = nil collectgarbage() collectgarbage()");
  EXPECT_TRUE(manager.expired());
}

TEST_F(ScriptedScenes, ThePortIsPannedOnceSmallStepsAddUpAndTappedOtherwise) {
  OpenMap("PortmapMgr", "Port/PortRoot", "PortmapCamera");
  for (const char* name : {"SailLandDragStart", "SailLandDragEnd", "DragCheckRed"}) Hear(name);
  Run("scene:SetDragBackCallback(function(what, x, y) dragged = ('%s %.1f %.1f'):format(what, x, y) end)");
  // Half a unit is still a tap, so this and the click below each give a note. The press at (3, 3)
  // meets no collider and gives none.
  Press(), DragTo({0.5f, 0}), Release();
  InputQueue::Click(kMiddle), Step();
  Press({3, 3}), Release();
  EXPECT_EQ(TakeNotes(), "XSL_Plane01 0 0 0 0; XSL_Plane01 0 0 0 0");
  EXPECT_EQ(TakeHeard(), Texts());

  // The short first step is not lost: the last drag reports 0.6 and 1.2, which is 0.6 times the
  // whole way (1, 2) from the press.
  Press(), DragTo({0.5f, 0}), DragTo({1, 2}), Release();
  Run("note(dragged)");
  EXPECT_EQ(TakeNotes(), "drag 0.6 1.2");
  EXPECT_EQ(TakeHeard(), (Texts{"SailLandDragStart", "DragCheckRed", "DragCheckRed", "SailLandDragEnd"}));

  Run("scene:SetCameraPos(0, 0)");
  CoverWithAWidget();
  // Under a widget neither the tap nor the long drag reaches the port, in contrast to the world
  // map.
  Press(), Release(), Press(), DragTo({3, 3}), Release();
  EXPECT_EQ(TakeNotes(), "");
  EXPECT_EQ(rig->Position(), Vector3(0, 0, -10));
}

TEST_F(ScriptedScenes, TheWorldMapSwellsWhatIsPressedAndZoomsWithTwoFingers) {
  OpenMap("WorldmapMgr", "Worldmap/WorldmapRoot", "WorldmapCamera");
  const Place plane = SceneObject::Find("XSL_Plane01")->GetTransform();
  Press(), Step(4);
  EXPECT_FLOAT_EQ(plane->LocalScale().X, 1.15f);
  Release(), Step(4);
  EXPECT_FLOAT_EQ(plane->LocalScale().X, 1);
  EXPECT_EQ(TakeNotes(), "XSL_Plane01 0 0 0 0");
  Press({0.4f, 0}), Step(4);
  EXPECT_FLOAT_EQ(plane->LocalScale().X, 1.15f);
  // At 0.4 the finger is still on the plane and at 0.7 it is not, so the swelling goes back and no
  // click is told.
  DragTo({0.7f, 0}), Release(), Step(4);
  EXPECT_FLOAT_EQ(plane->LocalScale().X, 1) << "the finger has slid off it";
  EXPECT_EQ(TakeNotes(), "");

  CoverWithAWidget();
  Press(), DragTo({5, 0}), Release();
  EXPECT_NEAR(rig->Position().X, 1, 1e-5) << "it pans also under a widget";

  SetGlobal("eye", rig->Owner()->Get<WorldmapCamera>());
  // At 61, half way from 60 to 62, the limits are half way between the two rectangles too: x may
  // run from (2 + 4) / 2 = 3 to (3 + 9) / 2 = 6. The rig stood at 1 and is therefore moved to 3.
  Run("eye.scaleMin, eye.scaleMax = 60, 62 eye:SetScaleMinRect(2, 3, -1, 1) eye:SetScaleMaxRect(4, 9, -1, 1)");
  // The step between the two placements lets the camera see the distance of 100 pixels before it
  // grows to 200.
  InputQueue::PutFinger(0, {100, 100}), InputQueue::PutFinger(1, {200, 100}), Step();
  InputQueue::PutFinger(1, {300, 100}), Step(2);
  EXPECT_EQ(MapMgr::Instance<WorldmapMgr>()->FightCamera->FieldOfView, 61);
  EXPECT_EQ(rig->Position().X, 3);
}

TEST_F(ScriptedScenes, TheTimePeakMapTellsTheTilesPlaceAndPansOnWithItsLastStep) {
  OpenMap("TimePeakMgr", "TimePeak/TimePeakRoot", "TimePeakCamera");
  EXPECT_EQ(SceneObject::Find("Tile")->AllInTree<TimePeakItem>().size(), 1u);
  Press(), Release();
  EXPECT_EQ(TakeNotes(), "Left 1 3 4 5");

  // The finger moves one unit and then rests, yet the rig ends three units the other way, because
  // the last movement is applied again while the finger stays down. Setting banMove stops that, so
  // two more steps change nothing.
  Press(), DragTo({1, 0}), Step(2);
  EXPECT_NEAR(rig->Position().X, -3, 1e-5);
  rig->Owner()->Get<TimePeakCamera>()->banMove = true;
  Step(2), Release();
  EXPECT_NEAR(rig->Position().X, -3, 1e-5);

  // This map does not limit the position, whereas the port cuts a y of 99 to 9.
  Run("scene:SetCameraPos(99, 99)");
  EXPECT_EQ(rig->Position(), Vector3(99, 99, -10));
  Run("scene:TweenFollow(V3(1, 2, 3), 0, nil)");
  // Even with a duration of 0 the move is looked at after a step. The rig stops 5 before the
  // target's z: 3 - 5 = -2.
  Step();
  EXPECT_EQ(rig->Position(), Vector3(1, 2, -2));
}

}  // namespace
}  // namespace QuarnCore::Client::Scenes
