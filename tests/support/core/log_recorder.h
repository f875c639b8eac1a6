#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/log/logger.h"

// Keeps all log lines while it lives, and keeps them off the console.
class LogRecorder {
 public:
  LogRecorder();
  ~LogRecorder();
  // All lines so far, each with a line break.
  std::string Text() const;
  bool Contains(std::string_view text) const { return Text().find(text) != std::string::npos; }
  // The texts of the errors, fatal ones too, since the last call.
  std::vector<std::string> TakeErrors();

 private:
  struct Lines;
  const QuarnCore::Ref<Lines> lines_;
  const QuarnCore::Ref<QuarnCore::Log::LoggerFactory> replaced_;
};
