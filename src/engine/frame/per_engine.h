#pragma once

#include <atomic>

namespace QuarnCore::Engine {

namespace Detail {
void* MakeEngineState(std::atomic<void*>& slot, void* (*make)(), void (*drop)(void*));
// The two ends of an engine's life.
void OpenEngineStates();
void DropEngineStates();
}  // namespace Detail

// The one T of the living engine, in the place of a static variable: it is made at its first use and goes with the
// engine, after the scene objects and in the reverse order of making. Any thread may ask for it; T guards its own
// members. An InvalidOperationError when no engine lives.
template <class T>
T& PerEngine() {
  static constinit std::atomic<void*> slot{nullptr};
  void* state = slot.load(std::memory_order_acquire);
  if (!state) [[unlikely]] {
    state = Detail::MakeEngineState(
        slot, []() -> void* { return new T(); }, [](void* made) { delete static_cast<T*>(made); });
  }
  return *static_cast<T*>(state);
}

}  // namespace QuarnCore::Engine
