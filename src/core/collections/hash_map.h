#pragma once

#include <bit>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <iterator>
#include <new>
#include <type_traits>
#include <utility>

#include "core/collections/support/container_errors.h"
#include "core/collections/support/key_comparer.h"
#include "core/collections/support/present.h"
#include "core/values.h"

namespace QuarnCore {

// What helpers ask of any map of the framework, without knowing which it is.
template <class M>
concept IHashMap = requires(M& map, const typename M::KeyType& key, typename M::ValueType& value) {
  map.Get(key);
  map.Put(key, value);
  { map.TryAddOrUpdate(key, value) } -> std::same_as<bool>;
  { map.TryAdd(key, value) } -> std::same_as<bool>;
  map.RemoveByKey(key);
};

// The framework's map.
//
// Enumeration order is data: entries come in the order in which they were added; a new key takes the place that was
// freed last, if any is free; replacing a value keeps the key's place. A copy holds the same entries in the same
// order with no free places.
//
// Adding, removing, clearing and growing during a walk make its next step fail with InvalidOperationError, and end
// the life of references into the map. Replacing a value does neither. Walk a copy where handlers may change the map.
//
// A key that is none (Text, Ref, pointer) is refused with ArgumentNullError. `Lookup` is the type to search with: a
// std::string_view for text keys.
template <class K, class V, class Comparer = KeyComparer<K>>
class HashMap {
 public:
  using KeyType = K;
  using ValueType = V;
  using Lookup = typename Comparer::Lookup;

  // `Key` must not be changed in place.
  struct Entry {
    K Key;
    V Value;
  };

  HashMap() noexcept = default;
  explicit HashMap(std::int32_t capacity, Comparer comparer = {}) : comparer_(std::move(comparer)) {
    EnsureCapacity(capacity);
  }
  explicit HashMap(Comparer comparer) : comparer_(std::move(comparer)) {}
  HashMap(std::initializer_list<Entry> entries) : HashMap(static_cast<std::int32_t>(entries.size())) {
    for (const Entry& entry : entries) Add(entry.Key, entry.Value);
  }
  HashMap(const HashMap& other) : HashMap(other.Count(), other.comparer_) {
    for (Slot* slot = other.slots_; slot != other.end_; ++slot) {
      if (!slot->IsFree()) Insert(K(slot->Content().Key), V(slot->Content().Value), slot->hash);
    }
  }
  template <class OtherComparer>
  HashMap(const HashMap<K, V, OtherComparer>& other, Comparer comparer) : HashMap(other.Count(), std::move(comparer)) {
    for (const auto& entry : other) Add(entry.Key, entry.Value);
  }
  explicit HashMap(const Ref<HashMap>& other) : HashMap(Present(other)) {}
  HashMap(HashMap&& other) noexcept : comparer_(other.comparer_) { Swap(other); }
  HashMap& operator=(HashMap other) noexcept {
    Swap(other);
    return *this;
  }
  ~HashMap() { Release(); }

  std::int32_t Count() const { return count_; }

  // ---- reading ----

  // The value under the key, or the default of V.
  V Get(Lookup key) const {
    Slot* slot = FindSlot(key);
    return slot ? slot->Content().Value : V();
  }
  // The value in place, or null. Valid until the map changes.
  V* Find(Lookup key) {
    Slot* slot = FindSlot(key);
    return slot ? &slot->Content().Value : nullptr;
  }
  const V* Find(Lookup key) const { return const_cast<HashMap*>(this)->Find(key); }
  // The value in place; an absent key fails with KeyNotFoundError.
  V& At(Lookup key) {
    V* value = Find(key);
    if (!value) ContainerErrors::KeyNotFound();
    return *value;
  }
  const V& At(Lookup key) const { return const_cast<HashMap*>(this)->At(key); }
  bool TryGetValue(Lookup key, V& value) const {
    Slot* slot = FindSlot(key);
    value = slot ? slot->Content().Value : V();
    return slot != nullptr;
  }
  bool ContainsKey(Lookup key) const { return FindSlot(key) != nullptr; }

  // ---- changing ----

