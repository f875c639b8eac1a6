/*
 * Gives a skill's activation states, including paused and hidden forms, fixed one-byte numbers.
 */
#pragma once

#include "reflection/type.h"

namespace QuarnCore::GameData::Data {

enum class SkillActiveState : uint8_t { Active = 0, Deactive = 1, DeactiveAndPause = 2, Hide = 3, ActiveAndHide = 4 };
QUARN_DESCRIBED_ENUM(SkillActiveState);

}  // namespace QuarnCore::GameData::Data
