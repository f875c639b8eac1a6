// The client as a program: it makes the engine, loads a game's first scene, runs frames until the scripts end the run,
// and takes everything down.

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <optional>

#include "client/battle/battle_mgr.h"
#include "client/network/vq_net_manage.h"
#include "client/startup/start_client.h"
#include "client/startup/tabrine_main.h"
#include "engine/frame_loop.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "fixed_pace.h"
#include "gameevent/managers/event_manager.h"
#include "io/files/cfiles.h"
#include "options.h"
#include "reflection/statistics/type_alloc_recorder.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_mgr.h"
#include "script_requests.h"

namespace Program {
namespace {

using namespace QuarnCore;
using Engine::LogKind;

constexpr int kFailed = 1, kWrongCommandLine = 2, kInterrupted = 128;

std::atomic<Engine::FrameLoop*> runningLoop{nullptr};
std::atomic<int> interruption{0};

void Interrupt(int signal) {
  interruption = signal;
  if (Engine::FrameLoop* loop = runningLoop) loop->Quit();
}

int End(int code, const std::string& why) {
  std::fprintf(stderr, "tabrine: %s\n", why.c_str());
  return code;
}

// Without one of these files the client would wait for ever.
Engine::ApplicationSettings SettingsFor(const Options& options) {
  using AssetMgr::AssetConfig;
  if (!IO::CFiles::DirectoryExists(options.Game)) throw IOError("There is no game folder " + options.Game);
  Engine::ApplicationSettings settings;
  settings.DataFolder = IO::CFiles::FullPath(options.Game);
  settings.StreamingFolder = settings.DataFolder + "/StreamingAssets";
  settings.PersistentFolder = IO::CFiles::FullPath(options.Home) + "/cache";
  settings.PreferencesFolder = IO::CFiles::FullPath(options.Home) + "/preferences";
  settings.Arguments = {settings.Identifier, options.CustomArgs};  // the others may hold a key
  settings.PrintLog = false;
  const std::string bundles = "ab/";
  for (const std::string& file :
       {bundles + AssetConfig::CLIENT_ROOT_BUNDLE, bundles + AssetConfig::ART_ROOT_BUNDLE,
        bundles + AssetConfig::MANIFEST_NAME, std::string("ClientScript/HotUpdate/HotUpdateCtrl.lua")}) {
    const std::string path = settings.StreamingFolder + "/" + file;
    if (!IO::CFiles::FileExists(path)) throw IOError("The game lacks " + path);
  }
  return settings;
}

LogLevel LevelOf(LogKind kind) {
  return kind == LogKind::Log ? LogLevel::All : kind == LogKind::Warning ? LogLevel::Warnings : LogLevel::Errors;
}

void PrintLog(LogLevel level) {
  using Hollen3D::Debugger;
  if (level > LogLevel::Errors) Debugger::LogLevel = Debugger::LogType::ALL;
  Engine::EngineLog::OnLine().Subscribe([level](const Engine::LogLine& line) {
    if (LevelOf(line.Kind) > level) return;
    std::fprintf(stderr, "[%s] %s\n", std::string(NameOf(line.Kind)).c_str(), line.Message.c_str());
    if (!line.StackTrace.empty()) std::fprintf(stderr, "%s\n", line.StackTrace.c_str());
  });
}

// Standard output is the scripts' alone. What the libraries write to the console counts as the lowest level of the log.
std::FILE* TakeStandardOutput(LogLevel level) {
  std::FILE* taken = fdopen(fcntl(STDOUT_FILENO, F_DUPFD_CLOEXEC, 0), "w");
  if (!taken) throw IOError("There is no standard output");
  dup2(level == LogLevel::All ? STDERR_FILENO : open("/dev/null", O_WRONLY | O_CLOEXEC), STDOUT_FILENO);
  setlinebuf(stdout);
  return taken;
}

// Until the asset manager is ready no script runs that could give up.
void FailOnEarlyErrors(ScriptRequests& requests) {
  Engine::EngineLog::OnLine().Subscribe([&requests](const Engine::LogLine& line) {
    const auto assets = AssetMgr::AssetMgr::instance();
    if (LevelOf(line.Kind) != LogLevel::Errors || (assets && assets->initComplete())) return;
    if (Engine::FrameLoop::Current().IsQuitting()) return;
    requests.Fail("The game could not start: " + line.Message.substr(0, line.Message.find('\n')));
  });
}

// Each of these may still call the ones behind it. The Lua state goes last, with the engine.
void TakeDown() {
  if (const auto battles = Client::Battles::BattleMgr::Instance()) battles->ExitBattle();
  if (const auto main = Client::TabrineMain::Instance(); main && main->mEventManager) main->mEventManager->Dispose();
  Client::VQNetManage::Instance().Disconnect();
}

// Gives the code that the engine was told to quit with.
int32_t RunGame(const Options& options, ScriptRequests& requests) {
  std::optional<FixedPace> pace;
  if (options.FrameMS > 0) pace.emplace(options.FrameMS, options.StartSeconds);
  Client::StartClient();
  Engine::FrameLoop loop(SettingsFor(options));
  PrintLog(options.Log);
  FailOnEarlyErrors(requests);
  requests.Listen();
  Client::LoadFirstScene();

  runningLoop = &loop;
  if (interruption == 0) pace ? pace->Run(loop) : loop.Run();
  runningLoop = nullptr;

  Engine::Guarded(TakeDown);
  return loop.ExitCode();
}

// Zones, mirrors and their objects count themselves.
void ReportSurvivors() {
  int64_t active = 0, total = 0;
  TypeAllocRecorder::GetTotalCount(active, total);
  if (total > 0)
    std::fprintf(stderr, "[Error] Objects have outlived the engine:\n%s\n",
                 TypeAllocRecorder::GetMemoryStatus().c_str());
}

int Run(const Options& options) {
  // The client reads its deployment's settings from the environment.
  if (options.Service) setenv("TABRINE_VERSION_SERVER_URL", options.Service->c_str(), true);
  if (options.SigningKey) setenv("TABRINE_SIGNING_KEY", options.SigningKey->c_str(), true);
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, Interrupt);

  ScriptRequests requests(options.Pictures, TakeStandardOutput(options.Log));
  const int32_t code = RunGame(options, requests);
  if (options.Log >= LogLevel::Errors) ReportSurvivors();
  requests.TellOfPictures();
  if (interruption != 0) return End(kInterrupted + interruption, "Interrupted");
  if (requests.Failure()) return End(kFailed, *requests.Failure());
  return code == 0 ? 0 : End(kFailed, "The scripts ended the run with code " + std::to_string(code));
}

}  // namespace
}  // namespace Program

int main(int argc, char** argv) {
  using namespace Program;
  std::optional<Options> options;
  try {
    options = Options::Read({argv + 1, argv + argc});
    if (!options->WantsHelp) return Run(*options);
    std::fputs(Options::kHelp, stdout);
    return 0;
  } catch (const std::exception& error) {
    return options ? End(kFailed, error.what()) : End(kWrongCommandLine, error.what() + std::string("; see --help"));
  }
}
