#include "zone/host/zone/zone_events.h"

namespace QuarnCore::Game3D::Host {

void ZoneEvents::ClearZoneEvents() {
  ClearAll(OnEnvironmentVarChangeHandler, OnUpdate, OnInit, OnPostEvent, OnGameOver, OnHandleObjectAction,
           OnHandleAction);
  ClearAll(OnSendMessageToGS, OnRecvMessageFromGS, OnSendEventB2R);
  ClearAll(OnObjectAdded, OnObjectRemoved, OnObjectPosChanged, OnObjectSpaceChanged, OnObjectAreaChanged);
  ClearAll(OnItemAdded, OnTryPickItem, OnFinishPickItem);
  ClearAll(OnUnitAdded, OnUnitRemoved, OnUnitActivated, OnUnitRebirth, OnUnitDead, OnUnitDamage, OnUnitLaunchSkill,
           OnUnitGotInstanceItem, OnUnitGotInventoryItem, OnUnitLostInventoryItem, OnUnitUseItem, OnUnitGotBuff,
           OnUnitLoseBuff, OnUnitLaunchAura, OnUnitEnterAura, OnUnitLeaveAura, OnUnitGotMoney, OnUnitPickUnit,
           OnUnitTransport, OnUnitFinishStory, OnUnitEnterAOI, OnUnitLeaveAOI);
  ClearAll(OnPlayerReady, OnPlayerTransportScene, OnQuestAccepted, OnQuestCommitted, OnQuestDropped,
           OnQuestStatusChanged);
}

}  // namespace QuarnCore::Game3D::Host
