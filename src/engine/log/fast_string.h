#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/values.h"

namespace QuarnCore::Hollen3D {

// A text buffer that is cleared and filled again without allocating. Not synchronised.
class FastString {
 public:
  explicit FastString(int32_t initialCapacity);

  // Keeps the room.
  FastString& Clear();
  FastString& Append(std::string_view value);
  // None is a NullReferenceError, and changes nothing.
  template <std::same_as<Text> T>
  FastString& Append(const T& value) {
    if (!value) FailNullReference();
    return Append(std::string_view(*value));
  }
  // The buffer itself, valid until the next change.
  const std::string& ToString() const { return m_buffer; }

  // In UTF-16 units. It doubles, or grows by what is appended when that is more.
  int32_t Capacity() const { return m_charsCapacity; }

 private:
  std::string m_buffer;
  int32_t m_bufferPos = 0;
  int32_t m_charsCapacity;
};

}  // namespace QuarnCore::Hollen3D
