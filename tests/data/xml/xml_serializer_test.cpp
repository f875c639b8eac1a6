/*
 * Checks how objects become XML and come back, mostly by sending one richly filled sample through
 * the serializer and comparing texts or members. The fixture gives a test its own serializer and a
 * list filled by its error event, so a test can check both what was read and what was reported.
 * Reading skips a damaged member and goes on with the next, while writing throws at its first
 * error. Aliases and converters are static and outlive a test, so the test that registers them
 * stands last and leaves its converters declining ordinary input.
 */
#include "data/xml/xml_serializer.h"

#include <gtest/gtest.h>

#include <pugixml.hpp>

#include "data/samples.h"
#include "data/xml/limits.h"
#include "data/xml/xml_util.h"

namespace QuarnCore::Xml {
namespace {

using namespace Samples;

class XmlSerializerTest : public testing::Test {
 protected:
  XmlSerializerTest() {
    ser.OnError.Subscribe([this](const std::exception* error) { errors.push_back(error->what()); });
  }

  // What stands in the root element of the object's document.
  std::string Write(const Any& data) {
    // Joins the children of the root, so attributes that the root itself carries are not part of
    // the result.
    std::string text;
    const auto document = ser.ObjectToXml(data, "root");
    for (const auto& child : document->document_element()) {
      text += XmlUtil::ToXmlString(child, {false, "", true});
    }
    return text;
  }
  template <class T>
  T Read(const std::string& xml) {
    return ser.XmlToObject<T>(*XmlUtil::FromString(xml));
  }
  Ref<Hero> ReadHero(const std::string& members) { return Read<Ref<Hero>>("<r>" + members + "</r>"); }

