/*
 * Drives the asset manager from packed source files to loaded objects. The fixture installs a
 * small source tree as bundles, and each test starts the world, asks for assets by path under a
 * mask and lets the loaders run. Results are checked from three sides: what callbacks told, which
 * loaders the LoaderPool singleton still lists, and which failures were logged. Sources are packed
 * before Start, and Settle has to run before leftover loaders are judged. TakeFailures drains the
 * log, so each check covers only what came since the last one.
 */
#include "resources/assets/asset_mgr.h"

#include <gtest/gtest.h>

#include "engine/assets/sound_clip.h"
#include "engine/assets/texture.h"
#include "engine/bundles/bundle.h"
#include "engine/bundles/bundle_packer.h"
#include "engine/scene/scene_object.h"
#include "io/files/cfiles.h"
#include "reflection/type.h"
#include "resources/assets/asset_locator.h"
#include "resources/assets/asset_util.h"
#include "resources/assets/loaders/ab_loader.h"
#include "resources/assets/loaders/asset_loader.h"
#include "resources/assets/loaders/loader_pool.h"
#include "resources/expectations.h"
#include "support/resources/asset_world.h"

namespace AssetMgr {
namespace {

using Lines = std::vector<std::string>;

struct AssetManagerTest : testing::Test {
  // Each test begins with one filler file; a test that needs more or other sources installs again
  // before it starts the world.
  void SetUp() override { Install(1); }
  // The hero names ui/icon.png as its picture, which makes battle.ab depend on ui.ab. The tests
  // that count bundles or disturb dependencies rely on this link.
  void Install(int fillers) {
    Support::FileTree sources = {
        {"ui/a.txt", "A"},
        {"ui/b.txt", "B"},
        {"ui/Icon.png", std::string(Engine::AsText(*Engine::Texture(3, 3).ToPng()))},
        {"battle/hero.prefab",
         R"(<object name="Hero"><component class="ShapeRenderer" Picture="@ui/icon.png"/></object>)"},
        {"lua/main.lua", "main script"},
        {"lua/view/bag.lua", "bag script"},
        {"lua/HotUpdate/Ctrl.lua", "update script"},
    };
    // Fillers share the folder many and therefore the single bundle many.ab. Install(104) gives
    // many/0.txt to many/103.txt.
    for (int i = 0; i < fillers; ++i) sources[Filler(i)] = "filler";
    world.Install(sources);
  }
  static std::string Filler(int i) { return "many/" + std::to_string(i) + ".txt"; }
  // An empty name gives the package folder with a trailing slash, which is how the tests copy or
  // read the whole package.
  std::string Packaged(const std::string& name) const { return world.Folder + "/streaming/ab/" + name; }

  // Notes "path=object" or "path failed: text" in `told`.
  void Ask(const std::string& path, uint16_t mask = 1, uint8_t prior = 0,
           const Type& type = TypeOf<Engine::TextFile>()) {
    // A success without an object is noted as "path=none", so it can be told from a failure, which
    // carries an error text.
    world.Assets().LoadAssetAsync(
        path, type, mask, prior, {},
        [this](auto& subPath, auto&, auto& asset) { told.push_back(subPath + "=" + (asset ? asset->Name() : "none")); },
        [this](auto& subPath, auto&, auto& error) { told.push_back(subPath + " failed: " + error); });
  }
  void Settle() {
    // ASSERT_TRUE leaves only this helper when the pool does not become idle; the calling test
    // goes on with its next line.
    ASSERT_TRUE(world.StepUntil([] { return LoaderPool::instance()->isIdle(); }));
    world.Step(2);
  }
  // Takes up the 100 places of the loading list, so that whatever is asked next has to wait. It
  // needs at least 100 installed fillers and holds them under mask 1 without callbacks.
  void FillTheLoadingList() {
    for (int i = 0; i < 100; ++i) world.Assets().LoadAssetAsync(Filler(i), TypeOf<Engine::TextFile>(), 1, {}, {});
  }
  // Keeps the pool's own order, in which waiting loaders come before running ones. With priority
  // an entry reads like "lua/main.lua:9".
  static Lines Listed(bool withPriority = false) {
    Lines paths;
    LoaderPool::instance()->ForeachAllLoader([&](Loader::BaseLoader& loader) {
      const Loader::LoaderData& data = loader.loaderData;
      paths.push_back(data.subPath + (withPriority ? ":" + std::to_string(data.prior) : ""));
    });
    return paths;
  }

