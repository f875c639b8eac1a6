/*
 * Checks the camera's mapping between world and screen, and how queued input turns into per-frame
 * state and GUI events. The screen is 1080 x 1920 with y counted up from the bottom, while GUI
 * positions count down from the top. Input does nothing until the engine steps.
 */
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/view/camera.h"
#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

TEST(CameraTest, MapsBetweenWorldAndScreenAtAnyDepth) {
  TestEngine engine;
  const auto camera = SceneObject::Create("eye")->Add<Camera>();
  camera->GetTransform()->SetPosition({0, 0, -10});
  camera->FieldOfView = 90;
  // At depth 10 with a view of 90 degrees the half height is 10 units or 960 pixels, so x = 540 +
  // 5 * 96 = 1020.
  EXPECT_PRED2(Near, camera->WorldToScreen({5, 10, 0}), Vector3(1020, 1920, 10));
  EXPECT_PRED2(Near, camera->ScreenToWorld({540, 1920, -100}), Vector3(0, -100, -110));
  // At depth 0 every pixel maps to the camera's own position.
  EXPECT_PRED2(Near, camera->ScreenToWorld({7, 7, 0}), Vector3(0, 0, -10));
  EXPECT_PRED2(Near, camera->RayThrough({540, 1920}).Direction, DirectionOf({0, 1, 1}));

  camera->Orthographic = true;
  camera->GetTransform()->SetAngles({0, 90, 0});
  // Turned to look along x, the camera sees this point 3 deep, 1 to the right and 5 down. Half the
  // height is 5 units, so a unit is 192 pixels and x = 540 + 192.
  EXPECT_PRED2(Near, camera->WorldToScreen({3, -5, -11}), Vector3(732, 0, 3));
  EXPECT_PRED2(Near, camera->ScreenToWorld({732, 0, 3}), Vector3(3, -5, -11));

  EXPECT_FALSE(Camera::Main());
  camera->IsMain = true;
  EXPECT_EQ(Camera::Main(), camera);
  camera->SetEnabled(false);
  EXPECT_TRUE(Camera::All().empty());
}

TEST(InputTest, DownAndUpLastOneFrameAndHeldUntilTheRelease) {
  TestEngine engine;
  const auto state = [] {
    return std::string() + (Input::WentDown(Key::W) ? "d" : "") + (Input::IsHeld(Key::W) ? "h" : "") +
           (Input::WentUp(Key::W) ? "u" : "");
  };
  InputQueue::PressKey(Key::W);
  InputQueue::MoveAxis("Mouse X", 2);
  InputQueue::PutFinger(4, {1, 1});
  InputQueue::PutFinger(2, {2, 2});
  EXPECT_EQ(state(), "");
  engine.Step();
  EXPECT_EQ(state(), "dh");
  EXPECT_EQ(Input::Axis("Mouse X"), 2);
  InputQueue::LiftFinger(4);
  engine.Step();
  EXPECT_EQ(state(), "h");
  // An axis holds only the movement of the current frame.
  EXPECT_EQ(Input::Axis("Mouse X"), 0);
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].Finger, 2);
  InputQueue::ReleaseKey(Key::W);
  engine.Step();
  EXPECT_EQ(state(), "u");
}

TEST(InputTest, TheGuiSeesEachEventFromTheTopLeftAndThenDraws) {
  using Kind = InputEvent::Kind;
  // Declared before the engine so that it outlives the probe that writes to it.
  std::vector<std::pair<Kind, float>> seen;
  TestEngine engine;
  SceneObject::Create("a")->Add<Probe>([&](Probe&, const std::string& call) {
    if (call == "gui") seen.emplace_back(Input::GuiEvent().What, Input::GuiEvent().GuiPosition().Y);
  });
  InputQueue::MoveTo({0, 20});
  InputQueue::Press({0, 20});
  InputQueue::MoveTo({0, 120});
  engine.Step();
  // Heights are flipped: 1920 - 20 = 1900. A move while pressed counts as a drag, and drawing
  // comes last with the latest position.
  EXPECT_EQ(seen,
            (decltype(seen){
                {Kind::PointerMove, 1900}, {Kind::PointerDown, 1900}, {Kind::PointerDrag, 1800}, {Kind::Draw, 1800}}));
}

}  // namespace
}  // namespace QuarnCore::Engine
