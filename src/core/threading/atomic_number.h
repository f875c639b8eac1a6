#pragma once

#include <concepts>
#include <cstdint>
#include <mutex>
#include <string>

namespace QuarnCore::Concurrent {

// A number that threads share. Every operation is one step under the cell's own lock. Integers wrap around; dividing
// one by 0 stores 0.
template <class T>
class AtomicNumber {
 public:
  explicit AtomicNumber(T value) : mValue(value) {}
  AtomicNumber(const AtomicNumber&) = delete;
  AtomicNumber& operator=(const AtomicNumber&) = delete;

  T Value() const;
  void SetValue(T value) { GetAndSet(value); }

  T GetAndSet(T val);
  T GetAndIncrement() { return GetAndAdd(1); }
  T GetAndDecrement() { return GetAndAdd(-1); }
  T GetAndAdd(T delta);
  T IncrementAndGet() requires std::integral<T> { return AddAndGet(1); }
  T DecrementAndGet() requires std::integral<T> { return AddAndGet(-1); }
  T AddAndGet(T delta);
  // An exact comparison: not-a-number equals nothing.
  bool CompareAndSet(T expect, T update);

  // All operators change this cell and give it back, also the plain ones: `cell + 1` adds 1 for every holder.
  AtomicNumber& operator+=(T value);
  AtomicNumber& operator-=(T value);
  AtomicNumber& operator*=(T value);
  AtomicNumber& operator/=(T value);
  AtomicNumber& operator+(T value) { return *this += value; }
  AtomicNumber& operator-(T value) { return *this -= value; }
  AtomicNumber& operator*(T value) { return *this *= value; }
  AtomicNumber& operator/(T value) { return *this /= value; }
  AtomicNumber& operator++() { return *this += 1; }
  AtomicNumber& operator--() { return *this -= 1; }
  AtomicNumber& operator++(int) { return *this += 1; }
  AtomicNumber& operator--(int) { return *this -= 1; }

  std::string ToString() const;

 private:
  mutable std::mutex lock_;
  T mValue;
};

extern template class AtomicNumber<int32_t>;
extern template class AtomicNumber<int64_t>;
extern template class AtomicNumber<uint32_t>;
extern template class AtomicNumber<float>;

using AtomicInteger = AtomicNumber<int32_t>;
using AtomicLong = AtomicNumber<int64_t>;
using AtomicUInt = AtomicNumber<uint32_t>;
using AtomicFloat = AtomicNumber<float>;

// Hands out 1, 2, 3 ..., and after 4294967295 goes on from 0.
class IDGenerator {
 public:
  uint32_t NextID();
  // Records an id chosen elsewhere, so that only larger ones are handed out; gives it back.
  uint32_t Regist(uint32_t value);

 private:
  std::mutex lock_;
  uint32_t indexer = 0;
};

}  // namespace QuarnCore::Concurrent
