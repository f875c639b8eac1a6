#include "reflection/records/slot_ops.h"

#include <cstring>

#include "reflection/type.h"

namespace QuarnCore {

bool SlotOps::Fits(const Any& value) const {
  if (value.IsNull()) return nullable;
  if (set == &Detail::SetShared<Object> && !Detail::HeldObject(value)) return false;  // the record takes values too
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

Any PutShared(const SlotOps&, std::shared_ptr<Object> object) {
  return object ? PutObject(std::move(object)) : Any();
}
Any PutShared(const SlotOps& self, std::shared_ptr<void> container) {
  return Any(self.type(), std::move(container));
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
