/*
 * Provides the boolean values that conditions and other nodes evaluate: a percentage chance, logic
 * over other booleans, comparisons, string tests and whether a trigger is active. Each node
 * describes its fields and sentence to a NodeBuilder and works out its answer in GetValue, which
 * passes the executor and arguments on to the operand nodes. The plain comparisons inherit that
 * step from Operation, and the string tests share one class whose row in a constant table supplies
 * the names and the predicate. AddBooleanValues registers the nodes, and NewBooleanComparison
 * hands other files a comparison without showing its type.
 */
#include "core/numbers/random_utils.h"
#include "reflection/access/conversions.h"
#include "trigger/nodes/catalogue.h"
#include "trigger/nodes/conversions.h"
#include "trigger/runtime/event_executor.h"
#include "trigger/sentences/event_string_builder.h"

namespace QuarnCore::EventTrigger {
namespace {

using Formula::BooleanOP;
using Formula::FormulaHelper;
using Formula::NumericComparisonOP;
using Formula::ObjectComparisonOP;

struct RandomPercent final : BooleanValue {
  Ref<RealValue> Percent = Literal(50.0f);

  QUARN_NODE(RandomPercent) {
    d.Nested("百分比几率", "几率", "{Percent}%几率");
    QUARN_FIELD(Percent, "百分比几率");
  }
  bool GetValue(EventExecutor& api, const IEventArguments& args) const override {
    const float percent = Percent->GetValue(api, args);
    // A percentage of 0 or less, or NaN, is false without a draw, so it leaves the random sequence
    // where it was.
    return percent > 0 && CUtils::RandomPercent(api.API().RandomN(), percent);
  }
};

// ---- Logic ----

// Evaluates every case, whatever those before gave.
struct BooleanOperatorGroup final : BooleanValue {
  BooleanOP Op = BooleanOP::EQUAL;
  NodeList<BooleanValue> Cases = NewList<BooleanValue>();

  QUARN_NODE(BooleanOperatorGroup) {
    d.Nested("布尔运算组", "比较");
    QUARN_FIELD(Op, "运算符");
    QUARN_FIELD(Cases, "布尔集合", ListAttribute(Types<BooleanValue>));
  }
  void ToFunctionText(EventStringBuilder& sw) const override {
    sw.AppendLine("布尔集合").IndentBegin("(");
    for (const Ref<BooleanValue>& each : *Cases) {
      // The address tells the first element apart, so the operator is printed between cases and
      // not before the first.
      if (&each != Cases->begin()) sw.Append(" ").AppendKeyword(CUtils::EnumToString(Op)).Append(" ");
      sw.AppendLine(each);
    }
    sw.IndentEnd(")");
  }
  bool GetValue(EventExecutor& api, const IEventArguments& args) const override {
    bool result = false;
    for (const Ref<BooleanValue>& each : *Cases) {
      const bool value = each->GetValue(api, args);
      // Folds from the left: cases a, b and c give (a Op b) Op c. The first value replaces the
      // initial false instead of being combined with it, which would distort an operator such as
      // EQUAL. An empty list stays false.
      result = &each == Cases->begin() ? value : FormulaHelper::Calculate(result, Op, value);
    }
    return result;
  }
};

// Leaves out the second operand when the first decides.
struct BooleanOperator final : Operation<BooleanValue, BooleanValue, BooleanOP> {
  BooleanOperator() : Operation(NewLiteral) {}
  QUARN_NODE(BooleanOperator) {
    d.Nested("布尔运算", "比较", "({Condition1}){Op}({Condition2})");
    DescribeOperands(d, {"Condition1", "值1"}, {"Op", "运算符"}, {"Condition2", "值2"});
  }
  bool GetValue(EventExecutor& api, const IEventArguments& args) const override {
    // Both operands go in as lambdas, so Calculate can settle the result from the left one without
    // running the right. A random draw or an error in the right operand then doesn't happen
    // either, unlike in BooleanOperatorGroup.
    return FormulaHelper::Calculate([&] { return Left->GetValue(api, args); }, Op,
                                    [&] { return Right->GetValue(api, args); });
  }
};

// ---- Comparisons ----

struct BooleanComparison final : Operation<BooleanValue, BooleanValue, ObjectComparisonOP> {
  // There is no GetValue here because Operation supplies it, along with Left, Op and Right. The
  // names given to DescribeOperands are the described ones; the members keep those of Operation.
  BooleanComparison() : Operation(NewLiteral) {}
  QUARN_NODE(BooleanComparison) {
    d.Nested("布尔比较", "比较", "({Condition1}){Op}({Condition2})");
    DescribeOperands(d, {"Condition1", "值1"}, {"Op", "比较符"}, {"Condition2", "值2"});
  }
};

struct StringComparison final : Operation<BooleanValue, StringValue, ObjectComparisonOP> {
  StringComparison() : Operation(NewLiteral) {}
  QUARN_NODE(StringComparison) {
    d.Nested("字符串比较", "比较", "({String1}){Op}({String2})");
    DescribeOperands(d, {"String1", "字符串1"}, {"Op", "比较符"}, {"String2", "字符串2"});
  }
};

struct RealComparison final : Operation<BooleanValue, RealValue, NumericComparisonOP> {
  RealComparison() : Operation(NewLiteral) {}
  QUARN_NODE(RealComparison) {
    d.Nested("小数比较", "比较", "({Value1}){Op}({Value2})");
    DescribeOperands(d, {"Value1", "值1"}, {"Op", "比较符"}, {"Value2", "值2"});
  }
};

struct IntegerComparison final : Operation<BooleanValue, IntegerValue, NumericComparisonOP> {
  IntegerComparison() : Operation(NewLiteral) {}
  QUARN_NODE(IntegerComparison) {
    d.Nested("整数比较", "比较", "({Value1}){Op}({Value2})");
    DescribeOperands(d, {"Value1", "值1"}, {"Op", "比较符"}, {"Value2", "值2"});
  }
};

struct StringTestRow : NodeTexts {
  FieldTexts part;
  // Takes the text first and the part second. Both are string views, so a swapped call would still
  // compile. The lambdas in the table capture nothing and therefore convert to this plain pointer.
  bool (*holds)(std::string_view text, std::string_view part);
};
constexpr StringTestRow kStringTests[] = {
    {{"StringContains", "字符串是否包含", "比较", "({String}).Contains({SubString})"},
     {"SubString", "子字符串"},
     [](std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }},
    {{"StringStartsWith", "字符串前缀比较", "比较", "({String}).StartsWith({Prefix})"},
     {"Prefix", "前缀"},
     [](std::string_view text, std::string_view part) { return text.starts_with(part); }},
    {{"StringEndsWith", "字符串后缀比较", "比较", "({String}).EndsWith({Suffix})"},
     {"Suffix", "后缀"},
     [](std::string_view text, std::string_view part) { return text.ends_with(part); }},
};

struct StringTest : Family<BooleanValue, StringTestRow> {
  Ref<StringValue> String = Literal("");
  Ref<StringValue> Part = Literal("");

