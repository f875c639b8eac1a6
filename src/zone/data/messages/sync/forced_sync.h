/*
 * Declares the events that set an object's place, facing or state outright. Each hands the
 * object's id to ObjectEvent and adds only the values it forces. Unlike the deltas of UnitSyncPos
 * they have no marks, so every value in the event counts and the sender must fill them all.
 */
#pragma once

#include "zone/data/messages/message.h"

// Positions and states that the mirror takes at once, without easing. A main state is a UnitActionStatus.
namespace QuarnCore::GameData::Zone {

struct UnitForceSyncPosEvent : ObjectEvent {
  Geometry::Vector3 Position;
  float Direction = 0;
  // A plain byte, where UnitSyncPos holds the enumeration itself, so code that moves a state
  // between the two has to cast.
  uint8_t UnitMainState = 0;
  Text UnitSubState;
  float LayerUpward = 0;

  UnitForceSyncPosEvent() = default;
  UnitForceSyncPosEvent(uint32_t id, const Geometry::Vector3& position, float direction, uint8_t mainState,
                        Text subState, float layerUpward)
      : ObjectEvent(id),
        Position(position),
        Direction(direction),
        UnitMainState(mainState),
        UnitSubState(std::move(subState)),
        LayerUpward(layerUpward) {}
  QUARN_STREAMED(UnitForceSyncPosEvent);
};

// For objects without a main or sub state: only place and facing.
struct ObjectForceSyncPosEvent : ObjectEvent {
  Geometry::Vector3 Pos;
  float Direction = 0;

  ObjectForceSyncPosEvent() = default;
  ObjectForceSyncPosEvent(uint32_t id, const Geometry::Vector3& pos, float direction)
      : ObjectEvent(id), Pos(pos), Direction(direction) {}
  QUARN_STREAMED(ObjectForceSyncPosEvent);
};

struct ObjectForceSyncFaceEvent : ObjectEvent {
  float Direction = 0;

  ObjectForceSyncFaceEvent() = default;
  ObjectForceSyncFaceEvent(uint32_t id, float direction) : ObjectEvent(id), Direction(direction) {}
  QUARN_STREAMED(ObjectForceSyncFaceEvent);
};

// Changes the state and leaves the object where it is.
struct UnitForceSyncStateEvent : ObjectEvent {
  uint8_t UnitMainState = 0;
  Text UnitSubState;

  UnitForceSyncStateEvent() = default;
  UnitForceSyncStateEvent(uint32_t id, uint8_t mainState, Text subState)
      : ObjectEvent(id), UnitMainState(mainState), UnitSubState(std::move(subState)) {}
  QUARN_STREAMED(UnitForceSyncStateEvent);
};

}  // namespace QuarnCore::GameData::Zone
