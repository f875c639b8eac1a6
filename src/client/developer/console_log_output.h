#pragma once

#include <string>

#include "core/collections/array_list.h"
#include "engine/log/engine_log.h"
#include "engine/scene/component.h"
#include "geometry/shapes/rectangle.h"

namespace QuarnCore::Client {

// From its start to its destruction it keeps the plain lines and errors of the engine's log, and shows them in a window
// that a double click opens and closes. The layout follows the screen's size at the first console's creation.
class ConsoleLogOutput final : public Engine::Component {
 public:
  struct LogMsg {
    std::string condition;   // the first 100 characters of the message
    std::string stackTrace;  // all of it, a line break and the stack trace
    Engine::LogKind type = Engine::LogKind::Log;
  };
  using Lines = ArrayList<LogMsg>;

  const Ref<Lines> logAllMsg = New<Lines>();
  const Ref<Lines> logMsg = New<Lines>();
  const Ref<Lines> logErrMsg = New<Lines>();
  Ref<Lines> logShowMsg = New<Lines>();
  bool isDrawGui = false;
  std::string logText;  // of the chosen line
  Geometry::Vector2 logScrollPosition;
  Geometry::Vector2 logContentScrollPosition;
  // The content of the list of lines, as high as the last pass found it.
  Geometry::RectangleF logListViewRect;

  void ClearLogMsgList();
  void DrawLog(const std::string& condition, const std::string& stackTrace, Engine::LogKind type);
  // Inside a pass of the immediate GUI.
  void DrawConsole();
  void WindowFunction(int32_t id);

  QUARN_DESCRIBED(ConsoleLogOutput);

 private:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override { listening_.End(); }
  void OnGui() override;
  void DrawButtons();
  void DrawLines();

  Subscription listening_;
};

}  // namespace QuarnCore::Client
