#pragma once

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>

namespace QuarnCore {

// Text is UTF-8 in a std::string. `Text` is used where none and empty differ: on the wire, in records, in files.
// An unpaired surrogate is kept as its own three bytes, so that it survives a round trip.
using Text = std::optional<std::string>;

// Raise the NullReferenceError and the InvalidCastError, out of the way of the code that checks.
[[noreturn, gnu::cold]] void FailNullReference();
[[noreturn, gnu::cold]] void FailInvalidCast();

// What a pointer points to; none is a NullReferenceError.
template <class T>
[[gnu::always_inline]] inline T& Required(T* object) {
  if (!object) [[unlikely]] {
    FailNullReference();
  }
  return *object;
}

// Class objects, lists, maps and arrays held by records are shared, counted and may be none.
// A copy of the holder shares them; only a clone makes new ones. Following none is a NullReferenceError.
template <class T>
class Ref : public std::shared_ptr<T> {
 public:
  using std::shared_ptr<T>::shared_ptr;
  constexpr Ref() noexcept = default;
  Ref(const std::shared_ptr<T>& shared) noexcept : std::shared_ptr<T>(shared) {}
  Ref(std::shared_ptr<T>&& shared) noexcept : std::shared_ptr<T>(std::move(shared)) {}

  T* operator->() const { return std::addressof(Required(this->get())); }
  std::add_lvalue_reference_t<T> operator*() const { return Required(this->get()); }
};

template <class T>
class WeakRef : public std::weak_ptr<T> {
 public:
  using std::weak_ptr<T>::weak_ptr;
  constexpr WeakRef() noexcept = default;
  WeakRef(std::weak_ptr<T> weak) noexcept : std::weak_ptr<T>(std::move(weak)) {}

  Ref<T> lock() const noexcept { return std::weak_ptr<T>::lock(); }
};
template <class T>
WeakRef(std::shared_ptr<T>) -> WeakRef<T>;

template <class T>
inline constexpr bool kIsRef = false;
template <class T>
inline constexpr bool kIsRef<Ref<T>> = true;

template <class T, class... Args>
Ref<T> New(Args&&... args) {
  return std::make_shared<T>(std::forward<Args>(args)...);
}

// The object as a T; none when it is none or no T.
template <class T, class From>
Ref<T> As(const std::shared_ptr<From>& object) {
  return std::dynamic_pointer_cast<T>(object);
}

// The object as a T; none stays none, and one that is no T is an InvalidCastError.
template <class T, class From>
Ref<T> Cast(const std::shared_ptr<From>& object) {
  Ref<T> cast = As<T>(object);
  if (object && !cast) FailInvalidCast();
  return cast;
}

// For an object that is known to be a T, or none.
template <class T, class From>
Ref<T> StaticCast(std::shared_ptr<From> object) {
  return std::static_pointer_cast<T>(std::move(object));
}

}  // namespace QuarnCore

template <class T>
struct std::hash<QuarnCore::Ref<T>> : std::hash<std::shared_ptr<T>> {};
