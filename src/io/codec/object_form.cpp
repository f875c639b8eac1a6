#include "io/codec/object_form.h"

namespace QuarnCore::IO {

uint8_t ObjectForm::Ask(const TypeCodec* codec, const Object& object) {
  uint8_t hooks = 0;
  if (dynamic_cast<const IBeforeExternalizable*>(&object)) hooks |= kBefore;
  if (dynamic_cast<const IAfterExternalizable*>(&object)) hooks |= kAfter;
  if (codec) codec->hooks_.store(hooks, std::memory_order_relaxed);
  return hooks;
}

}  // namespace QuarnCore::IO
