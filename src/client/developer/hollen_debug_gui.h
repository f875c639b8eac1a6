#pragma once

#include <string>
#include <vector>

#include "core/collections/array_list.h"
#include "engine/canvas/canvas_pointer.h"
#include "engine/immediate_gui/gui.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Client {

enum class ViewType : int32_t { Mode2D = 0, Mode3D = 1, ModeFollow = 2 };
QUARN_DESCRIBED_ENUM(ViewType);

// The client's debug switch, and the component that goes with it: a row of toggles, and a window with the last lines of
// the engine's log, which shows while the toggle "Debug" is on.
class HollenDebugGUI final : public Engine::Component, public Engine::IPointerListener {
 public:
  struct ConsoleMessage {
    std::string message;
    Engine::LogKind type;
  };

  static constexpr const char* BtnName = "日志";
  // The packaged object template of the in-game console.
  static constexpr const char* ConsoleResource = "DebugConsole";

  // The server is told of it at entering. `SetDebug` also tells the logging front and shows or hides `DebugToggle`.
  static inline bool DEBUG_MODE = true;
  static void SetDebug(bool isShow);
  // The one that was created last, or none.
  static Ref<HollenDebugGUI> GetInstance();

  // The in-game console; nothing happens when the program has no template for it.
  static void InitDebuger();
  static void CloseDebuger();
  static bool IsOpen();

  Ref<Engine::CanvasToggle> DebugToggle;
  // Known by the names of their objects: "Debug", "Cameraview2D", "Cameraview3D", "CameraviewFollow".
  Ref<ArrayList<Ref<Engine::CanvasToggle>>> debugToggles;
  Any mVQSkin;  // the scripts' own
  // A camera toggle was turned on.
  Event<ViewType> ViewChangeEvent;

  // Follows `debugToggles` as they stand now, and applies each one's value.
  void Init();
  bool ShowDebugInfo() const { return bDebug; }
  void OnToggleClick(const Ref<Engine::CanvasToggle>& toggle, bool isOn);
  void ToggeleOn(const Ref<Engine::CanvasToggle>& toggle, bool isOn);
  void ToggleOnChangeColor(const Ref<Engine::CanvasToggle>& toggle, bool isOn);

  // When 201 lines are kept, the oldest 100 make room for the next.
  void OnHandleLog(const std::string& message, const std::string& stackTrace, Engine::LogKind type);
  const std::vector<ConsoleMessage>& Messages() const { return mMessageList; }
  // The controls inside the window.
  void UpdateWindow();

  // These three do nothing.
  void Log(const Text&) {}
  void ErrorLog(const Text&) {}
  void OnPointer(const Engine::PointerEvent&) override {}

  QUARN_DESCRIBED(HollenDebugGUI);

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnStart() override { SetDebug(DEBUG_MODE); }
  void OnDisable() override { logLines_.End(); }
  void OnGui() override;
  void AutoClear();
  void ShowDebugToggle(bool shown);

  std::vector<ConsoleMessage> mMessageList;
  Subscription logLines_;
  std::vector<Subscription> toggleChanges_;
  Engine::GuiStyle labStyle;
  Engine::RectangleF mWindowRect;
  Engine::Vector2 mScrollPos;
  bool mCollapse = false;
  bool bDebug = false;
};

}  // namespace QuarnCore::Client
