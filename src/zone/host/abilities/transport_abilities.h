#pragma once

#include "zone/host/abilities/ability.h"

namespace QuarnCore::Game3D::Host {

// Takes away the units that enter its region and that it accepts.
class TransportAbility : public Ability {
 public:
  uint8_t AcceptForce;
  bool AcceptForceForAll;
  Ref<Zone::LaunchEffect> TransportEffect;

  virtual bool Select(const InstanceUnit& unit) const;

 protected:
  template <class Record>
  TransportAbility(InstanceZone& zone, const Ref<Record>& data)
      : Ability(zone, data),
        AcceptForce(data->AcceptForce),
        AcceptForceForAll(data->AcceptForceForAll),
        TransportEffect(data->TransportEffect),
        accepts_groups_(data->AcceptAoiStatus) {}

  virtual void Carry(ZoneRegion& region, InstanceUnit& unit) = 0;
  void ShowEffect(const ZoneRegion& region, const InstanceUnit& unit) const;
  void OnStart(InstanceAttributes& owner) override;
  void Disposing() override { entering_.End(); }

 private:
  const bool accepts_groups_;
  Subscription entering_;
};

// To another flag of the zone; without that flag it does nothing. A region does not carry on whom a transport has
// brought, so two may lead to each other.
class TransportUnitAbility : public TransportAbility {
 public:
  TransportUnitAbility(InstanceZone& zone, const Ref<Editor::UnitTransportAbilityData>& data);

  Text NextPositionName;
  UnitInfo::UnitType AcceptUnitType;
  bool AcceptUnitTypeForAll;
  // Asked about those that Select accepts; the last handler decides.
  AskEvent<bool, ZoneRegion&, InstanceUnit&> OnSelect;

  bool Select(const InstanceUnit& unit) const override;

 protected:
  void Carry(ZoneRegion& region, InstanceUnit& unit) override;
  void OnStart(InstanceAttributes& owner) override;
  void Disposing() override;

 private:
  InstanceFlag* mNext = nullptr;
};

// Reports the players that are ready as bound for another scene; the zone's owner takes them there.
class TransportSceneAbility : public TransportAbility {
 public:
  TransportSceneAbility(InstanceZone& zone, const Ref<Editor::SceneTransportAbilityData>& data);

  int32_t NextSceneID;
  Text NextScenePosition;

  bool Select(const InstanceUnit& unit) const override;

 protected:
  void Carry(ZoneRegion& region, InstanceUnit& unit) override;
};

}  // namespace QuarnCore::Game3D::Host
