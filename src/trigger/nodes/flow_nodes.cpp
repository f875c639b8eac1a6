/*
 * Provides the nodes that steer a script: comments, conditions, delays, sequences, branches, the
 * counting loop and the switch. Control enters an action through DoAction, which evaluates value
 * nodes and passes the executor and the shared arguments down to the child actions it picks, while
 * ToFunctionText renders the same structure for reading. The loop publishes its counter in those
 * arguments, where nested nodes read it. A delayed action doesn't run its child in place but hands
 * it to a timed task.
 */
#include "core/finally.h"
#include "trigger/nodes/catalogue.h"
#include "trigger/nodes/default_nodes.h"
#include "trigger/nodes/operands.h"
#include "trigger/runtime/event_executor.h"
#include "trigger/sentences/event_string_builder.h"

namespace QuarnCore::EventTrigger {
namespace {

// Treats a null action as nothing to do, so a slot that is run through here may be left empty.
void RunIfSet(const Ref<AbstractAction>& action, EventExecutor& api, const SharedArguments& args) {
  if (action) action->DoAction(api, args);
}

// ---- Comments and conditions ----

template <class Kind>
struct Commented : Kind {
  Text Comment = "注释";

  static void DescribeComment(NodeBuilder& d) {
    // CDATA lets the comment hold characters that would otherwise be read as markup.
    d.Node("注释", "注释", "<c color='{COLOR_COMMENT}'><![CDATA[# {Comment}]]></c>");
    d.Field("Comment", &Commented::Comment, "注释");
  }
};

struct CommentAction final : Commented<AbstractAction> {
  QUARN_NODE(CommentAction) { DescribeComment(d); }
  void DoAction(EventExecutor&, const SharedArguments&) const override {}
};

struct CommentCondition final : Commented<AbstractCondition> {
  QUARN_NODE(CommentCondition) { DescribeComment(d); }
  // True, so that a comment placed among conditions that must all hold doesn't block them.
  bool Test(EventExecutor&, const IEventArguments&) const override { return true; }
};

struct CommentTrigger final : Commented<AbstractTrigger> {
  QUARN_NODE(CommentTrigger) { DescribeComment(d); }
  // Registers nothing, so a comment never fires the event.
  void Listen(EventExecutor&, const SharedArguments&) const override {}
};

struct BooleanCondition final : AbstractCondition {
  Ref<BooleanValue> Value = Literal(true);

  QUARN_NODE(BooleanCondition) {
    d.Node("布尔条件", "布尔", "{Value}");
    QUARN_FIELD(Value, "布尔值");
  }
  // Lets a value node of the boolean family serve as a condition.
  bool Test(EventExecutor& api, const IEventArguments& args) const override { return Value->GetValue(api, args); }
};

// ---- Sequences ----

struct DelayedAction final : AbstractAction {
  Ref<IntegerValue> DelayTimeMS = Literal(1000);
  Ref<AbstractAction> DelayAction = Nothing();

  QUARN_NODE(DelayedAction) {
    d.Node("延时执行一个动作", "流程控制");
    QUARN_FIELD(DelayTimeMS, "延时毫秒");
    QUARN_FIELD(DelayAction, "延时动作");
  }
  void ToFunctionText(EventStringBuilder& sw) const override {
    sw.AppendFormat("延时{0}(毫秒)", {DelayTimeMS}).AppendLine().Append(DelayAction);
  }
  void DoAction(EventExecutor& api, const SharedArguments& args) const override {
    // The delay is evaluated now, the action only when the task fires, so the next action in a
    // sequence doesn't wait for it. The callback holds this node by pointer and the executor by
    // reference, so both must still exist when it runs. The arguments come in as kept and aren't
    // captured, since args is itself only a reference into the caller.
    api.listen_TimeTask(args, 0, DelayTimeMS->GetValue(api, *args), 1, [this, &api](const SharedArguments& kept) {
      api.Resume([&] { RunIfSet(DelayAction, api, kept); });
    });
  }
};

struct DoAction2 final : AbstractAction {
  Ref<AbstractAction> Action1 = Nothing();
  Ref<AbstractAction> Action2 = Nothing();

  QUARN_NODE(DoAction2) {
    d.Node("执行多条指令2", "流程控制");
    QUARN_FIELD(Action1, "动作1");
    QUARN_FIELD(Action2, "动作2");
  }
  void ToFunctionText(EventStringBuilder& sw) const override { sw.AppendLine(Action1).Append(Action2); }
  void DoAction(EventExecutor& api, const SharedArguments& args) const override {
    // Goes over pointers to the fields, in order and without copying the references. If Action1
    // throws, Action2 doesn't run.
    for (const auto* action : {&Action1, &Action2}) RunIfSet(*action, api, args);
  }
};

struct DoAction3 final : AbstractAction {
  Ref<AbstractAction> Action1 = Nothing();
  Ref<AbstractAction> Action2 = Nothing();
  Ref<AbstractAction> Action3 = Nothing();

