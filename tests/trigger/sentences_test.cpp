/*
 * Checks the readable text that event nodes and whole events are turned into, with colour mark-up
 * and without it. A node built with Node goes through MarkUpOf for the marked-up form or
 * SentenceOf for the plain one, and a whole script goes through FunctionDocument. The last test
 * drives EventStringBuilder by hand to pin the indentation rules that nested blocks depend on.
 */
#include "data/xml/xml_nodes.h"
#include "trigger/runtime/formula_helper.h"
#include "trigger/sentences/event_string_builder.h"
#include "trigger/test_world.h"

namespace QuarnCore::EventTrigger {
namespace {

std::string MarkUpOf(const Any& node) {
  return EventStringBuilder::FunctionText(node.As<Ref<EventExternalizable>>());
}

// A block takes its indentation from where it stands, so the inner queue's braces sit at 4 spaces
// and its items at 8. A gap in the queue is written as a red NULL and not left out.
TEST(Sentences, BlocksKeepTheIndentationOfTheirPlace) {
  const Any inner = Node("DoActionQueue", {{"ActionQueue", ListOf({Node("DoNoting"), Any()})}});
  EXPECT_EQ(MarkUpOf(Node("ConditionNotAction",
                          {{"NotCondition", false}, {"Action", inner}, {"ElseAction", Node("CommentAction")}})),
            "<c color='FF0000FF'>IF NOT</c> (<c color='FFFF0000'>False</c>) <c color='FF0000FF'>THEN</c>\n"
            "{\n"
            "    {\n"
            "        什么都不做\n"
            "        <c color='FFFF0000'>NULL</c>\n"
            "    }\n"
            "}\n"
            "<c color='FF0000FF'>ELSE</c>\n"
            "{\n"
            "    <c color='FF008000'><![CDATA[# 注释]]></c>\n"
            "}");
  // The group opens in the middle of a line, after the equals sign. Its brackets must still line
  // up with the queue item at 4 spaces, with its cases at 8.
  const Any group =
      Node("BooleanValue.BooleanOperatorGroup", {{"Op", Formula::BooleanOP::OR}, {"Cases", ListOf({Any(), Any()})}});
  EXPECT_NE(MarkUpOf(Node("DoActionQueue", {{"ActionQueue", ListOf({Node("SetLocalBool", {{"Value", group}})})}}))
                .find("=布尔集合\n    (\n        <c color='FFFF0000'>NULL</c>\n         <c color='FF0000FF'>OR</c> <c"),
            std::string::npos);
}

TEST(Sentences, ReadAsPlainText) {
  // Fields that are not given show their defaults. A number that is no known operator reads as
  // nop, and the < in a string value survives the removal of the mark-up. In StringFormat4 the
  // placeholders are filled by index: {1} comes first and shows the unset argument as bare quotes,
  // then {0} shows "x".
  const std::pair<Any, std::string> cases[] = {
      {Node("TimeTask", {{"DelayTimeSEC", 1.5f}}), "延时1.5秒，每隔5秒，执行0次"},
      {Node("EventEndInvoke"), "NULL已执行"},
      {Node("IteratorForInt32Action"), "FOR (VAR i=0; i<10 ;i+=1)\n{\n    什么都不做\n}"},
      {Node("BooleanValue.IntegerComparison", {{"Op", Formula::NumericComparisonOP::LESS_THAN}}), "(10)小于(10)"},
      {Node("RealValue.RealOP", {{"OP", Formula::NumericOP{9}}}), "(20)  nop  (20)"},
      {Node("SetEnvironmentStringSV", {{"Value", "a<b"}}), "设置环境变量\"\"VarName\"\"=\"a<b\""},
      {Node("LocalVarReal"), "VAR LocalVarName = 20"},
      {Node("StringValue.StringFormat4", {{"FormatString", "<{1}&{0}>"}, {"str0", "x"}}), "<\"\"&\"x\">"},
      {Node("StringValue.StringFormatArray", {{"array", ListOf({"y"})}}), "\"y\""},
  };
  for (const auto& [node, text] : cases) EXPECT_EQ(SentenceOf(node), text);
  // The parser's complaint, in place of the sentence.
  EXPECT_EQ(SentenceOf(Node("EventEndInvoke", {{"EventName", "a<b"}})).find("已执行"), std::string::npos);
}

TEST(Sentences, AnEventHasAHeadingForEachListThatHoldsSomething) {
  const auto text = [](const Script& script) {
    return Xml::XmlUtil::GetXmlNodeText(
        EventStringBuilder::FunctionDocument(*Scripts::EventOf(script))->document_element());
  };
  // Triggers, conditions and actions have a placeholder when empty; locals simply have no section.
  EXPECT_EQ(text({}), "(无起因)(无条件)(无动作)");
  EXPECT_EQ(text({.locals = {Node("LocalVarBool")},
                  .conditions = {true, false},
                  .actions = {Node("DoNoting"), Node("DoNoting")}}),
            "# 定义变量：\n    VAR LocalVarName = True\n(无起因)# 满足条件：\n    True\n    AND False\n"
            "# 执行动作：\n    什么都不做\n    什么都不做\n");
}

// Both builders write to one text, but inner starts with a copy of outer's indentation and ends it
// alone. Outer is therefore still one level deep when it writes "d", and reaches zero only then,
// which is why one more step down throws. IndentEnd also removes the blanks left after "c".
TEST(Sentences, ACopyOfABuilderSharesItsTextButNotItsIndentation) {
  EventStringBuilder outer;
  outer.IndentBegin("a");
  EventStringBuilder inner(outer);
  inner.IndentEnd("b").AppendLine().Append("c  ");
  outer.IndentEnd("d");
  EXPECT_EQ(outer.ToString(), "a\nb\ncd");
  EXPECT_THROW(outer.Indent(-1), ArgumentOutOfRangeError);
}

}  // namespace
}  // namespace QuarnCore::EventTrigger
