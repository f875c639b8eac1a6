#include "zone/data/messages/actions/unit_actions.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_STREAMED(UnitGuardAction) {
  d.Class("QuarnCore.GameData.Zone.UnitGuardAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8200));
  QUARN_FIELD(bits);
  QUARN_FIELD(reason);
}

QUARN_DESCRIBE_STREAMED(UnitFocuseTargetAction) {
  d.Class("QuarnCore.GameData.Zone.UnitFocuseTargetAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8205));
  QUARN_FIELD(targetUnitID);
}

QUARN_DESCRIBE_STREAMED(UnitPickObjectAction) {
  d.Class("QuarnCore.GameData.Zone.UnitPickObjectAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8207));
  QUARN_FIELD(PickableObjectID, WireAs::VU32());
}

QUARN_DESCRIBE_STREAMED(UnitStopPickObjectAction) {
  d.Class("QuarnCore.GameData.Zone.UnitStopPickObjectAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8227));
  QUARN_FIELD(reason);
}

QUARN_DESCRIBE_STREAMED(UnitUseItemAction) {
  d.Class("QuarnCore.GameData.Zone.UnitUseItemAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8209));
  QUARN_FIELD(Index, WireAs::VS32());
  QUARN_FIELD(Count, WireAs::VS32());
}

QUARN_DESCRIBE_STREAMED(UnitCancelBuffAction) {
  d.Class("QuarnCore.GameData.Zone.UnitCancelBuffAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x820D));
  QUARN_FIELD(BuffID);
}

QUARN_DESCRIBE_STREAMED(UnitSetSubStateAction) {
  d.Class("QuarnCore.GameData.Zone.UnitSetSubStateAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8212));
  QUARN_FIELD(UnitSubState);
}

QUARN_DESCRIBE_STREAMED(UnitReadyAction) {
  d.Class("QuarnCore.GameData.Zone.UnitReadyAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8213));
  QUARN_FIELD(info);
}

QUARN_DESCRIBE_STREAMED(ComponentFieldChangeAction) {
  d.Class("QuarnCore.GameData.Zone.ComponentFieldChangeAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8222));
  QUARN_FIELD(ComponentTag);
  QUARN_FIELD(Fields, WireAs::NoHead());
}

}  // namespace QuarnCore::GameData::Zone
