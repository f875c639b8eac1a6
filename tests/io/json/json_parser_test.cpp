/*
 * Pins down the JSON text that JsonParser writes for reflected values, and how it reads such text
 * back when it is intact, outdated or damaged. The sample types describe themselves to reflection
 * and are gathered in one module, which the fixture registers before each test so that the names
 * after "@t" can be found. Most exact forms go through Travel, which encodes, decodes and encodes
 * again. The last test changes the parser that JsonUtil shares, so it has to put a plain one back.
 */
#include "io/json/json_parser.h"

#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Json {
namespace {

enum class Flag : uint8_t { None = 0, A = 1, B = 2 };
template <class D>
void Describe(D& d, Flag*) {
  d.Enum("JsonSamples.Flag");
  d.Value("None", Flag::None);
  d.Value("A", Flag::A);
  d.Value("B", Flag::B);
}

struct Item : Object {
  int32_t x = 1;
  Text s;
  Flag flag = Flag::None;
  Any any;
  Ref<Item> next;

  const Type& RuntimeType() const override { return TypeOf<Item>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("JsonSamples.Item", Base<Object>, Mark::Data);
    d.Field("x", &Item::x);
    d.Field("s", &Item::s);
    d.Field("flag", &Item::flag);
    d.Field("any", &Item::any);
    d.Field("next", &Item::next);
  }
};
// Adds no field, so its text shows the fields inherited from Item. Held by an Item's next, it also
// needs "@t", since its class differs from the declared one.
struct Empty : Item {
  const Type& RuntimeType() const override { return TypeOf<Empty>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("JsonSamples.Empty", Base<Item>);
  }
};
// Registered like the others, but its own description lacks Mark::Data; DamagedTexts expects null
// where a text names it.
struct Hidden : Object {
  const Type& RuntimeType() const override { return TypeOf<Hidden>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("JsonSamples.Hidden", Base<Object>);
  }
};
const Module kModule{"JsonSamples", {&TypeOf<Flag>, &TypeOf<Item>, &TypeOf<Empty>, &TypeOf<Hidden>}};

class JsonParserTest : public testing::Test {
 protected:
  JsonParserTest() { Reflection::ReflectionUtil::RegistAssembly(kModule); }

  // The text of a value against its own type, once it has been read back to the same text.
  template <class T>
  std::string Travel(const T& value) {
    const std::string text = parser.EncodeObject<T>(value);
    // Compares texts, not values, so types without an equality of their own can be checked too. A
    // loss in the first encoding would go unnoticed here, which is why callers also compare the
    // returned text with a literal.
    EXPECT_EQ(parser.EncodeObject<T>(parser.DecodeObject<T>(text)), text);
    return text;
  }

