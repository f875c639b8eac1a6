#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "core/text/encoding.h"
#include "io/codec/clone_utils.h"
#include "io/files/gzip.h"
#include "io/input_stream.h"

// Helpers of every layer over streams. The exact reads stand beside the byte streams in core/streams/memory_stream.h.
namespace QuarnCore::IO::IOUtil {

// No bytes, over an array that is there.
const ByteSegment& ZERO_BYTES();

// ---- File heads: letters in front of a file that tell its kind ----

// As 16-bit characters.
void SaveFileHead(IOutputStream& output, std::string_view head);
bool TryLoadFileHead(IInputStream& input, std::string_view head);  // reads all of them, whatever they are
// As given bytes.
void SaveFileHead(IOutputStream& output, std::span<const uint8_t> head);
bool TryLoadFileHead(IInputStream& input, std::span<const uint8_t> head);
bool TryValidateFileHead(IInputStream& input, std::span<const uint8_t> head_start, Ref<ByteArray>& readed);
Ref<ByteArray> GetFileHead(IInputStream& input, int32_t bytes);
// As one byte for each character.
void SaveFileHeadASCII(IOutputStream& output, std::string_view headASCII);
bool TryLoadFileHeadASCII(IInputStream& input, std::string_view headASCII);
bool TryValidateFileHeadASCII(IInputStream& input, std::string_view head_start, std::string& readed);
std::string GetFileHeadASCII(IInputStream& input, int32_t bytes);
// These leave the position where it was, also when the stream ends first.
bool TryPickFileHead(IInputStream& input, std::span<const uint8_t> head);
bool TryPickFileHeadASCII(IInputStream& input, std::string_view headASCII);

// ---- Whole streams, from the position to the end ----

Ref<ByteArray> ReadToEnd(Stream& src);
void ReadToEnd(Stream& src, Stream& dst);
inline Ref<ByteArray> ReadAllBytes(Stream& input) {
  return ReadToEnd(input);
}
std::string ReadAllText(Stream& input, const TextEncoding& encoding = CUtils::UTF8);
// Copies `total_bytes`. `progress` hears of every piece, first with 0, and ends the copy by giving false; so does the
// result then. An input that ends before is an EOFException.
bool ReadTo(Stream& input, Stream& output, int64_t total_bytes, const std::function<bool(int32_t)>& progress,
            int32_t buffer_size = 16384);

// ---- Objects ----

template <class T>
Ref<T> Clone(const IExternalizableFactory& decode, const Ref<T>& src) {
  return CloneUtils::Clone(decode, src);
}
template <class T>
Ref<T> CloneIExternalizable(const IExternalizableFactory& decode, const Ref<T>& src) {
  return Clone(decode, src);
}

Ref<ByteArray> ObjectToBin(const IExternalizableFactory& decode, const Ref<IExternalizable>& ext);
// Null for no bytes.
Ref<IExternalizable> BinToObjectAny(const IExternalizableFactory& decode, const Ref<ByteArray>& data);
template <class T>
Ref<T> BinToObject(const IExternalizableFactory& decode, const Ref<ByteArray>& data) {
  return Any(BinToObjectAny(decode, data)).As<Ref<T>>();
}
// Adds the registered types below `base_type`, itself left out.
void GetAllSubTypes(const ISerializerFactory& codec, const Type& base_type, std::vector<const TypeCodec*>& sub_types);

// Checks that a body took the bytes its head announced: begin before it, `Dispose` behind it, which fails if not.
class [[nodiscard]] ValidateBodySizeAction {
 public:
  ValidateBodySizeAction(IInputStream& stream, int64_t expect)
      : stream_(stream), pos1_(stream.Position()), expect_(expect) {}
  void Dispose() const;

 private:
  IInputStream& stream_;
  const int64_t pos1_;
  const int64_t expect_;
};
inline ValidateBodySizeAction BeginValidateBodySize(IInputStream& input, int64_t expect) {
  return {input, expect};
}

// ---- Bytes that are part of the program ----

// `data` lives as long as the process. Names are listed in the order they were added.
void AddResource(const Module& module, std::string_view name, std::span<const uint8_t> data);
// A copy of the first resource whose name ends with `resource`, "/" counting as "."; null without one.
Ref<ByteArray> LoadFromAssembly(const Module& module, std::string_view resource);
// The same for the module that defines the type.
Ref<ByteArray> LoadFromAssembly(const Type& type, std::string_view resource);

}  // namespace QuarnCore::IO::IOUtil
