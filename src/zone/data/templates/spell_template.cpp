/*
 * Registers spell templates with the record system and answers questions about their shape and
 * motion. The descriptions give the enum values and fields their names and texts and, for the two
 * records, the order on the wire. The predicates at the end keep no state: they work out each
 * answer from BodyShape or MType when asked. All but GrowsInLength are also registered as
 * properties, so that a field's DependOnProperty mark can refer to one by name. A new shape or
 * motion type therefore has to be considered in these lists as well as in its enum and
 * description.
 */
#include "zone/data/templates/spell_template.h"

#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

// Values are listed by name and take their numbers from the header, where 5 is left out and 0
// names no motion. An MType of 0 would make the motion predicates below answer false, except
// IsLaunchSpellEventSyncPos, which is a negated list and would answer true.
QUARN_DESCRIBE_ENUM(SpellTemplate::MotionType) {
  d.Enum("QuarnCore.GameData.Zone.SpellTemplate+MotionType");
  QUARN_VALUE(Immovability, DescAttribute("在原地不动"));
  QUARN_VALUE(Straight, DescAttribute("按直线运动"));
  QUARN_VALUE(Missile, DescAttribute("跟随目标，直到击中"));
  QUARN_VALUE(AOE, DescAttribute("向周围扩散"));
  QUARN_VALUE(Binding, DescAttribute("绑定发射者"));
  QUARN_VALUE(BindingTarget, DescAttribute("绑定被攻击者"));
  QUARN_VALUE(Cannon, DescAttribute("炮弹类"));
  QUARN_VALUE(SelectTarget, DescAttribute("直接在目标坐标生效"));
  QUARN_VALUE(SeekerMissile, DescAttribute("先按直线运动，过程中锁定目标"));
  QUARN_VALUE(AOE_Binding, DescAttribute("向周围扩散，绑定发射者"));
  QUARN_VALUE(AOE_BindingTarget, DescAttribute("向周围扩散，绑定被攻击者"));
  QUARN_VALUE(SeekerSelectTarget, DescAttribute("锁定并命中目标，和SeekerMissile区别是没有过程，直接命中。"));
  QUARN_VALUE(Chain, DescAttribute("发射者和目标绑定（Distance必须在范围内）"));
  QUARN_VALUE(SelectLauncher, DescAttribute("直接在自身坐标生效"));
}

// The shape decides which size fields count: Round needs the radius alone, Fan adds an angle, and
// the strips take Distance as length and RectWide as width. The numbers 8 to 11 stand for no
// shape.
QUARN_DESCRIBE_ENUM(SpellTemplate::Shape) {
  d.Enum("QuarnCore.GameData.Zone.SpellTemplate+Shape");
  QUARN_VALUE(Round, DescAttribute("圆形（BodySize=半径尺寸）"));
  QUARN_VALUE(Fan, DescAttribute("扇形（BodySize=半径尺寸；FanAngle=角度）"));
  QUARN_VALUE(Strip, DescAttribute("胶囊条状（Distance=长度；RectWide=宽度）"));
  QUARN_VALUE(StripRay, DescAttribute("胶囊射线，以原点出去（Distance=长度；RectWide=宽度）"));
  QUARN_VALUE(StripRayTouchEnd, DescAttribute("胶囊射线，接触到最近（Distance=最大长度；RectWide=宽度）"));
  QUARN_VALUE(LineToTarget, DescAttribute("连线类型（单体攻击），比如激光塔（Distance=判定距离）"));
  // With BodySize 5 and RectWide 2 the ring covers radius 3 to 5, so RectWide matters here
  // although a ring is no strip.
  QUARN_VALUE(Circle, DescAttribute("圆环，中间是空的（BodySize=外环半径；BodySize-RectWide=内环半径）"));
  QUARN_VALUE(LineToStart, DescAttribute("连线类型（单体攻击），比如伸出去的钩子（Distance=判定距离）"));
  QUARN_VALUE(RectStrip, DescAttribute("方形条状"));
  QUARN_VALUE(RectStripRay, DescAttribute("方形射线（以原点出去）"));
  QUARN_VALUE(WideStrip, DescAttribute("横向胶囊条状"));
}

