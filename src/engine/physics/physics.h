#pragma once

#include <limits>
#include <optional>

#include "engine/physics/collider.h"

namespace QuarnCore::Engine {

// What `Component::OnOverlap` is told.
struct Overlap {
  enum class Stage { Enter, Stay, Exit };

  Stage When = Stage::Enter;
  bool IsTrigger = false;  // or a contact
  Ref<Collider> Own;
  Ref<Collider> Other;  // at an exit it may be destroyed
};

struct RayHit {
  Ref<Collider> Hit;
  Vector3 Point;
  float Distance = 0;
};

// Tells who touches whom; nothing is pushed apart. Two colliders notice each other when at least one has a Body and
// they don't share it. Pairs are reported in the order of creation, to the older side's components first.
struct Physics {
  // The nearest running collider on one of the layers, triggers included.
  static std::optional<RayHit> Cast(const Geometry::Ray& ray, float distance = std::numeric_limits<float>::infinity(),
                                    int32_t layerMask = -1);

  // ---- For the frame ----
  static void Step();

 private:
  struct Contacts;
  static bool HearsStays(const Collider& collider);
};

}  // namespace QuarnCore::Engine
