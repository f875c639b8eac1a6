/*
 * Drives a MessageQueue from the consumer's side. Items are put in from one or several threads,
 * and ProcessMessages hands the waiting batch to a callback. Handled drains one batch into a
 * string, which lets a test compare order and content together.
 */
#include "core/threading/message_queue.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <vector>

#include "core/errors.h"

namespace QuarnCore {
namespace {

std::string Handled(MessageQueue<std::string>& queue) {
  std::string all;
  queue.ProcessMessages([&](const std::string& item) { all += item; });
  return all;
}

TEST(MessageQueue, HandsOverBatchesInOrder) {
  MessageQueue<std::string> queue;
  EXPECT_EQ(Handled(queue), "");
  for (const char* item : {"a", "b"}) queue.Enqueue(item);
  queue.Insert(0, "x");
  EXPECT_THROW(queue.Insert(4, "y"), ArgumentOutOfRangeError);
  EXPECT_EQ(queue.Count(), 3);
  // The callback enqueues while x, a and b are being handed over. The doubled items form the next
  // batch, so this call comes to an end.
  queue.ProcessMessages([&](const std::string& item) { queue.Enqueue(item + item); });
  EXPECT_EQ(Handled(queue), "xxaabb");
  queue.Enqueue("c");
  queue.Clear();
  EXPECT_EQ(queue.Count(), 0);
  EXPECT_EQ(Handled(queue), "");
}

TEST(MessageQueue, AnErrorLosesTheRestOfTheBatchOnly) {
  MessageQueue<std::string> queue;
  for (const char* item : {"a", "b", "c"}) queue.Enqueue(item);
  std::string handled;
  const auto action = [&](const std::string& item) {
    handled += item;
    queue.Enqueue("next");
    if (item == "b") throw IOError("lost");
  };
  EXPECT_THROW(queue.ProcessMessages(action), IOError);
  EXPECT_EQ(handled, "ab");
  // a and b each enqueued one "next" before the throw; c had left the queue with its batch and
  // does not come back.
  EXPECT_EQ(Handled(queue), "nextnext");
}

TEST(MessageQueue, TakesEveryItemOfEveryProducerOnce) {
  MessageQueue<int> queue;
  constexpr int kProducers = 3, kItems = 5000;
  std::vector<std::thread> producers;
  for (int p = 0; p < kProducers; ++p) {
    producers.emplace_back([&queue, p] {
      for (int i = 0; i < kItems; ++i) queue.Enqueue(p * kItems + i);
    });
  }
  std::vector<int> last(kProducers, -1);
  for (int seen = 0; seen < kProducers * kItems;) {
    queue.ProcessMessages([&](int item) {
      ++seen;
      // Producer p sends p * 5000 + i, so 5001 is number 1 of producer 1. A lost, repeated or
      // overtaken item breaks the step of one.
      EXPECT_EQ(item % kItems, last[item / kItems] + 1);
      last[item / kItems] = item % kItems;
    });
  }
  for (std::thread& producer : producers) producer.join();
  EXPECT_EQ(queue.Count(), 0);
}

}  // namespace
}  // namespace QuarnCore
