#pragma once

#include <initializer_list>
#include <string_view>
#include <utility>

#include "lua/machine.h"
#include "lua/member.h"

// Shows classes to scripts. A bound class costs one table that names its members:
//
//   void BindTimers(Lua::Binder& binder) {
//     binder.Class<TimeManager>("GameFramework.TimeManager")
//         .Constructor<int32_t>()
//         .StaticProperty("Instance", &TimeManager::Instance)
//         .Method("Remove", &TimeManager::Remove)
//         .Method("RemoveAll", [](TimeManager& self) { self.Remove(-1); })
//         .Property("Now", &TimeManager::Now, &TimeManager::SetNow)
//         .Field("startTime", &TimeManager::startTime)
//         .Event("OnTick", &TimeManager::OnTick);
//   }
//
// Scripts then write
//
//   local t = GameFramework.TimeManager(5)      -- or GameFramework.TimeManager.Instance
//   t:Remove(3)  t.startTime = t.Now            -- "Outer+Inner" is reached as Outer.Inner
//   t:OnTick("+", f)  t:OnTick("-", f)          -- subscribes and unsubscribes f
//
// - A name bound several times is overloaded: the form that fits the arguments best runs, the first among equals.
// - A lambda that captures nothing stands for any operation. A method's first parameter is then the object.
// - A method whose name begins with "__" is the metamethod of that name.
// - Parameters of type Text, std::optional, Ref, pointer, Any and callbacks accept nil, also by being left out.
// - `T&` of anything but an object is an extra result instead of an argument; for a structure write `Out<T>&`.
// - Lists, maps and arrays are shared with the script; where one is a parameter, a table does as well.
// - Byte arrays are strings of the script, enumerations are integers.
// - Scripts keep the objects of Refs alive. One that is returned by pointer or changeable reference must know its Ref
//   (enable_shared_from_this), or last as long as the process; a pointer to such compiles only with `kOutlivesScripts`.
// - A structure is copied, also when it is read from a field: change the copy and set the field.
namespace QuarnCore::Lua {

enum class Role : uint8_t { Method, Getter, Setter, Static, StaticGetter, StaticSetter, Constructor };

struct BoundClass;

// The untyped part of a class's table.
class ClassTable {
 public:
  explicit ClassTable(BoundClass& bound) : bound_(bound) {}

  void Add(Role role, std::string_view name, const Member& member);
  void AddConstant(std::string_view name, Any value);
  // Everything the description names.
  void AddDescribed(const Type& type);

 private:
  BoundClass& bound_;
};

// `kCopied`: the class is copied like a number.
template <class T, bool kCopied = false>
class ClassBinder {
 public:
  explicit ClassBinder(ClassTable table) : table_(table) {}

  template <class... A>
  ClassBinder& Constructor() {
    if constexpr (kCopied) {
      return Constructor([](A... a) { return T(std::forward<A>(a)...); });
    } else {
      return Constructor([](A... a) { return New<T>(std::forward<A>(a)...); });
    }
  }
  // Made by a function that returns the object.
  template <class F>
  ClassBinder& Constructor(F make) {
    return Add(Role::Constructor, "new", MemberOf<T>(make));
  }

  // A list or a map has the members that all of them have (container_members.h), and none of its own.
  template <class F>
  requires(!kIsContainer<T>) ClassBinder& Method(std::string_view name, F method) {
    return Add(Role::Method, name, MemberOf<T>(method));
  }
  template <class F>
  ClassBinder& Static(std::string_view name, F function) {
    return Add(Role::Static, name, MemberOf<T>(function));
  }

  template <class F>
  requires(!kIsContainer<T>) ClassBinder& Property(std::string_view name, F getter) {
    return Add(Role::Getter, name, MemberOf<T>(getter));
  }
  template <class F, class S>
  ClassBinder& Property(std::string_view name, F getter, S setter) {
    return Property(name, getter).WriteOnly(name, setter);
  }
  template <class S>
  ClassBinder& WriteOnly(std::string_view name, S setter) {
    return Add(Role::Setter, name, MemberOf<T>(setter));
  }
  template <class F>
  ClassBinder& StaticProperty(std::string_view name, F getter) {
    return Add(Role::StaticGetter, name, MemberOf<T>(getter));
  }
  template <class F, class S>
  ClassBinder& StaticProperty(std::string_view name, F getter, S setter) {
    return StaticProperty(name, getter).Add(Role::StaticSetter, name, MemberOf<T>(setter));
  }

