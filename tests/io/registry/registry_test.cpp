/*
 * Ties message ids to types in a MessageFactoryGenerator and checks what it answers by id, type
 * and name, and what it refuses. Types enter one at a time, from a module, or from a table of
 * codec rows. Refusals are compared by the text that FailureOf returns. The last two tests also
 * send an object through a Wires pair, which is written first and read after Rewound.
 */
#include <gtest/gtest.h>

#include "io/helpers.h"
#include "io/samples.h"

namespace QuarnCore::IO {
namespace {

using namespace Samples;

// A generic class that writes itself, registered once for all element types.
template <class T>
struct Box : IExternalizable {
  T value{};

  const Type& RuntimeType() const override { return TypeOf<Box>(); }
  void WriteExternal(IOutputStream& output) const override { Wire<T>::Put(output, value); }
  void ReadExternal(IInputStream& input) override { Wire<T>::Get(input, value); }
  template <class D>
  static void Describe(D& d) {
    // T's full name is put between the double brackets, so Box<int32_t> and Box<Text> differ in
    // name but share the part before them.
    d.Class("Samples.Box`1[[" + TypeOf<T>().FullName() + "]]", Base<IExternalizable>);
  }
};

// Passes null for both codec functions, for tests that look at the pairing of id and type and
// write no bytes.
bool Regist(MessageFactoryGenerator& registry, int32_t id, const Type& type) {
  return registry.RegistClass(id, type, nullptr, nullptr);
}

TEST(Registry, StartsFromTheDefaults) {
  const MessageFactoryGenerator registry;
  EXPECT_EQ(registry.ArrayLimit(), 65535);
  EXPECT_EQ(registry.BytesLimit(), 10485760);
  EXPECT_FALSE(registry.UseVLQ());
  EXPECT_TRUE(registry.EnableNoTypeID());
  EXPECT_EQ(registry.GetCodec(5), nullptr);
  EXPECT_EQ(registry.GetTypeID(TypeOf<Record>()), 0);
}

TEST(Registry, AnIdAndATypeBelongTogetherOnce) {
  MessageFactoryGenerator registry;
  EXPECT_TRUE(Regist(registry, 5, TypeOf<Record>()));
  EXPECT_TRUE(Regist(registry, 6, TypeOf<Record>()));  // known already: keeps its id
  // The call with 6 returned true and yet left that id empty.
  EXPECT_EQ(registry.GetCodec(6), nullptr);
  // The second round must fail with the same text, which shows that the refused attempt changed
  // nothing.
  for (int attempt = 0; attempt < 2; ++attempt) {
    EXPECT_EQ(FailureOf([&] { Regist(registry, 5, TypeOf<Hero>()); }),
              "Duplicate Type : id = 0x5 with \"Samples.Hero\" - \"Samples.Record\"");
  }
  EXPECT_EQ(registry.GetType(5), &TypeOf<Record>());
  EXPECT_EQ(registry.GetCodecByName("Samples.Hero"), nullptr);
}

TEST(Registry, RefusesWhatCanNotTravel) {
  MessageFactoryGenerator registry;
  EXPECT_EQ(FailureOf([&] { Regist(registry, 0, TypeOf<Record>()); }),
            "Type [Samples.Record] MessageTypeID [0] INVALID_MESSAGE_CODE !!!");
  EXPECT_EQ(FailureOf([&] { Regist(registry, -1, TypeOf<Record>()); }),
            "Type [Samples.Record] MessageTypeID [-1] NULL_MESSAGE_CODE !!!");
  EXPECT_EQ(FailureOf([&] { Regist(registry, 7, TypeOf<IExternalizable>()); }),
            "Can Not Regist Abstract Class: QuarnCore.IO.IExternalizable ");
  EXPECT_EQ(FailureOf([&] { registry.RegistExternalizable(TypeOf<Record>()); }),
            "Type [Samples.Record] Not a IExternalizable !!!");
}

TEST(Registry, TypesThatWriteThemselvesNeedNoId) {
  const Module* modules[] = {&kModule};
  MessageFactoryGenerator named;
  named.RegistExternalizableAssembly(modules);
  EXPECT_EQ(named.GetTypeID(TypeOf<Signal>()), 0xAA00);  // declared by the class
  EXPECT_EQ(named.GetTypeByName("Samples.Event"), &TypeOf<Event>());
  EXPECT_EQ(named.GetCodec(TypeOf<Event>()), nullptr);
  // kModule lists two types that write themselves, Event and Signal. Siren is one as well, but the
  // module leaves it out.
  EXPECT_EQ(named.AllTypes().size(), 2u);

  MessageFactoryGenerator numbered;
  numbered.SetEnableNoTypeID(false);
  // Once ids are required, Event drops out for having none. The filter turns away Signal, which
  // declares one, so nothing remains.
  numbered.RegistExternalizableAssembly([](const Type& type) { return &type != &TypeOf<Signal>(); }, modules);
  EXPECT_TRUE(numbered.AllTypes().empty());
}

TEST(Registry, TablesRegisterInTheOrderOfTheirIds) {
  // The rows are out of order on purpose. Signal's row has id 0, and Signal appears in no line of
  // the list below.
  const CodecRow rows[] = {CodecOf<Hero>(0x20), CodecOf<Signal>(0), CodecOf<Record>(0x10)};
  MessageFactoryGenerator registry;
  registry.RegistCodeGenFields("Samples", rows);
  registry.RegistExternalizable(TypeOf<Event>());
  EXPECT_EQ(registry.AllTypes()[0]->MessageID, 0x10);
  // Event has no id and is listed as 0, ahead of the others, although it was registered last and
  // AllTypes begins with 0x10.
  EXPECT_EQ(registry.ListAll("> "),
            "> 0x00000000 - Samples.Event\n> 0x00000010 - Samples.Record\n> 0x00000020 - Samples.Hero\n");
  const CodecRow same_id[] = {CodecOf<Hero>(1), CodecOf<Record>(1)};
  const CodecRow same_type[] = {CodecOf<Hero>(1), CodecOf<Hero>(2)};
  EXPECT_NE(FailureOf([&] { MessageFactoryGenerator().RegistCodeGenFields("Samples", same_id); }), "");
  EXPECT_NE(FailureOf([&] { MessageFactoryGenerator().RegistCodeGenFields("Samples", same_type); }), "");
}

TEST(Registry, TakesFunctionsOfTheClassItself) {
  MessageFactoryGenerator registry;
  registry.RegistClass<Record, &ReadFields<Record>, &WriteFields<Record>>(9);
  Wires wires(&registry);
  const auto record = New<Record>();
  record->id = 5;
  wires.output.PutObj(record);
  EXPECT_EQ(wires.Rewound().GetObj<Record>()->id, 5);
  EXPECT_EQ(CloneUtils::Clone(registry, record)->id, 5);
}

TEST(Registry, AGenericClassStandsForItsClosedForms) {
  MessageFactoryGenerator registry;
  // The int32_t form is registered but the Text form is sent. 77 is written as 4D 00 00 00,
  // followed by the count 01 00 and the letter 78 00. The bytes don't name the element type, so
  // the reader takes it from GetObj's argument.
  registry.RegistExternalizable(TypeOf<Box<int32_t>>(), 77);
  Wires wires(&registry);
  const auto box = New<Box<Text>>();
  box->value = "x";
  wires.output.PutObj(box);
  EXPECT_EQ(wires.Written(), "4D 00 00 00 01 00 78 00");
  EXPECT_EQ(wires.Rewound().GetObj<Box<Text>>()->value, "x");
}

}  // namespace
}  // namespace QuarnCore::IO
