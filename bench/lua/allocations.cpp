/*
 * Replaces the global operator new and delete with malloc and free, counting each new so that
 * callers can compare two readings.
 */
#include "allocations.h"

#include <cstdlib>
#include <new>

static int64_t made = 0;  // the benchmarks run on one thread

int64_t Allocations() {
  return made;
}

void* operator new(size_t size) {
  ++made;
  if (void* place = std::malloc(size)) return place;
  throw std::bad_alloc();
}
void operator delete(void* place) noexcept {
  std::free(place);
}
void operator delete(void* place, size_t) noexcept {
  std::free(place);
}
