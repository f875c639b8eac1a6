/*
 * Checks classes whose descriptions live in another source file: what their type records say, the
 * exact bytes of a body, and clones made through a base reference. The later tests provoke
 * refusals, from classes that lack a runtime type of their own to wire orders that contradict the
 * fields.
 */
#include <gtest/gtest.h>

#include "io/codec/streamed_samples.h"
#include "io/helpers.h"
#include "io/samples.h"

namespace QuarnCore::IO::Apart {
namespace {

// The numbers differ from the defaults, so a value lost on the way shows up. The parts stay null
// unless a test adds them.
Ref<Machine> MakeMachine() {
  auto machine = New<Machine>();
  machine->kind = Part::Kind::Rare;
  machine->bonus = 2;
  machine->Seal() = 3;
  machine->count = 4;
  machine->span = {5, 6};
  machine->note = 7;
  machine->cache = 8;
  return machine;
}

TEST(Streamed, TheRecordComesFromTheSourceFile) {
  const Type& type = TypeOf<Machine>();
  EXPECT_EQ(&static_cast<const Object&>(Machine()).RuntimeType(), &type);
  EXPECT_EQ(type.BaseType(), &TypeOf<Ref<Gear>>());
  // These are span, count, parts, note and cache; seal_ is listed among the private fields
  // instead.
  EXPECT_EQ(type.OwnFields().size(), 5u);
  EXPECT_EQ(type.OwnPrivateFields()[0].Name, "seal_");
  EXPECT_FALSE(TypeOf<Part>().CanCreate());
  EXPECT_TRUE(TypeOf<Gear>().CanCreate());
  EXPECT_EQ(TypeOf<Part::Kind>().FindEnumValue(1)->Name, "Rare");
  EXPECT_EQ(TypeOf<Span>().Kind(), TypeKind::Struct);
}

TEST(Streamed, ABodyIsThatOfTheBaseThenTheFieldsInTheirOrderAndForm) {
  Wires wires;
  wires.output.USE_VLQ = wires.input.USE_VLQ = true;
  MakeMachine()->WriteExternal(wires.output);
  // In order: kind 1, bonus 2, seal 3, count 4 in one byte, the span 5 and 6, and 03 for the list
  // that is none. Neither note 7 nor cache 8 appears.
  EXPECT_EQ(wires.Written(), "01 02 03 04 05 06 03");

  Machine read;
  read.ReadExternal(wires.Rewound());
  EXPECT_TRUE(wires.IsReadWhole());
  EXPECT_EQ(std::tuple(read.bonus, read.Seal(), read.count, read.span.to, read.cache), std::tuple(2, 3, 4u, 6, 0));
}

TEST(Streamed, ACloneIsDeepAndOfTheObjectsOwnClass) {
  const auto machine = MakeMachine();
  machine->parts = New<ArrayList<Ref<Part>>>();
  machine->parts->Add(MakeMachine());
  machine->parts->Add(nullptr);

  const auto copy = Cast<Machine>(Ref<Part>(machine)->Clone());
  EXPECT_EQ(copy->kind, Part::Kind::Rare);
  // A clone is not the same as a round trip: cache keeps its 8 here but reads back as 0 above,
  // while note is dropped.
  EXPECT_EQ(std::tuple(copy->bonus, copy->Seal(), copy->note, copy->cache), std::tuple(2, 3, 0, 8));
  EXPECT_NE((*copy->parts)[0], (*machine->parts)[0]);
  EXPECT_EQ(Cast<Machine>((*copy->parts)[0])->count, 4u);
  EXPECT_EQ((*copy->parts)[1], nullptr);
}

// It has no QUARN_RECORD line, so cloning it must fail rather than quietly yield a Gear.
struct Forgetful : Gear {};

TEST(Streamed, AClassWithoutItsLineIsNeverTakenForItsBase) {
  EXPECT_NE(FailureOf([] { Forgetful().Clone(); }), "");
}

// It describes itself but inherits the RuntimeType of Record, which is what registration has to
// notice.
struct Nameless : Samples::Record {
  template <class D>
  static void Describe(D& d) {
    d.Class("Apart.Nameless", Base<Samples::Record>);
  }
};

TEST(Streamed, RegistrationRefusesAClassThatWouldTravelAsItsBase) {
  const CodecRow rows[] = {CodecOf<Nameless>(1)};
  EXPECT_EQ(FailureOf([&] { MessageFactoryGenerator().RegistCodeGenFields("Apart", rows); }),
            "Can Not Regist Class Without Its Own RuntimeType : Apart.Nameless");
}

template <bool kListsBoth>
struct Disordered {
  int32_t a = 0;
  int32_t b = 0;
  template <class D>
  static void Describe(D& d) {
    // One variant omits a from the order. The other lists it but without the VS32 form that its
    // field line gives.
    if constexpr (kListsBoth) {
      d.Struct("Disordered", WireOrder(&Disordered::b, &Disordered::a));
    } else {
      d.Struct("Disordered", WireOrder(&Disordered::b));
    }
    d.Field("a", &Disordered::a, WireAs::VS32());
    d.Field("b", &Disordered::b);
  }
};

TEST(Streamed, AnOrderThatDisagreesWithTheFieldsIsRefused) {
  // TypeOf is passed uncalled, so that the error arises inside FailureOf, where it can be caught.
  EXPECT_EQ(FailureOf(TypeOf<Disordered<false>>), "The WireOrder of Disordered leaves out the field a");
  EXPECT_EQ(FailureOf(TypeOf<Disordered<true>>),
            "The WireOrder of Disordered must repeat with In() the form of the field a");
}

// A type satisfies this when its Wire specialization offers kLeast, so the check below happens at
// compile time.
template <class F>
concept HasUsualForm = requires {
  Wire<F>::kLeast;
};
static_assert(!HasUsualForm<Samples::Point> && !HasUsualForm<std::optional<int32_t>>, "images only on request");

TEST(Streamed, ACodecClonesNoObjectOfAnotherClass) {
  MessageFactoryGenerator registry;
  registry.RegistCodeGenFields("Samples", Samples::kRows);
  // Hero derives from Record, so this hands a codec an object of the base class, which it must not
  // treat as its own.
  EXPECT_THROW(registry.GetCodec(TypeOf<Samples::Hero>())->Clone(registry, Samples::Record()), InvalidCastError);
}

}  // namespace
}  // namespace QuarnCore::IO::Apart
