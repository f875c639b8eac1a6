/*
 * Checks that using an empty Ref raises an exception instead of crashing, and that an error
 * records the functions that led to it.
 */
#include "core/errors.h"

#include <gtest/gtest.h>

#include "core/collections/array_list.h"
#include "core/values.h"

namespace QuarnCore {
namespace {

struct Plant {
  virtual ~Plant() = default;
  int height = 1;
};
struct Tree : Plant {};

TEST(RefTest, FollowingNoneOrAWrongCastIsAnError) {
  Ref<Plant> none;
  EXPECT_THROW(none->height++, NullReferenceError);
  EXPECT_THROW((*WeakRef<Plant>().lock()).height++, NullReferenceError);
  EXPECT_THROW(As<Tree>(New<Plant>())->height++, NullReferenceError);
  EXPECT_THROW(Cast<Tree>(New<Plant>()), InvalidCastError);
  // Casting none gives none; just an object of the wrong type throws.
  EXPECT_EQ(Cast<Tree>(none), nullptr);
  EXPECT_EQ(Cast<Tree>(Ref<Plant>(New<Tree>()))->height, 1);
}

[[gnu::noinline]] int ReadPastTheEnd() {
  // The addition after the read keeps it from being a tail call, which could drop this function
  // from the trace.
  return ArrayList<int>()[3] + 1;
}

TEST(ErrorTest, NamesItsCallers) {
  try {
    FAIL() << ReadPastTheEnd();
  } catch (const ArgumentOutOfRangeError& error) {
    EXPECT_NE(error.StackTrace().find("container_errors.cpp"), std::string::npos);
    EXPECT_NE(error.StackTrace().find("ReadPastTheEnd"), std::string::npos) << error.StackTrace();
  }
}

}  // namespace
}  // namespace QuarnCore
