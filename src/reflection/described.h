#pragma once

// The pairs of lines that keep a description out of its class's header. reflection/type.h shows how they are used.

// Declares what overrides a function in some classes and is not virtual in others, so that it can't say `override`.
#ifdef __clang__
#define QUARN_MAY_OVERRIDE(...)                                                                            \
  _Pragma("clang diagnostic push") _Pragma("clang diagnostic ignored \"-Winconsistent-missing-override\"") \
      __VA_ARGS__ _Pragma("clang diagnostic pop")
#else
#define QUARN_MAY_OVERRIDE(...) __VA_ARGS__
#endif

// In the public part of a class, a plain structure or an interface. RuntimeType overrides that of an Object.
#define QUARN_DESCRIBED(T)                                                \
  using DescribedSelf = T;                                                \
  static const ::QuarnCore::Type& DescribedType(::std::type_identity<T>); \
  QUARN_MAY_OVERRIDE(const ::QuarnCore::Type& RuntimeType() const;)       \
  template <class D>                                                      \
  static void Describe(D& d)

// In the source file, in front of the description's body.
#define QUARN_DESCRIBE(T)                                              \
  const ::QuarnCore::Type& T::DescribedType(::std::type_identity<T>) { \
    return ::QuarnCore::Detail::RecordOf<T>();                         \
  }                                                                    \
  const ::QuarnCore::Type& T::RuntimeType() const {                    \
    return ::QuarnCore::Detail::RecordOf<T>();                         \
  }                                                                    \
  template <class D>                                                   \
  void T::Describe(D& d)

// A field under its own name, with its marks.
#define QUARN_FIELD(name, ...) d.Field(#name, &DescribedSelf::name __VA_OPT__(, ) __VA_ARGS__)
// A field that travels and is cloned, but that XML, JSON and access by name don't see.
#define QUARN_PRIVATE_FIELD(name, ...) d.PrivateField(#name, &DescribedSelf::name __VA_OPT__(, ) __VA_ARGS__)

// Behind an enumeration, in its namespace; for one that is nested in a class, behind that class.
#define QUARN_DESCRIBED_ENUM(E) const ::QuarnCore::Type& DescribedType(::std::type_identity<E>)

// In the source file, in the same namespace.
#define QUARN_DESCRIBE_ENUM(E)                                                                \
  [[gnu::cold]] static void DescribeEnum(::QuarnCore::TypeBuilder&, ::std::type_identity<E>); \
  const ::QuarnCore::Type& DescribedType(::std::type_identity<E>) {                           \
    static constinit ::std::atomic<const ::QuarnCore::Type*> made{nullptr};                   \
    return ::QuarnCore::Detail::RecordOnce(made, [](::QuarnCore::TypeBuilder& builder) {      \
      DescribeEnum(builder, ::std::type_identity<E>());                                       \
      builder.Finish(::QuarnCore::Detail::FactsOf<E>());                                      \
    });                                                                                       \
  }                                                                                           \
  static void DescribeEnum(::QuarnCore::TypeBuilder& d, [[maybe_unused]] ::std::type_identity<E> described)

// A member of the enumeration under its own name, with its marks.
#define QUARN_VALUE(name, ...) d.Value(#name, decltype(described)::type::name __VA_OPT__(, ) __VA_ARGS__)
