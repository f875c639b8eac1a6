/*
 * Steps tweens, animation clips and sounds by chosen lengths of time and compares where they
 * stand. The tween tests share one object and its transform, and read the transform after each
 * step. Completions and events write into strings or lists, which shows their order as well as
 * their number. The curve is tested by itself, without an engine.
 */
#include <gtest/gtest.h>

#include "engine/audio/sound_source.h"
#include "engine/frame/frame_time.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/curve.h"
#include "engine/motion/tween.h"
#include "support/engine/probe.h"
#include "support/engine/silent_ogg.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

// The engine is declared first, as creating the object needs it.
struct MotionTest : testing::Test {
  TestEngine engine;
  Ref<SceneObject> object = SceneObject::Create("a");
  Ref<Transform> place = object->GetTransform();
};

TEST_F(MotionTest, TweensFollowTheirPaceEaseAndLoop) {
  using enum Tween::Loop;
  // Starts from 0 and notes X after each quarter second, seven times at most, because an endless
  // tween is never done. Killing it at the end keeps it from moving the transform during the next
  // trace.
  const auto trace = [&](Pace pace, Ease ease, int32_t rounds, Tween::Loop loop) {
    place->SetLocalPosition({});
    const auto tween = Tween::MoveLocalX(place, 16, pace)->Eased(ease)->Looped(rounds, loop);
    std::vector<float> xs;
    while (!tween->IsDone() && xs.size() < 7) engine.Step(1, 0.25f), xs.push_back(place->LocalPosition().X);
    tween->Kill();
    return xs;
  };
  using Xs = std::vector<float>;
  // At speed 24 a quarter second covers 6, and the last step stops at the goal instead of at 18.
  EXPECT_EQ(trace(Pace::AtSpeed(24), Ease::Linear, 1, Restart), (Xs{6, 12, 16}));
  // Ease out is 1 - (1 - t)²; at t = 0.25 that gives 0.4375 * 16 = 7.
  EXPECT_EQ(trace(Pace::Over(1), Ease::QuadOut, 1, Restart), (Xs{7, 12, 15, 16}));
  EXPECT_EQ(trace(Pace::Over(1), Ease::QuadInOut, Tween::Endless, Swing), (Xs{2, 8, 14, 16, 14, 8, 2}));
  // At 0.5 s the first round ends and the second has begun, so X reads 0, not 16. Only the last
  // round rests on the goal.
  EXPECT_EQ(trace(Pace::Over(0.5f), Ease::Linear, 2, Restart), (Xs{8, 0, 8, 16}));
  EXPECT_EQ(trace(Pace::Over(0.5f), Ease::Linear, 2, Swing), (Xs{8, 16, 8, 0}));
}

TEST_F(MotionTest, TurnsTakeTheShorterWayUnlessTheyAreRelative) {
  place->SetLocalAngles({0, 350, 0});
  Tween::TurnLocal(place, {0, 30, 0}, Pace::AtSpeed(20))->Eased(Ease::Linear);
  engine.Step(1, 1);
  // From 350 to 30 the shorter way is 40 degrees upwards, through 0; 20 of them lead to 10.
  EXPECT_PRED2(Near, place->LocalAngles(), Vector3(0, 10, 0));
  Tween::KillAllOf(place);
  Tween::TurnLocalBy(place, {0, 360, 0}, Pace::AtSpeed(90))->Eased(Ease::Linear);
  // The relative turn keeps its full 360 degrees although it ends where it began: 10 + 3 * 90 =
  // 280.
  engine.Step(1, 3);
  EXPECT_PRED2(Near, place->LocalAngles(), Vector3(0, 280, 0));
}

TEST_F(MotionTest, ATweenCompletesAlsoOverNoDistanceButNotWhenKilled) {
  Texts completed;
  const auto player = object->Add<ClipPlayer>();
  // The fade starts when this tween completes, so after five steps the tint is untouched and after
  // five more it is clear.
  Tween::MoveLocalX(place, 0, Pace::Over(0.1f))->Then([&] { Tween::Fade(player, player->Tint, Color::Clear, 0.1f); });
  Tween::Move(place, {}, Pace::AtSpeed(5))->Then([&] { completed.push_back("nowhere"); });
  const auto doomed = SceneObject::Create("doomed");
  const auto killed = Tween::Scale(doomed->GetTransform(), {}, Pace::Over(0))->Then([&] { completed.push_back("x"); });
  // Ends the tween before its first step. It then counts as done, but its completion is not
  // called.
  Destroy(doomed);
  engine.Step(5);
  EXPECT_EQ(player->Tint, Color::White);
  engine.Step(5);
  EXPECT_EQ(player->Tint, Color::Clear);
  EXPECT_EQ(completed, Texts{"nowhere"});
  EXPECT_TRUE(killed->IsDone());
}

