#pragma once

#include <exception>
#include <string>

#include "options.h"

namespace Program {

class ScriptRequests;

// Of the living engine.
class LogOutput {
 public:
  // Prints the log to standard error from now on. An error that leaves nobody to start the game ends the run, and is
  // then told by its end alone.
  static void Open(LogLevel level, ScriptRequests& requests);
  // The first cause; below that of a script the calls that led to it.
  static std::string ExplainFailure(const std::exception_ptr& error);
};

}  // namespace Program
