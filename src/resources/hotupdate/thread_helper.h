#pragma once

#include <deque>
#include <exception>
#include <functional>
#include <mutex>
#include <thread>

#include "reflection/described.h"
#include "resources/assets/scene_singleton.h"

namespace AssetMgr {

// One job of the background worker. Either callback may be empty.
class ThreadAction {
 public:
  using Completion = std::function<void(const std::exception_ptr& exception)>;

  ThreadAction(std::function<void()> target, Completion onComplete)
      : target(std::move(target)), onComplete(std::move(onComplete)) {}

  // Keeps the error that the job raises.
  void DoTarget();
  void DoComplte() const;

 private:
  std::function<void()> target;
  Completion onComplete;
  std::exception_ptr exception;
};

// Runs slow file jobs on one background thread, one after another in the order they came, and their completions on the
// main thread in a later frame. It comes with its first job and goes after its last. Destroyed before that, it waits
// for the running job; the other jobs and all completions are lost.
class ThreadHelper final : public SceneSingleton<ThreadHelper> {
 public:
  // The live one, or a new one. Main thread only, like `DoAction`.
  static Ref<ThreadHelper> instance();

  void DoAction(Ref<ThreadAction> action);

  QUARN_DESCRIBED(ThreadHelper);

 private:
  using Queue = std::deque<Ref<ThreadAction>>;

  void OnCreate() override { BecomeInstance("ThreadHelper"); }
  void OnDestroy() override;

  void ProcessThread();
  Engine::Routine DeliverCompletions();

  std::mutex lock_;  // for these three
  Queue _waitQueue;
  Queue _completeQueue;
  bool _isProcessing = false;

  std::jthread _processThread;
  Engine::Routine delivery_;
  int32_t undelivered_ = 0;
};

}  // namespace AssetMgr
