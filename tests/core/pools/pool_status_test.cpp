/*
 * Drives the pool counters by hand and compares the printed report with an exact text. Switch and
 * counters belong to ObjectPool<> itself, so the test clears the records at both ends and puts the
 * switch back.
 */
#include "core/pools/pool_status.h"

#include <gtest/gtest.h>

#include <sstream>

#include "core/pools/object_pool.h"

namespace QuarnCore::ObjectPoolStatus {

struct Arrow {};
struct Bolt {};

TEST(PoolStatus, ListsTheTypesByNameWhileStatisticsAreOn) {
  std::ostringstream report;
  const bool was_on = ObjectPool<>::EnableStatistics.exchange(false);
  // Statistics are off here, so this call must add nothing to the report.
  PrintStatus(report);
  ObjectPool<>::EnableStatistics = true;
  ObjectPool<>::ClearPool();
  ObjectPool<>::RecordAlloc(typeid(Bolt));
  ObjectPool<>::RecordDropPool(typeid(Bolt));
  ObjectPool<>::RecordAlloc(typeid(Arrow));
  ObjectPool<>::RecordInPool(typeid(Arrow));
  PrintStatus(report, "", 0);
  ObjectPool<>::ClearPool();
  ObjectPool<>::EnableStatistics = was_on;
  EXPECT_EQ(report.str(), "[Object Pool : Alloc Infomation]\n1 / 1 = Arrow\n0(+1) / 1 = Bolt\n1(+1) / 2 = [Total]\n");
}

}  // namespace QuarnCore::ObjectPoolStatus
