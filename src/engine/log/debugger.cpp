/*
 * Filters lines by `LogLevel` and hands those that pass to `EngineLog`; exceptions go there
 * unfiltered.
 */
#include "engine/log/debugger.h"

#include "core/errors.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Hollen3D {

using Engine::EngineLog;

void Debugger::Log(std::string_view str) {
  // A level passes when it is at least the threshold: at `LOG_WARING` (2), plain lines (1) stop
  // while warnings (2) and errors (3) pass. `NONE` (4) stops all three.
  if (LogLevel <= LogType::LOG) EngineLog::Info(str);
}

void Debugger::Log(std::string_view str, std::span<const TextArg> args) {
  if (LogLevel <= LogType::LOG) EngineLog::Info(FormatText(str, args));
}

void Debugger::LogWarning(std::string_view str) {
  if (LogLevel <= LogType::LOG_WARING) EngineLog::Warning(str);
}

void Debugger::LogWarning(std::string_view str, std::span<const TextArg> args) {
  if (LogLevel <= LogType::LOG_WARING) EngineLog::Warning(FormatText(str, args));
}

void Debugger::LogError(std::string_view str) {
  if (LogLevel <= LogType::LOG_ERROR) EngineLog::Error(str);
}

void Debugger::LogError(std::string_view str, std::span<const TextArg> args) {
  if (LogLevel <= LogType::LOG_ERROR) EngineLog::Error(FormatText(str, args));
}

void Debugger::LogException(const std::exception& e) {
  // The inner brackets make a `std::string` first, since two C strings can't be added.
  EngineLog::Error(e.what() + ("\n" + EngineLog::StackTraceOf(e)));
}

void Debugger::LogException(const std::exception_ptr& e) {
  // Rethrowing a null pointer is undefined, so it is ruled out first.
  if (!e) FailNullReference();
  try {
    std::rethrow_exception(e);
  } catch (const std::exception& known) {
    LogException(known);
  } catch (...) {
    EngineLog::Error(MessageOf(e) + "\n");
  }
}

}  // namespace QuarnCore::Hollen3D
