/*
 * Describes a small family of types to the reflection layer and gathers them into a module, a
 * table of codec rows and a registry ready for use. Describe hands a type's name, base and fields
 * to whichever visitor asks, and RuntimeType lets an object held through a base reference report
 * its own class. Tests depend on the exact names, ids and field order, since they compare bytes
 * and messages with them.
 */
#pragma once

#include "io/codec/wire_codec.h"

// Message and record classes that the tests of the streams share.
namespace QuarnCore::IO::Samples {

// The numbers leave gaps, so a value differs from its position, and 256 does not fit one byte.
enum class Race : int32_t { Human, Orc = 5, Far = 256 };
template <class D>
void Describe(D& d, Race*) {
  d.Enum("Samples.Race");
  d.Value("Human", Race::Human);
  d.Value("Orc", Race::Orc);
  d.Value("Far", Race::Far);
}

// Describes its name but no fields. The tagged tests rely on this: a Point has no tagged form
// there.
struct Point {
  float x = 0;
  float y = 0;
  bool operator==(const Point&) const = default;
  template <class D>
  static void Describe(D& d) {
    d.Struct("Samples.Point");
  }
};

struct Record : ISerializable {
  int32_t id = 0;
  Text name;

  const Type& RuntimeType() const override { return TypeOf<Record>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Record", Base<ISerializable>);
    d.Field("id", &Record::id);
    d.Field("name", &Record::name);
  }
};

struct Hero : Record {
  using Bag = ArrayList<Ref<Record>>;

  Race race = Race::Human;
  Ref<ArrayList<int32_t>> skills;
  // Nests a map, lists and records, and each of these levels is a reference that can be null.
  Ref<HashMap<int32_t, Ref<Bag>>> bags;
  Ref<Record> ally;
  DateTime born;
  double power = 0;
  int32_t cached = 0;

  const Type& RuntimeType() const override { return TypeOf<Hero>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Hero", Base<Record>);
    d.Field("race", &Hero::race);
    d.Field("skills", &Hero::skills);
    d.Field("bags", &Hero::bags);
    d.Field("ally", &Hero::ally);
    d.Field("born", &Hero::born);
    d.Field("power", &Hero::power);
    d.Field("cached", &Hero::cached, Mark::NotWritten);
  }
};

// Writes itself, in another order than it declares, between the bytes of its hooks.
struct Event : IExternalizable, IBeforeExternalizable, IAfterExternalizable {
  uint32_t serial = 0;
  int32_t first = 0;
  uint32_t second = 0;
  Ref<Event> next;

  const Type& RuntimeType() const override { return TypeOf<Event>(); }
  // serial is not among the described fields and travels through this hook alone. Just its low
  // byte is sent, so 300 would come back as 44.
  void BeforeWrite(IOutputStream& output) const override { output.PutU8(static_cast<uint8_t>(serial)); }
  void BeforeRead(IInputStream& input) override { serial = input.GetU8(); }
  void AfterWrite(IOutputStream& output) const override { output.PutU8(0xEE); }
  // Takes the 0xEE that AfterWrite put. Left unread, it would be taken for the start of whatever
  // follows.
  void AfterRead(IInputStream& input) override { input.GetU8(); }
  // Inside Event the type of *this is Event, so a Signal or Siren also writes the fields by
  // Event's description.
  void WriteExternal(IOutputStream& output) const override { WriteFields(output, *this); }
  void ReadExternal(IInputStream& input) override { ReadFields(input, *this); }

  template <class D>
  static void Describe(D& d) {
    // The wire order is second, first, next, while the fields below are declared first, second,
    // next. The second one also gets a wire form of its own, VU32.
    d.Class("Samples.Event", Base<IExternalizable>,
            WireOrder(In(WireAs::VU32(), &Event::second), &Event::first, &Event::next));
    d.Field("first", &Event::first);
    d.Field("second", &Event::second);
    d.Field("next", &Event::next);
  }
};

// An event that declares its id.
struct Signal : Event {
  const Type& RuntimeType() const override { return TypeOf<Signal>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Signal", Base<Event>, MessageTypeAttribute(0xAA00));
  }
};

// Has no id and is missing from kModule, so registering the module does not bring it in.
struct Siren : Event {
  const Type& RuntimeType() const override { return TypeOf<Siren>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Siren", Base<Event>);
  }
};

// No message and no record: travels field by field.
struct Note : Object {
  int32_t a = 0;
  Text b;
  Point place;
  Ref<Note> more;
  Any extra;

  const Type& RuntimeType() const override { return TypeOf<Note>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Note", Base<Object>, Mark::Data);
    d.Field("a", &Note::a);
    d.Field("b", &Note::b);
    d.Field("place", &Note::place);
    d.Field("more", &Note::more);
    d.Field("extra", &Note::extra);
  }
};
// Mark::Data stands at Note and is not repeated here, yet the tagged tests create a LongNote from
// its name in the bytes.
struct LongNote : Note {
  int32_t c = 0;

  const Type& RuntimeType() const override { return TypeOf<LongNote>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.LongNote", Base<Note>);
    d.Field("c", &LongNote::c);
  }
};
// Not marked as data: no name in bytes may create it.
struct Door : Object {
  const Type& RuntimeType() const override { return TypeOf<Door>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Door", Base<Object>);
  }
};

// A type must stand here to be found by tests that register the module. Door is listed although it
// may not be created, so its refusal is not due to a missing entry.
inline const Module kModule{"Samples",
                            {&TypeOf<Race>, &TypeOf<Point>, &TypeOf<Record>, &TypeOf<Hero>, &TypeOf<Event>,
                             &TypeOf<Signal>, &TypeOf<Note>, &TypeOf<LongNote>, &TypeOf<Door>}};

inline const CodecRow kRows[] = {CodecOf<Hero>(300), CodecOf<Record>(0x1234)};

// Hero and Record get their ids from kRows. Signal is passed without one, as its attribute
// declares 0xAA00. Plain Event stays unregistered here.
struct Registry : MessageFactoryGenerator {
  Registry() : MessageFactoryGenerator("Samples") {
    RegistCodeGenFields("Samples", kRows);
    RegistExternalizable(TypeOf<Signal>());
  }
};

}  // namespace QuarnCore::IO::Samples
