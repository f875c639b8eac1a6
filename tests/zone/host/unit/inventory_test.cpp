/*
 * Checks how many items a bag takes, drops and uses up, and that the buffs of carried equipment
 * come and go with the items. The first tests set limits on item templates and compare the counts
 * that the calls return with what is held afterwards. The last one is a table that crosses items,
 * ways to change the bag and things a listener may do in the middle of that change. There a
 * running count of what is due is kept beside the bag, and bag, buff and posted event must agree
 * with it in the end.
 */
#include <utility>

#include "support/zone_host/zone_test.h"
#include "zone/data/messages/events/item_events.h"

namespace QuarnCore::Game3D::Host {

namespace {

class InventoryTest : public ZoneTest {
 protected:
  // The size of the bag has to be set before Add creates the unit with it. Three slots are few
  // enough for a test to fill.
  InventoryTest() : unit((Unit(1).InventorySize = 3, Add(1, 1, {5, 5, 0}))), bag(unit.Inventory()) { Step(); }
  // Returns how many were taken, which may be fewer than asked. Item(id) also makes the template
  // if a test hasn't touched it yet.
  int32_t Give(int32_t id, int32_t count) {
    return unit.AddItemToEmptyInventory(zone().Templates()->GetItem(Item(id).ID), count);
  }
  int32_t Held(int32_t id) const { return unit.GetItemCountInInventory(id); }