QUARN_DESCRIBE_ENUM(SpellTemplate::VoxelAnchor) {
  d.Enum("QuarnCore.GameData.Zone.SpellTemplate+VoxelAnchor");
  QUARN_VALUE(Floating, DescAttribute("浮动"));
  QUARN_VALUE(Flooring, DescAttribute("地板"));
  QUARN_VALUE(Ceiling, DescAttribute("天花板"));
}

QUARN_DESCRIBE_ENUM(SpellTemplate::HitVoxelAnchor) {
  d.Enum("QuarnCore.GameData.Zone.SpellTemplate+HitVoxelAnchor");
  QUARN_VALUE(NA, DescAttribute("未指定,跟VoxelAnchor"));
  QUARN_VALUE(Up, DescAttribute("判定区域在锚点上方 _||_"));
  QUARN_VALUE(Middle, DescAttribute("锚点在判定区当中 -||-"));
  QUARN_VALUE(Down, DescAttribute("判定区域在锚点下方 ˉ||ˉ"));
}

QUARN_DESCRIBE_ENUM(SpellTemplate::AoeMotionType) {
  d.Enum("QuarnCore.GameData.Zone.SpellTemplate+AoeMotionType");
  QUARN_VALUE(Linear, DescAttribute("线性，递增或递减"));
  QUARN_VALUE(Sine, DescAttribute("正弦，单次周期为PI，象限0～1"));
}

QUARN_DESCRIBE_RECORD(SpellTemplate::KeyFrame) {
  using Self = SpellTemplate::KeyFrame;
  // Spell goes before Effect on the wire, while the fields below list Effect first. The two orders
  // are independent, and writer and reader must agree on the wire order. The four payloads are
  // separate references, so one frame can carry several of them.
  d.Class("QuarnCore.GameData.Zone.SpellTemplate+KeyFrame", Base<BaseKeyFrame>, IO::MessageTypeAttribute(0x4105),
          DescAttribute("法术伤害或特效关键帧"),
          IO::WireOrder(&Self::Spell, &Self::Effect, &Self::Attack, &Self::Summon));
  QUARN_FIELD(Effect, DescAttribute("触发的特效"));
  QUARN_FIELD(Spell, DescAttribute("触发新的法术"));
  QUARN_FIELD(Attack, DescAttribute("攻击伤害"));
  QUARN_FIELD(Summon, DescAttribute("召唤小弟"));
}

