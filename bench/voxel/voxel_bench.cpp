/*
 * Measures path searches, body movement and loading on one large scattered world. The layer finder
 * and the region finder work on the same terrain, and Boost's A* runs on a copy of the layer
 * finder's graph. All searches use the same list of connected trips and go through MeasureTrips,
 * so their counters can be compared. The world and its two finders are built on first use and live
 * until the program ends, so references and layer pointers taken from them stay valid.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <boost/graph/astar_search.hpp>
#include <boost/graph/compressed_sparse_row_graph.hpp>
#include <cfloat>
#include <chrono>

#include "allocations.h"
#include "core/numbers/random.h"
#include "io/memory_streams.h"
#include "support/voxel/test_worlds.h"
#include "voxel/bodies/voxel_object.h"
#include "voxel/finders/voxel_astar.h"
#include "voxel/world/voxel_world_manager.h"

namespace QuarnCore::Voxel::Data {
namespace {

using PathFinder::VoxelMapNode;
using TestWorlds::Finder;
using Trip = std::pair<const VoxelLayer*, const VoxelLayer*>;

// Both worlds are built on the first call, whichever is asked for. The second borrows the terrain
// of the first, so a layer pointer from one can be given to the finder of the other.
const Ref<VoxelWorld>& LargeWorld(Finder finder) {
  static const auto layers = TestWorlds::Scattered(512, 1, 0.15, {.finder = Finder::Layers});
  static const auto regions = New<VoxelWorld>("regions", layers->Terrain,
                                              VoxelWorldManager::Instance().CreateVoxelAstar(layers->Terrain, nullptr));
  return finder == Finder::Layers ? layers : regions;
}

// Draws random pairs and keeps those for which the layer finder has a path, until there are 200.
// The fixed seed gives every search benchmark the same trips. The loop would not end in a world
// without connected pairs.
std::vector<Trip> ConnectedTrips() {
  const VoxelWorld& world = *LargeWorld(Finder::Layers);
  PseudoRandom random(2);
  std::vector<Trip> trips;
  while (trips.size() < 200) {
    const Trip trip{world.Terrain->GetRandomLayer(random), world.Terrain->GetRandomLayer(random)};
    if (world.PathFinder->FindPathByLayer(trip.first, trip.second, nullptr)) trips.push_back(trip);
  }
  return trips;
}

// `search` gives the number of points of its path. Each trip counts with its best time, which noise can't improve.
template <class Search>
void MeasureTrips(benchmark::State& state, Search search) {
  const std::vector<Trip> trips = ConnectedTrips();
  // In microseconds, and far above any real search, so the first timed run replaces it.
  std::vector<double> times(trips.size(), 1e9);
  double points = 0;
  // An untimed pass adds up the points. It also lets a finder grow its buffers before allocations
  // are counted.
  for (const Trip& trip : trips) points += static_cast<double>(search(trip));
  {
    // The block ends the life of the counter together with the timed loop.
    const CountAllocations allocations(state);
    for (auto _ : state) {
      for (size_t i = 0; i < trips.size(); ++i) {
        const auto start = std::chrono::steady_clock::now();
        benchmark::DoNotOptimize(search(trips[i]));
        const std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
        times[i] = std::min(times[i], time.count());
      }
    }
  }
  std::sort(times.begin(), times.end());
  state.counters["points"] = points;
  // With 200 trips this is the entry at index 100 of the sorted best times. The worst is the
  // slowest trip's best time, not the slowest single run.
  state.counters["median_us"] = times[times.size() / 2];
  state.counters["worst_us"] = times.back();
}

void Search(benchmark::State& state, Finder finder) {
  IVoxelAstar& astar = *LargeWorld(finder)->PathFinder;
  MeasureTrips(state, [&](const Trip& trip) {
    const Ref<IVoxelWayPoint> path = astar.FindPathByLayer(trip.first, trip.second, nullptr);
    size_t points = 0;
    // The path is a linked list whose head keeps the rest alive, so plain pointers are enough for
    // the walk. Without a path the count is 0.
    for (const IVoxelWayPoint* point = path.get(); point; point = point->Next().get()) ++points;
    return points;
  });
}
BENCHMARK_CAPTURE(Search, layers, Finder::Layers)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Search, regions, Finder::Regions)->Unit(benchmark::kMillisecond);

// The layer finder's graph, costs and estimate in Boost.Graph, at its best: packed edges with their costs, and maps
// that are reset only where a search has touched them.
class BoostFinder {
 public:
  // Copies the nodes and edges of a finder. It relies on ForEachNodes visiting nodes in the order
  // of their index from 0: places_ is filled by order of visit but read by index, and Boost is
  // told that the edges are already sorted by their source.
  explicit BoostFinder(const IVoxelAstar& ours) : ours_(ours) {
    std::vector<std::pair<int32_t, int32_t>> edges;
    std::vector<float> costs;
    ours.ForEachNodes([&](IVoxelMapNode& node) {
      places_.emplace_back(node.Position(), node.Weight());
      for (const auto* next : node.Nexts()) {
        edges.emplace_back(Number(node), Number(*next));
        // The cost of the step from node to next, which is asked of next with node as its father.
        costs.push_back(next->GetFatherG(node));
      }
    });
    graph_ = Graph(boost::edges_are_sorted, edges.begin(), edges.end(), costs.begin(),
                   static_cast<uint32_t>(places_.size()));
    fathers_.resize(places_.size());
    colors_.resize(places_.size());
    // FLT_MAX stands for "not reached" and must equal the infinity passed to the search below.
    ranks_ = distances_ = std::vector(places_.size(), FLT_MAX);
  }

  // Runs one search, counts the points back from the goal, and then restores the maps for the next
  // trip. The goal must be reachable, which ConnectedTrips sees to. If start and goal are the
  // same, the result is 1.
  size_t operator()(const Trip& trip) {
    const Vertex start = Number(*ours_.GetMapNode(trip.first));
    const Vertex goal = Number(*ours_.GetMapNode(trip.second));
    const auto estimate = [&](Vertex v) {
      // Nodes 3 apart with a weight of 2 give 9 / 2 = 4.5.
      return Vector3::DistanceSquared(places_[v].first, places_[goal].first) / places_[v].second;
    };
    // The no_init variant doesn't prepare the maps. It needs the start's distance and rank set
    // here, and all other vertices white and at FLT_MAX.
    distances_[start] = 0;
    ranks_[start] = estimate(start);
    try {
      boost::astar_search_no_init(graph_, start, estimate, Visitor{{}, goal, &touched_}, fathers_.data(), ranks_.data(),
                                  distances_.data(), boost::get(boost::edge_bundle, graph_), colors_.data(),
                                  boost::get(boost::vertex_index, graph_), std::less<float>(), std::plus<float>(),
                                  FLT_MAX, 0.f);
    } catch (const Arrived&) {
    }
    size_t points = 1;
    // fathers_ is never reset. That does no harm, because the walk meets only vertices that this
    // search has reached, and stops before it reads the father of the start.
    for (Vertex v = goal; v != start; v = fathers_[v]) ++points;
    // A vertex changes its color, distance or rank only if it is discovered, so this list covers
    // all that needs resetting. The cost follows the size of the search, not of the graph.
    for (const Vertex v : touched_) colors_[v] = boost::white_color, distances_[v] = ranks_[v] = FLT_MAX;
    touched_.clear();
    return points;
  }

 private:
  using Graph = boost::compressed_sparse_row_graph<boost::directedS, boost::no_property, float>;
  using Vertex = size_t;
  // Thrown to leave the search at the goal, since Boost would otherwise go on until its queue is
  // empty.
  struct Arrived {};
  struct Visitor : boost::default_astar_visitor {
    Vertex goal;
    // A pointer, because Boost passes visitors by value and the list must outlast the copies.
    std::vector<Vertex>* touched;
    void discover_vertex(Vertex v, const Graph&) const { touched->push_back(v); }
    void examine_vertex(Vertex v, const Graph&) const {
      // Tested when the goal is taken from the queue, not when it is first seen, as a better
      // father may still turn up in between.
      if (v == goal) throw Arrived();
    }
  };

  // The cast is unchecked: each node must really be a VoxelMapNode.
  static int32_t Number(const Astar::IMapNode& node) { return static_cast<const VoxelMapNode&>(node).NodeIndex(); }

  // Not owned, so the finder must outlive this object.
  const IVoxelAstar& ours_;
  Graph graph_;
  std::vector<std::pair<Vector3, float>> places_;
  std::vector<Vertex> fathers_, touched_;
  std::vector<float> distances_, ranks_;
  std::vector<boost::default_color_type> colors_;
};

void SearchWithBoost(benchmark::State& state) {
  // The graph is built before MeasureTrips starts, so its construction is not in the times.
  MeasureTrips(state, BoostFinder(*LargeWorld(Finder::Layers)->PathFinder));
}
BENCHMARK(SearchWithBoost)->Unit(benchmark::kMillisecond);

void Step300Bodies(benchmark::State& state) {
  const Ref<VoxelWorld>& world = LargeWorld(Finder::Layers);
  PseudoRandom random(3);
  std::vector<VoxelObject> bodies(300);
  std::vector<float> directions(bodies.size());
  for (VoxelObject& body : bodies) {
    body.EnterWorld(world);
    body.Transport(world->Terrain->GetRandomLayer(random));
    // Gives the event a subscriber, so that raising it is part of the measured step.
    body.OnLayerChanged.Subscribe([](VoxelObject* moved, auto...) { benchmark::DoNotOptimize(moved); });
  }
  const CountAllocations allocations(state);
  for (auto _ : state) {
    for (size_t i = 0; i < bodies.size(); ++i) {
      if (bodies[i].TryMoveLerp(directions[i], 0.2f, true) == VoxelObject::MoveResult::Blocked) {
        // Bodies all start in direction 0. A blocked one gets a random new direction, up to about
        // a full turn in radians, and tries it in the next iteration.
        directions[i] = static_cast<float>(random.NextDouble() * 6.28);
      }
      bodies[i].Update(33);
    }
  }
}
BENCHMARK(Step300Bodies)->Unit(benchmark::kMicrosecond);

// Terrain and finder, without the line that a world prints.
void Load(benchmark::State& state, Finder finder) {
  const VoxelWorld& world = *LargeWorld(finder);
  IO::MemoryOutputStream output;
  // Terrain first, then finder: the loop below reads them back from one stream in the same order.
  world.Terrain->Save(output);
  world.PathFinder->Save(output);
  IO::MemoryInputStream input(output.Buffer(), nullptr);
  for (auto _ : state) {
    // Each iteration reads the same bytes again from the start.
    input.Reset();
    const auto terrain = New<VoxelTerrain3D>(input);
    benchmark::DoNotOptimize(VoxelWorldManager::Instance().LoadVoxelAstar(terrain, input));
  }
  state.counters["file_bytes_per_layer"] = static_cast<double>(output.Length()) / world.Terrain->TotalLayerCount;
  // Worked out from type sizes, not measured: one layer, one cell and one cell pointer for each
  // layer.
  state.counters["terrain_bytes_per_layer"] = sizeof(VoxelLayer) + sizeof(VoxelCell) + sizeof(VoxelCell*);
}
BENCHMARK_CAPTURE(Load, layers, Finder::Layers)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Load, regions, Finder::Regions)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace QuarnCore::Voxel::Data
