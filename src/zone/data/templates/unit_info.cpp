/*
 * Describes the unit template for reading, writing and display, and supplies its two pieces of
 * behaviour. The constructor creates a base skill and the game's own properties, so that a new
 * template has both before data is loaded into it. The skill lookup then searches that base skill
 * and the list of further skills. Other records are referred to by id, as with the unit's events,
 * and are resolved through the template manager.
 */
#include "zone/data/templates/unit_info.h"

#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"
#include "zone/data/templates/unit_event_template.h"

namespace QuarnCore::GameData::Zone {

// The numbers in the header jump from 12 to 100 and skip 102. UTypeAsInt hands them out as they
// are, so renumbering a type changes what its readers see.
QUARN_DESCRIBE_ENUM(UnitInfo::UnitType) {
  d.Enum("QuarnCore.GameData.Zone.UnitInfo+UnitType");
  QUARN_VALUE(TYPE_NA, DescAttribute("没有类型"));
  QUARN_VALUE(TYPE_PLAYER, DescAttribute("玩家"));
  QUARN_VALUE(TYPE_NPC, DescAttribute("NPC"));
  QUARN_VALUE(TYPE_MONSTER, DescAttribute("怪物"));
  QUARN_VALUE(TYPE_PET, DescAttribute("宠物"));
  QUARN_VALUE(TYPE_SUMMON, DescAttribute("召唤物"));
  QUARN_VALUE(TYPE_BUILDING, DescAttribute("建筑"));
  QUARN_VALUE(TYPE_MANUAL, DescAttribute("脚本控制"));
  QUARN_VALUE(TYPE_TRIGGER, DescAttribute("触发机关"));
  QUARN_VALUE(TYPE_NEUTRALITY, DescAttribute("中立无敌意"));
  QUARN_VALUE(TYPE_FOLLOW_UNIT, DescAttribute("跟随单位"));
  QUARN_VALUE(TYPE_PICK_ITEM, DescAttribute("采集物"));
  QUARN_VALUE(TYPE_DROP_ITEM, DescAttribute("掉落物"));
  QUARN_VALUE(TYPE_VEHICLE, DescAttribute("载具"));
  QUARN_VALUE(TYPE_PLAYERMIRROR, DescAttribute("玩家镜像"));
  QUARN_VALUE(TYPE_LOCAL_NPC, DescAttribute("客户端本地NPC"));
}

QUARN_DESCRIBE_RECORD(UnitInfo) {
  using Self = UnitInfo;
  // The wire order differs from the field order below: IsMoveable and IsTurnable follow
  // DamageTimeMS in it, and Attributes comes before Properties. A new field needs its place in
  // both lists.
  d.Class("QuarnCore.GameData.Zone.UnitInfo", Base<ITemplateData>, IO::MessageTypeAttribute(0x4002),
          DescAttribute("单位模板数据"),
          IO::WireOrder(
              &Self::UType, &Self::ID, &Self::Name, &Self::IsElite, &Self::FileName, &Self::SpawnEffect,
              &Self::DeadEffect, &Self::RemovedEffect, &Self::CrushEffect, &Self::DamageEffect, &Self::LevelUpEffect,
              &Self::BodyScale, &Self::BodyHeight, &Self::BodySize, &Self::BodyHitSize, &Self::GuardRange,
              &Self::GuardRangeLimit, &Self::GuardRangeGroup, &Self::RecoveryIntervalMS, &Self::HealthRecoveryPoint,
              &Self::ManaRecoveryPoint, &Self::Weight, &Self::MoveSpeedSEC, &Self::TurnSpeedSEC, &Self::DamageTimeMS,
              &Self::IsMoveable, &Self::IsTurnable, &Self::JumpZSpeed, &Self::JumpMoveSpeed, &Self::BaseSkillID,
              &Self::Skills, &Self::LaunchSpellHeight, &Self::LaunchSpellAngle, &Self::LaunchSpellRadius,
              &Self::DeadLaunchSpell, &Self::HealthPoint, &Self::ManaPoint, &Self::StaminaPoint, &Self::GenExp,
              &Self::DropItemsSet, &Self::DropMoney, &Self::InventorySize, &Self::InventoryList, &Self::LifeTimeMS,
              &Self::SpawnTimeMS, &Self::DeadTimeMS, &Self::RebirthTimeMS, &Self::UserTag, &Self::IsDynamic,
              &Self::Events, &Self::Attributes, IO::In(IO::WireAs::InPlace(), &Self::Properties)));
  QUARN_FIELD(UType, DescAttribute("单位类型"));
  // The template manager keys units by this id, and adding a second unit with the same id is a
  // DuplicateKeyError. Another kind of template may use the same number.
  QUARN_FIELD(ID, DescAttribute("ID"));
  QUARN_FIELD(Name, DescAttribute("单位名字"), LocalizationTextAttribute());
  QUARN_FIELD(IsElite, OnlyKeptAttribute(), DescAttribute("是否为精英怪"));
  QUARN_FIELD(FileName, DescAttribute("对应的模型文件名"), ResourceIDAttribute());
  QUARN_FIELD(SpawnEffect, DescAttribute("怪物产生时触发的特效"));
  QUARN_FIELD(DeadEffect, DescAttribute("怪物死亡时触发的特效"));
  QUARN_FIELD(RemovedEffect, DescAttribute("怪物烂掉时触发的特效"));
  QUARN_FIELD(CrushEffect, DescAttribute("怪物击碎时触发的特效"));
  QUARN_FIELD(DamageEffect, DescAttribute("怪物受击时触发的特效"));
  QUARN_FIELD(LevelUpEffect, DescAttribute("单位升级时触发的特效"));
  QUARN_FIELD(BodyScale, DescAttribute("缩放比率"));
  QUARN_FIELD(BodyHeight, DescAttribute("身体高度"));
  // A radius, as is BodyHitSize, so a value of 1 makes a body 2 across. The two are separate: one
  // can be enlarged without the other.
  QUARN_FIELD(BodySize, DescAttribute("身体尺寸（半径）"));
  QUARN_FIELD(BodyHitSize, DescAttribute("身体受攻击尺寸（半径）"));
  QUARN_FIELD(GuardRange, DescAttribute("警戒距离范围"));
  // Limits the pursuit, while GuardRange is the distance of the guard itself. By default a unit
  // guards within 5 and gives up beyond 20.
  QUARN_FIELD(GuardRangeLimit, DescAttribute("最大警戒范围，超过此范围不追击，0表示无限"));
  QUARN_FIELD(GuardRangeGroup, DescAttribute("分组警戒范围，如果此单位进入战斗，则传给相邻单位Add，0表示不传递"));
  QUARN_FIELD(RecoveryIntervalMS, DescAttribute("恢复间隔(毫秒)，脱离战斗后回血间隔时间"));
  // Counts only while IdleRecover is true, that is, with a RecoveryIntervalMS above 0. The amount
  // is per second, not per interval.
  QUARN_FIELD(HealthRecoveryPoint, DescAttribute("血量恢复/秒"), DependOnPropertyAttribute("IdleRecover", true));
  QUARN_FIELD(ManaRecoveryPoint, DescAttribute("法力恢复/秒"), DependOnPropertyAttribute("IdleRecover", true));
  // The comparison is strict: a unit of Weight 1 does not react to an attack of Weight 1, but does
  // to one of 2.
  QUARN_FIELD(Weight, DescAttribute("体重"));
  QUARN_FIELD(IsMoveable, DescAttribute("是否可移动"));
  QUARN_FIELD(IsTurnable, DescAttribute("是否可转向"));
  QUARN_FIELD(MoveSpeedSEC, DescAttribute("移动速度(距离/每秒)"));
  QUARN_FIELD(TurnSpeedSEC, DescAttribute("转身速度（弧度/秒）"));
  QUARN_FIELD(DamageTimeMS, DescAttribute("受击时间(毫秒)"));
  QUARN_FIELD(JumpZSpeed, DescAttribute("跳跃上升初速度"));
  QUARN_FIELD(JumpMoveSpeed, OnlyKeptAttribute(), DescAttribute("跳跃移动速度"));
  QUARN_FIELD(BaseSkillID, DescAttribute("此单位普通攻击技能"));
  QUARN_FIELD(Skills, DescAttribute("此单位绑定的所有技能ID"));
  QUARN_FIELD(LaunchSpellHeight, DescAttribute("法术发射高度（炮口高度）"));
  QUARN_FIELD(LaunchSpellAngle, DescAttribute("法术发射角度（炮口角度）"));
  QUARN_FIELD(LaunchSpellRadius, DescAttribute("法术发射半径（炮口半径）"));
  QUARN_FIELD(DeadLaunchSpell, DescAttribute("死亡时释放法术（自爆）"));
  QUARN_FIELD(HealthPoint, DescAttribute("血量"));
  QUARN_FIELD(ManaPoint, DescAttribute("法力值"));
  QUARN_FIELD(StaminaPoint, DescAttribute("耐力值"));
  QUARN_FIELD(GenExp, OnlyKeptAttribute(), DescAttribute("产生经验"));
  // Each list yields at most one item, so three lists drop between none and three.
  QUARN_FIELD(DropItemsSet, DescAttribute("掉落道具"));
  QUARN_FIELD(DropMoney, DescAttribute("被杀死直接获得金币"));
  QUARN_FIELD(InventorySize, DescAttribute("单位背包数量"));
  QUARN_FIELD(InventoryList, DescAttribute("进入战斗携带的道具列表（比如血瓶）"));
  QUARN_FIELD(LifeTimeMS, DescAttribute("若是召唤类，则表示存活时间(毫秒)"));
  QUARN_FIELD(SpawnTimeMS, DescAttribute("单位出生延时时间，通常播放出生动画(毫秒)"));
  QUARN_FIELD(DeadTimeMS, DescAttribute("单位死亡持续时间，即死亡后多长时间内可继续鞭尸(毫秒)"));
  // Here 0 switches rebirth off; it does not mean an immediate one.
  QUARN_FIELD(RebirthTimeMS, DescAttribute("死亡后多久复活，0表示不能复活(毫秒)"));
  QUARN_FIELD(UserTag, DescAttribute("用户自定义标志"));
  QUARN_FIELD(IsDynamic, OnlyKeptAttribute(), DescAttribute("是否为动态创建单位，比如PVP或者根据玩家等级创建的单位"));
  // The mark takes the address of TypeOf and does not call it here. An id with no template behind
  // it gives none from GetUnitEvent, so whoever resolves these ids has to expect that.
  QUARN_FIELD(Events, DescAttribute("单位绑定触发事件ID"), TemplatesIDAttribute(&TypeOf<UnitEventTemplate>));
  QUARN_FIELD(Properties, DescAttribute("扩展属性"), IO::WireAs::InPlace());
  QUARN_FIELD(Attributes, DescAttribute("自定义字段"));
  d.Property("UTypeAsInt", &Self::UTypeAsInt);
  // Registered under this string for the conditions of HealthRecoveryPoint and ManaRecoveryPoint.
  // The default interval of 1000 gives true, 0 gives false.
  d.Property("IdleRecover", &Self::IdleRecover);
}

// The factory decides the class of Properties, so it must be in place before any unit template is
// constructed.
UnitInfo::UnitInfo() : BaseSkillID(New<LaunchSkill>()), Properties(ZoneDataFactory::Factory().CreateUnitProperties()) {}

// The base skill is tested first and wins over an entry of Skills with the same id. With base 7
// and a list of 3 and 7, asking for 7 gives the base record, 3 the list entry and 9 none. An id of
// 0 is not special: it matches a record whose SkillID is 0.
Ref<LaunchSkill> UnitInfo::GetSkillByID(int32_t skillID) const {
  // The constructor sets BaseSkillID, but it is a public field that can be cleared later, hence
  // the test.
  if (BaseSkillID && BaseSkillID->SkillID == skillID) return BaseSkillID;
  if (!Skills) return nullptr;
  for (const auto& skill : *Skills) {
    if (skill && skill->SkillID == skillID) return skill;
  }
  return nullptr;
}

}  // namespace QuarnCore::GameData::Zone