QUARN_DESCRIBE_RECORD(SpellTemplate) {
  using Self = SpellTemplate;
  // This order is written out by hand and differs from that of the fields below: BodyHeight
  // precedes Distance here and follows it there. Moving or inserting an entry changes the format,
  // so both ends must change together. A new field needs an entry here as well as its own
  // QUARN_FIELD. Fields that are only kept, such as IsCycAnim, travel too.
  d.Class("QuarnCore.GameData.Zone.SpellTemplate", Base<ITemplateData>, IO::MessageTypeAttribute(0x4005),
          DescAttribute("法术/飞行道具模板"),
          IO::WireOrder(
              &Self::ID, &Self::Name, &Self::LifeTimeMS, &Self::ClientVisible, &Self::BodyShape, &Self::BodySize,
              &Self::FanAngle, &Self::RectWide, &Self::BodyHeight, &Self::BodyVoxelAnchor, &Self::BodyHitVoxelAnchor,
              &Self::Distance, &Self::MType, &Self::MSpeedSEC, &Self::MSpeedAdd, &Self::MSpeedAcc, &Self::MSpeed_MAX,
              &Self::MSpeed_MIN, &Self::RotateSpeedSEC, &Self::ParabolaHeight, &Self::AOEMType, &Self::SeekingRange,
              &Self::SeekingCooldownMS, &Self::SeekingTurningAngleSEC, &Self::SeekingExpectTarget, &Self::MaxHitCount,
              &Self::MaxAffectUnit, &Self::IsBindingOrbit, &Self::OrbitDistance, &Self::IsBindingDirection,
              &Self::BindingOffsetZ, &Self::HitOnExplosion, &Self::MapBlockExplosion, &Self::HitOnExplosionKeyFrame,
              &Self::HitIntervalMS, &Self::HitIntervalKeyFrame, &Self::KeyFrames, &Self::FileName, &Self::FileNameSpawn,
              &Self::FileNameDestory, &Self::IsCycAnim, &Self::FileBodyScale, &Self::TargetEffect, &Self::ExpectTarget,
              &Self::RemoveOnBindingUncontrollable, &Self::RemoveOnBindingSkillOver, &Self::StopBindingSkillOnRemoved,
              IO::In(IO::WireAs::InPlace(), &Self::Properties)));
  QUARN_FIELD(ID, DescAttribute("ID"));
  QUARN_FIELD(Name, DescAttribute("法术名字"), LocalizationTextAttribute());
  QUARN_FIELD(LifeTimeMS, DescAttribute("生命周期(毫秒)"));
  QUARN_FIELD(ClientVisible, DescAttribute("客户端是否可见"));
  QUARN_FIELD(BodyShape, DescAttribute("攻击范围类型"));
  QUARN_FIELD(BodySize, DescAttribute("尺寸，半径（Round, Fan, Circle）"));
  // The mark finds its property by the string, which must match a name registered at the end of
  // this description. Renaming the C++ method alone does not change either string.
  QUARN_FIELD(FanAngle, DescAttribute("角度（Fan）"), DependOnPropertyAttribute("IsShapeFan", true));
  QUARN_FIELD(
      RectWide,
      DescAttribute("宽度，粗度(Strip, StripRay，StripRayTouchEnd，RectStrip, RectStripRay，Circle, WideStrip)"),
      DependOnPropertyAttribute("IsShapeStrip", true));
  QUARN_FIELD(
      Distance,
      DescAttribute(
          "长度(Strip, StripRay，StripRayTouchEnd, RectStrip, RectStripRay，LineToTarget, LineToStart, WideStrip)"),
      DependOnPropertyAttribute("IsShapeDistance", true));
  QUARN_FIELD(BodyHeight, DescAttribute("法术自身高度"));
  QUARN_FIELD(BodyVoxelAnchor, DescAttribute("法术高度对齐方式"));
  QUARN_FIELD(BodyHitVoxelAnchor, DescAttribute("法术判定范围对齐方式"));
  QUARN_FIELD(MType, DescAttribute("运动类型"));
  // IsMoveable also holds for the three AOE motions, where the speed is a growth rate: at 9,
  // before MSpeedAdd and MSpeedAcc act, the area grows by 9 units of distance per second.
  QUARN_FIELD(MSpeedSEC, DescAttribute("运动速度,AOE或者扩散类，缩放速度(距离 / 每秒)"),
              DependOnPropertyAttribute("IsMoveable", true));
  QUARN_FIELD(MSpeedAdd, DescAttribute("加速度(距离/每秒)(最终速度=速度+加速度)"),
              DependOnPropertyAttribute("IsMoveable", true));
  QUARN_FIELD(MSpeedAcc, DescAttribute("阻力(每秒递减速度百分比)"), DependOnPropertyAttribute("IsMoveable", true));
  QUARN_FIELD(MSpeed_MAX, DescAttribute("最大限速"), DependOnPropertyAttribute("IsMoveable", true));
  QUARN_FIELD(MSpeed_MIN, DescAttribute("最小限速"), DependOnPropertyAttribute("IsMoveable", true));
  QUARN_FIELD(AOEMType, DescAttribute("AOE方式"), DependOnPropertyAttribute("IsAOE", true));
  QUARN_FIELD(RotateSpeedSEC, DescAttribute("自转转动速度(距离/每秒)"));
  QUARN_FIELD(ParabolaHeight, DescAttribute("假抛物线高度"));
  QUARN_FIELD(SeekingRange,
              DescAttribute("如果是自动搜敌导弹SeekerMissile，则表示搜索范围，如果是LineToTarget则表示伤害距离"),
              DependOnPropertyAttribute("IsSeekingTarget", true));
  QUARN_FIELD(SeekingCooldownMS, DescAttribute("自动锁敌冷却时间（毫秒），如果为0则会自动清除选中目标。"));
  QUARN_FIELD(SeekingTurningAngleSEC, DescAttribute("自动锁敌运动时，转角距离"));
  QUARN_FIELD(SeekingExpectTarget, DescAttribute("自动锁敌检测方式"),
              DependOnPropertyAttribute("IsSeekingTarget", true));
  // IsBinding is false for Chain, so the orbit fields do not count for a chain, although it ties
  // two units together.
  QUARN_FIELD(IsBindingOrbit, DescAttribute("如果是绑定则围绕绑定者公转"),
              DependOnPropertyAttribute("IsBinding", true));
  QUARN_FIELD(OrbitDistance, DescAttribute("绑定公转距离"), DependOnPropertyAttribute("IsBinding", true));
  QUARN_FIELD(IsBindingDirection, DescAttribute("如果为绑定，是否绑定方向"));
  QUARN_FIELD(BindingOffsetZ, DescAttribute("如果为绑定，绑定Z偏移量"));
  QUARN_FIELD(MaxHitCount, DescAttribute("总共会造成多少次受击，0表示无限制"));
  QUARN_FIELD(MaxAffectUnit, DescAttribute("单次受击最大影响（受击）单位，0表示无限制"));
  QUARN_FIELD(HitOnExplosion, DescAttribute("击中就消失(爆炸)，和HitIntervalMS冲突"));
  // Depends on a stored switch, the field HitOnExplosion, and not on a computed property like the
  // marks above.
  QUARN_FIELD(HitOnExplosionKeyFrame, DescAttribute("击中就消失(爆炸)关键帧，适用于打到就爆和Cannon类法术"),
              DependOnPropertyAttribute("HitOnExplosion", true));
  QUARN_FIELD(MapBlockExplosion, DescAttribute("触碰地图就消失(爆炸)，触发HitOnExplosion"),
              DependOnPropertyAttribute("HitOnExplosion", true));
  // A value of 200 repeats the hit frame five times a second, whereas 0 does not mean "as often as
  // possible" but a single hit for each unit.
  QUARN_FIELD(HitIntervalMS, DescAttribute("每间隔多少时间就触发一次，0 适用于穿透性，但只对单位造成一次伤害（毫秒）"));
  QUARN_FIELD(HitIntervalKeyFrame, DescAttribute("只造成一次触发的关键帧 or 每隔一段时间触发的关键帧"));
  QUARN_FIELD(KeyFrames, DescAttribute("按顺序触发的所有关键帧"));
  QUARN_FIELD(FileName, ResourceIDAttribute());
  QUARN_FIELD(FileNameSpawn, OnlyKeptAttribute(), ResourceIDAttribute());
  QUARN_FIELD(FileNameDestory, ResourceIDAttribute());
  QUARN_FIELD(IsCycAnim, OnlyKeptAttribute(), DescAttribute("是否循环播放动画"));
  QUARN_FIELD(FileBodyScale, DescAttribute("缩放比率"));
  QUARN_FIELD(TargetEffect, DescAttribute("法术释放时，在目标点释放特效，可作为技能提示"));
  QUARN_FIELD(ExpectTarget, DescAttribute("法术期望作用目标"));
  QUARN_FIELD(RemoveOnBindingUncontrollable, DescAttribute("绑定目标不可操控时移除自己"));
  QUARN_FIELD(RemoveOnBindingSkillOver, DescAttribute("绑定目标非技能状态时移除自己"));
  QUARN_FIELD(StopBindingSkillOnRemoved, DescAttribute("当Spell被移除停止释放它的技能"));
  QUARN_FIELD(Properties, DescAttribute("扩展属性"), IO::WireAs::InPlace());
  // Registered with a getter only, since the values follow from BodyShape and MType and cannot be
  // set by themselves. The first seven back the marks above; the last two are not named by any
  // mark here.
  d.Property("IsShapeFan", &Self::IsShapeFan);
  d.Property("IsShapeStrip", &Self::IsShapeStrip);
  d.Property("IsShapeDistance", &Self::IsShapeDistance);
  d.Property("IsMoveable", &Self::IsMoveable);
  d.Property("IsBinding", &Self::IsBinding);
  d.Property("IsSeekingTarget", &Self::IsSeekingTarget);
  d.Property("IsAOE", &Self::IsAOE);
  d.Property("IsNeedTarget", &Self::IsNeedTarget);
  d.Property("IsLaunchSpellEventSyncPos", &Self::IsLaunchSpellEventSyncPos);
}

