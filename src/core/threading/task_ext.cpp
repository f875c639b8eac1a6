/*
 * Logs through one logger, made at the first error and never destroyed, even at exit.
 */
#include "core/threading/task_ext.h"

#include "core/log/logger.h"

namespace QuarnCore::Threading::TaskExt {

void LogError(const std::exception_ptr& error) {
  static Log::LazyLogger& log = *new Log::LazyLogger("Task");
  log.Error(MessageOf(error), error);
}

}  // namespace QuarnCore::Threading::TaskExt
