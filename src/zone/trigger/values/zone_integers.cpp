/*
 * Adds the nodes that give whole numbers about a zone, its units, its regions and their spawners,
 * together with one yes-or-no answer on spawning. Simple figures are read straight from an object.
 * Counts by force, type or condition walk a region's units and sum a predicate, which may itself
 * be a condition node evaluated for one unit at a time. Inputs taken with Later() arrive as nodes,
 * so the lambda decides whether and when they are evaluated and what comes out when they yield
 * nothing.
 */
#include "zone/data/state/unit_statistic.h"
#include "zone/trigger/bases/catalogue.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

using UnitType = Zone::UnitInfo::UnitType;

void AddZoneNumbers(Catalogue& nodes) {
  nodes.Nested<ZoneIntegerValue>({"TotalTimeSEC", "游戏运行时间(秒)", "场景", "游戏运行时间(秒)"})
      .Gives([](auto& scope) { return scope.Zone().PassTimeSEC(); });
  nodes.Nested<ZoneIntegerValue>({"ZoneTotalUnitCount", "场景内所有单位数量", "场景", "场景内所有单位数量"})
      .Gives([](auto& scope) { return scope.Zone().AllUnitsCount(); });

  // Until the designer gives a force, nothing is counted.
  const auto selectForce = Plain<Ref<IntegerValue>>("SelectForce", "阵营");
  // `force` is a node and may be null, so it is checked before scope.Force() evaluates it. A null
  // node gives 0 as the count, whereas a node that yields 0 asks for the units of force 0.
  nodes
      .Nested<ZoneIntegerValue>({"TotalForceDeadCount", "阵营总共死亡数量", "场景", "{SelectForce}阵营总共死亡数量"},
                                selectForce)
      .Gives([](auto& scope, auto& force) { return force ? scope.Zone().GetTotalForceDead(scope.Force(force)) : 0; });
  nodes
      .Nested<ZoneIntegerValue>(
          {"ZoneTotalForceUnitCount", "场景内某阵营单位数量", "场景", "场景内阵营{SelectForce}单位数量"}, selectForce)
      .Gives([](auto& scope, auto& force) { return force ? scope.Zone().GetForceUnitsCount(scope.Force(force)) : 0; });
}

void AddUnitNumbers(Catalogue& nodes) {
  constexpr std::string_view kValues = "单位 - 属性";
  nodes.Nested<ZoneIntegerValue>({"UnitTemplateID", "单位模板ID", kValues, "单位({Unit})模板ID"}, Unit())
      .Gives([](auto&, auto& unit) { return unit->TemplateID(); });
  nodes.Nested<ZoneIntegerValue>({"UnitHP", "单位血量", kValues, "单位({Unit}).HP"}, Unit())
      .Gives([](auto&, auto& unit) { return unit->CurrentHP(); });
  nodes.Nested<ZoneIntegerValue>({"UnitMaxHP", "单位最大血量", kValues, "单位({Unit}).MaxHP"}, Unit())
      .Gives([](auto&, auto& unit) { return unit->MaxHP(); });
  nodes.Nested<ZoneIntegerValue>({"UnitLevel", "单位等级", kValues, "单位({Unit}).Level"}, Unit())
      .Gives([](auto&, auto& unit) { return unit->Level(); });
  nodes.Nested<ZoneIntegerValue>({"UnitForce", "单位阵营", kValues, "单位({Unit}).阵营"}, Unit())
      .Gives([](auto&, auto& unit) { return unit->Force(); });
  // As the item input is a template, the inventory is counted by the template's ID.
  nodes
      .Nested<ZoneIntegerValue>(
          {"UnitInventoryItemCount", "单位拥有道具数量", kValues, "单位({Unit})拥有道具{Item}数量"}, Unit(),
          Given("Item", "物品ID", Make<ItemTemplateValue, "Template">))
      .Gives([](auto&, auto& unit, auto& item) { return unit->GetItemCountInInventory(item->ID); });
  nodes
      .Nested<ZoneIntegerValue>(
          {"UnitBuffOverlay", "单位拥有Buff层数", "单位 - 功能", "单位({Unit})拥有Buff({BuffTemplateID})层数"}, Unit(),
          TemplateID<Zone::BuffTemplate>("BuffTemplateID", "Buff模板ID"))
      .Gives([](auto&, auto& unit, int32_t id) { return unit->GetBuffOverlay(id); });

  constexpr std::string_view kStatistics = "单位 - 统计";
  nodes.Nested<ZoneIntegerValue>({"UnitDeadCount", "单位-死亡次数", kStatistics, "({Unit})死亡次数"}, Unit())
      .Gives([](auto&, auto& unit) { return unit->Statistic().DeadCount(); });
  // KillType is listed before the unit, so `type` also comes before `unit` in the lambda. It
  // starts as TYPE_MONSTER and can be set to another type.
  nodes
      .Nested<ZoneIntegerValue>({"UnitKillUnitCount", "单位-总共杀死怪物数量", kStatistics, "({Unit})总共杀死怪物数量"},
                                Plain("KillType", "杀死的单位类型", UnitType::TYPE_MONSTER), Unit())
      .Gives([](auto&, UnitType type, auto& unit) { return unit->Statistic().GetKillUnitCount(type); });
  nodes
      .Nested<ZoneIntegerValue>({"UnitKillPlayerCount", "单位-总共杀死玩家数量", kStatistics, "{Unit}总共杀死玩家数量"},
                                Unit())
      .Gives([](auto&, auto& unit) { return unit->Statistic().KillPlayerCount(); });
}

