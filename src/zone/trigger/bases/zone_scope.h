#pragma once

#include "trigger/nodes/operands.h"
#include "zone/data/interfaces/zone.h"
#include "zone/trigger/adapter/event_trigger_adapter.h"

namespace QuarnCore::GameData::EventTrigger {

// What a node of a zone works with for the length of one call: the executor, and arguments that it can't change.
// A node that wants its children to see other arguments makes a scope over a copy.
class ZoneScope {
 public:
  // An InvalidCastError for arguments that are not those of a zone.
  ZoneScope(EventExecutor& executor, const IEventArguments& arguments);

  EventExecutor& api;
  const EventArguments& args;

  // Under an executor that is not a zone's, these are NullReferenceErrors; nodes that don't ask work there too.
  IEditorValueAdapter& Adapter() const;
  IZone& Zone() const { return Adapter().ZoneAPI(); }
  const GameData::Zone::TemplateManager& Templates() const { return Adapter().Templates(); }
  bool HasZone() const;
  // The same for the executor of an event; the first values of variables have none.
  EventTriggerAdapter& Hooks() const;
  bool HasHooks() const;

  // What a node gives; a number that was typed in gives itself.
  template <class Operand>
  auto Value(const Operand& operand) const {
    return Evaluate(operand, api, args);
  }
  // None for an object of another kind.
  template <class T, class Node>
  Ref<T> ValueAs(const Ref<Node>& node) const {
    if constexpr (requires { typename Node::MayBeMissing; }) {
      if (!node) return nullptr;
    }
    return As<T>(Value(node));
  }
  // An integer as a force keeps its low 8 bits.
  uint8_t Force(const Ref<IntegerValue>& node) const { return static_cast<uint8_t>(Value(node)); }

  // Runs the action on a copy of the arguments.
  void Run(const Ref<AbstractAction>& action) const;
};

// A scope to go on with later. It keeps the executor, and with it the nodes of the event.
struct KeptScope {
  Ref<EventExecutor> api;
  EventArguments args;

  explicit KeptScope(const ZoneScope& scope) : api(scope.api.shared_from_this()), args(scope.args) {}
  // An error of the script is logged.
  void Resume(FunctionRef<void(const ZoneScope&)> script) const;
};

}  // namespace QuarnCore::GameData::EventTrigger
