/*
 * Describes the shared bases of the zone records; the two that mix in WithFuncID themselves,
 * FuncRecord and ISNData, also pass their function table to the description through
 * DescribeFuncID.
 */
#include "zone/data/records/func_record.h"

#include "zone/data/records/describe.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_RECORD(FuncRecord) {
  d.Class("QuarnCore.GameData.Zone.FuncRecord", Base<IO::IExternalizable>, Mark::Abstract,
          Implements<FuncData::IFuncData>);
  DescribeFuncID<FuncRecord>(d);
}

QUARN_DESCRIBE_RECORD(ISNData) {
  d.Class("QuarnCore.GameData.Zone.ISNData", Base<SerialData>, Implements<FuncData::IFuncData>);
  DescribeFuncID<ISNData>(d);
}

// FuncID comes in with the FuncRecord base, so only the frame time is added here.
QUARN_DESCRIBE_RECORD(BaseKeyFrame) {
  d.Class("QuarnCore.GameData.Zone.BaseKeyFrame", Base<FuncRecord>, Mark::Abstract);
  QUARN_FIELD(FrameMS, DescAttribute("关键帧时间(毫秒)"));
}

std::string BaseKeyFrame::ToString() const {
  return FormatText("Frame: @{0}", FrameMS);
}

}  // namespace QuarnCore::GameData::Zone
