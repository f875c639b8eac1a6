#pragma once

#include <deque>

#include "client/battle/vocabulary.h"
#include "reflection/described.h"

namespace QuarnCore::Client::Battles {

// The root objects of a battle's views: copies of the packaged template "Battle/ObjectRoot". Released ones wait,
// hidden, for the next object.
class BattleObjectRootCache {
 public:
  // A new one is made below `parent`.
  Ref<SceneObject> Get(const Ref<Engine::Transform>& parent);
  // The caller has taken off what it added.
  void Release(const Ref<SceneObject>& go);
  // Destroys those that wait.
  void Clear();

 private:
  std::deque<Ref<SceneObject>> _cache;
};

// For a root that shows height apart from the place on the ground, along a slope.
class ObjectRoot final : public Engine::Component {
 public:
  Ref<SceneObject> HorizontalRoot;
  Ref<SceneObject> VerticalRoot;
  float Angle = 45;  // degrees

  Ref<Engine::Transform> transform() const;
  // In the zone's axes.
  void SetPos(const Vector3& v);

  QUARN_DESCRIBED(ObjectRoot);
};

}  // namespace QuarnCore::Client::Battles