  // Adds; a present key fails with DuplicateKeyError.
  void Add(K key, V value) {
    if (!TryAdd(std::move(key), std::move(value))) ContainerErrors::DuplicateKey();
  }
  // Adds or replaces.
  void Put(K key, V value) { TryAddOrUpdate(std::move(key), std::move(value)); }
  // Put for an entry that `fill(key, value)` makes from default ones, right in its place. `fill` must not use the map.
  // It may end walks and the life of references into the map even when it only replaces.
  template <class Fill>
  void PutFilled(Fill&& fill);
  // True: added. False: the key was present and nothing changed.
  bool TryAdd(K key, V value) {
    const std::uint32_t hash = HashOf(key);
    if (FindSlot(key, hash)) return false;
    Insert(std::move(key), std::move(value), hash);
    return true;
  }
  // True: added. False: replaced.
  bool TryAddOrUpdate(K key, V value) {
    const std::uint32_t hash = HashOf(key);
    if (Slot* slot = FindSlot(key, hash)) {
      slot->Content().Value = std::move(value);
      return false;
    }
    Insert(std::move(key), std::move(value), hash);
    return true;
  }
  // True: found. False: `create(key)` was called once and its result stored, also when it is the default of V.
  template <class Create>
  bool TryGetOrCreate(Lookup key, V& value, Create&& create) {
    if (Slot* slot = FindSlot(key)) {
      value = slot->Content().Value;
      return true;
    }
    RequireCallback(create);
    K owned(key);
    V created = create(std::as_const(owned));
    value = created;
    Add(std::move(owned), std::move(created));  // the factory may have changed the map
    return false;
  }
  bool Remove(Lookup key) {
    V value;
    return TryRemove(key, value);
  }
  // Removes the key and gives the value it held, or the default of V.
  V RemoveByKey(Lookup key) {
    V value{};
    TryRemove(key, value);
    return value;
  }
  bool TryRemove(Lookup key, V& value);
  void PutAll(const HashMap& map) {
    for (const Entry& entry : map) Put(entry.Key, entry.Value);
  }
  // Fails at the first key that is present already; the entries before it stay.
  void AddAll(const HashMap& map) {
    for (const Entry& entry : map) Add(entry.Key, entry.Value);
  }
  void PutAll(const Ref<HashMap>& map) { PutAll(Present(map)); }
  void AddAll(const Ref<HashMap>& map) { AddAll(Present(map)); }
  // Keeps the room.
  void Clear();
  void EnsureCapacity(std::int32_t capacity) {
    if (capacity < 0) ContainerErrors::NegativeCapacity();
    if (capacity > capacity_) Grow(capacity);
  }

  // ---- walking ----

  template <class E>
  class Walker;
  using Iterator = Walker<Entry>;
  using ConstIterator = Walker<const Entry>;

  Iterator begin() { return Iterator(*this); }
  Iterator end() { return {}; }
  ConstIterator begin() const { return ConstIterator(*this); }
  ConstIterator end() const { return {}; }

  // The keys, or the values, in the map's order. Live, not copied.
  auto Keys() const { return View<ConstIterator, &Entry::Key>{begin(), end()}; }
  auto Values() const { return View<ConstIterator, &Entry::Value>{begin(), end()}; }
  auto Values() { return View<Iterator, &Entry::Value>{begin(), end()}; }

 private:
  // Slots lie densely in enumeration order; behind them, in the same block, lie the heads of the hash chains. `next`
  // chains the slots of one bucket (kEnd ends it) or, encoded below kEnd, the free slots.
  static constexpr std::int32_t kEnd = -1;
  struct Slot {
    std::int32_t next;
    std::uint32_t hash;
    alignas(Entry) std::byte room[sizeof(Entry)];

    Entry& Content() { return *std::launder(reinterpret_cast<Entry*>(room)); }
    bool IsFree() const { return next < kEnd; }
  };
  static constexpr std::int32_t FreeLink(std::int32_t link) { return kEnd - 2 - link; }  // encodes, and decodes

  template <class Step, auto Member>
  struct View;

  std::uint32_t HashOf(Lookup key) const {
    if (comparer_.IsMissing(key)) ContainerErrors::MissingKey();
    return SpreadHash(comparer_.Hash(key));
  }
  std::int32_t* Buckets() const { return reinterpret_cast<std::int32_t*>(slots_ + capacity_); }
  std::int32_t& Bucket(std::uint32_t hash) const { return Buckets()[hash >> shift_]; }
  void ClearBuckets() {
    if (!slots_) return;
    for (std::uint32_t i = 0, count = 1u << (32 - shift_); i < count; ++i) Buckets()[i] = kEnd;
  }
  void DestroyEntries() {
    if constexpr (!std::is_trivially_destructible_v<Entry>) {
      for (Entry& entry : *this) entry.~Entry();
    }
  }

