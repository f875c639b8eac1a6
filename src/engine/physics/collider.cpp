#include "engine/physics/collider.h"

#include <algorithm>

#include "engine/scene/roster.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(Body) {
  d.Class("QuarnCore.Engine.Body", Base<Component>);
  QUARN_FIELD(Velocity);
  QUARN_FIELD(Drag);
}

QUARN_DESCRIBE(Collider) {
  d.Class("QuarnCore.Engine.Collider", Base<Component>);
  QUARN_FIELD(IsTrigger);
  QUARN_FIELD(Center);
}

QUARN_DESCRIBE(BoxCollider) {
  d.Class("QuarnCore.Engine.BoxCollider", Base<Collider>);
  QUARN_FIELD(Size);
}

QUARN_DESCRIBE(CapsuleCollider) {
  d.Class("QuarnCore.Engine.CapsuleCollider", Base<Collider>);
  QUARN_FIELD(Radius);
  QUARN_FIELD(Height);
}

QUARN_DESCRIBE(MeshCollider) {
  d.Class("QuarnCore.Engine.MeshCollider", Base<Collider>);
}

QUARN_DESCRIBE(Bounds2D) {
  d.Class("QuarnCore.Engine.Bounds2D", Base<Component>);
  QUARN_FIELD(Center);
  QUARN_FIELD(Size);
}

namespace {

Vector3 WithoutSigns(const Vector3& value) {
  return Vector3::Max(value, -value);
}

}  // namespace

void Body::OnEnable() {
  Roster<Body>::Join(this);
}

void Body::OnDisable() {
  Roster<Body>::Leave(this);
}

void Body::MoveTo(const Vector3& position) {
  GetTransform()->SetPosition(position);
}

void Collider::OnEnable() {
  Roster<Collider>::Join(this);
}

void Collider::OnDisable() {
  Roster<Collider>::Leave(this);
}

Solid Collider::BoxInWorld(const Vector3& size) const {
  const Ref<Transform> place = GetTransform();
  return Solid::Box(place->PointToWorld(Center), place->Rotation(), WithoutSigns(size * place->Scale()) / 2);
}

Solid CapsuleCollider::InWorld() const {
  const Ref<Transform> place = GetTransform();
  const Vector3 scale = WithoutSigns(place->Scale());
  const float radius = std::abs(Radius) * std::max(scale.X, scale.Z);
  const float halfAxis = std::max(Height * scale.Y / 2 - radius, 0.0f);
  return Solid::Capsule(place->PointToWorld(Center), place->Rotation(), halfAxis, radius);
}

Solid MeshCollider::InWorld() const {
  const Ref<IShape> shape = Owner()->Get<IShape>();
  return BoxInWorld(shape ? shape->ShapeSize() : Vector3::One);
}

Vector3 Bounds2D::Corner(float side) const {
  const Ref<Transform> place = GetTransform();
  const Vector3 center = place->PointToWorld(Center);
  const Vector3 reach = WithoutSigns(place->PointToWorld(Center + Vector2(Size.X / 2, 0)) - center) +
                        WithoutSigns(place->PointToWorld(Center + Vector2(0, Size.Y / 2)) - center);
  return center + reach * side;
}

}  // namespace QuarnCore::Engine
