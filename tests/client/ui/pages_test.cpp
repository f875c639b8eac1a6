/*
 * Opens, hides and closes pages through both the Lua functions and the C++ manager, with packages
 * loaded from real bundles. Lua views note each call they receive, and the tests compare these
 * notes with the expected order, then look at the current page, the pictures on the screen and the
 * textures in memory. Hiding and closing are told apart throughout: a hidden page has had OnExit
 * and keeps its package, a closed one also gets OnDestroy. Pages with a pool go through the same
 * steps with several instances.
 */
#include <gtest/gtest.h>

#include "client/ui/pavo_root.h"
#include "client/ui/pavo_ui_manager.h"
#include "engine/input/input.h"
#include "engine/pictures/capture.h"
#include "engine/ui/root.h"
#include "engine/view/screen.h"
#include "support/client/screen_world.h"
#include "support/engine/flat_texture.h"

namespace QuarnCore::Client {
namespace {

using Engine::Ui::Package;
using Texts = std::vector<std::string>;

// Packages in real bundles: the pages "bag", "hero", "shop" and "tip", of which the first shows pictures of "bag_res"
// and "_public_icon". `view(name, extra)` makes a Lua view that notes each of its calls.
class Pages : public testing::Test {
 protected:
  Pages() {
    const auto texture = Engine::TwoColorTexture(16, 16, Engine::Color::White, Engine::Color::Black);
    Support::FileTree files;
    // Every package gets an atlas of its own, so the number of loaded textures tells whose
    // pictures are in memory.
    const auto add = [&](const std::string& name, const std::string& items) {
      files["pavui/" + name + "/" + name + "_fui.bytes"] = "<package name='" + name + "'>" + items + "</package>";
      files["pavui/" + name + "/" + name + "_atlas.png"] = Engine::AsText(*texture->ToPng());
    };
    add("bag", R"(<needs package="bag_res"/><needs package="_public_icon"/><group name="Main">
      <image src="ui://bag_res/art"/><image src="ui://_public_icon/art"/><button name="go" at="0,300" size="99,99"/></group>)");
    // This package and "bag" need each other. The ring is there to show that both can still be
    // unloaded.
    add("bag_res", "<needs package='bag'/><picture name='art' texture='atlas.png'/>");
    add("_public_icon", "<needs package='shared'/><picture name='art' texture='atlas.png'/>");
    for (const char* name : {"shared", "_public_component", "_public_ui_sprite"}) add(name, "");
    for (const char* name : {"hero", "shop", "tip"})
      add(name, "<group name='Main'><shape name='s' size='9,9'/></group>");
    add("money", "<group name='topMoney'/>");
    add("stall", R"(<button name="Row" size="99,99"/><group name="Main"><use component="ui://stall/Row" name="go"/>
      <list name="list" at="0,300" size="99,99" item="ui://stall/Row"/></group>)");
    world.Install(files);
    world.Start();

    // The extra table is looked up at each call, so a test can exchange or remove a step later by
    // changing that table. Arguments are noted only when the first is a string, which keeps
    // objects out of the notes.
    world.Run(R"(pages = GameFramework.Lua2Kwend
    function view(name, extra)
      local self = {}
      for _, step in ipairs{"OnInit", "OnEnter", "OnExit", "OnExitAll", "OnDestroy"} do
        self[step] = function(first, ...)
          if step == "OnInit" then self.ui = first end
          if type(first) == "string" then note(name .. "." .. step, first, ...) else note(name .. "." .. step) end
          if extra and extra[step] then extra[step](self.ui) end
        end
      end
      _G[name .. "View"] = self
    end
    function open(name, ...) return pages.OpenFUI(name, "Main", PavoUIType.WINDOWS, ...) end
    view("bag") view("hero") view("shop") view("tip"))");
  }

  static PavoUIManager& UI() { return PavoUIManager::Instance(); }
  static std::string Current() { return UI().GetCurrentUI() ? UI().GetCurrentUI()->pavoPackage() : "none"; }
  // A texture of 16 by 16 pixels with four bytes each takes 1024 bytes, so the quotient is a
  // number of textures.
  static int64_t LoadedTextures() { return Engine::Asset::LoadedBytes(TypeOf<Engine::Texture>()) / (16 * 16 * 4); }
  std::string Notes(std::string_view script) {
    world.Run(script);
    return world.TakeNotes();
  }

