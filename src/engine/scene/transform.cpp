/*
 * Keeps a scene object's place relative to its parent and derives all world values from that. The
 * tree itself lives in the scene objects, which a transform reaches through owner_; without an
 * owner it counts as destroyed. World getters climb from parent to parent through Above on every
 * call, so a change to an ancestor shows at once and the cost grows with the depth. World setters
 * convert into the space of the parent as it is at that moment and store only the local result.
 */
#include "engine/scene/transform.h"

#include <algorithm>

#include "core/text/text_utils.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

// TreeCopier fills a copied transform through these properties, so a further stored value that is
// not described here would stay at its default in copies.
QUARN_DESCRIBE(Transform) {
  d.Class("QuarnCore.Engine.Transform", Base<Component>);
  d.Property("LocalPosition", &Transform::LocalPosition, &Transform::SetLocalPosition);
  d.Property("LocalRotation", &Transform::LocalRotation, &Transform::SetLocalRotation);
  d.Property("LocalScale", &Transform::LocalScale, &Transform::SetLocalScale);
}

namespace {

// Divides axis by axis, with 0 where the scale is 0 instead of an infinity: (6, 5, 4) by (2, 0,
// -1) gives (3, 0, -4).
Vector3 Unscaled(const Vector3& value, const Vector3& scale) {
  const auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
  return {divide(value.X, scale.X), divide(value.Y, scale.Y), divide(value.Z, scale.Z)};
}

}  // namespace

// Null at the top of the scene and also without an owner, so the loops and recursions that climb
// with it simply end.
const Transform* Transform::Above() const {
  return owner_ && owner_->parent_ ? owner_->parent_->transform_.get() : nullptr;
}

Ref<Transform> Transform::Parent() const {
  return RefTo(const_cast<Transform*>(Above()));
}

void Transform::SetParent(const Ref<Transform>& parent, Keep keep) {
  if (!owner_ || (parent && !parent->owner_)) throw InvalidOperationError("The scene object is destroyed");
  if (parent.get() == Above()) return;
  if (parent && parent->owner_->inScene_ != owner_->inScene_) {
    throw InvalidOperationError("The scene and a template cannot hold each other's objects");
  }
  // The climb starts at the new parent itself, so it also catches a transform put below itself. A
  // ring in the tree would keep every climb through Above from ending.
  for (const Transform* above = parent.get(); above; above = above->Above()) {
    if (above == this) throw InvalidOperationError("A scene object cannot lie below itself");
  }

  // A reference of its own keeps the object alive through the move and the refresh, whoever else
  // lets go of it.
  const Ref<SceneObject> object = Owner();
  // World values depend on the parent, so they have to be read before the move.
  const Vector3 position = Position(), scale = Scale();
  const Quaternion rotation = Rotation();
  object->MoveUnder(parent ? parent->owner_ : nullptr);
  if (keep == Keep::World) {
    SetPosition(position);
    SetRotation(rotation);
    // A world scale of 6 under a parent of scale 2 is stored as 3. On an axis where the parent has
    // 0 it becomes 0.
    scale_ = parent ? Unscaled(scale, parent->Scale()) : scale;
  }
  object->RefreshTree();
}

int32_t Transform::ChildCount() const {
  return owner_ ? static_cast<int32_t>(owner_->children_.size()) : 0;
}

Ref<Transform> Transform::Child(int32_t index) const {
  // ChildCount is 0 without an owner, so every index throws then and owner_ is not null below.
  if (index < 0 || index >= ChildCount()) throw ArgumentOutOfRangeError("No child at " + std::to_string(index));
  return owner_->children_[static_cast<size_t>(index)]->transform_;
}

std::vector<Ref<Transform>> Transform::Children() const {
  std::vector<Ref<Transform>> children;
  for (int32_t i = 0; i < ChildCount(); ++i) children.push_back(Child(i));
  return children;
}

Ref<Transform> Transform::Find(std::string_view path) const {
  if (!owner_) return nullptr;
  const SceneObject* at = owner_;
  // Takes the first child of each name and never goes back: with two children "a" of which only
  // the second holds "b", "a/b" finds nothing. Empty pieces are skipped, so "/a//b" is the same as
  // "a/b".
  for (const std::string_view name : CUtils::Split(path, '/')) {
    if (name.empty()) continue;
    const auto child = std::ranges::find_if(at->children_, [&](const auto& it) { return it->Name() == name; });
    if (child == at->children_.end()) return nullptr;
    at = child->get();
  }
  return at->transform_;
}

void Transform::SetLocalRotation(const Quaternion& rotation) {
  // Conjugates serve as inverses in this class, which holds only at length 1. A quaternion of
  // length 0 cannot be normalised and becomes the identity.
  rotation_ = rotation.LengthSquared() > 0 ? Quaternion::Normalize(rotation) : Quaternion::Identity;
}

Vector3 Transform::Position() const {
  const Transform* above = Above();
  return above ? above->PointToWorld(position_) : position_;
}

void Transform::SetPosition(const Vector3& position) {
  const Transform* above = Above();
  position_ = above ? above->PointToLocal(position) : position;
}

Quaternion Transform::Rotation() const {
  const Transform* above = Above();
  return above ? above->Rotation() * rotation_ : rotation_;
}

void Transform::SetRotation(const Quaternion& rotation) {
  const Transform* above = Above();
  // The world rotation is the parent's times the local one, so the parent's inverse from the left
  // leaves the local part.
  SetLocalRotation(above ? Quaternion::Conjugate(above->Rotation()) * rotation : rotation);
}

Vector3 Transform::Scale() const {
  const Transform* above = Above();
  return above ? above->Scale() * scale_ : scale_;
}

void Transform::LookAt(const Vector3& point, const Vector3& up) {
  const Vector3 direction = DirectionOf(point - Position());
  if (direction != Vector3::Zero) SetRotation(Rotations::Looking(direction, up));
}

Vector3 Transform::PointToWorld(const Vector3& local) const {
  Vector3 point = local;
  for (const Transform* at = this; at; at = at->Above()) {
    // Scale, then turn, then shift, one level at a time. Unturned, with scale 2 at (5, 0, 0), the
    // point (1, 0, 0) becomes (7, 0, 0); a parent of scale 3 at the origin makes it (21, 0, 0).
    point = Vector3::Transform(point * at->scale_, at->rotation_) + at->position_;
  }
  return point;
}

Vector3 Transform::PointToLocal(const Vector3& world) const {
  const Transform* above = Above();
  // Undoes PointToWorld in reverse, so the topmost ancestor has to come first, hence the
  // recursion. In the example there, 21 becomes 7 in the parent, then 7 - 5 = 2, and 2 / 2 = 1.
  const Vector3 inParent = above ? above->PointToLocal(world) : world;
  return Unscaled(Vector3::Transform(inParent - position_, Quaternion::Conjugate(rotation_)), scale_);
}

}  // namespace QuarnCore::Engine
