/*
 * Draws a wire cylinder and a facing line anew in each late update while Draw is on. The circle is
 * walked corner by corner, and each step adds a bottom edge, a top edge and an upright.
 */
#include "client/battle/view/effects/gizmos_cylinder.h"

#include <numbers>

#include "client/battle/view/placement.h"
#include "core/numbers/trigonometry.h"
#include "engine/scene/transform.h"
#include "engine/view/debug_lines.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE(GizmosCylinder) {
  d.Class("Code.BattleView.GizmosUtils+GizmosCylinder", Base<Engine::Component>);
  QUARN_FIELD(Draw);
  QUARN_FIELD(Radians);
  QUARN_FIELD(Height);
  QUARN_FIELD(Radius);
  QUARN_FIELD(Theta);
  QUARN_FIELD(Color);
}

void GizmosCylinder::OnLateUpdate() {
  constexpr float kFinest = 0.0001f;
  constexpr float kFacingLength = 30;
  if (!Draw) return;
  // The loop below advances by Theta, so 0 or a negative angle would never bring it to the full
  // circle.
  if (Theta < kFinest) Theta = kFinest;

  const Engine::Transform& transform = *GetTransform();
  const Vector3 center = transform.Position();
  const Vector3 up(0, Height, 0);
  const auto corner = [&](float angle) {
    const Vector3 local(Radius * Cos(angle), 0, Radius * Sin(angle));
    // Scale and rotation apply to the circle only; the height is added along the world's y axis as
    // it is.
    return center + transform.DirectionToWorld(local * transform.LocalScale());
  };
  const auto side = [&](const Vector3& from, const Vector3& to) {
    Engine::DebugLines::Add(from, to, Color);
    Engine::DebugLines::Add(from + up, to + up, Color);
    Engine::DebugLines::Add(from, from + up, Color);
  };

  Vector3 previous = corner(0);
  for (float angle = Theta; angle < 2 * std::numbers::pi_v<float>; angle += Theta) {
    const Vector3 next = corner(angle);
    side(std::exchange(previous, next), next);
  }
  // Closes the ring with what is left of the circle: at Theta 0.1 the last corner is at 6.2, and
  // this side spans about 0.08.
  side(previous, corner(0));
  Engine::DebugLines::Add(center, center + Vector3::Transform({kFacingLength, 0, 0}, ToHollenRotation(Radians)), Color);
}

}  // namespace QuarnCore::Client::Battles
