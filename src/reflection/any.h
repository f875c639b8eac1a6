#pragma once

#include <bit>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "core/errors.h"
#include "core/values.h"

namespace QuarnCore {

class Any;
class DateTime;
class Decimal;
class TimeSpan;
class Type;

// The one description of T. Ref<T> and optional values answer for the type they hold.
// Being hot also keeps the code of all of them together, which a registry then passes on few pages.
template <class T>
[[gnu::hot]] const Type& TypeOf();

// clang-format off
template <> const Type& TypeOf<void>();
template <> const Type& TypeOf<Any>();
template <> const Type& TypeOf<const Type*>();
template <> const Type& TypeOf<std::string>();
template <> const Type& TypeOf<bool>();
template <> const Type& TypeOf<char16_t>();
template <> const Type& TypeOf<int8_t>();
template <> const Type& TypeOf<uint8_t>();
template <> const Type& TypeOf<int16_t>();
template <> const Type& TypeOf<uint16_t>();
template <> const Type& TypeOf<int32_t>();
template <> const Type& TypeOf<uint32_t>();
template <> const Type& TypeOf<int64_t>();
template <> const Type& TypeOf<uint64_t>();
template <> const Type& TypeOf<float>();
template <> const Type& TypeOf<double>();
template <> const Type& TypeOf<Decimal>();
template <> const Type& TypeOf<DateTime>();
template <> const Type& TypeOf<TimeSpan>();
// clang-format on

// The root of every described class: an object that knows its own description. It must be the first base.
struct Object {
  virtual ~Object() = default;
  // The same for all objects of one C++ class.
  virtual const Type& RuntimeType() const = 0;
};

namespace Detail {
// The object that `construct` makes in `size` bytes behind its counts.
Ref<Object> CreateCounted(size_t size, Object* (*construct)(void* place));
}  // namespace Detail

// A new T in one allocation, like New<T>(Tags()...), at a fraction of what that costs the compiler for each class.
template <class T, class... Tags>
Ref<Object> CreateObject() {
  if constexpr (requires(T & object) { object.weak_from_this(); }) {
    return New<T>(Tags()...);  // it keeps a reference to its counts
  } else {
    static_assert(alignof(T) <= alignof(std::max_align_t));
    return Detail::CreateCounted(sizeof(T), [](void* place) -> Object* { return ::new (place) T(Tags()...); });
  }
}

// How a C++ type is put into and taken out of an Any; see any_traits below the class.
template <class T>
struct AnyTraits;

// "Any object": nothing, or one value with its exact kind. A 32-bit 5, a 64-bit 5 and 5.0 are three values.
// Numbers, texts and plain structures are values; class objects, lists, maps and arrays are shared.
class Any {
 public:
  Any() = default;
  Any(std::nullptr_t) {}
  Any(const char* text) : Any(std::string(text)) {}
  Any(std::string_view text) : Any(std::string(text)) {}
  template <class T>
  requires(!std::same_as<std::remove_cvref_t<T>, Any> && !std::convertible_to<T, std::string_view>) Any(T&& value)
      : Any(AnyTraits<std::remove_cvref_t<T>>::Put(std::forward<T>(value))) {}
  Any(std::string text) : type_(&TypeOf<std::string>()), ref_(New<std::string>(std::move(text))) {}

  // The value's own text, as logs and listings show it: the name of an enumeration's member, what an object's
  // `ToString` gives, else the name of its type. Empty for none. A number takes the formats of a TextArg.
  std::string ToString(std::string_view format = {}) const;

  bool IsNull() const { return type_ == nullptr; }
  explicit operator bool() const { return type_ != nullptr; }
  // The exact type of the value; null for none.
  const Type* GetType() const { return type_; }

  // The value as a T; false when it holds another kind. Class objects convert to their bases.
  template <class T>
  bool TryGet(T& out) const {
    return AnyTraits<T>::Take(*this, out);
  }
  template <class T>
  bool Is() const {
    T value{};
    return type_ && TryGet(value);
  }
  // The value as a T; an InvalidCastError when it holds another kind. None gives a null T, or fails for a value type.
  template <class T>
  T As() const {
    T value{};
    if (!TryGet(value)) ThrowInvalidCast(TypeOf<T>());
    return value;
  }

  // Equal kind and equal content; class objects and containers are equal only to themselves.
  bool operator==(const Any& other) const;
  size_t Hash() const;

  // The parts a value is made of, for the description's own code. `bits` holds numbers and enumeration values,
  // `ref` everything else (an object as its Object base).
  Any(const Type& type, uint64_t bits) : type_(&type), bits_(bits) {}
  Any(const Type& type, std::shared_ptr<void> ref) : type_(ref ? &type : nullptr), ref_(std::move(ref)) {}
  uint64_t Bits() const { return bits_; }
  const std::shared_ptr<void>& Pointer() const { return ref_; }
  // Where the members of the held object or structure lie; null for others.
  void* Address() const { return ref_.get(); }
  // Reports that the value is no `wanted`.
  [[noreturn]] void ThrowInvalidCast(const Type& wanted) const;

