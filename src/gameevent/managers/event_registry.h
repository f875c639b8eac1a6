#pragma once

#include <mutex>

#include "core/collections/hash_map.h"
#include "gameevent/events/base_event.h"

namespace QuarnCore::GameEvent {

// A manager's events by ID: the live ones, and for a while those that have left, so that late messages and scripts
// still find them. The time of one that somebody else holds does not pass. Usable from any thread.
class EventRegistry {
 public:
  // From an event's stop, or from its leaving when it never stopped.
  static constexpr int64_t LimitStopLifeMS = 5000;

  void Add(const Ref<BaseEvent>& e);
  // Twice is a DuplicateKeyError.
  void Retire(const Ref<BaseEvent>& e);
  Ref<BaseEvent> Find(int32_t id) const;
  bool IsLive(int32_t id) const;
  int32_t LiveCount() const;

  // Forgets those whose time is over.
  void Purge();
  void Clear();

 private:
  struct Retired {
    Ref<BaseEvent> event;
    int64_t sinceMS = 0;
  };

  mutable std::mutex mutex_;  // no event is destroyed under it: what that releases may ask for another
  HashMap<int32_t, Ref<BaseEvent>> live_;
  HashMap<int32_t, Retired> retired_;
};

}  // namespace QuarnCore::GameEvent
