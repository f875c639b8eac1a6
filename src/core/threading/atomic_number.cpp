#include "core/threading/atomic_number.h"

#include <algorithm>
#include <concepts>
#include <utility>

#include "core/text/number_text.h"

namespace QuarnCore::Concurrent {

template <class T>
T AtomicNumber<T>::Value() const {
  std::lock_guard guard(lock_);
  return mValue;
}

template <class T>
T AtomicNumber<T>::GetAndSet(T val) {
  std::lock_guard guard(lock_);
  return std::exchange(mValue, val);
}

template <class T>
T AtomicNumber<T>::GetAndAdd(T delta) {
  std::lock_guard guard(lock_);
  return std::exchange(mValue, mValue + delta);
}

template <class T>
T AtomicNumber<T>::AddAndGet(T delta) {
  std::lock_guard guard(lock_);
  return mValue += delta;
}

template <class T>
bool AtomicNumber<T>::CompareAndSet(T expect, T update) {
  std::lock_guard guard(lock_);
  if (!(mValue == expect)) return false;
  mValue = update;
  return true;
}

template <class T>
AtomicNumber<T>& AtomicNumber<T>::operator+=(T value) {
  AddAndGet(value);
  return *this;
}

template <class T>
AtomicNumber<T>& AtomicNumber<T>::operator-=(T value) {
  AddAndGet(-value);
  return *this;
}

template <class T>
AtomicNumber<T>& AtomicNumber<T>::operator*=(T value) {
  std::lock_guard guard(lock_);
  mValue *= value;
  return *this;
}

template <class T>
AtomicNumber<T>& AtomicNumber<T>::operator/=(T value) {
  std::lock_guard guard(lock_);
  if constexpr (std::integral<T>) {
    if (value == 0) {
      mValue = 0;
      return *this;
    }
    if (std::signed_integral<T> && value == static_cast<T>(-1)) {
      mValue = -mValue;  // the processor refuses to divide the smallest value by -1
      return *this;
    }
  }
  mValue /= value;
  return *this;
}

template <class T>
std::string AtomicNumber<T>::ToString() const {
  return ToText(Value());
}

template class AtomicNumber<int32_t>;
template class AtomicNumber<int64_t>;
template class AtomicNumber<uint32_t>;
template class AtomicNumber<float>;

uint32_t IDGenerator::NextID() {
  std::lock_guard guard(lock_);
  return ++indexer;
}

uint32_t IDGenerator::Regist(uint32_t value) {
  std::lock_guard guard(lock_);
  indexer = std::max(indexer, value);
  return value;
}

}  // namespace QuarnCore::Concurrent
