/*
 * Draws a small window in immediate mode and clicks on its controls where they are found on
 * screen. OnGui describes the controls anew in each pass and stores what they return, so the
 * panel's fields carry the state from one pass to the next. Input is queued and takes effect in
 * the following step.
 */
#include "engine/immediate_gui/gui.h"

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/pictures/capture.h"
#include "engine/scene/scene_object.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

struct Panel : Component {
  void OnGui() override {
    // Lies under the window's first place, so it can be clicked only after the window has moved
    // away.
    if (Gui::Button({100, 130, 100, 30}, "covered")) clicks += "covered;";
    window = Gui::Window(window, "title", [&] {
      on = Gui::Toggle({0, 150, 100, 20}, on, "toggle");
      scroll = Gui::ScrollView({0, 30, 100, 60}, scroll, {0, 0, 100, 120}, [&] {
        if (Gui::Button({0, 0, 100, 30}, "first")) clicks += "first;";
        if (Gui::Button({0, 90, 100, 30}, "last")) clicks += "last;";
      });
      Gui::DragWindowBy({0, 0, 1000, 20});
    });
  }

  RectangleF window{100, 100, 200, 200};
  Vector2 scroll;
  bool on = false;
  std::string clicks;
};

TEST(ImmediateGui, ClicksHitWhatIsSeen) {
  TestEngine engine;
  const auto panel = SceneObject::Create("panel")->Add<Panel>();
  const auto click = [&](const char* text) {
    InputQueue::Click(Gui::Find(text)->ClickPoint());
    engine.Step();
  };
  engine.Step();
  EXPECT_EQ(Gui::Controls().size(), 6u);
  std::string drawn;
  for (const DrawItem& item : Capture::ListScreen()) drawn += item.Text.empty() ? "" : item.Text + ";";
  EXPECT_EQ(drawn, "covered;title;toggle;first;");
  click("first");
  // The view shows 60 of 120 units, and this button starts at 90. It can be found but is not
  // drawn, and a click there does nothing.
  click("last");
  click("toggle");
  EXPECT_EQ(panel->clicks, "first;");
  EXPECT_TRUE(panel->on);

  InputQueue::MoveTo(Gui::Find("first")->ClickPoint());
  InputQueue::TurnWheel({0, -10});
  engine.Step();
  // The wheel asks for more, but scrolling stops at content less view: 120 - 60.
  EXPECT_EQ(panel->scroll, Vector2(0, 60));
  click("last");
  EXPECT_EQ(panel->clicks, "first;last;");

  // Input counts upwards and the window downwards: 1920 - 1810 = 110 lies in the title strip from
  // 100 to 120. Moving by 500 and -100 therefore takes the window from (100, 100) to (600, 200).
  InputQueue::Press({150, 1810});
  InputQueue::MoveTo({650, 1710});
  InputQueue::Release({650, 1710});
  engine.Step();
  EXPECT_EQ(panel->window.Location(), Vector2(600, 200));
  click("covered");
  EXPECT_EQ(panel->clicks, "first;last;covered;");

  Destroy(panel);
  engine.Step();
  EXPECT_TRUE(Gui::Controls().empty());
}

}  // namespace
}  // namespace QuarnCore::Engine
