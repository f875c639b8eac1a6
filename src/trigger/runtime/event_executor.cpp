/*
 * Carries one event from its triggers to its actions. Triggers add timers or subscribe to another
 * event's run; when one calls back, TestAndDoAction sets the local variables, tests the
 * conditions, and runs the actions at once or leaves them to a delay in the world. Nested counts
 * the firings inside one another on a thread, and Stopwatch times both phases. Callbacks hold weak
 * references and lock them first, so one that comes after the executor's end does nothing. For the
 * same reason a shared reference must own the executor before it listens.
 */
#include "trigger/runtime/event_executor.h"

#include <algorithm>

#include "core/cutils.h"
#include "core/log/logger.h"
#include "core/numbers/numbers.h"

namespace QuarnCore::EventTrigger {
namespace {

Ref<Log::Logger> ExecutorLog() {
  return Log::LoggerFactory::GetLogger("EventTriggerAdapter");
}

template <class Node, class Visit>
void ForEachNode(const NodeList<Node>& nodes, const Visit& visit) {
  if (!nodes) return;
  for (const Ref<Node>& node : *nodes) {
    if (node) visit(*node);
  }
}

}  // namespace

// Events that fire one another would never end. Refusing only the deepest firing is not enough: errors are logged and
// passed over, so an event that fires itself twice would still run 2^64 times.
class EventExecutor::Nested {
 public:
  // Adds this firing to those around it. The levels are those of the surrounding events alone:
  // with 1000 levels in each event, the fourth sees 3000 and still runs, while the fifth sees 4000
  // and is refused.
  Nested(EventExecutor& event, int32_t firings)
      : event_(event),
        around_(innermost_),
        firings_(around_ ? around_->firings_ + firings : firings),
        levels_(around_ ? around_->levels_ + around_->event_.Levels() : 0) {
    // Cleared by the outermost entry alone, so that after one refusal the siblings further up are
    // refused too, even if a Guard in between has logged the error.
    if (!around_) runaway_ = false;
    runaway_ = runaway_ || firings_ > kDeepestFiring || levels_ > kDeepestNodes;
    if (runaway_) {
      throw InvalidOperationError(FormatText("Events fire one another more than {0} deep, or {1} levels of their nodes",
                                             kDeepestFiring, kDeepestNodes));
    }
    // Set last: a constructor that throws gets no destructor call, so a refused entry must leave
    // the chain as it was.
    innermost_ = this;
  }
  ~Nested() { innermost_ = around_; }
  Nested(const Nested&) = delete;
  Nested& operator=(const Nested&) = delete;

 private:
  static inline thread_local Nested* innermost_ = nullptr;
  static inline thread_local bool runaway_ = false;

  EventExecutor& event_;
  Nested* const around_;
  const int32_t firings_;
  const int32_t levels_;  // of the events around this one
};

// Times a phase, also one that fails.
class EventExecutor::Stopwatch {
 public:
  Stopwatch(EventExecutor& executor, Phase& phase) : executor_(executor), phase_(phase) {}
  ~Stopwatch() { executor_.PrintStopwatch(CUtils::TickTimeMS() - start_, phase_); }
  Stopwatch(const Stopwatch&) = delete;
  Stopwatch& operator=(const Stopwatch&) = delete;

