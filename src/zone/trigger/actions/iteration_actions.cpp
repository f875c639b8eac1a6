/*
 * Adds trigger actions that run another action once for each object of a set. Each node picks its
 * set, by cylinder, region or force, and lets the zone or the region walk it with the visitor from
 * EachPass. That visitor puts the current object into a copy of the arguments and runs the inner
 * action. The base also supplies the words in which the unit and item forms differ.
 */
#include "geometry/shapes/voxel_shapes.h"
#include "trigger/nodes/default_nodes.h"
#include "trigger/sentences/event_string_builder.h"
#include "zone/trigger/bases/catalogue.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

// Runs its action for each unit or item of a set that is gathered beforehand. The sentence of its description is the
// head of the loop.
template <class Element>
struct Iteration : ZoneAbstractAction {
  // Chooses the texts as well as the argument that receives the element. Whatever is not IZoneUnit
  // is treated as an item.
  static constexpr bool kOfUnits = std::is_same_v<Element, IZoneUnit>;
  static constexpr std::string_view kName = kOfUnits ? "Unit" : "Item";
  static constexpr std::string_view kWord = kOfUnits ? "单位" : "物品";
  static constexpr std::string_view kCategory = kOfUnits ? "遍历单位组" : "遍历物品组";

  Ref<AbstractAction> Action = Nothing();

  void ToFunctionText(EventStringBuilder& sw) const override {
    sw.AppendForEach([&] { EventExternalizable::ToFunctionText(sw); }, [&] { sw.AppendLine(Action); });
  }

  // The visitor of the set. An object of another kind gets its pass with an empty element.
  auto EachPass(const ZoneScope& scope) const {
    // The visitor holds `scope` by reference, so it must not be kept beyond DoAction.
    return [this, &scope](const Ref<IZoneObject>& object) {
      // A copy for each pass keeps the element out of the arguments of the enclosing action and of
      // the other passes, so loops can be nested.
      const auto pass = scope.args.Copy();
      if constexpr (kOfUnits) {
        pass->IteratingUnit = As<IZoneUnit>(object);
      } else {
        pass->IteratingItem = As<IZoneItem>(object);
      }
      Action->DoAction(scope.api, pass);
      return false;
    };
  }
};

// Has a pass for every object in the cylinder, whether unit or item.
template <class Element>
struct EveryRanged final : Iteration<Element> {
  using Loop = Iteration<Element>;
  Ref<PositionValue> Position = Origin();
  float Range = 10;
  float Height = 1;

  QUARN_NODE(EveryRanged) {
    d.Named(d.Join({"EveryRanged", Loop::kName, "DoAction"}));
    d.Node(d.Join({"遍历坐标半径范围内所有", Loop::kWord}), Loop::kCategory,
           d.Join({"坐标({Position})半径({Range})范围内的", Loop::kWord}));
    QUARN_FIELD(Position, "坐标");
    QUARN_FIELD(Range, "半径");
    QUARN_FIELD(Height, "高度");
    QUARN_FIELD(Action, "动作");
  }
  void DoAction(const ZoneScope& scope) const override {
    // With 2 items and 3 units in the cylinder, the item form runs its action 5 times, 3 of them
    // with an empty IteratingItem. `this->` is needed because the base depends on Element.
    scope.Zone().ForEachObjectsInCylinder({scope.Value(Position), Range, Height}, this->EachPass(scope));
  }
};

template <class Element>
struct EveryInRegion final : Iteration<Element> {
  using Loop = Iteration<Element>;
  Ref<FlagValue> Region = Make<FlagValue, "EditorRegion">();

  QUARN_NODE(EveryInRegion) {
    d.Named(d.Join({"Every", Loop::kName, "InRegionDoAction"}));
    d.Node(d.Join({"遍历区域内所有", Loop::kWord}), Loop::kCategory, d.Join({"区域({Region})内的", Loop::kWord}));
    QUARN_FIELD(Region, "区域");
    QUARN_FIELD(Action, "动作");
  }
  void DoAction(const ZoneScope& scope) const override {
    const Ref<IEditRegion> region = scope.ValueAs<IEditRegion>(Region);
    // Unlike the cylinder, the region is told which kind of element is wanted. A flag that is no
    // region gives null, and the action then has no pass.
    if (region) region->ForEachObjectsInRegion<Element>(this->EachPass(scope));
  }
};

// Asks the region for the units it has spawned, not for those that are in it.
struct EverySpawnedUnitInRegionDoAction final : Iteration<IZoneUnit> {
  Ref<FlagValue> Region = Make<FlagValue, "EditorRegion">();

  QUARN_NODE(EverySpawnedUnitInRegionDoAction) {
    d.Node("遍历区域产生的所有单位", kCategory, "区域({Region})产生的单位");
    QUARN_FIELD(Region, "区域");
    QUARN_FIELD(Action, "动作");
  }
  void DoAction(const ZoneScope& scope) const override {
    const auto region = scope.ValueAs<IEditRegion>(Region);
    if (region) region->ForEachSpawnedObjectsInRegion<IZoneUnit>(EachPass(scope));
  }
};

struct EveryForceUnitDoAction final : Iteration<IZoneUnit> {
  Ref<IntegerValue> SelectForce = Literal(0);

  QUARN_NODE(EveryForceUnitDoAction) {
    d.Node("遍历某个阵营所有单位", kCategory, "所有阵营{SelectForce}的单位");
    QUARN_FIELD(SelectForce, "阵营");
    QUARN_FIELD(Action, "动作");
  }
  void DoAction(const ZoneScope& scope) const override {
    scope.Zone().ForEachForceUnits(scope.Force(SelectForce), EachPass(scope));
  }
};

}  // namespace

void AddIterationActions(Catalogue& nodes) {
  AddNodes<EveryRanged<IZoneItem>, EveryInRegion<IZoneItem>, EveryForceUnitDoAction, EveryRanged<IZoneUnit>,
           EveryInRegion<IZoneUnit>, EverySpawnedUnitInRegionDoAction>(nodes.module);
}

}  // namespace QuarnCore::GameData::EventTrigger
