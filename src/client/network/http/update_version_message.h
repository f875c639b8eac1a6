#pragma once

#include "core/collections/array.h"
#include "reflection/any.h"
#include "reflection/described.h"

// The XML reply of a version check, whose root element is "root". The client itself asks for none.
namespace QuarnCore::Client {

struct RepairContent : Object {
  bool IsTop = false;
  bool Title = false;
  bool Content = false;
  bool StartedAt = false;
  bool EndAt = false;

  QUARN_DESCRIBED(RepairContent);
};

struct UpdateVersionMessage : Object {
  int32_t status = 0;
  Text message;
  int32_t UpdateType = 0;
  Text UpdateUrl;
  int32_t ResType = 0;
  Text CDNUrl;
  int32_t RepairNoticeState = 0;
  Ref<Array<Ref<RepairContent>>> RepairContents;
  int32_t SystemNoticeState = 0;
  Text SystemNoticeContent;
  int32_t MpqNoticeState = 0;
  Text MpqNoticeContent;

  QUARN_DESCRIBED(UpdateVersionMessage);
};

}  // namespace QuarnCore::Client
