/*
 * Fills objects with random values through reflection and gathers the parts that an object is made
 * of. Make sets the fields, Value picks a value for the declared type, and ObjectFor chooses a
 * class for a nested object and calls Make again with less depth. CollectParts walks the finished
 * object in the same way, so that two objects can be checked for shared parts.
 */
#include "protocol/random_objects.h"

#include "core/time/date_time.h"
#include "reflection/type.h"

namespace Tabrine::Core::Tests {

using namespace QuarnCore;

RandomObjects::RandomObjects(const IO::ISerializerFactory& factory, uint32_t seed) : random_(seed) {
  // Keeps pointers into the codecs, so the factory's codecs have to outlive this object.
  for (const IO::TypeCodec* codec : factory.AllTypes()) types_.push_back(&codec->MessageType);
}

Ref<Object> RandomObjects::Make(const Type& type, int depth) {
  const auto object = type.Create().As<Ref<Object>>();
  // OwnFields leaves out what is inherited, so the walk goes up through the base types.
  for (const Type* each = &type; each; each = each->BaseType()) {
    for (const FieldInfo& field : each->OwnFields()) {
      if (!field.IsStatic) field.SetValue(object.get(), Value(field.FieldType(), depth));
    }
  }
  return object;
}

Any RandomObjects::ObjectFor(const Type& declared, int depth) {
  // The end of the recursion: a class that holds its own kind would otherwise be built without
  // end.
  if (depth == 0 || Chance(8)) return nullptr;
  std::vector<const Type*> fitting;
  for (const Type* type : types_) {
    // A field may get a derived class, which tests that objects keep their own class. If nothing
    // fits, the field stays null.
    if (declared.Accepts(*type)) fitting.push_back(type);
  }
  return fitting.empty() ? nullptr : Any(Make(*fitting[random_() % fitting.size()], depth - 1));
}

Any RandomObjects::Value(const Type& type, int depth) {
  // Two draws make the upper and lower half of a 64-bit number.
  const int64_t number = static_cast<int64_t>(random_()) << 32 | random_();
  // Kept to one byte, as an enumeration travels as one and a larger value could not be written.
  if (type.IsEnum()) return Any(type, static_cast<uint64_t>(number & 0xFF));
  if (type.IsString()) {
    static const char* const texts[] = {
        "", "a", "公会", "\xF0\x9F\x90\x89", "\xED\xA0\x80", "a longer text, beyond any small buffer"};
    // The number at the end means that even the empty entry gives a text such as "42".
    return Any(texts[random_() % std::size(texts)] + std::to_string(random_() % 1000));
  }
  if (&type == &TypeOf<bool>()) return number % 2 == 0;
  if (&type == &TypeOf<uint8_t>()) return static_cast<uint8_t>(number);
  if (&type == &TypeOf<int32_t>()) return static_cast<int32_t>(number);
  if (&type == &TypeOf<int64_t>()) return number;
  if (&type == &TypeOf<float>()) return static_cast<float>(number) / 3;
  if (&type == &TypeOf<double>()) return static_cast<double>(number) / 3;
  if (&type == &TypeOf<DateTime>()) {
    // The mask clears the sign bit, so the remainder lies between 0 and MaxTicks - 1.
    return DateTime((number & INT64_MAX) % DateTime::MaxTicks,
                    Chance(2) ? DateTimeKind::Utc : DateTimeKind::Unspecified);
  }
  // Whole milliseconds of either sign, fewer than a billion of them, so the product stays far from
  // overflow.
  if (&type == &TypeOf<TimeSpan>()) return TimeSpan(number % 1'000'000'000 * TimeSpan::TicksPerMillisecond);
  if (const ListOps* list = type.List()) {
    if (Chance(6)) return nullptr;
    const int32_t count = static_cast<int32_t>(random_() % 4);
    Any made = list->create(count);
    for (int32_t i = 0; i < count; ++i) {
      // Elements get the same depth; ObjectFor is where it counts down.
      const Any item = Value(list->element(), depth);
      // A list that grows takes its items by adding, an array already has its slots and gets them
      // set.
      list->grows() ? list->add(made.Address(), item) : list->set(made.Address(), i, item);
    }
    return made;
  }
  if (const MapOps* map = type.Map()) {
    if (Chance(6)) return nullptr;
    Any made = map->create(4);
    for (int i = static_cast<int>(random_() % 4); i > 0; --i) {
      map->put(made.Address(), Value(map->key(), depth), Value(map->value(), depth));
    }
    return made;
  }
  return ObjectFor(type, depth);
}

void CollectParts(const Any& value, std::set<const void*>& parts) {
  // Texts and plain values are skipped, so sharing them does not count as a shared part.
  if (!value || !value.Address() || value.GetType()->IsString() || value.GetType()->IsValueType()) return;
  // Marked before going deeper, so a part reached twice is walked once and a cycle ends.
  if (!parts.insert(value.Address()).second) return;
  const Type& type = *value.GetType();
  if (const ListOps* list = type.List()) {
    for (int32_t i = 0; i < list->count(value.Address()); ++i) CollectParts(list->get(value.Address(), i), parts);
  } else if (const MapOps* map = type.Map()) {
    // The keys are passed over; what counts is the values.
    map->ForEach(value.Address(), [&](const Any&, const Any& item) { CollectParts(item, parts); });
  } else {
    for (const Type* each = &type; each; each = each->BaseType()) {
      for (const FieldInfo& field : each->OwnFields()) {
        if (!field.IsStatic) CollectParts(field.GetValue(value.Address()), parts);
      }
    }
  }
}

}  // namespace Tabrine::Core::Tests
