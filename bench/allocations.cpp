#include "allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<int64_t> made{0};

int64_t Allocations() {
  return made.load(std::memory_order_relaxed);
}

void* operator new(size_t size) {
  made.fetch_add(1, std::memory_order_relaxed);
  if (void* place = std::malloc(size)) return place;
  throw std::bad_alloc();
}
void operator delete(void* place) noexcept {
  std::free(place);
}
void operator delete(void* place, size_t) noexcept {
  std::free(place);
}
