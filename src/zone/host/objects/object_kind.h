#pragma once

#include <cstdint>
#include <type_traits>

namespace QuarnCore::Game3D::Host {

// What an object is, one bit a class, so that a typed query tests a bit.
enum class ObjectKind : uint16_t {
  ZoneObject = 1 << 0,
  Entity = 1 << 1,
  Unit = 1 << 2,
  Player = 1 << 3,
  Guard = 1 << 4,
  Pet = 1 << 5,
  Item = 1 << 6,
  Spell = 1 << 7,
  Flag = 1 << 8,
  Region = 1 << 9,
  Area = 1 << 10,
  Decoration = 1 << 11,
  WayPoint = 1 << 12,
};

// The bit of the class T. T declares `static constexpr KindOf<T> kKind{...}`, and its constructor marks the object.
template <class T, class Kind = ObjectKind>
struct KindOf {
  using Class = T;
  Kind bit;
};

// The object as a T, or null. A class without a bit of its own is found the slow way.
template <class T, class Base>
T* CastByKind(Base* object) {
  if constexpr (std::is_base_of_v<T, Base>) {
    return object;
  } else if constexpr (requires {
                         requires std::is_same_v<typename decltype(T::kKind)::Class, std::remove_const_t<T>>;
                       }) {
    return object && object->Is(T::kKind.bit) ? static_cast<T*>(object) : nullptr;
  } else {
    return dynamic_cast<T*>(object);
  }
}

}  // namespace QuarnCore::Game3D::Host
