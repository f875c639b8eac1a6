/*
 * Ties the global debug switch to an overlay of toggles and a log window. While the component is
 * enabled, engine log lines run through `OnHandleLog` into a bounded list, which `OnGui` draws
 * when both the global switch and the "Debug" toggle are on. Toggle changes run through
 * `OnToggleClick`, which tints the toggle and then acts on its name. The static methods reach the
 * current component and the console through one shared record.
 */
#include "client/developer/hollen_debug_gui.h"

#include <algorithm>

#include "client/developer/fps_logic.h"
#include "client/developer/signal_colors.h"
#include "engine/assets/packaged_resources.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "engine/scene/scene_object.h"
#include "engine/view/screen.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

using Engine::CanvasToggle;
using Engine::Color;
using Engine::Gui;
using Engine::LogKind;

QUARN_DESCRIBE_ENUM(ViewType) {
  d.Enum("Code.Utils.ViewType");
  QUARN_VALUE(Mode2D);
  QUARN_VALUE(Mode3D);
  QUARN_VALUE(ModeFollow);
}

QUARN_DESCRIBE(HollenDebugGUI) {
  d.Class("Code.Utils.HollenDebugGUI", Base<Engine::Component>);
  QUARN_FIELD(DebugToggle);
  QUARN_FIELD(debugToggles);
}

namespace {

constexpr Engine::RectangleF DRAG_WINDOW{0, 0, 10000, 20};

// Either object may be destroyed elsewhere while its reference stays here, so readers test with
// `Alive` before use.
struct DebugObjects {
  Ref<HollenDebugGUI> mInstance;
  Ref<Engine::SceneObject> _rootGo;
};

DebugObjects& TheDebugObjects() {
  return Engine::PerEngine<DebugObjects>();
}

Color ColorOfLine(LogKind type) {
  if (type == LogKind::Error || type == LogKind::Exception) return SignalColors::Green;
  return type == LogKind::Warning ? SignalColors::Yellow : Color::White;
}

}  // namespace

// The global flags are set even when no component exists yet; `OnStart` later calls this with the
// current value, which brings the toggle into line.
void HollenDebugGUI::SetDebug(bool isShow) {
  DEBUG_MODE = isShow;
  Hollen3D::Debugger::IsDebugBuild = isShow;
  Hollen3D::Debugger::SetUseDebug(isShow);
  if (const auto instance = GetInstance()) instance->ShowDebugToggle(isShow);
}

Ref<HollenDebugGUI> HollenDebugGUI::GetInstance() {
  return Alive(TheDebugObjects().mInstance) ? TheDebugObjects().mInstance : nullptr;
}

void HollenDebugGUI::InitDebuger() {
  // A second call while the console is open would otherwise replace the reference and leave the
  // first copy with nobody to close it.
  if (IsOpen()) return;
  const auto console = Engine::PackagedResources::Load<Engine::SceneObject>(ConsoleResource);
  if (console) TheDebugObjects()._rootGo = console->Copy();
}

void HollenDebugGUI::CloseDebuger() {
  // The reference is emptied before the destruction begins, so `IsOpen` is false from then on.
  Engine::Destroy(std::exchange(TheDebugObjects()._rootGo, nullptr));
}

bool HollenDebugGUI::IsOpen() {
  return Alive(TheDebugObjects()._rootGo);
}

void HollenDebugGUI::Init() {
  // `OnEnable` calls this each time, so the old subscriptions are dropped before one per toggle is
  // made anew.
  toggleChanges_.clear();
  if (!debugToggles) return;
  // Walks a copy of the list: `OnToggleClick` can raise `ViewChangeEvent`, and a listener may
  // change `debugToggles` meanwhile.
  for (const Ref<CanvasToggle>& toggle : ArrayList(*debugToggles)) {
    // The listener is stored with the toggle's own event, so a strong reference in it would keep
    // the toggle alive through itself.
    const auto follow = [this, weak = WeakRef<CanvasToggle>(toggle)](bool isOn) { OnToggleClick(weak.lock(), isOn); };
    toggleChanges_.push_back(toggle->OnChanged.Listen(follow));
    // Listening reports later changes only, so the present value is applied by hand. A camera
    // toggle that is already on therefore raises its event here.
    OnToggleClick(toggle, toggle->IsOn());
  }
}

void HollenDebugGUI::OnToggleClick(const Ref<CanvasToggle>& toggle, bool isOn) {
  ToggleOnChangeColor(toggle, isOn);
  ToggeleOn(toggle, isOn);
}

void HollenDebugGUI::ToggeleOn(const Ref<CanvasToggle>& toggle, bool isOn) {
  const std::string name = toggle->Name();
  if (name == "Debug") bDebug = isOn;
  // Switching off matters to "Debug" alone. Going from the 2D toggle to the 3D one thus raises a
  // single event, for the one turned on.
  if (!isOn) return;
  if (name == "Cameraview2D") ViewChangeEvent(ViewType::Mode2D);
  if (name == "Cameraview3D") ViewChangeEvent(ViewType::Mode3D);
  if (name == "CameraviewFollow") ViewChangeEvent(ViewType::ModeFollow);
}

