/*
 * Checks the frame loop as a whole, then the log and the string builder that run beside it.
 * Probes, routines, tweens and requests write into one list, so a single frame shows the order of
 * its phases. Other tests let the loop measure real time with Run, where Step would be given the
 * length. Engines are made and dropped within a test to show that state lasts as long as its
 * engine.
 */
#include "engine/frame_loop.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/assets/load_request.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/per_engine.h"
#include "engine/input/input.h"
#include "engine/log/debugger.h"
#include "engine/log/fast_string.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"
#include "engine/ui/timer.h"
#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

Routine NoteAfter(Wait wait, Texts* calls, std::string name) {
  co_await wait;
  calls->push_back(name);
}

TEST(FrameLoopTest, RunsThePhasesInOrder) {
  // Declared before the engine, so it is still there for calls made while the engine is torn down.
  Texts calls;
  TestEngine engine;
  const auto note = [&](Probe&, const std::string& call) { calls.push_back(call); };
  const auto object = SceneObject::Create("a");
  const auto probe = object->Add<Probe>(note);
  probe->StartRoutine(NoteAfter(Wait::EndOfFrame(), &calls, "end routine"));
  probe->StartRoutine(NoteAfter(Wait::NextFrame(), &calls, "routine"));
  probe->StartRoutine(NoteAfter(Wait::FixedStep(), &calls, "step routine"));
  Tween::Move(object->GetTransform(), {}, Pace::Over(0))->Then([&] { calls.push_back("tween"); });
  LoadRequest::Start([] { return nullptr; })->WhenDone([&] { calls.push_back("load"); });
  InputQueue::PressKey(Key::A);
  // Falls due within the frame of 0.05 s, but the object lives through its remaining phases and
  // goes after the end-of-frame routine.
  Destroy(object, 0.03f);

  // Holds two fixed steps of 0.02 s. The routine that waits for a fixed step resumes between them,
  // after the first.
  engine.Step(1, 0.05f);
  EXPECT_EQ(calls, (Texts{"create", "enable", "load", "start", "fixed", "step routine", "fixed", "update", "routine",
                          "tween", "late", "gui", "gui", "end routine", "disable", "destroy"}));
}

TEST(FrameLoopTest, RunEndsOnceAndKeepsFramesWithinBounds) {
  TestEngine engine;
  std::vector<float> lengths;
  int quits = 0;
  SceneObject::Create("a")->Add<Probe>([&](Probe&, const std::string& call) { quits += call == "quit"; });
  engine.Loop().OnUpdate.Subscribe([&](float seconds) {
    lengths.push_back(seconds);
    if (lengths.size() == 3) Application::Quit(7);
  });
  engine.Loop().Run(10);
  // Run has finished the loop already; finishing it again must not send a second quit.
  engine.Loop().Finish();
  ASSERT_EQ(lengths.size(), 3u);
  // The first frame has nothing before it to measure from, so its length is 0. Later ones are kept
  // between 0.001 and 0.25 s.
  EXPECT_EQ(lengths[0], 0);
  EXPECT_TRUE(lengths[1] >= 0.001f && lengths[1] <= 0.25f);
  EXPECT_EQ(quits, 1);
  EXPECT_EQ(engine.Loop().ExitCode(), 7);

  // The request to quit and the frame count do not carry over, so the next run gets its full five
  // frames.
  engine.Restart();
  engine.Loop().Run(5);
  EXPECT_EQ(engine.Loop().FrameCount(), 5);
}

TEST(FrameLoopTest, WhatBeginsInABusyFrameIsNotOverInTheNext) {
  TestEngine engine;
  std::vector<int64_t> ended;
  engine.Loop().OnUpdate.Subscribe([&](float) {
    if (FrameTime::Frame() != 2) return;
    Ui::Timer::After(0.2f, [&] { ended.push_back(FrameTime::Frame()); });
    // Frame 3 is measured as up to 0.25 s, longer than the timer's 0.2 s. Nearly all of that
    // passed inside frame 2, where the timer began, so it must not be over yet.
    std::this_thread::sleep_for(std::chrono::milliseconds(260));  // as a window that loads
  });
  engine.Loop().Run(3);
  EXPECT_EQ(ended, std::vector<int64_t>());
}

