#include <gtest/gtest.h>

#include "client/events/event_manager.h"
#include "client/ui/relays/bus_relays.h"
#include "client/ui/relays/event_trigger_listener.h"
#include "client/ui/ui_util.h"
#include "engine/assets/object_template.h"
#include "engine/pictures/capture.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/packages/language.h"
#include "engine/view/screen.h"
#include "support/client/screen_world.h"
#include "support/engine/flat_texture.h"

namespace QuarnCore::Client {
namespace {

Ref<Engine::SceneObject> PlaceObject(const std::string& attributes, const std::string& inside) {
  return Engine::ReadObjectTemplate("<object name='it' " + attributes + ">" + inside + "</object>")->Copy();
}

TEST(UiRelays, AnEventClicksAnObjectThatFiresAnother) {
  Support::ScreenWorld world;
  const auto object = PlaceObject("active='false'", R"(<component class="EventFirer" onClick="clicked" onKey="key"/>
    <component class="EventFunction" eventName="go">
      <actions><item value="FireClick"/><item value="DestroySelfComponent"/></actions></component>)");
  std::string fired;
  const auto record = [&](const EventManager::ResponseData& event) {
    const std::vector<Any>& data = event.data;
    if (data.at(1) == Any(object)) fired += data[0].ToString() + (data.size() > 2 ? data[2].ToString() : "") + ";";
  };
  for (const char* name : {"clicked", "key", ""}) EventManager::Subscribe(name, record);
  EventManager::Fire("go");
  object->SetActive(true);
  EventManager::Fire("go");
  EventManager::Fire("go");
  object->Send("OnKey", Engine::Key::A);
  object->Send("OnHover", true);
  world.Step();
  EXPECT_EQ(fired, "clicked;keyA;");
  EXPECT_FALSE(object->Get<EventFunction>());
}

TEST(UiRelays, ScriptsHearOfThePointer) {
  Support::ScreenWorld world;
  const auto canvas = PlaceObject("", "<component class='Canvas'/><component class='CanvasImage'/>");
  world.Scripts().SetGlobal("listener", EventTriggerListener::Get(canvas->GetTransform()));
  world.Run(R"(listener:SetClickEvent(function(e) note("click", e.X) end)
    local function down() note("down") listener.onDown = nil end
    listener.onDown = down
    assert(listener.onDown == down and listener.onUp == nil)
    listener:SetUpdateEvent(function() note("frame") end))");
  Engine::InputQueue::Click({5, 5});
  Engine::InputQueue::Click({6, 5});
  world.Step();
  EXPECT_EQ(world.TakeNotes(), "down; click 5.0; click 6.0; frame");
}

TEST(UiRelays, AdaptersCoverTheScreenAndGo) {
  for (const auto& [height, match] : {std::pair(2340, 1.0f), {1920, 0.0f}, {1440, 0.0f}}) {
    Support::ScreenWorld world;
    Engine::Screen::Resize(1080, height);
    const auto canvas =
        PlaceObject("", R"(<component class="Canvas"/><component class="CanvasScaler" MatchHeight="0.5"/>
      <component class="CanvasScalerAdapter"/>
      <object name="art"><component class="CanvasImage"/><component class="ImageScaleAdapter"/></object>)");
    canvas->FirstInTree<Engine::CanvasImage>()->Picture = Engine::TwoColorTexture(9, 16, {}, {});
    world.Step();
    const Engine::RectangleF box = Engine::Capture::ListScreen().at(0).Box;
    EXPECT_EQ(canvas->Get<Engine::CanvasScaler>()->MatchHeight, match);
    EXPECT_NEAR(box.Height, std::max(height, 1920), 0.1);
    EXPECT_NEAR(box.Height / box.Width, 16.0 / 9, 0.001);
    EXPECT_NEAR(box.Center().X, 540, 0.1);
    EXPECT_EQ(canvas->Components().size(), 3u);
  }
}

TEST(UiRelays, TextMeshesGetTheDefaultFont) {
  Support::ScreenWorld world;
  world.Install({{"font/zh_CN.ttf", "font"}});
  world.Start();
  const auto root = PlaceObject("", "<object name='sign' active='false'><component class='TextMesh'/></object>");
  UIUtil::ReplaceTextMeshFont(root->GetTransform());
  EXPECT_EQ(world.TakeFailures().back(), "ReplaceTextMeshFont error LoadFont fail fontPath=font/.ttf");
  Engine::Ui::Language::Current().DefaultFont = "zh_CN";
  UIUtil::ReplaceTextMeshFont(root->GetTransform());
  EXPECT_TRUE(root->FirstInTree<Engine::TextMesh>()->Face);
}

}  // namespace
}  // namespace QuarnCore::Client
