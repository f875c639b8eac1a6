#pragma once

#include <span>
#include <string>
#include <string_view>

#include "core/text/text_arg.h"
#include "engine/log/engine_log.h"
#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// Flags.
enum class ELogLevel : int32_t { Log = 2, Warning = 4, Error = 8, All = 14 };
QUARN_DESCRIBED_ENUM(ELogLevel);

constexpr ELogLevel operator|(ELogLevel a, ELogLevel b) {
  return static_cast<ELogLevel>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}

// The client's log with levels, in front of the engine's. Main thread.
struct GameLog {
  // No level is on until `Init`.
  static inline ELogLevel debugLevel{};

  // With `writeToFile`, every line of the engine's log, whoever wrote it, also goes into a new file below "Log" in the
  // persistent folder, named after the local time.
  static void Init(ELogLevel level, bool writeToFile);
  static int32_t GetLogLevel() { return static_cast<int32_t>(debugLevel); }
  // Switch the level Log, and tell the new levels in a warning.
  static void EnableLog();
  static void DisableLog();

  // Without arguments a message is written as it stands, braces and all.
  static void Log(const TextArg& msg, std::span<const TextArg> args = {});
  static void Warning(const TextArg& msg, std::span<const TextArg> args = {});
  static void Error(const TextArg& msg, std::span<const TextArg> args = {});

  // Appends one entry; an IOError when that fails.
  static void WriteLogToFile(std::string_view logString, std::string_view stackTrace, Engine::LogKind type);
};

}  // namespace QuarnCore::Client
