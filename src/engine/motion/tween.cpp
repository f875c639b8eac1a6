#include "engine/motion/tween.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Engine {

struct Tween::Running {
  std::vector<Ref<Tween>> all;
};

namespace {

float EasedShare(Ease ease, float t) {
  switch (ease) {
    case Ease::QuadIn:
      return t * t;
    case Ease::QuadOut:
      return t * (2 - t);
    case Ease::QuadInOut:
      return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t);
    default:
      return t;
  }
}

using VectorSetter = void (Transform::*)(const Vector3&);

Ref<Tween> TweenVector(const Ref<Transform>& target, VectorSetter set, Vector3 from, Vector3 to, Pace pace) {
  return Tween::Start(target, Vector3::Distance(from, to), pace, [=, place = target.get()](float share) {
    (place->*set)(share == 1 ? to : Vector3::Lerp(from, to, share));
  });
}

Ref<Tween> TweenCoordinate(const Ref<Transform>& target, Vector3 (Transform::*get)() const, VectorSetter set,
                           float Vector3::*axis, float to, Pace pace) {
  const float from = ((*target).*get)().*axis;
  return Tween::Start(target, std::abs(to - from), pace, [=, place = target.get()](float share) {
    Vector3 value = (place->*get)();
    value.*axis = std::lerp(from, to, share);
    (place->*set)(value);
  });
}

}  // namespace

Ref<Tween> Tween::Move(const Ref<Transform>& target, const Vector3& end, Pace pace) {
  return TweenVector(target, &Transform::SetPosition, target->Position(), end, pace);
}

Ref<Tween> Tween::MoveLocal(const Ref<Transform>& target, const Vector3& end, Pace pace) {
  return TweenVector(target, &Transform::SetLocalPosition, target->LocalPosition(), end, pace);
}

Ref<Tween> Tween::MoveLocalX(const Ref<Transform>& target, float end, Pace pace) {
  return TweenCoordinate(target, &Transform::LocalPosition, &Transform::SetLocalPosition, &Vector3::X, end, pace);
}

Ref<Tween> Tween::MoveZ(const Ref<Transform>& target, float end, Pace pace) {
  return TweenCoordinate(target, &Transform::Position, &Transform::SetPosition, &Vector3::Z, end, pace);
}

Ref<Tween> Tween::TurnLocal(const Ref<Transform>& target, const Vector3& degrees, Pace pace) {
  const Vector3 way = degrees - target->LocalAngles();
  const auto shorter = [](float angle) { return std::remainder(angle, 360.0f); };
  return TurnLocalBy(target, {shorter(way.X), shorter(way.Y), shorter(way.Z)}, pace);
}

Ref<Tween> Tween::TurnLocalBy(const Ref<Transform>& target, const Vector3& degrees, Pace pace) {
  const Vector3 from = target->LocalAngles();
  return TweenVector(target, &Transform::SetLocalAngles, from, from + degrees, pace);
}

Ref<Tween> Tween::LookAt(const Ref<Transform>& target, const Vector3& point, Pace pace) {
  const Vector3 direction = DirectionOf(point - target->Position());
  const Quaternion from = target->Rotation();
  const Quaternion to = direction == Vector3::Zero ? from : Rotations::Looking(direction);
  return Start(target, Rotations::DegreesBetween(from, to), pace,
               [=, place = target.get()](float share) { place->SetRotation(Quaternion::Slerp(from, to, share)); });
}

Ref<Tween> Tween::Scale(const Ref<Transform>& target, const Vector3& end, Pace pace) {
  return TweenVector(target, &Transform::SetLocalScale, target->LocalScale(), end, pace);
}

Ref<Tween> Tween::Fade(const Ref<EngineObject>& target, Color& color, const Color& end, float seconds) {
  return Start(target, 1, Pace::Over(seconds),
               [&color, from = color, end](float share) { color = Color::Lerp(from, end, share); });
}

Ref<Tween> Tween::Start(const Ref<EngineObject>& target, float distance, Pace pace, std::function<void(float)> apply) {
  if (!Alive(target)) FailNullReference();
  const Ref<Tween> tween(new Tween);
  tween->target_ = target;
  tween->apply_ = std::move(apply);
  const float seconds = pace.IsSpeed ? distance / pace.Value : pace.Value;
  tween->seconds_ = seconds > 0 ? seconds : 0;
  PerEngine<Running>().all.push_back(tween);
  return tween;
}

Ref<Tween> Tween::Eased(Ease ease) {
  ease_ = ease;
  return shared_from_this();
}

Ref<Tween> Tween::Looped(int32_t rounds, Loop loop) {
  rounds_ = rounds == 0 ? 1 : rounds;
  loop_ = loop;
  return shared_from_this();
}

Ref<Tween> Tween::Then(std::function<void()> completed) {
  if (!done_) completed_ = std::move(completed);  // it may be the one that runs now
  return shared_from_this();
}

void Tween::KillAllOf(const Ref<EngineObject>& target) {
  for (const Ref<Tween>& tween : PerEngine<Running>().all) {
    if (tween->target_ == target) tween->Kill();
  }
}

void Tween::Advance() {
  elapsed_ += began_.Seconds();
  constexpr double kRounding = 1e-6;
  const bool completes = rounds_ > 0 && elapsed_ + kRounding >= seconds_ * rounds_;
  double round = 0, share = 1;
  if (completes) {
    round = rounds_ - 1;
  } else if (seconds_ > 0) {
    share = std::modf(elapsed_ / seconds_, &round);
  }
  if (loop_ == Loop::Swing && std::fmod(round, 2) == 1) share = 1 - share;
  apply_(EasedShare(ease_, static_cast<float>(share)));
  if (completes && !std::exchange(done_, true) && completed_) completed_();
}

void Tween::AdvanceAll() {
  auto& all = PerEngine<Running>().all;
  for (size_t i = 0, count = all.size(); i < count; ++i) {
    Tween& tween = *all[i];
    const auto* component = dynamic_cast<const Component*>(tween.target_.get());
    if (component ? component->IsRetired() : tween.target_->IsDestroyed()) tween.Kill();
    try {
      if (!tween.done_) tween.Advance();
    } catch (...) {
      tween.Kill();
      EngineLog::Failure(std::current_exception());
    }
  }
  // A handle that is kept must not keep what the callbacks hold.
  for (size_t i = 0; i < all.size(); ++i) {
    Tween& tween = *all[i];
    if (!tween.done_) continue;
    tween.apply_ = nullptr;
    tween.completed_ = nullptr;
    tween.target_ = nullptr;
  }
  std::erase_if(all, [](const Ref<Tween>& tween) { return !tween->target_; });
}

}  // namespace QuarnCore::Engine
