#pragma once

#include <string_view>

#include "core/nesting.h"

namespace QuarnCore::Json {

inline constexpr std::u16string_view REGION_BEGIN = u"{\"[";  // begins a value
inline constexpr std::u16string_view END_OF_OBJECT = u"},";   // behind a member
inline constexpr std::u16string_view END_OF_ARRAY = u"],";    // behind an element

}  // namespace QuarnCore::Json
