#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

namespace Support {

// A program that runs beside this one. It is killed when nobody has waited for its end.
class ChildProcess {
 public:
  struct Command {
    std::vector<std::string> Arguments;    // the program first
    std::vector<std::string> Environment;  // "NAME=value", before those of this process
    std::string OutputFile, ErrorFile;     // empty: shared with this process
  };

  // An IOError when it can't be started.
  explicit ChildProcess(Command command);
  ~ChildProcess();
  ChildProcess(const ChildProcess&) = delete;
  ChildProcess& operator=(const ChildProcess&) = delete;

  // Signal handlers may call it.
  void Signal(int signal) const;
  // Its exit code, or 128 and the signal that ended it. After `mostSeconds` that is SIGKILL.
  int Wait(int mostSeconds);

 private:
  pid_t id_ = 0;
};

}  // namespace Support
