/*
 * Runs the basic script nodes: loops, branches, value operators, local and environment variables,
 * and reads of object members by name. A test builds a tree of nodes, then either plays it as
 * actions, whose Say nodes leave notes in order, or asks for its value directly. Parameters that
 * are left out take the node's own default, and several expectations rest on that. The random
 * source of the test world logs its draws, so a case can also check which parts were evaluated and
 * in what order.
 */
#include <cmath>

#include "trigger/nodes/object_field_values.h"
#include "trigger/test_world.h"

namespace QuarnCore::EventTrigger {
namespace {

using namespace Formula;
using CoreNodesTest = ScriptTest;

// The end is exclusive: 1 to 3 by 1 gives 1 and 2.
Any Loop(int32_t begin, int32_t step, int32_t end, const Any& action) {
  return Node("IteratorForInt32Action", {{"BeginIndex", begin}, {"Step", step}, {"EndIndex", end}, {"Action", action}});
}

TEST_F(CoreNodesTest, LoopsCountPastNoLimitAndGiveTheOuterCounterBack) {
  const Any counter = Say(Node("IntegerValue.PickingIteratorInt32"));
  // The inner loop notes 7 and 9, after which the same counter node reads the outer loop's 1, then
  // 2 on the next round. Outside of a loop it reads 0.
  EXPECT_EQ(
      Play({Loop(1, 1, 3, Node("DoAction2", {{"Action1", Loop(7, 2, 10, counter)}, {"Action2", counter}})), counter}),
      "7 9 1 7 9 2 0 ");
  // Adding the step 5 here would overflow 32 bits, yet the loop ends after one round. A step of 0
  // is accepted while the range is empty; the next check shows that it throws when there is
  // something to count.
  EXPECT_EQ(Play({Loop(INT32_MAX - 1, 5, INT32_MAX, counter), Loop(5, 0, 5, counter)}), "2147483646 ");
  EXPECT_THROW(Play({Loop(0, 0, 1, counter)}), Exception);
  EXPECT_EQ(notes, "");
}

TEST_F(CoreNodesTest, BranchesPickAndSwitchesRunEveryMatch) {
  const auto number = [&](int32_t value, const char* note) {
    return Node("SwitchCaseInteger.CaseActionInt32", {{"CaseValue", value}, {"Action", Say(note)}});
  };
  // Both cases for 1 run, and the empty entry between them is skipped. In the second switch the
  // value and the first case are left unset; they match each other, but not the empty text.
  EXPECT_EQ(
      Play({Node("SwitchCaseInteger",
                 {{"SwitchValue", 1}, {"Cases", ListOf({number(1, "a"), number(2, "b"), Any(), number(1, "c")})}}),
            Node("SwitchCaseString",
                 {{"Cases", ListOf({Node("SwitchCaseString.CaseActionString", {{"Action", Say("null")}}),
                                    Node("SwitchCaseString.CaseActionString",
                                         {{"CaseValue", ""}, {"Action", Say("empty")}})})}})}),
      "a c null ");
  // A condition that is left out counts as true, so the negated node runs its other branch. Empty
  // entries in a queue or a group of actions are skipped.
  EXPECT_EQ(
      Play({Node("ConditionAction", {{"Action", Say("if")}, {"ElseAction", Say("never")}}),
            Node("ConditionAction", {{"Condition", false}, {"Action", Say("never")}}),
            Node("ConditionNotAction", {{"Action", Say("never")}, {"ElseAction", Say("else")}}),
            Node("DoActionQueue",
                 {{"ActionQueue", ListOf({Any(), Node("DoAction3", {{"Action2", Any()}, {"Action3", Say(3)}})})}})}),
      "if else 3 ");
  // Unlike in a queue, an empty action throws here when its branch is chosen.
  EXPECT_THROW(Play({Node("ConditionAction", {{"Action", Any()}})}), Exception);
}

TEST_F(CoreNodesTest, ValuesGiveWhatTheyShouldAndDrawInOrder) {
  // Integer operators do not throw: dividing by 0 gives 0, the remainder by 0 gives the left
  // value, and overflow wraps, so INT32_MIN divided by -1 stays INT32_MIN.
  const auto integers = [](int32_t a, NumericOP op, int32_t b) {
    return Node("IntegerValue.IntegerOP", {{"Value1", a}, {"OP", op}, {"Value2", b}});
  };
  // Comparisons put NaN in an order: equal to itself and below negative infinity.
  const auto reals = [](float a, NumericComparisonOP op, float b) {
    return Node("BooleanValue.RealComparison", {{"Value1", a}, {"Op", op}, {"Value2", b}});
  };
  // Leaves a draw in the log if it is evaluated. The single operator skips it once the left side
  // is false, whereas the group evaluates it even after a true.
  const Any chance = Node("BooleanValue.RandomPercent");
  const Any none = Node("StringValue.NULL");
  // The maximum is exclusive and is evaluated before the minimum. The test's source gives the top
  // of the interval: 7 from [0,8), 2 from [0,3), and so 6 from [2,7).
  const auto below = [](int32_t max) { return Node("IntegerValue.RandomInt", {{"Max", max}}); };
  const struct {
    Any node;
    Any expected;
    // The draws expected while the value is worked out; none unless a case names them.
    std::string draws = "";
  } cases[] = {
      {integers(7, NumericOP::DIV, 0), 0},
      {integers(7, NumericOP::MOD, 0), 7},
      {integers(-7, NumericOP::MOD, 2), -1},
      {integers(INT32_MIN, NumericOP::DIV, -1), INT32_MIN},
      {integers(INT32_MAX, NumericOP::ADD, 1), INT32_MIN},
      {Node("RealValue.RealOP", {{"Value1", -7.5f}, {"OP", NumericOP::MOD}, {"Value2", 2.0f}}), -1.5f},
      {reals(NAN, NumericComparisonOP::EQUAL, NAN), true},
      {reals(NAN, NumericComparisonOP::LESS_THAN, -INFINITY), true},
      {reals(0, NumericComparisonOP::GREATER_THAN_OR_EQUAL, NAN), true},
      {Node("IntegerValue.MinFunction", {{"Value2", 3}}), 3},
      {Node("RealValue.MaxFunction", {{"Value1", 3.0f}}), 20.0f},
      {Node("StringValue.RealToString", {{"Value", Node("RealValue.MinFunction", {{"Value2", NAN}})}}), "NaN"},
      {Node("StringValue.RealToString", {{"Value", 1e10f}}), "1E+10"},
      {Node("StringValue.BooleanToString"), "False"},
      {Node("IntegerValue.ConvertFromReal", {{"Value", -2.9f}}), -2},
      {Node("IntegerValue.ConvertFromReal", {{"Value", INFINITY}}), INT32_MIN},
      {Node("BooleanValue.ParseFromString"), false},
      {Node("BooleanValue.ParseFromString", {{"Value", " tRUE "}}), true},
      {Node("IntegerValue.ParseFromString", {{"Value", "1,000"}}), 0},
      {Node("IntegerValue.ParseFromString", {{"Value", none}}), 0},
      {Node("RealValue.ParseFromString", {{"Value", " 1,000.5 "}}), 1000.5f},
      {Node("BooleanValue.StringComparison", {{"String1", none}}), false},
      {Node("BooleanValue.StringEndsWith", {{"String", "wave"}, {"Suffix", "ve"}}), true},
      {Node("BooleanValue.StringStartsWith", {{"String", "wave"}, {"Prefix", "ve"}}), false},
      {Node("StringValue.StringConcat", {{"str0", none}}), ""},
      {Node("StringValue.StringConcatArray", {{"array", ListOf({"a", none, "b"})}}), "ab"},
      {Node("StringValue.StringFormat4", {{"FormatString", "{{{1,3}|{0,-2:X}}}"}, {"str0", "a"}, {"str1", "勇"}}),
       "{  勇|a }"},
      {Node("BooleanValue.RandomPercent", {{"Percent", 0.0f}}), false},
      {Node("BooleanValue.RandomPercent", {{"Percent", 100.0f}}), true, "real "},
      {Node("IntegerValue.RandomInt", {{"Min", below(3)}, {"Max", below(8)}}), 6, "[0,8) [0,3) [2,7) "},
      {Node("BooleanValue.BooleanOperator", {{"Condition1", false}, {"Op", BooleanOP::AND}, {"Condition2", chance}}),
       false},
      {Node("BooleanValue.BooleanOperatorGroup", {{"Op", BooleanOP::OR}, {"Cases", ListOf({true, chance})}}), true,
       "real "},
      {Node("BooleanValue.BooleanOperatorGroup", {{"Op", BooleanOP::XOR}, {"Cases", ListOf({true, true, true})}}),
       true},
      {Node("BooleanValue.BooleanOperatorGroup"), false},
  };
  for (const auto& [node, expected, draws] : cases) {
    EXPECT_TRUE(ValueOf(node) == expected) << SentenceOf(node);
    // Empties the log as well, so a case does not see the draws of the one before.
    EXPECT_EQ(std::exchange(world->random.draws, ""), draws) << SentenceOf(node);
  }

  // 11 lies above the default maximum.
  EXPECT_THROW(ValueOf(Node("IntegerValue.RandomInt", {{"Min", 11}})), ArgumentOutOfRangeError);
  EXPECT_THROW(ValueOf(Node("StringValue.StringFormatArray")), FormatError);
  EXPECT_THROW(ValueOf(Node("BooleanValue.StringContains", {{"SubString", none}})), ArgumentNullError);
  EXPECT_THROW(ValueOf(Node("IntegerValue.MaxFunction", {{"Value1", Any()}})), NullReferenceError);
  try {
    // A number outside the enumeration reaches the operator unchecked and must be named in the
    // message.
    ValueOf(integers(1, NumericOP{9}, 1));
    FAIL();
  } catch (const Exception& error) {
    EXPECT_EQ(error.Message(), "NumericOP未识别的操作数: 9");
  }
}

TEST_F(CoreNodesTest, LocalReadsConvertAndEnvironmentReadsDoNot) {
  const auto read = [&](const char* node) { return Say(Node(node)); };
  // Declares one local under the key that the read nodes use by default, then reads it as each of
  // the four kinds.
  const auto locals = [&](const char* declaration, const Any& value) {
    return Play(
        {read("GetLocalAsInteger"), read("GetLocalAsRealSV"), read("GetLocalAsString"), read("GetLocalAsBoolean")},
        {Node(declaration, {{"Key", "VarName"}, {"Value", value}})});
  };
  // Halves are rounded to the even neighbour, so 2.5 gives 2 and 3.5 gives 4, while
  // IntegerValue.ConvertFromReal cuts the fraction off.
  EXPECT_EQ(locals("LocalVarReal", 2.5f), "2 2.5 2.5 False ");
  EXPECT_EQ(locals("LocalVarReal", 3.5f), "4 3.5 3.5 False ");
  // Too large for 32 bits, so the integer read gives 0.
  EXPECT_EQ(locals("LocalVarReal", 3e9f), "0 3E+09 3E+09 False ");
  EXPECT_EQ(locals("LocalVarBool", true), "1 1 True True ");
  // Numbers are parsed despite the leading space, which the text read keeps.
  EXPECT_EQ(locals("LocalVarString", " 12"), "12 12  12 False ");
  EXPECT_EQ(locals("LocalVarString", Node("StringValue.NULL")), "0 0  False ");
  // Without such a local the read gives the node's fallback, unlike a local holding null, which
  // reads as empty text. Setting it creates the local.
  EXPECT_EQ(Play({read("GetLocalAsString"), Node("SetLocalIntegerSV"), read("GetLocalAsString")}), "none 10 ");

  world->variables.Put("VarName", "text");
  // The integer replaces the text. Reads as another kind then give their fallbacks instead of
  // converting the 10.
  EXPECT_EQ(Play({Node("SetEnvironmentIntegerSV"), read("GetEnvironmentAsInteger"), read("GetEnvironmentAsReal"),
                  read("GetEnvironmentAsStringSV")}),
            "10 0 none ");
}

TEST_F(CoreNodesTest, EachFiringStartsWithItsOwnLocals) {
  const Any later = Node("GetLocalAsInteger", {{"Key", "b"}});
  // Locals are set in order, so a reads b before b exists and gets 0. The last action changes b,
  // but the second firing declares it anew and notes 10 again.
  const auto executor = Start(
      {.locals = {Node("LocalVarInteger", {{"Key", "a"}, {"Value", later}}), Node("LocalVarInteger", {{"Key", "b"}})},
       .actions = {Say(Node("GetLocalAsInteger", {{"Key", "a"}})), Say(later), Node("SetLocalReal", {{"Key", "b"}})}});
  Fire(executor);
  Fire(executor);
  EXPECT_EQ(notes, "0 10 0 10 ");
}

TEST_F(CoreNodesTest, OnlyALiteralGivesTheSameTextAgain) {
  // Evaluates the node twice and asks whether both results are the same object, not just equal.
  const auto same = [&](const Any& node) { return IsSameValueObject(ValueOf(node), ValueOf(node)); };
  EXPECT_TRUE(same(AsNode("text")));
  EXPECT_TRUE(same(Node("StringValue.NULL")));
  EXPECT_FALSE(same(Node("StringValue.StringConcat")));
  EXPECT_FALSE(same(AsNode(5)));
}

// Has members outside the kinds scripts work with, and one whose getter throws, to show what a
// read by name makes of them.
struct Chest final : Object {
  int8_t Small = -3;
  int64_t Huge = 5;
  double Weight = 0.1;
  Text Label;
  bool Locked() const { return true; }
  int32_t Jammed() const { throw Exception("jammed"); }
  QUARN_DESCRIBED(Chest);
};
// The strings given here are what a read by name looks for, with upper and lower case told apart.
QUARN_DESCRIBE(Chest) {
  d.Class("Tests.Chest", Base<Object>);
  QUARN_FIELD(Small);
  QUARN_FIELD(Huge);
  QUARN_FIELD(Weight);
  QUARN_FIELD(Label);
  d.Method("Locked", &Chest::Locked);
  d.Property("Jammed", &Chest::Jammed);
}

struct NewChest final : AbstractValueOf<Ref<Chest>> {
  // Makes a new object at each evaluation, so its fields have their initial values.
  Ref<Chest> GetValue(EventExecutor&, const IEventArguments&) const override { return New<Chest>(); }
  QUARN_NODE(NewChest) { d.Node("chest", "tests", "chest"); }
};

TEST_F(CoreNodesTest, MembersAreReadByNameInTheKindsOfScripts) {
  ValueNameSpace& names = world->name_space;
  const Any chest = New<Chest>();
  // The type is not registered yet, so the read gives 0 and not the -3 that the object holds.
  EXPECT_EQ(names.GetValueAs<int32_t>(chest, "Small"), 0);
  names.AddObjectType(TypeOf<Chest>());
  EXPECT_THROW(names.AddObjectType(TypeOf<Chest>()), DuplicateKeyError);
  EXPECT_EQ(names.GetValueAs<float>(chest, "Weight"), 0.1f);
  EXPECT_TRUE(names.GetValueAs<bool>(chest, "Locked"));
  // A 64-bit integer, a double, a getter that throws and a name in the wrong case: as an integer,
  // these four give 0 and no error.
  for (const char* name : {"Huge", "Weight", "Jammed", "small"})
    EXPECT_EQ(names.GetValueAs<int32_t>(chest, name), 0) << name;
  SharedText label = "x";
  // The label is null but the member exists, so the read succeeds and overwrites the preset text.
  EXPECT_TRUE(names.TryGetValueAs(chest, "Label", label));
  EXPECT_FALSE(label);

  const auto field = New<ObjectFieldIntegerValue<Chest, AbstractValue>>();
  field->FieldName = "Small";
  // No object is set yet, which gives the default instead of an error.
  EXPECT_TRUE(ValueOf(field) == Any(0));
  field->Object = New<NewChest>();
  EXPECT_TRUE(ValueOf(field) == Any(-3));
  EXPECT_EQ(field->ToString(), "(chest).Small");
}

TEST_F(CoreNodesTest, KnowsTheFamiliesOfValues) {
  ValueNameSpace& names = world->name_space;
  std::string families;
  for (const auto& family : names.DescTypes()) families += family.ToString() + " ";
  EXPECT_EQ(families, "基础-布尔型 基础-整形 基础-小数点型 基础-字符串 ");
  EXPECT_EQ(names.GetBaseValueType(TypeOf<IntegerValue::VALUE>())->BaseType.DataType, &TypeOf<IntegerValue>());
  // A default is made for the family type, here the null text. Asking with the kind of the values
  // themselves gives nothing.
  EXPECT_EQ(names.MakeDefault(TypeOf<StringValue>())->ToString(), "NULL");
  EXPECT_EQ(names.MakeDefault(TypeOf<IntegerValue::VALUE>()), nullptr);
  // What can be registered is a family, not the kind of its values, and a family is accepted once.
  EXPECT_THROW(names.RegistBaseValueType(TypeOf<IntegerValue::VALUE>(), nullptr), ArgumentError);
  EXPECT_THROW(names.RegistBaseValueType(TypeOf<RealValue>(), nullptr), DuplicateKeyError);
}

}  // namespace
}  // namespace QuarnCore::EventTrigger
