/*
 * Both notifies file a task under a number, its type or its stage, and leave the insertion to
 * AddToList.
 */
#include "protocol/client/task.h"

#include "protocol/task_lists.h"

namespace Tabrine::Core::Protocol::Client {

void TaskChangeNotify::Add(int32_t taskType, Ref<ORM::TaskItem> item) {
  AddToList(TaskLists, taskType, std::move(item));
}

void HeroWayTaskChangeNotify::Add(int32_t stageID, Ref<ORM::TaskItem> item) {
  AddToList(s2c_taskInfos, stageID, std::move(item));
}

}  // namespace Tabrine::Core::Protocol::Client
