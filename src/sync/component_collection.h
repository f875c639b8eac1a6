#pragma once

#include <functional>
#include <mutex>
#include <optional>

#include "core/algorithms/sort.h"
#include "core/collections/hash_map.h"
#include "core/event.h"
#include "reflection/access/reflection_util.h"
#include "sync/component_access.h"
#include "sync/data_sync_component.h"

namespace QuarnCore::Components {

// The optional behaviours of one object: at most one component a class, visited in the order of a comparison. The
// collection disposes a component that it removes, and all of them when it is disposed.
template <std::derived_from<IComponent> T>
class ComponentCollection : public Disposable, public ComponentAccess<ComponentCollection<T>, T> {
  using Access = ComponentAccess<ComponentCollection<T>, T>;

 public:
  using Map = HashMap<const Type*, Ref<T>>;
  using List = ArrayList<Ref<T>>;
  // Negative when `a` goes first.
  using Comparison = std::function<int32_t(const T& a, const T& b)>;

  Event<Ref<T>> OnAdded;
  // Called before the component is disposed.
  Event<Ref<T>> OnRemoved;

  explicit ComponentCollection(Comparison compare) : _compare(std::move(compare)) {}

  int32_t Count() const { return _components ? _components->Count() : 0; }
  // In the order they were added. Null before the first one.
  const Map* Components() const { return _components ? &*_components : nullptr; }
  // In the order of the comparison, as they are now. Null before the first one.
  Ref<const List> SortedComponents();
  Ref<const List> InOrder() { return SortedComponents(); }

  // ---- Adding: false when there is one of that class already ----

  bool TryAddComponent(const Ref<T>& component);
  // Also false when the class is no T.
  bool TryAddComponent(const Type& type, Ref<T>& component);
  using Access::TryAddComponentAs;
  template <std::derived_from<T> C, class F>
  bool TryAddComponentAs(Ref<C>& c, const F& factory) {
    c = nullptr;
    if (Holds(TypeOf<C>())) return false;
    c = factory();
    Store(TypeOf<C>(), c);
    return true;
  }
  // False when the factory made none. It is then not asked again.
  using Access::TryGetOrCreateComponentAs;
  template <std::derived_from<T> C, class F>
  bool TryGetOrCreateComponentAs(Ref<C>& c, const F& factory) {
    if (Holds(TypeOf<C>())) {
      c = StaticCast<C>(_components->Get(&TypeOf<C>()));
      return true;
    }
    return TryAddComponentAs(c, factory) && c;
  }

  bool TryGetComponent(const Type& type, Ref<T>& component, bool inherit);
  // Exactly that class.
  bool TryRemoveComponent(const Type& type, Ref<T>& component);

  // ---- Fields that travel ----

  // Which class to create for a tag. Usable from any thread.
  void RegisterComponentTag(int32_t tag, const Type& type) {
    std::lock_guard guard(registry_lock_);
    sTagMap.Put(tag, &type);
  }
  // Under the tag that the class is marked with, if there is one.
  void RegisterComponentTag(const Type& type) {
    if (const auto* mark = type.FindMark<ComponentTagAttribute>()) RegisterComponentTag(mark->Tag, type);
  }
  template <class C>
  void RegisterComponentTag() {
    RegisterComponentTag(TypeOf<C>());
  }
  const Type* GetRegistryComponentType(int32_t tag) const {
    std::lock_guard guard(registry_lock_);
    return sTagMap.Get(tag);
  }

  // The fields themselves of every component that has any and synchronises them, by tag. Null when there are none.
  Ref<HashMap<int32_t, Ref<BitSetFields>>> CollectComponentsFields() const;
  void ForceSyncAllComponentFields();
  // Merges the fields into the component with that tag. When there is none, and `tryCreate` is set, one of the
  // registered class is added for them.
  void SyncComponentFields(int32_t tag, const BitSetFields& fields, bool tryCreate, bool flushNow);

 protected:
  void Disposing() override;

 private:
  bool Holds(const Type& type) const { return _components && _components->ContainsKey(&type); }
  void Store(const Type& type, const Ref<T>& component) {
    if (!_components) _components.emplace();
    _components->Add(&type, component);
    _foreach_list = nullptr;
    if (component) OnAdded(component);
  }
  // Calls `visit(component)` for those whose fields travel, until it gives true.
  template <class F>
  bool VisitDataSync(const F& visit) const {
    if (!_components) return false;
    for (const Ref<T>& component : _components->Values()) {
      const auto found = As<IDataSyncComponent>(component);
      if (found && visit(found)) return true;
    }
    return false;
  }

