/*
 * Refiles an object in the space index at the end of a tick, but only when its position changed.
 */
#include "zone/mirror/objects/layer_entity.h"

#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Game3D::Slave {

bool LayerZoneEntity::InternalEndUpdate() {
  const Vector3 now = Position();
  if (std::exchange(last_position_, now) == now) return false;
  Parent().Space().SwapSpace(*this, true);
  return true;
}

}  // namespace QuarnCore::Game3D::Slave
