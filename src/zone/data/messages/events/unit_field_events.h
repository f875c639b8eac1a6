#pragma once

#include "sync/bit_set_fields.h"
#include "zone/data/messages/message.h"

namespace QuarnCore::GameData::Data {

struct IZoneShape;

}  // namespace QuarnCore::GameData::Data

namespace QuarnCore::GameData::Zone {

// Those numbers of a unit whose bits are set in `mask`.
struct UnitFieldChangedEvent : ObjectEvent {
  static constexpr uint32_t MASK_HP = 0x1;
  static constexpr uint32_t MASK_MP = 0x2;
  static constexpr uint32_t MASK_MAX_HP = 0x4;
  static constexpr uint32_t MASK_MAX_MP = 0x8;
  static constexpr uint32_t MASK_SPEED = 0x10;
  static constexpr uint32_t MASK_SP = 0x20;
  static constexpr uint32_t MASK_MAX_SP = 0x40;
  static constexpr uint32_t MASK_FCR = 0x80;
  static constexpr uint32_t MASK_MONEY = 0x100;
  static constexpr uint32_t MASK_LEVEL = 0x200;
  static constexpr uint32_t MASK_ZONE_SHAPE = 0x400;
  static constexpr uint32_t MASK_GRAVITY = 0x800;
  static constexpr uint32_t MASK_CURRENTTARGET = 0x1000;
  static constexpr uint32_t MASK_DUMMY_0 = 0x1000000;
  static constexpr uint32_t MASK_DUMMY_1 = 0x2000000;
  static constexpr uint32_t MASK_DUMMY_2 = 0x4000000;
  static constexpr uint32_t MASK_DUMMY_3 = 0x8000000;
  static constexpr uint32_t MASK_DUMMY_4 = 0x10000000;
  static constexpr uint32_t MASK_DUMMY_5 = 0x20000000;
  static constexpr uint32_t MASK_DUMMY_6 = 0x40000000;
  static constexpr uint32_t MASK_DUMMY_7 = 0x80000000;
  static constexpr uint32_t MASK_ALL = 0xFFFFFFFF;

  uint32_t mask = 0;
  int32_t currentHP = 0;
  int32_t currentMP = 0;
  int32_t maxHP = 0;
  int32_t maxMP = 0;
  int32_t currentSP = 0;
  int32_t maxSP = 0;
  float currentSpeed = 0;
  float currentFCR = 0;  // the fast-cast rate
  int32_t currentMoney = 0;
  int32_t level = 0;
  Ref<Data::IZoneShape> zoneShape;
  float currentGravity = 0;
  uint32_t currentTarget = 0;
  // Spare values for a game's own use.
  int32_t dummy_0 = 0;
  int32_t dummy_1 = 0;
  int32_t dummy_2 = 0;
  int32_t dummy_3 = 0;
  int32_t dummy_4 = 0;
  int32_t dummy_5 = 0;
  int32_t dummy_6 = 0;
  int32_t dummy_7 = 0;

  UnitFieldChangedEvent() = default;
  // Takes the low 16 bits alone: those of the spare values are set on `mask` itself.
  UnitFieldChangedEvent(uint32_t unit_id, uint32_t bits) : ObjectEvent(unit_id), mask(bits & 0xFFFF) {}
  QUARN_STREAMED(UnitFieldChangedEvent);
};

// The changed fields of the object's component with that tag.
struct ComponentFieldChangeEvent : ObjectEvent {
  int32_t ComponentTag = 0;
  Ref<BitSetFields> Fields;

  QUARN_STREAMED(ComponentFieldChangeEvent);
};

}  // namespace QuarnCore::GameData::Zone
