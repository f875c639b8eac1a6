/*
 * Checks how the event bus treats subscriptions that change while it is dispatching, from C++ and
 * from Lua. The callbacks append a letter or word to one string in the order they are called, and
 * Fired fires an event and hands that string over, leaving it empty for the next check.
 */
#include <gtest/gtest.h>

#include "client/events/event_manager.h"
#include "client/events/gm_command.h"
#include "core/event.h"
#include "support/client/screen_world.h"

namespace QuarnCore::Client {
namespace {

class EventBusTest : public testing::Test {
 public:
  // A bound member compares equal to another binding of the same object and method, which lets a
  // fresh Bind remove the earlier one below.
  void Hear(const EventManager::ResponseData&) { heard += "m"; }

 protected:
  EventManager::EvtCallback Saying(const char* word, std::function<void()> then = nullptr) {
    return [=, this](const EventManager::ResponseData&) {
      heard += word;
      if (then) then();
    };
  }
  std::string Fired(const std::string& name = "x") {
    EventManager::Fire(name);
    return std::exchange(heard, "");
  }

  std::string heard;
  Support::ScreenWorld world;
};

TEST_F(EventBusTest, EqualCallbacksAreOneAndAnErrorEndsTheDispatch) {
  EventManager::Subscribe("x", Bind(this, &EventBusTest::Hear));
  EventManager::Subscribe("x", Bind(this, &EventBusTest::Hear));
  EXPECT_EQ(Fired(), "m");
  EventManager::Subscribe("x", Saying("a", [this] {
                            EventManager::Unsubscribe("x", Bind(this, &EventBusTest::Hear));
                            throw IOError("a");
                          }));
  EventManager::Subscribe("x", Saying("never"));
  EXPECT_THROW(EventManager::Fire("x"), IOError);
  EXPECT_THROW(EventManager::Fire("x"), IOError);
  // The first dispatch says m and a, the second just a: the removal made before the throw holds,
  // and "never" is not reached in either.
  EXPECT_EQ(heard, "maa");
  EXPECT_THROW(EventManager::Dispatch({}, {1}), ArgumentError);
}

TEST_F(EventBusTest, ADispatchWalksThoseThatWereThereAndRemovalsWaitForTheOutermost) {
  const auto leaving = Saying("l"), returning = Saying("r"), late = Saying("n");
  EventManager::Subscribe("outer", Saying("o", [] { EventManager::Fire("x"), EventManager::Fire("x"); }));
  EventManager::Subscribe("x", Saying("a", [=] {
                            EventManager::Unsubscribe("x", leaving);
                            EventManager::Unsubscribe("x", returning);
                            EventManager::Subscribe("x", returning);
                            EventManager::Subscribe("x", late);
                          }));
  EventManager::Subscribe("x", leaving);
  EventManager::Subscribe("x", returning);
  // After o, the first x gives a, l, r: l is removed but still walked, and n came too late. The
  // second x runs inside the same outer dispatch, so l is walked again and n joins. r was removed
  // and added back and keeps its place. l is gone once the outer dispatch is done.
  EXPECT_EQ(Fired("outer"), "oalralrn");
  EXPECT_EQ(Fired(), "arn");
}

TEST_F(EventBusTest, ResetsFromInsideADispatchTakeTheFlaggedAndTheScripts) {
  EventManager::Subscribe("x", Saying("a", &EventManager::Reset), true);
  EventManager::Subscribe("x", Saying("b"));
  // Scripts may hold one handler for an event, so the later Subscribe to y succeeds because Reset
  // took this one away.
  world.Run("EventManager.Subscribe('y', error)");
  EXPECT_EQ(Fired(), "ab");
  EXPECT_EQ(Fired(), "b");
  world.Run("EventManager.Subscribe('y', function() note('anew') end) EventManager.Fire('y', {})");
  EXPECT_EQ(world.TakeNotes(), "anew");

  EventManager::Subscribe("x", Saying("c", &EventManager::ForceClearAll));
  EventManager::Subscribe("x", Saying("d"));
  EXPECT_EQ(Fired(), "bcd");
  EXPECT_EQ(Fired(), "");
}

TEST_F(EventBusTest, ScriptsHaveOneHandlerAnEventWhoseErrorIsOnlyLogged) {
  world.Run(R"(EventManager.Subscribe("x", function(name, data)
      note(name, data[0], data[1].key, data[1][1])
      EventManager.Unsubscribe("x")
      EventManager.Subscribe("x", function() error("second") end)
    end)
    assert(not pcall(EventManager.Subscribe, "x", print))
    assert(not pcall(EventManager.Fire, "x"))
    assert(select("#", EventManager.Unsubscribe("other")) == 0)
    EventManager.Fire("x", {"first", key = "value"}))");
  EXPECT_EQ(world.TakeNotes(), "x x value first");
  EventManager::Subscribe("x", Saying("after"));
  // By now the script's handler is the one that raises an error; the error goes to the log, and
  // the callback subscribed after it is still called.
  EXPECT_EQ(Fired(), "after");
  EXPECT_NE(world.WholeLog().find("second"), std::string::npos);

  world.Run("EventManager.Subscribe('GM_Send', function(_, data) note(data[1].text) end)");
  GMCommand::SendGmCommand("give", 1001, 5);
  EXPECT_EQ(world.TakeNotes(), "give 1001 5");
}

}  // namespace
}  // namespace QuarnCore::Client
