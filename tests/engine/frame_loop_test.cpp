#include "engine/frame_loop.h"

#include <gtest/gtest.h>

#include <string>

namespace QuarnCore::Engine {
namespace {

TEST(FrameLoopTest, RunsThePhasesInOrderUntilQuit) {
  FrameLoop loop;
  loop.TargetFrameRate = 0;
  std::string trace;
  loop.OnLateUpdate.Subscribe([&](float) { trace += "l"; });
  loop.OnUpdate.Subscribe([&](float) {
    trace += "u";
    if (loop.FrameCount() == 2) loop.Quit();
  });
  loop.OnQuit.Subscribe([&] { trace += "q"; });
  loop.Run();
  EXPECT_EQ(trace, "ulululq");
  EXPECT_EQ(loop.FrameCount(), 3);
}

TEST(FrameLoopTest, EndsAfterTheFramesAskedFor) {
  FrameLoop loop;
  loop.TargetFrameRate = 0;
  loop.Run(5);
  EXPECT_EQ(loop.FrameCount(), 5);
}

}  // namespace
}  // namespace QuarnCore::Engine
