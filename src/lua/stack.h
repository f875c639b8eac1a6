#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "lua/class_info.h"

// How single values cross between C++ and the stack of a running script. This is what the binder's templates stand on;
// other code uses Table, Function and Arguments.
//
// Reading fails with a BadArgument, never with a Lua error, so C++ objects may live around any of these calls.
namespace QuarnCore::Lua {

class Function;
class Reference;
class Table;

// A value of another kind than the one wanted, at a place of the stack.
struct BadArgument {
  int Index;
  std::string Reason;  // "text expected, got nil"
};

// ---- reading: a place beyond the top reads as nil ----

bool IsNil(lua_State* L, int index);
bool ReadBoolean(lua_State* L, int index);  // as scripts judge truth
// A whole number that fits `bytes` bytes, signed or not; its bits are kept.
int64_t ReadInteger(lua_State* L, int index, int bytes);
double ReadNumber(lua_State* L, int index);
// Valid while the value stays on the stack.
std::string_view ReadText(lua_State* L, int index);

using Owner = std::shared_ptr<void>;
// The object as the wanted class, or null when the value holds none. `owner` becomes what keeps it alive; it stays null
// for a structure that lies in the script's value itself.
void* FindObject(lua_State* L, int index, const ClassInfo& wanted, const Owner** owner = nullptr);
// The held object of any class that derives from Object, or null.
Object* FindObject(lua_State* L, int index, const Owner** owner = nullptr);
// What keeps the value's object alive; null for any other value.
Owner OwnerAt(lua_State* L, int index);
[[noreturn]] void ThrowWrongClass(lua_State* L, int index, const ClassInfo& wanted);

Any ReadAny(lua_State* L, int index);
// A value of exactly this type, or none for nil where the type has none. Lists and maps may come as tables.
Any ReadAs(lua_State* L, int index, const Type& type);
Ref<Table> ReadTable(lua_State* L, int index);        // none for nil
Ref<Function> ReadFunction(lua_State* L, int index);  // none for nil

// ---- pushing: one value on top of the stack ----

void PushNil(lua_State* L);
void PushBoolean(lua_State* L, bool value);
void PushInteger(lua_State* L, int64_t value);
void PushNumber(lua_State* L, double value);
void PushText(lua_State* L, std::string_view value);
void PushAny(lua_State* L, const Any& value);
void PushReference(lua_State* L, const Reference* value);

// An object that the script's value keeps alive; without an owner it must last as long as the process. The same object
// is the same value each time. `actual` and `whole` are the object's own class and address, as the language knows them.
void PushObject(lua_State* L, Owner owner, void* object, const ClassInfo& known, const std::type_info* actual = nullptr,
                void* whole = nullptr);

// A value that holds a structure: `size` bytes of room at first, and the structure once `Fill` has been told. One that
// has nothing to destroy need not be `finalized`.
struct StructureBox {
  void* Place;
  void Fill(void (*destroy)(void* place)) const;
};
StructureBox PushStructure(lua_State* L, const ClassInfo& info, size_t size, bool finalized);

}  // namespace QuarnCore::Lua
