#include "reflection/access/walk_path.h"

#include <algorithm>

#include "core/log/logger.h"

namespace QuarnCore::Reflection {

bool WalkPath::MayEnter(const Any& object) {
  constexpr size_t kLimit = 1000;
  if (std::ranges::find(way_, object.Address()) != way_.end()) return false;
  if (way_.size() < kLimit) return true;
  static Log::LazyLogger log("PropertyUtil");
  if (!reported_) log.Error("Nested too deep : " + object.GetType()->FullName());
  reported_ = true;
  return false;
}

}  // namespace QuarnCore::Reflection
