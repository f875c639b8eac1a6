#pragma once

#include "zone/trigger/bases/zone_scope.h"

// The bases of the zone's actions, conditions, triggers and local variables. Each turns the calls of the engine into
// one with a ZoneScope.
namespace QuarnCore::GameData::EventTrigger {

// "QuarnCore.GameData.Zone.ZoneEditor.EventTrigger." and the name: how the nodes of a zone are stored.
std::string ZoneNodeName(std::string_view name);

// `Kind` with a disposal that is told the zone's executor, or null under another.
template <class Kind>
struct DisposedInZone : Kind {
  void Dispose(EventExecutor& api) const final { Dispose(dynamic_cast<EventTriggerAdapter*>(&api)); }
  virtual void Dispose(EventTriggerAdapter*) const {}
};

struct ZoneAbstractAction : DisposedInZone<AbstractAction> {
  void DoAction(EventExecutor& api, const SharedArguments& args) const override;
  virtual void DoAction(const ZoneScope& scope) const = 0;

  QUARN_NODE_BASE(ZoneAbstractAction);
};

struct ZoneAbstractCondition : DisposedInZone<AbstractCondition> {
  bool Test(EventExecutor& api, const IEventArguments& args) const override;
  virtual bool Test(const ZoneScope& scope) const = 0;

  QUARN_NODE_BASE(ZoneAbstractCondition);
};

// A trigger evaluates its operands once, when it listens, with arguments that are empty.
struct ZoneAbstractTrigger : DisposedInZone<AbstractTrigger> {
  void Listen(EventExecutor& api, const SharedArguments& args) const override;
  virtual void Listen(const ZoneScope& scope) const = 0;

  QUARN_NODE_BASE(ZoneAbstractTrigger);
};

struct LocalVar : EventLocalVar {
  QUARN_NODE_BASE(LocalVar);
};

}  // namespace QuarnCore::GameData::EventTrigger
