#include "log_output.h"

#include <cstdio>

#include "client/startup/tabrine_main.h"
#include "core/log/exception_ext.h"
#include "core/text/text_utils.h"
#include "engine/frame_loop.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "lua/script_error.h"
#include "resources/assets/asset_mgr.h"
#include "script_requests.h"

namespace Program {

using namespace QuarnCore;
using Engine::LogKind;
using Engine::LogLine;

namespace {

LogLevel LevelOf(LogKind kind) {
  return kind == LogKind::Log ? LogLevel::All : kind == LogKind::Warning ? LogLevel::Warnings : LogLevel::Errors;
}

// Without the calls inside this program, which say nothing to whoever writes scripts.
std::string ForScriptWriters(std::string_view text) {
  std::string kept;
  for (const std::string_view line : CUtils::Split(text, '\n')) {
    const size_t call = line.find("   at ");  // some messages have the first one in their own line
    if (call != 0) kept.append(line.substr(0, call)).append("\n");
  }
  while (kept.ends_with('\n')) kept.pop_back();
  return kept;
}

void Print(const LogLine& line, bool withHostCalls) {
  std::string text = line.Message;
  if (!line.StackTrace.empty()) text += "\n" + line.StackTrace;
  if (!withHostCalls) text = ForScriptWriters(text);
  std::fprintf(stderr, "[%s] %s\n", std::string(NameOf(line.Kind)).c_str(), text.c_str());
}

// What nobody can go on after: any error before the first script, and one of the update's own scripts.
bool EndsTheStart(const LogLine& line) {
  if (LevelOf(line.Kind) != LogLevel::Errors) return false;
  const auto assets = AssetMgr::AssetMgr::instance();
  if (!assets || !assets->initComplete()) return true;
  const auto main = Client::TabrineMain::Instance();
  const bool isOfAScript = line.Message.find("\nstack traceback:\n") != line.Message.npos;
  return isOfAScript && main && !main->GameStartRequested();
}

}  // namespace

void LogOutput::Open(LogLevel level, ScriptRequests& requests) {
  if (level > LogLevel::Errors) Hollen3D::Debugger::LogLevel = Hollen3D::Debugger::LogType::ALL;
  Engine::EngineLog::OnLine().Subscribe([level, &requests, hasFailed = false](const LogLine& line) mutable {
    // Errors at the end of a run are none of its start, unless that has failed.
    const bool isTheEnd = (hasFailed || !Engine::FrameLoop::Current().IsQuitting()) && EndsTheStart(line);
    if (isTheEnd) requests.FailStart(ForScriptWriters(line.Message));
    hasFailed = hasFailed || isTheEnd;
    if (level == LogLevel::All || (LevelOf(line.Kind) <= level && !isTheEnd)) Print(line, level == LogLevel::All);
  });
}

std::string LogOutput::ExplainFailure(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const Lua::ScriptError& ofAScript) {
    return ofAScript.Message() + ExceptionExt::StackTrim(ofAScript);
  } catch (const std::exception& known) {
    std::string text = known.what();  // what has wrapped a cause has logged it
    ExceptionExt::EachInner(known, [&](const std::exception& cause) { text = cause.what(); });
    return text;
  } catch (...) {
    return MessageOf(error);
  }
}

}  // namespace Program
