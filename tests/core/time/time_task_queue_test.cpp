/*
 * Pins down when a TimeTaskQueue makes its calls and in what order, mostly by having handlers
 * write letters into a log. Tasks are added with Add, After passes elapsed time to Update, and the
 * log then shows lower-case calls and capital exit callbacks. Further tests cover pausing, errors
 * thrown from handlers, and disposal from inside a handler or from another thread. A call that
 * became due but was held back is kept by its task and made in a later update.
 */
#include "core/time/time_task_queue.h"

#include <gtest/gtest.h>

#include <atomic>
#include <limits>
#include <string>
#include <thread>
#include <vector>

#include "core/errors.h"
#include "core/time/clock.h"

namespace QuarnCore {
namespace {

class TimeTaskQueueTest : public testing::Test {
 protected:
  // A handler that writes a letter, and an exit callback that writes it as a capital.
  Ref<TimeTaskMS> Add(char name, std::int32_t interval, std::int32_t delay, std::int32_t repeat) {
    auto task = queue.AddTimeTask(interval, delay, repeat, [this, name](TimeTaskMS&) { log += name; });
    task->OnExit.Subscribe([this, name](TimeTaskMS&) { log += static_cast<char>(name - 'a' + 'A'); });
    return task;
  }
  std::string After(std::int32_t elapsed) {
    log.clear();
    queue.Update(elapsed);
    return log;
  }

