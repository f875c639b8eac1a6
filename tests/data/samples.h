/*
 * Gives the tests an enum, a record, a larger record built on it and a small separate one, all
 * readable through reflection. Each Describe passes its members to a descriptor D, so one list
 * serves whatever kind of descriptor is handed in. The names in strings are separate from the C++
 * names, so renaming a member means changing both.
 */
#pragma once

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/time/date_time.h"
#include "data/xml/xml_serializer.h"
#include "reflection/type.h"

// Game data as files and scripts describe it.
namespace QuarnCore::Samples {

// The values are separate bits, so one number can hold several: Ice and Storm together are 2 + 4 =
// 6, while 8 matches no name.
enum class Element : int32_t { None = 0, Fire = 1, Ice = 2, Storm = 4 };
template <class D>
void Describe(D& d, Element*) {
  d.Enum("Samples.Element");
  d.Value("None", Element::None);
  d.Value("Fire", Element::Fire);
  d.Value("Ice", Element::Ice);
  d.Value("Storm", Element::Storm);
}

struct Skill : Object {
  int32_t ID = 0;
  Text Name = "unnamed";
  double Power = 0;
  Element Kind = Element::None;

  const Type& RuntimeType() const override { return TypeOf<Skill>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Skill", Base<Object>, Mark::Data);
    d.Field("ID", &Skill::ID);
    d.Field("Name", &Skill::Name);
    d.Field("Power", &Skill::Power);
    d.Field("Kind", &Skill::Kind);
  }
};

struct Hero : Skill {
  int64_t Gold = 0;
  bool Alive = false;
  float Speed = 0;
  DateTime Born;
  Ref<ArrayList<Ref<Skill>>> Skills;
  Ref<HashMap<int32_t, Text>> Names;
  Ref<Array<int32_t>> Levels;
  Ref<Array2D<int32_t>> Map;
  Ref<Array<uint8_t>> Icon;
  Ref<Skill> Main;
  Any Extra;

  int32_t Serial() const { return serial_; }
  void SetSerial(int32_t value) { serial_ = value; }
  Text Title() const { return title_; }
  void SetTitle(Text value) { title_ = std::move(value); }

  const Type& RuntimeType() const override { return TypeOf<Hero>(); }
  template <class D>
  static void Describe(D& d) {
    // Lists what Hero adds; ID, Name, Power and Kind are described by the base Skill.
    d.Class("Samples.Hero", Base<Skill>);
    d.Field("Gold", &Hero::Gold);
    d.Field("Alive", &Hero::Alive);
    d.Field("Speed", &Hero::Speed);
    d.Field("Born", &Hero::Born);
    d.Field("Skills", &Hero::Skills);
    d.Field("Names", &Hero::Names);
    d.Field("Levels", &Hero::Levels);
    d.Field("Map", &Hero::Map);
    d.Field("Icon", &Hero::Icon);
    d.Field("Main", &Hero::Main);
    d.Field("Extra", &Hero::Extra);
    // serial_ is private, so it is reached through a getter and setter pair.
    d.Property("Serial", &Hero::Serial, &Hero::SetSerial,
               Xml::XmlSerializableAttribute(Xml::XmlSerializableProperty::IgnoreClone));
    d.Property("Title", &Hero::Title, &Hero::SetTitle, Xml::XmlSerializableAttribute());
    // Reads the same title_ as Title, but has no setter and a different serialization mark.
    d.Property("Never", &Hero::Title, Xml::XmlSerializableAttribute(Xml::XmlSerializableProperty::NoSerialize));
    d.Property("Unmarked", &Hero::Serial);
  }

 private:
  int32_t serial_ = 0;
  Text title_;
};

// Not for names in files.
struct Engine : Object {
  int32_t ID = 0;

  const Type& RuntimeType() const override { return TypeOf<Engine>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Engine", Base<Object>);
    d.Field("ID", &Engine::ID);
  }
};

// Holds the addresses of the TypeOf functions, not their results; a new sample type must be added
// here too.
inline const Module kModule{"Samples", {&TypeOf<Element>, &TypeOf<Skill>, &TypeOf<Hero>, &TypeOf<Engine>}};

}  // namespace QuarnCore::Samples
