#pragma once

#include <array>
#include <vector>

#include "core/function_ref.h"
#include "engine/frame/frame_time.h"
#include "engine/scene/scene_object.h"

namespace QuarnCore::Engine {

// The one scene: its root objects, and which component is called when.
class Scene {
 public:
  static Scene& Current();

  // In the order they became roots.
  const std::vector<Ref<SceneObject>>& Roots() const { return roots_; }
  // The first T on an active object, depth first, or none.
  template <class T>
  Ref<T> First() const {
    for (const Ref<SceneObject>& root : roots_) {
      if (Ref<T> found = root->template FirstInTree<T>(false)) return found;
    }
    return nullptr;
  }
  // The first scene: copies of the template's children become roots under their own names, and all their components
  // exist before the first is created.
  void Load(const SceneObject& sceneTemplate);

  // ---- For the frame and the application ----

  void StartNewComponents();
  void Call(Phase phase);
  void DestroyRetired();
  void NotifyPause(bool paused);
  void NotifyFocus(bool focused);
  void NotifyQuit();
  void DestroyAll();

 private:
  friend class Component;
  friend class SceneObject;
  friend void Destroy(const Ref<EngineObject>& object, float seconds);

  struct Delayed {
    Ref<EngineObject> object;
    Countdown left;
  };

  static bool IsCalledBefore(const Ref<Component>& a, const Ref<Component>& b);
  void Retire(const Ref<EngineObject>& object);
  void NotifyRunning(FunctionRef<void(Component&)> notify);

  std::vector<Ref<SceneObject>> roots_;
  std::vector<Ref<Component>> unstarted_;
  // Only the start phase adds to these, so that they stand still while their components are called.
  std::array<std::vector<Ref<Component>>, 4> phases_;
  std::vector<Ref<EngineObject>> retired_;
  std::vector<Delayed> delayed_;
};

}  // namespace QuarnCore::Engine
