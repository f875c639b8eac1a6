/*
 * Turns optional start and count arguments into half-open spans of places, and searches text
 * within them. Spans count UTF-16 units while the text is searched by bytes, so each search
 * converts its bounds to byte offsets and the hit back to a unit. The single-letter searches
 * convert the letter to text and use the same path.
 */
#include "core/arrays/array_utils_search.h"

#include "core/collections/support/container_errors.h"
#include "core/text/utf16.h"

namespace QuarnCore::CUtils {

Places Places::Forward(int32_t length, std::optional<int32_t> start, std::optional<int32_t> count) {
  const int32_t first = start.value_or(0);
  // A start equal to the length is allowed and leaves an empty span.
  if (first < 0 || first > length) ContainerErrors::IndexOutOfRange();
  const int32_t places = count.value_or(length - first);
  // Comparing with what remains, instead of adding first and count, cannot overflow.
  if (places < 0 || places > length - first) ContainerErrors::IndexOutOfRange();
  return {first, first + places};
}

Places Places::Backward(int32_t length, std::optional<int32_t> start, std::optional<int32_t> count) {
  const int32_t last = start.value_or(length - 1);
  // In an empty sequence the default start is -1, which must pass; it yields the empty span {0,
  // 0}.
  if (last < -1 || last >= length || (last == -1 && length > 0)) ContainerErrors::IndexOutOfRange();
  const int32_t places = count.value_or(last + 1);
  if (places < 0 || places > last + 1) ContainerErrors::IndexOutOfRange();
  // With length 10, start 7 and count 3 this gives {5, 8}: places 5, 6 and 7.
  return {last + 1 - places, last + 1};
}

bool TryIndexOf(std::string_view str, std::string_view ch, int32_t& index, std::optional<int32_t> start,
                std::optional<int32_t> count) {
  const Places places = Places::Forward(static_cast<int32_t>(Utf16::Length(str)), start, count);
  const size_t from = Utf16::ByteAtUnit(str, places.first);
  // Cutting off only the tail makes a match end within the span and keeps `found` an offset into
  // the whole text.
  const size_t found = str.substr(0, Utf16::ByteAtUnit(str, places.end)).find(ch, from);
  index = found != str.npos ? static_cast<int32_t>(Utf16::UnitAtByte(str, found)) : -1;
  return index >= 0;
}

bool TryLastIndexOf(std::string_view str, std::string_view ch, int32_t& index, std::optional<int32_t> start,
                    std::optional<int32_t> count) {
  const Places places = Places::Backward(static_cast<int32_t>(Utf16::Length(str)), start, count);
  index = -1;
  // An empty span must leave here: at the start of the text, the subtraction below would wrap
  // around.
  if (places.first == places.end) return false;
  // The limit applies to where a match begins, so its end may lie beyond the span.
  const size_t found = str.rfind(ch, Utf16::ByteAtUnit(str, places.end) - 1);
  if (found != str.npos && found >= Utf16::ByteAtUnit(str, places.first)) {
    index = static_cast<int32_t>(Utf16::UnitAtByte(str, found));
  }
  return index >= 0;
}

bool TryIndexOf(std::string_view str, char16_t ch, int32_t& index, std::optional<int32_t> start,
                std::optional<int32_t> count) {
  return TryIndexOf(str, Utf16::FromUnits({&ch, 1}), index, start, count);
}
bool TryLastIndexOf(std::string_view str, char16_t ch, int32_t& index, std::optional<int32_t> start,
                    std::optional<int32_t> count) {
  return TryLastIndexOf(str, Utf16::FromUnits({&ch, 1}), index, start, count);
}

}  // namespace QuarnCore::CUtils
