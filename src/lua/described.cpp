#include "lua/bound_class.h"

// Members that come from a class's description: the values cross as Anys, except where a field is plainly a text.
namespace QuarnCore::Lua {
namespace {

using TypeGetter = const Type& (*)();

void* Self(lua_State* L, const Member& member) {
  if (void* self = FindObject(L, 1, *member.Class)) return self;
  ThrowWrongClass(L, 1, *member.Class);
}

void PushSlot(lua_State* L, const FieldInfo& field, void* owner) {
  const void* place = field.Place(owner);
  if (field.Slot == &Detail::kSlotOps<std::string>) {
    PushText(L, *static_cast<const std::string*>(place));
  } else if (field.Slot == &Detail::kSlotOps<Text>) {
    Convert<Text>::Push(L, *static_cast<const Text*>(place));
  } else {
    PushAny(L, field.Slot->Get(place));
  }
}

int GetField(lua_State* L, const Member& member) {
  PushSlot(L, *member.As<const FieldInfo*>(), Self(L, member));
  return 1;
}

int SetField(lua_State* L, const Member& member) {
  const auto& field = *member.As<const FieldInfo*>();
  void* self = Self(L, member);
  field.SetValue(self, ReadAs(L, 2, field.FieldType()));
  return 0;
}

int GetStaticField(lua_State* L, const Member& member) {
  PushSlot(L, *member.As<const FieldInfo*>(), nullptr);
  return 1;
}

int SetStaticField(lua_State* L, const Member& member) {
  const auto& field = *member.As<const FieldInfo*>();
  field.SetValue(nullptr, ReadAs(L, 1, field.FieldType()));
  return 0;
}

int GetProperty(lua_State* L, const Member& member) {
  const auto& property = *member.As<const PropertyInfo*>();
  PushAny(L, property.GetValue(property.IsStatic ? nullptr : Self(L, member)));
  return 1;
}

int SetProperty(lua_State* L, const Member& member) {
  const auto& property = *member.As<const PropertyInfo*>();
  void* self = property.IsStatic ? nullptr : Self(L, member);
  property.SetValue(self, ReadAs(L, property.IsStatic ? 1 : 2, property.PropertyType()));
  return 0;
}

std::vector<Any> ReadArguments(lua_State* L, int first, std::span<const TypeGetter> parameters) {
  std::vector<Any> arguments;
  for (TypeGetter type : parameters) arguments.push_back(ReadAs(L, first++, type()));
  return arguments;
}

int CallMethod(lua_State* L, const Member& member) {
  const auto& method = *member.As<const MethodInfo*>();
  void* self = method.IsStatic ? nullptr : Self(L, member);
  const Any result = method.Invoke(self, ReadArguments(L, method.IsStatic ? 1 : 2, method.Parameters));
  if (method.ReturnType().Kind() == TypeKind::Void) return 0;
  PushAny(L, result);
  return 1;
}

int Create(lua_State* L, const Member& member) {
  PushAny(L, member.Class->Description->Create());
  return 1;
}

int Construct(lua_State* L, const Member& member) {
  const auto& constructor = *member.As<const ConstructorInfo*>();
  std::vector<Any> arguments;
  for (const SlotOps* slot : constructor.Parameters) {
    arguments.push_back(ReadAs(L, static_cast<int>(arguments.size()) + 1, slot->type()));
  }
  PushAny(L, constructor.Invoke(arguments));
  return 1;
}

}  // namespace

const Type* DescribedResult(const Member& member) {
  if (member.Run == &GetField || member.Run == &GetStaticField) return &member.As<const FieldInfo*>()->FieldType();
  if (member.Run == &GetProperty) return &member.As<const PropertyInfo*>()->PropertyType();
  if (member.Run == &CallMethod) return &member.As<const MethodInfo*>()->ReturnType();
  return nullptr;
}

void ClassTable::AddDescribed(const Type& type) {
  auto add = [&](Role role, std::string_view name, auto* target, auto* run, auto&& types, bool isStatic) {
    auto& parameters = bound_.Parameters.emplace_back();
    if (!isStatic) parameters.push_back({Shape::Any});
    for (const auto& each : types) {
      parameters.push_back({Shape::Described, !each().IsValueType(), nullptr, each});
    }
    Member member = MakeMember(target, run, parameters);
    member.Class = &bound_.Info;
    Add(role, name, member);
  };
  using Types = std::vector<TypeGetter>;

  if (type.CanCreate()) add(Role::Constructor, "new", &type, &Create, Types(), true);
  for (const ConstructorInfo& each : type.Constructors()) {
    Types types;
    for (const SlotOps* slot : each.Parameters) types.push_back(slot->type);
    add(Role::Constructor, "new", &each, &Construct, types, true);
  }
  for (const Type* from = &type; from; from = from->BaseType()) {
    for (const FieldInfo& each : from->OwnFields()) {
      if (each.IsConstant) {
        AddConstant(each.Name, each.GetValue(nullptr));
      } else if (each.IsStatic) {
        add(Role::StaticGetter, each.Name, &each, &GetStaticField, Types(), true);
        add(Role::StaticSetter, each.Name, &each, &SetStaticField, Types(), true);
      } else {
        add(Role::Getter, each.Name, &each, &GetField, Types(), false);
        add(Role::Setter, each.Name, &each, &SetField, Types{each.Slot->type}, false);
      }
    }
    for (const PropertyInfo& each : from->OwnProperties()) {
      const Role get = each.IsStatic ? Role::StaticGetter : Role::Getter;
      const Role set = each.IsStatic ? Role::StaticSetter : Role::Setter;
      if (each.Getter) add(get, each.Name, &each, &GetProperty, Types(), each.IsStatic);
      if (each.Setter) add(set, each.Name, &each, &SetProperty, Types{each.Type_}, each.IsStatic);
    }
    for (const MethodInfo& each : from->OwnMethods()) {
      add(each.IsStatic ? Role::Static : Role::Method, each.Name, &each, &CallMethod, each.Parameters, each.IsStatic);
    }
  }
}

}  // namespace QuarnCore::Lua
