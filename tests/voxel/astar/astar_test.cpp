/*
 * Tests the generic path search on tiny graphs of letters, where a path can be read as a word, and
 * on voxel worlds. LetterFinder builds its graph from strings, prepares the search and the areas
 * of connected nodes, and returns the path found as text. The kind of open list can be swapped,
 * which lets the same search run on TempMapNodeList, FastOpenList or the plain ScanList. Further
 * tests drive the open lists and the chains of way points directly.
 */
#include "voxel/astar/astar.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cfloat>
#include <deque>
#include <map>
#include <set>

#include "core/numbers/random.h"
#include "support/voxel/test_worlds.h"
#include "voxel/astar/fast_open_list.h"
#include "voxel/astar/temp_map_node_list.h"
#include "voxel/finders/voxel_astar.h"

namespace QuarnCore::Astar {
namespace {

// Steps cost 1 / weight, and nothing is estimated.
struct Letter : IMapNode {
  char name = 0;
  float weight = 1;
  int32_t area = 0;
  std::vector<IMapNode*> nexts;

  int32_t CloseAreaIndex() const override { return area; }
  void SetCloseAreaIndex(int32_t value) override { area = value; }
  Any Tag() const override { return {}; }
  void SetTag(const Any&) override {}
  std::span<IMapNode* const> Nexts() const override { return nexts; }
  bool TestCross(const IMapNode&) const override { return true; }
  // The comparison gives 0 for a node that is its own father and 1 otherwise. A weight of 0.5
  // makes a step cost 2; a weight of 0 makes it infinite, and 0 / 0 is not a number.
  float GetFatherG(const IMapNode& father) const override { return (&father != this) / weight; }
  float GetTargetH(const IMapNode&) const override { return 0; }
};

struct LetterPoint : IWayPointOf<Letter, LetterPoint> {
  using IWayPointOf::IWayPointOf;
  bool PosEquals(const LetterPoint* w) const override { return w->Node == Node; }
};

std::string Spelled(const Ref<LetterPoint>& path) {
  if (!path) return "none";
  std::string letters;
  for (const LetterPoint& point : *path) letters += point.Node->name;
  return letters;
}

struct LetterGraph : IAstarGraph<Letter> {
  // Must be a map or another container that never moves its elements, because nexts holds pointers
  // to them while more letters are added. It is mutable because the const ForEachNodes hands out
  // letters that can be changed.
  mutable std::map<char, Letter> letters;

  int32_t TotalNodeCount() const override { return static_cast<int32_t>(letters.size()); }
  void ForEachNodes(FunctionRef<void(Letter&)> action) const override {
    for (auto& entry : letters) action(entry.second);
  }
  void Dispose() override { letters.clear(); }
};

template <class List = TempMapNodeList>
struct LetterFinder : Astar<Letter, LetterPoint> {
  LetterGraph graph;
  std::vector<int32_t> areas;

