#pragma once

#include "io/registry/type_codec.h"

namespace QuarnCore::IO {

// The hooks of an object. They are asked for once per type: looking for an interface across a class tree is slow.
class ObjectForm {
 public:
  static ObjectForm Of(const TypeCodec* codec, const Object& object) {
    uint8_t hooks = codec ? codec->hooks_.load(std::memory_order_relaxed) : kUnasked;
    if (hooks == kUnasked) [[unlikely]]
      hooks = Ask(codec, object);
    return ObjectForm(hooks);
  }
  // False too while no object of the type was seen.
  static bool HasNoHooks(const TypeCodec& codec) { return codec.hooks_.load(std::memory_order_relaxed) == 0; }
  bool HasBefore() const { return (hooks_ & kBefore) != 0; }
  bool HasAfter() const { return (hooks_ & kAfter) != 0; }

 private:
  static constexpr uint8_t kUnasked = TypeCodec::kHooksUnasked;
  static constexpr uint8_t kBefore = 1;
  static constexpr uint8_t kAfter = 2;

  explicit ObjectForm(uint8_t hooks) : hooks_(hooks) {}
  static uint8_t Ask(const TypeCodec* codec, const Object& object);

  uint8_t hooks_;
};

inline bool IsExternalizable(const Type& type) {
  return TypeOf<IExternalizable>().Accepts(type);
}

}  // namespace QuarnCore::IO
