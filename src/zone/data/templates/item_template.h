#pragma once

#include "core/collections/array_list.h"
#include "zone/data/records/launches.h"
#include "zone/data/templates/template_data.h"

namespace QuarnCore::GameData::Zone {

// An item that lies on the ground or in an inventory, and what using or wearing it does.
struct ItemTemplate : ITemplateData {
  int32_t ID = 0;
  Text Name;
  Text IconName;
  int32_t UseCoolDownTimeMS = 0;
  bool CheckItemBodySize = true;    // picking tests the item's body size
  bool Pickable = false;            // picked by hand (then walking onto it does not take it)
  int32_t PickTimeMS = 2000;        // duration of a pick by hand
  bool RemoveOnFinishPick = true;   // removed after being picked
  int32_t PickTimes = 1;            // number of picks; at 0 it vanishes after a pick
  bool ContinuousPick = false;      // picks follow one another
  int32_t GotCoolDownTimeMS = 500;  // ms after dropping before it can be taken
  bool DropForAll = false;          // a drop counts for every force
  bool PlayerOnly = true;           // a drop counts for players only
  bool GotOnUse = true;             // used at once when taken
  int32_t DropMoneyMin = 0;
  int32_t DropMoneyMax = 0;
  Ref<LaunchEffect> GotEffect;      // effect on the taker
  Ref<LaunchEffect> GotEffectSelf;  // effect on the item
  Ref<LaunchEffect> DropEffect;
  Text FileName;
  float BodySize = 1;
  float BodyHeight = 1;
  bool ClientVisible = true;  // shown by the client
  bool NoLifeTime = false;
  int32_t LifeTimeMS = 10000;  // life time after creation
  Ref<LaunchEffect> UseEffect;
  Ref<LaunchSpell> UseSpell;                                                     // spell launched on use
  Ref<SummonUnit> UseSummon;                                                     // units summoned on use
  Ref<ArrayList<Ref<LaunchBuff>>> UseBuffs = New<ArrayList<Ref<LaunchBuff>>>();  // buffs given on use
  Ref<ArrayList<Ref<LaunchBuff>>> EquipBuffs = New<ArrayList<Ref<LaunchBuff>>>();
  int32_t MaxStackCount = 100;       // largest stack in the inventory
  int32_t HoldingLimit = 0;          // most that a unit may hold, 0 = no limit
  bool IsInventoryUseable = true;    // usable from the inventory
  bool IsDuplicateInventory = true;  // more than one may be carried (stacks included)
  bool SyncToServer = false;         // only kept: synchronised to the server (a persistent item)
  int32_t UseInProgressTimeMS = 0;   // duration of a use from the inventory
  bool BuyCostMoney = false;         // only kept: in XML alone
  bool SellGotMoney = false;         // only kept: in XML alone
  Ref<IItemProperties> Properties;   // the game's own

  ItemTemplate();
  explicit ItemTemplate(int32_t id) : ItemTemplate() { ID = id; }
  int32_t TemplateID() const override { return ID; }
  Text TemplateName() const override { return Name; }

  QUARN_RECORD(ItemTemplate);
};

}  // namespace QuarnCore::GameData::Zone
