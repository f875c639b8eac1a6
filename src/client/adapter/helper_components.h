#pragma once

#include <functional>

#include "engine/scene/component.h"

// The three components of the hidden object on which HollenHelper works.
namespace QuarnCore::Hollen3D {

// Runs delayed actions, which end with it.
class HollenDelayInvoke final : public Engine::Component {
 public:
  // After `sec` of game time; for 0.0001 or less at the end of the frame.
  void Delay(float sec, std::function<void()> cb) { StartRoutine(StartNew(sec, std::move(cb))); }
  template <class T, class Action>
  void Delay(float sec, T obj, Action cb) {
    Delay(sec, [obj = std::move(obj), cb = std::move(cb)] { cb(obj); });
  }

  // The routine, not yet started.
  static Engine::Routine StartNew(float sec, std::function<void()> cb);

  QUARN_DESCRIBED(HollenDelayInvoke);
};

// Runs what any thread has queued in its next update: all plain actions, then all that have a state. The queues belong
// to the class.
//
// Unlike other hand-off queues, each is emptied under its lock, which the main thread may enter again. What an action
// queues therefore runs in the same frame, and an action must not wait for a thread that is queueing. A failing action
// leaves the rest for the next frame.
class HollenMainThreadDispatcher final : public Engine::Component {
 public:
  static void Enqueue(std::function<void()> action);
  static void Enqueue(std::function<void(const Any&)> action, Any state);
  // Starts it on this component.
  void Enqueue(Engine::Routine routine);

  QUARN_DESCRIBED(HollenMainThreadDispatcher);

 private:
  void OnUpdate() override;
};

// Brings the other two along.
class HollenTotalComponent final : public Engine::Component {
 public:
  Ref<HollenDelayInvoke> DelayInvoke;
  Ref<HollenMainThreadDispatcher> MainThreadDispatcher;

  std::vector<const Type*> Requires() const override;

  QUARN_DESCRIBED(HollenTotalComponent);

 private:
  void OnCreate() override;
};

}  // namespace QuarnCore::Hollen3D
