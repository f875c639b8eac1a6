#pragma once

#include "reflection/any.h"

namespace QuarnCore {

// How values of one C++ type lie in memory, whatever field or container holds them.
struct SlotOps {
  const Type& (*type)();
  Any (*get)(const SlotOps& self, const void* slot);
  void (*set)(const SlotOps& self, void* slot, const Any& value);
  bool nullable;
  bool container = false;  // refers to a list, map, array or plain structure, so to no object of a class

  Any Get(const void* slot) const { return get(*this, slot); }
  // An InvalidCastError for a value of another kind.
  void Set(void* slot, const Any& value) const { set(*this, slot, value); }
  // Whether Set takes the value.
  bool Fits(const Any& value) const;
  void CheckFits(const Any& value) const;
};

namespace Detail {

// Numbers and enumerations of one width and sign share their code.
template <class U>
Any GetScalar(const SlotOps& self, const void* slot);
template <class U>
void SetScalar(const SlotOps& self, void* slot, const Any& value);

Any PutShared(const SlotOps& self, std::shared_ptr<Object> object);
Any PutShared(const SlotOps& self, std::shared_ptr<void> container);

template <class F>
Any GetValue(const SlotOps&, const void* slot) {
  return AnyTraits<F>::Put(*static_cast<const F*>(slot));
}
template <class F>
void SetValue(const SlotOps&, void* slot, const Any& value) {
  *static_cast<F*>(slot) = value.As<F>();
}
// Described objects, seen as their Object, and containers.
template <class T>
using SharedAs = std::conditional_t<std::is_base_of_v<Object, T>, Object, std::remove_const_t<T>>;
template <class T>
Any GetShared(const SlotOps& self, const void* slot) {
  const auto& held = *static_cast<const Ref<T>*>(slot);
  return PutShared(self, std::shared_ptr<SharedAs<T>>(held, const_cast<std::remove_const_t<T>*>(held.get())));
}
template <class T>
void SetShared(const SlotOps& self, void* slot, const Any& value) {
  self.CheckFits(value);
  T* held = static_cast<T*>(static_cast<SharedAs<T>*>(value.Address()));
  Ref<T>(value.Pointer(), held).swap(*static_cast<Ref<T>*>(slot));
}

template <class F>
struct SlotOf {
  static constexpr SlotOps Make() {
    if constexpr (std::is_same_v<F, float>) {
      return {&TypeOf<F>, &GetScalar<uint32_t>, &SetScalar<uint32_t>, false};
    } else if constexpr (std::is_same_v<F, double>) {
      return {&TypeOf<F>, &GetScalar<uint64_t>, &SetScalar<uint64_t>, false};
    } else if constexpr (std::is_enum_v<F>) {
      return {&TypeOf<F>, &GetScalar<std::underlying_type_t<F>>, &SetScalar<std::underlying_type_t<F>>, false};
    } else if constexpr (std::is_arithmetic_v<F>) {
      return {&TypeOf<F>, &GetScalar<F>, &SetScalar<F>, false};
    } else {
      return {&TypeOf<F>, &GetValue<F>, &SetValue<F>, std::is_same_v<F, Any> || std::is_pointer_v<F>};
    }
  }
};
template <class T>
struct SlotOf<std::optional<T>> {
  static constexpr SlotOps Make() {
    return {&TypeOf<T>, &GetValue<std::optional<T>>, &SetValue<std::optional<T>>, true};
  }
};
template <class T>
struct SlotOf<Ref<T>> {
  static constexpr SlotOps Make() {
    using F = Ref<T>;
    if constexpr (std::is_polymorphic_v<T> && !std::is_base_of_v<Object, T>) {
      return {&TypeOf<T>, &GetValue<F>, &SetValue<F>, true};  // an interface, which may lie anywhere in its object
    } else {
      return {&TypeOf<std::remove_const_t<T>>, &GetShared<T>, &SetShared<T>, true, !std::is_polymorphic_v<T>};
    }
  }
};

template <class F>
inline constexpr SlotOps kSlotOps = SlotOf<F>::Make();

}  // namespace Detail

}  // namespace QuarnCore
