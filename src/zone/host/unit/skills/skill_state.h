#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// At whom and where a skill is launched.
struct LaunchSkillParam {
  LaunchSkillParam() = default;
  explicit LaunchSkillParam(uint32_t targetUnitID, std::optional<Vector3> targetPos = std::nullopt,
                            bool autoFocusNearTarget = false)
      : TargetUnitID(targetUnitID), SpellTargetPos(targetPos), AutoFocusNearTarget(autoFocusNearTarget) {}

  uint32_t TargetUnitID = 0;
  std::optional<Vector3> SpellTargetPos;
  bool AutoFocusNearTarget = false;
  int32_t SkillID = 0;
  int32_t SkillLv = 1;
  std::vector<uint32_t> TargetUnitIDs;
  bool IsGroup = false;
};

// One skill of a unit: its cooldown, the step of its combo, and whether it is active.
class SkillState : public std::enable_shared_from_this<SkillState> {
 public:
  SkillState(InstanceUnit& owner, Ref<SkillTemplate> data, Ref<Zone::LaunchSkill> launch);
  virtual ~SkillState();

  const Ref<SkillTemplate>& Data() const;
  const Ref<Zone::LaunchSkill>& LaunchSkill() const;
  InstanceUnit& Owner() const;
  int32_t ID() const;
  bool IsActive() const;
  bool IsCD() const;

  // Whether it could be launched now: active, affordable and ready.
  virtual bool TryLaunch() const;
};

}  // namespace QuarnCore::Game3D::Host
