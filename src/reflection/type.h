#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/text/text_arg.h"
#include "reflection/any.h"
#include "reflection/attribute.h"
#include "reflection/described.h"
#include "reflection/members.h"
#include "reflection/records/container_ops.h"

// One description per class. The header has one line of it, so that users of the class don't compile the rest:
//
//   struct HeroData : Record {
//     enum class Rank : uint8_t { Common, Rare };
//     int32_t id = 0;
//     Ref<ArrayList<Text>> Titles;
//
//     QUARN_DESCRIBED(HeroData);
//   };
//   QUARN_DESCRIBED_ENUM(HeroData::Rank);
//
// The body stands at the top of the source file, its members one to a line:
//
//   QUARN_DESCRIBE(HeroData) {
//     d.Class("Tabrine.Core.Data.HeroData", Base<Record>, MessageTypeAttribute(147457));
//     QUARN_FIELD(id);
//     QUARN_FIELD(Titles, DescAttribute("titles"));
//     d.Property("Power", &HeroData::Power);
//   }
//   QUARN_DESCRIBE_ENUM(HeroData::Rank) {
//     d.Enum("Tabrine.Core.Data.HeroData+Rank");
//     QUARN_VALUE(Common);
//     QUARN_VALUE(Rare, DescAttribute("rare"));
//   }
//
// That gives TypeOf<HeroData>() and RuntimeType(). A plain structure begins with `d.Struct("Full.Name")`, an interface
// with `d.Interface`; a base that is never made by itself is marked Mark::Abstract. TypeBuilder has all that `d` takes.
// A class that writes itself to streams has QUARN_STREAMED or QUARN_RECORD for its line (io/serializable.h).
//
// A class template has no source file. It writes `template <class D> static void Describe(D& d) {...}` and its
// RuntimeType in place; a type that can't carry the member has a free `Describe(D& d, T*)` in its own namespace.
//
// The names of members and values are literals: the record refers to them.
//
// The same text serves two kinds of readers. At run time `TypeOf<HeroData>()` holds it as a `Type` record. At compile
// time a visitor that offers the same operations gets each member with its C++ type and makes straight-line code.

namespace QuarnCore {

class TypeBuilder;
namespace Detail {
class TypeRecords;
}

// ---- The record ----

enum class TypeKind : uint8_t {
  Void,
  Object,  // "any object"
  Primitive,
  String,
  Enum,
  Struct,
  Definition,  // a generic type that is not closed over arguments
  Interface,
  Class,
  Array,
  List,
  Map,
};

class Type {
 public:
  Type(const Type&) = delete;
  Type& operator=(const Type&) = delete;

  // "Namespace.Outer+Name"; a closed generic type reads "Namespace.Name`1[[Argument.Full.Name]]".
  const std::string& FullName() const { return fullName_; }
  // The name without namespace and enclosing class.
  std::string_view Name() const { return name_; }
  std::string_view Namespace() const;

  TypeKind Kind() const { return kind_; }
  // A class, also one that is a container or the text type; interfaces and value types are none.
  bool IsClass() const { return kind_ >= TypeKind::Class || kind_ == TypeKind::Object || IsString(); }
  bool IsInterface() const { return kind_ == TypeKind::Interface; }
  bool IsEnum() const { return kind_ == TypeKind::Enum; }
  bool IsPrimitive() const { return kind_ == TypeKind::Primitive; }
  bool IsString() const { return kind_ == TypeKind::String; }
  bool IsValueType() const {
    return kind_ == TypeKind::Primitive || kind_ == TypeKind::Enum || kind_ == TypeKind::Struct;
  }
  bool IsAbstract() const { return abstract_; }
  // An Object without a RuntimeType of its own: its objects pass for those of its base.
  bool PassesForBase() const { return passesForBase_; }

  const Type* BaseType() const { return base_; }
  // Own interfaces and those of the bases.
  std::span<const Type* const> Interfaces() const { return interfaces_; }
  // Whether a value of `other` may stand where this type is declared: the same type, derived from it or implementing
  // it.
  bool Accepts(const Type& other) const;
  // Whether names from outside may stand for it: a class marked as data (itself or by a base), a plain value, a text,
  // a container of such, or what is never created by itself.
  bool IsData() const;

  // For "HashMap`2" closed over two types, those types; for an array its element type. Empty for others.
  std::span<const Type* const> Arguments() const { return extras_->arguments; }
  // The full name without arguments, "QuarnCore.HashMap`2"; equal to FullName for others.
  std::string_view DefinitionName() const;

  // The members this class declares itself, in declaration order.
  std::span<const FieldInfo> OwnFields() const { return fields_; }
  std::span<const FieldInfo> OwnPrivateFields() const { return extras_->privateFields; }
  std::span<const PropertyInfo> OwnProperties() const { return extras_->properties; }
  std::span<const MethodInfo> OwnMethods() const { return extras_->methods; }
  std::span<const ConstructorInfo> Constructors() const { return extras_->constructors; }
  const Attributes& OwnMarks() const { return marks_; }
  // The nearest mark of its kind, own or of a base class.
  template <class A>
  const A* FindMark() const {
    for (const Type* type = this; type; type = type->base_) {
      if (auto found = FindAttribute<A>(type->marks_)) return found;
    }
    return nullptr;
  }

