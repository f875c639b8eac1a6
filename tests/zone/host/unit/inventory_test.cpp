#include "support/zone_host/zone_test.h"

namespace QuarnCore::Game3D::Host {

namespace {

class InventoryTest : public ZoneTest {
 protected:
  InventoryTest() : unit((Unit(1).InventorySize = 3, Add(1, 1, {5, 5, 0}))), bag(unit.Inventory()) { Step(); }
  int32_t Give(int32_t id, int32_t count) {
    return unit.AddItemToEmptyInventory(zone().Templates()->GetItem(Item(id).ID), count);
  }
  int32_t Held(int32_t id) const { return unit.GetItemCountInInventory(id); }

  InstanceUnit& unit;
  UnitInventory& bag;
};

TEST_F(InventoryTest, LimitsDecideHowManyAreTaken) {
  Item(1).IsDuplicateInventory = false;
  EXPECT_EQ(Give(1, 4), 1);
  EXPECT_EQ(Give(1, 4), 0);
  Item(2).HoldingLimit = 5;
  EXPECT_EQ(Give(2, 4), 4);
  EXPECT_EQ(Give(2, 3), 1);
  Item(3).MaxStackCount = 10;
  EXPECT_EQ(Give(3, 15), 10);
  EXPECT_EQ(Give(4, 1), 0);
}

TEST_F(InventoryTest, DroppingFromSeveralStacksDropsNoMoreThanAsked) {
  Item(1).MaxStackCount = 4;
  for (const int32_t slot : {0, 1, 2}) bag.AddItemToInventory(1, slot, 4);
  EXPECT_EQ(unit.DropInventoryItemByType(1, 6), 6);
  EXPECT_EQ(Held(1), 6);
}

TEST_F(InventoryTest, OnlyItemsThatTookEffectAreUsedUp) {
  Item(1).UseCoolDownTimeMS = 500;
  Give(1, 5);
  EXPECT_EQ(bag.UseInventoryItem(0, 3), 1);
  EXPECT_EQ(bag.UseInventoryItem(0, 1), 0);
  EXPECT_EQ(Held(1), 4);
  RunFor(550);
  EXPECT_EQ(bag.UseInventoryItem(0, 1), 1);
}

TEST_F(InventoryTest, ATimedUseTakesItsItemAtTheEndAndNoOther) {
  Item(1).UseInProgressTimeMS = 200;
  Give(1, 2);
  EXPECT_EQ(bag.UseInventoryItem(0, 1), 1);
  EXPECT_EQ(Held(1), 2);
  RunFor(400);
  EXPECT_EQ(Held(1), 1);

  bag.UseInventoryItem(0, 1);
  bag.ClearInventoryItemByIndex(0);
  Give(2, 1);
  RunFor(400);
  EXPECT_EQ(Held(2), 1);
}

TEST_F(InventoryTest, EquipmentGivesItsBuffsWhileItIsCarried) {
  Buff(1).IsEquip = Buff(1).IsInvisible = true;
  Buff(1).LifeTimeMS = 500;
  Unit(1).DeadTimeMS = 1000;
  Item(1).EquipBuffs->Add(New<Zone::LaunchBuff>(1));
  Give(1, 2);
  RunFor(1000);
  EXPECT_FALSE(unit.IsVisible());
  unit.Kill();
  RunFor(100);
  unit.Rebirth(100, 100);
  RunFor(100);
  bag.DropInventoryItemByIndex(0, 1);
  EXPECT_FALSE(unit.IsVisible());
  bag.DropInventoryItemByIndex(0, 1);
  EXPECT_TRUE(unit.IsVisible());
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
