#pragma once

#include <functional>
#include <string>

#include "core/collections/array.h"
#include "engine/input/input.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

// Two components that tie scene objects to the client's event bus without a script.
namespace QuarnCore::Client {

// Fires an event for each message: "OnClick" fires the one named by `onClick`, and so on. The event's data is the scene
// object, then the message's argument. An empty name fires nothing.
class EventFirer final : public Engine::Component {
 public:
  std::string onClick, onDoubleClick, onHover, onPress, onSelect, onScroll, onDrag, onDrop, onInput, onKey;

  void OnClick() { Fire(onClick); }
  void OnDoubleClick() { Fire(onDoubleClick); }
  void OnHover(bool isOver) { Fire(onHover, {isOver}); }
  void OnPress(bool isPressed) { Fire(onPress, {isPressed}); }
  void OnSelect(bool selected) { Fire(onSelect, {selected}); }
  void OnScroll(float delta) { Fire(onScroll, {delta}); }
  void OnDrag(Engine::Vector2 delta);
  void OnDrop(const Ref<Engine::SceneObject>& go);
  void OnInput(const std::string& text) { Fire(onInput, {text}); }
  // By the key's name.
  void OnKey(Engine::Key key);

  QUARN_DESCRIBED(EventFirer);

 private:
  void Fire(const std::string& eventName, std::vector<Any> data = {});
};

// Runs its actions in order whenever the event is fired, for as long as it is enabled.
class EventFunction final : public Engine::Component {
 public:
  // The first three have no effect.
  enum class Actions : int32_t {
    ActiveAllChild = 0,
    InactiveAllChild = 1,
    BringToForward = 2,
    DestroySelfVorn = 3,
    DestroySelfComponent = 4,
    FireClick = 5,
  };

  std::string eventName;
  Ref<Array<Actions>> actions = New<Array<Actions>>(1);

  QUARN_DESCRIBED(EventFunction);

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override { OnDisable(); }
  void RunActions();

  // Set while it is subscribed. A BusSubscription would miss an event whose handlers switch the object off and on.
  std::function<void()> unsubscribe_;
};
QUARN_DESCRIBED_ENUM(EventFunction::Actions);

}  // namespace QuarnCore::Client
