#include "engine/frame_loop.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "core/time/longest_step.h"
#include "engine/assets/load_request.h"
#include "engine/audio/sound_source.h"
#include "engine/engine_types.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/per_engine.h"
#include "engine/frame/routine.h"
#include "engine/immediate_gui/gui.h"
#include "engine/input/input.h"
#include "engine/log/engine_log.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/tween.h"
#include "engine/physics/physics.h"
#include "engine/pictures/capture.h"
#include "engine/platform/bridge.h"
#include "engine/scene/scene.h"
#include "engine/ui/phases.h"
#include "engine/view/debug_lines.h"
#include "engine/web/web_request.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Engine {
namespace {

constexpr float kShortestFrame = 0.001f;
constexpr float kLongestFrame = kLongestStepMS / 1000.0f;

std::atomic<FrameLoop*> livingLoop{nullptr};
thread_local bool isMainThread = false;

void EndEngine() {
  Detail::DropEngineStates();
  isMainThread = false;
  livingLoop = nullptr;
}

}  // namespace

// One frame. A failing notification is logged, and the frame goes on.
void FrameLoop::RunPhases(float seconds, float share) {
  Scene& scene = Scene::Current();

  // 1. What has come from outside.
  FrameTime::BeginFrame(seconds, share);
  DebugLines::Expire();
  Input::BeginFrame();
  EngineLog::ReportQueuedLines();
  WebRequest::AdvanceAll();
  LoadRequest::FinishStarted();
  Bridge::DeliverMessages();

  // 2. The start of new components.
  scene.StartNewComponents();

  // 3. Fixed steps.
  while (FrameTime::TakeFixedStep()) {
    scene.Call(Phase::FixedStep);
    Physics::Step();
    Routine::ResumeAll(Wait::Point::FixedStep);
  }

  // 4. Pointer events to widgets.
  Ui::DeliverInput();

  // 5. The update.
  scene.Call(Phase::Update);
  Guarded([&] { OnUpdate(FrameTime::Seconds()); });

  // 6. What moves by itself.
  Routine::ResumeAll(Wait::Point::AfterUpdate);
  Tween::AdvanceAll();
  ClipPlayer::AdvanceAll();
  Animator::AdvanceAll();
  SoundSource::AdvanceAll();

  // 7. The late update.
  scene.Call(Phase::LateUpdate);
  Guarded([&] { OnLateUpdate(FrameTime::Seconds()); });

  // 8. Timers, transitions and pending creations of widgets.
  Ui::Advance();

  // 9. The immediate GUI.
  Gui::RunPasses();

  // 10. The end: routines, captures, destruction.
  Routine::ResumeAll(Wait::Point::EndOfFrame);
  Capture::TakeRequested();
  scene.DestroyRetired();
}

FrameLoop::FrameLoop(ApplicationSettings settings) {
  if (FrameLoop* none = nullptr; !livingLoop.compare_exchange_strong(none, this)) {
    throw InvalidOperationError("Only one engine lives at a time");
  }
  isMainThread = true;
  Detail::OpenEngineStates();
  try {
    EngineLog::Open(settings.PrintLog);
    Application::Open(std::move(settings));
    FrameTime::Open();
    Reflection::ReflectionUtil::RegistAssembly(EngineTypes());
  } catch (...) {
    EndEngine();
    throw;
  }
}

FrameLoop::~FrameLoop() {
  Scene::Current().DestroyAll();
  Guarded([&] { OnEnd(); });
  Scene::Current().DestroyAll();  // what was made meanwhile
  OnUpdate.Clear();
  OnLateUpdate.Clear();
  OnQuit.Clear();
  OnEnd.Clear();
  EndEngine();
}

FrameLoop& FrameLoop::Current() {
  FrameLoop* loop = livingLoop;
  if (!loop) throw InvalidOperationError("No engine lives");
  return *loop;
}

bool FrameLoop::Exists() {
  return livingLoop != nullptr;
}

bool FrameLoop::IsMainThread() {
  return isMainThread;
}

void FrameLoop::Run(int64_t frames) {
  using Steady = std::chrono::steady_clock;
  using Seconds = std::chrono::duration<float>;
  const int64_t first = frames_;
  Steady::time_point begin = Steady::now();
  Steady::time_point previous = begin;
  Steady::time_point end = begin;  // of the previous one
  while (!quit_ && (frames <= 0 || frames_ - first < frames)) {
    const float seconds = std::max(Seconds(begin - previous).count(), kShortestFrame);
    Step(frames_ == first ? 0 : std::min(seconds, kLongestFrame), Seconds(begin - end).count() / seconds);
    previous = begin;
    end = Steady::now();
    if (TargetFrameRate > 0) {
      std::this_thread::sleep_until(begin + std::chrono::microseconds(1'000'000 / TargetFrameRate));
    }
    begin = Steady::now();
  }
  Finish();
}

void FrameLoop::Step(float seconds, float share) {
  if (inFrame_) throw InvalidOperationError("A frame is under way");
  if (!(seconds >= 0) || std::isinf(seconds)) throw ArgumentOutOfRangeError("No length of a frame");
  inFrame_ = true;
  Guarded([&] { RunPhases(seconds, share); });
  inFrame_ = false;
  ++frames_;
}

void FrameLoop::Finish() {
  if (std::exchange(finished_, true)) return;
  Scene::Current().NotifyQuit();
  Guarded([&] { OnQuit(); });
  EngineLog::ReportQueuedLines();
}

}  // namespace QuarnCore::Engine
