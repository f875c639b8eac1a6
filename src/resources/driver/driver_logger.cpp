/*
 * Passes each log line to the engine's debugger, as an error, a warning or a plain line according
 * to its level.
 */
#include "resources/driver/driver_logger.h"

#include "engine/log/debugger.h"

namespace QuarnCore::Hollen3D::Impl {

void HollenLogger::Print(Log::LoggerLevel level, const TextArg&, const std::string& text, const std::exception* error) {
  // The exception gets an entry of its own, ahead of the line and whatever the level.
  if (error) Debugger::LogException(*error);
  switch (Engine::LogLineBuilder::KindOf(*this, level)) {
    case Engine::LogKind::Error:
      return Debugger::LogError(sb.Build(Name(), text, error));
    case Engine::LogKind::Warning:
      return Debugger::LogWarning(sb.Build(Name(), text, error));
    default:
      return Debugger::Log(text);
  }
}

}  // namespace QuarnCore::Hollen3D::Impl
