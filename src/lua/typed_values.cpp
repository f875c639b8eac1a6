#include <algorithm>

#include "core/collections/array.h"
#include "lua/bound_class.h"
#include "lua/machine_state.h"

// Values of a type that is known at run time.
namespace QuarnCore::Lua {
namespace {

Any ReadPrimitive(lua_State* L, int index, const Type& type) {
  struct Integer {
    const Type* type;
    int bytes;
    bool isSigned;
  };
  static const Integer integers[] = {
      {&TypeOf<int32_t>(), 4, true},   {&TypeOf<int64_t>(), 8, true},  {&TypeOf<uint8_t>(), 1, false},
      {&TypeOf<uint32_t>(), 4, false}, {&TypeOf<int16_t>(), 2, true},  {&TypeOf<uint16_t>(), 2, false},
      {&TypeOf<int8_t>(), 1, true},    {&TypeOf<uint64_t>(), 8, true}, {&TypeOf<char16_t>(), 2, false},
  };
  if (&type == &TypeOf<bool>()) return Any(ReadBoolean(L, index));
  if (&type == &TypeOf<double>()) return Any(ReadNumber(L, index));
  if (&type == &TypeOf<float>()) return Any(static_cast<float>(ReadNumber(L, index)));
  const auto* found = std::find_if(std::begin(integers), std::end(integers), [&](auto& i) { return i.type == &type; });
  if (found == std::end(integers)) ThrowWrongKind(L, index, type.FullName());
  const int unused = 64 - 8 * found->bytes;
  const uint64_t bits = static_cast<uint64_t>(ReadInteger(L, index, found->bytes)) << unused;
  return Any(type, found->isSigned ? static_cast<uint64_t>(static_cast<int64_t>(bits) >> unused) : bits >> unused);
}

// A value out of a table; its errors are the table's.
Any ReadElement(lua_State* L, int table, int index, const Type& type) {
  try {
    return ReadAs(L, index, type);
  } catch (const BadArgument& bad) {
    throw BadArgument{table, "in the table: " + bad.Reason};
  }
}

// Whether the entries of a table are not those of a list: one at 0, or only others. An empty `table.pack()` is one.
bool HoldsNoList(lua_State* L, int index, lua_Unsigned length) {
  const StackGuard guard(L);
  if (lua_rawgeti(L, index, 0) != LUA_TNIL) return true;  // and with this nil a walk begins
  if (length > 0 || !lua_next(L, index)) return false;
  return lua_type(L, -2) != LUA_TSTRING || std::string_view(lua_tostring(L, -2)) != "n";
}

// A table with gaps may claim any length, so a long one has to be filled well.
int32_t LengthOf(lua_State* L, int index) {
  constexpr lua_Unsigned kShort = 1024;
  const lua_Unsigned length = lua_rawlen(L, index);
  if (HoldsNoList(L, index, length)) throw BadArgument{index, "a list is written {a, b}, and its table counts from 1"};
  if (length > kShort) {
    lua_Unsigned entries = 0;
    lua_pushnil(L);
    while (lua_next(L, index)) {
      ++entries;
      lua_pop(L, 1);
    }
    if (length / 2 > entries || length > INT32_MAX) throw BadArgument{index, "the table has gaps"};
  }
  return static_cast<int32_t>(length);
}

Any ReadList(lua_State* L, int index, const Type& type) {
  const ListOps& ops = *type.List();
  Reserve(L, 2);
  const int32_t length = LengthOf(L, index);
  Any list = ops.create(length);
  const StackGuard guard(L);
  for (int32_t i = 0; i < length; ++i) {
    lua_rawgeti(L, index, i + 1);
    const Any element = ReadElement(L, index, lua_gettop(L), ops.element());
    if (ops.grows()) {
      ops.add(list.Address(), element);
    } else {
      ops.set(list.Address(), i, element);
    }
    lua_pop(L, 1);
  }
  return list;
}

Any ReadMap(lua_State* L, int index, const Type& type) {
  const MapOps& ops = *type.Map();
  Any map = ops.create(0);
  const StackGuard guard(L);
  Reserve(L, 3);
  lua_pushnil(L);
  while (lua_next(L, index)) {
    lua_pushvalue(L, -2);  // reading a number as text changes it in place, which would end the walk
    const Any key = ReadElement(L, index, lua_gettop(L), ops.key());
    ops.put(map.Address(), key, ReadElement(L, index, lua_gettop(L) - 1, ops.value()));
    lua_pop(L, 2);
    // Reading may have run finalizers, and the walk can't go on from a key they removed.
    lua_pushvalue(L, -1);
    if (lua_rawget(L, index) == LUA_TNIL) throw BadArgument{index, "the table changed while it was read"};
    lua_pop(L, 1);
  }
  return map;
}

}  // namespace

Any ReadAs(lua_State* L, int index, const Type& type) {
  index = lua_absindex(L, index);
  switch (type.Kind()) {
    case TypeKind::Object:
      return ReadAny(L, index);
    case TypeKind::Primitive:
      return ReadPrimitive(L, index, type);
    case TypeKind::Enum:
      return Any(type, static_cast<uint64_t>(ReadInteger(L, index, type.EnumBytes())));
    case TypeKind::String:
      return IsNil(L, index) ? Any() : Any(std::string(ReadText(L, index)));
    default:
      break;
  }
  const int kind = lua_type(L, index);
  if (kind == LUA_TTABLE && &type == &TypeOf<const Type*>()) {
    const ClassInfo* info = ShownClass(L, index);
    if (!info || !info->Description) ThrowWrongKind(L, index, "class");
    return Any(info->Description);
  }
  if (kind <= LUA_TNIL && !type.IsValueType()) return Any();
  if (kind == LUA_TTABLE && type.Map()) return ReadMap(L, index, type);
  if (kind == LUA_TTABLE && type.List()) return ReadList(L, index, type);
  if (kind == LUA_TSTRING && &type == &TypeOf<Array<uint8_t>>()) {
    const std::string_view text = ReadText(L, index);
    auto bytes = New<Array<uint8_t>>(static_cast<int32_t>(text.size()));
    std::copy(text.begin(), text.end(), bytes->begin());
    return Any(std::move(bytes));
  }
  Any value = ReadAny(L, index);
  if (!value || !type.Accepts(*value.GetType())) ThrowWrongKind(L, index, type.FullName());
  return value;
}

}  // namespace QuarnCore::Lua
