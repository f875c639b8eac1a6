#pragma once

// Makes the run-time record from a description. Included by reflection/type.h; only the names there are for callers.
//
// Every described class passes through here, so what can be said once for all of them is said in type_builder.cpp.

#include <atomic>
#include <bit>

#include "reflection/records/container_code.h"
#include "reflection/records/record_arena.h"
#include "reflection/type.h"

namespace QuarnCore {

namespace Detail {

// What the compiler knows of a type beside its description.
struct TypeFacts {
  Any (*create)() = nullptr;
  bool (*equals)(const void*, const void*) = nullptr;
  std::string (*text)(const void*) = nullptr;
  ptrdiff_t objectOffset = 0;
  bool isAbstract = false;
  bool passesForBase = false;
  bool isSigned = false;
  int8_t enumBytes = 0;
};

// The class that declares a member.
template <class C, class M>
C* DeclarerOf(M C::*);
template <class Member>
using OwnerOf = std::remove_pointer_t<decltype(DeclarerOf(Member()))>;

Any CreateAsAny(Ref<Object> (*create)());

template <class T>
Any CreateDefault() {
  if constexpr (std::is_base_of_v<Object, T>) {
    return CreateAsAny(&CreateObject<T>);
  } else {
    return Any(T());
  }
}

template <class T>
[[gnu::always_inline]] inline TypeFacts FactsOf() {
  TypeFacts facts;
  facts.isAbstract = std::is_abstract_v<T>;
  if constexpr (std::is_enum_v<T>) {
    facts.enumBytes = sizeof(T);
    facts.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
  } else if constexpr (!std::is_abstract_v<T>) {
    if constexpr (std::is_default_constructible_v<T>) facts.create = &CreateDefault<T>;
    if constexpr (requires(const T& object) { std::string(object.ToString()); }) {
      facts.text = [](const void* address) -> std::string {
        using Held = std::conditional_t<std::is_base_of_v<Object, T>, Object, T>;
        return static_cast<const T*>(static_cast<const Held*>(address))->ToString();
      };
    }
    if constexpr (!std::is_polymorphic_v<T> && std::equality_comparable<T>) {
      facts.equals = [](const void* a, const void* b) {
        return *static_cast<const T*>(a) == *static_cast<const T*>(b);
      };
    }
  }
  if constexpr (std::is_base_of_v<Object, T>) {
    facts.passesForBase = !std::is_same_v<OwnerOf<decltype(&T::RuntimeType)>, T>;
    constexpr uintptr_t kAnywhere = 1 << 16;
    facts.objectOffset = reinterpret_cast<char*>(static_cast<Object*>(reinterpret_cast<T*>(kAnywhere))) -
                         reinterpret_cast<char*>(kAnywhere);
  }
  return facts;
}

// Calls `fn` with each argument taken out of its Any.
template <class R, class... A, class F>
Any Invoke(F&& fn, std::span<const Any> arguments) {
  if (arguments.size() != sizeof...(A)) throw ArgumentError("Parameter count mismatch");
  return [&]<size_t... I>(std::index_sequence<I...>) {
    if constexpr (std::is_void_v<R>) {
      fn(arguments[I].template As<std::remove_cvref_t<A>>()...);
      return Any();
    } else {
      return Any(std::remove_cvref_t<R>(fn(arguments[I].template As<std::remove_cvref_t<A>>()...)));
    }
  }
  (std::index_sequence_for<A...>());
}

template <class M>
M TargetOf(const void* bytes) {
  M target;
  std::memcpy(&target, bytes, sizeof target);
  return target;
}

// The code that calls a member function, or a function.
template <class C, class M, class R, class... A>
Callable CallMember(M method) {
  return {method, [](const void* target, void* owner, std::span<const Any> arguments) {
            // The sanitizer looks for a C where a member of its second base finds itself.
            auto call = [&](auto&&... values) __attribute__((no_sanitize("vptr")))->R {
              return (static_cast<C*>(owner)->*TargetOf<M>(target))(std::forward<decltype(values)>(values)...);
            };
            return Invoke<R, A...>(call, arguments);
          }};
}
template <class R, class... A>
Callable CallFunction(R (*function)(A...)) {
  return {function, [](const void* target, void*, std::span<const Any> arguments) {
            return Invoke<R, A...>(TargetOf<R (*)(A...)>(target), arguments);
          }};
}

}  // namespace Detail

// Writes into a record that is being made; a copy writes into the same.
class TypeBuilder {
 public:
  // What every class says is compiled into its description; as functions there would be several for each class.
  template <class B, class... M>
  [[gnu::always_inline]] void Class(std::string_view fullName, BaseTag<B>, const M&... marks) {
    Start(fullName, TypeKind::Class, &TypeOf<B>());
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
    (AddMark(marks), ...);
  }

