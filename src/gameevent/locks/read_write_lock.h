#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

#include "core/errors.h"

namespace QuarnCore::GameEvent {

QUARN_ERROR(LockRecursionError, InvalidOperationError);
QUARN_ERROR(SynchronizationLockError, InvalidOperationError);
QUARN_ERROR(ObjectDisposedError, InvalidOperationError);

// Many readers, or one writer. One thread at a time may read in the upgradeable mode, and enter either other mode from
// there; any other nesting is a LockRecursionError. Leaving a mode that is not held is a SynchronizationLockError.
class ReadWriteLock {
 public:
  virtual ~ReadWriteLock() = default;

  void EnterReadLock();
  void ExitReadLock();
  void EnterUpgradeLock();
  void ExitUpgradeLock();
  void EnterWriteLock();
  void ExitWriteLock();

  // By the calling thread.
  bool IsReadLockHeld() const;
  bool IsUpgradeableReadLockHeld() const;
  bool IsWriteLockHeld() const;

  // A SynchronizationLockError while a thread holds the lock or waits for it. Afterwards, entering is an
  // ObjectDisposedError.
  virtual void Dispose();

 private:
  using Thread = std::thread::id;
  using Guard = std::unique_lock<std::mutex>;

  bool Reads(Thread thread) const;
  Guard BeginEntering(bool alreadyAsUpgrader);
  template <class Condition>
  void Await(Guard& guard, int& waiting, Condition condition);
  void Leave(Thread& holder);

  mutable std::mutex mutex_;
  std::condition_variable changed_;
  std::vector<Thread> readers_;
  Thread upgrader_, writer_;
  int waitingReaders_ = 0, waitingWriters_ = 0;
  bool disposed_ = false;
};

}  // namespace QuarnCore::GameEvent
