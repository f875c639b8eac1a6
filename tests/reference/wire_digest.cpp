/*
 * Boils the serialised form of a class down to a short digest, so that a change of the form shows.
 * WireDigest makes a sample, fills its fields with values that follow from their names, and writes
 * it through BytesOf. It then varies one field at a time, appends the resulting bytes, puts the
 * old value back and hashes the whole. Objects with a digest of their own count by their place
 * alone. The input has to be the same in each run, which is why times, serial numbers and
 * compressed parts are pinned.
 */
#include "reference/wire_digest.h"

#include <algorithm>

#include "core/text/md5.h"
#include "core/time/date_time.h"
#include "io/memory_streams.h"
#include "reflection/access/property_util.h"
#include "reflection/access/random_values.h"
#include "reflection/access/reflection_util.h"
#include "reflection/primitives.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/messages/packs.h"
#include "zone/data/messages/sync/position_sync.h"
#include "zone/data/messages/system_messages.h"
#include "zone/data/scene/terrain_data.h"
#include "zone/trigger/zone_trigger_types.h"

namespace Reference {

using namespace QuarnCore;
using namespace QuarnCore::GameData;

namespace {

bool IsStreamed(const Type& type) {
  return type.Kind() == TypeKind::Class && TypeOf<IO::IExternalizable>().Accepts(type);
}

// What stands for an abstract class: the first that has an id, else the first.
const Type* StandIn(const Type& type) {
  if (!type.IsAbstract()) return &type;
  const Type* first = nullptr;
  for (const Type* each : ZoneDataTypes()) {
    if (each->IsAbstract() || !type.Accepts(*each)) continue;
    // An id wins at once, even over an earlier class without one, which is remembered for the case
    // that no class has an id. The choice rests on the order of ZoneDataTypes.
    if (IO::TypeCodec::GetAttributeRoute(*each) != 0) return each;
    if (!first) first = each;
  }
  return first;
}

bool HasDigest(const Type& type) {
  const auto& listed = ZoneDataTypes();
  return IsStreamed(type) && std::find(listed.begin(), listed.end(), &type) != listed.end();
}

// Whether a place of that type is for objects with digests of their own.
bool HoldsListed(const Type& type) {
  // Lists go by their elements and maps by their values, also when nested. A map's keys don't
  // count.
  if (type.List()) return HoldsListed(type.List()->element());
  if (type.Map()) return HoldsListed(type.Map()->value());
  const Type* made = type.Kind() == TypeKind::Class ? StandIn(type) : nullptr;
  return made && HasDigest(*made);
}

// The same values for a field of the same name, always and everywhere.
class FixedValues : public Test::RandomValues {
 public:
  // The base is handed source_ before that member is seeded, so its constructor must not draw from
  // it yet.
  explicit FixedValues(std::string_view name) : RandomValues(source_, 2, 2), source_(Seed(name)) {}

  Any Value(const Type& type) override {
    // The two types with values of their own are tested first, before the tests by kind can claim
    // them.
    if (&type == &TypeOf<DateTime>()) return DateTime(random_.Next(INT32_MAX) * TimeSpan::TicksPerSecond);
    if (&type == &TypeOf<Zone::ZoneEditor::TerrainData>()) return Terrain();
    if (type.Kind() == TypeKind::Object) return random_.Next(INT32_MAX);
    if (type.Rank() > 1) return Grid(*type.List());
    if (type.Kind() == TypeKind::Struct && !type.OwnFields().empty()) return Structure(type);
    if (type.Kind() != TypeKind::Class || type.List() || type.Map()) return RandomValues::Value(type);
    const Type* made = StandIn(type);
    if (!made) return nullptr;
    // A class with its own digest comes as its constructor makes it, with no fields filled in
    // here.
    return HasDigest(*made) ? NewSample(*made) : RandomValues::Value(*made);
  }

 private:
  static uint64_t Seed(std::string_view name) {
    uint64_t seed = 1469598103934665603u;
    // The letters' order counts, and unsigned arithmetic wraps without harm. The cast makes the
    // result the same where char is signed and where it isn't. A std::hash would not promise equal
    // seeds on all platforms.
    for (const char letter : name) seed = (seed ^ static_cast<uint8_t>(letter)) * 1099511628211u;
    return seed;
  }

  Any Structure(const Type& type) {
    const Any value = type.Create();
    for (const FieldInfo& field : type.OwnFields()) {
      if (field.IsStatic) continue;
      const Any part = Value(field.FieldType());
      // A part without a value is stored just where the field can be null. Elsewhere the field
      // keeps what Create gave it.
      if (part || field.Slot->nullable) field.SetValue(value.Address(), part);
    }
    return value;
  }

