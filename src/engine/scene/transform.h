#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/rotation.h"

namespace QuarnCore::Engine {

// Where a scene object is: its place in the tree, and its position, rotation and signed scale relative to its parent.
// World values are worked out when they are asked for.
class Transform final : public Component {
 public:
  // What stays the same when the parent changes.
  enum class Keep { World, Local };

  // ---- The tree ----

  Ref<Transform> Parent() const;
  // As the last child; none is the top of the scene. An InvalidOperationError for a parent that is destroyed, lies
  // below this one, or is on the other side of scene and template.
  void SetParent(const Ref<Transform>& parent, Keep keep = Keep::World);
  int32_t ChildCount() const;
  // An ArgumentOutOfRangeError when there is none.
  Ref<Transform> Child(int32_t index) const;
  std::vector<Ref<Transform>> Children() const;
  // The descendant at "child/grandchild", active or not, or none. The empty path is this one.
  Ref<Transform> Find(std::string_view path) const;

  // ---- Relative to the parent ----

  Vector3 LocalPosition() const { return position_; }
  void SetLocalPosition(const Vector3& position) { position_ = position; }
  Quaternion LocalRotation() const { return rotation_; }
  void SetLocalRotation(const Quaternion& rotation);
  Vector3 LocalAngles() const { return Rotations::ToAngles(rotation_); }
  void SetLocalAngles(const Vector3& degrees) { rotation_ = Rotations::FromAngles(degrees); }
  Vector3 LocalScale() const { return scale_; }
  void SetLocalScale(const Vector3& scale) { scale_ = scale; }

  // ---- In the world ----

  Vector3 Position() const;
  void SetPosition(const Vector3& position);
  Quaternion Rotation() const;
  void SetRotation(const Quaternion& rotation);
  Vector3 Angles() const { return Rotations::ToAngles(Rotation()); }
  void SetAngles(const Vector3& degrees) { SetRotation(Rotations::FromAngles(degrees)); }
  // The product of the scales up to the root; exact unless an unevenly scaled ancestor has a turned child.
  Vector3 Scale() const;

  Vector3 Forward() const { return DirectionToWorld(Vector3::UnitZ); }
  void SetForward(const Vector3& direction) { SetRotation(Rotations::Looking(direction)); }
  // Does nothing for the object's own position.
  void LookAt(const Vector3& point, const Vector3& up = Vector3::UnitY);

  Vector3 PointToWorld(const Vector3& local) const;
  // A scale of 0 gives 0 on its axis.
  Vector3 PointToLocal(const Vector3& world) const;
  // By the rotation alone.
  Vector3 DirectionToWorld(const Vector3& local) const { return Vector3::Transform(local, Rotation()); }

  QUARN_DESCRIBED(Transform);

 private:
  const Transform* Above() const;

  Vector3 position_;
  Quaternion rotation_ = Quaternion::Identity;
  Vector3 scale_ = Vector3::One;
};

}  // namespace QuarnCore::Engine
