#include "gameevent/managers/event_registry.h"

#include <algorithm>

#include "core/cutils.h"
#include "core/pools/collection_pool.h"

namespace QuarnCore::GameEvent {

void EventRegistry::Add(const Ref<BaseEvent>& e) {
  const std::lock_guard lock(mutex_);
  live_.Put(e->ID(), e);
}

void EventRegistry::Retire(const Ref<BaseEvent>& e) {
  const int64_t passedMS = std::max<int64_t>(e->StopedPassTimeMS(), 0);
  const std::lock_guard lock(mutex_);
  live_.Remove(e->ID());
  retired_.Add(e->ID(), {e, CUtils::TickTimeMS() - passedMS});
}

Ref<BaseEvent> EventRegistry::Find(int32_t id) const {
  const std::lock_guard lock(mutex_);
  if (const Ref<BaseEvent>* live = live_.Find(id)) return *live;
  return retired_.Get(id).event;
}

bool EventRegistry::IsLive(int32_t id) const {
  const std::lock_guard lock(mutex_);
  return live_.ContainsKey(id);
}

int32_t EventRegistry::LiveCount() const {
  const std::lock_guard lock(mutex_);
  return live_.Count();
}

void EventRegistry::Purge() {
  const int64_t now = CUtils::TickTimeMS();
  const auto expired = CollectionObjectPool<Ref<BaseEvent>>::AllocList();
  const std::lock_guard lock(mutex_);
  for (auto& entry : retired_) {
    Retired& retired = entry.Value;
    if (retired.event.use_count() > 1) {
      retired.sinceMS = now;
    } else if (now - retired.sinceMS > LimitStopLifeMS) {
      expired->Add(retired.event);
    }
  }
  for (const Ref<BaseEvent>& e : *expired) retired_.Remove(e->ID());
}

void EventRegistry::Clear() {
  std::unique_lock lock(mutex_);
  const auto live = std::exchange(live_, {});
  const auto retired = std::exchange(retired_, {});
  lock.unlock();
}

}  // namespace QuarnCore::GameEvent
