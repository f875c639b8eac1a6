/*
 * Moves a camera through two states: input changes the target state, and the interpolating state
 * covers a share of the remaining way in each update. Only the interpolating state is written to
 * the transform, which makes the motion smooth. The transform is read back just in `OnEnable`, so
 * a change made to it from elsewhere is overwritten by the next update.
 */
#include "client/developer/free_camera.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/frame_time.h"
#include "engine/input/input.h"
#include "engine/platform/application.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

using Engine::Input;
using Engine::Key;
using Engine::PointerButton;
using Engine::Vector2;
using Engine::Vector3;

QUARN_DESCRIBE(FreeCamera) {
  d.Class("FreeCamera", Base<Component>);
  QUARN_FIELD(boost);
  QUARN_FIELD(positionLerpTime);
  QUARN_FIELD(rotationLerpTime);
  QUARN_FIELD(invertY);
}

void FreeCamera::CameraState::SetFromTransform(const Engine::Transform& t) {
  const Vector3 angles = t.Angles(), position = t.Position();
  *this = {angles.Y, angles.X, angles.Z, position.X, position.Y, position.Z};
}

// The translation is turned by this state's own angles first, so a forward step goes where the
// state faces.
void FreeCamera::CameraState::Translate(const Vector3& translation) {
  const Vector3 turned = Vector3::Transform(translation, Engine::Rotations::FromAngles({pitch, yaw, roll}));
  x += turned.X, y += turned.Y, z += turned.Z;
}

void FreeCamera::CameraState::LerpTowards(const CameraState& target, float positionLerpPct, float rotationLerpPct) {
  const auto approach = [&](float CameraState::*value, float share) {
    // Without the clamp, a share above 1 would overshoot the target. Angles are subtracted as
    // plain numbers; `Turn` adds to yaw without wrapping it, so the difference is the turn still
    // to go.
    this->*value += (target.*value - this->*value) * std::clamp(share, 0.0f, 1.0f);
  };
  for (const auto angle : {&CameraState::yaw, &CameraState::pitch, &CameraState::roll})
    approach(angle, rotationLerpPct);
  for (const auto axis : {&CameraState::x, &CameraState::y, &CameraState::z}) approach(axis, positionLerpPct);
}

void FreeCamera::CameraState::UpdateTransform(Engine::Transform& t) const {
  t.SetAngles({pitch, yaw, roll});
  t.SetPosition({x, y, z});
}

bool FreeCamera::IsEscapePressed() {
  return Input::IsHeld(Key::Escape);
}

bool FreeCamera::IsRightMouseButtonDown() {
  return Input::WentDown(PointerButton::Right);
}

bool FreeCamera::IsRightMouseButtonUp() {
  return Input::WentUp(PointerButton::Right);
}

bool FreeCamera::IsCameraRotationAllowed() {
  return Input::IsHeld(PointerButton::Right);
}

bool FreeCamera::IsBoostPressed() {
  return Input::IsHeld(Key::LeftShift);
}

float FreeCamera::GetBoostFactor() {
  return Input::Wheel().Y * 0.2f;
}

Vector2 FreeCamera::GetInputLookRotation() {
  return Vector2(Input::Axis("Mouse X"), Input::Axis("Mouse Y")) * 10;
}

Vector3 FreeCamera::GetInputTranslationDirection() {
  // Opposite keys held together cancel out to 0.
  const auto between = [](Key up, Key down) { return static_cast<float>(Input::IsHeld(up) - Input::IsHeld(down)); };
  return {between(Key::D, Key::A), between(Key::Space, Key::E), between(Key::W, Key::S)};
}

void FreeCamera::OnEnable() {
  m_TargetCameraState.SetFromTransform(*GetTransform());
  // Both states start from the transform; otherwise the object would glide in from wherever the
  // interpolating state stood before.
  m_InterpolatingCameraState = m_TargetCameraState;
}

void FreeCamera::OnUpdate() {
  constexpr float dt = Engine::FrameTime::FixedStepSeconds;
  if (IsEscapePressed()) Engine::Application::Quit();
  if (IsRightMouseButtonDown()) Input::Cursor().Locked = true;
  if (IsRightMouseButtonUp()) Input::Cursor() = {.Locked = false, .Visible = true};
  // Turning comes before moving, so this frame's step already follows the new direction.
  if (IsCameraRotationAllowed()) Turn(dt);
  Move(dt);

  // The natural logarithm of 0.01. After `lerpTime` seconds exp(-4.605) = 1 % of the way is left.
  // With a lerp time of 0.2 and a step of 0.02, one update covers 1 - 0.01^0.1, about 37 %.
  constexpr float kLogOfOnePercent = -4.605171f;
  const auto shareOfStep = [](float lerpTime) { return 1 - std::exp(dt * (kLogOfOnePercent / lerpTime)); };
  m_InterpolatingCameraState.LerpTowards(m_TargetCameraState, shareOfStep(positionLerpTime),
                                         shareOfStep(rotationLerpTime));
  m_InterpolatingCameraState.UpdateTransform(*GetTransform());
}

void FreeCamera::Turn(float dt) {
  Vector2 move = GetInputLookRotation() * dt * 5;
  if (invertY) move.Y = -move.Y;
  const float factor = mouseSensitivityCurve.At(move.Length());
  m_TargetCameraState.yaw += move.X * factor;
  m_TargetCameraState.pitch += move.Y * factor;
}

void FreeCamera::Move(float dt) {
  Vector3 translation = GetInputTranslationDirection() * dt;
  if (IsBoostPressed()) translation *= 10;
  // The wheel adds to an exponent, so equal turns change the pace by equal ratios: 0.2 more
  // multiplies it by about 1.15, and five such steps double it.
  boost += GetBoostFactor();
  m_TargetCameraState.Translate(translation * std::pow(2.0f, boost));
}

}  // namespace QuarnCore::Client