TEST(FrameLoopTest, TheScaleStretchesFramesAndFixedSteps) {
  TestEngine engine;
  int steps = 0;
  SceneObject::Create("a")->Add<Probe>([&](Probe&, const std::string& call) { steps += call == "fixed"; });
  FrameTime::SetScale(0.5f);
  engine.Step(30, 1 / 30.0f);
  // Thirty frames of 1/30 s at half speed make 0.5 s of game time, which is 25 steps of 0.02 s.
  EXPECT_EQ(steps, 25);
  EXPECT_EQ(FrameTime::Seconds(), 1 / 60.0f);
}

TEST(FrameLoopTest, TheNextEngineStartsFromNothing) {
  struct Kept {
    int value = 0;
  };
  Ref<SceneObject> object;
  {
    TestEngine engine;
    // One loop may exist at a time.
    EXPECT_THROW(FrameLoop(), InvalidOperationError);
    object = SceneObject::Create("a");
    PerEngine<Kept>().value = 1;
    engine.Step();
  }
  // Holding a reference does not keep the object alive for the engine; it died with the engine
  // that made it.
  EXPECT_FALSE(Alive(object));
  // Between engines there is nothing for the value to belong to, so asking for it throws.
  EXPECT_THROW(PerEngine<Kept>(), InvalidOperationError);
  TestEngine engine;
  EXPECT_EQ(PerEngine<Kept>().value, 0);
  EXPECT_EQ(FrameTime::Frame(), 0);
  EXPECT_TRUE(Scene::Current().Roots().empty());
}

TEST(EngineLogTest, LinesOfOtherThreadsAreReportedOnTheMainOne) {
  TestEngine engine;
  EngineLog::OnLine().Subscribe([](const LogLine&) {
    EXPECT_TRUE(FrameLoop::IsMainThread());
    // Neither this line nor the failure below is handed to the handler again, or it would go on
    // calling itself without end.
    EngineLog::Info("a handler's own line");
    throw IOError("and its failure");
  });
  std::thread([] { EngineLog::Warning("worker"); }).join();
  // The worker has finished, yet its line waits in the log until the main thread runs a frame.
  EXPECT_TRUE(engine.Lines.empty());
  engine.Step();
  ASSERT_EQ(engine.Lines.size(), 1u);
  EXPECT_EQ(engine.Lines[0].Message, "worker");
}

TEST(EngineLogTest, TheDebuggerPassesOnlyErrorsAtFirstAndExceptionsAlways) {
  using Hollen3D::Debugger;
  TestEngine engine;
  const TextArg args[] = {5};
  // Gives the messages of one call at each level as a single string; the exception's message
  // brings its own line break.
  const auto writeAll = [&] {
    engine.Lines.clear();
    Debugger::Log("l{0}", args);
    Debugger::LogWarning("w");
    Debugger::LogError("e");
    Debugger::LogException(std::runtime_error("x"));
    std::string all;
    for (const LogLine& line : engine.Lines) all += line.Message;
    return all;
  };
  EXPECT_EQ(writeAll(), "ex\n");
  // The index is out of range, but a line that the level holds back is not formatted. Once the
  // level lets it pass, the same call throws.
  EXPECT_NO_THROW(Debugger::Log("{9}", args));
  Debugger::LogLevel = Debugger::LogType::ALL;
  EXPECT_EQ(writeAll(), "l5wex\n");
  EXPECT_THROW(Debugger::Log("{9}", args), FormatError);
  Debugger::LogLevel = Debugger::LogType::NONE;
  EXPECT_EQ(writeAll(), "x\n");
}

TEST(FastStringTest, DoublesOrGrowsByWhatIsAppended) {
  using Hollen3D::FastString;
  // Capacity counts characters, not bytes: three and two make five, more than 4, so it doubles to
  // 8.
  EXPECT_EQ(FastString(4).Append("道道道").Append("de").Capacity(), 8);
  FastString text(4);
  // Three and ten make 13, more than the doubled 8, so the capacity grows by the appended length:
  // 4 + 10 = 14.
  EXPECT_EQ(text.Append("abc").Append("0123456789").Capacity(), 14);
  EXPECT_THROW(text.Append(Text()), NullReferenceError);
  EXPECT_EQ(text.ToString(), "abc0123456789");
  EXPECT_EQ(text.Clear().ToString(), "");
  // Clearing keeps the room that was gained.
  EXPECT_EQ(text.Capacity(), 14);
}

}  // namespace
}  // namespace QuarnCore::Engine
