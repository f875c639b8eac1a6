#pragma once

#include <functional>

#include "engine/assets/color.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/pending.h"
#include "engine/scene/transform.h"

namespace QuarnCore::Engine {

enum class Ease { Linear, QuadIn, QuadOut, QuadInOut };

// How long a tween takes: a time, or what its way takes at a speed (in units or degrees a second).
struct Pace {
  static Pace Over(float seconds) { return {seconds, false}; }
  static Pace AtSpeed(float perSecond) { return {perSecond, true}; }

  float Value;
  bool IsSpeed;
};

// A value that moves from what it is now to an end, in game time:
//
//   Tween::MoveLocal(transform, end, Pace::Over(2))->Eased(Ease::Linear)->Then([] { ... });
//
// It moves from the next frame on, and ends with its target. One over no distance still takes its time.
// Without a target that is alive, a NullReferenceError.
class Tween final : public Pending, public std::enable_shared_from_this<Tween> {
 public:
  enum class Loop { Restart, Swing };
  static constexpr int32_t Endless = -1;

  static Ref<Tween> Move(const Ref<Transform>& target, const Vector3& end, Pace pace);
  static Ref<Tween> MoveLocal(const Ref<Transform>& target, const Vector3& end, Pace pace);
  // These two leave the other coordinates free.
  static Ref<Tween> MoveLocalX(const Ref<Transform>& target, float end, Pace pace);
  static Ref<Tween> MoveZ(const Ref<Transform>& target, float end, Pace pace);
  // To these angles, each the shorter way round.
  static Ref<Tween> TurnLocal(const Ref<Transform>& target, const Vector3& degrees, Pace pace);
  // By these angles, however many turns they are.
  static Ref<Tween> TurnLocalBy(const Ref<Transform>& target, const Vector3& degrees, Pace pace);
  static Ref<Tween> LookAt(const Ref<Transform>& target, const Vector3& point, Pace pace);
  static Ref<Tween> Scale(const Ref<Transform>& target, const Vector3& end, Pace pace);
  // `color` is a member of the target.
  static Ref<Tween> Fade(const Ref<EngineObject>& target, Color& color, const Color& end, float seconds);
  // Any other value: `apply` gets the share of the way, from 0 to 1.
  static Ref<Tween> Start(const Ref<EngineObject>& target, float distance, Pace pace, std::function<void(float)> apply);

  // QuadOut unless said.
  Ref<Tween> Eased(Ease ease);
  Ref<Tween> Looped(int32_t rounds, Loop loop);
  // Called after the last round; not for one that is killed.
  Ref<Tween> Then(std::function<void()> completed);

  // Completed or killed.
  bool IsDone() override { return done_; }
  // The value stays where it is.
  void Kill() { done_ = true; }
  static void KillAllOf(const Ref<EngineObject>& target);

  // ---- For the frame ----
  static void AdvanceAll();

 private:
  struct Running;
  Tween() = default;
  void Advance();

  Ref<EngineObject> target_;
  std::function<void(float)> apply_;
  std::function<void()> completed_;
  Beginning began_;
  double seconds_ = 0;
  double elapsed_ = 0;
  Ease ease_ = Ease::QuadOut;
  Loop loop_ = Loop::Restart;
  int32_t rounds_ = 1;
  bool done_ = false;
};

}  // namespace QuarnCore::Engine
