#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/errors.h"

namespace QuarnCore::Json {

// Steps through a text from mark to mark. Positions and counts are in UTF-16 units. A step that doesn't find its mark
// fails with EOFException "EOF", whose inner error shows the place.
class JsonReader {
 public:
  explicit JsonReader(std::string_view text);

  int32_t Position() const { return pos; }
  int32_t Length() const { return static_cast<int32_t>(input.size()); }
  JsonReader& Move(int32_t offset);

  // Each moves past the mark it looks for.
  JsonReader& MoveToChar(char16_t c);
  JsonReader& MoveToAny(std::u16string_view set, char16_t& found);
  JsonReader& ReadToChar(char16_t c, std::string& text);
  JsonReader& ReadToAny(std::u16string_view set, std::string& text, char16_t& found);
  std::string Read(int32_t count);
  // The next quoted text.
  std::string ReadFieldValue();
  // False at the end of an object or array, which is then passed.
  bool TryReadFieldKey(std::string& key);
  // False when a comma comes first.
  bool TryEndRegion(std::u16string_view set);
  // The rest of a string behind its opening quote: its length, "+" and as many units. False for a text without a
  // length, of which `text` is then all up to the closing quote.
  bool TryReadCounted(std::string& text);
  // Fails unless the text can fill `count` more elements; each of its units pays for one, once.
  void ClaimRoom(int32_t count);

  std::string Dump(int32_t begin, int32_t count) const;
  // The 128 units around the place.
  std::string DumpLeft() const;
  std::string DumpRight() const;
  std::string DumpText() const { return DumpLeft() + "囧" + DumpRight(); }
  Exception DumpError() const;

 private:
  [[noreturn]] void FailAtEnd() const;

  const std::u16string input;
  int32_t pos = 0;
  int32_t claimed_ = 0;
};

}  // namespace QuarnCore::Json
