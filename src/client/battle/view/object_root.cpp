/*
 * Keeps battle root objects for reuse and places a root along a slope. Get takes the longest
 * waiting root that is still alive or copies the template, Release resets and queues one, and
 * Clear destroys the queue. SetPos splits a position between two transforms.
 */
#include "client/battle/view/object_root.h"

#include "core/numbers/trigonometry.h"
#include "engine/assets/packaged_resources.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE(ObjectRoot) {
  d.Class("Code.BattleView.ObjectRoot", Base<Engine::Component>);
  QUARN_FIELD(HorizontalRoot);
  QUARN_FIELD(VerticalRoot);
  QUARN_FIELD(Angle);
}

Ref<SceneObject> BattleObjectRootCache::Get(const Ref<Engine::Transform>& parent) {
  // A waiting root may have been destroyed meanwhile, so dead ones are dropped until a living one
  // turns up. A reused root is not moved below `parent`.
  while (!_cache.empty()) {
    const Ref<SceneObject> root = std::move(_cache.front());
    _cache.pop_front();
    if (!Alive(root)) continue;
    root->SetActive(true);
    return root;
  }
  const auto source = Engine::PackagedResources::Load<SceneObject>("Battle/ObjectRoot");
  if (!source) throw InvalidOperationError("The packaged template Battle/ObjectRoot is missing");
  return source->Copy(parent);
}

void BattleObjectRootCache::Release(const Ref<SceneObject>& go) {
  if (!Alive(go)) return;
  go->SetActive(false);
  for (const auto& renderer : go->AllInTree<Engine::Renderer>()) renderer->Dissolve = 0;
  _cache.push_back(go);
}

void BattleObjectRootCache::Clear() {
  for (const Ref<SceneObject>& root : _cache) Engine::Destroy(root);
  _cache.clear();
}

Ref<Engine::Transform> ObjectRoot::transform() const {
  return VerticalRoot->GetTransform();
}

void ObjectRoot::SetPos(const Vector3& v) {
  // With Angle 45, {3, 2, 5} gives height 4, ground {3, 0, -2} and a rise of about {0, 2.83,
  // 2.83}; a z of 1 gives no rise.
  const float height = v.Z - 1;
  const float slope = Angle / Engine::Rotations::DegreesPerRadian;
  HorizontalRoot->GetTransform()->SetLocalPosition({v.X, 0, -v.Y});
  transform()->SetLocalPosition({0, height * Sin(slope), height * Cos(slope)});
}

}  // namespace QuarnCore::Client::Battles
