#include "lua/fields_by_name.h"

#include "lua/machine_state.h"
#include "reflection/access/property_util.h"

namespace QuarnCore::Lua {
namespace {

Object& DescribedSelf(lua_State* L) {
  if (Object* self = FindObject(L, 1)) return *self;
  ThrowWrongKind(L, 1, "object");
}

const FieldInfo* NamedField(lua_State* L, const Object& object) {
  return Reflection::PropertyUtil::GetField(object.RuntimeType(), ReadText(L, 2));
}

int GetNamedField(lua_State* L, const Member&) {
  const Object& self = DescribedSelf(L);
  const FieldInfo* field = NamedField(L, self);
  PushAny(L, field ? field->GetValue(&self) : Any());
  return 1;
}

int SetNamedField(lua_State* L, const Member&) {
  Object& self = DescribedSelf(L);
  const FieldInfo* field = NamedField(L, self);
  if (!field || field->IsConstant) {
    throw ArgumentError("'" + self.RuntimeType().FullName() + "' has no member '" + std::string(ReadText(L, 2)) +
                        "' that can be set");
  }
  try {
    field->SetValue(&self, ReadAs(L, 3, field->FieldType()));
  } catch (const BadArgument& bad) {  // told as for a setter of that name
    throw ArgumentError("bad argument #1 to '" + std::string(field->Name) + "' (" + bad.Reason + ")");
  }
  return 0;
}

}  // namespace

Member FieldGetterByName() {
  return MakeMember(0, &GetNamedField, {});
}

Member FieldSetterByName() {
  return MakeMember(0, &SetNamedField, {});
}

}  // namespace QuarnCore::Lua
