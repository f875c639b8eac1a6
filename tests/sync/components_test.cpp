/*
 * Checks two collections of components. The first holds at most one component of a class, visits
 * them by a comparison, disposes what it removes and passes fields from the peer to the component
 * whose class carries the matching tag. The second is plain data: it may hold several of one class
 * and writes them in the order they were added. The sample parts form a chain of classes, Part,
 * Flight and Glide, whose priorities differ from the order of inheritance, so that sorting and
 * lookup by base class can be told apart.
 */
#include <gtest/gtest.h>

#include "io/codec/wire_codec.h"
#include "sync/component_collection.h"
#include "sync/data_component_collection.h"
#include "sync/stream_bytes.h"

namespace QuarnCore::Components {
namespace {

struct Part : IDataSyncComponent {
  int32_t priority = 0;
  std::string log;
  std::function<void()> on_field;

  const Type& RuntimeType() const override { return TypeOf<Part>(); }
  // Refuses slot 0 from the peer, so the log shows whether a component was asked before a field
  // was taken over.
  bool IsOverrideFieldFromRemote(int32_t index, const Any&) override { return index != 0; }
  void OnFieldChangedFromRemote(int32_t index) override {
    log += std::to_string(index);
    if (on_field) on_field();
  }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Part", Base<IDataSyncComponent>);
  }
};
struct Flight : Part {
  Flight() { priority = 2; }
  const Type& RuntimeType() const override { return TypeOf<Flight>(); }
  template <class D>
  static void Describe(D& d) {
    // Carries tag 1, which Glide below also answers to without naming it.
    d.Class("Samples.Flight", Base<Part>, ComponentTagAttribute(1, "flight"));
  }
};
struct Glide : Flight {
  // Runs after the constructor of Flight and replaces its 2, so the order of visits is Part,
  // Glide, Flight.
  Glide() { priority = 1; }
  const Type& RuntimeType() const override { return TypeOf<Glide>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Glide", Base<Flight>);
  }
};

class ComponentsTest : public testing::Test {
 protected:
  ComponentsTest() {
    parts.OnAdded.Subscribe(
        [this](const Ref<Part>& part) { events += "+" + std::string(part->RuntimeType().Name()) + " "; });
    parts.OnRemoved.Subscribe([this](const Ref<Part>& part) {
      // An exclamation mark would mean that the component was already disposed when its removal
      // was announced; listeners are to see it alive.
      events += (part->IsDisposed() ? "!" : "-") + std::string(part->RuntimeType().Name()) + " ";
    });
  }
  std::string Order() {
    std::string order;
    parts.ForEach([&](const Ref<Part>& part) { order += std::string(part->RuntimeType().Name()) + " "; });
    return order;
  }

