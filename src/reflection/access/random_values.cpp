/*
 * Builds random values by following type descriptions. Value is the entry for every part: it
 * chooses a concrete type for "any object", hands it to Draw, and turns a failure into null.
 * Lists, maps and objects call Value again for their parts, so an override sees those too. The
 * depth counter is shared by the whole recursion and is lowered only while the fields of an object
 * are being filled.
 */
#include "reflection/access/random_values.h"

#include <algorithm>

#include "core/numbers/decimal.h"
#include "core/numbers/random_utils.h"
#include "core/time/date_time.h"
#include "reflection/access/instance_fields.h"
#include "reflection/access/or_default.h"
#include "reflection/access/reflection_util.h"
#include "reflection/primitives.h"

namespace QuarnCore::Test {

namespace {

// An object that is nothing more.
struct PlainObject : Object {
  const Type& RuntimeType() const override { return TypeOf<Any>(); }
};

// What "any object" may turn out to be, by the number that is drawn.
constexpr const Type& (*kAnyKinds[])() = {
    &TypeOf<Any>,      &TypeOf<std::string>, &TypeOf<bool>,     &TypeOf<uint8_t>,
    &TypeOf<char16_t>, &TypeOf<Decimal>,     &TypeOf<double>,   &TypeOf<int16_t>,
    &TypeOf<int32_t>,  &TypeOf<int64_t>,     &TypeOf<int8_t>,   &TypeOf<float>,
    &TypeOf<uint16_t>, &TypeOf<uint32_t>,    &TypeOf<uint64_t>, &TypeOf<Array<uint8_t>>,
    &TypeOf<DateTime>, &TypeOf<TimeSpan>};

}  // namespace

// The upper bound is raised to the lower one if need be, so that DrawLength never passes a
// reversed range: 5 and 2 become 5 and 5.
RandomValues::RandomValues(IRandom& random, int32_t arrayLengthMin, int32_t arrayLengthMax, int32_t depthLimit)
    : random_(random),
      length_min_(arrayLengthMin),
      length_max_(std::max(arrayLengthMin, arrayLengthMax)),
      depth_left_(depthLimit) {}

Any RandomValues::Value(const Type& type) {
  const int32_t depth = depth_left_;
  try {
    // The replacement is made once. If the draw yields the object type again, Draw makes a plain
    // object and doesn't choose anew.
    return Draw(type.Kind() == TypeKind::Object ? CUtils::GetRandomInArray(random_, kAnyKinds)() : type);
  } catch (const std::exception&) {
    // An exception leaves Fill before it counts back up. Without this, a failure two levels down
    // would leave the next siblings two levels fewer.
    depth_left_ = depth;
    return nullptr;
  }
}

Any RandomValues::Draw(const Type& type) {
  if (type.Kind() == TypeKind::Object) return New<PlainObject>();
  if (const ListOps* list = type.List()) return DrawList(*list);
  if (const MapOps* map = type.Map()) return DrawMap(*map);
  return type.Kind() == TypeKind::Class ? DrawObject(type) : DrawSimple(type);
}

Any RandomValues::DrawSimple(const Type& type) {
  const auto number = [this] { return random_.Next(INT32_MAX); };
  if (type.IsString()) return std::to_string(number());
  if (&type == &TypeOf<bool>()) return number() % 2 != 0;
  if (&type == &TypeOf<char16_t>()) return static_cast<char16_t>(u'0' + random_.Next(10));
  if (&type == &TypeOf<DateTime>()) return DateTime::Now();
  if (&type == &TypeOf<TimeSpan>()) return TimeSpan(number() * TimeSpan::TicksPerMillisecond);
  // Picks among the declared values, so an enumeration never gets a number without a name.
  if (const auto members = type.EnumValues(); !members.empty()) {
    return Any(type, static_cast<uint64_t>(members[random_.Next(static_cast<int32_t>(members.size()))].Value));
  }
  // Stays null for a type that the visit below doesn't recognise as a number.
  Any value;
  VisitNumberType(type, [&]<class T>(std::type_identity<T>) {
    // Narrow integers keep only the low bits: a drawn 300 becomes 44 as a uint8_t.
    value = std::is_floating_point_v<T> ? static_cast<T>(random_.NextDouble()) : static_cast<T>(number());
  });
  return value;
}

Any RandomValues::DrawList(const ListOps& list) {
  const int32_t count = DrawLength();
  // A negative lower bound thus makes some containers null: with -1 and 3, a length of -1 gives
  // null and 0 an empty list.
  if (count < 0 || list.rank() > 1) return nullptr;
  // A growing list starts empty and is appended to, while an array gets its full length now and is
  // set by index.
  const Any made = list.create(list.grows() ? 0 : count);
  for (int32_t i = 0; i < count; ++i) {
    const Any item = OrDefault(Value(list.element()), list.element());
    list.grows() ? list.add(made.Address(), item) : list.set(made.Address(), i, item);
  }
  return made;
}

Any RandomValues::DrawMap(const MapOps& map) {
  const int32_t count = DrawLength();
  if (count < 0) return nullptr;
  const Any made = map.create(count);
  for (int32_t i = 0; i < count; ++i) {
    // Drawn in its own statement so that the key comes before the value in the random sequence;
    // the order of evaluation of arguments isn't fixed. Keys may repeat: five draws of a bool give
    // at most two different ones.
    const Any key = Value(map.key());
    map.put(made.Address(), key, OrDefault(Value(map.value()), map.value()));
  }
  return made;
}

Any RandomValues::DrawObject(const Type& type) {
  if (depth_left_ == 0) return nullptr;
  if (type.IsAbstract()) {
    // The candidates are all concrete, so the call below recurses just once, and it uses up no
    // depth because only Fill counts.
    const Type* concrete =
        CUtils::GetRandomInArray(random_, Reflection::ReflectionUtil::GetNoneVirtualSubTypes(type, false));
    return concrete ? DrawObject(*concrete) : nullptr;
  }
  const Any object = type.Create();
  Fill(object);
  return object;
}

void RandomValues::Fill(const Any& object) {
  --depth_left_;
  for (const FieldInfo& field : Reflection::InstanceFieldsOf(Required(object.GetType()))) {
    const Any value = Value(field.FieldType());
    if (value || field.Slot->nullable) field.SetValue(object.Address(), value);
  }
  ++depth_left_;
}

Any GetRandomValue(IRandom& random, const Type& type, int32_t arrayLengthMin, int32_t arrayLengthMax) {
  return RandomValues(random, arrayLengthMin, arrayLengthMax).Value(type);
}

// Works on the caller's object in place. After a failure the result is null, but fields set before
// it keep their new values.
Any FillRandomValue(IRandom& random, const Any& ret, int32_t arrayLengthMin, int32_t arrayLengthMax) {
  try {
    RandomValues(random, arrayLengthMin, arrayLengthMax).Fill(ret);
    return ret;
  } catch (const std::exception&) {
    return nullptr;
  }
}

}  // namespace QuarnCore::Test
