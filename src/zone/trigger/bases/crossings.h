#pragma once

#include "zone/trigger/bases/zone_scope.h"

namespace QuarnCore::GameData::EventTrigger {

enum class Crossing { Enter, Leave };

// Runs `script` the next time the unit enters or leaves the region or area, with the scope's arguments and those two as
// the triggering flag and unit. Nothing withdraws it, not even the disposal of the executor. The place is evaluated
// first; nothing happens when either is missing.
template <class Place, class UnitNode, class PlaceNode, class Script>
void OnNextCrossing(const ZoneScope& scope, const UnitNode& unitNode, Crossing crossing, const PlaceNode& placeNode,
                    Script script) {
  const Ref<Place> place = scope.ValueAs<Place>(placeNode);
  const Ref<IZoneUnit> unit = scope.Value(unitNode);
  if (!place || !unit) return;
  const auto listen = crossing == Crossing::Enter ? &Place::ListenUnitEnterOnce : &Place::ListenUnitLeaveOnce;
  ((*place).*listen)(unit, [kept = KeptScope(scope), script](const Ref<Place>& at, const Ref<IZoneUnit>& who) {
    KeptScope crossed = kept;
    crossed.args.TriggingFlag = at;
    crossed.args.TriggingUnit = who;
    crossed.Resume(script);
  });
}

}  // namespace QuarnCore::GameData::EventTrigger
