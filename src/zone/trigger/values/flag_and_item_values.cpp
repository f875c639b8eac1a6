/*
 * Adds the nodes that give a flag or an item of the scene. Values that are read straight from the
 * event's arguments or the zone's registers are mostly rows of a table; the rest are small
 * lambdas, some of which take operands such as a unit, a position or a name. The "NA" rows give
 * the empty value, with which nodes elsewhere start their operands.
 */
#include "zone/trigger/bases/catalogue.h"
#include "zone/trigger/bases/lookups.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

// A row without a member pointer has nothing to read and stands for "no flag".
constexpr LookupRow<FlagValue> kFlagLookups[] = {
    {{"NA", "值 - 没有Flag", "值", "没有Flag"}},
};

// Rows on EventArguments depend on the event at hand, those on ZoneRegisters on what the zone has
// recorded last. Inside a condition on picking up, "LastPickingInstance" is the one to use,
// because such a condition is asked with the arguments of the listening and these do not hold the
// item.
constexpr LookupRow<ItemValue> kItemLookups[] = {
    {{"NA", "值 - 没有场景物品", "值", "没有物品"}},
    {{"Trigging", "功能 - 触发的场景物品", "功能", "触发的场景物品"}, &EventArguments::TriggingItem},
    {{"PickingIteratingItem", "遍历迭代中的场景物品", "循环迭代", "遍历迭代中的场景物品"},
     &EventArguments::IteratingItem},
    {{"LastCreated", "功能 - 最后产生的场景物品", "功能", "最后产生的物品"}, &ZoneRegisters::LastCreatedZoneItem},
    {{"LastGotInstance", "单位最后从场景检取的场景物品", "功能", "单位最后从场景检取物品"},
     &ZoneRegisters::LastUnitGotZoneItem},
    {{"LastPickingInstance", "检取中的场景物品", "功能", "检取中的场景物品"}, &ZoneRegisters::LastPickingItem},
};

}  // namespace

void AddFlagAndItemValues(Catalogue& nodes) {
  AddFamily<Lookup<FlagValue>, kFlagLookups>(nodes.module);
  AddNodes<FlagValue::EditorRegion, FlagValue::EditorPoint, FlagValue::EditorDecoration, FlagValue::EditorArea>(
      nodes.module);
  nodes.Nested<FlagValue>({"TriggingRegion", "功能 - 触发的区域", "功能", "触发的区域"}).Gives([](auto& scope) {
    return scope.args.TriggingRegion();
  });
  nodes.Nested<FlagValue>({"TriggingDecoration", "功能 - 触发的装饰物", "功能", "触发的装饰物"}).Gives([](auto& scope) {
    return scope.args.TriggingDecoration();
  });
  nodes.Nested<FlagValue>({"TriggingArea", "功能 - 触发的Area", "功能", "触发的Area"}).Gives([](auto& scope) {
    return scope.args.TriggingArea();
  });
  nodes.Nested<FlagValue>({"UnitCurrentArea", "单位当前Area", "Area", "单位({Unit})当前Area"}, Unit())
      .Gives([](auto&, auto& unit) { return unit->CurrentArea(); });
  // A NaN position means that there is none. It gives no area, and the zone is not asked with
  // coordinates that fail every comparison.
  nodes.Nested<FlagValue>({"PositionArea", "坐标所在Area", "Area", "坐标({Pos})位置Area"}, Position("Pos", "坐标"))
      .Gives([](auto& scope, auto& pos) { return pos.IsNaN() ? nullptr : scope.Zone().GetArea(pos); });

  AddFamily<Lookup<ItemValue>, kItemLookups>(nodes.module);
  nodes
      .Nested<ItemValue>({"NamedItem", "指定名字的场景物品", "功能", "名字为\"{Name}\"的场景物品"},
                         String("Name", "名字", ""))
      .Gives([](auto& scope, auto& name) { return scope.Zone().GetItemByName(name.AsText()); });
}

}  // namespace QuarnCore::GameData::EventTrigger
