#pragma once

#include <atomic>
#include <exception>
#include <span>
#include <string>
#include <string_view>

#include "core/text/text_arg.h"

namespace QuarnCore::Hollen3D {

// The front of the engine's log for the client and its scripts, usable from any thread. At first only errors pass.
// Arguments are formatted only for a line that passes.
struct Debugger {
  enum class LogType : int32_t { ALL = 0, LOG = 1, LOG_WARING = 2, LOG_ERROR = 3, NONE = 4 };

  static inline std::atomic<LogType> LogLevel{LogType::LOG_ERROR};
  // Flags for scripts; they gate no output.
  static inline std::atomic<bool> IsDebugBuild{false};
  static bool UseDebug() { return mUseDebug; }
  static void SetUseDebug(bool value) { mUseDebug = value; }

  static void Log(std::string_view str);
  static void Log(std::string_view str, std::span<const TextArg> args);
  static void LogWarning(std::string_view str);
  static void LogWarning(std::string_view str, std::span<const TextArg> args);
  static void LogError(std::string_view str);
  static void LogError(std::string_view str, std::span<const TextArg> args);
  // Whatever the threshold. No error is a NullReferenceError.
  static void LogException(const std::exception& e);
  static void LogException(const std::exception_ptr& e);

  static std::string FormatString(std::string text) { return text; }

 private:
  static inline std::atomic<bool> mUseDebug{true};
};

}  // namespace QuarnCore::Hollen3D
