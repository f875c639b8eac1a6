#pragma once

// Makes the run-time record from a description. Included by reflection/type.h; only the names there are for callers.

#include <bit>
#include <cstring>

#include "core/date_time.h"
#include "reflection/type.h"

namespace QuarnCore {

template <class T>
class ArrayList;
template <class T>
class Array;
template <class T, size_t Rank>
class MultiArray;
template <class K, class V, class C>
class HashMap;

namespace Detail {

template <class F>
inline constexpr SlotOps kSlotOps{
    &TypeOf<F>,
    [](const void* slot) -> Any { return AnyTraits<F>::Put(*static_cast<const F*>(slot)); },
    [](void* slot, const Any& value) { *static_cast<F*>(slot) = value.As<F>(); },
};

Any PutNew(Object* object);

template <class T>
Any CreateDefault() {
  if constexpr (std::is_base_of_v<Object, T>) {
    return PutNew(new T());  // keeps the counting out of every class's code
  } else {
    return Any(T());
  }
}

// Calls `fn` with each argument taken out of its Any.
template <class... A, class F, size_t... I>
decltype(auto) CallWith(F&& fn, std::span<const Any> arguments, std::index_sequence<I...>) {
  if (arguments.size() != sizeof...(A)) throw ArgumentError("Parameter count mismatch");
  return fn(arguments[I].template As<std::remove_cvref_t<A>>()...);
}

template <class R, class... A, class F>
Any Invoke(F&& fn, std::span<const Any> arguments) {
  if constexpr (std::is_void_v<R>) {
    CallWith<A...>(fn, arguments, std::index_sequence_for<A...>());
    return Any();
  } else {
    return Any(std::remove_cvref_t<R>(CallWith<A...>(fn, arguments, std::index_sequence_for<A...>())));
  }
}

}  // namespace Detail

class TypeBuilder {
 public:
  explicit TypeBuilder(Type& type) : type_(type) {}

  template <class B, class... M>
  void Class(std::string_view fullName, BaseTag<B>, const M&... marks) {
    Start(fullName, TypeKind::Class);
    if constexpr (std::is_same_v<B, Object>) {
      SetBase(TypeOf<Any>());
    } else {
      SetBase(TypeOf<B>());
    }
    (AddMark(marks), ...);
  }
  // A plain value structure.
  template <class... M>
  void Struct(std::string_view fullName, const M&... marks) {
    Start(fullName, TypeKind::Struct);
    (AddMark(marks), ...);
  }
  template <class... M>
  void Interface(std::string_view fullName, const M&... marks) {
    Start(fullName, TypeKind::Interface);
    type_.abstract_ = true;
    (AddMark(marks), ...);
  }

  template <class C, class F, class... M>
  void Field(std::string_view name, F C::*member, const M&... marks) {
    static_assert(sizeof(member) == sizeof(ptrdiff_t));
    FieldInfo& field = AddField(name, &Detail::kSlotOps<F>);
    field.Offset = std::bit_cast<ptrdiff_t>(member);  // how a member of a plain class hierarchy is represented
    (field.Marks.push_back(std::make_shared<M>(marks)), ...);
  }
  // A compile-time or run-time constant of the class.
  template <class F, class... M>
  void Constant(std::string_view name, const F* value, const M&... marks) {
    FieldInfo& field = AddField(name, &Detail::kSlotOps<F>);
    field.StaticSlot = const_cast<F*>(value);
    field.IsStatic = field.IsConstant = true;
    (field.Marks.push_back(std::make_shared<M>(marks)), ...);
  }
  template <class F, class... M>
  void Static(std::string_view name, F* value, const M&... marks) {
    FieldInfo& field = AddField(name, &Detail::kSlotOps<F>);
    field.StaticSlot = value;
    field.IsStatic = true;
    (field.Marks.push_back(std::make_shared<M>(marks)), ...);
  }

  // A property that can be read, and written when a setter is given.
  template <class C, class R, class... M>
  void Property(std::string_view name, R (C::*getter)() const, const M&... marks) {
    PropertyInfo& property = AddProperty(name, &TypeOf<std::remove_cvref_t<R>>);
    property.Getter = [getter](void* owner) {
      return Any(std::remove_cvref_t<R>((static_cast<C*>(owner)->*getter)()));
    };
    (AddPropertyPart<C>(property, marks), ...);
  }

