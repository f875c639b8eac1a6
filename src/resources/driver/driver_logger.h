#pragma once

#include "core/log/logger.h"
#include "engine/log/log_line_builder.h"

namespace QuarnCore::Hollen3D::Impl {

// Carries the core library's log lines into the engine's log, from any thread.
class HollenLogger final : public Log::Logger {
 public:
  explicit HollenLogger(const TextArg& name) : Logger(name) {}

  void Print(Log::LoggerLevel level, const TextArg& message, const std::string& text,
             const std::exception* error) override;

 private:
  Engine::LogLineBuilder sb;
};

// Every logger that it makes is named "client", whoever owns it.
class HollenLoggerFactory final : public Log::LoggerFactory {
 public:
  Ref<Log::Logger> CreateLogger(const TextArg&) override { return New<HollenLogger>("client"); }
};

}  // namespace QuarnCore::Hollen3D::Impl
