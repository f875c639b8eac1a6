#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "core/event.h"

namespace QuarnCore::Engine {

enum class LogKind : int32_t { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };
std::string_view NameOf(LogKind kind);

struct LogLine {
  LogKind Kind = LogKind::Log;
  std::string Message;
  std::string StackTrace;  // only exceptions have one
};

// The engine's log. It takes lines from any thread, also while no engine lives, and prints them at once.
struct EngineLog {
  static void Info(std::string_view message) { Write({LogKind::Log, std::string(message), {}}); }
  static void Warning(std::string_view message) { Write({LogKind::Warning, std::string(message), {}}); }
  static void Error(std::string_view message) { Write({LogKind::Error, std::string(message), {}}); }
  // The exception output: "Type.Name: message", and the error's stack trace.
  static void Failure(const std::exception& error);
  static void Failure(const std::exception_ptr& error);
  static void Write(LogLine line);

  // Raised on the main thread: inside the writing call for its own lines, at the start of the next frame for those of
  // other threads. What a handler writes or raises is printed, but not reported again.
  static Event<LogLine>& OnLine();

  // Empty for errors that are not ours.
  static std::string StackTraceOf(const std::exception& error);

  // ---- For the frame ----
  static void Open(bool print);
  static void ReportQueuedLines();
};

// Runs a notification: a failure is logged, and the caller goes on.
template <class Call>
void Guarded(Call&& call) {
  try {
    call();
  } catch (...) {
    EngineLog::Failure(std::current_exception());
  }
}

}  // namespace QuarnCore::Engine
