#pragma once

#include "zone/data/messages/sync/sync_info.h"

// What sets a client up when it enters a zone.

namespace QuarnCore::GameData {

struct IUnitProperties;

}  // namespace QuarnCore::GameData

namespace QuarnCore::GameData::Zone {

struct PlayerSkillChangedEvent;

struct ClientEnterScene : ZoneEvent {
  Text zoneUUID;
  int32_t sceneID = 0;
  int32_t spaceDiv = 0;
  float gravity = 0;
  Text resVersion;
  float stepHeight = 0;

  ClientEnterScene() = default;
  ClientEnterScene(Text zoneUUID, int32_t sceneID, int32_t spaceDiv, float gravity, float stepHeight, Text resVer)
      : zoneUUID(std::move(zoneUUID)),
        sceneID(sceneID),
        spaceDiv(spaceDiv),
        gravity(gravity),
        resVersion(std::move(resVer)),
        stepHeight(stepHeight) {}
  QUARN_STREAMED(ClientEnterScene);
};

// Which unit is the client's actor, and in what state.
struct LockActorEvent : ZoneEvent {
  Ref<SyncUnitInfo> UnitData;
  Ref<IUnitProperties> GameServerProp;
  int32_t ServerUpdateInterval = 0;    // the simulation's step in milliseconds
  float ClientSyncObjectRange = 0;     // objects within it are kept in sync
  float ClientSyncObjectOutRange = 0;  // objects beyond it are dropped
  Ref<PlayerSkillChangedEvent> Skills;
  Ref<Array<ClientStruct::UnitSkillStatus>> CurrentSkillStatus;
  Ref<Array<ClientStruct::UnitItemStatus>> CurrentItemStatus;
  Ref<Array<Ref<ClientStruct::ZoneEnvironmentVar>>> CurrentZoneVars;
  Ref<Array<Ref<ClientStruct::ZoneEnvironmentVar>>> CurrentPlayerVars;

  QUARN_STREAMED(LockActorEvent);
};

// How the scene's flags differ from those of its file.
struct SyncFlagsEvent : ZoneEvent {
  Ref<ArrayList<Text>> ClosedDecorations = New<ArrayList<Text>>();
  Ref<HashMap<std::string, Text>> ChangedTags = New<HashMap<std::string, Text>>();

  QUARN_STREAMED(SyncFlagsEvent);
};

struct PlayerLeaveScene : PlayerEvent {
  using PlayerEvent::PlayerEvent;
  QUARN_STREAMED(PlayerLeaveScene);
};

struct ConnectToProxy : ZoneEvent {
  Text ConnectString;

  ConnectToProxy() = default;
  explicit ConnectToProxy(Text connectString) : ConnectString(std::move(connectString)) {}
  QUARN_STREAMED(ConnectToProxy);
};

struct DisconnectFromProxy : ZoneEvent {
  QUARN_STREAMED(DisconnectFromProxy);
};

}  // namespace QuarnCore::GameData::Zone
