/*
 * Drives the timers frame by frame with a clock that moves only when a test moves it. Handlers
 * append words to one string, and each expectation compares the words of a span of frames, so it
 * checks order, number and moment of the calls at once. Where a test has to separate the start of
 * a count from its first second, it begins with a frame of no length.
 */
#include <gtest/gtest.h>

#include "client/time/time_manager.h"
#include "core/text/text_arg.h"
#include "core/time/clock.h"
#include "engine/scene/scene_object.h"
#include "support/core/zone_for_test.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Client {
namespace {

class Timers : public testing::Test {
 protected:
  // The word of each call, in frames of that length.
  std::string Pass(int frames, int milliseconds) {
    // The clock moves before the engine steps, so a frame already sees its own length. Taking the
    // words out at the end leaves an empty string for the next span.
    for (int frame = 0; frame < frames; ++frame) {
      clock.AdvanceMS(milliseconds);
      engine.Step();
    }
    return std::exchange(calls, "");
  }
  CompleteHandler Once(const char* word, std::function<void()> then = nullptr) {
    return [=, this](int32_t) {
      // The word is added before the deed, so a handler that throws or starts another pass has
      // still left its mark.
      calls += word;
      if (then) then();
    };
  }
  EveryHandle Left() {
    return [this](int32_t, int64_t time) { calls += FormatText("{0} ", time); };
  }

