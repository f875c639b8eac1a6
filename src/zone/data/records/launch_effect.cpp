/*
 * Registers the effect record and its warning shapes, and builds the text shown for an effect.
 * Fields carry marks beside their descriptions where these apply: a resource name, a dependence on
 * another field, or a value that is only kept. The constructor is the one step that reaches
 * outside the record, to the factory for the game's own properties.
 */
#include "zone/data/records/launch_effect.h"

#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_ENUM(LaunchEffect::WarningType) {
  d.Enum("QuarnCore.GameData.Zone.LaunchEffect+WarningType");
  QUARN_VALUE(WARNING_TYPE_NONE, DescAttribute("无预警"));
  QUARN_VALUE(WARNING_TYPE_SQUARE, DescAttribute("矩形预警"));
  QUARN_VALUE(WARNING_TYPE_CIRCLE, DescAttribute("圆形预警"));
  QUARN_VALUE(WARNING_TYPE_SECTOR, DescAttribute("扇形预警"));
}

QUARN_DESCRIBE_RECORD(LaunchEffect) {
  d.Class("QuarnCore.GameData.Zone.LaunchEffect", Base<ISNData>, IO::MessageTypeAttribute(0x4009),
          DescAttribute("触发特效，一般只用于显示"));
  QUARN_FIELD(Name, DescAttribute("触发的特效名字"), ResourceIDAttribute());
  QUARN_FIELD(BindBody, DescAttribute("触发特效是否绑定在单位(坐标)"));
  // The direction matters only while BindBody is true. By default BindBody is false and this field
  // true, so the true has no effect until the position is bound as well. The dependence is by
  // name, so a rename of BindBody must be repeated in the string.
  QUARN_FIELD(BindBodyDirection, OnlyKeptAttribute(), DescAttribute("触发特效是否绑定在单位(方向)"),
              DependOnPropertyAttribute("BindBody", true));
  QUARN_FIELD(BindPartName, DescAttribute("绑定挂载点位置"));
  QUARN_FIELD(ScaleToBodySize, OnlyKeptAttribute(), DescAttribute("如果不为0，则特效以该尺寸缩放"));
  QUARN_FIELD(SoundName, OnlyKeptAttribute(), DescAttribute("音效"), ResourceIDAttribute());
  QUARN_FIELD(EarthQuakeMS, OnlyKeptAttribute(), DescAttribute("震屏时长(毫秒)"));
  QUARN_FIELD(EarthQuakeXYZ, OnlyKeptAttribute(), DescAttribute("震屏幅度"));
  QUARN_FIELD(Tag, DescAttribute("自定义字段"));
  QUARN_FIELD(CameraAnimation, OnlyKeptAttribute(), DescAttribute("摄像机动画名字"));
  QUARN_FIELD(EffectTimeMS, DescAttribute("特效持续时间，0表示只播放一次"));
  QUARN_FIELD(IsLoop, DescAttribute("是否循环"));
  QUARN_FIELD(BlurStrength, OnlyKeptAttribute(), DescAttribute("模糊强度（1-100）"));
  QUARN_FIELD(BlurRadius, OnlyKeptAttribute(), DescAttribute("模糊半径（0-1）"));
  // The three blur times follow one another: 200, 500 and 300 describe a blur of 1000 ms from
  // start to finish.
  QUARN_FIELD(BlurBeginTime, OnlyKeptAttribute(), DescAttribute("开始模糊需要时间(毫秒)"));
  QUARN_FIELD(BlurWaitTime, OnlyKeptAttribute(), DescAttribute("模糊后持续时间(毫秒)"));
  QUARN_FIELD(BlurEndTime, OnlyKeptAttribute(), DescAttribute("模糊消失需要时间(毫秒)"));
  QUARN_FIELD(CameraDistance, OnlyKeptAttribute(), DescAttribute("镜头拉近距离，正值为拉近，负值为拉远"));
  // The camera times run in the same three stages as the blur times: reach the distance, hold it,
  // go back.
  QUARN_FIELD(CameraBeginTime, OnlyKeptAttribute(), DescAttribute("镜头拉到位置所需时间"));
  QUARN_FIELD(CameraWaitTime, OnlyKeptAttribute(), DescAttribute("镜头到位后持续时间(毫秒)"));
  QUARN_FIELD(CameraEndTime, OnlyKeptAttribute(), DescAttribute("镜头还原需要时间(毫秒)"));
  QUARN_FIELD(WarnType, OnlyKeptAttribute(), DescAttribute("预警显示类型"));
  QUARN_FIELD(WarnScaleX, OnlyKeptAttribute(), DescAttribute("x轴缩放比例"));
  QUARN_FIELD(WarnScaleZ, OnlyKeptAttribute(), DescAttribute("z轴缩放比例"));
  QUARN_FIELD(WarnSpeed, OnlyKeptAttribute(), DescAttribute("播放速度"));
  QUARN_FIELD(WarnDegree, OnlyKeptAttribute(), DescAttribute("角度(仅对扇形预警有效)"));
  QUARN_FIELD(Properties, DescAttribute("用户自定义扩展属性"), IO::WireAs::InPlace());
}

// The factory in force at this moment decides the concrete type of Properties. It must therefore
// be set up before effects are built, also when they are built only to be read into.
LaunchEffect::LaunchEffect() : Properties(ZoneDataFactory::Factory().CreateEffectProperties()) {}

std::string LaunchEffect::ToString() const {
  return FormatText("触发特效:{0}", Name);
}

}  // namespace QuarnCore::GameData::Zone
