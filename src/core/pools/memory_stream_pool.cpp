#include "core/pools/memory_stream_pool.h"

#include <algorithm>
#include <span>

#include "core/collections/array.h"
#include "core/collections/support/present.h"

namespace QuarnCore {
namespace {

void Rewind(AbstractObjectPool<IO::MemoryStream>&, IO::MemoryStream& stream) {
  stream.SetPosition(0);
  stream.SetLength(0);
}

// Raises the room first, so that the copy never grows the buffer.
void Copy(IO::MemoryStream& stream, int32_t capacity, std::span<const uint8_t> bytes) {
  MemoryStreamLoad::Load(stream, capacity);
  stream.SetLength(static_cast<int64_t>(bytes.size()));
  std::copy(bytes.begin(), bytes.end(), stream.GetBuffer()->begin());
}

}  // namespace

void MemoryStreamLoad::Load(IO::MemoryStream& stream, int32_t max_capacity) {
  if (max_capacity > stream.Capacity()) stream.SetCapacity(max_capacity);
}

void MemoryStreamLoad::Load(IO::MemoryStream& stream, const Ref<IO::ByteArray>& buffer) {
  const IO::ByteArray& bytes = Present(buffer);
  Copy(stream, bytes.Length(), {bytes.begin(), bytes.end()});
}

void MemoryStreamLoad::Load(IO::MemoryStream& stream, const Ref<IO::ByteArray>& buffer, int32_t offset,
                            int32_t length) {
  Copy(stream, Present(buffer).Length(), IO::ByteSegment{buffer, offset, length}.Bytes());
}

void MemoryStreamLoad::Load(IO::MemoryStream& stream, const IO::ByteSegment& segment) {
  Present(segment.array);
  Copy(stream, segment.count, segment.Bytes());
}

MemoryStreamObjectPool::AutoRelease MemoryStreamObjectPool::Borrow() {
  // Never destroyed: other statics may borrow until the process ends.
  static auto& pool = *new ObjectPool<IO::MemoryStream>(nullptr, nullptr, Rewind);
  return pool.Get();
}

SingleThreadMemoryStreamObjectPool::SingleThreadMemoryStreamObjectPool() : s_Pool(nullptr, nullptr, Rewind) {}

}  // namespace QuarnCore
