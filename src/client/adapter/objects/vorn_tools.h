#pragma once

#include "engine/scene/scene_object.h"

namespace QuarnCore::Client {

// A scene object's transform in plain numbers, so that scripts make no vectors. Angles are degrees. For an object that
// is missing or destroyed the getters give zeros, and everything else does nothing.
struct VornTools {
  using Vorn = Ref<Engine::SceneObject>;

  static void GetPosition(const Vorn& o, float& x, float& y, float& z);
  static void SetPosition(const Vorn& o, float x, float y, float z);
  static void GetLocalPosition(const Vorn& o, float& x, float& y, float& z);
  static void SetLocalPosition(const Vorn& o, float x, float y, float z);
  static void GetEulerAngles(const Vorn& o, float& x, float& y, float& z);
  static void SetEulerAngles(const Vorn& o, float x, float y, float z);
  static void GetLocalEulerAngles(const Vorn& o, float& x, float& y, float& z);
  static void SetLocalEulerAngles(const Vorn& o, float x, float y, float z);
  static void GetForward(const Vorn& o, float& x, float& y, float& z);
  static void SetForward(const Vorn& o, float x, float y, float z);
  static void GetLocalScale(const Vorn& o, float& x, float& y, float& z);
  static void SetLocalScale(const Vorn& o, float x, float y, float z);
  static void GetRotation(const Vorn& t, float& x, float& y, float& z, float& w);
  static void SetRotation(const Vorn& t, float x, float y, float z, float w);
  static void GetLocalRotation(const Vorn& t, float& x, float& y, float& z, float& w);
  static void SetLocalRotation(const Vorn& t, float x, float y, float z, float w);

  // Keeps the world placement. A root that is missing or destroyed is the top of the scene.
  static void SetParent(const Vorn& t, const Vorn& root);
  static void TransformTranslateWorld(const Vorn& o, float x, float y, float z);
  static void TransformTranslateSelf(const Vorn& o, float x, float y, float z);
};

}  // namespace QuarnCore::Client
