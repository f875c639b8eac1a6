/*
 * Covers the helpers around the serializer: parsing, expanding defines and includes, searching
 * nodes, and checking that a record survives its binary form. Most tests turn a small document
 * into text again and compare it whole, so the place where expanded nodes end up is checked as
 * well as their content. What can't be resolved stays in the document as it was written, and many
 * expectations rely on that. Several tests feed input that would grow or nest without end, where
 * the point is that the call returns with a bounded result.
 */
#include "data/xml/xml_util.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "data/samples.h"
#include "data/templates/func_table.h"
#include "data/xml/limits.h"
#include "data/xml/xml_nodes.h"
#include "files/properties.h"
#include "files/resource.h"
#include "files/temp_directory.h"
#include "io/memory_streams.h"
#include "io/registry/message_factory_generator.h"

namespace QuarnCore::Xml {
namespace {

using namespace Samples;

// This function hides the type of the same name in this namespace, which is why the last test
// spells out QuarnCore::Text. A null document becomes "null" so that it can stand in a table of
// expected texts.
std::string Text(const XmlDocument& doc) {
  return doc ? XmlUtil::ToXmlString(*doc, {false, "", true}) : "null";
}

std::string WithDefines(const std::string& xml) {
  const auto doc = XmlUtil::FromString(xml);
  // The macros are expanded in place, in the document that was just parsed.
  XmlUtil::ProcessMacroDefine(*doc);
  return Text(doc);
}

TEST(XmlUtilTest, ParsesTexts) {
  EXPECT_EQ(Text(XmlUtil::FromString("<a> <b/> <!--c--></a>")), "<a><b/><!--c--></a>");
  EXPECT_EQ(Text(XmlUtil::FromString("<a> <b/></a>", true)), "<a> <b/></a>");
  // This text is well formed and fails only because 600 levels are too deep.
  std::string nested;
  for (int i = 0; i < 600; ++i) nested += "<a>";
  for (int i = 0; i < 600; ++i) nested += "</a>";
  XmlDocument doc;
  for (const std::string& text : {std::string("<a>"), std::string(), std::string("<a/><b/>"), nested}) {
    EXPECT_THROW(XmlUtil::FromString(text), XmlError) << text;
    EXPECT_FALSE(XmlUtil::TryFromString(text, doc));
    // A failed attempt must also reset the output, so no document from an earlier call is left in
    // it.
    EXPECT_EQ(doc, nullptr);
  }
  try {
    XmlUtil::FromString("<a>\n<b>\n</a>");
    FAIL();
  } catch (const XmlError& error) {
    EXPECT_TRUE(error.Message().ends_with("(line 3)")) << error.Message();
  }
  IO::MemoryStream stream;
  XmlUtil::SaveXML(stream, *XmlUtil::FromString("<a>ü</a>"));
  // Saving leaves the position behind the text, so reading needs the stream rewound.
  stream.SetPosition(0);
  EXPECT_EQ(Text(XmlUtil::LoadXML(stream)), "<a>ü</a>");
}

TEST(XmlUtilTest, Defines) {
  // Defines take effect one after the other. With a as ${b} and b as 1, replacing a first leaves a
  // ${b} that the next step turns into 1, while in the reverse order b is already done and ${b}
  // remains. An empty value replaces its mark with nothing, but a define without a value leaves
  // the mark alone. Expanded templates go to the end of their parent, behind z. Attribute names of
  // a call are matched by case, so PARAM1 does not fill x.
  const std::pair<const char*, const char*> cases[] = {
      {"<d><define name='hp' value='100'/><u hp='${hp}'>is ${hp}</u></d>", "<d><u hp=\"100\">is 100</u></d>"},
      {"<d><define name='a' value=''/><DEFINE NAME='b'/><u>[${a}${b}]</u></d>", "<d><u>[${b}]</u></d>"},
      {"<d><u><define name='a' value='1'/>${a}</u></d>", "<d><u><define name=\"a\" value=\"1\"/>${a}</u></d>"},
      {"<d><define name='a' value='${b}'/><define name='b' value='1'/><u>${a}</u></d>", "<d><u>1</u></d>"},
      {"<d><define name='b' value='1'/><define name='a' value='${b}'/><u>${a}</u></d>", "<d><u>${b}</u></d>"},
      {"<d><define name='a' value='1'/><define name='b' value='${a}'/><define name='a' value='2'/>${a}${b}</d>",
       "<d>2${a}</d>"},
      {"<d><define name='t'><x/><y/></define><define_ref name='t'/><z/></d>", "<d><z/><x/><y/></d>"},
      {"<d><define name='t' param1='x'><r i='#{x}'/></define><define_call name='t' param1='5'/>"
       "<define_call name='t' PARAM1='6'/></d>",
       "<d><r i=\"5\"/><r i=\"#{x}\"/></d>"},
      {"<d><define name='t'><x><define_ref name='t'/></x></define><define_ref name='t'/><y/></d>",
       "<d><y/><x><define_ref name=\"t\"/></x></d>"},
      {"<d><define_ref name='unknown'/></d>", "<d><define_ref name=\"unknown\"/></d>"},
  };
  for (const auto& [xml, expected] : cases) EXPECT_EQ(WithDefines(xml), expected);

  // Templates that double each other end where the room does.
  std::string laughs = "<d>";
  // Every template names the next one twice, so a full expansion would need 2^60 copies.
  for (int i = 0; i < 60; ++i) {
    const std::string next = "<x><define_ref name='t" + std::to_string(i + 1) + "'/></x>";
    laughs += "<define name='t" + std::to_string(i) + "'>" + next + next + "</define>";
  }
  EXPECT_NE(WithDefines(laughs + "<define_ref name='t0'/></d>").find("define_ref"), std::string::npos);
}

// Resources in memory.
struct Files : IO::IResourceLoader {
  // Paths are looked up exactly as given, so "./c.xml" and "c.xml" are different entries. The
  // include cases depend on this.
  std::map<std::string, std::string> texts;

