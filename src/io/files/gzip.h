#pragma once

#include "core/streams/memory_stream.h"

namespace QuarnCore::IO::IOUtil {

// What a gzip stream may unfold to: far more than any message or file of the game, far less than the memory.
inline constexpr int64_t kUnzipLimit = int64_t{256} << 20;

// The gzip form (RFC 1952) of the rest of `src`.
void Zip(Stream& src, Stream& dst);
// The bytes that the gzip data in the rest of `src` holds. Damaged, cut or unfolding data is an IOError.
void Unzip(Stream& src, Stream& dst, int64_t limit = kUnzipLimit);

// The same for a whole array. A failure is logged and gives null.
Ref<ByteArray> Zip(const Ref<ByteArray>& data);
Ref<ByteArray> Unzip(const Ref<ByteArray>& data, int64_t limit = kUnzipLimit);

}  // namespace QuarnCore::IO::IOUtil
