/*
 * Exposes the red-dot manager to Lua. Scripts fetch it through INSTANCE, and small lambdas turn
 * their nullable texts and lists into the plain strings and vectors that the manager takes. The
 * event-id subscriptions also wrap the script's function in a Subscriber.
 */
#include "client/bindings/script_classes.h"
#include "client/red_dots/red_dot_manager.h"
#include "core/collections/array_list.h"
#include "lua/binder.h"

namespace QuarnCore::Client {
namespace {

using ScriptIds = Ref<ArrayList<Text>>;

// A missing id reads as a blank one, which the cores refuse or leave out.
std::vector<std::string> IdsOf(const ScriptIds& ids) {
  std::vector<std::string> texts;
  // A null list becomes an empty one, whereas a null id inside a list keeps its place as a blank.
  if (!ids) return texts;
  for (const Text& id : *ids) texts.push_back(id.value_or(""));
  return texts;
}

}  // namespace

void BindRedDots(Lua::Binder& binder) {
  using Manager = RedDot::RedDotManager;
  using RedDot::StatusAction;
  using RedDot::Subscriber;
  // clang-format off
  binder.Class<Manager>("Assets.Scripts.RedDot.RedDotManager")
      .StaticProperty("INSTANCE", &Manager::INSTANCE)
      .Method("InitConfig", &Manager::InitConfig)
      .Method("Subscrible", [](Manager& it, Text id, StatusAction action) { it.Subscrible(id.value_or(""), action); })
      .Method("Subscrible", [](Manager& it, ScriptIds ids, StatusAction action) { it.Subscrible(IdsOf(ids), action); })
      .Method("UnSubscrible", [](Manager& it, Text id) { it.UnSubscrible(id.value_or("")); })
      .Method("UnSubscrible", [](Manager& it, ScriptIds ids) { it.UnSubscrible(IdsOf(ids)); })
      .Method("NewSubscribleArray", [](Manager& it, ScriptIds ids, StatusAction action) {
        it.NewSubscribleArray(IdsOf(ids), Subscriber(action));
      })
      .Method("NewSubscribleStr", [](Manager& it, Text id, StatusAction action) {
        it.NewSubscribleStr(id.value_or(""), Subscriber(action));
      })
      .Method("NewUnSubscribleByAction", [](Manager& it, StatusAction action) {
        // This Subscriber is a new object, not the one made when subscribing, so a match has to
        // rest on what it holds and not on its address.
        it.NewUnSubscribleByAction(Subscriber(action));
      })
      .Method("NewUnSubscribleByActionId", [](Manager& it, Text id) { it.NewUnSubscribleByActionId(id.value_or("")); })
      .Method("QueryAllReddotStatus", &Manager::QueryAllReddotStatus)
      .Method("ChangeLocalRedDotStatus", &Manager::ChangeLocalRedDotStatus);
  // clang-format on
}

}  // namespace QuarnCore::Client
