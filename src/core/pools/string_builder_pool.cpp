#include "core/pools/string_builder_pool.h"

#include "core/pools/object_pool.h"

namespace QuarnCore {

StringBuilderObjectPool::AutoRelease StringBuilderObjectPool::AllocAutoRelease() {
  static auto& pool =
      *new ObjectPool<StringWriter>(nullptr, nullptr, [](auto&, StringWriter& writer) { writer.Clear(); });
  return pool.Get();
}

}  // namespace QuarnCore
