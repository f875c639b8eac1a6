#pragma once

#include "zone/data/messages/message.h"
#include "zone/data/state/unit_action_status.h"

// How a client moves and turns its actor. Directions are radians.
namespace QuarnCore::GameData::Zone {

// Who moves the actor and starts the show of its skills.
enum class SyncMode : uint8_t { ForceByServer = 0, MoveByClient_PreSkillByClient = 2 };
QUARN_DESCRIBED_ENUM(SyncMode);

struct UnitSetSyncModeAction : ObjectAction {
  SyncMode Mode = SyncMode::ForceByServer;

  UnitSetSyncModeAction() = default;
  UnitSetSyncModeAction(uint32_t unit_id, SyncMode mode) : ObjectAction(unit_id), Mode(mode) {}
  QUARN_STREAMED(UnitSetSyncModeAction);
};

// Goes to the point; with `attack` it fights what comes in the way.
struct UnitAttackToAction : ObjectAction {
  float targetX = 0;
  float targetY = 0;
  float targetZ = 0;
  bool attack = false;

  UnitAttackToAction() = default;
  UnitAttackToAction(uint32_t unit_id, float x, float y, float z, bool attack)
      : ObjectAction(unit_id), targetX(x), targetY(y), targetZ(z), attack(attack) {}
  QUARN_STREAMED(UnitAttackToAction);
};

struct UnitFaceToAction : ObjectAction {
  float Direction = 0;

  UnitFaceToAction() = default;
  UnitFaceToAction(uint32_t unit_id, float d) : ObjectAction(unit_id), Direction(d) {}
  QUARN_STREAMED(UnitFaceToAction);
};

struct UnitJumpAction : ObjectAction {
  float Direction = 0;
  float MoveSpeed = 0;
  float ZSpeed = 0;
  float Gravity = 0;

  UnitJumpAction() = default;
  UnitJumpAction(uint32_t unit_id, float direction, float moveSpeed, float zspeed, float gravity)
      : ObjectAction(unit_id), Direction(direction), MoveSpeed(moveSpeed), ZSpeed(zspeed), Gravity(gravity) {}
  QUARN_STREAMED(UnitJumpAction);
};

struct UnitStopMoveAction : ObjectAction {
  using ObjectAction::ObjectAction;
  QUARN_STREAMED(UnitStopMoveAction);
};

// Steers like a joystick: toward `angle` while `distance` is not 0.
struct UnitAxisAction : ObjectAction {
  float distance = 0;
  float angle = 0;
  float faceto = 0;

  using ObjectAction::ObjectAction;
  QUARN_STREAMED(UnitAxisAction);
};

// The same for an actor that flies.
struct UnitAxis3DAction : UnitAxisAction {
  float ZControlSpeed = 0;
  float XYControlSpeed = 0;

  using UnitAxisAction::UnitAxisAction;
  QUARN_STREAMED(UnitAxis3DAction);
};

// Where the client itself has moved its actor.
struct UnitUpdatePosAction : ObjectAction {
  Geometry::Vector3 pos;
  float d = 0;
  Data::UnitActionStatus st{};
  Text subst;

  UnitUpdatePosAction() = default;
  UnitUpdatePosAction(uint32_t unit_id, const Geometry::Vector3& pos, float d, Data::UnitActionStatus st, Text subst)
      : ObjectAction(unit_id), pos(pos), d(d), st(st), subst(std::move(subst)) {}
  // Whichever units they name.
  bool DataEquals(const Ref<UnitUpdatePosAction>& other) const;
  QUARN_STREAMED(UnitUpdatePosAction);
};

struct UnitFollowTargetAction : ObjectAction {
  uint32_t targetUnitID = 0;
  bool autoAttack = false;
  float minDistance = 0;
  float maxDistance = 0;
  float tpDistance = 0;   // if positive: farther behind than this, the follower is put beside the target
  int32_t slotIndex = 0;  // keeps several followers apart

  UnitFollowTargetAction() = default;
  UnitFollowTargetAction(uint32_t unit_id, uint32_t target_id) : ObjectAction(unit_id), targetUnitID(target_id) {}
  QUARN_STREAMED(UnitFollowTargetAction);
};

struct UnitClientCustomMoveAction : ObjectAction {
  Text SubState;

  UnitClientCustomMoveAction() = default;
  UnitClientCustomMoveAction(uint32_t unit_id, Text subState) : ObjectAction(unit_id), SubState(std::move(subState)) {}
  QUARN_STREAMED(UnitClientCustomMoveAction);
};

}  // namespace QuarnCore::GameData::Zone
