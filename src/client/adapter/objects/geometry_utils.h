#pragma once

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "engine/assets/color.h"
#include "engine/scene/rotation.h"
#include "geometry/vectors/vector4.h"

namespace QuarnCore::Client {

// Between the core's values and the engine's. The engine uses the core's vectors, so only the voxel frame differs.
struct GeometryUtils {
  using Vector2 = Geometry::Vector2;
  using Vector3 = Geometry::Vector3;

  static constexpr Vector3 ToHollen(const Vector3& value) { return value; }
  static constexpr Vector2 ToHollen(const Vector2& value) { return value; }
  static constexpr Vector3 ToGeometry(const Vector3& value) { return value; }
  static constexpr Vector2 ToGeometry(const Vector2& value) { return value; }
  static constexpr Engine::Color ToHollenColor(const Geometry::Vector4& value) {
    return {value.X, value.Y, value.Z, value.W};
  }

  // The voxel frame has z up, the engine's y.
  static constexpr Vector3 VoxelToHollen(const Vector3& pos) { return {pos.X, pos.Z, -pos.Y}; }
  static constexpr Vector3 HollenToVoxel(const Vector3& pos) { return {pos.X, -pos.Z, pos.Y}; }

  // New arrays and lists of vectors; none is a NullReferenceError.
  template <class Vectors>
  static Ref<Vectors> ToHollen(const Ref<Vectors>& values) {
    return New<Vectors>(*values);
  }
  template <class Vector>
  static Ref<Array<Vector>> ToHollenArray(const Ref<ArrayList<Vector>>& values) {
    return New<Array<Vector>>(*values);
  }
};

}  // namespace QuarnCore::Client
