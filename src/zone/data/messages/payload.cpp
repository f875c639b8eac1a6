#include "zone/data/messages/payload.h"

#include "core/text/encoding.h"
#include "io/files/gzip.h"

namespace QuarnCore::GameData::Zone {

namespace {

thread_local std::optional<int64_t> unfolding_left;

}  // namespace

Payload::SharedLimit::SharedLimit(const IO::IInputStream& input) : outermost_(!unfolding_left) {
  if (outermost_) unfolding_left = input.BYTES_LIMIT;
}

Payload::SharedLimit::~SharedLimit() {
  if (outermost_) unfolding_left.reset();
}

void Payload::Put(IO::IOutputStream& output, const Ref<IO::ByteArray>& bytes) {
  if (!bytes) return output.PutVS32(0);
  IO::MemoryStream plain(bytes);
  IO::MemoryStream zipped;
  IO::IOUtil::Zip(plain, zipped);
  output.PutVS32(static_cast<int32_t>(zipped.Length()));
  output.PutRawData(zipped.Bytes());
}

void Payload::Get(IO::IInputStream& input, Ref<IO::ByteArray>& bytes) {
  bytes = nullptr;
  const int32_t length = input.GetVS32();
  if (length < 1) return;
  if (length > input.GetStream()->BytesLeft()) IO::IOUtil::FailAtEnd();
  IO::MemoryStream zipped(IO::IOUtil::ReadExpect(*input.GetStream(), length));
  IO::MemoryStream plain;
  const SharedLimit limit(input);
  IO::IOUtil::Unzip(zipped, plain, *unfolding_left);
  *unfolding_left -= plain.Length();
  bytes = plain.ToArray();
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
