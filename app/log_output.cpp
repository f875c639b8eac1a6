#include "log_output.h"

#include <cstdio>
#include <utility>

#include "client/startup/tabrine_main.h"
#include "core/log/exception_ext.h"
#include "core/text/text_utils.h"
#include "engine/frame/frame_time.h"
#include "engine/frame_loop.h"
#include "engine/log/debugger.h"
#include "engine/web/web_request.h"
#include "lua/script_error.h"
#include "resources/assets/asset_mgr.h"
#include "resources/hotupdate/thread_helper.h"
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

bool GameHasStarted() {
  const auto main = Client::TabrineMain::Instance();
  return main && main->GameStartRequested();
}

// Any error before the first script, and one of the update's own scripts.
bool MayStopTheStart(const LogLine& line) {
  if (LevelOf(line.Kind) != LogLevel::Errors || Engine::FrameLoop::Current().IsQuitting()) return false;
  const auto assets = AssetMgr::AssetMgr::instance();
  if (!assets || !assets->initComplete()) return true;
  return !GameHasStarted() && line.Message.find("\nstack traceback:\n") != line.Message.npos;
}

// What will call the update's scripts again, but for their timers.
bool UpdateIsUnderWay() {
  return Engine::WebRequest::AnyIsRunning() || AssetMgr::SceneSingleton<AssetMgr::ThreadHelper>::instance();
}

}  // namespace

void LogOutput::Open() {
  if (level_ > LogLevel::Errors) Hollen3D::Debugger::LogLevel = Hollen3D::Debugger::LogType::ALL;
  Engine::EngineLog::OnLine().Subscribe([this](const LogLine& line) { Take(line); });
  Engine::FrameLoop::Current().OnUpdate.Subscribe([this](float) { WatchStart(); });
}

void LogOutput::Take(const LogLine& line) {
  const bool isKept = MayStopTheStart(line);
  if (isKept) startErrors_.push_back(line);
  if (level_ == LogLevel::All || (LevelOf(line.Kind) <= level_ && !isKept)) Print(line);
}

void LogOutput::WatchStart() {
  constexpr float kPatience = 5;
  if (startErrors_.empty()) return;
  if (GameHasStarted()) return ReleaseErrors();
  quietSeconds_ = UpdateIsUnderWay() ? 0 : quietSeconds_ + Engine::FrameTime::UnscaledSeconds();
  if (quietSeconds_ < kPatience) return;
  requests_.FailStart(ForScriptWriters(startErrors_.front().Message));
  startErrors_.clear();
}

void LogOutput::ReleaseErrors() {
  for (const LogLine& error : std::exchange(startErrors_, {})) {
    const std::string words = error.Message.substr(0, error.Message.find('\n'));
    const bool isTold = requests_.Failure() && requests_.Failure()->find(words) != std::string::npos;
    if (level_ != LogLevel::All && LevelOf(error.Kind) <= level_ && !isTold) Print(error);
  }
}

void LogOutput::Print(const LogLine& line) const {
  std::string text = line.Message;
  if (!line.StackTrace.empty()) text += "\n" + line.StackTrace;
  if (level_ != LogLevel::All) text = ForScriptWriters(text);
  std::fprintf(stderr, "[%s] %s\n", std::string(NameOf(line.Kind)).c_str(), text.c_str());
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
