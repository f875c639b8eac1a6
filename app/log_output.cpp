/*
 * Sends the engine's log to standard error by level, and holds errors back while the game starts.
 * Take prints or stores a line when it arrives. WatchStart runs with the loop's updates: it
 * releases the stored errors once the game has started, or fails the start after five quiet
 * seconds. Released errors go through Tell, which drops what the level excludes and what the run's
 * failure already says.
 */
#include "log_output.h"

#include <algorithm>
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
#include "resources/assets/loaders/loader_pool.h"
#include "resources/hotupdate/thread_helper.h"
#include "script_requests.h"

namespace Program {

using namespace QuarnCore;
using Engine::LogKind;
using Engine::LogLine;

namespace {

// Kinds other than Log and Warning count as errors, exceptions among them. The enumerators of
// LogLevel are compared by order, so they must stay sorted from least to most output.
LogLevel LevelOf(LogKind kind) {
  return kind == LogKind::Log ? LogLevel::All : kind == LogKind::Warning ? LogLevel::Warnings : LogLevel::Errors;
}

void Print(const LogLine& line, bool withHostCalls) {
  std::string text = line.Message;
  if (!line.StackTrace.empty()) text += "\n" + line.StackTrace;
  if (!withHostCalls) text = LogOutput::ForScriptWriters(text);
  std::fprintf(stderr, "[%s] %s\n", std::string(NameOf(line.Kind)).c_str(), text.c_str());
}

bool GameHasStarted() {
  const auto main = Client::TabrineMain::Instance();
  return main && main->mEventManager;
}

bool IsOfAScript(const LogLine& line) {
  // Recognises a script's error by the heading that Lua writes above a traceback, since nothing
  // else is asked of the line.
  return line.Message.find("\nstack traceback:\n") != line.Message.npos;
}

// Any error before the first script, and one of the scripts until the game has started.
bool MayStopTheStart(const LogLine& line) {
  // Once the loop is quitting, no later frame would judge a stored error, so it is told at once.
  if (LevelOf(line.Kind) != LogLevel::Errors || Engine::FrameLoop::Current().IsQuitting()) return false;
  const auto assets = AssetMgr::AssetMgr::instance();
  if (!assets || !assets->initComplete()) return true;
  return !GameHasStarted() && IsOfAScript(line);
}

// What was only logged, by the code that met it, has been dealt with.
bool IsUnhandled(const LogLine& error) {
  return error.Kind == LogKind::Exception || IsOfAScript(error);
}

// Whether the start awaits anything but its scripts' timers.
bool StartIsUnderWay() {
  const auto loaders = AssetMgr::LoaderPool::instance();
  return Engine::WebRequest::AnyIsRunning() || AssetMgr::SceneSingleton<AssetMgr::ThreadHelper>::instance() ||
         (loaders && !loaders->isIdle());
}

}  // namespace

void LogOutput::Open() {
  if (level_ > LogLevel::Errors) Hollen3D::Debugger::LogLevel = Hollen3D::Debugger::LogType::ALL;
  Engine::EngineLog::OnLine().Subscribe([this](const LogLine& line) { Take(line); });
  Engine::FrameLoop::Current().OnUpdate.Subscribe([this](float) { WatchStart(); });
}

void LogOutput::Take(const LogLine& line) {
  if (level_ == LogLevel::All) Print(line, true);
  // At `All` a start error is stored even though it has just been printed, because WatchStart
  // decides by the stored ones.
  MayStopTheStart(line) ? startErrors_.push_back(line) : Tell(line);
}

void LogOutput::WatchStart() {
  constexpr float kPatience = 5;
  if (GameHasStarted()) return ReleaseErrors();
  // Errors that were merely logged stay stored, but alone they never start the countdown.
  if (std::ranges::none_of(startErrors_, &IsUnhandled)) return;
  // One busy frame sets the count back to 0, so the quiet must be unbroken: after 4.9 quiet
  // seconds and a frame with a running web request, it takes another five.
  quietSeconds_ = StartIsUnderWay() ? 0 : quietSeconds_ + Engine::FrameTime::UnscaledSeconds();
  if (quietSeconds_ < kPatience) return;
  requests_.FailStart(startErrors_.front().Message);
  // The errors of scripts stay, and are told on release unless the failure already contains their
  // first line.
  std::erase_if(startErrors_, [](const LogLine& error) { return !IsOfAScript(error); });  // they follow from the first
}

void LogOutput::ReleaseErrors() {
  // The exchange empties the member before anything is told, so a later call, such as the
  // destructor's, does not repeat a line.
  for (const LogLine& error : std::exchange(startErrors_, {})) Tell(error);
}

void LogOutput::Tell(const LogLine& line) const {
  // At `None` even an error lies above the level, so nothing is told.
  if (level_ == LogLevel::All || LevelOf(line.Kind) > level_) return;  // `All` has printed it when it came
  const auto& failure = requests_.Failure();
  // Only the first line is compared, because the failure may carry the message with another trace
  // or with none.
  const std::string words = line.Message.substr(0, line.Message.find('\n'));
  if (!failure || failure->find(words) == failure->npos) Print(line, false);
}

std::string LogOutput::ForScriptWriters(std::string_view text) {
  std::string kept;
  for (const std::string_view line : CUtils::Split(text, '\n')) {
    // A line that begins with the marker has position 0 and is dropped. "Failed   at Run()" keeps
    // "Failed", and a line without the marker is kept whole, since substr accepts npos as a
    // length.
    const size_t call = line.find("   at ");  // some messages have the first one in their own line
    if (call != 0) kept.append(line.substr(0, call)).append("\n");
  }
  while (kept.ends_with('\n')) kept.pop_back();
  return kept;
}

std::string LogOutput::ExplainFailure(const std::exception_ptr& error) {
  std::string text = MessageOf(error);
  // Overwrites the text on each call, so the last cause that EachInner visits is the one that
  // remains.
  const auto explain = [&](const std::exception& cause) {
    text = cause.what();
    if (dynamic_cast<const Lua::ScriptError*>(&cause)) text += ExceptionExt::StackTrim(cause);
  };
  try {
    // Rethrowing gives access to the exception's type. One that does not derive from
    // std::exception keeps the text from MessageOf.
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    explain(known);
    ExceptionExt::EachInner(known, explain);
  } catch (...) {
  }
  return text;
}

}  // namespace Program
