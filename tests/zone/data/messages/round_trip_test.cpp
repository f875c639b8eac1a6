/*
 * Fills message types with random values and checks that they survive a trip as bytes, as text and
 * as editor messages, and that damaged bytes end in a message or an exception. TravellingTypes
 * supplies the types, RandomMessages the objects, and HeadAndBody and ReadWhole write and read
 * them. Since random objects can't always be written, an empty string from HeadAndBody means that
 * the object is skipped. Seeds are fixed, so a failure can be repeated.
 */
#include <gtest/gtest.h>

#include <map>
#include <sstream>

#include "io/encodings/text_streams.h"
#include "reflection/access/instance_fields.h"
#include "support/io/random_objects.h"
#include "zone/data/editor/editor_message_decoder.h"
#include "zone/data/messages/battle_codec.h"
#include "zone/data/messages/message.h"
#include "zone/data/messages/message_bytes.h"
#include "zone/data/messages/message_types.h"
#include "zone/data/scene/zone_info.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Zone {

namespace {

// A grid's sizes must agree with its cells, which chance doesn't see to.
class RandomMessages : public QuarnCore::Test::RandomObjects {
 public:
  explicit RandomMessages(uint64_t seed) : RandomObjects(ZoneDataFactory::Factory().PersistCodec(), seed) {}