  Any Grid(const ListOps& list) {
    // Two lengths, so this serves arrays of rank 2. They differ, so 2 by 3 can be told from 3 by
    // 2.
    const int32_t lengths[] = {2, 3};
    const Any grid = list.create(lengths);
    for (int32_t i = 0; i < list.count(grid.Address()); ++i) list.set(grid.Address(), i, Value(list.element()));
    return grid;
  }

  static Any Terrain() {
    auto terrain = New<Zone::ZoneEditor::TerrainData>();
    terrain->XCount = 2;
    terrain->YCount = 3;
    // Three groups of two numbers, to agree with YCount 3 and XCount 2.
    terrain->TerrainTextData = "{1,2},{3,4},{5,6},";
    terrain->ResourceOffsetX = 7;
    terrain->ResourceOffsetY = 8;
    return terrain;
  }

  PseudoRandom source_;
};

// What no field shows.
void FillBehindFields(const Any& sample) {
  Object& object = *sample.As<Ref<Object>>();
  // The tests are independent, not a chain, since one object can be a message and one of the
  // classes below as well.
  if (auto* message = dynamic_cast<Protocol::IMessage*>(&object)) message->SetMessageID(77);
  if (auto* pack = dynamic_cast<Zone::PackEvent*>(&object)) pack->events.Add(New<Zone::Pong>());
  // Compressed, and not by every version of the library to the same bytes.
  if (auto* ping = dynamic_cast<Zone::Ping*>(&object)) ping->input = nullptr;
  if (auto* pong = dynamic_cast<Zone::Pong*>(&object)) pong->output = std::nullopt;
  if (auto* grid = dynamic_cast<Zone::ZoneInfo*>(&object)) {
    // Both counts are taken from the matrix, so that they agree with it. This has to run after the
    // fields are filled.
    grid->mXCount = grid->TerrainMatrix()->Length(0);
    grid->mYCount = grid->TerrainMatrix()->Length(1);
  }
  if (auto* sync = dynamic_cast<Zone::SyncPosEvent*>(&object)) {
    sync->Init(1, 99);
    // 1, 2, 4, 8 and 16 are single bits and 31 is their sum: a unit for each mark alone, and one
    // with all five.
    for (const int marks : {1, 2, 4, 8, 16, 31}) {
      Zone::UnitSyncPos unit;
      unit.SetPosition({1, 2, 3});
      unit.SetDirection(4);
      unit.SetUnitMainState(Data::UnitActionStatus::Move);
      unit.SetUnitSubState("sub");
      unit.SetLayerUpward(5);
      unit.Begin(6);
      unit.AddModifer(static_cast<Zone::UnitSyncModifer>(marks));
      const Zone::UnitSyncPos* const units[] = {&unit};
      sync->SetUnitList(units);
    }
  }
}

// The values by which a body may branch: none, 0, every member of an enumeration, and of a mask all flags and each.
std::vector<Any> OtherValues(const Type& type, bool nullable, const Any& value) {
  std::vector<Any> others;
  if (nullable) others.emplace_back();
  if (type.Kind() == TypeKind::Struct && value) {
    for (const FieldInfo& field : type.OwnFields()) {
      if (field.IsStatic) continue;
      // One field changes at a time and the rest is copied from the given value, so the numbers of
      // variants add up and don't multiply: fields with 2 and 10 variants give 12 structs, not 20.
      for (const Any& other : OtherValues(field.FieldType(), field.Slot->nullable, field.GetValue(value.Address()))) {
        const Any changed = type.Create();
        for (const FieldInfo& each : type.OwnFields()) {
          if (!each.IsStatic)
            each.SetValue(changed.Address(), &each == &field ? other : each.GetValue(value.Address()));
        }
        others.push_back(changed);
      }
    }
  }
  if (type.IsEnum()) {
    for (const EnumValueInfo& member : type.EnumValues())
      others.emplace_back(type, static_cast<uint64_t>(member.Value));
  }
  if (&type == &TypeOf<bool>()) others.insert(others.end(), {Any(false), Any(true)});
  VisitNumberType(type, [&]<class T>(std::type_identity<T>) {
    others.emplace_back(T());
    if constexpr (std::is_unsigned_v<T>) {
      // All bits set, then each bit alone. A uint8_t thus gets 0, 255 and 1, 2, 4 up to 128, ten
      // values in all, while a signed or real number gets just 0.
      others.emplace_back(static_cast<T>(-1));
      for (size_t bit = 0; bit < sizeof(T) * 8; ++bit) others.emplace_back(static_cast<T>(uint64_t{1} << bit));
    }
  });
  return others;
}

std::string BytesOf(const Any& sample) {
  const auto object = sample.As<Ref<IO::IExternalizable>>();
  // Records are numbered as the process makes them.
  ArrayList<Ref<SerialData>> records;
  Reflection::PropertyUtil::CollectFieldTypeValues(sample, records);
  // A fixed number, so that the bytes don't depend on how many records were made before.
  for (const Ref<SerialData>& record : records) record->SetSerialNumber(88);

  const ZoneDataFactory& factory = ZoneDataFactory::Factory();
  const bool isMessage = TypeOf<Protocol::IMessage>().Accepts(*sample.GetType());
  // Messages and stored data are written with different codecs, so the digest follows the one that
  // fits the class.
  IO::MemoryOutputStream output(isMessage ? &factory.MessageCodec() : &factory.PersistCodec());
  try {
    output.EncodeExternalizable(*object);
  } catch (const std::exception&) {
    // A refusal is a result as well: the word goes into the digest in place of the bytes, and what
    // was written before the exception is dropped.
    return "refused";
  }
  const auto bytes = output.Buffer()->Bytes();
  return {bytes.begin(), bytes.end()};
}

// How much stands before and behind the place where two bodies differ.
std::string PlaceOfChange(const std::string& a, const std::string& b) {
  // For "abcd" and "abXcd" two characters agree in front and two behind, which gives "2,2;". Equal
  // bodies of length 4 give "4,4;".
  const auto before = std::mismatch(a.begin(), a.end(), b.begin(), b.end()).first - a.begin();
  const auto behind = std::mismatch(a.rbegin(), a.rend(), b.rbegin(), b.rend()).first - a.rbegin();
  return std::to_string(before) + "," + std::to_string(behind) + ";";
}

}  // namespace

const std::vector<const Type*>& ZoneDataTypes() {
  // Built at the first call and not destroyed at exit, so references to the list stay valid as
  // long as the process runs.
  static const auto& types = *new std::vector<const Type*>([] {
    // A new event begins with a node of its own, once there are any.
    Reflection::ReflectionUtil::RegistAssembly(ZoneTriggerTypes());
    std::vector<const Type*> listed;
    for (const auto& type : Reflection::ReflectionUtil::ExistAssembly("QuarnCore.GameData")->Types)
      listed.push_back(&type());
    return listed;
  }());
  return types;
}

Any NewSample(const Type& type) {
  const Type* made = StandIn(type);
  if (!made || !made->CanCreate()) return nullptr;
  const Any sample = made->Create();
  if (Ref<Zone::Ping> ping; sample.TryGet(ping)) ping->DayOfMS = 0;  // it begins with the time
  return sample;
}

std::vector<const FieldInfo*> InstanceFields(const Type& type) {
  std::vector<const FieldInfo*> fields;
  // Walks up to the root, since a class's own lists lack its bases' fields. WireDigest appends
  // bytes in this order, so it is part of the digest.
  for (const Type* each = &type; each; each = each->BaseType()) {
    for (const auto& part : {each->OwnFields(), each->OwnPrivateFields()}) {
      for (const FieldInfo& field : part) {
        if (!field.IsStatic) fields.push_back(&field);
      }
    }
  }
  return fields;
}

std::string WireDigest(const Type& type) {
  if (!IsStreamed(type) || !type.CanCreate()) return "";
  const Any sample = NewSample(type);
  void* const place = sample.Address();
  const std::vector<const FieldInfo*> fields = InstanceFields(type);
  const auto fill = [&](const FieldInfo& field) {
    // The seed is the field's name alone, so a value doesn't depend on the fields before it.
    // Renaming a field changes its value and with it, as a rule, the digest.
    const Any value = FixedValues(field.Name).Value(field.FieldType());
    if (value || field.Slot->nullable) field.SetValue(place, value);
  };
  for (const FieldInfo* field : fields) {
    // Fields for objects with their own digests stay as the constructor left them, so that filling
    // one later shows where it stands.
    if (!HoldsListed(field->FieldType())) fill(*field);
  }
  FillBehindFields(sample);

  const std::string body = BytesOf(sample);
  std::string all = body;
  for (const FieldInfo* field : fields) {
    // Kept to be put back at the end of the round. Each variant thus differs from the first body
    // in a single field.
    const Any value = field->GetValue(place);
    if (HoldsListed(field->FieldType())) {
      // What such objects look like is their own digest's matter: here it counts where they stand.
      fill(*field);
      all += PlaceOfChange(body, BytesOf(sample));
    } else {
      for (const Any& other : OtherValues(field->FieldType(), field->Slot->nullable, value)) {
        field->SetValue(place, other);
        all += BytesOf(sample);
      }
    }
    field->SetValue(place, value);
  }
  // The first eight hexadecimal digits, 32 bits of the hash, which is used as a fingerprint here.
  return CMD5::CalculateMD5({reinterpret_cast<const uint8_t*>(all.data()), all.size()}).substr(0, 8);
}

}  // namespace Reference
