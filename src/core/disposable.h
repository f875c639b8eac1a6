#pragma once

#include <atomic>
#include <cstdint>

namespace QuarnCore {

// Base of the long-lived objects that release what they hold exactly once: however often `Dispose` is called,
// `Disposing` runs once. A disposed object may still be read. Destruction never disposes; the owner does.
class Disposable {
 public:
  Disposable(const Disposable&) = delete;
  Disposable& operator=(const Disposable&) = delete;
  virtual ~Disposable() = default;

  // Errors of `Disposing` pass to this caller; it is not tried again.
  void Dispose() {
    if (synchronized) {
      int32_t alive = 0;
      if (!disposed.compare_exchange_strong(alive, 1)) return;
    } else {
      if (IsDisposed()) return;
      disposed.store(1, std::memory_order_release);
    }
    Disposing();
  }

  // True from the moment `Dispose` has begun.
  bool IsDisposed() const { return disposed.load(std::memory_order_acquire) != 0; }

  // Makes `Dispose` safe against concurrent callers: one wins, the others return without waiting for it.
  // Called before the object is shared; it cannot be taken back.
  void AsSynchronizedDisposing() { synchronized = true; }

 protected:
  Disposable() = default;
  virtual void Disposing() = 0;

 private:
  std::atomic<int32_t> disposed{0};
  bool synchronized = false;
};

// Whether a pointer or reference that may be null leads to an object that is not disposed.
template <class Pointer>
bool IsAlive(const Pointer& object) {
  return object != nullptr && !object->IsDisposed();
}

}  // namespace QuarnCore
