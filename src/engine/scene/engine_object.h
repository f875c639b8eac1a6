#pragma once

#include <cstdint>
#include <string>

#include "core/values.h"
#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::Engine {

// The base of scene objects, components, assets and bundles: things that can be destroyed while others still hold a Ref
// to them. Such a Ref stays safe to follow; `Alive` tells whether it still stands for anything.
class EngineObject : public Object, public std::enable_shared_from_this<EngineObject> {
 public:
  EngineObject(const EngineObject&) = delete;
  EngineObject& operator=(const EngineObject&) = delete;

  // Unique in the process, and rising in the order of creation.
  int32_t Id() const { return id_; }
  virtual const std::string& Name() const { return name_; }
  virtual void SetName(std::string name) { name_ = std::move(name); }
  bool IsDestroyed() const { return destroyed_; }
  // "name (Class)".
  std::string ToString() const;

  QUARN_DESCRIBED(EngineObject);

 protected:
  EngineObject();

  // The two halves of destruction: stop taking part in frames, and let go of everything.
  virtual void Retire() {}
  virtual void Dismantle() {}

 private:
  friend class Scene;
  friend class SceneObject;
  friend class Component;
  friend class TreeCopier;
  friend void DestroyNow(const Ref<EngineObject>& object);

  const int32_t id_;
  std::string name_;
  bool retired_ = false;
  bool dismantling_ = false;
  bool destroyed_ = false;
};

// Set, and not destroyed.
template <class T>
bool Alive(const Ref<T>& object) {
  return object && !object->IsDestroyed();
}

// A counted reference to an object that is at hand, as in `RefTo(this)`. Not from a constructor.
template <class T>
Ref<T> RefTo(T* object) {
  return object ? Ref<T>(object->shared_from_this(), object) : nullptr;
}

// Ends the object's per-frame calls at once, or after `seconds` of game time, and destroys it at the end of that frame.
// A scene object takes its components and descendants along. Nothing happens for one that is not alive.
void Destroy(const Ref<EngineObject>& object, float seconds = 0);
// The same inside this call.
void DestroyNow(const Ref<EngineObject>& object);

}  // namespace QuarnCore::Engine
