/*
 * Sends queued pointer input through a canvas that lies over a widget and checks who receives it.
 * The input is only queued at first; engine.Step() delivers it, so expectations come after a step.
 * Positions count from the bottom left of a screen 1920 high.
 */
#include <gtest/gtest.h>

#include "engine/assets/object_template.h"
#include "engine/canvas/canvas_pointer.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/root.h"
#include "engine/ui/widgets/controls.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

// Sits on the same object as the toggle and records the kinds of event in the order of their
// arrival.
struct PointerNotes : Component, IPointerListener {
  void OnPointer(const PointerEvent& event) override { kinds.push_back(event.What); }
  std::vector<PointerEvent::Kind> kinds;
};

TEST(Canvas, ElementsTakeThePointerBeforeWidgets) {
  using enum PointerEvent::Kind;
  TestEngine engine;
  const auto canvas = ReadObjectTemplate(R"(<object name="canvas"><component class="Canvas"/>
    <object name="toggle" position="10,-10,0">
      <component class="CanvasRect" AnchorMin="0,1" AnchorMax="0,1" Pivot="0,1" ExtraSize="200,100"/>
      <component class="CanvasToggle"/>
      <object name="mark"><component class="CanvasImage"/></object>
    </object></object>)")
                          ->Copy();
  const auto toggle = canvas->FirstInTree<CanvasToggle>();
  const auto notes = toggle->Owner()->Add<PointerNotes>();
  const auto rect = canvas->FirstInTree<CanvasImage>()->Owner()->Get<CanvasRect>();
  // The toggle hangs 10 below the top left corner and covers x 10 to 210 and y 1810 to 1910. The
  // mark, 100 wide, is centred in it: 10 + (200 - 100) / 2 = 60.
  EXPECT_EQ(rect->OnScreen(), RectangleF(60, 1810, 100, 100));
  rect->FillParent();
  EXPECT_EQ(rect->OnScreen(), RectangleF(10, 1810, 200, 100));

  int widgetClicks = 0;
  const auto below = New<Ui::Button>();
  below->OnClick.Subscribe([&](auto&) { ++widgetClicks; });
  Ui::Root::Current()->Add(below);

  InputQueue::Click({20, 1820});
  InputQueue::Press({20, 1820});
  // Moving 70 pixels while pressed makes this a drag, which ends without a Click. A second click
  // would have switched the toggle off again.
  InputQueue::MoveTo({90, 1820});
  InputQueue::Release({90, 1820});
  engine.Step();
  EXPECT_EQ(notes->kinds, (std::vector{Down, Up, Click, Down, BeginDrag, Drag, Up, EndDrag}));
  EXPECT_TRUE(toggle->IsOn());
  EXPECT_EQ(CanvasPointer::Selected(), toggle->Owner());
  EXPECT_EQ(widgetClicks, 0);

  // An inactive element no longer takes the pointer, so the same point now reaches the button.
  toggle->Owner()->SetActive(false);
  InputQueue::Click({20, 1820});
  engine.Step();
  EXPECT_EQ(widgetClicks, 1);
}

TEST(Canvas, ADestroyedToggleLetsGoOfAHandlerThatHoldsIt) {
  TestEngine engine;
  auto toggle = SceneObject::Create("toggle")->Add<CanvasToggle>();
  const std::weak_ptr<CanvasToggle> left = toggle;
  // The toggle owns the handler and the handler owns the toggle. Destruction has to drop the
  // handlers, or this circle would keep the toggle alive after the last outside reference is gone.
  toggle->OnChanged.Subscribe([toggle](bool) {});
  DestroyNow(toggle->Owner());
  toggle = nullptr;
  engine.Step();
  EXPECT_TRUE(left.expired());
}

}  // namespace
}  // namespace QuarnCore::Engine
