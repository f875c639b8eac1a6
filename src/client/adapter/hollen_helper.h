#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "client/adapter/helper_components.h"
#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "engine/scene/scene_object.h"
#include "geometry/shapes/rectangle.h"

namespace QuarnCore::Engine {
class Animator;
class Camera;
class CanvasRect;
}  // namespace QuarnCore::Engine

namespace QuarnCore::Hollen3D {

enum class NameComparison : int32_t { Exact, IgnoreCase };

// The engine's chores for the client and its scripts. Delays, routines and hand-offs run on a hidden object,
// "HollenHelperObject", which is made at the first need and again after it was destroyed. All of it belongs to the main
// thread, except MainThreadInvoke.
struct HollenHelper {
  using SceneObject = Engine::SceneObject;
  using Transform = Engine::Transform;

  // ---- The hidden objects ----

  static Ref<HollenTotalComponent> HelperComponent();
  static void InitHelperVorn();
  // Of the inactive object "_CacheNode_": a parent for what must stay out of sight.
  static Ref<Transform> DisableParent();
  template <class T>
  static Ref<T> AddGlobalComponent() {
    return HelperComponent()->Owner()->Add<T>();
  }
  template <class T>
  static Ref<T> GetOrAddGlobalComponent() {
    return HelperComponent()->Owner()->GetOrAdd<T>();
  }
  // Each counts from 1, and passes 0 by when it wraps round.
  static int32_t GenIntID();
  static uint32_t GenUIntID();

  // ---- Delays, routines and the main thread ----

  static void WaitForSeconds(float sec, std::function<void()> cb);
  template <class T, class Action>
  static void WaitForSeconds(float sec, T obj, Action cb) {
    HelperComponent()->DelayInvoke->Delay(sec, std::move(obj), std::move(cb));
  }
  static void WaitForEndOfFrame(std::function<void()> cb) { WaitForSeconds(0, std::move(cb)); }
  template <class T, class Action>
  static void WaitForEndOfFrame(T obj, Action cb) {
    WaitForSeconds(0, std::move(obj), std::move(cb));
  }
  static Engine::Routine StartCoroutine(Engine::Routine routine);
  // A routine is its own handle.
  static void StopCoroutine(const Engine::Routine& routine) { routine.Stop(); }
  // From any thread. Only the main thread makes the hidden object; until it stands, the actions wait.
  static void MainThreadInvoke(std::function<void()> act);
  static void MainThreadInvoke(std::function<void(const Any&)> act, Any state);

  // ---- Scene objects and components ----

  static bool IsObjectExists(const Ref<Engine::EngineObject>& o) { return Engine::Alive(o); }
  // Both log an error for an object that doesn't exist. Assets and templates are destroyed at once only with
  // `allowDestroyingAssets`; otherwise that is logged too.
  static void Destroy(const Ref<Engine::EngineObject>& o, float t = 0);
  static void DestroyImmediate(const Ref<Engine::EngineObject>& o, bool allowDestroyingAssets = false);

  static Ref<Engine::Component> GetOrAddComponent(const Ref<SceneObject>& go, const Type& type) {
    return go->GetOrAdd(type);
  }
  template <class T>
  static Ref<T> GetOrAddComponent(const Ref<SceneObject>& go) {
    return go->GetOrAdd<T>();
  }
  template <class T>
  static Ref<T> GetOrAddComponent(const Ref<Engine::Component>& component) {
    return component->Owner()->GetOrAdd<T>();
  }

  // A child wins over deeper matches, and an earlier child's subtree over a later one's.
  static Ref<Transform> FindRecursive(const Ref<Transform>& transform, std::string_view name,
                                      NameComparison comparison = NameComparison::Exact);
  // None behind the last child; a negative index is an ArgumentOutOfRangeError.
  static Ref<Transform> GetChildAtOrDefault(const Ref<Transform>& transform, int32_t index);
  static Ref<Array<Ref<Transform>>> GetChildren(const Ref<Transform>& transform);
  // From the root down to the object.
  static Ref<ArrayList<Ref<Transform>>> GetPath(const Ref<Transform>& transform);
  static std::string GetStringPath(const Ref<Transform>& transform);

  static void SetLocalPositionZ(const Ref<Transform>& transform, float posZ);
  static void SetLocalPositionZ(const Ref<SceneObject>& go, float posZ) { SetLocalPositionZ(go->GetTransform(), posZ); }
  // The sum over all ancestors.
  static float GetParentLocalPositionZ(const Ref<Transform>& transform);
  // Both reach all descendants, also inactive ones.
  static void SetLayer(const Ref<SceneObject>& go, int32_t layer);
  static void SetSortingOrder(const Ref<SceneObject>& go, int32_t sortingOrder);

  // The running cameras that see the object's layer.
  static Ref<Array<Ref<Engine::Camera>>> GetAllRenderCameras(const Ref<SceneObject>& go);
  static Ref<Engine::Camera> GetFirstRenderCamera(const Ref<SceneObject>& go);
  static Geometry::RectangleF GetWorldRect(const Ref<Engine::CanvasRect>& rectTransform);
  // With an area that is not 0.
  static bool RectOverlaps(const Ref<Engine::CanvasRect>& a, const Ref<Engine::CanvasRect>& b);

  // ---- Angles and animation ----

  // Between a zone's direction and a rotation about the up axis. The direction lies from -pi/2 up to 3 pi/2.
  static Engine::Quaternion LogicRad2Quaternion(float direct);
  static float Quaternion2LogicRad(const Engine::Quaternion& rotation);

  // The clip's seconds; 0 without the animator or the clip. An animator without a controller is a NullReferenceError.
  static float GetAnimationTime(const Ref<Engine::Animator>& animator, const Text& stateName);
  static void SetAnimatorFloat(const Ref<Engine::Animator>& animator, std::string name, float normailze);
  // How far the current round has come: above 0, and 1 at a round's end and at the very start.
  static float GetCurrentPlayLayerAnimatorTime(const Ref<Engine::Animator>& animator, int32_t layer);
  static int32_t GetCurrentPlayLayerAnimatorNameHash(const Ref<Engine::Animator>& animator, int32_t layer);
};

}  // namespace QuarnCore::Hollen3D
