/*
 * Turns zone directions into engine rotations, searches transform trees by name, and measures
 * screen points from the middle.
 */
#include "client/battle/view/placement.h"

#include "engine/scene/transform.h"
#include "engine/view/camera.h"

namespace QuarnCore::Client::Battles {

Quaternion ToHollenRotation(float direction) {
  return Engine::Rotations::About(Vector3::UnitY, direction * Engine::Rotations::DegreesPerRadian);
}

Ref<Engine::Transform> FindDeep(const Ref<Engine::Transform>& start, std::string_view name) {
  if (name.empty()) return nullptr;
  // This test comes before the one on `start`, so a name with a slash never matches `start`
  // itself.
  if (name.find('/') != name.npos) return start->Find(name);
  if (start->Name() == name) return start;
  for (int32_t index = 0; index < start->ChildCount(); ++index) {
    // A child's whole subtree is searched before its next sibling.
    if (auto found = FindDeep(start->Child(index), name)) return found;
  }
  return nullptr;
}

Vector2 FromScreenMiddle(const Camera& camera, const Vector3& point) {
  const Vector3 seen = camera.WorldToScreen(point);
  return {seen.X - static_cast<float>(Engine::Screen::Width() / 2),
          seen.Y - static_cast<float>(Engine::Screen::Height() / 2)};
}

}  // namespace QuarnCore::Client::Battles
