/*
 * Gives scene objects and their transforms one-line helpers. Each coordinate function picks a
 * Part, which is a pair of getter and setter, and an axis, and hands both to the private Set or
 * Add. These read the whole vector, change one float and write the vector back through the
 * transform. The mask helpers only compute on 32-bit integers and touch no object.
 */
#pragma once

#include <span>
#include <string_view>

#include "engine/scene/scene_object.h"

namespace QuarnCore::Client {

// Short forms for the client's own code.
class HollenExtension {
 public:
  using Place = Ref<Engine::Transform>;
  using Vector2 = Engine::Vector2;
  using Vector3 = Engine::Vector3;

  template <class T>
  static Ref<T> GetOrAddComponent(const Ref<Engine::SceneObject>& go) {
    return go->GetOrAdd<T>();
  }
  // The same for a component type that is known only at run time.
  static Ref<Engine::Component> GetOrAddComponent(const Ref<Engine::SceneObject>& go, const Type& type) {
    return go->GetOrAdd(type);
  }
  // The last of that name among the object and its descendants, inactive ones only with `ishide`. It warns of each
  // further match, and of none.
  static Ref<Engine::SceneObject> FindVorn(const Place& transform, std::string_view childName, bool ishide = false);
  static bool InScene(const Ref<Engine::SceneObject>& go) { return go->IsInScene(); }

  // ---- The ground plane, whose y is the engine's z ----

  static Vector2 ToVector2(const Vector3& v) { return {v.X, v.Z}; }
  // Puts the plane's y back into z, with `y` as the height: (3, 4) at height 2 becomes (3, 2, 4),
  // and ToVector2 turns that into (3, 4) again. Without a height the result lies at 0.
  static Vector3 ToVector3(Vector2 v, float y = 0) { return {v.X, y, v.Y}; }
  // Does nothing for the point that the object stands on.
  static void LookAt2D(const Place& transform, Vector2 point);

  // ---- One coordinate ----

  static void SetPositionX(const Place& t, float value) { Set(t, kPosition, &Vector3::X, value); }
  static void SetPositionY(const Place& t, float value) { Set(t, kPosition, &Vector3::Y, value); }
  static void SetPositionZ(const Place& t, float value) { Set(t, kPosition, &Vector3::Z, value); }
  // The delta is added to the value read at the time of the call: x 2 with delta 0.5 becomes 2.5.
  static void AddPositionX(const Place& t, float delta) { Add(t, kPosition, &Vector3::X, delta); }
  static void AddPositionY(const Place& t, float delta) { Add(t, kPosition, &Vector3::Y, delta); }
  static void AddPositionZ(const Place& t, float delta) { Add(t, kPosition, &Vector3::Z, delta); }
  static void SetLocalPositionX(const Place& t, float value) { Set(t, kLocalPosition, &Vector3::X, value); }
  static void SetLocalPositionY(const Place& t, float value) { Set(t, kLocalPosition, &Vector3::Y, value); }
  static void SetLocalPositionZ(const Place& t, float value) { Set(t, kLocalPosition, &Vector3::Z, value); }
  static void AddLocalPositionX(const Place& t, float delta) { Add(t, kLocalPosition, &Vector3::X, delta); }
  static void AddLocalPositionY(const Place& t, float delta) { Add(t, kLocalPosition, &Vector3::Y, delta); }
  static void AddLocalPositionZ(const Place& t, float delta) { Add(t, kLocalPosition, &Vector3::Z, delta); }
  static void SetLocalScaleX(const Place& t, float value) { Set(t, kLocalScale, &Vector3::X, value); }
  static void SetLocalScaleY(const Place& t, float value) { Set(t, kLocalScale, &Vector3::Y, value); }
  static void SetLocalScaleZ(const Place& t, float value) { Set(t, kLocalScale, &Vector3::Z, value); }
  // Adds to the scale and does not multiply it: 2 with delta 0.5 becomes 2.5, not 1.
  static void AddLocalScaleX(const Place& t, float delta) { Add(t, kLocalScale, &Vector3::X, delta); }
  static void AddLocalScaleY(const Place& t, float delta) { Add(t, kLocalScale, &Vector3::Y, delta); }
  static void AddLocalScaleZ(const Place& t, float delta) { Add(t, kLocalScale, &Vector3::Z, delta); }

  // ---- Layers ----

  // Also on inactive descendants.
  static void SetLayerRecursively(const Place& transform, int32_t layer);
  // A layer's bit is its number modulo 32.
  static int32_t GetLayerMask(std::span<const int32_t> layers);
  // The bits outside the given layers. Layers 0 and 3 give ~9 = -10; no layers give -1, which has
  // all 32 bits set.
  static int32_t GetLayerMaskReverse(std::span<const int32_t> layers) { return ~GetLayerMask(layers); }
  // Takes the given layers out of `laymask` and keeps its other bits: 15 without layers 0 and 3 is
  // 15 & ~9 = 6. A layer that is not in the mask changes nothing.
  static int32_t SetLayerMaskReverse(int32_t laymask, std::span<const int32_t> layers) {
    return laymask & ~GetLayerMask(layers);
  }

 private:
  // Member pointers to one vector of the transform. They let a single Set and Add work on
  // whichever vector the caller names.
  struct Part {
    Vector3 (Engine::Transform::*get)() const;
    void (Engine::Transform::*set)(const Vector3&);
  };
  // Getter and setter of a Part must belong to the same vector. A mixed pair would write, say, a
  // local position back as a world position, and the two coordinates that should stay would change
  // too.
  static constexpr Part kPosition{&Engine::Transform::Position, &Engine::Transform::SetPosition};
  static constexpr Part kLocalPosition{&Engine::Transform::LocalPosition, &Engine::Transform::SetLocalPosition};
  static constexpr Part kLocalScale{&Engine::Transform::LocalScale, &Engine::Transform::SetLocalScale};

  static void Set(const Place& transform, Part part, float Vector3::*axis, float value);
  static void Add(const Place& transform, Part part, float Vector3::*axis, float delta);
};

}  // namespace QuarnCore::Client
