/*
 * Answers questions about a type from its record: parts of its name, what it accepts, and how to
 * make a value of it. Name parts are views into the stored full name, so they last as long as the
 * record.
 */
#include "reflection/type.h"

#include <algorithm>
#include <cmath>

namespace QuarnCore {

// Initialized at compile time, so records built during static initialization can already point to
// it.
constinit const Type::Extras Type::kNoExtras{};

std::string_view Type::DefinitionName() const {
  std::string_view name = fullName_;
  return kind_ == TypeKind::Array ? name : name.substr(0, name.find("[["));
}

std::string_view Type::Namespace() const {
  if (kind_ == TypeKind::Array) return Arguments()[0]->Namespace();
  std::string_view name = DefinitionName();
  // Looks only ahead of the first '+': "A.B+C" gives "A".
  size_t cut = name.substr(0, name.find('+')).rfind('.');
  return cut == std::string_view::npos ? std::string_view() : name.substr(0, cut);
}

bool Type::Accepts(const Type& other) const {
  // Object takes value types too, which have no need to derive from it.
  if (kind_ == TypeKind::Object) return other.kind_ != TypeKind::Void;
  for (const Type* type = &other; type; type = type->base_) {
    if (type == this) return true;
  }
  // The list already includes the interfaces of the bases, so one search is enough.
  return IsInterface() && std::ranges::find(other.interfaces_, this) != other.interfaces_.end();
}

const EnumValueInfo* Type::FindEnumValue(int64_t value) const {
  // Of several members with the same value, the first declared is found.
  auto found = std::ranges::find(EnumValues(), value, &EnumValueInfo::Value);
  return found == EnumValues().end() ? nullptr : &*found;
}

bool Type::IsData() const {
  // A container is data only if its arguments are: a list of numbers is, a list of an unmarked
  // concrete class is not.
  for (const Type* argument : Arguments()) {
    if (!argument->IsData()) return false;
  }
  return kind_ != TypeKind::Class || abstract_ || FindMark<Mark::DataType>();
}

bool Type::CanCreate() const {
  // Has to name the same cases as Create, or the two disagree.
  return create_ || List() || Map() || IsPrimitive() || IsEnum();
}

Any Type::Create() const {
  if (List()) return List()->create(0);
  if (Map()) return Map()->create(0);
  if (create_) return create_();
  // An enumeration starts at 0 even if none of its members has that value.
  if (IsPrimitive() || IsEnum()) return Any(*this, uint64_t{0});
  throw InvalidOperationError("No parameterless constructor defined for " + fullName_);
}

std::vector<const Type*> MethodInfo::ParameterTypes() const {
  std::vector<const Type*> types;
  for (auto type : Parameters) types.push_back(&type());
  return types;
}

bool ConstructorInfo::Accepts(std::span<const Any> arguments) const {
  // Also false when the counts differ.
  return std::ranges::equal(Parameters, arguments,
                            [](const SlotOps* parameter, const Any& value) { return parameter->Fits(value); });
}

void FieldInfo::SetValue(void* owner, const Any& value) const {
  if (IsConstant) throw InvalidOperationError("Cannot set a constant field : " + std::string(Name));
  Slot->Set(Place(owner), value);
}

}  // namespace QuarnCore
