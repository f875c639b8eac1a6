/*
 * Checks which loaded copies reach their callback when an owner is destroyed, and how window masks
 * are found and given up.
 */
#include <gtest/gtest.h>

#include "client/scenes/asset_mgr_ex.h"
#include "client/scripting/util.h"
#include "client/ui/window_assets.h"
#include "support/client/shell_world.h"

namespace QuarnCore::Client {
namespace {

TEST(ClientAssets, LoadedCopiesNeedTheirOwnerAndWindowsTheirMasks) {
  using AssetMgr::AssetMgrEx;
  Support::ShellWorld world;
  world.Launch({{"unit.prefab", "<object name='unit' active='false'/>"}});
  const auto owner = Util::NewVorn(nullptr, "owner"), gone = Util::NewVorn(owner, "gone");
  std::string loaded;
  const auto note = [&](const AssetMgrEx::Place& copy, auto...) {
    loaded += copy->Name() + (copy->Parent() ? "+ " : " ");
  };
  AssetMgrEx::LoadHero("unit", note, gone, owner->GetTransform());
  AssetMgrEx::LoadScene("unit", note, owner, owner->GetTransform());
  AssetMgrEx::LoadItem("unit", 0, 0, 0, note, owner);
  // The owner goes before the first step of the world, so LoadHero's copy is not handed over,
  // while the two loads of the living owner are. The "+" marks a copy that was given a parent.
  Engine::DestroyNow(gone);
  world.StepUntil([&] { return !loaded.empty(); });
  EXPECT_EQ(loaded, "unit(Clone)+ unit ");
  EXPECT_TRUE(AssetMgrEx::LoadPrefabOldPath(AssetMgr::AssetMgr::instance(), "/unit.assetbundles", 1));

  AssetMgr::PavoUIMask masks;
  for (const char* name : {"bag", "loading"}) masks.OnOpenUI(name);
  // The mask opened for "bag" is also found under its resource name. Once closed, asking for "bag"
  // is reported as a failure, and asking for "loading" is not.
  EXPECT_GE(masks.GetUIMask("bag_res"), 10);
  for (const char* name : {"bag", "loading"}) masks.OnCloseUI(name);
  EXPECT_EQ(masks.GetUIMask("bag") + masks.GetUIMask("loading"), 2);
  EXPECT_EQ(world.TakeFailures(), std::vector<std::string>{"can't find mask uiName=bag"});
}

}  // namespace
}  // namespace QuarnCore::Client
