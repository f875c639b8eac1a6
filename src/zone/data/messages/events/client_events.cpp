/*
 * Gives the camera, pause and time messages their type numbers and streams them from their field
 * lists. CameraMoveToEvent alone sets a separate wire order, and ClientEventQueue nests other
 * client events in a counted list. GameResumeEvent and CameraResetEvent add no fields, so the type
 * itself is the instruction.
 */
#include "zone/data/messages/events/client_events.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_STREAMED(LookAtEvent) {
  d.Class("QuarnCore.GameData.Zone.LookAtEvent", Base<ClientEvent>, IO::MessageTypeAttribute(0x8300));
  QUARN_FIELD(target);
  QUARN_FIELD(x);
  QUARN_FIELD(y);
}

QUARN_DESCRIBE_STREAMED(ChangeTimeScaleEvent) {
  d.Class("QuarnCore.GameData.Zone.ChangeTimeScaleEvent", Base<ClientEvent>, IO::MessageTypeAttribute(0x8301));
  QUARN_FIELD(TimeScalePct);
}

QUARN_DESCRIBE_STREAMED(GamePauseEvent) {
  d.Class("QuarnCore.GameData.Zone.GamePauseEvent", Base<ClientEvent>, IO::MessageTypeAttribute(0x8302));
  QUARN_FIELD(Seconds);
}

QUARN_DESCRIBE_STREAMED(GameResumeEvent) {
  d.Class("QuarnCore.GameData.Zone.GameResumeEvent", Base<ClientEvent>, IO::MessageTypeAttribute(0x8303));
}

QUARN_DESCRIBE_STREAMED(CameraMoveToEvent) {
  // The point goes out before speed and time, unlike in the field list below. Made with x 3, y 4,
  // speed 2 and time 500, the event is written as 3, 4, 2, 500.
  d.Class("QuarnCore.GameData.Zone.CameraMoveToEvent", Base<ClientEvent>, IO::MessageTypeAttribute(0x8304),
          IO::WireOrder(&CameraMoveToEvent::x, &CameraMoveToEvent::y, &CameraMoveToEvent::MoveSpeedSec,
                        &CameraMoveToEvent::TimeMS));
  QUARN_FIELD(MoveSpeedSec);
  QUARN_FIELD(TimeMS);
  QUARN_FIELD(x);
  QUARN_FIELD(y);
}

QUARN_DESCRIBE_STREAMED(CameraFocusUnitEvent) {
  d.Class("QuarnCore.GameData.Zone.CameraFocusUnitEvent", Base<ClientEvent>, IO::MessageTypeAttribute(0x8305));
  QUARN_FIELD(ObjectID);
}

QUARN_DESCRIBE_STREAMED(CameraZoomToEvent) {
  d.Class("QuarnCore.GameData.Zone.CameraZoomToEvent", Base<ClientEvent>, IO::MessageTypeAttribute(0x8306));
  QUARN_FIELD(ZoomDistance);
  QUARN_FIELD(ZoomSpeedSec);
}

QUARN_DESCRIBE_STREAMED(CameraRotateToEvent) {
  d.Class("QuarnCore.GameData.Zone.CameraRotateToEvent", Base<ClientEvent>, IO::MessageTypeAttribute(0x8307));
  QUARN_FIELD(RotateAngle);
  QUARN_FIELD(RotateSpeedSec);
}

QUARN_DESCRIBE_STREAMED(CameraHoldEvent) {
  // This number is out of line with its neighbours: 0x8308 and 0x8309 belong to CameraResetEvent
  // and ClientEventQueue below, so look through the whole list before giving a number to a new
  // event.
  d.Class("QuarnCore.GameData.Zone.CameraHoldEvent", Base<ClientEvent>, IO::MessageTypeAttribute(0x830B));
  QUARN_FIELD(x);
  QUARN_FIELD(y);
  QUARN_FIELD(z);
  QUARN_FIELD(TimeMS);
}

QUARN_DESCRIBE_STREAMED(CameraResetEvent) {
  d.Class("QuarnCore.GameData.Zone.CameraResetEvent", Base<ClientEvent>, IO::MessageTypeAttribute(0x8308));
}

QUARN_DESCRIBE_STREAMED(ClientEventQueue) {
  d.Class("QuarnCore.GameData.Zone.ClientEventQueue", Base<ClientEvent>, IO::MessageTypeAttribute(0x8309));
  // The count takes one byte, which sets the limit of 255 events.
  QUARN_FIELD(EventQueue, WireAs::Counted<WireAs::ByteCount, WireAs::OrNone>());
}

}  // namespace QuarnCore::GameData::Zone
