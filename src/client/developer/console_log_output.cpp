/*
 * Collects log lines in lists and draws them with the immediate GUI. `OnStart` subscribes
 * `DrawLog`, which files each accepted line under `logAllMsg` and under the list of its kind.
 * `OnGui` draws the window while `isDrawGui` holds. `logShowMsg` refers to one of those lists
 * instead of copying it, so a button changes the view by changing the reference, and new lines
 * appear at the next pass.
 */
#include "client/developer/console_log_output.h"

#include "core/text/utf16.h"
#include "engine/frame/per_engine.h"
#include "engine/immediate_gui/gui.h"
#include "engine/input/input.h"
#include "engine/view/screen.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

using Engine::Gui;
using Engine::LogKind;

QUARN_DESCRIBE(ConsoleLogOutput) {
  d.Class("ConsoleLogOutput", Base<Component>);
  QUARN_FIELD(isDrawGui);
}

namespace {

using Geometry::RectangleF;
using Geometry::Vector2;

constexpr float kLineHeight = 30;

// Members are initialised in the order of their declaration, and each builds on those above it, so
// the order must stay. A screen of 1000 by 1000 gives a window 700 wide and 800 high, a list from
// 60 to 560, and content from 580 with a height of 220.
struct ConsoleLayout {
  // Buttons are 100 wide and 110 apart: place 2 starts at 230.
  static RectangleF ButtonAt(float place) { return {10 + 110 * place, 25, 100, 20}; }
  RectangleF LineAt(int32_t index) const {
    return {0, kLineHeight * static_cast<float>(index), WindowBackgroundRect.Width - 60, kLineHeight};
  }

  Vector2 screen = Engine::Screen::Size();
  RectangleF WindowBackgroundRect{0.3f * screen.X, 0, 0.7f * screen.X, 0.8f * screen.Y};
  RectangleF logListRect{10, 60, WindowBackgroundRect.Width - 13, 0.5f * screen.Y};
  float contentTop = logListRect.Bottom() + 20;
  RectangleF logContentRect{10, contentTop, logListRect.Width, WindowBackgroundRect.Height - contentTop};
  RectangleF logTextRect{0, 0, logContentRect.Width, logContentRect.Height - 10};
};

const ConsoleLayout& Layout() {
  return Engine::PerEngine<ConsoleLayout>();
}

}  // namespace

void ConsoleLogOutput::OnCreate() {
  logListViewRect = {0, 0, Layout().WindowBackgroundRect.Width - 30, 40};
}

void ConsoleLogOutput::OnStart() {
  // The callback holds `this`, so the subscription must end before the console does; `OnDestroy`
  // sees to that.
  listening_ = Engine::EngineLog::OnLine().Listen(
      [this](const Engine::LogLine& line) { DrawLog(line.Message, line.StackTrace, line.Kind); });
  logShowMsg = logAllMsg;
}

void ConsoleLogOutput::DrawLog(const std::string& condition, const std::string& stackTrace, LogKind type) {
  if (type != LogKind::Log && type != LogKind::Error) return;
  const LogMsg line{Utf16::Substring(condition, 0, 100), condition + "\n" + stackTrace, type};
  logAllMsg->Add(line);
  (type == LogKind::Log ? logMsg : logErrMsg)->Add(line);
}

void ConsoleLogOutput::ClearLogMsgList() {
  // The lists are emptied in place, which keeps `logShowMsg` on the chosen one. Clearing that list
  // twice does no harm.
  for (const Ref<Lines>& lines : {logAllMsg, logMsg, logErrMsg, logShowMsg}) lines->Clear();
  logText.clear();
}

void ConsoleLogOutput::OnGui() {
  const Engine::InputEvent& event = Engine::Input::GuiEvent();
  if (event.What == Engine::InputEvent::Kind::PointerDown && event.Clicks == 2) isDrawGui = !isDrawGui;
  if (isDrawGui) DrawConsole();
}

void ConsoleLogOutput::DrawConsole() {
  Gui::Window(Layout().WindowBackgroundRect, "控制台", [&] { WindowFunction(0); });
}

void ConsoleLogOutput::WindowFunction(int32_t) {
  const ConsoleLayout& layout = Layout();
  // Comes first, so that clearing or switching already counts in the height taken below.
  DrawButtons();
  // Five lines give 30 * 5 + 40 = 190.
  logListViewRect.Height = kLineHeight * static_cast<float>(logShowMsg->Count()) + 40;
  // The GUI hands back the new scroll position, and without storing it the list would jump back at
  // the next pass.
  logScrollPosition = Gui::ScrollView(layout.logListRect, logScrollPosition, logListViewRect, [&] { DrawLines(); });
  logContentScrollPosition = Gui::ScrollView(layout.logContentRect, logContentScrollPosition, layout.logTextRect,
                                             [&] { Gui::TextArea(layout.logTextRect, logText); });
}

void ConsoleLogOutput::DrawButtons() {
  if (Gui::Button(ConsoleLayout::ButtonAt(0), "清理Log")) ClearLogMsgList();
  if (Gui::Button(ConsoleLayout::ButtonAt(1), "全部Log")) logShowMsg = logAllMsg;
  if (Gui::Button(ConsoleLayout::ButtonAt(2), "打印Log")) logShowMsg = logMsg;
  if (Gui::Button(ConsoleLayout::ButtonAt(3), "报错Log")) logShowMsg = logErrMsg;
}

void ConsoleLogOutput::DrawLines() {
  // Runs from the newest line to the oldest, but `LineAt` places by index, so the oldest stays on
  // top.
  for (int32_t index = logShowMsg->Count() - 1; index >= 0; --index) {
    const LogMsg& line = (*logShowMsg)[index];
    Gui::SetTint(line.type == LogKind::Error ? Engine::Color{1, 0, 0, 1} : Engine::Color::White);
    if (Gui::Button(Layout().LineAt(index), line.condition)) logText = line.stackTrace;
  }
  // The tint outlasts this call; without the reset, a red line would colour what is drawn next.
  Gui::SetTint(Engine::Color::White);
}

}  // namespace QuarnCore::Client
