/*
 * Pins down what a caller sees of HashMap: its answers, its order and its failures. Entries sit in
 * places, and a walk follows the places. A new key takes the place freed last, or a place at the
 * end when none is free, while a new value for a present key stays where the old one was. Order
 * turns a walk into one string, so a single comparison covers keys, values and order, and Abc
 * supplies a fresh three-entry map to change.
 */
#include "core/collections/hash_map.h"

#include <gtest/gtest.h>

#include <random>
#include <set>
#include <string>
#include <vector>

#include "core/errors.h"

namespace QuarnCore {
namespace {

std::string Order(const HashMap<std::string, int>& map) {
  std::string order;
  for (const auto& [key, value] : map) order += key + "=" + std::to_string(value) + " ";
  return order;
}

HashMap<std::string, int> Abc() {
  return {{"a", 1}, {"b", 2}, {"c", 3}};
}

TEST(HashMap, AnAbsentKeyReadsAsTheDefaultAndAddsNothing) {
  const HashMap<std::string, int> map = Abc();
  EXPECT_EQ(map.Get("b"), 2);
  EXPECT_EQ(map.Get("x"), 0);
  int value = 9;
  EXPECT_FALSE(map.TryGetValue("x", value));
  // The 9 is overwritten although the key is absent, so a caller can't keep a fallback in the
  // variable it passes.
  EXPECT_EQ(value, 0);
  EXPECT_THROW(map.At("x"), KeyNotFoundError);
  EXPECT_EQ(map.Count(), 3);
}

TEST(HashMap, SaysWhatItDidWithAKey) {
  auto map = Abc();
  EXPECT_FALSE(map.TryAdd("b", 20));
  EXPECT_EQ(map.Get("b"), 2);
  EXPECT_FALSE(map.TryAddOrUpdate("b", 20));
  EXPECT_TRUE(map.TryAddOrUpdate("d", 4));
  EXPECT_EQ(Order(map), "a=1 b=20 c=3 d=4 ");
  EXPECT_THROW(map.Add("a", 0), DuplicateKeyError);

  int value = 0;
  EXPECT_TRUE(map.TryRemove("a", value));
  EXPECT_EQ(value, 1);
  EXPECT_FALSE(map.TryRemove("a", value));
  EXPECT_EQ(value, 0);
  EXPECT_EQ(map.RemoveByKey("d"), 4);
  // The second call finds no key and gives the default 0, which can't be told from a stored 0;
  // TryRemove tells the two apart.
  EXPECT_EQ(map.RemoveByKey("d"), 0);
}

TEST(HashMap, ANewKeyTakesThePlaceFreedLast) {
  auto map = Abc();
  map.Remove("b");
  EXPECT_EQ(Order(map), "a=1 c=3 ");
  map.Put("d", 4);
  // The place of b, between a and c, was the free one, so d appears there and not at the end.
  EXPECT_EQ(Order(map), "a=1 d=4 c=3 ");

  map.Remove("c");
  // The places of c and then a are now free, with a's on top. In the original map e therefore goes
  // first, f goes to c's old place, and g, with nothing left to reuse, goes to the end.
  map.Remove("a");
  auto copy = map;
  for (auto* each : {&map, &copy}) {
    each->Put("e", 5);
    each->Put("f", 6);
    each->Put("g", 7);
  }
  EXPECT_EQ(Order(map), "e=5 d=4 f=6 g=7 ");
  EXPECT_EQ(Order(copy), "d=4 e=5 f=6 g=7 ") << "a copy has no free places";

  map.Clear();
  map.Put("z", 1);
  map.Put("y", 2);
  EXPECT_EQ(Order(map), "z=1 y=2 ");
}

TEST(HashMap, AnEntryFilledInPlaceIsAddedReplacesOrLeavesNothing) {
  HashMap<std::string, Ref<int>> map{{"a", New<int>(1)}, {"b", New<int>(2)}, {"c", New<int>(3)}};
  const auto held = New<int>(9);
  const auto put = [&](const char* name, bool fails = false) {
    // The callback writes straight into a key and a value that the map provides, so the map learns
    // the key, and whether it is already present, after the callback has run.
    map.PutFilled([&](std::string& key, Ref<int>& value) {
      key = name;
      value = held;
      if (fails) throw Exception("cut short");
    });
  };
  map.Remove("b");
  EXPECT_THROW(put("x", true), Exception);
  // The value was assigned before the throw, so a count of 1 shows that the failed entry let go of
  // its reference.
  EXPECT_EQ(held.use_count(), 1);
  // The present key a gets its value replaced, d takes the place b left, e goes to the end, and
  // the second d replaces the first. The place used to fill a duplicate must be given back, or the
  // order below would change.
  for (const char* name : {"a", "d", "e", "d"}) put(name);

  std::string order;
  for (const auto& [key, value] : map) order += key + std::to_string(*value) + " ";
  EXPECT_EQ(order, "a9 d9 c3 e9 ");
  EXPECT_EQ(map.Get("e"), held);
  map.Clear();
  EXPECT_EQ(held.use_count(), 1);
}

TEST(HashMap, CreatesOnceAndStoresAlsoNothing) {
  HashMap<int, Ref<int>> map;
  int calls = 0;
  const auto nothing = [&](int key) {
    EXPECT_EQ(key, 5);
    ++calls;
    return Ref<int>();
  };
  Ref<int> value = New<int>(1);
  // False means the value had to be created and true that it was found. The null result is stored
  // as an entry, which is why the second call does not run the function again.
  EXPECT_FALSE(map.TryGetOrCreate(5, value, nothing));
  EXPECT_EQ(value, nullptr);
  EXPECT_TRUE(map.TryGetOrCreate(5, value, nothing));
  EXPECT_EQ(calls, 1);

  EXPECT_THROW(map.TryGetOrCreate(6, value, [](int) -> Ref<int> { throw IOError("no"); }), IOError);
  EXPECT_THROW(map.TryGetOrCreate(6, value, std::function<Ref<int>(int)>()), NullReferenceError);
  // Neither the throwing function nor the empty one leaves an entry for key 6 behind.
  EXPECT_EQ(map.Count(), 1);
}

TEST(HashMap, TakesTheEntriesOfAnotherMap) {
  auto map = Abc();
  const HashMap<std::string, int> other{{"x", 7}, {"b", 8}, {"y", 9}};
  map.PutAll(other);
  EXPECT_EQ(Order(map), "a=1 b=8 c=3 x=7 y=9 ");

  map = Abc();
  EXPECT_THROW(map.AddAll(other), DuplicateKeyError);
  // AddAll is not all or nothing: x went in before b was found to be a duplicate, and y was not
  // reached.
  EXPECT_EQ(Order(map), "a=1 b=2 c=3 x=7 ");
  using Map = HashMap<std::string, int>;
  EXPECT_THROW(map.PutAll(Ref<Map>()), NullReferenceError);
  EXPECT_THROW(Map{Ref<Map>()}, NullReferenceError);
  EXPECT_THROW(Map(-1), ArgumentOutOfRangeError);
}

TEST(HashMap, AWalkFailsAtTheNextStepAfterAChange) {
  const auto walk = [](auto change) {
    auto map = Abc();
    int steps = 0;
    try {
      for (auto at = map.begin(); at != map.end(); ++at) {
        ++steps;
        change(map);
      }
    } catch (const InvalidOperationError&) {
      return steps;
    }
    // A negative result means the walk reached its end, so 1 reads as failing after the first step
    // and -3 as three undisturbed steps.
    return -steps;
  };
  EXPECT_EQ(walk([](auto& map) { map.Put("new", 1); }), 1);
  EXPECT_EQ(walk([](auto& map) { map.Remove("c"); }), 1);
  EXPECT_EQ(walk([](auto& map) { map.Clear(); }), 1);
  EXPECT_EQ(walk([](auto& map) { map = Abc(); }), 1);
  // Growing changes no entry, yet it ends a walk just as adding or removing does.
  EXPECT_EQ(walk([](auto& map) { map.EnsureCapacity(100); }), 1);
  EXPECT_EQ(walk([](auto& map) { map.Put("c", 1); }), -3) << "replacing a value changes no place";
}

TEST(HashMap, ComparesKeysByWhatTheyAre) {
  struct Cell {
    int x, y;
    std::size_t Hash() const { return x * 31 + y; }
    bool operator==(const Cell&) const = default;
  };
  HashMap<Cell, int> cells{{{1, 2}, 12}};
  EXPECT_EQ(cells.Get({1, 2}), 12);
  // A reference to a type with its own Hash and equality is compared by the object it points to,
  // so a second, equal Cell finds the entry. Ref<int> below is compared by identity, and another 5
  // is a different key.
  HashMap<Ref<Cell>, int> by_value{{New<Cell>(Cell{1, 2}), 12}};
  EXPECT_EQ(by_value.Get(New<Cell>(Cell{1, 2})), 12);

  const auto five = New<int>(5);
  HashMap<Ref<int>, int> by_identity{{five, 1}};
  EXPECT_TRUE(by_identity.ContainsKey(five));
  EXPECT_FALSE(by_identity.ContainsKey(New<int>(5)));

  HashMap<Text, int> texts{{"", 1}, {"a", 2}};
  EXPECT_EQ(texts.Get(""), 1);
  EXPECT_EQ(texts.Get(Text("a")), 2);
  EXPECT_THROW(texts.Get(std::nullopt), ArgumentNullError);
  EXPECT_THROW(by_identity.Put(nullptr, 1), ArgumentNullError);

  // Hash and Equals must agree, so both look at the first letter alone: "beta" then finds the
  // entry of "b". Since front() is used, keys must not be empty.
  struct FirstLetter : KeyComparer<std::string> {
    static std::size_t Hash(Lookup key) { return key.front(); }
    static bool Equals(const std::string& a, Lookup b) { return a.front() == b.front(); }
  };
  HashMap<std::string, int, FirstLetter> letters(Abc(), FirstLetter());
  EXPECT_EQ(letters.Get("beta"), 2);
}

// A destructor that uses the map it is removed from must find it whole.
TEST(HashMap, ValuesMayUseTheMapWhileTheyEnd) {
  struct Guest {
    HashMap<int, Ref<Guest>>* map = nullptr;
    ~Guest() {
      if (map) map->Put(map->Count() + 100, nullptr);
    }
  };
  HashMap<int, Ref<Guest>> map;
  for (int i = 0; i < 5; ++i) map.Put(i, New<Guest>(Guest{}));
  // The map pointer is set after all guests are in, so the temporary guests destroyed while
  // filling leave the map alone.
  for (auto& [key, guest] : map) guest->map = &map;
  map.Remove(1);
  // Removal brings the count to 4, then the guest's destructor adds key 104 and makes it 5.
  EXPECT_EQ(map.Count(), 5);
  map.Clear();
  // Four guests were left, and each adds an entry to the map as it ends. The map already counts as
  // empty by then, so they use the keys 100 to 103 and all four entries stay.
  EXPECT_EQ(map.Count(), 4);
}

// Against a plain model: a vector of places and a stack of the freed ones.
TEST(HashMap, KeepsItsOrderThroughManyChanges) {
  HashMap<int, int> map;
  std::vector<int> places;  // -1: free
  std::vector<std::size_t> freed;
  std::mt19937 random(7);
  for (int step = 0; step < 20000; ++step) {
    // Multiples of 1024 have ten zero low bits, so a table that chose its chain by those bits
    // alone would put all the keys into one.
    const int key = static_cast<int>(random() % 300) * 1024;
    const auto place = std::find(places.begin(), places.end(), key);
    ASSERT_EQ(map.ContainsKey(key), place != places.end());
    if (place != places.end()) {
      map.Remove(key);
      *place = -1;
      freed.push_back(place - places.begin());
    } else if (map.Put(key, step); freed.empty()) {
      places.push_back(key);
    } else {
      places[freed.back()] = key;
      freed.pop_back();
    }
  }
  std::vector<int> expected;
  std::copy_if(places.begin(), places.end(), std::back_inserter(expected), [](int key) { return key >= 0; });
  const auto keys = map.Keys();
  EXPECT_EQ(std::vector<int>(keys.begin(), keys.end()), expected);
}

// These keys all had one hash while that was a multiplication by a known number.
TEST(HashMapTest, ChosenKeysDoNotCollide) {
  constexpr uint64_t kInverse = 0xF1DE83E19937733Du;
  // Unsigned arithmetic wraps, so the two numbers are inverses modulo 2 to the 64th. Multiplying i
  // * kInverse by the second gives back i, and for i below 1000 the high bits would all be zero.
  static_assert(kInverse * 0x9E3779B97F4A7C15u == 1);
  std::set<uint32_t> chains;
  for (uint64_t i = 0; i < 1000; ++i) chains.insert(SpreadHash(i * kInverse) >> 22);
  EXPECT_GT(chains.size(), 100u);
}

}  // namespace
}  // namespace QuarnCore
