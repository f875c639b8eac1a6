#pragma once

#include <vector>

#include "core/disposable.h"
#include "engine/frame/per_engine.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client::Battles {

// Work for every frame that belongs to no scene object. Disposing it takes it out of the world.
class BaseSystem : public Disposable {
 public:
  void Create() { OnCreate(); }
  void Update(float deltaTime) {
    if (!IsDisposed()) OnUpdate(deltaTime);
  }

 protected:
  void Disposing() override;
  virtual void OnCreate() {}
  virtual void OnUpdate(float /*deltaTime*/) {}
};

// Updates the systems, the newest first.
class WorldSystemImpl final : public Engine::Component {
 public:
  QUARN_DESCRIBED(WorldSystemImpl);

 private:
  void OnUpdate() override;
};

class WorldSystem {
 public:
  // On the object "[WorldSystem]", which is made when there is none. The systems outlast it.
  static Ref<WorldSystemImpl> Inst();
  // 1, 2, 3, ...
  static int64_t GenerateSerial();

  template <std::derived_from<BaseSystem> T>
  static Ref<T> CreateSystem() {
    const auto system = New<T>();
    Add(system);
    return system;
  }
  template <std::derived_from<BaseSystem> T>
  static Ref<T> GetOrCreateSystem() {
    for (const Ref<BaseSystem>& system : Systems()) {
      if (Ref<T> found = As<T>(system)) return found;
    }
    return CreateSystem<T>();
  }
  // Disposes it; nothing happens for one that is not in the world.
  static void ReleaseSystem(const BaseSystem& system);

 private:
  friend class WorldSystemImpl;

  static void Add(const Ref<BaseSystem>& system);
  static std::vector<Ref<BaseSystem>>& Systems();
};

template <class T>
class SingleSystem : public BaseSystem {
 public:
  static T& Inst() {
    struct Slot {
      Ref<T> _inst = WorldSystem::GetOrCreateSystem<T>();
    };
    return *Engine::PerEngine<Slot>()._inst;
  }
};

}  // namespace QuarnCore::Client::Battles
