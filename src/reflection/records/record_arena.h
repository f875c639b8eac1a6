#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <utility>

namespace QuarnCore::Detail {

// Where the records of types and their parts lie: side by side, for the life of the process. A program makes more than
// a thousand records when it starts, and fresh pages of memory cost it more than all the describing does.
// Used only under the lock that records are made under.
class RecordArena {
 public:
  template <class T, class... Args>
  static T* Make(Args&&... args) {
    return std::construct_at(Room<T>(), std::forward<Args>(args)...);
  }
  // Takes the items over.
  template <class T>
  static std::span<const T> Keep(std::span<T> items) {
    if (items.empty()) return {};
    T* kept = Room<T>(items.size());
    std::uninitialized_move(items.begin(), items.end(), kept);
    return {kept, items.size()};
  }
  // A new list with one more item. For short lists: the old one stays where it is.
  template <class T>
  static std::span<const T> With(std::span<const T> items, T more) {
    T* kept = Room<T>(items.size() + 1);
    std::construct_at(std::uninitialized_copy(items.begin(), items.end(), kept), more);
    return {kept, items.size() + 1};
  }
  template <class T>
  static T* Room(size_t count = 1) {
    static_assert(alignof(T) <= kAlignment);
    return static_cast<T*>(Allocate(count * sizeof(T)));
  }

 private:
  static constexpr size_t kAlignment = 8;
  static void* Allocate(size_t size);
};

}  // namespace QuarnCore::Detail
