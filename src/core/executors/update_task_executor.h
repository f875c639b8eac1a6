#pragma once

#include <atomic>
#include <mutex>
#include <string>

#include "core/disposable.h"
#include "core/executors/task_executor.h"
#include "core/pools/collection_pool.h"

// Work that any thread hands in, and that runs when the owner's thread calls `Update`: in the order of arrival, outside
// every lock. What is handed in during that waits for the next one.
namespace QuarnCore::Threading {

QUARN_ERROR(ObjectDisposedError, InvalidOperationError);

// Plain callbacks. The error of one ends the update, and the rest of its batch is lost. Disposing runs those that wait.
class UpdateActionTaskQueue : public Disposable {
 public:
  explicit UpdateActionTaskQueue(std::string name = "UpdateActionTaskQueue") : name_(std::move(name)) {
    AsSynchronizedDisposing();
  }

  // After the disposal an ObjectDisposedError.
  void QueueTask(std::function<void()> action);
  void Update();
  SingleThreadCollectionPool& ObjectPool() { return collectionPool; }

 protected:
  void Disposing() override;

 private:
  const std::string name_;
  std::mutex lock_;
  ArrayList<std::function<void()>> actionBlock;
  SingleThreadCollectionPool collectionPool;
};

// Pieces of work that each run once at most, and that can be taken back or run ahead of their turn. They see to their
// own errors; one that leaves them is logged.
class UpdateTaskScheduler : public Disposable {
 public:
  struct Work {
    explicit Work(std::function<void()> action) : run(std::move(action)) {}
    const std::function<void()> run;
    std::atomic<bool> started{false};
  };

  // The pool is used by `Update` only.
  explicit UpdateTaskScheduler(SingleThreadCollectionPool& pool) : _collectionPool(pool) {}

  void QueueTask(Ref<Work> task);
  // True when it was queued.
  bool TryDequeue(const Ref<Work>& task);
  // On the calling thread. False when it has run, or was queued and no longer is.
  bool TryExecuteTaskInline(const Ref<Work>& task, bool taskWasPreviouslyQueued);
  // For diagnostics: a NotSupportedError instead of waiting for the lock.
  ArrayList<Ref<Work>> GetScheduledTasks();
  void Update();

 protected:
  void Disposing() override { Update(); }

 private:
  std::mutex lock_;
  ArrayList<Ref<Work>> _tasks;
  SingleThreadCollectionPool& _collectionPool;
};

// Its tasks start and end within an update, so the owner must not wait for one. A task with a result that follows a
// failed or cancelled one ends with an empty result, and the failure is logged; one without a result ends as that did.
// Tasks that are still waiting when the executor is destroyed are cancelled.
class UpdateTaskExecutor : public Disposable, public ITaskExecutor {
 public:
  UpdateTaskExecutor();

  // The same as Execute.
  template <class... Args>
  auto PostExecuteAsync(Args&&... args) const {
    return Execute(std::forward<Args>(args)...);
  }
  // A plain callback, as in UpdateActionTaskQueue.
  void QueueTask(std::function<void()> action) { actions_.QueueTask(std::move(action)); }
  // The tasks, then the plain callbacks. It also works after the disposal.
  void Update();

  SingleThreadCollectionPool& ObjectPool() { return actions_.ObjectPool(); }
  // It may outlive the executor, and then drops what it is given.
  const TaskFactory& Factory() const { return factory; }

 protected:
  TaskFactory Starter() const override { return factory; }
  TaskFactory Finisher() const override { return factory; }
  void Disposing() override { actions_.Dispose(); }

 private:
  UpdateActionTaskQueue actions_{"UpdateTaskExecutor"};
  const Ref<UpdateTaskScheduler> scheduler;
  const TaskFactory factory;
};

}  // namespace QuarnCore::Threading