  template <class C, class R, class... A, class... M>
  void Method(std::string_view name, R (C::*method)(A...), const M&... marks) {
    AddMethod<R, A...>(name, false, marks...).Invoke = [method](void* owner, std::span<const Any> arguments) {
      auto call = [&](auto&&... values) -> R { return (static_cast<C*>(owner)->*method)(values...); };
      return Detail::Invoke<R, A...>(call, arguments);
    };
  }
  template <class C, class R, class... A, class... M>
  void Method(std::string_view name, R (C::*method)(A...) const, const M&... marks) {
    AddMethod<R, A...>(name, false, marks...).Invoke = [method](void* owner, std::span<const Any> arguments) {
      auto call = [&](auto&&... values) -> R { return (static_cast<const C*>(owner)->*method)(values...); };
      return Detail::Invoke<R, A...>(call, arguments);
    };
  }
  template <class R, class... A, class... M>
  void Method(std::string_view name, R (*function)(A...), const M&... marks) {
    AddMethod<R, A...>(name, true, marks...).Invoke = [function](void*, std::span<const Any> arguments) {
      return Detail::Invoke<R, A...>(function, arguments);
    };
  }

  template <class C, class... A>
  void Constructor(SignatureTag<C, A...>) {
    AddConstructor({&TypeOf<A>...}, [](std::span<const Any> arguments) {
      return Detail::Invoke<Ref<C>, A...>([](auto&&... values) { return std::make_shared<C>(values...); }, arguments);
    });
  }

  template <class... M>
  void Enum(std::string_view fullName, const M&... marks) {
    Start(fullName, TypeKind::Enum);
    (AddMark(marks), ...);
  }
  template <class E, class... M>
  void Value(std::string_view name, E value, const M&... marks) {
    EnumValueInfo& info = AddEnumValue(name, static_cast<int64_t>(value));
    (info.Marks.push_back(std::make_shared<M>(marks)), ...);
  }

  // What the compiler knows of T beside its description.
  template <class T>
  void Facts() {
    if constexpr (std::is_enum_v<T>) {
      using U = std::underlying_type_t<T>;
      SetEnumWidth(sizeof(U), std::is_signed_v<U>);
      type_.create_ = &Detail::CreateDefault<T>;
    } else if constexpr (!std::is_abstract_v<T>) {
      if constexpr (std::is_default_constructible_v<T>) type_.create_ = &Detail::CreateDefault<T>;
      if constexpr (!std::is_polymorphic_v<T> && std::equality_comparable<T>) {
        type_.equals_ = [](const void* a, const void* b) {
          return *static_cast<const T*>(a) == *static_cast<const T*>(b);
        };
      }
    } else {
      type_.abstract_ = true;
    }
    if constexpr (std::is_base_of_v<Object, T>) {
      // Offsets count from the Object, so it has to stand first.
      alignas(T) static char place[sizeof(T)];
      CheckObjectFirst(place, static_cast<Object*>(reinterpret_cast<T*>(place)));
    }
  }

  void Builtin(std::string_view fullName, TypeKind kind, Any (*create)());
  void Container(std::string_view definition, TypeKind kind, std::initializer_list<const Type& (*)()> arguments,
                 const ListOps* list, const MapOps* map, Any (*create)());
  void MultiArray(const Type& (*element)(), int rank, const GridOps* grid, Any (*create)());

 private:
  void Start(std::string_view fullName, TypeKind kind);
  void SetBase(const Type& base);
  void SetEnumWidth(int bytes, bool isSigned);
  void AddInterface(const Type& type);
  FieldInfo& AddField(std::string_view name, const SlotOps* slot);
  PropertyInfo& AddProperty(std::string_view name, const Type& (*type)());
  MethodInfo& NewMethod(std::string_view name, bool isStatic);
  void AddConstructor(std::vector<const Type& (*)()> parameters, Any (*make)(std::span<const Any>));
  EnumValueInfo& AddEnumValue(std::string_view name, int64_t value);
  void CheckObjectFirst(const void* whole, const void* object);