  QUARN_NODE(DoAction3) {
    d.Node("执行多条指令3", "流程控制");
    QUARN_FIELD(Action1, "动作1");
    QUARN_FIELD(Action2, "动作2");
    QUARN_FIELD(Action3, "动作3");
  }
  void ToFunctionText(EventStringBuilder& sw) const override {
    sw.AppendLine(Action1).AppendLine(Action2).Append(Action3);
  }
  void DoAction(EventExecutor& api, const SharedArguments& args) const override {
    for (const auto* action : {&Action1, &Action2, &Action3}) RunIfSet(*action, api, args);
  }
};

struct DoActionQueue final : AbstractAction {
  NodeList<AbstractAction> ActionQueue = NewList<AbstractAction>();

  QUARN_NODE(DoActionQueue) {
    d.Node("按顺序执行动作（执行多条指令）", "流程控制");
    QUARN_FIELD(ActionQueue, "动作序列", ListAttribute(Types<AbstractAction>));
  }
  void ToFunctionText(EventStringBuilder& sw) const override {
    sw.IndentBegin("{").AppendLine(ActionQueue).IndentEnd("}");
  }
  void DoAction(EventExecutor& api, const SharedArguments& args) const override {
    // Runs in list order. A null entry is skipped, and an error ends the queue at that point.
    for (const Ref<AbstractAction>& action : *ActionQueue) RunIfSet(action, api, args);
  }
};

// ---- Branches and the loop ----

struct BranchRow : NodeTexts {
  std::string_view keyword;
  FieldTexts condition;
  // The condition's value for which Action runs. For IF NOT it is false: a condition that gives
  // false runs Action, and one that gives true runs ElseAction.
  bool expected;
};
constexpr BranchRow kBranches[] = {
    {{"ConditionAction", "条件执行（IF）", "流程控制", ""}, "IF", {"Condition", "IF 条件"}, true},
    {{"ConditionNotAction", "条件执行（IF NOT）", "流程控制", ""}, "IF NOT", {"NotCondition", "IF NOT 条件"}, false},
};

struct Branch : Family<AbstractAction, BranchRow> {
  Ref<BooleanValue> Condition = NewBooleanComparison();
  Ref<AbstractAction> Action = Nothing();
  // Starts null, unlike Action; the text then shows no ELSE and nothing runs in its place.
  Ref<AbstractAction> ElseAction;

  static void DescribeRow(NodeBuilder& d, const Row& row) {
    row.Node(d);
    // One member under two described names: Condition for IF, NotCondition for IF NOT.
    d.Field(row.condition.name, &Branch::Condition, row.condition.label);
    d.Field("Action", &Branch::Action, "THEN 动作");
    d.Field("ElseAction", &Branch::ElseAction, "ELSE 动作");
  }
  void ToFunctionText(EventStringBuilder& sw) const override {
    sw.AppendKeyword(row->keyword).AppendFormat(" ({0}) ", {Condition}).AppendKeyword("THEN").AppendBlock(Action);
    if (ElseAction) sw.AppendLine().AppendKeyword("ELSE").AppendBlock(ElseAction);
  }
  void DoAction(EventExecutor& api, const SharedArguments& args) const override {
    if (Condition->GetValue(api, *args) == row->expected) {
      Action->DoAction(api, args);
    } else {
      RunIfSet(ElseAction, api, args);
    }
  }
};

struct IteratorForInt32Action final : AbstractAction {
  Ref<IntegerValue> BeginIndex = Literal(0);
  Ref<IntegerValue> Step = Literal(1);
  Ref<IntegerValue> EndIndex = Literal(10);
  Ref<AbstractAction> Action = Nothing();

