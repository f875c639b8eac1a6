#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>

#include "core/numbers/range_value.h"

namespace QuarnCore::Concurrent {

// A value between two bounds, such as the progress of a long job.
class IRangeValue {
 public:
  virtual ~IRangeValue() = default;

  virtual int64_t Min() const = 0;
  virtual int64_t Max() const = 0;
  virtual int64_t Value() const = 0;
  // From 0 at the lower bound to 1 at the upper one; 1 when they are equal.
  virtual float Rate() const = 0;
  // Sets the bounds and cuts the held value to them; `value` is not applied.
  virtual void SetRange(int64_t min, int64_t max, int64_t value) = 0;
  virtual void SetMin(int64_t min) = 0;
  // With `autoGenValue` the value keeps its share of the maximum, as far as a change of 32 bits takes it.
  virtual void SetMax(int64_t max, bool autoGenValue) = 0;
  virtual bool SetValue(int64_t value) = 0;
  virtual bool Add(int64_t add) = 0;
};

// The rules of RangeValueOf for any number of threads: each operation is one step under the object's lock.
class AtomicRangeValue final : public IRangeValue {
 public:
  AtomicRangeValue(int64_t value, int64_t min, int64_t max) : range_(value, min, max) {}

  int64_t Min() const override;
  int64_t Max() const override;
  int64_t Value() const override;
  float Rate() const override;
  void SetRange(int64_t min, int64_t max, int64_t value) override;
  void SetMin(int64_t min) override;
  void SetMax(int64_t max, bool autoGenValue) override;
  bool SetValue(int64_t value) override;
  bool Add(int64_t add) override;

  // "3/10", both counted from the lower bound.
  std::string ToString() const;
  // "30%"; "0%" when the bounds are equal.
  std::string ToStringPercent() const;

  // For the owner, to ask a job to stop.
  std::atomic<bool> Break = false;

 private:
  RangeValueOf<int64_t> Snapshot() const;

  mutable std::mutex lock_;
  RangeValueOf<int64_t> range_;
};

class AtomicRangeValueF {
 public:
  AtomicRangeValueF(double value, double min, double max) : range_(value, min, max) {}

  double Min() const;
  double Max() const;
  double Value() const;
  double Rate() const;
  bool SetMin(double min);
  bool SetMax(double max, bool autoGenValue);
  bool SetValue(double value);
  bool Add(double add);

 private:
  RangeValueOf<double> Snapshot() const;

  mutable std::mutex lock_;
  RangeValueOf<double> range_;
};

}  // namespace QuarnCore::Concurrent
