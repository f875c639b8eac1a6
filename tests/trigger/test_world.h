/*
 * Supplies the small world and the fixture that tests of scripted events run in. TestWorld keeps
 * executors by name, holds variables and timers, and serves as the API that running events call.
 * ScriptTest turns a Script into a started executor, fires it directly or lets simulated time
 * pass, and collects what its actions note. Time moves only when timers is updated, so tests do
 * not depend on the real clock.
 */
#pragma once

#include <gtest/gtest.h>

#include "support/core/log_recorder.h"
#include "support/trigger/scripts.h"
#include "trigger/runtime/event_executor.h"
#include "trigger/runtime/value_name_space.h"

namespace QuarnCore::EventTrigger {

using namespace Scripts;

// Gives the highest number each time, and writes down what it was asked.
struct NotingRandom final : IRandom {
  std::string draws;

  int32_t Next(int32_t n) override { return Next(0, n); }
  // The upper bound is exclusive: Next(3, 7) gives 6. For an empty range such as Next(5, 5) the
  // result is lo.
  int32_t Next(int32_t lo, int32_t hi) override {
    draws += FormatText("[{0},{1}) ", lo, hi);
    return std::max(lo, hi - 1);
  }
  double NextDouble() override {
    draws += "real ";
    return 0.75;
  }
};

// The least that events can live in: timers, chance, variables and one group.
class TestWorld : public IEventAPI, public IEventExecutorCollection, public std::enable_shared_from_this<TestWorld> {
 public:
  std::string ToString() const override { return "TestWorld"; }
  IRandom& RandomN() override { return random; }
  // Runs the task at once on the caller's stack, so its effects are there when Run returns.
  void Run(std::function<void()> task) override { task(); }
  Ref<TimeTaskMS> AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler) override {
    return timers.AddTimeTask(intervalMS, delayMS, repeat, std::move(handler));
  }
  // Changes variables that exist and ignores unknown keys, so a test has to put a variable into
  // the map before an event can set it.
  void SetEnvironmentVar(std::string_view key, const Any& value) override {
    if (Any* held = variables.Find(key)) *held = value;
  }
  bool TryGetEnvironmentVar(std::string_view key, Any& value) const override {
    return variables.TryGetValue(key, value);
  }

  // Works in two passes, so that an event can find any other of the same list by name when it
  // starts, whatever their order. Each event must have a name, as it is dereferenced here.
  void Bind(const ArrayList<Ref<IEventDataNode>>& events) override {
    for (const auto& evt : events) executors.Put(*evt->EventName(), New<Executor>(*this, evt));
    for (const auto& evt : events) GetEditEvent(evt->EventName())->Start();
  }
  Ref<EventExecutor> GetEditEvent(const Text& name) const override { return name ? executors.Get(*name) : nullptr; }
  // The event must exist, since the result of the lookup is used unchecked. The same holds for
  // EventDeactive.
  void EventActive(const Text& name) override { GetEditEvent(name)->SetIsActive(true); }
  void EventDeactive(const Text& name) override { GetEditEvent(name)->SetIsActive(false); }

  NotingRandom random;
  ValueNameSpace name_space;
  SingleThreadCollectionPool pool;
  // Built on pool, which therefore has to be declared before it.
  TimeTaskQueue timers{pool};
  HashMap<std::string, Any> variables;
  // Declared last and so destroyed first, while the timers and name space that executors use still
  // exist.
  HashMap<std::string, Ref<EventExecutor>> executors;

 private:
  struct Executor final : EventExecutor {
    // Calls shared_from_this, so the world must already be held by a shared pointer when events
    // are bound; a TestWorld on the stack would throw here.
    Executor(TestWorld& world, Ref<IEventDataNode> evt)
        : EventExecutor(world.name_space, std::move(evt), Ref<IEventExecutorCollection>(world.shared_from_this())),
          world(world) {}
    IEventAPI& API() override { return world; }
    SharedArguments CreateEventArguments() override { return New<IEventArguments>(); }
    TestWorld& world;
  };
};

class ScriptTest : public testing::Test {
 protected:
  Ref<EventExecutor> Start(const Script& script) {
    world->Bind({Scripts::EventOf(script)});
    return world->GetEditEvent(script.name);
  }
  // Skips the triggers and runs conditions and actions directly. Errors come out to the test as
  // exceptions.
  static bool Fire(const Ref<EventExecutor>& executor) {
    return executor->TestAndDoAction(executor->CreateEventArguments());
  }
  // What one firing of an event with these actions notes.
  std::string Play(std::vector<Any> actions, std::vector<Any> locals = {}) {
    Fire(Start({.locals = std::move(locals), .actions = std::move(actions)}));
    return Taken();
  }
  // Evaluates the node in the context of a newly started empty event.
  Any ValueOf(const Any& node) { return node.As<Ref<AbstractValue>>()->GetEnvValue(*Start({})); }
  // Advances in steps of 100 ms and rounds up: Pass(250) makes three updates, 300 ms in all.
  void Pass(int32_t milliseconds) {
    for (; milliseconds > 0; milliseconds -= 100) world->timers.Update(100);
  }
  Any Say(const Any& value) { return Note(notes, value); }
  std::string Taken() { return std::exchange(notes, ""); }

  LogRecorder log;
  std::string notes;
  // Declared after log and notes, so both outlive the fixture's reference to the world, whose
  // actions may still refer to notes.
  const Ref<TestWorld> world = New<TestWorld>();
};

}  // namespace QuarnCore::EventTrigger
