/*
 * Connects scene objects with the event bus in both directions. EventFirer turns a message to its
 * object into a bus event, and EventFunction turns a bus event into actions on its object. The two
 * can be chained: the action FireClick sends "OnClick", which an EventFirer on the same object
 * passes on under the name in `onClick`.
 */
#include "client/ui/relays/bus_relays.h"

#include "client/adapter/hollen_helper.h"
#include "client/events/event_manager.h"
#include "engine/scene/scene_object.h"
#include "reflection/access/conversions.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(EventFirer) {
  d.Class("EventFirer", Base<Engine::Component>);
  QUARN_FIELD(onClick);
  QUARN_FIELD(onDoubleClick);
  QUARN_FIELD(onHover);
  QUARN_FIELD(onPress);
  QUARN_FIELD(onSelect);
  QUARN_FIELD(onScroll);
  QUARN_FIELD(onDrag);
  QUARN_FIELD(onDrop);
  QUARN_FIELD(onInput);
  QUARN_FIELD(onKey);
  d.Method("OnClick", &EventFirer::OnClick);
  d.Method("OnDoubleClick", &EventFirer::OnDoubleClick);
  d.Method("OnHover", &EventFirer::OnHover);
  d.Method("OnPress", &EventFirer::OnPress);
  d.Method("OnSelect", &EventFirer::OnSelect);
  d.Method("OnScroll", &EventFirer::OnScroll);
  d.Method("OnDrag", &EventFirer::OnDrag);
  d.Method("OnDrop", &EventFirer::OnDrop);
  d.Method("OnInput", &EventFirer::OnInput);
  d.Method("OnKey", &EventFirer::OnKey);
}

QUARN_DESCRIBE(EventFunction) {
  d.Class("EventFunction", Base<Engine::Component>);
  QUARN_FIELD(eventName);
  QUARN_FIELD(actions);
}

QUARN_DESCRIBE_ENUM(EventFunction::Actions) {
  d.Enum("EventFunction+Actions");
  QUARN_VALUE(ActiveAllChild);
  QUARN_VALUE(InactiveAllChild);
  QUARN_VALUE(BringToForward);
  QUARN_VALUE(DestroySelfVorn);
  QUARN_VALUE(DestroySelfComponent);
  QUARN_VALUE(FireClick);
}

void EventFirer::OnDrag(Engine::Vector2 delta) {
  Fire(onDrag, {delta});
}

void EventFirer::OnDrop(const Ref<Engine::SceneObject>& go) {
  Fire(onDrop, {go});
}

void EventFirer::OnKey(Engine::Key key) {
  Fire(onKey, {CUtils::EnumToString(key)});
}

// A scroll by 0.5 arrives as the scene object followed by 0.5, a click as the scene object alone.
void EventFirer::Fire(const std::string& eventName, std::vector<Any> data) {
  if (eventName.empty()) return;
  data.insert(data.begin(), Owner());
  EventManager::Fire(eventName, std::move(data));
}

// Subscribes at once if the object is already active. An OnEnable that follows finds
// `unsubscribe_` set and does not subscribe a second time.
void EventFunction::OnCreate() {
  if (Owner()->IsActiveInTree()) OnEnable();
}

void EventFunction::OnEnable() {
  if (unsubscribe_ || eventName.empty()) return;
  // The bus holds only a weak reference, so a subscription does not keep the component alive.
  const EventManager::EvtCallback callback = [weak = WeakRef<EventFunction>(RefTo(this))](const auto&) {
    if (const auto self = weak.lock(); Alive(self)) self->RunActions();
  };
  EventManager::Subscribe(eventName, callback, true);
  // Keeps the name it subscribed with, because `eventName` may change in the meantime; a new name
  // counts from the next time it is enabled.
  unsubscribe_ = [name = eventName, callback] { EventManager::Unsubscribe(name, callback); };
}

void EventFunction::OnDisable() {
  // Emptied before the call, so the OnDisable that OnDestroy makes after an earlier one does
  // nothing.
  if (const auto unsubscribe = std::exchange(unsubscribe_, nullptr)) unsubscribe();
}

// The object and the array are held here because an action may destroy the component or a click
// handler may replace `actions`. Destroying does not end the loop: a FireClick that follows is
// still sent.
void EventFunction::RunActions() {
  const Ref<Engine::SceneObject> object = Owner();
  const Ref<Array<Actions>> steps = actions;
  for (const Actions action : *steps) {
    if (action == Actions::FireClick) object->Send("OnClick");
    if (action == Actions::DestroySelfComponent) Hollen3D::HollenHelper::Destroy(RefTo(this));
    if (action == Actions::DestroySelfVorn) Hollen3D::HollenHelper::Destroy(object);
  }
}

}  // namespace QuarnCore::Client