  Any Value(const Type& type) override {
    // Types are compared by address, as there is one Type object for a type.
    if (&type == &TypeOf<ZoneInfo>()) return New<ZoneInfo>(2, 3, 1, 1);
    // Not any class at all: scripts and scenes have tests of their own.
    if (&type == &TypeOf<IO::IExternalizable>()) return RandomObjects::Value(TypeOf<Action>());
    // A field that may hold anything gets an int32, a value that can be written and compared.
    return &type == &TypeOf<Any>() ? RandomObjects::Value(TypeOf<int32_t>()) : RandomObjects::Value(type);
  }
};

std::vector<const Type*> TravellingTypes() {
  Module module;
  AddMessageTypes(module);
  std::vector<const Type*> types;
  for (const auto type : module.Types) {
    // A type without a route has no id to be written under, so it can't travel by itself.
    if (IO::TypeCodec::GetAttributeRoute(type()) != 0) types.push_back(&type());
  }
  return types;
}

// Empty for an object that can't be written: chance leaves none where a body needs something.
std::string HeadAndBody(const Any& object) {
  MessageWires wires;
  try {
    wires.output.PutObj(object);
  } catch (const NullReferenceError&) {
    return "";
  } catch (const ArgumentOutOfRangeError&) {
    return "";
  }
  // Built from a pair of iterators, the string keeps zero bytes instead of ending at the first.
  return {wires.buffer.Bytes().begin(), wires.buffer.Bytes().end()};
}

Ref<Object> ReadWhole(const std::string& bytes) {
  MessageWires wires;
  wires.output.PutRawData(IO::ByteArray(bytes));
  const auto read = wires.Rewound().GetObjAny();
  // Bytes left over count as a failed read and give null, so a reader that stops early is noticed.
  return wires.IsReadWhole() ? read : nullptr;
}

bool SameValue(const Any& a, const Any& b) {
  // If either is empty or the types differ, they are the same only when both are empty.
  if (!a || !b || a.GetType() != b.GetType()) return !a && !b;
  const Type& type = *a.GetType();
  if (const ListOps* list = type.List()) {
    // The counts are compared first, so the loop never asks the second list for an index it lacks.
    bool same = list->count(a.Address()) == list->count(b.Address());
    for (int32_t i = 0; same && i < list->count(a.Address()); ++i)
      same = SameValue(list->get(a.Address(), i), list->get(b.Address(), i));
    return same;
  }
  if (const MapOps* map = type.Map()) {
    // With equal counts it is enough to look up the keys of one map in the other.
    bool same = map->count(a.Address()) == map->count(b.Address());
    map->ForEach(a.Address(),
                 [&](const Any& key, const Any& value) { same &= SameValue(value, map->get(b.Address(), key)); });
    return same;
  }
  // Objects are compared by what they write, so fields that don't travel make no difference.
  if (type.Kind() == TypeKind::Class) return HeadAndBody(a) == HeadAndBody(b);
  if (type.OwnFields().empty()) return a == b;
  return std::ranges::all_of(type.OwnFields(), [&](const FieldInfo& field) {
    return SameValue(field.GetValue(a.Address()), field.GetValue(b.Address()));
  });
}

// Some containers read the count of none, 3, as the count 0.
bool SameBytes(const std::string& sent, const std::string& again) {
  // The exception goes one way: a 3 that was sent may come back as 0, but not a 0 as 3. The
  // lengths must agree.
  return std::ranges::equal(sent, again, [](char a, char b) { return a == b || (a == 3 && b == 0); });
}

// Flags and codes decide whether some fields travel, so each field has to arrive once, not always.
TEST(MessageRoundTrip, EveryFieldOfEveryMessageArrives) {
  const auto types = TravellingTypes();
  // Without types the loop below would pass without testing anything.
  ASSERT_FALSE(types.empty());
  RandomMessages random(5);
  for (const Type* type : types) {
    SCOPED_TRACE(type->FullName());
    // An untouched object supplies the defaults, against which an arrived value is told from one
    // never read.
    const Any plain = type->Create();
    std::map<std::string_view, const FieldInfo*> awaited;
    for (const FieldInfo& field : Reflection::InstanceFieldsOf(*type)) {
      if (!field.Get<Mark::NotWrittenType>()) awaited[field.Name] = &field;
    }
    // Nothing here fills these.
    for (const char* name : {"VisibleInfo", "HeightMapData"}) awaited.erase(name);
    if (type->Name() == "UnitVisibleChangedEvent") awaited.erase("data");

    // At least five rounds run even if all fields have arrived, so the bytes are compared several
    // times; 3000 is the end for fields that never do.
    for (int round = 0; round < 3000 && (round < 5 || !awaited.empty()); ++round) {
      const auto sent = random.Make(*type);
      const std::string bytes = HeadAndBody(sent);
      if (bytes.empty()) continue;
      const auto read = ReadWhole(bytes);
      // Writing the read object again must give the same bytes, which also covers fields that are
      // not awaited any more.
      ASSERT_TRUE(SameBytes(bytes, HeadAndBody(read)));
      std::erase_if(awaited, [&](const auto& entry) {
        const Any value = entry.second->GetValue(read.get());
        // A field has arrived when it equals what was sent and differs from the default. A sent
        // value that happens to be the default proves nothing and waits for another round.
        return SameValue(value, entry.second->GetValue(sent.get())) &&
               !SameValue(value, entry.second->GetValue(plain.Address()));
      });
    }
    for (const auto& [name, field] : awaited) ADD_FAILURE() << name << " never arrived";
  }
}

TEST(MessageRoundTrip, AsTextAMessageArrivesWholeOrHasNoForm) {
  const IO::IExternalizableFactory* codec = &ZoneDataFactory::Factory().MessageCodec();
  RandomMessages random(9);
  int32_t arrived = 0;
  for (const Type* type : TravellingTypes()) {
    SCOPED_TRACE(type->FullName());
    const Any sent = random.Make(*type);
    const std::string bytes = HeadAndBody(sent);
    if (bytes.empty()) continue;
    IO::TextOutputStream output(New<std::ostringstream>(), codec);
    try {
      output.PutObj(sent);
    } catch (const NotImplementedError&) {
      // A type without a text form is passed over; the count at the end makes sure that this
      // doesn't swallow nearly all of them.
      continue;
    }
    IO::TextInputStream input(New<std::istringstream>(output.ToString()), codec);
    Ref<Object> read;
    EXPECT_NO_THROW(read = input.GetObjAny());
    EXPECT_TRUE(SameBytes(bytes, HeadAndBody(read)));
    ++arrived;
  }
  EXPECT_GT(arrived, 100);
}

TEST(MessageRoundTrip, DamagedBytesEndInAMessageOrAnError) {
  BattleCodec codec(New<TemplateManager>(), true);
  RandomMessages random(6);
  PseudoRandom damage(7);
  int32_t refused = 0;
  for (const Type* type : TravellingTypes()) {
    for (int round = 0; round < 6; ++round) {
      const std::string bytes = HeadAndBody(random.Make(*type));
      const auto length = static_cast<int32_t>(bytes.size());
      // The first four bytes are the id, so a message without a body has nothing to damage.
      if (length <= 4) continue;
      const auto damaged = New<IO::ByteArray>(bytes);
      // Damage starts at 4 and leaves the id whole, so the bytes still reach the reader of the
      // intended type.
      for (int i = 0; i < 3; ++i) (*damaged)[damage.Next(4, length)] = static_cast<uint8_t>(damage.Next(256));
      // Odd rounds keep the full length; even rounds also cut the end, somewhere from 4 to length
      // - 1.
      const int32_t kept = round % 2 ? length : damage.Next(4, length);
      try {
        Ref<Object> message;
        // The codec refuses objects that aren't messages whatever their bytes, so those go to
        // ReadWhole to test their own readers.
        if (TypeOf<Protocol::IMessage>().Accepts(*type)) {
          codec.doDecode(IO::ByteSegment{damaged, 0, kept}, message);
        } else {
          ReadWhole(std::string(damaged->begin(), damaged->begin() + kept));
        }
      } catch (const Exception&) {
        // Being refused is as good as being read here; the total below shows that damage is really
        // noticed.
        ++refused;
      }
    }
  }
  EXPECT_GT(refused, 300);
}

TEST(MessageRoundTrip, EditorMessagesKeepTheirXml) {
  using ZoneEditor::EditorMessageDecoder;
  RandomMessages random(8);
  for (const Type* type : TravellingTypes()) {
    // The final dot limits this to the namespaces inside ZoneEditor.
    if (!type->Namespace().starts_with("QuarnCore.GameData.Zone.ZoneEditor.")) continue;
    SCOPED_TRACE(type->FullName());
    const auto sent = random.Make(*type);
    const auto read = EditorMessageDecoder::DecodeMessage(EditorMessageDecoder::EncodeMessage(sent));
    ASSERT_EQ(&read->RuntimeType(), type);
    for (const FieldInfo& field : type->OwnFields()) {
      // Just whole numbers and flags are compared, as these can be checked for equality directly.
      if (&field.FieldType() != &TypeOf<int32_t>() && &field.FieldType() != &TypeOf<bool>()) continue;
      EXPECT_EQ(field.GetValue(read.get()), field.GetValue(sent.get())) << field.Name;
    }
  }
}

}  // namespace

}  // namespace QuarnCore::GameData::Zone