  // Each text is a node, followed by its neighbours.
  LetterFinder(std::initializer_list<std::string> nodes) {
    // "BAC" creates B, A and C where they are new and leads from B to A and to C. Links go one
    // way: the way back needs a text of its own. The graph has to be complete before InitGraph and
    // InitCloseArea look at it.
    for (const std::string& node : nodes) {
      for (const char name : node) graph.letters[name].name = name;
      for (const char next : node.substr(1)) graph.letters[node[0]].nexts.push_back(&graph.letters[next]);
    }
    InitGraph(graph);
    areas = InitCloseArea(graph);
  }
  std::unique_ptr<IOpenList> GenOpenList() override { return std::make_unique<List>(); }
  Ref<LetterPoint> GenWayPoint(Letter& node) override { return New<LetterPoint>(&node); }
  std::string Find(char from, char to, const FindPathParams& args = {}) {
    return Spelled(FindPath(graph.letters[from], graph.letters[to], &args));
  }
};

TEST(AstarTest, FindsWholeAndPartialPaths) {
  LetterFinder finder{"AB", "BAC", "CBD", "DCE", "ED", "XY"};
  // Entry 0 is no area; the next two count the five letters A to E and the two letters X and Y.
  EXPECT_EQ(finder.areas, (std::vector{0, 5, 2}));
  EXPECT_EQ(finder.Find('A', 'E'), "ABCDE");
  EXPECT_EQ(finder.Find('C', 'C'), "C");
  // Different areas give no path at all. From Y nothing leads on, but X shares its area, so the
  // next search returns the partial path "Y".
  EXPECT_EQ(finder.Find('A', 'X'), "none");
  EXPECT_EQ(finder.Find('Y', 'X'), "Y");
  // The limit allows one step more than its number: -1 gives none, 0 gives A to B, and 2 gives
  // three steps, ending at D.
  EXPECT_EQ(finder.Find('A', 'E', {-1, {}}), "A");
  EXPECT_EQ(finder.Find('A', 'E', {0, {}}), "AB");
  EXPECT_EQ(finder.Find('A', 'E', {2, {}}), "ABCD");
  // An exception from the filter passes through the search, and the search after it must still
  // work.
  EXPECT_THROW(finder.Find('A', 'E', {9, [](auto&, auto&) -> bool { throw IOError("filter"); }}), IOError);
  EXPECT_EQ(finder.Find('E', 'A'), "EDCBA");
  finder.Dispose();
  EXPECT_TRUE(finder.graph.letters.empty());
}

// The first node examined moves on by one with each node expanded, and the order then runs
// backwards and wraps round. A's neighbours x, y, B are seen as x, B, y; B's start at y and give
// y, x, C; C's start at D and give D, y, x. This order decides between equal paths, so changing it
// changes results.
TEST(AstarTest, ExaminesNeighboursBackwardsFromARotatingStart) {
  LetterFinder finder{"AxyB", "BxyC", "CxyD"};
  std::string examined;
  const auto onlyCapitals = [&](const IMapNode& candidate, const IMapNode&) {
    examined += static_cast<const Letter&>(candidate).name;
    return examined.back() < 'a';
  };
  EXPECT_EQ(finder.Find('A', 'C', {9, onlyCapitals}), "ABC");
  EXPECT_EQ(examined, "xByyxCDyx");
}

// Stepping into C costs infinity, so the path stops at B. With C as the start it does not get
// beyond C, although D itself has a normal weight.
TEST(AstarTest, EndsWithItsPartialPathAtAWeightlessNode) {
  LetterFinder finder{"AB", "BC", "CD"};
  finder.graph.letters['C'].weight = 0;
  EXPECT_EQ(finder.Find('A', 'D'), "AB");
  EXPECT_EQ(finder.Find('C', 'D'), "C");
}

TEST(AstarTest, FastOpenListPopsByCostAndServesASearch) {
  FastOpenList list;
  Letter letter;
  std::vector<float> costs{5, 1, 9, 3, 3, 8, 2, 7, 0}, popped;
  for (const float cost : costs) {
    ITempMapNode& record = list.GenTempNode(letter);
    // The cost is set before Push, as the list places a record by it. The two costs of 3 are
    // equal, so the check compares costs and not records.
    record.F = cost;
    list.Push(record);
  }
  while (!list.IsEmpty()) popped.push_back(list.Pop()->F);
  std::sort(costs.begin(), costs.end());
  EXPECT_EQ(popped, costs);

  // The letters form a ring, so both ways round are open: A to D takes two steps through E and
  // three through B and C.
  LetterFinder<FastOpenList> finder{"ABE", "BAC", "CBD", "DCE", "EDA"};
  EXPECT_EQ(finder.Find('A', 'D'), "AED");
  EXPECT_EQ(finder.Find('B', 'D'), "BCD");
}

// What TempMapNodeList promises, in its plainest form: the first of the cheapest, by a scan in the order of pushing.
class ScanList : public IOpenList {
 public:
  // A deque keeps references to its elements valid when it grows at the end, so the records handed
  // out earlier stay usable.
  ITempMapNode& GenTempNode(IMapNode& node) override { return records_.emplace_back(node); }
  void Push(ITempMapNode& node) override {
    order_.push_back(&node);
    members_.insert(&node);
  }
  ITempMapNode* Pop() override {
    ITempMapNode* best = nullptr;
    for (ITempMapNode* record : order_) {
      // Strictly less, so the earliest pushed of equal costs wins. A record at FLT_MAX is never
      // chosen; if nothing cheaper is left, best stays null and the erasing below removes nothing.
      if (record->F < (best ? best->F : FLT_MAX)) best = record;
    }
    std::erase(order_, best);
    members_.erase(best);
    return best;
  }
  bool Contains(const ITempMapNode& temp) const override { return members_.contains(&temp); }
  // Nothing to do, as Pop reads the costs afresh each time.
  void ReSort(ITempMapNode&) override {}
  bool IsEmpty() const override { return order_.empty(); }
  // The records themselves stay, so references to them do not dangle after a Clear.
  void Clear() override { order_.clear(), members_.clear(); }
  void Cleanup() override {}

