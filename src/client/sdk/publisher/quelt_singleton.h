#pragma once

#include <string>
#include <utility>

#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

// The base of a described component T that exists once. A second one is logged and destroyed.
template <class T>
class QueltSingleton : public Engine::Component {
 public:
  // The one in the scene, or else a new one on an object of its own.
  static Ref<T> Instance() {
    State& state = Engine::PerEngine<State>();
    if (!Alive(state.m_Instance)) state.m_Instance = Engine::Scene::Current().First<T>();
    if (!state.m_Instance) {
      Engine::EngineLog::Warning("No instance of " + TypeName() + ", a temporary one is created.");
      state.isTemporaryInstance = true;
      state.m_Instance = Engine::SceneObject::Create("Temp Instance of " + TypeName())->template Add<T>();
    }
    if (!Alive(state.m_Instance)) {
      Engine::EngineLog::Error("Problem during the creation of " + TypeName());
      return nullptr;
    }
    state.m_Instance->InitOnce(state);
    return state.m_Instance;
  }
  static bool isTemporaryInstance() { return Engine::PerEngine<State>().isTemporaryInstance; }

  // Runs once for each T, however often the instance is made.
  virtual void Init() {}

 protected:
  void OnCreate() override {
    State& state = Engine::PerEngine<State>();
    if (Alive(state.m_Instance) && state.m_Instance.get() != this) {
      Engine::EngineLog::Error("Another instance of " + TypeName() + " is already exist! Destroying self...");
      return Engine::DestroyNow(Engine::RefTo(this));
    }
    state.m_Instance = Engine::RefTo(static_cast<T*>(this));
    InitOnce(state);
  }
  void OnQuit() override { Engine::PerEngine<State>().m_Instance = nullptr; }

 private:
  struct State {
    Ref<T> m_Instance;
    bool isTemporaryInstance = false;
    bool _isInitialized = false;
  };

  static std::string TypeName() { return std::string(TypeOf<T>().Name()); }

  void InitOnce(State& state) {
    if (std::exchange(state._isInitialized, true)) return;
    Owner()->SurvivesSceneLoads = true;
    Init();
  }
};

}  // namespace QuarnCore::Client
