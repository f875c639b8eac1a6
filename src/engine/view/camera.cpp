/*
 * Keeps the enabled cameras in a roster and converts between world and screen points. Both
 * conversions scale by HalfHeightAt, which gives half the visible height in world units at a
 * depth, so a change there must suit both. RayThrough builds on ScreenToWorld.
 */
#include "engine/view/camera.h"

#include <algorithm>

#include "core/numbers/trigonometry.h"
#include "engine/scene/roster.h"
#include "engine/scene/transform.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(Camera) {
  d.Class("QuarnCore.Engine.Camera", Base<Component>);
  QUARN_FIELD(Orthographic);
  QUARN_FIELD(HalfHeight);
  QUARN_FIELD(FieldOfView);
  QUARN_FIELD(Near);
  QUARN_FIELD(Far);
  QUARN_FIELD(LayerMask);
  QUARN_FIELD(Background);
  QUARN_FIELD(Order);
  QUARN_FIELD(IsMain);
  QUARN_FIELD(IsOverlay);
  QUARN_FIELD(Stack);
}

void Camera::OnEnable() {
  Roster<Camera>::Join(this);
}

void Camera::OnDisable() {
  Roster<Camera>::Leave(this);
}

std::vector<Ref<Camera>> Camera::All() {
  std::vector<Ref<Camera>> all;
  for (Camera* camera : Roster<Camera>::All()) all.push_back(RefTo(camera));
  // A stable sort keeps the roster's order among cameras of equal Order.
  std::stable_sort(all.begin(), all.end(), [](const auto& a, const auto& b) { return a->Order < b->Order; });
  return all;
}

Ref<Camera> Camera::Main() {
  for (const Ref<Camera>& camera : All()) {
    if (camera->IsMain) return camera;
  }
  return nullptr;
}

float Camera::HalfHeightAt(float depth) const {
  if (Orthographic) return HalfHeight;
  // The tangent of half the angle: 60 degrees at depth 10 gives 10 * 0.577, about 5.77 units.
  const SineAndCosine half = SinCos(FieldOfView / 2 / Rotations::DegreesPerRadian);
  return depth * static_cast<float>(half.sine / half.cosine);
}

Vector3 Camera::WorldToScreen(const Vector3& point, Vector2 view) const {
  const Ref<Transform> eye = GetTransform();
  const Vector3 seen = Vector3::Transform(point - eye->Position(), Quaternion::Conjugate(eye->Rotation()));
  const float half = HalfHeightAt(seen.Z);
  // With HalfHeight 5 and a view 1920 high this is 192, so a point one unit to the right lands 192
  // pixels right of the middle. A perspective depth of 0 puts the point on the middle instead of
  // dividing by zero.
  const float pixelsPerUnit = half == 0 ? 0 : view.Y / 2 / half;
  return {view / 2 + Vector2(seen.X, seen.Y) * pixelsPerUnit, seen.Z};
}

Vector3 Camera::ScreenToWorld(const Vector3& point, Vector2 view) const {
  const Ref<Transform> eye = GetTransform();
  const Vector2 aside = (Vector2(point.X, point.Y) - view / 2) * (HalfHeightAt(point.Z) * 2 / view.Y);
  return eye->Position() + eye->DirectionToWorld({aside, point.Z});
}

Geometry::Ray Camera::RayThrough(Vector2 point) const {
  const Vector3 start = ScreenToWorld({point, Near});
  const Ref<Transform> eye = GetTransform();
  // Measured from the eye and not from start, so a Near of 0 still gives a direction. Another
  // positive depth than 100 would give the same one.
  return {start, Orthographic ? eye->Forward() : DirectionOf(ScreenToWorld({point, 100}) - eye->Position())};
}

}  // namespace QuarnCore::Engine
