/*
 * Reads and writes a transform as separate floats. The getters go through ReadPlace and Spread,
 * the plain setters through WritePlace, and all of them reach the transform by PlaceOf, where the
 * test for a missing object sits. A new property needs only its pair of member pointers. SetParent
 * and the two translations call PlaceOf themselves, as they do more than one plain write.
 */
#include "client/adapter/objects/vorn_tools.h"

namespace QuarnCore::Client {
namespace {

using Engine::Quaternion;
using Engine::Transform;
using Engine::Vector3;

// The plain pointer does not own the transform, so the callers use it within the same call and do
// not store it.
Transform* PlaceOf(const VornTools::Vorn& object) {
  return object ? object->GetTransform().get() : nullptr;
}

// Both kinds of value are all zeros when they are made.
template <class Value>
Value ReadPlace(const VornTools::Vorn& object, Value (Transform::*get)() const) {
  return PlaceOf(object) ? (PlaceOf(object)->*get)() : Value();
}

// `Value` is deduced from the setter alone, since a braced list takes no part in deduction. That
// is why callers can pass {x, y, z} or {x, y, z, w} and get the right type.
template <class Value>
void WritePlace(const VornTools::Vorn& object, void (Transform::*set)(const Value&), const Value& value) {
  if (PlaceOf(object)) (PlaceOf(object)->*set)(value);
}

void Spread(const Vector3& value, float& x, float& y, float& z) {
  x = value.X, y = value.Y, z = value.Z;
}

// The order x, y, z, w is also the one in which SetRotation takes them, so a rotation that was
// read can be passed straight back.
void Spread(const Quaternion& value, float& x, float& y, float& z, float& w) {
  x = value.X, y = value.Y, z = value.Z, w = value.W;
}

}  // namespace

void VornTools::GetPosition(const Vorn& o, float& x, float& y, float& z) {
  Spread(ReadPlace(o, &Transform::Position), x, y, z);
}

void VornTools::SetPosition(const Vorn& o, float x, float y, float z) {
  WritePlace(o, &Transform::SetPosition, {x, y, z});
}

void VornTools::GetLocalPosition(const Vorn& o, float& x, float& y, float& z) {
  Spread(ReadPlace(o, &Transform::LocalPosition), x, y, z);
}

void VornTools::SetLocalPosition(const Vorn& o, float x, float y, float z) {
  WritePlace(o, &Transform::SetLocalPosition, {x, y, z});
}

void VornTools::GetEulerAngles(const Vorn& o, float& x, float& y, float& z) {
  Spread(ReadPlace(o, &Transform::Angles), x, y, z);
}

void VornTools::SetEulerAngles(const Vorn& o, float x, float y, float z) {
  WritePlace(o, &Transform::SetAngles, {x, y, z});
}

void VornTools::GetLocalEulerAngles(const Vorn& o, float& x, float& y, float& z) {
  Spread(ReadPlace(o, &Transform::LocalAngles), x, y, z);
}

void VornTools::SetLocalEulerAngles(const Vorn& o, float x, float y, float z) {
  WritePlace(o, &Transform::SetLocalAngles, {x, y, z});
}

void VornTools::GetForward(const Vorn& o, float& x, float& y, float& z) {
  Spread(ReadPlace(o, &Transform::Forward), x, y, z);
}

void VornTools::SetForward(const Vorn& o, float x, float y, float z) {
  WritePlace(o, &Transform::SetForward, {x, y, z});
}

void VornTools::GetLocalScale(const Vorn& o, float& x, float& y, float& z) {
  Spread(ReadPlace(o, &Transform::LocalScale), x, y, z);
}

void VornTools::SetLocalScale(const Vorn& o, float x, float y, float z) {
  WritePlace(o, &Transform::SetLocalScale, {x, y, z});
}

// For a missing object w is 0 too, so the result is not the identity rotation, whose w is 1.
void VornTools::GetRotation(const Vorn& t, float& x, float& y, float& z, float& w) {
  Spread(ReadPlace(t, &Transform::Rotation), x, y, z, w);
}

void VornTools::SetRotation(const Vorn& t, float x, float y, float z, float w) {
  WritePlace(t, &Transform::SetRotation, {x, y, z, w});
}

void VornTools::GetLocalRotation(const Vorn& t, float& x, float& y, float& z, float& w) {
  Spread(ReadPlace(t, &Transform::LocalRotation), x, y, z, w);
}

void VornTools::SetLocalRotation(const Vorn& t, float x, float y, float z, float w) {
  WritePlace(t, &Transform::SetLocalRotation, {x, y, z, w});
}

void VornTools::SetParent(const Vorn& t, const Vorn& root) {
  // Only a missing `t` stops the call. A missing root is passed on as a null parent.
  if (Transform* place = PlaceOf(t)) place->SetParent(root ? root->GetTransform() : nullptr);
}

void VornTools::TransformTranslateWorld(const Vorn& o, float x, float y, float z) {
  // The offset is along the world's axes, whatever the object's rotation: (1, 2, 3) moved by (0,
  // 0, 5) is (1, 2, 8).
  if (Transform* place = PlaceOf(o)) place->SetPosition(place->Position() + Vector3(x, y, z));
}

void VornTools::TransformTranslateSelf(const Vorn& o, float x, float y, float z) {
  // The offset is along the object's own axes, so it is turned into the world's before it is added
  // to the world position.
  if (Transform* place = PlaceOf(o)) place->SetPosition(place->Position() + place->DirectionToWorld({x, y, z}));
}

}  // namespace QuarnCore::Client