  std::string events;
  // The lower priority comes first.
  ComponentCollection<Part> parts{[](const Part& a, const Part& b) { return a.priority - b.priority; }};
};

TEST_F(ComponentsTest, HoldsOneComponentAClass) {
  EXPECT_FALSE(parts.Components());
  Ref<Flight> flight;
  EXPECT_TRUE(parts.TryAddComponentAs(flight));
  const Ref<Flight> first = flight;
  EXPECT_FALSE(parts.TryAddComponentAs(flight));
  // A refused add also clears the reference that was passed in, which is why the first one was
  // kept aside.
  EXPECT_FALSE(flight);
  EXPECT_FALSE(parts.AddComponent(New<Flight>()));
  EXPECT_FALSE(parts.AddComponent(TypeOf<Flight>()));
  EXPECT_FALSE(parts.AddComponent(TypeOf<BitSetFields>())) << "no component";
  EXPECT_EQ(parts.GetOrAddComponentAs<Flight>(), first);
  EXPECT_TRUE(parts.AddComponent(TypeOf<Glide>()));
  EXPECT_EQ(events, "+Flight +Glide ");

  // False asks for the exact class, and no plain Part was added. True accepts derived ones and
  // gives the Flight, though Glide comes earlier in a visit.
  EXPECT_FALSE(parts.GetComponentAs<Part>(false));
  EXPECT_EQ(parts.GetComponentAs<Part>(true), first);
  EXPECT_EQ(parts.Count(), 2);
}

TEST_F(ComponentsTest, VisitsInOrderWhateverTheVisitDoes) {
  parts.AddComponentAs<Flight>();
  parts.AddComponentAs<Glide>();
  EXPECT_EQ(Order(), "Glide Flight ");
  std::string seen;
  // A visit works on the components present at its start: Flight is still visited after its
  // removal, and the Part added meanwhile is not, while the nested Order already shows the new
  // state.
  parts.ForEach([&](const Ref<Part>& part) {
    seen += std::string(part->RuntimeType().Name()) + " ";
    Ref<Part> removed;
    parts.TryRemoveComponent(TypeOf<Flight>(), removed);
    parts.AddComponentAs<Part>();
    seen += Order();
  });
  EXPECT_EQ(seen, "Glide Part Glide Flight Part Glide ");

  int visits = 0;
  // A visitor that returns true ends the visit and makes ForEach return true. The second visit
  // then reaches Glide as a kind of Flight, so the count ends at 2.
  EXPECT_TRUE(parts.ForEach([&](const Ref<Part>&) { return ++visits == 1; }));
  EXPECT_FALSE(parts.ForEachAs<Flight>([&](const Ref<Flight>&) { return ++visits < 0; }));
  EXPECT_EQ(visits, 2);
  int32_t priority = 5;
  EXPECT_TRUE(parts.ForEach([](const Ref<Part>& part, int32_t& out) { return (out = part->priority) == 1; }, priority));
  EXPECT_EQ(priority, 1);
  // With no match the result is reset, so the 1 from before does not linger.
  EXPECT_FALSE(parts.ForEachAs<Glide>([](const Ref<Glide>&, int32_t&) { return false; }, priority));
  EXPECT_EQ(priority, 0);
}

TEST_F(ComponentsTest, DisposesWhatItRemoves) {
  const auto flight = parts.AddComponentAs<Flight>();
  const auto glide = parts.AddComponentAs<Glide>();
  Ref<Part> removed;
  EXPECT_TRUE(parts.TryRemoveComponent(TypeOf<Flight>(), removed));
  EXPECT_EQ(removed, flight);
  EXPECT_TRUE(flight->IsDisposed());
  EXPECT_FALSE(parts.TryRemoveComponent(TypeOf<Flight>(), removed));
  parts.Dispose();
  EXPECT_TRUE(glide->IsDisposed());
  // Disposing the whole collection disposes Glide without announcing a removal.
  EXPECT_EQ(events, "+Flight +Glide -Flight ");
  EXPECT_EQ(parts.Count(), 0);
}

TEST_F(ComponentsTest, RoutesFieldsByTag) {
  EXPECT_THROW(ComponentTagAttribute(-1, ""), ArgumentError);
  BitSetFields fields;
  for (int32_t index = 0; index < 3; ++index) fields.SetField(index, index + 10);
  EXPECT_THROW(parts.SyncComponentFields(-1, fields, true, true), ArgumentError);
  // The third argument allows a missing component to be made, yet the tag must first be tied to a
  // class.
  parts.SyncComponentFields(1, fields, true, true);
  EXPECT_EQ(parts.Count(), 0) << "no class is known for the tag";
  parts.RegisterComponentTag<Flight>();
  parts.SyncComponentFields(1, fields, false, true);
  EXPECT_EQ(parts.Count(), 0);
  parts.SyncComponentFields(1, fields, true, true);
  const auto flight = parts.GetComponentAs<Flight>(false);
  ASSERT_TRUE(flight) << "also made in a collection that never had a component";
  // Slots 1 and 2 were taken over and slot 0 was refused, hence 12 in the log.
  EXPECT_EQ(flight->log, "12");
  EXPECT_EQ(flight->SyncableFields->GetField<int32_t>(2), 12);

  // The one that has the tag takes them: no second one is made.
  Ref<Part> removed;
  parts.TryRemoveComponent(TypeOf<Flight>(), removed);
  const auto glide = parts.AddComponentAs<Glide>();
  parts.SyncComponentFields(1, fields, true, false);
  EXPECT_EQ(parts.Count(), 1);
  EXPECT_EQ(glide->log, "12");
}

TEST_F(ComponentsTest, AFieldMayRemoveItsComponent) {
  const WeakRef<Flight> flight = parts.AddComponentAs<Flight>();
  flight.lock()->on_field = [&] {
    Ref<Part> removed;
    parts.TryRemoveComponent(TypeOf<Flight>(), removed);
    // Drops the last strong reference the test holds, so the component lives on merely because the
    // running sync holds one.
    removed = nullptr;
    EXPECT_FALSE(flight.expired()) << "it still takes over fields";
  };
  BitSetFields fields;
  fields.SetField(1, 1);
  parts.SyncComponentFields(1, fields, false, true);
  // Once the sync has returned, nothing keeps it alive.
  EXPECT_TRUE(flight.expired());
}

TEST_F(ComponentsTest, CollectsTheFieldsToSend) {
  const auto part = parts.AddComponentAs<Part>();
  // Stored without being marked as a change.
  part->SyncableFields->SetFieldInternal(1, 1);
  const auto flight = parts.AddComponentAs<Flight>();
  EXPECT_FALSE(parts.CollectComponentsFields()) << "one has no tag, the other no field";
  flight->SyncableFields->SetFieldInternal(1, 1);
  const auto collected = parts.CollectComponentsFields();
  ASSERT_TRUE(collected);
  // The collected fields are keyed by tag, and the entry is the component's own field set.
  EXPECT_EQ(collected->Get(1), flight->SyncableFields);
  // Marks the stored fields as changed, so that the Flush below has something to give.
  parts.ForceSyncAllComponentFields();
  EXPECT_TRUE(flight->SyncableFields->Flush());
  flight->SetEnableSyncableFields(false);
  EXPECT_FALSE(parts.CollectComponentsFields());
}

struct Trait : IO::ISerializable {
  int32_t value = 0;

