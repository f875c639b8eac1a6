/*
 * Hands out objects from a stack, and makes a new one when the stack is empty. A map beside the
 * stack holds the same objects, so that a second release is noticed without a search; Push and Pop
 * are the places that change the two, always together.
 */
#pragma once

#include <functional>
#include <vector>

#include "core/collections/hash_map.h"
#include "engine/log/engine_log.h"
#include "resources/assets/names.h"

namespace AssetMgr {

// Free objects of one kind, the last one given back on top.
template <class T>
class ObjectPool {
 public:
  using Create = std::function<Ref<T>()>;
  using Action = std::function<void(const Ref<T>&)>;

  ObjectPool(Create createFunc, Action onGet, Action onRecycle, int32_t capacity, int32_t initialCount)
      : _createFunc(std::move(createFunc)),
        _onGet(std::move(onGet)),
        _onRecycle(std::move(onRecycle)),
        _free(capacity),
        _countAll(initialCount) {
    // Uses the member, as the parameter of nearly the same name has been moved from.
    for (int32_t made = 0; _createFunc && made < initialCount; ++made) Push(_createFunc());
  }

  // With an empty stack and no create function the result is null. It is counted and passed to
  // `_onGet` all the same, so that callback must then accept null.
  Ref<T> Get() {
    Ref<T> item;
    if (!_stack.empty()) {
      item = Pop();
    } else {
      if (_createFunc) item = _createFunc();
      ++_countAll;
    }
    if (_onGet) _onGet(item);
    return item;
  }
  // One that is free already is logged, and not filed a second time.
  void Release(const Ref<T>& item) {
    if (_free.ContainsKey(item)) {
      return Engine::EngineLog::Error("Internal error. Trying to destroy object that is already released to pool.");
    }
    // Runs before the object is filed: if the callback throws, the object does not become free.
    if (_onRecycle) _onRecycle(item);
    Push(item);
  }
  void Clear(const Action& clearCb = nullptr) {
    // The stack is tested anew each time, so objects that the callback releases are cleared as
    // well.
    while (!_stack.empty()) {
      const Ref<T> item = Pop();
      if (clearCb) clearCb(item);
    }
  }

  int32_t countAll() const { return _countAll; }
  int32_t countInactive() const { return static_cast<int32_t>(_stack.size()); }
  int32_t countActive() const { return countAll() - countInactive(); }

 private:
  void Push(const Ref<T>& item) {
    _free.Put(item, true);
    _stack.push_back(item);
  }
  // The stack must not be empty; both callers test that first.
  Ref<T> Pop() {
    Ref<T> item = std::move(_stack.back());
    _stack.pop_back();
    _free.Remove(item);
    return item;
  }

  const Create _createFunc;
  const Action _onGet;
  const Action _onRecycle;
  std::vector<Ref<T>> _stack;
  HashMap<Ref<T>, bool> _free;  // what the stack holds
  int32_t _countAll;
};

}  // namespace AssetMgr
