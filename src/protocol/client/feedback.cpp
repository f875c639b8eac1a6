/*
 * Fills a feedback record from the stored one, with an end time reckoned from its start: 1000 and
 * a `LastTime` of 600 give 1600.
 */
#include "protocol/client/feedback.h"

#include "core/errors.h"
#include "protocol/orm/account.h"

namespace Tabrine::Core::Protocol::Client {

FeedbackStruct::FeedbackStruct(const Ref<ORM::FeedbackInfo>& info, int32_t LastTime, int32_t Plan) {
  QuarnCore::RequireArgument(info, "info");
  c2s_ID = info->ID;
  c2s_EndTime = info->StartTime + LastTime;
  c2s_State = info->State;
  c2s_Plan = Plan;
}

}  // namespace Tabrine::Core::Protocol::Client
