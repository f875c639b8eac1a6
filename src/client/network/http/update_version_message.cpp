/*
 * Describes the version reply and its repair notices to the reflection, field by field.
 */
#include "client/network/http/update_version_message.h"

#include "reflection/type.h"

namespace QuarnCore::Client {

// A field is known to the reflection by the name listed here, so a new member needs its own line.
QUARN_DESCRIBE(RepairContent) {
  d.Class("Common.Http.RepairContent", Base<Object>);
  QUARN_FIELD(IsTop);
  QUARN_FIELD(Title);
  QUARN_FIELD(Content);
  QUARN_FIELD(StartedAt);
  QUARN_FIELD(EndAt);
}

QUARN_DESCRIBE(UpdateVersionMessage) {
  d.Class("Common.Http.UpdateVersionMessage", Base<Object>);
  QUARN_FIELD(status);
  QUARN_FIELD(message);
  QUARN_FIELD(UpdateType);
  QUARN_FIELD(UpdateUrl);
  QUARN_FIELD(ResType);
  QUARN_FIELD(CDNUrl);
  QUARN_FIELD(RepairNoticeState);
  // Holds references to RepairContent, which is described above.
  QUARN_FIELD(RepairContents);
  QUARN_FIELD(SystemNoticeState);
  QUARN_FIELD(SystemNoticeContent);
  QUARN_FIELD(MpqNoticeState);
  QUARN_FIELD(MpqNoticeContent);
}

}  // namespace QuarnCore::Client
