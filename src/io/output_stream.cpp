#include "io/output_stream.h"

#include "core/collections/array.h"
#include "core/text/ascii_units.h"
#include "core/text/utf16.h"
#include "io/binary_message.h"
#include "io/files/xml_objects.h"

namespace QuarnCore::IO {

namespace {

constexpr size_t kTextLimit = 32766;
constexpr size_t kStructLimit = 32766;

[[noreturn, gnu::noinline]] void FailToEncode(const Type& type) {
  throw IOError("Can Not Encode Message : " + type.FullName());
}

[[noreturn, gnu::noinline]] void FailWithoutWriter(const Type& type) {
  throw NullReferenceError("No write function for " + type.FullName());
}

[[gnu::noinline]] void WriteBetweenHooks(IOutputStream& output, const TypeCodec* codec, TypeCodec::WriteFunction write,
                                         const Object& value) {
  const ObjectForm form = ObjectForm::Of(codec, value);
  if (form.HasBefore()) dynamic_cast<const IBeforeExternalizable&>(value).BeforeWrite(output);
  write(output, value);
  if (form.HasAfter()) dynamic_cast<const IAfterExternalizable&>(value).AfterWrite(output);
}

std::span<const uint8_t> Bytes(const void* data, size_t size) {
  return {static_cast<const uint8_t*>(data), size};
}

}  // namespace

void IOutputStream::WriteNumbers(DataType, const void* first, size_t size) {
  _stream->Write(Bytes(first, size));
}

void IOutputStream::WriteVarying(DataType kind, const void* value, size_t size) {
  if (!USE_VLQ) return WriteNumbers(kind, value, size);
  uint64_t bits = 0;
  std::memcpy(&bits, value, size);
  if (kind == DataType::S32) bits = SignedToGroups(static_cast<int32_t>(bits));
  if (kind == DataType::S64) bits = SignedToGroups(static_cast<int64_t>(bits));
  uint8_t groups[kMostGroups];
  _stream->Write({groups, StoreGroups(groups, bits)});
}

bool IOutputStream::CanPutUTF(TextRef text) {
  const std::string_view bytes = text.Get();
  return bytes.size() <= kTextLimit || Utf16::Length(bytes) <= kTextLimit;
}

void IOutputStream::PutUTF(TextRef text) {
  if (text.IsNone()) return _stream->PeekRoom(2) ? PutS16(-1) : WriteText(text);
  // Most texts are plain, with as many units as bytes.
  const std::string_view bytes = text.Get();
  Stream& stream = *_stream;
  uint8_t* room = stream.PeekRoom(2 + 2 * bytes.size());
  if (!room || bytes.size() > kTextLimit || !Utf16::EncodeAscii(bytes, room + 2)) [[unlikely]]
    return WriteText(text);
  const auto units = static_cast<int16_t>(bytes.size());
  std::memcpy(room, &units, 2);
  stream.Pass(room + 2 + 2 * bytes.size());
}

[[gnu::noinline]] void IOutputStream::WriteText(TextRef value) {
  if (value.IsNone()) return PutS16(-1);
  const std::string_view text = value.Get();
  const size_t units = Utf16::Length(text);
  if (units > kTextLimit) {
    throw IOError("PutUTF overflow : " + std::string(text) + "\nSize=" + std::to_string(units));
  }
  PutS16(static_cast<int16_t>(units));
  if (uint8_t* room = _stream->TryRoom(2 * units)) {
    Utf16::Encode(text, room);
  } else {
    std::string image(2 * units, '\0');
    Utf16::Encode(text, reinterpret_cast<uint8_t*>(image.data()));
    WriteRaw(Bytes(image.data(), image.size()));
  }
}

void IOutputStream::PutBytes(const Ref<ByteArray>& bytes) {
  PutBytes(ByteSegment{bytes, 0, bytes ? bytes->Length() : 0});
}

void IOutputStream::WriteBlock(const ByteSegment& bytes) {
  if (!bytes.array) return PutS32(-1);
  if (bytes.count > BYTES_LIMIT) throw IOError("Bytes overflow : " + std::to_string(bytes.count));
  const auto data = bytes.Bytes();
  PutS32(bytes.count);
  if (!data.empty()) PutRawData(data);
}

void IOutputStream::PutRawData(const Ref<ByteArray>& buff, int32_t offset, int32_t count) {
  RequireArgument(buff, "buff");
  WriteRaw(ByteSegment{buff, offset, count}.Bytes());
}

void IOutputStream::WriteImage(const void* image, size_t size, const char* type) {
  if (size > kStructLimit) {
    throw IOError("PutStruct overflow : " + std::string(type) + " len=" + std::to_string(size));
  }
  PutS16(static_cast<int16_t>(size));
  PutRawData(Bytes(image, size));
}

void IOutputStream::FailAtWidth() {
  throw OverflowError("Value was either too large or too small for the enumeration's stored width.");
}

void IOutputStream::FailAtNone() {
  throw NullReferenceError("A list without object heads can't hold none");
}

// ---- Objects ----

[[gnu::always_inline]] inline void IOutputStream::EncodeBody(const Type& type, const TypeCodec* codec,
                                                             TypeCodec::WriteFunction write, const Object& value) {
  if (!write) FailWithoutWriter(type);
  BodyScope body(*this, type);
  if (codec && ObjectForm::HasNoHooks(*codec)) [[likely]] {
    write(*this, value);
  } else {
    WriteBetweenHooks(*this, codec, write, value);
  }
  body.Done();
}

void IOutputStream::PutObj(const Object* value) {
  if (!value) return PutS32(NULL_MESSAGE_CODE);
  const Type& type = value->RuntimeType();
  if (const TypeCodec* codec = FindCodec(type)) [[likely]] {
    PutS32(codec->MessageID);
    return EncodeBody(type, codec, codec->WriteBehindHead, *value);
  }
  if (!IsExternalizable(type)) FailToEncode(type);
  PutS32(INVALID_MESSAGE_CODE);
  PutUTF(type.FullName());
  EncodeExternalizable(static_cast<const IExternalizable&>(*value));
}

void IOutputStream::PutObj(const Any& value) {
  if (value.IsNull()) return PutS32(NULL_MESSAGE_CODE);
  const Object* object = Detail::HeldObject(value);
  if (!object) FailToEncode(*value.GetType());
  PutObj(object);
}

void IOutputStream::EncodeExternalizable(const IExternalizable& value) {
  EncodeBody(value.RuntimeType(), nullptr, &TypeCodec::WriteExternal, value);
}

void IOutputStream::EncodeSerializable(const TypeCodec& codec, const Object& value) {
  EncodeBody(value.RuntimeType(), &codec, codec.DoWrite, value);
}

void IOutputStream::EncodeBinaryMessage(const BinaryMessage& value) {
  PutRawData(value.buffer.Bytes());
  CountUndecoded(value.route, value.buffer.count);
}

void IOutputStream::PutXmlObject(const Any& value) {
  if (value.IsNull()) return PutS32(-1);
  const std::string text = XmlObjects::ToText(value);
  PutS32(static_cast<int32_t>(text.size()));
  PutRawData(Bytes(text.data(), text.size()));
}

}  // namespace QuarnCore::IO
