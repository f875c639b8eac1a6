/*
 * Packs small bundles in memory and checks that they load, unload and refuse damage as expected.
 * Named files go through PackBundle into bytes, and from there into a Bundle or, for damaged
 * input, straight into ReadBundleEntries. A root bundle carries the manifest that tells which
 * bundle depends on which. Loading objects and ending requests need a TestEngine, while the
 * manifest and the entry reader work without one.
 */
#include "engine/bundles/bundle.h"

#include <gtest/gtest.h>

#include "core/streams/memory_stream.h"
#include "engine/audio/sound_source.h"
#include "engine/bundles/bundle_packer.h"
#include "support/engine/probe.h"
#include "support/engine/silent_ogg.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

// The capital in the first name shows that AssetNames answers in lower case, and the second text
// that an entry may be empty.
Ref<ByteArray> TwoTexts() {
  return PackBundle({{"b/Second.lua", ToBytes("two")}, {"first.txt", ToBytes("")}});
}

TEST(BundleTest, APackedFolderLoadsThroughItsRootBundle) {
  TestEngine engine;
  engine.Put("source/Audio/hit.ogg", SilentOgg(0.5f));
  engine.Put("source/units/Hero.prefab", "<object><component class='SoundSource' Sound='@audio/hit.ogg'/></object>");
  const std::vector<BundlePlan> plans = PlanBundles(engine.Folder + "/source", "assets/");

  const auto root = Bundle::FromMemory(PackRootBundle(plans));
  const auto manifest = root->Manifest();
  root->Unload(false);
  ASSERT_EQ(manifest->AllBundles(), (Texts{"audio.ab", "units.ab"}));
  ASSERT_EQ(manifest->AllDependencies("units.ab"), Texts{"audio.ab"});

  // Loaded before the prefab's bundle, because the prefab's Sound refers to an asset in this one.
  Bundle::FromMemory(PackBundle(plans[0].Files));
  const auto hero =
      Bundle::FromMemory(PackBundle(plans[1].Files))->Load<SceneObject>("assets/units/Hero.prefab")->Copy();
  EXPECT_EQ(hero->Name(), "hero(Clone)");
  EXPECT_EQ(hero->Get<SoundSource>()->Sound->Seconds(), 0.5f);
}

TEST(BundleTest, DependenciesAreListedOnceAlsoInACircle) {
  // Each line holds a bundle and then its direct dependencies. From a, the walk meets d under both
  // b and c and returns to a through c; the answer names d once, ahead of b and c that need it,
  // and leaves out a.
  const BundleManifest manifest("a\tb\tc\nb\td\nc\td\ta\n");
  EXPECT_EQ(manifest.AllDependencies("a"), (Texts{"d", "b", "c"}));
  EXPECT_EQ(manifest.AllDependencies("unknown"), Texts{});
}

TEST(BundleTest, UnloadsWithOrWithoutItsAssets) {
  TestEngine engine;
  for (const bool withAssets : {false, true}) {
    IO::MemoryStream stream(TwoTexts());
    const auto bundle = Bundle::FromStream(stream);
    EXPECT_EQ(bundle->AssetNames(), (Texts{"b/second.lua", "first.txt"}));
    EXPECT_FALSE(bundle->Load<SceneObject>("first.txt"));
    const auto text = bundle->Load<TextFile>("B/second.lua");
    EXPECT_EQ(bundle->Load<TextFile>("b/second.lua"), text);
    // Still pending when the bundle is unloaded, so it ends without a result even if loaded assets
    // are kept.
    const auto late = bundle->LoadAsync("first.txt", TypeOf<TextFile>());
    bundle->Unload(withAssets);
    EXPECT_EQ(text->Content(), withAssets ? "" : "two");
    EXPECT_EQ(Alive(text), !withAssets);
    EXPECT_FALSE(late->Result());
  }
}

TEST(BundleTest, ARequestEndsInTheNextFrameOrWhenItsResultIsRead) {
  TestEngine engine;
  const auto read = Bundle::FromMemoryAsync(TwoTexts()), missing = Bundle::FromFileAsync(engine.Folder + "/none.ab");
  int ends = 0;
  read->WhenDone([&] { ++ends; });
  EXPECT_FALSE(read->IsDone());
  // Reading a result completes that request at once, while the other one stays open until the
  // frame.
  EXPECT_TRUE(read->Result<Bundle>() && read->IsDone() && !missing->IsDone());
  engine.Step();
  EXPECT_TRUE(missing->IsDone() && !missing->Result());
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(engine.TakeFailures().size(), 1u);
}

TEST(BundleTest, EveryCutAndEveryChangedByteIsRefused) {
  const Ref<ByteArray> whole = TwoTexts();
  for (int32_t at = 0; at < whole->Length(); ++at) {
    EXPECT_THROW(ReadBundleEntries(AsSpan(*whole).first(static_cast<size_t>(at))), FormatError) << at;
    for (const int bit : {1, 2, 128}) {
      ByteArray changed = *whole;
      changed[at] = static_cast<uint8_t>(changed[at] ^ bit);
      EXPECT_THROW(ReadBundleEntries(AsSpan(changed)), FormatError) << at;
    }
  }
}

}  // namespace
}  // namespace QuarnCore::Engine
