#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

namespace QuarnCore::Client {

// A small map in queue order with a limit: a key that is put again moves to the back, and what no longer fits is
// dropped from the front. Searches are linear.
template <class TKey, class TValue>
class NonRepeatElementQueue {
 public:
  using Dropped = std::function<void(const TKey& key, const TValue& value)>;

  NonRepeatElementQueue(int32_t maxCount, Dropped onDequeue) : _maxCount(maxCount), _onDequeue(std::move(onDequeue)) {}

  int32_t Count() const { return static_cast<int32_t>(entries_.size()); }
  // The default value for an absent key. Reading moves nothing.
  TValue operator[](const TKey& key) const {
    const auto found = std::ranges::find(entries_, key, &Entry::first);
    return found == entries_.end() ? TValue() : found->second;
  }
  bool ContainsKey(const TKey& key) const { return std::ranges::count(entries_, key, &Entry::first) > 0; }
  bool ContainsValue(const TValue& value) const { return std::ranges::count(entries_, value, &Entry::second) > 0; }

  void Enqueue(TKey key, TValue value) {
    std::erase_if(entries_, [&](const Entry& entry) { return entry.first == key; });
    entries_.emplace_back(std::move(key), std::move(value));
    Entry dropped;
    while (Count() > _maxCount && Dequeue(dropped.first, dropped.second)) {
    }
  }
  // Drops the front entry, and reports it. False, with default values, when there is none.
  bool Dequeue(TKey& key, TValue& value) {
    const bool any = !entries_.empty();
    std::tie(key, value) = any ? std::move(entries_.front()) : Entry();
    if (!any) return false;
    entries_.erase(entries_.begin());
    if (_onDequeue) _onDequeue(key, value);
    return true;
  }
  // Reports nothing.
  void Clear() { entries_.clear(); }

 private:
  using Entry = std::pair<TKey, TValue>;

  std::vector<Entry> entries_;
  const int32_t _maxCount;
  const Dropped _onDequeue;
};

}  // namespace QuarnCore::Client
