#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <utility>

#include "core/errors.h"

namespace QuarnCore::Concurrent {

// A value created at its first read, once, whatever the number of threads. A failing creator is tried again at the
// next read.
template <class T>
class LazyReference {
 public:
  explicit LazyReference(std::function<T()> creator) : init(std::move(creator)) {}
  LazyReference(const LazyReference&) = delete;
  LazyReference& operator=(const LazyReference&) = delete;

  const T& Value() {
    if (!inited.load(std::memory_order_acquire)) Make();
    return value;
  }

 private:
  void Make() {
    std::lock_guard guard(lock_);
    if (inited.load(std::memory_order_relaxed)) return;
    if (!init) throw NullReferenceError("A lazy value needs a creator");
    value = init();
    inited.store(true, std::memory_order_release);
  }

  std::atomic<bool> inited{false};
  const std::function<T()> init;
  T value{};
  std::mutex lock_;
};

}  // namespace QuarnCore::Concurrent
