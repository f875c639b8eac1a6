/*
 * Makes the operands that catalogue entries use most, each with a function that creates its
 * starting value. That function runs for every new node, so nodes do not share a starting literal.
 */
#include "zone/trigger/bases/operands.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

template <class Family, class T>
NodeOperand<Family> StartingAsLiteral(std::string_view name, std::string_view label, T initial) {
  return {name, DescAttribute(label), [initial] { return Literal(initial); }};
}

}  // namespace

NodeOperand<BooleanValue> Boolean(std::string_view name, std::string_view label, bool initial) {
  return StartingAsLiteral<BooleanValue>(name, label, initial);
}

NodeOperand<IntegerValue> Integer(std::string_view name, std::string_view label, int32_t initial) {
  return StartingAsLiteral<IntegerValue>(name, label, initial);
}

NodeOperand<RealValue> Real(std::string_view name, std::string_view label, float initial) {
  return StartingAsLiteral<RealValue>(name, label, initial);
}

// Only the pointer is captured, so `initial` must outlive the operand, as a string literal does.
NodeOperand<StringValue> String(std::string_view name, std::string_view label, const char* initial) {
  return StartingAsLiteral<StringValue>(name, label, initial);
}

NodeOperand<UnitValue> Unit(std::string_view name, std::string_view label) {
  return Given(name, label, TriggingUnit);
}

NodeOperand<PositionValue> Position(std::string_view name, std::string_view label) {
  return Given(name, label, Origin);
}

// A flag of another kind, such as an area, counts as missing, and the function of the node is then
// not called.
Operand<Ref<FlagValue>, Ref<IEditRegion>> Region() {
  return Given("Region", "区域", Make<FlagValue, "EditorRegion">).As<IEditRegion>();
}

}  // namespace QuarnCore::GameData::EventTrigger
