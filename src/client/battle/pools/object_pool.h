#pragma once

#include <algorithm>
#include <deque>

#include "core/collections/array_list.h"
#include "core/values.h"
#include "engine/frame/per_engine.h"

namespace QuarnCore::Client::Battles {

class ICleanable {
 public:
  virtual ~ICleanable() = default;
  virtual void Clear() = 0;
};

// The one pool of each class. All are emptied when the device runs low on memory.
class PoolSystem {
 public:
  template <std::derived_from<ICleanable> T>
  static T& GetOrCreate() {
    struct Registered : T {
      Registered() { Register(*this); }
    };
    return Engine::PerEngine<Registered>();
  }
  static void Clear();

 private:
  static void Register(ICleanable& pool);
};

void ReportSecondRelease();

// First in, first out. Whoever releases an object has cleared it.
template <class T>
class ObjectPool : public ICleanable {
 public:
  static Ref<T> Get() {
    auto& queue = Queue();
    if (queue.empty()) return New<T>();
    Ref<T> object = std::move(queue.front());
    queue.pop_front();
    return object;
  }
  // One that is in the pool already is refused with a line in the log.
  static void Release(Ref<T> object) {
    if (Contains(object)) return ReportSecondRelease();
    Queue().push_back(std::move(object));
  }
  static bool Contains(const Ref<T>& object) { return std::ranges::find(Queue(), object) != Queue().end(); }

  void Clear() override { _queue.clear(); }

 private:
  static std::deque<Ref<T>>& Queue() { return PoolSystem::GetOrCreate<ObjectPool>()._queue; }

  std::deque<Ref<T>> _queue;
};

// A list that goes back to its pool, with its room, when it is disposed.
template <class T>
class ListPool : public ArrayList<T>, public std::enable_shared_from_this<ListPool<T>> {
 public:
  static Ref<ListPool> Get() { return ObjectPool<ListPool>::Get(); }
  void Dispose() {
    this->Clear();
    ObjectPool<ListPool>::Release(this->shared_from_this());
  }
};

}  // namespace QuarnCore::Client::Battles