 private:
  EventExecutor& executor_;
  Phase& phase_;
  const int64_t start_ = CUtils::TickTimeMS();
};

int32_t SecondsToMS(float seconds) {
  // The fraction of a millisecond is dropped: 1.2345 seconds become 1234.
  return TruncateToInt(seconds * 1000.0f);
}

Statistics::TimeStatisticsRecoder& EventExecutor::Statistics() {
  static Statistics::TimeStatisticsRecoder recorder("EventStatistics");
  return recorder;
}

// The name and the active flag read data_, not the moved-from parameter, which works because data_
// is declared before them. Without an event the name is empty and the executor starts inactive.
EventExecutor::EventExecutor(const ValueNameSpace& name_space, Ref<IEventDataNode> evt,
                             WeakRef<IEventExecutorCollection> group)
    : name_space_(name_space),
      data_(std::move(evt)),
      name_(data_ ? data_->EventName().value_or("") : ""),
      group_(std::move(group)),
      active_(data_ && data_->EventIsActive()) {}

EventExecutor::~EventExecutor() = default;

void EventExecutor::Disposing() {
  const auto self = weak_from_this().lock();  // a listener that ends here may hold the last reference
  // Raised while the nodes, timers and variables are still in place; it also takes this executor's
  // subscriptions off the events it listened to.
  OnDisposed(this);
  if (data_) {
    const auto dispose = [this](const auto& node) { node.Dispose(*this); };
    ForEachNode(data_->EventTriggers(), dispose);
    ForEachNode(data_->EventConditions(), dispose);
    ForEachNode(data_->EventActions(), dispose);
  }
  // A timer's OnExit handler removes it from timers_, so the loop walks a list that has been taken
  // out of the field.
  for (const Ref<TimeTaskMS>& timer : std::exchange(timers_, {})) timer->Dispose();
  OnActionBegin.Clear();
  OnActionEnd.Clear();
  OnDisposed.Clear();
  group_.reset();
  attributes_.Clear();
  local_vars_.Clear();
}

Ref<EventExecutor> EventExecutor::FindEvent(const Text& name) const {
  const auto group = Group();
  return group ? group->GetEditEvent(name) : nullptr;
}

void EventExecutor::SetIsActive(bool value) {
  if (std::exchange(active_, value) == value) return;
  for (const Ref<TimeTaskMS>& timer : timers_) value ? timer->Resume() : timer->Pause();
}

// ---- Running ----

void EventExecutor::Start() {
  // Listening comes first because it creates the timers that an inactive event then pauses.
  Listen();
  if (active_) return;
  for (const Ref<TimeTaskMS>& timer : timers_) timer->Pause();
}

void EventExecutor::Listen() {
  if (IsDisposed()) return;
  // One set of arguments is shared by all triggers of this call.
  const SharedArguments args = CreateEventArguments();
  ForEachNode(data_->EventTriggers(), [&](const AbstractTrigger& trigger) { trigger.Listen(*this, args); });
}

bool EventExecutor::TestAndDoAction(const SharedArguments& args) {
  if (!active_ || IsDisposed()) return false;
  // An action may drop the last outside reference to the executor; this one keeps it until the
  // firing is over.
  const auto self = shared_from_this();
  try {
    // Inside the try, so that a refusal for depth is also reported with the event's name.
    const Nested firing(*this, 1);
    if (!TestConditions(*args)) return false;
    if (const int32_t delay = data_->EventDelayTimeMS(); delay != 0) {
      // The firing answers true as soon as the run is scheduled. Conditions and local variables
      // are not evaluated again when the delay ends.
      RunLater(delay, args);
    } else {
      RunInternal(args);
    }
    return true;
  } catch (const std::exception& error) {
    // When one event's run fires another, each adds its name on the way out, so the message reads
    // from the outer event to the inner one.
    throw Exception(FormatText("EventTrigger:\"{0}\" Exception : {1}", name_, error.what()), std::current_exception());
  }
}

void EventExecutor::Fire(const SharedArguments& args) {
  Guard([&] { TestAndDoAction(args); });
}

void EventExecutor::Guard(FunctionRef<void()> script) {
  try {
    script();
  } catch (const std::exception& error) {
    ExecutorLog()->Error(error.what(), error);
  }
}

void EventExecutor::Resume(FunctionRef<void()> script) {
  Guard([&] {
    // Counts as no firing of its own, but firings inside it still find this event around them and
    // add its levels.
    const Nested part(*this, 0);
    script();
  });
}

int32_t EventExecutor::Levels() {
  // Kept after the first count, so the actions are not walked again for each nested firing.
  if (levels_ > 0) return levels_;
  ForEachNode(data_->EventActions(),
              [this](const AbstractAction& action) { levels_ = std::max(levels_, action.Depth()); });
  return levels_;
}

bool EventExecutor::TestConditions(const IEventArguments& args) {
  const Stopwatch stopwatch(*this, testing_);
  // Before the conditions, so that they can read the variables.
  InitLocalVars(args);
  bool holds = true;
  ForEachNode(data_->EventConditions(),
              [&](const AbstractCondition& condition) { holds = holds && condition.Test(*this, args); });
  return holds;
}

void EventExecutor::InitLocalVars(const IEventArguments& args) {
  local_vars_.Clear();
  ForEachNode(data_->EventLocalVars(), [&](const EventLocalVar& variable) {
    // Stored one by one, so a variable's initial value can read those declared before it, but not
    // those after it.
    if (!ViewOf(variable.Key).empty()) SetLocalVar(*variable.Key, variable.GetValue(*this, args));
  });
}

// The event's own delay is none of its timers: it also runs out while the event is inactive.
void EventExecutor::RunLater(int32_t delayMS, const SharedArguments& args) {
  API().AddTimeDelayMS(delayMS, [executor = weak_from_this(), args](TimeTaskMS&) {
    const auto self = executor.lock();
    // Resume, not Fire: the conditions have already passed, and an error here has no caller in the
    // event to go to.
    if (IsAlive(self)) self->Resume([&] { self->RunInternal(args); });
  });
}

void EventExecutor::RunInternal(const SharedArguments& args) {
  const Stopwatch stopwatch(*this, running_);
  OnActionBegin(this, args);
  ForEachNode(data_->EventActions(), [&](const AbstractAction& action) { action.DoAction(*this, args); });
  OnActionEnd(this, args);
}

// Called from a destructor, possibly while an error is passing through, so it must not throw. With
// statistics off there is no warning either.
void EventExecutor::PrintStopwatch(int64_t elapsed, Phase& phase) {
  if (!Statistics().Enable()) return;
  if (!phase.figures) {
    // The entry is looked up once for each phase and its address kept, so later timings skip
    // building the name.
    phase.figures =
        &Statistics().Entry(FormatText("scene event [{0}] at scene[{1}] -> event[{2}]", phase.function, API(), name_));
  }
  phase.figures->LogTime(elapsed);
  // Exactly 10 ms is still accepted; 11 is warned of.
  if (elapsed > EXPECT_TEST_AND_DO_ACTION_TIME_MS) {
    ExecutorLog()->WarnFormat("{0} : stopwatch time {1} > {2}ms", phase.figures->ID(), elapsed,
                              EXPECT_TEST_AND_DO_ACTION_TIME_MS);
  }
}

// ---- Variables ----

void EventExecutor::SetLocalVar(std::string_view key, Any value) {
  if (!key.empty() && !IsDisposed()) local_vars_.Put(std::string(key), std::move(value));
}

void EventExecutor::SetAttribute(std::string_view key, Any value) {
  if (!IsDisposed()) attributes_.Put(std::string(key), std::move(value));
}

// ---- Listening ----

void EventExecutor::listen_TimeDelaySEC(const SharedArguments& args, float TimeSEC) {
  listen_TimeTaskSEC(args, 0, TimeSEC, 0);
}

void EventExecutor::listen_TimePeriodicSEC(const SharedArguments& args, float EveryTimeSEC) {
  listen_TimeTaskSEC(args, EveryTimeSEC, 0, 0);
}

void EventExecutor::listen_TimeTaskSEC(const SharedArguments& args, float EveryTimeSEC, float DelayTimeSEC,
                                       int32_t repeat) {
  // The bare this is sound because listen_TimeTask locks the executor before it calls the handler.
  listen_TimeTask(args, SecondsToMS(EveryTimeSEC), SecondsToMS(DelayTimeSEC), repeat,
                  [this](const SharedArguments& fired) { TestAndDoAction(fired); });
}

void EventExecutor::listen_TimeTask(const SharedArguments& args, int32_t intervalMS, int32_t delayMS, int32_t repeat,
                                    TimeTask handler) {
  if (IsDisposed()) return;
  const auto executor = weak_from_this();
  auto timer =
      API().AddTimeTask(intervalMS, delayMS, repeat, [executor, args, handler = std::move(handler)](TimeTaskMS&) {
        const auto self = executor.lock();
        // Guard keeps an error in the script from reaching the world's timer code.
        if (IsAlive(self)) self->Guard([&] { handler(args); });
      });
  // The timer is held weakly here, since a strong reference in its own handler would keep it alive
  // for good.
  timer->OnExit.Subscribe([executor, ended = WeakRef<TimeTaskMS>(timer)](const TimeTaskMS&) {
    if (const auto self = executor.lock()) self->timers_.Remove(ended.lock());
  });
  timers_.Add(std::move(timer));
}

void EventExecutor::ResetTimeTask() {
  for (const Ref<TimeTaskMS>& timer : timers_) timer->Reset();
}

void EventExecutor::listen_EventActionBegin(const SharedArguments&, EventExecutor& adapter) {
  ListenToRun(adapter, &EventExecutor::OnActionBegin);
}

void EventExecutor::listen_EventActionEnd(const SharedArguments&, EventExecutor& adapter) {
  ListenToRun(adapter, &EventExecutor::OnActionEnd);
}

void EventExecutor::ListenToRun(EventExecutor& other, Event<EventExecutor*, SharedArguments> EventExecutor::*moment) {
  const EventToken token =
      (other.*moment).Subscribe([executor = weak_from_this()](EventExecutor*, const SharedArguments& args) {
        if (const auto self = executor.lock()) self->TestAndDoAction(args);
      });
  // Ends the subscription together with this executor. Both sides hold each other weakly, so
  // neither event prolongs the other's life.
  OnDisposed.Subscribe([watched = other.weak_from_this(), moment, token](EventExecutor*) {
    if (const auto alive = watched.lock()) ((*alive).*moment).Unsubscribe(token);
  });
}

}  // namespace QuarnCore::EventTrigger
