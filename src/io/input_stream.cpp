/*
 * Reads typed values from a byte stream: texts and images straight out of its window when they lie
 * there whole, else through ReadToEnd. An object passes through ReadObject, which turns the head
 * into a type and codec, checks the type against the expected one, and leaves the body and its
 * hooks to DecodeBody. A read must take exactly the bytes of its value, since the next one starts
 * where it stopped. Error texts draw on last_name_ and last_unknown_.
 */
#include "io/input_stream.h"

#include <algorithm>

#include "core/text/ascii_units.h"
#include "core/text/utf16.h"
#include "io/binary_message.h"
#include "io/files/gzip.h"
#include "io/files/xml_objects.h"
#include "io/registry/type_names.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::IO {

namespace {

// What a string holds without a block of its own.
constexpr size_t kShortText = 15;

[[noreturn, gnu::noinline]] void FailWithoutFunction(const Type& type) {
  throw NullReferenceError("No read function for " + type.FullName());
}

[[noreturn, gnu::noinline]] void FailToCast(const std::string& name, const Type& expected) {
  throw InvalidCastError("Unable to cast object of type '" + name + "' to type '" + expected.FullName() + "'.");
}

[[gnu::noinline]] void ReadBetweenHooks(IInputStream& input, const TypeCodec* codec, TypeCodec::ReadFunction read,
                                        Object& value) {
  const ObjectForm form = ObjectForm::Of(codec, value);
  if (form.HasBefore()) dynamic_cast<IBeforeExternalizable&>(value).BeforeRead(input);
  read(input, value);
  if (form.HasAfter()) dynamic_cast<IAfterExternalizable&>(value).AfterRead(input);
}

}  // namespace

void IInputStream::ReadThrough(void* data, size_t size) {
  IOUtil::ReadToEnd(*_stream, {static_cast<uint8_t*>(data), size});
}

void IInputStream::ReadNumber(DataType, void* value, size_t size) {
  ReadThrough(value, size);
}

void IInputStream::ReadVarying(DataType kind, void* value, size_t size) {
  if (!USE_VLQ) return ReadNumber(kind, value, size);
  uint64_t bits = GetLongGroups(GetU8());
  // The sign sits in the lowest bit: 300 gives 150 and 301 gives -150.
  if (kind == DataType::S32 || kind == DataType::S64) bits = static_cast<uint64_t>(GroupsToSigned(bits));
  // Keeps the low `size` bytes, which relies on a little-endian machine.
  std::memcpy(value, &bits, size);
}

// Seven bits a byte, the lowest group first; a set high bit says that another follows. 0xAC 0x02
// gives 0x2C + (2 << 7) = 300.
uint64_t IInputStream::GetLongGroups(uint8_t first) {
  constexpr int kMostGroups = 11;
  uint64_t value = first & 0x7f;
  uint8_t next = first;
  // The limit ends a run of bytes with the high bit set. The remainder keeps the shift below 64,
  // as a larger one is undefined: group 10 gives 70 % 64 = 6.
  for (int group = 1; (next & 0x80) != 0 && group < kMostGroups; ++group) {
    next = GetU8();
    value |= static_cast<uint64_t>(next & 0x7f) << (7 * group % 64);
  }
  return value;
}

// Limits what is reserved, not what is read: callers still loop over the full count. With 100
// bytes left, a count of 80 gets 80 and leaves 20; a count of 50 inside it, at 98 bytes left, gets
// 20.
int32_t IInputStream::ClaimRoom(int32_t count) {
  const int64_t left = std::max<int64_t>(_stream->BytesLeft(), 0);
  // The bytes left shrink while one input is read, so a number that has not shrunk means other
  // input, and the budget starts afresh.
  const bool is_new_input = left >= std::exchange(left_at_claim_, left);
  unclaimed_ = is_new_input ? left : std::min(unclaimed_, left);
  const int64_t room = std::min<int64_t>(count, unclaimed_);
  unclaimed_ -= room;
  return static_cast<int32_t>(room);
}

// Only peeks until the text is decoded, so that after false ReadText can start again at the
// length. A length of 3 peeks 8 bytes, then passes them.
template <class Make>
bool IInputStream::TryShortText(const Make& make) {
  Stream& stream = *_stream;
  const uint8_t* stored = stream.Peek(2);
  if (!stored) return false;
  uint16_t units;
  std::memcpy(&units, stored, 2);
  // Unsigned, a length of -1 is 65535 and drops out here, before `make` touches the text.
  if (units > kShortText || !stream.Peek(2 + 2 * units)) return false;
  // Filling a constant size takes two stores, where the text's own size would take a call.
  std::string& text = make(kShortText);
  if (!Utf16::DecodeAscii(stored + 2, units, text.data())) return false;
  text.erase(units);
  stream.Pass(stored + 2 + 2 * units);
  return true;
}