 private:
  const Type* type_ = nullptr;
  uint64_t bits_ = 0;
  std::shared_ptr<void> ref_;
};

template <class T>
concept ScalarValue = std::is_arithmetic_v<T> || std::is_enum_v<T>;

template <ScalarValue T>
struct AnyTraits<T> {
  static Any Put(T value) {
    if constexpr (std::is_same_v<T, float>) {
      return Any(TypeOf<T>(), std::bit_cast<uint32_t>(value));
    } else if constexpr (std::is_same_v<T, double>) {
      return Any(TypeOf<T>(), std::bit_cast<uint64_t>(value));
    } else {
      return Any(TypeOf<T>(), static_cast<uint64_t>(value));
    }
  }
  static bool Take(const Any& any, T& out) {
    if (any.GetType() != &TypeOf<T>()) return false;
    if constexpr (std::is_same_v<T, float>) {
      out = std::bit_cast<float>(static_cast<uint32_t>(any.Bits()));
    } else if constexpr (std::is_same_v<T, double>) {
      out = std::bit_cast<double>(any.Bits());
    } else {
      out = static_cast<T>(any.Bits());
    }
    return true;
  }
};

template <>
struct AnyTraits<std::string> {
  static Any Put(std::string value) { return Any(std::move(value)); }
  static bool Take(const Any& any, std::string& out) {
    if (any.GetType() != &TypeOf<std::string>()) return false;
    out = *static_cast<const std::string*>(any.Address());
    return true;
  }
};

// An optional value is none or what it holds.
template <class V>
struct AnyTraits<std::optional<V>> {
  static Any Put(std::optional<V> value) { return value ? Any(std::move(*value)) : Any(); }
  static bool Take(const Any& any, std::optional<V>& out) {
    if (any.IsNull()) {
      out.reset();
      return true;
    }
    V value{};
    if (!AnyTraits<V>::Take(any, value)) return false;
    out = std::move(value);
    return true;
  }
};

// A type is a value too.
template <>
struct AnyTraits<const Type*> {
  static Any Put(const Type* value) {
    return value ? Any(TypeOf<const Type*>(), reinterpret_cast<uintptr_t>(value)) : Any();
  }
  static bool Take(const Any& any, const Type*& out) {
    out = nullptr;
    if (any.IsNull()) return true;
    if (any.GetType() != &TypeOf<const Type*>()) return false;
    out = reinterpret_cast<const Type*>(static_cast<uintptr_t>(any.Bits()));
    return true;
  }
};

template <>
struct AnyTraits<Any> {
  static Any Put(Any value) { return value; }
  static bool Take(const Any& any, Any& out) {
    out = any;
    return true;
  }
};

namespace Detail {
Any PutObject(std::shared_ptr<Object> object);
// The held class object, or null when there is none or the value is of another kind.
Object* HeldObject(const Any& any);
}  // namespace Detail

// Shared references: class objects by their run-time type, containers by their exact type.
template <class T>
struct AnyTraits<Ref<T>> {
  static constexpr bool kPolymorphic = std::is_polymorphic_v<T>;
  static Any Put(Ref<T> value) {
    if (!value) return Any();
    if constexpr (std::is_base_of_v<Object, T>) {
      return Detail::PutObject(std::const_pointer_cast<std::remove_const_t<T>>(std::move(value)));
    } else if constexpr (kPolymorphic) {  // an interface: its object is described too
      return Detail::PutObject(As<Object>(std::const_pointer_cast<std::remove_const_t<T>>(value)));
    } else {
      return Any(TypeOf<T>(), std::const_pointer_cast<std::remove_const_t<T>>(std::move(value)));
    }
  }
  static bool Take(const Any& any, Ref<T>& out) {
    out.reset();
    if (any.IsNull()) return true;
    if constexpr (kPolymorphic) {
      T* object = dynamic_cast<T*>(Detail::HeldObject(any));
      if (!object) return false;
      out = Ref<T>(any.Pointer(), object);
    } else {
      if (any.GetType() != &TypeOf<T>()) return false;
      out = StaticCast<T>(any.Pointer());
    }
    return true;
  }
};

// Any other type is a plain structure, held as an unchanging copy.
template <class T>
requires std::is_class_v<T>
struct AnyTraits<T> {
  static Any Put(T value) { return Any(TypeOf<T>(), std::make_shared<T>(std::move(value))); }
  static bool Take(const Any& any, T& out) {
    if (any.GetType() != &TypeOf<T>()) return false;
    out = *static_cast<const T*>(any.Address());
    return true;
  }
};

}  // namespace QuarnCore
