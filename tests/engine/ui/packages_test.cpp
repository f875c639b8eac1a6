/*
 * Checks how packages turn descriptors into widgets and what keeps hold of their items. The
 * fixture counts the uses of each package and notes texture loads and drops, so the tests can
 * follow a use from the making of a widget, or from a pending request, to its end. The language
 * test shows texts and variants being chosen when a widget is made, and the pool tests follow
 * widgets from Give back to Take.
 */
#include "engine/ui/packages/language.h"
#include "engine/ui/packages/pool.h"
#include "engine/ui/toolkit_fixture.h"
#include "engine/ui/widgets/controls.h"
#include "engine/ui/widgets/labels.h"
#include "engine/ui/widgets/shapes.h"

namespace QuarnCore::Engine::Ui {
namespace {

using UiPackages = ToolkitTest;

constexpr char kArt[] = R"(<picture name="coin" texture="atlas.png" area="16,0,16,16"/>
                           <picture name="all" texture="atlas.png"/><font name="digits" family="mono"/>)";

TEST_F(UiPackages, EveryUseOfAnItemIsReportedAndEndsWithItsWidget) {
  AddPackage("art", kArt);
  const auto page = Show(R"(<needs package="art"/><button name="Ok"><image name="icon"/></button>
    <group name="Main">
      <use component="ui://p/Ok" name="ok" icon="ui://art/coin"/>
      <richLabel name="rich" font="ui://art/digits" text="a&lt;img src ='ui://art/all'/>&lt;img src='ui://art/no'/>"/>
    </group>)");
  EXPECT_EQ(Package::Find("p")->Needs(), Notes{"art"});
  // Two uses of p: the page and the button in it. Three of art: the coin, the font and the picture
  // in the text, while the unknown `no` counts for nothing.
  EXPECT_EQ(uses["p"], 2);
  EXPECT_EQ(uses["art"], 3);

  page->Find<RichLabel>("rich")->SetContent("plain");
  EXPECT_EQ(uses["art"], 2);
  const auto icon = page->Find<Image>("ok/icon");
  page->Dispose();
  // A disposed widget may still be given a source, but must not take a new use that nothing would
  // end.
  icon->SetSource("ui://art/coin");
  EXPECT_EQ(uses["p"], 0);
  EXPECT_EQ(uses["art"], 0);

  Factory::Make("art", "coin");  // dropped without being disposed
  EXPECT_EQ(uses["art"], 0);
}

TEST_F(UiPackages, TexturesComeAtFirstUseAndLeaveThroughTheHook) {
  const auto art = AddPackage("art", kArt);
  art->ReloadTextures();
  EXPECT_EQ(TakeNotes(), Notes{});
  const auto coin = Factory::Make("ui://art/coin"), all = Factory::Make("ui://art/all");
  EXPECT_EQ(TakeNotes(), Notes{"load art|atlas|.png"});
  EXPECT_EQ(coin->Size(), Vector2(16, 16));
  EXPECT_EQ(all->Size(), Vector2(32, 16));

  // Of these five steps only the first unload, the first reload and the removal do anything: a
  // second unload finds nothing to drop, and a removed package is not loaded again.
  art->UnloadTextures();
  art->UnloadTextures();
  art->ReloadTextures();
  Package::RemoveAll();
  art->ReloadTextures();
  EXPECT_EQ(TakeNotes(), (Notes{"drop art|atlas|.png", "load art|atlas|.png", "drop art|atlas|.png"}));
  EXPECT_FALSE(Package::FindItem("ui://art/coin"));
}

TEST_F(UiPackages, APendingCreationHoldsItsItem) {
  AddPackage("p", "<group name='Main'/>");
  Ref<Widget> made;
  int failed = 0;
  Factory::MakeLater("p", "Main", [&](const Ref<Widget>& widget) { made = widget; });
  Factory::MakeLater("p", "Missing", [&](const Ref<Widget>& widget) { failed += !widget; });
  EXPECT_FALSE(made);
  // The request holds the item from the moment it is made, and the finished widget takes that use
  // over, so the count is still 1 after the step.
  EXPECT_EQ(uses["p"], 1);
  engine.Step();
  EXPECT_EQ(made->Url(), "ui://p/Main");
  EXPECT_EQ(failed, 1);
  EXPECT_EQ(uses["p"], 1);
}

TEST_F(UiPackages, WrongDescriptorsAreRefused) {
  AddPackage("taken", "");
  for (const char* xml : {"", "<package", "<strings name='x'/>", "<package/>", "<package name='taken'/>",
                          "<package name='x'><picture name='a'/></package>",
                          "<package name='x'><group name='a'/><shape name='a'/></package>"}) {
    EXPECT_FALSE(Package::Add(xml, nullptr)) << xml;
    EXPECT_EQ(engine.TakeFailures().size(), 1u) << xml;
  }
}

TEST_F(UiPackages, WrongComponentsMakeNothingAndHoldNothing) {
  for (const char* inside :
       {"<dial/>", "<shape text='a'/>", "<shape color='#12'/>", "<shape at='1'/>", "<shape alpha='NaN'/>",
        "<list gap='20,20'/>", "<label><shape/></label>", "<use component='ui://p/Main'/>",
        "<list item='ui://p/Main' count='1'/>", "<list item='ui://p/Dot' count='1000000000'/>",
        "<list item='ui://p/Art' count='30000'/>", "<transition><step value='z'/></transition>"}) {
    // The good Dot ahead of the wrong part gives a half-made Main something to let go of, so a
    // count of 0 shows that it did.
    AddPackage("p", std::string("<shape name='Dot'/><picture name='Art' texture='a.png'/>") +
                        "<group name='Main'><use component='ui://p/Dot'/>" + inside + "</group>");
    EXPECT_FALSE(Factory::Make("p", "Main")) << inside;
    EXPECT_EQ(engine.TakeFailures().size(), 1u) << inside;
    EXPECT_EQ(uses["p"], 0) << inside;
    Package::RemoveAll();
  }
}

TEST_F(UiPackages, TheLanguageChoosesTextsAndBranches) {
  AddPackage("p", R"(<label name="Logo" text="plain"/><label name="Logo" branch="en" text="English"/>
                     <label name="Title" key="title" text="untranslated"/>)");
  const auto text = [](const char* item) { return As<Label>(Factory::Make("p", item))->Content(); };
  EXPECT_EQ(text("Logo"), "plain");
  EXPECT_EQ(text("Title"), "untranslated");
  // Asked a second time, the missing key must not warn again.
  EXPECT_EQ(text("Title"), "untranslated");
  EXPECT_EQ(engine.TakeLog(LogKind::Warning), std::vector<std::string>{"There is no text for 'title'"});
  Language::Current().Branch = "en";
  Language::Current().SetStrings("<strings><string key='title'>背包</string></strings>");
  EXPECT_EQ(text("Logo"), "English");
  EXPECT_EQ(text("Title"), "背包");
  // Each \xE9 is one byte in ISO-8859-1 but two in UTF-8, so the 99 letters grow to 198 bytes when
  // converted.
  Language::Current().SetStrings("<?xml version='1.0' encoding='iso-8859-1'?><strings><string key='title'>" +
                                 std::string(99, '\xE9') + "</string><string key='a'/><string key='b'/></strings>");
  EXPECT_TRUE(text("Title").starts_with("é"));
  EXPECT_THROW(Language::Current().SetStrings("<other/>"), FormatError);
}

TEST_F(UiPackages, APoolHandsEachWidgetOutOnce) {
  AddPackage("p", "<group name='A'/><group name='B'/>");
  Pool pool;
  int made = 0;
  pool.OnMade = [&](auto&) { ++made; };
  const auto first = pool.Take("ui://p/A");
  pool.Give(first);
  // Given twice, it must still be handed out once: the next request for A gets it and the one
  // after makes a new widget, which with B comes to three made.
  pool.Give(first);
  EXPECT_NE(pool.Take("ui://p/B"), first);
  EXPECT_EQ(pool.Take("ui://p/A"), first);
  EXPECT_NE(pool.Take("ui://p/A"), first);
  EXPECT_EQ(made, 3);
  pool.Give(first);
  pool.Clear();
  EXPECT_TRUE(first->IsDisposed());
}

TEST_F(UiPackages, APoolDisposesWhatIsOutdatedUnlessItIsShown) {
  AddPackage("p", "<group name='A'/>");
  Pool pool;
  const auto hidden = pool.Take("ui://p/A"), shown = pool.Take("ui://p/A");
  for (const auto& widget : {hidden, shown}) pool.Give(widget);
  // On screen though already given back, so the pool must leave it alone even when its package has
  // been replaced.
  Root::Current()->Add(shown);
  Package::Remove("p");
  AddPackage("p", "<group name='A'/>");
  EXPECT_FALSE(pool.Take("ui://p/A")->IsOutdated());
  EXPECT_TRUE(hidden->IsDisposed());
  EXPECT_FALSE(shown->IsDisposed());
}

}  // namespace
}  // namespace QuarnCore::Engine::Ui
