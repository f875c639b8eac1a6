/*
 * Describes the events that send selected fields of a unit or of one of its components.
 * UnitFieldChangedEvent has a hand-written body, in which a mask goes first and then the values
 * whose bits are set, so a small change costs little. The include of the shapes supplies the type
 * that the header merely declares for zoneShape.
 */
#include "zone/data/messages/events/unit_field_events.h"

#include "zone/data/messages/wire_forms.h"
#include "zone/data/shapes/zone_shapes.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE(UnitFieldChangedEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitFieldChangedEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8100));
  QUARN_FIELD(mask);
  QUARN_FIELD(currentHP);
  QUARN_FIELD(currentMP);
  QUARN_FIELD(maxHP);
  QUARN_FIELD(maxMP);
  QUARN_FIELD(currentSP);
  QUARN_FIELD(maxSP);
  QUARN_FIELD(currentSpeed);
  QUARN_FIELD(currentFCR);
  QUARN_FIELD(currentMoney);
  QUARN_FIELD(level);
  QUARN_FIELD(zoneShape);
  QUARN_FIELD(currentGravity);
  QUARN_FIELD(currentTarget);
  QUARN_FIELD(dummy_0);
  QUARN_FIELD(dummy_1);
  QUARN_FIELD(dummy_2);
  QUARN_FIELD(dummy_3);
  QUARN_FIELD(dummy_4);
  QUARN_FIELD(dummy_5);
  QUARN_FIELD(dummy_6);
  QUARN_FIELD(dummy_7);
}

// The values do not follow the order of their bits.
QUARN_DEFINE_BODY(UnitFieldChangedEvent) {
  // Reading and writing share this test. On reading, a value whose bit is clear isn't touched, so
  // it says nothing about the unit and mustn't be applied.
  const auto under = [&](uint32_t bit, auto& value) {
    if ((self.mask & bit) != 0) body(value);
  };
  body.Inherited(Base<ObjectEvent>);
  body(self.mask, WireAs::VU32());
  under(self.MASK_HP, self.currentHP);
  under(self.MASK_MP, self.currentMP);
  under(self.MASK_MAX_HP, self.maxHP);
  under(self.MASK_MAX_MP, self.maxMP);
  // A mask of 0x30 sends currentSP (0x20) before currentSpeed (0x10). Sorting these lines by bit
  // would break the format.
  under(self.MASK_SP, self.currentSP);
  under(self.MASK_MAX_SP, self.maxSP);
  under(self.MASK_SPEED, self.currentSpeed);
  under(self.MASK_FCR, self.currentFCR);
  under(self.MASK_MONEY, self.currentMoney);
  under(self.MASK_LEVEL, self.level);
  under(self.MASK_ZONE_SHAPE, self.zoneShape);
  under(self.MASK_GRAVITY, self.currentGravity);
  under(self.MASK_CURRENTTARGET, self.currentTarget);
  under(self.MASK_DUMMY_0, self.dummy_0);
  under(self.MASK_DUMMY_1, self.dummy_1);
  under(self.MASK_DUMMY_2, self.dummy_2);
  under(self.MASK_DUMMY_3, self.dummy_3);
  under(self.MASK_DUMMY_4, self.dummy_4);
  under(self.MASK_DUMMY_5, self.dummy_5);
  under(self.MASK_DUMMY_6, self.dummy_6);
  under(self.MASK_DUMMY_7, self.dummy_7);
}

QUARN_DESCRIBE_STREAMED(ComponentFieldChangeEvent) {
  d.Class("QuarnCore.GameData.Zone.ComponentFieldChangeEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8126));
  QUARN_FIELD(ComponentTag);
  // The fields take the NoHead form here, which the reader must expect as well.
  QUARN_FIELD(Fields, WireAs::NoHead());
}

}  // namespace QuarnCore::GameData::Zone
