#pragma once

#include <cstdint>

namespace QuarnCore {

// Who waits adds up the steps that he has lived through: frames, looks, passes. None counts as longer than this,
// however long the process was busy or asleep in it, or what has come meanwhile would be too late before anybody has
// looked.
constexpr int32_t kLongestStepMS = 250;

}  // namespace QuarnCore
