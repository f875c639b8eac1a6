#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/disposable.h"
#include "core/event.h"
#include "core/function_ref.h"
#include "core/time/time_statistics.h"
#include "trigger/model/node_bases.h"
#include "trigger/runtime/event_api.h"
#include "trigger/runtime/value_conversions.h"

namespace QuarnCore::EventTrigger {

class ValueNameSpace;

// Whole milliseconds, by a product in single precision.
int32_t SecondsToMS(float seconds);

// Runs one event: its triggers listen, and each firing sets the local variables, tests the conditions and runs the
// actions, at once or after the event's delay. It belongs to the thread that steps its world.
//
// Executors are made with New. Whatever calls back later holds a reference, and with it the event's nodes. An event may
// dispose its own executor: the actions under way go on, but from then on a firing answers false, local variables read
// as missing, the group has no events and new timers never fire.
class EventExecutor : public Disposable, public std::enable_shared_from_this<EventExecutor> {
 public:
  using TimeTask = std::function<void(const SharedArguments& args)>;

  // Every test of the conditions and every run of the actions is timed here; one that takes longer is warned of.
  static Statistics::TimeStatisticsRecoder& Statistics();
  static constexpr int32_t EXPECT_TEST_AND_DO_ACTION_TIME_MS = 10;
  // A firing inside more than this many is an error, and so is every nested one until the outermost has ended.
  static constexpr int32_t kDeepestFiring = 64;
  // So is one inside events whose actions add up to more levels than this: a level needs up to 1 KB of the stack.
  static constexpr int32_t kDeepestNodes = 3000;

  ~EventExecutor() override;

  virtual IEventAPI& API() = 0;
  // Empty arguments of the kind that the event's nodes expect.
  virtual SharedArguments CreateEventArguments() = 0;

  const std::string& Name() const { return name_; }
  const ValueNameSpace& NameSpace() const { return name_space_; }
  Ref<IEventExecutorCollection> Group() const { return group_.lock(); }
  // Another event of the group, or none.
  Ref<EventExecutor> FindEvent(const Text& name) const;

  // An inactive event does not fire. Switching it pauses or resumes the timers that it has at that moment.
  bool IsActive() const { return active_; }
  void SetIsActive(bool value);

  // ---- Running ----

  // Listens; an inactive event's timers then wait.
  void Start();
  void Listen();
  // One firing; false when the event is inactive or a condition fails. An error is passed on inside one that names the
  // event.
  bool TestAndDoAction(const SharedArguments& args);

  // For what the world calls in the middle of its step: an error of the script is logged, and the step goes on.
  void Fire(const SharedArguments& args);
  void Guard(FunctionRef<void()> script);
  // The same for a part of the event that was kept for later, which then runs inside whatever else runs.
  void Resume(FunctionRef<void()> script);

  // Around the actions of a run; the second only when they all succeeded.
  Event<EventExecutor*, SharedArguments> OnActionBegin;
  Event<EventExecutor*, SharedArguments> OnActionEnd;
  // The first step of the disposal.
  Event<EventExecutor*> OnDisposed;

  // ---- Variables ----

  // An empty key is ignored.
  void SetLocalVar(std::string_view key, Any value);
  // The default of T for a missing variable. Numbers, booleans and texts convert as ConvertValue says.
  template <class T>
  T GetLocalVarAs(std::string_view key) const {
    const Any* value = local_vars_.Find(key);
    return value ? ConvertValue<T>(*value) : T();
  }

  bool IsAttribute(std::string_view key) const { return attributes_.ContainsKey(key); }
  void SetAttribute(std::string_view key, Any value);
  Any GetAttribute(std::string_view key) const { return attributes_.Get(key); }

  // ---- What triggers listen to. Timers fire with `args`, and end with the executor. ----

  void listen_TimeDelaySEC(const SharedArguments& args, float TimeSEC);
  void listen_TimePeriodicSEC(const SharedArguments& args, float EveryTimeSEC);
  void listen_TimeTaskSEC(const SharedArguments& args, float EveryTimeSEC, float DelayTimeSEC, int32_t repeat);
  // Calls `handler` instead of firing.
  void listen_TimeTask(const SharedArguments& args, int32_t intervalMS, int32_t delayMS, int32_t repeat,
                       TimeTask handler);
  // Every timer starts over, also a paused one.
  void ResetTimeTask();

  // These fire with the arguments of the other event's run, and fail it when they fail.
  void listen_EventActionBegin(const SharedArguments& args, EventExecutor& adapter);
  void listen_EventActionEnd(const SharedArguments& args, EventExecutor& adapter);

 protected:
  // `evt` and `group` may be none. The namespace outlives the executor.
  EventExecutor(const ValueNameSpace& name_space, Ref<IEventDataNode> evt, WeakRef<IEventExecutorCollection> group);
  void Disposing() override;

 private:
  // One of the two timed steps of a firing, with its place in the statistics once it has one.
  struct Phase {
    std::string_view function;
    Statistics::TimeStatisticsRecoder::MessageInfo* figures = nullptr;
  };
  class Stopwatch;
  class Nested;

  // Of its deepest action: its variables and conditions fire nothing.
  int32_t Levels();
  bool TestConditions(const IEventArguments& args);
  void InitLocalVars(const IEventArguments& args);
  void RunLater(int32_t delayMS, const SharedArguments& args);
  void RunInternal(const SharedArguments& args);
  void PrintStopwatch(int64_t elapsed, Phase& phase);
  void ListenToRun(EventExecutor& other, Event<EventExecutor*, SharedArguments> EventExecutor::*moment);

  const ValueNameSpace& name_space_;
  const Ref<IEventDataNode> data_;
  const std::string name_;
  WeakRef<IEventExecutorCollection> group_;
  bool active_;
  ArrayList<Ref<TimeTaskMS>> timers_;
  HashMap<std::string, Any> attributes_;
  HashMap<std::string, Any> local_vars_;
  int32_t levels_ = 0;  // until they are asked for
  Phase testing_{"TestAndDoAction"};
  Phase running_{"RunInternal"};
};

}  // namespace QuarnCore::EventTrigger