  Support::ScreenWorld world;
};

TEST_F(Pages, OpenStackHideAndCloseUntilOnlyThePublicPackagesAreLeft) {
  const int64_t before = LoadedTextures();
  UI().LoadPublicPkgRes();
  EXPECT_EQ(Notes(R"(view("bag", {OnInit = function(ui)
      ui.inst:Find("go"):OnClick("+", function() pages.OpenFUI("hero", "Main", PavoUIType.TOP, "from", 7) end)
    end})
    open("bag"))"),
            "bag.OnInit; bag.OnEnter");
  Engine::InputQueue::Click(UI().FindUI("bag")->inst->Find("go")->ClickPoint());
  world.Step(3);
  EXPECT_EQ(world.TakeNotes(), "hero.OnInit; hero.OnEnter from 7");
  EXPECT_EQ(UI().FindUI("hero")->inst->Parent()->Name, "TopRoot");
  EXPECT_EQ(UI().FindUI("bag")->inst->Parent(), PavoRoot::Instance()->NormalRoot);
  // Two pictures of "bag" and the shape of "hero". Only the atlases of "bag_res" and
  // "_public_icon" are drawn from, hence two textures more than before.
  EXPECT_EQ(Engine::Capture::ListScreen().size(), 3u);
  EXPECT_EQ(LoadedTextures() - before, 2);

  EXPECT_EQ(Notes("pages.CloseFUI()"), "hero.OnExit");
  EXPECT_EQ(Current(), "bag");
  // The first call hides "bag". The second finds no current page, tells no view and returns false.
  EXPECT_EQ(Notes("pages.CloseFUI() note(pages.CloseFUI())"), "bag.OnExit; false");
  world.Step(3);
  EXPECT_TRUE(Package::Find("bag_res") && Package::Find("hero"));  // hidden pages keep theirs

  // The page is hidden already, so closing it by name brings OnDestroy without a second OnExit.
  EXPECT_EQ(Notes("pages.CloseFUI('bag')"), "bag.OnDestroy");
  UI().CloseAllPages(true);
  // Nobody keeps this object, so its package has to go as well. The steps give the unloading time
  // to happen.
  UI().LoadGObject("shop");
  world.Step(3);
  for (const char* gone : {"bag", "bag_res", "hero", "shop"}) EXPECT_FALSE(Package::Find(gone)) << gone;
  // "shared" stays because "_public_icon" needs it, and the one texture left is the atlas of that
  // public package.
  for (const char* kept : {"_public_icon", "_public_component", "shared"}) EXPECT_TRUE(Package::Find(kept)) << kept;
  EXPECT_EQ(LoadedTextures() - before, 1);

  world.Run("open('bag')");
  EXPECT_EQ(Engine::Capture::ListScreen().size(), 2u);
  EXPECT_EQ(world.TakeFailures(), Texts{});
}

TEST_F(Pages, AModeActsOnlyWhenThePageIsCreated) {
  world.Run(R"(view("hero", {OnInit = function(ui) ui.pavoUIMode = PavoUIMode.HideOtherAndNeedBack end}) open("bag"))");
  world.TakeNotes();
  // The mode takes effect at this first opening: "bag" exits before "hero" enters, and nothing is
  // left to go back to when "hero" is hidden.
  EXPECT_EQ(Notes("open('hero')"), "hero.OnInit; bag.OnExitAll; hero.OnEnter");
  EXPECT_EQ(Notes("open('shop') pages.CloseFUI()"), "shop.OnInit; shop.OnEnter; shop.OnExit");
  EXPECT_EQ(Current(), "hero");
  EXPECT_EQ(Notes("pages.CloseFUI()"), "hero.OnExit");
  EXPECT_EQ(Current(), "none");

  // "hero" still exists, so OnInit is not called and "bag" stays open beneath it. Going back
  // therefore leads to "bag" this time.
  EXPECT_EQ(Notes("open('bag') open('hero') note(pages.CloseFUI())"), "bag.OnEnter; hero.OnEnter; hero.OnExit; true");
  EXPECT_EQ(Current(), "bag");
}

