/*
 * Evaluates two kinds of marks at run time: whether an object's switches have the values a field
 * expects, and which concrete classes a list mark stands for.
 */
#include "reflection/desc_attributes.h"

#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Reflection {

bool DependOnPropertyAttribute::IsDepend(const Attributes& depends, const Any& data) {
  for (const auto& mark : depends) {
    auto depend = dynamic_cast<const DependOnPropertyAttribute*>(mark);
    // Marks of other kinds are skipped and one mismatch decides, so a field without such marks
    // passes.
    if (depend && PropertyUtil::GetFieldOrPropertyOrMethodValue<bool>(data, depend->PropertyName) != depend->Expect) {
      return false;
    }
  }
  return true;
}

ArrayList<const Type*> ListAttribute::ElementTypes() const {
  ArrayList<const Type*> types;
  auto add = [&](const Type* type) {
    if (types.Contains(type)) throw DuplicateKeyError("Listed twice : " + type->FullName());
    types.Add(type);
  };
  for (auto each : types_) {
    const Type& type = each();
    if (!type.IsAbstract()) {
      // Both branches share `add`: an abstract class listed beside one of its own concrete
      // subtypes meets that subtype twice and throws.
      add(&type);
    } else {
      for (const Type* concrete : ReflectionUtil::GetNoneVirtualSubTypes(type, false)) add(concrete);
    }
  }
  return types;
}

}  // namespace QuarnCore::Reflection
