/*
 * Drives the systems from one component's frame update. Driver, system list and serial counter lie
 * together in one World per engine, so a lost driver can be replaced while the others stay.
 */
#include "client/battle/frame/world_system.h"

#include <algorithm>

#include "engine/frame/frame_time.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE(WorldSystemImpl) {
  d.Class("Code.System.World.WorldSystemImpl", Base<Engine::Component>);
}

namespace {

struct World {
  Ref<WorldSystemImpl> driver;
  std::vector<Ref<BaseSystem>> systems;
  int64_t serial = 0;
};

}  // namespace

void BaseSystem::Disposing() {
  WorldSystem::ReleaseSystem(*this);
}

void WorldSystemImpl::OnUpdate() {
  const std::vector<Ref<BaseSystem>> systems = WorldSystem::Systems();  // they may make and release others
  for (const Ref<BaseSystem>& system : systems) {
    // Guarded one by one, so a failing system doesn't keep the rest from updating.
    Engine::Guarded([&] { system->Update(Engine::FrameTime::Seconds()); });
  }
}

Ref<WorldSystemImpl> WorldSystem::Inst() {
  Ref<WorldSystemImpl>& driver = Engine::PerEngine<World>().driver;
  if (!Engine::Alive(driver)) {
    const auto object = Engine::SceneObject::Create("[WorldSystem]");
    object->SurvivesSceneLoads = true;
    driver = object->Add<WorldSystemImpl>();
  }
  return driver;
}

int64_t WorldSystem::GenerateSerial() {
  // Makes sure the driver exists, without which nothing would be updated.
  Inst();
  return ++Engine::PerEngine<World>().serial;
}

std::vector<Ref<BaseSystem>>& WorldSystem::Systems() {
  return Engine::PerEngine<World>().systems;
}

void WorldSystem::Add(const Ref<BaseSystem>& system) {
  Inst();
  // In the list before Create, so its OnCreate can already find it there.
  Systems().insert(Systems().begin(), system);
  system->Create();
}

void WorldSystem::ReleaseSystem(const BaseSystem& system) {
  const auto found = std::ranges::find(Systems(), &system, [](const Ref<BaseSystem>& each) { return each.get(); });
  if (found == Systems().end()) return;
  // Keeps the system alive once it is erased. Erasing comes first because Dispose leads back here
  // through Disposing, and that second call must find nothing.
  const Ref<BaseSystem> released = *found;
  Systems().erase(found);
  released->Dispose();
}

}  // namespace QuarnCore::Client::Battles
