/*
 * Lays items near units and lets time run, to check who gets them, when and how often. An item
 * goes either to a unit that touches it or to one that asks with PickItem or DirectPickItem. Taken
 * counts the events posted since the start of a test, while Enable tells whether the item can
 * still be had. Templates are adjusted before the item is added.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/events/item_events.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/host/objects/instance_item.h"

namespace QuarnCore::Game3D::Host {
namespace {

class GroundItemTest : public ZoneTest {
 protected:
  GroundItemTest() {
    Unit(1);
    // The units of these tests aren't players. Item 2 keeps the default, which is why for_players
    // isn't taken below.
    Item(1).PlayerOnly = false;
    Item(1).PickTimeMS = 200;
  }
  size_t Taken() const { return Posted<Zone::UnitGotZoneItemEvent>().size(); }

  const Vector3 here{10, 10, 0};
};

TEST_F(GroundItemTest, IsTakenByTouchWhenItsDelayIsOverAndOnlyOnce) {
  Item(1).GotCoolDownTimeMS = 1000;
  Add(1, 1, {9.3f, 10, 0});
  Add(1, 1, {10.7f, 10, 0});
  InstanceItem& item = AddItem(1, 1, here);
  // Stops one step short of the delay of 1000 ms. Both units are 0.7 away and touch the item when
  // it is released, yet only one may get it.
  RunFor(950);
  EXPECT_TRUE(item.Enable());
  Step();
  EXPECT_FALSE(item.Enable());
  EXPECT_EQ(Taken(), 1u);
}

TEST_F(GroundItemTest, WaitsForThoseItIsMeantForUntilItsLifeIsOver) {
  Item(1).LifeTimeMS = Item(2).LifeTimeMS = 5000;
  Add(1, 1, here);
  // One belongs to another force and the other is for players only, so the unit standing on them
  // gets neither.
  InstanceItem &foreign = AddItem(1, 2, here), &for_players = AddItem(2, 1, here);
  RunFor(4950);
  // 5000 - 4950 leaves 50 ms, which is the one step that follows.
  EXPECT_EQ(foreign.GenSyncItemInfo(true)->ItemExpireTimeMS, 50);
  Step();
  EXPECT_FALSE(foreign.Enable() || for_players.Enable());
  EXPECT_EQ(Taken(), 0u);
}

TEST_F(GroundItemTest, IsTakenByWhoStandsOnItAsSoonAsTheBagHasRoom) {
  Unit(1).InventorySize = 1;
  Item(1).GotOnUse = false;
  Item(1).RemoveOnFinishPick = false;
  InstanceUnit& unit = Add(1, 1, here);
  // Fills the only slot, so item 1 has to wait until it is cleared.
  unit.AddItemToEmptyInventory(zone().Templates()->GetItem(Item(2).ID), 1);
  AddItem(1, 1, here);
  RunFor(500);
  unit.ClearInventoryItemByType(2);
  RunFor(5000);
  EXPECT_EQ(unit.GetItemCountInInventory(1), 1);  // and it isn't taken again, though it stays there
}

TEST_F(GroundItemTest, LiesUnderACorpseUntilThatStandsUpAgain) {
  // Keeps the corpse in place for the whole run, so that it is death that holds back the item and
  // not a missing unit.
  Unit(1).DeadTimeMS = 60'000;
  InstanceUnit& unit = Add(1, 1, here);
  unit.Kill();
  AddItem(1, 1, here);
  RunFor(3000);
  EXPECT_EQ(Taken(), 0u);
  unit.StartRebirth(100, 0);
  RunFor(1100);
  EXPECT_EQ(Taken(), 1u);
}

TEST_F(GroundItemTest, AContinuousPickUsesUpItsPicksAndARivalGetsNothing) {
  Item(1).Pickable = Item(1).ContinuousPick = true;
  Item(1).PickTimes = 3;
  InstanceUnit &first = Add(1, 1, {9, 10, 0}), &rival = Add(1, 1, {11, 10, 0});
  InstanceItem& item = AddItem(1, 1, here);
  Step();
  ASSERT_TRUE(item.PickItem(first));
  ASSERT_TRUE(RunUntil([&] { return Taken() == 2; }));
  Step();
  // The rival's pick is accepted, but it starts a step after the first unit went on to its third.
  // That one ends sooner and uses up the last of the 3 picks.
  ASSERT_TRUE(item.PickItem(rival));
  RunFor(1000);
  EXPECT_FALSE(item.Enable());
  ASSERT_EQ(Taken(), 3u);
  EXPECT_EQ(Posted<Zone::UnitGotZoneItemEvent>()[2]->ObjectID(), first.ID());
}

TEST_F(GroundItemTest, APickNeedsReachAndEverybodysLeaveADirectOneNoReach) {
  Item(1).Pickable = true;
  InstanceUnit& far = Add(1, 1, {20, 10, 0});
  InstanceItem& item = AddItem(1, 1, here);
  Step();
  EXPECT_FALSE(item.PickItem(far));
  // The refused pick still makes the item the unit's target.
  EXPECT_EQ(far.CurrentTargetID(), item.ID());
  const EventToken veto = item.OnTryPickItem.Subscribe([](InstanceItem&, InstanceUnit&) { return false; });
  EXPECT_FALSE(item.DirectPickItem(far));
  item.OnTryPickItem.Unsubscribe(veto);
  // Works from 10 away once the veto is gone, and only once, as the item is then used up.
  EXPECT_TRUE(item.DirectPickItem(far));
  EXPECT_FALSE(item.DirectPickItem(far));
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
