/*
 * Starts eight kinds of timed action, each one second long, in the middle of a frame and checks
 * that they end together exactly one second after that frame. The probe's update is the starting
 * point; the test arms it through a flag, steps the engine, and then compares one list of running
 * states. The same objects serve three rounds that differ in how the following frame is measured.
 */
#include "engine/frame/frame_time.h"

#include <gtest/gtest.h>

#include "engine/audio/sound_source.h"
#include "engine/frame/routine.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/tween.h"
#include "engine/ui/timer.h"
#include "engine/ui/transition.h"
#include "engine/ui/widgets/group.h"
#include "support/engine/probe.h"
#include "support/engine/silent_ogg.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

// Writes through the pointer after it has been suspended, so the flag must outlive the routine.
Routine SetAfter(float seconds, bool* over) {
  co_await Wait::Seconds(seconds);
  *over = true;
}

TEST(FrameTimeTest, NothingCountsTheFrameInWhichItBegan) {
  TestEngine engine;
  const auto object = SceneObject::Create("a");
  const auto clip = New<Clip>();
  clip->Name = "clip", clip->Seconds = 1;
  const auto player = object->Add<ClipPlayer>();
  player->Clips->Add(clip);
  const auto animator = object->Add<Animator>();
  animator->Controller = New<AnimatorController>();
  animator->Controller->Clips = player->Clips;
  const auto sound = object->Add<SoundSource>();
  sound->Sound = New<SoundClip>(ToBytes(SilentOgg(1)));
  const auto group = New<Ui::Group>();
  const auto transition = New<Ui::Transition>("rise", group);
  transition->Steps.emplace_back().Seconds = 1;
  Ref<Tween> tween;
  Ref<SceneObject> doomed;
  bool timerEnded = false, routineEnded = false;

  bool begins = false;
  object->Add<Probe>([&](Probe& probe, const std::string& call) {
    // Lets one update through for each time the flag is set; later frames of the round must not
    // start the actions anew.
    if (call != "update" || !std::exchange(begins, false)) return;
    timerEnded = routineEnded = false;
    Ui::Timer::After(1, [&] { timerEnded = true; });
    probe.StartRoutine(SetAfter(1, &routineEnded));
    Destroy(doomed = SceneObject::Create("b"), 1);
    transition->Play();
    tween = Tween::Scale(object->GetTransform(), {}, Pace::Over(1));
    sound->Play();
    player->Play(0, "clip", false);
    animator->Play("clip");
  });
  // True stands for still running, in the same order for each comparison, so a failure shows by
  // its position which action ended too early or too late.
  const auto running = [&] {
    return std::vector<bool>{!timerEnded,
                             !routineEnded,
                             Alive(doomed),
                             transition->IsPlaying(),
                             !tween->IsDone(),
                             sound->IsPlaying(),
                             !player->Playing(0)->HasEnded(),
                             animator->NormalizedTime(0) < 1};
  };
  engine.Step();
  // The third number is what remains of the second after that frame: 1 - 0.25 * 1 = 0.75, 1 - 5 *
  // 0 = 1 and 1 - 1 * 0.25 = 0.75. Quarters are exact in binary, so the sums have no rounding
  // error.
  struct {
    float seconds, share;  // of the next frame, and how much of it came after the end of the first
    float left;
  } const kNext[] = {{0.25f, 1, 0.75f}, {5, 0, 1}, {1, 0.25f, 0.75f}};
  for (const auto& [seconds, share, left] : kNext) {
    begins = true;
    // The starting frame lasts five seconds, far longer than the actions, and still none of it may
    // count.
    engine.Step(1, 5);
    EXPECT_EQ(running(), std::vector(8, true));
    engine.Loop().Step(seconds, share);
    // Stops a quarter of a second short of the end, so that the last step reaches it exactly.
    engine.Step(1, left - 0.25f);
    EXPECT_EQ(running(), std::vector(8, true)) << seconds;
    engine.Step(1, 0.25f);
    EXPECT_EQ(running(), std::vector(8, false)) << seconds;
  }
}

}  // namespace
}  // namespace QuarnCore::Engine
