#pragma once

#include <functional>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "reflection/any.h"

// One description per class. A class describes itself once, in a static template `Describe`:
//
//   struct HeroData : Record {
//     int32_t id = 0;
//     Ref<ArrayList<Text>> Titles;
//
//     const Type& RuntimeType() const override { return TypeOf<HeroData>(); }
//     template <class D>
//     static void Describe(D& d) {
//       d.Class("Tabrine.Core.Data.HeroData", Base<Record>, MessageTypeAttribute(147457));
//       d.Field("id", &HeroData::id);
//       d.Field("Titles", &HeroData::Titles, DescAttribute("titles"));
//     }
//   };
//
// An enumeration, or a class that can't carry the member, has a free `template <class D> void Describe(D& d, T*)` in
// its own namespace instead; an enumeration calls `d.Enum("Full.Name", marks...)` and `d.Value("Name", E::Name)`.
//
// The same text serves two kinds of readers. At run time `TypeOf<HeroData>()` holds it as a `Type` record. At compile
// time a visitor that offers the same operations gets each member with its C++ type and makes straight-line code.

namespace QuarnCore {

class TypeBuilder;

// ---- Marks ----------------------------------------------------------------------------------------------------------

// What is attached to a class or member. Marks are literal values, so that compile-time readers get them for nothing.
struct Attribute {
  // The short name of the attribute's class.
  constexpr virtual std::string_view AttributeName() const = 0;
};

namespace Mark {
// The class is plain data: bytes, files and scripts may name it to have it created. Derived classes are data too.
struct DataType : Attribute {
  constexpr std::string_view AttributeName() const override { return "DataAttribute"; }
};
// The field never travels on the wire and is not cloned.
struct NotWrittenType : Attribute {
  constexpr std::string_view AttributeName() const override { return "NotWrittenAttribute"; }
};
// The field is a password, token or key: dumps and logs show that it is set, not what it holds.
struct SecretType : Attribute {
  constexpr std::string_view AttributeName() const override { return "SecretAttribute"; }
};
inline constexpr DataType Data{};
inline constexpr NotWrittenType NotWritten{};
inline constexpr SecretType Secret{};
}  // namespace Mark

using Attributes = std::vector<std::shared_ptr<const Attribute>>;

template <class A>
const A* FindAttribute(const Attributes& attributes) {
  for (const auto& attribute : attributes) {
    if (auto found = dynamic_cast<const A*>(attribute.get())) return found;
  }
  return nullptr;
}

// ---- Members --------------------------------------------------------------------------------------------------------

struct MemberInfo {
  std::string Name;
  const Type* DeclaringType = nullptr;
  Attributes Marks;

  template <class A>
  const A* Get() const {
    return FindAttribute<A>(Marks);
  }
};

// How values of one C++ type lie in memory, whatever field holds them.
struct SlotOps {
  const Type& (*type)();
  Any (*get)(const void* slot);
  void (*set)(void* slot, const Any& value);  // an InvalidCastError for a value of another kind
};

struct FieldInfo : MemberInfo {
  const SlotOps* Slot = nullptr;
  ptrdiff_t Offset = 0;        // of an instance field
  void* StaticSlot = nullptr;  // of a static or constant field
  bool IsStatic = false;
  bool IsConstant = false;

  const Type& FieldType() const { return Slot->type(); }
  // `owner` is the address of the declaring object or structure: an Object*, or Any::Address(). Unused for statics.
  Any GetValue(const void* owner) const { return Slot->get(Place(const_cast<void*>(owner))); }
  void SetValue(void* owner, const Any& value) const;
  void* Place(void* owner) const { return IsStatic ? StaticSlot : static_cast<char*>(owner) + Offset; }
};

struct PropertyInfo : MemberInfo {
  const Type& (*Type_)() = nullptr;
  std::function<Any(void* owner)> Getter;                     // empty when it can't be read
  std::function<void(void* owner, const Any& value)> Setter;  // empty when it can't be written
  bool IsStatic = false;

  const Type& PropertyType() const { return Type_(); }
};

struct MethodInfo : MemberInfo {
  const Type& (*Return)() = nullptr;  // TypeOf<void> for none
  std::vector<const Type& (*)()> Parameters;
  std::function<Any(void* owner, std::span<const Any> arguments)> Invoke;
  bool IsStatic = false;

  const Type& ReturnType() const { return Return(); }
};

struct ConstructorInfo {
  std::vector<const Type& (*)()> Parameters;
  std::function<Any(std::span<const Any> arguments)> Invoke;
};

struct EnumValueInfo : MemberInfo {
  int64_t Value = 0;
};

// ---- Containers seen without their element types --------------------------------------------------------------------

struct ListOps {
  const Type& (*element)();
  int32_t (*count)(const void* list);
  Any (*get)(const void* list, int32_t index);
  void (*set)(void* list, int32_t index, const Any& value);
  void (*add)(void* list, const Any& value);  // null for arrays
  Any (*create)(int32_t count);               // `count` default elements for arrays, room for them for lists
};

// Arrays of two dimensions.
struct GridOps {
  const Type& (*element)();
  int32_t (*length)(const void* grid, size_t dimension);
  Any (*get)(const void* grid, int32_t x, int32_t y);
  void (*set)(void* grid, int32_t x, int32_t y, const Any& value);
  Any (*create)(int32_t width, int32_t height);  // of default elements
};

struct MapOps {
  const Type& (*key)();
  const Type& (*value)();
  int32_t (*count)(const void* map);
  void (*visit)(const void* map, void* context, void (*each)(void* context, const Any& key, const Any& value));
  Any (*get)(const void* map, const Any& key);  // none for an absent key
  void (*put)(void* map, const Any& key, const Any& value);
  void (*add)(void* map, const Any& key, const Any& value);  // a DuplicateKeyError for a present key
  Any (*create)(int32_t capacity);

