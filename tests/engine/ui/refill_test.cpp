/*
 * Checks that a list can be filled again, even from inside its own renderer or a tap on a row, and
 * still show its data and answer each tap once. The fixture keeps the data, Fill passes its size
 * to the list, and the list calls Render for its rows; the handler a row gets notes the title and
 * fills the list again. The last test carries the idea over to a widget that a pool hands from one
 * use to the next.
 */
#include <algorithm>

#include "engine/ui/packages/pool.h"
#include "engine/ui/toolkit_fixture.h"
#include "engine/ui/transition.h"
#include "engine/ui/widgets/controls.h"
#include "engine/ui/widgets/list.h"
#include "engine/view/screen.h"

namespace QuarnCore::Engine::Ui {
namespace {

// A list of three rows' height, which shows the data of a script.
class RefilledList : public ToolkitTest {
 protected:
  enum Habit { SubscribesInEachRendering, SubscribesOnceForEachRow, SubscribesOutside };
  // The order counts: Do takes TapHigh and what follows it for taps, and the main test casts
  // numbers below kDeeds to these names.
  enum Deed { Refresh, AddFirst, DropFirst, Expire, Drag, TapHigh, TapLow };
  static constexpr int kHabits = 3, kDeeds = 7;

  RefilledList() {
    AddPackage("p", R"(<button name="Row" size="100,40"/>
      <group name="Main"><list name="list" size="100,120" item="ui://p/Row"/></group>)");
  }

  void Open(Habit chosen) {
    if (list) list->Parent()->Dispose();
    const auto page = As<Group>(Factory::Make("p", "Main"));
    Root::Current()->Add(page);
    list = page->Find<List>("list");
    habit = chosen;
    data = {1, 2, 3, 4, 5, 6};
    list->ItemRenderer = [this](int32_t index, const Ref<Widget>& row) { Render(index, row); };
    Fill();
  }

  void Fill() {
    list->SetItemCount(static_cast<int32_t>(data.size()));
    if (habit == SubscribesOutside) std::ranges::for_each(list->Children(), SubscribeOnce);
  }

  void Render(int32_t index, const Ref<Widget>& row) {
    // An expired entry is removed in the middle of rendering. The inner Fill renders the shorter
    // list, so this call must stop, its index being out of date. An `expired` of 0 matches
    // nothing, as the data holds 1 to 7.
    if (data.at(index) == expired) {
      data.erase(data.begin() + index);
      return Fill();
    }
    As<Button>(row)->SetTitle(std::to_string(data[index]));
    if (habit == SubscribesInEachRendering) Subscribe(row);
    if (habit == SubscribesOnceForEachRow) SubscribeOnce(row);
  }

  // As a shop does it, which shows what is left after each purchase.
  void Subscribe(const Ref<Widget>& row) {
    row->OnClick.Subscribe([this](const Ref<Widget>& hit) {
      notes.push_back(As<Button>(hit)->Title());
      Fill();
    });
  }

  void Do(Deed deed) {
    if (deed == Drag) return DragUp();
    if (deed >= TapHigh) return Tap(deed == TapHigh ? 5 : 115);
    if (deed == AddFirst) data.insert(data.begin(), 7);
    if (deed == DropFirst) data.erase(data.begin());
    expired = deed == Expire ? data[2] : 0;
    Fill();
  }

  void Tap(float below) {
    const auto row = As<Button>(Root::Current()->WidgetAt(At(below)));
    ASSERT_TRUE(row);
    const std::string seen = row->Title();
    Click(At(below));
    EXPECT_EQ(TakeNotes(), Notes{seen});
  }

  void DragUp() {
    // Six rows of 40 leave 240 - 120 = 120 to scroll, so two drags reach 50 and 100; with five
    // rows the room is 80 and the second stops there.
    const float wanted = std::min(list->ScrollRoom().Y, list->Scroll().Y + 50);
    InputQueue::Press(At(90));
    InputQueue::MoveTo(At(40));
    InputQueue::Release(At(40));
    engine.Step();
    EXPECT_EQ(list->Scroll().Y, wanted);
    EXPECT_EQ(TakeNotes(), Notes{});
  }

  void ExpectTheData() {
    std::vector<int> shown;
    for (const Ref<Widget>& row : list->Children()) shown.push_back(std::stoi(As<Button>(row)->Title()));
    EXPECT_EQ(shown, data);
  }

  static Vector2 At(float below) { return {50, Screen::Size().Y - below}; }