  ManualClock clock{DateTime(2025, 1, 8, 12, 0, 0).Ticks()};  // a Wednesday
  Engine::TestEngine engine;
  std::string calls;
};

TEST_F(Timers, ACountdownTellsWhatIsLeftEndsOnceAndTakesItsHostAlong) {
  EXPECT_EQ(TimeManager::SetCountDown(3, nullptr, Left()), -1);
  TimeManager::SetCountDown(3, Once("end"), Left());
  EXPECT_EQ(Pass(1, 0), "");
  // Half-second frames tell whole seconds only, and the end replaces a "0". The frames after the
  // third second show that nothing is called again.
  EXPECT_EQ(Pass(10, 500), "2 1 end");
  EXPECT_FALSE(Engine::SceneObject::Find("timer"));

  TimeManager::SetCountDownByMillisecond(250, Once("end"), Left());
  EXPECT_EQ(Pass(4, 100), "150 50 end");
}

TEST_F(Timers, RealDatesAndLongCountdownsWait) {
  TimeManager::SetDeadLine(static_cast<int64_t>(TimeManager::GetNowTime() / 1000) + 5, Once("date"), nullptr);
  TimeManager::SetDeadLine(4'070'908'800, Once("in 2099"), nullptr);
  // 3,000,000 seconds are more milliseconds than an int32 holds, so the time told stays at
  // 2,147,483,647 / 1000 = 2147483.
  TimeManager::SetCountDown(3'000'000, Once("never"), Left());
  EXPECT_EQ(Pass(2, 2000), "2147483 ");
  EXPECT_EQ(Pass(1, 1000), "date2147483 ");
}

TEST_F(Timers, ADeadlineFiresOnceWhateverItsHandlerDoes) {
  TimeManager::SetCountDown(1, Once("a", [] { TimeManager::SetPauseState(false); }), nullptr);
  // Timers are numbered from 1 in the order they are set, so 3 is the next one, due in the same
  // second. It must not fire although its time has come.
  TimeManager::SetCountDown(1, Once("b", [] { TimeManager::RemoveTime(3); }), nullptr);
  TimeManager::SetCountDown(1, Once("removed"), nullptr);
  TimeManager::SetCountDown(2, Once("c", [] { throw IOError("handler"); }), nullptr);
  TimeManager::SetCountDown(2, Once("d"), nullptr);
  EXPECT_EQ(Pass(5, 1000), "abcd");
  TimeManager::SetEverySecond([this](auto...) { calls += "e", TimeManager::SetPauseState(false); }, 1);
  EXPECT_EQ(Pass(2, 1000), "ee");
}

TEST_F(Timers, WhatAHandlerTakesCountsOnceAlsoWhenItBeginsAPass) {
  const auto load = [this] {
    clock.AdvanceMS(4000);
    TimeManager::SetPauseState(false);
  };
  TimeManager::SetCountDown(1, Once("loaded ", load), nullptr);
  TimeManager::SetEverySecond([this](auto...) { calls += "10s "; }, 10);
  Pass(1, 0);
  // Five frames of a second and the four seconds that the handler takes make nine, so the
  // ten-second interval is not due yet. The next frame completes it. Counting the four seconds
  // twice would bring it too early.
  EXPECT_EQ(Pass(5, 1000), "loaded ");
  EXPECT_EQ(Pass(1, 1000), "10s ");
}

TEST_F(Timers, AHandlerThatAnotherRemovesIsNotCalledAnyMore) {
  TimeManager::SetEverySecond([this](auto...) { calls += "a", TimeManager::RemoveTime(2); }, 1);
  TimeManager::SetEverySecond([this](auto...) { calls += "removed"; }, 1);
  EXPECT_EQ(Pass(3, 1000), "aa");
}

TEST_F(Timers, APauseMovesEverythingAndNothingCatchesUp) {
  TimeManager::SetCountDown(2, Once("end"), nullptr);
  TimeManager::SetEveryMinute(Left(), 1);
  Pass(1, 0);
  TimeManager::SetPauseState(true);
  EXPECT_EQ(Pass(4, 32'000), "");
  TimeManager::SetPauseState(false);
  // 1.9 seconds after the pause the countdown of two still waits, and 0.2 more end it. Had the 128
  // paused seconds counted, both timers would have fired at once.
  EXPECT_EQ(Pass(1, 1900), "");
  EXPECT_EQ(Pass(1, 200), "end");
  EXPECT_EQ(Pass(2, 30'000), "0 ");
}

// A login sets the clock by hours where the server tells universal time.
TEST_F(Timers, OnlyMomentsMoveWhenTheClockIsSet) {
  const auto say = [this](const char* word) { return [=, this](auto...) { calls += word; }; };
  for (const char* zone : {kChina, kNewYork}) {
    const ZoneForTest here(zone);
    engine.Restart();
    TimeManager::SetCountDown(100, Once("end "), nullptr);
    TimeManager::SetEveryMilliSecond(say("40s "), 40'000);
    TimeManager::SetEverySecond(say("50s "), 50);
    TimeManager::SetEveryMinute(say("1m "), 1);
    EXPECT_EQ(Pass(3, 10'000), "") << zone;
    const double server = TimeManager::GetNowUtcTimeStamp();
    TimeManager::SetServerTime(server, false);
    TimeManager::SetDeadLineMs(server + 45'000, Once("date "), nullptr);
    // The count starts with the first frame, so 20 seconds have passed before these eight. The
    // deadline, 45 seconds later, falls at 65 and is told at 70, between the minute and the second
    // "40s" at 80.
    EXPECT_EQ(Pass(8, 10'000), "40s 50s 1m date 40s end 50s ") << zone;
  }
}

TEST_F(Timers, CountdownsAndIntervalsGoOnWhenTheDevicesClockIsSet) {
  TimeManager::SetEverySecond([this](auto...) { calls += "a "; }, 1);
  Pass(1, 0);
  for (const int days : {-1, 2}) {
    TimeManager::SetCountDown(3, Once("end "), Left());
    // The clock jumps between two settings, so one countdown spans the jump and the other starts
    // after it. Both must keep their length.
    clock.SetUtcTicks(clock.UtcTicks() + days * TimeSpan::TicksPerDay);
    TimeManager::SetCountDown(4, Once("new "), nullptr);
    EXPECT_EQ(Pass(4, 1000), "a 2 a 1 end a new a ") << days;
  }
}

TEST_F(Timers, TheClockFollowsTheServerAndFindsComingDays) {
  // The clock stands on Wednesday the 8th. Day 3, also a Wednesday, gives the 15th and not today,
  // while 0 and 8 give the same Monday as 1.
  const int kDays[] = {13, 13, 14, 15, 9, 10, 11, 12, 13};
  for (int day = 0; day <= 8; ++day) {
    EXPECT_EQ(TimeManager::GetNextDayOfWeekStartTime(day), DateTime(2025, 1, kDays[day])) << day;
  }
  TimeManager::SetServerTime(86'400'000, true);
  clock.AdvanceMS(1000);
  EXPECT_EQ(TimeManager::GetNowUtcDataTime(), DateTime(1970, 1, 2, 0, 0, 1));

  EXPECT_THROW(TimeManager::ConvertSecondsToUtcTime("soon"), FormatError);
}

TEST_F(Timers, StampsAreReadByTheOffsetOfTheirOwnDay) {
  const ZoneForTest berlin(kBerlin);
  EXPECT_EQ(TimeManager::ConvertToDateTime("1720000000"), DateTime(2024, 7, 3, 11, 46, 40));
  EXPECT_EQ(TimeManager::ConvertToDateTime("1705000000000"), DateTime(2024, 1, 11, 20, 6, 40));
  // Ten digits are read as seconds and thirteen as milliseconds. These twelve are neither and give
  // the default date.
  EXPECT_EQ(TimeManager::ConvertToDateTime("170500000000"), DateTime());
  EXPECT_EQ(TimeManager::TimeData2Timestamp("2024-07-03 11:46:40"), 1'720'000'000'000);
  EXPECT_EQ(TimeManager::TimeData2Timestamp("2024-01-11 20:06:40"), 1'705'000'000'000);
}

}  // namespace
}  // namespace QuarnCore::Client
