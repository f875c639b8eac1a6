/*
 * Adds the yes-or-no nodes: whether two objects are the same, what state flags, units and players
 * are in, and what touches or lies within what. Comparisons are types made from one template and a
 * constant row, while the rest are lambdas chained to a description. Inputs and predicates kept in
 * local variables are shared between nodes, so a change to one reaches each node that uses it. A
 * condition that must answer for a missing unit takes its input with Later() and checks for null
 * itself.
 */
#include "zone/trigger/bases/catalogue.h"
#include "zone/trigger/bases/core_forms.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

// The texts by which one template serves several kinds of object: the node's name, its menu entry
// and the labels of the two operands.
struct SameObjectRow {
  std::string_view name;
  std::string_view menu;
  const char* first;
  const char* second;
};

// An object equals only itself, and one that is missing another that is missing.
template <class Value, const SameObjectRow& kRow>
struct SameObject final : Operation<CoreFormValue<ZoneBooleanValue>, Value, Formula::ObjectComparisonOP> {
  // "NA" is the node that yields no object, so an operand left at its default counts as missing
  // and not as some particular unit.
  SameObject() : SameObject::Operation(Make<Value, "NA">) {}
  QUARN_NODE(SameObject) {
    d.Named(kRow.name).Nested(kRow.menu, "比较", "({Value1}){Op}({Value2})");
    SameObject::DescribeOperands(d, {"Value1", kRow.first}, {"Op", "比较符"}, {"Value2", kRow.second});
  }
};
// A row is a template argument by reference, so it needs static storage, which it has at namespace
// scope. A further kind of object takes a row here, a value type with an "NA" node and an entry in
// AddZoneConditions.
constexpr SameObjectRow kUnitComparison{"UnitComparison", "单位比较", "单位1", "单位2"};
constexpr SameObjectRow kItemComparison{"ItemComparison", "物品比较", "物品1", "物品2"};
constexpr SameObjectRow kFlagComparison{"FlagComparison", "Flag比较", "Flag1", "Flag2"};

void AddFlagStates(Catalogue& nodes) {
  nodes
      .Nested<ZoneBooleanValue>({"FlagEnabled", "Flag是否开启", "Flag状态", "({Flag}).Enable"},
                                Given("Flag", "Flag", Make<FlagValue, "NA">))
      .Gives([](auto&, auto& flag) { return flag->Enable(); });
  // Spawning is asked of regions, so this node and the next take a Region() where FlagEnabled
  // takes a flag.
  nodes
      .Nested<ZoneBooleanValue>({"FlagIsSpawnOver", "区域刷新点是否刷新完毕", "Flag状态", "({Region})刷新完毕"},
                                Region())
      .Gives([](auto&, auto& region) { return region->IsSpawnOver(); });
  nodes
      .Nested<ZoneBooleanValue>(
          {"FlagIsSpawnNoneAlive", "区域刷新点是否没有存活单位", "Flag状态", "({Region})没有存活单位"}, Region())
      .Gives([](auto&, auto& region) { return region->IsSpawnNoneAlive(); });
}

void AddUnitStates(Catalogue& nodes) {
  nodes.Nested<ZoneBooleanValue>({"UnitIsAlived", "单位存活", "单位", "单位({Unit})活着"}, Unit())
      .Gives([](auto&, auto& unit) { return !unit->IsDead(); });
  // A unit that is gone counts as dead: Later() passes the node through, and `!unit` answers true.
  // UnitIsAlived gets its unit already evaluated and has no such branch, so dropping Later() here
  // would lose the answer for a missing unit.
  nodes.Nested<ZoneBooleanValue>({"UnitIsDead", "单位死亡", "单位", "单位({Unit})死亡"}, Unit().Later())
      .Gives([](auto& scope, auto& unitNode) {
        const auto unit = scope.Value(unitNode);
        return !unit || unit->IsDead();
      });
  // The lambda ignores its unit and says true; the question is settled before that, by whether the
  // input yields a unit.
  nodes.Nested<ZoneBooleanValue>({"UnitExist", "单位存在", "单位", "单位({Unit})存在"}, Unit()).Gives([](auto&, auto&) {
    return true;
  });
  nodes
      .Nested<ZoneBooleanValue>(
          {"UnitExistsBuff", "单位是否拥有buff", "单位", "单位({Unit})是否拥有buff({BuffTemplateID})状态"}, Unit(),
          TemplateID<Zone::BuffTemplate>("BuffTemplateID", "Buff模板ID"))
      .Gives([](auto&, auto& unit, int32_t id) { return unit->HasBuff(id); });
  nodes
      .Nested<ZoneBooleanValue>(
          {"UnitExistsAura", "单位是否拥有光环", "单位", "单位({Unit})是否拥有光环{AuraTemplateID}"}, Unit(),
          TemplateID<Zone::AuraTemplate>("AuraTemplateID", "光环模板ID"))
      .Gives([](auto&, auto& unit, int32_t id) { return unit->HasAura(id); });
  // The input is an item template, not an item in the scene: the inventory is searched by the
  // template's ID.
  nodes
      .Nested<ZoneBooleanValue>({"UnitHasInventoryItem", "单位是否拥有道具", "单位", "单位({Unit})是否拥有道具{Item}"},
                                Unit(), Given("Item", "物品ID", Make<ItemTemplateValue, "Template">))
      .Gives([](auto&, auto& unit, auto& item) { return unit->ContainsItemInInventory(item->ID); });

  // Narrowed once for the two nodes below, because IsGuard() and IsReady() are asked of a player.
  const auto aPlayer = Unit("Unit", "玩家单位").As<IZonePlayer>();
  nodes.Nested<ZoneBooleanValue>({"PlayerIsGuard", "玩家是否自动战斗", "玩家", "玩家单位({Unit})是否自动战斗"}, aPlayer)
      .Gives([](auto&, auto& player) { return player->IsGuard(); });
  nodes.Nested<ZoneBooleanValue>({"PlayerIsReady", "玩家是否准备完毕", "玩家", "玩家单位({Unit})是否准备完毕"}, aPlayer)
      .Gives([](auto&, auto& player) { return player->IsReady(); });
  // As in UnitExist, the input does the work: As<IZonePlayer>() narrows the unit, and the lambda
  // says true for what gets through.
  nodes
      .Nested<ZoneBooleanValue>({"UnitIsPlayer", "是否为玩家", "玩家", "单位({Unit})是否为玩家"},
                                Unit().As<IZonePlayer>())
      .Gives([](auto&, auto&) { return true; });
}

