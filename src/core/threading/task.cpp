#include "core/threading/task.h"

#include <algorithm>
#include <chrono>
#include <deque>
#include <map>
#include <system_error>
#include <thread>

#include "core/log/exception_ext.h"
#include "core/log/logger.h"

namespace QuarnCore::Threading {

namespace {

void RunLogged(const std::function<void()>& work) {
  ExceptionExt::Logger().Guarded([&] { work(); });
}

// Threads are made while all others are busy, up to a bound, and then stay.
class Pool {
 public:
  void Add(std::function<void()> work) {
    std::lock_guard guard(lock_);
    if (idle_ <= work_.size() && threads_ < kMostThreads) {
      std::thread([this] { Work(); }).detach();
      ++threads_;
    }
    work_.push_back(std::move(work));
    ready_.notify_one();
  }

 private:
  static constexpr size_t kMostThreads = 32;  // they mostly wait for disks and peers

  void Work() {
    std::unique_lock guard(lock_);
    while (true) {
      ++idle_;
      ready_.wait(guard, [this] { return !work_.empty(); });
      --idle_;
      std::function<void()> work = std::move(work_.front());
      work_.pop_front();
      guard.unlock();
      RunLogged(work);
      work = nullptr;
      guard.lock();
    }
  }

  std::mutex lock_;
  std::condition_variable ready_;
  std::deque<std::function<void()>> work_;
  size_t idle_ = 0;
  size_t threads_ = 0;
};

// Its threads take turns: one sleeps until the next delay ends, and another takes its place before it runs what was
// due. So no delay waits for the end of anybody's work, be it the pool's or that of other delays.
class Delays {
 public:
  Delays() { AddThread(); }

  void Add(int64_t delayMS, std::function<void()> work) {
    constexpr int64_t kCenturyMS = int64_t{100} * 365 * 24 * 3600 * 1000;  // keeps the sum inside the clock's range
    const auto due = Steady::now() + std::chrono::milliseconds(std::clamp<int64_t>(delayMS, 0, kCenturyMS));
    std::lock_guard guard(lock_);
    waiting_.emplace(due, std::move(work));
    added_.notify_one();
  }

 private:
  using Steady = std::chrono::steady_clock;
  static constexpr size_t kMostFree = 8;  // what a burst has taken beyond these ends with its work

  void AddThread() {
    std::thread([this] { Work(); }).detach();
    ++free_;
  }

  void Work() {
    std::unique_lock guard(lock_);
    while (true) {
      relief_.wait(guard, [this] { return !watched_; });
      watched_ = true;
      std::function<void()> work = TakeDue(guard);
      watched_ = false;
      --free_;
      RelieveMe();
      guard.unlock();
      RunLogged(work);
      work = nullptr;
      guard.lock();
      if (free_ >= kMostFree) return;  // one of those watches, or is about to
      ++free_;
    }
  }

  std::function<void()> TakeDue(std::unique_lock<std::mutex>& guard) {
    while (waiting_.empty() || Steady::now() < waiting_.begin()->first) {
      if (waiting_.empty()) {
        added_.wait(guard);
      } else {
        const Steady::time_point due = waiting_.begin()->first;
        added_.wait_until(guard, due);
      }
    }
    return std::move(waiting_.extract(waiting_.begin()).mapped());
  }

  void RelieveMe() {
    if (free_ > 0) return relief_.notify_one();
    try {
      AddThread();
    } catch (const std::system_error&) {  // the system has no more: the next thread that comes back takes over
    }
  }

  std::mutex lock_;
  std::condition_variable added_;
  std::condition_variable relief_;
  std::multimap<Steady::time_point, std::function<void()>> waiting_;
  bool watched_ = false;
  size_t free_ = 0;  // threads that run no work
};

}  // namespace

void RunOnPool(std::function<void()> work) {
  static Pool& pool = *new Pool;  // never destroyed: its threads run until the process ends
  pool.Add(std::move(work));
}

void RunOnPoolAfter(int64_t delayMS, std::function<void()> work) {
  static Delays& delays = *new Delays;
  delays.Add(delayMS, std::move(work));
}

TaskStatus TaskState::Status() const {
  std::lock_guard guard(lock_);
  return status_;
}

std::exception_ptr TaskState::Wait() const {
  std::unique_lock guard(lock_);
  ended_.wait(guard, [this] { return status_ != TaskStatus::Pending; });
  return error_;
}

void TaskState::WaitForSuccess() const {
  if (const std::exception_ptr error = Wait()) std::rethrow_exception(error);
  if (Status() == TaskStatus::Canceled) throw TaskCanceledError("A task was canceled.");
}

void TaskState::OnComplete(std::function<void()> next) {
  {
    std::lock_guard guard(lock_);
    if (status_ == TaskStatus::Pending) {
      next_.push_back(std::move(next));
      return;
    }
  }
  next();
}

bool TaskState::TrySucceed(FunctionRef<void()> store_result) {
  return TryEnd(TaskStatus::RanToCompletion, store_result);
}

bool TaskState::TryFail(std::exception_ptr error) {
  if (!error) throw ArgumentNullError("error");
  return TryEnd(TaskStatus::Faulted, [&] { error_ = std::move(error); });
}

bool TaskState::TryCancel() {
  return TryEnd(TaskStatus::Canceled, [] {});
}

bool TaskState::TryEnd(TaskStatus status, FunctionRef<void()> store) {
  std::vector<std::function<void()>> next;
  const bool on_pool = options_ == TaskCreationOptions::RunContinuationsAsynchronously;
  {
    std::lock_guard guard(lock_);
    if (status_ != TaskStatus::Pending) return false;
    store();
    status_ = status;
    next.swap(next_);
    ended_.notify_all();
  }
  for (auto& step : next) on_pool ? RunOnPool(std::move(step)) : RunLogged(step);
  return true;
}

}  // namespace QuarnCore::Threading
