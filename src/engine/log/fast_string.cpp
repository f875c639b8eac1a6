#include "engine/log/fast_string.h"

#include <algorithm>

#include "core/errors.h"
#include "core/numbers/numbers.h"
#include "core/text/utf16.h"

namespace QuarnCore::Hollen3D {

FastString::FastString(int32_t initialCapacity) : m_charsCapacity(initialCapacity) {
  if (initialCapacity < 0) throw ArgumentOutOfRangeError("A negative capacity");
  m_buffer.reserve(static_cast<size_t>(initialCapacity));
}

FastString& FastString::Clear() {
  m_buffer.clear();
  m_bufferPos = 0;
  return *this;
}

FastString& FastString::Append(std::string_view value) {
  const auto added = static_cast<int64_t>(Utf16::Length(value));
  if (m_bufferPos + added > m_charsCapacity) {
    m_charsCapacity = ClampToInt(m_charsCapacity + std::max<int64_t>(added, m_charsCapacity));
  }
  m_buffer += value;
  m_bufferPos = ClampToInt(m_bufferPos + added);
  return *this;
}

}  // namespace QuarnCore::Hollen3D
