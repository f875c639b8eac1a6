#pragma once

#include "zone/data/messages/actions/requests.h"
#include "zone/host/unit/skills/skill_state.h"

namespace QuarnCore::Game3D::Host {

// Whether a unit acts on what its client sends, or drops it. All numbers must be finite, or they would spread through
// positions and the grid; in a jump they may also be NaN, which means not set. And texts that go on to others must be
// short enough to be written, since one unit more can be read.
bool IsSound(const Zone::ObjectAction& act);

LaunchSkillParam LaunchParamOf(const Zone::UnitLaunchSkillRequest& request);

}  // namespace QuarnCore::Game3D::Host
