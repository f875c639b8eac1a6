/*
 * Hands the condition name to the caller's callback and returns its result unchanged.
 */
#include "protocol/data/task_cond_type.h"

#include "core/errors.h"

namespace Tabrine::Core::Data {

QuarnCore::Any TaskCondType::GetTaskByCondType(const std::string& condType,
                                               const std::function<QuarnCore::Any(const std::string&)>& getcb) {
  // An empty callback is rejected here, before the call.
  QuarnCore::RequireArgument(getcb, "getcb");
  return getcb(condType);
}

}  // namespace Tabrine::Core::Data
