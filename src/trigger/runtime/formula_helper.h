#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <string_view>

#include "core/function_ref.h"
#include "reflection/type.h"

// The operators that nodes offer. A value outside its enumeration is an error, and reads " nop ".
namespace QuarnCore::Formula {

enum class NumericComparisonOP { EQUAL, NOT_EQUAL, LESS_THAN, LESS_THAN_OR_EQUAL, GREATER_THAN, GREATER_THAN_OR_EQUAL };
enum class ObjectComparisonOP { EQUAL, NOT_EQUAL };
enum class BooleanOP { EQUAL, NOT_EQUAL, AND, OR, XOR };
enum class NumericOP { ADD, SUB, MUL, DIV, MOD };
QUARN_DESCRIBED_ENUM(NumericComparisonOP);
QUARN_DESCRIBED_ENUM(ObjectComparisonOP);
QUARN_DESCRIBED_ENUM(BooleanOP);
QUARN_DESCRIBED_ENUM(NumericOP);

class FormulaHelper {
 public:
  template <std::totally_ordered T>
  static bool Compare(const T& a, NumericComparisonOP op, const T& b) {
    return Holds(op, (a > b) - (a < b));
  }
  // NaN equals NaN and lies below every number.
  static bool Compare(float a, NumericComparisonOP op, float b);
  // By the values' own equality.
  template <std::equality_comparable T>
  static bool Compare(const T& a, ObjectComparisonOP op, const T& b) {
    return Holds(op, a == b);
  }

  static bool Calculate(bool a, BooleanOP op, bool b);
  // Asks `a` first, and `b` only when the result needs it.
  static bool Calculate(FunctionRef<bool()> a, BooleanOP op, FunctionRef<bool()> b);
  // Wraps on overflow; a / 0 is 0 and a % 0 is a.
  static int32_t Calculate(int32_t a, NumericOP op, int32_t b);
  static float Calculate(float a, NumericOP op, float b);

  // The editor's word.
  static std::string_view ToString(NumericComparisonOP op);
  static std::string_view ToString(ObjectComparisonOP op);
  static std::string_view ToString(BooleanOP op);
  static std::string_view ToString(NumericOP op);
  // The same for a value of any kind; empty for one that is no operator.
  static std::string_view OperatorWord(const Any& op);

 private:
  static bool Holds(NumericComparisonOP op, int order);
  static bool Holds(ObjectComparisonOP op, bool equal);
};

}  // namespace QuarnCore::Formula
