#pragma once

#include "core/log/logger.h"
#include "engine/log/log_line_builder.h"

namespace QuarnCore::Client::Battles {

// Loggers for a program that shows a battle without the client around it: "[name]text" in the engine's log. The client
// itself installs the engine driver's.
class HollenLogger final : public Log::Logger {
 public:
  explicit HollenLogger(const TextArg& name) : Logger(name) { SetLevel(); }

  // Back to the first levels: debug, log, warning and error.
  void SetLevel() { SetLevelFlag(106); }
  void Print(Log::LoggerLevel level, const TextArg& format, const std::string& text,
             const std::exception* error) override;

 private:
  Engine::LogLineBuilder line_;
};

class HollenLoggerFactory final : public Log::LoggerFactory {
 public:
  Ref<Log::Logger> CreateLogger(const TextArg& name) override { return New<HollenLogger>(name); }
};

}  // namespace QuarnCore::Client::Battles