  // Enumerations: members in declaration order, the width of the declared integer, and whether it is signed.
  std::span<const EnumValueInfo> EnumValues() const { return extras_->values; }
  const EnumValueInfo* FindEnumValue(int64_t value) const;
  int EnumBytes() const { return enumBytes_; }
  bool IsEnumSigned() const { return enumSigned_; }

  const ListOps* List() const { return extras_->list; }     // lists and arrays
  int Rank() const { return List() ? List()->rank() : 0; }  // dimensions of an array, 0 for others
  const MapOps* Map() const { return extras_->map; }

  // A new default value: an empty container, zero, or an object by its constructor without arguments. Fails with
  // an InvalidOperationError for abstract classes and those without such a constructor.
  bool CanCreate() const;
  Any Create() const;

 private:
  friend class TypeBuilder;
  friend class Detail::TypeRecords;
  friend class Any;
  Type() = default;

  // What messages and records, the most numerous types, don't have.
  struct Extras {
    std::span<const Type* const> arguments;
    std::span<const FieldInfo> privateFields;
    std::span<const PropertyInfo> properties;
    std::span<const MethodInfo> methods;
    std::span<const ConstructorInfo> constructors;
    std::span<const EnumValueInfo> values;
    const ListOps* list = nullptr;
    const MapOps* map = nullptr;
    bool (*equals)(const void*, const void*) = nullptr;  // of plain structures
  };
  static const Extras kNoExtras;

  std::string fullName_;
  std::string_view name_;
  TypeKind kind_ = TypeKind::Class;
  bool abstract_ = false;
  bool passesForBase_ = false;
  bool enumSigned_ = true;
  int enumBytes_ = 0;
  const Type* base_ = nullptr;
  std::span<const Type* const> interfaces_;
  Attributes marks_;
  std::span<const FieldInfo> fields_;
  Any (*create_)() = nullptr;
  std::string (*text_)(const void* object) = nullptr;
  const Extras* extras_ = &kNoExtras;
};

// A named, explicit and ordered list of types; the order is data (listings, message numbers, categories follow it).
// Each folder has one, which names the modules of lower folders that its types can't do without.
struct Module {
  std::string Name;  // several may share one
  std::vector<const Type& (*)()> Types;
  std::vector<const Module& (*)()> Needs = {};  // registered before it, in this order
  void (*InstallHooks)() = nullptr;             // fills the hooks of lower folders, once the types are known
};

// ---- Describing ----

template <class B>
struct BaseTag {};
// The described base class, or Object.
template <class B>
inline constexpr BaseTag<B> Base;

// Interfaces that the class offers or is marked with. An interface is described with `d.Interface("Full.Name")`.
template <class... I>
struct ImplementsTag : Attribute {
  constexpr std::string_view AttributeName() const override { return "Implements"; }
};
template <class... I>
inline constexpr ImplementsTag<I...> Implements{};

// The arguments of a constructor that is called by name: `d.Constructor(Signature<int32_t, std::string>)`.
template <class... A>
struct SignatureTag {};
template <class... A>
inline constexpr SignatureTag<A...> Signature;

// Runs the description of T on any visitor, wherever it is written.
template <class T, class D>
[[gnu::always_inline]] inline void DescribeInto(D& d) {
  if constexpr (requires { T::Describe(d); }) {
    T::Describe(d);
  } else {
    Describe(d, static_cast<T*>(nullptr));  // found in the namespace of T
  }
}

// The operations of a description that a compile-time visitor rarely needs, doing nothing. A visitor derives from this
// and writes its own `Class` (to go on with the base first, or not), `Field` and `PrivateField`.
struct DescriptionVisitor {
  template <class... A>
  constexpr void Constant(const A&...) {}
  template <class... A>
  constexpr void Static(const A&...) {}
  template <class... A>
  constexpr void Property(const A&...) {}
  template <class... A>
  constexpr void Method(const A&...) {}
  template <class... A>
  constexpr void Constructor(const A&...) {}
};

template <class E>
concept DescribedEnum = std::is_enum_v<E> &&(
    requires { DescribedType(std::type_identity<E>()); } ||
    requires(DescriptionVisitor d, E* described) { Describe(d, described); });

// How a described enumeration reads in a formatted text.
template <DescribedEnum E>
std::string NameOfEnum(EnumNameTag, E value) {
  return Any(value).ToString();
}

template <class A, class... Marks>
inline constexpr bool HasMark = (std::is_same_v<A, Marks> || ...);

}  // namespace QuarnCore

#include "reflection/records/type_builder.h"  // IWYU pragma: export
