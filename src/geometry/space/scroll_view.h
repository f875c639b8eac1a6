#pragma once

#include <array>

#include "core/disposable.h"
#include "core/event.h"
#include "geometry/space/grid_matrix.h"

namespace QuarnCore::Space {

using Geometry::BoundingBox;
using Geometry::Location3D;
using Geometry::RayCast;
using Geometry::Size3D;
using Geometry::Vector3;

// A large map of equal cells. Views also ask for cells past its edges, unless it wraps around.
template <class T>
class IScrollMap {
 public:
  virtual ~IScrollMap() = default;
  virtual bool IsInfinity() const = 0;  // the world has no edges that hold a view
  virtual bool IsSycMap() const = 0;    // the world wraps around
  virtual Vector3 GridSize() const = 0;
  virtual Size3D Length() const = 0;
  virtual T GetMetaData(int32_t x, int32_t y, int32_t z) = 0;
};

// A window that scrolls over a map and keeps the cells around it in a buffer made once. Moving it rewrites the cells
// that changed and tells which left and which entered. Derived classes decide when the buffer follows the window. Cells
// are visited with x outermost and z innermost. A view and its map belong to one thread.
template <class T>
class IScrollView : public Disposable {
 public:
  // (view, data, map cell). A buffer cell's first fill tells of leaving too: no data, cell (0, 0, 0).
  Event<IScrollView*, T, Location3D> OnEnterView;
  Event<IScrollView*, T, Location3D> OnLeaveView;

  const Vector3& GridSize() const { return gridSize; }
  const Vector3& ViewSize() const { return viewSize; }
  const Vector3& ViewSizeHalf() const { return viewSizeHalf; }
  IScrollMap<T>& Meta() const { return meta; }
  // The centre of the window, and its box, in world units.
  Vector3 ViewPosition() const { return vViewPos + viewSizeHalf; }
  BoundingBox ViewBounds() const { return {vViewPos, vViewPos + viewSize}; }
  virtual Location3D CurrentViewLocatoin() const = 0;

  // Puts the centre of the window at a place.
  void SetViewPos(const Vector3& pos) { MoveViewPos(pos - viewSizeHalf - vViewPos); }
  // Unless the world is infinite the window stays inside it.
  void MoveViewPos(const Vector3& offset) {
    const Cell from = CellOf(vViewPos);
    vViewPos += offset;
    if (!isWorldInfinity) {
      vViewPos = Vector3::Min(Vector3::Max(vViewPos, Vector3::Zero), totalWorldSize - viewSize);
    }
    const Cell to = CellOf(vViewPos);
    move(std::exchange(lazyInit, true), {ClampToInt(int64_t{to[0]} - from[0]), ClampToInt(int64_t{to[1]} - from[1]),
                                         ClampToInt(int64_t{to[2]} - from[2])});
  }

  // The data of a map cell, when the buffer holds it.
  virtual bool TryGetMapBuff(int32_t x, int32_t y, int32_t z, T& data) const {
    const Cell cell{x, y, z};
    Cell slot;
    data = T();
    for (int axis = 0; axis < 3; ++axis) {
      const int64_t index = int64_t{cell[axis]} - vMeta[axis];
      if (!lazyInit || index < 0 || index >= buffCount[axis]) return false;
      slot[axis] = cyc_buff(axis, vBuff[axis], static_cast<int32_t>(index));
    }
    data = buff.At(slot).data;
    return true;
  }
  bool TryGetMapBuff(const Location3D& loc, T& data) const { return TryGetMapBuff(loc.X, loc.Y, loc.Z, data); }
  bool TryGetMapBuffByPos(const Vector3& pos, T& data) const {
    const Cell cell = CellOf(pos);
    return TryGetMapBuff(cell[0], cell[1], cell[2], data);
  }
  bool IsInView(int32_t x, int32_t y, int32_t z) const {
    T data;
    return TryGetMapBuff(x, y, z, data);
  }
  bool IsInView(const Location3D& loc) const { return IsInView(loc.X, loc.Y, loc.Z); }

