/*
 * Times building, reading and walking the framework's hash map against std::unordered_map on the
 * same keys. MakeKeys draws keys from a fixed seed, MakeMap stores them, and each benchmark
 * template then runs its loop through the Store and Read overloads, so its body is the same for
 * both maps. COMPARE registers each operation for both maps at both sizes. Setup stays outside the
 * timed loops, except in Fill, where building the map is what is measured.
 */
#include "core/collections/hash_map.h"

#include <benchmark/benchmark.h>

#include <cstdint>
#include <random>
#include <string>
#include <unordered_map>
#include <vector>

// The framework map beside std::unordered_map, with 8 and with 10,000 entries.
namespace QuarnCore {
namespace {

// The number itself for an integer key, and a text for a string key: 42 becomes "item.42". The
// branch is chosen at compile time, since the cast in the other one would not compile for a
// string.
template <class K>
K MakeKey(std::uint32_t number) {
  if constexpr (std::is_same_v<K, std::string>) {
    return "item." + std::to_string(number);
  } else {
    return static_cast<K>(number);
  }
}

// Ids in no order, as a server hands them out.
template <class K>
std::vector<K> MakeKeys(std::int64_t count) {
  // The fixed seed gives both maps the same keys in every run. The mask keeps numbers below
  // 0x1000000, a bound that LookUpAbsent relies on. Numbers may repeat, so a map can end up with
  // slightly fewer entries than there are keys.
  std::mt19937 random(1);
  std::vector<K> keys;
  for (std::int64_t i = 0; i < count; ++i) keys.push_back(MakeKey<K>(random() & 0xFFFFFF));
  return keys;
}

template <class K>
void Store(HashMap<K, std::int64_t>& map, const K& key, std::int64_t value) {
  map.Put(key, value);
}
template <class K>
void Store(std::unordered_map<K, std::int64_t>& map, const K& key, std::int64_t value) {
  map[key] = value;
}
// An absent key reads as 0 in both overloads, so a miss costs a search and an addition but no
// branch in the benchmark's loop.
template <class K>
std::int64_t Read(const HashMap<K, std::int64_t>& map, const K& key) {
  const std::int64_t* value = map.Find(key);
  return value ? *value : 0;
}
template <class K>
std::int64_t Read(const std::unordered_map<K, std::int64_t>& map, const K& key) {
  const auto found = map.find(key);
  return found != map.end() ? found->second : 0;
}

// Stores each key with the size the map had before it, so the first key gets 0 and the second 1.
// Nothing is reserved, so growth is part of the cost that Fill sees.
template <class Map, class K>
Map MakeMap(const std::vector<K>& keys) {
  Map map;
  for (const K& key : keys) Store(map, key, static_cast<std::int64_t>(map.size()));
  return map;
}

// Adds the size() that MakeMap calls on either map. Store and Read still accept it, because their
// HashMap parameter is deduced from the base class.
template <class K>
struct Framework : HashMap<K, std::int64_t> {
  std::int32_t size() const { return this->Count(); }
};
template <class K>
using Standard = std::unordered_map<K, std::int64_t>;

template <class Map, class K>
void LookUp(benchmark::State& state) {
  auto keys = MakeKeys<K>(state.range(0));
  const Map map = MakeMap<Map>(keys);
  // Reads in another order than the keys were stored in, so that a map that keeps neighbours in
  // memory by insertion gains nothing from it. The seed is fixed here too.
  std::shuffle(keys.begin(), keys.end(), std::mt19937(2));
  for (auto _ : state) {
    std::int64_t sum = 0;
    for (const K& key : keys) sum += Read(map, key);
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * state.range(0));
}

template <class Map, class K>
void LookUpAbsent(benchmark::State& state) {
  const Map map = MakeMap<Map>(MakeKeys<K>(state.range(0)));
  std::vector<K> keys;
  // Stored numbers end at 0xFFFFFF and these start at 0x1000000, so every search misses. The step
  // of 7 keeps them distinct.
  for (std::uint32_t i = 0; i < state.range(0); ++i) keys.push_back(MakeKey<K>(0x1000000 + i * 7));
  for (auto _ : state) {
    std::int64_t sum = 0;
    for (const K& key : keys) sum += Read(map, key);
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * state.range(0));
}

template <class Map, class K>
void Iterate(benchmark::State& state) {
  const Map map = MakeMap<Map>(MakeKeys<K>(state.range(0)));
  for (auto _ : state) {
    std::int64_t sum = 0;
    for (const auto& [key, value] : map) sum += value;
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * state.range(0));
}

template <class Map, class K>
void Fill(benchmark::State& state) {
  const auto keys = MakeKeys<K>(state.range(0));
  for (auto _ : state) {
    // The map is also destroyed within the iteration, so freeing its entries is timed along with
    // storing them.
    Map map = MakeMap<Map>(keys);
    benchmark::DoNotOptimize(map);
  }
  state.SetItemsProcessed(state.iterations() * state.range(0));
}

// The last registration has no semicolon, as the line that uses the macro supplies it.
#define COMPARE(operation, key)                                           \
  BENCHMARK_TEMPLATE(operation, Framework<key>, key)->Arg(8)->Arg(10000); \
  BENCHMARK_TEMPLATE(operation, Standard<key>, key)->Arg(8)->Arg(10000)

COMPARE(LookUp, std::int32_t);
COMPARE(LookUp, std::string);
COMPARE(LookUpAbsent, std::int32_t);
COMPARE(LookUpAbsent, std::string);
COMPARE(Iterate, std::int32_t);
COMPARE(Iterate, std::string);
COMPARE(Fill, std::int32_t);
COMPARE(Fill, std::string);

}  // namespace
}  // namespace QuarnCore
