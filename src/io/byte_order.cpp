/*
 * Reads and writes texts and byte arrays behind a length prefix, in either byte order, on a stream
 * or in an array at a moving position. Array access goes through FixedLayout::TakeBytes, which
 * checks the range and advances the position. Texts carry a 16-bit count of bytes and byte arrays
 * a signed 32-bit one. The VLQ functions take no byte order and pass their work to the typed
 * streams.
 */
#include "io/byte_order.h"

#include "core/text/encoding.h"
#include "core/text/text_bytes.h"
#include "io/memory_streams.h"

namespace QuarnCore::IO {

namespace {

std::string CountedUtf8(const Text& text) {
  std::string bytes = CUtils::UTF8.GetBytes(text.value_or(""));
  // The limit counts encoded bytes, not characters: 30000 characters of three bytes each make
  // 90000 and fail, as the 16-bit prefix ends at 65535.
  if (bytes.size() > UINT16_MAX) throw IOError("PutUTF overflow : " + *text + "\nSize=" + std::to_string(bytes.size()));
  return bytes;
}

Text TextOrNone(std::span<const uint8_t> bytes) {
  // A length of zero reads as no text, so an empty text and a missing one look the same after
  // reading.
  return bytes.empty() ? std::nullopt : Text(CUtils::UTF8.GetString(bytes));
}

// The typed streams have the one form of these integers.
template <class Typed>
auto WithGroups(Stream& stream, const auto& use) {
  Typed typed(&stream, nullptr);
  // Set before the callback runs, since the callback makes the actual read or write.
  typed.USE_VLQ = true;
  return use(typed);
}

}  // namespace

std::span<uint8_t> FixedLayout::TakeBytes(ByteArray& data, int32_t& pos, int32_t count) {
  // Subtracts from the length instead of adding to pos, which could overflow: with length 100,
  // count 10 and pos 2147483647 the test is pos > 90. The position moves only after this check.
  if (pos < 0 || count < 0 || pos > data.Length() - count) ContainerErrors::IndexOutOfRange();
  pos += count;
  // pos is already past the block, so count is taken off again: from pos 4 with count 3, pos
  // becomes 7 and the span covers bytes 4 to 6.
  return {data.begin() + pos - count, static_cast<size_t>(count)};
}

void FixedLayout::ReadBytes(std::span<uint8_t> bytes, ByteArray& data, int32_t& pos) {
  std::ranges::copy(TakeBytes(data, pos, static_cast<int32_t>(bytes.size())), bytes.begin());
}

uint8_t FixedLayout::Enum8Of(const Any& enumData) {
  const Type* type = enumData.GetType();
  // Only an unsigned enum stored in one byte gives its raw bits; everything else, a value without
  // a type included, goes through As.
  const bool overByte = type && type->IsEnum() && type->EnumBytes() == 1 && !type->IsEnumSigned();
  return overByte ? static_cast<uint8_t>(enumData.Bits()) : enumData.As<uint8_t>();
}

void FixedLayout::CheckElementCount(const char* operation, const Type& collection, int32_t count) {
  // Element counts have the same 16-bit ceiling as text lengths: 65535 passes and 65536 throws.
  if (count > UINT16_MAX)
    throw IOError(operation + (" overflow : " + collection.FullName()) + "\nSize=" + std::to_string(count));
}

template <std::endian kOrder>
Text ByteOrder<kOrder>::GetUTF(Stream& data) {
  return TextOrNone(*IOUtil::ReadExpect(data, GetU16(data)));
}

template <std::endian kOrder>
Text ByteOrder<kOrder>::GetUTF(ByteArray& data, int32_t& pos) {
  // pos is passed by reference and the prefix is read first, so TakeBytes starts just behind the
  // prefix.
  return TextOrNone(FixedLayout::TakeBytes(data, pos, GetU16(data, pos)));
}

template <std::endian kOrder>
void ByteOrder<kOrder>::PutUTF(Stream& data, const Text& str) {
  // Encoded and checked before the first write, so a text that is too long leaves the stream
  // untouched.
  const std::string bytes = CountedUtf8(str);
  PutU16(data, static_cast<uint16_t>(bytes.size()));
  data.Write(BytesOfText(bytes));
}

template <std::endian kOrder>
void ByteOrder<kOrder>::PutUTF(ByteArray& data, int32_t& pos, const Text& value) {
  const std::string bytes = CountedUtf8(value);
  const auto count = static_cast<uint16_t>(bytes.size());
  PutU16(data, pos, count);
  std::ranges::copy(BytesOfText(bytes), FixedLayout::TakeBytes(data, pos, count).begin());
}

template <std::endian kOrder>
Ref<ByteArray> ByteOrder<kOrder>::GetBytes(Stream& data) {
  const int32_t count = GetS32(data);
  // A negative count means no array, while zero gives an empty one.
  return count < 0 ? nullptr : IOUtil::ReadExpect(data, count);
}

template <std::endian kOrder>
Ref<ByteArray> ByteOrder<kOrder>::GetBytes(ByteArray& data, int32_t& pos) {
  const int32_t count = GetS32(data, pos);
  return count < 0 ? nullptr : New<ByteArray>(FixedLayout::TakeBytes(data, pos, count));
}

template <std::endian kOrder>
void ByteOrder<kOrder>::PutBytes(Stream& data, const Ref<ByteArray>& value) {
  // A missing array is written as count 0, the same as an empty one, so GetBytes returns it as
  // empty and not as null.
  PutS32(data, value ? value->Length() : 0);
  if (value) data.Write(*value);
}

template <std::endian kOrder>
void ByteOrder<kOrder>::PutBytes(ByteArray& data, int32_t& pos, const Ref<ByteArray>& value) {
  PutS32(data, pos, value ? value->Length() : 0);
  if (value) Put(data, pos, *value, 0, value->Length());
}

template <std::endian kOrder>
void ByteOrder<kOrder>::Get(ByteArray& data, int32_t& pos, ByteArray& value, int32_t offset, int32_t length) {
  // The target range is checked before anything is taken from data. offset is a local copy, so
  // only pos moves for the caller.
  FixedLayout::ReadBytes(FixedLayout::TakeBytes(value, offset, length), data, pos);
}

template <std::endian kOrder>
void ByteOrder<kOrder>::Put(ByteArray& data, int32_t& pos, ByteArray& value, int32_t offset, int32_t length) {
  // The source range is checked first, before pos advances in data.
  const auto bytes = FixedLayout::TakeBytes(value, offset, length);
  std::ranges::copy(bytes, FixedLayout::TakeBytes(data, pos, length).begin());
}

// The template bodies are in this source file, so both byte orders are instantiated here for other
// files to link to.
template struct ByteOrder<std::endian::little>;
template struct ByteOrder<std::endian::big>;

void VLQEdian::PutVU64(Stream& stream, uint64_t value) {
  WithGroups<OutputStream>(stream, [value](auto& output) { output.PutVU64(value); });
}

void VLQEdian::PutVS64(Stream& stream, int64_t value) {
  WithGroups<OutputStream>(stream, [value](auto& output) { output.PutVS64(value); });
}

uint64_t VLQEdian::GetVU64(Stream& stream) {
  return WithGroups<InputStream>(stream, [](auto& input) { return input.GetVU64(); });
}

int64_t VLQEdian::GetVS64(Stream& stream) {
  return WithGroups<InputStream>(stream, [](auto& input) { return input.GetVS64(); });
}

}  // namespace QuarnCore::IO
