#pragma once

#include <cstdint>

#include "core/pools/loan.h"
#include "core/pools/object_pool.h"
#include "core/streams/memory_stream.h"

namespace QuarnCore {

using AutoReleaseMemoryStream = Loan<IO::MemoryStream>;

// What a borrowed stream is loaded with. Its position is then 0.
namespace MemoryStreamLoad {
inline void Load(IO::MemoryStream&) {}
// Room for at least so many bytes.
void Load(IO::MemoryStream& stream, int32_t max_capacity);
// A copy of the bytes. The second form makes room for the whole array.
void Load(IO::MemoryStream& stream, const Ref<IO::ByteArray>& buffer);
void Load(IO::MemoryStream& stream, const Ref<IO::ByteArray>& buffer, int32_t offset, int32_t length);
void Load(IO::MemoryStream& stream, const IO::ByteSegment& segment);
}  // namespace MemoryStreamLoad

// Memory streams for any thread: empty and rewound when handed out, with the room they grew to.
struct MemoryStreamObjectPool {
  using AutoRelease = AutoReleaseMemoryStream;

  // Arguments: those of one MemoryStreamLoad::Load after the stream.
  template <class... Content>
  static AutoRelease AllocAutoRelease(const Content&... content) {
    AutoRelease stream = Borrow();
    MemoryStreamLoad::Load(*stream, content...);
    return stream;
  }

 private:
  static AutoRelease Borrow();
};

// The same for one owning thread.
class SingleThreadMemoryStreamObjectPool {
 public:
  using AutoRelease = AutoReleaseMemoryStream;

  SingleThreadMemoryStreamObjectPool();

  template <class... Content>
  AutoRelease AllocAutoRelease(const Content&... content) {
    AutoRelease stream = s_Pool.Get();
    MemoryStreamLoad::Load(*stream, content...);
    return stream;
  }
  // Drops the resting streams; the pool stays usable.
  void Dispose() { s_Pool.Dispose(); }

 private:
  SingleThreadObjectPool<IO::MemoryStream> s_Pool;
};

}  // namespace QuarnCore