  // Declared before the world, so it is destroyed after it, and a callback that runs while the
  // world goes down still finds a valid list.
  Lines told;
  Support::AssetWorld world;
};

TEST_F(AssetManagerTest, LoadsFromPlainScrambledAndRawFiles) {
  world.Start();
  EXPECT_FALSE(AssetUtil::IsAB(*IO::CFiles::ReadAllBytes(Packaged("lua/_top.ab"))));
  EXPECT_EQ(world.LoadText("UI/A.txt"), "A");
  EXPECT_EQ(world.LoadText("lua/Main.lua"), "main script");
  EXPECT_EQ(world.LoadText("lua/HotUpdate/Ctrl.lua"), "update script");
  // The script is asked first but told last: its bundle lua/view.ab is not open yet, while ui.ab
  // already is, and ui/a.txt itself is loaded and answers inside Ask.
  Ask("lua/view/bag.lua");
  Ask("ui/icon.png", 1, 0, TypeOf<Engine::Texture>());
  Ask("ui/a.txt");
  EXPECT_EQ(told, Lines{"ui/a.txt=a"}) << "what is loaded is told inside the request";
  Settle();
  EXPECT_EQ(told, (Lines{"ui/a.txt=a", "ui/icon.png=icon", "lua/view/bag.lua=bag"}));
  EXPECT_EQ(world.TakeFailures(), Lines{}) << "one bundle serves assets of two classes";

  EXPECT_TRUE(world.Assets().ContainsPrefab("battle/Hero.PREFAB") && world.Assets().ContainsAsset("ui.ab"));
  EXPECT_FALSE(world.Assets().ContainsSound("ui/a"));
  EXPECT_EQ(world.TakeFailures(), Lines{});
  EXPECT_EQ(world.LoadText("lua/hotupdate/ctrl.lua"), "none") << "these paths keep their case";
}

// Two masks hold the hero, so unloading the first leaves it alive, while the raw script, held by
// the first alone, goes. Unloading NONE releases nothing: lua/main.lua stays until it is unloaded
// by its path.
TEST_F(AssetManagerTest, KeepsAssetsAndTheirBundlesWhileAMaskHoldsThem) {
  world.Start();
  const uint16_t first = LoaderMaskUtil::GetMask(), second = LoaderMaskUtil::GetMask();
  const auto hero = world.Assets().LoadPrefab("battle/hero", first);
  EXPECT_EQ(world.Assets().LoadPrefab("battle/hero.prefab", second), hero);
  world.LoadText("lua/main.lua", LoaderMaskUtil::NONE);
  const auto raw = world.Assets().LoadAsset("lua/HotUpdate/Ctrl.lua", TypeOf<Engine::TextFile>(), first);
  world.Assets().UnLoad(first);
  world.Assets().UnLoad(LoaderMaskUtil::NONE);
  Settle();
  // The dependency ui.ab is listed before the hero's own bundle battle.ab. Both stay because the
  // hero is still held.
  EXPECT_EQ(Listed(), (Lines{"battle/hero.prefab", "ui.ab", "battle.ab", "lua/main.lua", "lua/_top.ab"}));
  EXPECT_TRUE(Engine::Alive(hero) && !Engine::Alive(raw));

  world.Assets().UnLoad(second);
  world.Assets().UnLoad("LUA/main.lua");
  Settle();
  EXPECT_EQ(Listed(), Lines{});
  EXPECT_FALSE(Engine::Alive(hero));
  // Every loader taken from the free pool has been handed back; a number above zero would be a
  // leak.
  EXPECT_EQ(LoaderPool::instance()->FreeLoaders().countActive(), 0);
  EXPECT_EQ(world.TakeFailures(), Lines{});

  world.Assets().UnLoad(LoaderMaskUtil::FONT);
  world.Assets().UnLoad(second);
  // Freed masks are handed out again, the last freed first, and only then a new one: 11, 10, 12.
  // The repeated unload of the second mask must not file 11 twice, and the constant FONT must not
  // become a free mask.
  for (const int expected : {11, 10, 12}) EXPECT_EQ(LoaderMaskUtil::GetMask(), expected);
}

TEST_F(AssetManagerTest, ABundleGoesWithItsAssetThoughAnotherOwnerWentWhileItLoaded) {
  world.Start();
  const uint16_t owner = LoaderMaskUtil::GetMask(), other = LoaderMaskUtil::GetMask();
  Ask("battle/hero.prefab", owner, 0, TypeOf<Engine::SceneObject>());
  // This mask owns nothing, yet its unload passes over loaders that are still running. If that
  // upset their ownership, a bundle would stay listed after the real owner is gone.
  world.Assets().UnLoad(other);
  Settle();
  world.Assets().UnLoad(owner);
  Settle();
  EXPECT_EQ(Listed(), Lines{});
}

TEST_F(AssetManagerTest, AnAssetThatNobodyHoldsIsFreedWhileItsBundleStays) {
  world.Start();
  const auto icon = [&] { return world.Assets().LoadAsset("ui/icon.png", TypeOf<Engine::Texture>(), 2); };
  const auto unload = [&] {
    world.Assets().UnLoad(2);
    Settle();
  };
  // Mask 1 keeps ui.ab open throughout, so only the icon under mask 2 comes and goes.
  world.LoadText("ui/a.txt", 1);
  // A weak reference does not count as a holder, so the icon can be freed. The strong one further
  // down keeps the object alive through the unload, and the next load has to return that same
  // object, not a second copy.
  const WeakRef<Engine::EngineObject> first = icon();
  unload();
  EXPECT_TRUE(first.expired());

  const Ref<Engine::EngineObject> held = icon();
  unload();
  EXPECT_TRUE(Engine::Alive(held));
  EXPECT_EQ(icon(), held);
  EXPECT_EQ(Listed(), (Lines{"ui/a.txt", "ui.ab", "ui/icon.png"}));
}

TEST_F(AssetManagerTest, AnAssetMayBeUnloadedInItsOwnCallback) {
  world.Start();
  // The generic parameters let one lambda serve as both success and failure callback. It unloads
  // the very loader that is calling it, which therefore has to remain usable until the call
  // returns.
  const auto unload = [&](const std::string& subPath, auto&, auto&) {
    told.push_back(subPath);
    world.Assets().UnLoad(subPath);
  };
  // One path that fails, one from a bundle and one raw file, so that the unload happens within
  // each kind of loading.
  for (const char* path : {"unknown.txt", "ui/a.txt", "lua/HotUpdate/Ctrl.lua"}) {
    world.Assets().LoadAssetAsync(path, TypeOf<Engine::TextFile>(), 1, unload, unload);
  }
  Settle();
  EXPECT_EQ(told.size(), 3u);
  EXPECT_EQ(Listed(), Lines{});
  EXPECT_EQ(LoaderPool::instance()->FreeLoaders().countActive(), 0);
}

TEST_F(AssetManagerTest, AssetsThatTakeAllPlacesGetTheirBundles) {
  Support::FileTree sources;
  const auto file = [](int i) { return "folder" + std::to_string(i) + "/file.txt"; };  // each has its own bundle
  for (int i = 0; i < 200; ++i) sources[file(i)] = "content";
  world.Install(sources);
  world.Start();
  // There are twice as many assets as places, and each waits for a bundle that needs a place too.
  // If waiting assets kept all places, no bundle could start and the test would not settle.
  for (int i = 0; i < 200; ++i) Ask(file(i), 1, 255);  // whose bundles come last
  Settle();
  EXPECT_EQ(told.size(), 200u);

  // A later and more urgent asset stands before a bundle that the others need.
  world.Assets().UnLoad(1);
  Settle();
  // Files 0 to 98 ask with priority 0, files 99 and 100 with 3. After one step file 101 follows
  // with 9 and overtakes them.
  for (int i = 0; i < 101; ++i) Ask(file(i), 1, i < 99 ? 0 : 3);
  world.Step();
  Ask(file(101), 1, 9);
  Settle();
  // The list is not cleared between the rounds: 200 from the first and 102 from the second, files
  // 0 to 101.
  EXPECT_EQ(told.size(), 302u);
}

TEST_F(AssetManagerTest, AWaitingLoaderMergesMovesForwardAndStartsOnce) {
  Install(104);
  world.Start();
  FillTheLoadingList();
  Ask("ui/a.txt", 1, 5);
  Ask("ui/b.txt", 1, 5);
  Ask("lua/main.lua", 1, 5);
  // A repeated request joins the waiting loader, which keeps the higher priority: ui/a.txt stays
  // at 5 despite the 1, and lua/main.lua rises from 5 to 9 and moves to the front. Equal
  // priorities keep the order of asking, so a comes before b.
  Ask("ui/a.txt", 2, 1);
  Ask("lua/main.lua", 2, 9);
  Lines waiting = Listed(true);
  waiting.resize(3);
  EXPECT_EQ(waiting, (Lines{"lua/main.lua:9", "ui/a.txt:5", "ui/b.txt:5"}));

  // The synchronous load takes the waiting loader out of its turn, and the earlier request is told
  // within this call.
  EXPECT_EQ(world.LoadText("ui/b.txt"), "B");
  EXPECT_EQ(told, Lines{"ui/b.txt=b"});
  EXPECT_EQ(LinesWith(Listed(), "ui/b.txt"), 1u) << "it has left the waiting list";
  world.Assets().UnLoad(Filler(99));
  Ask(Filler(103));
  // Its caller is told of a failure instead of being left waiting. The unloaded many/99.txt had no
  // callback and so adds no line.
  world.Assets().UnLoad(Filler(103));
  Ask(Filler(102));
  Settle();
  // Merged requests keep their own callbacks, so lua/main.lua and ui/a.txt are told twice each.
  // Sorting takes the order of completion out of the comparison.
  std::sort(told.begin(), told.end());
  EXPECT_EQ(told, (Lines{"lua/main.lua=main", "lua/main.lua=main", "many/102.txt=102",
                         "many/103.txt failed: Unloaded before it was loaded : many/103.txt", "ui/a.txt=a",
                         "ui/a.txt=a", "ui/b.txt=b"}));
  EXPECT_EQ(world.TakeFailures(), Lines{});
}

TEST_F(AssetManagerTest, ASynchronousLoadEndsARunningOneOfTheAssetOrItsBundle) {
  world.Install({{"lua/main.lua", "main script"},
                 {"lua/other.lua", "other script"},
                 {"lua/HotUpdate/Ctrl.lua", "update script"},
                 {"ui/a.txt", "A"},
                 {"ui/b.txt", "B"},
                 {"battle/hero.prefab",
                  R"(<object name="Hero"><component class="ShapeRenderer" Picture="@ui/b.txt"/></object>)"}});
  world.Start();
  Ask("battle/hero.prefab", 1, 254, TypeOf<Engine::SceneObject>());
  // The request for the dependency is made inside the call, so it is listed before any step has
  // run. It has priority 0 although the hero asked with 254.
  EXPECT_EQ(Listed(true), (Lines{"battle/hero.prefab:254", "ui.ab:0"}));
  Ask("lua/main.lua");
  Ask("lua/HotUpdate/Ctrl.lua");
  Ask("ui/a.txt");
  // Only the bundle is shared with the pending lua/main.lua, so this ends the running load of the
  // bundle but not that of the other asset.
  EXPECT_EQ(world.LoadText("lua/other.lua"), "other script");
  EXPECT_EQ(world.LoadText("lua/main.lua"), "main script");
  EXPECT_EQ(world.LoadText("lua/HotUpdate/Ctrl.lua"), "update script");
  EXPECT_EQ(world.LoadText("ui/b.txt"), "B");
  EXPECT_NE(world.Assets().LoadPrefab("battle/hero", 1), nullptr);
  // Told by now are the three requests whose own asset was loaded synchronously. For ui/a.txt only
  // the bundle was forced open, so it follows in Settle as the fourth. The raw file's object has
  // an empty name, hence nothing after the equals sign.
  EXPECT_EQ(told, (Lines{"lua/main.lua=main", "lua/HotUpdate/Ctrl.lua=", "battle/hero.prefab=Hero"}));
  Settle();
  EXPECT_EQ(told.size(), 4u) << "each is told once";
  world.Assets().UnLoad(1);
  Settle();
  EXPECT_EQ(Listed(), Lines{});
  EXPECT_EQ(world.TakeFailures(), Lines{});
}

TEST_F(AssetManagerTest, TellsEachFailureOnceAndDoesNotRetryWhileAMaskHoldsIt) {
  // Five requests fail in different ways or give no object: a path not in the manifest, a bundle
  // file that is gone, a text asked as a texture, a file that is no bundle, and a raw script asked
  // as a sound.
  IO::CFiles::Move(Packaged("lua/view.ab"), Packaged("aside"));
  world.Put("streaming/ab/many.ab", "no bundle");
  world.Start();
  Ask("unknown.txt");
  Ask("lua/view/bag.lua", 10);
  Ask("ui/a.txt", 1, 0, TypeOf<Engine::Texture>());
  Ask(Filler(0));
  Ask("lua/HotUpdate/Ctrl.lua", 1, 0, TypeOf<Engine::SoundClip>());
  Settle();
  ASSERT_EQ(told.size(), 5u);
  for (const char* expected :
       {"unknown.txt failed: Asset is missing from the manifest: unknown.txt", "ui/a.txt=none",
        "Ctrl.lua failed: ", "bag.lua failed: LoadMainABFail errorMsg=HollenWebRequest.Get fullPath=",
        "0.txt failed: LoadMainABSucc error"}) {
    EXPECT_EQ(LinesWith(told, expected), 1u) << expected;
  }

  // The bundle is back, yet the load still gives nothing, because mask 10 holds the failed loader.
  // Only after that mask is unloaded does a new request try the file again.
  IO::CFiles::Move(Packaged("aside"), Packaged("lua/view.ab"));
  EXPECT_EQ(world.LoadText("lua/view/bag.lua", 10), "none");
  world.Assets().UnLoad(10);
  Settle();
  EXPECT_EQ(world.LoadText("lua/view/bag.lua"), "bag script");
}

TEST_F(AssetManagerTest, ACallbackThatFailsLeavesNobodyElseWaiting) {
  world.Put("streaming/ab/ui.ab", "no bundle");
  world.Start();
  // The first of three requests that depend on the same broken bundle throws in its failure
  // callback. The one merged with it and the one for ui/b.txt still have to be told.
  world.Assets().LoadAssetAsync("ui/a.txt", TypeOf<Engine::TextFile>(), 1, nullptr,
                                [](auto&...) { throw Exception("a script fails"); });
  Ask("ui/a.txt");
  Ask("ui/b.txt");
  Settle();
  EXPECT_EQ(LinesWith(told, "ui/a.txt failed"), 1u);
  EXPECT_EQ(LinesWith(told, "ui/b.txt failed"), 1u);
  EXPECT_EQ(LinesWith(world.TakeFailures(), "a script fails"), 1u);

  // The synchronous load below completes this request and so runs its throwing callback. The
  // exception goes to the log and does not reach the caller of LoadText.
  world.Assets().LoadAssetAsync(
      "lua/main.lua", TypeOf<Engine::TextFile>(), 1, [](auto&...) { throw Exception("a script fails"); }, nullptr);
  EXPECT_EQ(world.LoadText("lua/main.lua"), "main script") << "nor does it fail who loads the same here and now";
  EXPECT_EQ(LinesWith(world.TakeFailures(), "a script fails"), 1u);
}

// The request for a dependency also starts what waits behind it, which may fail at once.
TEST_F(AssetManagerTest, AStrangersFailingCallbackLosesNoDependency) {
  Install(100);
  // Replaces the packed dependency index so that battle.ab names two bundles. An exception that
  // escaped while the first is requested would lose the second, and the hero would not arrive.
  IO::CFiles::WriteAllBytes(Packaged("ab_art.ab"), *Engine::PackRootBundle({{"battle.ab", {}, {"ui.ab", "lua/_top.ab"}},
                                                                            {"many.ab", {}, {}}}));
  world.Start();
  FillTheLoadingList();
  Ask("battle/hero.prefab", 1, 0, TypeOf<Engine::SceneObject>());
  world.Assets().LoadAssetAsync("unknown.txt", TypeOf<Engine::TextFile>(), 1, nullptr,
                                [](auto&...) { throw Exception("a script fails"); });
  Settle();
  EXPECT_EQ(told, Lines{"battle/hero.prefab=Hero"});
  EXPECT_EQ(LinesWith(world.TakeFailures(), "a script fails"), 1u);
}

TEST_F(AssetManagerTest, ADamagedAssetFailsItsSynchronousLoadForGood) {
  // One prefab names a component class that does not exist, and one picture holds bytes that are
  // no image, so both fail after their bundle has opened.
  world.Install({{"battle/bad.prefab", R"(<object name="Bad"><component class="NoSuchClass"/></object>)"},
                 {"battle/bad.png", "no picture"}});
  world.Start();
  EXPECT_EQ(world.Assets().LoadPrefab("battle/bad", 1), nullptr);
  EXPECT_EQ(world.Assets().LoadAsset("battle/bad.png", TypeOf<Engine::Texture>(), 1), nullptr);
  world.TakeFailures();
  // Mask 1 still holds the failed loader, so the new request is told of the failure without
  // another attempt, which would log again.
  Ask("battle/bad.png", 1, 0, TypeOf<Engine::Texture>());
  Settle();
  EXPECT_EQ(LinesWith(told, "battle/bad.png failed"), 1u);
  EXPECT_EQ(world.TakeFailures(), Lines{});
}

TEST_F(AssetManagerTest, AFailedDependencyDoesNotFailTheAsset) {
  world.Install({{"lua/a.lua", "script"}, {"battle/a.txt", "A"}});
  // Gives battle.ab a dependency that its sources do not have, and the file of that dependency is
  // then deleted. The asset loads all the same, and only the log names the missing bundle.
  IO::CFiles::WriteAllBytes(Packaged("ab_art.ab"), *Engine::PackRootBundle({{"battle.ab", {}, {"lua/_top.ab"}}}));
  IO::CFiles::Delete(Packaged("lua/_top.ab"));
  world.Start();
  Ask("battle/a.txt");
  Settle();
  EXPECT_EQ(told, Lines{"battle/a.txt=a"});
  EXPECT_EQ(LinesWith(world.TakeFailures(), "LoadDependenciesOneFail subPath=lua/_top.ab"), 1u);
}

TEST_F(AssetManagerTest, ABundleThatIsUnloadedByItsPathLeavesNobodyWaiting) {
  world.Start();
  Ask("ui/a.txt");
  // Takes the bundle away while ui/a.txt waits for it; the asset has to fail rather than wait for
  // good.
  world.Assets().UnLoad("ui.ab");
  Settle();
  EXPECT_EQ(LinesWith(told, "ui/a.txt failed: LoadMainABFail"), 1u);

  // The failed asset still owns the bundle's loader, which so serves no other bundle.
  EXPECT_EQ(world.LoadText(Filler(0), 2), "filler");
  world.TakeFailures();
  world.Assets().UnLoad(2);
  Settle();
  // Had the filler's bundle been given the loader that ui/a.txt still owns, mask 1 would keep it
  // listed here.
  EXPECT_EQ(LinesWith(Listed(), "many"), 0u);
  world.Assets().UnLoad(1);
  Settle();
  EXPECT_EQ(Listed(), Lines{});
  EXPECT_EQ(world.TakeFailures(), Lines{});
}

TEST_F(AssetManagerTest, ABundleThatIsUnloadedUnderItsAssetIsOpenedAnewForTheNextOwner) {
  world.Start();
  const auto asset = world.Assets().LoadAsset("ui/a.txt", TypeOf<Engine::TextFile>(), 1);
  world.Assets().UnLoad("ui.ab");
  Settle();
  // Unloading the bundle destroys the object even though the test and mask 1 still refer to it.
  EXPECT_FALSE(Engine::Alive(asset));
  EXPECT_EQ(world.LoadText(Filler(0), 2), "filler");
  world.Assets().UnLoad(2);
  Settle();
  EXPECT_EQ(LinesWith(Listed(), "many"), 0u) << "the asset holds only its own bundle";

  EXPECT_EQ(world.LoadText("ui/a.txt", 2), "A");
  // The first owner's claim dates from the bundle that was unloaded. Releasing it must not close
  // the one opened since for mask 2.
  world.Assets().UnLoad(1);
  Settle();
  EXPECT_EQ(world.LoadText("ui/a.txt", 2), "A");
  world.Assets().UnLoad(2);
  Settle();
  EXPECT_EQ(Listed(), Lines{});
  EXPECT_EQ(LoaderPool::instance()->FreeLoaders().countActive(), 0);
  EXPECT_EQ(world.TakeFailures(), Lines{});
}

TEST_F(AssetManagerTest, ABundleIsLocalWhenItIsListedAndAFailedReloadChangesNothing) {
  // Packs two releases in turn and saves both trees. The first is put back as the package, and the
  // second is written to the local folder once the client runs.
  const Support::FileTree first = Support::ReadTree(Packaged(""));
  world.Install({{"ui/a.txt", "new A"}, {"lua/main.lua", "new script"}});
  const Support::FileTree second = Support::ReadTree(Packaged(""));
  Support::WriteTree(Packaged(""), first);
  world.Start();
  const auto old = world.Assets().LoadAsset("ui/a.txt", TypeOf<Engine::TextFile>(), 1);
  Support::WriteTree(AssetConfig::localRootPath(), second);

  world.Assets().MarkResourcesUpdated();
  Ask("ui/b.txt");
  // The reload is refused while ui/b.txt is still loading; after Settle it gets as far as checking
  // the files.
  EXPECT_THROW(world.Assets().ReloadAfterHotUpdate(), InvalidOperationError);
  Settle();
  EXPECT_THROW(world.Assets().ReloadAfterHotUpdate(), IOError) << "an index without a file list";
  EXPECT_EQ(world.LoadText("ui/a.txt"), "A");

  // Only what this list names counts as local. So ui/a.txt changes to the new release, while
  // lua/main.lua comes from the package although a newer bundle lies in the local folder.
  LocalFileList::Change(AssetConfig::localFileListPath(), {"ui.ab", "version.json"}, {}, [] {});
  const std::string version = AssetConfig::localVersionPath();
  IO::CFiles::Move(version, version + ".away");
  EXPECT_THROW(world.Assets().ReloadAfterHotUpdate(), IOError) << "files of two releases";
  IO::CFiles::Move(version + ".away", version);
  world.Assets().ReloadAfterHotUpdate();
  EXPECT_EQ(world.LoadText("ui/a.txt"), "new A");
  EXPECT_EQ(world.LoadText("lua/main.lua"), "main script");
  EXPECT_TRUE(Engine::Alive(old) && !world.Assets().resourcesUpdated());
}

TEST_F(AssetManagerTest, StartsFromThePackageWhenTheCacheIsBroken) {
  for (const char* broken : {"ab.ab", "manifest.bin"}) {
    // Removes the cache of the previous round, so that each start meets exactly one broken file.
    IO::CFiles::Delete(world.Folder + "/persistent/1.2.3");
    world.Put(std::string("persistent/1.2.3/dev/ab/") + broken, "half");
    world.Restart();
    world.Start();
    ASSERT_TRUE(world.Assets().initComplete()) << broken;
    EXPECT_NE(world.TakeFailures(), Lines{});
    EXPECT_EQ(world.LoadText("ui/a.txt"), "A");
  }
}

TEST_F(AssetManagerTest, InDevelopmentTheClientsOwnAssetsAreRawFiles) {
  // With Start(false) below, bundles are expected in ResourceData and scripts in ClientScript. The
  // edited script has to win over the one in the copied bundle.
  IO::CFiles::DirectoryCopy(Packaged(""), world.Folder + "/streaming/ResourceData");
  world.Put("streaming/ClientScript/main.lua", "edited");
  world.Put("streaming/ResourceData/pavui/a.png", Engine::AsText(*Engine::Texture(5, 5).ToPng()));
  // An empty file is enough, as only its presence is asked for.
  world.Put("streaming/ResourceData/audio/a.ogg", "");
  world.Start(false);
  EXPECT_EQ(world.LoadText("lua/main.lua"), "edited");
  EXPECT_EQ(world.LoadText("ui/a.txt"), "A");
  EXPECT_EQ(As<Engine::Texture>(world.Assets().LoadAsset("pavui/a.png", TypeOf<Engine::Texture>(), 1))->Width(), 5);
  EXPECT_TRUE(world.Assets().ContainsSound("audio/A"));
}

TEST_F(AssetManagerTest, PoolsFileNothingTwiceAndSingletonsRefuseASecond) {
  world.Start();
  BaseLoaderPool loaders;
  const auto loader = loaders.Get<Loader::ABLoader>();
  loaders.Release(loader);
  loaders.Release(loader);
  AssetMgr::CallbackDataPool& records = *world.Assets().loadAssetCallbackDataPool();
  const auto record = records.Get();
  records.Release(record);
  records.Release(record);
  // One loader and one record: the second release of each is logged and not filed, otherwise two
  // later callers could get the same object.
  EXPECT_EQ(loaders.countInactive() + records.countInactive(), 2);
  EXPECT_EQ(LinesWith(world.TakeFailures(), "already released to pool"), 2u);

  const Ref<LoaderPool> live = LoaderPool::instance();
  // Both the arrival of a second pool and its immediate destruction must leave the registered
  // instance as it was.
  Engine::DestroyNow(Engine::SceneObject::Create("second")->Add<LoaderPool>());
  EXPECT_EQ(LinesWith(world.TakeFailures(), "LoaderPool must be singleton"), 1u);
  EXPECT_EQ(LoaderPool::instance(), live);
}

}  // namespace
}  // namespace AssetMgr
