/*
 * Covers two containers: List2D, a grid whose visible size and capacity differ on both axes, and
 * ListDictionary, a map that keeps the order of adding.
 */
#include "core/collections/list_2d.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

#include "core/collections/list_dictionary.h"

namespace QuarnCore {
namespace {

TEST(List2DTest, GrowsOnlyTheAxisThatRanOut) {
  List2D<int> grid;
  grid.Add(9, 2, 7);
  EXPECT_EQ(grid.XCapacity(), 10);
  grid.AppendX();
  EXPECT_EQ(std::pair(grid.XCapacity(), grid.YCapacity()), std::pair(16, 10));
  grid.TrimExcess();
  EXPECT_EQ(std::pair(grid.XCapacity(), grid.YCapacity()), std::pair(11, 3));
  EXPECT_EQ(grid.ToArray()(9, 2), 7);

  int visits = 0;
  EXPECT_TRUE(grid.ForEach([&](int x, int, int) { return ++visits, x == 1; }));
  // The callback returning true stops the walk. With y running fastest, three cells of x=0 come
  // first and the fourth visit is x=1.
  EXPECT_EQ(visits, 4);
}

TEST(List2DTest, ShowsHiddenCellsAgainUnlessItReallocates) {
  List2D<int> grid(2);
  grid.Add(1, 1, 7);
  grid.SetSize(1, 1);
  int value = 1;
  EXPECT_TRUE(!grid.TryGet(1, 1, value) && value == 0);
  grid.AppendSquare();
  EXPECT_EQ(grid.Get(1, 1), 7);
  grid.SetSize(1, 1);
  // Size 3 exceeds the capacity of 2, so the cells move and the hidden 7 is not taken along.
  // AppendSquare above stayed within it.
  grid.SetSize(3, 3);
  EXPECT_EQ(grid.Get(1, 1), 0);
  try {
    List2D<int>().Add(-1, 0, 5);
    FAIL();
  } catch (const ArgumentOutOfRangeError& error) {
    EXPECT_EQ(error.Message(), "x=-1 y=0 xcount=0 ycount=1");
  }
}

TEST(ListDictionaryTest, KeepsTheOrderOfAdding) {
  ListDictionary<std::string, int> map;
  for (const char* key : {"c", "a", "b"}) map.Add(key, map.Count());
  map.Put("c", 5);
  // The key alone decides: the stored value is 1, not 99.
  EXPECT_TRUE(map.Remove(decltype(map)::Entry{"a", 99}));
  int value = 0;
  EXPECT_FALSE(map.TryGetOrCreate("a", value, [](const std::string&) { return 8; }));
  EXPECT_THROW(map.PutAll(HashMap<std::string, int>{{"d", 9}, {"b", 0}, {"e", 0}}), DuplicateKeyError);
  EXPECT_EQ(map.Values(), (ArrayList<int>{5, 2, 8, 9}));

  std::string keys;
  for (const auto& entry : map) {
    // The walk still gives all four keys after the map is emptied.
    keys += entry.Key;
    map.Clear();
  }
  EXPECT_EQ(keys, "cbad");
}

}  // namespace
}  // namespace QuarnCore