// The factory picks the concrete type of Properties, so a new template starts with the game's own
// extension object without this code knowing its class.
SpellTemplate::SpellTemplate() : Properties(ZoneDataFactory::Factory().CreateSpellProperties()) {}

bool SpellTemplate::IsShapeFan() const {
  return BodyShape == Shape::Fan;
}

bool SpellTemplate::IsShapeStrip() const {
  using enum Shape;
  // Circle belongs here because RectWide is the thickness of its ring. LineToTarget and
  // LineToStart are left out: they have a length but no width.
  return IsOneOf(BodyShape, {Strip, StripRay, StripRayTouchEnd, Circle, RectStrip, RectStripRay, WideStrip});
}

bool SpellTemplate::IsShapeDistance() const {
  using enum Shape;
  // Differs from IsShapeStrip in three shapes: the two lines come in and Circle goes out. For a
  // Circle, RectWide counts and Distance does not; for LineToTarget it is the other way round.
  return IsOneOf(BodyShape,
                 {Strip, StripRay, StripRayTouchEnd, LineToTarget, LineToStart, RectStrip, RectStripRay, WideStrip});
}

bool SpellTemplate::IsMoveable() const {
  using enum MotionType;
  // Motions that stay put, take effect at once or merely follow a unit are left out. AOE_Binding
  // is both moveable and binding: its position follows the launcher while its area changes with
  // the speed.
  return IsOneOf(MType, {Straight, Missile, AOE, Cannon, SeekerMissile, AOE_Binding, AOE_BindingTarget});
}

