#pragma once

#include <mutex>
#include <shared_mutex>

namespace QuarnCore {

// Locks for many readers or one writer. The mode is held until the guard goes.
struct ReaderWriterLockSlimLocker {
  [[nodiscard]] static std::unique_lock<std::shared_mutex> EnterWrite(std::shared_mutex& locker) {
    return std::unique_lock(locker);
  }
  [[nodiscard]] static std::shared_lock<std::shared_mutex> EnterRead(std::shared_mutex& locker) {
    return std::shared_lock(locker);
  }
};

}  // namespace QuarnCore
