/*
 * Runs coroutines on a component and reads off, from notes stamped with the frame number, when
 * each wait let them go on. StartRoutine runs a routine up to its first wait at once; after that
 * engine.Step() resumes it. The tests cover the kinds of wait, ending a routine from outside or
 * from within its own step, and failures.
 */
#include "engine/frame/routine.h"

#include <gtest/gtest.h>

#include "core/time/clock.h"
#include "engine/frame/frame_time.h"
#include "engine/motion/tween.h"
#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

struct RoutineTest : testing::Test {
  void Note(const std::string& what) { notes.push_back(what + std::to_string(FrameTime::Frame())); }

  Routine Inner() {
    co_await Wait::NextFrame();
    Note("inner");
  }
  Routine WaitForAll() {
    Note("begin");
    co_await Wait::Seconds(0.1f);
    Note("seconds");
    // The inner routine ends in frame 6 and this one goes on in frame 7, as waiting for another
    // routine costs a frame.
    co_await Inner();
    Note("outer");
    co_await Tween::Move(owner->GetTransform(), Vector3::One, Pace::Over(0.04f));
    Note("tween");
    co_await Wait::EndOfFrame();
    Note("end");
    // Asked for at the end of frame 10, this waits for the end of frame 11 and does not return in
    // the same one.
    co_await Wait::EndOfFrame();
    Note("end");
  }
  // Takes its parameters by value, because they are read after a suspension, when the caller's
  // temporaries are gone.
  Routine After(Wait wait, std::string name) {
    co_await wait;
    Note(name);
  }
  Routine Repeat(std::function<void()> step, Ref<int> held = nullptr) {
    // The wait stands in the loop's increment, so the first step runs at once and the next ones a
    // frame apart.
    for (;; co_await Wait::NextFrame()) {
      static_cast<void>(held);
      step();
      Note("step");
    }
  }

  // Members are destroyed in reverse order, so the notes and the clock outlive the engine whose
  // routines use them. The owner comes last because creating it needs the engine.
  Texts notes;
  ManualClock clock;
  TestEngine engine;
  Ref<Component> owner = SceneObject::Create("a")->Add<Component>();
};

TEST_F(RoutineTest, RunsItsFirstStepAtOnceAndEachWaitAsLongAsItSays) {
  // A disabled component still runs its routines.
  owner->SetEnabled(false);
  const Routine routine = owner->StartRoutine(WaitForAll());
  engine.Step(20);
  EXPECT_EQ(notes, (Texts{"begin0", "seconds5", "inner6", "outer7", "tween10", "end10", "end11"}));
  EXPECT_TRUE(routine.IsDone());
  EXPECT_THROW(owner->StartRoutine(routine), InvalidOperationError);
}

TEST_F(RoutineTest, RealSecondsPassWhileGameTimeStandsStill) {
  FrameTime::SetScale(0);
  owner->StartRoutine(After(Wait::Seconds(0.01f), "game"));
  owner->StartRoutine(After(Wait::RealSeconds(1), "real"));
  // With a scale of 0, neither long frames nor 999 ms are enough; the last millisecond completes
  // the real second, and the game wait stays open.
  clock.AdvanceMS(999);
  engine.Step(2, 5);
  clock.AdvanceMS(1);
  engine.Step();
  EXPECT_EQ(notes, Texts{"real3"});
}

TEST_F(RoutineTest, EndsByHandleOrWithItsComponentAlsoFromInside) {
  Routine routine;
  const std::function<void()> ends[] = {
      [&] { routine.Stop(); },
      [&] { owner->StopRoutines(); },
      [&] { Destroy(owner->Owner()); },
      [&] { DestroyNow(std::exchange(owner, nullptr)); },
  };
  for (const auto& end : ends) {
    owner = SceneObject::Create("a")->Add<Component>();
    auto held = New<int>();
    notes.clear();
    // The end comes from inside the second step, when one note exists. That step still runs on to
    // its own note, which makes two, and no third step follows.
    routine = Repeat([&] { notes.size() == 1 ? end() : void(); }, held);
    owner->StartRoutine(routine);
    engine.Step(3);
    EXPECT_EQ(notes.size(), 2u);
    EXPECT_TRUE(routine.IsDone());
    // The routine's frame held the second reference. It is freed although the handle is still
    // kept.
    EXPECT_EQ(held.use_count(), 1);
  }
}

TEST_F(RoutineTest, AFailureIsLoggedAndEndsOnlyThatRoutine) {
  // This throws in its first step, inside StartRoutine, and the exception is logged instead of
  // reaching the caller.
  const Routine failing = owner->StartRoutine(Repeat([] { throw IOError("broken"); }));
  owner->StartRoutine(After(Wait::Until([]() -> bool { throw IOError("condition"); }), "never"));
  owner->StartRoutine(After(Wait::NextFrame(), "other"));
  engine.Step(2);
  EXPECT_TRUE(failing.IsDone());
  EXPECT_EQ(notes, Texts{"other1"});
  EXPECT_EQ(engine.TakeFailures(), (Texts{"QuarnCore.IOError: broken", "QuarnCore.IOError: condition"}));
}

}  // namespace
}  // namespace QuarnCore::Engine
