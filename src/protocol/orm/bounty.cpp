/*
 * Answers questions about a bounty task's status and makes copies of tasks and of the bounty
 * record.
 */
#include "protocol/orm/bounty.h"

#include "protocol/data/enums.h"

namespace Tabrine::Core::ORM {
namespace {

bool Is(int32_t status, Data::BountyStatusEnum wanted) {
  return status == static_cast<int32_t>(wanted);
}

}  // namespace

bool BountyTask::IsFinish(int64_t now) const {
  // An open task counts as finished once its time is up, even though Status still says open. With
  // OpenTime 1000 and Progress 600 it is finished from 1600 on, that moment included.
  return Is(Status, Data::BountyStatusEnum::EnumBountyStatus_Finish) || (IsOpen() && OpenTime + Progress <= now);
}

bool BountyTask::IsOpen() const {
  return Is(Status, Data::BountyStatusEnum::EnumBountyStatus_Open);
}

bool BountyTask::IsGotReward() const {
  return Is(Status, Data::BountyStatusEnum::EnumBountyStatus_GotReward);
}

Ref<BountyTask> BountyTask::Clone() const {
  auto task = New<BountyTask>(*this);
  // The copy constructor copies just the reference, so the list is duplicated to keep changes to
  // the clone from reaching the original.
  if (UsedHeros) task->UsedHeros = New<ArrayList<Text>>(*UsedHeros);
  return task;
}

// Leaves the tasks behind and shares the counts.
Ref<BountyData> BountyData::Clone() const {
  auto data = New<BountyData>();
  data->Level = Level;
  data->LastRefreshTime = LastRefreshTime;
  data->LeftRefreshTime = LeftRefreshTime;
  data->BeforeLevel = BeforeLevel;
  data->FinishTasksCount = FinishTasksCount;
  return data;
}

}  // namespace Tabrine::Core::ORM
