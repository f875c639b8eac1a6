/*
 * Describes the wire form of the messages that bring a client into a scene, lock it to its actor,
 * sync the scene's flags, and connect it to or part it from a proxy. The two includes beside the
 * wire forms supply types that the header merely declares, for LockActorEvent's properties and
 * skills.
 */
#include "zone/data/messages/events/scene_entry_events.h"

#include "zone/data/factory/game_properties.h"
#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_STREAMED(ClientEnterScene) {
  using T = ClientEnterScene;
  // The explicit order overrides that of the field list below: stepHeight travels before
  // resVersion, while the list has them reversed. The form of spaceDiv is given here too, inside
  // the order. A new field needs a place in both.
  d.Class("QuarnCore.GameData.Zone.ClientEnterScene", Base<ZoneEvent>, IO::MessageTypeAttribute(0x9006),
          IO::WireOrder(&T::zoneUUID, &T::sceneID, IO::In(WireAs::VS32(), &T::spaceDiv), &T::gravity, &T::stepHeight,
                        &T::resVersion));
  QUARN_FIELD(zoneUUID);
  QUARN_FIELD(sceneID);
  QUARN_FIELD(spaceDiv);
  QUARN_FIELD(gravity);
  QUARN_FIELD(resVersion);
  QUARN_FIELD(stepHeight);
}

QUARN_DESCRIBE_STREAMED(LockActorEvent) {
  d.Class("QuarnCore.GameData.Zone.LockActorEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x9002));
  QUARN_FIELD(UnitData);
  // May be absent, hence a form that admits none.
  QUARN_FIELD(GameServerProp, WireAs::OrNone());
  QUARN_FIELD(ServerUpdateInterval, WireAs::VS32());
  QUARN_FIELD(ClientSyncObjectRange);
  QUARN_FIELD(ClientSyncObjectOutRange);
  QUARN_FIELD(Skills);
  QUARN_FIELD(CurrentSkillStatus);
  QUARN_FIELD(CurrentItemStatus);
  QUARN_FIELD(CurrentZoneVars, WireAs::List<WireAs::NoHead>());
  QUARN_FIELD(CurrentPlayerVars, WireAs::List<WireAs::NoHead>());
}

QUARN_DESCRIBE_STREAMED(SyncFlagsEvent) {
  d.Class("QuarnCore.GameData.Zone.SyncFlagsEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x9005));
  QUARN_FIELD(ClosedDecorations);
  QUARN_FIELD(ChangedTags);
}

// Adds no fields, but its PlayerEvent base still carries the id of the unit that leaves.
QUARN_DESCRIBE_STREAMED(PlayerLeaveScene) {
  d.Class("QuarnCore.GameData.Zone.PlayerLeaveScene", Base<PlayerEvent>, IO::MessageTypeAttribute(0x9007));
}

QUARN_DESCRIBE_STREAMED(ConnectToProxy) {
  d.Class("QuarnCore.GameData.Zone.ConnectToProxy", Base<ZoneEvent>, IO::MessageTypeAttribute(0x9003));
  QUARN_FIELD(ConnectString);
}

QUARN_DESCRIBE_STREAMED(DisconnectFromProxy) {
  d.Class("QuarnCore.GameData.Zone.DisconnectFromProxy", Base<ZoneEvent>, IO::MessageTypeAttribute(0x9004));
}

}  // namespace QuarnCore::GameData::Zone
