/*
 * Runs the engine's frames in equal steps of time on a manual clock, which advances by the frame's
 * length just before each step. Frames follow one another without a pause, except that they keep
 * to real time while a web request, a connection attempt or a server's response is pending.
 */
#include "fixed_pace.h"

#include <chrono>
#include <thread>

#include "client/network/game_scene_mgr.h"
#include "client/network/vq_net_manage.h"
#include "engine/frame_loop.h"
#include "engine/web/web_request.h"

namespace Program {

using namespace QuarnCore;

namespace {

constexpr int64_t kTicksASecond = 10'000'000;

int64_t StartTicks(std::optional<int64_t> seconds) {
  if (seconds) return Clock::UnixEpochTicks + *seconds * kTicksASecond;
  // Integer division drops the part of a second: 25,999,999 ticks become 20,000,000.
  return Clock::Current().UtcTicks() / kTicksASecond * kTicksASecond;
}

bool AwaitsServer() {
  const auto& net = Client::VQNetManage::Instance();
  return Engine::WebRequest::AnyIsRunning() || net.server_connecting ||
         Client::GameSceneMgr::Instance().Reconnecting() ||
         (net.IsNet() && net.NetClient()->Connector().AwaitsResponse());
}

}  // namespace

FixedPace::FixedPace(int32_t frameMS, std::optional<int64_t> startSeconds)
    : frameMS_(frameMS), clock_(StartTicks(startSeconds)) {}

void FixedPace::Run(Engine::FrameLoop& loop) {
  while (!loop.IsQuitting()) {
    // Taken before the step, so the sleep lasts only for what the frame's work has left over; a
    // frame that took longer than its length does not sleep.
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(frameMS_);
    clock_.AdvanceMS(frameMS_);
    loop.Step(static_cast<float>(frameMS_) / 1000);
    if (AwaitsServer()) std::this_thread::sleep_until(end);
  }
  loop.Finish();
}

}  // namespace Program
