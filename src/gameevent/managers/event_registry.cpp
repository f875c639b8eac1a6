/*
 * Keeps live events and recently left ones findable by ID, and remembers outcomes for longer than
 * the events themselves. An event enters through Add, moves to the retired map in Retire and is
 * dropped from there by Purge. Its outcome stays as a bit in `endings_` and, if it left values, as
 * an entry in `latest_`, later `older_`. One mutex guards all of this, and Retire, Purge and Clear
 * let go of what they drop after unlocking it.
 */
#include "gameevent/managers/event_registry.h"

#include <algorithm>
#include <vector>

#include "core/cutils.h"
#include "core/pools/collection_pool.h"

namespace QuarnCore::GameEvent {
namespace {

// The values inside an output, itself none for a list. Those beyond the limit don't matter, and it also ends the walk
// through one that holds itself.
int32_t CountValues(const UnionValue& output) {
  if (!output.IsMap() && !output.IsArray()) return output.IsNull() ? 0 : 1;
  int32_t count = 0;
  for (std::vector<UnionValue> lists{output}; !lists.empty() && count < EventRegistry::LatestValues;) {
    const UnionValue list = std::move(lists.back());
    lists.pop_back();
    // A nested list counts once as an element and again through its own elements: [1, [2, 3]]
    // gives 2 + 2 = 4.
    count += list.ElementCount();
    list.ForEachElement([&](const UnionValue&, const UnionValue& each) {
      if (each.ElementCount() > 0) lists.push_back(each);
    });
  }
  return count;
}

}  // namespace

void EventRegistry::Add(const Ref<BaseEvent>& e) {
  const std::lock_guard lock(mutex_);
  live_.Put(e->ID(), e);
}

void EventRegistry::Retire(const Ref<BaseEvent>& e) {
  const int32_t id = e->ID(), values = CountValues(e->Output);
  const int64_t passedMS = std::max<int64_t>(e->StopedPassTimeMS(), 0);
  // Declared before the lock, so it is destroyed after the unlock, together with the outputs it
  // takes over below.
  Outcomes forgotten;
  const std::lock_guard lock(mutex_);
  live_.Remove(id);
  retired_.Add(id, {e, CUtils::TickTimeMS() - passedMS});
  if (HasSucceeded(id)) return;  // one that was started once more: the first outcome stands
  // ID 5000 is in block 5000 >> 12 = 1 at place 2 * 904 = 1808: a failure sets bit 1808, a success
  // bit 1809.
  endings_[id >> kLowerBits].set(PlaceOf(id) + (e->IsSuccessed() ? 1 : 0));
  if (values == 0) return;
  latest_.Put(id, {e->IsSuccessed(), e->Output, &e->RuntimeType()});
  latestValues_ += values;
  if (latestValues_ < LatestValues) return;
  latestValues_ = 0;
  // The newer generation becomes the older one and the former older one is dropped, so an outcome
  // survives the first rotation after it and goes with the second.
  forgotten = std::exchange(older_, std::exchange(latest_, {}));
}

Ref<BaseEvent> EventRegistry::Find(int32_t id) const {
  const std::lock_guard lock(mutex_);
  if (const Ref<BaseEvent>* live = live_.Find(id)) return *live;
  return retired_.Get(id).event;
}

// The caller holds `mutex_`, which must not be locked twice by one thread. An empty result means
// that no ending is recorded, which differs from a recorded failure.
std::optional<bool> EventRegistry::HasSucceeded(int32_t id) const {
  const auto endings = endings_.find(id >> kLowerBits);
  if (endings == endings_.end()) return std::nullopt;
  const bool failed = endings->second[PlaceOf(id)], succeeded = endings->second[PlaceOf(id) + 1];
  return failed || succeeded ? std::optional(succeeded) : std::nullopt;
}

std::optional<EventOutcome> EventRegistry::OutcomeOf(int32_t id) const {
  const std::lock_guard lock(mutex_);
  if (const std::optional<bool> success = HasSucceeded(id)) {
    const EventOutcome* left = latest_.Find(id);
    if (!left) left = older_.Find(id);
    return left ? *left : EventOutcome{*success, UnionValue(), nullptr};
  }
  const Ref<BaseEvent>* live = live_.Find(id);
  if (!live) return std::nullopt;
  return EventOutcome{(*live)->IsSuccessed(), (*live)->Output, &(*live)->RuntimeType()};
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
  // Collecting first keeps the removal out of the walk over `retired_`, and standing before the
  // lock makes the list release its events after the unlock.
  const auto expired = CollectionObjectPool<Ref<BaseEvent>>::AllocList();
  const std::lock_guard lock(mutex_);
  for (const auto& entry : retired_) {
    if (now - entry.Value.sinceMS > LimitStopLifeMS) expired->Add(entry.Value.event);
  }
  for (const Ref<BaseEvent>& e : *expired) retired_.Remove(e->ID());
}

void EventRegistry::Clear() {
  std::unique_lock lock(mutex_);
  const auto live = std::exchange(live_, {});
  const auto retired = std::exchange(retired_, {});
  const auto latest = std::exchange(latest_, {}), older = std::exchange(older_, {});
  endings_.clear();
  latestValues_ = 0;
  // The locals above would otherwise be destroyed before `lock`, and so with the mutex still held.
  lock.unlock();
}

}  // namespace QuarnCore::GameEvent
