/*
 * Builds trigger events in memory from a plain `Script`, without any data files. `Node` finds a
 * node type by its short name, creates it and sets its fields through reflection, turning plain
 * values into literal nodes where a field wants nodes. Other functions wrap a test's callbacks as
 * actions and triggers, to observe what an executor does. `EventOf` puts the finished nodes behind
 * the interface of an event's data.
 */
#include "support/trigger/scripts.h"

#include <algorithm>

#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"
#include "trigger/nodes/operands.h"
#include "trigger/trigger_types.h"

namespace QuarnCore::Scripts {
namespace {

using namespace EventTrigger;

// The callback is invoked without a check, so it must be set before the action runs, as `Call`
// does.
struct CallAction final : AbstractAction {
  Callback callback;
  QUARN_NODE(CallAction) { d.Node("call", "tests", "call"); }
  void DoAction(EventExecutor& api, const SharedArguments& args) const override { callback(api, *args); }
};

// Either callback may be empty; that step then does nothing.
struct WatchingTrigger final : AbstractTrigger {
  Callback onListen;
  std::function<void()> onDispose;
  QUARN_NODE(WatchingTrigger) { d.Node("watch", "tests", "watch"); }
  void Listen(EventExecutor& api, const SharedArguments& args) const override {
    if (onListen) onListen(api, *args);
  }
  void Dispose(EventExecutor&) const override {
    if (onDispose) onDispose();
  }
};

template <class T>
NodeList<T> NodesOf(const std::vector<Any>& nodes) {
  const auto list = NewList<T>();
  for (const Any& node : nodes) list->Add(node.As<Ref<T>>());
  return list;
}

// Holds its own copy of the script, so the setters don't touch the caller's. The node lists are
// built once, on construction. Comment and tree path are none, and setting them has no effect.
class ScriptEvent final : public IEventDataNode {
 public:
  explicit ScriptEvent(const Script& script) : script_(script) {
    for (const Any& value : script.conditions) {
      // A script gives its conditions as values, and each is wrapped here: true becomes a
      // BooleanCondition whose `Value` is true. An empty entry stays a null condition in the list.
      conditions_->Add(value ? Node("BooleanCondition", {{"Value", value}}).As<Ref<AbstractCondition>>() : nullptr);
    }
  }
  Text EventName() const override { return script_.name; }
  void SetEventName(Text value) override { script_.name = value.value_or(""); }
  bool EventIsActive() const override { return script_.active; }
  void SetEventIsActive(bool value) override { script_.active = value; }
  Text EventComment() const override { return std::nullopt; }
  void SetEventComment(Text) override {}
  Text EventTreePath() const override { return std::nullopt; }
  void SetEventTreePath(Text) override {}
  int32_t EventDelayTimeMS() const override { return script_.delayMS; }
  void SetEventDelayTimeMS(int32_t value) override { script_.delayMS = value; }
  NodeList<EventLocalVar> EventLocalVars() const override { return locals_; }
  NodeList<AbstractTrigger> EventTriggers() const override { return triggers_; }
  NodeList<AbstractCondition> EventConditions() const override { return conditions_; }
  NodeList<AbstractAction> EventActions() const override { return actions_; }

 private:
  Script script_;
  // The lists read `script_`, not the constructor's argument, so it has to stay declared before
  // them.
  NodeList<EventLocalVar> locals_ = NodesOf<EventLocalVar>(script_.locals);
  NodeList<AbstractTrigger> triggers_ = NodesOf<AbstractTrigger>(script_.triggers);
  NodeList<AbstractCondition> conditions_ = NewList<AbstractCondition>();
  NodeList<AbstractAction> actions_ = NodesOf<AbstractAction>(script_.actions);
};

const Type& NodeType(std::string name) {
  Reflection::ReflectionUtil::RegistAssembly(TriggerTypes());
  // Type names join a nested type to its outer one with a plus: "Outer.Inner" is looked up as
  // "Outer+Inner". A name therefore can't carry a namespace of its own.
  std::ranges::replace(name, '.', '+');
  // The first namespace that knows the name wins.
  for (const char* space : {"QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.", "QuarnCore.EventTrigger.Data."}) {
    if (const Type* type = Reflection::ReflectionUtil::GetType(space + name)) return *type;
  }
  throw ArgumentError("There is no node " + name);
}

// Makes a value suit the type of its place. A list is rebuilt as the place's own list type, item
// by item and to any depth, so its place must be a list too. For a list of value nodes, the items
// 1 and 2 become two literals; for a list of integers they stay as they are.
Any Fitted(const Any& value, const Type& place) {
  if (Ref<ArrayList<Any>> items; value && value.TryGet(items)) {
    const Any list = place.Create();
    for (const Any& item : *items) place.List()->add(list.Address(), Fitted(item, place.List()->element()));
    return list;
  }
  return TypeOf<AbstractValue>().Accepts(place) ? AsNode(value) : value;
}

}  // namespace

Any Node(std::string_view name, const std::vector<FieldValue>& fields) {
  const Any node = NodeType(std::string(name)).Create();
  for (const FieldValue& field : fields) SetField(node, field);
  return node;
}

void SetField(const Any& node, const FieldValue& field) {
  const FieldInfo* info = Reflection::PropertyUtil::GetField(*node.GetType(), field.name);
  // A misspelt field name fails here, while the test builds its node, and not later as a field
  // that silently kept its default.
  if (!info) throw ArgumentError(node.GetType()->FullName() + " has no field " + std::string(field.name));
  info->SetValue(node.Address(), Fitted(field.value, info->FieldType()));
}

Any ListOf(std::initializer_list<Any> items) {
  // The list is untyped until `SetField` fits it to a field.
  return New<ArrayList<Any>>(items);
}

// Only these four types become literals. Everything else, finished nodes included, comes back
// unchanged.
Any AsNode(const Any& value) {
  if (value.Is<bool>()) return Literal(value.As<bool>());
  if (value.Is<int32_t>()) return Literal(value.As<int32_t>());
  if (value.Is<float>()) return Literal(value.As<float>());
  if (value.Is<SharedText>()) return Literal(value.As<SharedText>());
  return value;
}

std::string SentenceOf(const Any& node) {
  // The node has to be an EventExternalizable.
  return node.As<Ref<EventExternalizable>>()->ToString();
}

Any Call(Callback callback) {
  const auto action = New<CallAction>();
  action->callback = std::move(callback);
  return action;
}

Any Watcher(Callback onListen, std::function<void()> onDispose) {
  const auto trigger = New<WatchingTrigger>();
  trigger->onListen = std::move(onListen);
  trigger->onDispose = std::move(onDispose);
  return trigger;
}

Any Note(std::string& notes, const Any& value) {
  // The value becomes a node once, now, but is evaluated each time the action runs. `notes` is
  // held by reference and must outlive the event. Every result is followed by a space, so 3 and
  // then nothing gives "3 none ".
  return Call([&notes, node = AsNode(value).As<Ref<AbstractValue>>()](EventExecutor& api, const IEventArguments& args) {
    const Any result = node->GetEnvValue(api, args);
    notes += (result ? result.ToString() : "none") + " ";
  });
}

Any Broken() {
  // Throws whenever it runs, which lets a test see what a failing action does to the rest of its
  // event.
  return Call([](EventExecutor&, const IEventArguments&) { throw Exception("broken"); });
}

Ref<IEventDataNode> EventOf(const Script& script) {
  return New<ScriptEvent>(script);
}

}  // namespace QuarnCore::Scripts
