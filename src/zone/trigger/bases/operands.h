#pragma once

#include <functional>
#include <optional>

#include "zone/data/records/field_marks.h"
#include "zone/trigger/bases/zone_values.h"

// The fields of the nodes that a Catalogue defines.
namespace QuarnCore::GameData::EventTrigger {

struct NoMark {};

// A field of type F, which the node's function is handed as a V.
template <class F, class V, class M = NoMark>
struct Operand {
  using Field = F;
  using Value = V;

  std::string_view name;
  std::optional<DescAttribute> label;
  std::function<F()> initial;
  M mark{};

  // Counts an object of another kind as missing.
  template <class T>
  Operand<F, Ref<T>, M> As() const {
    return {name, label, initial, mark};
  }
  // Hands over the node itself: for an operand that is evaluated out of turn, not always, or that may be missing.
  Operand<F, F, M> Later() const { return {name, label, initial, mark}; }
  template <class Mark>
  Operand<F, V, Mark> Marked(Mark with) const {
    return {name, label, initial, with};
  }
  Operand Unlabelled() const { return {name, std::nullopt, initial, mark}; }
};

template <class Family>
using NodeOperand = Operand<Ref<Family>, typename Family::Result>;

// A value that is typed in.
template <class T>
Operand<T, T> Plain(std::string_view name, std::string_view label, T initial = T()) {
  return {name, DescAttribute(label), [initial] { return initial; }};
}
template <class Template>
Operand<int32_t, int32_t, Zone::TemplateIDAttribute> TemplateID(std::string_view name, std::string_view label) {
  return Plain<int32_t>(name, label).Marked(Zone::TemplateIDAttribute(&TypeOf<Template>));
}

// A record that is edited in place; each node starts with a new one.
template <class T>
Operand<Ref<T>, Ref<T>> Record(std::string_view name, std::string_view label) {
  return {name, DescAttribute(label), New<T>};
}

// A node that starts as what `initial` makes.
template <class Family>
NodeOperand<Family> Given(std::string_view name, std::string_view label, Ref<Family> (*initial)()) {
  return {name, DescAttribute(label), initial};
}
// A node that starts as a literal.
NodeOperand<BooleanValue> Boolean(std::string_view name, std::string_view label, bool initial);
NodeOperand<IntegerValue> Integer(std::string_view name, std::string_view label, int32_t initial);
NodeOperand<RealValue> Real(std::string_view name, std::string_view label, float initial);
NodeOperand<StringValue> String(std::string_view name, std::string_view label, const char* initial);

// These start as the triggering unit, as (0, 0, 0), and as the region without a name.
NodeOperand<UnitValue> Unit(std::string_view name = "Unit", std::string_view label = "单位");
NodeOperand<PositionValue> Position(std::string_view name, std::string_view label);
Operand<Ref<FlagValue>, Ref<IEditRegion>> Region();

// A field that takes only the node that names a flag of this kind.
template <class Kind>
auto NamedFlag(std::string_view name, std::string_view label) {
  using Node = FlagValue::Editor<Kind>;
  return Given(name, label, NewNode<Node, Node>).template As<Kind>();
}

}  // namespace QuarnCore::GameData::EventTrigger
