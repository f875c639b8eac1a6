// The client as a program: it makes the engine, loads a game's first scene, runs frames until the scripts end the run,
// and takes everything down.

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <optional>

#include "client/battle/battle_mgr.h"
#include "client/client_types.h"
#include "client/network/vq_net_manage.h"
#include "client/startup/first_scene.h"
#include "client/startup/start_failure.h"
#include "client/startup/tabrine_main.h"
#include "engine/frame_loop.h"
#include "engine/log/engine_log.h"
#include "fixed_pace.h"
#include "gameevent/managers/event_manager.h"
#include "home_lock.h"
#include "installed_game.h"
#include "interruption.h"
#include "io/files/cfiles.h"
#include "log_output.h"
#include "options.h"
#include "reflection/access/reflection_util.h"
#include "reflection/statistics/type_alloc_recorder.h"
#include "script_requests.h"

namespace Program {
namespace {

using namespace QuarnCore;

constexpr int kFailed = 1, kWrongCommandLine = 2;

int End(int code, const std::string& why) {
  std::fprintf(stderr, "tabrine: %s\n", why.c_str());
  return code;
}

Engine::ApplicationSettings SettingsFor(const Options& options) {
  const InstalledGame game(options.Game);
  Engine::ApplicationSettings settings;
  settings.DataFolder = game.Folder;
  settings.StreamingFolder = game.StreamingFolder;
  settings.Version = game.Version;
  settings.PersistentFolder = IO::CFiles::FullPath(options.Home) + "/cache";
  settings.PreferencesFolder = IO::CFiles::FullPath(options.Home) + "/preferences";
  settings.Arguments = {settings.Identifier, options.CustomArgs};  // the others may hold a key
  settings.PrintLog = false;
  return settings;
}

// Standard output is the scripts' alone. What the libraries write to the console counts as the lowest level of the log.
std::FILE* TakeStandardOutput(LogLevel level) {
  std::FILE* taken = fdopen(fcntl(STDOUT_FILENO, F_DUPFD_CLOEXEC, 0), "w");
  if (!taken) throw IOError("There is no standard output");
  dup2(level == LogLevel::All ? STDERR_FILENO : open("/dev/null", O_WRONLY | O_CLOEXEC), STDOUT_FILENO);
  setlinebuf(stdout);
  return taken;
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
  Reflection::ReflectionUtil::RegistAssembly(Client::ClientTypes());
  LogOutput log(options.Log, requests);
  Engine::FrameLoop loop(SettingsFor(options));
  log.Open();
  Client::StartFailure::OnReport().Subscribe(
      [&](const std::exception_ptr& error) { requests.FailStart(LogOutput::ExplainFailure(error)); });
  requests.Listen();
  Client::LoadFirstScene();

  Interruption::SetLoop(&loop);
  if (Interruption::Signal() == 0) pace ? pace->Run(loop) : loop.Run();
  Interruption::SetLoop(nullptr);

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
  Interruption::Handle();
  ScriptRequests requests(options.Pictures, TakeStandardOutput(options.Log));
  const HomeLock lock(options.Home);

  const int32_t code = RunGame(options, requests);
  if (options.Log >= LogLevel::Errors) ReportSurvivors();
  requests.TellOfPictures();
  if (const int signal = Interruption::Signal()) return End(Interruption::kExitCode + signal, "Interrupted");
  if (requests.Failure()) return End(kFailed, LogOutput::ForScriptWriters(*requests.Failure()));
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
