#include "engine/log/log_line_builder.h"

#include "core/type_names.h"

namespace QuarnCore::Engine {

std::string LogLineBuilder::Build(std::string_view name, std::string_view text, const std::exception* error) {
  const std::lock_guard guard(lock_);
  sb.Clear();
  if (error) {
    sb.Append(text).Append(" : ").Append(TypeNameOf(*error));
    sb.Append("\n").Append(EngineLog::StackTraceOf(*error));
  }
  return sb.Append("[").Append(name).Append("]").Append(text).ToString();
}

LogKind LogLineBuilder::KindOf(const Log::Logger& logger, Log::LoggerLevel level) {
  const auto has = [&](Log::LoggerLevel bit) {
    return (static_cast<uint32_t>(level) & static_cast<uint32_t>(bit)) != 0 && logger.IsLevelEnable(bit);
  };
  if (has(Log::LoggerLevel::ERROR) || has(Log::LoggerLevel::FATAL)) return LogKind::Error;
  return has(Log::LoggerLevel::WARNNING) ? LogKind::Warning : LogKind::Log;
}

}  // namespace QuarnCore::Engine
