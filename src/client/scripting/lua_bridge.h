#pragma once

#include <functional>

#include "engine/scene/scene_object.h"

// Scripts cannot derive components, so these two hand their notifications to functions. Each may be empty.
namespace QuarnCore::Client::LuaBridge {

using Vorn = Ref<Engine::SceneObject>;
using ObjectAction = std::function<void(const Vorn& object)>;
using FlagAction = std::function<void(const Vorn& object, bool flag)>;

class QueltSimple final : public Engine::Component {
 public:
  // The object's own, or a new one; none without an object.
  static Ref<QueltSimple> Attach(const Vorn& object) {
    return Alive(object) ? object->GetOrAdd<QueltSimple>() : nullptr;
  }

  Any data;  // the script's own
  ObjectAction actionCreated, actionStarted, actionEnabled, actionDisabled, actionDestroyed, actionQuitting;
  FlagAction actionPaused, actionFocused;

  QUARN_DESCRIBED(QueltSimple);

 private:
  void OnCreate() override { Forward(actionCreated); }
  void OnStart() override { Forward(actionStarted); }
  void OnEnable() override { Forward(actionEnabled); }
  void OnDisable() override { Forward(actionDisabled); }
  void OnDestroy() override;
  void OnPause(bool paused) override { Forward(actionPaused, paused); }
  void OnFocus(bool focused) override { Forward(actionFocused, focused); }
  void OnQuit() override { Forward(actionQuitting); }

  // By a copy, since an action may replace itself.
  template <class Action, class... Flag>
  void Forward(Action action, Flag... flag) const {
    if (action) action(Owner(), flag...);
  }
};

class QueltUpdate final : public Engine::Component {
 public:
  static Ref<QueltUpdate> Attach(const Vorn& object) {
    return Alive(object) ? object->GetOrAdd<QueltUpdate>() : nullptr;
  }

  Any data;
  ObjectAction actionUpdate;

  QUARN_DESCRIBED(QueltUpdate);

 private:
  void OnUpdate() override;
  void OnDestroy() override;
};

}  // namespace QuarnCore::Client::LuaBridge
