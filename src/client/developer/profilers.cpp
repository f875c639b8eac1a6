/*
 * Times nested stretches of work with a stack: a begin pushes a name and the real time, an end
 * pops the newest entry and logs the difference in seconds. Ends carry no name, so they must
 * mirror the begins in reverse order.
 */
#include "client/developer/profilers.h"

#include "core/collections/stack.h"
#include "core/text/text_arg.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Client {
namespace {

struct OpenSample {
  std::string name;
  float startTime = 0;
};

}  // namespace

void MProfiler::BeginSample(const std::string& name) {
  Engine::PerEngine<Stack<OpenSample>>().Push({FLAG + name, Engine::FrameTime::RealSeconds()});
}

void MProfiler::EndSample() {
  const OpenSample sample = Engine::PerEngine<Stack<OpenSample>>().Pop();
  const float seconds = Engine::FrameTime::RealSeconds() - sample.startTime;
  Engine::EngineLog::Info(FormatText("{0} cost {1} 秒", sample.name, seconds));
}

}  // namespace QuarnCore::Client