  SingleThreadCollectionPool pool;
  TimeTaskQueue queue{pool};
  std::string log;
};

TEST_F(TimeTaskQueueTest, FiresAfterTheDelayAndThenEveryInterval) {
  constexpr std::int32_t kLongest = std::numeric_limits<std::int32_t>::max();
  struct Case {
    std::int32_t interval, delay, repeat;
    std::vector<std::int32_t> steps;
    std::vector<std::string> calls;
  };
  // Without a delay, repeat is the total number of calls; with one, the call after the delay is
  // extra, so {100, 500, 2} gives "aaaA". A negative step takes time back, and the next 100 merely
  // restores it. With neither interval nor delay the task exits without a call. In the last row
  // the summed time exceeds int32.
  const Case cases[] = {
      {0, 500, 0, {200, 200, 200, 999}, {"", "", "aA", ""}},
      {100, 0, 0, {350, 49, 1, -100, 100}, {"aaa", "", "a", "", ""}},
      {100, 500, 2, {500, 99, 1, 100, 100}, {"a", "", "a", "aA", ""}},
      {100, 500, 2, {5000}, {"aaaA"}},
      {100, 0, 2, {100, 100, 100}, {"a", "aA", ""}},
      {0, 0, 5, {10, 10}, {"A", ""}},
      {kLongest, 0, 0, {kLongest - 1, kLongest, 1}, {"", "a", "a"}},
  };
  for (const Case& c : cases) {
    Add('a', c.interval, c.delay, c.repeat);
    for (std::size_t i = 0; i < c.steps.size(); ++i) EXPECT_EQ(After(c.steps[i]), c.calls[i]) << c.interval << " " << i;
    queue.Dispose();
  }
}

TEST_F(TimeTaskQueueTest, MakesAllCallsOfATaskBeforeTheNext) {
  Add('a', 10, 0, 2);
  const auto paused = Add('b', 10, 0, 0);
  const auto added = queue.AddTimeDelayMS(10, [this](TimeTaskMS&) { Add('c', 10, 0, 0); });
  // Exit callbacks come after the calls of all tasks. The task c, added during this update, gets
  // none of its 20 ms.
  EXPECT_EQ(After(20), "aabbA");
  EXPECT_TRUE(added->IsExit());
  EXPECT_EQ(After(15), "bc");
  paused->Pause();
  // c had 5 ms left over, so 105 ms make ten calls and leave 5 again.
  EXPECT_EQ(After(100), std::string(10, 'c'));
  paused->Resume();
  EXPECT_EQ(After(5), "bc");  // the 5 ms before the pause were kept
  paused->Reset();
  EXPECT_EQ(paused->TickCount(), 0);
}

TEST_F(TimeTaskQueueTest, APauseHoldsBackCallsThatAreDue) {
  Ref<TimeTaskMS> once, often, ended;
  queue.AddTimeDelayMS(10, [&](TimeTaskMS&) {
    for (const auto& task : {once, often, ended}) task->Pause();
  });
  // The handler above sees these references as they are when it runs. It was added first, so it
  // pauses the three after their calls have become due but before they are made.
  once = Add('a', 0, 10, 0), often = Add('b', 10, 0, 0), ended = Add('c', 0, 10, 0);
  EXPECT_EQ(After(20), "");
  ended->Dispose();
  // Dispose drops the call held back, but the exit callback still runs, even though the others
  // stay paused.
  EXPECT_EQ(After(20), "C");
  once->Resume(), often->Resume();
  // The two b calls are those due before the pause; the 20 ms that passed during it added none.
  EXPECT_EQ(After(0), "abbA");
  queue.AddTimeDelayMS(10, [&](TimeTaskMS&) { once->Pause(); });
  once = Add('d', 10, 0, 0);
  EXPECT_EQ(After(10), "b");
  // Reset drops the call that the pause held back, and 9 ms are too short for a new one.
  once->Reset();
  EXPECT_EQ(After(9), "");
}

TEST_F(TimeTaskQueueTest, AHandlerMayDisposeItsOwnTaskAndTheQueue) {
  const auto held = New<std::string>("captured");
  const auto task = queue.AddTimePeriodicMS(10, [this, held](TimeTaskMS& self) {
    self.Dispose();
    // The handler still uses its capture after disposing its own task, so the function must stay
    // alive until it returns. It is released afterwards, as the use count of 1 shows.
    log += *held;
  });
  task->OnExit.Subscribe([this](TimeTaskMS&) { log += "!"; });
  EXPECT_EQ(After(20), "captured");
  // Both due calls were counted before the first was made; disposal then suppressed the second.
  EXPECT_EQ(task->TickCount(), 2);
  EXPECT_EQ(held.use_count(), 1);
  EXPECT_EQ(After(1), "!");

  queue.AddTimeDelayMS(1, [this](TimeTaskMS&) { queue.Dispose(); });
  Add('a', 1, 0, 0);
  EXPECT_EQ(After(1), "");
  EXPECT_EQ(After(1), "");
}

TEST_F(TimeTaskQueueTest, AnErrorPostponesWhatComesAfterIt) {
  int failures = 1;
  const auto failing = queue.AddTimeDelayMS(10, [&](TimeTaskMS&) {
    if (failures-- > 0) throw IOError("lost");
  });
  failing->OnExit.Subscribe([&](TimeTaskMS&) { throw IOError("lost"); });
  Add('a', 0, 10, 0);
  Add('b', 10, 0, 0);
  // The error ends the update before a and b are called. Their calls wait and need no further
  // time. In the next update the exit callback throws after the calls, which puts A off to a
  // third.
  EXPECT_THROW(After(20), IOError);
  EXPECT_EQ(log, "");
  EXPECT_THROW(After(0), IOError);
  EXPECT_EQ(log, "abb");
  EXPECT_EQ(After(0), "A");
  EXPECT_EQ(failing->TickCount(), 0);

  failures = 1;
  queue.AddTimePeriodicMS(10, [&](TimeTaskMS&) {
    if (failures-- > 0) throw IOError("lost");
  });
  Add('c', 10, 0, 0);
  EXPECT_THROW(After(10), IOError);
  log.clear();
  // Makes the call that the error left waiting and clears the queue, so the later 100 ms bring
  // nothing.
  queue.CleanInvoke();
  EXPECT_EQ(log, "c");
  EXPECT_EQ(After(100), "");
}

TEST_F(TimeTaskQueueTest, AGuardKeepsAnErrorToItsOwnCall) {
  const auto fail = [](TimeTaskMS&) { throw IOError("lost"); };
  queue.AddTimeTask(10, 0, 4, fail)->OnExit.Subscribe(fail);
  Add('a', 10, 0, 4);
  int errors = 0;
  const auto after = [&](std::int32_t elapsed) {
    log.clear();
    // The guard is handed each call separately, so an error in one does not stop those after it.
    // Four failed calls and one failed exit callback make five errors.
    queue.Update(elapsed, [&](FunctionRef<void()> call) {
      try {
        call();
      } catch (const IOError&) {
        ++errors;
      }
    });
    return log;
  };
  EXPECT_EQ(after(10), "a");
  EXPECT_EQ(after(30), "aaaA");
  EXPECT_EQ(errors, 5);
}

TEST_F(TimeTaskQueueTest, NoCallStartsOnceAnotherThreadHasDisposedTheTask) {
  std::atomic<bool> finished{false};
  std::thread owner([&] {
    while (!finished) queue.Update(1);
  });
  for (int i = 0; i < 2000; ++i) {
    std::atomic<bool> disposed{false};
    std::atomic<int> calls{0};
    // The handler refers to locals of this round. That holds because Dispose returns after a call
    // in progress has ended and lets no new one start.
    const auto task = queue.AddTimePeriodicMS(1, [&](TimeTaskMS&) {
      EXPECT_FALSE(disposed);
      ++calls;
    });
    // Odd rounds dispose a task that has already been called; even rounds may do so before its
    // first call.
    if (i % 2) {
      while (calls == 0) std::this_thread::yield();
    }
    task->Dispose();
    disposed = true;
  }
  finished = true;
  owner.join();
}

TEST(SystemTimeTaskQueue, MeasuresTheElapsedTime) {
  ManualClock clock;
  SystemTimeTaskQueue queue(CollectionPool::Shared());
  int calls = 0;
  queue.AddTimePeriodicMS(100, [&](TimeTaskMS&) { ++calls; });
  clock.AdvanceMS(250);
  queue.Update();
  // The clock has not moved since the last update, so no time is added.
  queue.Update();
  EXPECT_EQ(calls, 2);
}

TEST(TimeTaskDisposal, NoCallStartsOnceAnyDisposeHasReturned) {
  int calls = 0;
  std::thread waiting;
  TimeTaskMS task(1, 0, 0, [&](TimeTaskMS& self) {
    // A second call must not assign to waiting again, since replacing a joinable thread ends the
    // program.
    if (++calls > 1) return;
    waiting = std::thread([&] { self.Dispose(); });  // waits for this call
    while (!self.IsDisposed()) std::this_thread::yield();
    // The other thread's Dispose waits for this handler. This one comes from the handler itself
    // and must return without waiting, or both would hang. Of the 1000 calls due, one is made.
    self.Dispose();
  });
  task.Update(1000);
  task.TryInvoke([](FunctionRef<void()> call) { call(); });
  waiting.join();
  EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace QuarnCore
