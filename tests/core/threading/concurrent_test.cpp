/*
 * Exercises the threading helpers: atomic numbers, an id generator, atomic and lazy references,
 * lock guards and observable states. Single-threaded tests pin the return values and edge cases;
 * the others let four threads hammer one shared object and check totals after the threads have
 * been joined. Several tests are one running sequence, in which each expectation depends on the
 * value the previous calls left behind, so lines cannot be reordered or dropped freely.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <string>
#include <thread>
#include <vector>

#include "core/threading/atomic_number.h"
#include "core/threading/atomic_reference.h"
#include "core/threading/lazy_reference.h"
#include "core/threading/reader_writer_lock.h"
#include "core/threading/state.h"
#include "core/values.h"

namespace QuarnCore {
namespace {

using namespace Concurrent;

constexpr std::int32_t kMin = std::numeric_limits<std::int32_t>::min();
constexpr std::int32_t kMax = std::numeric_limits<std::int32_t>::max();

// Joins the threads before returning, so work may capture the caller's locals by reference, and
// results can be read afterwards without a lock.
void InFourThreads(const std::function<void()>& work) {
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) threads.emplace_back(work);
  for (std::thread& thread : threads) thread.join();
}

// The operators store their result, so the division by -1 starts from kMin. Its true result does
// not fit and wraps to kMin again; dividing by 0 gives 0. Signed division truncates towards zero:
// -7 / 2 is -3.
TEST(AtomicNumber, IntegersWrapAroundAndNeverFailToDivide) {
  AtomicInteger cell(kMax);
  EXPECT_EQ(cell.IncrementAndGet(), kMin);
  EXPECT_EQ((cell / -1).Value(), kMin);
  EXPECT_EQ((cell / 0).Value(), 0);
  AtomicUInt id(0);
  EXPECT_EQ(id.GetAndDecrement(), 0u);
  EXPECT_EQ(id.ToString(), "4294967295");
  AtomicLong size(-7);
  EXPECT_EQ((size / 2).Value(), -3);
}

TEST(ReaderWriterLock, LetsInManyReadersOrOneWriter) {
  using Locker = ReaderWriterLockSlimLocker;
  std::shared_mutex door;
  // A second thread is needed because trying a std::shared_mutex that the same thread already
  // holds is undefined. The reader lock ends with its if statement, so it cannot block the writer
  // attempt after it.
  const auto open = [&] {  // for a second thread
    std::string way;
    std::thread([&] {
      if (const std::shared_lock reader(door, std::try_to_lock); reader) way += 'r';
      if (const std::unique_lock writer(door, std::try_to_lock); writer) way += 'w';
    }).join();
    return way;
  };
  {
    const auto reading = Locker::EnterRead(door);
    EXPECT_EQ(open(), "r");
  }
  {
    const auto writing = Locker::EnterWrite(door);
    EXPECT_EQ(open(), "");
  }
  EXPECT_EQ(open(), "rw");
}

// 4 + 3 + 1 is 8, and the postfix increment returns the cell already at 9, not a copy of the old
// value. GetAndSet hands out that 9, then 20 * 3 - 10 gives 50.
TEST(AtomicNumber, OperatorsChangeTheCellItself) {
  AtomicLong cell(4);
  EXPECT_EQ(&(cell + 3), &cell);
  cell += 1;
  EXPECT_EQ((cell++).GetAndSet(20), 9);
  EXPECT_EQ(((cell * 3) - 10).Value(), 50);
  EXPECT_FALSE(cell.CompareAndSet(5, 9));
  EXPECT_TRUE(cell.CompareAndSet(50, 9));
  AtomicFloat unknown(NAN);
  // NaN differs from itself, so the exchange does not take place.
  EXPECT_FALSE(unknown.CompareAndSet(NAN, 1));
}

TEST(AtomicNumber, GivesEveryThreadItsOwnValue) {
  AtomicInteger next(0);
  IDGenerator ids;
  InFourThreads([&] {
    for (int i = 0; i < 1000; ++i) next.GetAndIncrement(), ids.NextID();
  });
  EXPECT_EQ(next.Value(), 4000);
  EXPECT_EQ(ids.NextID(), 4001u);
}

// Registering an id moves the counter up to it but not down: after 11, registering 5 leaves 12 as
// the next. After the largest id the counter wraps to 0.
TEST(IDGenerator, PassesRegisteredIds) {
  IDGenerator ids;
  EXPECT_EQ(ids.Regist(0), 0u);
  EXPECT_EQ(ids.NextID(), 1u);
  EXPECT_EQ(ids.Regist(10), 10u);
  EXPECT_EQ(ids.NextID(), 11u);
  EXPECT_EQ(ids.Regist(5), 5u);
  EXPECT_EQ(ids.NextID(), 12u);
  ids.Regist(4294967295u);
  EXPECT_EQ(ids.NextID(), 0u);
}

// A factory that throws leaves the reference empty, so the next call tries again. The flag tells
// whether a value was there beforehand. A held false counts as present, so its factory does not
// run and made stays 1.
TEST(AtomicReference, CreatesOnlyWhatIsMissing) {
  int made = 0;
  bool exist = true;
  AtomicReference<Ref<int>> object;
  EXPECT_EQ(object.ToString(), "");
  EXPECT_THROW(object.GetOrCreate([]() -> Ref<int> { throw IOError("lost"); }), IOError);
  const Ref<int> first = object.GetOrCreate(exist, [&] { return New<int>(++made); });
  EXPECT_FALSE(exist);
  EXPECT_EQ(object.GetOrCreate(exist, [&] { return New<int>(++made); }), first);
  EXPECT_TRUE(exist);
  AtomicReference<bool> flag(false);
  EXPECT_FALSE(flag.GetOrCreate(exist, [&] { return ++made > 0; }));
  EXPECT_TRUE(exist);
  EXPECT_EQ(made, 1);
}

// Update reports false for an equal value. The form with a predicate sets before to the replaced
// value on success and to null on refusal, whatever it held earlier. CompareNotAndSet stores the
// new value if the held one differs from the one given.
TEST(AtomicReference, ReplacesWhatItIsToldToExpect) {
  AtomicReference<Text> text("a");
  EXPECT_FALSE(text.Update("a"));
  EXPECT_TRUE(text.Update("b"));
  EXPECT_EQ(text.TryUpdate([](const Text& held) { return *held + "c"; }), "bc");
  Text before = "x";
  EXPECT_FALSE(text.CompareAndSet([](const Text& held) { return held == "b"; }, before, "d"));
  EXPECT_EQ(before, std::nullopt);
  EXPECT_TRUE(text.CompareAndSet([](const Text& held) { return held == "bc"; }, before, "d"));
  EXPECT_EQ(before, "bc");
  EXPECT_TRUE(text.CompareAndSet("d", "e"));
  EXPECT_FALSE(text.CompareNotAndSet("e", "f"));
  EXPECT_TRUE(text.CompareNotAndSet("x", std::nullopt));
  EXPECT_THROW(text.CompareAndSet(std::nullopt, "g"), NullReferenceError);
  EXPECT_EQ(text.Value(), std::nullopt);
}

// The first try fails and is not remembered, the second succeeds, and four threads then share its
// result, which makes two tries in total.
TEST(LazyReference, IsMadeOnceAndTriedAgainAfterAFailure) {
  std::atomic<int> tries{0};
  LazyReference<std::string> lazy([&] { return ++tries == 1 ? throw IOError("lost") : std::string("made"); });
  EXPECT_THROW(lazy.Value(), IOError);
  InFourThreads([&] { EXPECT_EQ(lazy.Value(), "made"); });
  EXPECT_EQ(tries, 2);
  EXPECT_THROW(LazyReference<int>(nullptr).Value(), NullReferenceError);
}

template <class T>
class StateTest : public testing::Test {};
using States = testing::Types<State<std::string>, AtomicState<std::string>>;
TYPED_TEST_SUITE(StateTest, States);

// Runs for both state types. CompareChangeState tells the handlers even if old and new value are
// equal, while Update stays silent.
TYPED_TEST(StateTest, TellsItsHandlersOfChanges) {
  TypeParam state("idle");
  std::string seen;
  state.OnChanged.Subscribe([&](const std::string& before, const std::string& now) {
    seen += before + ">" + now + " ";
    // Changes the state from within its own notification, so a lock held around the handlers would
    // have to admit the same thread again.
    if (now == "run") state.Update("rest");
  });
  EXPECT_FALSE(state.Update("idle"));
  EXPECT_FALSE(state.CompareChangeState("run", "walk"));
  EXPECT_TRUE(state.CompareChangeState("idle", "idle"));
  EXPECT_TRUE(state.Update("run"));
  EXPECT_EQ(seen, "idle>idle idle>run run>rest ");
  EXPECT_EQ(state.Value(), "rest");

  state.OnChanged.Subscribe([](const std::string&, const std::string&) { throw IOError("lost"); });
  // The value is stored before the handlers run, so a throwing handler does not undo the change.
  EXPECT_THROW(state.Update("hit"), IOError);
  EXPECT_EQ(state.Value(), "hit");
}

TEST(AtomicState, ReadersSeeWholeValuesWhileOthersChangeIt) {
  AtomicState<std::string> state(std::string(40, 'a'));
  int changes = 0;
  state.OnChanged.Subscribe([&](const std::string&, const std::string&) { ++changes; });
  InFourThreads([&] {
    for (int i = 0; i < 500; ++i) {
      // Fails if another thread changed the state after the read. One success can spoil at most
      // one attempt in each of the three other threads, so 2000 attempts contain at least 500
      // successes.
      state.CompareChangeState(state.Value(), std::string(40, static_cast<char>('a' + i % 20)));
      const std::string value = state.Value();
      // A value consists of one repeated letter, so a half-written one would show mixed letters.
      EXPECT_EQ(value, std::string(40, value[0]));
    }
  });
  EXPECT_GE(changes, 500);
}

}  // namespace
}  // namespace QuarnCore
