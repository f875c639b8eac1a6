/*
 * Keeps one host component per engine, whose late update hands the current time to the time
 * manager.
 */
#include "client/time/timer.h"

#include "client/time/time_manager.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/per_engine.h"
#include "engine/scene/scene_object.h"

namespace QuarnCore::Client {
namespace {

struct TimerHost {
  Ref<Timer> _instance;
};

}  // namespace

void Timer::CreateTimer() {
  Ref<Timer>& host = Engine::PerEngine<TimerHost>()._instance;
  if (!Alive(host) || host->IsRetired()) host = Engine::SceneObject::Create("timer")->Add<Timer>();
}

void Timer::Dispose() {
  // The reference is emptied before the object is destroyed, so a later CreateTimer builds a new
  // host instead of finding this one.
  const Ref<Timer> host = std::exchange(Engine::PerEngine<TimerHost>()._instance, nullptr);
  if (Alive(host)) Engine::Destroy(host->Owner());
}

void Timer::OnCreate() {
  Owner()->SurvivesSceneLoads = true;
}

void Timer::OnLateUpdate() {
  TimeManager::CheckTime(DateTime::Now(), Engine::FrameTime::RealSeconds());
}

}  // namespace QuarnCore::Client
