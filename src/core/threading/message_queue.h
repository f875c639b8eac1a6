#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <utility>

#include "core/collections/array_list.h"
#include "core/pools/collection_pool.h"

namespace QuarnCore {

// Hands items from any thread to the one thread of its owner, which handles them in batches. No item is handled, nor
// destroyed, under the queue's lock.
template <class T>
class MessageQueue {
 public:
  MessageQueue() = default;
  MessageQueue(const MessageQueue&) = delete;
  MessageQueue& operator=(const MessageQueue&) = delete;

  int32_t Count() const {
    std::lock_guard guard(lock_);
    return count.load(std::memory_order_relaxed);
  }

  void Enqueue(T item) {
    std::lock_guard guard(lock_);
    adding.Add(std::move(item));
    count.store(adding.Count(), std::memory_order_relaxed);
  }

  // 0 is the front. A position outside the pending items fails with ArgumentOutOfRangeError.
  void Insert(int32_t index, T item) {
    std::lock_guard guard(lock_);
    adding.Insert(index, std::move(item));
    count.store(adding.Count(), std::memory_order_relaxed);
  }

  // Calls `action` with each item that is pending now. An error ends it at once and loses the rest of the batch;
  // what was queued meanwhile waits for the next call.
  template <class Action>
  void ProcessMessages(Action&& action) {
    if (count.load(std::memory_order_relaxed) < 1) return;
    const auto batch = TakeAll();
    for (T& item : *batch) action(item);
  }

  void Clear() { TakeAll(); }

 private:
  AutoReleaseList<T> TakeAll() {
    auto batch = CollectionObjectPool<T>::AllocList();
    std::lock_guard guard(lock_);
    std::swap(*batch, adding);
    count.store(0, std::memory_order_relaxed);
    return batch;
  }

  mutable std::mutex lock_;
  ArrayList<T> adding;
  std::atomic<int32_t> count{0};
};

}  // namespace QuarnCore
