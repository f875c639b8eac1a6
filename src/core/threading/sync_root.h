#pragma once

#include <mutex>

namespace QuarnCore {

// The lock that a collection carries for code that shares it between threads. Re-entrant. A copy of the collection
// has a lock of its own.
class SyncRoot : public std::recursive_mutex {
 public:
  SyncRoot() = default;
  SyncRoot(const SyncRoot&) {}
  SyncRoot& operator=(const SyncRoot&) { return *this; }
};

}  // namespace QuarnCore