bool SpellTemplate::IsBinding() const {
  using enum MotionType;
  // Covers launcher and attacked unit alike; which of them the spell follows is left to MType.
  return IsOneOf(MType, {Binding, BindingTarget, AOE_Binding, AOE_BindingTarget});
}

bool SpellTemplate::IsSeekingTarget() const {
  using enum MotionType;
  // SeekerMissile locks its target in flight and SeekerSelectTarget at once. Missile is not
  // listed, as it follows a target it was given.
  return IsOneOf(MType, {SeekerMissile, SeekerSelectTarget});
}

bool SpellTemplate::IsAOE() const {
  using enum MotionType;
  // Each of these is in IsMoveable too, so AOEMType and the speed fields count together.
  return IsOneOf(MType, {AOE, AOE_Binding, AOE_BindingTarget});
}

// A wide strip has a length too, but lies across: it grows around its middle.
bool SpellTemplate::GrowsInLength() const {
  // Round, Fan and Circle already fail IsShapeDistance, so only WideStrip needs an exception. A
  // Strip grows in Distance, a Circle in BodySize.
  return IsShapeDistance() && BodyShape != Shape::WideStrip;
}

bool SpellTemplate::IsNeedTarget() const {
  using enum MotionType;
  // Seekers are absent because they find a target themselves. The bound areas AOE_Binding and
  // AOE_BindingTarget are absent too, so this list must not be replaced by IsBinding.
  return IsOneOf(MType, {Missile, Binding, BindingTarget, SelectTarget, Chain});
}

bool SpellTemplate::IsLaunchSpellEventSyncPos() const {
  using enum MotionType;
  // The IsBinding motions plus Chain. Being a negated list, it gives a new motion type a position
  // unless the type is added here. Needing a target is a separate matter: a Missile needs one and
  // still sends its position, a Chain needs one and sends none.
  return !IsOneOf(MType, {Binding, BindingTarget, AOE_Binding, AOE_BindingTarget, Chain});
}

}  // namespace QuarnCore::GameData::Zone
