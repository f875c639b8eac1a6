#include "core/pools/object_pool.h"

#include <mutex>

namespace QuarnCore {

std::atomic<bool> ObjectPool<void>::EnableObjectPool{true};
std::atomic<int32_t> ObjectPool<void>::MaxObjectCount{0};
std::atomic<bool> ObjectPool<void>::EnableStatistics{false};

namespace {

struct Ledger {
  std::mutex mutex;
  ObjectPool<>::Tuple total;
  ObjectPool<>::Statistics by_type;
};

// Never destroyed: loans may end while the process does.
Ledger& TheLedger() {
  static Ledger& ledger = *new Ledger();
  return ledger;
}

void Change(ObjectPool<>::Tuple& counts, const ObjectPool<>::Tuple& change) {
  counts.AllocCount += change.AllocCount;
  counts.PoolCount += change.PoolCount;
  counts.DropCount += change.DropCount;
}

}  // namespace

ObjectPool<>::Tuple ObjectPool<void>::Total() {
  const std::lock_guard lock(TheLedger().mutex);
  return TheLedger().total;
}

ObjectPool<>::Tuple ObjectPool<void>::Snapshot(Statistics& by_type) {
  const std::lock_guard lock(TheLedger().mutex);
  by_type = TheLedger().by_type;
  return TheLedger().total;
}

void ObjectPool<void>::ClearPool() {
  if (!EnableStatistics) return;
  const std::lock_guard lock(TheLedger().mutex);
  TheLedger().total = {};
  TheLedger().by_type.Clear();
}

void ObjectPool<void>::AddRecord(const std::type_info& type, const Tuple& change) {
  const std::lock_guard lock(TheLedger().mutex);
  Change(TheLedger().total, change);
  Tuple* counts = TheLedger().by_type.Find(&type);
  if (!counts) {
    TheLedger().by_type.Add(&type, {});
    counts = TheLedger().by_type.Find(&type);
  }
  Change(*counts, change);
}

}  // namespace QuarnCore
