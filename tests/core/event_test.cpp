/*
 * Covers how events call, change and release their handlers. A call works on the handlers present
 * when it began, so handlers may subscribe, unsubscribe or even destroy the event meanwhile.
 * Subscribe gives a token for Unsubscribe, whereas Listen gives a Subscription that ends its
 * handler when ended or destroyed. The variants differ in how they combine answers: VetoEvent
 * needs agreement from all, AskEvent takes the last.
 */
#include "core/event.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <thread>

#include "core/errors.h"

namespace QuarnCore {
namespace {

TEST(Event, HandlersMayChangeTheSubscriptionsOfTheCallTheyAreIn) {
  Event<const std::string&> event;
  std::string calls;
  EventToken second{};
  event.Subscribe([&](const std::string& word) {
    calls += "a" + word;
    if (word == "1") {
      event.Unsubscribe(second);
      event.Subscribe([&](const std::string&) { calls += "c"; });
    }
  });
  second = event.Subscribe([&](const std::string&) { calls += "b"; });
  event("1");
  // The second handler still runs although it was just unsubscribed, and the one just added waits
  // for the next call.
  EXPECT_EQ(calls, "a1b");
  event("2");
  EXPECT_EQ(calls, "a1ba2c");
  EXPECT_FALSE(event.Unsubscribe(second));
  event.Clear();
  event("3");
  EXPECT_EQ(calls, "a1ba2c");
  EXPECT_TRUE(event.Empty());
}

TEST(Event, WhatFillsAgainReplacesOnlyWhatFilledBefore) {
  Event<> event;
  std::string calls;
  std::vector<Subscription> watches;
  const auto subscribe = [&](char name) { event.Subscribe([&, name] { calls += name; }); };
  const auto watch = [&](char name) { watches.push_back(event.Listen([&, name] { calls += name; })); };
  const auto told = [&] {
    calls.clear();
    event();
    return calls;
  };
  // Whatever is subscribed between Latest and ReplaceFormer counts as one filling, which then
  // takes the place of the filling before it.
  const auto fill = [&](const auto& how, char name) {
    const EventToken begun = HandlerList::Latest();
    how(name);
    event.ReplaceFormer(begun);
  };
  subscribe('o');
  fill(subscribe, 'a');
  subscribe('p');
  fill(watch, 'w');
  // The filling with w came through Listen, so it does not push out a.
  EXPECT_EQ(told(), "oapw");
  fill(subscribe, 'b');
  // Filling with b removes a alone: o and p were subscribed outside a filling, and w was added by
  // Listen.
  EXPECT_EQ(told(), "opwb");

  event.Clear();
  subscribe('o');
  const EventToken taken = HandlerList::Latest();
  subscribe('a');
  watch('x');
  // Marks what was subscribed since the token, here a, to give way to the next Subscribe.
  // Listening with y does not trigger this, b does, and c then leaves b in place.
  event.LetReplace(taken);
  watch('y');
  EXPECT_EQ(told(), "oaxy");
  subscribe('b');
  subscribe('c');
  EXPECT_EQ(told(), "oxybc");
}

TEST(Event, MayBeDestroyedByItsOwnHandler) {
  auto event = std::make_unique<Event<int&>>();
  event->Subscribe([&](int& count) { ++count, event.reset(); });
  event->Subscribe([&](int& count) { ++count; });
  int count = 0;
  (*event)(count);
  // The second handler runs although the event is gone, so the call itself must keep its handlers
  // alive.
  EXPECT_EQ(count, 2);
}

struct ScriptFunction {
  int id;
  int* calls;
  void operator()(int by) const { *calls += id * by; }
  // Equality ignores calls, so a ScriptFunction with a null pointer is enough to name the one to
  // unsubscribe.
  bool operator==(const ScriptFunction& other) const { return id == other.id; }
};

TEST(Event, UnsubscribesTheLatestEqualCallback) {
  Event<int> event;
  int calls = 0;
  event.Subscribe(ScriptFunction{1, &calls});
  event.Subscribe(ScriptFunction{10, &calls});
  event.Subscribe(ScriptFunction{1, &calls});
  EXPECT_TRUE(event.Unsubscribe(ScriptFunction{1, nullptr}));
  event(2);
  // One handler with id 1 and the one with id 10 are left: 1 * 2 + 10 * 2 = 22.
  EXPECT_EQ(calls, 22);
  EXPECT_TRUE(event.Unsubscribe(ScriptFunction{1, nullptr}));
  EXPECT_FALSE(event.Unsubscribe(ScriptFunction{1, nullptr}));
  EXPECT_EQ(event.Subscribe(std::function<void(int)>()), EventToken::None);
}

TEST(Event, AnEndedSubscriptionIsNotReachedByACallUnderWay) {
  Event<> event;
  auto victim = std::make_unique<int>(0);
  Subscription subscription;
  // Unlike Unsubscribe, End also holds for the call under way. Without that, the next handler
  // would follow the pointer that was just reset.
  event.Subscribe([&] { subscription.End(), victim.reset(); });
  subscription = event.Listen([&] { ++*victim; });
  event();
  EXPECT_FALSE(victim);

  // Ended subscriptions do not pile up.
  const auto held = std::make_shared<int>();
  // The returned Subscription is dropped at once and so ends. If ended handlers were kept, held
  // would have about a thousand owners.
  for (int i = 0; i < 1000; ++i) (void)event.Listen([held] {});
  EXPECT_LT(held.use_count(), 10);
}

TEST(Event, AFailingHandlerEndsTheCall) {
  Event<> event;
  int calls = 0;
  event.Subscribe([&] { ++calls; });
  event.Subscribe([] { throw IOError("lost"); });
  event.Subscribe([&] { ++calls; });
  EXPECT_THROW(event(), IOError);
  EXPECT_EQ(calls, 1);
}

TEST(VetoEvent, AsksAllAndPassesWhenAllAgree) {
  VetoEvent<int> may;
  int asked = 0;
  EXPECT_TRUE(may(0));
  may.Subscribe([&](int value) { return ++asked, value > 1; });
  may.Subscribe([&](int value) { return ++asked, value > 0; });
  EXPECT_FALSE(may(1));
  EXPECT_TRUE(may(2));
  // Both handlers are asked in each of the two calls, even when the first has already said no.
  EXPECT_EQ(asked, 4);
}

TEST(Event, ThreadsMaySubscribeWhileOthersRaise) {
  Event<> event;
  std::atomic<int> kept{0};
  const auto work = [&] {
    for (int i = 0; i < 2000; ++i) {
      const EventToken token = event.Subscribe([] {});
      event();
      event.Unsubscribe(token);
    }
    // This handler stays subscribed. If two threads changing the list at once could lose an
    // update, fewer than two would be left at the end.
    event.Subscribe([&] { ++kept; });
  };
  std::thread other(work);
  work();
  other.join();
  // The other thread's calls may already have reached a handler that stayed, so counting starts
  // anew after the join.
  kept = 0;
  event();
  EXPECT_EQ(kept, 2);
}

TEST(EventTest, UnsubscribesAMethodByValue) {
  struct Counter {
    void Add(int amount) { sum += amount; }
    int sum = 0;
  } first, second;
  Event<int> event;
  event.Subscribe(Bind(&first, &Counter::Add));
  event.Subscribe(Bind(&second, &Counter::Add));
  EXPECT_TRUE(event.Unsubscribe(Bind(&first, &Counter::Add)));
  EXPECT_FALSE(event.Unsubscribe(Bind(&first, &Counter::Add)));
  event(3);
  EXPECT_EQ(std::pair(first.sum, second.sum), std::pair(0, 3));
}

TEST(EventTest, TheLastAnswerCounts) {
  AskEvent<int, int> event;
  EXPECT_EQ(event(1), std::nullopt);
  for (const int factor : {2, 3}) event.Subscribe([factor](int value) { return factor * value; });
  EXPECT_EQ(event(5), 15);
}

TEST(EventTest, AnEndedSubscriptionLetsItsCapturesGoOnceItsCallHasReturned) {
  Event<> event;
  const auto captured = New<int>(0);
  Subscription idle = event.Listen([captured] {});
  // Taking busy by reference before it is initialized is fine, since the handler first runs at the
  // call below.
  Subscription busy = event.Listen([captured, &busy] {
    busy.End();
    *captured = static_cast<int>(captured.use_count());
  });
  idle.End();
  event();
  // Inside the handler the owners are the local variable and the running handler's own copy. The
  // copy held by idle went when it ended, and the running one goes once the call returns.
  EXPECT_EQ(*captured, 2);
  EXPECT_EQ(captured.use_count(), 1);
}

TEST(EventTest, AHandlerThatResetsTheRaisedReferenceTakesNothingFromTheNext) {
  Event<Ref<int>> event;
  Ref<int> raised = New<int>(7);
  int seen = 0;
  event.Subscribe([&](const Ref<int>&) { raised = nullptr; });
  event.Subscribe([&](const Ref<int>& value) { seen = *value; });
  // The handlers take a reference to the argument, so the event must hold its own copy, or the
  // first handler would empty what the second reads.
  event(raised);
  EXPECT_EQ(seen, 7);
}

}  // namespace
}  // namespace QuarnCore
