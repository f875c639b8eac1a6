#include "client/battle/battle_logger.h"

#include "engine/log/engine_log.h"

namespace QuarnCore::Client::Battles {

using Engine::EngineLog;

std::string HollenLogger::LineOf(const std::string& text, const std::exception* error) {
  const std::lock_guard guard(lock_);
  _sb.Clear();
  if (error) {
    _sb.Append(text).Append(" : ").Append(EngineLog::TypeNameOf(*error));
    _sb.Append("\n").Append(EngineLog::StackTraceOf(*error));
  }
  return _sb.Append("[").Append(Name()).Append("]").Append(text).ToString();
}

void HollenLogger::Print(Log::LoggerLevel level, const TextArg&, const std::string& text, const std::exception* error) {
  const std::string line = LineOf(text, error);
  if (level == Log::LoggerLevel::ERROR || level == Log::LoggerLevel::FATAL) {
    EngineLog::Error(line);
  } else if (level == Log::LoggerLevel::WARNNING) {
    EngineLog::Warning(line);
  } else {
    EngineLog::Info(line);
  }
  if (error) EngineLog::Failure(*error);
}

}  // namespace QuarnCore::Client::Battles
