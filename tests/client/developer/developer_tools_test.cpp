/*
 * Checks the developer's on-screen tools by what they draw and return: byte sizes, system reports,
 * the debug window with its toggles and log, and the frame rate label. A screen world steps the
 * frames, and the tests look up the drawn controls by their text. HollenDebugGUI's debug switch is
 * static and outlives a window, so the fixture has to turn it on again at its end for the next
 * test.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "client/developer/fps_quelt.h"
#include "client/developer/hollen_debug_gui.h"
#include "client/developer/memory_util.h"
#include "client/developer/signal_colors.h"
#include "client/developer/sys_info_util.h"
#include "engine/assets/object_template.h"
#include "engine/assets/texture.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "support/client/screen_world.h"

namespace QuarnCore::Client {
namespace {

using Engine::Gui;

// The properties are declared as c, B, a, and B throws. The expected dump lists a, then the error
// of B, and stops, which shows an order that ignores case and an end at the first failure: sorted
// by bytes, B would come before a.
struct Moody {
  static int32_t Fail() { throw IOError("not today"); }
  template <class D>
  static void Describe(D& d) {
    d.Struct("Tests.Moody");
    d.Property(
        "c", +[] { return 3; });
    d.Property("B", &Fail);
    d.Property(
        "a", +[] { return true; });
  }
};

class DeveloperTools : public testing::Test {
 protected:
  ~DeveloperTools() override { HollenDebugGUI::SetDebug(true); }

  // With the toggles "Debug" (off) and "Cameraview3D" (on).
  Ref<HollenDebugGUI> PlaceWindow() {
    return Engine::ReadObjectTemplate(R"(<object name="debug"><component class="Canvas"/>
      <component class="Code.Utils.HollenDebugGUI" DebugToggle="Debug">
        <debugToggles><item value="Debug"/><item value="Cameraview3D"/></debugToggles></component>
      <object name="Debug"><component class="CanvasToggle"/><component class="CanvasImage"/></object>
      <object name="Cameraview3D"><component class="CanvasToggle" IsOn="true"/></object></object>)")
        ->Copy()
        ->Get<HollenDebugGUI>();
  }
  void ClickAt(Engine::Vector2 point) {
    Engine::InputQueue::Click(point);
    world.Step();
  }

  Support::ScreenWorld world;
};

TEST_F(DeveloperTools, SizesChangeUnitAboveOneOfIt) {
  // The limit belongs to the smaller unit: 1048576 bytes are still 1024kb, and one byte more gives
  // 1MB. 64 bytes are 0.0625 of a kilobyte and are shown as 0.062.
  const std::pair<int64_t, const char*> cases[] = {{0, "0kb"},          {2048, "2kb"},    {64, "0.062kb"},
                                                   {1048576, "1024kb"}, {1048577, "1MB"}, {1073741824, "1024MB"},
                                                   {3ll << 29, "1.5GB"}};
  for (const auto& [bytes, text] : cases) EXPECT_EQ(DebugTool::MemoryUtil::ByteToString(bytes), text);
}

TEST_F(DeveloperTools, ReportsHoldWhatTheEngineKnows) {
  // 1024 x 512 pixels of four bytes are 2097152 bytes, the 2MB expected under MemoryInfo. The
  // local reference keeps the texture alive through AllGC.
  const auto texture = New<Engine::Texture>(1024, 512);
  const std::pair<const char*, const char*> cases[] = {
      {"SysInfo", "\n最大图片尺寸(LargestTexture)：8192\n支持非二次冥(TexturesOfAnySize)：not available\n"},
      {"ScreenInfo", "分辨率(Width X Height)：1080X1920\n"},
      {"InputInfo", "\n触点数(TouchCount)：0\n"},
      {"AppInfo", "尚未统计\n---------反射获取Application-------------\n(Application.DataFolder)：/"},
      {"QualityInfo", "(Quality.Batching)：True\n"},
      {"MemoryInfo", "\nTexture:2MB\n"},
      {"MemoryInfo", "\nLua: "},
      {"CustomInfo", "=not available\n---------"}};
  world.Run("DebugTool.ProfilerUtil.AllGC() DebugTool.ProfilerUtil.DynamicBatching = true");
  for (const auto& [kind, part] : cases) {
    world.Run("note(DebugTool.SysInfoUtil.GetDesc(DebugTool.ESysInfo." + std::string(kind) + "))");
    const std::string text = world.TakeNotes();
    EXPECT_NE(text.find(part), std::string::npos) << text;
  }
  for (const int other : {7, 8, -1}) EXPECT_EQ(DebugTool::SysInfoUtil::GetDesc(DebugTool::ESysInfo{other}), "");

  std::string dump;
  DebugTool::SysInfoUtil::AppendGetPropertiesToSB(TypeOf<Moody>(), dump);
  EXPECT_EQ(dump, "\n---------反射获取Moody-------------\n(Moody.a)：True\nnot today\n");
}

TEST_F(DeveloperTools, TogglesTellListenersAndFollowTheSwitch) {
  const auto window = PlaceWindow();
  const auto view = (*window->debugToggles)[1];
  world.Step();
  world.Run("debugGui = Code.Utils.HollenDebugGUI debugGui.GetInstance():AddViewChangeListener(note)");
  // The listener hears of one change, the one made after the window is enabled again and before
  // the listener is removed. Switching the toggle while the window is disabled tells nothing.
  window->SetEnabled(false);
  view->SetIsOn(false);
  window->SetEnabled(true);
  view->SetIsOn(true);
  world.Run("debugGui.GetInstance():RemoveViewChangeListener(note) debugGui.SetDebug(true)");
  view->SetIsOn(false);
  view->SetIsOn(true);
  EXPECT_EQ(world.TakeNotes(), "1");
  EXPECT_TRUE(window->DebugToggle->Owner()->Active());
  EXPECT_EQ(window->DebugToggle->Owner()->Get<Engine::CanvasImage>()->Tint.A, 0.5f);
  HollenDebugGUI::SetDebug(false);
  EXPECT_FALSE(window->DebugToggle->Owner()->Active());
}

TEST_F(DeveloperTools, TheLogWindowIsBoundedAndCollapsesRepeats) {
  const auto window = PlaceWindow();
  for (int i = 0; i < 202; ++i) Engine::EngineLog::Info("line");
  EXPECT_EQ(window->Messages().size(), 102u);
  world.Step();
  // This is the middle of the 1080 x 1920 screen, where the click opens the log window.
  ClickAt({540, 960});
  ASSERT_TRUE(window->ShowDebugInfo());
  ClickAt(Gui::Find("Clear")->ClickPoint());
  // Collapse joins neighbours, not all equal lines: a, a, a, b, a becomes a, b, a, hence three
  // yellow controls.
  for (const char* line : {"a", "a", "a", "b", "a"}) Engine::EngineLog::Warning(line);
  ClickAt(Gui::Find("Collapse")->ClickPoint());
  const auto isWarning = [](const auto& control) { return control.Style.Ink == SignalColors::Yellow; };
  EXPECT_EQ(std::ranges::count_if(Gui::Controls(), isWarning), 3);
}

TEST_F(DeveloperTools, TheFrameRateIsColouredByThresholds) {
  Engine::ReadObjectTemplate(R"(<object><component class="Tools.FPSQuelt" labRect="5,6,70,8"/></object>)")->Copy();
  const std::tuple<float, const char*, Engine::Color> cases[] = {{25, "Fps:25.0\n", SignalColors::Green},
                                                                 {24.9f, "Fps:24.9\n", SignalColors::Yellow},
                                                                 {9.9f, "Fps:9.9\n", SignalColors::Red}};
  for (const auto& [rate, text, color] : cases) {
    // One frame of 1 / rate seconds is enough to change the label. 25 is still green and 24.9 is
    // yellow, so the threshold itself belongs to the better colour.
    world.Step(1, 1 / rate);
    ASSERT_TRUE(Gui::Find(text)) << text;
    EXPECT_EQ(Gui::Find(text)->Style.Ink, color);
  }
  EXPECT_EQ(Gui::Find("Fps:9.9\n")->Box, Engine::RectangleF(5, 6, 70, 8));
  EXPECT_TRUE(Gui::Find("当前目标：无\n点击目标：无"));
  HollenDebugGUI::SetDebug(false);
  // The controls are those of the last frame drawn, so a further step is needed before the
  // switched-off tools are gone from the list.
  world.Step();
  EXPECT_TRUE(Gui::Controls().empty());
}

}  // namespace
}  // namespace QuarnCore::Client
