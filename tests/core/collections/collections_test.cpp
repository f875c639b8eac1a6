#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "core/algorithms/break_predicate.h"
#include "core/algorithms/break_predicate_async.h"
#include "core/algorithms/collections_ext.h"
#include "core/algorithms/collections_util.h"
#include "core/algorithms/pooled_visits.h"
#include "core/collections/array_list.h"
#include "core/collections/fast_link_list.h"
#include "core/collections/linked_list.h"
#include "core/errors.h"

namespace QuarnCore {
namespace {

TEST(ArrayList, HoldsASequenceAndChecksPositions) {
  ArrayList<std::string> list(std::vector<const char*>{"a", "b"});
  list.AddRange(list);
  list.Insert(1, "x");
  EXPECT_EQ(list, (ArrayList<std::string>{"a", "x", "b", "a", "b"}));
  EXPECT_EQ(list.IndexOf("b"), 2);
  EXPECT_EQ(list.LastIndexOf("b"), 4);
  EXPECT_TRUE(list.Remove("b"));
  EXPECT_FALSE(list.Remove("b") && list.Remove("b"));
  list.Reverse();
  EXPECT_EQ(list, (ArrayList<std::string>{"a", "x", "a"}));

  EXPECT_THROW(list[3], ArgumentOutOfRangeError);
  EXPECT_THROW(list[-1], ArgumentOutOfRangeError);
  EXPECT_THROW(list.Insert(4, ""), ArgumentOutOfRangeError);
  EXPECT_THROW(list.RemoveRange(2, 2), ArgumentOutOfRangeError);
  EXPECT_THROW(list.AddRange(Ref<ArrayList<std::string>>()), ArgumentNullError);
  EXPECT_THROW(ArrayList<int>(-1), ArgumentOutOfRangeError);
  EXPECT_EQ(list.Count(), 3);
}

TEST(ArrayList, BooleansHaveAddresses) {
  ArrayList<bool> flags{true, false, true};
  for (bool& flag : flags) flag = !flag;
  EXPECT_EQ(flags, (ArrayList<bool>{false, true, false}));
  EXPECT_EQ(flags.end() - flags.begin(), 3);
}

struct Node : FastLinkNode {
  explicit Node(int id) : id(id) {}
  int id;
};

class FastLinkListTest : public testing::Test {
 protected:
  FastLinkListTest() {
    for (Node* node : {&a, &b, &c}) list.Add(*node);
  }
  std::string Ids() const {
    std::string ids;
    for (const Node& node : list) ids += static_cast<char>('0' + node.id);
    return ids;
  }

