/*
 * Walks a vector-like and a linked list from the back, with the callback changing elements in
 * place: of 1, 2, 1, 3 the ones reach 0 and go, leaving 1, 2.
 */
#include "core/algorithms/do_and_remove.h"

#include <gtest/gtest.h>

namespace QuarnCore {
namespace {

TEST(DoAndRemoveCollection, ListsAreWalkedFromTheLastAndKeepTheirChanges) {
  const auto check = [](auto items) {
    std::vector<int> seen;
    DoAndRemoveCollection::UpdateAndRemove(CollectionPool::Shared(), items, [&](int& left) {
      seen.push_back(left);
      return --left == 0;
    });
    EXPECT_EQ(seen, (std::vector{3, 1, 2, 1}));
    EXPECT_EQ(items, (decltype(items){1, 2}));
  };
  check(ArrayList<int>{1, 2, 1, 3});
  check(std::list<int>{1, 2, 1, 3});
}

}  // namespace
}  // namespace QuarnCore
