/*
 * Writes each message to the engine's log as an error, warning or info line by its level, and then
 * the exception, if any, as its own entry.
 */
#include "client/battle/battle_logger.h"

namespace QuarnCore::Client::Battles {

using Engine::EngineLog;

void HollenLogger::Print(Log::LoggerLevel level, const TextArg&, const std::string& text, const std::exception* error) {
  const std::string line = line_.Build(Name(), text, error);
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
