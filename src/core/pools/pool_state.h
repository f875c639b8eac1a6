#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "core/pools/loan.h"

namespace QuarnCore {

// What every pool is made of: the place where its elements rest, shared by the pool with the elements it has lent, so
// that a loan finds its way back, or its end, also when the pool is gone.
//
// A shared one serves any thread and obeys the switches of ObjectPool<>; a thread gets first what it gave back last.
// One that is not shared belongs to one thread, takes no lock and obeys no switch.
class PoolState : public std::enable_shared_from_this<PoolState> {
 public:
  using Create = PoolElement* (*)(const void* context);
  using OnRelease = std::function<void(PoolElement&)>;

  PoolState(bool shared, OnRelease on_release) : shared_(shared), on_release_(std::move(on_release)) {}

  // A resting element, or a new one.
  PoolElement* Get(Create create, const void* context = nullptr);
  void Return(std::unique_ptr<PoolElement> element);
  // Reports a loan that is empty, was given back before, or is of another pool.
  void Return(LoanBase& loan);
  void Clear();
  int32_t Count() const;
  // The pool is gone: nothing rests here any more, and `on_release` is not called again.
  void Close();

 private:
  struct Stack {
    std::thread::id owner;
    PoolElement* top = nullptr;
  };

  std::unique_lock<std::mutex> Lock() const;
  Stack& StackOfThisThread();
  PoolElement* Take();

  const bool shared_;
  const OnRelease on_release_;
  std::atomic<bool> closed_{false};
  mutable std::mutex mutex_;
  std::vector<Stack> stacks_;
  int32_t count_ = 0;
};

}  // namespace QuarnCore
