/*
 * Checks two dispatchers directly, with no connection: pushes given to NotifyInvokers must reach
 * the matching listeners as objects or as binary messages, and requests opened in a
 * RequestListener must each end once, by response, timeout or disposal.
 */
#include <gtest/gtest.h>

#include "core/time/clock.h"
#include "net/dispatch/notify_invokers.h"
#include "net/dispatch/request_listener.h"
#include "net/messages.h"
#include "support/core/log_recorder.h"

namespace QuarnCore::IO::Utils {
namespace {

TEST(NotifyInvokersTest, DeliversToTheRoutesInTheFormThatEachAsksFor) {
  const auto types = Game::Codec();
  IOStreamPool pool(*types, false);
  NotifyInvokers pushes(pool);
  std::string seen;
  const auto typed = [&](const char* name) {
    return [&seen, name](const Ref<ISerializable>& push) { seen += name + *As<Game::News>(push)->text + " "; };
  };
  const auto below = pushes.ListenPush(&TypeOf<Game::News>(), 0, typed("below:"), nullptr, true);
  pushes.ListenPush(nullptr, Game::kNews, typed("exact:"), nullptr, false);
  // A null type and route 0 match whatever route a push has. The expected text has this listener's
  // entry before the typed one's, though it was added later.
  const auto all = pushes.ListenPush(
      nullptr, 0, nullptr, [&](const BinaryMessage& push) { seen += "all:" + std::to_string(push.Route()) + " "; },
      false);

  const auto gossip = New<Game::Gossip>();
  gossip->text = "psst";
  pushes.Notify(gossip);
  pushes.Notify(pool.ToBinary(*gossip));
  pushes.Notify(New<Game::Unknown>());
  pushes.Notify(BinaryMessage::FromRoute(Game::kNone));
  EXPECT_EQ(std::exchange(seen, ""), "all:7 below:psst all:7 below:psst ");

  // Disposes a listener in the middle of a delivery: below must not be called for this push any
  // more, which leaves a single all:7.
  pushes.ListenPush(
      nullptr, 0, [&](auto&) { below->Dispose(); }, nullptr, false);
  pushes.Notify(gossip);
  pushes.ClearPush();
  pushes.Notify(gossip);
  EXPECT_EQ(seen, "all:7 ");
  EXPECT_TRUE(all->IsDisposed());
}

TEST(RequestListenerTest, EndsEachRequestOnceThoughEveryCallbackFails) {
  const LogRecorder log;
  ManualClock clock;
  RequestListener<int> requests(1000);
  std::vector<std::string> ended;
  int32_t id = -1;
  const auto open = [&](int count) {
    while (count-- > 0) {
      requests.Listen(
          [&](int response, const std::exception_ptr& error) {
            ended.push_back(error ? MessageOf(error) : std::to_string(response));
            throw Exception("careless");
          },
          id);
    }
  };
  EXPECT_FALSE(requests.Listen(nullptr, id) || id != 0);
  open(3);
  clock.AdvanceMS(1000);
  requests.CheckRequestTimeout();
  EXPECT_TRUE(requests.OnHandleResponse(1, 42, nullptr));
  open(2);
  // Requests 1 to 3 are now 1001 ms old, over the limit of 1000, while 4 and 5 are 1 ms old and
  // stay open until Dispose. The earlier check, at exactly 1000 ms, ended none.
  clock.AdvanceMS(1);
  requests.CheckRequestTimeout();
  EXPECT_FALSE(requests.OnHandleResponse(2, 42, nullptr));
  requests.Dispose();
  std::ranges::sort(ended);
  EXPECT_EQ(ended, (std::vector<std::string>{"42", "RequestInterruptedException : 4", "RequestInterruptedException : 5",
                                             "RequestTimeoutException : 2", "RequestTimeoutException : 3"}));
  EXPECT_TRUE(log.Contains("careless"));
}

}  // namespace

}  // namespace QuarnCore::IO::Utils
