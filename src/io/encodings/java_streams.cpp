#include "io/encodings/java_streams.h"

#include <vector>

#include "core/text/encoding.h"
#include "core/text/text_bytes.h"

namespace QuarnCore::IO {

void JavaOutputStream::WriteText(TextRef text) {
  constexpr size_t kMostBytes = 65534;
  const std::string bytes = CUtils::UTF8.GetBytes(text.Get());
  if (bytes.size() > kMostBytes) throw IOError("PutUTF overflow : " + bytes + "\nSize=" + std::to_string(bytes.size()));
  PutU16(static_cast<uint16_t>(bytes.size()));
  PutRawData(BytesOfText(bytes));
}

bool JavaInputStream::ReadText(std::string& text) {
  std::vector<uint8_t> bytes(GetU16());
  GetRawData(bytes);
  text = CUtils::UTF8.GetString(bytes);
  return true;
}

}  // namespace QuarnCore::IO
