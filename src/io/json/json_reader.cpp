#include "io/json/json_reader.h"

#include <algorithm>

#include "core/text/strict_numbers.h"
#include "core/text/text_arg.h"
#include "core/text/utf16.h"

namespace QuarnCore::Json {

constexpr int32_t kDumped = 128;

JsonReader::JsonReader(std::string_view text) : input(Utf16::ToUnits(text)) {}

JsonReader& JsonReader::Move(int32_t offset) {
  pos += offset;
  return *this;
}

JsonReader& JsonReader::MoveToChar(char16_t c) {
  char16_t found;
  return MoveToAny({&c, 1}, found);
}

JsonReader& JsonReader::MoveToAny(std::u16string_view set, char16_t& found) {
  const size_t at = input.find_first_of(set, static_cast<size_t>(pos));
  if (at == std::u16string::npos) FailAtEnd();
  found = input[at];
  pos = static_cast<int32_t>(at) + 1;
  return *this;
}

JsonReader& JsonReader::ReadToChar(char16_t c, std::string& text) {
  char16_t found;
  return ReadToAny({&c, 1}, text, found);
}

JsonReader& JsonReader::ReadToAny(std::u16string_view set, std::string& text, char16_t& found) {
  const int32_t begin = pos;
  MoveToAny(set, found);
  text = Dump(begin, pos - 1 - begin);
  return *this;
}

std::string JsonReader::Read(int32_t count) {
  if (count < 0 || count > Length() - pos) FailAtEnd();
  const int32_t begin = pos;
  pos += count;
  return Dump(begin, count);
}

std::string JsonReader::ReadFieldValue() {
  std::string text;
  MoveToChar(u'"').ReadToChar(u'"', text);
  return text;
}

bool JsonReader::TryReadFieldKey(std::string& key) {
  char16_t found;
  MoveToAny(u"}\"]", found);
  key.clear();
  if (found != u'"') return false;
  ReadToChar(u'"', key).MoveToChar(u':');
  return true;
}

bool JsonReader::TryEndRegion(std::u16string_view set) {
  char16_t found;
  MoveToAny(set, found);
  return found != u',';
}

bool JsonReader::TryReadCounted(std::string& text) {
  char16_t found;
  const int32_t begin = pos;
  ReadToAny(u"+\"", text, found);
  int32_t count = 0;
  if (found == u'+' && ReadNumber(text, count) == NumberReading::Done) {
    text = Read(count);
    MoveToChar(u'"');
    return true;
  }
  pos = begin;
  ReadToChar(u'"', text);
  return false;
}

void JsonReader::ClaimRoom(int32_t count) {
  if (count < 0 || count > Length() - std::max(pos, claimed_)) throw DumpError();
  claimed_ = std::max(pos, claimed_) + count;
}

std::string JsonReader::Dump(int32_t begin, int32_t count) const {
  return Utf16::FromUnits(std::u16string_view(input).substr(static_cast<size_t>(begin), static_cast<size_t>(count)));
}

std::string JsonReader::DumpLeft() const {
  const int32_t end = std::clamp(pos, 0, Length()), begin = std::max(end - kDumped, 0);
  return Dump(begin, end - begin);
}

std::string JsonReader::DumpRight() const {
  return Dump(std::clamp(pos, 0, Length()), kDumped);
}

Exception JsonReader::DumpError() const {
  return Exception(FormatText("Decode error at : position={0}...{1}{2}...", pos, "\n", DumpText()));
}

void JsonReader::FailAtEnd() const {
  throw EOFException("EOF", std::make_exception_ptr(DumpError()));
}

}  // namespace QuarnCore::Json
