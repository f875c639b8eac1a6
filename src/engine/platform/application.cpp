/*
 * Keeps the program's settings and its paused and focused flags in one state per engine, and
 * passes changes of the flags on to the current scene. Open stores the settings that the other
 * parts of the platform read, so it has to run before they are used. Addresses are checked for a
 * scheme and then go to the program's own opener or to the desktop's.
 */
#include "engine/platform/application.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cctype>
#include <thread>

#include "engine/frame/per_engine.h"
#include "engine/frame_loop.h"
#include "engine/log/engine_log.h"
#include "engine/not_available.h"
#include "engine/scene/scene.h"
#include "io/files/cfiles.h"

namespace QuarnCore::Engine {
namespace {

struct ApplicationState {
  ApplicationSettings settings;
  bool paused = false;
  bool focused = true;
  Event<> onLowMemory;
};

// Such an address begins with a letter, so that the opener cannot take it for an option.
bool HasScheme(const std::string& url) {
  const size_t end = url.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789+-.");
  return end != std::string::npos && url[end] == ':' && std::isalpha(static_cast<unsigned char>(url[0]));
}

void OpenOnDesktop(std::string url) {
  char opener[] = "xdg-open";
  // The address is a single argument of the new process, so its characters have no special meaning
  // to a shell.
  char* arguments[] = {opener, url.data(), nullptr};
  pid_t process = 0;
  if (posix_spawnp(&process, opener, nullptr, nullptr, arguments, environ) != 0) FailNotAvailable("Opening an address");
  // Somebody must wait for the child, or it stays a zombie after it ends; the thread does so
  // without holding up the caller.
  std::thread([process] { waitpid(process, nullptr, 0); }).detach();
}

}  // namespace

void Application::Open(ApplicationSettings settings) {
  if (!settings.PersistentFolder.empty()) IO::CFiles::CreateDir(settings.PersistentFolder);
  PerEngine<ApplicationState>().settings = std::move(settings);
}

const ApplicationSettings& Application::Settings() {
  return PerEngine<ApplicationState>().settings;
}

void Application::Quit(int32_t exitCode) {
  FrameLoop::Current().Quit(exitCode);
}

void Application::OpenUrl(const std::string& url) {
  if (!HasScheme(url)) throw ArgumentError("No absolute address : " + url);
  Settings().OpenUrl ? Settings().OpenUrl(url) : OpenOnDesktop(url);
}

bool Application::IsPaused() {
  return PerEngine<ApplicationState>().paused;
}

void Application::SetPaused(bool paused) {
  // The flag is changed before the scene hears of it, so a component that asks IsPaused gets the
  // new value. Setting the same value again tells nobody.
  if (std::exchange(PerEngine<ApplicationState>().paused, paused) != paused) Scene::Current().NotifyPause(paused);
}

bool Application::IsFocused() {
  return PerEngine<ApplicationState>().focused;
}

void Application::SetFocused(bool focused) {
  if (std::exchange(PerEngine<ApplicationState>().focused, focused) != focused) Scene::Current().NotifyFocus(focused);
}

Event<>& Application::OnLowMemory() {
  return PerEngine<ApplicationState>().onLowMemory;
}

void Application::ReportLowMemory() {
  Guarded([] { OnLowMemory()(); });
}

}  // namespace QuarnCore::Engine