// ---- Regions ----

int32_t CountUnitsIn(IEditRegion& region, Visitor<IZoneUnit> counts) {
  // The verdicts of `counts` are summed as 1 or 0: true, false, true make 2. The walk gets false
  // for each unit whatever the verdict, so a unit that counts is not mistaken for a signal to the
  // walk.
  int32_t count = 0;
  region.ForEachObjectsInRegion<IZoneUnit>([&](const Ref<IZoneUnit>& unit) {
    count += counts(unit);
    return false;
  });
  return count;
}

// Some values answer only in an event: not while the scene's variables get their first values.
Ref<IEditRegion> RegionInEvent(const ZoneScope& scope, const Ref<FlagValue>& node) {
  // Without hooks the node is not even evaluated and the caller gets null, so callers must check
  // the result before they use the region.
  return scope.HasHooks() ? scope.ValueAs<IEditRegion>(node) : nullptr;
}

void AddRegionCounts(Catalogue& nodes) {
  nodes.Nested<ZoneIntegerValue>({"RegionUnitCount", "区域内单位数量", "区域", "区域({Region})内单位数量"}, Region())
      .Gives([](auto&, auto& region) { return region->InRegionUnitCount(); });

  // Later() keeps the force a node; each count turns it into a number with scope.Force().
  const auto aForce = Integer("Force", "阵营", 0).Later();
  nodes
      .Nested<ZoneIntegerValue>(
          {"RegionForceUnitCount", "区域内指定阵营单位数量", "区域", "区域({Region})内阵营{Force}的单位数量"}, Region(),
          aForce)
      .Gives([](auto& scope, auto& region, auto& forceNode) {
        // The force is worked out in the capture, once before the walk, and not again for each
        // unit. With force 2 and units of the forces 2, 1 and 2, the count is 2.
        return CountUnitsIn(*region, [force = scope.Force(forceNode)](auto& unit) { return unit->Force() == force; });
      });
  nodes
      .Nested<ZoneIntegerValue>({"RegionForceTypeUnitCount", "区域内指定阵营和类型单位数量", "区域",
                                 "区域({Region})内阵营{Force}的类型为{ObjType}单位数量"},
                                Region(), aForce, Plain("ObjType", "类型", UnitType::TYPE_PLAYER))
      .Gives([](auto& scope, auto& region, auto& forceNode, UnitType type) {
        // The type is read from the unit's template, the force from the unit itself; both must
        // match for the unit to count.
        return CountUnitsIn(*region, [force = scope.Force(forceNode), type](auto& unit) {
          return unit->TemplateData()->UType == type && unit->Force() == force;
        });
      });

  // Starts as UnitIsAlived, a zone condition placed in a slot that takes a general BooleanValue.
  const auto isAlive = Given<BooleanValue>("Condition", "条件", MakeAs<BooleanValue, ZoneBooleanValue, "UnitIsAlived">);
  nodes
      .Nested<ZoneIntegerValue>({"RegionExpectUnitCount", "遍历区域内满足条件单位数量", "区域",
                                 "遍历区域({Region})内满足({Condition})的单位数量"},
                                Region().Later(), isAlive.Later())
      .Gives([](auto& scope, auto& regionNode, auto& condition) {
        // While the variables get their first values there is no region here, and the count is 0.
        const auto region = RegionInEvent(scope, regionNode);
        if (!region) return 0;
        // The walk writes into a copy, so the event's own arguments keep the IteratingUnit they
        // came with, for instance that of an iteration around this node.
        EventArguments pass = scope.args;
        return CountUnitsIn(*region, [&](const Ref<IZoneUnit>& unit) {
          // Set anew before each evaluation. This is the field that PickingIteratingUnit reads,
          // and so the way the condition learns which unit is meant. This is also why the
          // condition must arrive as a node: evaluated beforehand, it would give one answer for
          // the whole region.
          pass.IteratingUnit = unit;
          return condition->GetValue(scope.api, pass);
        });
      });
}

