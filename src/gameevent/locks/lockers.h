#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "gameevent/locks/read_write_lock.h"

namespace QuarnCore::GameEvent {

// Holds a lock from its making to `Dispose` or its end, on one thread.
class ILocker {
 public:
  virtual ~ILocker() = default;
  virtual std::thread::id ThreadID() const = 0;
  virtual void Dispose() = 0;
};

enum class LockMode { Monitor, Read, Upgrade, Write };

template <class Lock, LockMode kMode>
class [[nodiscard]] Locker final : public ILocker {
 public:
  // `released` runs when the lock has been left.
  explicit Locker(Lock& lock, std::function<void()> released = nullptr) : lock_(lock), released_(std::move(released)) {
    if constexpr (kMode == LockMode::Monitor) lock_.lock();
    if constexpr (kMode == LockMode::Read) lock_.EnterReadLock();
    if constexpr (kMode == LockMode::Upgrade) lock_.EnterUpgradeLock();
    if constexpr (kMode == LockMode::Write) lock_.EnterWriteLock();
  }
  Locker(const Locker&) = delete;
  Locker& operator=(const Locker&) = delete;
  ~Locker() override { Dispose(); }

  // The value that a ReadWriteLockable guards.
  auto& Data() const { return lock_.InnerData; }

  std::thread::id ThreadID() const override { return thread_; }
  void Dispose() override {
    if (!std::exchange(held_, false)) return;
    if constexpr (kMode == LockMode::Monitor) lock_.unlock();
    if constexpr (kMode == LockMode::Read) lock_.ExitReadLock();
    if constexpr (kMode == LockMode::Upgrade) lock_.ExitUpgradeLock();
    if constexpr (kMode == LockMode::Write) lock_.ExitWriteLock();
    if (released_) released_();
  }

 private:
  Lock& lock_;
  const std::function<void()> released_;
  const std::thread::id thread_ = std::this_thread::get_id();
  bool held_ = true;
};

using NormalLocker = Locker<std::recursive_mutex, LockMode::Monitor>;
template <class Lock = ReadWriteLock>
using ReadLocker = Locker<Lock, LockMode::Read>;
template <class Lock = ReadWriteLock>
using WriteLocker = Locker<Lock, LockMode::Write>;

// Holds one guard after the other.
class CtrlLocker {
 public:
  bool IsDisposed = false;

  void SetLocker(std::unique_ptr<ILocker> locker) {
    if (locker_) locker_->Dispose();
    locker_ = std::move(locker);
  }
  void Dispose() {
    if (locker_) locker_->Dispose();
    IsDisposed = true;
  }

 private:
  std::unique_ptr<ILocker> locker_;
};

struct NoneLocker {
  void Dispose() {}
};

// A value and its lock. The holder of a guard reaches the value through the guard's `Data`.
template <class T>
class ReadWriteLockable : public ReadWriteLock {
 public:
  explicit ReadWriteLockable(T data = T()) : InnerData(std::move(data)) {}

  T InnerData;

  ReadLocker<ReadWriteLockable> LockRead() { return ReadLocker<ReadWriteLockable>(*this); }
  WriteLocker<ReadWriteLockable> LockWrite() { return WriteLocker<ReadWriteLockable>(*this); }
};

}  // namespace QuarnCore::GameEvent