 private:
  std::deque<LinkTempMapNode> records_;
  std::vector<ITempMapNode*> order_;
  std::set<const ITempMapNode*> members_;
};

// The voxel finder with just its open list exchanged, so a difference in the paths can come only
// from the list.
struct ScanningFinder : Voxel::Data::PathFinder::VoxelAstar {
  explicit ScanningFinder(const Ref<Voxel::Data::VoxelTerrain3D>& ground) : VoxelAstar(ground) { InitGraph(graph); }
  std::unique_ptr<IOpenList> GenOpenList() override { return std::make_unique<ScanList>(); }
};

// Compares whole paths and not just costs: equal costs are common on voxels, and the two lists
// must break such ties alike. The random limits also cut searches short, so partial paths are
// compared as well.
TEST(AstarTest, TheHeapGivesThePathsOfAPlainScan) {
  using namespace Voxel::TestWorlds;
  for (uint64_t seed = 0; seed < 4; ++seed) {
    const auto world = Scattered(24, seed, 0.12 * static_cast<double>(seed), {.finder = Finder::Layers});
    ScanningFinder scanning(world->Terrain);
    PseudoRandom random(seed);
    for (int i = 0; i < 40; ++i) {
      const auto* from = world->Terrain->GetRandomLayer(random);
      const auto* to = world->Terrain->GetRandomLayer(random);
      const FindPathParams args{random.Next(150), {}};
      ASSERT_EQ(Positions(world->PathFinder->FindPathByLayer(from, to, &args)),
                Positions(scanning.FindPathByLayer(from, to, &args)));
    }
  }
}

// After the 1 is popped, the 9 is lowered to 5 and ties with the second record. It comes out first
// because it was pushed first, not because of when it changed.
TEST(AstarTest, ARecordKeepsItsTurnWhenItsCostChanges) {
  TempMapNodeList list;
  Letter letter;
  std::vector<ITempMapNode*> records;
  for (const float cost : {9.f, 5.f, 1.f, FLT_MAX}) {
    records.push_back(&list.GenTempNode(letter));
    records.back()->F = cost;
    list.Push(*records.back());
  }
  // Pushing a record that is already in the list is refused and leaves the order as it was.
  EXPECT_THROW(list.Push(*records[0]), Exception);
  EXPECT_EQ(list.Pop(), records[2]);
  records[0]->F = 5;
  list.ReSort(*records[0]);
  EXPECT_EQ(list.Pop(), records[0]);
  EXPECT_EQ(list.Pop(), records[1]);
  // The record at FLT_MAX stays in the list but is never handed out. A loop over Pop therefore has
  // to stop at null and cannot rely on IsEmpty.
  EXPECT_EQ(list.Pop(), nullptr);
  EXPECT_FALSE(list.IsEmpty());
}

TEST(WayPointTest, ChainsAreSplicedAndReleasedFromTheFront) {
  LetterFinder finder{"AB", "BC"};
  auto& letters = finder.graph.letters;
  Ref<LetterPoint> path = finder.FindPath(letters['A'], letters['C'], nullptr);
  // Splices B, C in after the first point, A, so the old rest B, C follows the inserted part.
  path->InsertNext(finder.FindPath(letters['B'], letters['C'], nullptr));
  EXPECT_EQ(Spelled(path), "ABCBC");
  EXPECT_EQ(path->Tail().Prev()->Prev(), path->ToArray()[2]);
  // Dropping the front releases A, and the new front must not keep a Prev that points to it.
  path = path->Next();
  EXPECT_EQ(path->Prev(), nullptr);

  // The vector holds zeros, so i is 0 each time and the loop appends 100,000 points for A.
  // Releasing such a chain by one nested destructor call per point would exhaust the stack.
  for (LetterPoint* tail = &path->Tail(); int i : std::vector<int>(100'000)) {
    tail->LinkNext(finder.GenWayPoint(letters['A' + i]));
    tail = tail->Next().get();
  }
  path = nullptr;  // without running out of stack
}

}  // namespace
}  // namespace QuarnCore::Astar