[[gnu::flatten]] void IInputStream::ReadUTF(Text& text) {
  if (text || !TryShortText([&](size_t size) -> std::string& { return text.emplace(size, '\0'); })) ReadOtherText(text);
}

[[gnu::flatten]] bool IInputStream::ReadUTF(std::string& text) {
  return TryShortText([&](size_t size) -> std::string& { return text.assign(size, '\0'); }) || ReadText(text);
}

[[gnu::noinline]] void IInputStream::ReadOtherText(Text& text) {
  if (!ReadText(text ? *text : text.emplace())) text.reset();
}

// The length counts UTF-16 units: negative means none, zero an empty text. It is at most 32767, so
// the copy below never needs more than 65534 bytes.
[[gnu::noinline]] bool IInputStream::ReadText(std::string& text) {
  const int32_t units = GetS16();
  if (units < 0) return false;
  const size_t size = 2 * static_cast<size_t>(units);
  if (const uint8_t* taken = _stream->TryTake(size)) {
    Utf16::Decode(taken, units, text);
  } else {
    std::string image(size, '\0');
    ReadThrough(image.data(), size);
    Utf16::Decode(reinterpret_cast<const uint8_t*>(image.data()), units, text);
  }
  return true;
}

Ref<ByteArray> IInputStream::ReadBlock() {
  const int32_t count = GetS32();
  if (count > BYTES_LIMIT) throw IOError("Bytes overflow : " + std::to_string(count));
  if (count < 0) return nullptr;
  return IOUtil::ReadExpect(*_stream, count);
}

void IInputStream::ReadRaw(std::span<uint8_t> bytes) {
  IOUtil::ReadToEnd(*_stream, bytes);
}

void IInputStream::GetRawData(const Ref<ByteArray>& buff, int32_t offset, int32_t count) {
  if (count != 0) RequireArgument(buff, "buff");
  ReadRaw(ByteSegment{buff, offset, count}.Bytes());
}

Ref<ByteArray> IInputStream::GetUnfolded(int32_t count) {
  Demand(count);
  const auto packed = New<ByteArray>(count);
  ReadRaw(*packed);
  MemoryStream source(packed);
  MemoryStream target;
  // A reference, so the sum outlasts this call: once 1000 bytes have been unfolded, the next data
  // may unfold to BYTES_LIMIT - 1000.
  int64_t& unfolded = Unfolded();
  IOUtil::Unzip(source, target, BYTES_LIMIT - unfolded);
  unfolded += target.Length();
  return target.ToArray();
}

// The stored size may differ from the structure's: 6 bytes for one of 8 leave the last 2 zero; of
// 12, the first 8 are used and the other 4 passed over, so that the next value is found.
void IInputStream::ReadImage(void* image, size_t size) {
  std::memset(image, 0, size);
  const int32_t stored = GetS16();
  if (stored < 1) return;
  const size_t used = std::min(size, static_cast<size_t>(stored));
  if (const uint8_t* taken = _stream->TryTake(stored)) {
    std::memcpy(image, taken, used);
    return;
  }
  ReadThrough(image, used);
  uint8_t rest[64];
  for (size_t left = stored - used; left > 0;) {
    const size_t step = std::min(left, sizeof(rest));
    ReadThrough(rest, step);
    left -= step;
  }
}

TimeSpan IInputStream::GetTimeSpan() {
  constexpr int64_t kBeyond = INT64_MAX / TimeSpan::TicksPerMillisecond;
  // Read unsigned, then taken as signed: the sign is not folded into the lowest bit as for
  // GetVS64.
  const auto milliseconds = static_cast<int64_t>(GetVU64());
  // Tested before the multiplication, which could overflow.
  if (milliseconds >= kBeyond || milliseconds <= -kBeyond) {
    throw OverflowError("TimeSpan overflowed because the duration is too long.");
  }
  return TimeSpan(milliseconds * TimeSpan::TicksPerMillisecond);
}

void IInputStream::FailAtWidth() {
  throw OverflowError("Value was either too large or too small for the enumeration.");
}

int32_t IInputStream::GetCount(int32_t least) {
  const int32_t count = GetVS32();
  if (count > ARRAY_LIMIT || count < -1) FailAtCount(count);
  // Multiplied in 64 bits, so that a large count can't wrap round: 1000 elements of at least 4
  // bytes ask for 4000.
  if (count > 0) Demand(int64_t{count} * least);
  return count;
}

// ---- Objects ----