  template <class M>
  void AddMark(const M& mark) {
    type_.marks_.push_back(std::make_shared<M>(mark));
  }
  template <class... I>
  void AddMark(const ImplementsTag<I...>&) {
    (AddInterface(TypeOf<I>()), ...);
  }

  template <class C, class V>
  void AddPropertyPart(PropertyInfo& property, void (C::*const& setter)(V)) {
    property.Setter = [setter](void* owner, const Any& value) {
      (static_cast<C*>(owner)->*setter)(value.As<std::remove_cvref_t<V>>());
    };
  }
  template <class C, class M>
  requires std::is_base_of_v<Attribute, M>
  void AddPropertyPart(PropertyInfo& property, const M& mark) { property.Marks.push_back(std::make_shared<M>(mark)); }

  template <class R, class... A, class... M>
  MethodInfo& AddMethod(std::string_view name, bool isStatic, const M&... marks) {
    MethodInfo& method = NewMethod(name, isStatic);
    method.Return = &TypeOf<std::remove_cvref_t<R>>;
    method.Parameters = {&TypeOf<std::remove_cvref_t<A>>...};
    (method.Marks.push_back(std::make_shared<M>(marks)), ...);
    return method;
  }

  Type& type_;
};

namespace Detail {

// References and optional values answer for what they hold.
template <class T>
struct TypeKey {
  using Of = T;
};
template <class T>
struct TypeKey<const T> : TypeKey<T> {};
template <class T>
struct TypeKey<std::shared_ptr<T>> : TypeKey<T> {};
template <class T>
struct TypeKey<std::optional<T>> : TypeKey<T> {};
template <>
struct TypeKey<Object> : TypeKey<Any> {};

struct Builtin {
  std::string_view name;
  TypeKind kind = TypeKind::Primitive;
};
template <class T>
inline constexpr Builtin kBuiltin{};
template <>
inline constexpr Builtin kBuiltin<void>{"System.Void", TypeKind::Void};
template <>
inline constexpr Builtin kBuiltin<Any>{"System.Object", TypeKind::Object};
template <>
inline constexpr Builtin kBuiltin<const Type*>{"System.Type", TypeKind::Class};
template <>
inline constexpr Builtin kBuiltin<std::string>{"System.String", TypeKind::String};
template <>
inline constexpr Builtin kBuiltin<bool>{"System.Boolean"};
template <>
inline constexpr Builtin kBuiltin<char16_t>{"System.Char"};
template <>
inline constexpr Builtin kBuiltin<int8_t>{"System.SByte"};
template <>
inline constexpr Builtin kBuiltin<uint8_t>{"System.Byte"};
template <>
inline constexpr Builtin kBuiltin<int16_t>{"System.Int16"};
template <>
inline constexpr Builtin kBuiltin<uint16_t>{"System.UInt16"};
template <>
inline constexpr Builtin kBuiltin<int32_t>{"System.Int32"};
template <>
inline constexpr Builtin kBuiltin<uint32_t>{"System.UInt32"};
template <>
inline constexpr Builtin kBuiltin<int64_t>{"System.Int64"};
template <>
inline constexpr Builtin kBuiltin<uint64_t>{"System.UInt64"};
template <>
inline constexpr Builtin kBuiltin<float>{"System.Single"};
template <>
inline constexpr Builtin kBuiltin<double>{"System.Double"};
template <>
inline constexpr Builtin kBuiltin<DateTime>{"System.DateTime", TypeKind::Struct};
template <>
inline constexpr Builtin kBuiltin<TimeSpan>{"System.TimeSpan", TypeKind::Struct};

template <class T>
struct Describer {
  static void Run(TypeBuilder& builder) {
    if constexpr (!kBuiltin<T>.name.empty()) {
      Any (*create)() = nullptr;
      if constexpr (!std::is_void_v<T> && !std::is_same_v<T, Any>) create = &CreateDefault<T>;
      builder.Builtin(kBuiltin<T>.name, kBuiltin<T>.kind, create);
      if constexpr (std::is_class_v<T> && std::equality_comparable<T>) builder.Facts<T>();
    } else {
      DescribeInto<T>(builder);
      builder.Facts<T>();
    }
  }
};

// Lists and arrays keep one interface: Count(), Add (lists), operator[] and a constructor from a count.
template <class L, class T, bool kGrows>
inline constexpr ListOps kListOps{
    &TypeOf<T>,
    [](const void* list) -> int32_t { return static_cast<const L*>(list)->Count(); },
    [](const void* list, int32_t index) -> Any { return AnyTraits<T>::Put((*static_cast<const L*>(list))[index]); },
    [](void* list, int32_t index, const Any& value) { (*static_cast<L*>(list))[index] = value.As<T>(); },
    [] {
      void (*add)(void*, const Any&) = nullptr;
      if constexpr (kGrows) add = [](void* list, const Any& value) { static_cast<L*>(list)->Add(value.As<T>()); };
      return add;
    }(),
    [](int32_t count) { return Any(std::make_shared<L>(count)); },
};

template <class T>
struct Describer<ArrayList<T>> {
  static void Run(TypeBuilder& builder) {
    builder.Container("QuarnCore.ArrayList`1", TypeKind::List, {&TypeOf<T>}, &kListOps<ArrayList<T>, T, true>, nullptr,
                      [] { return Any(std::make_shared<ArrayList<T>>()); });
  }
};

template <class T>
struct Describer<Array<T>> {
  static void Run(TypeBuilder& builder) {
    builder.Container("", TypeKind::Array, {&TypeOf<T>}, &kListOps<Array<T>, T, false>, nullptr,
                      [] { return Any(std::make_shared<Array<T>>()); });
  }
};

template <class A, class T>
inline constexpr GridOps kGridOps{
    &TypeOf<T>,
    [](const void* grid, size_t dimension) { return static_cast<const A*>(grid)->Length(dimension); },
    [](const void* grid, int32_t x, int32_t y) -> Any {
      return AnyTraits<T>::Put((*static_cast<const A*>(grid))(x, y));
    },
    [](void* grid, int32_t x, int32_t y, const Any& value) { (*static_cast<A*>(grid))(x, y) = value.As<T>(); },
    [](int32_t width, int32_t height) { return Any(std::make_shared<A>(width, height)); },
};

template <class T, size_t Rank>
struct Describer<MultiArray<T, Rank>> {
  using A = MultiArray<T, Rank>;
  static void Run(TypeBuilder& builder) {
    const GridOps* grid = nullptr;
    if constexpr (Rank == 2) grid = &kGridOps<A, T>;
    builder.MultiArray(&TypeOf<T>, Rank, grid, [] { return Any(std::make_shared<A>()); });
  }
};

template <class M, class K, class V>
inline constexpr MapOps kMapOps{
    &TypeOf<K>,
    &TypeOf<V>,
    [](const void* map) -> int32_t { return static_cast<const M*>(map)->Count(); },
    [](const void* map, void* context, void (*each)(void*, const Any&, const Any&)) {
      for (const auto& entry : *static_cast<const M*>(map))
        each(context, AnyTraits<K>::Put(entry.Key), AnyTraits<V>::Put(entry.Value));
    },
    [](const void* map, const Any& key) -> Any {
      V value{};
      return static_cast<const M*>(map)->TryGetValue(key.As<K>(), value) ? AnyTraits<V>::Put(value) : Any();
    },
    [](void* map, const Any& key, const Any& value) { static_cast<M*>(map)->Put(key.As<K>(), value.As<V>()); },
    [](void* map, const Any& key, const Any& value) { static_cast<M*>(map)->Add(key.As<K>(), value.As<V>()); },
    [](int32_t capacity) { return Any(std::make_shared<M>(capacity)); },
};

template <class K, class V, class... C>
struct Describer<HashMap<K, V, C...>> {
  using M = HashMap<K, V, C...>;
  static void Run(TypeBuilder& builder) {
    builder.Container("QuarnCore.HashMap`2", TypeKind::Map, {&TypeOf<K>, &TypeOf<V>}, nullptr, &kMapOps<M, K, V>,
                      [] { return Any(std::make_shared<M>()); });
  }
};

}  // namespace Detail

template <class T>
const Type& TypeOf() {
  using Of = typename Detail::TypeKey<T>::Of;
  if constexpr (std::is_same_v<T, Of>) {
    static const Type type(&Detail::Describer<T>::Run);
    return type;
  } else {
    return TypeOf<Of>();
  }
}

}  // namespace QuarnCore
