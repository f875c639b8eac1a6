#pragma once

#include <algorithm>

#include "zone/data/templates/aura_template.h"
#include "zone/data/templates/buff_template.h"
#include "zone/data/templates/item_template.h"
#include "zone/data/templates/skill_template.h"
#include "zone/data/templates/spell_template.h"
#include "zone/trigger/bases/zone_nodes.h"

// The families of the zone's values. One that can't find what it names gives none, 0, false, or "no position" (NaN).
namespace QuarnCore::GameData::EventTrigger {

// Turns the engine's evaluation of a value of family Core into one with a ZoneScope.
template <class Core>
struct EvaluatedInZone : Core {
  using Result = typename Core::Result;
  Result GetValue(EventExecutor& api, const IEventArguments& args) const override {
    return GetValue(ZoneScope(api, args));
  }
  virtual Result GetValue(const ZoneScope& scope) const = 0;
};

// ---- Those that can stand wherever a value of the core can ----

struct ZoneBooleanValue : EvaluatedInZone<BooleanValue> {
  QUARN_NODE_BASE(ZoneBooleanValue);
};
struct ZoneIntegerValue : EvaluatedInZone<IntegerValue> {
  QUARN_NODE_BASE(ZoneIntegerValue);
};
struct ZoneRealValue : EvaluatedInZone<RealValue> {
  QUARN_NODE_BASE(ZoneRealValue);
};
struct ZoneStringValue : EvaluatedInZone<StringValue> {
  QUARN_NODE_BASE(ZoneStringValue);
};

// ---- Objects, positions and templates ----

template <class T>
struct ZoneAbstractValue : EvaluatedInZone<AbstractValueOf<T>> {
  template <class D>
  static void Describe(D& d) {
    d.Class(ClosedTypeName(ZoneNodeName("ZoneAbstractValue"), {&TypeOf<T>()}), Base<AbstractValueOf<T>>);
  }
};

struct UnitValue : ZoneAbstractValue<Ref<IZoneUnit>> {
  QUARN_NODE_BASE(UnitValue);
};
struct ItemValue : ZoneAbstractValue<Ref<IZoneItem>> {
  QUARN_NODE_BASE(ItemValue);
};
struct FlagValue : ZoneAbstractValue<Ref<IEditFlag>> {
  // The flag of that kind with a name; some fields take no other node.
  template <class Kind>
  struct Editor;
  using EditorRegion = Editor<IEditRegion>;
  using EditorPoint = Editor<IEditWayPoint>;
  using EditorDecoration = Editor<IEditDecoration>;
  using EditorArea = Editor<IEditArea>;

  QUARN_NODE_BASE(FlagValue);
};
struct PositionValue : ZoneAbstractValue<Vector3> {
  QUARN_NODE_BASE(PositionValue);
};
struct BuffTemplateValue : ZoneAbstractValue<Ref<Zone::BuffTemplate>> {
  QUARN_NODE_BASE(BuffTemplateValue);
};
struct ItemTemplateValue : ZoneAbstractValue<Ref<Zone::ItemTemplate>> {
  QUARN_NODE_BASE(ItemTemplateValue);
};
struct SkillTemplateValue : ZoneAbstractValue<Ref<Zone::SkillTemplate>> {
  QUARN_NODE_BASE(SkillTemplateValue);
};
struct SpellTemplateValue : ZoneAbstractValue<Ref<Zone::SpellTemplate>> {
  QUARN_NODE_BASE(SpellTemplateValue);
};
struct AuraTemplateValue : ZoneAbstractValue<Ref<Zone::AuraTemplate>> {
  QUARN_NODE_BASE(AuraTemplateValue);
};

template <class Kind>
struct FlagValue::Editor final : FlagValue {
  // In a field of its own class, one without a name is an empty element in XML, which is read as none.
  using MayBeMissing = void;

  Text EditorName;

  Result GetValue(const ZoneScope& scope) const override { return scope.Zone().GetFlag<Kind>(EditorName); }
  QUARN_NODE(Editor);
};
template <>
void FlagValue::EditorRegion::DescribeNode(NodeBuilder& d);
template <>
void FlagValue::EditorPoint::DescribeNode(NodeBuilder& d);
template <>
void FlagValue::EditorDecoration::DescribeNode(NodeBuilder& d);
template <>
void FlagValue::EditorArea::DescribeNode(NodeBuilder& d);

// ---- New nodes, above all for the defaults of fields ----

// The node class of that name that is nested in a family.
const Type& NestedNodeType(const Type& family, std::string_view name);

template <size_t kSize>
struct NodeName {
  char letters[kSize];
  constexpr NodeName(const char (&name)[kSize]) { std::copy_n(name, kSize, letters); }
};

// `Make<UnitValue, "Trigging">()` is a new UnitValue.Trigging.
template <class Family, NodeName kName>
Ref<Family> Make() {
  static const Type& type = NestedNodeType(TypeOf<Family>(), kName.letters);
  const Any node = type.Create();
  return Ref<Family>(node.Pointer(), static_cast<Family*>(static_cast<Object*>(node.Address())));
}

// The same for a field of a wider family.
template <class Field, class Family, NodeName kName>
Ref<Field> MakeAs() {
  return Make<Family, kName>();
}

// The two defaults that most fields have.
Ref<UnitValue> TriggingUnit();
Ref<PositionValue> Origin();

}  // namespace QuarnCore::GameData::EventTrigger
