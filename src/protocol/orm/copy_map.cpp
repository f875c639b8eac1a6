/*
 * Reduces copy progress to what the client receives and formats an event as text.
 */
#include "protocol/orm/copy_map.h"

#include "core/text/text_arg.h"

namespace Tabrine::Core::ORM {

// Of a copy's progress the client gets the gained rewards alone.
Ref<CopyData> CopyData::ToClientCopyData() const {
  auto data = New<CopyData>();
  // The rewards are shared with the source, not duplicated, so later changes show in both.
  data->GainedRewards = GainedRewards;
  return data;
}

Ref<CopyTypeData> CopyTypeData::ToClientData() const {
  auto data = New<CopyTypeData>();
  data->CurCopyId = CurCopyId;
  if (!CopyDatas) return data;
  for (const auto& copy : *CopyDatas) {
    // A null copy keeps its key with a null value.
    data->CopyDatas->Put(copy.Key, copy.Value ? copy.Value->ToClientCopyData() : nullptr);
  }
  return data;
}

std::string CopyEventData::ToString() const {
  // A missing position prints as x:0 y:0, the same as the real origin.
  return QuarnCore::FormatText("layer:{0} x:{1} y:{2} height:{3} eventid:{4} index:{5}", Layer, Pos ? Pos->X : 0,
                               Pos ? Pos->Y : 0, Height, EventId, Index);
}

}  // namespace Tabrine::Core::ORM
