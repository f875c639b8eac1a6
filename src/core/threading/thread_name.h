#pragma once

#include <pthread.h>
#include <string>

namespace QuarnCore::Threading {

// The name that debuggers and profilers show for the calling thread. The system keeps its first 15 bytes.
inline void NameThisThread(const std::string& name) {
  pthread_setname_np(pthread_self(), name.substr(0, 15).c_str());
}

}  // namespace QuarnCore::Threading
