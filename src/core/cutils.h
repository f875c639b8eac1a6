#pragma once

#include <cstdint>
#include <iterator>
#include <memory>

#include "core/numbers/random.h"
#include "core/values.h"

// Small utilities that everything uses. Their headers by theme: clocks and the shared random source here,
// chance and picks in core/numbers/random_utils.h, arrays and lists in core/arrays/array_utils.h, texts in
// core/text/text_utils.h, bytes as text in core/text/encoding.h.
namespace QuarnCore::CUtils {

// Whole milliseconds since the process first asked; never decreases. The base of every duration and time-out.
int64_t TickTimeMS();
// The device's local date and time in whole milliseconds since the start of year 1.
int64_t CurrentTimeMS();

// The shared random source. It is not guarded: threads that share it take turns.
const Ref<IRandom>& Random();
void SetRandom(Ref<IRandom> random);

// Where the elements of a shared array, or the characters of a text, begin; 0 for none.
template <class Holder>
intptr_t ToIntPtr(const Holder& obj) {
  return obj ? reinterpret_cast<intptr_t>(std::to_address(std::begin(*obj))) : 0;
}

}  // namespace QuarnCore::CUtils
