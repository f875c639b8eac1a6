#pragma once

#include <optional>

#include "sync/bit_set.h"
#include "zone/data/messages/message.h"

// The actions that are answered.
namespace QuarnCore::GameData::Zone {

struct UnitLaunchSkillRequest : ActorRequest {
  enum Bit { kAutoFocusNearTarget, kTargetID, kTargetPos };

  mutable BitSet8 mask;  // writing settles the last two
  int32_t SkillID = 0;
  uint32_t TargetObjID = 0;
  std::optional<Geometry::Vector3> SpellTargetPos;

  UnitLaunchSkillRequest() = default;
  UnitLaunchSkillRequest(uint32_t unit_id, int32_t skill_id, bool autoFocuseTarget, uint32_t targetObjID,
                         std::optional<Geometry::Vector3> spellTargetPos)
      : ActorRequest(unit_id), SkillID(skill_id), TargetObjID(targetObjID), SpellTargetPos(spellTargetPos) {
    SetIsAutoFocusNearTarget(autoFocuseTarget);
  }
  bool IsAutoFocusNearTarget() const { return mask.Get(kAutoFocusNearTarget); }
  void SetIsAutoFocusNearTarget(bool value) { mask.Set(kAutoFocusNearTarget, value); }
  bool IsTargetID() const { return mask.Get(kTargetID); }
  bool IsTargetPos() const { return mask.Get(kTargetPos); }
  QUARN_STREAMED(UnitLaunchSkillRequest);
};

struct UnitLaunchSkillResponse : ActorResponse {
  bool IsLaunched = true;

  UnitLaunchSkillResponse() = default;
  UnitLaunchSkillResponse(uint32_t unit_id, bool isLaunched) : ActorResponse(unit_id), IsLaunched(isLaunched) {}
  QUARN_STREAMED(UnitLaunchSkillResponse);
};

struct UnitStatisticData : IO::IExternalizable {
  uint32_t ObjectID = 0;
  int32_t DeadCount = 0;
  int32_t KillUnitCount = 0;
  int32_t KillPlayerCount = 0;
  int64_t SelfDamage = 0;  // taken; the others were dealt and given
  int64_t TotalDamage = 0;
  int64_t PlayerDamage = 0;
  int64_t TotalHealing = 0;
  int64_t PlayerHealing = 0;

  QUARN_STREAMED(UnitStatisticData);
};

struct UnitGetStatisticRequest : ActorRequest {
  Ref<Array<uint32_t>> RequestObjectsID;

  UnitGetStatisticRequest() = default;
  UnitGetStatisticRequest(uint32_t objID, Ref<Array<uint32_t>> objectsID)
      : ActorRequest(objID), RequestObjectsID(std::move(objectsID)) {}
  QUARN_STREAMED(UnitGetStatisticRequest);
};

struct UnitGetStatisticResponse : ActorResponse {
  using ByObject = HashMap<uint32_t, Ref<UnitStatisticData>>;
  Ref<ByObject> Statistics = New<ByObject>();

  using ActorResponse::ActorResponse;
  QUARN_STREAMED(UnitGetStatisticResponse);
};

}  // namespace QuarnCore::GameData::Zone
