#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/disposable.h"
#include "core/threading/task.h"
#include "core/time/date_time.h"
#include "core/time/time_task_queue.h"

namespace QuarnCore::Log {
class Logger;
}

namespace QuarnCore::Threading {

// Hands out completion sources that cancel themselves, with a warning, when they have not ended in time. Any thread may
// ask for one; time passes, and time-outs fire, in the owner's `Update`. Disposing the pool cancels the sources whose
// time-out is still running.
class TaskCompletionSourcePool : public Disposable {
 public:
  // With this time-out, as with any below a millisecond, a source never ends by itself.
  static constexpr TimeSpan Infinite{-TimeSpan::TicksPerMillisecond};
  // Called when the time-out fires, also when the source has just ended otherwise.
  template <class T>
  using OnTimeout = std::function<void(const TaskCompletionSource<T>& source)>;

  // The collection pool outlives this one.
  TaskCompletionSourcePool(const std::string& name, AbstractCollectionPool& cpool);

  // `name` and `stack` tell in the warning what was waited for.
  template <class T>
  TaskCompletionSource<T> CreateTaskCompletionSource(const std::string& name, const Text& stack, TimeSpan timeoutMS,
                                                     OnTimeout<T> timeout = nullptr) {
    return CreateTaskCompletionSource<T>(name, stack, TaskCreationOptions::None, timeoutMS, std::move(timeout));
  }
  template <class T>
  TaskCompletionSource<T> CreateTaskCompletionSource(const std::string& name, const Text& stack,
                                                     TaskCreationOptions options, TimeSpan timeoutMS,
                                                     OnTimeout<T> timeout = nullptr) {
    const TaskCompletionSource<T> source(options);
    Watch(source.State(), name, stack, timeoutMS, [source, timeout = std::move(timeout)] {
      if (timeout) timeout(source);
    });
    return source;
  }

  // `state` becomes the task's UserData.
  Ref<TimeTaskMS> CreateTimeout(TimeSpan delayMS, TickHandler handler, Ref<void> state);
  Ref<TimeTaskMS> CreateTimer(TimeSpan intervalMS, TickHandler handler, Ref<void> state);

  // Passes the time since the last call; the first one passes none.
  void Update();

 protected:
  void Disposing() override;

 private:
  struct Watched;

  void Watch(const Ref<TaskState>& task, const std::string& name, const Text& stack, TimeSpan timeoutMS,
             std::function<void()> timeout);

  const Ref<Log::Logger> log;
  TimeTaskQueue mTimeTasks;
  std::optional<ElapsedClock> mLastUpdateTime;  // none before the first update
  const Ref<Watched> watched_;
};

// A pool that a timer updates on the process's background threads: at once, and then `intervalMS` after each update.
class TimerTaskCompletionSourcePool : public TaskCompletionSourcePool {
 public:
  TimerTaskCompletionSourcePool(const std::string& name, AbstractCollectionPool& cpool, int32_t intervalMS);
  ~TimerTaskCompletionSourcePool() override;

  void OnTick() { Update(); }

 protected:
  // Waits for an update under way, except from within that update.
  void Disposing() override;

 private:
  struct Timer;

  const Ref<Timer> mTimer;
};

}  // namespace QuarnCore::Threading
