#pragma once

#include <ostream>
#include <streambuf>
#include <string>
#include <string_view>

namespace QuarnCore {

// A text writer over its own text, which is UTF-8. Whatever prints on a std::ostream prints on it; plain text is
// appended fastest to `Output()` itself.
class StringWriter final : public std::ostream {
 public:
  StringWriter();

  static constexpr std::string_view Encoding() { return "utf-8"; }
  std::string& Output() { return buffer_.text; }
  const std::string& ToString() const { return buffer_.text; }

  void Write(std::string_view text) { buffer_.text += text; }
  void WriteLine(std::string_view text = {}) { (buffer_.text += text) += '\n'; }

  // Removes the text and whatever format was set, and keeps the room.
  void Clear();

 private:
  struct Buffer final : std::streambuf {
    int_type overflow(int_type letter) override;
    std::streamsize xsputn(const char* text, std::streamsize count) override;

    std::string text;
  };

  Buffer buffer_;
};

}  // namespace QuarnCore
