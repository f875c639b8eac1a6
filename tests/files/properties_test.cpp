/*
 * Checks how key and value text is parsed, grouped, converted, bound to fields, saved and sent as
 * bytes, and how the language manager looks up texts on the same line form. Most tests compare a
 * whole set printed as one string, which also fixes the order of the keys. Parsing depends on a
 * format made of a separator, a line link and a comment mark, of which only the separator is
 * required. The static fields of Settings are shared by the tests, so a test that changes them
 * must bring them back.
 */
#include "files/properties.h"

#include <gtest/gtest.h>

#include <pugixml.hpp>

#include "core/text/encoding.h"
#include "files/language_manager.h"
#include "files/temp_directory.h"
#include "io/memory_streams.h"

namespace QuarnCore {
namespace {

// Separate bits, so that several names can be joined into one value.
enum class Color : int32_t { Red = 1, Green = 2, Blue = 4 };
template <class D>
void Describe(D& d, Color*) {
  d.Enum("Samples.Color");
  d.Value("Red", Color::Red);
  d.Value("Green", Color::Green);
  d.Value("Blue", Color::Blue);
}

struct Settings : Object {
  int32_t width = 5;
  Text title = "none";
  Color color = Color::Red;
  static inline std::string Host = "local";
  static inline int32_t Port = 80;

