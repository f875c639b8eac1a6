#include "core/threading/atomic_range_value.h"

#include "core/numbers/numbers.h"

namespace QuarnCore::Concurrent {
namespace {

template <class T>
double RateOf(const RangeValueOf<T>& range) {
  if (range.Max() == range.Min()) return 1;
  const auto min = static_cast<double>(range.Min());
  return (static_cast<double>(range.Value()) - min) / (static_cast<double>(range.Max()) - min);
}

}  // namespace

RangeValueOf<int64_t> AtomicRangeValue::Snapshot() const {
  const std::lock_guard lock(lock_);
  return range_;
}

int64_t AtomicRangeValue::Min() const {
  return Snapshot().Min();
}

int64_t AtomicRangeValue::Max() const {
  return Snapshot().Max();
}

int64_t AtomicRangeValue::Value() const {
  return Snapshot().Value();
}

float AtomicRangeValue::Rate() const {
  return static_cast<float>(RateOf(Snapshot()));
}

void AtomicRangeValue::SetRange(int64_t min, int64_t max, int64_t /*value*/) {
  const std::lock_guard lock(lock_);
  range_.SetRange(min, max);
}

void AtomicRangeValue::SetMin(int64_t min) {
  const std::lock_guard lock(lock_);
  range_.SetMin(min);
}

void AtomicRangeValue::SetMax(int64_t max, bool autoGenValue) {
  const std::lock_guard lock(lock_);
  const RangeValueOf<int64_t> before = range_;
  if (!range_.SetMax(max, false) || !autoGenValue) return;
  const double growth = static_cast<double>(max) / static_cast<double>(before.Max()) - 1;
  // The change counts from the value as it was before the new maximum cut it.
  RangeValueOf<int64_t> scaled(before.Value(), INT64_MIN, INT64_MAX);
  if (scaled.Add(TruncateToInt(growth * static_cast<double>(before.Value())))) range_.SetValue(scaled.Value());
}

bool AtomicRangeValue::SetValue(int64_t value) {
  const std::lock_guard lock(lock_);
  return range_.SetValue(value);
}

bool AtomicRangeValue::Add(int64_t add) {
  const std::lock_guard lock(lock_);
  return range_.Add(add);
}

std::string AtomicRangeValue::ToString() const {
  const auto range = Snapshot();
  return std::to_string(range.Value() - range.Min()) + "/" + std::to_string(range.Max() - range.Min());
}

std::string AtomicRangeValue::ToStringPercent() const {
  __extension__ using Wide = __int128;
  const auto range = Snapshot();
  const Wide span = Wide{range.Max()} - range.Min();
  return std::to_string(span == 0 ? 0 : static_cast<int64_t>((Wide{range.Value()} - range.Min()) * 100 / span)) + "%";
}

RangeValueOf<double> AtomicRangeValueF::Snapshot() const {
  const std::lock_guard lock(lock_);
  return range_;
}

double AtomicRangeValueF::Min() const {
  return Snapshot().Min();
}

double AtomicRangeValueF::Max() const {
  return Snapshot().Max();
}

double AtomicRangeValueF::Value() const {
  return Snapshot().Value();
}

double AtomicRangeValueF::Rate() const {
  return RateOf(Snapshot());
}

bool AtomicRangeValueF::SetMin(double min) {
  const std::lock_guard lock(lock_);
  return range_.SetMin(min);
}

bool AtomicRangeValueF::SetMax(double max, bool autoGenValue) {
  const std::lock_guard lock(lock_);
  return range_.SetMax(max, autoGenValue);
}

bool AtomicRangeValueF::SetValue(double value) {
  const std::lock_guard lock(lock_);
  return range_.SetValue(value);
}

bool AtomicRangeValueF::Add(double add) {
  const std::lock_guard lock(lock_);
  return range_.Add(add);
}

}  // namespace QuarnCore::Concurrent
