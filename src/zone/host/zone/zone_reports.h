#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The stages of one hit, in their order.
enum class DamageState : int32_t { Prepare = 1, Calculation = 2, Hurt = 3, Kill = 4 };

// Where units report their deeds. A report sets the zone's registers, then raises the unit's event and the zone's.
class ZoneReports {
 public:
  explicit ZoneReports(InstanceZone& zone) : zone_(zone) {}

  GameData::Instance::ZoneRegisters Registers;

  void cb_unitActivatedCallBack(InstanceUnit& unit);
  void cb_unitRebirthCallBack(InstanceUnit& unit);
  void cb_unitDamageCallBack(InstanceUnit& target, InstanceUnit& attacker, int32_t reduceHP, AttackSource& source,
                             DamageState state);
  // Also books the death: the count of the force, the unit's doDead, its drops, and the killer's money. Without an
  // attacker the unit is its own killer.
  void cb_unitDeadCallBack(InstanceUnit& unit, InstanceUnit* attacker);
  void cb_unitTransportCallBack(InstanceUnit& unit, const Vector3& oldPos);
  void cb_unitLaunchSkill(InstanceUnit& unit, SkillState& skill);
  void cb_unitPickUnitCallBack(InstanceUnit& picker, InstanceUnit& picked);
  void cb_unitGotMoneyCallBack(InstanceUnit& unit, int32_t amount);
  void cb_unitFinishStory(InstanceUnit& unit, const Text& file);

  // Whether all who listen agree.
  bool cb_unitTryPickItem(InstanceUnit& unit, InstanceItem& item);
  void cb_unitFinishPickItem(InstanceUnit& unit, InstanceItem& item);
  void cb_unitGotInstanceItemCallBack(InstanceUnit& unit, InstanceItem& item);
  void cb_unitGotInventoryItemCallBack(InstanceUnit& unit, Ref<ItemTemplate> item, int32_t count);
  void cb_unitLostInventoryItemCallBack(InstanceUnit& unit, Ref<ItemTemplate> item, int32_t count);
  void cb_unitUseItemCallBack(InstanceUnit& unit, Ref<ItemTemplate> item, InstanceUnit& creater);

  void cb_unitGotBuffCallBack(InstanceUnit& unit, BuffState& buff);
  void cb_unitLoseBuffCallBack(InstanceUnit& unit, BuffState& buff);
  // For these three the zone's event comes first.
  void cb_OnUnitLaunchAura(InstanceUnit& unit, AuraState& aura);
  void cb_OnUnitEnterAura(InstanceUnit& unit, AuraState& aura);
  void cb_OnUnitLeaveAura(InstanceUnit& unit, AuraState& aura);
  void cb_unitEnterAOI(InstanceUnit& unit, ObjectAoiStatus& group);
  void cb_unitLeaveAOI(InstanceUnit& unit, ObjectAoiStatus& group);

  void cb_playerReady(InstancePlayer& player, const Text& info);
  void cb_playerTransportScene(InstancePlayer& player, InstanceFlag& flag, int32_t nextSceneID,
                               const Text& nextScenePosition);
  void cb_playerCrossScene(InstancePlayer& player, int32_t nextScene);

 private:
  InstanceZone& zone_;
};

}  // namespace QuarnCore::Game3D::Host