TEST_F(Pages, HidingAPageByNameUncoversTheOneBelowIt) {
  world.Run("open('bag') open('hero') open('shop')");
  world.TakeNotes();
  UI().HidePage("hero");
  // Hiding a page below the top leaves the current one alone. When "shop" goes next, "hero" is
  // passed over, since it is hidden already, and "tip" was not opened at all.
  EXPECT_EQ(Current(), "shop");
  UI().HidePage("shop");
  UI().HidePage("tip");
  EXPECT_EQ(world.TakeNotes(), "hero.OnExit; shop.OnExit");
  EXPECT_EQ(Current(), "bag");
}

TEST_F(Pages, HidingClimbsToTheRootParentAndEndsInARing) {
  world.Run(
      "a, b, c = open('bag'), open('hero'), open('shop') c:SetRootParent(b) b:SetRootParent(a) a:SetRootParent(b)");
  world.TakeNotes();
  // From "shop" the way leads by "hero" to "bag", whose parent is "hero" again. The climb stops
  // where the ring closes, and "bag" is hidden. The next two calls climb to "hero" and then stay
  // at "shop", as what lies above is already hidden.
  EXPECT_EQ(Notes("pages.CloseFUI()"), "bag.OnExit");
  EXPECT_EQ(Notes("pages.CloseFUI() pages.CloseFUI()"), "hero.OnExit; shop.OnExit");
  // With AutoCloseParent off the page hides itself, although its parent is open.
  EXPECT_EQ(Notes("a, c = open('bag'), open('shop') c:SetRootParent(a) c.AutoCloseParent = false pages.CloseFUI()"),
            "bag.OnEnter; shop.OnEnter; shop.OnExit");

  world.Run(R"(c = open('shop') c.AutoCloseParent = true c:SetRootParent(a)
    tipView.OnInit = function(ui) ui.pavoUIMode = PavoUIMode.HideOtherAndNeedBack end
    open('tip') pages.CloseFUI() open('bag') open('shop'))");
  world.TakeNotes();
  EXPECT_EQ(Notes("pages.CloseFUI()"), "shop.OnExit") << "nobody has opened it from the other this time";
}

TEST_F(Pages, APageInsideAClosedOneIsNotCurrent) {
  world.Run("open('hero') bag = open('bag') bag.inst:Add(pages.CreateFUI('tip', 'Main').inst)");
  // "tip" lies inside "bag" and was entered last. Hiding "bag" takes "tip" off the screen without
  // a call of its own, so the search for the current page must also look at what encloses it.
  EXPECT_EQ(Current(), "tip");
  UI().HidePage("bag");
  EXPECT_EQ(Current(), "hero");
  world.Run("open('bag')");
  UI().ClosePage("bag");
  EXPECT_EQ(Current(), "hero");
}

TEST_F(Pages, AFullPageKeepsThoseThatItIsMadeOf) {
  world.Run(R"(view("bag", {OnInit = function(ui)
      ui.pavoUIMode = PavoUIMode.HideOtherOnly
      ui.inst:Add(pages.CreateFUI("tip", "Main").inst)
    end})
    open("hero"))");
  world.TakeNotes();
  // "tip" is entered during the OnInit of "bag" and lies within it, so it is spared when the
  // others are sent away. "bag" enters after it and becomes the current page.
  EXPECT_EQ(Notes("open('bag')"), "bag.OnInit; tip.OnInit; tip.OnEnter; hero.OnExitAll; bag.OnEnter");
  EXPECT_EQ(Current(), "bag");
}

