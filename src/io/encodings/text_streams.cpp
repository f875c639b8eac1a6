#include "io/encodings/text_streams.h"

#include <bit>
#include <charconv>
#include <cmath>
#include <sstream>

#include "core/text/encoding.h"
#include "core/text/number_text.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"
#include "core/text/utf16.h"

namespace QuarnCore::IO {

namespace {

// Calls `use` with a value of the type that the tag names.
template <class Use>
void WithNumberOfKind(DataType kind, Use use) {
  const auto tryEach = [&](auto... number) {
    return ((kind == NumberKindOf<decltype(number)>() && (use(number), true)) || ...);
  };
  if (!tryEach(bool{}, char16_t{}, uint8_t{}, int8_t{}, uint16_t{}, int16_t{}, uint32_t{}, int32_t{}, uint64_t{},
               int64_t{}, float{}, double{})) {
    FailAsNotImplemented();
  }
}

std::string CharacterOf(char16_t unit) {
  return Utf16::FromUnits({&unit, 1});
}

// A real number has the fewest digits that read back as the very same one.
template <class T>
std::string DecimalOf(T number) {
  if constexpr (std::is_same_v<T, bool>) {
    return ToText(number);
  } else {
    if constexpr (std::is_floating_point_v<T>) {
      if (!std::isfinite(number)) return ToText(number);
    }
    char digits[32];
    return {digits, std::to_chars(digits, std::end(digits), number).ptr};
  }
}

}  // namespace

// ---- Writing ----

void TextOutputStream::Append(std::string_view text) {
  if (!(*output << text)) throw IOError("The writer refused the text");
}

std::string TextOutputStream::ToString() const {
  const auto* memory = dynamic_cast<const std::stringbuf*>(output ? output->rdbuf() : nullptr);
  return memory ? memory->str() : "";
}

void TextOutputStream::WriteLine(const TextArg& value) {
  Append(value.ToString() + '\n');
}

void TextOutputStream::PutNext(const TextArg& value, char16_t separator) {
  Append(value.ToString() + CharacterOf(separator));
}

void TextOutputStream::Put(TextRef text) {
  PutNext(text.IsNone() ? int64_t{-1} : static_cast<int64_t>(Utf16::Length(text.Get())), SizeSeparator);
  if (!text.Get().empty()) PutNext(text.Get());
}

void TextOutputStream::WriteNumbers(DataType kind, const void* first, size_t size) {
  WithNumberOfKind(kind, [&]<class T>(T number) {
    for (size_t at = 0; at < size; at += sizeof(T)) {
      std::memcpy(&number, static_cast<const char*>(first) + at, sizeof(T));
      if constexpr (std::is_same_v<T, char16_t>) {
        Put(CharacterOf(number));
      } else {
        PutNext(DecimalOf(number));
      }
    }
  });
}

void TextOutputStream::WriteBlock(const ByteSegment& bytes) {
  bytes.array ? WriteRaw(bytes.Bytes()) : Put(std::nullopt);
}

void TextOutputStream::WriteRaw(std::span<const uint8_t> bytes) {
  Put(CUtils::BinToHex(bytes));
}

void TextOutputStream::Disposing() {
  if (output && !output->flush()) throw IOError("The writer refused the text");
  output = nullptr;
}

// ---- Reading ----

std::string TextInputStream::NextCharacter() {
  const int lead = input->get();
  if (lead == EOF) IOUtil::FailAtEnd();
  std::string character(1, static_cast<char>(lead));
  const auto size = static_cast<size_t>(std::countl_one(static_cast<uint8_t>(lead)));
  while (character.size() < size && (input->peek() & 0xC0) == 0x80) character += static_cast<char>(input->get());
  return character;
}

Text TextInputStream::ReadLine() {
  std::string line;
  if (!std::getline(*input, line)) return std::nullopt;
  if (line.ends_with('\r')) line.pop_back();
  return line;
}

std::string TextInputStream::GetNext(char16_t separator) {
  const std::string end = CharacterOf(separator);
  std::string text;
  for (std::string next = NextCharacter(); next != end; next = NextCharacter()) text += next;
  return text;
}

Text TextInputStream::Get() {
  int32_t count = 0;
  if (QuarnCore::ReadNumber(GetNext(SizeSeparator), count) != NumberReading::Done || count < 0) return std::nullopt;
  std::string text;
  if (count == 0) return text;
  while (count > 0) {
    const std::string next = NextCharacter();
    count -= static_cast<int32_t>(Utf16::Length(next));
    text += next;
  }
  if (count < 0 || NextCharacter() != CharacterOf(Separator)) throw IOError("Bat ending for : " + ToString());
  return text;
}

template <class T>
T TextInputStream::Parse() {
  if constexpr (std::is_same_v<T, char16_t>) {
    const std::u16string units = Utf16::ToUnits(Get().value_or(""));
    if (units.size() != 1) throw FormatError("String must be exactly one character long.");
    return units[0];
  } else if constexpr (std::is_same_v<T, bool>) {
    return ParseTrueOrFalse(GetNext());
  } else {
    return ParseNumber<T>(GetNext());
  }
}

void TextInputStream::ReadNumber(DataType kind, void* value, size_t) {
  WithNumberOfKind(kind, [&]<class T>(T number) {
    number = Parse<T>();
    std::memcpy(value, &number, sizeof(T));
  });
}

bool TextInputStream::ReadText(std::string& text) {
  Text read = Get();
  if (read) text = std::move(*read);
  return read.has_value();
}

DateTime TextInputStream::ReadDateTime() {
  const std::string text = Get().value_or("");
  DateTime time;
  if (!DateTime::TryParseStamp(text, time)) throw FormatError("\"" + text + "\" is no date and time");
  return time;
}

Ref<ByteArray> TextInputStream::ReadBlock() {
  return CUtils::HexToBin(Get());
}

void TextInputStream::ReadRaw(std::span<uint8_t> bytes) {
  const Ref<ByteArray> block = ReadBlock();
  if (!block || static_cast<size_t>(block->Length()) < bytes.size()) IOUtil::FailAtEnd();
  std::copy_n(block->begin(), bytes.size(), bytes.begin());
}

// The densest text is "0," for a number of eight bytes. A reader that can't tell its size gets the limit of a block.
int64_t TextInputStream::MostBytesLeft() const {
  std::streambuf& text = Required(input->rdbuf());
  const std::streamoff here = text.pubseekoff(0, std::ios::cur, std::ios::in);
  const std::streamoff end = here < 0 ? -1 : std::streamoff(text.pubseekoff(0, std::ios::end, std::ios::in));
  if (end < 0) return BYTES_LIMIT;
  text.pubseekpos(here, std::ios::in);
  return 4 * (end - here);
}

}  // namespace QuarnCore::IO