  template <class C, class F, class... M>
  [[gnu::always_inline]] void Field(std::string_view name, F C::*member, const M&... marks) {
    static_assert(sizeof(member) == sizeof(ptrdiff_t));
    // How a member of a plain class hierarchy is represented.
    AddField(name, &Detail::kSlotOps<F>, std::bit_cast<ptrdiff_t>(member));
    (AddMark(marks), ...);
  }
  // A field that travels and is cloned, but is none of the record's OwnFields.
  template <class C, class F, class... M>
  void PrivateField(std::string_view name, F C::*member, const M&... marks) {
    Field(name, member, marks...);
    HideLastField();
  }
  // A compile-time or run-time constant of the class.
  template <class F, class... M>
  [[gnu::always_inline]] void Constant(std::string_view name, const F* value, const M&... marks) {
    AddStatic(name, &Detail::kSlotOps<F>, const_cast<F*>(value), true);
    (AddMark(marks), ...);
  }
  template <class F, class... M>
  void Static(std::string_view name, F* value, const M&... marks) {
    AddStatic(name, &Detail::kSlotOps<F>, value, false);
    (AddMark(marks), ...);
  }

  // A property that can be read, and written when a setter is given. Functions make a static one.
  template <class C, class R, class... M>
  void Property(std::string_view name, R (C::*getter)() const, const M&... marks) {
    AddProperty(name, &TypeOf<std::remove_cvref_t<R>>, Detail::CallMember<const C, R (C::*)() const, R>(getter), false);
    (AddPropertyPart(marks), ...);
  }
  template <class R, class... M>
  void Property(std::string_view name, R (*getter)(), const M&... marks) {
    AddProperty(name, &TypeOf<std::remove_cvref_t<R>>, Detail::CallFunction(getter), true);
    (AddPropertyPart(marks), ...);
  }

  template <class C, class R, class... A, class... M>
  void Method(std::string_view name, R (C::*method)(A...), const M&... marks) {
    AddMethod<R, A...>(name, Detail::CallMember<C, R (C::*)(A...), R, A...>(method), false);
    (AddMark(marks), ...);
  }
  template <class C, class R, class... A, class... M>
  void Method(std::string_view name, R (C::*method)(A...) const, const M&... marks) {
    AddMethod<R, A...>(name, Detail::CallMember<const C, R (C::*)(A...) const, R, A...>(method), false);
    (AddMark(marks), ...);
  }
  template <class R, class... A, class... M>
  void Method(std::string_view name, R (*function)(A...), const M&... marks) {
    AddMethod<R, A...>(name, Detail::CallFunction(function), true);
    (AddMark(marks), ...);
  }

  template <class C, class... A>
  void Constructor(SignatureTag<C, A...>) {
    AddConstructor({&Detail::kSlotOps<std::remove_cvref_t<A>>...}, [](std::span<const Any> arguments) {
      return Detail::Invoke<Ref<C>, A...>([](auto&&... values) { return New<C>(values...); }, arguments);
    });
  }

  template <class... M>
  void Enum(std::string_view fullName, const M&... marks) {
    Start(fullName, TypeKind::Enum);
    (AddMark(marks), ...);
  }
  template <class E, class... M>
  void Value(std::string_view name, E value, const M&... marks) {
    AddEnumValue(name, static_cast<int64_t>(value));
    (AddMark(marks), ...);
  }

  // A description runs once. Being cold makes its code small and keeps that of all classes together, on few pages.
  [[gnu::cold]] void Start(std::string_view fullName, TypeKind kind, const Type* base = nullptr);
  void Finish(const Detail::TypeFacts& facts);
  // `arguments` narrows what a container of any objects takes.
  void Container(const Detail::ListCode& code, const Type* element = nullptr);
  void Container(const Detail::MapCode& code, const Type* key = nullptr, const Type* value = nullptr);

 private:
  friend class Detail::TypeRecords;

  struct Draft {
    explicit Draft(Type& type) : type(type) {}