  QUARN_NODE(IteratorForInt32Action) {
    d.Node("FOR (Int32)循环执行一个动作", "流程控制");
    QUARN_FIELD(BeginIndex, "起始值");
    QUARN_FIELD(Step, "递增");
    QUARN_FIELD(EndIndex, "结束值(不包括)");
    QUARN_FIELD(Action, "动作");
  }
  void ToFunctionText(EventStringBuilder& sw) const override {
    sw.AppendKeyword("FOR").Append(" (").AppendKeyword("VAR");
    // The less-than sign is written as an entity because the sentence is markup.
    sw.AppendFormat(" i={0}; i&lt;{1} ;i+={2})", {BeginIndex, EndIndex, Step}).AppendBlock(Action);
  }
  void DoAction(EventExecutor& api, const SharedArguments& args) const override {
    // All three bounds are evaluated once, before the first pass, so an action that changes what
    // they depend on doesn't alter a loop already running.
    const int32_t begin = BeginIndex->GetValue(api, *args);
    const int32_t step = Step->GetValue(api, *args);
    const int32_t end = EndIndex->GetValue(api, *args);
    // Refuses only a loop that would start: begin 0, end 10 and step 0 throws, while begin 5, end
    // 5 and step 0 simply makes no pass.
    if (begin < end && step < 1) throw ArgumentOutOfRangeError(FormatText("A loop with step {0} never ends", step));

    // A timer fires with the same arguments again, so the counter of the loop around comes back after an error too.
    int32_t& counter = args->IteratingInt32;
    // The name outer holds a copy of the value from before the loop, while counter is captured by
    // reference. After an inner loop, the actions that follow it in the outer loop thus see the
    // outer number again.
    const Finally restored{[&counter, outer = counter] { counter = outer; }};
    // The 64-bit index keeps the last step from overflowing: with begin 2147483646, end 2147483647
    // and step 2, it becomes 2147483648 and the loop stops. The starting fields 0, 1 and 10 give
    // passes for 0 to 9.
    for (int64_t i = begin; i < end; i += step) {
      // Written from i on each pass, so an action that changes the counter can't change how often
      // the loop runs.
      counter = static_cast<int32_t>(i);
      Action->DoAction(api, args);
    }
  }
};

// Every case that matches runs.
template <class Value>
struct SwitchCase final : AbstractAction {
  static constexpr bool kOfIntegers = std::is_same_v<Value, IntegerValue>;

  // The integer branch is discarded for strings, where its result wouldn't fit the return type.
  // Taking a function rather than a node means that no unused integer node is made; strings start
  // as NULL.
  static Ref<Value> Initial(Ref<IntegerValue> (*integer)()) {
    if constexpr (kOfIntegers) {
      return integer();
    } else {
      return NullString();
    }
  }

  // Holds data for the switch and is no action itself: the switch evaluates CaseValue and runs
  // Action.
  struct Case final : Object {
    Ref<Value> CaseValue = Initial(NewLiteral<IntegerValue>);
    Ref<AbstractAction> Action = Nothing();

    const Type& RuntimeType() const override { return TypeOf<Case>(); }
    static void Describe(TypeBuilder& d) {
      d.Class(kOfIntegers ? "QuarnCore.EventTrigger.Data.SwitchCaseInteger+CaseActionInt32"
                          : "QuarnCore.EventTrigger.Data.SwitchCaseString+CaseActionString",
              Base<Object>, Mark::Data, DescAttribute("Case动作"), ExpandableAttribute());
      d.Field("CaseValue", &Case::CaseValue, DescAttribute("Case值"));
      d.Field("Action", &Case::Action, DescAttribute("Case动作"));
    }
  };

  Ref<Value> SwitchValue = Initial(NewRandomInt);
  NodeList<Case> Cases = NewList<Case>();

  QUARN_NODE(SwitchCase) {
    d.Named(kOfIntegers ? "SwitchCaseInteger" : "SwitchCaseString");
    d.Node(kOfIntegers ? "Switch ... Case (Int32)" : "Switch ... Case (string)", "流程控制");
    QUARN_FIELD(SwitchValue, "Switch值");
    QUARN_FIELD(Cases, "Case集合", ListAttribute(Types<Case>));
  }
  void ToFunctionText(EventStringBuilder& sw) const override {
    sw.AppendKeyword("SWITCH").AppendFormat(" ({0})", {SwitchValue}).AppendLine().IndentBegin("{");
    for (const Ref<Case>& each : *Cases) {
      // Leaves out null entries, just as DoAction skips them.
      if (each) sw.AppendKeyword("CASE").Append(" ").Append(each->CaseValue).Append(" : ").AppendLine(each->Action);
    }
    sw.IndentEnd("}");
  }
  void DoAction(EventExecutor& api, const SharedArguments& args) const override {
    const auto value = SwitchValue->GetValue(api, *args);
    for (const Ref<Case>& each : *Cases) {
      // The switch value is fetched once, but each case value in its turn, after the actions of
      // earlier matches, which can therefore affect later cases. For the value 3, cases 3, 4 and 3
      // run the first and third actions. Strings match by content, and NULL matches only NULL.
      if (each && each->CaseValue->GetValue(api, *args) == value) each->Action->DoAction(api, args);
    }
  }
};
using SwitchCaseInteger = SwitchCase<IntegerValue>;
using SwitchCaseString = SwitchCase<StringValue>;

}  // namespace

void AddFlowNodes(Module& module) {
  AddNodes<CommentAction, CommentCondition, CommentTrigger, BooleanCondition, DelayedAction>(module);
  AddFamily<Branch, kBranches>(module);
  AddNodes<IteratorForInt32Action, DoAction2, DoAction3, DoActionQueue>(module);
  // Each Case is listed beside its switch because it is a described type with a name of its own.
  AddNodes<SwitchCaseInteger, SwitchCaseInteger::Case, SwitchCaseString, SwitchCaseString::Case>(module);
}

}  // namespace QuarnCore::EventTrigger