  // A member variable, or a static one by its address. A callback that compiled code has set reads as nil.
  template <class F, class C>
  ClassBinder& Field(std::string_view name, F C::*field) {
    return ReadOnly(name, field).Add(Role::Setter, name, SetterOf<T>(field));
  }
  template <class F, class C>
  ClassBinder& ReadOnly(std::string_view name, F C::*field) {
    return Add(Role::Getter, name, GetterOf<T>(field));
  }
  template <class F>
  ClassBinder& StaticField(std::string_view name, F* variable) {
    if constexpr (!std::is_const_v<F>) Add(Role::StaticSetter, name, SetterOf(variable));
    return Add(Role::StaticGetter, name,
               GetterOf<std::remove_const_t<F>>(const_cast<std::remove_const_t<F>*>(variable)));
  }
  ClassBinder& Constant(std::string_view name, Any value) {
    table_.AddConstant(name, std::move(value));
    return *this;
  }

  template <class E, class C>
  ClassBinder& Event(std::string_view name, E C::*event) {
    return Add(Role::Method, name, EventMember<T>(event));
  }
  // Also as `add_name(f)` and `remove_name(f)`.
  template <class E, class C>
  ClassBinder& EventWithAccessors(std::string_view name, E C::*event) {
    return Event(name, event)
        .Add(Role::Method, "add_" + std::string(name), HandlerMember<true, T>(event))
        .Add(Role::Method, "remove_" + std::string(name), HandlerMember<false, T>(event));
  }

  ClassBinder& Add(Role role, std::string_view name, const Member& member) {
    table_.Add(role, name, member);
    return *this;
  }
  ClassBinder& AddDescribed(const Type& type) {
    table_.AddDescribed(type);
    return *this;
  }

 private:
  ClassTable table_;
};

template <class T>
concept Describable = std::is_base_of_v<Object, T> || std::is_same_v<T, DateTime> || std::is_same_v<T, TimeSpan> ||
    requires(TypeBuilder& d) {
  T::Describe(d);
} || requires(TypeBuilder& d, T* tag) {
  Describe(d, tag);
};

class Binder {
 public:
  explicit Binder(Core& core) : core_(core) {}

  // A class whose objects scripts share with the compiled side. Its bound bases lend it their members; those of
  // described classes are found by themselves.
  template <class T, class... B>
  ClassBinder<T> Class(std::string_view fullName) {
    ClassInfo& info = ClassOf<T>();
    info.Bases = {ClassInfo::BaseClass{&ClassOf<B>(), &UpTo<T, B>}...};
    if constexpr (std::is_base_of_v<Object, T> || kIsContainer<T>) info.Description = &TypeOf<T>();
    return ClassBinder<T>(Start(info, fullName));
  }

  // A class that is copied like a number. Scripts compare its values by content.
  template <class T>
  ClassBinder<T, true> Struct(std::string_view fullName) {
    ClassInfo& info = ClassOf<T>();
    info.PushCopy = [](lua_State* L, const void* value) { PushStructure<T>(L, *static_cast<const T*>(value)); };
    if constexpr (Describable<T>) {
      info.Description = &TypeOf<T>();
      info.ToAny = [](const void* value) { return Any(*static_cast<const T*>(value)); };
    }
    ClassBinder<T, true> binder(Start(info, fullName));
    if constexpr (std::equality_comparable<T>) binder.Add(Role::Method, "__eq", EqualityMember<T>());
    return binder;
  }

  // A class by its description: name, constructors, fields, properties and methods are those written there. More
  // members may follow.
  template <class T>
  auto Described() {
    const Type& type = TypeOf<T>();
    if constexpr (std::is_base_of_v<Object, T>) {
      return Class<T>(type.FullName()).AddDescribed(type);
    } else {
      return Struct<T>(type.FullName()).AddDescribed(type);
    }
  }

  // An enumeration by its description: a table of integers.
  template <class E>
  void Enum() {
    AddEnum(TypeOf<E>());
  }

 private:
  template <class T, class B>
  static void* UpTo(void* object) {
    return static_cast<B*>(static_cast<T*>(object));
  }
  ClassTable Start(ClassInfo& info, std::string_view fullName);
  void AddEnum(const Type& type);

  Core& core_;
};

}  // namespace QuarnCore::Lua
