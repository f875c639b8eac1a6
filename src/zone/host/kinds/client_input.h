#pragma once

#include "zone/data/messages/actions/requests.h"
#include "zone/host/unit/skills/skill_state.h"

namespace QuarnCore::Game3D::Host {

// Whether a unit acts on what its client sends, or drops it. All numbers must be finite, or they would spread through
// positions and the grid; in a jump they may also be NaN, which means not set. And it must be possible to write it: its
// texts and values go on to others, but one unit more can be read than written.
bool IsSound(const Zone::ObjectAction& act);

LaunchSkillParam LaunchParamOf(const Zone::UnitLaunchSkillRequest& request);

}  // namespace QuarnCore::Game3D::Host