  XmlSerializer ser;
  std::vector<std::string> errors;
};

Ref<Hero> MakeHero() {
  auto hero = New<Hero>();
  // The name mixes characters that XML must escape with a line break that a parser would turn into
  // a plain \n if it were written raw.
  hero->Name = "a<b>&\r\n\"c\"";
  hero->Power = 1234.5678;
  hero->Speed = 0.1f;
  hero->Kind = Element(3);
  hero->Born = DateTime(2020, 1, 2, 3, 4, 5, 6);
  hero->Skills = New<ArrayList<Ref<Skill>>>();
  hero->Skills->Add(New<Skill>());
  // A null between two objects must keep its place, and the Hero after it needs a type attribute
  // because the list is declared for Skill.
  hero->Skills->Add(nullptr);
  hero->Skills->Add(New<Hero>());
  // The keys are out of order on purpose: the text is expected to hold 1 directly before 10, which
  // is neither this order nor the numeric one but fits comparing the keys as text.
  hero->Names = New<HashMap<int32_t, Text>>(HashMap<int32_t, Text>{{2, "two"}, {10, "ten"}, {1, ""}});
  hero->Levels = New<Array<int32_t>>(Array<int32_t>{4, 5});
  hero->Map = New<Array2D<int32_t>>(2, 3);
  (*hero->Map)(1, 0) = 7;
  hero->Icon = New<Array<uint8_t>>(Array<uint8_t>{1, 0xAB});
  hero->Extra = Any(New<ArrayList<int32_t>>(ArrayList<int32_t>{9}));
  hero->SetSerial(77);
  hero->SetTitle("Sir");
  return hero;
}

TEST_F(XmlSerializerTest, WritesMembersByName) {
  auto skill = New<Skill>();
  skill->Kind = Element(6);
  // Element(6) is written as two names. Together with "fire,STORM" being read as 5 further down,
  // this fits the bits Fire 1, Ice 2 and Storm 4.
  EXPECT_EQ(Write(Any(skill)), "<ID>0</ID><Kind>Ice,Storm</Kind><Name>unnamed</Name><Power>0</Power>");

  const std::string text = Write(Any(MakeHero()));
  for (const char* part : {
           "<Extra type=\"QuarnCore.ArrayList`1[[System.Int32]]\" element_type=\"System.Int32\"><element>9</element>",
           "<Icon>01AB</Icon>",
           "<Levels element_type=\"System.Int32\" rank=\"1\" length=\"2\"><element>4</element><element>5</element>",
           "<Map element_type=\"System.Int32\" rank=\"2\" ranges=\"2,3\"><element>0</element>",
           "<element><key>1</key><value></value></element><element><key>10</key><value>ten</value></element>",
           "<Born>20200102_030405_006</Born>",
           "<Speed>0.1</Speed>",
           "<element/><element type=\"Samples.Hero\">",
           "<property.Serial>77</property.Serial><property.Title>Sir</property.Title>",
       }) {
    EXPECT_NE(text.find(part), std::string::npos) << part << "\nin " << text;
  }
  // MakeHero leaves Main unset, and such a member is left out of the text, unlike an empty place
  // in a list.
  EXPECT_EQ(text.find("Main"), std::string::npos);
  EXPECT_EQ(text.find("Never"), std::string::npos);
  EXPECT_EQ(text.find("Unmarked"), std::string::npos);
}

TEST_F(XmlSerializerTest, ReadsBackWhatItWrote) {
  const auto hero = MakeHero();
  const std::string text = XmlUtil::ObjectToXmlString(Any(hero));
  const auto read = XmlUtil::XmlTextToObject<Ref<Hero>>(text);
  // Equal texts cover members without a check of their own. The direct checks below are still
  // needed, since a value lost while writing would be absent from both texts.
  EXPECT_EQ(XmlUtil::ObjectToXmlString(Any(read)), text);
  EXPECT_EQ(read->Name, hero->Name);
  EXPECT_EQ(read->Kind, Element(3));
  EXPECT_EQ(*read->Map, *hero->Map);
  EXPECT_EQ((*read->Skills)[1], nullptr);
  EXPECT_EQ(read->Names->At(1), "");
  EXPECT_EQ(read->Serial(), 77);
  // The root of an array names its elements, not its dimensions.
  const auto map = XmlUtil::ObjectToXml(Any(hero->Map), "map");
  EXPECT_EQ(*XmlUtil::XmlToObject<Ref<Array2D<int32_t>>>(*map), *hero->Map);
  // No type is asked for here, so the rank has to be worked out from the document alone.
  EXPECT_EQ(XmlUtil::XmlToObject(*map).GetType()->Rank(), 2);
}

TEST_F(XmlSerializerTest, CopiesToTheLastDigit) {
  const auto hero = MakeHero();
  // The sum is 0.30000000000000004, which a shorter number format would bring back as 0.3.
  hero->Power = 0.1 + 0.2;
  hero->Speed = 1234.5678f;
  // A parser that drops text made of blanks would return an empty name.
  hero->Name = "  ";
  const auto copy = XmlUtil::CloneObject(hero);
  EXPECT_EQ(copy->Power, hero->Power);
  EXPECT_EQ(copy->Speed, hero->Speed);
  EXPECT_EQ(copy->Name, "  ");
  // Reading from text brought the serial back as 77, but a clone starts again at 0 while the title
  // goes along.
  EXPECT_EQ(copy->Serial(), 0);
  EXPECT_EQ(copy->Title(), "Sir");
  EXPECT_EQ(copy->Names->begin()->Key, 1);
  EXPECT_NE(copy->Icon, hero->Icon);
  EXPECT_EQ(*copy->Icon, *hero->Icon);
  EXPECT_EQ(XmlUtil::CloneObject(std::string("text")), "text");
  EXPECT_EQ(XmlUtil::CloneObject(Ref<Hero>()), nullptr);
  EXPECT_EQ(XmlUtil::CloneObject(New<Engine>())->ID, 0);
}

TEST_F(XmlSerializerTest, ForgivesWhenReading) {
  EXPECT_EQ(ReadHero("<Nothing>1</Nothing><!-- note --><ID>7</ID>text")->ID, 7);
  // The second element wins, and a text that is no number reads as 0 without an error, so the
  // earlier 7 is lost.
  EXPECT_EQ(ReadHero("<ID>7</ID><ID>seven</ID>")->ID, 0);
  EXPECT_EQ(ReadHero("<Name/>")->Name, "");
  EXPECT_EQ(ReadHero("<ID>1</ID>")->Name, "unnamed");
  EXPECT_EQ(ReadHero("<Main/><ID>1</ID>")->Main, nullptr);
  // A list that can't be read as a whole gives None and does not keep the part that was
  // understood. The next line shows that case is ignored.
  EXPECT_EQ(ReadHero("<Kind>fire, 4</Kind>")->Kind, Element::None);
  EXPECT_EQ(ReadHero("<Kind>fire,STORM</Kind>")->Kind, Element(5));
  // Key and value are taken by position, so their element names don't matter.
  EXPECT_EQ(ReadHero("<Names><element><a>1</a><b>x</b></element></Names>")->Names->At(1), "x");
  EXPECT_EQ(ReadHero("<Main type=\"Gone.Class\"><ID>3</ID></Main>")->Main->ID, 3);
  EXPECT_EQ(ReadHero("<Levels rank=\"1\" length=\"3\"><element>2</element></Levels>")->Levels->Length(), 3);
  EXPECT_EQ(errors.size(), 0u);

  // In the fourth case 70000 * 70000 is 4,900,000,000, which would wrap to a harmless looking
  // 605,032,704 in 32 bits, so the size has to be checked in a wider type.
  const std::pair<const char*, const char*> damaged[] = {
      {"<Levels length=\"1\"/>", "The array has no rank"},
      {"<Levels rank=\"1\" length=\"1\"><e/><e/></Levels>", "The array has more elements than cells"},
      {"<Levels rank=\"1\" length=\"2000000000\"/>", "The array is too large"},
      {"<Map rank=\"2\" ranges=\"70000,70000\"/>", "The array is too large"},
      {"<Levels rank=\"1\" length=\"-1\"/>", "Not a length : -1"},
      {"<Names><element><key>1</key></element></Names>", "An entry of a map has no value"},
      {"<Main type=\"Samples.Element\">1</Main>", "Samples.Element does not fit a place of type Samples.Skill"},
  };
  for (const auto& [members, error] : damaged) {
    errors.clear();
    // The ID stands behind the damaged member, so reading 5 proves that the reader went on after
    // the error.
    EXPECT_EQ(ReadHero(std::string(members) + "<ID>5</ID>")->ID, 5);
    EXPECT_EQ(errors, std::vector<std::string>{error});
  }
  // Many arrays share what one may ask for.
  std::string arrays;
  // Five arrays ask for five million cells together. One error means that four of them fit and one
  // is refused, though a single array of this size is accepted.
  for (int i = 0; i < 5; ++i) arrays += "<element rank=\"1\" length=\"1000000\"/>";
  errors.clear();
  Read<Ref<ArrayList<Ref<Array<int32_t>>>>>("<r>" + arrays + "</r>");
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(XmlSerializerTest, CreatesOnlyDataThatFits) {
  // Inside an object the refused type leaves its member null and the ID is still read. At the root
  // there is no member to leave empty, so the same type throws further down.
  const auto read = ReadHero("<Extra type=\"Samples.Engine\"><ID>1</ID></Extra><ID>2</ID>");
  EXPECT_TRUE(read->Extra.IsNull());
  EXPECT_EQ(read->ID, 2);
  EXPECT_THROW(Read<Ref<Hero>>("<r type=\"Samples.Skill\"/>"), InvalidCastError);
  EXPECT_THROW(ser.XmlToObject(*XmlUtil::FromString("<r type=\"Samples.Engine\"/>")), XmlError);
  EXPECT_EQ(ser.XmlToObject(*XmlUtil::FromString("<r type=\"Samples.Skill\"/>")).GetType(), &TypeOf<Skill>());
}

TEST_F(XmlSerializerTest, WritingEndsWithTheFirstError) {
  const auto ring = New<Hero>();
  ring->Main = ring;
  EXPECT_THROW(ser.ObjectToXml(Any(ring)), XmlError);
  // The ring has to be opened first, or the following calls could throw because of it and not for
  // their own reason.
  ring->Main = nullptr;
  EXPECT_THROW(ser.ObjectToXml(Any()), ArgumentNullError);
  EXPECT_THROW(ser.ObjectToXml(Any(ring), "two words"), XmlError);
  // The explicit length keeps the zero character, where a plain literal would end after the a.
  ring->Name = std::string("a\0b", 3);
  EXPECT_THROW(ser.ObjectToXml(Any(ring)), XmlError);
}

TEST_F(XmlSerializerTest, HandlersAliasesAndConverters) {
  // Returning true tells the serializer that the field is done, and false leaves it to the normal
  // reading. Here 7 becomes 10 * 7 = 70.
  ser.OnTrySetField.Subscribe([](XmlSerializer* serializer, const Any& data, const pugi::xml_node& e) {
    if (std::string_view(e.name()) != "ID") return false;
    data.As<Ref<Skill>>()->ID = 10 * serializer->DecodeFromXml<int32_t>(e);
    return true;
  });
  EXPECT_EQ(ReadHero("<ID>7</ID><Name>n</Name>")->ID, 70);

  XmlSerializer::LoadAlias(
      *XmlUtil::FromString("<a><SetTypeAliasPrefix><Key>Old.</Key><Value>Samples.</Value>"
                           "</SetTypeAliasPrefix><Other/></a>"));
  XmlSerializer::SetTypeAlias("Champion", "Samples.Hero");
  EXPECT_EQ(ReadHero("<Main type=\"Old.Hero\"/>")->Main->RuntimeType().Name(), "Hero");
  EXPECT_EQ(ReadHero("<Main type=\"Champion\"/>")->Main->RuntimeType().Name(), "Hero");
  // With the aliases gone, Champion is an unknown name and the declared type of the member, Skill,
  // is used instead.
  XmlSerializer::ClearTypeAlias();
  EXPECT_EQ(ReadHero("<Main type=\"Champion\"/>")->Main->RuntimeType().Name(), "Skill");

  // For a member the field is given. For a map entry it is null and the key tells which value is
  // meant, as the last expectation uses with key 3.
  XmlSerializer::AddFieldConverter(
      [](XmlSerializer&, const pugi::xml_node& e, const Any&, const MemberInfo* field, const Any& key, Any& data) {
        if (!e.attribute("converted")) return false;
        data = Any(Text((field ? field->Name : key.As<int32_t>() == 3 ? "three" : "")));
        return true;
      });
  EXPECT_EQ(ReadHero("<Name converted=\"1\"/>")->Name, "Name");
  // The converter stays registered after this test, so the flag it reads must outlive the test
  // too, and is switched off once it has served.
  static bool percent = true;
  XmlSerializer::AddTypeConverter([](XmlSerializer&, const pugi::xml_node& e, const Type& type, Any& data) {
    if (!percent || &type != &TypeOf<double>()) return false;
    data = Any(e.text().as_double() / 100);
    return true;
  });
  // The name is changed before the alias declines, so a caller that ignored the false would go on
  // with the type name Lost.
  const auto decline = [](const Type&, std::string& name) { return name = "Lost", false; };
  XmlSerializer::AddTypeEncodeAlias(decline, nullptr);
  const auto hero = ReadHero("<Power>50</Power>");
  EXPECT_EQ(hero->Power, 0.5);
  // Reading made 50 / 100 = 0.5. A clone that ran the converter again would hold 0.005.
  EXPECT_EQ(XmlUtil::CloneObject(hero)->Power, 0.5);
  percent = false;
  EXPECT_EQ(ReadHero("<Names><e><key>3</key><value converted=\"1\"/></e></Names>")->Names->At(3), "three");
}

}  // namespace
}  // namespace QuarnCore::Xml
