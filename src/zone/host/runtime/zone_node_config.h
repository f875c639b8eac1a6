#pragma once

#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::Game3D::Host {

// The settings of a node. A host may derive a described class with further ones.
struct ZoneNodeConfig : Object {
  int32_t GAME_UPDATE_INTERVAL_MS = 33;
  // Objects come into a player's view within the first radius, and leave it beyond the second.
  int32_t CLIENT_SYNC_OBJECT_IN_RANGE = 15;
  int32_t CLIENT_SYNC_OBJECT_OUT_RANGE = 20;
  int32_t CLIENT_UPDATE_LOOK_IN_INTERVAL_MS = 1000;
  int32_t CLIENT_UPDATE_LOOK_OUT_INTERVAL_MS = 1000;
  // A client that has been silent for longer is sent no positions.
  int32_t CLIENT_IDLE_TIME_SEC = 60;

  // Of its own class.
  virtual Ref<ZoneNodeConfig> Clone() const;

  QUARN_DESCRIBED(ZoneNodeConfig);
};

}  // namespace QuarnCore::Game3D::Host