  Slot* FindSlot(Lookup key) const { return FindSlot(key, HashOf(key)); }
  Slot* FindSlot(Lookup key, std::uint32_t hash) const {
    if (!slots_) return nullptr;
    for (std::int32_t at = Bucket(hash); at != kEnd;) {
      Slot& slot = slots_[at];
      if (slot.hash == hash && comparer_.Equals(slot.Content().Key, key)) return &slot;
      at = slot.next;
    }
    return nullptr;
  }
  bool HasGaps() const { return free_head_ != kEnd; }

  // The place of the next new entry, and the step that makes the entry in it part of the map.
  Slot& NextSlot();
  void Link(Slot& slot, std::uint32_t hash);
  void Insert(K&& key, V&& value, std::uint32_t hash);
  void Grow(std::int32_t capacity);
  void Release() noexcept;
  void Swap(HashMap& other) noexcept;

  Slot* slots_ = nullptr;
  Slot* end_ = nullptr;  // behind the last slot that was ever filled
  std::int32_t capacity_ = 0;
  std::int32_t count_ = 0;
  std::int32_t free_head_ = kEnd;
  std::uint32_t version_ = 0;
  std::int32_t shift_ = 0;
  [[no_unique_address]] Comparer comparer_;
};

template <class K, class V, class Comparer>
template <class E>
class HashMap<K, V, Comparer>::Walker {
 public:
  using iterator_category = std::forward_iterator_tag;
  using value_type = Entry;
  using difference_type = std::ptrdiff_t;
  using pointer = E*;
  using reference = E&;

  Walker() = default;
  explicit Walker(const HashMap& map) : map_(&map), at_(map.slots_), run_end_(map.slots_), version_(map.version_) {
    if (at_ == map.end_ || map.HasGaps()) {
      NextRun();
    } else {
      run_end_ = map.end_;
    }
  }

  E& operator*() const { return at_->Content(); }
  E* operator->() const { return &at_->Content(); }
  Walker& operator++() {
    if (version_ != map_->version_) ContainerErrors::ChangedDuringWalk();
    if (++at_ == run_end_) NextRun();
    return *this;
  }
  Walker operator++(int) {
    Walker before = *this;
    ++*this;
    return before;
  }
  bool operator==(const Walker& other) const { return at_ == other.at_; }

 private:
  // Without free slots all entries are one run, and a step is one addition; with them every entry is a run of its own.
  void NextRun() {
    while (at_ != map_->end_ && at_->IsFree()) ++at_;
    if (at_ == map_->end_) {
      at_ = nullptr;
    } else {
      run_end_ = at_ + 1;
    }
  }

  const HashMap* map_ = nullptr;
  Slot* at_ = nullptr;  // null at the end
  const Slot* run_end_ = nullptr;
  std::uint32_t version_ = 0;
};

template <class K, class V, class Comparer>
template <class Step, auto Member>
struct HashMap<K, V, Comparer>::View {
  struct Iterator {
    using iterator_category = std::forward_iterator_tag;
    using reference = decltype(((*std::declval<Step>()).*Member));
    using value_type = std::remove_cvref_t<reference>;
    using difference_type = std::ptrdiff_t;
    using pointer = std::remove_reference_t<reference>*;

    Step step;

    reference operator*() const { return (*step).*Member; }
    Iterator& operator++() {
      ++step;
      return *this;
    }
    Iterator operator++(int) { return {step++}; }
    bool operator==(const Iterator&) const = default;
  };

  Step first;
  Step last;

