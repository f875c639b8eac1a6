/*
 * Describes the terrain build settings for reflection and answers the two colour questions that
 * depend on them. Both questions search a list of flags through HasColor, and AllWorkable makes
 * any colour walkable without looking at the list. A new settings object starts with one default
 * flag in each list.
 */
#include "voxel/terrain/voxel_build_config.h"

#include <algorithm>

#include "core/text/text_arg.h"
#include "reflection/desc_attributes.h"

namespace QuarnCore::Voxel::Data {

QUARN_DESCRIBE_ENUM(VoxelCombineDirection) {
  d.Enum("QuarnCore.Voxel.Data.VoxelCombineDirection");
  QUARN_VALUE(Up);
  QUARN_VALUE(Down);
  QUARN_VALUE(UpSameColor);
  QUARN_VALUE(DownSameColor);
  QUARN_VALUE(NA);
}

QUARN_DESCRIBE(VoxelBuildConfig::ColorFlag) {
  d.Class("QuarnCore.Voxel.Data.VoxelBuildConfig+ColorFlag", Base<Object>, Mark::Data);
  QUARN_FIELD(Color, DescAttribute("标记颜色"), Int32ColorAttribute());
}

// Fields are listed by hand, so one added to the struct stays undescribed until it has a line
// here.
QUARN_DESCRIBE(VoxelBuildConfig) {
  d.Class("QuarnCore.Voxel.Data.VoxelBuildConfig", Base<Object>, Mark::Data);
  QUARN_FIELD(VoxelMinHeight, DescAttribute("体素最小厚度，防止太薄"));
  QUARN_FIELD(VoxelMinDistance, DescAttribute("最小体素间距，两个体素如果小于该值，则合并"));
  QUARN_FIELD(CombineDir, DescAttribute("体素合并时，Color值覆盖方式"));
  QUARN_FIELD(StepIntercept, DescAttribute("移动时可通过的高度差，阶梯高度"));
  QUARN_FIELD(FlipY, DescAttribute("体素导入时，是否翻转Y坐标"));
  QUARN_FIELD(ClipHorizon, DescAttribute("是否切割地平线"));
  QUARN_FIELD(ClipHorizonAltitude, DescAttribute("是否切割地平线海拔高度"));
  QUARN_FIELD(OverrideCellSize, DescAttribute("重写网格尺寸，大于0启效"));
  QUARN_FIELD(AllWorkable, DescAttribute("是否所有地形允许行走"));
  QUARN_FIELD(ColorWalkable, DescAttribute("寻路颜色标志"));
  QUARN_FIELD(ColorIgnore, DescAttribute("抹除颜色标志"));
}

namespace {

Ref<VoxelBuildConfig::ColorFlags> OneDefaultFlag() {
  // Each call makes a new array and a new flag, so the two lists of one config can be changed
  // apart.
  return New<VoxelBuildConfig::ColorFlags>(VoxelBuildConfig::ColorFlags{New<VoxelBuildConfig::ColorFlag>()});
}

bool HasColor(const Ref<VoxelBuildConfig::ColorFlags>& flags, uint32_t color) {
  // A null list or a null entry matches nothing. All 32 bits are compared, so 0x8000FF00 does not
  // match 0xFF00FF00.
  return flags &&
         std::any_of(flags->begin(), flags->end(), [=](const auto& flag) { return flag && flag->Color == color; });
}

}  // namespace

std::string VoxelBuildConfig::ColorFlag::ToString() const {
  return FormatText("{0:X8}", Color);
}

VoxelBuildConfig::VoxelBuildConfig() : ColorWalkable(OneDefaultFlag()), ColorIgnore(OneDefaultFlag()) {}

bool VoxelBuildConfig::IsWalkableColor(uint32_t color) const {
  return AllWorkable || HasColor(ColorWalkable, color);
}

bool VoxelBuildConfig::IsIgnoreColor(uint32_t color) const {
  return HasColor(ColorIgnore, color);
}

std::string VoxelBuildConfig::ToString() const {
  return FormatText("StepIntercept={0}", StepIntercept);
}

}  // namespace QuarnCore::Voxel::Data
