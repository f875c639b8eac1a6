/*
 * Adds the scene's triggers that need more than a row with a hook: changes of a scene variable,
 * timers, flags that open or close, units that cross a region or an area, and attempts to pick up
 * an item. Those for flags, crossings and picks are built in place from operands and a lambda,
 * which sets up the listening when it runs. Triggers for a single crossing go through
 * OnNextCrossing. Those for picks differ from the rest, as their callback returns an answer to the
 * attempt.
 */
#include "trigger/nodes/time_triggers.h"
#include "trigger/sentences/event_string_builder.h"
#include "zone/trigger/bases/catalogue.h"
#include "zone/trigger/bases/core_forms.h"
#include "zone/trigger/bases/crossings.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

// Listens for changes of one scene variable. The key is a node that is evaluated once, when
// listening starts, so a key that would come out differently later is not followed.
struct EnvironmentVarChange final : ZoneAbstractTrigger {
  Ref<StringValue> VarKey = Literal("");

  QUARN_NODE(EnvironmentVarChange) {
    d.Node("场景变量发生变化", "场景");
    QUARN_FIELD(VarKey, "变量名");
  }
  // The key stands here as plain text.
  void ToFunctionText(EventStringBuilder& sw) const override {
    // Prints the node and not its value, as there is no scope here to evaluate it with.
    sw.AppendFormat(FormatText("场景变量{0}发生变化", VarKey));
  }
  void Listen(const ZoneScope& scope) const override {
    scope.Hooks().listen_EnvironmentVarChange(scope.args, scope.Value(VarKey).AsText(), scope.Zone());
  }
};

// ---- Flags ----

template <class Place, Crossing kCrossing, class PlaceOperand>
void AddOnceTrigger(Catalogue& nodes, const NodeTexts& texts, const PlaceOperand& place) {
  // Both operands are passed on as nodes, which leaves their evaluation to OnNextCrossing. Place
  // and kCrossing are fixed by the caller, so one body serves regions and areas, entering and
  // leaving.
  nodes.Trigger(texts, Unit().Later(), place.Later()).Does([](auto& scope, auto& unitNode, auto& placeNode) {
    // The callback captures nothing and works with the scope it is given at the crossing, so it
    // does not depend on the scope of the listening still being there. The action gets a copy of
    // the arguments.
    OnNextCrossing<Place>(scope, unitNode, kCrossing, placeNode,
                          [](const ZoneScope& crossed) { crossed.api.TestAndDoAction(crossed.args.Copy()); });
  });
}

