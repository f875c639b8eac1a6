/*
 * Adds the nodes that declare, read and set variables. A kind is a struct that bundles a value
 * class, its forms, its words and an initial value; AddVariables takes the zone's four kinds as
 * they are, while AddUnitVariables builds setters and readers on a unit for these and for strings,
 * integers, reals and booleans. A setter wraps the value in Any and stores it under a text key,
 * and a reader asks for it back as the result type of its family. Both come in two forms, one with
 * a typed key and one whose key is given by a node.
 */
#include "trigger/nodes/variables.h"

#include "zone/trigger/bases/catalogue.h"
#include "zone/trigger/bases/core_forms.h"

// The variables of the scene and of an event for the zone's own kinds of value, and those of units for all kinds.
namespace QuarnCore::GameData::EventTrigger {
namespace {

// Base of the zone's kinds. A kind derives from it and adds kWords; it may hide Initial() with a
// version of its own, which works because callers name the kind itself and nothing here is
// virtual.
template <class V>
struct ZoneKind {
  using Value = V;
  using Reader = CoreFormValue<V>;
  using Setter = CoreFormAction;
  using Declaration = LocalVar;
  // A new operand starts as "NA", so V needs a value of that name unless the kind hides this
  // function.
  static Ref<V> Initial() { return Make<V, "NA">(); }
};

struct UnitKind : ZoneKind<UnitValue> {
  static constexpr KindWords kWords{"Unit", "Unit", "设置单位"};
};
struct FlagKind : ZoneKind<FlagValue> {
  static constexpr KindWords kWords{"Flag", "Flag", "设置Flag"};
};
struct GroundItemKind : ZoneKind<ItemValue> {
  static constexpr KindWords kWords{"Item", "Item", "设置物品"};
};
struct PositionKind : ZoneKind<PositionValue> {
  static constexpr KindWords kWords{"Position", "Position", "设置位置坐标"};
  // Hides the base's version, so position variables start at the origin and not at "NA".
  static Ref<PositionValue> Initial() { return Origin(); }
};

// A name that is typed in creates the variable of a unit; one that a node gives only changes one that is there.
template <class Kind>
void AddUnitVariableSetters(Catalogue& nodes) {
  constexpr std::string_view kSentence = "单位({Unit})设置变量\"{Key}\"={Value}";
  const std::string name = FormatText("SetUnit{0}", Kind::kWords.set);
  // The body evaluates the value itself and stores whatever comes out, a missing one included.
  const auto aValue = Given("Value", "变量值", Kind::Initial).Later();
  const auto toClient = Plain("SyncToClient", "是否同步到客户端（如果需要客户端显示，则填True）", true);

  nodes
      .Action({name, Kind::kWords.menu, "设置 - 单位变量", kSentence}, aValue, Plain<Text>("Key", "变量名", "VarName"),
              Unit(), toClient)
      .Does([](auto& scope, auto& value, auto& key, auto& unit, bool sync) {
        unit->AddEnvironmentVar(key, Any(scope.Value(value)), sync);
      });
  // The suffix keeps the two forms apart: the unit kind yields "SetUnitUnit" and
  // "SetUnitUnitStringValueKey".
  nodes
      .Action({name + "StringValueKey", Kind::kWords.menu, "设置 - 单位变量(变量索引)", kSentence}, aValue,
              String("Key", "变量名", "VarName").Later(), Unit().Later(), toClient)
      .Does([](auto& scope, auto& value, auto& keyNode, auto& unitNode, bool sync) {
        const auto unit = scope.Value(unitNode);
        const SharedText key = scope.Value(keyNode);
        // Without a unit or a key nothing happens, and the value is not even evaluated. The key is
        // a pointer here, so the test has to come before *key.
        if (unit && key) unit->SetEnvironmentVar(*key, Any(scope.Value(value)), sync);
      });
}

// Family is separate from Kind because a basic kind is read through the zone's own value class,
// such as ZoneStringValue for StringKind. The zone's kinds name no family and fall back to
// Kind::Value.
template <class Kind, class Family>
void AddUnitVariableReaders(Catalogue& nodes) {
  using Result = typename Family::Result;
  constexpr std::string_view kSentence = "获取单位({Unit})变量\"{Key}\"";
  const std::string name = FormatText("GetUnitAs{0}", Kind::kWords.get);

  nodes.Value<Family>({name, "单位变量", "单位 - 变量", kSentence}, Plain<Text>("Key", "变量名", "VarName"), Unit())
      .Gives([](auto&, auto& key, const Ref<IZoneUnit>& unit) { return unit->GetEnvironmentVarAs<Result>(key); });
  nodes
      .Value<Family>({name + "StringValueKey", "单位变量", "单位 - 变量(变量索引)", kSentence},
                     String("Key", "变量名", "VarName").Later(), Unit().Later())
      .Gives([](auto& scope, auto& keyNode, auto& unitNode) {
        const Ref<IZoneUnit> unit = scope.Value(unitNode);
        const SharedText key = scope.Value(keyNode);
        // Both branches must yield Result, so a missing unit or key is answered with the typed
        // "missing" value.
        return unit && key ? unit->GetEnvironmentVarAs<Result>(*key) : Defined::Missing<Result>();
      });
}

template <class Kind, class Family = typename Kind::Value>
void AddUnitVariables(Catalogue& nodes) {
  AddUnitVariableSetters<Kind>(nodes);
  AddUnitVariableReaders<Kind, Family>(nodes);
}

}  // namespace

void AddZoneVariables(Catalogue& nodes) {
  AddVariables<UnitKind, FlagKind, GroundItemKind, PositionKind>(nodes.module);

  AddUnitVariables<StringKind, ZoneStringValue>(nodes);
  AddUnitVariables<IntegerKind, ZoneIntegerValue>(nodes);
  AddUnitVariables<RealKind, ZoneRealValue>(nodes);
  AddUnitVariables<BooleanKind, ZoneBooleanValue>(nodes);
  AddUnitVariables<UnitKind>(nodes);
  AddUnitVariables<FlagKind>(nodes);
  AddUnitVariables<GroundItemKind>(nodes);
  AddUnitVariables<PositionKind>(nodes);
}

}  // namespace QuarnCore::GameData::EventTrigger