TEST_F(MotionTest, ACompletionThatIsReplacedWhileItRunsLives) {
  const WeakRef<int> held = [&] {
    const auto number = New<int>(7);
    const auto tween = Tween::Scale(place, {}, Pace::Over(0));
    // The completion holds its own tween, and replacing it from inside drops the tween's copy
    // while the code is still running. Its captures must last until it returns, and afterwards the
    // circle must be gone.
    tween->Then([tween, number, weak = WeakRef<int>(number)] {
      tween->Then([] { FAIL() << "it has completed"; });
      EXPECT_FALSE(weak.expired());
    });
    return number;
  }();
  engine.Step(2);
  EXPECT_TRUE(held.expired());
}

TEST(CurveTest, FollowsItsTangentsBetweenKeys) {
  const Curve curve{{{0, 0.5f, 0, 5}, {2, 2.5f, 0, 0}}};
  // Halfway through 2 s, the values give 0.5 * 0.5 + 0.5 * 2.5 = 1.5, and the first key's outgoing
  // slope adds 0.125 * 2 * 5 = 1.25.
  EXPECT_FLOAT_EQ(curve.At(1), 2.75f);
  EXPECT_EQ(curve.At(-1), 0.5f);
  EXPECT_EQ(curve.At(9), 2.5f);
}

TEST_F(MotionTest, AClipTellsItsEventsAndEachRoundsEnd) {
  auto hit = New<ClipEvent>();
  hit->Name = "hit", hit->Time = 0.25f;
  auto clip = New<Clip>();
  clip->Name = "attack", clip->Seconds = 1, clip->Events->Add(hit);
  const auto player = object->Add<ClipPlayer>();
  player->Clips->Add(clip);
  std::string told;
  player->OnEvent.Subscribe([&](const Ref<Playback>&, const Ref<ClipEvent>& event) { told += event->Name + " "; });

  player->TimeScale = 2;
  player->Play(0, "attack", true)->OnComplete.Subscribe([&] { told += "round "; });
  // At double speed this is 2.4 s of the clip: hits at 0.25, 1.25 and 2.25, with round ends at 1
  // and 2.
  engine.Step(1, 1.2f);
  EXPECT_EQ(std::exchange(told, ""), "hit round hit round hit ");

  // Replaces the looping playback at the end of its round. The frame is long enough for ten
  // rounds, yet the old one tells no more of them.
  player->Playing(0)->OnComplete.Subscribe(
      [&] { player->Play(0, "attack", false)->OnComplete.Subscribe([&] { told += "end "; }); });
  engine.Step(3, 5);
  EXPECT_EQ(told, "round hit end ");
  EXPECT_THROW(player->Play(0, "die", false), ArgumentError);
}

TEST_F(MotionTest, ASoundPlaysForItsTrueLengthWhateverTheTimeScale) {
  const auto source = object->Add<SoundSource>();
  source->Sound = New<SoundClip>(ToBytes(SilentOgg(1.5f)));
  EXPECT_FLOAT_EQ(source->Sound->Seconds(), 1.5f);
  FrameTime::SetScale(0);
  source->Play();
  // Sounds ignore the scale of 0: after 1.4 s of 1.5 s it still plays, and after 1.6 s it is over.
  engine.Step(1, 1.4f);
  EXPECT_TRUE(source->IsPlaying());
  engine.Step(1, 0.2f);
  EXPECT_FALSE(source->IsPlaying());

  source->Loops = true;
  source->Play();
  engine.Step(3, 1.4f);
  EXPECT_TRUE(source->IsPlaying());
  source->SetEnabled(false);
  // Disabling stops the sound for good; enabling the source does not resume it.
  source->SetEnabled(true);
  EXPECT_FALSE(source->IsPlaying());
  EXPECT_THROW(SoundClip(ToBytes("OggS, but no more")), FormatError);
}

}  // namespace
}  // namespace QuarnCore::Engine