[[gnu::always_inline]] inline void IInputStream::DecodeBody(const Type& type, const TypeCodec* codec,
                                                            TypeCodec::ReadFunction read, Object& value) {
  if (!read) FailWithoutFunction(type);
  BodyScope body(*this, type);
  if (codec && ObjectForm::HasNoHooks(*codec)) [[likely]] {
    read(*this, value);
  } else {
    ReadBetweenHooks(*this, codec, read, value);
  }
  body.Done();
}

// GetObjs calls ReadBehindHead itself, without DecodeBody, so a codec that lacks it or has hooks
// is turned down here. Null sends that element through ReadObject.
const TypeCodec* IInputStream::PeekPlainCodec(const Type& expected) {
  const int32_t id = PeekHead();
  const TypeCodec* codec = id != NULL_MESSAGE_CODE && id != INVALID_MESSAGE_CODE ? FindCodec(id) : nullptr;
  if (!codec || !codec->ReadBehindHead || !ObjectForm::HasNoHooks(*codec)) return nullptr;
  return &expected == &codec->MessageType || expected.Accepts(codec->MessageType) ? codec : nullptr;
}

Ref<Object> IInputStream::ReadObject(const Type* expected, const Ref<Object>& offered, bool isOneOfMany) {
  const int32_t id = GetS32();
  if (id == NULL_MESSAGE_CODE) return nullptr;
  const TypeCodec* codec = id != INVALID_MESSAGE_CODE ? FindCodec(id) : nullptr;
  const Type* type = codec ? &codec->MessageType : &ReadTypeName(id, expected, isOneOfMany, codec);
  if (id != INVALID_MESSAGE_CODE) last_name_ = &type->FullName();
  // CastTo casts objects statically afterwards, so a type that doesn't fit has to be stopped here.
  if (expected && expected != type && !expected->Accepts(*type)) {
    // A registered generic class stands for all its closed forms: the place it is read for tells which.
    if (expected->DefinitionName() != type->DefinitionName()) FailToCast(type->FullName(), *expected);
    type = expected;
    // The codec belongs to the stored type. Without it the object is created from `expected` and
    // read by ReadExternal.
    codec = nullptr;
  }

  const bool reused = offered && &offered->RuntimeType() == type;
  Ref<Object> value = reused ? offered : codec ? codec->CreateToFill() : TypeCodec::Create(*type);
  if (!codec && !IsExternalizable(*type)) throw Exception("Can not read message : " + type->FullName());
  DecodeBody(*type, codec, codec ? codec->ReadBehindHead : &TypeCodec::ReadExternal, *value);
  return value;
}

const Type& IInputStream::ReadTypeName(int32_t id, const Type* expected, bool isOneOfMany, const TypeCodec*& codec) {
  if (id != INVALID_MESSAGE_CODE) {
    throw IOError("Can Not Resolve Message : 0x" + TypeCodec::IdText(id) + " : Last Resolved = " + LastResolvedHead());
  }
  const Text name = GetUTF();
  if (!name) throw Exception("Can Not Resolve Type Name : ");
  last_name_ = nullptr;
  // Kept before the search, so that an error raised there can already name it; LastResolvedHead
  // gives it while last_name_ is null.
  last_unknown_ = *name;
  codec = Factory() ? Factory()->GetCodecByName(*name) : nullptr;
  if (codec) return codec->MessageType;
  if (!isOneOfMany) return ResolveName(name, expected);
  const Type* type =
      *name == expected->FullName() ? expected : Reflection::ReflectionUtil::GetDataType(*name, expected);
  if (!type) FailToCast(*name, *expected);
  return *type;
}

Ref<IExternalizable> IInputStream::GetExtAny() {
  return StaticCast<IExternalizable>(ReadObject(&TypeOf<IExternalizable>(), nullptr));
}

void IInputStream::DecodeExternalizable(IExternalizable& value) {
  DecodeBody(value.RuntimeType(), nullptr, &TypeCodec::ReadExternal, value);
}

void IInputStream::DecodeSerializable(const TypeCodec& codec, Object& value) {
  last_name_ = &codec.MessageType.FullName();
  DecodeBody(value.RuntimeType(), &codec, codec.DoRead, value);
}

BinaryMessage IInputStream::DecodeBinaryMessage(int32_t route, int32_t offset, int32_t count) {
  auto message = BinaryMessage::CopyFrom(route, GetBufferSegment(offset, count));
  CountUndecoded(route, 0);  // the position has not moved
  return message;
}

Any IInputStream::GetXmlObject(const Type& type) {
  const int32_t size = GetS32();
  if (size < 1) return Any();
  // Comes before the string is made, so that a false size can't claim memory for bytes that don't
  // follow.
  Demand(size);
  std::string text(size, '\0');
  ReadRaw({reinterpret_cast<uint8_t*>(text.data()), text.size()});
  return XmlObjects::FromText(text, type);
}

}  // namespace QuarnCore::IO
