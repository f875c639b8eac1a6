#pragma once

#include <cstdint>
#include <iosfwd>
#include <string_view>

namespace QuarnCore::ObjectPoolStatus {

// The statistics of ObjectPool<> as a report: a line "resting(+dropped) / made" for each element type, in the order of
// their full names, and one for all. Nothing while statistics are off.
void PrintStatus(std::ostream& output, std::string_view prefix = "  ", int32_t namePlaceHolder = 16,
                 int32_t totalPlaceHolder = 0);

}  // namespace QuarnCore::ObjectPoolStatus
