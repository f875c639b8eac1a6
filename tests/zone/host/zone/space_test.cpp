/*
 * Checks what the zone knows about places: regions and areas that units enter and leave, a view
 * that looks in one direction, decorations that block the way, and the groups a unit moves
 * between. Flags are described first and then fetched by name from the zone. Where calls are to be
 * counted or their order matters, the listeners append to notes, and the test compares the whole
 * string.
 */
#include "support/zone_host/zone_test.h"
#include "zone/host/flags/zone_area.h"
#include "zone/host/flags/zone_decoration.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/space/object_aoi_status.h"
#include "zone/host/space/view_shapes.h"

namespace QuarnCore::Game3D::Host {

namespace {

class ZoneSpaceTest : public ZoneTest {
 protected:
  ZoneSpaceTest() { Unit(1); }
  // Takes any arguments, so that it fits the listeners of regions, groups and the zone alike.
  auto Note(std::string what) {
    return [this, what](auto&&...) { notes += what + " "; };
  }
  std::string notes;
};

TEST_F(ZoneSpaceTest, RegionsAndAreasReportWhoComesAndGoes) {
  Region("well", {20, 20, 0}, 3);
  Area("yard", {20, 20, 0}, 6, 6);
  auto& well = *zone().Flags().getFlagAs<ZoneRegion>("well");
  well.OnUnitEnter.Subscribe(Note("in"));
  well.OnUnitLeave.Subscribe(Note("out"));
  InstanceUnit& unit = Add(1, 1, {5, 5, 0});
  Step();
  EXPECT_FALSE(unit.Area());
  unit.Transport({20, 20, 0});
  RunFor(100);
  EXPECT_EQ(unit.Area(), zone().Flags().getFlag("yard"));
  EXPECT_EQ(well.InRegionUnitCount(), 1);
  unit.Transport({40, 40, 0});
  RunFor(100);
  EXPECT_EQ(notes, "in out ");
  EXPECT_TRUE(well.IsSpawnOver());
}

TEST_F(ZoneSpaceTest, WhatTheScenePlacesInAnAreaIsInItFromTheStart) {
  Item(1);
  Area("yard", {20, 20, 0}, 6, 6);
  SceneUnit("guard", 1, 1, {20, 20, 0});
  SceneItem("chest", 1, {21, 20, 0});
  SceneUnit("stranger", 1, 1, {40, 40, 0});
  const ObjectRegistry& objects = zone().Objects();
  const ZoneArea* yard = zone().Flags().getFlagAs<ZoneArea>("yard");
  // No Step has run yet, so the area must have been set while the scene's objects were placed.
  EXPECT_EQ(objects.GetUnitByName("guard")->Area(), yard);
  EXPECT_EQ(objects.GetItemByName("chest")->Area(), yard);
  EXPECT_FALSE(objects.GetUnitByName("stranger")->Area());
}

TEST_F(ZoneSpaceTest, ARectangularRegionEndsAtItsSides) {
  Editor::RegionData& data = Region("lane", {20, 20, 0}, 1);
  data.RegionType = Editor::RegionData::Shape::RECTANGLE;
  // The sides lie W/2 = 6 and H/2 = 2 from the centre, so x runs from 14 to 26 and y from 18 to
  // 22. The cases stand 0.1 within or beyond these sides.
  data.W = 12, data.H = 4;
  auto& lane = *zone().Flags().getFlagAs<ZoneRegion>("lane");
  const struct {
    Vector3 pos;
    bool inside;
  } cases[] = {{{25.9f, 21.9f, 0}, true}, {{14.1f, 18.1f, 0}, true}, {{26.1f, 20, 0}, false}, {{20, 22.1f, 0}, false}};
  for (const auto& [pos, inside] : cases) {
    EXPECT_EQ(lane.IsInRegion(pos), inside) << pos.ToString();
    Vector3 kept = pos;
    lane.KeepInRegion(kept);
    EXPECT_EQ(kept == pos, inside) << pos.ToString();
  }
  for (int32_t i = 0; i < 50; ++i) EXPECT_TRUE(lane.IsInRegion(lane.GetRandomMovablePos()));

  lane.OnUnitEnter.Subscribe(Note("in"));
  lane.OnUnitLeave.Subscribe(Note("out"));
  InstanceUnit& unit = Add(1, 1, {20, 24, 0});
  // 25 is inside although it lies 5 from the centre, well beyond the 1 given to Region; 32 is past
  // the side at 26.
  for (const float x : {25.0f, 32.0f}) {
    unit.Transport({x, 20, 0});
    RunFor(100);
  }
  EXPECT_EQ(notes, "in out ");
}

TEST_F(ZoneSpaceTest, TheClientsLearnWhereAnAreasHandlerHasPutAUnit) {
  Area("trap", {20, 20, 0}, 6, 6);
  zone().Flags().getFlagAs<ZoneArea>("trap")->OnUnitEnter.Subscribe([](ZoneArea&, InstanceUnit& unit) {
    // The handler moves the unit again after its arrival. What is sent must hold the handler's 50
    // and 2, not the 20 the unit came with.
    unit.Transport({50, 50, 0});
    unit.FaceTo(2.f);
  });
  InstanceUnit& unit = Add(1, 1, {5, 5, 0});
  Step();
  unit.Transport({20, 20, 0});
  Step();
  const Zone::UnitSyncPos& sent = Required(unit.TryGetSyncPos());
  EXPECT_EQ(sent.X(), 50);
  EXPECT_EQ(sent.Direction(), 2);
}

TEST_F(ZoneSpaceTest, ARegionCountsWhoIsBroughtOnceAndOnlyWhileItLooks) {
  Region("well", {20, 20, 0}, 3);
  auto& well = *zone().Flags().getFlagAs<ZoneRegion>("well");
  InstanceUnit& unit = Add(1, 1, {5, 5, 0});
  Step();
  // Nobody listens yet, so this call leaves nothing to report later, not even a leave. The unit is
  // about 21 from the centre, so its position alone cannot bring it in.
  well.addInRegionViewed(unit);
  well.OnUnitEnter.Subscribe(Note("in"));
  well.OnUnitLeave.Subscribe(Note("out"));
  RunFor(1100);
  EXPECT_EQ(notes, "");
  well.addInRegionViewed(unit);
  well.addInRegionViewed(unit);
  // Two calls give one entry, and as the unit does not stand in the region, it is let go again
  // within the 1100 ms.
  RunFor(1100);
  EXPECT_EQ(notes, "in out ");
}

TEST_F(ZoneSpaceTest, AFanSeesWhatLiesInItsDirectionAndLetsGoWhenDisabled) {
  const auto at = [&](float angle) -> auto& {
    return Add(1, 1, {20 + 8 * std::cos(angle), 20 + 8 * std::sin(angle), 0});
  };
  at(0.4f);
  at(0.6f);
  Step();
  // A reach of 0.5 to each side of direction 0 takes in the unit at 0.4 but not the one at 0.6.
  // Turned to 0.3, the fan covers both.
  ViewTriggerFanCenter fan(zone(), {20, 20, 0}, 10, 0.5f, 2);
  fan.OnObjectEnterView.Subscribe([&](ViewTrigger&, InstanceUnit& unit) { notes += "+" + std::to_string(unit.ID()); });
  fan.OnObjectLeaveView.Subscribe([&](ViewTrigger&, InstanceUnit& unit) { notes += "-" + std::to_string(unit.ID()); });
  fan.LookUpdate({20, 20, 0});
  EXPECT_EQ(notes, "+1");
  fan.Direction = 0.3f;
  // However often the fan looks, a unit is reported once while it stays in view. Disabling it then
  // lets the units go, the last one first.
  for (int32_t i = 0; i < 21; ++i) fan.LookUpdate({20, 20, 0});
  fan.SetEnable(false);
  EXPECT_EQ(notes, "+1+2-2-1");
  fan.Dispose();
}

TEST_F(ZoneSpaceTest, ADecorationBlocksOnlyWhileItIsOn) {
  Decoration("gate", {10, 10, 0}, 2).Blockable = true;
  InstanceUnit& unit = Add(1, 1, {10, 11, 0});
  InstanceFlag* const gate = zone().Flags().getFlag("gate");
  EXPECT_EQ(zone().Space().IntersectNearStaticBlockable(unit, {10, 14, 0}), gate);
  gate->SetEnable(false);
  EXPECT_FALSE(zone().Space().IntersectNearStaticBlockable(unit, {10, 14, 0}));
}

TEST_F(ZoneSpaceTest, AUnitLeavesOneGroupBeforeItEntersTheNext) {
  InstanceUnit& unit = Add(1, 1, {5, 5, 0});
  const auto a = New<ObjectAoiStatus>(&AddPlayer(2, 1, {9, 9, 0}, "a")), b = New<ObjectAoiStatus>(a->CreatorOwner());
  // The first group is joined before anyone subscribes, which keeps that entry out of the notes.
  unit.SetAoiStatus(a);
  zone().OnUnitLeaveAOI.Subscribe(Note("left"));
  a->OnObjectLeave.Subscribe(Note("a"));
  zone().OnUnitEnterAOI.Subscribe(Note("entered"));
  b->OnObjectEnter.Subscribe(Note("b"));
  unit.SetAoiStatus(b);
  // Setting the same group again is no change and calls no listener.
  unit.SetAoiStatus(b);
  EXPECT_EQ(notes, "left a entered b ");
  EXPECT_EQ(a->ObjectCount(), 0);
  EXPECT_EQ(b->GetUnitCountByForce(1), 1);
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
