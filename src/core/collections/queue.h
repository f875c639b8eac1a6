#pragma once

#include <cstdint>
#include <deque>
#include <utility>

#include "core/collections/support/container_errors.h"
#include "core/threading/sync_root.h"

namespace QuarnCore {

// First in, first out. Enumerates from the oldest on.
template <class T>
class Queue {
 public:
  using value_type = T;

  int32_t Count() const { return static_cast<int32_t>(items_.size()); }
  void Enqueue(T item) { items_.push_back(std::move(item)); }
  // Both fail with InvalidOperationError when the queue is empty.
  T Dequeue() {
    T oldest = std::move(Peek());
    items_.pop_front();
    return oldest;
  }
  T& Peek() {
    if (items_.empty()) ContainerErrors::Empty();
    return items_.front();
  }
  void Clear() { items_.clear(); }

  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }

  // What the synchronised operations on this queue lock.
  QuarnCore::SyncRoot SyncRoot;

 private:
  std::deque<T> items_;
};

}  // namespace QuarnCore
