#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The events of one step, in the order they were posted.
using EventQueue = ArrayList<Ref<Zone::Event>>;

// What can be watched of a zone. A unit's own event of the same deed comes first, except for auras.
struct ZoneEvents {
  // (key, value)
  Event<Text, Any> OnEnvironmentVarChangeHandler;
  // Every step, after the flags.
  Event<InstanceZone&> OnUpdate;
  // In the first step, after the flags have started and before its tasks.
  Event<InstanceZone&> OnInit;
  // Before the listener sees them.
  Event<InstanceZone&, EventQueue> OnPostEvent;
  // After the listener has seen the event. The zone itself goes on.
  Event<InstanceZone&, Ref<Zone::GameOverEvent>> OnGameOver;
  Event<InstanceUnit&, Ref<Zone::ObjectAction>> OnHandleObjectAction;
  Event<InstanceZone&, Ref<Zone::Action>> OnHandleAction;

  Event<InstanceZone&, Ref<ZoneServer::SendMessageB2R>> OnSendMessageToGS;
  Event<InstanceZone&, Ref<ZoneServer::SendMessageR2B>> OnRecvMessageFromGS;
  Event<InstanceZone&, Ref<ZoneServer::SendEventB2R>> OnSendEventB2R;

  Event<InstanceZone&, InstanceZoneObject&> OnObjectAdded;
  Event<InstanceZone&, InstanceZoneObject&> OnObjectRemoved;
  Event<InstanceZone&, InstanceZoneObject&> OnObjectPosChanged;
  // (zone, object, old, new)
  Event<InstanceZone&, InstanceZonePosition&, ZoneSpaceCellNode*, ZoneSpaceCellNode*> OnObjectSpaceChanged;
  Event<InstanceZone&, InstanceZoneObject&, ZoneArea*, ZoneArea*> OnObjectAreaChanged;

  // (zone, item, creator)
  Event<InstanceZone&, InstanceItem&, InstanceUnit*> OnItemAdded;
  VetoEvent<InstanceZone&, InstanceUnit&, InstanceItem&> OnTryPickItem;
  Event<InstanceZone&, InstanceUnit&, InstanceItem&> OnFinishPickItem;

  Event<InstanceZone&, InstanceUnit&> OnUnitAdded;
  Event<InstanceZone&, InstanceUnit&> OnUnitRemoved;
  Event<InstanceZone&, InstanceUnit&> OnUnitActivated;
  Event<InstanceZone&, InstanceUnit&> OnUnitRebirth;
  // (zone, unit, killer)
  Event<InstanceZone&, InstanceUnit&, InstanceUnit&> OnUnitDead;
  // (zone, target, attacker, HP taken, source)
  Event<InstanceZone&, InstanceUnit&, InstanceUnit&, int32_t, AttackSource&> OnUnitDamage;
  Event<InstanceZone&, InstanceUnit&, SkillState&> OnUnitLaunchSkill;
  Event<InstanceZone&, InstanceUnit&, InstanceItem&> OnUnitGotInstanceItem;
  // (zone, unit, item, count)
  Event<InstanceZone&, InstanceUnit&, Ref<ItemTemplate>, int32_t> OnUnitGotInventoryItem;
  Event<InstanceZone&, InstanceUnit&, Ref<ItemTemplate>, int32_t> OnUnitLostInventoryItem;
  // (zone, unit, item, its creator)
  Event<InstanceZone&, InstanceUnit&, Ref<ItemTemplate>, InstanceUnit&> OnUnitUseItem;
  Event<InstanceZone&, InstanceUnit&, BuffState&> OnUnitGotBuff;
  Event<InstanceZone&, InstanceUnit&, BuffState&> OnUnitLoseBuff;
  Event<InstanceZone&, InstanceUnit&, AuraState&> OnUnitLaunchAura;
  Event<InstanceZone&, InstanceUnit&, AuraState&> OnUnitEnterAura;
  Event<InstanceZone&, InstanceUnit&, AuraState&> OnUnitLeaveAura;
  Event<InstanceUnit&, int32_t> OnUnitGotMoney;
  // (zone, picker, picked)
  Event<InstanceZone&, InstanceUnit&, InstanceUnit&> OnUnitPickUnit;
  // (zone, unit, where it was)
  Event<InstanceZone&, InstanceUnit&, Vector3> OnUnitTransport;
  Event<InstanceZone&, InstanceUnit&, Text> OnUnitFinishStory;
  Event<InstanceUnit&, ObjectAoiStatus&> OnUnitEnterAOI;
  Event<InstanceUnit&, ObjectAoiStatus&> OnUnitLeaveAOI;

  Event<InstancePlayer&, Text> OnPlayerReady;
  // (player, flag, next scene, position there)
  Event<InstancePlayer&, InstanceFlag&, int32_t, Text> OnPlayerTransportScene;
  Event<InstancePlayer&, Text> OnQuestAccepted;
  Event<InstancePlayer&, Text> OnQuestCommitted;
  Event<InstancePlayer&, Text> OnQuestDropped;
  // (player, quest, key, value)
  Event<InstancePlayer&, Text, Text, Text> OnQuestStatusChanged;

 protected:
  void ClearZoneEvents();
};

}  // namespace QuarnCore::Game3D::Host
