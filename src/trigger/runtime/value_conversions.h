#pragma once

#include <cstdint>

#include "trigger/model/shared_text.h"

// How the values of scripts turn into one another, whatever the device's language. Nothing here fails.
namespace QuarnCore::EventTrigger {

// The default of T unless the value is of exactly that kind.
template <class T>
T ExactValue(const Any& value) {
  T exact{};
  value.TryGet(exact);
  return exact;
}

// False or 0 for a text that is none, no such value or out of range. White space around it is allowed.
template <class T>
T ParseValue(const SharedText& text);
template <>
bool ParseValue(const SharedText& text);  // "true" in any case
template <>
int32_t ParseValue(const SharedText& text);
template <>
float ParseValue(const SharedText& text);

// Integers, reals, booleans and texts give a number (halves round to the even neighbour), and every value a text: none
// the empty one. Other kinds are not converted.
template <class T>
T ConvertValue(const Any& value) {
  return ExactValue<T>(value);
}
template <>
int32_t ConvertValue(const Any& value);
template <>
float ConvertValue(const Any& value);
template <>
SharedText ConvertValue(const Any& value);

}  // namespace QuarnCore::EventTrigger
