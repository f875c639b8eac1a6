/*
 * Runs the same Lua scripts against a small C++ class bound twice, by hand-written C functions and
 * by Lua::Binder. The scripts create their object through a global called Counter, so OpenPlain
 * and RunBound both publish their type under that name. Two further benchmarks go the other way
 * and call a Lua function from C++.
 */
#include "lua/binder.h"

#include <benchmark/benchmark.h>

#include <lua5.4/lua.hpp>

#include "allocations.h"
#include "lua/callback.h"

// One million calls from a script, through the binder and through the plain C API: compare the rows that share a name.
// Allocations are those of one call.
namespace {

using namespace QuarnCore;

struct Counter {
  int32_t total = 0;
  int32_t Add(int32_t n) { return total += n; }
  std::string Name() const { return "counter"; }
};
// A type of its own, so that it can be bound with a property while Counter stays without one.
struct Watched : Counter {};

void BindCounter(Lua::Binder& binder) {
  binder.Class<Counter>("Counter").Constructor<>().Method("Add", &Counter::Add).Method("Name", &Counter::Name);
  // With properties, looking up a method takes a call of its own.
  binder.Class<Watched, Counter>("Watched").Constructor<>().Field("total", &Watched::total);
}

int PlainNew(lua_State* L) {
  // Lua owns this memory and the object is constructed in place. Counter needs no destructor call,
  // so the metatable has no __gc; a member such as a string would require one.
  new (lua_newuserdatauv(L, sizeof(Counter), 0)) Counter();
  luaL_setmetatable(L, "PlainCounter");
  return 1;
}
int PlainAdd(lua_State* L) {
  // Raises a Lua error if the first argument is not a userdata with this metatable, so the cast
  // below it is never reached with a foreign object.
  auto* counter = static_cast<Counter*>(luaL_checkudata(L, 1, "PlainCounter"));
  lua_pushinteger(L, counter->Add(static_cast<int32_t>(luaL_checkinteger(L, 2))));
  return 1;
}
int PlainName(lua_State* L) {
  auto* counter = static_cast<Counter*>(luaL_checkudata(L, 1, "PlainCounter"));
  const std::string name = counter->Name();
  // Lua copies the characters, so the local string may go away on return.
  lua_pushlstring(L, name.data(), name.size());
  return 1;
}
int PlainIndex(lua_State* L) {
  auto* counter = static_cast<Counter*>(luaL_checkudata(L, 1, "PlainCounter"));
  const std::string_view key = luaL_checkstring(L, 2);
  // The property is checked before the methods, so a method of the same name would be hidden.
  if (key == "total") {
    lua_pushinteger(L, counter->total);
    return 1;
  }
  // The key is on top of the stack and is replaced by the method found in the table, or by nil for
  // an unknown name.
  lua_rawget(L, lua_upvalueindex(1));
  return 1;
}

constexpr luaL_Reg kPlain[] = {{"Add", &PlainAdd}, {"Name", &PlainName}, {nullptr, nullptr}};

lua_State* OpenPlain(bool withProperties) {
  lua_State* L = luaL_newstate();
  luaL_openlibs(L);
  luaL_newmetatable(L, "PlainCounter");
  luaL_newlib(L, kPlain);
  // The closure takes the method table off the stack as its upvalue, so either the table or the
  // function ends up as __index. Lua searches a table directly, but a function costs a call for
  // each lookup.
  if (withProperties) lua_pushcclosure(L, &PlainIndex, 1);
  lua_setfield(L, -2, "__index");
  lua_register(L, "Counter", &PlainNew);
  return L;
}

constexpr const char* kAdd = "local c = Counter() for i = 1, 1000000 do c:Add(i) end";
constexpr const char* kName = "local c = Counter() for i = 1, 1000000 do c:Name() end";
constexpr const char* kRead = "local c = Counter() for i = 1, 1000000 do local x = c.total end";

void RunPlain(benchmark::State& state, const char* code, bool withProperties) {
  lua_State* L = OpenPlain(withProperties);
  for (auto _ : state) {
    // Compiles the line again in each round while RunBound loads it once, a small share beside a
    // million calls.
    if (luaL_dostring(L, code)) state.SkipWithError(lua_tostring(L, -1));
  }
  lua_close(L);
}

void RunBound(benchmark::State& state, const char* code, const char* name) {
  Lua::Machine machine;
  machine.Bind(&BindCounter);
  // Publishes the chosen type as Counter. With the name Watched, the unchanged script creates
  // Watched objects.
  machine.SetGlobal("Counter", machine.GetGlobal(name));
  const auto chunk = machine.Load(code, "bench");
  const int64_t before = Allocations();
  for (auto _ : state) chunk->Call({});
  // Divides by the million calls of a round, and the flag divides by the rounds: 3 million
  // allocations in 3 rounds are reported as 1.
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(Allocations() - before) / 1e6, benchmark::Counter::kAvgIterations);
}

BENCHMARK_CAPTURE(RunPlain, Call, kAdd, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunBound, Call, kAdd, "Counter")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunPlain, CallBesideProperties, kAdd, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunBound, CallBesideProperties, kAdd, "Watched")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunPlain, CallForText, kName, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunBound, CallForText, kName, "Counter")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunPlain, ReadProperty, kRead, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunBound, ReadProperty, kRead, "Watched")->Unit(benchmark::kMillisecond);

// One call of a script function.
void PlainCallback(benchmark::State& state) {
  lua_State* L = luaL_newstate();
  (void)luaL_dostring(L, "return function(a, b) return a + b end");
  // Takes the function off the stack and keeps it in the registry, which also protects it from the
  // garbage collector.
  const int function = luaL_ref(L, LUA_REGISTRYINDEX);
  for (auto _ : state) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, function);
    lua_pushinteger(L, 1);
    lua_pushinteger(L, 2);
    lua_pcall(L, 2, 1, 0);
    benchmark::DoNotOptimize(lua_tointeger(L, -1));
    // Brings the stack back to its height, otherwise it would grow by one value each round.
    lua_pop(L, 1);
  }
  lua_close(L);
}
BENCHMARK(PlainCallback);

void BoundCallback(benchmark::State& state) {
  Lua::Machine machine;
  const Lua::Callback<int64_t(int64_t, int64_t)> add(
      As<Lua::Function>(machine.DoString("return function(a, b) return a + b end")[0].As<Ref<Object>>()));
  // Starts after the script has been compiled and wrapped, so only the calls count.
  const CountAllocations count(state);
  for (auto _ : state) benchmark::DoNotOptimize(add(1, 2));
}
BENCHMARK(BoundCallback);

}  // namespace
