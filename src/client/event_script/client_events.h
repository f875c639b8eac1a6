#pragma once

#include "gameevent/events/custom_event.h"
#include "geometry/vectors/vector3.h"

// The events that the client adds for its scripts. Both succeed within their start.
namespace QuarnCore::Client {

// Takes a camera's place, and moves nothing.
class ResetLocationEvent : public QuarnCore::GameEvent::CustomEvent {
 public:
  Geometry::Vector3 Pos{0, 0, 0};
  Geometry::Vector3 Angle{0, 0, 0};
  Geometry::Vector3 Scale{1, 1, 1};

  QUARN_DESCRIBED(ResetLocationEvent);

 protected:
  void OnStart() override { Stop(true); }
};

// Gives a fixed text for the player's identifier.
class GetActorUUIDEvent : public QuarnCore::GameEvent::CustomEvent {
 public:
  Text UUID;

  QUARN_DESCRIBED(GetActorUUIDEvent);

 protected:
  void OnStart() override;
};

}  // namespace QuarnCore::Client
