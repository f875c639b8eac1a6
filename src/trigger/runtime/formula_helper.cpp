/*
 * Evaluates the comparisons, logic and arithmetic of formula nodes, and gives the words by which
 * their operators are shown. Comparisons first reduce both operands to an order or an equality,
 * and the two Holds functions then decide whether the operator accepts it. The evaluating
 * functions raise an exception for an operator outside its enumeration, whereas the ToString
 * functions go through OperatorWord, which reads the descriptions registered here. An enumerator
 * therefore needs its entry in the registration as well as its case in the evaluation.
 */
#include "trigger/runtime/formula_helper.h"

#include <cmath>

#include "core/text/text_arg.h"
#include "reflection/desc_attributes.h"

namespace QuarnCore::Formula {

QUARN_DESCRIBE_ENUM(NumericComparisonOP) {
  d.Enum("QuarnCore.Formula.NumericComparisonOP");
  QUARN_VALUE(EQUAL, DescAttribute("等于"));
  QUARN_VALUE(NOT_EQUAL, DescAttribute("不等于"));
  QUARN_VALUE(LESS_THAN, DescAttribute("小于"));
  QUARN_VALUE(LESS_THAN_OR_EQUAL, DescAttribute("小于或等于"));
  QUARN_VALUE(GREATER_THAN, DescAttribute("大于"));
  QUARN_VALUE(GREATER_THAN_OR_EQUAL, DescAttribute("大于或等于"));
}

QUARN_DESCRIBE_ENUM(ObjectComparisonOP) {
  d.Enum("QuarnCore.Formula.ObjectComparisonOP");
  QUARN_VALUE(EQUAL, DescAttribute("等于"));
  QUARN_VALUE(NOT_EQUAL, DescAttribute("不等于"));
}

QUARN_DESCRIBE_ENUM(BooleanOP) {
  d.Enum("QuarnCore.Formula.BooleanOP");
  QUARN_VALUE(EQUAL, DescAttribute("等于"));
  QUARN_VALUE(NOT_EQUAL, DescAttribute("不等于"));
  QUARN_VALUE(AND, DescAttribute("并且"));
  QUARN_VALUE(OR, DescAttribute("或者"));
  QUARN_VALUE(XOR, DescAttribute("异或"));
}

QUARN_DESCRIBE_ENUM(NumericOP) {
  d.Enum("QuarnCore.Formula.NumericOP");
  QUARN_VALUE(ADD, DescAttribute("+"));
  QUARN_VALUE(SUB, DescAttribute("-"));
  QUARN_VALUE(MUL, DescAttribute("*"));
  QUARN_VALUE(DIV, DescAttribute("/"));
  QUARN_VALUE(MOD, DescAttribute("%"));
}

namespace {

// Being noreturn, it may end a function that returns a value: the switches below have no default
// and reach it for an unlisted operator.
template <class Operator>
[[noreturn]] void FailUnknown(Operator op) {
  throw Exception(FormatText("{0}未识别的操作数: {1}", TypeOf<Operator>().Name(), op));
}

}  // namespace

// Just the sign of `order` counts: negative for a below b, zero for equal, positive for above.
// Comparing 2 with 5 gives -1, which LESS_THAN and NOT_EQUAL accept.
bool FormulaHelper::Holds(NumericComparisonOP op, int order) {
  switch (op) {
    case NumericComparisonOP::EQUAL:
      return order == 0;
    case NumericComparisonOP::NOT_EQUAL:
      return order != 0;
    case NumericComparisonOP::LESS_THAN:
      return order < 0;
    case NumericComparisonOP::LESS_THAN_OR_EQUAL:
      return order <= 0;
    case NumericComparisonOP::GREATER_THAN:
      return order > 0;
    case NumericComparisonOP::GREATER_THAN_OR_EQUAL:
      return order >= 0;
  }
  FailUnknown(op);
}

bool FormulaHelper::Holds(ObjectComparisonOP op, bool equal) {
  // Without this check an unknown operator would pass for NOT_EQUAL in the line below.
  if (op != ObjectComparisonOP::EQUAL && op != ObjectComparisonOP::NOT_EQUAL) FailUnknown(op);
  return equal == (op == ObjectComparisonOP::EQUAL);
}

bool FormulaHelper::Compare(float a, NumericComparisonOP op, float b) {
  // With a NaN both a > b and a < b are false, which would make it equal to any number. The NaN
  // flags give the order instead: NaN against 1 is 0 - 1 = -1, and two NaNs give 0.
  return Holds(op, std::isunordered(a, b) ? std::isnan(b) - std::isnan(a) : (a > b) - (a < b));
}

bool FormulaHelper::Calculate(bool a, BooleanOP op, bool b) {
  switch (op) {
    case BooleanOP::EQUAL:
      return a == b;
    case BooleanOP::NOT_EQUAL:
    case BooleanOP::XOR:
      return a != b;
    case BooleanOP::AND:
      return a && b;
    case BooleanOP::OR:
      return a || b;
  }
  FailUnknown(op);
}

bool FormulaHelper::Calculate(FunctionRef<bool()> a, BooleanOP op, FunctionRef<bool()> b) {
  // Checked before `a` runs, so an unknown operator has no side effects. The test needs EQUAL to
  // stay the first enumerator and XOR the last.
  if (op < BooleanOP::EQUAL || op > BooleanOP::XOR) FailUnknown(op);
  const bool first = a();
  // True decides OR and false decides AND, so `b` is not called then. The other operators need
  // both sides.
  if (op == (first ? BooleanOP::OR : BooleanOP::AND)) return first;
  return Calculate(first, op, b());
}

int32_t FormulaHelper::Calculate(int32_t a, NumericOP op, int32_t b) {
  const int64_t wide = a;  // the smallest number divided by -1 would trap in 32 bits
  switch (op) {
    case NumericOP::ADD:
      // The cast keeps the low 32 bits: 2147483647 + 1 becomes -2147483648.
      return static_cast<int32_t>(wide + b);
    case NumericOP::SUB:
      return static_cast<int32_t>(wide - b);
    case NumericOP::MUL:
      return static_cast<int32_t>(wide * b);
    case NumericOP::DIV:
      return b == 0 ? 0 : static_cast<int32_t>(wide / b);
    case NumericOP::MOD:
      // The remainder has the sign of `a`: -7 % 3 is -1.
      return b == 0 ? a : static_cast<int32_t>(wide % b);
  }
  FailUnknown(op);
}

float FormulaHelper::Calculate(float a, NumericOP op, float b) {
  switch (op) {
    case NumericOP::ADD:
      return a + b;
    case NumericOP::SUB:
      return a - b;
    case NumericOP::MUL:
      return a * b;
    case NumericOP::DIV:
      // Unlike the integer version, zero is not special here: 1 / 0 is infinity, and fmod by 0
      // gives NaN.
      return a / b;
    case NumericOP::MOD:
      return std::fmod(a, b);
  }
  FailUnknown(op);
}

std::string_view FormulaHelper::OperatorWord(const Any& op) {
  if (!op.Is<NumericComparisonOP>() && !op.Is<ObjectComparisonOP>() && !op.Is<BooleanOP>() && !op.Is<NumericOP>()) {
    return {};
  }
  // The enumerator is looked up by its number, so one path serves all four enumerations. A found
  // member must carry a DescAttribute, as its text is read directly.
  const EnumValueInfo* member = op.GetType()->FindEnumValue(static_cast<int64_t>(op.Bits()));
  return member ? member->Get<DescAttribute>()->Desc : " nop ";
}

std::string_view FormulaHelper::ToString(NumericComparisonOP op) {
  return OperatorWord(op);
}

std::string_view FormulaHelper::ToString(ObjectComparisonOP op) {
  return OperatorWord(op);
}

std::string_view FormulaHelper::ToString(BooleanOP op) {
  return OperatorWord(op);
}

std::string_view FormulaHelper::ToString(NumericOP op) {
  return OperatorWord(op);
}

}  // namespace QuarnCore::Formula
