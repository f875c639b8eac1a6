/*
 * Makes the records of the built-in types, each when it is first asked for, and lists the
 * functions that return them. Every TypeOf specialization goes through Once, which keeps one
 * static slot for its type and passes it with a describing function to RecordOnce. The list itself
 * is built on the first call of BuiltinTypes, after the records of some common containers have
 * been made.
 */
#include "reflection/records/builtin_types.h"

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/numbers/decimal.h"
#include "core/time/date_time.h"
#include "reflection/records/type_records.h"

namespace QuarnCore {
namespace {

// T only selects the instantiation, and with it the slot `made`. Two records under the same T
// would share a slot, and the second would never be described. `constinit` sets the slot before
// any dynamic initialization, so other files' static initializers may already call this.
template <class T>
const Type& Once(void (*describe)(TypeBuilder&)) {
  static constinit std::atomic<const Type*> made{nullptr};
  return Detail::RecordOnce(made, describe);
}

// The definitions have no C++ type that could serve as a key, so `struct List` and `struct Map`
// are declared in place as tags and never defined.
const Type& ListDefinition() {
  return Once<struct List>([](TypeBuilder& builder) { builder.Start(Detail::kListDefinition, TypeKind::Definition); });
}
const Type& MapDefinition() {
  return Once<struct Map>([](TypeBuilder& builder) { builder.Start(Detail::kMapDefinition, TypeKind::Definition); });
}

// Lists that data files hold although no class may name them.
template <class... T>
void MakeContainers() {
  (TypeOf<ArrayList<T>>(), ...);
  (TypeOf<Array<T>>(), ...);
}

}  // namespace

// `name` must be a string literal, because it is joined to the prefix at compile time: "System."
// and "Int32" become "System.Int32".
#define QUARN_BUILTIN(T, name, kind)                                                             \
  template <>                                                                                    \
  const Type& TypeOf<T>() {                                                                      \
    return Once<T>([](TypeBuilder& builder) { builder.Start("System." name, TypeKind::kind); }); \
  }
// Unlike the macro above, this one also finishes the record with what FactsOf finds out about T.
#define QUARN_BUILTIN_VALUE(T, name, kind)           \
  template <>                                        \
  const Type& TypeOf<T>() {                          \
    return Once<T>([](TypeBuilder& builder) {        \
      builder.Start("System." name, TypeKind::kind); \
      builder.Finish(Detail::FactsOf<T>());          \
    });                                              \
  }

// Void gets a record, so that TypeOf<void> works, but it is left out of the list in BuiltinTypes.
QUARN_BUILTIN(void, "Void", Void)
QUARN_BUILTIN(Any, "Object", Object)
QUARN_BUILTIN(const Type*, "Type", Class)
QUARN_BUILTIN(bool, "Boolean", Primitive)
QUARN_BUILTIN(char16_t, "Char", Primitive)
QUARN_BUILTIN(int8_t, "SByte", Primitive)
QUARN_BUILTIN(uint8_t, "Byte", Primitive)
QUARN_BUILTIN(int16_t, "Int16", Primitive)
QUARN_BUILTIN(uint16_t, "UInt16", Primitive)
QUARN_BUILTIN(int32_t, "Int32", Primitive)
QUARN_BUILTIN(uint32_t, "UInt32", Primitive)
QUARN_BUILTIN(int64_t, "Int64", Primitive)
QUARN_BUILTIN(uint64_t, "UInt64", Primitive)
QUARN_BUILTIN(float, "Single", Primitive)
QUARN_BUILTIN(double, "Double", Primitive)
QUARN_BUILTIN_VALUE(std::string, "String", String)
QUARN_BUILTIN_VALUE(Decimal, "Decimal", Struct)
QUARN_BUILTIN_VALUE(DateTime, "DateTime", Struct)
QUARN_BUILTIN_VALUE(TimeSpan, "TimeSpan", Struct)

const std::vector<const Type& (*)()>& Reflection::BuiltinTypes() {
  // The vector is allocated once and never deleted, so the reference stays valid even while other
  // statics are being destroyed.
  static const auto& types = *[] {
    MakeContainers<Any, Text, bool, uint8_t, int32_t, int64_t, float, double>();
    // Functions are listed, not records, so a caller has to call each entry to get its type.
    return new std::vector<const Type& (*)()>{
        &TypeOf<Any>,     &TypeOf<const Type*>, &TypeOf<bool>,     &TypeOf<char16_t>, &TypeOf<int8_t>,
        &TypeOf<uint8_t>, &TypeOf<int16_t>,     &TypeOf<uint16_t>, &TypeOf<int32_t>,  &TypeOf<uint32_t>,
        &TypeOf<int64_t>, &TypeOf<uint64_t>,    &TypeOf<float>,    &TypeOf<double>,   &TypeOf<std::string>,
        &TypeOf<Decimal>, &TypeOf<DateTime>,    &TypeOf<TimeSpan>, &ListDefinition,   &MapDefinition};
  }();
  return types;
}

}  // namespace QuarnCore
