#pragma once

#include <utility>
#include <vector>

#include "core/collections/hash_map.h"
#include "engine/scene/scene_object.h"

namespace QuarnCore::Engine {

// Copies trees of scene objects into the scene: first their shape, then, when all of it stands, the members.
class TreeCopier {
 public:
  // With components that are still blank. An InvalidOperationError, and no copy, for a destroyed tree or one with a
  // component whose class is not described.
  Ref<SceneObject> CopyTree(const SceneObject& original, const Ref<Transform>& parent);
  // Fills the components of all copies, and then creates them.
  void Finish();

 private:
  Ref<SceneObject> CopyObject(const SceneObject& original, SceneObject* parent);
  void CopyMembers(const Component& from, Component& to) const;
  Any CopyValue(const Any& value) const;

  HashMap<int32_t, Ref<EngineObject>> copies_;  // by the original's id
  std::vector<std::pair<Ref<Component>, Ref<Component>>> components_;
  std::vector<Ref<SceneObject>> objects_;
};

}  // namespace QuarnCore::Engine
