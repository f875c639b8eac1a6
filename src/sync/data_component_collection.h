/*
 * Holds components in one ordered list that the first add creates; until then Count gives 0 and
 * InOrder gives null. The adds defined here all end in the TryAddComponent that takes a finished
 * component, which throws on null, so none of them puts an empty entry in the list. Lookups walk
 * that same list in order, and storing and loading treat it as a whole.
 */
#pragma once

#include "io/input_stream.h"
#include "io/output_stream.h"
#include "reflection/access/reflection_util.h"
#include "sync/component_access.h"

namespace QuarnCore::Components {

// Data components of any number a class, in the order they were added, which is also the order they are stored in.
template <std::derived_from<IO::ISerializable> T>
class DataComponentCollection : public IO::IExternalizable, public ComponentAccess<DataComponentCollection<T>, T> {
  using Access = ComponentAccess<DataComponentCollection<T>, T>;

 public:
  using List = ArrayList<Ref<T>>;

  int32_t Count() const { return components ? components->Count() : 0; }
  Ref<const List> InOrder() const { return components ? New<List>(*components) : nullptr; }

  // These always add.
  bool TryAddComponent(const Ref<T>& component) {
    if (!component) throw ArgumentNullError("component");
    if (!components) components = New<List>();
    components->Add(component);
    return true;
  }
  // An InvalidCastError when the class is no T.
  bool TryAddComponent(const Type& type, Ref<T>& component) {
    component = Reflection::ReflectionUtil::CreateInstance(type).As<Ref<T>>();
    return TryAddComponent(component);
  }
  using Access::TryAddComponentAs;
  template <std::derived_from<T> C, class F>
  bool TryAddComponentAs(Ref<C>& c, const F& factory) {
    c = factory();
    return TryAddComponent(c);
  }
  // Finds a component of a derived class too.
  using Access::TryGetOrCreateComponentAs;
  template <std::derived_from<T> C, class F>
  bool TryGetOrCreateComponentAs(Ref<C>& c, const F& factory) {
    if (this->TryGetComponentAs(c, true)) return true;
    c = factory();
    // A factory that returns null makes this false and adds nothing, whereas TryAddComponentAs
    // throws for it.
    return c && TryAddComponent(c);
  }

  bool TryGetComponent(const Type& type, Ref<T>& component, bool inherit) {
    component = nullptr;
    this->ForEach([&](const Ref<T>& each) {
      const bool exact = &each->RuntimeType() == &type;
      // An exact match replaces a derived component found earlier, and among derived ones the
      // first stays. If a Derived was added before a Base, asking for Base with inherit takes
      // Derived first and then swaps it for Base.
      if (exact || (inherit && !component && type.Accepts(each->RuntimeType()))) component = each;
      return exact;
    });
    return component != nullptr;
  }

  void WriteExternal(IO::IOutputStream& output) const override {
    output.PutList(components, [&](const Ref<T>& each) { output.PutObjAs(each); });
  }
  void ReadExternal(IO::IInputStream& input) override {
    components = input.GetList<Ref<T>>([&] { return input.GetObjAs<T>(); });
  }

  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.Components.DataComponentCollection`1[[" + TypeOf<T>().FullName() + "]]",
            Base<IO::IExternalizable>);
  }

 protected:
  Ref<List> components;
};

}  // namespace QuarnCore::Components
