#pragma once

#include <concepts>
#include <functional>
#include <optional>
#include <vector>

#include "core/values.h"
#include "lua/references.h"
#include "lua/stack.h"
#include "reflection/type.h"

// How each C++ type of a signature reads from a script and goes to one. A type gets its own form here by a
// specialization of Convert; every class without one is an object: see the end.
namespace QuarnCore::Lua {

// What a parameter accepts. The choice among overloads reads it. `Event` and `None` stand only in listings.
enum class Shape : uint8_t {
  Any,
  Boolean,
  Integer,
  Number,
  Text,
  Object,
  Table,
  Function,
  Described,
  Rest,
  Out,
  Event,
  None,
};

struct Parameter {
  Shape Kind = Shape::Any;
  bool Nullable = false;
  ClassInfo& (*Class)() = nullptr;         // of an Object
  const Type& (*Description)() = nullptr;  // of a Described value
  // For listings alone. An Out: its value. A Function or an Event: what the script's function is given, then None, then
  // what it answers.
  const Parameter* Parts = nullptr;

  // Whether both accept the same. An enumeration, which listings name, is an integer like any other.
  bool operator==(const Parameter& other) const {
    return Kind == other.Kind && Nullable == other.Nullable &&
           (Kind == Shape::Integer || (Class == other.Class && Description == other.Description));
  }
};

template <class T>
struct Convert;

template <class T>
concept HasConvert = requires {
  Convert<T>::kParameter;
};

// What a value of type R is to the script that gets it.
template <class R>
constexpr Parameter ResultParameter() {
  using T = std::remove_cvref_t<R>;
  if constexpr (std::is_void_v<T>) {
    return {Shape::None};
  } else if constexpr (HasConvert<T>) {
    return Convert<T>::kParameter;
  } else {
    return {Shape::Object, std::is_pointer_v<T>, &ClassOf<std::remove_const_t<std::remove_pointer_t<T>>>};
  }
}
template <class R>
inline constexpr Parameter kResult = ResultParameter<R>();

template <class Signature>
inline constexpr Parameter kCallbackParts[] = {Parameter{}};
template <class R, class... A>
inline constexpr Parameter kCallbackParts<R(A...)>[] = {ResultParameter<A>()..., {Shape::None}, ResultParameter<R>()};

template <>
struct Convert<bool> {
  static constexpr Parameter kParameter{Shape::Boolean, true};
  static bool Read(lua_State* L, int index) { return ReadBoolean(L, index); }
  static void Push(lua_State* L, bool value) { PushBoolean(L, value); }
};

template <class T>
requires std::integral<T> || std::is_enum_v<T>
struct Convert<T> {
  static constexpr Parameter kParameter = [] {
    Parameter parameter{Shape::Integer};
    if constexpr (DescribedEnum<T>) {
      parameter.Description = &TypeOf<T>;
    } else if constexpr (std::is_enum_v<T>) {
      parameter.Class = &ClassOf<T>;
    }
    return parameter;
  }();
  static T Read(lua_State* L, int index) { return static_cast<T>(ReadInteger(L, index, sizeof(T))); }
  static void Push(lua_State* L, T value) { PushInteger(L, static_cast<int64_t>(value)); }
};

template <std::floating_point T>
struct Convert<T> {
  static constexpr Parameter kParameter{Shape::Number};
  static T Read(lua_State* L, int index) { return static_cast<T>(ReadNumber(L, index)); }
  static void Push(lua_State* L, T value) { PushNumber(L, value); }
};

template <class T>
requires std::same_as<T, std::string> || std::same_as<T, std::string_view>
struct Convert<T> {
  static constexpr Parameter kParameter{Shape::Text};
  static T Read(lua_State* L, int index) { return T(ReadText(L, index)); }
  static void Push(lua_State* L, std::string_view value) { PushText(L, value); }
};

template <>
struct Convert<const char*> {
  static constexpr Parameter kParameter{Shape::Text};
  static const char* Read(lua_State* L, int index) { return ReadText(L, index).data(); }
  static void Push(lua_State* L, const char* value) { PushText(L, value); }
};

template <class V>
struct Convert<std::optional<V>> {
  static constexpr Parameter kParameter = [] {
    Parameter parameter = Convert<V>::kParameter;
    parameter.Nullable = true;
    return parameter;
  }();
  static std::optional<V> Read(lua_State* L, int index) {
    if (IsNil(L, index)) return std::nullopt;
    return Convert<V>::Read(L, index);
  }
  static void Push(lua_State* L, const std::optional<V>& value) {
    if (value) {
      Convert<V>::Push(L, *value);
    } else {
      PushNil(L);
    }
  }
};

template <>
struct Convert<Any> {
  static constexpr Parameter kParameter{Shape::Any, true};
  static Any Read(lua_State* L, int index) { return ReadAny(L, index); }
  static void Push(lua_State* L, const Any& value) { PushAny(L, value); }
};

// The global table of a bound class stands for its type.
template <>
struct Convert<const Type*> {
  static constexpr Parameter kParameter{Shape::Described, true, nullptr, &TypeOf<const Type*>};
  static const Type* Read(lua_State* L, int index) { return ReadAs(L, index, TypeOf<const Type*>()).As<const Type*>(); }
  static void Push(lua_State* L, const Type* value) { PushAny(L, Any(value)); }
};

// All remaining arguments.
using Rest = std::vector<Any>;

template <>
struct Convert<Rest> {
  static constexpr Parameter kParameter{Shape::Rest, true};
  static Rest Read(lua_State* L, int index);
};

// ---- shared references ----

template <class T>
inline constexpr bool kIsContainer = false;
template <class T>
inline constexpr bool kIsContainer<ArrayList<T>> = true;
template <class T>
inline constexpr bool kIsContainer<Array<T>> = true;
template <class K, class V, class C>
inline constexpr bool kIsContainer<HashMap<K, V, C>> = true;

template <class T>
T* ReadPointer(lua_State* L, int index, const Owner** owner = nullptr) {
  if (void* object = FindObject(L, index, ClassOf<T>(), owner)) return static_cast<T*>(object);
  if constexpr (std::is_polymorphic_v<T>) {
    if (T* object = dynamic_cast<T*>(FindObject(L, index, owner))) return object;
  }
  if (IsNil(L, index)) return nullptr;
  ThrowWrongClass(L, index, ClassOf<T>());
}

template <class T>
void PushShared(lua_State* L, Owner owner, T* object) {
  if constexpr (std::is_polymorphic_v<T>) {
    if (!object) return PushNil(L);
    PushObject(L, std::move(owner), object, ClassOf<T>(), &typeid(*object), dynamic_cast<void*>(object));
  } else {
    PushObject(L, std::move(owner), object, ClassOf<T>());
  }
}

template <class T>
struct Convert<Ref<T>> {
  using Class = std::remove_const_t<T>;
  static constexpr Parameter kParameter{Shape::Object, true, &ClassOf<Class>};
  static Ref<T> Read(lua_State* L, int index) {
    const Owner* owner = nullptr;
    Class* object = ReadPointer<Class>(L, index, &owner);
    if (!object) return nullptr;
    if (owner) return Ref<T>(*owner, object);
    if constexpr (std::is_copy_constructible_v<Class>) {
      return std::make_shared<Class>(*object);  // a structure that lies in the script's value
    } else {
      ThrowWrongClass(L, index, ClassOf<Class>());
    }
  }
  static void Push(lua_State* L, const Ref<T>& value) {
    auto shared = std::const_pointer_cast<Class>(value);
    Class* object = shared.get();
    PushShared(L, std::move(shared), object);
  }
};

// Lists, maps and arrays are shared like objects; a script may also pass a table, which is copied into a new one.
template <class T>
requires kIsContainer<T>
struct Convert<Ref<T>> {
  static constexpr Parameter kParameter{Shape::Described, true, nullptr, &TypeOf<T>};
  static Ref<T> Read(lua_State* L, int index) { return ReadAs(L, index, TypeOf<T>()).template As<Ref<T>>(); }
  static void Push(lua_State* L, const Ref<T>& value) { PushAny(L, Any(value)); }
};

template <>
struct Convert<Ref<Table>> {
  static constexpr Parameter kParameter{Shape::Table, true};
  static Ref<Table> Read(lua_State* L, int index) { return ReadTable(L, index); }
  static void Push(lua_State* L, const Ref<Table>& value) { PushReference(L, value.get()); }
};

template <>
struct Convert<Ref<Function>> {
  static constexpr Parameter kParameter{Shape::Function, true};
  static Ref<Function> Read(lua_State* L, int index) { return ReadFunction(L, index); }
  static void Push(lua_State* L, const Ref<Function>& value) { PushReference(L, value.get()); }
};

// ---- callbacks ----

template <class Signature>
class Callback;

template <class Signature>
struct Convert<std::function<Signature>> {
  static constexpr Parameter kParameter{Shape::Function, true, nullptr, nullptr, kCallbackParts<Signature>};
  static std::function<Signature> Read(lua_State* L, int index) {
    auto function = ReadFunction(L, index);
    if (!function) return nullptr;
    return Callback<Signature>(std::move(function));
  }
  // A script's function comes back as it was given; one of compiled code is nil.
  static void Push(lua_State* L, const std::function<Signature>& value) {
    const auto* callback = value.template target<Callback<Signature>>();
    PushReference(L, callback ? callback->ScriptFunction().get() : nullptr);
  }
};

// ---- objects ----

// A class without a form of its own.
template <class T>
concept BoundObject = std::is_class_v<T> && !HasConvert<T>;

template <class T>
void PushStructure(lua_State* L, T value) {
  static_assert(alignof(T) <= alignof(void*), "scripts' values are not aligned enough; pass a Ref");
  const StructureBox box = PushStructure(L, ClassOf<T>(), sizeof(T), !std::is_trivially_destructible_v<T>);
  new (box.Place) T(std::move(value));
  box.Fill([](void* place) { static_cast<T*>(place)->~T(); });
}

// A script may keep what it gets for ever, so a plain pointer goes to it only when the object knows its Ref, or when
// its class says here that its objects last as long as the process.
template <class T>
inline constexpr bool kOutlivesScripts = false;

// What a function returns, or a callback is given. A structure is copied into the script's value, also one that comes
// by a const reference. A pointer or a changeable reference shows the object itself, which must come from a Ref and
// know it (enable_shared_from_this), or last as long as the process.
template <class R>
void PushResult(lua_State* L, R&& value) {
  using T = std::remove_cvref_t<R>;
  if constexpr (HasConvert<T>) {
    Convert<T>::Push(L, std::forward<R>(value));
  } else if constexpr (std::is_pointer_v<T>) {
    using Class = std::remove_const_t<std::remove_pointer_t<T>>;
    static_assert(
        kOutlivesScripts<Class> || requires { value->weak_from_this(); },
        "give scripts a Ref, or declare Lua::kOutlivesScripts for the class");
    if (!value) return PushNil(L);
    PushResult(L, const_cast<Class&>(*value));
  } else if constexpr (!std::is_lvalue_reference_v<R> ||
                       (std::is_const_v<std::remove_reference_t<R>> && std::is_copy_constructible_v<T> &&
                        !std::is_polymorphic_v<T>)) {
    PushStructure<T>(L, std::forward<R>(value));
  } else {
    Owner owner;
    if constexpr (requires { value.weak_from_this(); }) owner = const_cast<T&>(value).weak_from_this().lock();
    PushShared(L, std::move(owner), const_cast<T*>(&value));
  }
}

// `Out<Vector3>&` is an extra result, where `Vector3&` would be an argument that the script passes.
template <class T>
struct Out : T {};
template <class T>
struct Convert<Out<T>> {
  static constexpr Parameter kParameter{Shape::Out, false, nullptr, nullptr, &kResult<T>};
  static void Push(lua_State* L, const T& value) { PushStructure<T>(L, value); }
};

// ---- whole signatures ----

// One parameter of a C++ function. `Value` is held while the function runs.
template <class A>
struct Argument {
  using T = std::remove_cvref_t<A>;
  static constexpr bool kIsOut = false;
  static constexpr Parameter kParameter = Convert<T>::kParameter;
  static T Read(lua_State* L, int index) { return Convert<T>::Read(L, index); }
};

template <class A>
requires BoundObject<std::remove_cvref_t<A>>
struct Argument<A> {
  using T = std::remove_cvref_t<A>;
  static constexpr bool kIsOut = false;
  static constexpr Parameter kParameter{Shape::Object, false, &ClassOf<T>};
  static T& Read(lua_State* L, int index) {
    if (T* object = ReadPointer<T>(L, index)) return *object;
    ThrowWrongClass(L, index, ClassOf<T>());
  }
};

template <class T>
requires(BoundObject<std::remove_const_t<T>> && !HasConvert<T*>) struct Argument<T*> {
  static constexpr bool kIsOut = false;
  static constexpr Parameter kParameter{Shape::Object, true, &ClassOf<std::remove_const_t<T>>};
  static T* Read(lua_State* L, int index) { return ReadPointer<std::remove_const_t<T>>(L, index); }
};

// A changeable reference to anything but an object is an extra result, and takes no argument.
template <class T>
requires(HasConvert<T> && !std::is_const_v<T>) struct Argument<T&> {
  static constexpr bool kIsOut = true;
  static constexpr Parameter kParameter{Shape::Out, false, nullptr, nullptr, &kResult<T>};
};

}  // namespace QuarnCore::Lua
