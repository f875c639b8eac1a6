#pragma once

#include <bitset>
#include <map>
#include <mutex>
#include <optional>

#include "core/collections/hash_map.h"
#include "gameevent/events/base_event.h"

namespace QuarnCore::GameEvent {

// How an event has ended. Of one that is not over: no success, and its output so far.
struct EventOutcome {
  bool IsSuccess = false;
  UnionValue Output;                // results, or the reason of a failure
  const Type* EventType = nullptr;  // whose declaration says how the output is addressed; null when nothing is left
};

// A manager's events by ID: the live ones, and for a while those that have left, so that late messages and scripts
// still find them. Usable from any thread.
//
// An event's outcome is written down when it leaves, and is final. How it ended is known for good, and what it left
// until `LatestValues` newer values have come.
class EventRegistry {
 public:
  // From an event's stop, or from its leaving when it never stopped.
  static constexpr int64_t LimitStopLifeMS = 5000;
  static constexpr int32_t LatestValues = 20'000;

  void Add(const Ref<BaseEvent>& e);
  // Twice is a DuplicateKeyError.
  void Retire(const Ref<BaseEvent>& e);
  Ref<BaseEvent> Find(int32_t id) const;
  // None for an ID that was never here.
  std::optional<EventOutcome> OutcomeOf(int32_t id) const;
  bool IsLive(int32_t id) const;
  int32_t LiveCount() const;

  // Lets those go whose time is over.
  void Purge();
  void Clear();

 private:
  struct Retired {
    Ref<BaseEvent> event;
    int64_t sinceMS = 0;
  };
  using Outcomes = HashMap<int32_t, EventOutcome>;
  // For each of the IDs that share their upper bits, whether it has failed and whether it has succeeded.
  static constexpr int32_t kLowerBits = 12;
  using Endings = std::bitset<2 << kLowerBits>;

  static size_t PlaceOf(int32_t id) { return 2 * (static_cast<uint32_t>(id) % (1 << kLowerBits)); }
  // None for an event that has not left.
  std::optional<bool> HasSucceeded(int32_t id) const;

  mutable std::mutex mutex_;  // no event and no output is destroyed under it: what that releases may ask for another
  HashMap<int32_t, Ref<BaseEvent>> live_;
  HashMap<int32_t, Retired> retired_;
  std::map<int32_t, Endings> endings_;  // by the upper bits
  Outcomes latest_, older_;             // those that have left something
  int32_t latestValues_ = 0;
};

}  // namespace QuarnCore::GameEvent
