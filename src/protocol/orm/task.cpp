/*
 * Keeps reward flags as bits, in a growing array of 32-bit words for a task item and in one word
 * for the stages of a task, and tracks the steps of the newer guide.
 */
#include "protocol/orm/task.h"

#include <algorithm>

namespace Tabrine::Core::ORM {
namespace {

constexpr int32_t kWordBits = 32;

// The product is taken in 64 bits, so a long array can't overflow it. A negative index counts as
// reached, which is why callers also need RefuseNegative.
bool Reaches(const Array<int32_t>& words, int32_t index) {
  return index < int64_t{kWordBits} * words.Length();
}

void RefuseNegative(int32_t index) {
  if (index < 0) {
    throw QuarnCore::ArgumentOutOfRangeError(
        "Index was out of range. Must be non-negative and less than the size of the collection. Parameter name: index");
  }
}

}  // namespace

Ref<Array<int32_t>> TaskItem::SetIndex(int32_t index) {
  if (!TaskRewardRecord) TaskRewardRecord = New<Array<int32_t>>();
  RefuseNegative(index);
  if (!Reaches(*TaskRewardRecord, index)) {
    // Index 40 needs 40 / 32 + 1 = 2 words and is bit 8 of the second.
    auto grown = New<Array<int32_t>>(index / kWordBits + 1);
    std::copy(TaskRewardRecord->begin(), TaskRewardRecord->end(), grown->begin());
    TaskRewardRecord = std::move(grown);
  }
  int32_t& word = (*TaskRewardRecord)[index / kWordBits];
  // Shifted as unsigned, since bit 31 is the sign of the stored word.
  word = static_cast<int32_t>(static_cast<uint32_t>(word) | uint32_t{1} << index % kWordBits);
  return TaskRewardRecord;
}

bool TaskItem::GetIndex(int32_t index) const {
  // Without a record even a negative index gives false; with one it passes Reaches and throws
  // below.
  if (!TaskRewardRecord || !Reaches(*TaskRewardRecord, index)) return false;
  RefuseNegative(index);
  return static_cast<uint32_t>((*TaskRewardRecord)[index / kWordBits]) >> index % kWordBits & 1;
}

// The index wraps at 32: 33 reads bit 1.
bool TaskInfo::IsGetTaskStageReward(int32_t index) const {
  return static_cast<uint32_t>(TaskStageRewardStatus) >> (index & (kWordBits - 1)) & 1;
}

Ref<TaskItem> TaskInfo::Get(int32_t taskGroupID) const {
  return TaskItems->Get(taskGroupID);
}

void NewerGuideValueData::UpdateStep(int32_t step) {
  if (step != Step) {
    PrevStep = Step;
    Step = step;
  }
  if (step == 0 && FinishState) PrevStep = -1;
}

}  // namespace Tabrine::Core::ORM
