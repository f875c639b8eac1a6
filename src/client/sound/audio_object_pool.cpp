/*
 * Hands out the sound source that has been idle longest under a name, and adds a new one to the
 * root only when none is left.
 */
#include "client/sound/audio_object_pool.h"

#include <algorithm>

#include "engine/scene/scene_object.h"

namespace QuarnCore::Client {

Ref<Engine::SoundSource> AudioObjectPool::Get(const std::string& poolName) {
  if (!Alive(root)) return nullptr;
  Sources& idle = IdleOf(poolName);
  std::erase_if(idle, [](const auto& source) { return !Alive(source); });
  if (idle.empty()) return root->Add<Engine::SoundSource>();
  const Ref<Engine::SoundSource> source = idle.front();
  idle.erase(idle.begin());
  source->SetEnabled(true);
  return source;
}

void AudioObjectPool::Recycle(const Ref<Engine::SoundSource>& source, const std::string& poolName) {
  source->SetEnabled(false);
  Sources& idle = IdleOf(poolName);
  // A second return of the same source must not list it twice, or two callers could get it at
  // once.
  if (std::ranges::count(idle, source) == 0) idle.push_back(source);
}

void AudioObjectPool::InitOnePool(const std::string& poolName, int32_t count) {
  // All are taken before the first goes back; otherwise each Get would return the one just
  // recycled.
  Sources taken;
  while (std::ssize(taken) < count) taken.push_back(Get(poolName));
  for (const auto& source : taken) Recycle(source, poolName);
}

void AudioObjectPool::ClearPool() {
  pool.Clear();
  if (!Alive(root)) return;
  // Walks a copy, since destroying a component may change the root's own list.
  for (const Ref<Engine::Component>& component : std::vector(root->Components())) {
    if (As<Engine::SoundSource>(component)) Engine::Destroy(component);
  }
}

auto AudioObjectPool::IdleOf(const std::string& poolName) -> Sources& {
  pool.TryAdd(poolName, {});
  return pool.At(poolName);
}

}  // namespace QuarnCore::Client
