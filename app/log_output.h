#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <vector>

#include "engine/log/engine_log.h"
#include "options.h"

namespace Program {

class ScriptRequests;

// Prints the engine's log to standard error, as long as the engine lives, which it must outlive.
//
// It also ends a start that stands still after an error. Whether one does only time can tell: a script may have caught
// it, or the update may mend it. So the start's errors are kept back until the game starts, or until nothing has been
// under way for some seconds: then the end of the run tells the first of them.
class LogOutput {
 public:
  LogOutput(LogLevel level, ScriptRequests& requests) : level_(level), requests_(requests) {}
  ~LogOutput() { ReleaseErrors(); }
  LogOutput(const LogOutput&) = delete;
  LogOutput& operator=(const LogOutput&) = delete;

  // Of the living engine, from now on.
  void Open();
  // Without the calls inside this program, which say nothing to whoever writes scripts.
  static std::string ForScriptWriters(std::string_view text);
  // The first cause; below that of a script the calls that led to it.
  static std::string ExplainFailure(const std::exception_ptr& error);

 private:
  void Take(const QuarnCore::Engine::LogLine& line);
  void WatchStart();
  void ReleaseErrors();
  // As far as the level goes, and unless the run's end tells it.
  void Tell(const QuarnCore::Engine::LogLine& line) const;

  const LogLevel level_;
  ScriptRequests& requests_;
  std::vector<QuarnCore::Engine::LogLine> startErrors_;
  float quietSeconds_ = 0;  // in which nothing was under way, since the first of them
};

}  // namespace Program
