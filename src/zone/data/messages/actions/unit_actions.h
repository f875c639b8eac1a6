#pragma once

#include "sync/bit_set_fields.h"
#include "zone/data/messages/message.h"

// What else a client tells its actor to do.
namespace QuarnCore::GameData::Zone {

// In guard mode the simulation fights for the actor.
struct UnitGuardAction : ObjectAction {
  BitSet8 bits;
  Text reason;

  UnitGuardAction() = default;
  UnitGuardAction(uint32_t unit_id, bool guard, Text reason = {}) : ObjectAction(unit_id), reason(std::move(reason)) {
    SetGuard(guard);
  }
  bool guard() const { return bits.Get(0); }
  void SetGuard(bool value) { bits.Set(0, value); }
  bool follow() const { return bits.Get(1); }
  void SetFollow(bool value) { bits.Set(1, value); }
  QUARN_STREAMED(UnitGuardAction);
};

struct UnitFocuseTargetAction : ObjectAction {
  uint32_t targetUnitID = 0;

  UnitFocuseTargetAction() = default;
  UnitFocuseTargetAction(uint32_t unit_id, uint32_t target_id) : ObjectAction(unit_id), targetUnitID(target_id) {}
  QUARN_STREAMED(UnitFocuseTargetAction);
};

struct UnitPickObjectAction : ObjectAction {
  uint32_t PickableObjectID = 0;

  UnitPickObjectAction() = default;
  UnitPickObjectAction(uint32_t unit_id, uint32_t item_obj_id) : ObjectAction(unit_id), PickableObjectID(item_obj_id) {}
  QUARN_STREAMED(UnitPickObjectAction);
};

struct UnitStopPickObjectAction : ObjectAction {
  Text reason;

  UnitStopPickObjectAction() = default;
  UnitStopPickObjectAction(uint32_t unit_id, Text reason) : ObjectAction(unit_id), reason(std::move(reason)) {}
  QUARN_STREAMED(UnitStopPickObjectAction);
};

struct UnitUseItemAction : ObjectAction {
  int32_t Index = 0;  // of the inventory's slot
  int32_t Count = 0;

  UnitUseItemAction() = default;
  UnitUseItemAction(uint32_t unit_id, int32_t index, int32_t count)
      : ObjectAction(unit_id), Index(index), Count(count) {}
  QUARN_STREAMED(UnitUseItemAction);
};

struct UnitCancelBuffAction : ObjectAction {
  int32_t BuffID = 0;

  UnitCancelBuffAction() = default;
  UnitCancelBuffAction(uint32_t unit_id, int32_t buffID) : ObjectAction(unit_id), BuffID(buffID) {}
  QUARN_STREAMED(UnitCancelBuffAction);
};

struct UnitSetSubStateAction : ObjectAction {
  Text UnitSubState;

  UnitSetSubStateAction() = default;
  UnitSetSubStateAction(uint32_t objID, Text state) : ObjectAction(objID), UnitSubState(std::move(state)) {}
  QUARN_STREAMED(UnitSetSubStateAction);
};

struct UnitReadyAction : ObjectAction {
  Text info;

  using ObjectAction::ObjectAction;
  QUARN_STREAMED(UnitReadyAction);
};

// Changed fields, to be merged into the actor's component with that tag.
struct ComponentFieldChangeAction : ObjectAction {
  int32_t ComponentTag = 0;
  Ref<BitSetFields> Fields;

  QUARN_STREAMED(ComponentFieldChangeAction);
};

}  // namespace QuarnCore::GameData::Zone
