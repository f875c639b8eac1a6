#include "step_times.h"
#include "support/zone_host/test_heap.h"

namespace QuarnCore::Game3D::Host {
namespace {

// Ten seconds in which a heap comes apart. Its worst step must fit into a frame of 33 ms.
void HeapStep(benchmark::State& state) {
  TestHeap heap(static_cast<TestHeap::Cause>(state.range(0)));
  TimeSteps(state, 100, [&] { heap.Leave(33); });
  state.counters["overlaps"] = heap.Overlaps();
}
BENCHMARK(HeapStep)->ArgName("pulled")->Arg(0)->Arg(1)->Iterations(300)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace QuarnCore::Game3D::Host
