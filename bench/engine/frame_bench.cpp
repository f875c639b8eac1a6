// What a frame costs, beside what one would write by hand: a virtual call on every component in every phase.

#include <memory>
#include <vector>

#include "allocations.h"
#include "engine/frame_loop.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"

namespace {

using namespace QuarnCore::Engine;

// Used by Frame and by the handwritten loop, so that both deal with the same number of components.
constexpr int kObjects = 5000;

// Overrides nothing, so it shows what a component costs that takes no part in the frame.
struct Idle final : Component {};

struct Counting final : Component {
  void OnUpdate() override { ++updates; }
  int updates = 0;
};

// Gives each object one component of the given type. Comparing Idle with Counting shows the price
// of a single overridden callback.
template <class Behaviour>
void Frame(benchmark::State& state) {
  FrameLoop loop;
  for (int i = 0; i < kObjects; ++i) SceneObject::Create("object")->Add<Behaviour>();
  // The first step runs before the counter exists, so whatever new objects need in their first
  // frame is neither timed nor counted.
  loop.Step(0.02f);
  const CountAllocations allocations(state);
  for (auto _ : state) loop.Step(0.02f);
}
BENCHMARK(Frame<Idle>);
BENCHMARK(Frame<Counting>);

// The empty handler leaves the finding and reporting of overlaps as the whole cost.
struct Soldier final : Component {
  void OnOverlap(const Overlap&) override {}
};

// Each touches all others in every fixed step, of which there is one a frame.
void CrowdOnOneSpot(benchmark::State& state) {
  FrameLoop loop;
  for (int64_t i = 0; i < state.range(); ++i) {
    const auto object = SceneObject::Create("soldier");
    // Ten places, 0.02 apart, span 0.18 in all, and further soldiers share them. With everyone
    // touching, 100 soldiers make 4950 pairs and 500 make 124,750, so the cost grows far faster
    // than the count.
    object->GetTransform()->SetPosition({static_cast<float>(i % 10) * 0.02f, 0, 0});
    object->Add<Body>();
    object->Add<CapsuleCollider>();
    object->Add<Soldier>();
  }
  for (int i = 0; i < 3; ++i) loop.Step(0.02f);
  for (auto _ : state) loop.Step(0.02f);
}
BENCHMARK(CrowdOnOneSpot)->Arg(100)->Arg(500)->Unit(benchmark::kMillisecond);

struct ByHand {
  virtual ~ByHand() = default;
  // Does something in one phase of four, yet is called in each, which is the waste that this
  // comparison shows.
  virtual void Call(int phase) { updates += phase == 1; }
  int updates = 0;
};

void EveryComponentInEveryPhase(benchmark::State& state) {
  std::vector<std::unique_ptr<ByHand>> components(kObjects);
  for (auto& component : components) component = std::make_unique<ByHand>();
  for (auto _ : state) {
    // Four phases over 5000 components are 20,000 virtual calls per iteration.
    for (int phase = 0; phase < 4; ++phase) {
      for (const auto& component : components) component->Call(phase);
      // Keeps the compiler from merging the counters' updates across phases.
      benchmark::ClobberMemory();
    }
  }
}
BENCHMARK(EveryComponentInEveryPhase);

}  // namespace
