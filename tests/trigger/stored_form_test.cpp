/*
 * Pins the binary form in which event nodes are stored, and what reading does with bytes that do
 * not fit. BodyOf writes a node's body and ReadBody fills a fresh node from such bytes, so a test
 * can compare exact bytes or make a round trip. OneField and NestedNode compose bodies by hand,
 * including ones that no node would write. They return writers that BytesOf later runs against a
 * memory stream.
 */
#include "io/memory_streams.h"
#include "trigger/runtime/formula_helper.h"
#include "trigger/test_world.h"

namespace QuarnCore::EventTrigger {
namespace {

using Writing = std::function<void(IO::IOutputStream&)>;

Ref<IO::ByteArray> BytesOf(const Writing& write) {
  IO::MemoryOutputStream output;
  write(output);
  return output.Buffer()->ToArray();
}

// The body alone, without the tag and class name that precede it when the node is nested in
// another; NestedNode adds those.
Ref<IO::ByteArray> BodyOf(const Any& node) {
  return BytesOf([&](auto& output) { node.As<Ref<EventExternalizable>>()->WriteExternal(output); });
}

// A new node of that name, filled from the bytes.
Any ReadBody(std::string_view name, const Ref<IO::ByteArray>& bytes) {
  // Both streams live until the read is done, as input works through a pointer to stream.
  IO::MemoryStream stream(bytes);
  IO::MemoryInputStream input(&stream, nullptr);
  const Any node = Node(name);
  node.As<Ref<EventExternalizable>>()->ReadExternal(input);
  return node;
}

// A complete body with one field: a zero byte for the empty function table, the field's name, its
// tagged value, and "." where the next name would stand. The arguments are captured by copy
// because the writer outlives the call.
Writing OneField(std::string name, Writing value) {
  return [=](IO::IOutputStream& output) {
    output.PutU8(0);
    output.PutUTF(name);
    value(output);
    output.PutUTF(".");
  };
}

// A node as a field's value. The body follows the class name directly, with no length, so a reader
// finds its end only by reading it.
Writing NestedNode(std::string name, Writing body) {
  return [=](IO::IOutputStream& output) {
    output.PutU8(12);
    output.PutS32(0);
    output.PutUTF(name);
    body(output);
  };
}

TEST(StoredForm, IsTheFunctionTableThenNamedAndTaggedFields) {
  // The "." that ends the fields is a string like the names: a 16-bit length of 1, low byte first,
  // then one 16-bit character.
  EXPECT_EQ(*BodyOf(Node("DoNoting")), (IO::ByteArray{0, 1, 0, '.', 0}));
  // After the zero byte come the length 7 and the characters of TimeSEC, then the tag 9 and four
  // bytes, low byte first: 0x40A00000, which is 5.0, the default seconds.
  EXPECT_EQ(*BodyOf(Node("TimeElapsed")), (IO::ByteArray{0,   7, 0,   'T', 0, 'i', 0, 'm',  0,    'e', 0, 'S', 0,
                                                         'E', 0, 'C', 0,   9, 0,   0, 0xA0, 0x40, 1,   0, '.', 0}));
  EXPECT_EQ(*BodyOf(Node("LocalVarInteger")), *BytesOf([](IO::IOutputStream& output) {
    output.PutU8(0);
    output.PutUTF("Value");  // the node's own field comes before that of its base
    NestedNode("QuarnCore.EventTrigger.Data.IntegerValue+VALUE",
               OneField("Value", [](auto& out) { out.PutData(10); }))(output);
    output.PutUTF("Key");
    output.PutData("LocalVarName");
    output.PutUTF(".");
  }));
}

// None and an empty string are different: the first comes back as the default comment, the second
// stays empty. A gap in a list keeps its place.
TEST(StoredForm, AFieldThatIsNoneComesBackAsItsDefaultAndAListKeepsItsGaps) {
  const auto again = [](std::string_view name, const FieldValue& field) {
    return SentenceOf(ReadBody(name, BodyOf(Node(name, {field}))));
  };
  EXPECT_EQ(again("CommentAction", {"Comment", Any()}), "# 注释");
  EXPECT_EQ(again("CommentAction", {"Comment", ""}), "# ");
  EXPECT_EQ(again("DoActionQueue", {"ActionQueue", ListOf({Any(), Node("DoNoting")})}),
            "{\n    NULL\n    什么都不做\n}");

  // An enum value is stored with its type name and the name of its case. Reading must accept a
  // type name that does not match and a case name in other letter case, so "mod" still gives the %
  // operator.
  const auto lowerCase = OneField("OP", [](IO::IOutputStream& output) {
    output.PutU8(14);
    output.PutUTF("Old.Name");
    output.PutUTF("mod");
  });
  EXPECT_EQ(SentenceOf(ReadBody("IntegerValue.IntegerOP", BytesOf(lowerCase))), "(10) % (10)");
}

TEST(StoredForm, RefusesWhatDoesNotFitItsField) {
  const Writing empty = [](IO::IOutputStream& output) { output.PutU8(0), output.PutUTF("."); };
  const Writing newerCase = [](IO::IOutputStream& output) {  // a list with a plain record
    output.PutU8(102), output.PutUTF(""), output.PutUTF(""), output.PutVS32(1);
    output.PutU8(100), output.PutUTF(""), output.PutUTF("Newer"), output.PutData(1), output.PutUTF(".");
  };
  const std::string data = "QuarnCore.EventTrigger.Data.";
  // The error must name the innermost node that could not be read, not the outermost.
  // DelayedAction is thus the expected node for its own fields, while the last two cases expect
  // the nested node or list record.
  const struct {
    Writing body;
    std::string field;
    std::string node = "DelayedAction";
  } cases[] = {
      {OneField("Newer", [](auto& output) { output.PutData(1); }), "Newer"},
      {OneField("DelayTimeMS", [](auto& output) { output.PutData(1); }), "DelayTimeMS"},
      {OneField("DelayTimeMS", [](auto& output) { output.PutU8(77); }), "DelayTimeMS"},
      {OneField("DelayAction", NestedNode(data + "AlwaysTrue", empty)), "DelayAction"},
      {OneField("DelayAction", NestedNode(data + "AbstractAction", empty)), "DelayAction"},
      {OneField("DelayAction", NestedNode("QuarnCore.FuncData.FuncTable", empty)), "DelayAction"},
      {OneField("DelayAction", NestedNode("No.Such.Class", empty)), "DelayAction"},
      {OneField("DelayAction", NestedNode(data + "DoNoting", OneField("Inner", empty))), "Inner", "DoNoting"},
      {OneField("DelayAction", NestedNode(data + "SwitchCaseInteger", OneField("Cases", newerCase))), "Newer",
       "SwitchCaseInteger+CaseActionInt32"},
  };
  for (const auto& [body, field, node] : cases) {
    try {
      ReadBody("DelayedAction", BytesOf(body));
      // Unlike FAIL, this lets the remaining cases run.
      ADD_FAILURE() << field;
    } catch (const Exception& error) {
      EXPECT_EQ(error.Message(), FormatText("Can not read field '{0}' in '{1}{2}'", field, data, node));
    }
  }
}

TEST(StoredForm, ATreeWithoutEndIsAnErrorAndNotACrash) {
  // Each round opens a DoAction2 inside the previous one's Action1 and closes nothing, so the
  // empty body given to NestedNode is in effect filled by the next round. Reading must give up
  // because of the depth, before 20,000 nested calls exhaust the stack.
  const auto endless = BytesOf([](IO::IOutputStream& output) {
    for (int i = 0; i < 20'000; ++i) {
      output.PutU8(0);
      output.PutUTF("Action1");
      NestedNode("QuarnCore.EventTrigger.Data.DoAction2", [](auto&) {})(output);
    }
  });
  try {
    ReadBody("DoAction2", endless);
    FAIL();
  } catch (const Exception& error) {
    EXPECT_NE(error.Message().find("Nesting"), std::string::npos) << error.Message();
  }
}

}  // namespace
}  // namespace QuarnCore::EventTrigger
