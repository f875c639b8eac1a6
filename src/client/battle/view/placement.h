#pragma once

#include <string_view>

#include "client/battle/vocabulary.h"

namespace QuarnCore::Client::Battles {

// ---- From the zone's axes, whose z is up, to the engine's, whose y is ----

constexpr Vector3 ToHollenPosition(const Vector3& position) {
  return {position.X, position.Z, -position.Y};
}
// About the up axis, for a direction in radians.
Quaternion ToHollenRotation(float direction);

// For what is seen from above: only y is turned round.
constexpr Vector3 ToHollen(const Vector3& v) {
  return {v.X, -v.Y, v.Z};
}
constexpr Vector2 ToHollen(const Vector2& v) {
  return {v.X, -v.Y};
}

// ---- The scene ----

// The first of that name, depth first and `start` included; a name with a slash is a path below `start`. None for the
// empty name.
Ref<Engine::Transform> FindDeep(const Ref<Engine::Transform>& start, std::string_view name);

// Where the camera sees a point, in pixels up and to the right of the screen's middle.
Vector2 FromScreenMiddle(const Camera& camera, const Vector3& point);

}  // namespace QuarnCore::Client::Battles
