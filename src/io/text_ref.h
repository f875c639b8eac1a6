#pragma once

#include <string_view>

#include "core/values.h"

namespace QuarnCore::IO {

// A text to be written, or none. Refers to the text, so it lives no longer than the call it is an argument of.
class TextRef {
 public:
  TextRef(std::nullopt_t) {}
  TextRef(std::string_view text) : text_(text.data() ? text : std::string_view("")) {}
  TextRef(const std::string& text) : text_(text) {}
  TextRef(const Text& text) {
    if (text) text_ = *text;
  }
  TextRef(const char* text) : text_(text) {}

  bool IsNone() const { return text_.data() == nullptr; }
  std::string_view Get() const { return text_; }

 private:
  std::string_view text_;  // without data for none
};

}  // namespace QuarnCore::IO
