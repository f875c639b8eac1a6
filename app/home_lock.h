#pragma once

#include <string>

namespace Program {

// Keeps other clients out of the home while it lives: two would write over each other's updates and preferences. The
// folder is made when missing. An IOError when another client is in it.
class HomeLock {
 public:
  explicit HomeLock(const std::string& home);
  ~HomeLock();
  HomeLock(const HomeLock&) = delete;
  HomeLock& operator=(const HomeLock&) = delete;

 private:
  const int file_;  // the lock goes with it, however the process ends
};

}  // namespace Program
