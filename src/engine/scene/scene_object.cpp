/*
 * Builds, searches and takes apart the tree of scene objects. A parent owns its children and
 * components through Refs, while the pointers back up are plain, so Release clears those of
 * children and components before their owner can go. Lists are copied before handlers are called,
 * since a handler may change the tree. Destroying a tree first tells its components, then takes
 * the top object out of its siblings and releases everything below.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>

#include "engine/log/engine_log.h"
#include "engine/scene/scene.h"
#include "engine/scene/tree_copier.h"
#include "reflection/access/reflection_util.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(SceneObject) {
  d.Class("QuarnCore.Engine.SceneObject", Base<EngineObject>);
}

namespace {

Ref<SceneObject> ActiveAt(const SceneObject& object, std::string_view path) {
  const std::string_view first = path.substr(0, path.find('/'));
  if (!object.Active() || object.Name() != first) return nullptr;
  // For "a/b" the rest starts at 2; for "a" the minimum gives 1, the end, because substr throws
  // beyond it.
  const Ref<Transform> found = object.GetTransform()->Find(path.substr(std::min(first.size() + 1, path.size())));
  return found && found->Owner()->IsActiveInTree() ? found->Owner() : nullptr;
}

}  // namespace

// ---- The tree ----

Ref<SceneObject> SceneObject::Create(std::string name, const Ref<Transform>& parent) {
  SceneObject* above = parent ? parent->Owner().get() : nullptr;
  if (parent && !above) throw InvalidOperationError("The parent is destroyed");
  // Without a parent the object belongs to the scene; otherwise it follows the parent, so what is
  // made below a template stays out of the scene.
  return Make(std::move(name), !above || above->inScene_, above);
}

Ref<SceneObject> SceneObject::CreateTemplate(std::string name) {
  return Make(std::move(name), false, nullptr);
}

Ref<SceneObject> SceneObject::Make(std::string name, bool inScene, SceneObject* parent) {
  auto object = New<SceneObject>(Key(), inScene);
  object->name_ = std::move(name);
  object->transform_ = New<Transform>();
  object->Hold(object->transform_);
  object->parent_ = parent;
  // A template's root has no such list, so the scene doesn't keep it alive.
  if (auto* siblings = object->Siblings()) siblings->push_back(object);
  return object;
}

// Only a template ends without having been destroyed.
SceneObject::~SceneObject() {
  // Children and components that others still hold point back here with plain pointers, which
  // Release clears.
  if (!destroyed_) Release();
}

Ref<SceneObject> SceneObject::Find(std::string_view path) {
  const bool rootsOnly = path.starts_with('/');
  if (rootsOnly) path.remove_prefix(1);
  for (const Ref<SceneObject>& root : Scene::Current().Roots()) {
    // Without the leading slash each active object may be the path's start, so "a/b" is found at
    // any depth.
    for (const Ref<SceneObject>& object : rootsOnly ? std::vector{root} : root->Tree(false)) {
      if (Ref<SceneObject> found = ActiveAt(*object, path)) return found;
    }
  }
  return nullptr;
}

Ref<SceneObject> SceneObject::Copy(const Ref<Transform>& parent) const {
  TreeCopier copier;
  Ref<SceneObject> copy = copier.CopyTree(*this, parent);
  // Named before Finish, so that whatever this runs already sees the new name.
  copy->name_ += "(Clone)";
  copier.Finish();
  return copy;
}

std::vector<Ref<SceneObject>> SceneObject::Tree(bool inactiveToo) const {
  std::vector<Ref<SceneObject>> tree;
  std::vector<SceneObject*> waiting{const_cast<SceneObject*>(this)};
  while (!waiting.empty()) {
    SceneObject* object = waiting.back();
    waiting.pop_back();
    if (!inactiveToo && !object->active_) continue;
    tree.push_back(RefTo(object));
    // Pushed backwards, so the first child is taken next: for children A, with a child A1, and B
    // the result is this object, A, A1, B.
    for (size_t i = object->children_.size(); i-- > 0;) waiting.push_back(object->children_[i].get());
  }
  return tree;
}

std::vector<Ref<SceneObject>>* SceneObject::Siblings() const {
  if (parent_) return &parent_->children_;
  return inScene_ ? &Scene::Current().roots_ : nullptr;
}

void SceneObject::LeaveSiblings() {
  // Siblings() looks at parent_, so the list is fetched before that is cleared.
  auto* siblings = Siblings();
  parent_ = nullptr;
  if (!siblings) return;
  const auto place = std::find_if(siblings->rbegin(), siblings->rend(), [&](auto& it) { return it.get() == this; });
  // A reverse iterator's base lies one behind its element: in a, b, c with b found, place.base()
  // is at c and this is at b.
  if (place != siblings->rend()) siblings->erase(std::next(place).base());
}

void SceneObject::MoveUnder(SceneObject* parent) {
  // The list's Ref may be the last one, so this keeps the object while it is in neither list.
  const Ref<SceneObject> self = RefTo(this);
  LeaveSiblings();
  parent_ = parent;
  if (auto* siblings = Siblings()) siblings->push_back(self);
}

void SceneObject::SetActive(bool active) {
  if (std::exchange(active_, active) != active) RefreshTree();
}

bool SceneObject::IsActiveInTree() const {
  for (const SceneObject* object = this; object; object = object->parent_) {
    if (!object->active_) return false;
  }
  return !destroyed_;
}

void SceneObject::RefreshTree() {
  for (const Ref<Component>& component : AllInTree<Component>()) component->Refresh();
}

void SceneObject::SetLayer(int32_t layer) {
  // IsInLayers shifts a 32-bit mask by the layer, which is defined only for 0 to 31.
  if (layer < 0 || layer > 31) throw ArgumentOutOfRangeError("A layer is 0 to 31");
  layer_ = layer;
}

// ---- Components ----

Ref<Component> SceneObject::NewComponent(const Type& type) {
  // Make gives each object its one transform, so a second is refused here.
  if (!TypeOf<Component>().Accepts(type) || !type.CanCreate() || &type == &TypeOf<Transform>()) {
    throw ArgumentError("No component that can be added : " + type.FullName());
  }
  return type.Create().As<Ref<Component>>();
}

Ref<Component> SceneObject::Add(const Type& type) {
  Ref<Component> component = NewComponent(type);
  Attach(component);
  return component;
}

Ref<Component> SceneObject::Add(std::string_view className) {
  const Type* type = FindClass(className);
  if (!type) throw ArgumentError("Can not find type : " + std::string(className));
  return Add(*type);
}

const Type* SceneObject::FindClass(std::string_view className) {
  const Type* type = Reflection::ReflectionUtil::GetType(className);
  return type ? type : Reflection::ReflectionUtil::GetType("QuarnCore.Engine." + std::string(className));
}

Ref<Component> SceneObject::Get(const Type& type) const {
  for (const Ref<Component>& component : components_) {
    if (type.Accepts(component->RuntimeType())) return component;
  }
  return nullptr;
}

Ref<Component> SceneObject::GetOrAdd(const Type& type) {
  Ref<Component> found = Get(type);
  return found ? found : Add(type);
}

void SceneObject::Attach(const Ref<Component>& component) {
  const Ref<SceneObject> self = RefTo(this);
  // Required classes are added before the component itself, so they stand earlier in components_
  // and are created before it.
  for (const Type* required : component->Requires()) GetOrAdd(*required);
  Hold(component);
  component->Create();
}

void SceneObject::Hold(const Ref<Component>& component) {
  if (destroyed_) throw InvalidOperationError("The scene object is destroyed : " + name_);
  component->owner_ = this;
  components_.push_back(component);
}

void SceneObject::CreateComponents() {
  // Works on a copy, since OnCreate may add components; those are created by Attach.
  for (const Ref<Component>& component : std::vector(components_)) {
    if (component != transform_) component->Create();
  }
}

bool SceneObject::Send(std::string_view message, const Any& argument) {
  if (!inScene_ || !IsActiveInTree()) return false;
  bool understood = false;
  for (const Ref<Component>& component : std::vector(components_)) {
    if (component->IsRetired()) continue;
    bool handled = true;  // also when it fails
    Guarded([&] { handled = component->OnMessage(message, argument); });
    understood = understood || handled;
  }
  return understood;
}

// ---- Destruction ----

// The whole tree still stands while its components are told; what they add to it is told in another round.
void SceneObject::Dismantle() {
  // notifiedOfEnd_ keeps a component from being told twice, so the rounds end once one finds
  // nobody new.
  while (NotifyTreeOfEnd()) {
  }
  if (destroyed_) return;  // with an ancestor, by a handler
  LeaveSiblings();
  Release();
}

bool SceneObject::NotifyTreeOfEnd() {
  bool told = false;
  for (const Ref<Component>& component : AllInTree<Component>()) {
    // A handler may have moved a branch under a living parent; its components then no longer count
    // as retired and are spared.
    if (!component->created_ || component->notifiedOfEnd_ || !component->IsRetired()) continue;
    component->NotifyDestroy();
    told = true;
  }
  return told;
}

void SceneObject::Release() {
  destroyed_ = true;
  transform_ = nullptr;
  // The lists are emptied into temporaries, which keep children and components alive until they
  // have been cut loose.
  for (const Ref<SceneObject>& child : std::exchange(children_, {})) {
    child->parent_ = nullptr;
    child->Release();
  }
  for (const Ref<Component>& component : std::exchange(components_, {})) component->Detach();
}

}  // namespace QuarnCore::Engine
