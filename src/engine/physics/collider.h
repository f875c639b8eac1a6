#pragma once

#include "engine/physics/solid.h"
#include "engine/scene/component.h"

namespace QuarnCore::Engine {

// A component that gives its object a shape for a MeshCollider, centred on the object.
class IShape {
 public:
  virtual ~IShape() = default;
  virtual Vector3 ShapeSize() const = 0;
};

// Makes the colliders of its object and of that one's descendants notice others. No force moves it.
class Body final : public Component {
 public:
  // Only kept.
  Vector3 Velocity;
  float Drag = 0;

  void MoveTo(const Vector3& position);

  QUARN_DESCRIBED(Body);

 private:
  void OnEnable() override;
  void OnDisable() override;
};

// A volume that rays hit and other colliders touch. Its measures are local, and follow the object's scale.
class Collider : public Component {
 public:
  // An overlap with a trigger on either side is reported as a trigger's, any other as a contact.
  bool IsTrigger = false;
  Vector3 Center;

  virtual Solid InWorld() const = 0;

  QUARN_DESCRIBED(Collider);

 protected:
  Solid BoxInWorld(const Vector3& size) const;

 private:
  void OnEnable() final;
  void OnDisable() final;
};

class BoxCollider final : public Collider {
 public:
  Vector3 Size = Vector3::One;

  Solid InWorld() const override { return BoxInWorld(Size); }

  QUARN_DESCRIBED(BoxCollider);
};

// Upright along the object's y axis.
class CapsuleCollider final : public Collider {
 public:
  float Radius = 0.5f;
  float Height = 1;  // with both caps

  Solid InWorld() const override;

  QUARN_DESCRIBED(CapsuleCollider);
};

// The box of the object's IShape; a unit box without one.
class MeshCollider final : public Collider {
 public:
  Solid InWorld() const override;

  QUARN_DESCRIBED(MeshCollider);
};

// A rectangle in the object's x-y plane that touches nothing: limits for those who read them.
class Bounds2D final : public Component {
 public:
  Vector2 Center;
  Vector2 Size = Vector2::One;

  // The corners of the upright rectangle around it, in the world.
  Vector3 Min() const { return Corner(-1); }
  Vector3 Max() const { return Corner(1); }

  QUARN_DESCRIBED(Bounds2D);

 private:
  Vector3 Corner(float side) const;
};

}  // namespace QuarnCore::Engine
