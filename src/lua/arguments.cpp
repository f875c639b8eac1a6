#include "lua/member.h"

#include "lua/machine_state.h"

namespace QuarnCore::Lua {

Arguments::Arguments(lua_State* L) : L_(L), count_(lua_gettop(L)) {
  Reserve(L, 1);
  lua_pushnil(L);
}

void Arguments::BeforeResult() {
  Reserve(L_, 1);
  ++results_;
}

Rest Convert<Rest>::Read(lua_State* L, int index) {
  Rest values;
  for (const int top = lua_gettop(L); index <= top; ++index) values.push_back(ReadAny(L, index));
  return values;
}

bool ReadSign(lua_State* L, int index) {
  const std::string_view sign = ReadText(L, index);
  if (sign != "+" && sign != "-") throw BadArgument{index, "\"+\" or \"-\" expected"};
  return sign == "+";
}

Ref<Function> ReadHandler(lua_State* L, int index) {
  Ref<Function> handler = ReadFunction(L, index);
  if (!handler) throw BadArgument{index, "function expected, got nil"};
  return handler;
}

}  // namespace QuarnCore::Lua
