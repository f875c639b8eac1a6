/*
 * Builds copies in two phases that share three growing tables. CopyTree makes the objects with
 * blank components and notes each copy under its original's id; Finish then fills in the values
 * and replaces references to copied originals by their copies. The values have to wait because a
 * component may refer to an object that is copied later, even by another CopyTree call. Finish
 * does not empty the tables, so it belongs once after the last CopyTree.
 */
#include "engine/scene/tree_copier.h"

#include <typeinfo>

#include "engine/log/engine_log.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

Ref<SceneObject> TreeCopier::CopyTree(const SceneObject& original, const Ref<Transform>& parent) {
  if (original.IsDestroyed()) throw InvalidOperationError("The scene object is destroyed : " + original.Name());
  if (parent && !(Alive(parent) && parent->Owner()->IsInScene())) {
    throw InvalidOperationError("The parent is not in the scene");
  }
  const std::vector<Ref<SceneObject>> tree = original.Tree();  // taken first: the parent may lie in it
  const Ref<SceneObject> root = CopyObject(original, parent ? parent->Owner().get() : nullptr);
  try {
    for (size_t i = 1; i < tree.size(); ++i) {
      // A parent has to come before its children in the list. An original whose parent has no copy
      // is passed over, so leaving out a retired object leaves out everything below it.
      const Ref<EngineObject> above = copies_.Get(tree[i]->parent_->Id());
      if (above && !tree[i]->retired_) CopyObject(*tree[i], static_cast<SceneObject*>(above.get()));
    }
  } catch (...) {
    DestroyNow(root);
    throw;
  }
  return root;
}

Ref<SceneObject> TreeCopier::CopyObject(const SceneObject& original, SceneObject* parent) {
  // The table is shared by all objects; this object's pairs are those from here on.
  const size_t first = components_.size();
  for (const Ref<Component>& component : original.components_) {
    // A new object brings its own transform, which is paired with the original's further down.
    if (component == original.transform_ || component->retired_) continue;
    Ref<Component> blank = SceneObject::NewComponent(component->RuntimeType());
    const Component& made = *blank;
    const Component& wanted = *component;
    // References make typeid compare the classes the objects really have. All blanks are made and
    // compared before the object exists, so a mismatch leaves no copy of this original behind.
    if (typeid(made) != typeid(wanted)) {
      throw InvalidOperationError("A component of " + original.Name() + " is not described, and cannot be copied");
    }
    components_.emplace_back(component, std::move(blank));
  }

  Ref<SceneObject> copy = SceneObject::Make(original.Name(), true, parent);
  copy->active_ = original.active_;
  copy->layer_ = original.layer_;
  for (size_t i = first; i < components_.size(); ++i) copy->Hold(components_[i].second);
  components_.emplace_back(original.transform_, copy->transform_);
  for (size_t i = first; i < components_.size(); ++i) copies_.Put(components_[i].first->Id(), components_[i].second);
  // Objects and components share one table, so a member that refers to either is found the same
  // way.
  copies_.Put(original.Id(), copy);
  objects_.push_back(copy);
  return copy;
}

void TreeCopier::Finish() {
  for (const auto& pair : components_) Guarded([&] { CopyMembers(*pair.first, *pair.second); });
  // Only after all members of all copies have been gone through, so that a component being created
  // does not meet a copy whose turn is still to come.
  for (const Ref<SceneObject>& object : objects_) object->CreateComponents();
}

void TreeCopier::CopyMembers(const Component& from, Component& to) const {
  to.SetEnabled(from.Enabled());
  const Object* source = &from;
  Object* target = &to;
  // Each type lists only its own members, so the walk goes on through the base types. Properties
  // are written through their setters, while the component is not yet created.
  for (const Type* type = &from.RuntimeType(); type; type = type->BaseType()) {
    for (const FieldInfo& field : type->OwnFields()) {
      if (!field.IsStatic) field.SetValue(target, CopyValue(field.GetValue(source)));
    }
    for (const PropertyInfo& property : type->OwnProperties()) {
      if (property.IsStatic || !property.CanRead() || !property.CanWrite()) continue;
      property.SetValue(target, CopyValue(property.GetValue(source)));
    }
  }
}

Any TreeCopier::CopyValue(const Any& value) const {
  if (value.IsNull()) return value;
  if (Ref<EngineObject> object; value.TryGet(object)) {
    // A reference to something that was not copied, such as an object outside the tree, stays on
    // the original.
    const Ref<EngineObject>* copy = copies_.Find(object->Id());
    return copy ? Any(*copy) : value;
  }
  const ListOps* list = value.GetType()->List();
  if (!list) return value;
  Any copy = list->createLike(value.Address());
  for (int32_t i = 0; i < list->count(value.Address()); ++i) {
    const Any element = CopyValue(list->get(value.Address(), i));
    // A list that grows is filled by appending, while one of fixed size is written by index and so
    // needs its full length from createLike. Elements go through CopyValue too, which covers lists
    // within lists.
    if (list->grows()) {
      list->add(copy.Address(), element);
    } else {
      list->set(copy.Address(), i, element);
    }
  }
  return copy;
}

}  // namespace QuarnCore::Engine
