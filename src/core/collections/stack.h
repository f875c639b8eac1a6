#pragma once

#include <cstdint>
#include <iterator>
#include <utility>

#include "core/collections/array_list.h"
#include "core/collections/support/container_errors.h"
#include "core/threading/sync_root.h"

namespace QuarnCore {

// Last in, first out. Enumerates from the top down.
template <class T>
class Stack {
 public:
  using value_type = T;

  int32_t Count() const { return items_.Count(); }
  void Push(T item) { items_.Add(std::move(item)); }
  // Both fail with InvalidOperationError when the stack is empty.
  T Pop() {
    T top = std::move(Peek());
    items_.RemoveAt(items_.Count() - 1);
    return top;
  }
  T& Peek() {
    if (items_.Count() == 0) ContainerErrors::Empty();
    return items_.end()[-1];
  }
  // The topmost equal one. False when there is none.
  bool Remove(const T& item) {
    const int32_t place = items_.LastIndexOf(item);
    if (place >= 0) items_.RemoveAt(place);
    return place >= 0;
  }
  void Clear() { items_.Clear(); }

  auto begin() const { return std::reverse_iterator<const T*>(items_.end()); }
  auto end() const { return std::reverse_iterator<const T*>(items_.begin()); }

  // What the synchronised operations on this stack lock.
  QuarnCore::SyncRoot SyncRoot;

 private:
  ArrayList<T> items_;
};

}  // namespace QuarnCore
