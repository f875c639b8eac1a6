#pragma once

#include "geometry/space/scroll_view.h"

namespace QuarnCore::Space {

// Buffers exactly one cell more than the window on each axis and refills at every step from cell to cell. In a wrapping
// world its first buffered cell is wrapped too.
template <class T>
class CarmackScroll : public IScrollView<T> {
  using Base = IScrollView<T>;
  using typename Base::Cell;

 public:
  CarmackScroll(IScrollMap<T>& map, const Vector3& viewSize) : Base(map, viewSize, 1) {}

  Location3D CurrentViewLocatoin() const override { return {this->vMeta[0], this->vMeta[1], this->vMeta[2]}; }

 protected:
  void move(bool lazyInit, const Cell& step) override {
    const bool bySlices = lazyInit && this->IsWithinBuffer(step);
    for (int axis = 0; axis < 3; ++axis) {
      const int32_t d = step[axis];
      this->vBuff[axis] = this->cyc_buff(axis, this->vBuff[axis], d);
      this->vMeta[axis] = this->cyc_meta(axis, this->vMeta[axis], d);
      if (!bySlices) continue;
      for (int32_t i = 0; i < d; ++i) this->FillSlice(axis, this->buffCount[axis] - 1 - i);
      for (int32_t i = 0; i < -d; ++i) this->FillSlice(axis, i);
    }
    if (!bySlices) this->FillAll();
  }
};

}  // namespace QuarnCore::Space