// A region is a shape to test against; an area is what the zone names for a point or an object.
void AddSpaceTests(Catalogue& nodes) {
  constexpr std::string_view kCategory = "碰撞检测";
  // Generic, so one lambda serves units and items. Both arguments are dereferenced, so it relies
  // on getting two objects.
  const auto touch = [](auto& scope, auto& a, auto& b) { return scope.Zone().TouchObject2(*a, *b); };
  nodes
      .Nested<ZoneBooleanValue>({"UnitTouch", "两单位是否碰撞", kCategory, "({Unit1})和({Unit2})相碰撞"},
                                Unit("Unit1", "Unit1"), Given("Unit2", "Unit2", Make<UnitValue, "NA">))
      .Gives(touch);
  nodes
      .Nested<ZoneBooleanValue>({"ItemTouch", "两道具是否碰撞", kCategory, "({Item1})和({Item2})相碰撞"},
                                Given("Item1", "Item1", Make<ItemValue, "Trigging">),
                                Given("Item2", "Item2", Make<ItemValue, "NA">))
      .Gives(touch);

  // Shared by the region tests and the area tests. Their names P, Unit and Item stand in braces in
  // both sets of sentences.
  const auto point = Position("P", "坐标");
  const auto unit = Unit("Unit", "Unit");
  const auto item = Given("Item", "Item", Make<ItemValue, "Trigging">);
  // Units and items come as references to objects and need the star; a point is a value, so its
  // node has a lambda of its own.
  const auto inRegion = [](auto&, auto& object, auto& region) { return region->IsInRegion(*object); };
  nodes
      .Nested<ZoneBooleanValue>({"PositionIsInRegion", "点是否在区域内", kCategory, "({P})在({Region})内"}, point,
                                Region())
      .Gives([](auto&, auto& pos, auto& region) { return region->IsInRegion(pos); });
  nodes
      .Nested<ZoneBooleanValue>({"UnitIsInRegion", "单位是否在区域内", kCategory, "({Unit})在({Region})内"}, unit,
                                Region())
      .Gives(inRegion);
  nodes
      .Nested<ZoneBooleanValue>({"ItemIsInRegion", "道具是否在区域内", kCategory, "({Item})在({Region})内"}, item,
                                Region())
      .Gives(inRegion);

  // Narrowed to IEditArea so that it can be compared with what CurrentArea() and GetArea() return.
  const auto anArea = Given("Area", "Area", Make<FlagValue, "EditorArea">).As<IEditArea>();
  // Compares identity: an object whose current area is another one is outside, even where the two
  // areas overlap.
  const auto inArea = [](auto&, auto& object, auto& area) { return object->CurrentArea() == area; };
  // The NaN check stands first, so that && keeps a position without valid numbers from reaching
  // GetArea().
  nodes.Nested<ZoneBooleanValue>({"PositionIsInArea", "点是否在Area内", kCategory, "({P})在({Area})内"}, point, anArea)
      .Gives([](auto& scope, auto& pos, auto& area) { return !pos.IsNaN() && scope.Zone().GetArea(pos) == area; });
  nodes.Nested<ZoneBooleanValue>({"UnitIsInArea", "单位是否在Area内", kCategory, "({Unit})在({Area})内"}, unit, anArea)
      .Gives(inArea);
  nodes.Nested<ZoneBooleanValue>({"ItemIsInArea", "道具是否在Area内", kCategory, "({Item})在({Area})内"}, item, anArea)
      .Gives(inArea);
}

}  // namespace

void AddZoneConditions(Catalogue& nodes) {
  // These are whole node types and go into the module directly; the functions after them go
  // through the catalogue.
  AddNodes<SameObject<UnitValue, kUnitComparison>, SameObject<ItemValue, kItemComparison>,
           SameObject<FlagValue, kFlagComparison>>(nodes.module);
  AddFlagStates(nodes);
  AddUnitStates(nodes);
  AddSpaceTests(nodes);
}

}  // namespace QuarnCore::GameData::EventTrigger