    Type& type;
    Type::Extras* extras = nullptr;
    Attributes* marks = nullptr;  // of the class or member that was described last
    // The mark of the class that has a say about each of its fields.
    const Attribute* checker = nullptr;
    void (*check)(const Attribute& checker, const FieldInfo& field) = nullptr;
    std::vector<FieldInfo> fields;
    std::vector<FieldInfo> privateFields;
    std::vector<PropertyInfo> properties;
    std::vector<MethodInfo> methods;
    std::vector<ConstructorInfo> constructors;
    std::vector<EnumValueInfo> values;
  };

  explicit TypeBuilder(Draft& draft) : draft_(draft) {}
  // Gives the members to the record.
  void Close();

  Type::Extras& Extras();  // the record's own, from the first call on

  void AddAttribute(const Attribute* mark);
  void AddInterface(const Type& type);
  void AddField(std::string_view name, const SlotOps* slot, ptrdiff_t offset);
  void HideLastField();
  void AddStatic(std::string_view name, const SlotOps* slot, void* place, bool isConstant);
  void AddProperty(std::string_view name, const Type& (*type)(), const Callable& getter, bool isStatic);
  void AddSetter(const Callable& setter);
  void AddMethod(std::string_view name, const Callable& invoke, bool isStatic, const Type& (*result)(),
                 std::initializer_list<const Type& (*)()> parameters);
  void AddConstructor(std::initializer_list<const SlotOps*> parameters, Any (*make)(std::span<const Any>));
  void AddEnumValue(std::string_view name, int64_t value);

  template <class R, class... A>
  void AddMethod(std::string_view name, const Callable& invoke, bool isStatic) {
    AddMethod(name, invoke, isStatic, &TypeOf<std::remove_cvref_t<R>>, {&TypeOf<std::remove_cvref_t<A>>...});
  }

  // To the class or member that was described last.
  template <class M>
  void AddMark(const M& mark) {
    const M* kept = Detail::RecordArena::Make<M>(mark);
    AddAttribute(kept);
    if constexpr (requires(const FieldInfo& field) { mark.CheckField(field); }) {
      draft_.checker = kept;
      draft_.check = [](const Attribute& by, const FieldInfo& field) { static_cast<const M&>(by).CheckField(field); };
    }
  }
  void AddMark(const Mark::AbstractType&) { draft_.type.abstract_ = true; }
  template <class... I>
  void AddMark(const ImplementsTag<I...>&) {
    (AddInterface(TypeOf<I>()), ...);
  }

  template <class C, class V>
  void AddPropertyPart(void (C::*setter)(V)) {
    AddSetter(Detail::CallMember<C, void (C::*)(V), void, V>(setter));
  }
  template <class V>
  void AddPropertyPart(void (*setter)(V)) {
    AddSetter(Detail::CallFunction(setter));
  }
  template <class M>
  requires std::is_base_of_v<Attribute, M>
  void AddPropertyPart(const M& mark) { AddMark(mark); }

  Draft& draft_;
};

namespace Detail {

template <class T, class Member>
inline constexpr bool kIsInherited = false;
template <class T, class F, class C>
inline constexpr bool kIsInherited<T, F C::*> = !std::is_same_v<C, T>;
template <class T, class... Members>
concept Inherits = (kIsInherited<T, Members> || ...);

}  // namespace Detail

// What the description of T writes to. A record calls and reads all members on a T, so those of a base are turned into
// members of T first: that base may lie anywhere in it.
template <class T>
class TypeBuilderOf : public TypeBuilder {
  template <class F, class C>
  static F T::*Own(F C::*member) {
    return member;
  }
  template <class M>
  static const M& Own(const M& mark) {
    return mark;
  }

 public:
  explicit TypeBuilderOf(const TypeBuilder& builder) : TypeBuilder(builder) {}

  using TypeBuilder::Field, TypeBuilder::PrivateField, TypeBuilder::Property, TypeBuilder::Method;

