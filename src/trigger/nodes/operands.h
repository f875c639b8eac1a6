#pragma once

#include <string_view>

#include "trigger/model/node_builder.h"
#include "trigger/nodes/core_values.h"
#include "trigger/runtime/formula_helper.h"

// What the source files of the catalogues share about the operands of nodes.
namespace QuarnCore::EventTrigger {

// Many nodes come in two forms: an operand is typed in, or given by a node. These two let one template serve both.
template <class Field, class T>
Field InitialOperand(T value) {
  if constexpr (kIsRef<Field>) {
    return Literal(value);
  } else {
    return value;
  }
}
template <class Field>
auto Evaluate(const Field& operand, EventExecutor& api, const IEventArguments& args) {
  if constexpr (kIsRef<Field>) {
    const AbstractValueOf<typename Field::element_type::Result>& node = *operand;
    return node.GetValue(api, args);
  } else {
    return operand;
  }
}

// The stored name of a field, and its label.
struct FieldTexts {
  std::string_view name;
  const char* label;
};

// A value of family Kind that compares two operands, or calculates with them. Both are evaluated, left first.
template <class Kind, class Operand, class Operator>
struct Operation : Kind {
  Ref<Operand> Left;
  Operator Op{};
  Ref<Operand> Right;

  explicit Operation(Ref<Operand> (*initial)()) : Left(initial()), Right(initial()) {}

  static void DescribeOperands(NodeBuilder& d, FieldTexts left, FieldTexts op, FieldTexts right) {
    d.Field(left.name, &Operation::Left, left.label);
    d.Field(op.name, &Operation::Op, op.label);
    d.Field(right.name, &Operation::Right, right.label);
  }
  using Kind::GetValue;
  typename Kind::Result GetValue(EventExecutor& api, const IEventArguments& args) const override {
    const auto left = Evaluate(Left, api, args);
    const auto right = Evaluate(Right, api, args);
    if constexpr (std::is_same_v<Operator, Formula::NumericOP> || std::is_same_v<Operator, Formula::BooleanOP>) {
      return Formula::FormulaHelper::Calculate(left, Op, right);
    } else {
      return Formula::FormulaHelper::Compare(left, Op, right);
    }
  }
};

// The literal of a family as its constructor makes it.
template <class Value>
Ref<Value> NewLiteral() {
  return NewNode<Value, typename Value::VALUE>();
}

}  // namespace QuarnCore::EventTrigger
