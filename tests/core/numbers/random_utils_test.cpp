#include "core/numbers/random_utils.h"

#include <gtest/gtest.h>

#include <string>

#include "core/collections/array_list.h"
#include "core/errors.h"

namespace QuarnCore::CUtils {
namespace {

// Gives the written numbers and keeps the limits it was asked for.
class Script final : public IRandom {
 public:
  explicit Script(std::vector<double> numbers) : numbers_(std::move(numbers)) {}

  int32_t Next(int32_t n) override {
    limits.push_back(n);
    return static_cast<int32_t>(NextDouble());
  }
  int32_t Next(int32_t lo, int32_t hi) override { return lo + Next(hi - lo); }
  double NextDouble() override { return numbers_.at(drawn_++); }

  size_t Left() const { return numbers_.size() - drawn_; }
  std::vector<int32_t> limits;

 private:
  std::vector<double> numbers_;
  size_t drawn_ = 0;
};

TEST(RandomUtils, ChancesDrawOneDouble) {
  Script script({0, 0.249, 0.25, 0.999999, 0.5, 0.999999999});
  EXPECT_FALSE(RandomPercent(script, 0));
  EXPECT_TRUE(RandomPercent(script, 25));
  EXPECT_FALSE(RandomPercent(script, 25));
  EXPECT_TRUE(RandomPercent(script, 100));
  EXPECT_EQ(RandomFactor(script, 10, 0), 10);
  EXPECT_FLOAT_EQ(RandomFactor(script, 10, 0.2f), 12);
  EXPECT_EQ(NextFloat(script), 1.0f);
  EXPECT_EQ(script.Left(), 0u);
}

TEST(RandomUtils, PicksByWeight) {
  auto letters = New<Array<std::string>>(Array<std::string>{"a", "b", "c"});
  auto weights = [](std::initializer_list<int32_t> values) { return New<Array<int32_t>>(Array<int32_t>(values)); };

  Script script({0, 2, 3});
  EXPECT_EQ(*GetRandomInList(letters, 3, weights({0, 3, 1}), &script), (Array<std::string>{"b", "b", "c"}));
  EXPECT_EQ(script.limits, (std::vector<int32_t>{4, 4, 4}));

  // Nothing to weigh by: all alike.
  for (const auto& none : {weights({0, 0, 0}), weights({5, 5}), Ref<Array<int32_t>>()}) {
    Script even({2});
    EXPECT_EQ(GetRandomInList(letters, none, &even), "c");
    EXPECT_EQ(even.limits, std::vector<int32_t>{3});
  }
  Script large({0x7ffffffe});
  EXPECT_EQ(GetRandomInList(letters, weights({0x7fffffff, 0x7fffffff, 1}), &large), "a");

  EXPECT_EQ(GetRandomInList(New<Array<int>>(), 2, nullptr, nullptr), nullptr);
  EXPECT_EQ(GetRandomInList(letters, 0, nullptr, nullptr)->Length(), 0);
  EXPECT_THROW(GetRandomInList(letters, -1, nullptr, nullptr), Exception);
}

TEST(RandomUtils, ShuffleSwapsFromTheLast) {
  ArrayList<int> list{1, 2, 3};
  Script script({0, 0, 2});
  RandomList(script, list);  // 3 2 1, 2 3 1, 1 3 2
  EXPECT_EQ(list, (ArrayList<int>{1, 3, 2}));
  EXPECT_EQ(script.limits, (std::vector<int32_t>{3, 3, 3}));

  std::vector<int> single{7};
  Script one({0});
  RandomArray(one, single);
  EXPECT_EQ(one.Left(), 0u);

  EXPECT_EQ(GetRandomInArray(one, ArrayList<std::string>()), "");
}

}  // namespace
}  // namespace QuarnCore::CUtils
