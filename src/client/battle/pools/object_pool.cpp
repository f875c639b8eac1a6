/*
 * Keeps one list of pools per engine and empties them all when the platform reports low memory.
 */
#include "client/battle/pools/object_pool.h"

#include <vector>

#include "core/event.h"
#include "engine/log/engine_log.h"
#include "engine/platform/application.h"

namespace QuarnCore::Client::Battles {
namespace {

struct PoolRegistry {
  std::vector<ICleanable*> pools;
  Subscription onLowMemory = Engine::Application::OnLowMemory().Listen(&PoolSystem::Clear);
};

}  // namespace

void PoolSystem::Register(ICleanable& pool) {
  // The registry holds bare pointers and nothing takes one out, so a pool must live as long as the
  // registry.
  Engine::PerEngine<PoolRegistry>().pools.push_back(&pool);
}

void PoolSystem::Clear() {
  for (ICleanable* pool : Engine::PerEngine<PoolRegistry>().pools) pool->Clear();
}

void ReportSecondRelease() {
  Engine::EngineLog::Error("The object has been released!");
}

}  // namespace QuarnCore::Client::Battles