  // Calls `each(key, value)` for every entry in the map's order.
  template <class F>
  void ForEach(const void* map, F&& each) const {
    visit(map, &each, [](void* context, const Any& key, const Any& value) {
      (*static_cast<std::remove_reference_t<F>*>(context))(key, value);
    });
  }
};

// ---- The record -----------------------------------------------------------------------------------------------------

enum class TypeKind : uint8_t { Void, Object, Primitive, String, Enum, Struct, Class, Interface, Array, List, Map };

class Type {
 public:
  explicit Type(void (*describe)(TypeBuilder&));
  Type(const Type&) = delete;
  Type& operator=(const Type&) = delete;

  // "Namespace.Outer+Name"; a closed generic type reads "Namespace.Name`1[[Argument.Full.Name]]".
  const std::string& FullName() const { return fullName_; }
  // The name without namespace and enclosing class.
  std::string_view Name() const;
  std::string_view Namespace() const;

  TypeKind Kind() const { return kind_; }
  // A class, also one that is a container or the text type; interfaces and value types are none.
  bool IsClass() const {
    return kind_ >= TypeKind::Class ? kind_ != TypeKind::Interface : IsString() || kind_ == TypeKind::Object;
  }
  bool IsInterface() const { return kind_ == TypeKind::Interface; }
  bool IsEnum() const { return kind_ == TypeKind::Enum; }
  bool IsPrimitive() const { return kind_ == TypeKind::Primitive; }
  bool IsString() const { return kind_ == TypeKind::String; }
  bool IsValueType() const {
    return kind_ == TypeKind::Primitive || kind_ == TypeKind::Enum || kind_ == TypeKind::Struct;
  }
  bool IsAbstract() const { return abstract_; }

  const Type* BaseType() const { return base_; }
  // Own interfaces and those of the bases.
  const std::vector<const Type*>& Interfaces() const { return interfaces_; }
  // Whether a value of `other` may stand where this type is declared: the same type, derived from it or implementing
  // it.
  bool Accepts(const Type& other) const;
  // Whether outside names may create it: marked as data, itself or by a base.
  bool IsData() const { return FindMark<Mark::DataType>() != nullptr; }

  // For "HashMap`2" closed over two types, those types. Empty for others.
  const std::vector<const Type& (*)()>& Arguments() const { return arguments_; }
  // The full name without arguments, "QuarnCore.HashMap`2"; equal to FullName for others.
  std::string_view DefinitionName() const;

  // The members this class declares itself, in declaration order.
  const std::vector<FieldInfo>& OwnFields() const { return fields_; }
  const std::vector<PropertyInfo>& OwnProperties() const { return properties_; }
  const std::vector<MethodInfo>& OwnMethods() const { return methods_; }
  const std::vector<ConstructorInfo>& Constructors() const { return constructors_; }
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
  const std::vector<EnumValueInfo>& EnumValues() const { return values_; }
  const EnumValueInfo* FindEnumValue(int64_t value) const;
  int EnumBytes() const { return enumBytes_; }
  bool IsEnumSigned() const { return enumSigned_; }

  const ListOps* List() const { return list_; }  // lists and arrays of one dimension
  const GridOps* Grid() const { return grid_; }  // arrays of two
  int Rank() const { return rank_; }             // dimensions of an array, 0 for others
  const MapOps* Map() const { return map_; }

  // A new default value: an empty container, zero, or an object by its constructor without arguments. Fails with
  // an InvalidOperationError for abstract classes and those without such a constructor.
  bool CanCreate() const { return create_ != nullptr; }
  Any Create() const;

 private:
  friend class TypeBuilder;
  friend class Any;

  std::string fullName_;
  TypeKind kind_ = TypeKind::Class;
  bool abstract_ = false;
  bool enumSigned_ = true;
  int enumBytes_ = 0;
  const Type* base_ = nullptr;
  std::vector<const Type*> interfaces_;
  std::vector<const Type& (*)()> arguments_;
  Attributes marks_;
  std::vector<FieldInfo> fields_;
  std::vector<PropertyInfo> properties_;
  std::vector<MethodInfo> methods_;
  std::vector<ConstructorInfo> constructors_;
  std::vector<EnumValueInfo> values_;
  int rank_ = 0;
  const ListOps* list_ = nullptr;
  const GridOps* grid_ = nullptr;
  const MapOps* map_ = nullptr;
  Any (*create_)() = nullptr;
  bool (*equals_)(const void*, const void*) = nullptr;  // of plain structures
};

// A named, explicit and ordered list of types; the order is data (listings, message numbers, categories follow it).
struct Module {
  std::string Name;
  std::vector<const Type& (*)()> Types;
};

// ---- Describing -----------------------------------------------------------------------------------------------------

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
void DescribeInto(D& d) {
  if constexpr (requires { T::Describe(d); }) {
    T::Describe(d);
  } else {
    Describe(d, static_cast<T*>(nullptr));  // found in the namespace of T
  }
}

// The operations of a description that a compile-time visitor rarely needs, doing nothing. A visitor derives from this
// and writes its own `Class` (to go on with the base first, or not) and `Field`.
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

template <class A, class... Marks>
inline constexpr bool HasMark = (std::is_same_v<A, Marks> || ...);

}  // namespace QuarnCore

#include "reflection/type_builder.h"  // IWYU pragma: export
