#pragma once

#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// A unit with no behaviour of its own, for a game's factory; the plain one makes guards of vehicles.
class InstanceVehicle : public InstanceUnit {
 public:
  InstanceVehicle(InstanceZone& zone, const Host::AddUnit& add) : InstanceUnit(zone, add) {}
};

}  // namespace QuarnCore::Game3D::Host
