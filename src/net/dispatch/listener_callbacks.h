#pragma once

#include <mutex>
#include <utility>

#include "core/values.h"

namespace QuarnCore::Net {

// The two callbacks of a listener, for a decoded body or for its bytes, of which one is set until the listener is
// disarmed. Any thread; a callback under way may disarm its own listener.
template <class Typed, class Binary>
class ListenerCallbacks {
 public:
  bool IsClear() const { return Hold() == nullptr; }
  bool IsBinary() const {
    const auto callbacks = Hold();
    return callbacks && callbacks->binary;
  }
  // Disarms it. It stays filed.
  void Dispose() { Take(); }

 protected:
  struct Callbacks {
    Typed typed;
    Binary binary;
  };

  ListenerCallbacks(Typed typed, Binary binary)
      : callbacks_(New<Callbacks>(Callbacks{std::move(typed), std::move(binary)})) {}

  // Null once it is disarmed.
  Ref<const Callbacks> Hold() const {
    std::lock_guard guard(lock_);
    return callbacks_;
  }
  // The same, and disarms it.
  Ref<const Callbacks> Take() {
    std::lock_guard guard(lock_);
    return std::exchange(callbacks_, nullptr);
  }

 private:
  mutable std::mutex lock_;
  Ref<const Callbacks> callbacks_;
};

}  // namespace QuarnCore::Net
