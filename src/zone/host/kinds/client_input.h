#pragma once

#include "zone/data/messages/actions/requests.h"
#include "zone/host/unit/skills/skill_state.h"

namespace QuarnCore::Game3D::Host {

// Whether all numbers of a client's action are finite; in a jump they may also be NaN, which means not set. Others
// would spread through positions and the grid, so a unit drops the action.
bool HasSoundNumbers(const Zone::ObjectAction& act);

LaunchSkillParam LaunchParamOf(const Zone::UnitLaunchSkillRequest& request);

}  // namespace QuarnCore::Game3D::Host