  // `action(data, bx, by, bz)` with the indices in the buffer.
  template <class Action>
  void ForEachBuffer(Action&& action) {
    lazy_init();
    ForEachSlot([&](const BuffT& cell, const Cell& slot) {
      action(cell.data, slot[0], slot[1], slot[2]);
      return false;
    });
  }
  // `action(data, x, y, z)` with the map cell; stops and answers true when the action does.
  template <class Action>
  bool ForEachWorldBuffer(Action&& action) {
    lazy_init();
    return ForEachSlot([&](const BuffT& cell, const Cell&) { return action(cell.data, cell.X, cell.Y, cell.Z); });
  }
  // The same for the buffered cells that a box of the world touches.
  template <class Action>
  bool ForEachWorldBuffer(const BoundingBox& box, Action&& action) {
    lazy_init();
    Cell first = CellOf(box.Min);
    Cell last = CellOf(box.Max);
    for (int axis = 0; axis < 3; ++axis) {
      first[axis] = CMath::Max(first[axis], vMeta[axis]);
      last[axis] = CMath::Min(last[axis], vMeta[axis] + buffCount[axis] - 1);
    }
    T data;
    for (int32_t x = first[0]; x <= last[0]; ++x) {
      for (int32_t y = first[1]; y <= last[1]; ++y) {
        for (int32_t z = first[2]; z <= last[2]; ++z) {
          if (TryGetMapBuff(x, y, z, data) && action(data, x, y, z)) return true;
        }
      }
    }
    return false;
  }
  // `action(data, corner)` with each cell's lowest corner relative to the window.
  template <class Action>
  bool Visit(Action&& action) {
    const Vector3 origin = vViewPos;
    return ForEachWorldBuffer([&](const T& data, int32_t x, int32_t y, int32_t z) {
      return action(data, gridSize * Vector3(Location3D(x, y, z)) - origin);
    });
  }
  template <class Action>
  bool TryRayCastMap(AbstractCollectionPool& pool, const RayCast& ray, Action&& action, T& result_touch) {
    const auto lookUp = [this](int32_t x, int32_t y, int32_t z, T& data) { return TryGetMapBuff(x, y, z, data); };
    return GridMatrix::TryRayCast3D(pool, lookUp, meta.GridSize(), ray, action, result_touch);
  }

 protected:
  // One value per axis: x, y, z.
  using Cell = std::array<int32_t, 3>;

  struct BuffT {
    bool dummy = true;  // never filled
    int32_t X = 0;
    int32_t Y = 0;
    int32_t Z = 0;
    T data{};

    Location3D WorldLocation() const { return {X, Y, Z}; }
    // False when the cell holds that map cell already.
    bool TryFill(const T& value, const Cell& cell, T& old) {
      old = T();
      if (!dummy && X == cell[0] && Y == cell[1] && Z == cell[2]) return false;
      old = std::exchange(data, value);
      X = cell[0], Y = cell[1], Z = cell[2];
      dummy = false;
      return true;
    }
  };

  IScrollView(IScrollMap<T>& map, const Vector3& size, int32_t buffSize)
      : meta(map),
        gridSize(map.GridSize()),
        viewSize(size),
        viewSizeHalf(size / 2),
        totalWorldSize(gridSize * Vector3(map.Length())),
        isWorldCyc(map.IsSycMap()),
        isWorldInfinity(map.IsInfinity()),
        metaCount{map.Length().X, map.Length().Y, map.Length().Z},
        viewCount{CellsTouched(size.X / gridSize.X), CellsTouched(size.Y / gridSize.Y),
                  CellsTouched(size.Z / gridSize.Z)},
        buffCount{CMath::Min(buffSize + viewCount[0], metaCount[0]), CMath::Min(buffSize + viewCount[1], metaCount[1]),
                  CMath::Min(buffSize + viewCount[2], metaCount[2])},
        buff(buffCount) {}

  // Follows the window, which moved by so many cells. Before the first fill everything is to be filled.
  virtual void move(bool lazyInit, const Cell& step) = 0;

