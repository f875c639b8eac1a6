#pragma once

#include <mutex>
#include <utility>

#include "core/collections/support/equality.h"
#include "core/event.h"

namespace QuarnCore {

// Something whose changes can be followed: handlers get the old and the new value.
template <class T>
class IStateReference {
 public:
  virtual ~IStateReference() = default;
  virtual T Value() const = 0;

  Event<T, T> OnChanged;

 protected:
  static bool StateEquals(const T& a, const T& b) { return DefaultEquals(a, b); }
  void OnStateChanged(const T& old_value, const T& new_value) { OnChanged(old_value, new_value); }
};

// A current state that belongs to one thread. An error of a handler passes to the caller after the value was stored.
template <class T>
class State : public IStateReference<T> {
 public:
  explicit State(T value = {}) : mValue(std::move(value)) {}

  T Value() const override { return mValue; }

  // True when the value differs from the present one, which it then replaces.
  virtual bool Update(const T& value) {
    if (this->StateEquals(mValue, value)) return false;
    Change(value);
    return true;
  }

  // True when the present value is the expected one. The handlers run even if the new value is the same.
  virtual bool CompareChangeState(const T& expect, const T& new_value) {
    if (!this->StateEquals(expect, mValue)) return false;
    Change(new_value);
    return true;
  }

 protected:
  virtual T Exchange(T value) { return std::exchange(mValue, std::move(value)); }

  T mValue;

 private:
  void Change(const T& value) {
    const T present = value;  // it may lie in what a handler changes
    const T before = Exchange(present);
    this->OnStateChanged(before, present);
  }
};

// A state that threads share: a change and its handlers are one step, which other threads wait for. A handler may
// change the state again. Reading does not wait for handlers.
template <class T>
class AtomicState : public State<T> {
 public:
  using State<T>::State;

  T Value() const override {
    std::lock_guard guard(value_lock_);
    return this->mValue;
  }
  bool Update(const T& value) override {
    std::lock_guard guard(change_lock_);
    return State<T>::Update(value);
  }
  bool CompareChangeState(const T& expect, const T& new_value) override {
    std::lock_guard guard(change_lock_);
    return State<T>::CompareChangeState(expect, new_value);
  }

 protected:
  T Exchange(T value) override {
    std::lock_guard guard(value_lock_);
    return std::exchange(this->mValue, std::move(value));
  }

 private:
  std::recursive_mutex change_lock_;
  mutable std::mutex value_lock_;
};

}  // namespace QuarnCore
