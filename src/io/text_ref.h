#pragma once

#include <string_view>

#include "core/values.h"

namespace QuarnCore::IO {

// A text to be written, or none. Refers to the text, so it lives no longer than the call it is an argument of.
class TextRef {
 public:
  TextRef(std::nullopt_t) {}
  TextRef(std::string_view text) : text_(text), present_(true) {}
  TextRef(const std::string& text) : TextRef(std::string_view(text)) {}
  TextRef(const Text& text) : text_(text ? std::string_view(*text) : std::string_view()), present_(text.has_value()) {}
  TextRef(const char* text) : TextRef(std::string_view(text)) {}

  bool IsNone() const { return !present_; }
  std::string_view Get() const { return text_; }

 private:
  std::string_view text_;
  bool present_ = false;
};

}  // namespace QuarnCore::IO