  std::string PathRoot() const override { return ""; }
  void SetPathRoot(const std::string&) override {}
  bool ExistData(const std::string& path) override { return texts.contains(path); }
  bool TryOpenStream(const std::string& path, IO::OpenStream& stream) override {
    Ref<IO::ByteArray> data;
    if (!TryLoadData(path, data)) return false;
    stream = std::make_unique<IO::MemoryStream>(data);
    return true;
  }
  bool TryLoadData(const std::string& path, Ref<IO::ByteArray>& data) override {
    if (!texts.contains(path)) return false;
    data = New<IO::ByteArray>(texts[path]);
    return true;
  }
  IO::LoadTask LoadDataAsync(const std::string&) override { return IO::LoadTask::FromResult(nullptr); }
  bool TryListFiles(const std::string&, Ref<Array<std::string>>&) override { return false; }
};

TEST(XmlUtilTest, Includes) {
  // The loader is shared by the whole process, so the old one is kept here and put back once the
  // files in memory are no longer needed.
  const auto before = IO::Resource::CurrentLoader();
  const auto files = New<Files>();
  IO::Resource::SetLoader(files);
  files->texts = {
      {"data/main.xml", "<m><define name='v' value='1'/><INCLUDE lv='3' v='x'>part.xml</INCLUDE><last/>${v}</m>"},
      {"data/part.xml",
       "<p own='${lv}'><parameter name='lv' default='1'/><parameter name='no'/><u lv='${lv}'>[${no}${v}]"
       "</u></p>"},
      {"plain.xml", "<m><INCLUDE>data/part.xml</INCLUDE></m>"},
      {"lost.xml", "<m><INCLUDE>nothing.xml</INCLUDE><INCLUDE>broken.xml</INCLUDE></m>"},
      {"broken.xml", "<m>"},
      {"a.xml", "<m><A/><x><INCLUDE>b.xml</INCLUDE></x></m>"},
      {"b.xml", "<m><B/><x><INCLUDE>./c.xml</INCLUDE></x></m>"},
      {"c.xml", "<m><C/><x><INCLUDE>b.xml</INCLUDE></x></m>"},
  };
  // In data/main.xml the include finds part.xml in the folder of the including file. The attribute
  // lv='3' overrides the default 1, and the parameter without a default becomes empty. The part
  // declares no parameter v, so its ${v} stays, while the one outside becomes 1. The root of the
  // part is dropped, and its children go behind the existing content.
  const std::pair<const char*, const char*> cases[] = {
      {"data/main.xml", "<m><last/>1<u lv=\"3\">[${v}]</u></m>"},
      {"plain.xml", "<m><u lv=\"1\">[${v}]</u></m>"},
      {"lost.xml", "<m><INCLUDE>nothing.xml</INCLUDE><INCLUDE>broken.xml</INCLUDE></m>"},
      {"a.xml", "<m><A/><x><B/><x><INCLUDE>./c.xml</INCLUDE></x></x></m>"},
      {"nothing.xml", "null"},
  };
  for (const auto& [path, expected] : cases) EXPECT_EQ(Text(XmlUtil::LoadXML(path, true)), expected);
  // Now the third file can be found, and its include of b.xml closes a circle. That include is
  // left as it stands because b.xml is already being expanded.
  files->texts["./c.xml"] = files->texts["c.xml"];
  EXPECT_EQ(Text(XmlUtil::LoadXML("a.xml", true)), "<m><A/><x><B/><x><C/><x><INCLUDE>b.xml</INCLUDE></x></x></x></m>");
  EXPECT_EQ(Text(XmlUtil::IncludeXML(XmlUtil::LoadXML("a.xml"))),
            "<m><A/><x><B/><x><C/><x><INCLUDE>b.xml</INCLUDE></x></x></x></m>");
  EXPECT_EQ(Text(XmlUtil::IncludeXML(XmlUtil::LoadXML("lost.xml"))),
            "<m><INCLUDE>nothing.xml</INCLUDE><INCLUDE>broken.xml</INCLUDE></m>");
  // Asked for directly, a broken file throws, whereas as an include it was merely left in place.
  EXPECT_THROW(XmlUtil::LoadXML("broken.xml"), XmlError);
  IO::Resource::SetLoader(before);

  // The process id keeps runs at the same time out of each other's folder.
  const auto folder = std::filesystem::temp_directory_path() / ("xml_util_test_" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  // The temporary stream closes at the end of the statement, so the file is complete before it is
  // loaded. The blanks around the name must be ignored.
  std::ofstream(folder / "main.xml") << "<m><INCLUDE> part.xml </INCLUDE></m>";
  std::ofstream(folder / "part.xml") << "<p><u/></p>";
  EXPECT_EQ(Text(XmlUtil::LoadXMLFile(folder / "main.xml", true)), "<m><u/></m>");
  EXPECT_EQ(XmlUtil::LoadXMLFile(folder / "none.xml", true), nullptr);
  std::filesystem::remove_all(folder);
}

TEST(XmlUtilTest, Nodes) {
  const auto doc = XmlUtil::FromString("<r><a Key='' n='5'>1<b>2</b><![CDATA[3]]></a><b/><!--b--></r>");
  const auto root = doc->document_element();
  const auto a = root.child("a");
  // The texts 1, 2 and 3 are joined across the child element and the CDATA section before the
  // conversion, giving 123. GetTextValue takes just the first text of the node itself.
  EXPECT_EQ(XmlUtil::GetXmlNodeTextAs<int32_t>(a), 123);
  EXPECT_EQ(XmlUtil::GetTextValue(a), "1");
  EXPECT_EQ(XmlUtil::GetTextValue(root), std::nullopt);
  // An attribute that is present but empty counts as missing unless the last argument asks for it.
  // The third argument switches off the comparison by case.
  EXPECT_EQ(XmlUtil::GetAttribute(a, "Key"), std::nullopt);
  EXPECT_EQ(XmlUtil::GetAttribute(a, "key", false), std::nullopt);
  EXPECT_EQ(XmlUtil::GetAttribute(a, "key", false, true), "");
  EXPECT_EQ(XmlUtil::GetAttributeAs<int32_t>(a, "n"), 5);

  // A whole level comes before the next one.
  EXPECT_EQ(XmlUtil::FindChild(root, "b", true), a.next_sibling());
  pugi::xml_node found;
  EXPECT_FALSE(XmlUtil::TryFindChild(root, "c", found, true));
  std::string names;
  XmlUtil::ForEachChilds(
      root, {pugi::node_element, "a"}, [&](const pugi::xml_node& node) { names += node.name(); }, true);
  EXPECT_EQ(names, "ab");
}

TEST(XmlUtilTest, PropertiesBecomeElements) {
  const auto doc = XmlUtil::FromString("<r><a><x>old</x></a></r>");
  // A dot in a key leads one element deeper. The existing x is overwritten, y is added beside it,
  // and b becomes a new element.
  const auto prop = Properties::ParseText("a.x = 1\na.y = 2\nb = 3");
  XmlUtil::AppendChilds(doc->document_element(), prop);
  EXPECT_EQ(Text(doc), "<r><a><x>1</x><y>2</y></a><b>3</b></r>");
  EXPECT_THROW(XmlUtil::AppendChilds(doc->document_element(), Properties::ParseText("two words = 1")), XmlError);
}

TEST(XmlUtilTest, ChecksTheBinaryForm) {
  IO::MessageFactoryGenerator factory;
  std::string xml, retxml;
  const auto table = New<FuncData::FuncTable>(New<FuncData::FuncTable::FuncFields>());
  const Ref<IO::IExternalizable> record = table;
  EXPECT_TRUE(XmlUtil::ValidateBin(record, factory, xml, retxml));
  EXPECT_NE(xml.find("FuncFields"), std::string::npos);
  EXPECT_TRUE(XmlUtil::ValidateBin(Any(table), factory, xml, retxml));

  // Two texts that say only what went wrong prove nothing.
  (*table->FuncID)[0]->ID = std::string("a\0b", 3);
  EXPECT_FALSE(XmlUtil::ValidateBin(record, factory, xml, retxml));
  for (const std::string& text : {xml, retxml}) EXPECT_TRUE(text.starts_with("XML can't hold the character 0")) << text;
  // The overload for Any lets the error through instead of returning false.
  EXPECT_THROW(XmlUtil::ValidateBin(Any(table), factory, xml, retxml), XmlError);
}

TEST(XmlUtilTest, StreamsCarryObjectsAsXml) {
  IO::MemoryOutputStream output;
  const auto skill = New<Skill>();
  skill->ID = 5;
  output.PutXmlObject(Any(skill));
  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), nullptr);
  EXPECT_EQ(input.GetXmlObject<Skill>()->ID, 5);
}

TEST(XmlUtilTest, RefusesWhatIsNotWellFormed) {
  // The last reference but two is 2^32, which would wrap to 0 in 32 bits. An unknown entity such
  // as nbsp is refused because XML itself defines just five names.
  for (const char* text : {"<a x='1' y='2' x='3'/>", "<a>&nbsp;</a>", "<a>b & c</a>", "<a x='&#;'/>", "<a>&#0;</a>",
                           "<a x='&#x100000000;'/>", "<a/>b", "b<a/>"}) {
    EXPECT_THROW(XmlUtil::FromString(text), XmlError) << text;
  }
  // The counterpart: an ampersand is allowed inside CDATA and comments, and blanks may surround
  // the root.
  EXPECT_EQ(Text(XmlUtil::FromString(" <a>&amp;nbsp;&#x41;<![CDATA[&]]><!--&--></a>\n", true)),
            "<a>&amp;nbsp;A<![CDATA[&]]><!--&--></a>");
}

TEST(XmlUtilTest, ThousandsOfDefinesAllApply) {
  std::string defines, uses, expected;
  for (int i = 0; i < 5000; ++i) {
    // Doubled braces come out as single ones, so for 7 the use is ${v7} and the template holds
    // ${w}. The value of w is defined after all templates and must still reach their copies.
    defines += FormatText("<define name='v{0}' value='{0}'/><define name='t{0}'><b>${{w}}</b></define>", i);
    uses += FormatText("<c x=\"${{v{0}}}\"><define_ref name='t{0}'/></c>", i);
    expected += FormatText("<c x=\"{0}\"><b>last</b></c>", i);
  }
  // Comparing inside EXPECT_TRUE keeps a failure from printing both very long texts.
  EXPECT_TRUE(WithDefines("<a>" + defines + "<define name='w' value='last'/>" + uses + "</a>") ==
              "<a>" + expected + "</a>");
}

TEST(XmlUtilTest, NamesAndAttributesCountAgainstTheRoomOfMacros) {
  const std::string name(20'000, 'n');
  for (const std::string& element : {"<" + name + "/>", "<b x='" + name + "'/>"}) {
    std::string xml = "<a><define name='t'>" + element + "</define>";
    // A full expansion would need 3000 * 20,000 = 60 million characters, though it adds just 3000
    // nodes. Counting nodes alone would let it pass.
    for (int i = 0; i < 3000; ++i) xml += "<define_ref name='t'/>";
    EXPECT_LT(WithDefines(xml + "</a>").size(), 20'000'000u);
  }
}

TEST(XmlUtilTest, AnEndlessChainOfIncludesIsCutShort) {
  const TempDirectory folder;
  // Each file includes the next, so no file repeats and a check for circles would not end the
  // chain.
  for (int i = 0; i < 5000; ++i) folder.Put(std::to_string(i), FormatText("<a><INCLUDE>{0}</INCLUDE></a>", i + 1));
  EXPECT_NE(Text(XmlUtil::LoadXMLFile(folder.path + "0", true)).find("INCLUDE"), std::string::npos);
}

TEST(XmlUtilTest, ACloneKeepsTextsThatAreNone) {
  // A missing text and an empty one must stay apart in the copy, so both are in the list.
  const auto list = New<ArrayList<QuarnCore::Text>>(ArrayList<QuarnCore::Text>{"a", std::nullopt, ""});
  const auto copy = XmlUtil::CloneObject(Any(list)).As<decltype(New<ArrayList<QuarnCore::Text>>())>();
  EXPECT_NE(copy, list);
  EXPECT_TRUE(std::ranges::equal(*copy, *list));
}

}  // namespace
}  // namespace QuarnCore::Xml
