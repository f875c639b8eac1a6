#pragma once

#include "core/log/logger.h"
#include "engine/log/log_line_builder.h"

// The launcher's loggers. Those that the client uses are the engine driver's, in Hollen3D::Impl.
namespace QuarnCore::Hollen3D {

// Writes straight to the engine's log, from any thread: errors and warnings with its name, other lines as they are.
class HollenLogger final : public Log::Logger {
 public:
  explicit HollenLogger(const TextArg& name) : Logger(name) {}

  void Print(Log::LoggerLevel level, const TextArg& format, const std::string& msg, const std::exception* err) override;

 private:
  Engine::LogLineBuilder sb;
};

class HollenLoggerFactory final : public Log::LoggerFactory {
 public:
  Ref<Log::Logger> CreateLogger(const TextArg& name) override { return New<HollenLogger>(name); }
};

}  // namespace QuarnCore::Hollen3D
