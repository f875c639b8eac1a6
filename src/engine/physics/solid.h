#pragma once

#include <algorithm>
#include <optional>

#include "engine/scene/rotation.h"
#include "geometry/shapes/bounding_box.h"

namespace QuarnCore::Engine {

// A turned box or capsule in the world: all points within `radius` of a box. A capsule's box is only its axis.
class Solid {
 public:
  static Solid Box(const Vector3& center, const Quaternion& rotation, const Vector3& halfSize) {
    return {center, rotation, halfSize, 0};
  }
  static Solid Capsule(const Vector3& center, const Quaternion& rotation, float halfAxis, float radius) {
    return {center, rotation, {0, halfAxis, 0}, radius};
  }

  // Touching counts.
  bool Overlaps(const Solid& other) const;
  // How far along a ray, whose direction has length 1, it is first hit. None also for a ray that starts inside.
  std::optional<float> HitBy(const Geometry::Ray& ray) const;

 private:
  Solid(const Vector3& center, const Quaternion& rotation, const Vector3& halfSize, float radius)
      : center_(center),
        rotation_(rotation),
        halfSize_(halfSize),
        radius_(radius),
        reach_(halfSize.Length() + radius),
        core_(std::min({halfSize.X, halfSize.Y, halfSize.Z}) + radius) {}

  Vector3 ToLocal(const Vector3& point) const;
  float DistanceTo(const Vector3& local) const;
  float NearestAlong(const Vector3& from, const Vector3& to) const;
  bool TouchesCapsule(const Solid& capsule) const;
  bool TouchesBox(const Solid& box) const;

  Vector3 center_;
  Quaternion rotation_;
  Vector3 halfSize_;
  float radius_;
  // Around the centre: all of it lies within the one distance, and all that lies within the other is of it.
  float reach_;
  float core_;
};

}  // namespace QuarnCore::Engine
