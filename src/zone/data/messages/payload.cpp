/*
 * Codes an optional block of bytes or text in compressed form. The text versions convert to or
 * from UTF-8 and leave the rest to the byte versions.
 */
#include "zone/data/messages/payload.h"

#include "core/text/encoding.h"
#include "io/files/gzip.h"

namespace QuarnCore::GameData::Zone {

void Payload::Put(IO::IOutputStream& output, const Ref<IO::ByteArray>& bytes) {
  if (!bytes) return output.PutVS32(0);
  IO::MemoryStream plain(bytes);
  // Zipped into memory first, because the length that goes ahead is the compressed one.
  IO::MemoryStream zipped;
  IO::IOUtil::Zip(plain, zipped);
  output.PutVS32(static_cast<int32_t>(zipped.Length()));
  output.PutRawData(zipped.Bytes());
}

void Payload::Get(IO::IInputStream& input, Ref<IO::ByteArray>& bytes) {
  const int32_t length = input.GetVS32();
  // Zero or a negative length gives null, and nothing more is read.
  bytes = length < 1 ? nullptr : input.GetUnfolded(length);
}

void Payload::Put(IO::IOutputStream& output, const Text& text) {
  Put(output, text ? New<IO::ByteArray>(CUtils::UTF8.GetBytes(*text)) : nullptr);
}

void Payload::Get(IO::IInputStream& input, Text& text) {
  Ref<IO::ByteArray> bytes;
  Get(input, bytes);
  text = bytes ? Text(CUtils::UTF8.GetString(*bytes)) : std::nullopt;
}

}  // namespace QuarnCore::GameData::Zone
