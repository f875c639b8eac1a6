#pragma once

#include <concepts>
#include <type_traits>

#include "core/collections/array_list.h"
#include "reflection/type.h"

namespace QuarnCore::Components {

// The operations that all collections of components of base T share. They stand on three of `Self`:
//
//   Ref<const ArrayList<Ref<T>>> InOrder()                                     what is visited; null for nothing
//   bool TryGetComponent(const Type& type, Ref<T>& component, bool inherit)
//   bool TryAddComponentAs<C>(Ref<C>& c, factory)
//
// "By class" takes a run-time type, "...As" the class itself. With `inherit` a component of a derived class is found
// too, where there is none of exactly that class.
//
// A visit goes over the components as they stood when it began, whatever the callbacks do to the collection.
template <class Self, class T>
class ComponentAccess {
 public:
  Ref<T> AddComponent(const Type& type) {
    Ref<T> component;
    return self().TryAddComponent(type, component) ? component : nullptr;
  }
  template <std::derived_from<T> C>
  Ref<C> AddComponent(const Ref<C>& c) {
    return self().TryAddComponent(c) ? c : nullptr;
  }
  template <std::derived_from<T> C>
  bool TryAddComponentAs(Ref<C>& c) {
    return self().TryAddComponentAs(c, [] { return New<C>(); });
  }
  template <std::derived_from<T> C>
  Ref<C> AddComponentAs() {
    Ref<C> c;
    return TryAddComponentAs(c) ? c : nullptr;
  }

  Ref<T> GetComponent(const Type& type, bool inherit) {
    Ref<T> component;
    return self().TryGetComponent(type, component, inherit) ? component : nullptr;
  }
  template <class C>
  bool TryGetComponentAs(Ref<C>& c, bool inherit) {
    Ref<T> component;
    const bool found = self().TryGetComponent(TypeOf<C>(), component, inherit);
    c = As<C>(component);
    return found;
  }
  template <class C>
  Ref<C> GetComponentAs(bool inherit) {
    Ref<C> c;
    return TryGetComponentAs(c, inherit) ? c : nullptr;
  }
  template <std::derived_from<T> C>
  bool TryGetOrCreateComponentAs(Ref<C>& c) {
    return self().TryGetOrCreateComponentAs(c, [] { return New<C>(); });
  }
  template <std::derived_from<T> C>
  Ref<C> GetOrAddComponentAs() {
    Ref<C> c;
    return TryGetOrCreateComponentAs(c) ? c : nullptr;
  }

  // `visit(component)` may give nothing, or true to stop there: the result is then whether it stopped.
  template <class F>
  auto ForEach(const F& visit) {
    return ForEachAs<T>(visit);
  }
  // `visit(component, result)` gives true to stop. The result is the default of R when none did.
  template <class R, class F>
  bool ForEach(const F& visit, R& result) {
    return ForEachAs<T>(visit, result);
  }
  // The same for the components that are a C.
  template <class C, class F>
  auto ForEachAs(const F& visit) {
    if constexpr (std::is_void_v<std::invoke_result_t<const F&, const Ref<C>&>>) {
      Visit<C>([&](const Ref<C>& component) {
        visit(component);
        return false;
      });
    } else {
      return Visit<C>(visit);
    }
  }
  template <class C, class R, class F>
  bool ForEachAs(const F& visit, R& result) {
    const bool stopped = Visit<C>([&](const Ref<C>& component) { return visit(component, result); });
    if (!stopped) result = R();
    return stopped;
  }

 private:
  Self& self() { return static_cast<Self&>(*this); }

  template <class C, class F>
  bool Visit(const F& visit) {
    const auto components = self().InOrder();
    if (!components) return false;
    for (const Ref<T>& component : *components) {
      if (!component) continue;
      if constexpr (std::is_same_v<C, T>) {
        if (visit(component)) return true;
      } else {
        const auto c = As<C>(component);
        if (c && visit(c)) return true;
      }
    }
    return false;
  }
};

}  // namespace QuarnCore::Components
