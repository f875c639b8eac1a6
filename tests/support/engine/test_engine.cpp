/*
 * Gives a test an engine of its own: a unique temporary folder, settings that point below it, and
 * a frame loop that moves only when the test steps it. Log lines gather in `Lines` through a
 * subscription, and the Take methods remove the lines whose messages they return. The destructor
 * ends the loop before it deletes the folder that the loop works in.
 */
#include "support/engine/test_engine.h"

#include <unistd.h>

#include <cstdlib>

#include "core/errors.h"
#include "engine/log/debugger.h"
#include "io/files/cfiles.h"

namespace QuarnCore::Engine {
namespace {

std::string MakeEngineFolder() {
  const char* temporary = std::getenv("TMPDIR");
  std::string name = std::string(temporary ? temporary : "/tmp") + "/engine-XXXXXX";
  // mkdtemp replaces the six X in place, so it needs a writable buffer, and `name` holds the real
  // folder name afterwards.
  if (!mkdtemp(name.data())) throw IOError("Cannot make " + name);
  return IO::CFiles::FullPath(name);
}

template <class Wanted>
std::vector<std::string> TakeMessages(std::vector<LogLine>& lines, Wanted wanted) {
  std::vector<std::string> messages;
  for (const LogLine& line : lines) {
    if (wanted(line)) messages.push_back(line.Message);
  }
  // The same predicate picks and erases, so the other lines stay in their order for a later call.
  std::erase_if(lines, wanted);
  return messages;
}

}  // namespace

TestEngine::TestEngine(ApplicationSettings settings) : Folder(MakeEngineFolder()), settings_(std::move(settings)) {
  if (settings_.DataFolder.empty()) settings_.DataFolder = Folder + "/data";
  if (settings_.StreamingFolder.empty()) settings_.StreamingFolder = Folder + "/streaming";
  if (settings_.PersistentFolder.empty()) settings_.PersistentFolder = Folder + "/persistent";
  if (settings_.PreferencesFolder.empty()) settings_.PreferencesFolder = Folder + "/preferences";
  settings_.PrintLog = std::getenv("PRINT_ENGINE_LOG") != nullptr;
  settings_.OpenUrl = [this](const std::string& url) { OpenedUrls.push_back(url); };
  Restart();
}

TestEngine::~TestEngine() {
  loop_ = nullptr;
  Hollen3D::Debugger::LogLevel = Hollen3D::Debugger::LogType::LOG_ERROR;
  IO::CFiles::Delete(Folder);
}

void TestEngine::Restart() {
  // The old loop has to end first. The assignment below alone would construct the new loop while
  // the old one still lives.
  loop_ = nullptr;
  loop_ = std::make_unique<FrameLoop>(settings_);
  loop_->TargetFrameRate = 0;
  EngineLog::OnLine().Subscribe([this](const LogLine& line) { Lines.push_back(line); });
}

void TestEngine::Step(int frames, float seconds) {
  for (int frame = 0; frame < frames; ++frame) loop_->Step(seconds);
}

bool TestEngine::StepUntil(const std::function<bool()>& condition, float seconds) {
  // The condition is tested before each step, so one that already holds costs no frame. With 1 ms
  // of pause a frame, 20,000 frames give other threads at least 20 seconds.
  for (int frame = 0; frame < 20'000 && !condition(); ++frame) {
    loop_->Step(seconds);
    usleep(1000);
  }
  return condition();
}

std::string TestEngine::Put(const std::string& name, std::string_view content) const {
  const std::string path = Folder + "/" + name;
  IO::CFiles::WriteAllText(path, content);
  return path;
}

std::vector<std::string> TestEngine::TakeLog(LogKind kind) {
  return TakeMessages(Lines, [kind](const LogLine& line) { return line.Kind == kind; });
}

std::vector<std::string> TestEngine::TakeFailures() {
  return TakeMessages(
      Lines, [](const LogLine& line) { return line.Kind == LogKind::Error || line.Kind == LogKind::Exception; });
}

}  // namespace QuarnCore::Engine
