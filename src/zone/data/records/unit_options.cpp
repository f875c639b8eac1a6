/*
 * Registers a group's formation, the height band of a flight without gravity, and a unit's
 * animation settings, and builds their texts. Only the formation has a function table, through
 * FuncRecord; the other two build directly on IExternalizable. In several fields 0 stands for a
 * default behaviour and not for a plain quantity.
 */
#include "zone/data/records/unit_options.h"

#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_ENUM(TeamFormation::Formation) {
  d.Enum("QuarnCore.GameData.Zone.TeamFormation+Formation");
  QUARN_VALUE(Random, DescAttribute("随机"));
  QUARN_VALUE(Square, DescAttribute("方阵"));
  QUARN_VALUE(Round, DescAttribute("以中心点放射出去的圆阵"));
  QUARN_VALUE(Cycle, DescAttribute("圆环"));
  QUARN_VALUE(Beehive, DescAttribute("蜂窝阵"));
}

QUARN_DESCRIBE_RECORD(TeamFormation) {
  using Self = TeamFormation;
  d.Class("QuarnCore.GameData.Zone.TeamFormation", Base<FuncRecord>, IO::MessageTypeAttribute(0x410A),
          DescAttribute("单位组阵型"));
  QUARN_FIELD(TFormation, DescAttribute("阵型"));
  QUARN_FIELD(SpacingSize, DescAttribute("单位间距，间距不计算身体半径，0表示按最大身体计算"));
  QUARN_FIELD(SquareEachRowCount, OnlyKeptAttribute(), DescAttribute("方阵: 每行固定人数，0表示行列相等"));
  d.Property("IsSquare", &Self::IsSquare);
}

QUARN_DESCRIBE_RECORD(ZeroGravityFlyOpt) {
  d.Class("QuarnCore.GameData.Zone.ZeroGravityFlyOpt", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0x4110),
          DescAttribute("单位无重力飞行配置"));
  QUARN_FIELD(MinPosZ, DescAttribute("最小Z坐标"));
  QUARN_FIELD(MaxPosZ, DescAttribute("最大Z坐标"));
  // Since 0 means that the unit keeps its own height, a start at exactly height 0 can't be asked
  // for here.
  QUARN_FIELD(StartPosZ, DescAttribute("设置起始Z坐标-为0表示维持单位自身值"));
  QUARN_FIELD(IsRelativeMinMax, DescAttribute("是否使用单位当前相对位置"));
}

QUARN_DESCRIBE_RECORD(UnitAnimation) {
  d.Class("QuarnCore.GameData.Zone.UnitAnimation", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0x4111),
          DescAttribute("单位动作数据"));
  QUARN_FIELD(Name, DescAttribute("动作名称"));
  QUARN_FIELD(CrossTime, DescAttribute("切换时长"));
  QUARN_FIELD(Speed, DescAttribute("播放速率"));
}

std::string TeamFormation::ToString() const {
  return "阵型:" + MemberName(TFormation);
}

// The suffix appears only for a relative band, where the two heights are offsets from the unit's
// current height and not positions in the zone.
std::string ZeroGravityFlyOpt::ToString() const {
  return FormatText("{0}-{1}{2}", MinPosZ, MaxPosZ, IsRelativeMinMax ? "(相对位置)" : "");
}

std::string UnitAnimation::ToString() const {
  // The null test must come first, because empty() is called through Name. An animation without a
  // name is shown by its type's full name.
  if (!Name || Name->empty()) return RuntimeType().FullName();
  return FormatText("动作名:{0} 播放速率:{1} 切换时长:{2}", Name, Speed, CrossTime);
}

}  // namespace QuarnCore::GameData::Zone
