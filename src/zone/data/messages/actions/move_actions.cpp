#include "zone/data/messages/actions/move_actions.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_ENUM(SyncMode) {
  d.Enum("QuarnCore.GameData.Zone.SyncMode");
  QUARN_VALUE(ForceByServer);
  QUARN_VALUE(MoveByClient_PreSkillByClient);
}

QUARN_DESCRIBE_STREAMED(UnitSetSyncModeAction) {
  d.Class("QuarnCore.GameData.Zone.UnitSetSyncModeAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x820C));
  QUARN_FIELD(Mode);
}

QUARN_DESCRIBE_STREAMED(UnitAttackToAction) {
  d.Class("QuarnCore.GameData.Zone.UnitAttackToAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8201));
  QUARN_FIELD(targetX);
  QUARN_FIELD(targetY);
  QUARN_FIELD(targetZ);
  QUARN_FIELD(attack);
}

QUARN_DESCRIBE_STREAMED(UnitFaceToAction) {
  d.Class("QuarnCore.GameData.Zone.UnitFaceToAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8202));
  QUARN_FIELD(Direction);
}

QUARN_DESCRIBE_STREAMED(UnitJumpAction) {
  d.Class("QuarnCore.GameData.Zone.UnitJumpAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8203));
  QUARN_FIELD(Direction);
  QUARN_FIELD(MoveSpeed);
  QUARN_FIELD(ZSpeed);
  QUARN_FIELD(Gravity);
}

QUARN_DESCRIBE_STREAMED(UnitStopMoveAction) {
  d.Class("QuarnCore.GameData.Zone.UnitStopMoveAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8204));
}

QUARN_DESCRIBE(UnitAxisAction) {
  d.Class("QuarnCore.GameData.Zone.UnitAxisAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x820A));
  QUARN_FIELD(distance);
  QUARN_FIELD(angle);
  QUARN_FIELD(faceto);
}

QUARN_DEFINE_BODY(UnitAxisAction) {
  body(self.distance);
  if (self.distance != 0) body(self.angle);
  body(self.faceto);
}

QUARN_DESCRIBE_STREAMED(UnitAxis3DAction) {
  d.Class("QuarnCore.GameData.Zone.UnitAxis3DAction", Base<UnitAxisAction>, IO::MessageTypeAttribute(0x8221));
  QUARN_FIELD(ZControlSpeed);
  QUARN_FIELD(XYControlSpeed);
}

QUARN_DESCRIBE_STREAMED(UnitUpdatePosAction) {
  d.Class("QuarnCore.GameData.Zone.UnitUpdatePosAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x820B));
  QUARN_FIELD(pos);
  QUARN_FIELD(d);
  QUARN_FIELD(st);
  QUARN_FIELD(subst);
}

bool UnitUpdatePosAction::DataEquals(const Ref<UnitUpdatePosAction>& other) const {
  return other && other->pos == pos && other->d == d && other->st == st && other->subst == subst;
}

QUARN_DESCRIBE_STREAMED(UnitFollowTargetAction) {
  d.Class("QuarnCore.GameData.Zone.UnitFollowTargetAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8214));
  QUARN_FIELD(targetUnitID);
  QUARN_FIELD(autoAttack);
  QUARN_FIELD(minDistance);
  QUARN_FIELD(maxDistance);
  QUARN_FIELD(tpDistance);
  QUARN_FIELD(slotIndex);
}

QUARN_DESCRIBE_STREAMED(UnitClientCustomMoveAction) {
  d.Class("QuarnCore.GameData.Zone.UnitClientCustomMoveAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8215));
  QUARN_FIELD(SubState);
}

}  // namespace QuarnCore::GameData::Zone
