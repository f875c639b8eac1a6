/*
 * Checks a map from a handler to the wrapper subscribed in its place, so that knowing the handler
 * is enough to unsubscribe.
 */
#include "core/delegate_map.h"

#include <gtest/gtest.h>

#include "core/event.h"

namespace QuarnCore {
namespace {

struct Summing {
  int sum = 0;
  void Take(int value) { sum += value; }
};

TEST(DelegateMap, GivesBackWhatWasSubscribedForAHandler) {
  Summing first, second;
  const auto handler = Bind(&first, &Summing::Take), other = Bind(&second, &Summing::Take);
  DelegateMap map;
  Event<int> event;
  event.Subscribe(map.AddWrap(handler));
  EXPECT_THROW(map.AddWrap(handler), DuplicateKeyError);
  EXPECT_FALSE(map.Remove(other));
  event(5);
  // Remove hands out the wrapper and forgets it, so asking again for the same handler gives
  // nothing.
  EXPECT_TRUE(event.Unsubscribe(map.Remove(handler).value()));
  event(5);
  EXPECT_EQ(first.sum, 5);
  EXPECT_FALSE(map.Remove(handler));

  map.Add(handler, other);
  EXPECT_TRUE(map.Remove<std::decay_t<decltype(other)>>(handler) == other);
  map.AddWrap(handler);
  map.Dispose();
  EXPECT_FALSE(map.Remove(handler));
}

}  // namespace
}  // namespace QuarnCore
