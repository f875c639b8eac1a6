/*
 * Provides the integer and real values: arithmetic, minimum and maximum, random draws, conversions
 * and the loop counter. What both kinds need is written once as templates and registered for each
 * by AddSharedNumberValues, with a row or a compile-time flag supplying the names. The random
 * nodes draw from the generator of the executor's API instead of keeping one of their own.
 */
#include "core/numbers/numbers.h"
#include "core/text/text_arg.h"
#include "trigger/nodes/catalogue.h"
#include "trigger/nodes/conversions.h"
#include "trigger/runtime/event_executor.h"

namespace QuarnCore::EventTrigger {
namespace {

// ---- For integers and reals alike ----

template <class Value>
struct Arithmetic final : Operation<Value, Value, Formula::NumericOP> {
  static constexpr bool kOfIntegers = std::is_same_v<Value, IntegerValue>;

  Arithmetic() : Operation<Value, Value, Formula::NumericOP>(NewLiteral) {}
  QUARN_NODE(Arithmetic) {
    // One template yields two node types, so each instantiation sets its own name here.
    d.Named(kOfIntegers ? "IntegerOP" : "RealOP");
    d.Nested(kOfIntegers ? "整形计算" : "小数计算", "数学", "({Value1}) {OP} ({Value2})");
    Arithmetic::DescribeOperands(d, {"Value1", "值1"}, {"OP", "运算符"}, {"Value2", "值2"});
  }
};

struct ExtremeRow : NodeTexts {
  bool smaller;
};
constexpr ExtremeRow kExtremes[] = {
    {{"MinFunction", "函数-返回最小值", "数学", "取{Value1}和{Value2}最小值"}, true},
    {{"MaxFunction", "函数-返回最大值", "数学", "取{Value1}和{Value2}最大值"}, false},
};

// NaN when either is.
template <class Value>
struct Extreme : Family<Value, ExtremeRow> {
  Ref<Value> Value1 = NewLiteral<Value>();
  Ref<Value> Value2 = NewLiteral<Value>();

  static void DescribeRow(NodeBuilder& d, const ExtremeRow& row) {
    row.Nested(d);
    d.Field("Value1", &Extreme::Value1, "值1");
    d.Field("Value2", &Extreme::Value2, "值2");
  }
  typename Value::Result GetValue(EventExecutor& api, const IEventArguments& args) const override {
    const auto a = Value1->GetValue(api, args);
    const auto b = Value2->GetValue(api, args);
    // The first test catches a NaN in a, the only value unequal to itself. If b is NaN, the
    // comparison is false and b is returned, so NaN comes through either way. With 3 and 7, the
    // minimum finds 3 below 7 and gives 3; the maximum finds 3 not above 7 and gives 7.
    return a != a || (this->row->smaller ? a < b : a > b) ? a : b;
  }
};

// ---- Integers ----

struct RandomInt final : IntegerValue {
  Ref<IntegerValue> Min = Literal(0);
  Ref<IntegerValue> Max = Literal(10);

  QUARN_NODE(RandomInt) {
    d.Nested("随机整形", "数学", "{Min}~{Max}(不包括)随机数");
    QUARN_FIELD(Min, "最小值");
    QUARN_FIELD(Max, "最大值(小于)");
  }
  int32_t GetValue(EventExecutor& api, const IEventArguments& args) const override {
    // Max is evaluated before Min, which fixes the order in which random values nested in them
    // draw.
    const int32_t max = Max->GetValue(api, args);
    const int32_t min = Min->GetValue(api, args);
    // Only a reversed range is refused; equal bounds pass on to the generator.
    if (min > max) throw ArgumentOutOfRangeError(FormatText("The minimum {0} is above the maximum {1}", min, max));
    return api.API().RandomN().Next(min, max);
  }
};

struct ConvertFromReal final : Conversion<IntegerValue, RealValue> {
  // The f suffix matters: a double would convert equally well to the bool, int32_t and float
  // overloads of Literal, and the call would be ambiguous.
  ConvertFromReal() : Conversion(Literal(20.0f)) {}
  QUARN_NODE(ConvertFromReal) { DescribeConversion(d, "从小数转换"); }
  int32_t GetValue(EventExecutor& api, const IEventArguments& args) const override {
    return TruncateToInt(Value->GetValue(api, args));
  }
};

struct PickingIteratorInt32 final : IntegerValue {
  QUARN_NODE(PickingIteratorInt32) { d.Nested("迭代中的整形", "循环迭代", "迭代中的整形"); }
  // Reads the counter that IteratorForInt32Action sets on each pass; in nested loops it is that of
  // the innermost one running.
  int32_t GetValue(EventExecutor&, const IEventArguments& args) const override { return args.IteratingInt32; }
};

// ---- Reals ----

struct RandomReal final : RealValue {
  QUARN_NODE(RandomReal) { d.Nested("随机小数", "数学", "介于0.0和1.0之间的随机数"); }
  float GetValue(EventExecutor& api, const IEventArguments&) const override {
    return static_cast<float>(api.API().RandomN().NextDouble());
  }
};

struct ConvertFromInteger final : Conversion<RealValue, IntegerValue> {
  ConvertFromInteger() : Conversion(Literal(10)) {}
  QUARN_NODE(ConvertFromInteger) { DescribeConversion(d, "从整数转换"); }
  float GetValue(EventExecutor& api, const IEventArguments& args) const override {
    // A float has 24 significant bits, so larger integers may be rounded: 16777217 becomes
    // 16777216.
    return static_cast<float>(Value->GetValue(api, args));
  }
};

template <class Value>
void AddSharedNumberValues(Module& module) {
  AddNodes<ParseFromString<Value>, Arithmetic<Value>>(module);
  AddFamily<Extreme<Value>, kExtremes>(module);
}

}  // namespace

// RandomInt is local to this file; the integer switch takes this function for its starting value.
Ref<IntegerValue> NewRandomInt() {
  return NewNode<IntegerValue, RandomInt>();
}

void AddNumberValues(Module& module) {
  AddSharedNumberValues<IntegerValue>(module);
  AddNodes<RandomInt, ConvertFromReal, PickingIteratorInt32>(module);
  AddSharedNumberValues<RealValue>(module);
  AddNodes<RandomReal, ConvertFromInteger>(module);
}

}  // namespace QuarnCore::EventTrigger
