#include "lua/stack.h"

#include "core/collections/array.h"
#include "lua/arguments.h"
#include "lua/bound_class.h"
#include "lua/machine_state.h"

namespace QuarnCore::Lua {
namespace {

using Bytes = Array<uint8_t>;

int PushLargeText(lua_State* L) {
  const auto* text = static_cast<const std::string_view*>(lua_touserdata(L, 1));
  lua_pushlstring(L, text->data(), text->size());
  return 1;
}

// A value that scripts can't hold as one of their own: a list, a map, a type, a structure nobody bound.
void PushHostValue(lua_State* L, const Any& value) {
  const StructureBox box = PushStructure(L, ClassOf<Any>(), sizeof(Any), true);
  new (box.Place) Any(value);
  box.Fill([](void* place) { static_cast<Any*>(place)->~Any(); });
  PushHostValueMetatable(L, *value.GetType());
  lua_setmetatable(L, -2);
}

int CallHostFunction(lua_State* L) {
  static const Callee callee{"host function"};
  return Enter(L, callee, [L] {
    const Object* function = FindObject(L, lua_upvalueindex(1));
    if (!function) throw InvalidOperationError("The host function is gone");  // a finalizer may come later than its own
    Arguments arguments(L);
    static_cast<const HostFunction*>(function)->Run(arguments);
    return arguments.Results();
  });
}

void PushHeldObject(lua_State* L, const Any& value) {
  Object* object = Detail::HeldObject(value);
  if (!object) return PushHostValue(L, value);
  if (const auto* reference = dynamic_cast<const Reference*>(object)) return reference->Push(L);
  PushObject(L, value.Pointer(), object, ClassOf<Object>(), &typeid(*object), object);
  if (typeid(*object) == typeid(HostFunction)) lua_pushcclosure(L, &CallHostFunction, 1);
}

Any FromBox(lua_State* L, int index, Box& box) {
  const ClassInfo& info = *box.Class;
  if (&info == &ClassOf<Any>()) return *static_cast<const Any*>(box.Object);
  if (info.ToAny) return info.ToAny(box.Object);
  if (!box.Destroy) {
    if (info.IsObject) return Detail::PutObject(Ref<Object>(box.Owner(), static_cast<Object*>(box.Object)));
    if (info.Description) return Any(*info.Description, Owner(box.Owner(), box.Object));
  }
  return Any(New<Reference>(L, index));
}

// Whether the value found at an object's address is that object, and not a part or a whole that begins there too.
bool IsSame(const Box& box, const void* object, const ClassInfo& known) {
  if (box.Class->IsObject && known.IsObject) return box.Object == object;
  return box.Class->Cast(box.Object, known) == object;
}

// Room for a box. What a finalizer makes while the machine closes would never get to its own.
void* MakeRoom(lua_State* L, size_t size) {
  if (CoreOf(L).IsClosing) throw InvalidOperationError("The script machine is closing");
  return lua_newuserdatauv(L, sizeof(Box) + size, 0);
}

}  // namespace

namespace {
std::string NameOf(const Box& box) {
  if (box.Class == &ClassOf<Any>()) {
    const Type& type = *static_cast<const Any*>(box.Object)->GetType();
    return type.List() ? "list" : type.Map() ? "map" : type.FullName();
  }
  const auto* object = box.Class->IsObject ? static_cast<const Object*>(box.Object) : nullptr;
  if (!object || typeid(*object) == *box.Class->Id) return box.Class->Name;
  return object->RuntimeType().FullName();  // shown as one of its bases
}
}  // namespace

std::string KindName(lua_State* L, int index) {
  if (const Box* box = BoxAt(L, index)) return NameOf(*box);
  const int type = lua_type(L, index);
  return type == LUA_TSTRING ? "text" : type == LUA_TNONE ? "no value" : lua_typename(L, type);
}

void ThrowWrongKind(lua_State* L, int index, std::string_view wanted) {
  throw BadArgument{index, std::string(wanted) + " expected, got " + KindName(L, index)};
}

// ---- reading ----

bool IsNil(lua_State* L, int index) {
  return lua_type(L, index) <= LUA_TNIL;
}

bool ReadBoolean(lua_State* L, int index) {
  return lua_toboolean(L, index);
}

int64_t ReadInteger(lua_State* L, int index, int bytes) {
  int isInteger = 0;
  const int64_t value = lua_tointegerx(L, index, &isInteger);
  if (!isInteger) {
    if (lua_type(L, index) != LUA_TNUMBER) ThrowWrongKind(L, index, "number");
    throw BadArgument{index, "number has no integer representation"};
  }
  if (bytes < 8) {
    const int bits = 8 * bytes;
    if (value >> bits != 0 && value >> (bits - 1) != -1) {
      throw BadArgument{index, "number does not fit " + std::to_string(bits) + " bits"};
    }
  }
  return value;
}

double ReadNumber(lua_State* L, int index) {
  int isNumber = 0;
  const double value = lua_tonumberx(L, index, &isNumber);
  if (!isNumber) ThrowWrongKind(L, index, "number");
  return value;
}

std::string_view ReadText(lua_State* L, int index) {
  size_t length = 0;
  const char* text = lua_tolstring(L, index, &length);
  if (!text) ThrowWrongKind(L, index, "text");
  return {text, length};
}

void* FindObject(lua_State* L, int index, const ClassInfo& wanted, const Owner** owner) {
  Box* box = BoxAt(L, index);
  if (!box) return nullptr;
  if (owner && !box->Destroy) *owner = &box->Owner();
  return box->Class->Cast(box->Object, wanted);
}

Object* FindObject(lua_State* L, int index, const Owner** owner) {
  Box* box = BoxAt(L, index);
  if (!box || !box->Class->IsObject) return nullptr;
  if (owner && !box->Destroy) *owner = &box->Owner();
  return static_cast<Object*>(box->Object);
}

Owner OwnerAt(lua_State* L, int index) {
  Box* box = BoxAt(L, index);
  return box && !box->Destroy ? box->Owner() : nullptr;
}

void ThrowWrongClass(lua_State* L, int index, const ClassInfo& wanted) {
  ThrowWrongKind(L, index, wanted.Name);
}

Any ReadAny(lua_State* L, int index) {
  switch (lua_type(L, index)) {
    case LUA_TNONE:
    case LUA_TNIL:
      return Any();
    case LUA_TBOOLEAN:
      return Any(lua_toboolean(L, index) != 0);
    case LUA_TNUMBER:
      return lua_isinteger(L, index) ? Any(int64_t{lua_tointeger(L, index)}) : Any(lua_tonumber(L, index));
    case LUA_TSTRING:
      return Any(std::string(ReadText(L, index)));
    case LUA_TTABLE:
      return Any(New<Table>(L, index));
    case LUA_TFUNCTION:
      return Any(New<Function>(L, index));
    default:
      if (Box* box = BoxAt(L, index)) return FromBox(L, index, *box);
      return Any(New<Reference>(L, index));
  }
}

Ref<Table> ReadTable(lua_State* L, int index) {
  if (IsNil(L, index)) return nullptr;
  if (lua_type(L, index) != LUA_TTABLE) ThrowWrongKind(L, index, "table");
  return New<Table>(L, index);
}

Ref<Function> ReadFunction(lua_State* L, int index) {
  if (IsNil(L, index)) return nullptr;
  if (lua_type(L, index) != LUA_TFUNCTION) ThrowWrongKind(L, index, "function");
  return New<Function>(L, index);
}

// ---- pushing ----

void PushNil(lua_State* L) {
  lua_pushnil(L);
}

void PushBoolean(lua_State* L, bool value) {
  lua_pushboolean(L, value);
}

void PushInteger(lua_State* L, int64_t value) {
  lua_pushinteger(L, value);
}

void PushNumber(lua_State* L, double value) {
  lua_pushnumber(L, value);
}

void PushText(lua_State* L, std::string_view value) {
  if (value.size() < kLargeBlock / 2) {
    lua_pushlstring(L, value.data(), value.size());
  } else {
    lua_pushcfunction(L, &PushLargeText);
    lua_pushlightuserdata(L, &value);
    Protect(L, 1, 1);
  }
}

void PushReference(lua_State* L, const Reference* value) {
  if (value) {
    value->Push(L);
  } else {
    lua_pushnil(L);
  }
}

void PushAny(lua_State* L, const Any& value) {
  if (value.IsNull()) return lua_pushnil(L);
  const Type& type = *value.GetType();
  switch (type.Kind()) {
    case TypeKind::Primitive:
      if (&type == &TypeOf<bool>()) return lua_pushboolean(L, value.Bits() != 0);
      if (&type == &TypeOf<double>()) return lua_pushnumber(L, value.As<double>());
      if (&type == &TypeOf<float>()) return lua_pushnumber(L, value.As<float>());
      return lua_pushinteger(L, static_cast<int64_t>(value.Bits()));
    case TypeKind::Enum:
      return lua_pushinteger(L, static_cast<int64_t>(value.Bits()));
    case TypeKind::String:
      return PushText(L, *static_cast<const std::string*>(value.Address()));
    case TypeKind::Class:
      return PushHeldObject(L, value);
    default:
      break;
  }
  if (&type == &TypeOf<Bytes>()) {
    const auto& bytes = *static_cast<const Bytes*>(value.Address());
    return PushText(L, {reinterpret_cast<const char*>(bytes.begin()), static_cast<size_t>(bytes.Length())});
  }
  const ClassInfo* bound = FindClass(type);
  if (bound && bound->PushCopy) return bound->PushCopy(L, value.Address());
  if (bound) return PushObject(L, value.Pointer(), value.Address(), *bound);
  PushHostValue(L, value);
}

void PushObject(lua_State* L, Owner owner, void* object, const ClassInfo& known, const std::type_info* actual,
                void* whole) {
  if (!object) return lua_pushnil(L);
  if (!whole) whole = object;
  lua_rawgeti(L, LUA_REGISTRYINDEX, CoreOf(L).Objects);
  lua_rawgetp(L, -1, whole);
  if (Box* box = BoxAt(L, -1); box && !box->Destroy && IsSame(*box, object, known)) {
    if (!box->Owner()) box->Owner() = std::move(owner);  // it came without one before
    return lua_remove(L, -2);
  }
  lua_pop(L, 1);

  const ClassInfo* info = &known;
  if (actual && *actual != *known.Id) {
    if (const ClassInfo* own = FindActualClass(*actual)) {
      info = own;
      object = whole;
    }
  }
  auto* box = new (MakeRoom(L, sizeof(Owner))) Box{&kBoxMark, info, object, nullptr};
  new (box->Place()) Owner(std::move(owner));
  PushMetatable(L, *info, true);
  lua_setmetatable(L, -2);
  lua_pushvalue(L, -1);
  lua_rawsetp(L, -3, whole);
  lua_remove(L, -2);
}

StructureBox PushStructure(lua_State* L, const ClassInfo& info, size_t size, bool finalized) {
  auto* box = new (MakeRoom(L, size)) Box{nullptr, &info, nullptr, nullptr};
  PushMetatable(L, info, finalized);
  lua_setmetatable(L, -2);
  return {box->Place()};
}

void StructureBox::Fill(void (*destroy)(void* place)) const {
  Box* box = static_cast<Box*>(Place) - 1;
  box->Object = Place;
  box->Destroy = destroy;
  box->Mark = &kBoxMark;
}

}  // namespace QuarnCore::Lua