TEST_F(Pages, APageGoesWithItsComponentAndCanBeOpenedAgain) {
  const std::string embed = "bag = open('bag') tip = pages.CreateFUI('tip', 'Main') bag.inst:Add(tip.inst) ";
  const std::string opened = "bag.OnInit; bag.OnEnter; tip.OnInit; tip.OnEnter";
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(Notes(embed), opened);
    EXPECT_EQ(Current(), "tip");
    // The inner page exits and is destroyed before the outer one is. The second round shows that
    // neither leaves anything behind that would hinder a new opening.
    EXPECT_EQ(Notes("pages.CloseFUI('bag')"), "bag.OnExit; tip.OnExit; tip.OnDestroy; bag.OnDestroy");
  }
  world.Run(embed + "view('tip', {OnExit = function() open('bag') end})");
  world.TakeNotes();
  // The view of "tip" opens "bag" again in the middle of its closing. "bag" then stays, without
  // OnDestroy, and only "tip" is destroyed.
  EXPECT_EQ(Notes("pages.CloseFUI('bag')"), "bag.OnExit; tip.OnExit; bag.OnEnter; tip.OnDestroy");
  world.Run("view('tip') pages.CloseFUI('bag')");

  // Here the component is disposed directly, past the manager. "tip" stops being current at once,
  // but its OnExit and OnDestroy come only with the next opening, before it is made anew.
  world.Run("row = open('hero').inst tip = open('tip') row:Add(tip.inst) row:Dispose()");
  EXPECT_EQ(Current(), "none");
  world.TakeNotes();
  EXPECT_EQ(Notes("open('tip')"), "tip.OnExit; tip.OnDestroy; tip.OnInit; tip.OnEnter");
  EXPECT_EQ(Current(), "tip");

  // The view's own window stays inside, where a late answer looks for it.
  world.Run(R"(page = open("shop") page.Window = Ui.Group() page.Window.Name = "w" page.inst:Add(page.Window))");
  world.TakeNotes();
  EXPECT_EQ(Notes("pages.CloseFUI('shop') note(page.inst:Find('w').IsDisposed)"), "shop.OnExit; shop.OnDestroy; true");
  EXPECT_EQ(world.TakeFailures(), Texts{});
}

// Its view shows one more instance each time it is opened.
class PooledPages : public Pages {
 protected:
  // Each OnEnter takes an instance from the pool, pushes it on the stack and puts it into the
  // page's layer, so three openings show three. The notes of the setup are taken out, so that
  // tests begin without any.
  PooledPages() {
    world.Run(R"(pooled = {
      OnInit = function(ui) ui.needPool = true end,
      OnEnter = function(ui)
        ui.inst = ui.pool:Take(ui.pavoURL)
        ui.inst.Visible = true
        ui.stack:Push(ui.inst)
        PavoRoot.Instance:SetRoot(ui.inst, ui.pavoUIType)
      end}
      view("tip", pooled) tip = open("tip") open("tip") open("tip"))");
    world.TakeNotes();
  }

  static size_t Seen() { return Engine::Capture::ListScreen().size(); }
};