  const Type& RuntimeType() const override { return TypeOf<Trait>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Trait", Base<IO::ISerializable>);
    d.Field("value", &Trait::value);
  }
};
struct Traits : DataComponentCollection<Trait> {
  const Type& RuntimeType() const override { return TypeOf<Traits>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Traits", Base<DataComponentCollection<Trait>>);
  }
};

TEST(DataComponentsTest, KeepsAndStoresThemInOrder) {
  // Gives Trait a number on the wire, which the streams need to write and rebuild the objects.
  struct Registry : IO::MessageFactoryGenerator {
    Registry() : MessageFactoryGenerator("Samples") {
      static const IO::CodecRow kRows[] = {IO::CodecOf<Trait>(9)};
      RegistCodeGenFields("Samples", kRows);
    }
  } registry;
  Traits traits;
  // A collection that was never filled writes a count of -1, not 0.
  EXPECT_EQ(BytesOf(traits), "FF FF FF FF");
  const auto first = traits.GetOrAddComponentAs<Trait>();
  EXPECT_EQ(traits.GetOrAddComponentAs<Trait>(), first);
  // Adds a second component of the same class, which this kind of collection allows.
  traits.AddComponentAs<Trait>()->value = 2;
  EXPECT_THROW(traits.AddComponent(TypeOf<BitSetFields>()), InvalidCastError);

  IO::MemoryOutputStream output(&registry);
  traits.WriteExternal(output);
  // A four-byte count, then eight bytes for each trait, four of them its value.
  EXPECT_EQ(output.Length(), 4 + 2 * 8);
  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), &registry);
  Traits read;
  read.ReadExternal(input);
  std::string values;
  read.ForEach([&](const Ref<Trait>& trait) { values += std::to_string(trait->value); });
  // The values 0 and 2 in the order they were added, not the number two.
  EXPECT_EQ(values, "02");
}

}  // namespace
}  // namespace QuarnCore::Components
