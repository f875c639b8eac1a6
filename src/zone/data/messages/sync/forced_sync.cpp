/*
 * Describes the events that force a position, a facing or a state on a mirror. All build on
 * ObjectEvent, whose object_id tells which object is meant, and their bodies come from these
 * descriptions, with no code written by hand.
 */
#include "zone/data/messages/sync/forced_sync.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_STREAMED(UnitForceSyncPosEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitForceSyncPosEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x811F));
  QUARN_FIELD(Position);
  QUARN_FIELD(Direction);
  // Goes out as the plain byte that the field is, not as an enumeration.
  QUARN_FIELD(UnitMainState);
  QUARN_FIELD(UnitSubState);
  QUARN_FIELD(LayerUpward);
}

QUARN_DESCRIBE_STREAMED(ObjectForceSyncPosEvent) {
  d.Class("QuarnCore.GameData.Zone.ObjectForceSyncPosEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8120));
  QUARN_FIELD(Pos);
  QUARN_FIELD(Direction);
}

QUARN_DESCRIBE_STREAMED(ObjectForceSyncFaceEvent) {
  d.Class("QuarnCore.GameData.Zone.ObjectForceSyncFaceEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8121));
  QUARN_FIELD(Direction);
}

QUARN_DESCRIBE_STREAMED(UnitForceSyncStateEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitForceSyncStateEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8123));
  QUARN_FIELD(UnitMainState);
  QUARN_FIELD(UnitSubState);
}

}  // namespace QuarnCore::GameData::Zone
