#pragma once

namespace QuarnCore::Game3D::Host {

// Makes the classes of the simulation known, so that scripts can read their members by name; and all that
// StartZoneTrigger does. Every zone calls it; only the first call does anything.
void StartZoneHost();

}  // namespace QuarnCore::Game3D::Host
