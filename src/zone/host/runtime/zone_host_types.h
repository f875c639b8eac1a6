#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Game3D::Host {

// The classes of the simulation, whose members scripts read by name. Every zone registers them.
const Module& ZoneHostTypes();

}  // namespace QuarnCore::Game3D::Host
