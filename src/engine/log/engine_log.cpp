/*
 * Prints log lines from any thread and passes them to the handlers on the main thread. `Write`
 * prints under `logLock`, which keeps lines whole, then reports a main thread line at once and
 * queues one from another thread for `ReportQueuedLines`. Before `Open` and after the outlet's
 * end, lines are printed only.
 */
#include "engine/log/engine_log.h"

#include <cstdio>
#include <mutex>
#include <vector>

#include "core/errors.h"
#include "core/text/text_utils.h"
#include "core/type_names.h"
#include "engine/frame/per_engine.h"
#include "engine/frame_loop.h"

namespace QuarnCore::Engine {
namespace {

struct LogOutlet;
// Other threads may write while an engine begins or ends, so they find its outlet under this lock.
constinit std::mutex logLock;
LogOutlet* openOutlet = nullptr;

struct LogOutlet {
  ~LogOutlet() {
    const std::lock_guard guard(logLock);
    // Another outlet may have been opened since; that one must stay.
    if (openOutlet == this) openOutlet = nullptr;
  }

  void Report(const LogLine& line) {
    // A handler that logs comes back here through `Write`; without the flag it would call itself
    // without end.
    if (std::exchange(reporting, true)) return;
    Guarded([&] { onLine(line); });
    reporting = false;
  }

  Event<LogLine> onLine;
  // Used only under `logLock`, unlike `onLine` and `reporting`, which are used without it.
  std::vector<LogLine> queued;
  bool print = true;
  bool reporting = false;
};

void PrintLine(const LogLine& line) {
  std::string text = line.Kind == LogKind::Log ? "" : std::string(NameOf(line.Kind)) + ": ";
  text += line.Message + "\n";
  if (!line.StackTrace.empty()) text += std::string(CUtils::Trim(line.StackTrace)).insert(0, "   ") + "\n";
  std::FILE* out = line.Kind == LogKind::Log ? stdout : stderr;
  std::fwrite(text.data(), 1, text.size(), out);
  std::fflush(out);
}

}  // namespace

std::string_view NameOf(LogKind kind) {
  constexpr std::string_view kNames[] = {"Error", "Assert", "Warning", "Log", "Exception"};
  const auto index = static_cast<size_t>(kind);
  // A value outside the enum, also a negative one, which turns into a huge index, is named "Log".
  return index < std::size(kNames) ? kNames[index] : "Log";
}

void EngineLog::Write(LogLine line) {
  std::unique_lock guard(logLock);
  LogOutlet* outlet = openOutlet;
  if (!outlet || outlet->print) PrintLine(line);
  if (!outlet) return;
  if (!FrameLoop::IsMainThread()) {
    outlet->queued.push_back(std::move(line));
    return;
  }
  // Handlers must run without the lock: one that logs would lock the same mutex again, which
  // `std::mutex` doesn't allow.
  guard.unlock();
  outlet->Report(line);
}

void EngineLog::Failure(const std::exception& error) {
  Write({LogKind::Exception, TypeNameOf(error) + ": " + error.what(), StackTraceOf(error)});
}

void EngineLog::Failure(const std::exception_ptr& error) {
  try {
    // A null pointer throws nothing, so nothing is logged.
    if (error) std::rethrow_exception(error);
  } catch (const std::exception& known) {
    Failure(known);
  } catch (...) {
    Write({LogKind::Exception, MessageOf(error), {}});
  }
}

Event<LogLine>& EngineLog::OnLine() {
  return PerEngine<LogOutlet>().onLine;
}

std::string EngineLog::StackTraceOf(const std::exception& error) {
  const auto* ours = dynamic_cast<const Exception*>(&error);
  return ours ? ours->StackTrace() : std::string();
}

void EngineLog::Open(bool print) {
  LogOutlet& outlet = PerEngine<LogOutlet>();
  outlet.print = print;
  const std::lock_guard guard(logLock);
  openOutlet = &outlet;
}

void EngineLog::ReportQueuedLines() {
  LogOutlet& outlet = PerEngine<LogOutlet>();
  std::vector<LogLine> batch;
  {
    const std::lock_guard guard(logLock);
    // Swapping keeps the lock short and lets handlers log freely. Lines queued from now on wait
    // for the next call.
    batch.swap(outlet.queued);
  }
  for (const LogLine& line : batch) outlet.Report(line);
}

}  // namespace QuarnCore::Engine
