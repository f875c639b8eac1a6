#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/frame_loop.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Engine {

// A fresh engine in temporary folders, which leaves nothing behind. It prints its log only when the environment has
// PRINT_ENGINE_LOG.
class TestEngine {
 public:
  // Folders that the settings leave empty are "data", "streaming", "persistent" and "preferences" below `Folder`.
  explicit TestEngine(ApplicationSettings settings = {});
  ~TestEngine();

  FrameLoop& Loop() { return *loop_; }
  void Step(int frames = 1, float seconds = 0.02f);
  // Steps, with a pause for other threads, until the condition holds; false when it still doesn't after many frames.
  bool StepUntil(const std::function<bool()>& condition, float seconds = 0.02f);
  // Ends the engine and makes another in the same folders.
  void Restart();

  // Writes a file below `Folder`, such as "data/Resources/a.txt", and gives its full path.
  std::string Put(const std::string& name, std::string_view content) const;

  // The messages of that kind since the last call.
  std::vector<std::string> TakeLog(LogKind kind);
  // Those of errors and exceptions, in their order.
  std::vector<std::string> TakeFailures();

  const std::string Folder;  // without a slash at its end
  std::vector<LogLine> Lines;
  std::vector<std::string> OpenedUrls;

 private:
  ApplicationSettings settings_;
  std::unique_ptr<FrameLoop> loop_;
};

}  // namespace QuarnCore::Engine