// A figure over all spawners of a region.
template <class Family, auto kFigure>
void AddSpawnerValue(Catalogue& nodes, std::string_view name, std::string_view menu, std::string_view sentence) {
  // `Family` sets the type of the answer, and kFigure, a pointer to a member function, the
  // question. FormatText turns {{Region}} into a literal {Region} and {0} into the given text:
  // 单次生成单位数量 makes the sentence 刷新点[{Region}]单次生成单位数量, whose braces then name the input.
  nodes
      .Value<Family>(
          {name, FormatText("刷新点 - {0}", menu), "区域 - 刷新点", FormatText("刷新点[{{Region}}]{0}", sentence)},
          Region().Later())
      .Gives([](auto& scope, auto& regionNode) {
        const auto region = RegionInEvent(scope, regionNode);
        // The inner parentheses are needed, because a call binds more tightly than `.*`. Without a
        // region the answer is 0, which is false in the boolean family.
        return region ? ((*region).*kFigure)() : 0;
      });
}

void AddSpawnerValues(Catalogue& nodes) {
  using Count = ZoneIntegerValue;
  AddSpawnerValue<Count, &IEditRegion::SpawnAliveCount>(nodes, "SpawnTriggerAliveCount", "当前存活单位数量",
                                                        "当前怪物存活数量");
  AddSpawnerValue<Count, &IEditRegion::TotalSpawnCount>(nodes, "SpawnTriggerTotalSpawnCount", "总共生成单位数量",
                                                        "当前怪物存活数量");
  AddSpawnerValue<Count, &IEditRegion::SpawnOnceCount>(nodes, "SpawnTriggerOnceSpawnCount", "单次生成单位数量",
                                                       "单次生成单位数量");
  AddSpawnerValue<Count, &IEditRegion::SpawnLimitedCount>(nodes, "SpawnTriggerLimitedSpawnCount", "总共生成单位上限",
                                                          "总共生成单位上限");
  AddSpawnerValue<Count, &IEditRegion::SpawnAliveLimitedCount>(nodes, "SpawnTriggerLimitedAliveCount",
                                                               "存活数量上限(不死完不刷新)", "存活数量上限");
  // IsSpawnOver answers yes or no, so it takes the boolean family where the figures above take
  // integers.
  AddSpawnerValue<ZoneBooleanValue, &IEditRegion::IsSpawnOver>(nodes, "SpawnTriggerIsSpawnOver", "是否已完成刷新",
                                                               "是否已完成刷新");
}

}  // namespace

void AddZoneIntegers(Catalogue& nodes) {
  AddZoneNumbers(nodes);
  AddUnitNumbers(nodes);
  AddRegionCounts(nodes);
  AddSpawnerValues(nodes);
}

}  // namespace QuarnCore::GameData::EventTrigger
