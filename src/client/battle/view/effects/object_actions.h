#pragma once

#include <memory>
#include <vector>

#include "client/battle/pools/object_pool.h"
#include "client/battle/vocabulary.h"

namespace QuarnCore::Engine {
class ShapeRenderer;
}

namespace QuarnCore::Client::Battles {

// Something that a model shows for a while. It comes from its ObjectPool, and `Dispose` brings it back.
class ObjectAction : public ICleanable, public std::enable_shared_from_this<ObjectAction> {
 public:
  bool IsDone = false;

  void Update(int32_t deltaMS);
  void Clear() override;
  void Dispose();

 protected:
  // Over the shapes of the object and its active descendants.
  void Begin(const SceneObject& go, int32_t durationMS);
  // `left` falls from 1 to 0.
  virtual void Show(Engine::ShapeRenderer& renderer, float left) const = 0;
  virtual void OnClear() {}
  virtual void Disposing() = 0;
  void ShowAll(float left) const;

 private:
  std::vector<Ref<Engine::ShapeRenderer>> _renderers;
  int32_t _durationMaxMS = 0;
  int32_t _durationMS = 0;  // what is left
};

// The model fades away.
class ObjectDeadAction final : public ObjectAction {
 public:
  void Init(const SceneObject& go, int32_t durationMS) { Begin(go, durationMS); }

 private:
  void Show(Engine::ShapeRenderer& renderer, float left) const override;
  void Disposing() override { ObjectPool<ObjectDeadAction>::Release(StaticCast<ObjectDeadAction>(shared_from_this())); }
};

// The model turns red and back to white; it is white again also when it is disposed early.
class ObjectHitBlinAction final : public ObjectAction {
 public:
  static constexpr int32_t MAX_DURATION = 150;

  void Init(const SceneObject& go) { Begin(go, MAX_DURATION); }

 private:
  void Show(Engine::ShapeRenderer& renderer, float left) const override;
  void OnClear() override { ShowAll(0); }
  void Disposing() override {
    ObjectPool<ObjectHitBlinAction>::Release(StaticCast<ObjectHitBlinAction>(shared_from_this()));
  }
};

// The actions of one view: at most one of each class.
class BattleObjectAction {
 public:
  // Takes the place of the one of its class, which is disposed only with `overlay`.
  void DoObjectAction(Ref<ObjectAction> action, bool overlay);
  // Those that are done are disposed.
  void Update(int32_t deltaMS);
  void Clear();

 private:
  std::vector<Ref<ObjectAction>> _actions;
};

}  // namespace QuarnCore::Client::Battles
