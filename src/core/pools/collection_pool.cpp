/*
 * Finds or makes the pool for each class of collection and takes elements from it. One variant
 * serves a single thread without a lock; the other guards only its map and works with the pools
 * outside the lock.
 */
#include "core/pools/collection_pool.h"

namespace QuarnCore {
namespace {

using Pools = HashMap<const PooledClass*, Ref<PoolState>>;

// The address of the PooledClass is the key. The result points into the map, so it must be used or
// copied before the map changes.
const Ref<PoolState>& GetOrCreatePool(Pools& pools, const PooledClass& pooled, bool shared) {
  if (const Ref<PoolState>* found = pools.Find(&pooled)) return *found;
  pools.Add(&pooled, New<PoolState>(shared, pooled.clear));
  return pools.At(&pooled);
}

void CloseAll(Pools pools) {
  for (const auto& [pooled, pool] : pools) pool->Close();
}

}  // namespace

PoolElement* SingleThreadCollectionPool::Take(const PooledClass& pooled) {
  return GetOrCreatePool(pools, pooled, false)->Get(pooled.create);
}

void SingleThreadCollectionPool::Clear() {
  // The member is emptied before the pools are closed.
  CloseAll(std::exchange(pools, {}));
}

CollectionPool& CollectionPool::Shared() {
  static CollectionPool& shared = *new CollectionPool();
  return shared;
}

PoolElement* CollectionPool::Take(const PooledClass& pooled) {
  // An own reference keeps the pool alive after the lock is released, even if Clear drops the map
  // meanwhile.
  Ref<PoolState> pool;
  {
    const std::lock_guard lock(mutex_);
    pool = GetOrCreatePool(pools, pooled, true);
  }
  return pool->Get(pooled.create);
}

void CollectionPool::Clear() {
  Pools dropped;
  {
    const std::lock_guard lock(mutex_);
    dropped = std::exchange(pools, {});
  }
  // Closes outside the lock, so other threads needn't wait for it.
  CloseAll(std::move(dropped));
}

}  // namespace QuarnCore
