#include "reflection/text/parser.h"

#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/access/conversions.h"

namespace QuarnCore {
namespace {

enum class Flags : uint8_t { None = 0, Fast = 1, Strong = 2 };
template <class D>
void Describe(D& d, Flags*) {
  d.Enum("Test.Flags");
  d.Value("None", Flags::None);
  d.Value("Fast", Flags::Fast);
  d.Value("Strong", Flags::Strong);
}

struct Spot {
  int32_t x = 0, y = 0;
  bool operator==(const Spot&) const = default;
  template <class D>
  static void Describe(D& d) {
    d.Struct("Test.Spot");
    d.Field("x", &Spot::x);
    d.Field("y", &Spot::y);
  }
};

struct Node : Object {
  static constexpr int32_t kVersion = 3;
  int32_t id = 0;
  Text name;
  Ref<Node> inner;
  Ref<ArrayList<float>> weights;
  Spot place;
  Flags flags = Flags::None;

  const Type& RuntimeType() const override { return TypeOf<Node>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Test.Node", Base<Object>);
    d.Constant("kVersion", &kVersion);
    d.Field("id", &Node::id);
    d.Field("name", &Node::name);
    d.Field("inner", &Node::inner);
    d.Field("weights", &Node::weights);
    d.Field("place", &Node::place);
    d.Field("flags", &Node::flags);
  }
};

template <class T>
void ExpectRoundTrip(const T& value, const char* text) {
  EXPECT_EQ(Parser::ObjectToString(value), text);
  T read{};
  EXPECT_TRUE(Parser::TryStringToObject(Text(text), read));
  if constexpr (requires { *value; }) {
    EXPECT_EQ(*read, *value);
  } else {
    EXPECT_EQ(read, value);
  }
}

TEST(Parser, Leaves) {
  ExpectRoundTrip(char16_t{'A'}, "65");
  ExpectRoundTrip(true, "True");
  ExpectRoundTrip(0.1f, "0.1");
  ExpectRoundTrip(uint64_t{1} << 63, "9223372036854775808");
  ExpectRoundTrip(int8_t{-5}, "-5");
  ExpectRoundTrip(DateTime(2024, 1, 31, 23, 59, 59, 123), "20240131_235959_123");
  ExpectRoundTrip(TimeSpan(-15), "-15");
  ExpectRoundTrip(New<Array<uint8_t>>(Array<uint8_t>{1, 0xAB}), "01AB");
  ExpectRoundTrip(std::string(" a,{b "), " a,{b ");

  EXPECT_EQ(Parser::StringToObject<Text>(Text()), std::nullopt);
  EXPECT_EQ(Parser::ObjectToString(Any()), "");
  char16_t letter = 'x';
  EXPECT_FALSE(Parser::TryStringToObject("A", letter));
  EXPECT_EQ(letter, 0);
  EXPECT_TRUE(Parser::StringToObject("70000", TypeOf<char16_t>()).IsNull());
  EXPECT_TRUE(Parser::StringToObject("x", TypeOf<int32_t>()).IsNull());
}

TEST(Parser, Enumerations) {
  ExpectRoundTrip(Flags::Strong, "Strong");
  EXPECT_EQ(Parser::StringToObject<Flags>("fast , STRONG"), Flags(3));
  EXPECT_EQ(Parser::StringToObject<Flags>("2"), Flags::Strong);
  for (const char* bad : {"Slow", "256", "-1", "", "Fast,"}) {
    EXPECT_TRUE(Parser::StringToObject(bad, TypeOf<Flags>()).IsNull()) << bad;
  }
  EXPECT_EQ(Parser::ObjectToString(Flags(3)), std::nullopt);
}

TEST(Parser, ElementsOfComposites) {
  using Texts = std::vector<std::string>;
  struct Case {
    const char* text;
    Texts elements;
  };
  for (const Case& c :
       {Case{"1,2,3", {"1", "2", "3"}}, Case{"{a,b},{c}", {"a,b", "c"}}, Case{"{{1,2},{3}},{4}", {"{1,2},{3}", "4"}},
        Case{"1,,2,", {"1", "", "2"}}, Case{"ab{cd}xy,ef", {"cd", "ef"}}, Case{"{a}xy", {"a", "xy"}},
        Case{"}a,b", {"}a,b"}}, Case{"{a,b", {"{a", "b"}}, Case{"{},x", {"", "x"}}}) {
    auto list = Parser::StringToObject<Ref<ArrayList<std::string>>>(c.text);
    ASSERT_TRUE(list) << c.text;
    EXPECT_EQ(Texts(list->begin(), list->end()), c.elements) << c.text;
  }
  EXPECT_EQ(Parser::StringToObject<Ref<ArrayList<std::string>>>(""), nullptr);
}

TEST(Parser, Collections) {
  ExpectRoundTrip(New<Array<int32_t>>(Array<int32_t>{1, 2, 3}), "1,2,3");
  ExpectRoundTrip(New<Array<std::string>>(Array<std::string>{"a", "b,c"}), "{a},{b,c}");
  auto map = New<HashMap<int32_t, Text>>();
  map->Put(1, "a");
  map->Put(2, "b");
  EXPECT_EQ(Parser::ObjectToString(map), "{1,{a}},{2,{b}}");
  auto read = Parser::StringToObject<Ref<HashMap<int32_t, Text>>>("{1,{a}},{2},{}");
  ASSERT_TRUE(read);
  EXPECT_EQ(Parser::ObjectToString(read), "{1,{a}},{2,{}}");
  EXPECT_EQ((Parser::StringToObject<Ref<HashMap<int32_t, Text>>>("{1,a},{1,b}")), nullptr);

  auto grid = Parser::StringToObject<Ref<Array2D<int32_t>>>("{1,2},{3}");
  ASSERT_TRUE(grid);
  EXPECT_EQ(Parser::ObjectToString(grid), "{1,2},{3,0}");
  EXPECT_EQ(Parser::StringToObject<Ref<Array3D<int32_t>>>("{1}"), nullptr);
  // A number that cannot be read leaves the place 0.
  EXPECT_EQ(*Parser::StringToObject<Ref<Array<int32_t>>>("1,x,3"), (Array<int32_t>{1, 0, 3}));
}

TEST(Parser, FieldsOfObjects) {
  Spot spot{1, 2};
  ExpectRoundTrip(spot, "{x=1},{y=2}");

  auto node = New<Node>();
  node->id = 5;
  node->inner = New<Node>();
  node->inner->name = "a=b,c";
  node->weights = New<ArrayList<float>>(ArrayList<float>{0.5f, 2});
  const char* text =
      "{id=5},{inner={id=0},{name=a=b,c},{place={x=0},{y=0}},{flags=None}},{weights=0.5,2},{place={x=0},{y=0}},"
      "{flags=None}";
  EXPECT_EQ(Parser::ObjectToString(node), text);
  auto read = Parser::StringToObject<Ref<Node>>(text);
  ASSERT_TRUE(read && read->inner);
  EXPECT_EQ(read->inner->name, "a=b,c");
  EXPECT_EQ(Parser::ObjectToString(read), text);

  read = Parser::StringToObject<Ref<Node>>("unknown,{id=x},{flags=odd},{kVersion=9},{name=}");
  ASSERT_TRUE(read);
  EXPECT_EQ(read->id, 0);
  EXPECT_EQ(read->name, "");
  EXPECT_EQ(Parser::StringToObject<Ref<Node>>("id"), nullptr);
  EXPECT_EQ(Parser::StringToObject<Ref<Node>>(""), nullptr);
}

TEST(Parser, EndlessNestingFails) {
  auto node = New<Node>();
  node->inner = node;
  EXPECT_EQ(Parser::ObjectToString(node), std::nullopt);
  node->inner = nullptr;
  EXPECT_NE(Parser::ObjectToString(node), std::nullopt);

  std::string text;
  for (int i = 0; i < 1000; ++i) {
    text += "{inner=";
  }
  text += "{id=1}" + std::string(1000, '}');
  EXPECT_EQ(Parser::StringToObject<Ref<Node>>(text), nullptr);
}

struct Percent {
  int32_t value = 0;
  bool operator==(const Percent&) const = default;
  template <class D>
  static void Describe(D& d) {
    d.Struct("Test.Percent");
  }
};

struct PercentParser : TypeParserAdapter {
  const Type& ParserType() const override { return TypeOf<Percent>(); }
  bool IsAssignableFrom() const override { return false; }
  bool Accept(const Type&) const override { return false; }
  bool TryParse(const Text& text, Any& value) override {
    value = Any(Percent{std::stoi(*text)});
    return true;
  }
  Text ToString(const Any& value) override { return std::to_string(value.As<Percent>().value) + "%"; }
};

TEST(Parser, OwnFormsOfTypes) {
  Parser::RegistParser(New<PercentParser>());
  EXPECT_THROW(Parser::RegistParser(New<PercentParser>()), DuplicateKeyError);
  ExpectRoundTrip(Percent{25}, "25%");
  EXPECT_EQ(Parser::StringToObject<Percent>("many"), Percent());

  ListParser<Text> parser(';');
  Any list;
  ASSERT_TRUE(parser.TryParse("a;;b", list));
  EXPECT_EQ(list.As<Ref<ArrayList<Text>>>()->Count(), 3);
  EXPECT_EQ(parser.ToString(list), "a;;b");
  EXPECT_TRUE(parser.Accept(TypeOf<ArrayList<Text>>()));
  EXPECT_FALSE(parser.Accept(TypeOf<ArrayList<int32_t>>()));
}

TEST(Conversions, BetweenKinds) {
  struct Case {
    Any source;
    const Type& target;
    Any result;
  };
  for (const Case& c :
       {Case{5, TypeOf<double>(), 5.0}, Case{2.5, TypeOf<int32_t>(), 2}, Case{3.5f, TypeOf<uint8_t>(), uint8_t{4}},
        Case{-1, TypeOf<uint64_t>(), Any()}, Case{256, TypeOf<uint8_t>(), Any()}, Case{1e10, TypeOf<int32_t>(), Any()},
        Case{"12", TypeOf<int64_t>(), int64_t{12}}, Case{"x", TypeOf<int64_t>(), Any()},
        Case{7, TypeOf<std::string>(), "7"}, Case{true, TypeOf<int32_t>(), 1}, Case{0.0, TypeOf<bool>(), false},
        Case{Spot{1, 2}, TypeOf<int32_t>(), Any()}, Case{5, TypeOf<Any>(), 5}, Case{Any(), TypeOf<int32_t>(), Any()}}) {
    Any result;
    EXPECT_EQ(CUtils::TryConvertTo(c.source, c.target, result), !c.result.IsNull());
    EXPECT_EQ(result, c.result) << c.target.FullName();
  }
}

}  // namespace
}  // namespace QuarnCore