TEST_F(PooledPages, ShowSeveralInstancesWhichAreLeftOneByOne) {
  EXPECT_EQ(Seen(), 3u);
  // The keys run from 0, and each digit is the key plus one if indexing by that key gives the same
  // instance: 1, 2, 3. Index 0 is the top of the stack, an unknown name gives nil, and an index
  // past the end raises an error.
  EXPECT_EQ(Notes(R"(local places = 0
    for place, instance in pairs(tip.stack) do places = places * 10 + place + (tip.stack[place] == instance and 1 or 0) end
    note(#tip.stack, places, tip.stack[0] == tip.stack:Peek(), tip.stack.none, (pcall(function() return tip.stack[3] end))))"),
            "3 123 true nil false");
  // Going back moves one instance from the stack to the pool, and the page stays current while
  // others are left.
  EXPECT_EQ(Notes("pages.CloseFUI() note(tip.stack.Count, tip.pool.Count)"), "tip.OnExit; 2 1");
  EXPECT_EQ(Current(), "tip");
  EXPECT_EQ(Notes("pages.CloseFUI() pages.CloseFUI()"), "tip.OnExit; tip.OnExit");
  EXPECT_EQ(Current(), "none");

  // Two wait in the pool by now, and the one that was left last is not the one that the view takes.
  EXPECT_EQ(Notes("open('tip')"), "tip.OnEnter");
  EXPECT_EQ(Seen(), 1u);
  // OnExitAll empties the stack of both instances. The OnExit after it is not passed on to the
  // view, as the notes show.
  EXPECT_EQ(
      Notes("open('tip') tip:OnExitAll() tip:OnExit() note(tip:HasGInStack(), tip.pavoUIState == PavoUIState.HIDE)"),
      "tip.OnEnter; tip.OnExitAll; false true");
  EXPECT_EQ(Seen(), 0u);
}

TEST_F(PooledPages, AnInstanceKeepsWhatItsOpeningSubscribedWhileOthersOpen) {
  world.Run(R"(local first = tip.inst
    first:OnClick("+", function() note("at once") end)
    open("tip")
    first:OnClick("+", function() note("with an answer") end)
    pages.CloseFUI())");
  world.TakeNotes();
  // The pointer's y runs upwards while layouts count from the top, so this point is five units
  // below the upper edge, on the first instance. Its second handler was added while another
  // instance was open and must survive the closing of that one.
  Engine::InputQueue::Click({5, Engine::Screen::Size().Y - 5});
  world.Step();
  EXPECT_EQ(world.TakeNotes(), "at once; with an answer");
}

TEST_F(PooledPages, CloseWithEachInstance) {
  // OnExit comes once for each of the three instances, OnDestroy once for the page.
  EXPECT_EQ(Notes("pages.CloseFUI('tip')"), "tip.OnExit; tip.OnExit; tip.OnExit; tip.OnDestroy");
  EXPECT_EQ(Seen(), 0u);

  world.Run(R"(function pop() pages.OpenFUI("tip", "Main", PavoUIType.POP) end
    pooled.OnExit = function() if again then again = false pop() end end
    view("tip", pooled) pop() pop() pop() again = true)");
  world.TakeNotes();
  Engine::Ui::Root::Current()->ClosePopups();
  // The view opens a new instance as the first one exits. Only the popups that were there at the
  // press may go, so two more exits follow and the new one stays.
  EXPECT_EQ(world.TakeNotes(), "tip.OnExit; tip.OnEnter; tip.OnExit; tip.OnExit");
  EXPECT_EQ(Seen(), 1u);  // the one that the view has opened as it exited
  EXPECT_EQ(Notes("pages.CloseFUI()"), "tip.OnExit");
  EXPECT_EQ(Seen(), 0u);

  world.Run("pooled.OnExit = function() pages.CloseFUI('tip') end pop() pop() pop()");
  world.TakeNotes();
  // Each exit asks for the page to be closed again, from within the closing. The instances must
  // still leave one by one, with a single OnDestroy at the end.
  EXPECT_EQ(Notes("pages.CloseFUI()"), "tip.OnExit; tip.OnExit; tip.OnExit; tip.OnDestroy");
}

TEST_F(PooledPages, OpenThemselvesInTheirOwnCalls) {
  // OnInit puts the original function back before it opens the page, so the nested openings do not
  // open further ones. Two of them and the outer one make three entries for one OnInit.
  world.Run(R"(pages.CloseFUI("tip")
    local init = pooled.OnInit
    pooled.OnInit = function(ui) pooled.OnInit = init init(ui) open("tip") open("tip") end
    view("tip", pooled))");
  world.TakeNotes();
  EXPECT_EQ(Notes("open('tip')"), "tip.OnInit; tip.OnEnter; tip.OnEnter; tip.OnEnter");
  EXPECT_EQ(Seen(), 3u);

  // Two instances are left first, so the next exit is that of the last one. Its handler removes
  // itself, then opens and closes the page, and the outer call must cope with a page that is gone
  // when the handler returns.
  world.Run(R"(pages.CloseFUI() pages.CloseFUI()
    pooled.OnExit = function() pooled.OnExit = nil open("tip") pages.CloseFUI("tip") end
    view("tip", pooled))");
  world.TakeNotes();
  EXPECT_EQ(Notes("pages.CloseFUI()"), "tip.OnExit; tip.OnEnter; tip.OnExit; tip.OnDestroy");
  EXPECT_EQ(Seen(), 0u);
}

TEST_F(PooledPages, GoWithTheirComponentAndCanBeOpenedAgain) {
  world.Run("pages.CloseAllFUI() tip = open('tip') open('bag').inst:Add(tip.inst)");
  world.TakeNotes();
  EXPECT_EQ(Notes("pages.CloseFUI('bag')"), "bag.OnExit; tip.OnExit; tip.OnDestroy; bag.OnDestroy");

  world.Run("tip = open('tip') pages.CloseFUI() tip.pool:Clear()");
  world.TakeNotes();
  // Clearing the pool has disposed the hidden instance. The next opening notices that, ends the
  // old page with OnDestroy and makes a new one.
  EXPECT_EQ(Notes("open('tip')"), "tip.OnDestroy; tip.OnInit; tip.OnEnter");
  EXPECT_EQ(Current(), "tip");
}

TEST_F(Pages, APopupStandsBesideItsTargetAndExitsAtAPressOutside) {
  world.Run(
      R"(tip = pages.OpenFUI("tip", "Main", PavoUIType.POP) tip.inst:SetSize(100, 100) pages.OpenFUI("tip", "Main", PavoUIType.POP))");
  const auto popup = UI().FindUI("tip")->inst;
  EXPECT_EQ(popup->Position, Engine::Vector2(490, 910));
  world.Run(
      R"(pages.OpenFUI("tip", "Main", PavoUIType.POP, {targetGobj = open("bag").inst:Find("go")}, {targetGobj = 5}))");
  // The button starts at 300 and is 99 high, so the popup stands right below it at 399. The second
  // table, whose target is a number, does not change that.
  EXPECT_EQ(popup->Position, Engine::Vector2(0, 399));
  world.TakeNotes();
  Engine::InputQueue::Click({900, 900});
  world.Step();
  EXPECT_EQ(world.TakeNotes(), "tip.OnExit");
  EXPECT_FALSE(UI().FindUI("tip"));
}

TEST_F(Pages, ViewsMayFailBeReplacedAndCloseThemselves) {
  EXPECT_EQ(Notes(R"(view("bag", {OnInit = function() error("broken") end}) open("bag")
    bagView = {OnExit = function() note("new view") end}
    pages.CloseFUI()
    view("hero", {OnExit = function() pages.CloseFUI("hero") end}) open("hero") pages.CloseFUI("hero"))"),
            "bag.OnInit; bag.OnEnter; new view; hero.OnInit; hero.OnEnter; hero.OnExit; hero.OnDestroy");
  EXPECT_EQ(world.TakeFailures().size(), 2u);  // the script's error, and the failed call

  // The failed creation must leave no page behind under that name, which the last check makes sure
  // of.
  EXPECT_THROW(UI().CreateFUI("none", "Main", PavoUIType::HUD), NullReferenceError);
  EXPECT_NE(world.WholeLog().find("LoadPackage error realPath=pavui/none/none_fui.bytes"), std::string::npos);
  EXPECT_FALSE(UI().GetUI("none"));
}

TEST_F(Pages, ATapIsToldOnceAndByWhatTheLastOpeningSubscribed) {
  world.Run(R"(function buy(button, item) button:OnClick("+", function() note("buys", item) end) end
    stallView = {OnInit = function(ui)
      window, page, list = ui, ui.inst, ui.inst:Find("list")
      page:Find("go"):OnClick("+", function() note("tap") end)
    end})");
  // Each row gives what OnEnter does, how far below the upper edge to tap, and what must be told.
  // The distances hit the button at 0, the list at 300 and the extra window at 600, each 99 high.
  // What OnInit subscribed stays, and of three openings only the last one's handler is left.
  const std::tuple<const char*, float, const char*> kHabits[] = {
      {"buy(page:Find('go'), item)", 50, "tap; buys 3"},
      {"Ui.Timer.After(0, function() buy(page:Find('go'), item) end)", 50, "tap; buys 3"},
      {"list.ItemRenderer = function(_, row) buy(row, item) end list.ItemCount = 1", 350, "buys 3"},
      {R"(if not window.Window then
            window.Window = Ui.Factory.Make("ui://stall/Row")
            window.Window:MoveTo(0, 600)
            Ui.Root.Current:Add(window.Window)
          end
          buy(window.Window, item))",
       650, "buys 3"},
  };
  for (const auto& [habit, below, told] : kHabits) {
    // The page is opened again while still open, after being hidden, or after being destroyed. The
    // outcome has to be the same in all three cases.
    for (const std::string leaving : {"", "pages.CloseFUI()", "pages.CloseFUI('stall')"}) {
      SCOPED_TRACE(habit + (" after " + leaving));
      world.Run(std::string("function stallView.OnEnter(item) ") + habit + " end");
      for (const char* item : {"1", "2", "3"}) {
        world.Run(leaving + " open('stall', " + item + ")");
        // One habit subscribes from a timer, after OnEnter has returned, so frames have to pass
        // before the next opening for it to count for this one.
        world.Step(2);
      }
      Engine::InputQueue::Click({50, Engine::Screen::Size().Y - below});
      world.Step();
      EXPECT_EQ(world.TakeNotes(), told);
      world.Run("pages.CloseFUI('stall')");
    }
  }
  EXPECT_EQ(world.TakeFailures(), Texts{});
}

TEST_F(Pages, WhatIsSubscribedToAWindowInsideAnotherBelongsToItsOwnOpenings) {
  world.Run(R"(bagView = {
      OnInit = function(ui) page = ui.inst end,
      OnEnter = function(item) if item then page:Add(open("stall", item).inst) end end}
    stallView = {
      OnInit = function(ui) go = ui.inst:Find("go") go:OnClick("+", function() note("tap") end) end,
      OnEnter = function(item) go:OnClick("+", function() note("buys", item) end) end}
    open("bag", 1) open("bag", 2) open("bag")
    go:OnClick("+", function() note("guide") end))");
  Engine::InputQueue::Click({50, Engine::Screen::Size().Y - 50});
  world.Step();
  // The last opening of "bag" does not open "stall", so "buys 2" remains from the latest opening
  // of "stall" itself. The handler added from outside is told too.
  EXPECT_EQ(world.TakeNotes(), "tap; buys 2; guide");
}