  template <class C, class F, class... M>
  requires Detail::Inherits<T, F C::*>
  void Field(std::string_view name, F C::*member, const M&... marks) {
    TypeBuilder::Field(name, Own(member), marks...);
  }
  template <class C, class F, class... M>
  requires Detail::Inherits<T, F C::*>
  void PrivateField(std::string_view name, F C::*member, const M&... marks) {
    TypeBuilder::PrivateField(name, Own(member), marks...);
  }
  template <class C, class R, class... M>
  requires Detail::Inherits<T, R (C::*)() const, M...>
  void Property(std::string_view name, R (C::*getter)() const, const M&... marks) {
    TypeBuilder::Property(name, Own(getter), Own(marks)...);
  }
  template <class C, class R, class... A, class... M>
  requires Detail::Inherits<T, R (C::*)(A...)>
  void Method(std::string_view name, R (C::*method)(A...), const M&... marks) {
    TypeBuilder::Method(name, Own(method), marks...);
  }
  template <class C, class R, class... A, class... M>
  requires Detail::Inherits<T, R (C::*)(A...) const>
  void Method(std::string_view name, R (C::*method)(A...) const, const M&... marks) {
    TypeBuilder::Method(name, Own(method), marks...);
  }
};

namespace Detail {

template <class T>
struct Describer {
  [[gnu::cold]] static void Run(TypeBuilder& builder) {
    std::conditional_t<std::is_class_v<T>, TypeBuilderOf<T>, TypeBuilder> own(builder);
    DescribeInto<T>(own);
    builder.Finish(FactsOf<T>());
  }
};

// One container class of the program's code. It enters the list of all of them when the program starts, whether or not
// its record is ever asked for.
struct ContainerClass {
  explicit ContainerClass(const Type& (*type)()) : type(type), next(std::exchange(last, this)) {}

  const Type& (*type)();
  const ContainerClass* next;
  static constinit const ContainerClass* last;
};
template <class C>
inline const ContainerClass kContainerClass(&TypeOf<C>);

template <class C, class Code>
void DescribeContainer(TypeBuilder& builder, const Code& code) {
  static_cast<void>(&kContainerClass<C>);  // the mention is what makes it
  builder.Container(code);
}
template <class T>
struct Describer<ArrayList<T>> {
  static void Run(TypeBuilder& builder) { DescribeContainer<ArrayList<T>>(builder, kListCode<ArrayList<T>, 0>); }
};
template <class T>
struct Describer<Array<T>> {
  static void Run(TypeBuilder& builder) { DescribeContainer<Array<T>>(builder, kListCode<Array<T>, 1>); }
};
template <class T, size_t Rank>
struct Describer<MultiArray<T, Rank>> {
  static void Run(TypeBuilder& builder) {
    DescribeContainer<MultiArray<T, Rank>>(builder, kListCode<MultiArray<T, Rank>, Rank>);
  }
};
template <class K, class V, class... C>
struct Describer<HashMap<K, V, C...>> {
  static_assert(!std::is_same_v<V, std::string>,
                "two maps would bear one name: texts in a map that is handed on are Text");
  static void Run(TypeBuilder& builder) {
    DescribeContainer<HashMap<K, V, C...>>(builder, kMapCode<HashMap<K, V, C...>>);
  }
};

// References and optional values answer for what they hold.
template <class T>
struct TypeKey {
  using Of = T;
};
template <class T>
struct TypeKey<const T> : TypeKey<T> {};
template <class T>
struct TypeKey<Ref<T>> : TypeKey<T> {};
template <class T>
struct TypeKey<std::optional<T>> : TypeKey<T> {};
template <>
struct TypeKey<Object> : TypeKey<Any> {};

// Makes the record at the first call. Records are never destroyed.
const Type& MakeType(std::atomic<const Type*>& made, void (*describe)(TypeBuilder&));

[[gnu::always_inline]] inline const Type& RecordOnce(std::atomic<const Type*>& made, void (*describe)(TypeBuilder&)) {
  const Type* type = made.load(std::memory_order_acquire);
  return type ? *type : MakeType(made, describe);
}

template <class T>
inline constinit std::atomic<const Type*> record_of{nullptr};

// For the place where the description of T can be seen.
template <class T>
[[gnu::always_inline]] inline const Type& RecordOf() {
  return RecordOnce(record_of<T>, &Describer<T>::Run);
}

}  // namespace Detail

template <class T>
const Type& TypeOf() {
  using Of = typename Detail::TypeKey<T>::Of;
  constexpr std::type_identity<T> self;
  if constexpr (!std::is_same_v<T, Of>) {
    return TypeOf<Of>();
  } else if constexpr (requires { T::DescribedType(self); }) {
    return T::DescribedType(self);
  } else if constexpr (requires { DescribedType(self); }) {
    return DescribedType(self);  // found in the namespace of the enumeration
  } else {
    return Detail::RecordOf<T>();
  }
}

}  // namespace QuarnCore
