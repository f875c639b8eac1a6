#pragma once

#include <memory>
#include <utility>

#include "core/event.h"
#include "geometry/cmath.h"
#include "geometry/space/space_cell.h"

namespace QuarnCore::Space {

// A uniform grid over the ground that indexes objects by position, so that a question about a neighbourhood looks at a
// few cells only. Moving an object and visiting objects allocate nothing. The cells are made by `Init`, right after
// construction, so that derived grids can make their own kinds.
//
// The order of every walk is behaviour: within a cell the oldest member first; around a position its own cell, then the
// neighbours from the last to the first; rectangles with x outside and y inside, both ascending.
// Off the grid there is no cell: lookups answer null, walks visit nothing.
template <class TAG>
class SpaceDivision {
 public:
  using SpaceCellNode = Space::SpaceCellNode<TAG>;
  using SpaceUserTag = Space::SpaceUserTag<TAG>;

  static constexpr std::pair<int32_t, int32_t> NEAR_TABLE[8] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0},
                                                                {1, 0},   {-1, 1}, {0, 1},  {1, 1}};

  const float SpaceCellW;
  const float SpaceCellH;
  const int32_t SpaceXCount;
  const int32_t SpaceYCount;

  // The handle that moved, the cell it joined and the cell it left; either may be null.
  Event<SpaceUserTag*, SpaceCellNode*, SpaceCellNode*> OnObjectSwapped;

  SpaceDivision(float total_w, float total_h, float cellSizeW, float cellSizeH)
      : SpaceCellW(cellSizeW),
        SpaceCellH(cellSizeH),
        SpaceXCount(CMath::RoundMod(total_w, cellSizeW)),
        SpaceYCount(CMath::RoundMod(total_h, cellSizeH)),
        SpaceMatrix(SpaceXCount, SpaceYCount) {}
  SpaceDivision(const SpaceDivision&) = delete;
  SpaceDivision& operator=(const SpaceDivision&) = delete;
  virtual ~SpaceDivision() = default;

  virtual void Init() {
    for (int32_t cx = 0; cx < SpaceXCount; ++cx) {
      for (int32_t cy = 0; cy < SpaceYCount; ++cy) SpaceMatrix(cx, cy) = CreateSpaceCellNode(cx, cy);
    }
    for (const auto& cell : SpaceMatrix) {
      for (const auto& [dx, dy] : NEAR_TABLE) {
        if (SpaceCellNode* near = GetSpaceCell(cell->six + dx, cell->siy + dy)) cell->nears[cell->nearCount++] = near;
      }
    }
  }
  // Drops the subscribers and puts every handle out of its cell.
  virtual void Dispose() {
    OnObjectSwapped.Clear();
    for (const auto& cell : SpaceMatrix) {
      if (cell) cell->Dispose();
    }
  }
  virtual std::unique_ptr<SpaceCellNode> CreateSpaceCellNode(int32_t cx, int32_t cy) {
    return std::make_unique<SpaceCellNode>(cx, cy);
  }
  virtual std::unique_ptr<SpaceUserTag> CreateUserTag(TAG& obj) { return std::make_unique<SpaceUserTag>(obj); }

  // ---- Cells by index and by position ----

  SpaceCellNode* GetSpaceCell(int32_t cx, int32_t cy) const {
    if (cx < 0 || cx >= SpaceXCount || cy < 0 || cy >= SpaceYCount) return nullptr;
    return SpaceMatrix.begin()[cx * SpaceYCount + cy].get();
  }
  SpaceCellNode* GetSpaceCellNodeByBlock(int32_t cx, int32_t cy) const { return GetSpaceCell(cx, cy); }
  // Indices truncate toward zero: up to one cell below 0 belongs to the first column or row.
  SpaceCellNode* GetSpaceCellNode(float x, float y) const { return GetSpaceCell(ToCellX(x), ToCellY(y)); }
  void ListSpaceCellNodes(ArrayList<SpaceCellNode*>& list) const {
    for (const auto& cell : SpaceMatrix) list.Add(cell.get());
  }

  // ---- Ranges of cell indices, inclusive ----
  // Lower ends are raised to 0 and upper ends lowered to the last cell, so a range that misses the grid is empty.

  // Not limited to the grid.
  void Clamp(float x, float y, int32_t& cx, int32_t& cy) const {
    cx = ToCellX(x);
    cy = ToCellY(y);
  }
  void Clamp(int32_t x, int32_t y, int32_t r, int32_t& cx1, int32_t& cy1, int32_t& cx2, int32_t& cy2) const {
    Limit(int64_t{x} - r, int64_t{y} - r, int64_t{x} + r, int64_t{y} + r, cx1, cy1, cx2, cy2);
  }
  void Clamp(int32_t& x1, int32_t& y1, int32_t& x2, int32_t& y2) const {
    Order(x1, y1, x2, y2);
    Limit(x1, y1, x2, y2, x1, y1, x2, y2);
  }
  void Clamp(float x, float y, float r, int32_t& cx1, int32_t& cy1, int32_t& cx2, int32_t& cy2) const {
    LimitCells(x - r, y - r, x + r, y + r, 0, cx1, cy1, cx2, cy2);
  }
  void Clamp(float x1, float y1, float x2, float y2, int32_t& cx1, int32_t& cy1, int32_t& cx2, int32_t& cy2) const {
    Order(x1, y1, x2, y2);
    LimitCells(x1, y1, x2, y2, 0, cx1, cy1, cx2, cy2);
  }
  // With one more cell on every side.
  void ClampNear(float x, float y, float r, int32_t& cx1, int32_t& cy1, int32_t& cx2, int32_t& cy2) const {
    LimitCells(x - r, y - r, x + r, y + r, 1, cx1, cy1, cx2, cy2);
  }
  void ClampNear(float x1, float y1, float x2, float y2, int32_t& cx1, int32_t& cy1, int32_t& cx2, int32_t& cy2) const {
    Order(x1, y1, x2, y2);
    LimitCells(x1, y1, x2, y2, 1, cx1, cy1, cx2, cy2);
  }

  // ---- Membership and marks ----

  // Moves the handle to the cell of (x, y), off the grid to none. False when that is where it was.
  bool SwapSpace(SpaceUserTag& obj, float x, float y, bool posDirty) {
    if (posDirty) m_PosDirty = true;
    SpaceCellNode* const old_node = obj.SpaceCell();
    SpaceCellNode* const new_node = GetSpaceCellNode(x, y);
    if (old_node == new_node) return false;
    if (old_node) old_node->Remove(obj, posDirty);
    if (new_node) new_node->Add(obj, posDirty);
    OnObjectSwapped(&obj, new_node, old_node);
    return true;
  }
  // Takes the handle off the grid.
  void ClearSpace(SpaceUserTag& old_cell) {
    if (SpaceCellNode* const node = old_cell.SpaceCell()) {
      node->Remove(old_cell, true);
      OnObjectSwapped(&old_cell, nullptr, node);
    }
    m_PosDirty = true;
  }

  // Marks tell whether anything near a place changed since they were last cleared; only the owner clears them.
  void MarkPosDirty() { m_PosDirty = true; }
  void MarkPosDirty(SpaceUserTag& old_cell) {
    if (old_cell.SpaceCell()) old_cell.SpaceCell()->MarkPosDirty();
    m_PosDirty = true;
  }
  void ClearPosDirty() {
    m_PosDirty = false;
    for (const auto& cell : SpaceMatrix) {
      if (cell) cell->ClearPosDirty();
    }
  }
  bool IsNearPosDirty() const { return m_PosDirty; }
  bool IsNearPosDirty(float x, float y) const { return m_PosDirty && ForEachNearSpaceCellNodes(x, y, kIsDirty); }
  bool IsNearPosDirty(float x, float y, float r) const {
    if (IsWithinOneCell(r)) return IsNearPosDirty(x, y);
    return m_PosDirty && ForEachNearSpaceCellNodes(x, y, r, kIsDirty);
  }
  bool IsNearPosDirty(float x1, float y1, float x2, float y2) const {
    return m_PosDirty && ForEachNearSpaceCellNodesRect(x1, y1, x2, y2, kIsDirty);
  }

  // ---- Visits of cells ----
  // `bool(SpaceCellNode&)` stops at the first cell for which it answers true, which is the result;
  // `void(SpaceCellNode&)` sees them all, and the result is null.

  template <class Indexer>
  SpaceCellNode* ForEachSpaceCellNodes(Indexer&& indexer) const {
    return WalkCells(0, 0, SpaceXCount - 1, SpaceYCount - 1, indexer);
  }
  template <class Indexer>
  SpaceCellNode* ForEachSpaceCellNodes(int32_t x, int32_t y, int32_t r, Indexer&& indexer) const {
    int32_t cx1, cy1, cx2, cy2;
    Clamp(x, y, r, cx1, cy1, cx2, cy2);
    return WalkCells(cx1, cy1, cx2, cy2, indexer);
  }
  template <class Indexer>
  SpaceCellNode* ForEachSpaceCellNodes(int32_t x1, int32_t y1, int32_t x2, int32_t y2, Indexer&& indexer) const {
    Clamp(x1, y1, x2, y2);
    return WalkCells(x1, y1, x2, y2, indexer);
  }
  // The position's cell, then its neighbours.
  template <class Indexer>
  SpaceCellNode* ForEachNearSpaceCellNodes(float x, float y, Indexer&& indexer) const {
    SpaceCellNode* const cell = GetSpaceCellNode(x, y);
    if (!cell || StopsAtCell(indexer, *cell)) return cell;
    return cell->FindNear([&](SpaceCellNode& near) { return StopsAtCell(indexer, near); });
  }
  template <class Indexer>
  SpaceCellNode* ForEachNearSpaceCellNodes(float x, float y, float r, Indexer&& indexer) const {
    int32_t cx1, cy1, cx2, cy2;
    ClampNear(x, y, r, cx1, cy1, cx2, cy2);
    return WalkCells(cx1, cy1, cx2, cy2, indexer);
  }
  template <class Indexer>
  SpaceCellNode* ForEachNearSpaceCellNodesRect(float x1, float y1, float x2, float y2, Indexer&& indexer) const {
    int32_t cx1, cy1, cx2, cy2;
    ClampNear(x1, y1, x2, y2, cx1, cy1, cx2, cy2);
    return WalkCells(cx1, cy1, cx2, cy2, indexer);
  }

  // ---- Visits of the objects that are a T ----
  // `void(T&, bool& cancel)` gives whether it was cancelled, `bool(T&)` the first object for which it answered true, or
  // null.

  template <class T = TAG, class Indexer>
  auto ForEachNearObjects(float x, float y, Indexer&& indexer) const {
    return WalkObjects<T>(indexer, [&](auto&& inCell) { ForEachNearSpaceCellNodes(x, y, inCell); });
  }
  template <class T = TAG, class Indexer>
  auto ForEachNearObjects(float x, float y, float r, Indexer&& indexer) const {
    return WalkObjects<T>(indexer, [&](auto&& inCell) {
      if (IsWithinOneCell(r)) {
        ForEachNearSpaceCellNodes(x, y, inCell);
      } else {
        ForEachNearSpaceCellNodes(x, y, r, inCell);
      }
    });
  }
  template <class T = TAG, class Indexer>
  auto ForEachNearObjectsRect(float x1, float y1, float x2, float y2, Indexer&& indexer) const {
    return WalkObjects<T>(indexer, [&](auto&& inCell) { ForEachNearSpaceCellNodesRect(x1, y1, x2, y2, inCell); });
  }
  // The rectangle grown by `wide`, and by one more cell.
  template <class T = TAG, class Indexer>
  auto ForEachNearObjectsRectWide(float x1, float y1, float x2, float y2, float wide, Indexer&& indexer) const {
    Order(x1, y1, x2, y2);
    int32_t cx1, cy1, cx2, cy2;
    Limit(TruncateToInt((x1 - wide) / SpaceCellW - 1), TruncateToInt((y1 - wide) / SpaceCellH - 1),
          TruncateToInt((x2 + wide) / SpaceCellW + 1), TruncateToInt((y2 + wide) / SpaceCellH + 1), cx1, cy1, cx2, cy2);
    return WalkObjects<T>(indexer, [&](auto&& inCell) { WalkCells(cx1, cy1, cx2, cy2, inCell); });
  }
  // Room for the objects around a position, for a list that is to take them.
  int32_t GetNearObjectsCapacity(float x, float y) const {
    int32_t count = 0;
    ForEachNearSpaceCellNodes(x, y, [&](SpaceCellNode& cell) { count += cell.Count(); });
    return CMath::Max(count, 10);
  }

 protected:
  Array2D<std::unique_ptr<SpaceCellNode>> SpaceMatrix;
  bool m_PosDirty = true;

 private:
  static constexpr auto kIsDirty = [](SpaceCellNode& cell) { return cell.IsPosDirty(); };

  int32_t ToCellX(float x) const { return TruncateToInt(x / SpaceCellW); }
  int32_t ToCellY(float y) const { return TruncateToInt(y / SpaceCellH); }
  bool IsWithinOneCell(float r) const { return r < SpaceCellW && r < SpaceCellH; }

  template <class N>
  static void Order(N& x1, N& y1, N& x2, N& y2) {
    if (x2 < x1) std::swap(x1, x2);
    if (y2 < y1) std::swap(y1, y2);
  }
  void LimitCells(float x1, float y1, float x2, float y2, int64_t more, int32_t& cx1, int32_t& cy1, int32_t& cx2,
                  int32_t& cy2) const {
    Limit(ToCellX(x1) - more, ToCellY(y1) - more, ToCellX(x2) + more, ToCellY(y2) + more, cx1, cy1, cx2, cy2);
  }
  void Limit(int64_t x1, int64_t y1, int64_t x2, int64_t y2, int32_t& cx1, int32_t& cy1, int32_t& cx2,
             int32_t& cy2) const {
    cx1 = ClampToInt(x1 < 0 ? 0 : x1);
    cy1 = ClampToInt(y1 < 0 ? 0 : y1);
    cx2 = ClampToInt(x2 < SpaceXCount ? x2 : SpaceXCount - 1);
    cy2 = ClampToInt(y2 < SpaceYCount ? y2 : SpaceYCount - 1);
  }

  template <class Indexer>
  static bool StopsAtCell(Indexer& indexer, SpaceCellNode& cell) {
    if constexpr (std::is_void_v<std::invoke_result_t<Indexer&, SpaceCellNode&>>) {
      indexer(cell);
      return false;
    } else {
      return indexer(cell);
    }
  }
  template <class Indexer>
  SpaceCellNode* WalkCells(int32_t cx1, int32_t cy1, int32_t cx2, int32_t cy2, Indexer& indexer) const {
    for (int32_t cx = cx1; cx <= cx2; ++cx) {
      for (int32_t cy = cy1; cy <= cy2; ++cy) {
        SpaceCellNode* const cell = GetSpaceCell(cx, cy);
        if (cell && StopsAtCell(indexer, *cell)) return cell;
      }
    }
    return nullptr;
  }
  template <class T, class Indexer, class Walk>
  static auto WalkObjects(Indexer& indexer, Walk walk) {
    T* stoppedAt = nullptr;
    auto inCell = [&](SpaceCellNode& cell) {
      stoppedAt = cell.template ForEachChild<T>([&](T& obj) { return Visits::Stops(indexer, obj); });
      return stoppedAt != nullptr;
    };
    walk(inCell);
    return Visits::Answer<Indexer>(stoppedAt);
  }
};

}  // namespace QuarnCore::Space
