/*
 * Tests StableSort and the two containers that keep values in sorted order. A sorted read of
 * ValueSortedMap sorts if something changed since the last one and otherwise reuses the result,
 * which the fixture makes visible by counting comparisons. The fixture can also make comparisons
 * fail, to show that a failed sort stays pending. ValueSortedCollection holds bare values,
 * duplicates included, and stops a walk once it has been changed.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <string>
#include <vector>

#include "core/algorithms/pooled_visits.h"
#include "core/algorithms/sort.h"
#include "core/collections/value_sorted_collection.h"
#include "core/collections/value_sorted_map.h"
#include "core/errors.h"

namespace QuarnCore {
namespace {

int Difference(int a, int b) {
  return a - b;
}

TEST(StableSort, KeepsTheOrderOfEqualElements) {
  std::mt19937 random(3);
  std::vector<std::pair<int, int>> items;
  for (int i = 0; i < 1000; ++i) items.emplace_back(random() % 50, i);
  auto expected = items;
  std::sort(expected.begin(), expected.end());
  // Only first is compared, while second holds the position at which a pair was added. A stable
  // sort must therefore give the same result as the full pair sort above.
  StableSort(items, [](const auto& a, const auto& b) { return a.first - b.first; });
  EXPECT_EQ(items, expected);
}

TEST(StableSort, LosesNothingToComparisonsThatMakeNoSense) {
  std::mt19937 random(4);
  std::vector<double> items;
  for (int i = 0; i < 500; ++i) items.push_back(i % 3 == 0 ? std::nan("") : i % 7);
  const auto count_of = [&](double value) { return std::count(items.begin(), items.end(), value); };
  const auto sixes = count_of(6);
  StableSort(items, [](double a, double b) { return a - b; });
  EXPECT_EQ(count_of(6), sixes);

  std::vector<int> numbers{INT32_MAX, -5, INT32_MIN, 7, 0, INT32_MAX, INT32_MIN, 3, 2, 1};
  auto kept = numbers;
  StableSort(numbers, Difference);
  StableSort(numbers, [&](int, int) { return static_cast<int>(random()); });
  EXPECT_TRUE(std::is_permutation(numbers.begin(), numbers.end(), kept.begin()));

  int calls = 0;
  kept = numbers;
  // The sixth comparison throws in the middle of sorting, and the list must still be exactly as it
  // was before the call.
  EXPECT_THROW(StableSort(numbers, [&](int a, int b) { return ++calls > 5 ? throw IOError("no") : a - b; }), IOError);
  EXPECT_EQ(numbers, kept);
}

class ValueSortedMapTest : public testing::Test {
 protected:
  ValueSortedMapTest() {
    map.Put("a", 5);
    map.Put("b", 1);
    map.Put("c", 3);
  }

  int compared = 0;
  bool failing = false;
  ValueSortedMap<std::string, int> map{[this](int a, int b) {
    ++compared;
    return failing ? throw IOError("compare") : a - b;
  }};
};

TEST_F(ValueSortedMapTest, ReadsInOrderAndSortsOnce) {
  EXPECT_EQ(map.ToSortedArray(), (Array<int>{1, 3, 5}));
  const int once = compared;
  EXPECT_GT(once, 0);
  EXPECT_EQ(map.First(), 1);
  EXPECT_EQ(map.Last(), 5);
  // Removing an absent key this way leaves the sorted state valid, so the reads that follow cost
  // no comparison.
  EXPECT_FALSE(map.Remove("x"));
  std::vector<int> reversed;
  map.ForEachSortedReverse([&](int value) { reversed.push_back(value); });
  EXPECT_EQ(reversed, (std::vector<int>{5, 3, 1}));
  EXPECT_EQ(compared, once);

  // RemoveByKey marks the values as unsorted even when the key is absent, unlike Remove above, so
  // the next First compares again.
  map.RemoveByKey("x");
  map.First();
  EXPECT_GT(compared, once);
}

TEST_F(ValueSortedMapTest, TheViewFollowsAtTheNextSortedRead) {
  // The reference stays tied to the map's own list. Put does not touch that list, so it shows the
  // old values until Last sorts again.
  const ArrayList<int>& view = map.GetSortedList();
  map.Put("b", 9);
  EXPECT_EQ(view, (ArrayList<int>{1, 3, 5}));
  EXPECT_EQ(map.Last(), 9);
  EXPECT_EQ(view, (ArrayList<int>{3, 5, 9}));
  // Keys keep the order of adding: by value c, with 3, would come first.
  EXPECT_EQ(*map.Keys().begin(), "a");

  std::vector<int> seen;
  map.ForEachSorted([&](int value) {
    seen.push_back(value);
    // Adding during the walk is allowed. The walk still gives just the three values it began with,
    // and the new entries bring the count to 6.
    map.Put("new" + std::to_string(value), 0);
  });
  EXPECT_EQ(seen, (std::vector<int>{3, 5, 9}));
  EXPECT_EQ(map.Count(), 6);
}

TEST_F(ValueSortedMapTest, AFailedComparisonIsTriedAgain) {
  failing = true;
  EXPECT_THROW(map.First(), IOError);
  EXPECT_THROW(map.First(), IOError);
  failing = false;
  EXPECT_EQ(map.First(), 1);
  // The two failed attempts neither lost a value nor added one twice.
  EXPECT_EQ(map.GetSortedList().Count(), 3);
}

TEST_F(ValueSortedMapTest, EmptyGivesDefaults) {
  map.Clear();
  int value = 7;
  EXPECT_FALSE(map.TryGetFirst(value));
  EXPECT_EQ(value, 0);
  EXPECT_EQ(map.Last(), 0);
  ArrayList<int> tied;
  EXPECT_FALSE(CollectionsUtil::TryGetFirstList(map, tied));
  EXPECT_EQ(tied.Count(), 0);
}

TEST_F(ValueSortedMapTest, FindsTheValuesTiedAtEitherEnd) {
  // Words are compared by their first letter, so a1 and a2 are tied for first, while c1 has no
  // rival for last and must be the random pick.
  ValueSortedMap<int, std::string> words([](const auto& a, const auto& b) { return Difference(a[0], b[0]); });
  words.Put(1, "a1");
  words.Put(2, "c1");
  words.Put(3, "a2");
  words.Put(4, "b");
  ArrayList<std::string> first{"kept"};
  EXPECT_TRUE(CollectionsUtil::TryGetFirstList(words, first));
  // Found values are appended, so what the list held before stays in front.
  EXPECT_EQ(first, (ArrayList<std::string>{"kept", "a1", "a2"}));

  PseudoRandom random(1);
  std::string value;
  EXPECT_TRUE(CollectionsUtil::TryGetRandomLast(words, random, value));
  EXPECT_EQ(value, "c1");
  EXPECT_TRUE(CollectionsUtil::TryGetRandomFirst(words, random, value));
  EXPECT_EQ(value[0], 'a');
}

TEST(ValueSortedCollection, EnumeratesInOrderAndNoticesChanges) {
  ValueSortedCollection<int> bag(Difference);
  for (const int value : {4, 2, 9, 2}) bag.Add(value);
  std::vector<int> seen;
  for (const int value : bag) seen.push_back(value);
  EXPECT_EQ(seen, (std::vector<int>{2, 2, 4, 9}));

  EXPECT_FALSE(bag.Remove(100));
  EXPECT_TRUE(bag.Remove(2));
  const auto add_while_walking = [&] {
    for (const int value : bag) bag.Add(value);
  };
  EXPECT_THROW(add_while_walking(), InvalidOperationError);
  // One of the two 2s was removed, which leaves three values. The walk adds one and fails at its
  // next step, so the count is 4.
  EXPECT_EQ(bag.Count(), 4);
}

}  // namespace
}  // namespace QuarnCore
