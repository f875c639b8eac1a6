/*
 * Operates two developer screens as a user would and checks what they leave in the scene or the
 * cache. The panel is worked through clicks on its drawn buttons, the update screen through its
 * public fields and a package published on the test server.
 */
#include "engine/assets/texture.h"
#include "engine/canvas/canvas.h"
#include "engine/immediate_gui/gui.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "resources/developer/asset_mgr_panel.h"
#include "resources/developer/forced_update.h"
#include "resources/hotupdate/update_world.h"

namespace AssetMgr::HotUpdate {
namespace {

using TestScreensTest = UpdateWorld;

TEST_F(TestScreensTest, ThePanelLoadsAndReleasesByItsButtons) {
  world.Install({{"battle/effect/effect 12.prefab", R"(<object name="Fire" position="1,2,3"/>)"},
                 {"resourcedata/pavui/_public_icon/_public_icon_atlas0.png",
                  std::string(Engine::AsText(*Engine::Texture(2, 2).ToPng()))}});
  world.Restart();
  world.Start();
  const auto panel = Engine::SceneObject::Create("Panel")->Add<AssetMgrTest>();
  panel->_rawImage1 = Engine::SceneObject::Create("Image")->Add<Engine::CanvasImage>();
  const auto click = [&](const char* button) {
    // The step before the click lets the panel draw, so that the button can be found; the six
    // after it give the loading time to end.
    world.Step();
    Engine::InputQueue::Click(Required(Engine::Gui::Find(button)).ClickPoint());
    world.Step(6);
  };
  click("LoadEffAsync 12");
  // The prefab is stored at 1,2,3, so a zero position shows that the panel resets the copy it
  // makes.
  EXPECT_EQ(Engine::SceneObject::Find("Fire(Clone)")->GetTransform()->LocalPosition(), Engine::Vector3());
  click("LoadEff 3");
  EXPECT_EQ(world.TakeFailures().back(), "LoadEff error index=3");
  click("LoadTexture1");
  EXPECT_TRUE(Engine::Alive(panel->_rawImage1->Picture));
  click("UnloadTextureMask");
  EXPECT_FALSE(Engine::Alive(panel->_rawImage1->Picture));
}

TEST_F(TestScreensTest, TheUpdateScreenRunsItsTestPackage) {
  const AssetData package = Publish("test_hot_update/ab_all.zip", {{"ab/a", "1"}});
  const auto screen = Engine::SceneObject::Create("Screen")->Add<HotUpdateTest>();
  // Address, hash and size are filled in before the first step runs the screen.
  screen->serverAddress = server.Url();
  screen->packageMD5 = package.md5Hash;
  screen->packageSize = package.size;
  ASSERT_TRUE(world.StepUntil([&] { return !world.Lines.empty() && world.Lines.back().Message == "强更测试结束"; }));
  EXPECT_EQ(Cache().at("a"), "1");
}

}  // namespace
}  // namespace AssetMgr::HotUpdate