  const std::function<void(const Ref<Widget>&)> SubscribeOnce = [this](const Ref<Widget>& row) {
    // The name marks a row that has its handler, so a row the list uses again is not given a
    // second one.
    if (std::exchange(row->Name, "known") != "known") Subscribe(row);
  };
  Ref<List> list;
  std::vector<int> data;
  Habit habit = SubscribesInEachRendering;
  int expired = 0;
};

TEST_F(RefilledList, ShowsItsDataAndTellsATapOnce) {
  for (int choice = 0; choice < kHabits * kDeeds * kDeeds; ++choice) {
    // Choice 100 is habit 1, then 100 / 3 = 33 gives deeds 33 % 7 = 5 and 33 / 7 = 4: a high tap,
    // then a drag.
    const int first = choice / kHabits % kDeeds, second = choice / kHabits / kDeeds;
    SCOPED_TRACE(testing::Message() << "habit " << choice % kHabits << ", deeds " << first << " and " << second);
    Open(Habit(choice % kHabits));
    for (const int deed : {first, second}) {
      Do(Deed(deed));
      ExpectTheData();
    }
    Tap(60);
    ASSERT_FALSE(HasFailure());
  }
}

TEST_F(RefilledList, FollowsTheFingerThatDragsItAndLeavesTapsAloneWhenItFits) {
  Open(SubscribesOnceForEachRow);
  InputQueue::Press(At(100));
  InputQueue::MoveTo(At(80));
  engine.Step();
  // Emptied in mid-drag, the list loses the 20 already scrolled, and only the 30 from 80 to 50
  // count.
  list->SetItemCount(0);
  Fill();
  InputQueue::MoveTo(At(50));
  InputQueue::Release(At(50));
  engine.Step();
  EXPECT_EQ(list->Scroll().Y, 30);  // from the top on, where an empty list stands
  EXPECT_EQ(TakeNotes(), Notes{});

  data = {1, 2};
  Fill();
  InputQueue::Press(At(20));
  // Two rows need 80 of the 120, so there is nothing to scroll and a finger that slips by 12 still
  // taps.
  InputQueue::MoveTo(At(32));
  InputQueue::Release(At(32));
  engine.Step();
  EXPECT_EQ(TakeNotes(), Notes{"1"});
}

TEST_F(RefilledList, KeepsWhatOthersHaveSubscribedToItsRows) {
  Open(SubscribesInEachRendering);
  list->Children()[0]->OnClick.Subscribe([this](auto&) { notes.push_back("sound"); });
  // Rendering replaces the handler of the rendering before and leaves the one added from outside,
  // which therefore now comes first.
  Fill();
  Click(At(5));
  EXPECT_EQ(TakeNotes(), (Notes{"sound", "1"}));
}

TEST_F(RefilledList, AListInARowIsFilledByItsOwnRenderer) {
  AddPackage("q", R"(<list name="Row" size="100,40" item="ui://p/Row"/>)");
  Open(SubscribesInEachRendering);
  const auto renderer = list->ItemRenderer;
  list->SetItemCount(0);
  list->ItemUrl = "ui://q/Row";
  list->ItemRenderer = [&](int32_t, const Ref<Widget>& row) {
    const auto inner = As<List>(row);
    inner->ItemRenderer = renderer;
    inner->SetItemCount(1);
  };
  // The second round renders the inner list again, so a handler left over from the first would
  // show as a second note.
  for (int times = 0; times < 2; ++times) {
    list->SetItemCount(1);
    Tap(5);
  }
}

TEST_F(RefilledList, IsRenderedAnewOnlyWhenItsRendererChangesTheNumberOfItsItems) {
  const auto setCount = [this](int32_t) { list->SetItemCount(6); };
  const auto addOwn = [this](int32_t) { list->Add(New<Group>()); };
  const auto dropSecond = [this](int32_t index) {
    if (index == 1 && list->ItemCount() == 6) list->Children()[1]->Dispose();
  };
  // Disposing of the row at index 1 leaves five items, so the two calls made by then are followed
  // by five more, which makes 7.
  const std::pair<std::vector<std::function<void(int32_t)>>, int> kRenderers[] = {
      {{setCount}, 6}, {{addOwn}, 6}, {{addOwn, setCount}, 6}, {{dropSecond}, 7}};
  for (const auto& [deeds, expected] : kRenderers) {
    Open(SubscribesOutside);
    int calls = 0;
    list->ItemRenderer = [&](int32_t index, const Ref<Widget>&) {
      if (++calls > 100) return;
      for (const auto& deed : deeds) deed(index);
    };
    list->SetItemCount(6);
    EXPECT_EQ(calls, expected);
  }
}

using PooledWidgets = ToolkitTest;

TEST_F(PooledWidgets, AWidgetOutOfAPoolBelongsToItsPresentUse) {
  AddPackage("p", R"(<group name="Toast"><button name="ok" size="100,40"/><transition name="fade">
    <step value="alpha" from="1" to="0" seconds="1"/></transition></group>)");
  Pool pool;
  pool.OnMade = [&](const Ref<Widget>& made) { made->OnClick.Subscribe([&](auto&) { notes.push_back("made"); }); };
  std::vector<Subscription> watches;
  const auto use = [&](const std::string& name) {
    const auto toast = As<Group>(pool.Take("ui://p/Toast"));
    Root::Current()->Add(toast);
    toast->Find("ok")->OnClick.Subscribe([&, name](auto&) { notes.push_back(name); });
    watches.push_back(toast->OnClick.Listen([&, name](auto&) { notes.push_back("watch " + name); }));
    return toast;
  };
  const auto toast = use("first");
  toast->TransitionNamed("fade")->Play([&] { pool.Give(toast); });
  engine.Step(2, 0.4f);
  pool.Give(toast);
  toast->Find("ok")->OnClick.Subscribe([&](auto&) { notes.push_back("first's late answer"); });
  ASSERT_EQ(use("second"), toast);
  // These two seconds are more than the old fade had left; had it gone on, its end would have
  // given back a toast that is now in its second use.
  engine.Step(5, 0.4f);
  EXPECT_TRUE(toast->IsOnScreen());
  Click(toast->Find("ok")->ClickPoint());
  // The click goes from the button up to the toast. Handlers subscribed by the first use are gone,
  // the late one included, while the one from OnMade and those added with Listen remain.
  EXPECT_EQ(TakeNotes(), (Notes{"second", "made", "watch first", "watch second"}));
}

}  // namespace
}  // namespace QuarnCore::Engine::Ui
