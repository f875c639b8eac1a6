/*
 * Gives the zone's abstract node classes their stored names and parents, and passes the engine's
 * calls on to the overloads that take a ZoneScope, which concrete nodes implement. The scope is a
 * temporary that lives until that overload returns.
 */
#include "zone/trigger/bases/zone_nodes.h"

namespace QuarnCore::GameData::EventTrigger {

QUARN_DESCRIBE(ZoneAbstractAction) {
  d.Class(ZoneNodeName("ZoneAbstractAction"), Base<AbstractAction>);
}

QUARN_DESCRIBE(ZoneAbstractCondition) {
  d.Class(ZoneNodeName("ZoneAbstractCondition"), Base<AbstractCondition>);
}

QUARN_DESCRIBE(ZoneAbstractTrigger) {
  d.Class(ZoneNodeName("ZoneAbstractTrigger"), Base<AbstractTrigger>);
}

QUARN_DESCRIBE(LocalVar) {
  d.Class(ZoneNodeName("LocalVar"), Base<EventLocalVar>);
}

std::string ZoneNodeName(std::string_view name) {
  return std::string("QuarnCore.GameData.Zone.ZoneEditor.EventTrigger.").append(name);
}

// The scope refers to *args without owning it, so a node that goes on later has to keep a copy.
void ZoneAbstractAction::DoAction(EventExecutor& api, const SharedArguments& args) const {
  DoAction(ZoneScope(api, *args));
}

bool ZoneAbstractCondition::Test(EventExecutor& api, const IEventArguments& args) const {
  return Test(ZoneScope(api, args));
}

void ZoneAbstractTrigger::Listen(EventExecutor& api, const SharedArguments& args) const {
  Listen(ZoneScope(api, *args));
}

}  // namespace QuarnCore::GameData::EventTrigger
