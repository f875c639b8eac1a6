#pragma once

#include "geometry/space/scroll_view.h"

namespace QuarnCore::Space {

// Buffers at least two cells more than the window on each axis, and refills only when the window leaves them. In a
// wrapping world the buffered range itself is not wrapped, only the cells asked for.
template <class T>
class LookRangeScroll : public IScrollView<T> {
  using Base = IScrollView<T>;
  using typename Base::Cell;

 public:
  LookRangeScroll(IScrollMap<T>& map, const Vector3& viewSize, int32_t buffSize)
      : Base(map, viewSize, CMath::Max(buffSize, 2)) {}

  Location3D CurrentViewLocatoin() const override { return {vView[0], vView[1], vView[2]}; }

 protected:
  void move(bool lazyInit, const Cell& step) override {
    if (!lazyInit || !this->IsWithinBuffer(step)) {
      this->vMeta = vView = this->CellOf(this->vViewPos);
      this->vBuff = {};
      this->FillAll();
      return;
    }
    for (int axis = 0; axis < 3; ++axis) {
      if (step[axis] != 0) MoveAxis(axis, step[axis]);
    }
  }

 private:
  void MoveAxis(int axis, int32_t step) {
    const int32_t count = this->buffCount[axis];
    vView[axis] += step;
    const int32_t below = vView[axis] - this->vMeta[axis];
    const int32_t above = below + this->viewCount[axis] - count;
    const int32_t shift = below < 0 ? below : above > 0 ? above : 0;
    this->vMeta[axis] += shift;
    this->vBuff[axis] = this->cyc_buff(axis, this->vBuff[axis], shift);
    // From the end that was reached inwards.
    for (int32_t i = 0; i < shift && i < count; ++i) this->FillSlice(axis, count - 1 - i);
    for (int32_t i = 0; i < -shift && i < count; ++i) this->FillSlice(axis, i);
  }

  Cell vView{};  // the first cell of the window
};

}  // namespace QuarnCore::Space
