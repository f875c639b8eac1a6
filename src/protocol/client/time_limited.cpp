/*
 * Files a task item under its task type in the notification's s2c_taskInfos, handing over the
 * reference.
 */
#include "protocol/client/time_limited.h"

#include "protocol/task_lists.h"

namespace Tabrine::Core::Protocol::Client {

void TimeLimitedTaskChangeNotify::Add(int32_t taskType, Ref<ORM::TaskItem> item) {
  AddToList(s2c_taskInfos, taskType, std::move(item));
}

}  // namespace Tabrine::Core::Protocol::Client
