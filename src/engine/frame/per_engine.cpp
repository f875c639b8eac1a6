#include "engine/frame/per_engine.h"

#include <mutex>
#include <optional>
#include <vector>

#include "core/errors.h"

namespace QuarnCore::Engine::Detail {
namespace {

struct MadeState {
  std::atomic<void*>* slot;
  void (*drop)(void*);
};

struct EngineStates {
  std::recursive_mutex lock;  // the making of one state may ask for another
  std::vector<MadeState> made;
  bool open = false;
};

EngineStates& States() {
  static auto& states = *new EngineStates;  // an engine may be a static variable itself
  return states;
}

// The newest state; none closes the list.
std::optional<MadeState> TakeNewest() {
  EngineStates& states = States();
  const std::lock_guard guard(states.lock);
  if (states.made.empty()) {
    states.open = false;
    return std::nullopt;
  }
  const MadeState newest = states.made.back();
  states.made.pop_back();
  return newest;
}

}  // namespace

void* MakeEngineState(std::atomic<void*>& slot, void* (*make)(), void (*drop)(void*)) {
  EngineStates& states = States();
  const std::lock_guard guard(states.lock);
  if (!states.open) throw InvalidOperationError("No engine lives");
  if (!slot) {
    slot = make();
    states.made.push_back({&slot, drop});
  }
  return slot;
}

void OpenEngineStates() {
  const std::lock_guard guard(States().lock);
  States().open = true;
}

// A state that a destructor asks for after it has gone is made anew, and goes again.
void DropEngineStates() {
  while (const std::optional<MadeState> state = TakeNewest()) state->drop(state->slot->exchange(nullptr));
}

}  // namespace QuarnCore::Engine::Detail