void HollenDebugGUI::ToggleOnChangeColor(const Ref<CanvasToggle>& toggle, bool isOn) {
  const auto image = toggle->Owner()->FirstInTree<Engine::CanvasImage>();
  if (image) image->Tint = isOn ? Color::White : Color{0.5f, 0.5f, 0.5f, 0.5f};
}

void HollenDebugGUI::OnHandleLog(const std::string& message, const std::string& stackTrace, LogKind type) {
  AutoClear();
  mMessageList.push_back({"\n" + std::string(60, '-') + "\n" + message + "\n" + stackTrace, type});
}

void HollenDebugGUI::UpdateWindow() {
  constexpr float kLineHeight = 1.25f, kMargin = 10, kButtonRow = 50;
  const float width = mWindowRect.Width - 2 * kMargin;

  // Positions are settled before drawing because the scroll view needs the full content height at
  // its start. The entries are pointers into `mMessageList`, which must not change until they are
  // drawn.
  std::vector<std::pair<const ConsoleMessage*, Engine::RectangleF>> shown;
  float height = 0;
  for (size_t i = 0; i < mMessageList.size(); ++i) {
    const ConsoleMessage& entry = mMessageList[i];
    // Compares with the direct neighbour in the full list, stack trace included: A, A, B, A
    // collapses to A, B, A.
    if (mCollapse && i > 0 && entry.message == mMessageList[i - 1].message) continue;
    const auto lines = std::ranges::count(entry.message, '\n') + 1;
    // Height follows from the line breaks: three of them make 4 lines, at font size 20 that is 4 *
    // 20 * 1.25 = 100.
    shown.push_back({&entry, {0, height, width, static_cast<float>(lines * labStyle.FontSize) * kLineHeight}});
    height = shown.back().second.Bottom();
  }

  const Engine::RectangleF view{kMargin, DRAG_WINDOW.Height, width,
                                mWindowRect.Height - DRAG_WINDOW.Height - kButtonRow};
  mScrollPos = Gui::ScrollView(view, mScrollPos, {0, 0, width, height}, [&] {
    for (const auto& [entry, box] : shown) {
      labStyle.Ink = ColorOfLine(entry->type);
      Gui::Label(box, entry->message, labStyle);
    }
  });
  // Clearing has to wait until the scroll view is done, since `shown` points into this list.
  if (Gui::Button({kMargin, view.Bottom() + kMargin, 120, 30}, "Clear")) mMessageList.clear();
  mCollapse = Gui::Toggle({2 * kMargin + 120, view.Bottom() + kMargin, 120, 30}, mCollapse, "Collapse");
  Gui::DragWindowBy(DRAG_WINDOW);
}

void HollenDebugGUI::OnCreate() {
  TheDebugObjects().mInstance = RefTo(this);
  Owner()->SurvivesSceneLoads = true;
  const Engine::Vector2 screen = Engine::Screen::Size();
  // Leaves a margin of 2 % on each side: a screen of 1920 by 1080 gives a window of 1843.2 by
  // 1036.8. It is measured once, at creation.
  mWindowRect = {0.02f * screen.X, 0.02f * screen.Y, 0.96f * screen.X, 0.96f * screen.Y};
  if (DEBUG_MODE) Owner()->GetOrAdd<FpsLogic>();
}

void HollenDebugGUI::OnEnable() {
  labStyle.FontSize = Engine::Screen::Width() / 40;
  // Hidden until `SetDebug` shows it.
  ShowDebugToggle(false);
  logLines_ = Engine::EngineLog::OnLine().Listen(
      [this](const Engine::LogLine& line) { OnHandleLog(line.Message, line.StackTrace, line.Kind); });
  Init();
}

void HollenDebugGUI::OnGui() {
  // The returned rectangle is kept, so that a dragged window stays where it was put.
  if (DEBUG_MODE && bDebug) mWindowRect = Gui::Window(mWindowRect, BtnName, [this] { UpdateWindow(); });
}

void HollenDebugGUI::AutoClear() {
  constexpr size_t kMostKept = 201, kDropped = 100;
  // Dropping in bulk spares a shift of the list at each message: 201 entries shrink to 101, the
  // new one makes 102, and 99 more fit before the next cut.
  if (mMessageList.size() >= kMostKept) mMessageList.erase(mMessageList.begin(), mMessageList.begin() + kDropped);
}

void HollenDebugGUI::ShowDebugToggle(bool shown) {
  if (Alive(DebugToggle)) DebugToggle->Owner()->SetActive(shown);
}

}  // namespace QuarnCore::Client
