/*
 * Drops the handlers of a zone's events in one call, for the class that derives from ZoneEvents.
 */
#include "zone/host/zone/zone_events.h"

namespace QuarnCore::Game3D::Host {

void ZoneEvents::ClearZoneEvents() {
  // The list is kept by hand: an event added to ZoneEvents has to be named here as well, or it is
  // not handed to ClearAllOf with the rest. OnTryPickItem is a VetoEvent and is listed among the
  // plain ones.
  ClearAllOf(*this, OnEnvironmentVarChangeHandler, OnUpdate, OnInit, OnPostEvent, OnGameOver, OnHandleObjectAction,
             OnHandleAction, OnSendMessageToGS, OnRecvMessageFromGS, OnSendEventB2R, OnObjectAdded, OnObjectRemoved,
             OnObjectPosChanged, OnObjectSpaceChanged, OnObjectAreaChanged, OnItemAdded, OnTryPickItem,
             OnFinishPickItem, OnUnitAdded, OnUnitRemoved, OnUnitActivated, OnUnitRebirth, OnUnitDead, OnUnitDamage,
             OnUnitLaunchSkill, OnUnitGotInstanceItem, OnUnitGotInventoryItem, OnUnitLostInventoryItem, OnUnitUseItem,
             OnUnitGotBuff, OnUnitLoseBuff, OnUnitLaunchAura, OnUnitEnterAura, OnUnitLeaveAura, OnUnitGotMoney,
             OnUnitPickUnit, OnUnitTransport, OnUnitFinishStory, OnUnitEnterAOI, OnUnitLeaveAOI, OnPlayerReady,
             OnPlayerTransportScene, OnQuestAccepted, OnQuestCommitted, OnQuestDropped, OnQuestStatusChanged);
}

}  // namespace QuarnCore::Game3D::Host
