#include "reflection/records/record_arena.h"

#include <sys/mman.h>

#include <algorithm>
#include <new>

namespace QuarnCore::Detail {
namespace {

constexpr size_t kPage = 4096;
constexpr size_t kBlock = 16 * kPage;

struct Block {
  const Block* before;  // keeps every block reachable
};

constinit const Block* last = nullptr;
constinit std::span<std::byte> left;

void OpenBlock(size_t room) {
  const size_t size = std::max(kBlock, sizeof(Block) + room);
  auto* bytes = static_cast<std::byte*>(::operator new(size, std::align_val_t(kPage)));
#ifdef MADV_POPULATE_WRITE
  // All its pages at once take half the time of a fault for each. A kernel that refuses leaves them to fault.
  ::madvise(bytes, size, MADV_POPULATE_WRITE);
#endif
  last = ::new (bytes) Block{last};
  left = std::span(bytes, size).subspan(sizeof(Block));
}

}  // namespace

void* RecordArena::Allocate(size_t size) {
  size = (size + kAlignment - 1) / kAlignment * kAlignment;
  if (size > left.size()) OpenBlock(size);
  void* place = left.data();
  left = left.subspan(size);
  return place;
}

}  // namespace QuarnCore::Detail
