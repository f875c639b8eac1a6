/*
 * Keeps a group of event executors by name, and starts, switches and disposes them. Bind works in
 * two passes, first filling the table and then starting, so that an event that looks for another
 * one while it starts already finds it. The derived classes supply the API that the executors run
 * against. A group must be held by a Ref before Bind, which calls shared_from_this.
 */
#include "zone/host/triggers/trigger_collections.h"

#include "zone/data/interfaces/zone.h"
#include "zone/host/triggers/zone_event_trigger_adapter.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {

EventTriggerCollection::EventTriggerCollection() = default;
EventTriggerCollection::~EventTriggerCollection() = default;

void EventTriggerCollection::Bind(const Events& events) {
  if (IsDisposed()) throw InvalidOperationError("A disposed group binds no events");
  const Ref<IEventExecutorCollection> self = shared_from_this();
  for (const Ref<IEventDataNode>& evt : events) {
    if (!evt) continue;
    const Ref<Executor> executor = NewZoneEventTriggerAdapter(CreateAPI(), evt, self);
    executors_.Put(executor->Name(), executor);
  }
  // Walks a copy, because a Start that disposes the group empties executors_ during the loop.
  for (const Ref<Executor>& executor : ArrayList<Ref<Executor>>(executors_.Values())) {
    try {
      executor->Start();
    } catch (...) {
      executor->Guard([this] { Dispose(); });  // nobody will own those that already listen
      throw;
    }
  }
}

Ref<EventExecutor> EventTriggerCollection::GetEditEvent(const Text& name) const {
  return name ? executors_.Get(*name) : nullptr;
}

void EventTriggerCollection::EventActive(const Text& name) {
  if (const auto executor = GetEditEvent(name)) executor->SetIsActive(true);
}

void EventTriggerCollection::EventDeactive(const Text& name) {
  if (const auto executor = GetEditEvent(name)) executor->SetIsActive(false);
}

void EventTriggerCollection::Disposing() {
  // The table is emptied first, so a lookup by name during the disposals finds nothing.
  const auto executors = std::exchange(executors_, {});
  std::exception_ptr failure;
  for (const Ref<Executor>& executor : executors.Values()) {
    try {
      executor->Dispose();
    } catch (...) {
      if (!failure) failure = std::current_exception();
    }
  }
  if (failure) std::rethrow_exception(failure);
}

ZoneEventTriggerAdapterAPI ZoneEventTriggerCollection::CreateAPI() const {
  return ZoneEventTriggerAdapterAPI(scene_);
}

ZoneEventTriggerAdapterAPI UnitEventTriggerCollection::CreateAPI() const {
  return ZoneEventTriggerAdapterAPI(GameData::Instance::Hold(unit_));
}

}  // namespace QuarnCore::Game3D::Host::ZoneEditor
