#include <gtest/gtest.h>

#include <future>
#include <thread>

#include "core/errors.h"
#include "core/threading/task_ext.h"

namespace QuarnCore::Threading {
namespace {

TEST(TaskTest, TellsResultAndErrorOnceEach) {
  std::promise<void> open;
  const auto gate = open.get_future().share();
  const auto good = Task<int>::Run([gate] { return gate.wait(), 5; });
  const auto bad = Task<int>::Run([gate]() -> int {
    gate.wait();
    throw IOError("broken");
  });
  EXPECT_FALSE(good.IsCompleted());
  std::promise<std::string> first, second;
  const auto report = [](std::promise<std::string>& told) {
    return [&told](int value, const std::exception_ptr& error) {
      told.set_value(std::to_string(value) + (error ? " " + MessageOf(error) : ""));
    };
  };
  TaskExt::ContinueWithCallback(good, report(first));
  TaskExt::ContinueWithCallback(bad, report(second));
  open.set_value();
  EXPECT_EQ(first.get_future().get(), "5");
  EXPECT_EQ(second.get_future().get(), "0 broken");
  EXPECT_EQ(good.Result(), 5);
  EXPECT_THROW(bad.Result(), IOError);

  std::thread::id thread;
  good.OnComplete([&] { thread = std::this_thread::get_id(); });
  EXPECT_EQ(thread, std::this_thread::get_id()) << "an ended task goes on here and now";
}

}  // namespace
}  // namespace QuarnCore::Threading
