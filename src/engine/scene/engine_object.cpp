/*
 * Destroys engine objects, either through the scene's queues or at once. Both ways refuse a
 * transform and ignore what is no longer alive, and the queued way ends in DestroyNow too.
 */
#include "engine/scene/engine_object.h"

#include <atomic>

#include "engine/scene/scene.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(EngineObject) {
  d.Class("QuarnCore.Engine.EngineObject", Base<Object>);
}

namespace {

std::atomic<int32_t> lastObjectId{0};

void RefuseTransform(const EngineObject& object) {
  if (dynamic_cast<const Transform*>(&object)) {
    throw InvalidOperationError("A transform is destroyed only with its scene object");
  }
}

}  // namespace

EngineObject::EngineObject() : id_(++lastObjectId) {}

std::string EngineObject::ToString() const {
  return Name() + " (" + std::string(RuntimeType().Name()) + ")";
}

void Destroy(const Ref<EngineObject>& object, float seconds) {
  if (!Alive(object)) return;
  RefuseTransform(*object);
  Scene& scene = Scene::Current();
  if (seconds > 0) {
    // Until the countdown ends the object isn't retired, so it keeps running.
    scene.delayed_.push_back({object, Countdown(seconds)});
  } else {
    scene.Retire(object);
  }
}

void DestroyNow(const Ref<EngineObject>& object) {
  if (!Alive(object) || object->dismantling_) return;
  RefuseTransform(*object);
  const Ref<EngineObject> held = object;  // the caller's may be its owner's, which lets go
  // A handler that destroys the same object again gets past Alive, since destroyed_ isn't set yet;
  // dismantling_ stops it.
  held->retired_ = held->dismantling_ = true;
  held->Retire();
  held->Dismantle();
  held->destroyed_ = true;
}

}  // namespace QuarnCore::Engine
