#include "core/pools/pool_status.h"

#include <cctype>
#include <map>

#include "core/pools/object_pool.h"
#include "core/text/compare.h"
#include "core/text/printer.h"
#include "core/type_names.h"

namespace QuarnCore::ObjectPoolStatus {
namespace {

// Pools hold types that have no description, so the compiler's name has to serve.
std::string FullNameOf(const std::type_info& type) {
  return Demangled(type.name());
}

// "ArrayList<Hero>" of "QuarnCore::ArrayList<Game::Hero>".
std::string WithoutScopes(std::string name) {
  for (size_t end; (end = name.find("::")) != std::string::npos;) {
    size_t start = end;
    while (start > 0 && (std::isalnum(static_cast<uint8_t>(name[start - 1])) || name[start - 1] == '_')) --start;
    name.replace(start, end + 2 - start, start == end ? "." : "");
  }
  return name;
}

std::string CountText(const ObjectPool<>::Tuple& counts, bool withDrops) {
  return withDrops ? FormatText("{0}(+{1}) / {2}", counts.PoolCount, counts.DropCount, counts.AllocCount)
                   : FormatText("{0} / {1}", counts.PoolCount, counts.AllocCount);
}

}  // namespace

void PrintStatus(std::ostream& output, std::string_view prefix, int32_t namePlaceHolder, int32_t) {
  if (!ObjectPool<>::EnableStatistics) return;
  ObjectPool<>::Statistics by_type;
  const ObjectPool<>::Tuple total = ObjectPool<>::Snapshot(by_type);
  std::multimap<std::string, ObjectPool<>::Tuple, TextLess> by_name;
  for (const auto& entry : by_type) by_name.emplace(FullNameOf(*entry.Key), entry.Value);

  Printer::PrintTitle(output, "Object Pool", "Alloc Infomation", prefix, namePlaceHolder);
  for (const auto& [name, counts] : by_name) {
    Printer::PrintLine(output, CountText(counts, counts.DropCount > 0), WithoutScopes(name), prefix, namePlaceHolder,
                       "");
  }
  Printer::PrintLine(output, CountText(total, true), "[Total]", prefix, namePlaceHolder, "");
}

}  // namespace QuarnCore::ObjectPoolStatus
