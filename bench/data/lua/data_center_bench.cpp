/*
 * Measures loading a generated Lua table and then querying it by key, by columns and as a whole,
 * from C++ and from a script. Center sets up the adapter with a loader that answers any script
 * name with that table, and PreLoad brings it in. The query benchmarks load once before their
 * loop, while Load needs a new Center for every iteration.
 */
#include <benchmark/benchmark.h>

#include "data/lua/lua_data_center.h"
#include "data/lua/vexa_adapter.h"
#include "data/union_value/union_value.h"

// A data table of 10,000 rows and 20 columns: an id, a group of 100 rows, and texts and numbers.
namespace {

using namespace QuarnCore;
using ClientLua::VexaAdapter;

// Builds one Lua chunk: the column names under _key_, then a row for each id. Row 107 starts as
// [107]={107,7,214,'t321', as its group is 107 % 100 and its further columns are the row times the
// column, modulo 1000. Even columns hold numbers, odd ones texts.
std::string MakeTable() {
  std::string text = "return {_key_={'Id','Group'";
  for (int column = 2; column < 20; ++column) text += ",'C" + std::to_string(column) + "'";
  text += "}";
  for (int row = 1; row <= 10000; ++row) {
    text += ",\n[" + std::to_string(row) + "]={" + std::to_string(row) + "," + std::to_string(row % 100);
    for (int column = 2; column < 20; ++column) {
      const std::string value = std::to_string(row * column % 1000);
      text += column % 2 ? ",'t" + value + "'" : "," + value;
    }
    text += "}";
  }
  return text + "}";
}

struct Center {
  Center() {
    // Built once per process and kept, which also lets the loader below use it without a capture.
    static const std::string table = MakeTable();
    // The hooks are static and so shared by all adapters. They are set before the main state
    // restarts and before anything can ask for a script.
    VexaAdapter::Host = {};
    VexaAdapter::Host.Log = [](const std::string&) {};
    VexaAdapter::Host.LoadScript = [](const std::string&) -> Text { return table; };
    adapter->ReStartMainState();
    center = New<Lua::LuaDataCenter>(adapter, "Data/");
  }
  // Declared before the data center that uses it, so it is created first and released last.
  Ref<VexaAdapter> adapter = New<VexaAdapter>();
  Ref<Lua::LuaDataCenter> center;
};

void Load(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    // A fresh one each time, with the clock stopped, so that the table is not already loaded when
    // PreLoad is timed.
    Center center;
    state.ResumeTiming();
    center.center->PreLoad("big");
  }
}
BENCHMARK(Load)->Unit(benchmark::kMillisecond);

void Query(benchmark::State& state, const UnionValue& query) {
  Center center;
  center.center->PreLoad("big");
  for (auto _ : state) benchmark::DoNotOptimize(center.center->GetCLRData("big", query, 10000));
}

// Group 7 holds the rows 7, 107, 207 up to 9907, a hundred in all. Adding Id 107, which lies in
// that group, leaves one row.
UnionValue Filter(bool narrow) {
  UnionValue filter = UnionValue::NewMap();
  filter.SetElement("Group", 7);
  if (narrow) filter.SetElement("Id", 107);
  return filter;
}

void ByKey(benchmark::State& state) {
  // A plain number is converted to a UnionValue and asks for a key, where the other queries pass a
  // map of columns.
  Query(state, 5000);
}
void ByColumnsToOneRow(benchmark::State& state) {
  Query(state, Filter(true));
}
void ByColumnTo100Rows(benchmark::State& state) {
  Query(state, Filter(false));
}
void All(benchmark::State& state) {
  // An empty map names no column, so no row is ruled out.
  Query(state, UnionValue::NewMap());
}
BENCHMARK(ByKey)->Unit(benchmark::kMicrosecond);
BENCHMARK(ByColumnsToOneRow)->Unit(benchmark::kMicrosecond);
BENCHMARK(ByColumnTo100Rows)->Unit(benchmark::kMicrosecond);
BENCHMARK(All)->Unit(benchmark::kMillisecond);

// The same inside the scripts, where rows are not converted.
void ByKeyInScript(benchmark::State& state) {
  Center center;
  center.center->PreLoad("big");
  const auto system = center.adapter->CreateLuaSystem(nullptr, nullptr, {});
  for (auto _ : state) {
    // The chunk is handed over as text in every iteration, but its 10,000 searches outweigh that.
    // The local spares two table lookups per search.
    system->DoString("local find = __globalhooks_datacenter.find for i = 1, 10000 do local row = find('big', i) end");
  }
  state.SetItemsProcessed(state.iterations() * 10000);
}
BENCHMARK(ByKeyInScript)->Unit(benchmark::kMillisecond);

}  // namespace