  void Disposing() override {
    ForEachSlot([&](const BuffT& cell, const Cell&) {
      OnLeaveView(this, cell.data, cell.WorldLocation());
      return false;
    });
    OnLeaveView.Clear();
    OnEnterView.Clear();
  }

  void lazy_init() {
    if (!std::exchange(lazyInit, true)) move(false, {});
  }
  Cell CellOf(const Vector3& p) const {
    return {CMath::CycDiv(p.X, gridSize.X), CMath::CycDiv(p.Y, gridSize.Y), CMath::CycDiv(p.Z, gridSize.Z)};
  }
  int32_t cyc_buff(int axis, int32_t v, int32_t add) const { return CMath::CycNum(v, add, buffCount[axis]); }
  int32_t cyc_meta(int axis, int32_t v, int32_t add) const {
    return isWorldCyc ? CMath::CycNum(v, add, metaCount[axis]) : v + add;
  }

  const T& GetBuff(int32_t bx, int32_t by, int32_t bz) const { return buff(bx, by, bz).data; }
  bool TryFillBuff(const Cell& cell, const Cell& slot) {
    const T data = meta.GetMetaData(cell[0], cell[1], cell[2]);
    BuffT& place = buff.At(slot);
    const Location3D previous = place.WorldLocation();
    T old;
    if (!place.TryFill(data, cell, old)) return false;
    OnLeaveView(this, old, previous);
    OnEnterView(this, data, Location3D(cell[0], cell[1], cell[2]));
    return true;
  }

  // Fills every buffer cell whose offsets from the first buffered one lie in [from, to).
  void Fill(const Cell& from, const Cell& to) {
    for (int32_t i = from[0]; i < to[0]; ++i) {
      for (int32_t j = from[1]; j < to[1]; ++j) {
        for (int32_t k = from[2]; k < to[2]; ++k) {
          TryFillBuff({cyc_meta(0, vMeta[0], i), cyc_meta(1, vMeta[1], j), cyc_meta(2, vMeta[2], k)},
                      {cyc_buff(0, vBuff[0], i), cyc_buff(1, vBuff[1], j), cyc_buff(2, vBuff[2], k)});
        }
      }
    }
  }
  void FillAll() { Fill({}, buffCount); }
  // One slice across an axis, over the other axes' ranges as they stand.
  void FillSlice(int axis, int32_t offset) {
    Cell from{};
    Cell to = buffCount;
    from[axis] = offset;
    to[axis] = offset + 1;
    Fill(from, to);
  }
  // Whether the buffer can follow a step slice by slice.
  bool IsWithinBuffer(const Cell& step) const {
    for (int axis = 0; axis < 3; ++axis) {
      if (step[axis] <= -buffCount[axis] || step[axis] >= buffCount[axis]) return false;
    }
    return true;
  }

  IScrollMap<T>& meta;
  const Vector3 gridSize;
  const Vector3 viewSize;
  const Vector3 viewSizeHalf;
  const Vector3 totalWorldSize;
  const bool isWorldCyc;
  const bool isWorldInfinity;
  const Cell metaCount;
  const Cell viewCount;  // cells that a window can touch
  const Cell buffCount;
  Array3D<BuffT> buff;  // a ring on each axis
  Cell vMeta{};         // the first buffered map cell
  Cell vBuff{};         // and its index in the buffer
  Vector3 vViewPos;     // the lowest corner of the window
  bool lazyInit = false;

 private:
  static int32_t CellsTouched(float cells) { return ClampToInt(int64_t{TruncateToInt(std::ceil(cells))} + 1); }

  template <class Stop>
  bool ForEachSlot(Stop stop) const {
    Cell slot;
    for (slot[0] = 0; slot[0] < buffCount[0]; ++slot[0]) {
      for (slot[1] = 0; slot[1] < buffCount[1]; ++slot[1]) {
        for (slot[2] = 0; slot[2] < buffCount[2]; ++slot[2]) {
          if (stop(buff.At(slot), slot)) return true;
        }
      }
    }
    return false;
  }
};

}  // namespace QuarnCore::Space
