#pragma once

#include <string>
#include <vector>

#include "core/collections/hash_map.h"
#include "engine/audio/sound_source.h"

namespace QuarnCore::Client {

// Sound sources on one scene object, kept by name for reuse. Idle ones are disabled, and keep their volume.
class AudioObjectPool {
 public:
  explicit AudioObjectPool(Ref<Engine::SceneObject> root) : root(std::move(root)) {}

  // An enabled one; none when the root is gone.
  Ref<Engine::SoundSource> Get(const std::string& poolName);
  void Recycle(const Ref<Engine::SoundSource>& source, const std::string& poolName);
  // Makes sure of `count` idle sources.
  void InitOnePool(const std::string& poolName, int32_t count);
  // Destroys every source on the root, also those that were handed out.
  void ClearPool();

 private:
  using Sources = std::vector<Ref<Engine::SoundSource>>;

  Sources& IdleOf(const std::string& poolName);

  const Ref<Engine::SceneObject> root;
  HashMap<std::string, Sources> pool;
};

}  // namespace QuarnCore::Client