void AddFlagTriggers(Catalogue& nodes) {
  const auto anyFlag = Given("Flag", "Flag", Make<FlagValue, "NA">);
  nodes.Trigger({"FlagOpenedTrigger", "Flag开启(包括空气墙)", "Flag", "当({Flag})开启时"}, anyFlag)
      .Does([](auto& scope, auto& flag) { scope.Hooks().listen_FlagOpened(scope.args, *flag); });
  nodes.Trigger({"FlagClosedTrigger", "Flag关闭(包括空气墙)", "Flag", "当({Flag})关闭时"}, anyFlag)
      .Does([](auto& scope, auto& flag) { scope.Hooks().listen_FlagClosed(scope.args, *flag); });

  // Narrows the operand to regions, so the hooks below get the type they take. Its name must match
  // {Region} in the sentences; `area` does the same with {Area}.
  const auto region = NamedFlag<IEditRegion>("Region", "区域");
  nodes.Trigger({"UnitEnterRegion", "单位进入区域", "区域", "当单位进入({Region})"}, region)
      .Does([](auto& scope, auto& place) { scope.Hooks().listen_RegionEntered(scope.args, *place); });
  nodes.Trigger({"UnitLeaveRegion", "单位离开区域", "区域", "当单位离开({Region})"}, region)
      .Does([](auto& scope, auto& place) { scope.Hooks().listen_RegionLeft(scope.args, *place); });
  // By its text this fires when the spawned units have all died, not when the last one has
  // appeared.
  nodes
      .Trigger({"SpawnUnitRegionIsDone", "区域刷新单位结束", "区域 - 刷新点",
                "当({Region})单位刷新结束(刷新单位全部死亡)时"},
               region)
      .Does([](auto& scope, auto& place) { scope.Hooks().listen_RegionSpawnOver(scope.args, *place); });

  const auto area = NamedFlag<IEditArea>("Area", "Area");
  nodes.Trigger({"UnitEnterArea", "单位进入Area", "Area", "当单位进入({Area})"}, area)
      .Does([](auto& scope, auto& place) { scope.Hooks().listen_AreaEntered(scope.args, *place); });
  nodes.Trigger({"UnitLeaveArea", "单位离开Area", "Area", "当单位离开({Area})"}, area)
      .Does([](auto& scope, auto& place) { scope.Hooks().listen_AreaLeft(scope.args, *place); });

  // Unlike "UnitEnterRegion" above, these watch one given unit and are done after one crossing.
  AddOnceTrigger<IEditRegion, Crossing::Enter>(
      nodes, {"UnitEnterRegionOnce", "指定单位进入区域一次", "区域", "({Unit})进入({Region})一次"}, region);
  AddOnceTrigger<IEditRegion, Crossing::Leave>(
      nodes, {"UnitLeaveRegionOnce", "指定单位离开区域一次", "区域", "({Unit})离开({Region})一次"}, region);
  AddOnceTrigger<IEditArea, Crossing::Enter>(
      nodes, {"UnitEnterAreaOnce", "指定单位进入Area一次", "区域", "({Unit})进入({Area})一次"}, area);
  AddOnceTrigger<IEditArea, Crossing::Leave>(
      nodes, {"UnitLeaveAreaOnce", "指定单位离开Area一次", "区域", "({Unit})离开({Area})一次"}, area);
}

// ---- Picking up ----

// `allows` is asked at each attempt, with the empty arguments of the listening: the unit and the item are to be found
// in the zone's registers.
template <class Allows>
void ListenToPicks(const ZoneScope& scope, Allows allows) {
  // The callback is called after this function has returned, so it holds a KeptScope and no
  // reference to `scope`. A new ZoneScope is built from it for each attempt.
  scope.Hooks().listen_TryPickItem(
      scope.args, scope.Zone(),
      [kept = KeptScope(scope), allows](const EventArguments&, const Ref<IZoneUnit>&, const Ref<IZoneItem>& item) {
        return allows(ZoneScope(*kept.api, kept.args), item);
      });
}

void AddPickTriggers(Catalogue& nodes) {
  // Later() matters here: a condition evaluated at once would be fixed when listening starts,
  // while it has to be asked anew at each attempt.
  const auto permission = Given("Condition", "是否可以检取", NewBooleanComparison).Later();
  nodes
      .Trigger({"TryUnitPickItem", "某个单位开始检取特定道具", "道具", "当单位开始检取{Item}"},
               Given("Item", "道具", Make<ItemValue, "NA">).Later(), permission)
      .Does([](auto& scope, auto& watched, auto& condition) {
        // Only the watched item is subject to the condition. If item A is watched, an attempt at B
        // returns true at once and the condition is not evaluated; an attempt at A returns what
        // the condition gives.
        ListenToPicks(scope, [watched, condition](const ZoneScope& attempt, const Ref<IZoneItem>& item) {
          return attempt.Value(watched) != item || attempt.Value(condition);
        });
      });
  nodes.Trigger({"TryUnitPickAnyItem", "某个单位开始检取某个道具", "道具", "当单位开始检取道具"}, permission)
      .Does([](auto& scope, auto& condition) {
        ListenToPicks(
            scope, [condition](const ZoneScope& attempt, const Ref<IZoneItem>&) { return attempt.Value(condition); });
      });
}

}  // namespace

void AddSceneTriggers(Catalogue& nodes) {
  AddNodes<EnvironmentVarChange>(nodes.module);
  AddTimeTriggers<CoreFormTrigger>(nodes.module);
  AddFlagTriggers(nodes);
  AddPickTriggers(nodes);
}

}  // namespace QuarnCore::GameData::EventTrigger
