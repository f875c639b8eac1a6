#include "core/arrays/array_utils.h"

#include <gtest/gtest.h>

#include <cmath>
#include <string>
#include <vector>

#include "core/arrays/array_utils_2d.h"
#include "core/arrays/array_utils_search.h"
#include "core/arrays/array_utils_sync.h"
#include "core/collections/queue.h"
#include "core/errors.h"

namespace QuarnCore {
namespace {

using Ints = ArrayList<int>;

struct Shape {
  virtual ~Shape() = default;
  virtual Ref<Shape> Clone() const { return New<Shape>(*this); }
};
struct Circle : Shape {
  explicit Circle(int radius) : radius(radius) {}
  Ref<Shape> Clone() const override { return New<Circle>(*this); }
  int radius;
};
struct Faker : Circle {
  using Circle::Circle;
  Ref<Shape> Clone() const override { return New<Shape>(); }
};

TEST(ArrayUtils, AddsRanges) {
  Ints list;
  const Ints five{1, 2, 3, 4, 5};
  EXPECT_EQ(CUtils::AddRange(list, five, 3, 5), 2);
  EXPECT_EQ(CUtils::AddRange(list, five, 0, -1), -1);
  CUtils::AddRange(list, New<Ints>(Ints{7}));
  CUtils::AddRange(list, list);
  EXPECT_EQ(list, (Ints{4, 5, 7, 4, 5, 7}));
  EXPECT_THROW(CUtils::AddRange(list, Ref<Ints>()), NullReferenceError);

  const auto circle = New<Circle>(1);
  ArrayList<Ref<Circle>> circles;
  CUtils::AddRange(circles, ArrayList<Ref<Shape>>{circle, nullptr});
  CUtils::AddRangeNotNull(circles, Array<Ref<Circle>>{nullptr, circle});
  CUtils::AddRangeNotNull(circles, Ref<ArrayList<Ref<Circle>>>());
  EXPECT_EQ(circles, (ArrayList<Ref<Circle>>{circle, nullptr, circle}));
  EXPECT_THROW(CUtils::AddRange(circles, ArrayList<Ref<Shape>>{New<Shape>()}), InvalidCastError);
  EXPECT_EQ(CUtils::ArrayExcludeNull(circles).Length(), 2);

  Queue<int> queue;
  CUtils::ArrayCopy(five, queue);
  EXPECT_EQ(queue.Dequeue(), 1);
}

TEST(ArrayUtils, MakesArrays) {
  const auto array = New<Array<int>>(Array<int>{1, 2});
  EXPECT_EQ(CUtils::ToArray(array), array);
  EXPECT_EQ(*CUtils::ToArray(Ints{1, 2}), *array);
  EXPECT_EQ(CUtils::ArrayLink(*array, {3}), (Array<int>{1, 2, 3}));
  EXPECT_EQ(CUtils::GetRange(Ints{1, 2, 3, 4}, 1, 2), (Array<int>{2, 3}));
  EXPECT_THROW(CUtils::GetRange(Ints{1, 2, 3, 4}, 3, 2), ArgumentOutOfRangeError);

  const auto text = [](int value) { return std::to_string(value); };
  EXPECT_EQ(CUtils::ConvertAll(*array, text), (Array<std::string>{"1", "2"}));
  EXPECT_EQ(CUtils::ConvertTo(Ints{1, 2}, text), (Array<std::string>{"1", "2"}));
  EXPECT_EQ(CUtils::ConvertTo(std::vector<int>{1, 2}, text), (ArrayList<std::string>{"1", "2"}));
}

TEST(ArrayUtils, ClonesElementsAndSharesKeys) {
  const Ref<Shape> key = New<Shape>();
  const auto circle = New<Circle>(5);
  const auto map = New<HashMap<Ref<Shape>, Ref<Circle>>>(
      std::initializer_list<HashMap<Ref<Shape>, Ref<Circle>>::Entry>{{key, circle}, {circle, nullptr}});
  const auto clone = CUtils::CloneMap(map);
  ASSERT_TRUE(clone->ContainsKey(key));
  EXPECT_NE(clone->Get(key), circle);
  EXPECT_EQ(clone->Get(key)->radius, 5);
  EXPECT_EQ(clone->Get(circle), nullptr);

  EXPECT_EQ(CUtils::CloneList(Ref<Ints>()), nullptr);
  EXPECT_EQ(*CUtils::CloneArray(New<Array<std::string>>(Array<std::string>{"a"})), (Array<std::string>{"a"}));
  EXPECT_THROW(CUtils::CloneList(New<ArrayList<Ref<Circle>>>(ArrayList<Ref<Circle>>{New<Faker>(1)})), InvalidCastError);
}

TEST(ArrayUtils, RemovesAndResizes) {
  Ints list{0, 1, 2};
  CUtils::SetListLength(list, 5, [](int index) { return index * 10; });
  EXPECT_EQ(list, (Ints{0, 1, 2, 30, 40}));
  CUtils::SetListSize(list, 2);
  EXPECT_EQ(list, (Ints{0, 1}));

  std::string asked;
  list = {1, 2, 3, 4, 5, 6};
  CUtils::RemoveAll(list, [&](int value) {
    asked += std::to_string(value);
    return value % 2 == 0;
  });
  EXPECT_EQ(asked, "654321");
  EXPECT_EQ(list, (Ints{1, 3, 5}));
  EXPECT_EQ(CUtils::RemoveAll(list, Array<int>{3, 9}), (Ints{1, 5}));
  std::list<int> linked{1, 2, 3};
  CUtils::RemoveAll(linked, [](int value) { return value != 2; });
  EXPECT_EQ(linked, (std::list<int>{2}));
}

TEST(ArrayUtils, SplitsComparesAndPicks) {
  const Array<int> seven{1, 2, 3, 4, 5, 6, 7};
  EXPECT_EQ(CUtils::SplitArray(seven, 3), (Array<Array<int>>{{1, 2, 3}, {4, 5, 6}, {7}}));
  EXPECT_EQ(CUtils::SplitArray(seven, 0).Length(), 0);

  const auto nan = New<Array<double>>(Array<double>{std::nan("")});
  EXPECT_TRUE(CUtils::ArraysEqual(nan, New<Array<double>>(*nan)));
  EXPECT_FALSE(CUtils::ArraysEqual(nan, {}));

  EXPECT_EQ(CUtils::GetMinOrMax(Ints{4, 5, 6}, -2), 4);
  EXPECT_EQ(CUtils::GetMinOrMax(Ints{4, 5, 6}, 9), 6);
  EXPECT_EQ(CUtils::GetMinOrMax(Ints{}, 0), 0);
}

TEST(ArrayUtils, FindsElements) {
  const auto circle = New<Circle>(1);
  const ArrayList<Ref<Shape>> shapes{nullptr, New<Shape>(), circle};
  Ref<Shape> shape = circle;
  int index = 0;
  EXPECT_TRUE(CUtils::TryFind(
      shapes, [](auto& each) { return each == nullptr; }, shape));
  EXPECT_EQ(shape, nullptr);
  EXPECT_FALSE(CUtils::TryFindIndex(
      shapes, [](auto&) { return false; }, shape, index));
  EXPECT_EQ(index, -1);
  Ref<Circle> found;
  EXPECT_TRUE(CUtils::TryFindAs(
      shapes, [](auto& each) { return each->radius == 1; }, found));
  EXPECT_EQ(found, circle);
  Array<Ref<Circle>> all;
  EXPECT_FALSE(CUtils::TryFindTypes(
      shapes, [](auto& each) { return each->radius == 2; }, all));

  const Ints list{1, 2, 1, 2};
  EXPECT_TRUE(CUtils::TryIndexOf(list, 1, index, 1));
  EXPECT_EQ(index, 2);
  EXPECT_FALSE(CUtils::TryIndexOf(list, 1, index, 1, 1));
  EXPECT_TRUE(CUtils::TryLastIndexOf(list, 2, index, 2));
  EXPECT_EQ(index, 1);
  EXPECT_THROW(CUtils::TryIndexOf(list, 1, index, 5), ArgumentOutOfRangeError);
  EXPECT_THROW(CUtils::TryLastIndexOf(list, 1, index, 4), ArgumentOutOfRangeError);
  EXPECT_FALSE(CUtils::TryLastIndexOf(Ints{}, 1, index));
}

TEST(ArrayUtils, FindsTextsByUtf16Units) {
  const std::string text = "\xF0\x9F\x98\x80/\xC3\xA9/ab/ab";  // two units, '/', one unit, '/', ...
  const struct {
    const char* sought;
    std::optional<int> start, count;
    int first, last;
  } cases[] = {
      {"/", {}, {}, 2, 7}, {"/", 4, {}, 4, 4},   {"/", 5, 2, -1, 4},       {"ab", {}, {}, 5, 8},
      {"ab", 5, 2, 5, 5},  {"ab", 6, 1, -1, -1}, {"\xC3\xA9", 3, 1, 3, 3}, {"none", {}, {}, -1, -1},
  };
  for (const auto& [sought, start, count, first, last] : cases) {
    int index = 0;
    EXPECT_EQ(CUtils::TryIndexOf(text, sought, index, start, count), first >= 0) << sought;
    EXPECT_EQ(index, first) << sought;
    EXPECT_EQ(CUtils::TryLastIndexOf(text, sought, index, start, count), last >= 0) << sought;
    EXPECT_EQ(index, last) << sought;
  }
  int index = 0;
  EXPECT_TRUE(CUtils::TryLastIndexOf("a/b/c", '/', index, 2));
  EXPECT_EQ(index, 1);
  EXPECT_FALSE(CUtils::TryLastIndexOf("", '/', index));
}

TEST(ArrayUtils, BringsOneListIntoLineWithAnother) {
  Ints list{2, 4, 2};
  CUtils::SyncToDstList(Ints{1, 2, 2, 3}, list);
  EXPECT_EQ(list, (Ints{2, 2, 1, 3}));
  ArrayList<Ref<int>> refs{nullptr};
  EXPECT_THROW(CUtils::SyncToDstList(ArrayList<Ref<int>>{nullptr}, refs), NullReferenceError);
}

TEST(GridUtils, VisitRowByRow) {
  Array2D<int> grid(2, 3);
  CUtils::InitArray2D(grid, [](int x, int y) { return x * 10 + y; });
  EXPECT_EQ(std::vector<int>(grid.begin(), grid.end()), (std::vector<int>{0, 1, 2, 10, 11, 12}));
  std::string seen;
  EXPECT_TRUE(CUtils::ForEachArray2D(grid, [&](int value, int, int y) {
    seen += std::to_string(value) + " ";
    return value == 10 && y == 0;
  }));
  EXPECT_EQ(seen, "0 1 2 10 ");
  const Ref<Array2D<int>> none;
  EXPECT_FALSE(CUtils::ForEachArray2D(none, [](int, int, int) { return true; }));

  seen.clear();
  CUtils::ForEach2D(1, 0, 5, 2, 2, 1, [&](int x, int y) { seen += std::to_string(x) + std::to_string(y) + " "; });
  EXPECT_EQ(seen, "10 11 30 31 ");
  EXPECT_THROW(CUtils::ForEach2D(0, 0, 1, 1, 1, 0, [](int, int) {}), ArgumentOutOfRangeError);

  Array2D<int> copy(2, 2);
  CUtils::ArrayCopy2D(grid, 0, 1, copy, 0, 0, 2, 2);
  EXPECT_EQ(copy(1, 1), 12);
  EXPECT_EQ(CUtils::ConvertAll(copy, [](int value) { return value + 0.5; })(0, 0), 1.5);
  EXPECT_THROW(CUtils::ArrayCopy2D(grid, 0, 2, copy, 0, 0, 2, 2), ArgumentOutOfRangeError);
}

TEST(GridUtils, SlicesIntoBlocks) {
  Array2D<int> grid(4, 4);
  std::string begins;
  int cells = 0;
  CUtils::SliceArray2D(
      grid, 2, [&](int x, int y) { begins += std::to_string(x) + std::to_string(y) + " "; },
      [&](int& cell, int, int) { cell += ++cells; }, [](int, int) {});
  EXPECT_EQ(begins, "00 02 04 20 22 24 40 42 44 ");
  EXPECT_EQ(cells, 16);
  EXPECT_EQ(grid(0, 2), 5);

  Array3D<int> cube(3, 1, 2);
  CUtils::SliceArray3D(cube, 2, [](int x, int, int) { return [x](int& cell, int, int, int z) { cell = x * 10 + z; }; });
  EXPECT_EQ(cube(2, 0, 1), 21);
  EXPECT_THROW(CUtils::SliceArray3D(cube, 0, [](int, int, int) { return [](auto&&...) {}; }), ArgumentOutOfRangeError);
}

TEST(GridUtils, TurnFlatIndicesIntoCoordinatesAndBack) {
  const Array<int> three{2, 3, 4}, five{2, 2, 2, 2, 2};
  EXPECT_EQ(CUtils::GetArrayRankIndex(three, 23), (Array<int>{1, 2, 3}));
  EXPECT_EQ(CUtils::GetArrayTotalIndex(three, Array<int>{1, 2, 3}), 23);
  EXPECT_EQ(CUtils::GetArrayRankIndex(three, 24), (Array<int>{2, 0, 0}));
  EXPECT_EQ(CUtils::GetArrayRankIndex(five, 31), (Array<int>{1, 1, 1, 1, 1}));
  for (const int outside : {32, -1}) {
    try {
      CUtils::GetArrayRankIndex(five, outside);
      FAIL();
    } catch (const Exception& error) {
      EXPECT_EQ(error.Message(), " Array Out of index " + std::to_string(outside));
    }
  }
  EXPECT_EQ(CUtils::GetArrayRanges(Array3D<int>(2, 3, 4)), three);
  EXPECT_EQ(CUtils::GetArrayTotalCount(Array3D<int>(2, 3, 4)), 24);
}

}  // namespace
}  // namespace QuarnCore
