/*
 * One mutex guards the whole state, and is held while a mode is entered or left, not while it is
 * in use. Entering checks the caller in `BeginEntering`, waits in `Await` until the state allows
 * the mode, then records the thread's id. Leaving takes the id away and wakes waiters, which test
 * their conditions anew. A default `Thread()` stands for no holder.
 */
#include "gameevent/locks/read_write_lock.h"

#include <algorithm>

namespace QuarnCore::GameEvent {

using std::this_thread::get_id;

bool ReadWriteLock::Reads(Thread thread) const {
  return std::find(readers_.begin(), readers_.end(), thread) != readers_.end();
}

// The returned guard still holds the mutex, so the caller goes on from these checks without a gap.
// `alreadyAsUpgrader` lets the upgrader go on to read or write.
ReadWriteLock::Guard ReadWriteLock::BeginEntering(bool alreadyAsUpgrader) {
  Guard guard(mutex_);
  if (disposed_) throw ObjectDisposedError("The lock is disposed");
  const Thread self = get_id();
  if (writer_ == self || Reads(self) || (upgrader_ == self && !alreadyAsUpgrader)) {
    throw LockRecursionError("The thread holds this lock already");
  }
  return guard;
}

template <class Condition>
void ReadWriteLock::Await(Guard& guard, int& waiting, Condition condition) {
  ++waiting;
  changed_.wait(guard, condition);
  --waiting;
}

void ReadWriteLock::Leave(Thread& holder) {
  const Guard guard(mutex_);
  if (holder != get_id()) throw SynchronizationLockError("The thread does not hold this lock");
  holder = Thread();
  // Waiters with different conditions share one variable, so waking a single one might pick one
  // that must wait on.
  changed_.notify_all();
}

void ReadWriteLock::EnterReadLock() {
  Guard guard = BeginEntering(true);
  // Waiting writers go first, or a stream of readers would starve them. They in turn wait for the upgrader.
  Await(guard, waitingReaders_, [&] { return writer_ == Thread() && (waitingWriters_ == 0 || upgrader_ == get_id()); });
  readers_.push_back(get_id());
}

void ReadWriteLock::ExitReadLock() {
  const Guard guard(mutex_);
  if (std::erase(readers_, get_id()) == 0) throw SynchronizationLockError("The thread does not hold this lock");
  // Only writers wait for readers to leave.
  if (waitingWriters_ > 0) changed_.notify_all();
}

void ReadWriteLock::EnterUpgradeLock() {
  Guard guard = BeginEntering(false);
  Await(guard, waitingReaders_, [&] { return writer_ == Thread() && upgrader_ == Thread(); });
  upgrader_ = get_id();
}

void ReadWriteLock::ExitUpgradeLock() {
  Leave(upgrader_);
}

void ReadWriteLock::EnterWriteLock() {
  Guard guard = BeginEntering(true);
  // An upgrader does not block itself, but still waits for the other readers.
  Await(guard, waitingWriters_,
        [&] { return writer_ == Thread() && readers_.empty() && (upgrader_ == Thread() || upgrader_ == get_id()); });
  writer_ = get_id();
}

void ReadWriteLock::ExitWriteLock() {
  Leave(writer_);
}

bool ReadWriteLock::IsReadLockHeld() const {
  const Guard guard(mutex_);
  return Reads(get_id());
}

bool ReadWriteLock::IsUpgradeableReadLockHeld() const {
  const Guard guard(mutex_);
  return upgrader_ == get_id();
}

bool ReadWriteLock::IsWriteLockHeld() const {
  const Guard guard(mutex_);
  return writer_ == get_id();
}

void ReadWriteLock::Dispose() {
  const Guard guard(mutex_);
  // Waiters passed the `disposed_` check before they began to wait, and would still enter.
  if (!readers_.empty() || writer_ != Thread() || upgrader_ != Thread() || waitingReaders_ + waitingWriters_ > 0) {
    throw SynchronizationLockError("The lock is in use");
  }
  disposed_ = true;
}

}  // namespace QuarnCore::GameEvent
