#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/transform.h"

namespace QuarnCore::Engine {

// A node of the scene's tree: a name, a transform (which is the way to its parent and children) and components.
// The scene keeps it until it is destroyed. An object template is such a tree outside the scene: its components get no
// notifications, and `Copy` brings it to life.
class SceneObject final : public EngineObject {
  struct Key {};

 public:
  // Active, at the origin of its parent or of the world.
  static Ref<SceneObject> Create(std::string name, const Ref<Transform>& parent = nullptr);
  // The root of a new template; objects created below it belong to the template.
  static Ref<SceneObject> CreateTemplate(std::string name);
  // The first active object of that name, depth first. "a/b" is a child b of an a; "/a" is a root.
  static Ref<SceneObject> Find(std::string_view path);

  SceneObject(Key, bool inScene) : inScene_(inScene) {}
  ~SceneObject() override;

  // The tree in the scene, its root named with "(Clone)" behind, with the same local placement under `parent`.
  // Described fields come along, lists as new lists, and references into the tree lead into the copy. Components are
  // created when the whole copy stands.
  Ref<SceneObject> Copy(const Ref<Transform>& parent = nullptr) const;

  // None once the object is destroyed.
  const Ref<Transform>& GetTransform() const { return transform_; }
  bool IsInScene() const { return inScene_ && !IsDestroyed(); }

  bool Active() const { return active_; }
  void SetActive(bool active);
  // It and all its ancestors are active.
  bool IsActiveInTree() const;

  // 0 to 31.
  int32_t Layer() const { return layer_; }
  void SetLayer(int32_t layer);
  bool IsInLayers(int32_t mask) const { return static_cast<uint32_t>(mask) >> layer_ & 1; }

  // Only kept: there is one scene.
  bool SurvivesSceneLoads = false;

  // ---- Components, in the order they were added; the transform is the first ----

  template <std::derived_from<Component> T, class... Args>
  Ref<T> Add(Args&&... args) {
    Ref<T> component = New<T>(std::forward<Args>(args)...);
    Attach(component);
    return component;
  }
  // An ArgumentError for a type or a name that is no component's.
  Ref<Component> Add(const Type& type);
  Ref<Component> Add(std::string_view className);
  // By its full name; the engine's own classes also without their namespace. Null when there is none.
  static const Type* FindClass(std::string_view className);

  // The first that is a T, or none.
  template <class T>
  Ref<T> Get() const {
    for (const Ref<Component>& component : components_) {
      if (Ref<T> found = As<T>(component)) return found;
    }
    return nullptr;
  }
  Ref<Component> Get(const Type& type) const;
  template <std::derived_from<Component> T>
  Ref<T> GetOrAdd() {
    Ref<T> found = Get<T>();
    return found ? found : Add<T>();
  }
  Ref<Component> GetOrAdd(const Type& type);
  const std::vector<Ref<Component>>& Components() const { return components_; }

  // The object and its descendants, each before its children. Without `inactiveToo`, inactive branches are left out.
  std::vector<Ref<SceneObject>> Tree(bool inactiveToo = true) const;
  // Every T on those objects, and the first of them.
  template <class T>
  std::vector<Ref<T>> AllInTree(bool inactiveToo = true) const {
    std::vector<Ref<T>> all;
    for (const Ref<SceneObject>& object : Tree(inactiveToo)) {
      for (const Ref<Component>& component : object->components_) {
        if (Ref<T> found = As<T>(component)) all.push_back(std::move(found));
      }
    }
    return all;
  }
  template <class T>
  Ref<T> FirstInTree(bool inactiveToo = true) const {
    for (const Ref<SceneObject>& object : Tree(inactiveToo)) {
      if (Ref<T> found = object->template Get<T>()) return found;
    }
    return nullptr;
  }

  // Hands a message to each component of an active object; false when none understood it.
  bool Send(std::string_view message, const Any& argument = {});

  QUARN_DESCRIBED(SceneObject);

 private:
  friend class Component;
  friend class Transform;
  friend class Scene;
  friend class TreeCopier;

  static Ref<SceneObject> Make(std::string name, bool inScene, SceneObject* parent);
  static Ref<Component> NewComponent(const Type& type);
  void Attach(const Ref<Component>& component);
  // Without what it requires, and without a notification.
  void Hold(const Ref<Component>& component);
  void CreateComponents();
  void MoveUnder(SceneObject* parent);
  void LeaveSiblings();
  std::vector<Ref<SceneObject>>* Siblings() const;
  void RefreshTree();
  void Retire() override { RefreshTree(); }
  void Dismantle() override;
  bool NotifyTreeOfEnd();
  void Release();

  SceneObject* parent_ = nullptr;
  std::vector<Ref<SceneObject>> children_;
  std::vector<Ref<Component>> components_;
  Ref<Transform> transform_;
  int32_t layer_ = 0;
  const bool inScene_;
  bool active_ = true;
};

}  // namespace QuarnCore::Engine
