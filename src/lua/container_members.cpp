/*
 * Gives lists, arrays and maps their behaviour in scripts. AddContainerMembers fills a metatable
 * with length, iteration, reading and writing, and hands the named functions to the `__index`
 * closure in a table. The entry points turn the value at index 1 into an Any through Container,
 * then work through the ListOps or MapOps of its type, so nothing here depends on a particular
 * element type. Bad input is signalled by throwing BadArgument inside Enter.
 */
#include "lua/container_members.h"

#include "reflection/type.h"

namespace QuarnCore::Lua {
namespace {

const Callee kIndex{"index", true};

// An empty Any has no type to ask, so it is tested before FunctionsOf. A type without functions
// counts as no container.
Any Container(lua_State* L) {
  Any self = BoxAt(L, 1) ? ReadAny(L, 1) : Any();
  if (!self || FunctionsOf(*self.GetType()).empty()) {
    throw BadArgument{1, "list or map expected, got " + KindName(L, 1)};
  }
  return self;
}

// A script may call a list's function on a map, or the other way round.
const ListOps& ListOf(const Any& self) {
  if (const ListOps* list = self.GetType()->List()) return *list;
  throw BadArgument{1, "list expected, got " + self.GetType()->FullName()};
}

const MapOps& MapOf(const Any& self) {
  if (const MapOps* map = self.GetType()->Map()) return *map;
  throw BadArgument{1, "map expected, got " + self.GetType()->FullName()};
}

// Maps are asked first because ListOf throws for anything that is not a list.
int32_t CountOf(const Any& value) {
  const MapOps* map = value.GetType()->Map();
  return map ? map->count(value.Address()) : ListOf(value).count(value.Address());
}

int Length(lua_State* L) {
  return Enter(L, kIndex, [L] {
    lua_pushinteger(L, CountOf(Container(L)));
    return 1;
  });
}

// Walks the pairs that upvalue 1 holds one behind the other, from the position in upvalue 2.
int NextPair(lua_State* L) {
  // Ignores what the loop passes in and keeps its own position. With two pairs the positions are
  // 1, 3 and 5; slot 5 is nil, and a nil key ends the loop.
  const lua_Integer position = lua_tointeger(L, lua_upvalueindex(2));
  lua_pushinteger(L, position + 2);
  lua_replace(L, lua_upvalueindex(2));
  lua_rawgeti(L, lua_upvalueindex(1), position);
  lua_rawgeti(L, lua_upvalueindex(1), position + 1);
  return 2;
}

// Copies all pairs into a table before the loop starts, so the loop's body may add or remove
// entries without disturbing the walk. A list of a and b becomes 0, a, 1, b in slots 1 to 4.
int Pairs(lua_State* L) {
  static const Callee callee{"pairs"};
  return Enter(L, callee, [L] {
    const Any value = Container(L);
    lua_createtable(L, 2 * CountOf(value), 0);
    const int pairs = lua_gettop(L);
    lua_Integer next = 0;
    // A nil element leaves a hole, but `next` still advances, so keys stay in odd slots and
    // elements in even ones.
    auto add = [&](const Any& key, const Any& element) {
      PushAny(L, key);
      lua_rawseti(L, pairs, ++next);
      PushAny(L, element);
      lua_rawseti(L, pairs, ++next);
    };
    if (const MapOps* map = value.GetType()->Map()) {
      map->ForEach(value.Address(), add);
    } else {
      const ListOps& list = ListOf(value);
      for (int32_t i = 0; i < list.count(value.Address()); ++i) add(Any(i), list.get(value.Address(), i));
    }
    // The table of pairs lies just below this start position, so the two become upvalues 1 and 2
    // in the order NextPair expects.
    lua_pushinteger(L, 1);
    lua_pushcclosure(L, &NextPair, 2);
    return 1;
  });
}

// ---- lists ----

int Add(lua_State* L, const Any& list) {
  const ListOps& ops = ListOf(list);
  ops.add(list.Address(), ReadAs(L, 2, ops.element()));
  return 0;
}

const ContainerFunction kListFunctions[] = {{{"Add", true}, &Add}};

int GetListItem(lua_State* L) {
  lua_settop(L, 2);
  // Tests the actual type, because lua_isstring would also accept numbers. A string is therefore a
  // name even when it looks like a number: `list["0"]` finds no element.
  if (lua_type(L, 2) == LUA_TSTRING) {
    if (std::string_view(lua_tostring(L, 2)) == "Count" || std::string_view(lua_tostring(L, 2)) == "Length") {
      return Length(L);
    }
    // Needs the key on top, which lua_settop ensured, and replaces it with the function, or with
    // nil for an unknown name.
    lua_rawget(L, lua_upvalueindex(1));
    return 1;
  }
  return Enter(L, kIndex, [L] {
    const Any list = Container(L);
    // The 4 is the width in bytes of the int32_t that the position is cast to.
    PushAny(L, ListOf(list).get(list.Address(), static_cast<int32_t>(ReadInteger(L, 2, 4))));
    return 1;
  });
}

int SetListItem(lua_State* L) {
  return Enter(L, kIndex, [L] {
    const Any list = Container(L);
    const ListOps& ops = ListOf(list);
    const auto index = static_cast<int32_t>(ReadInteger(L, 2, 4));
    ops.set(list.Address(), index, ReadAs(L, 3, ops.element()));
    return 0;
  });
}

// ---- maps ----

// The map that a script calls, and the arguments behind it.
class MapCall {
 public:
  // Keeps only an address and references, so `self` must outlive this object. Throws BadArgument
  // when `self` is not a map.
  MapCall(lua_State* L, const Any& self) : L_(L), map_(self.Address()), type_(*self.GetType()), ops_(MapOf(self)) {}

