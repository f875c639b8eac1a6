#pragma once

#include <cstring>
#include <span>
#include <string>
#include <vector>

#include "reflection/attribute.h"
#include "reflection/records/slot_ops.h"

// The parts of a class's record.
namespace QuarnCore {

enum class MemberKind : uint8_t { Field, Property, Method, EnumValue };

struct MemberInfo {
  std::string_view Name;
  const Type* DeclaringType = nullptr;
  Attributes Marks;
  MemberKind Kind;

  explicit MemberInfo(MemberKind kind) : Kind(kind) {}

  // The member's own mark of that kind, or null.
  template <class A>
  const A* Get() const {
    return FindAttribute<A>(Marks);
  }
};

struct FieldInfo : MemberInfo {
  bool IsStatic = false;
  bool IsConstant = false;
  const SlotOps* Slot = nullptr;
  union {
    ptrdiff_t Offset = 0;  // of an instance field
    void* StaticSlot;      // of a static or constant field
  };

  FieldInfo() : MemberInfo(MemberKind::Field) {}
  const Type& FieldType() const { return Slot->type(); }
  // `owner` is the address of the declaring object or structure: an Object*, or Any::Address(). Unused for statics.
  Any GetValue(const void* owner) const { return Slot->Get(Place(const_cast<void*>(owner))); }
  void SetValue(void* owner, const Any& value) const;
  void* Place(void* owner) const { return IsStatic ? StaticSlot : static_cast<char*>(owner) + Offset; }
};

// A function or member function, whatever its signature.
class Callable {
 public:
  using Call = Any (*)(const void* target, void* owner, std::span<const Any> arguments);

  Callable() = default;
  template <class F>
  Callable(F target, Call call) : call_(call) {
    static_assert(sizeof(F) <= sizeof target_ && std::is_trivially_copyable_v<F>);
    std::memcpy(target_, &target, sizeof target);
  }
  explicit operator bool() const { return call_ != nullptr; }
  // An ArgumentError for another number of arguments, an InvalidCastError for one of another kind.
  Any operator()(void* owner, std::span<const Any> arguments) const { return call_(target_, owner, arguments); }

 private:
  Call call_ = nullptr;
  alignas(void*) char target_[2 * sizeof(void*)];
};

struct PropertyInfo : MemberInfo {
  const Type& (*Type_)() = nullptr;
  Callable Getter;  // empty when it can't be read
  Callable Setter;  // empty when it can't be written
  bool IsStatic = false;

  PropertyInfo() : MemberInfo(MemberKind::Property) {}
  const Type& PropertyType() const { return Type_(); }
  bool CanRead() const { return bool(Getter); }
  bool CanWrite() const { return bool(Setter); }
  Any GetValue(const void* owner) const { return Getter(const_cast<void*>(owner), {}); }
  void SetValue(void* owner, const Any& value) const { Setter(owner, {&value, 1}); }
};

struct MethodInfo : MemberInfo {
  const Type& (*Return)() = nullptr;  // TypeOf<void> for none
  std::vector<const Type& (*)()> Parameters;
  Callable Invoke;
  bool IsStatic = false;

  MethodInfo() : MemberInfo(MemberKind::Method) {}
  const Type& ReturnType() const { return Return(); }
  std::vector<const Type*> ParameterTypes() const;
};

struct ConstructorInfo {
  std::vector<const SlotOps*> Parameters;
  Any (*Make)(std::span<const Any> arguments);

  bool Accepts(std::span<const Any> arguments) const;
  Any Invoke(std::span<const Any> arguments) const { return Make(arguments); }
};

struct EnumValueInfo : MemberInfo {
  int64_t Value = 0;

  EnumValueInfo() : MemberInfo(MemberKind::EnumValue) {}
};

}  // namespace QuarnCore
