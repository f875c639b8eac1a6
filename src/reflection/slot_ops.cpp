#include "reflection/slot_ops.h"

#include <algorithm>
#include <cstring>

#include "reflection/type.h"

namespace QuarnCore {
namespace {

// A shared reference is represented alike whatever it points to: the address and the count. So one piece of code reads
// and writes the references of every class; described objects begin with their Object.
using Shared = std::shared_ptr<void>;
static_assert(sizeof(Shared) == sizeof(std::shared_ptr<Object>));

Shared Load(const void* slot) {
  alignas(Shared) char bytes[sizeof(Shared)];
  std::memcpy(bytes, slot, sizeof bytes);
  return *reinterpret_cast<const Shared*>(bytes);  // counts once more; the slot keeps its own count
}

void Store(void* slot, Shared value) {
  char* old = reinterpret_cast<char*>(&value);
  std::swap_ranges(old, old + sizeof value, static_cast<char*>(slot));
}

}  // namespace

bool SlotOps::Fits(const Any& value) const {
  if (value.IsNull()) return nullable;
  if (set == &Detail::SetObject && !Detail::HeldObject(value)) return false;
  return type().Accepts(*value.GetType());
}

void SlotOps::CheckFits(const Any& value) const {
  if (!Fits(value)) value.ThrowInvalidCast(type());
}

namespace Detail {

template <class U>
Any GetScalar(const SlotOps& self, const void* slot) {
  U value;
  std::memcpy(&value, slot, sizeof value);
  return Any(self.type(), static_cast<uint64_t>(value));
}

template <class U>
void SetScalar(const SlotOps& self, void* slot, const Any& value) {
  self.CheckFits(value);
  const U bits = static_cast<U>(value.Bits());
  std::memcpy(slot, &bits, sizeof bits);
}

Any GetObject(const SlotOps&, const void* slot) {
  Shared held = Load(slot);
  if (!held) return Any();
  const Type& type = static_cast<const Object*>(held.get())->RuntimeType();
  return Any(type, std::move(held));
}

void SetObject(const SlotOps& self, void* slot, const Any& value) {
  self.CheckFits(value);
  Store(slot, value.Pointer());
}

Any GetShared(const SlotOps& self, const void* slot) {
  return Any(self.type(), Load(slot));
}

void SetShared(const SlotOps& self, void* slot, const Any& value) {
  self.CheckFits(value);
  Store(slot, value.Pointer());
}

#define QUARN_SCALAR(U)                                   \
  template Any GetScalar<U>(const SlotOps&, const void*); \
  template void SetScalar<U>(const SlotOps&, void*, const Any&)
QUARN_SCALAR(bool);
QUARN_SCALAR(char);
QUARN_SCALAR(char16_t);
QUARN_SCALAR(int8_t);
QUARN_SCALAR(uint8_t);
QUARN_SCALAR(int16_t);
QUARN_SCALAR(uint16_t);
QUARN_SCALAR(int32_t);
QUARN_SCALAR(uint32_t);
QUARN_SCALAR(int64_t);
QUARN_SCALAR(uint64_t);

}  // namespace Detail
}  // namespace QuarnCore
