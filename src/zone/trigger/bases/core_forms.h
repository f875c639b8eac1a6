#pragma once

#include "zone/trigger/bases/zone_values.h"

// Bases for the nodes whose code the zone shares with the core: they override the engine's own call, and the call with
// a ZoneScope leads there.
namespace QuarnCore::GameData::EventTrigger {

struct CoreFormAction : ZoneAbstractAction {
  using ZoneAbstractAction::DoAction;
  void DoAction(const ZoneScope& scope) const final { DoAction(scope.api, scope.args.Copy()); }
};

struct CoreFormTrigger : ZoneAbstractTrigger {
  using ZoneAbstractTrigger::Listen;
  void Listen(const ZoneScope& scope) const final { Listen(scope.api, scope.args.Copy()); }
};

template <class Family>
struct CoreFormValue : Family {
  using Family::GetValue;
  typename Family::Result GetValue(const ZoneScope& scope) const final { return GetValue(scope.api, scope.args); }
};

}  // namespace QuarnCore::GameData::EventTrigger