  Iterator begin() const { return {first}; }
  Iterator end() const { return {last}; }
};

template <class K, class V, class Comparer>
inline auto HashMap<K, V, Comparer>::NextSlot() -> Slot& {
  if (HasGaps()) return slots_[free_head_];
  if (count_ == capacity_) Grow(capacity_ < 2 ? 4 : capacity_ * 2);
  return *end_;
}

template <class K, class V, class Comparer>
inline void HashMap<K, V, Comparer>::Link(Slot& slot, std::uint32_t hash) {
  std::int32_t at = count_++;
  if (HasGaps()) {
    at = std::exchange(free_head_, FreeLink(slot.next));
  } else {
    ++end_;
  }
  slot.hash = hash;
  slot.next = std::exchange(Bucket(hash), at);
  ++version_;
}

template <class K, class V, class Comparer>
void HashMap<K, V, Comparer>::Insert(K&& key, V&& value, std::uint32_t hash) {
  Slot& slot = NextSlot();
  ::new (static_cast<void*>(slot.room)) Entry{std::move(key), std::move(value)};
  Link(slot, hash);
}

template <class K, class V, class Comparer>
template <class Fill>
inline void HashMap<K, V, Comparer>::PutFilled(Fill&& fill) {
  Slot& slot = NextSlot();
  Entry& entry = *::new (static_cast<void*>(slot.room)) Entry{K(), V()};
  try {
    fill(entry.Key, entry.Value);
    const std::uint32_t hash = HashOf(entry.Key);
    Slot* present = FindSlot(entry.Key, hash);
    if (!present) return Link(slot, hash);
    present->Content().Value = std::move(entry.Value);
  } catch (...) {
    entry.~Entry();
    throw;
  }
  entry.~Entry();
}

template <class K, class V, class Comparer>
bool HashMap<K, V, Comparer>::TryRemove(Lookup key, V& value) {
  Slot* found = FindSlot(key);
  if (!found) {
    value = V();
    return false;
  }
  const std::int32_t at = static_cast<std::int32_t>(found - slots_);
  std::int32_t* link = &Bucket(found->hash);
  while (*link != at) link = &slots_[*link].next;
  *link = found->next;
  // The entry leaves the slot before anything of it is destroyed: a destructor may use the map.
  Entry removed = std::move(found->Content());
  found->Content().~Entry();
  found->next = FreeLink(free_head_);
  free_head_ = at;
  --count_;
  ++version_;
  value = std::move(removed.Value);
  return true;
}

template <class K, class V, class Comparer>
void HashMap<K, V, Comparer>::Clear() {
  if (end_ == slots_) return;
  HashMap old(comparer_);
  Swap(old);  // the map is empty before anything is destroyed: a destructor may use it
  old.DestroyEntries();
  old.end_ = old.slots_;
  old.count_ = 0;
  old.free_head_ = kEnd;
  old.ClearBuckets();
  if (!slots_) Swap(old);
}

template <class K, class V, class Comparer>
void HashMap<K, V, Comparer>::Grow(std::int32_t capacity) {
  const std::uint32_t buckets = std::bit_ceil(static_cast<std::uint32_t>(capacity < 4 ? 4 : capacity));
  const std::size_t bytes = sizeof(Slot) * static_cast<std::size_t>(capacity) + sizeof(std::int32_t) * buckets;
  Slot* old = slots_;
  static_assert(alignof(Slot) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
  slots_ = static_cast<Slot*>(::operator new(bytes));
  ++version_;  // a walk would go on in the old slots
  capacity_ = capacity;
  shift_ = 32 - std::countr_zero(buckets);
  ClearBuckets();
  const std::int32_t used = static_cast<std::int32_t>(end_ - old);
  end_ = slots_ + used;
  for (std::int32_t at = 0; at < used; ++at) {
    Slot& from = old[at];
    Slot& to = slots_[at];
    to.next = from.next;
    if (from.IsFree()) continue;
    to.hash = from.hash;
    ::new (static_cast<void*>(to.room)) Entry(std::move(from.Content()));
    from.Content().~Entry();
    to.next = std::exchange(Bucket(to.hash), at);
  }
  if (old) ::operator delete(old);
}

template <class K, class V, class Comparer>
void HashMap<K, V, Comparer>::Release() noexcept {
  if (!slots_) return;
  DestroyEntries();
  ::operator delete(slots_);
}

template <class K, class V, class Comparer>
void HashMap<K, V, Comparer>::Swap(HashMap& other) noexcept {
  std::swap(slots_, other.slots_);
  std::swap(capacity_, other.capacity_);
  std::swap(end_, other.end_);
  std::swap(free_head_, other.free_head_);
  std::swap(count_, other.count_);
  std::swap(shift_, other.shift_);
  std::swap(comparer_, other.comparer_);
  ++version_;
  ++other.version_;
}

}  // namespace QuarnCore