  InstanceUnit& unit;
  UnitInventory& bag;
};

// The first three items fill one slot each. Item 2 may be held five times, so after 4 just 1 of
// the next 3 fits. Item 3 takes a single stack of 10 out of 15, and item 4 then finds no slot.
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

// Twelve are held in three stacks of 4, so dropping 6 has to empty one stack and stop inside
// another.
TEST_F(InventoryTest, DroppingFromSeveralStacksDropsNoMoreThanAsked) {
  Item(1).MaxStackCount = 4;
  for (const int32_t slot : {0, 1, 2}) bag.AddItemToInventory(1, slot, 4);
  EXPECT_EQ(unit.DropInventoryItemByType(1, 6), 6);
  EXPECT_EQ(Held(1), 6);
}

// Four items make two stacks and hence two calls of the listener, and the first must already see
// all four. Otherwise the Give inside it would find room and exceed the limit of 4. Dropping 3
// touches both stacks, and both calls see the 1 that is left.
TEST_F(InventoryTest, ABagOfSeveralStacksIsCompleteWhenTheFirstIsTold) {
  Item(1).MaxStackCount = 2, Item(1).HoldingLimit = 4;
  std::vector<int32_t> found;
  unit.OnGotInventoryItem.Subscribe([&](auto&, auto&) {
    found.push_back(Held(1));
    EXPECT_EQ(Give(1, 1), 0) << "it has as many as it may have";
  });
  unit.OnLostInventoryItem.Subscribe([&](auto&, auto&) { found.push_back(Held(1)); });
  EXPECT_EQ(Give(1, 4), 4);
  EXPECT_EQ(unit.DropInventoryItemByType(1, 3), 3);
  EXPECT_EQ(found, std::vector({4, 4, 1, 1}));
}

// What a hero has learned changes his templates, so a ring that he gets later may differ.
TEST_F(InventoryTest, EachStackTakesItsOwnEffectWithIt) {
  for (const int32_t buff : {1, 2}) {
    Buff(buff).LifeTimeMS = 1000;
    const auto ring = New<ItemTemplate>();
    // Both rings have the same ID but are separate templates with different buffs. Looking the
    // effect up by ID when a ring is dropped would remove the wrong buff.
    ring->ID = 1, ring->MaxStackCount = 1;
    ring->EquipBuffs->Add(New<Zone::LaunchBuff>(buff));
    unit.AddItemToEmptyInventory(ring, 1);
    EXPECT_TRUE(unit.Buffs().GetBuffByID(buff));
  }
  EXPECT_EQ(unit.DropInventoryItemByType(1, 2), 2);
  for (const int32_t buff : {1, 2}) EXPECT_FALSE(unit.Buffs().GetBuffByID(buff));
}

// Three are asked for, but the first use starts the cooldown of 500 ms, so one is used and four
// stay.
TEST_F(InventoryTest, OnlyItemsThatTookEffectAreUsedUp) {
  Item(1).UseCoolDownTimeMS = 500;
  Give(1, 5);
  EXPECT_EQ(bag.UseInventoryItem(0, 3), 1);
  EXPECT_EQ(bag.UseInventoryItem(0, 1), 0);
  EXPECT_EQ(Held(1), 4);
  RunFor(550);
  EXPECT_EQ(bag.UseInventoryItem(0, 1), 1);
}

// The use returns 1 as soon as it begins, while the item leaves the bag 200 ms later. If the slot
// is emptied meanwhile and item 2 put there, the end of the use must not take that one.
TEST_F(InventoryTest, ATimedUseTakesItsItemAtTheEndAndNoOther) {
  Item(1).UseInProgressTimeMS = 200;
  Give(1, 2);
  unit.TimeLines().SetStunTimeMS(100);
  EXPECT_EQ(bag.UseInventoryItem(0, 1), 0) << "the stunned don't drink";
  RunFor(400);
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

// The buff outlives its 500 ms because it belongs to equipment, and it is there after the rebirth
// too. With two rings carried, dropping one must not end it, only dropping the last.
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

// ---- What scripts do when they are told of a change ----

constexpr int32_t kBerry = 1, kMeal = 2, kRing = 3, kBottle = 4;  // items
constexpr int32_t kWorn = 1;                                      // the buff of the ring, and of the bottle

// A bag of one slot, and how many of the item should be in it.
struct Bag {
  TestZone& zone;
  InstanceUnit& unit;
  const Ref<ItemTemplate> item;
  // Kept by the test itself and never read from the bag, so that the two can be compared.
  int32_t due = 0;

  int32_t Held() const { return unit.GetItemCountInInventory(item->ID); }
  int32_t Give(int32_t count) { return unit.AddItemToEmptyInventory(item, count); }
  int32_t Drop(int32_t count) { return unit.DropInventoryItemByType(item->ID, count); }
  void Use(int32_t count) { unit.UseInventoryItemByType(item->ID, count); }
};

struct Way {
  const char* name;
  int32_t has;      // before
  int32_t changes;  // what is due; each use that is told changes it by itself
  void (*act)(Bag&);
};
// The uses have a change of 0 because the listener takes one off for each use it hears of.
// Counting them here too would count them twice.
const Way kWays[] = {
    {"is given one", 0, 1, [](Bag& bag) { bag.Give(1); }},
    {"touches one", 0, 1, [](Bag& bag) { bag.zone.AddItem(bag.item->ID, 1, bag.unit.Position()); }},
    {"drops one", 1, -1, [](Bag& bag) { bag.Drop(1); }},
    {"uses one", 1, 0, [](Bag& bag) { bag.Use(1); }},
    {"is given three", 0, 3, [](Bag& bag) { bag.Give(3); }},
    {"drops one of three", 3, -1, [](Bag& bag) { bag.Drop(1); }},
    {"uses three", 3, 0, [](Bag& bag) { bag.Use(3); }},
};
const std::pair<const char*, void (*)(Bag&)> kDeeds[] = {
    {"one more", [](Bag& bag) { bag.due += bag.Give(1); }},
    {"drop one", [](Bag& bag) { bag.due -= bag.Drop(1); }},
    {"drop all", [](Bag& bag) { bag.due -= bag.Drop(INT32_MAX); }},
    {"use one", [](Bag& bag) { bag.Use(1); }},
    {"a bottle",
     [](Bag& bag) {
       // The bag has one slot, so the bottle fits only when nothing else is due in it.
       const int32_t placed = bag.unit.AddItemToEmptyInventory(bag.zone.zone().Templates()->GetItem(kBottle), 1);
       EXPECT_EQ(placed, bag.due == 0 ? 1 : 0) << "the slot of what is gone is free";
     }},
};

TEST_F(InventoryTest, WhoIsToldOfAChangeFindsItDoneAndMayChangeTheBag) {
  enum Told { Got, Lost, Used, kTolds };
  Unit(2).InventorySize = 1;
  Buff(kWorn).IsEquip = true;
  for (const int32_t id : {kBerry, kMeal, kRing, kBottle}) {
    Item(id).GotOnUse = Item(id).PlayerOnly = false;
    Item(id).GotCoolDownTimeMS = kStepMS;
  }
  Item(kMeal).UseInProgressTimeMS = 100;
  Item(kRing).IsDuplicateInventory = false;
  for (const int32_t id : {kRing, kBottle}) Item(id).EquipBuffs->Add(New<Zone::LaunchBuff>(kWorn));

  const auto play = [this](int32_t item, const Way& way, int32_t told, void (*deed)(Bag&)) {
    Bag bag{*this, Add(2, 1, {20, 20, 0}), zone().Templates()->GetItem(item)};
    // Given before anybody listens, so that these items neither set off the deed nor count.
    bag.Give(way.has);
    bag.due = way.has + way.changes;
    bool did = false;
    const auto hear = [&](int32_t now, const ItemTemplate& what) {
      // A bottle that a deed puts in raises events too, and they must not change the count of the
      // item under test.
      if (what.ID != item) return;
      // Stands before the check below, so that uses are counted even when they aren't the event
      // waited for or come after the deed.
      if (now == Used) --bag.due;
      // The flag is set only when the awaited kind of event comes, and it keeps the deed from
      // setting itself off again.
      if (now != told || std::exchange(did, true)) return;
      EXPECT_EQ(bag.Held(), bag.due) << "when it is told";
      deed(bag);
    };
    bag.unit.OnGotInventoryItem.Subscribe([&](auto&, const auto& what) { hear(Got, *what); });
    bag.unit.OnLostInventoryItem.Subscribe([&](auto&, const auto& what) { hear(Lost, *what); });
    bag.unit.OnUseItem.Subscribe([&](auto&, const auto& what, auto&) { hear(Used, *what); });
    way.act(bag);
    // Long enough for an item on the ground to be touched and for the meal, which takes 100 ms, to
    // be finished.
    RunFor(400);

    EXPECT_EQ(bag.Held(), bag.due);
    // Ring and bottle give the same buff, so swapping one for the other inside a listener must
    // leave it on.
    EXPECT_EQ(bag.unit.HasBuff(kWorn),
              bag.unit.ContainsItemInInventory(kRing) || bag.unit.ContainsItemInInventory(kBottle));
    const auto slot = (*bag.unit.Inventory().GetCurrentItemStatus())[0];
    const auto shown = Posted<Zone::UnitSyncInventoryItemEvent>();
    ASSERT_FALSE(shown.empty());
    // The last event sent has to show the slot as it really is, even if a nested change was told
    // in between. An emptied slot must still name an item.
    EXPECT_EQ(shown.back()->Count, slot.Count);
    const int32_t id = shown.back()->ItemTemplateID;
    EXPECT_TRUE(slot.Count > 0 ? id == slot.ItemTemplateID : id != 0) << id;
    bag.unit.RemoveFromParent();
    Events.clear();
  };
  for (const int32_t item : {kBerry, kMeal, kRing}) {
    for (const Way& way : kWays) {
      // A ring can be carried only once, so ways with three make no sense for it. That leaves 18
      // pairs of item and way, and with three events and five deeds 270 runs.
      if (item == kRing && std::max(way.has, way.changes) > 1) continue;
      for (int32_t told = 0; told < kTolds; ++told) {
        for (const auto& [name, deed] : kDeeds) {
          SCOPED_TRACE(testing::Message() << Item(item).ID << " " << way.name << ", told " << told << ": " << name);
          play(item, way, told, deed);
        }
      }
    }
  }
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
