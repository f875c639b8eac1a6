/*
 * Keeps a sorted list of value node families and a table of object members that can be read by
 * name. Registration fills both: the constructor adds the basic families, and object classes are
 * added singly, by list or by interface. A read finds the maps of the owner's class, picks the one
 * for the wanted kind and converts the result to that kind. Registration changes the shared lists
 * without a lock, so it has to be finished before other threads read.
 */
#include "trigger/runtime/value_name_space.h"

#include <algorithm>

#include "reflection/access/reflection_util.h"
#include "trigger/nodes/core_values.h"

namespace QuarnCore::EventTrigger {
namespace {

// The first of the kinds is the one that scripts see; the others are converted to it.
template <class... Kinds>
struct MemberKinds {
  static std::span<const Type* const> Types() {
    static const Type* const types[] = {&TypeOf<Kinds>()...};
    return types;
  }
  static Ref<const Reflection::FieldsMap> MapOf(const Type& owner) {
    return New<const Reflection::FieldsMap>(owner, *Types().front(), ValueNameSpace::Types{&TypeOf<Kinds>()...});
  }
};
using IntegerKinds = MemberKinds<int32_t, int8_t, int16_t, uint8_t, uint16_t, uint32_t>;
using RealKinds = MemberKinds<float, double>;

// Null and values of the wanted kind pass unchanged, and a double loses precision to float. What
// remains is an integer of another width, cut to 32 bits: a uint32_t of 4000000000 reads as
// -294967296.
Any AsScriptKind(const Any& value, const Type& kind) {
  if (value.IsNull() || value.GetType() == &kind) return value;
  if (double real; value.TryGet(real)) return static_cast<float>(real);
  return static_cast<int32_t>(value.Bits());
}

}  // namespace

ValueNameSpace::ValueNameSpace() {
  RegistBaseValueType(TypeOf<StringValue>(), &TypeOf<StringValue::NULL_>());
  RegistBaseValueType(TypeOf<IntegerValue>(), &TypeOf<IntegerValue::VALUE>());
  RegistBaseValueType(TypeOf<RealValue>(), &TypeOf<RealValue::VALUE>());
  RegistBaseValueType(TypeOf<BooleanValue>(), &TypeOf<BooleanValue::VALUE>());
}

void ValueNameSpace::RegistBaseValueType(const Type& valueType, const Type* defaultValueType) {
  // A family root derives directly from a generic base, recognised by the '`' in the base's full
  // name. A class whose direct base lacks that mark is refused, even if it is an AbstractValue.
  if (!TypeOf<AbstractValue>().Accepts(valueType) || valueType.BaseType()->FullName().find('`') == std::string::npos) {
    throw ArgumentError(valueType.FullName() + " 类型不是 AbstractValue<> 的子类");
  }
  const BaseTypeDefine family{Reflection::TypeDescAttribute(valueType), defaultValueType};
  // Finds the first family that does not sort before the new one. Inserting there keeps the order,
  // and a class that is already known would stand at exactly this place.
  const BaseTypeDefine* place = std::ranges::find_if(
      families_, [&](const BaseTypeDefine& known) { return known.BaseType.CompareTo(family.BaseType) >= 0; });
  if (place != families_.end() && place->BaseType.DataType == &valueType) ContainerErrors::DuplicateKey();
  families_.Insert(static_cast<int32_t>(place - families_.begin()), family);
}

const ValueNameSpace::BaseTypeDefine* ValueNameSpace::GetBaseValueType(const Type& type) const {
  for (const BaseTypeDefine& family : families_) {
    if (family.BaseType.DataType->Accepts(type)) return &family;
  }
  return nullptr;
}

Ref<AbstractValue> ValueNameSpace::MakeDefault(const Type& desc) const {
  const BaseTypeDefine* family = GetBaseValueType(desc);
  // GetBaseValueType also finds the family for a derived node class, so the root itself is
  // compared here. A family registered without a default node gives null too.
  if (!family || family->BaseType.DataType != &desc || !family->DefaultType) return nullptr;
  return family->DefaultType->Create().As<Ref<AbstractValue>>();
}

void ValueNameSpace::AddObjectType(const Type& objType) {
  // One map for each kind that scripts ask for: int32_t, float, std::string and bool.
  const auto maps = {IntegerKinds::MapOf(objType), RealKinds::MapOf(objType), MemberKinds<std::string>::MapOf(objType),
                     MemberKinds<bool>::MapOf(objType)};
  fields_.AddFieldsType(New<const Reflection::FieldsType>(objType, maps));
}

void ValueNameSpace::RegistClassFields(Types dataTypes) {
  for (const Type* type : dataTypes) {
    if (!type->IsInterface()) AddObjectType(*type);
  }
}

void ValueNameSpace::RegistInterfaceFields(Types interfaces) {
  for (const Type* type : Reflection::ReflectionUtil::GetAllTypes()) {
    const auto implemented = [&](const Type* interface) { return IsAssignableType(*type, *interface); };
    // any_of adds a class once even if it implements several of the interfaces. It must not have
    // been registered before, since AddObjectType refuses a known class.
    if (std::ranges::any_of(interfaces, implemented)) AddObjectType(*type);
  }
}

bool ValueNameSpace::IsAssignableType(const Type& type, const Type& baseType) {
  // A '+' in the definition name marks a nested class.
  return type.IsClass() && !type.IsAbstract() && baseType.Accepts(type) &&
         type.DefinitionName().find('+') == std::string_view::npos;
}

std::span<const Type* const> ValueNameSpace::GetCompatibilityTypes(const Type& type) {
  for (const auto kinds : {IntegerKinds::Types(), RealKinds::Types()}) {
    // Any member of a group yields the whole group: int8_t gives all the integer kinds. Texts and
    // booleans belong to neither and give an empty span.
    if (std::ranges::find(kinds, &type) != kinds.end()) return kinds;
  }
  return {};
}

bool ValueNameSpace::TryGetValue(const Any& owner, std::string_view fieldname, const Type& fieldType,
                                 Any& value) const {
  // Cleared first, so an unknown owner class or kind leaves null. GetValue ignores the result and
  // relies on this.
  value = Any();
  const auto members = fields_.GetFields(Required(owner.GetType()), fieldType);
  if (!members || !members->TryGetValue(owner, fieldname, value)) return false;
  value = AsScriptKind(value, fieldType);
  return true;
}

Any ValueNameSpace::GetValue(const Any& owner, std::string_view fieldname, const Type& fieldType) const {
  Any value;
  TryGetValue(owner, fieldname, fieldType, value);
  return value;
}

}  // namespace QuarnCore::EventTrigger
