/*
 * Adds the nodes that move players into and out of layers and ask about the layer that a unit is
 * in. Most queries go through AddLayerQuery, which fetches the owner's layer first and evaluates
 * the other operands only if there is one. The enter action has the zone create a layer for the
 * player, and the leave action clears the player's status; both affect what the queries then read.
 */
#include "zone/trigger/bases/catalogue.h"

// A player's private layer of the zone. The actions that add into one are among the spawn actions, its triggers among
// the zone's happenings.
namespace QuarnCore::GameData::EventTrigger {
namespace {

constexpr std::string_view kLayers = "位面";

// A unit that is missing counts as one without a layer.
struct UnitEqualAOIStatus final : ZoneBooleanValue {
  // Starts as an empty list, for which the result is true, as it is for a single unit.
  NodeList<UnitValue> Units = NewList<UnitValue>();

  QUARN_NODE(UnitEqualAOIStatus) {
    d.Node("单位位面是否一致", kLayers, "单位位面是否一致");
    QUARN_FIELD(Units, "单位", ListAttribute(Types<UnitValue>));
  }
  bool GetValue(const ZoneScope& scope) const override {
    // Each layer is compared with the one before it, which is enough because equality carries
    // along the list. Layers A, A, none give false at the third unit; none, none give true. Units
    // after the first difference are not evaluated.
    Ref<IAoiStatus> before;
    for (const Ref<UnitValue>& node : *Units) {
      const auto unit = node ? scope.Value(node) : nullptr;
      const auto layer = unit ? unit->AoiStatus() : nullptr;
      // The first unit has no predecessor. Without the address test, its layer would be compared
      // with the initial null, and any list starting with a unit in a layer would give false.
      if (&node != Units->begin() && layer != before) return false;
      before = layer;
    }
    return true;
  }
};

// A value about the layer of the unit "Owner". `ask` gets the layer, and the nodes of the other operands.
template <class Family, class Ask, class... Operands>
void AddLayerQuery(Catalogue& nodes, const NodeTexts& texts, Ask, const Operands&... operands) {
  // Only the type of `ask` is used: the inner lambda makes a new one with Ask(), so it must not
  // capture anything. Later() hands over the operands as nodes, which `ask` evaluates itself with
  // the scope.
  nodes.Value<Family>(texts, Unit("Owner", "宿主"), operands.Later()...)
      .Gives([](auto& scope, auto& owner, auto&... asked) {
        const auto layer = owner->AoiStatus();
        // A unit outside any layer gives 0 from a count and none from a search.
        return layer ? Ask()(scope, *layer, asked...) : typename Family::Result();
      });
}

// A force is compared as a whole integer here.
void AddLayerQueries(Catalogue& nodes) {
  // These two are shared by several queries below, so a change to a field name or default here
  // reaches all of them.
  const auto aForce = Given("Force", "指定Force", MakeAs<IntegerValue, ZoneIntegerValue, "UnitForce">);
  const auto aTemplate =
      Given("TemplateID", "指定TemplateID", MakeAs<IntegerValue, ZoneIntegerValue, "UnitTemplateID">);
  AddLayerQuery<ZoneIntegerValue>(
      nodes, {"GetAOIUnitCount", "位面内单位数", kLayers, "({Owner})位面内单位数"},
      [](auto& scope, auto& layer, auto& forceNode, auto& id) {
        // Evaluated in a statement of its own, so that the force comes before the template id; C++
        // leaves the order of evaluation among the arguments of one call open. The value stays an
        // int32_t: 257 is compared as 257, while ZoneScope::Force would make it 1.
        const int32_t force = scope.Value(forceNode);
        return layer.GetUnitCountByForceTemplateID(force, scope.Value(id));
      },
      aForce, aTemplate);
  AddLayerQuery<ZoneIntegerValue>(
      nodes, {"GetAOIUnitCountByForce", "位面内单位数ByForce", kLayers, "({Owner})位面内(Force={Force})单位数"},
      [](auto& scope, auto& layer, auto& force) { return layer.GetUnitCountByForce(scope.Value(force)); }, aForce);
  AddLayerQuery<ZoneIntegerValue>(
      nodes,
      {"GetAOIUnitCountByTemplateID", "位面内单位数ByTemplateID", kLayers, "({Owner})位面内(模板={TemplateID})单位数"},
      [](auto& scope, auto& layer, auto& id) { return layer.GetUnitCountByTemplateID(scope.Value(id)); }, aTemplate);
  AddLayerQuery<UnitValue>(
      nodes,
      {"GetAOIUnitByTemplateID", "找到单位所属位面的单位ByTemplateID", kLayers,
       "({Owner})位面内(TemplateID={TemplateID})的单位"},
      [](auto& scope, auto& layer, auto& id) { return layer.FindUnitByTemplateID(scope.Value(id)); }, aTemplate);
  AddLayerQuery<UnitValue>(
      nodes, {"GetAOIUnitByName", "找到单位所属位面的单位ByName", kLayers, "({Owner})位面内(Name={Name})的单位"},
      [](auto& scope, auto& layer, auto& name) { return layer.FindUnitByName(scope.Value(name).AsText()); },
      String("Name", "指定Name", ""));
}

}  // namespace

void AddAoiNodes(Catalogue& nodes) {
  const auto aPlayer = Unit("Player", "玩家").As<IZonePlayer>();
  nodes.Action({"PlayerEnterAOI", "玩家进入位面", kLayers, "({Player})进入位面"}, aPlayer)
      .Does([](auto& scope, auto& player) { scope.Zone().CreateAOI(player); });
  nodes.Action({"PlayerLeaveAOI", "玩家离开位面", kLayers, "({Player})离开位面"}, aPlayer)
      .Does([](auto&, auto& player) { player->SetAoiStatus(nullptr); });

  // Despite its name, the field "Player" is not narrowed to IZonePlayer as it is in the actions
  // above, so a unit that is no player can be asked about too.
  nodes
      .Value<ZoneBooleanValue>({"UnitInAOIStatus", "单位是否在位面", kLayers, "单位({Player})是否在位面"},
                               Unit("Player"))
      .Gives([](auto&, auto& unit) { return unit->AoiStatus() != nullptr; });
  AddNodes<UnitEqualAOIStatus>(nodes.module);
  nodes.Value<UnitValue>({"UnitAOIOwnerUnit", "单位位面宿主", kLayers, "({Unit})位面宿主"}, Unit())
      .Gives([](auto&, auto& unit) {
        // The layer is tested before its owner is asked for, since a unit may be in none.
        const auto layer = unit->AoiStatus();
        return layer ? layer->Owner() : nullptr;
      });
  AddLayerQueries(nodes);
}

}  // namespace QuarnCore::GameData::EventTrigger
