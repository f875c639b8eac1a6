#pragma once

#include "io/wire_codec.h"

// Message and record classes that the tests of the streams share.
namespace QuarnCore::IO::Samples {

enum class Race : int32_t { Human, Orc = 5, Far = 256 };
template <class D>
void Describe(D& d, Race*) {
  d.Enum("Samples.Race");
  d.Value("Human", Race::Human);
  d.Value("Orc", Race::Orc);
  d.Value("Far", Race::Far);
}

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
  Race race = Race::Human;
  Ref<ArrayList<int32_t>> skills;
  Ref<HashMap<int32_t, Ref<ArrayList<Ref<Record>>>>> bags;
  Ref<Record> friendRecord;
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
    d.Field("friendRecord", &Hero::friendRecord);
    d.Field("born", &Hero::born);
    d.Field("power", &Hero::power);
    d.Field("cached", &Hero::cached, Mark::NotWritten);
  }
};

// Writes itself, in another order than it declares, behind a hook's number.
struct Event : IExternalizable, IBeforeExternalizable, IAfterExternalizable {
  uint32_t serial = 0;
  int32_t first = 0;
  uint32_t second = 0;
  Ref<Event> next;

  const Type& RuntimeType() const override { return TypeOf<Event>(); }
  void BeforeWrite(IOutputStream& output) const override { output.PutU32(serial); }
  void BeforeRead(IInputStream& input) override { serial = input.GetU32(); }
  void AfterWrite(IOutputStream& output) const override { output.PutU8(0xEE); }
  void AfterRead(IInputStream& input) override { input.GetU8(); }
  void WriteExternal(IOutputStream& output) const override { WriteFields(output, *this); }
  void ReadExternal(IInputStream& input) override { ReadFields(input, *this); }

  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Event", Base<IExternalizable>,
            WireOrder(In(WireAs::VU32(), &Event::second), &Event::first, &Event::next));
    d.Field("first", &Event::first);
    d.Field("second", &Event::second);
    d.Field("next", &Event::next);
  }
};

inline const CodecRow kRows[] = {CodecOf<Hero>(300), CodecOf<Record>(0x1234)};

struct Registry : MessageFactoryGenerator {
  Registry() : MessageFactoryGenerator("Samples") { RegistCodeGenFields("Samples", kRows); }
};

}  // namespace QuarnCore::IO::Samples