  Node a{1}, b{2}, c{3};
  FastLinkList<Node> list;
};

TEST_F(FastLinkListTest, ANodeIsInOneListOnly) {
  FastLinkList<Node> other;
  for (auto* each : {&list, &other}) {
    try {
      each->Add(b);
      FAIL();
    } catch (const Exception& error) {
      EXPECT_EQ(error.Message(), "Node is already in a List !");
    }
  }
  EXPECT_FALSE(other.Contains(b));
  try {
    other.Remove(b);
    FAIL();
  } catch (const Exception& error) {
    EXPECT_EQ(error.Message(), "Node is not contains in this list !");
  }
  list.Remove(b);
  EXPECT_EQ(b.Next(), nullptr);
  EXPECT_EQ(Ids(), "13");
  EXPECT_EQ(c.Prev(), &a);
  other.Add(b);
  list.Remove(a);
  list.Remove(c);
  EXPECT_TRUE(list.IsEmpty());
  EXPECT_EQ(list.Head(), nullptr);
  EXPECT_EQ(list.Last(), nullptr);
}

TEST_F(FastLinkListTest, MayChangeDuringAWalk) {
  Node d{4};
  std::string seen;
  for (Node& node : list) {
    seen += static_cast<char>('0' + node.id);
    if (node.id == 1) list.Remove(b), list.Add(d);
    if (node.id == 3) list.Remove(node);
  }
  EXPECT_EQ(seen, "13") << "removing the current node ends the walk";
  EXPECT_EQ(Ids(), "14");
  {
    Node passing{5};
    list.Add(passing);
  }
  EXPECT_EQ(Ids(), "14");

  auto walk = list.GetEnumerator();
  while (walk.MoveNext()) {
  }
  EXPECT_TRUE(walk.MoveNext());
  EXPECT_EQ(walk.Current(), &a);
  list.Clear();
  FastLinkList<Node>().Add(a);
}

struct Labelled {
  int number;
  char label;
  int CompareTo(const Labelled& other) const { return number - other.number; }
};

std::string Labels(const std::list<Labelled>& list) {
  std::string text;
  for (const auto& [number, label] : list) text += std::to_string(number) + label + " ";
  return text;
}

TEST(LinkedList, InsertsInOrder) {
  const std::list<Labelled> odd{{1, 'a'}, {3, 'a'}, {5, 'a'}, {7, 'a'}};
  const struct {
    std::list<Labelled> list;
    int value;
    const char* expected;
  } cases[] = {
      {odd, 5, "1a 3a 5n 5a 7a "},
      {odd, 1, "1n 1a 3a 5a 7a "},
      {odd, 7, "1a 3a 5a 7a 7n "},
      {{{4, 'a'}, {4, 'b'}}, 4, "4n 4a 4b "},
      {{}, 2, "2n "},
  };
  for (auto [list, value, expected] : cases) {
    auto by_node = list;
    CollectionsExt::SortedInsert(list, {value, 'n'});
    EXPECT_EQ(Labels(list), expected);
    std::list<Labelled> node{{value, 'n'}};
    CollectionsExt::SortedInsert(by_node, std::move(node), [](auto& a, auto& b) { return a.number - b.number; });
    EXPECT_EQ(Labels(by_node), expected);
    EXPECT_THROW(CollectionsExt::SortedInsert(by_node, std::list<Labelled>()), ArgumentError);
  }
}

TEST(LinkedList, SortsKeepingEqualValuesInOrder) {
  std::list<Labelled> list{{2, 'a'}, {1, 'b'}, {2, 'c'}, {1, 'd'}};
  CollectionsExt::Sort(list, [](auto& a, auto& b) { return a.number - b.number; });
  EXPECT_EQ(Labels(list), "1b 1d 2a 2c ");
}

struct Animal {
  virtual ~Animal() = default;
};
struct Cat : Animal {};

TEST(CollectionsExt, CastsElementsAndRefusesOthers) {
  const auto cat = New<Cat>();
  const ArrayList<Ref<Animal>> cats{cat, nullptr};
  EXPECT_EQ(CollectionsExt::ToGenericList<Ref<Cat>>(cats), (ArrayList<Ref<Cat>>{cat, nullptr}));
  const HashMap<int, Ref<Animal>> mixed{{1, cat}, {2, New<Animal>()}};
  HashMap<int, Ref<Cat>> map;
  EXPECT_THROW(CollectionsUtil::ConvertAddAll(map, mixed), InvalidCastError);
  EXPECT_EQ(map.Count(), 1);
}

TEST(CollectionsExt, TakesFromWhatMayBeEmpty) {
  Stack<int> stack;
  Queue<int> queue;
  int item = 9;
  EXPECT_FALSE(CollectionsExt::SynchronizedTryTake(stack, item));
  EXPECT_EQ(item, 0);
  for (const int each : {1, 2}) stack.Push(each), queue.Enqueue(each);
  EXPECT_TRUE(CollectionsExt::TryPeek(stack, item));
  EXPECT_EQ(item, 2);
  EXPECT_TRUE(CollectionsExt::SynchronizedTryDequeue(queue, item));
  EXPECT_EQ(item, 1);
  EXPECT_EQ(CollectionsExt::First(stack), 2);

  EXPECT_TRUE(CollectionsExt::IsNullOrEmpty(Ref<ArrayList<int>>()));
  EXPECT_TRUE(CollectionsExt::IsNullOrEmpty(New<ArrayList<int>>()));
  EXPECT_EQ(CollectionsExt::First(HashMap<int, int>().Values()), 0);
}

TEST(CollectionsExt, TheConcurrentMapKeepsTheFirstValue) {
  ConcurrentHashMap<int, int> map;
  int value = 0;
  EXPECT_FALSE(CollectionsExt::TryGetOrCreate(map, 1, value, [&](int key) {
    map.TryAdd(key, 5);
    return 6;
  }));
  EXPECT_EQ(value, 5);
  EXPECT_TRUE(CollectionsExt::TryGetOrCreate(map, 1, value, [](int) { return 7; }));
}

TEST(CollectionsUtil, MakesAMissingValueOnce) {
  HashMap<std::string, Ref<ArrayList<int>>> map;
  const auto made = CollectionsUtil::GetOrNew(map, "a");
  ASSERT_NE(made, nullptr);
  EXPECT_EQ(CollectionsUtil::GetOrNew(map, "a"), made);
}

TEST(CollectionsUtil, RunsThenClears) {
  ArrayList<int> list{1, 2, 3};
  int sum = 0;
  EXPECT_THROW(CollectionsUtil::RunAndClear(list, [](int i) { i == 2 ? throw IOError("no") : void(); }), IOError);
  EXPECT_THROW(CollectionsUtil::RunAndClear(list, [&](int i) { list.Add(i); }), InvalidOperationError);
  CollectionsUtil::RunAndClear(list, [&](int i) { sum = sum * 10 + i; });
  EXPECT_EQ(sum, 1231);
  EXPECT_EQ(list.Count(), 0);
}

TEST(CollectionsUtil, OrdersByTheKeysOwnOrderOrAnother) {
  const HashMap<std::string, int> map{{"b", 1}, {"A", 2}, {"_", 3}};
  std::string order;
  for (const auto& [key, value] : CollectionsUtil::ToSorted(map)) order += key;
  for (const auto& [key, value] : CollectionsUtil::ToSorted(map, [](auto&a, auto&b) { return a[0] - b[0]; })) {
    order += key;
  }
  EXPECT_EQ(order, "_AbA_b");
}

TEST(PooledVisits, VisitWhatWasThereAtTheStart) {
  ArrayList<int> list{1, 2, 3};
  int seen = 0;
  CollectionsExt::WritableForEach(list, [&](int item) {
    seen = seen * 10 + item;
    list.Remove(item);
    list.Add(item + 10);
  });
  EXPECT_EQ(seen, 123);
  EXPECT_EQ(CollectionsExt::WritableForEach(list, [](int item) { return item > 11; }), 12);
  EXPECT_EQ(CollectionsExt::WritableForEach(list, [](int) { return false; }), 0);

  HashMap<int, int> map{{1, 1}, {2, 2}};
  CollectionsExt::WritableForEachDictionary(map, [&](auto& entry) { map.Remove(entry.Key); });
  EXPECT_EQ(map.Count(), 0);
  PseudoRandom random(1);
  EXPECT_EQ(CUtils::GetRandomInArray(random, map.Keys()), 0);
  map.Put(5, 1);
  EXPECT_EQ(CUtils::GetRandomInArray(random, map.Keys()), 5);
}

bool IsThree(int value, int&) {
  return value == 3;
}

TEST(BreakPredicate, TakesAnyCallable) {
  int calls = 0;
  const auto equal = [&](int a, int b) { return ++calls, a == b; };
  const BreakPredicate<int, int> counting = equal;
  EXPECT_TRUE(counting(2, 2));
  EXPECT_EQ(calls, 1);
  int out = 0;
  const TryGetPredicate<int, int> function = IsThree;
  EXPECT_TRUE(function(3, out));
  EXPECT_THROW(BreakPredicate<int>(std::function<bool(int)>()), NullReferenceError);
  const BreakPredicateAsync<int> later = [](int value) { return std::async([=] { return value == 3; }); };
  EXPECT_TRUE(later(3).get());
}

}  // namespace
}  // namespace QuarnCore
