/*
 * Checks a general JSON reader and writer: the values that parsed text turns into, the texts
 * refused with FormatError, and the compact ASCII output. Objects are read as maps from string to
 * Any and arrays as lists of Any. Two tests also write out what was just read and expect the same
 * text.
 */
#include "io/json/mini_json.h"

#include <gtest/gtest.h>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/records/type_builder.h"

namespace QuarnCore::Hollen3D::MiniJSON {
namespace {

using Map = HashMap<std::string, Any>;

TEST(MiniJson, ReadsWhatOtherProgramsWrite) {
  const Any json = Json::Deserialize(R"( {"a": [1, 2.5, -3e2, true, null, "\u9053\n"], "b": {}, "a2": 5, "a2": 6} )");
  const auto map = json.As<Ref<Map>>();
  const auto list = map->At("a").As<Ref<ArrayList<Any>>>();
  ASSERT_EQ(list->Count(), 6);
  // A number without fraction or exponent becomes int64_t; -3e2 has an exponent and becomes a
  // double, though it is whole.
  EXPECT_EQ((*list)[0], Any(int64_t{1}));
  EXPECT_EQ((*list)[1], Any(2.5));
  EXPECT_EQ((*list)[2], Any(-300.0));
  EXPECT_EQ((*list)[3], Any(true));
  EXPECT_TRUE((*list)[4].IsNull());
  EXPECT_EQ((*list)[5], Any("道\n"));
  EXPECT_EQ(map->At("b").As<Ref<Map>>()->Count(), 0);
  // Of two equal keys the later one wins.
  EXPECT_EQ(map->At("a2"), Any(int64_t{6}));
  EXPECT_TRUE(Json::Deserialize(std::nullopt).IsNull());
}

TEST(MiniJson, RefusesWhatIsNoJson) {
  // The two long numbers lie one step outside the range of int64_t and are refused, not rounded to
  // a double.
  for (const std::string& text :
       {std::string(), std::string("{"), std::string("{} x"), std::string("9223372036854775808"),
        std::string("-9223372036854775809"), std::string(100000, '[')}) {
    EXPECT_THROW(Json::Deserialize(text), FormatError) << text.substr(0, 30);
  }
}

TEST(MiniJson, WritesCompactAscii) {
  auto map = New<Map>();
  map->Put("name", "道\"\\\t\x7f😀");
  map->Put("list", New<ArrayList<int32_t>>(std::initializer_list<int32_t>{1, -2}));
  map->Put("none", nullptr);
  // Written with the digits a float needs, not as the longer double 0.10000000149011612.
  map->Put("single", 0.1f);
  map->Put("real", 1e300);
  map->Put("flag", false);
  // Integer keys are written as strings, 7 as "7".
  auto by_number = New<HashMap<int32_t, Any>>();
  by_number->Put(7, New<ArrayList<Any>>());
  map->Put("map", by_number);
  const std::string text = Json::Serialize(map);
  EXPECT_EQ(text, R"({"name":"\u9053\"\\\t\u007f\ud83d\ude00","list":[1,-2],"none":null,"single":0.1,"real":1e+300,)"
                  R"("flag":false,"map":{"7":[]}})");
  EXPECT_EQ(Json::Serialize(Json::Deserialize(text)), text);
}

TEST(MiniJson, ReadsTheUnpairedSurrogatesThatItWrites) {
  // In the last text the first backslash pair is an escaped backslash, so the ud83d behind it is
  // plain letters.
  for (const char* json : {R"("\ud83d")", R"("a\ude00\ud83d\ud83d\ude00z")", R"({"\udc00":"\u0000d83d"})",
                           R"(["\\ud83d","\\\ud83d\n"])"}) {
    EXPECT_EQ(Json::Serialize(Json::Deserialize(json)), json);
  }
  // A lone surrogate is kept as the three bytes that the UTF-8 scheme would give its number.
  EXPECT_EQ(Json::Deserialize(R"("\uD83D")"), Any("\xED\xA0\xBD"));
  for (const char* json : {R"("\ud83)", R"("\ud83d\u12")", "\"\\"}) EXPECT_THROW(Json::Deserialize(json), FormatError);
}

TEST(MiniJson, RefusesAContainerThatHoldsItself) {
  auto list = New<ArrayList<Any>>();
  list->Add(list);
  EXPECT_THROW(Json::Serialize(list), ArgumentError);
  // Empties the list so that it stops holding itself.
  list->Clear();
}

}  // namespace
}  // namespace QuarnCore::Hollen3D::MiniJSON