TEST_F(Pages, ALateAnswerToAClosedWindowRunsToItsEndAndKeepsNothing) {
  // The view is removed because its table would hold the page in self.ui, and the weak reference
  // could then not expire.
  world.Run("bagView = nil open('bag')");
  const WeakRef<Engine::Ui::Group> closed = UI().GetUI("bag")->inst;
  EXPECT_EQ(Notes(R"(local page = pages.GetFUI("bag").inst
    local button = page:Find("go")
    pages.CloseFUI("bag")
    page:Add(Ui.Group())
    page:Add(button)
    button:OnClick("+", function() return page end)
    note("the rest", page.ChildCount))"),
            "the rest 3");
  // The script's local and the handler's closure both refer to the page. Adding to the closed page
  // changed nothing, with two pictures and the button still making three children, and after the
  // collection nothing may hold it.
  world.Run("collectgarbage()");
  EXPECT_TRUE(closed.expired());
}

TEST_F(Pages, ClosingTheDialogsSparesLowLayersAndTwoPageNames) {
  world.Run("open('bag') open('hero') pages.CloseAllFUI()");
  world.Run(R"(pages.OpenFUI("money", "topMoney", PavoUIType.HUD) pages.OpenFUI("bag", "Main", PavoUIType.LOW)
    pages.OpenFUI("hero", "Main", PavoUIType.HUD) pages.OpenFUI("tip", "Main", PavoUIType.None)
    pages.CloaeAllDLGUI())");
  Texts left;
  for (const auto& page : UI().GetAllUIs()) left.push_back(page->pavoPackage());
  // "bag" stays for its low layer. "money" and "hero" share a layer, yet only "hero" is closed, so
  // the exception goes by name.
  EXPECT_EQ(left, (Texts{"money", "bag"}));
}

TEST_F(Pages, RemovedResourcesComeBackAtTheNextEnter) {
  world.Run("bag = open('bag')");
  world.Step(2);
  const int64_t before = LoadedTextures();
  world.Run("bag:RemoveResource()");
  world.Step(2);
  EXPECT_EQ(Engine::Capture::ListScreen().size(), 1u);
  // One picture and its texture are gone while the page stays open. Entering it again loads them,
  // without closing it first.
  EXPECT_EQ(LoadedTextures(), before - 1);
  world.Run("open('bag')");
  world.Step(2);
  EXPECT_EQ(Engine::Capture::ListScreen().size(), 2u);
}

TEST_F(Pages, APendingCreationKeepsItsPackageThroughACollection) {
  Ref<Engine::Ui::Widget> made;
  // The widget arrives through the callback some frames later, and until then nothing in the test
  // holds the package. Once the widget is disposed, the package may be unloaded.
  UI().CreateGObject(
      "hero", "Main", [&](const auto& widget) { made = widget; }, true);
  world.Step(3);
  ASSERT_TRUE(made && Package::Find("hero"));
  made->Dispose();
  world.Step();
  EXPECT_FALSE(Package::Find("hero"));
}

}  // namespace
}  // namespace QuarnCore::Client
