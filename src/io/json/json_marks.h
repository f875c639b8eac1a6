#pragma once

#include <string_view>

#include "core/errors.h"

namespace QuarnCore::Json {

inline constexpr std::u16string_view REGION_BEGIN = u"{\"[";  // begins a value
inline constexpr std::u16string_view END_OF_OBJECT = u"},";   // behind a member
inline constexpr std::u16string_view END_OF_ARRAY = u"],";    // behind an element

// How deep values may lie in one another.
inline constexpr int32_t kMostNested = 500;

inline void CheckDepth(int32_t depth) {
  if (depth >= kMostNested) throw Exception("Nested too deep, or an object that holds itself");
}

}  // namespace QuarnCore::Json
