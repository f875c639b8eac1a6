#include "core/threading/task.h"

#include <deque>
#include <thread>

#include "core/log/exception_ext.h"

namespace QuarnCore::Threading {

namespace {

void RunLogged(const std::function<void()>& work) {
  try {
    work();
  } catch (...) {
    ExceptionExt::PrintStackTrace(std::current_exception());
  }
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

}  // namespace

void RunOnPool(std::function<void()> work) {
  static Pool& pool = *new Pool;  // never destroyed: its threads run until the process ends
  pool.Add(std::move(work));
}

bool TaskState::IsCompleted() const {
  std::lock_guard guard(lock_);
  return completed_;
}

void TaskState::Wait() const {
  std::unique_lock guard(lock_);
  ended_.wait(guard, [this] { return completed_; });
}

void TaskState::OnComplete(std::function<void()> next) {
  {
    std::lock_guard guard(lock_);
    if (!completed_) {
      next_.push_back(std::move(next));
      return;
    }
  }
  next();
}

void TaskState::End(std::exception_ptr failure) {
  std::vector<std::function<void()>> next;
  {
    std::lock_guard guard(lock_);
    error = std::move(failure);
    completed_ = true;
    next.swap(next_);
  }
  ended_.notify_all();
  for (const auto& step : next) RunLogged(step);
}

}  // namespace QuarnCore::Threading
