#pragma once

#include <cstdint>

#include "reflection/type.h"

namespace QuarnCore {

// Figures of the running process as the system gives them when they are asked; sizes in bytes. An IOError where it
// gives none.
struct ProcessInfo final : Object {
  int32_t Id() const;
  int32_t Threads() const;
  int64_t WorkingSet() const;
  int64_t PeakWorkingSet() const;
  // What the process has taken for itself and holds in memory: above all the allocator's heap.
  int64_t PrivateMemorySize() const;
  int64_t VirtualMemorySize() const;

  QUARN_DESCRIBED(ProcessInfo);
};

}  // namespace QuarnCore
