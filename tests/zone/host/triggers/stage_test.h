#pragma once

#include "support/trigger/scripts.h"
#include "support/zone_host/zone_test.h"
#include "zone/data/scene/scene_events.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/triggers/trigger_collections.h"
#include "zone/host/triggers/zone_event_trigger_adapter.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {

using namespace Scripts;

// A small scene for scripts. Ann (force 1) stands in the region "Camp" beside the item "Gem", Bob (force 2) five away;
// both do nothing by themselves. Further off lie the way point "Post", the decoration "Wall" and the area "Field".
class StageTest : public ZoneTest {
 protected:
  static constexpr int32_t kPlayer = 1, kPuppet = 2, kMonster = 3, kBuff = 5, kAura = 6, kGem = 7, kSpell = 8,
                           kSkill = 10;
  static constexpr Vector3 kInCamp{10, 10, 0}, kOutside{13, 14, 0}, kInField{36, 36, 0};

  StageTest();
  void TearDown() override;

  InstanceUnit& Named(const char* name);
  InstanceUnit& Ann() { return Named("Ann"); }
  InstanceUnit& Bob() { return Named("Bob"); }
  static Any UnitNamed(const char* name) { return Node("UnitValue.Editor", {{"EditorName", name}}); }
  static Any FlagNamed(const std::string& kind, const char* name) {
    return Node("FlagValue.Editor" + kind, {{"EditorName", name}});
  }
  static Any Camp() { return FlagNamed("Region", "Camp"); }
  static Any Field() { return FlagNamed("Area", "Field"); }
  static Any Gem() { return Node("ItemValue.NamedItem", {{"Name", "Gem"}}); }
  static Any GemTemplate() { return Node("ItemTemplateValue.Template", {{"ItemTemplateID", kGem}}); }
  static Any At(const Vector3& pos) { return Node("PositionValue.VALUE", {{"X", pos.X}, {"Y", pos.Y}, {"Z", pos.Z}}); }
  static Any Nowhere() { return Node("PositionValue.PositionOfUnit"); }

  // A group of its own, of the scene or of a unit, until the test ends.
  Ref<EventTriggerCollection> BindEvents(const std::vector<Script>& scripts, InstanceUnit* unit = nullptr);
  // One firing of an event with these actions, about the unit (Ann without one). An error is passed on.
  void Do(std::vector<Any> actions, InstanceUnit* about = nullptr);
  // An action that notes a value: an object by its name, a template by its id.
  Any Say(const Any& value);
  std::string Eval(const Any& value, InstanceUnit* about = nullptr);
  // The notes since the last call, separated by blanks.
  std::string Taken();

  std::vector<std::string> notes;

 private:
  std::vector<Ref<EventTriggerCollection>> groups_;
};

}  // namespace QuarnCore::Game3D::Host::ZoneEditor
