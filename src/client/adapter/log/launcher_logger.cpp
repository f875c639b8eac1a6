/*
 * Turns one logger call into engine log entries: the exception first, if any, then the message
 * under the kind its level gives.
 */
#include "client/adapter/log/launcher_logger.h"

namespace QuarnCore::Hollen3D {

void HollenLogger::Print(Log::LoggerLevel level, const TextArg&, const std::string& msg, const std::exception* err) {
  if (err) Engine::EngineLog::Failure(*err);
  const Engine::LogKind kind = Engine::LogLineBuilder::KindOf(*this, level);
  Engine::EngineLog::Write({kind, kind == Engine::LogKind::Log ? msg : sb.Build(Name(), msg, err), {}});
}

}  // namespace QuarnCore::Hollen3D
