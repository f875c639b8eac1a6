/*
 * Registers the item records under their type names and message ids, and builds the short text
 * that stands for each one. The three records for using and dropping items build on ISNData, while
 * the carried item builds on FuncRecord and so has no part in the serial numbers.
 */
#include "zone/data/records/items.h"

#include "zone/data/records/describe.h"
#include "zone/data/templates/item_template.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_RECORD(UseItem) {
  d.Class("QuarnCore.GameData.Zone.UseItem", Base<ISNData>, IO::MessageTypeAttribute(0x4012),
          DescAttribute("道具使用"));
  // The attribute is given the address of TypeOf and not its result, so this line itself does not
  // ask for the ItemTemplate type.
  QUARN_FIELD(ItemTemplateID, DescAttribute("道具模板ID"), TemplateIDAttribute(&TypeOf<ItemTemplate>));
}

QUARN_DESCRIBE_RECORD(DropItem) {
  d.Class("QuarnCore.GameData.Zone.DropItem", Base<ISNData>, IO::MessageTypeAttribute(0x400F),
          DescAttribute("道具掉落"));
  QUARN_FIELD(ItemTemplateID, DescAttribute("掉落道具模板ID"), TemplateIDAttribute(&TypeOf<ItemTemplate>));
  QUARN_FIELD(DropCount, DescAttribute("掉落数量"));
  QUARN_FIELD(DropPercent, DescAttribute("掉落道具百分比"));
  QUARN_FIELD(DropPosRange, DescAttribute("掉落位置随机范围点"));
}

QUARN_DESCRIBE_RECORD(DropItemList) {
  d.Class("QuarnCore.GameData.Zone.DropItemList", Base<ISNData>, IO::MessageTypeAttribute(0x4013),
          DescAttribute("道具掉落列表"));
  QUARN_FIELD(DropItems, DescAttribute("掉落道具模板列表"));
}

QUARN_DESCRIBE_RECORD(InventoryItem) {
  d.Class("QuarnCore.GameData.Zone.InventoryItem", Base<FuncRecord>, IO::MessageTypeAttribute(0x4014),
          DescAttribute("单位携带道具"));
  QUARN_FIELD(ItemTemplateID, DescAttribute("道具模板ID"), TemplateIDAttribute(&TypeOf<ItemTemplate>));
  QUARN_FIELD(Count, DescAttribute("数量ID"));
}

std::string UseItem::ToString() const {
  return FormatText("使用道具:{0}", ItemTemplateID);
}

// DropPercent is printed as stored with a percent sign after it, so it holds 25 for a quarter and
// not 0.25.
std::string DropItem::ToString() const {
  return FormatText("道具掉落:{0} 掉率:{1}%", ItemTemplateID, DropPercent);
}

// A null list is counted as 0 entries instead of being dereferenced.
std::string DropItemList::ToString() const {
  return FormatText("道具掉落:{0}个物品中的一个", DropItems ? DropItems->Count() : 0);
}

std::string InventoryItem::ToString() const {
  return FormatText("携带道具:{0}x{1}", ItemTemplateID, Count);
}

}  // namespace QuarnCore::GameData::Zone