  JsonParser parser;
};

TEST_F(JsonParserTest, Forms) {
  EXPECT_EQ(Travel(Text("abc")), "\"3+abc\"");
  // An empty string keeps its count and a null one has none, so the two stay apart when read.
  EXPECT_EQ(Travel(Text("")), "\"0+\"");
  EXPECT_EQ(Travel(Text()), "\"\"");
  // The count is in UTF-16 units: five ASCII characters and two for the emoji make 7. Knowing the
  // length, the reader needs no escape for the quote inside.
  EXPECT_EQ(Travel(Text("\"},+{😀")), "\"7+\"},+{😀\"");
  EXPECT_EQ(Travel(5), "\"5\"");
  EXPECT_EQ(Travel(Flag(3)), "\"A,B\"");
  EXPECT_EQ(Travel(New<ArrayList<int32_t>>(ArrayList<int32_t>{1, 2})), "{\"@L\":[\"1\",\"2\"]}");
  EXPECT_EQ(Travel(New<Array<int32_t>>(Array<int32_t>{1, 2, 3})), "{\"@c\":\"3\",\"@A\":[\"1\",\"2\",\"3\"]}");
  // Without elements there is no "@A", just the count; the empty map below has the same form.
  EXPECT_EQ(Travel(New<Array<int32_t>>(0)), "{\"@c\":\"0\"}");
  EXPECT_EQ(Travel(New<Array<uint8_t>>(Array<uint8_t>{1, 0xAB})), "\"01AB\"");
  using Map = HashMap<Text, int32_t>;
  EXPECT_EQ(Travel(New<Map>(Map{{"a", 1}})), "{\"@M\":{\"1+a\":\"1\"}}");
  EXPECT_EQ(Travel(New<Map>()), "{\"@c\":\"0\"}");
  // With no expected type given, the text must carry the type name itself.
  EXPECT_EQ(parser.EncodeObject(Any(5), nullptr), "{\"@t\":\"System.Int32\",\"@V\":\"5\"}");
  EXPECT_EQ(parser.DecodeObject("{\"@t\":\"System.Int32\",\"@V\":\"5\"}", nullptr), Any(5));

  auto item = New<Item>();
  item->any = Any("text");
  item->next = New<Empty>();
  EXPECT_EQ(Travel(item),
            "{\"@C\":{\"x\":\"1\",\"s\":\"\",\"flag\":\"None\",\"any\":{\"@t\":\"System.String\",\"@V\":\"4+text\"},"
            "\"next\":{\"@t\":\"JsonSamples.Empty\",\"@C\":{\"x\":\"1\",\"s\":\"\",\"flag\":\"None\",\"any\":\"\","
            "\"next\":\"\"}}}}");
  using Odd = HashMap<Ref<Item>, int32_t>;
  // An object cannot serve as a JSON key, so the map is refused.
  EXPECT_THROW(parser.EncodeObject(New<Odd>(Odd{{item, 1}})), Exception);
  item->next = item;
  EXPECT_THROW(parser.EncodeObject(item), Exception);
  // Undoes the cycle, so that the item no longer holds itself.
  item->next = nullptr;
}

TEST_F(JsonParserTest, OlderTexts) {
  const auto read = [&](const char* text) { return parser.DecodeObject<Ref<Item>>(text); };
  // Fields and classes that are gone, also with quotes and braces in their strings.
  EXPECT_EQ(read("{ \"@C\" : {\"gone\":\"3+\"},\",\"old\":{\"@L\":[\"1\",{}]},\"x\":\"7\"} }")->x, 7);
  const auto item = read("{\"@C\":{\"any\":{\"@t\":\"Gone\",\"@C\":{\"a\":\"1\"}},\"x\":\"7\"}}");
  // An unknown class in an Any gives null, and reading goes on behind it, as x shows.
  EXPECT_TRUE(item->any.IsNull());
  EXPECT_EQ(item->x, 7);
  EXPECT_EQ(read("{\"@C\":{\"any\":{\"@t\":\"Gone\",\"@c\":\"0\"},\"x\":\"7\"}}")->x, 7);
  // Here the declared type stands in for the unknown class.
  EXPECT_EQ(read("{\"@t\":\"Gone\",\"@C\":{\"x\":\"2\"}}")->x, 2);
  EXPECT_EQ(read("{\"@C\":{}}")->x, 1);
}

TEST_F(JsonParserTest, DamagedTexts) {
  const auto fails = [&]<class T>(std::type_identity<T>, const std::string& text) {
    EXPECT_THROW(parser.DecodeObject<T>(text), Exception) << text.substr(0, 80);
  };
  using Numbers = Ref<Array<int32_t>>;
  fails(std::type_identity<Text>(), "\"9+abc\"");
  fails(std::type_identity<Text>(), "\"three+abc\"");
  fails(std::type_identity<int32_t>(), "\"five\"");
  fails(std::type_identity<Numbers>(), "[\"1\"]");
  // The claimed count is far above the one element present and must end in an Exception.
  fails(std::type_identity<Numbers>(), "{\"@c\":\"2000000000\",\"@A\":[\"1\"]}");
  fails(std::type_identity<Numbers>(), "{\"@c\":\"1\",\"@A\":[\"1\",\"2\"]}");
  fails(std::type_identity<Numbers>(), "{\"@L\":[\"1\"]}");
  fails(std::type_identity<Ref<Item>>(), "{\"@t\":\"JsonSamples.Flag\",\"@V\":\"A\"}");
  fails(std::type_identity<Ref<Item>>(), "{\"@C\":{\"x\":\"1\"");
  std::string deep;
  for (int i = 0; i < 100'000; ++i) deep += "{\"@C\":{\"next\":";
  // The nesting must end in an Exception too, not in an exhausted stack.
  fails(std::type_identity<Ref<Item>>(), deep);
  EXPECT_TRUE(parser.DecodeObject("{\"@t\":\"JsonSamples.Hidden\",\"@c\":\"0\"}", nullptr).IsNull());

  try {
    parser.DecodeObject<Ref<Item>>("{\"@C\"");
    FAIL();
  } catch (const EOFException& error) {
    EXPECT_EQ(error.Message(), "EOF");
    // The text is five characters long, so position 5 is its end. The outer error just says EOF;
    // the place is told by the inner one.
    EXPECT_EQ(MessageOf(error.InnerException()), "Decode error at : position=5...\n{\"@C\"囧...");
  }
}

TEST_F(JsonParserTest, Nodes) {
  const auto node = JsonNode::DecodeJsonNode("{\"a\":[\"1\",\"4+\"\"]}\"],\"b\":{}}");
  EXPECT_EQ(node->Count(), 2);
  // A node keeps the raw string with its count, 4 for the characters ""]}, and list elements are
  // reached by their index as text.
  EXPECT_EQ((*(*node)["a"])["1"]->Value, "4+\"\"]}");
  EXPECT_EQ((*node)["b"]->Value, std::nullopt);
  EXPECT_THROW((*node)["c"], KeyNotFoundError);
}

TEST_F(JsonParserTest, SharedParser) {
  struct Own : JsonParser {
    std::string TypeToString(const Type&) const override { return "own"; }
  };
  JsonUtil::SetParser(New<Own>());
  EXPECT_EQ(JsonUtil::EncodeObject(Any(1), nullptr), "{\"@t\":\"own\",\"@V\":\"1\"}");
  JsonUtil::SetParser(New<JsonParser>());
  EXPECT_EQ(JsonUtil::DecodeObject<int32_t>("\"1\""), 1);
}

}  // namespace
}  // namespace QuarnCore::Json
