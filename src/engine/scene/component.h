#pragma once

#include <string_view>
#include <vector>

#include "engine/frame/routine.h"
#include "engine/scene/engine_object.h"

namespace QuarnCore::Engine {

class SceneObject;
class Transform;
struct Overlap;

// The calls that a component can get in every frame.
enum class Phase : uint8_t { FixedStep, Update, LateUpdate, Gui };

// A piece of behaviour on a scene object. A class overrides the notifications it needs; a phase that it doesn't
// override costs nothing. A failing notification is logged and the frame goes on.
//
// To be named in templates, copied, or reached by messages, a class describes itself: its fields and writable
// properties are what templates set and copies take along, its methods are the messages it understands.
class Component : public EngineObject {
 public:
  // Both are none once the component is destroyed.
  Ref<SceneObject> Owner() const;
  Ref<Transform> GetTransform() const;
  // The scene object's.
  const std::string& Name() const override;
  void SetName(std::string name) override;

  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  // Enabled, on an object that is active in the scene, and not on its way to destruction.
  bool IsRunning() const { return running_; }
  bool HasStarted() const { return started_; }
  // It, its object or an ancestor of that has been handed to `Destroy`.
  bool IsRetired() const;

  // Runs the routine up to its first wait. It goes on, also while the component is disabled, until it ends, is stopped,
  // or the component is destroyed. An InvalidOperationError for one that was started before.
  Routine StartRoutine(Routine routine);
  void StopRoutines() { Routine::StopAllOf(*this); }

  // Lower ones are called first in each phase, equal ones in the order of creation. Asked once.
  virtual int32_t ExecutionOrder() const { return 0; }
  // Classes that are added to the object before this one, unless it has them.
  virtual std::vector<const Type*> Requires() const { return {}; }

  QUARN_DESCRIBED(Component);

 protected:
  // Inside the call that adds or copies the component, also on an inactive object; OnEnable follows if it runs.
  virtual void OnCreate() {}
  virtual void OnEnable() {}
  // Early in the first frame in which it runs, before any of the per-frame calls.
  virtual void OnStart() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}

  virtual void OnPause(bool /*paused*/) {}
  virtual void OnFocus(bool /*focused*/) {}
  virtual void OnQuit() {}
  // In a fixed step, for each collider that one of this object's begins or ceases to touch.
  virtual void OnOverlap(const Overlap&) {}
  // Calls the described method of that name, with the argument if it takes one. False when there is none.
  virtual bool OnMessage(std::string_view name, const Any& argument);

  void Retire() override;
  void Dismantle() override;

 private:
  friend class Scene;
  friend class SceneObject;
  friend class Transform;
  friend class Routine;
  friend struct Physics;

  // The per-frame calls. These bodies take the component off the phase, which is why overriders cannot call them.
  virtual void OnFixedStep() { Leave(Phase::FixedStep); }
  virtual void OnUpdate() { Leave(Phase::Update); }
  virtual void OnLateUpdate() { Leave(Phase::LateUpdate); }
  // Once for each input event of the frame, then once to draw; `Input::GuiEvent` tells which.
  virtual void OnGui() { Leave(Phase::Gui); }
  // In each fixed step between those two notifications.
  virtual void OnOverlapStay(const Overlap&) { hearsStays_ = false; }

  void Leave(Phase phase) { phases_ &= ~(1u << static_cast<int>(phase)); }
  bool Has(Phase phase) const { return phases_ >> static_cast<int>(phase) & 1; }
  void Create();
  void Refresh();
  void NotifyDestroy();
  void Detach();

  SceneObject* owner_ = nullptr;
  int32_t order_ = 0;
  uint8_t phases_ = 0xF;
  bool hearsStays_ = true;
  bool enabled_ = true;
  bool created_ = false;
  bool creating_ = false;
  bool running_ = false;
  bool started_ = false;
  bool notifiedOfEnd_ = false;
  bool hasRoutines_ = false;
};

}  // namespace QuarnCore::Engine