  const Type& RuntimeType() const override { return TypeOf<Settings>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Settings", Base<Object>);
    d.Field("width", &Settings::width);
    d.Field("title", &Settings::title);
    d.Field("color", &Settings::color);
    d.Static("Host", &Host);
    d.Static("Port", &Port);
  }
};

// Puts the number of stored lines before the bar. It counts lines and not keys, so a key given
// twice counts twice.
std::string Parsed(std::string_view text, const PropertiesFormat& format = PropertiesFormat::Default()) {
  Properties parsed;
  const int32_t stored = parsed.TryParseText(text, format);
  return std::to_string(stored) + "|" + parsed.ToString("=");
}

// Separator, mark that joins a line to the next, and comment mark.
const PropertiesFormat kLinked{"=", "\\", "#"};

TEST(PropertiesTest, ParsesLines) {
  // Blanks around keys and values are cut, a line without a separator is skipped, and only the
  // first separator splits. A comment mark counts only at the start of a line. A repeated key
  // takes the new value but keeps its old place: "a=1, b=3, a=2" gives a before b.
  const std::pair<std::string, std::string> cases[] = {
      {"  key  =  some value  ", "1|key=some value\n"},
      {"=x\nnovalue\n\nb=", "2|=x\nb=\n"},
      {"#a=1\n   # a=1\na = 1 # one", "1|a=1 # one\n"},
      {"a=1=2", "1|a=1=2\n"},
      {"a=1\nb=3\na=2", "3|a=2\nb=3\n"},
      {"a=1\r\nb=2\r\n", "2|a=1\nb=2\n"},
      {"", "0|"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(Parsed(text), expected) << text;
  // This format has no comment mark, so "#a" is an ordinary key.
  EXPECT_EQ(Parsed("#a: 1\nDate: Mon, 01: Jan", PropertiesFormat::HTTP()), "2|#a=1\nDate=Mon, 01: Jan\n");
  EXPECT_EQ(Parsed("a：1", {"：", std::nullopt, std::nullopt}), "1|a=1\n");
  EXPECT_THROW(Parsed("a=1", {std::nullopt, std::nullopt, "#"}), ArgumentNullError);
}

TEST(PropertiesTest, JoinsLinesThatGoOn) {
  // The link must stand directly before the line feed: before "\r\n" it stays in the value. At the
  // end of the text it is dropped, and an empty next line ends the joining. A joined line isn't
  // checked for comments, so "# 1" becomes the value.
  const std::pair<std::string, std::string> cases[] = {
      {"a=1\\\n2", "1|a=12\n"},   {"a=1\\\n2\\\n3\nb=4", "2|a=123\nb=4\n"}, {"a=1\\", "1|a=1\n"},
      {"a=1\\\n", "1|a=1\n"},     {"a=1\\\r\nb=2", "2|a=1\\\nb=2\n"},       {"a=1\\\n\nb=2", "2|a=1\nb=2\n"},
      {"a=\\\n # 1", "1|a=# 1\n"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(Parsed(text, kLinked), expected) << text;

  EXPECT_EQ(Properties::ParseLines(std::vector<std::string>{"a=1\\", "2"}, kLinked).ToString(), "a = 12\n");
  // The range ends after the first line, so there is nothing to join and the link stays in the
  // value.
  EXPECT_EQ(Properties::ParseLines(std::vector<std::string>{"a=1\\", "2"}, 0, 1, kLinked).ToString(), "a = 1\\\n");
  EXPECT_THROW(Properties::ParseLines(std::vector<std::string>{"a=1"}, 0, 2), ArgumentOutOfRangeError);
}

TEST(PropertiesTest, GroupsKeysByPrefix) {
  const Properties all = Properties::ParseText("a.b=1\nab=2\na.=3\nx.y.z=4");
  // The prefix is cut off, so "a." leaves an empty key, and "ab" doesn't match because the dot is
  // part of the prefix.
  EXPECT_EQ(all.SubProperties("a.").ToString("="), "b=1\n=3\n");
  EXPECT_EQ(all.SubProperties("x", ".").ToString("="), "y.z=4\n");
  // Splits at the first dot, so "x.y.z" goes to "x." with the rest "y.z". A key without a dot
  // belongs to no group.
  const auto groups = all.SplitSubProperties(".");
  EXPECT_EQ(groups.Count(), 2);
  EXPECT_EQ(groups.At("a.").ToString("="), "b=1\n=3\n");
  EXPECT_EQ(groups.At("x.").ToString("="), "y.z=4\n");

  Properties sum;
  sum.PutAll(HashMap<std::string, std::string>{{"k", "v"}}, "p:");
  sum.PutSub("q:", groups.At("x."));
  EXPECT_EQ(sum.ToString("="), "p:k=v\nq:y.z=4\n");
  // Add refuses a key that is there, while Put replaces it.
  EXPECT_THROW(sum.AddSub("q:", groups.At("x.")), DuplicateKeyError);
}

TEST(PropertiesTest, ReadsTypedValues) {
  const Properties all = Properties::ParseText(
      "n= 12\nbad=1 2\nbig=300\nminus=-1\nlong=18446744073709551615\nreal=1,000.5e1\nhex=0x10\nword=TRUE\n"
      "two=2\nyes=yes\nletter=字\ncolor=green, BLUE\nnumber=4");
  // Blanks around the number are cut, but "1 2" below is an error.
  EXPECT_EQ(all.GetAsInt("n"), 12);
  EXPECT_EQ(all.GetAsInt("absent"), 0);
  EXPECT_EQ(all.GetAsSByte("minus"), -1);
  EXPECT_EQ(all.GetAsULong("long"), UINT64_MAX);
  // The comma groups digits and the exponent multiplies by ten: 1000.5 * 10.
  EXPECT_EQ(all.GetAsDouble("real"), 10005);
  EXPECT_EQ(all.GetAsChar("letter"), u'字');
  EXPECT_THROW(all.GetAsInt("bad"), FormatError);
  EXPECT_THROW(all.GetAsInt("hex"), FormatError);
  EXPECT_THROW(all.GetAsFloat("hex"), FormatError);
  EXPECT_THROW(all.GetAsChar("n"), FormatError);
  // Digits that are fine but don't fit the type give an overflow and not a format error: 300
  // passes the 255 of a byte.
  EXPECT_THROW(all.GetAsByte("big"), OverflowError);
  EXPECT_THROW(all.GetAsUInt("minus"), OverflowError);
  EXPECT_THROW(all.GetAsLong("long"), OverflowError);
  int32_t number = 7;
  EXPECT_FALSE(all.TryGetAsInt("bad", number));
  // A failed try overwrites the old 7 with 0.
  EXPECT_EQ(number, 0);
  EXPECT_TRUE(all.TryGetAsInt("n", number));
  EXPECT_EQ(number, 12);

  EXPECT_TRUE(all.GetAsBool("word"));
  // A number other than zero is true, while a word other than "true" is false without an error.
  EXPECT_TRUE(all.GetAsBool("two"));
  EXPECT_FALSE(all.GetAsBool("yes"));
  // Names ignore case and are joined by their bits: Green 2 and Blue 4 give 6. An unknown name
  // gives 0.
  EXPECT_EQ(static_cast<int>(all.GetAsEnum<Color>("color")), 6);
  EXPECT_EQ(all.GetAsEnum<Color>("number"), Color::Blue);
  EXPECT_EQ(static_cast<int>(all.GetAsEnum<Color>("yes")), 0);
  int calls = 0;
  // The result tells whether the key exists, not whether its value could be read: "yes" is no
  // number, so the action gets 0 and calls becomes 1.
  EXPECT_TRUE(all.TryGetAction<int32_t>("yes", [&](int32_t value) { calls += 1 + value; }));
  EXPECT_FALSE(all.TryGetAction<int32_t>("absent", [&](int32_t) { ++calls; }));
  EXPECT_EQ(calls, 1);
}

TEST(PropertiesTest, BindsFieldsByName) {
  Settings settings;
  std::string missing;
  Properties::ParseText("width=wide\ncolor=Blue\nHost=x").LoadFields(settings, [&](const FieldInfo& field) {
    missing += field.Name;
  });
  // A value that can't be read sets the field to 0 instead of leaving the 5. A field without a key
  // keeps its value and is reported.
  EXPECT_EQ(settings.width, 0);
  EXPECT_EQ(settings.color, Color::Blue);
  EXPECT_EQ(missing, "title");
  // Loading into an object leaves static fields alone, though the text has a Host.
  EXPECT_EQ(Settings::Host, "local");
  Properties saved;
  saved.SaveFields(settings);
  EXPECT_EQ(saved.ToString(), "width = 0\ntitle = none\ncolor = Blue\n");
}

TEST(PropertiesTest, KeepsStaticFieldsInAFile) {
  const TempDirectory directory;
  // Longer than what is saved next, so a file that wasn't cut to its new length would show a rest
  // of dashes.
  const std::string file = directory.Put("a.properties", "old text, longer than the new one: " + std::string(99, '-'));
  Properties::SaveStaticFieldsToFile(file, TypeOf<Settings>());
  EXPECT_EQ(CUtils::ReadAllText(file), "Host = local\nPort = 80\n");
  // Written as it is, this value would be read back as two lines. Saving refuses it and leaves the
  // file as it was, so the load below brings Host back to "local".
  Settings::Host = "a\nPort = 1";
  EXPECT_THROW(Properties::SaveStaticFieldsToFile(file, TypeOf<Settings>()), ArgumentError);
  EXPECT_EQ(Properties::LoadStaticFieldsFromFile(file, TypeOf<Settings>())->Count(), 2);
  EXPECT_EQ(Settings::Host, "local");
  EXPECT_FALSE(Properties::LoadStaticFieldsFromFile(directory.path + "none", TypeOf<Settings>()));

  EXPECT_EQ(Properties::LoadFromResource(file)->GetAsInt("Port"), 80);
  EXPECT_FALSE(Properties::LoadFromResource(directory.path + "none"));
  // The ending of the library's path is replaced, so "a.so" leads to "a.properties".
  EXPECT_EQ(Properties::LoadFromCodeBase(directory.path + "a.so", ".properties").Count(), 2);
}

TEST(PropertiesTest, LoadsXml) {
  pugi::xml_document document;
  document.load_string("<r n='1'><a><b>2</b></a><c k='2'>t</c><d k='3'/></r>");
  // The root's name isn't part of the keys. An element's value is its inner text, so a has the 2
  // of its child b too.
  EXPECT_EQ(Properties::LoadFromXML(document.first_child(), ".")->ToString("="), "a=2\na.b=2\nc=t\nd=\n");
  EXPECT_EQ(Properties::LoadFromXML(document.first_child(), true, ".")->ToString("="),
            "n=1\na=2\na.b=2\nc=t\nc.k=2\nd=\n");
  EXPECT_FALSE(Properties::LoadFromXML(pugi::xml_node(), "."));
}

TEST(PropertiesTest, TravelsAsCountAndPairs) {
  IO::MemoryOutputStream output;
  Properties{{"a", "2"}, {"b", std::nullopt}}.WriteExternal(output);
  // A count of four bytes, then each string as a length of two bytes and two bytes per character,
  // low byte first. A null value has the length -1, written as FF FF, and no characters.
  const std::vector<uint8_t> expected = {2, 0, 0, 0, 1, 0, 'a', 0, 1, 0, '2', 0, 1, 0, 'b', 0, 0xFF, 0xFF};
  const auto bytes = output.Buffer()->Bytes();
  EXPECT_EQ(std::vector<uint8_t>(bytes.begin(), bytes.end()), expected);

  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), nullptr);
  Properties read{{"a", "1"}, {"c", "3"}};
  read.ReadExternal(input);
  // Reading merges: a is replaced, c stays, and b is added at the end. Its null prints like an
  // empty value, so the next check asks for it directly.
  EXPECT_EQ(read.ToString("="), "a=2\nc=3\nb=\n");
  EXPECT_EQ(read.Get("b"), std::nullopt);
}

TEST(LanguageManagerTest, GivesTextsOrTheKey) {
  LanguageManager texts;
  texts.InitWithText("a=1\nb=2\nhello=Hello {0}");
  texts.InitWithText("a=3");
  // The second text replaces only the keys it has, and a key found nowhere is returned itself.
  EXPECT_EQ(texts.GetString("a") + texts.GetString("b") + texts.GetString("c"), "32c");
  EXPECT_EQ(texts.GetFormatString("hello", 7), "Hello 7");
  // A missing key comes back without being formatted, so its placeholder stays.
  EXPECT_EQ(texts.GetFormatString("missing {0}", 7), "missing {0}");
  EXPECT_THROW(texts.GetFormatString("hello"), FormatError);
  texts.Clear();
  EXPECT_FALSE(texts.ContainsKey("a"));
}

}  // namespace
}  // namespace QuarnCore
