#include <algorithm>
#include <climits>

#include "core/collections/array.h"
#include "lua/bound_class.h"

namespace QuarnCore::Lua {
namespace {

// How well a value fits a parameter: the lower, the better.
enum Fit { Exact, SameKind, Anything, Converted, None };

Fit FitType(lua_State* L, int index, const Type& type) {
  const int kind = lua_type(L, index);
  switch (type.Kind()) {
    case TypeKind::Object:
      return Anything;
    case TypeKind::Primitive:
      if (&type == &TypeOf<bool>()) return kind == LUA_TBOOLEAN ? Exact : Converted;
      if (kind != LUA_TNUMBER) return lua_isnumber(L, index) ? Converted : None;
      return lua_isinteger(L, index) == (&type != &TypeOf<double>() && &type != &TypeOf<float>()) ? Exact : SameKind;
    case TypeKind::Enum:
      return kind == LUA_TNUMBER ? SameKind : None;
    case TypeKind::String:
      return kind == LUA_TSTRING ? Exact : kind == LUA_TNUMBER ? Converted : None;
    case TypeKind::List:
    case TypeKind::Array:
    case TypeKind::Map:
      if (kind == LUA_TTABLE) return (lua_rawlen(L, index) > 0) == (type.Map() == nullptr) ? SameKind : Converted;
      if (kind == LUA_TSTRING && &type == &TypeOf<Array<uint8_t>>()) return SameKind;
      break;
    default:
      break;
  }
  if (kind == LUA_TTABLE && &type == &TypeOf<const Type*>() && ShownClass(L, index)) return Exact;
  if (kind != LUA_TUSERDATA) return None;
  const Any value = ReadAny(L, index);
  return value.GetType() == &type ? Exact : type.Accepts(*value.GetType()) ? SameKind : None;
}

Fit FitObject(lua_State* L, int index, const ClassInfo& wanted) {
  const Box* box = BoxAt(L, index);
  if (!box) return None;
  if (box->Class == &wanted) return Exact;
  if (box->Class->Cast(box->Object, wanted)) return SameKind;
  // Only the language itself can tell of classes that are not bound; the conversion will.
  const Object* object = FindObject(L, index);
  if (!object || !wanted.IsObject) return None;
  if (!wanted.Description) return Converted;
  return wanted.Description->Accepts(object->RuntimeType()) ? SameKind : None;
}

Fit FitOf(lua_State* L, int index, const Parameter& parameter) {
  const int kind = lua_type(L, index);
  if (kind <= LUA_TNIL) return parameter.Nullable ? SameKind : None;
  switch (parameter.Kind) {
    case Shape::Boolean:
      return kind == LUA_TBOOLEAN ? Exact : Converted;
    case Shape::Integer:
    case Shape::Number:
      if (kind != LUA_TNUMBER) return lua_isnumber(L, index) ? Converted : None;
      if (lua_isinteger(L, index) == (parameter.Kind == Shape::Integer)) return Exact;
      return parameter.Kind == Shape::Number || lua_tointegerx(L, index, nullptr) ? SameKind : Converted;
    case Shape::Text:
      return kind == LUA_TSTRING ? Exact : kind == LUA_TNUMBER ? Converted : None;
    case Shape::Table:
      return kind == LUA_TTABLE ? Exact : None;
    case Shape::Function:
      return kind == LUA_TFUNCTION ? Exact : None;
    case Shape::Object:
      return FitObject(L, index, parameter.Class());
    case Shape::Described:
      return FitType(L, index, parameter.Description());
    default:
      return Anything;
  }
}

// How many values a form has room for.
int RoomOf(const Member& member) {
  int room = 0;
  for (const Parameter& parameter : member.Parameters) {
    if (parameter.Kind == Shape::Rest) return INT_MAX;
    if (parameter.Kind != Shape::Out) ++room;
  }
  return room;
}

Fit FitOf(lua_State* L, const Member& member) {
  Fit worst = Exact;
  int index = 1;
  for (const Parameter& parameter : member.Parameters) {
    if (parameter.Kind == Shape::Out) continue;
    if (parameter.Kind == Shape::Rest) return std::max(worst, Anything);
    worst = std::max(worst, FitOf(L, index++, parameter));
  }
  return worst;
}

// A method called on the wrong thing, say with "." for ":", has no right arguments either: that error comes first.
void CheckSelf(lua_State* L, const Overloads& overloads) {
  const auto& parameters = overloads.All.front()->Parameters;
  const bool hasObject = overloads.Target.HasSelf && !parameters.empty() && parameters[0].Kind == Shape::Object;
  if (hasObject && FitOf(L, 1, parameters[0]) == None) ThrowWrongClass(L, 1, parameters[0].Class());
}

// Values that are left over are ignored, as everywhere in the language, but only by the forms with the most room: a
// shorter one would ignore what the script meant for a longer one.
const Member& Choose(lua_State* L, const Overloads& overloads) {
  int room = 0;
  for (const Member* member : overloads.All) room = std::max(room, RoomOf(*member));
  const int values = std::min(lua_gettop(L), room);
  const Member* best = nullptr;
  Fit bestFit = None;
  for (const Member* member : overloads.All) {
    if (RoomOf(*member) < values) continue;
    const Fit fit = FitOf(L, *member);
    if (fit >= bestFit) continue;
    best = member;
    bestFit = fit;
    if (fit == Exact) break;
  }
  if (best) return *best;
  CheckSelf(L, overloads);
  std::string kinds;
  for (int index = 1 + overloads.Target.HasSelf; index <= lua_gettop(L); ++index) {
    if (!kinds.empty()) kinds += ", ";
    kinds += KindName(L, index);
  }
  throw ArgumentError("no form of '" + overloads.Target.Name + "' takes (" + kinds + ")");
}

}  // namespace

int Overloads::Run(lua_State* L) const {
  return Enter(L, Target, [&] {
    const Member& member = All.size() == 1 ? *All.front() : Choose(L, *this);
    try {
      return member.Run(L, member);
    } catch (const BadArgument&) {
      CheckSelf(L, *this);
      throw;
    }
  });
}

}  // namespace QuarnCore::Lua
