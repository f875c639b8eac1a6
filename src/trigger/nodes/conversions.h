/*
 * Gives nodes that turn a value of one family into another a common Value field and description,
 * and builds on it a parser from strings for whichever target family it is instantiated with.
 */
#pragma once

#include "trigger/nodes/operands.h"
#include "trigger/runtime/value_conversions.h"

namespace QuarnCore::EventTrigger {

// A value of family To that is made from one of family From.
template <class To, class From>
struct Conversion : To {
  Ref<From> Value;

  explicit Conversion(Ref<From> initial) : Value(std::move(initial)) {}
  static void DescribeConversion(NodeBuilder& d, std::string_view menu, std::string_view sentence = "从{Value}转换") {
    d.Nested(menu, "转换", sentence);
    d.Field("Value", &Conversion::Value, "值");
  }
};

template <class To>
struct ParseFromString final : Conversion<To, StringValue> {
  ParseFromString() : Conversion<To, StringValue>(Literal("1")) {}
  QUARN_NODE(ParseFromString) { ParseFromString::DescribeConversion(d, "从字符串转换"); }
  typename To::Result GetValue(EventExecutor& api, const IEventArguments& args) const override {
    // Value lives in a base that depends on To, so the name is found only through this.
    return ParseValue<typename To::Result>(this->Value->GetValue(api, args));
  }
};

}  // namespace QuarnCore::EventTrigger
