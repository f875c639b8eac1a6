/*
 * Drives two scene components, a console for log lines and a camera flown by hand, with queued
 * input and single frames. Input takes effect in the step that follows it, so clicks and keys come
 * before engine.Step and the checks after it.
 */
#include <gtest/gtest.h>

#include "client/developer/console_log_output.h"
#include "client/developer/free_camera.h"
#include "engine/immediate_gui/gui.h"
#include "engine/input/input.h"
#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Client {
namespace {

using Engine::EngineLog;
using Engine::Gui;
using Engine::InputQueue;
using Engine::Key;

TEST(ConsoleLogOutputTest, ShowsFiltersAndClearsLinesUntilItIsDestroyed) {
  Engine::TestEngine engine;
  const auto console = Engine::SceneObject::Create("console")->Add<ConsoleLogOutput>();
  const auto click = [&](const std::string& text) {
    InputQueue::Click(Required(Gui::Find(text)).ClickPoint());
    engine.Step();
  };
  engine.Step();
  EngineLog::Info("plain");
  EngineLog::Warning("not kept");
  EngineLog::Write({Engine::LogKind::Error, std::string(150, 'e'), "stack"});
  InputQueue::Click({1, 1}, 2);
  engine.Step();
  EXPECT_EQ(console->logListViewRect.Height, 100);
  // The entry of 150 letters is listed as its first 100; clicking it shows all of them with the
  // stack below.
  EXPECT_EQ(Required(Gui::Find(std::string(100, 'e'))).Tint, (Engine::Color{1, 0, 0, 1}));

  click(std::string(100, 'e'));
  EXPECT_TRUE(Gui::Find(std::string(150, 'e') + "\nstack"));
  click("报错Log");
  EXPECT_FALSE(Gui::Find("plain"));
  click("清理Log");
  EXPECT_EQ(console->logMsg->Count(), 0);
  EXPECT_EQ(console->logText, "");
  InputQueue::Click({1, 1}, 2);
  engine.Step();
  EXPECT_FALSE(Gui::Find("控制台"));

  DestroyNow(console);
  // The reference still reaches the destroyed component, and the line written now must not land in
  // its list.
  EngineLog::Info("too late");
  EXPECT_EQ(console->logAllMsg->Count(), 0);
}

TEST(FreeCameraTest, FliesByKeysAndTurnsByThePointer) {
  Engine::TestEngine engine;
  const auto camera = Engine::SceneObject::Create("eye")->Add<FreeCamera>();
  const FreeCamera::CameraState& target = camera->m_TargetCameraState;
  InputQueue::PressKey(Key::W);
  engine.Step(1, 0.5f);
  EXPECT_NEAR(target.z, 0.2263, 1e-4);
  EXPECT_NEAR(camera->GetTransform()->Position().Z, 0.2263 * 0.369, 1e-3);
  InputQueue::PressKey(Key::LeftShift);
  engine.Step();
  InputQueue::PressKey(Key::S);
  engine.Step();
  // W stays held throughout. The step with Shift adds ten times the first distance, and S against
  // W adds nothing: 1 + 10 + 0 = 11 times 0.2263.
  EXPECT_NEAR(target.z, 11 * 0.2263, 1e-3);

  InputQueue::Press({}, Engine::PointerButton::Right);
  InputQueue::MoveAxis("Mouse Y", 2);
  InputQueue::TurnWheel({0, 5});
  InputQueue::PressKey(Key::Escape);
  engine.Step();
  EXPECT_NEAR(target.pitch, -5, 1e-4);
  EXPECT_FLOAT_EQ(camera->boost, 4.5f);
  EXPECT_TRUE(Engine::Input::Cursor().Locked && engine.Loop().IsQuitting());
}

}  // namespace
}  // namespace QuarnCore::Client