  const Comparison _compare;
  std::optional<Map> _components;
  Ref<const List> _foreach_list;  // null after a change; never changed itself, for visits hold on to it
  mutable std::mutex registry_lock_;
  HashMap<int32_t, const Type*> sTagMap;
};

template <std::derived_from<IComponent> T>
Ref<const ArrayList<Ref<T>>> ComponentCollection<T>::SortedComponents() {
  if (_components && !_foreach_list) {
    if (!_compare) throw ArgumentNullError("comparison");
    auto sorted = New<List>(_components->Count());
    for (const Ref<T>& component : _components->Values()) {
      if (component) sorted->Add(component);
    }
    StableSort(*sorted, [this](const Ref<T>& a, const Ref<T>& b) { return _compare(*a, *b); });
    _foreach_list = std::move(sorted);
  }
  return _foreach_list;
}

template <std::derived_from<IComponent> T>
bool ComponentCollection<T>::TryAddComponent(const Ref<T>& component) {
  if (!component) throw ArgumentNullError("component");
  const Type& type = component->RuntimeType();
  if (Holds(type)) return false;
  Store(type, component);
  return true;
}

template <std::derived_from<IComponent> T>
bool ComponentCollection<T>::TryAddComponent(const Type& type, Ref<T>& component) {
  component = nullptr;
  if (Holds(type) || !Reflection::ReflectionUtil::CreateInstance(type).TryGet(component)) return false;
  Store(type, component);
  return true;
}

template <std::derived_from<IComponent> T>
bool ComponentCollection<T>::TryGetComponent(const Type& type, Ref<T>& component, bool inherit) {
  component = nullptr;
  if (!_components) return false;
  if (_components->TryGetValue(&type, component)) return true;
  for (const auto& entry : *_components) {
    if (inherit && type.Accepts(*entry.Key)) {
      component = entry.Value;
      return true;
    }
  }
  return false;
}

template <std::derived_from<IComponent> T>
bool ComponentCollection<T>::TryRemoveComponent(const Type& type, Ref<T>& component) {
  component = nullptr;
  if (!_components || !_components->TryRemove(&type, component)) return false;
  _foreach_list = nullptr;
  if (component) {
    OnRemoved(component);
    component->Dispose();
  }
  return true;
}

template <std::derived_from<IComponent> T>
Ref<HashMap<int32_t, Ref<BitSetFields>>> ComponentCollection<T>::CollectComponentsFields() const {
  Ref<HashMap<int32_t, Ref<BitSetFields>>> fields;
  VisitDataSync([&](const Ref<IDataSyncComponent>& component) {
    if (component->EnableSyncableFields() && !component->SyncableFields->IsEmpty()) {
      if (!fields) fields = New<HashMap<int32_t, Ref<BitSetFields>>>();
      fields->Add(component->Tag(), component->SyncableFields);
    }
    return false;
  });
  return fields;
}

template <std::derived_from<IComponent> T>
void ComponentCollection<T>::ForceSyncAllComponentFields() {
  VisitDataSync([](const Ref<IDataSyncComponent>& component) {
    component->SetFieldsDirty();
    return false;
  });
}

template <std::derived_from<IComponent> T>
void ComponentCollection<T>::SyncComponentFields(int32_t tag, const BitSetFields& fields, bool tryCreate,
                                                 bool flushNow) {
  if (tag < 0) throw ArgumentError("tag must >= 0");
  Ref<IDataSyncComponent> target;  // held: a field that it takes over may make its owner remove it
  VisitDataSync([&](const Ref<IDataSyncComponent>& component) {
    if (component->Tag() == tag) target = component;
    return target != nullptr;
  });
  const Type* type = !target && tryCreate ? GetRegistryComponentType(tag) : nullptr;
  if (type && TypeOf<IDataSyncComponent>().Accepts(*type)) {
    target = As<IDataSyncComponent>(this->AddComponent(*type));
  }
  if (target) target->MergerFields(fields, flushNow);
}

template <std::derived_from<IComponent> T>
void ComponentCollection<T>::Disposing() {
  OnAdded.Clear();
  OnRemoved.Clear();
  this->ForEach([](const Ref<T>& component) { component->Dispose(); });
  _foreach_list = nullptr;
  if (_components) _components->Clear();
}

}  // namespace QuarnCore::Components
