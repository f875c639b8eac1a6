#pragma once

#include "core/threading/atomic_range_value.h"

namespace QuarnCore::Voxel::Data {

// Counts the steps of a build on a range value, if the caller gave one.
class Progress {
 public:
  Progress(Concurrent::IRangeValue* range, int64_t steps) : range_(range) {
    if (!range_) return;
    range_->SetMax(steps, false);
    range_->SetMin(0);
    range_->SetValue(0);
  }

  void Step() const {
    if (range_) range_->Add(1);
  }
  void Finish() const {
    if (range_) range_->SetValue(range_->Max());
  }

 private:
  Concurrent::IRangeValue* const range_;
};

}  // namespace QuarnCore::Voxel::Data
