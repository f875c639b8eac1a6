/*
 * Gives scripts a binary reader, a binary writer and the message struct whose body they fill or
 * parse. Each stream object owns its memory stream, and the typed stream beside it works on that
 * memory through a pointer. A script builds a reader from a byte array or starts an empty writer,
 * calls the typed getters or setters, and takes the bytes out with `ToArray`, or passes the whole
 * object to a message, which uses the typed stream inside. `BindLuaStreams` registers all of it
 * with one binder.
 */
#include "client/scripting/lua_streams.h"

#include "client/bindings/script_classes.h"
#include "core/collections/array.h"
#include "io/binary_message.h"
#include "lua/binder.h"
#include "reflection/access/conversions.h"

namespace QuarnCore::Client {
namespace {

using Bytes = Ref<IO::ByteArray>;

// Used in the constructor's initializer list, so a missing array is refused before the memory
// stream is built on it. It hands back the reference it was given, which is valid as long as the
// caller's.
const Bytes& Given(const Bytes& bytes) {
  RequireArgument(bytes, "bytes");
  return bytes;
}

// The getter is a template argument, so every instance is an ordinary function whose address the
// binder can take, and `auto` passes on the getter's own result type.
template <auto kGet>
auto Read(LuaInputStream& input) {
  return (input.stream.*kGet)();
}

// `Value` has to be spelled out at the binding, since the type of the setter pointer depends on
// it: `&Write<uint8_t, &Out::PutU8>`.
template <class Value, void (IO::IOutputStream::*kPut)(Value)>
void Write(LuaOutputStream& output, Value value) {
  (output.stream.*kPut)(value);
}

// A number that doesn't fit is an OverflowError.
template <class Number>
void WriteEnum(LuaOutputStream& output, const Any& value) {
  // None is written as zero, so the field is still there for the reader. The conversion runs
  // before `PutFixed` is entered, so a value that is refused, such as 300 for `uint8_t`, adds
  // nothing to the output.
  output.stream.PutFixed(value ? CUtils::ConvertTo(value, TypeOf<Number>()).template As<Number>() : Number());
}

// The segment over all of an array: five bytes give offset 0 and length 5. None gives a segment
// with no array and length 0.
IO::ByteSegment Whole(const Bytes& bytes) {
  return {bytes, 0, bytes ? bytes->Length() : 0};
}

// The enum getters are the plain number getters under a second name, so scripts receive an enum as
// a number. `GetEnum8` is unsigned: the byte 0xC8 reads as 200, not as -56.
void BindInputStream(Lua::Binder& binder) {
  using In = IO::IInputStream;
  binder.Class<LuaInputStream>("LuaInputStream")
      .Constructor<const Bytes&>()
      .Method("GetU8", &Read<&In::GetU8>)
      .Method("GetS8", &Read<&In::GetS8>)
      .Method("GetS16", &Read<&In::GetS16>)
      .Method("GetU16", &Read<&In::GetU16>)
      .Method("GetS32", &Read<&In::GetS32>)
      .Method("GetU32", &Read<&In::GetU32>)
      .Method("GetS64", &Read<&In::GetS64>)
      .Method("GetU64", &Read<&In::GetU64>)
      .Method("GetF32", &Read<&In::GetF32>)
      .Method("GetF64", &Read<&In::GetF64>)
      .Method("GetBool", &Read<&In::GetBool>)
      .Method("GetUnicode", &Read<&In::GetUnicode>)
      .Method("GetUTF", [](LuaInputStream& it) { return it.stream.GetUTF(); })
      .Method("GetEnum8", &Read<&In::GetU8>)
      .Method("GetEnum32", &Read<&In::GetS32>)
      .Method("GetDateTime", &Read<&In::GetDateTime>)
      .Method("GetTimeSpan", &Read<&In::GetTimeSpan>)
      .Method("GetBytes", [](LuaInputStream& it) { return it.stream.GetBytes(); })
      .Method("GetVS32", &Read<&In::GetVS32>)
      .Method("Dispose", [](LuaInputStream& it) { it.stream.Dispose(); });
}

// Unlike the other numbers, enums come in as `Any` and go through `WriteEnum`, which converts them
// and accepts none.
void BindOutputStream(Lua::Binder& binder) {
  using Out = IO::IOutputStream;
  binder.Class<LuaOutputStream>("LuaOutputStream")
      .Constructor<>()
      .Method("PutU8", &Write<uint8_t, &Out::PutU8>)
      .Method("PutS8", &Write<int8_t, &Out::PutS8>)
      .Method("PutS16", &Write<int16_t, &Out::PutS16>)
      .Method("PutU16", &Write<uint16_t, &Out::PutU16>)
      .Method("PutS32", &Write<int32_t, &Out::PutS32>)
      .Method("PutU32", &Write<uint32_t, &Out::PutU32>)
      .Method("PutS64", &Write<int64_t, &Out::PutS64>)
      .Method("PutU64", &Write<uint64_t, &Out::PutU64>)
      .Method("PutF32", &Write<float, &Out::PutF32>)
      .Method("PutF64", &Write<double, &Out::PutF64>)
      .Method("PutBool", &Write<bool, &Out::PutBool>)
      .Method("PutUnicode", &Write<char16_t, &Out::PutUnicode>)
      .Method("PutUTF", [](LuaOutputStream& it, const Text& text) { it.stream.PutUTF(text); })
      .Method("PutEnum8", &WriteEnum<uint8_t>)
      .Method("PutEnum32", &WriteEnum<int32_t>)
      .Method("PutDateTime", &Write<DateTime, &Out::PutDateTime>)
      .Method("PutTimeSpan", &Write<TimeSpan, &Out::PutTimeSpan>)
      .Method("PutBytes", [](LuaOutputStream& it, const Bytes& bytes) { it.stream.PutBytes(bytes); })
      .Method("PutVS32", &Write<int32_t, &Out::PutVS32>)
      .ReadOnly("Buffer", &LuaOutputStream::memStream)
      .Method("ToArray", [](LuaOutputStream& it) { return it.memStream.ToArray(); })
      .Method("Dispose", [](LuaOutputStream& it) { it.stream.Dispose(); });
  // Registered here because `Buffer` above gives a script this type, and the message's
  // `FromBuffer` takes it back.
  binder.Class<IO::MemoryStream>("QuarnCore.IO.MemoryStream")
      .Property("Length", &IO::MemoryStream::Length)
      .Property("Position", &IO::MemoryStream::Position, &IO::MemoryStream::SetPosition)
      .Method("ToArray", &IO::MemoryStream::ToArray);
}

// To scripts a view of bytes is the string of those bytes.
void BindBinaryMessage(Lua::Binder& binder) {
  using Message = IO::BinaryMessage;
  using Buffer = IO::MemoryStream;
  // Serves both "buffer" and "DataSegment". A message without data gives none, not an empty array.
  const auto body = [](const Message& it) { return it.HasData() ? it.ToArray() : nullptr; };
  // Scripts deal in whole arrays, so `Whole` turns them into the segments that the message wants.
  // Assigning "buffer" thus replaces offset and length too, and assigning none leaves a body of
  // length 0. The two forms of "FromBuffer" differ in their number of arguments.
  binder.Struct<Message>("QuarnCore.IO.BinaryMessage")
      .Constructor<>()
      .StaticProperty("NULL", &Message::Null)
      .StaticProperty("Null", &Message::Null)
      .Static("FromRoute", &Message::FromRoute)
      .Static("FromSegment", [](int32_t route, const Bytes& data) { return Message::FromSegment(route, Whole(data)); })
      .Static("CopyFrom", [](int32_t route, const Bytes& data) { return Message::CopyFrom(route, Whole(data)); })
      .Static("FromBuffer", [](int32_t route, Buffer& buffer) { return Message::FromBuffer(route, buffer); })
      .Static("FromBuffer", [](int32_t route, Buffer& buffer, int32_t offset,
                               int32_t length) { return Message::FromBuffer(route, buffer, offset, length); })
      .Field("route", &Message::route)
      .Property("buffer", body, [](Message& it, const Bytes& data) { it.buffer = Whole(data); })
      .Property("Route", &Message::Route)
      .Property("Buffer", &Message::Buffer)
      .Property("BufferOffset", &Message::BufferOffset)
      .Property("BufferLength", &Message::BufferLength)
      .Property("DataSegment", body)
      .Property("IsNoRoute", &Message::IsNoRoute)
      .Property("HasRoute", &Message::HasRoute)
      .Property("IsNull", &Message::IsNull)
      .Property("HasData", &Message::HasData)
      .Method("ToArray", &Message::ToArray)
      .Method("ToString", &Message::ToString)
      .Method("WriteExternal", [](Message& it, LuaOutputStream& output) { it.WriteExternal(output.stream); })
      .Method("ReadExternal", [](Message& it, LuaInputStream& input) { it.ReadExternal(input.stream); });
}

}  // namespace

// Members are initialised in the order of their declaration, so `memStream` already stands when
// `stream` takes its address. Keep that order in the struct.
LuaInputStream::LuaInputStream(const Ref<IO::ByteArray>& bytes) : memStream(Given(bytes)) {}

// The message's methods take the stream types that the first two calls register, so all three
// belong to the same binder.
void BindLuaStreams(Lua::Binder& binder) {
  BindInputStream(binder);
  BindOutputStream(binder);
  BindBinaryMessage(binder);
}

}  // namespace QuarnCore::Client
