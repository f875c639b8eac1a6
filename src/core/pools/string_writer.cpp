#include "core/pools/string_writer.h"

namespace QuarnCore {

StringWriter::StringWriter() : std::ostream(nullptr) {
  rdbuf(&buffer_);
}

void StringWriter::Clear() {
  buffer_.text.clear();
  clear();
  flags(std::ios_base::skipws | std::ios_base::dec);
  precision(6);
  width(0);
  fill(' ');
}

StringWriter::Buffer::int_type StringWriter::Buffer::overflow(int_type letter) {
  if (!traits_type::eq_int_type(letter, traits_type::eof())) text += traits_type::to_char_type(letter);
  return traits_type::not_eof(letter);
}

std::streamsize StringWriter::Buffer::xsputn(const char* added, std::streamsize count) {
  text.append(added, static_cast<size_t>(count));
  return count;
}

}  // namespace QuarnCore
