/*
 * Makes random object graphs for tests of codecs and can list the parts of such a graph. `Value`
 * chooses by the kind of the type: it makes texts, enums and structures itself, sends objects to
 * `ObjectFor` and scalars to `Number`, and leaves containers to the base class. Objects come from
 * the message types that the factory has registered.
 */
#include "support/io/random_objects.h"

#include "core/numbers/random_utils.h"
#include "core/time/date_time.h"
#include "reflection/access/instance_fields.h"
#include "reflection/primitives.h"

namespace QuarnCore::Test {

RandomObjects::RandomObjects(const IO::ISerializerFactory& factory, uint64_t seed)
    : RandomValues(source_, 0, 4, 4), source_(seed) {
  for (const IO::TypeCodec* codec : factory.AllTypes()) types_.push_back(&codec->MessageType);
}

Ref<Object> RandomObjects::Make(const Type& type) {
  const Any object = type.Create();
  Fill(object);
  return object.As<Ref<Object>>();
}

Any RandomObjects::Value(const Type& type) {
  static const char* const texts[] = {
      "", "a", "公会", "\xF0\x9F\x90\x89", "\xED\xA0\x80", "a longer text, beyond any small buffer"};
  if (type.IsString()) {
    // The number behind the sample varies the texts, so even the empty sample gives one such as
    // "42".
    const std::string text = CUtils::GetRandomInArray(random_, texts);
    return text + std::to_string(random_.Next(1000));
  }
  // The value is drawn without regard to the members that the enum names.
  if (type.IsEnum()) return Any(type, static_cast<uint64_t>(random_.Next(256)));
  if (type.List() || type.Map()) return Chance(6) ? nullptr : RandomValues::Value(type);
  // A place declared as plain object gets a boxed integer half of the time, otherwise a registered
  // object or none.
  if (type.Kind() == TypeKind::Object) return Chance(2) ? Number(TypeOf<int32_t>()) : ObjectFor(type);
  if (type.Kind() == TypeKind::Class) return ObjectFor(type);
  if (type.Kind() == TypeKind::Struct && !type.OwnFields().empty()) {
    const Any value = type.Create();
    for (const FieldInfo& field : type.OwnFields()) field.SetValue(value.Address(), Value(field.FieldType()));
    return value;
  }
  return Number(type);
}

Any RandomObjects::Number(const Type& type) {
  int64_t bits = 0;
  // Four draws of 16 bits fill all 64.
  for (int i = 0; i < 4; ++i) bits = bits << 16 | random_.Next(1 << 16);
  if (&type == &TypeOf<DateTime>()) {
    // The mask drops the sign, and the remainder keeps the ticks from 0 to just below MaxTicks.
    return DateTime((bits & INT64_MAX) % DateTime::MaxTicks, Chance(2) ? DateTimeKind::Utc : DateTimeKind::Unspecified);
  }
  if (&type == &TypeOf<TimeSpan>()) return TimeSpan(bits % 1'000'000'000 * TimeSpan::TicksPerMillisecond);
  Any value;
  const auto convert = [&]<class T>(std::type_identity<T>) {
    // Integers keep the low bits that fit. Floating types are divided by 3 to get a fraction: 10
    // becomes 3.33.
    value = static_cast<T>(static_cast<T>(bits) / (std::is_floating_point_v<T> ? 3 : 1));
  };
  return VisitNumberType(type, convert) ? value : RandomValues::Value(type);
}

Any RandomObjects::ObjectFor(const Type& declared) {
  if (Chance(8)) return nullptr;
  std::vector<const Type*> fitting;
  for (const Type* type : types_) {
    if (declared.Accepts(*type)) fitting.push_back(type);
  }
  if (fitting.empty()) return nullptr;
  // This calls the base version on purpose. The override would send a class back to `ObjectFor`,
  // which could choose again or give none.
  return RandomValues::Value(*CUtils::GetRandomInArray(random_, fitting));
}

void CollectParts(const Any& value, std::set<const void*>& parts) {
  if (!value || !value.Address() || value.GetType()->IsString() || value.GetType()->IsValueType()) return;
  // An address that is already known ends the walk, so shared objects count once and cycles
  // terminate.
  if (!parts.insert(value.Address()).second) return;
  const Type& type = *value.GetType();
  if (const ListOps* list = type.List()) {
    for (int32_t i = 0; i < list->count(value.Address()); ++i) CollectParts(list->get(value.Address(), i), parts);
  } else if (const MapOps* map = type.Map()) {
    // Only the items of a map are followed, not its keys.
    map->ForEach(value.Address(), [&](const Any&, const Any& item) { CollectParts(item, parts); });
  } else {
    for (const FieldInfo& field : Reflection::InstanceFieldsOf(type)) {
      CollectParts(field.GetValue(value.Address()), parts);
    }
  }
}

}  // namespace QuarnCore::Test