  Any Key() const { return ReadAs(L_, 2, ops_.key()); }
  Any Value() const { return ReadAs(L_, 3, ops_.value()); }
  // Reads the argument as this map's own type, so that this map's ForEach can walk the other one.
  Any OtherMap() const {
    Any other = ReadAs(L_, 2, type_);
    if (!other) ThrowWrongKind(L_, 2, "map");
    return other;
  }

  // An empty key is answered here, without asking the map.
  bool Has(const Any& key) const { return key && ops_.contains(map_, key); }
  Any Get(const Any& key) const { return ops_.getOrDefault(map_, key); }
  void Put(const Any& key, const Any& value) const { ops_.put(map_, key, value); }
  void Add(const Any& key, const Any& value) const { ops_.add(map_, key, value); }
  bool Remove(const Any& key) const { return ops_.remove(map_, key); }
  void Clear() const { ops_.clear(map_); }
  const MapOps& Ops() const { return ops_; }

 private:
  lua_State* const L_;
  void* const map_;
  const Type& type_;
  const MapOps& ops_;
};

int GetEntry(lua_State* L, const Any& self) {
  const MapCall map(L, self);
  PushAny(L, map.Get(map.Key()));
  return 1;
}

int ContainsKey(lua_State* L, const Any& self) {
  const MapCall map(L, self);
  lua_pushboolean(L, map.Has(map.Key()));
  return 1;
}

int PutEntry(lua_State* L, const Any& self) {
  const MapCall map(L, self);
  map.Put(map.Key(), map.Value());
  return 0;
}

// Whether the key was new.
template <bool kUpdates>
int TryPut(lua_State* L, const Any& self) {
  const MapCall map(L, self);
  const Any key = map.Key(), value = map.Value();
  // Must be asked before Put, after which the key would be present in any case. For a present key
  // both forms answer false, but only TryAddOrUpdate replaces the value.
  const bool isNew = !map.Has(key);
  if (isNew || kUpdates) map.Put(key, value);
  lua_pushboolean(L, isNew);
  return 1;
}

// Whether the key was present, and its value, which the script's function makes for a new one. An error of the function
// is the caller's, and leaves the map as it was.
int TryGetOrCreate(lua_State* L, const Any& self) {
  const MapCall map(L, self);
  const Any key = map.Key();
  const bool wasPresent = map.Has(key);
  if (!wasPresent) {
    if (lua_type(L, 3) != LUA_TFUNCTION) ThrowWrongKind(L, 3, "function");
    // Drops extra arguments so that the function is on top and the key lands right above it. The
    // call consumes both and leaves its result at index 3, where Value() reads it.
    lua_settop(L, 3);
    PushAny(L, key);
    Protect(L, 1, 1);  // leaves the value in the place of the function
    map.Put(key, map.Value());
  }
  lua_pushboolean(L, wasPresent);
  // Read back from the map, so a new value is answered as the map holds it, not as the function
  // returned it.
  PushAny(L, map.Get(key));
  return 2;
}

int RemoveByKey(lua_State* L, const Any& self) {
  const MapCall map(L, self);
  const Any key = map.Key();
  // Pushed before the removal, since afterwards Get could answer only the default. An absent key
  // gives that default.
  PushAny(L, map.Get(key));
  map.Remove(key);
  return 1;
}

int TryRemove(lua_State* L, const Any& self) {
  const MapCall map(L, self);
  // Fetched before the removal for the same reason; the flag tells a stored default from an absent
  // key.
  const Any key = map.Key(), value = map.Get(key);
  lua_pushboolean(L, map.Remove(key));
  PushAny(L, value);
  return 2;
}

int PutAll(lua_State* L, const Any& self) {
  const MapCall map(L, self);
  const Any other = map.OtherMap();
  // Entries already here under the same keys are overwritten, unlike in AddAll.
  map.Ops().ForEach(other.Address(), [&](const Any& key, const Any& value) { map.Put(key, value); });
  return 0;
}

// Fails at the first key that is present already; the entries before it stay.
int AddAll(lua_State* L, const Any& self) {
  const MapCall map(L, self);
  const Any other = map.OtherMap();
  map.Ops().ForEach(other.Address(), [&](const Any& key, const Any& value) { map.Add(key, value); });
  return 0;
}

int Clear(lua_State* L, const Any& self) {
  MapCall(L, self).Clear();
  return 0;
}

const ContainerFunction kMapFunctions[] = {
    {{"AddAll", true}, &AddAll},
    {{"Clear", true}, &Clear},
    {{"ContainsKey", true}, &ContainsKey},
    {{"Get", true}, &GetEntry},
    {{"Put", true}, &PutEntry},
    {{"PutAll", true}, &PutAll},
    {{"RemoveByKey", true}, &RemoveByKey},
    {{"TryAdd", true}, &TryPut<false>},
    {{"TryAddOrUpdate", true}, &TryPut<true>},
    {{"TryGetOrCreate", true}, &TryGetOrCreate},
    {{"TryRemove", true}, &TryRemove},
};

// Pushes the entry, if there is one. What can't be a key of the map has none.
bool PushEntry(lua_State* L, const Any& map) {
  const MapOps& ops = MapOf(map);
  // lua_isnumber also accepts numeric strings. On a map with integer keys "12" is therefore tried
  // as a key, while "Put" is turned away below and can be found as a function.
  const bool isName = lua_type(L, 2) == LUA_TSTRING && !lua_isnumber(L, 2);
  const TypeKind kind = ops.key().Kind();
  if (isName && kind != TypeKind::String && kind != TypeKind::Object) return false;
  try {
    const Any key = ReadAs(L, 2, ops.key());
    if (!key || !ops.contains(map.Address(), key)) return false;
    PushAny(L, ops.get(map.Address(), key));
    return true;
  } catch (const BadArgument&) {
    // A key that can't be converted counts as absent, so the caller goes on to the map's members
    // instead of failing.
    return false;
  }
}

int GetMapItem(lua_State* L) {
  lua_settop(L, 2);
  return Enter(L, kIndex, [L] {
    const Any map = Container(L);
    if (PushEntry(L, map)) return 1;
    if (lua_type(L, 2) == LUA_TSTRING && std::string_view(lua_tostring(L, 2)) == "Count") {
      lua_pushinteger(L, CountOf(map));
    } else {
      // Whatever is neither an entry nor Count is looked up among the functions; a key unknown
      // there too reads as nil, without an error.
      lua_pushvalue(L, 2);
      lua_rawget(L, lua_upvalueindex(1));
    }
    return 1;
  });
}

int SetMapItem(lua_State* L) {
  // `__newindex` receives map, key and value at the same positions as `map:Put(key, value)`, so
  // both share one function.
  return Enter(L, kIndex, [L] { return PutEntry(L, Container(L)); });
}

int CallFunction(lua_State* L) {
  // One C function serves all the named members; the upvalue tells which one was called. Container
  // runs inside Enter, so a wrong `self` is handled there like any other bad argument.
  const auto& function = *static_cast<const ContainerFunction*>(lua_touserdata(L, lua_upvalueindex(1)));
  return Enter(L, function.Target, [&] { return function.Run(L, Container(L)); });
}

}  // namespace

// Container relies on the empty answer to recognize types that are neither map nor list.
std::span<const ContainerFunction> FunctionsOf(const Type& type) {
  if (type.Map()) return kMapFunctions;
  if (type.List()) return kListFunctions;
  return {};
}

void AddContainerMembers(lua_State* L, const Type& type) {
  lua_pushcfunction(L, &Length);
  lua_setfield(L, -2, "__len");
  lua_pushcfunction(L, &Pairs);
  lua_setfield(L, -2, "__pairs");
  lua_createtable(L, 0, static_cast<int>(FunctionsOf(type).size()));
  for (const ContainerFunction& function : FunctionsOf(type)) {
    // The closure keeps this bare address, which stays valid because the entries lie in static
    // arrays.
    lua_pushlightuserdata(L, const_cast<ContainerFunction*>(&function));
    lua_pushcclosure(L, &CallFunction, 1);
    lua_setfield(L, -2, function.Target.Name.c_str());
  }
  // Takes the function table off the stack as its upvalue, which leaves the metatable at -2 again
  // for lua_setfield.
  lua_pushcclosure(L, type.Map() ? &GetMapItem : &GetListItem, 1);
  lua_setfield(L, -2, "__index");
  lua_pushcfunction(L, type.Map() ? &SetMapItem : &SetListItem);
  lua_setfield(L, -2, "__newindex");
}

}  // namespace QuarnCore::Lua
