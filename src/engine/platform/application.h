#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/event.h"

namespace QuarnCore::Engine {

// What the program tells the engine when it makes it.
struct ApplicationSettings {
  std::string DataFolder;       // holds "Resources", the packaged resources
  std::string StreamingFolder;  // files that come with the program as they are
  // The client's alone, which deletes in it. It is made when missing.
  std::string PersistentFolder;
  // Where the engine keeps the preferences and the device's id. Empty: they last as long as the engine.
  std::string PreferencesFolder;
  std::string Version = "1.0.0";
  std::string Identifier = "tabrine";
  std::vector<std::string> Arguments;
  // Whether the engine's log goes to the console.
  bool PrintLog = true;
  // Takes the place of the desktop's opener.
  std::function<void(const std::string& url)> OpenUrl;
};

// The running program.
struct Application {
  // Any thread may read them.
  static const ApplicationSettings& Settings();

  // After the current frame.
  static void Quit(int32_t exitCode = 0);
  // Hands an absolute address to the desktop, never through a shell. An ArgumentError for one without a scheme, a
  // NotAvailableError without a desktop.
  static void OpenUrl(const std::string& url);
  // The download cache is always empty.
  static void ClearDownloadCache() {}

  // What the system does to a program. A change is told to every running component.
  static bool IsPaused();
  static void SetPaused(bool paused);
  static bool IsFocused();
  static void SetFocused(bool focused);
  static Event<>& OnLowMemory();
  static void ReportLowMemory();

  // ---- For the frame ----
  static void Open(ApplicationSettings settings);
};

}  // namespace QuarnCore::Engine
