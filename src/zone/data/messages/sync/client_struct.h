#pragma once

#include "io/serializable.h"

// The compact states of a unit that its sync record and the lock of an actor carry. They travel without a head.
namespace QuarnCore::GameData::Zone::ClientStruct {

struct UnitAuraStatus {
  int32_t AuraTemplateID = 0;
  int32_t TotalTime = 0;  // both 0 for one that does not expire
  int32_t PassTime = 0;
  float Range = 0;

  QUARN_STREAMED(UnitAuraStatus);
};

struct UnitBuffStatus {
  int32_t BuffTemplateID = 0;
  uint32_t SenderID = 0;
  bool IsEquip = false;
  int32_t TotalTime = 0;
  int32_t PassTime = 0;
  uint8_t OverlayLevel = 0;
  int32_t BuffLevel = 0;

  QUARN_STREAMED(UnitBuffStatus);
};

struct UnitSkillStatus {
  int32_t SkillTemplateID = 0;
  int32_t PassTime = 0;

  QUARN_STREAMED(UnitSkillStatus);
};

struct UnitItemStatus {
  int32_t ItemTemplateID = 0;
  int32_t Count = 0;

  QUARN_STREAMED(UnitItemStatus);
};

struct ZoneEnvironmentVar : IO::IExternalizable {
  Text Key;
  bool SyncToClient = false;
  Any Value;  // none unless clients may see it

  QUARN_STREAMED(ZoneEnvironmentVar);
};

}  // namespace QuarnCore::GameData::Zone::ClientStruct
