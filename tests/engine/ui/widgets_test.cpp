/*
 * Drives the widget toolkit as a user would: each test builds a small tree from XML, queues input
 * or sets properties, steps the engine and compares positions, scroll offsets and notes. Widget
 * positions count down from the top left, while queued pointer positions count up from the bottom,
 * on a screen of 1080 x 1920 unless a test resizes it. Expected numbers therefore often need a
 * flip of y before they can be followed.
 */
#include "engine/pictures/capture.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/timer.h"
#include "engine/ui/toolkit_fixture.h"
#include "engine/ui/transition.h"
#include "engine/ui/widgets/controls.h"
#include "engine/ui/widgets/labels.h"
#include "engine/ui/widgets/list.h"
#include "engine/view/camera.h"

namespace QuarnCore::Engine::Ui {
namespace {

using UiWidgets = ToolkitTest;

TEST_F(UiWidgets, TheRootFitsTheDesignSizeIntoTheScreen) {
  // The scale is the smaller of 540 / 1080 = 0.5 and 1200 / 1920 = 0.625, so the page becomes 540
  // / 0.5 by 1200 / 0.5, which is 1080 x 2400.
  Screen::Resize(540, 1200);
  Root::Current()->SetDesignSize({1080, 1920});
  const auto page = Show(R"(<group name="Main" at="100,200">
    <shape name="s" at="50,50" size="40,20" pivot="0.5,0.5" pivotIsAnchor="true" scale="2,2"/></group>)");
  EXPECT_EQ(page->Size(), Vector2(1080, 2400));
  // The anchor (50,50) is the middle of a shape that scales to 80 x 40, so its corner lies at
  // (10,30) in the page. With the page at (100,200) that is (110,230), and half of it on the
  // screen.
  EXPECT_EQ(page->Find("s")->ToScreen({}), Vector2(55, 115));
  EXPECT_EQ(Root::Current()->FromScreen({55, 115}), Vector2(110, 230));
  EXPECT_EQ(SceneObject::Find("Stage Camera")->Get<Camera>(), Root::Current()->StageCamera());
}

TEST_F(UiWidgets, AClickGoesToTheTopmostWidgetAndUpItsAncestors) {
  const auto page = Show(R"(<group name="Main">
    <button name="under" size="100,100"/>
    <button name="over" size="100,100"><label name="title"/></button>
    <shape size="100,100" touchable="false"/><shape size="100,100" visible="false"/></group>)");
  // The empty path finds the page itself, whose name is Main.
  for (const char* path : {"", "under", "over"}) {
    const auto widget = page->Find(path);
    widget->OnClick.Subscribe([this, name = widget->Name](auto& hit) { notes.push_back(name + ":" + hit->Name); });
  }
  const Vector2 point = page->Find("over")->ClickPoint();
  Click(point);
  // The hit is the innermost widget, the label, and the click climbs from there. The sibling below
  // hears nothing, and the untouchable and the hidden shape on top don't block it.
  EXPECT_EQ(TakeNotes(), (Notes{"over:title", "Main:title"}));
  EXPECT_TRUE(Root::IsTouched());

  // A press on the button that is released elsewhere is no click for the button or the page.
  InputQueue::Press(point);
  InputQueue::Release({500, 500});
  engine.Step();
  EXPECT_EQ(TakeNotes(), Notes{});
  EXPECT_FALSE(Root::IsTouched());

  // This handler runs after the one that notes, so "over:title" is still written. Disposing the
  // page then ends the climb before Main is told, without a failure.
  page->Find("over")->OnClick.Subscribe([&](auto&) { page->Dispose(); });
  Click(point);
  EXPECT_EQ(TakeNotes(), Notes{"over:title"});
  EXPECT_EQ(engine.TakeFailures(), Notes{});
}

TEST_F(UiWidgets, APressClosesThePopupsAboveWhatItHits) {
  const auto page = Show(R"(<button name="Tip" size="200,100"/>
    <group name="Main"><shape name="top" at="10,10" size="50,50"/><shape name="end" at="1000,1860" size="50,50"/></group>)");
  const auto first = Factory::Make("p", "Tip"), second = Factory::Make("p", "Tip");
  first->OnRemoved.Subscribe([&] { notes.push_back("first"); });
  second->OnRemoved.Subscribe([&] { notes.push_back("second"); });
  Root::Current()->ShowPopup(first, page->Find("top"));
  Root::Current()->ShowPopup(second, page->Find("end"));
  // The popup opens under its target with left edges aligned: y is 10 + 50 = 60.
  EXPECT_EQ(first->Position, Vector2(10, 60));
  // Here 1000 + 200 would pass the right edge and 1910 + 100 the bottom, so the right edges are
  // aligned, 1050 - 200 = 850, and the popup goes above, 1860 - 100 = 1760.
  EXPECT_EQ(second->Position, Vector2(850, 1760));

  Click(second->ClickPoint());
  EXPECT_EQ(TakeNotes(), Notes{});
  // A click on the lower popup keeps that one and closes what was opened over it.
  Click(first->ClickPoint());
  EXPECT_EQ(TakeNotes(), Notes{"second"});
  Click({500, 900});
  EXPECT_EQ(TakeNotes(), Notes{"first"});

  Root::Current()->Add(first);  // a window now
  Click({500, 900});
  EXPECT_EQ(TakeNotes(), Notes{});
}

TEST_F(UiWidgets, RemovalIsToldOnlyToWhatLeavesTheScreen) {
  const auto page = Show("<group name='Main'><group name='a'><shape name='leaf'/></group><group name='b'/></group>");
  const auto a = page->Find<Group>("a");
  page->Find("a/leaf")->OnRemoved.Subscribe([&] { notes.push_back("leaf"); });
  // Adding a widget that already has a parent moves it. It stays on the screen both times, so the
  // leaf is not told of a removal.
  page->Add(a);
  page->Find<Group>("b")->Add(a);
  EXPECT_EQ(TakeNotes(), Notes{});
  // The page is an ancestor of a, so this would close a loop in the tree.
  EXPECT_THROW(a->Add(page), InvalidOperationError);
  page->RemoveFromParent();
  // The page took the leaf off the screen already, so taking a out of it adds no second note.
  a->RemoveFromParent();
  EXPECT_EQ(TakeNotes(), Notes{"leaf"});
}

TEST_F(UiWidgets, AListRendersClipsAndScrollsItsItems) {
  const auto list = Show(R"(<button name="Row" size="100,40"/>
    <group name="Main"><list name="list" size="100,100" gap="10" item="ui://p/Row"/></group>)")
                        ->Find<List>("list");
  list->ItemRenderer = [](int32_t index, auto& item) { As<Button>(item)->SetTitle(std::to_string(index)); };
  list->OnClick.Subscribe([&](auto& hit) { notes.push_back(As<Button>(hit)->Title()); });
  list->SetItemCount(9);
  list->SetItemCount(5);
  // Five rows and the page itself; the four rows dropped by the smaller count have given up their
  // items.
  EXPECT_EQ(uses["p"], 6);
  Click(list->Children()[1]->ClickPoint());
  // Rows start every 40 + 10 units, so the fifth lies at 200, outside the 100 that are shown, and
  // can't be hit.
  Click(list->Children()[4]->ClickPoint());
  EXPECT_EQ(TakeNotes(), Notes{"1"});

  InputQueue::Press({50, 1830});
  // The drag of 570 is cut to the end of the list: 5 * 40 + 4 * 10 - 100 = 140. Coming back to the
  // start for the release neither scrolls back nor counts as a click, as the notes below show.
  InputQueue::MoveTo({50, 2400});
  InputQueue::Release({50, 1830});
  engine.Step();
  EXPECT_EQ(list->Scroll(), Vector2(0, 140));
  Click(list->Children()[4]->ClickPoint());
  EXPECT_EQ(TakeNotes(), Notes{"4"});

  // An answer may come when the window is closed.
  const Ref<Group> page = list->Parent();
  page->Dispose();
  ASSERT_EQ(page->Find("list"), list);
  // The renderer holds the page, which holds the list, so keeping it would make a ring of
  // references. A disposed list drops the renderer and leaves its count alone.
  list->ItemRenderer = [page](int32_t, const Ref<Widget>&) {};
  list->SetItemCount(9);
  EXPECT_EQ(list->ItemCount(), 5);
  EXPECT_FALSE(list->ItemRenderer);
  while (list->ItemCount() > 0) list->Children()[0]->Dispose();
}

TEST_F(UiWidgets, AListTakesOnlyTheWaysInWhichItCanScroll) {
  const auto page =
      Show(R"(<group name="Wide" size="100,40"><list name="inner" columns="0" size="100,40" item="ui://p/Cell"/></group>
    <shape name="Cell" size="50,40"/>
    <group name="Main"><list name="list" size="100,100" item="ui://p/Wide"/></group>)");
  const auto list = page->Find<List>("list");
  list->ItemRenderer = [&](int32_t, auto& item) {
    As<Group>(item)->template Find<List>("inner")->SetItemCount(5);
    // Asks for more items from inside the renderer, so the count changes while the list is still
    // filling.
    if (list->ItemCount() < 9) list->SetItemCount(9);
  };
  list->SetItemCount(1);
  const auto inner = As<Group>(list->Children()[0])->Find<List>("inner");
  ASSERT_EQ(inner->ItemCount(), 5);
  InputQueue::Press({50, 1900});
  // One drag moves 30 to the left and 50 up. The inner list has a single row and takes only the
  // 30, the outer one takes only the 50.
  InputQueue::MoveTo({20, 1950});
  InputQueue::Release({20, 1950});
  engine.Step();
  EXPECT_EQ(inner->Scroll(), Vector2(30, 0));
  EXPECT_EQ(list->Scroll(), Vector2(0, 50));

  list->ItemRenderer = nullptr;
  // One item of 40 fits into 100, so the scroll falls to 0, and growing again doesn't bring the
  // old 50 back.
  list->SetItemCount(1);
  list->SetItemCount(9);
  EXPECT_EQ(list->Scroll(), Vector2());

  // A list may be told its place before it has its items.
  list->SetItemCount(0);
  // With no items the wish is kept as it is and met once nine items make room for it.
  list->SetScroll({0, 70});
  list->SetItemCount(9);
  EXPECT_EQ(list->Scroll(), Vector2(0, 70));

  // Items that come later don't move those that are seen.
  list->SetScroll({0, 9999});
  list->SetItemCount(20);
  EXPECT_EQ(list->Scroll(), Vector2(0, 260));
}

TEST_F(UiWidgets, ATextBoxTakesTypingAfterAClick) {
  const auto box = Show("<group name='Main'><textBox name='box' size='99,99' text='a'/></group>")->Find<TextBox>("box");
  // Nothing has the focus yet, so this text reaches no box.
  InputQueue::TypeText("lost");
  Click(box->ClickPoint());
  InputQueue::TypeText("bc😀");
  // One backspace takes the whole emoji, though it is more than one code unit.
  InputQueue::PressKey(Key::Backspace);
  engine.Step();
  EXPECT_EQ(box->Content(), "abc");
  // Start and length: this selects the "b". After a replacement the selection is empty and sits
  // behind the new text, so "!" is inserted after the emoji instead of replacing it.
  box->Select(1, 1);
  box->ReplaceSelection("😀");
  box->ReplaceSelection("!");
  EXPECT_EQ(box->Content(), "a😀!c");
}

TEST_F(UiWidgets, ARichLabelLeavesOutOnlyTags) {
  const auto rich = Show("<group name='Main'><richLabel name='rich' size='99,99'/></group>")->Find<RichLabel>("rich");
  // A tag needs a known name and a well-formed rest, so "<b and c>" and "<bold>" stay as text.
  // Entities are decoded, and a break becomes a new line.
  const std::pair<const char*, const char*> kCases[] = {
      {"<b>5 < 6</b> &amp; 7 <= 8 > 2", "5 < 6 & 7 <= 8 > 2"},
      {"a<b and c>d", "a<b and c>d"},
      {"<color=#ff0000>red</color><br/><font size = '9'>small</font >", "red\nsmall"},
      {"<center><h1>Sale</h1></center> <link=shop><s>9</s> <strike>8</strike></link>", "Sale 9 8"},
      {"<Guild> <3> </hello> <bold>", "<Guild> <3> </hello> <bold>"},
  };
  for (const auto& [content, shown] : kCases) {
    rich->SetContent(content);
    EXPECT_EQ(Capture::ListScreen().back().Text, shown);
  }
}

TEST_F(UiWidgets, ATransitionPausesAndEndsOnce) {
  const auto page = Show(R"(<group name="Main"><shape name="s"/><transition name="rise">
    <step target="s" value="y" from="0" to="-100" seconds="1"/>
    <step value="alpha" from="0.5" to="0" start="1" seconds="0.5"/></transition></group>)");
  const auto rise = page->TransitionNamed("rise");
  rise->Play([&] { notes.push_back("replaced"); });
  // Playing again drops the first callback, which is not called even when the run ends.
  rise->Play([&] { notes.push_back("done"); });
  engine.Step(1, 0.25f);
  rise->Paused = true;
  engine.Step(9, 0.25f);
  // A quarter of a second into the one-second step gives -25; the nine paused frames add nothing.
  EXPECT_EQ(page->Find("s")->Position.Y, -25);
  // The second step begins at one second, and its starting value of 0.5 isn't applied before that.
  EXPECT_EQ(page->Alpha, 1);
  rise->Paused = false;
  engine.Step(9, 0.25f);
  EXPECT_EQ(page->Find("s")->Position.Y, -100);
  EXPECT_EQ(page->Alpha, 0);
  EXPECT_EQ(TakeNotes(), Notes{"done"});

  // Disposing the page ends the run without its callback.
  rise->Play([&] { notes.push_back("disposed"); });
  page->Dispose();
  engine.Step(9, 0.25f);
  EXPECT_EQ(TakeNotes(), Notes{});
}

TEST_F(UiWidgets, NamesThatNothingHasAreTold) {
  const auto page = Show(R"(<group name="Main"><image src="ui://art/coln"/><image src=""/><shape name="close"/>
    <transition name="rise"><step target="clsoe" value="y" from="0" to="1" seconds="1"/></transition></group>)");
  // The empty image source above brings no warning; the unknown step target does, and the other
  // step work goes on.
  page->TransitionNamed("rise")->Play();
  EXPECT_EQ(engine.TakeLog(LogKind::Warning),
            (Notes{"There is no picture ui://art/coln", "A transition finds no widget clsoe"}));
}

TEST_F(UiWidgets, TimersMayStartAndStopEachOther) {
  const int32_t beat = Timer::Every(0.5f, [&] { notes.push_back("beat"); });
  Timer::After(0, [&] {
    // A timer started by a timer waits for the next frame even with no delay. The error thrown
    // after it is recorded and stops neither this new timer nor the others.
    Timer::After(0, [&] { notes.push_back("next"); });
    throw IOError("broken");
  });
  Timer::After(1.1f, [&] { Timer::Stop(beat); });
  engine.Step(1, 0.25f);
  EXPECT_EQ(TakeNotes(), Notes{});
  engine.Step(9, 0.25f);
  // At 0.5 seconds the older beat runs before "next", and at 1.0 it beats again. The stop comes in
  // the frame at 1.25, before the beat due at 1.5.
  EXPECT_EQ(TakeNotes(), (Notes{"beat", "next", "beat"}));
  EXPECT_EQ(engine.TakeFailures().size(), 1u);
  EXPECT_THROW(Timer::After(1, nullptr), ArgumentNullError);  // a script's function with a wrong name
}

}  // namespace
}  // namespace QuarnCore::Engine::Ui
