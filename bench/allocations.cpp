/*
 * Replaces the global operators new and delete to keep one count of successful allocations for the
 * whole process.
 */
#include "allocations.h"

#include <sys/single_threaded.h>

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<int64_t> made{0};

int64_t Allocations() {
  return made.load(std::memory_order_relaxed);
}

static void* Counted(void* place) {
  // malloc and aligned_alloc return null on failure, but operator new has to throw. A failed
  // attempt is not counted.
  if (!place) throw std::bad_alloc();
  if (__libc_single_threaded) {  // an atomic step takes longer than the allocation that it would count
    // A separate load and store lose no count while only one thread exists.
    made.store(made.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed);
  } else {
    made.fetch_add(1, std::memory_order_relaxed);
  }
  return place;
}

void* operator new(size_t size) {
  return Counted(std::malloc(size));
}
void* operator new(size_t size, std::align_val_t alignment) {
  const auto step = static_cast<size_t>(alignment);
  // Rounds the size up to a multiple of the alignment, as aligned_alloc expects: 100 bytes at 64
  // become 163 / 64 * 64 = 128.
  return Counted(std::aligned_alloc(step, (size + step - 1) / step * step));
}
void operator delete(void* place) noexcept {
  std::free(place);
}
void operator delete(void* place, size_t) noexcept {
  std::free(place);
}
