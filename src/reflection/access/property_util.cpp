/*
 * Finds and lists the fields, properties and methods of a described type by walking its chain of
 * base types, and reads, writes, calls or copies them on type-erased objects. Lookups return
 * pointers into the type descriptions, or null. Reading, writing and calling go through OwnerOf,
 * which checks the object's type before its raw address is handed on, while static members get a
 * null address instead. The enumeration part turns values into descriptions and back.
 */
#include "reflection/access/property_util.h"

#include <algorithm>

#include "core/log/logger.h"
#include "reflection/access/conversions.h"
#include "reflection/access/instance_fields.h"
#include "reflection/comparers.h"
#include "reflection/desc_attributes.h"

namespace QuarnCore::Reflection {
namespace {

Log::Logger& Logger() {
  static Log::LazyLogger log("PropertyUtil");
  return log;
}

// Stops at the first match, so of several overloads the one declared first is returned. The
// pointer leads into the type's own member table and isn't a copy.
template <class Member>
const Member* FindByName(std::span<const Member> members, std::string_view name) {
  auto found = std::ranges::find(members, name, &Member::Name);
  return found == members.end() ? nullptr : &*found;
}

// The nearest member of that name.
template <class Member>
const Member* FindMember(const Type& type, std::span<const Member> (Type::*members)() const, std::string_view name) {
  // The walk starts at the type itself, so a member of a derived class hides one of the same name
  // further up.
  for (const Type* each = &type; each; each = each->BaseType()) {
    if (const Member* found = FindByName((each->*members)(), name)) return found;
  }
  return nullptr;
}

// Own members and the inherited instance members that none listed so far overrides.
template <class Member, class Overrides>
ArrayList<const Member*> ListMembers(const Type& type, std::span<const Member> (Type::*members)() const,
                                     Overrides&& overrides) {
  ArrayList<const Member*> list;
  for (const Type* each = &type; each; each = each->BaseType()) {
    // Fixed before this class adds its own members, so they are compared with those of more
    // derived classes but not with each other. With A and B in the class and A and C in its base,
    // it is 0 and then 2: the base's A is dropped, and the list ends as A, B, C.
    const int32_t derived = list.Count();
    for (const Member& member : (each->*members)()) {
      // Static members can't be overridden, so those of the bases are left out while the type's
      // own stay.
      if (each != &type && member.IsStatic) continue;
      if (std::none_of(list.begin(), list.begin() + derived, [&](auto* known) { return overrides(*known, member); })) {
        list.Add(&member);
      }
    }
  }
  return list;
}

// Gives the address that a member's accessor works on. The accessor gets no type with it, so this
// is the one place where a null object or one of a foreign class is stopped; the null test has to
// come first because the type is dereferenced after it.
void* OwnerOf(const MemberInfo& member, const Any& obj) {
  if (obj.IsNull() || !member.DeclaringType->Accepts(*obj.GetType())) obj.ThrowInvalidCast(*member.DeclaringType);
  return obj.Address();
}

// Both addresses must belong to objects of exactly this type; callers establish that with
// CheckSameType first.
void CopyFields(const Type& type, const void* src, void* dst) {
  for (const FieldInfo& field : InstanceFieldsOf(type)) field.SetValue(dst, field.GetValue(src));
}

// Compares the descriptions by identity, so an object of a derived class doesn't match one of its
// base.
void CheckSameType(const Type* src, const Type* dst) {
  if (src != dst) throw Exception("Type not same !!!");
}

}  // namespace

// ---- Members ----

ArrayList<const FieldInfo*> PropertyUtil::GetFields(const Type& type, bool recursion_base) {
  ArrayList<const FieldInfo*> list;
  GetFields(type, list, recursion_base);
  return list;
}

void PropertyUtil::GetFields(const Type& type, ArrayList<const FieldInfo*>& list, bool recursion_base) {
  // The search covers what the caller's list held before the call too, so one list can gather the
  // fields of several types without duplicates.
  auto add = [&](const FieldInfo& field) {
    if (!list.Contains(&field)) list.Add(&field);
  };
  // The recursion reaches the root before anything is added. For C derived from B derived from A
  // the order is A, B, C; without the flag it is C and then the inherited instance fields.
  if (recursion_base && type.BaseType()) GetFields(*type.BaseType(), list, true);
  for (const FieldInfo& field : type.OwnFields()) add(field);
  // With the flag set, the recursion above has already added the bases' fields.
  if (recursion_base || !type.BaseType()) return;
  for (const FieldInfo& field : InstanceFieldsOf(*type.BaseType())) add(field);
}

// A property has no parameters to compare here, so the name alone decides what overrides what.
ArrayList<const PropertyInfo*> PropertyUtil::GetProperties(const Type& type) {
  return ListMembers(type, &Type::OwnProperties,
                     [](const PropertyInfo& derived, const PropertyInfo& base) { return derived.Name == base.Name; });
}

// Parameter types count as well: a base's Run(int) stays listed beside a derived Run(string), but
// gives way to a derived Run(int).
ArrayList<const MethodInfo*> PropertyUtil::GetMethods(const Type& type) {
  return ListMembers(type, &Type::OwnMethods, [](const MethodInfo& derived, const MethodInfo& base) {
    return derived.Name == base.Name && derived.ParameterTypes() == base.ParameterTypes();
  });
}

const FieldInfo* PropertyUtil::GetField(const Type& type, std::string_view fieldName) {
  return FindMember(type, &Type::OwnFields, fieldName);
}
const PropertyInfo* PropertyUtil::GetProperty(const Type& type, std::string_view name) {
  return FindMember(type, &Type::OwnProperties, name);
}
// Goes by name only, so overloads can't be told apart; a caller that needs a certain signature has
// to search GetMethods.
const MethodInfo* PropertyUtil::GetMethod(const Type& type, std::string_view name) {
  return FindMember(type, &Type::OwnMethods, name);
}

// Fields that the comparer holds equal keep their order. The result is the caller's own list, so
// calls can be chained.
ArrayList<const FieldInfo*>& PropertyUtil::SortFields(ArrayList<const FieldInfo*>& fields) {
  std::stable_sort(fields.begin(), fields.end(), FieldComparer());
  return fields;
}

ArrayList<const PropertyInfo*>& PropertyUtil::SortProperties(ArrayList<const PropertyInfo*>& properties) {
  std::stable_sort(properties.begin(), properties.end(), PropertyComparer());
  return properties;
}

// ---- Descriptions ----

const DescAttribute* PropertyUtil::GetDesc(const Type& type) {
  return GetAttribute<DescAttribute>(type);
}
const DescAttribute* PropertyUtil::GetDesc(const MemberInfo& member) {
  return GetAttribute<DescAttribute>(member);
}
const ListAttribute* PropertyUtil::GetListDesc(const MemberInfo& member) {
  return GetAttribute<ListAttribute>(member);
}

// Null means that the enumeration declares no such number, which is no error; a null value or one
// of another kind is.
const EnumValueInfo* PropertyUtil::GetEnumValue(const Any& value) {
  if (value.IsNull() || !value.GetType()->IsEnum()) throw ArgumentError("Not an enumeration's value");
  return value.GetType()->FindEnumValue(static_cast<int64_t>(value.Bits()));
}

std::string PropertyUtil::GetEnumDescriptionText(const Any& value) {
  const EnumValueInfo* info = GetEnumValue(value);
  // The signed reading makes a value with all 64 bits set print as -1.
  if (!info) return std::to_string(static_cast<int64_t>(value.Bits()));
  const DescAttribute* desc = info->Get<DescAttribute>();
  return std::string(desc ? desc->Desc : info->Name);
}

// Sorts pointers, so the type's own table keeps its order. If 2 and -1 share a description, 2 is
// returned, since -1 reads as the largest unsigned number.
const EnumValueInfo* PropertyUtil::FindEnumDescription(const Type& enumType, std::string_view descText) {
  ArrayList<const EnumValueInfo*> values;
  for (const EnumValueInfo& value : enumType.EnumValues()) values.Add(&value);
  // Several values may share a description: the first is the lowest, read as an unsigned number.
  std::stable_sort(values.begin(), values.end(),
                   [](auto* a, auto* b) { return static_cast<uint64_t>(a->Value) < static_cast<uint64_t>(b->Value); });
  for (const EnumValueInfo* value : values) {
    const DescAttribute* desc = value->Get<DescAttribute>();
    if (desc && desc->Desc == descText) return value;
  }
  return nullptr;
}

void PropertyUtil::ThrowNoDescription(std::string_view descText) {
  throw Exception("Can Not Found Enum With Desc:\"" + std::string(descText) + "\"");
}

Any PropertyUtil::GetEnumFromDescription(const Type& enumType, std::string_view descText) {
  // Descriptions go first: a text that is the description of one value and the name of another
  // gives the former.
  if (const EnumValueInfo* found = FindEnumDescription(enumType, descText)) {
    return Any(enumType, static_cast<uint64_t>(found->Value));
  }
  Any value;
  if (!CUtils::TryParseEnum(enumType, descText, true, value)) {
    throw ArgumentError("Requested value '" + std::string(descText) + "' was not found.");
  }
  return value;
}

// ---- Access ----

void PropertyUtil::ReadMember(const Any& owner, std::string_view name, const std::function<void(const Any&)>& read) {
  if (owner.IsNull()) return;
  const Type& type = *owner.GetType();
  // Kept in a variable so that the loop can tell the method from the other two by its pointer. A
  // null method never matches there, as null members are skipped before.
  const MethodInfo* method = GetMethod(type, name);
  for (const MemberInfo* member :
       {static_cast<const MemberInfo*>(GetField(type, name)), static_cast<const MemberInfo*>(GetProperty(type, name)),
        static_cast<const MemberInfo*>(method)}) {
    if (!member) continue;
    try {
      // The first success ends the search. The callback runs inside the try as well, so a value
      // that was read but can't be converted also moves on to the next candidate. A property
      // without a getter doesn't throw; it passes a null value to the callback.
      return read(member == method ? Invoke(*method, owner) : GetMemberValue(member, owner));
    } catch (const std::exception& error) {
      Logger().Error(error.what(), error);
    }
  }
}

// The kind has to be tested before the cast, since the pointer says only that it is some member.
// Methods give null here and are run through Invoke.
Any PropertyUtil::GetMemberValue(const MemberInfo* field, const Any& obj) {
  if (!field) return Any();
  if (field->Kind == MemberKind::Field) {
    auto& info = static_cast<const FieldInfo&>(*field);
    return info.GetValue(info.IsStatic ? nullptr : OwnerOf(info, obj));
  }
  if (field->Kind != MemberKind::Property) return Any();
  auto& info = static_cast<const PropertyInfo&>(*field);
  // Readability is tested before the owner, so a property without a getter gives null even for an
  // object of the wrong class.
  return info.CanRead() ? info.GetValue(info.IsStatic ? nullptr : OwnerOf(info, obj)) : Any();
}

// The object is const only as a handle: the write goes through its address into the object itself.
void PropertyUtil::SetMemberValue(const MemberInfo* field, const Any& obj, const Any& value) {
  if (!field) return;
  if (field->Kind == MemberKind::Field) {
    auto& info = static_cast<const FieldInfo&>(*field);
    info.SetValue(info.IsStatic ? nullptr : OwnerOf(info, obj), value);
  } else if (field->Kind == MemberKind::Property) {
    auto& info = static_cast<const PropertyInfo&>(*field);
    if (info.CanWrite()) info.SetValue(info.IsStatic ? nullptr : OwnerOf(info, obj), value);
  }
}

Any PropertyUtil::Invoke(const MethodInfo& method, const Any& obj, std::span<const Any> arguments) {
  return method.Invoke(method.IsStatic ? nullptr : OwnerOf(method, obj), arguments);
}

void PropertyUtil::CopyFieldsTo(const Any& src, const Any& dst) {
  CheckSameType(src.GetType(), dst.GetType());
  // Copying an object onto itself would change nothing, so it is skipped after the type check.
  if (src.Address() != dst.Address()) CopyFields(*src.GetType(), src.Address(), dst.Address());
}

// Takes the runtime types, so objects passed as their base class are still copied with the fields
// of their real class.
void PropertyUtil::CopyFieldsTo(const Object& src, Object& dst) {
  CheckSameType(&src.RuntimeType(), &dst.RuntimeType());
  if (&src != &dst) CopyFields(src.RuntimeType(), &src, &dst);
}

// An unknown name, a static field and an object given as its own target all end without any
// change. The type check still comes first, so differing types fail even when the field doesn't
// exist.
void PropertyUtil::CopyFieldTo(std::string_view fieldName, const Any& src, const Any& dst) {
  CheckSameType(src.GetType(), dst.GetType());
  const FieldInfo* field = src.Address() == dst.Address() ? nullptr : GetField(*src.GetType(), fieldName);
  if (field && !field->IsStatic) field->SetValue(dst.Address(), field->GetValue(src.Address()));
}

}  // namespace QuarnCore::Reflection