  static void DescribeRow(NodeBuilder& d, const Row& row) {
    row.Nested(d);
    d.Field("String", &StringTest::String, "字符串");
    // The second field is stored in Part whatever the row calls it: SubString, Prefix or Suffix.
    d.Field(row.part.name, &StringTest::Part, row.part.label);
  }
  bool GetValue(EventExecutor& api, const IEventArguments& args) const override {
    const SharedText text = String->GetValue(api, args);
    const SharedText part = Part->GetValue(api, args);
    // Reports a missing part only when there is a text, under the row's own name for it. With no
    // text, the dereference below throws a NullReferenceError, whether or not there is a part.
    if (text && !part) throw ArgumentNullError(FormatText("Value cannot be null: {0}", row->part.name));
    return row->holds(*text, part.View());
  }
};

// ---- Events ----

struct CurrentEventTriggerIsActive final : BooleanValue {
  QUARN_NODE(CurrentEventTriggerIsActive) { d.Nested("当前触发器是否已开启", "触发器", "当前触发器是否已开启"); }
  bool GetValue(EventExecutor& api, const IEventArguments&) const override { return api.IsActive(); }
};

struct SpecifyEventTriggerIsActive final : BooleanValue {
  Text EventName;

  QUARN_NODE(SpecifyEventTriggerIsActive) {
    d.Nested("指定触发器是否已开启", "触发器", "触发器:({EventName})是否已开启");
    QUARN_FIELD(EventName, "事件触发器名字", EventIDAttribute());
  }
  bool GetValue(EventExecutor& api, const IEventArguments&) const override {
    // Looked up at each evaluation; a name that finds no event gives false rather than an error.
    const auto other = api.FindEvent(EventName);
    return other && other->IsActive();
  }
};

}  // namespace

// BooleanComparison is local to this file, so Branch gets its starting condition through here.
Ref<BooleanValue> NewBooleanComparison() {
  return NewNode<BooleanValue, BooleanComparison>();
}

void AddBooleanValues(Module& module) {
  AddNodes<ParseFromString<BooleanValue>, RandomPercent, BooleanOperatorGroup, BooleanOperator>(module);
  AddNodes<BooleanComparison, StringComparison, RealComparison, IntegerComparison>(module);
  // Takes the table itself, so a further string test is a new row in kStringTests rather than a
  // new type.
  AddFamily<StringTest, kStringTests>(module);
  AddNodes<CurrentEventTriggerIsActive, SpecifyEventTriggerIsActive>(module);
}

}  // namespace QuarnCore::EventTrigger
