/*
 * Times three ways to copy the same large script tree: through the binary stream, by CloneObject,
 * and through XML text. The tree is built once before each timed loop, so only the copying counts.
 */
#include <benchmark/benchmark.h>

#include "data/xml/xml_util.h"
#include "io/memory_streams.h"
#include "support/trigger/scripts.h"

// Every battle starts by copying its scene: 10,000 nodes are to be written and read in under 20 ms.
namespace {

using namespace QuarnCore;
using namespace Scripts;

// A queue of 1,000 branches of ten nodes each.
Any TenThousandNodes() {
  // Branch i compares the value under the key Wave with i, and if the comparison holds, sets Wave
  // to its value plus 1. Only the number i differs from branch to branch.
  const auto branches = New<ArrayList<Any>>();
  for (int32_t i = 0; i < 1000; ++i) {
    const Any wave = Node("GetEnvironmentAsInteger", {{"Key", "Wave"}});
    const Any next = Node("IntegerValue.IntegerOP", {{"Value1", wave}, {"Value2", 1}});
    branches->Add(Node("ConditionAction",
                       {{"Condition", Node("BooleanValue.IntegerComparison", {{"Value1", wave}, {"Value2", i}})},
                        {"Action", Node("SetEnvironmentIntegerSV", {{"Key", "Wave"}, {"Value", next}})},
                        {"ElseAction", Node("DoNoting")}}));
  }
  return Node("DoActionQueue", {{"ActionQueue", branches}});
}

void WriteAndRead(benchmark::State& state) {
  const Any script = TenThousandNodes();
  for (auto _ : state) {
    // A new stream for each iteration, so the growth of its buffer is part of the time.
    IO::MemoryOutputStream output;
    output.PutObj(script);
    // Writing leaves the position behind the last byte, and the reader shares this buffer, so it
    // has to go back to the start.
    output.Buffer()->SetPosition(0);
    benchmark::DoNotOptimize(IO::MemoryInputStream(output.Buffer(), nullptr).GetExtAny());
  }
}
BENCHMARK(WriteAndRead)->Unit(benchmark::kMillisecond);

// The other two ways to a copy.
void Clone(benchmark::State& state) {
  // The value is unwrapped once, outside the timed loop.
  const auto script = TenThousandNodes().As<Ref<IO::IExternalizable>>();
  for (auto _ : state) benchmark::DoNotOptimize(script->CloneObject());
}
BENCHMARK(Clone)->Unit(benchmark::kMillisecond);

void ThroughXml(benchmark::State& state) {
  const Any script = TenThousandNodes();
  // The parser is told the type of the root, which is taken from the value itself.
  for (auto _ : state)
    benchmark::DoNotOptimize(Xml::XmlUtil::XmlTextToObject(*script.GetType(), Xml::XmlUtil::ObjectToXmlString(script)));
}
BENCHMARK(ThroughXml)->Unit(benchmark::kMillisecond);

}  // namespace
