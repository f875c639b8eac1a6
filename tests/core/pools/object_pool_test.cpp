#include "core/pools/object_pool.h"

#include <gtest/gtest.h>

#include <latch>
#include <string>
#include <thread>
#include <vector>

#include "core/errors.h"

namespace QuarnCore {
namespace {

struct Part {
  int number = 0;
};

// Counts what the callbacks see, and restores the process-wide switches.
class ObjectPoolTest : public testing::Test {
 protected:
  ~ObjectPoolTest() override {
    ObjectPool<>::EnableStatistics = true;  // else they are not cleared
    ObjectPool<>::ClearPool();
    ObjectPool<>::EnableObjectPool = true;
    ObjectPool<>::MaxObjectCount = 0;
    ObjectPool<>::EnableStatistics = false;
  }

  template <class Pool>
  Pool MakePool() {
    return Pool([this](auto&) { return Part{++created}; }, nullptr, [this](auto&, Part&) { ++released; });
  }

  int created = 0;
  int released = 0;
};

TEST_F(ObjectPoolTest, HandsOutWhatWasGivenBackLast) {
  auto pool = MakePool<ObjectPool<Part>>();
  auto first = pool.Get();
  auto second = pool.Get();
  Part* const first_part = &*first;
  Part* const second_part = &*second;
  EXPECT_EQ(pool.StackCount(), 0);
  first.Dispose();
  first.Dispose();
  second.Dispose();
  EXPECT_EQ(released, 2);
  EXPECT_EQ(pool.StackCount(), 2);
  EXPECT_FALSE(first);

  auto third = pool.Get();
  EXPECT_EQ(&*third, second_part);
  EXPECT_EQ(&*pool.Get(), first_part);
  EXPECT_EQ(created, 2);
}

TEST_F(ObjectPoolTest, ALoanEndsOnceAlsoWhenMovedOrLeftByAnError) {
  auto pool = MakePool<ObjectPool<Part>>();
  try {
    auto loan = pool.Get();
    auto moved = std::move(loan);
    moved = pool.Get();
    throw IOError("stop");
  } catch (const IOError&) {
  }
  EXPECT_EQ(released, 2);
  EXPECT_EQ(pool.StackCount(), 2);
}

TEST_F(ObjectPoolTest, DirectReleaseReportsWhatIsNotOnLoan) {
  auto pool = MakePool<ObjectPool<Part>>();
  auto other = MakePool<ObjectPool<Part>>();
  auto loan = pool.Get();
  EXPECT_THROW(other.ReleaseObject(loan), InvalidCastError);
  pool.Release(loan);
  try {
    pool.Release(loan);
    FAIL();
  } catch (const InvalidOperationError& error) {
    EXPECT_EQ(error.Message(), "Internal error. Trying to destroy object that is already released to pool.");
  }
  Loan<Part> none;
  EXPECT_THROW(pool.Release(none), NullReferenceError);
  EXPECT_EQ(released, 1);
  EXPECT_EQ(pool.StackCount(), 1);
}

TEST_F(ObjectPoolTest, SwitchesRuleOnlyTheSharedPool) {
  auto pool = MakePool<ObjectPool<Part>>();
  auto own = MakePool<SingleThreadObjectPool<Part>>();
  ObjectPool<>::EnableObjectPool = false;
  pool.Get();
  own.Get();
  EXPECT_EQ(released, 2);
  EXPECT_EQ(pool.StackCount(), 0);
  EXPECT_EQ(own.StackCount(), 1);

  ObjectPool<>::EnableObjectPool = true;
  ObjectPool<>::MaxObjectCount = 1;
  ObjectPool<>::EnableStatistics = true;
  auto a = pool.Get(), b = pool.Get();
  a.Dispose();
  b.Dispose();
  EXPECT_EQ(released, 4);
  EXPECT_EQ(pool.StackCount(), 1);
  ObjectPool<>::Statistics by_type;
  ObjectPool<>::Snapshot(by_type);
  EXPECT_EQ(by_type.At(&typeid(Part)).AllocCount, 2);
  EXPECT_EQ(by_type.At(&typeid(Part)).PoolCount, 1);
  EXPECT_EQ(ObjectPool<>::TotalDropCount(), 1);

  pool.Clear();
  EXPECT_EQ(ObjectPool<>::TotalPoolCount(), 1);
  ObjectPool<>::EnableStatistics = false;
  ObjectPool<>::ClearPool();
  EXPECT_EQ(ObjectPool<>::TotalAllocCount(), 2);
}

TEST_F(ObjectPoolTest, AFailedCallbackLosesTheElementOnly) {
  bool fail = true;
  ObjectPool<Part> pool([&](auto&) { return fail ? throw IOError("create") : Part(); }, nullptr,
                        [&](auto&, Part&) { fail ? throw IOError("release") : void(); });
  EXPECT_THROW(pool.Get(), IOError);
  fail = false;
  auto loan = pool.Get();
  fail = true;
  EXPECT_THROW(loan.Dispose(), IOError);
  EXPECT_EQ(pool.StackCount(), 0);
}

TEST_F(ObjectPoolTest, LoansOutliveTheirPool) {
  Loan<Part> loan;
  {
    auto pool = MakePool<SingleThreadObjectPool<Part>>();
    pool.Get();
    loan = pool.Get();
    pool.Dispose();
  }
  loan->number = 7;
  released = 0;
  loan.Dispose();
  EXPECT_EQ(released, 0);
}

TEST_F(ObjectPoolTest, AThreadGetsItsOwnElementsFirstAndThenThoseOfOthers) {
  ObjectPool<Part> pool;
  auto mine = pool.Get();
  auto theirs = pool.Get();
  Part* const my_part = &*mine;
  Part* const their_part = &*theirs;
  mine.Dispose();
  std::thread([&] { theirs.Dispose(); }).join();
  auto first = pool.Get();
  EXPECT_EQ(&*first, my_part);
  EXPECT_EQ(&*pool.Get(), their_part);
}

TEST_F(ObjectPoolTest, NoTwoThreadsShareAnElement) {
  ObjectPool<Part> pool;
  std::latch start(4);
  std::vector<std::thread> threads;
  for (int id = 1; id <= 4; ++id) {
    threads.emplace_back([&, id] {
      start.arrive_and_wait();
      Loan<Part> kept;
      for (int i = 0; i < 2000; ++i) {
        auto loan = pool.Get();
        loan->number = id;
        kept = pool.Get();
        kept->number = -id;
        ASSERT_EQ(loan->number, id);
      }
    });
  }
  for (auto& thread : threads) thread.join();
  EXPECT_LE(pool.StackCount(), 4 * 3);
}

}  // namespace
}  // namespace QuarnCore
