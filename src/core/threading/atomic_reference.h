#pragma once

#include <concepts>
#include <mutex>
#include <string>
#include <utility>

#include "core/collections/support/equality.h"
#include "core/collections/support/present.h"
#include "core/errors.h"
#include "core/text/text_arg.h"

namespace QuarnCore::Concurrent {

// A value that threads replace, test and replace, or create on first need. Every operation, its callbacks included,
// is one step under the holder's lock: a callback may use the holder, but must not wait for a thread that needs it.
template <class T>
class AtomicReference {
 public:
  explicit AtomicReference(T data = {}) : mData(std::move(data)) {}
  AtomicReference(const AtomicReference&) = delete;
  AtomicReference& operator=(const AtomicReference&) = delete;

  T Value() const {
    std::lock_guard guard(lock_);
    return mData;
  }
  void SetValue(T data) { GetAndSet(std::move(data)); }

  // True when the data differed from the held value and took its place.
  bool Update(T data) {
    std::unique_lock guard(lock_);
    return !DefaultEquals(data, mData) && Replace(guard, data);
  }

  // Creates the value when the holder is empty; `exist` tells whether it was there.
  template <std::invocable Create>
  T GetOrCreate(bool& exist, Create create) {
    std::lock_guard guard(lock_);
    exist = !IsNone(mData);
    if (!exist) mData = create();
    return mData;
  }
  template <std::invocable Create>
  T GetOrCreate(Create create) {
    bool exist;
    return GetOrCreate(exist, std::move(create));
  }

  T GetAndSet(T data) {
    std::lock_guard guard(lock_);
    return std::exchange(mData, std::move(data));
  }

  // Always stores what `func` makes of the held value, and gives it.
  template <std::invocable<const T&> Func>
  T TryUpdate(Func func) {
    std::unique_lock guard(lock_);
    T data = func(std::as_const(mData));
    T result = data;
    Replace(guard, data);
    return result;
  }

  // Replaces the held value when it is accepted; `exist` receives the value before, or an empty one.
  template <std::predicate<const T&> Expect>
  bool CompareAndSet(Expect expect, T& exist, T update) {
    std::unique_lock guard(lock_);
    const bool accepted = expect(std::as_const(mData));
    exist = accepted ? mData : T{};
    return accepted && Replace(guard, update);
  }
  template <std::predicate<const T&> Expect>
  bool CompareAndSet(Expect expect, T update) {
    std::unique_lock guard(lock_);
    return expect(std::as_const(mData)) && Replace(guard, update);
  }
  // The expected value must not be empty.
  bool CompareAndSet(const T& expect, T update) {
    std::unique_lock guard(lock_);
    return Matches(expect) && Replace(guard, update);
  }
  bool CompareNotAndSet(const T& expect, T update) {
    std::unique_lock guard(lock_);
    return !Matches(expect) && Replace(guard, update);
  }

  std::string ToString() const { return TextArg(Value()).ToString(); }

 private:
  bool Matches(const T& expect) const {
    if (IsNone(expect)) throw NullReferenceError("There is no expected value to compare with");
    return DefaultEquals(expect, mData);
  }
  // The old value goes with `data`, after the lock.
  bool Replace(std::unique_lock<std::recursive_mutex>& guard, T& data) {
    std::swap(mData, data);
    guard.unlock();
    return true;
  }

  mutable std::recursive_mutex lock_;
  T mData;
};

}  // namespace QuarnCore::Concurrent
