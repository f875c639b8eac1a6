/*
 * Moves units that enter a region, either to another flag of the zone or, by way of a report, to
 * another scene. The shared base listens to the region, asks the virtual Select, and hands those
 * accepted to the virtual Carry. Both derived classes narrow Select further, and their Carry
 * relies on what Select or OnStart has established.
 */
#include "zone/host/abilities/transport_abilities.h"

#include "zone/data/scene/scene_abilities.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void TransportAbility::OnStart(InstanceAttributes& owner) {
  auto* region = dynamic_cast<ZoneRegion*>(&owner);
  // On an owner that is not a region the ability stays idle.
  if (!region) return;
  // The handler captures this, so the subscription is kept and ended in Disposing.
  entering_ = region->OnUnitSeen.Listen([this](ZoneRegion& entered, InstanceUnit& unit) {
    if (Select(unit)) Carry(entered, unit);
  });
}

bool TransportAbility::Select(const InstanceUnit& unit) const {
  // Two separate conditions: a unit in a group needs accepts_groups_, and the force must match
  // unless all are accepted. With AcceptForce 2, a unit of force 1 passes only through
  // AcceptForceForAll.
  return (accepts_groups_ || !unit.Group()) && (AcceptForceForAll || unit.Force() == AcceptForce);
}

void TransportAbility::ShowEffect(const ZoneRegion& region, const InstanceUnit& unit) const {
  Zone().PostEffect(unit.ID(), region.Position(), region.Direction(), TransportEffect);
}

// ---- Within the zone ----

TransportUnitAbility::TransportUnitAbility(InstanceZone& zone, const Ref<Editor::UnitTransportAbilityData>& data)
    : TransportAbility(zone, data),
      NextPositionName(data->NextPosition),
      AcceptUnitType(data->AcceptUnitType),
      AcceptUnitTypeForAll(data->AcceptUnitTypeForAll) {}

void TransportUnitAbility::OnStart(InstanceAttributes& owner) {
  mNext = Zone().Flags().getFlag(NextPositionName);
  // Listening starts only with a destination, which is why Carry can use mNext unchecked.
  if (mNext) TransportAbility::OnStart(owner);
}

void TransportUnitAbility::Disposing() {
  TransportAbility::Disposing();
  OnSelect.Clear();
}

bool TransportUnitAbility::Select(const InstanceUnit& unit) const {
  return TransportAbility::Select(unit) && (AcceptUnitTypeForAll || unit.Info()->UType == AcceptUnitType);
}

void TransportUnitAbility::Carry(ZoneRegion& region, InstanceUnit& unit) {
  // With no answer from a handler the unit is carried.
  if (!OnSelect(region, unit).value_or(true)) return;
  ShowEffect(region, unit);
  unit.Transport(mNext->Position());
  unit.ResetAI();
  // Marks the unit as already seen there, so that its arrival does not count as entering.
  if (auto* arrival = mNext->AsKind<ZoneRegion>()) arrival->addInRegionViewed(unit);
}

// ---- To another scene ----

TransportSceneAbility::TransportSceneAbility(InstanceZone& zone, const Ref<Editor::SceneTransportAbilityData>& data)
    : TransportAbility(zone, data), NextSceneID(data->NextSceneID), NextScenePosition(data->NextScenePosition) {}

bool TransportSceneAbility::Select(const InstanceUnit& unit) const {
  const auto* player = unit.AsKind<InstancePlayer>();
  return player && TransportAbility::Select(unit) && player->IsReady();
}

void TransportSceneAbility::Carry(ZoneRegion& region, InstanceUnit& unit) {
  ShowEffect(region, unit);
  // Required holds because Select lets only players through.
  Zone().Reports().cb_playerTransportScene(Required(unit.AsKind<InstancePlayer>()), region, NextSceneID,
                                           NextScenePosition);
}

}  // namespace QuarnCore::Game3D::Host
