#pragma once

#include <gtest/gtest.h>

#include "core/time/clock.h"
#include "gameevent/events/custom_event.h"
#include "gameevent/managers/event_manager_factory.h"
#include "support/core/log_recorder.h"

namespace QuarnCore::GameEvent {

// An event that does what a test gives it.
struct Scripted : CustomEvent {
  std::function<void(Scripted&)> starting, stopping;

  void OnStart() override {
    if (starting) starting(*this);
  }
  void OnStop() override {
    if (stopping) stopping(*this);
  }
};

inline Ref<Scripted> EndingAtOnce(bool success) {
  auto e = New<Scripted>();
  e->starting = [success](Scripted& self) { self.Stop(success); };
  return e;
}

template <class... A>
UnionValue ArrayOf(const A&... values) {
  UnionValue array = UnionValue::NewArray();
  (array.SetElement(array.ElementCount(), UnionValue(values)), ...);
  return array;
}

// "Running", or the outcome with its reason: "Failed:timeout".
inline std::string Outcome(const Ref<BaseEvent>& e) {
  return Any(e->State()).ToString() + (e->IsStoped() ? ":" + e->ResultReason().value_or("") : "");
}

// The texts of an event's trigger values, each followed by a blank.
inline Ref<std::string> RecordTriggers(BaseEvent& e) {
  const auto seen = New<std::string>();
  e.OnTrigger.Subscribe([seen](BaseEvent&, const UnionValue& value) {
    if (!value.IsArray()) *seen += value.ToString();
    if (value.IsArray()) value.ForEachElement([&](const auto&, const auto& each) { *seen += each.ToString() + ","; });
    *seen += " ";
    return UnionValue();
  });
  return seen;
}

class EventFixture : public testing::Test {
 protected:
  ~EventFixture() override {
    for (const auto& each : factory->AllEventManager()) each->Dispose();
  }

  Ref<EventManager> Started(const std::string& kind, const Text& id = std::nullopt) {
    if (!factory->ContainsName(kind)) factory->RegisterName(kind, &New<EventManager, const std::string&, const Text&>);
    const auto made = factory->CreateEventManager(kind, id);
    made->Start();
    return made;
  }
  // Lets time pass, then updates every manager.
  void Step(int64_t ms = 0, int times = 1) {
    for (int i = 0; i < times; ++i) {
      clock.AdvanceMS(ms);
      for (const auto& each : factory->AllEventManager()) each->Update();
    }
  }
  // A built-in event by its short name, as a root that has not been stepped.
  Ref<BaseEvent> Begin(const std::string& name, const UnionValue& arg = {}) {
    const auto e = manager->CreateEvent("QuarnCore.GameEvent.Events." + name);
    e->Arg = arg;
    return manager->StartEvent(e);
  }

  LogRecorder log;
  ManualClock clock;
  const Ref<EventManagerFactory> factory = EventManagerFactory::Instance();
  const Ref<EventManager> manager = Started("Home");
};

}  // namespace QuarnCore::GameEvent
