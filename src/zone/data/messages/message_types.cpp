/*
 * Gathers the type descriptions of the zone's messages, shapes and states, of the editor's
 * messages and of the room protocol into the list of one Module. A small template turns a row of
 * type names into addresses of their descriptions and appends them, and the public function calls
 * it once for each group. Nothing is created, encoded or sent here, and the only thing that
 * changes is the module passed in. The long run of includes is needed because a type must be
 * declared before it can be named in a row.
 */
#include "zone/data/messages/message_types.h"

#include "zone/data/editor/editor_to_scene.h"
#include "zone/data/editor/scene_request.h"
#include "zone/data/editor/scene_to_editor.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/chat.h"
#include "zone/data/messages/events/buff_events.h"
#include "zone/data/messages/events/client_events.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/item_events.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/messages/events/skill_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/events/unit_field_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/data/messages/message.h"
#include "zone/data/messages/packs.h"
#include "zone/data/messages/sync/client_struct.h"
#include "zone/data/messages/sync/forced_sync.h"
#include "zone/data/messages/sync/position_sync.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/data/messages/system_messages.h"
#include "zone/data/room/room_message.h"
#include "zone/data/room/room_notices.h"
#include "zone/data/room/room_results.h"
#include "zone/data/room/room_setup.h"
#include "zone/data/shapes/zone_shapes.h"
#include "zone/data/state/attack_kinds.h"
#include "zone/data/state/skill_active_state.h"
#include "zone/data/state/unit_action_status.h"
#include "zone/data/state/variables.h"

namespace QuarnCore::GameData::Zone {

namespace {

// The types cannot be deduced from the argument, so the caller spells them out between the angle
// brackets. The pack expands in the order written: ListTypes<Ping, Pong>(module) appends the
// address of TypeOf<Ping> and then that of TypeOf<Pong>. A misspelt name, or one whose header is
// not included, stops the build here instead of leaving a gap in the list at run time. The unnamed
// namespace keeps the helper local to this source file.
template <class... T>
void ListTypes(Module& module) {
  // Inserting at the end leaves whatever the module already held in place and keeps the rows in
  // the order of the calls. With an empty module the five types of the state row take positions 0
  // to 4, and the seven shapes after them take 5 to 11. Nothing here looks for duplicates, so a
  // type named in two rows, or a second call with the same module, would put the same address in
  // the list again. The list holds addresses only; the descriptions stay where they are.
  module.Types.insert(module.Types.end(), {&TypeOf<T>...});
}

}  // namespace

// The rows follow the directories of the headers, so a new message goes into the row of its
// directory and its header among the includes. Nested types need their own entry, and they stand
// just before their owner, as TalkInfo does before BubbleTalkEvent. Several namespaces are opened
// at once, so a name found in two of them must keep its qualifier. Types without a description
// have no place here: UnitSyncPos is coded by hand inside SyncPosEvent, and interfaces such as
// BattleMessage and ActorMessage only sort messages by kind.
void AddMessageTypes(Module& module) {
  using namespace Data;
  using namespace Game3D::ZoneServer;
  using namespace ZoneEditor;
  // state/
  ListTypes<UnitActionStatus, Data::AttackShape, AttackReason, SkillActiveState, QuestState>(module);
  // shapes/
  ListTypes<IZoneShape, ShapePoint, ShapeRect, ShapeRound, ShapeEllipse, ShapeLine, ShapeStripWidth>(module);
  // messages/
  ListTypes<ChatMessageType, ChatAction, ChatEvent, BubbleTalkEvent::TalkInfo, BubbleTalkEvent, Action, Event,
            ObjectAction, ObjectEvent, ActorRequest, ActorResponse, Zone::ZoneEvent, ClientEvent, PlayerEvent,
            PackAction, PackEvent, Ping, Pong, TestMessageBox, ServerStatusB2C, ServerExceptionB2C>(module);
  // messages/sync/
  ListTypes<ClientStruct::UnitAuraStatus, ClientStruct::UnitBuffStatus, ClientStruct::UnitSkillStatus,
            ClientStruct::UnitItemStatus, ClientStruct::ZoneEnvironmentVar, UnitForceSyncPosEvent,
            ObjectForceSyncPosEvent, ObjectForceSyncFaceEvent, UnitForceSyncStateEvent, UnitSyncModifer, SyncPosEvent,
            IUnitVisibleData, SyncObjectInfo, SyncUnitInfo, SyncItemInfo, SyncSpellInfo, SyncObjectsEvent>(module);
  // messages/actions/
  ListTypes<SyncMode, UnitSetSyncModeAction, UnitAttackToAction, UnitFaceToAction, UnitJumpAction, UnitStopMoveAction,
            UnitAxisAction, UnitAxis3DAction, UnitUpdatePosAction, UnitFollowTargetAction, UnitClientCustomMoveAction,
            UnitLaunchSkillRequest, UnitLaunchSkillResponse, UnitStatisticData, UnitGetStatisticRequest,
            UnitGetStatisticResponse, UnitGuardAction, UnitFocuseTargetAction, UnitPickObjectAction,
            UnitStopPickObjectAction, UnitUseItemAction, UnitCancelBuffAction, UnitSetSubStateAction, UnitReadyAction,
            ComponentFieldChangeAction>(module);
  // messages/events/
  ListTypes<UnitLaunchBuffEvent, UnitStopBuffEvent, UnitSyncBuffEvent, UnitLaunchAuraEvent, UnitStopAuraEvent,
            LookAtEvent, ChangeTimeScaleEvent, GamePauseEvent, GameResumeEvent, CameraMoveToEvent, CameraFocusUnitEvent,
            CameraZoomToEvent, CameraRotateToEvent, CameraHoldEvent, CameraResetEvent, ClientEventQueue, UnitHitEvent,
            UnitDamageEvent, UnitDeadEvent, UnitRebirthEvent, UnitStartPickObjectEvent, UnitStopPickObjectEvent,
            UnitGotZoneItemEvent, UnitSyncInventoryItemEvent, UnitUseItemEvent, AddUnitEvent, AddItemEvent,
            AddSpellEvent, AddEffectEvent, RemoveObjectEvent, PlayerGuardEvent, PlayerCDEvent, PlayerSkillChangedEvent,
            PlayerSkillAddedEvent, PlayerSkillRemovedEvent, PlayerSkillStopEvent, PlayerSkillActiveChangedEvent::State,
            PlayerSkillActiveChangedEvent, PlayerSkillTimeChangedEvent, PlayerFocuseTargetEvent,
            PlayerScriptCommandEvent, PlayerSyncEnvironmentVarEvent, ClientEnterScene, LockActorEvent, SyncFlagsEvent,
            PlayerLeaveScene, ConnectToProxy, DisconnectFromProxy, UnitChantSkillEvent, UnitLaunchSkillEvent,
            UnitSkillActionChangeEvent, SpellLockTargetEvent, UnitEffectEvent, UnitDoActionEvent, UnitSyncMultiTimeLine,
            UnitJumpEvent, UnitVisibleChangedEvent, PauseStateChangeEvent, UnitFieldChangedEvent,
            ComponentFieldChangeEvent, DoScriptEvent, ScriptCommandEvent, GameOverEvent, DecorationChangedEvent,
            SyncEnvironmentVarEvent, ChangeBGMEvent, FlagTagChangedEvent>(module);
  // editor/
  ListTypes<EditorToScene::MsgInitPlugin, EditorToScene::MsgSetScene, EditorToScene::MsgPutUnit,
            EditorToScene::MsgPutItem, EditorToScene::MsgPutPoint, EditorToScene::MsgPutRegion,
            EditorToScene::MsgPutDecoration, EditorToScene::MsgPutArea, EditorToScene::MsgRemoveObject,
            EditorToScene::MsgRenameObject, EditorToScene::MsgSelectObject, EditorToScene::MsgShowTerrain,
            EditorToScene::MsgLocateCamera, EditorToScene::MsgSetTerrainBrush::BrushType,
            EditorToScene::MsgSetTerrainBrush, EditorToScene::MsgSetEditorMode, EditorToScene::MsgEditorExit,
            EditorToScene::MsgEditorSave, EditorToScene::MsgSceneResArgsChanged, EditorToScene::MsgAdjustAllObjectsPos,
            SceneRequest::ReqAddObject, SceneRequest::RspAddObject, SceneRequest::ReqUpdateObject,
            SceneRequest::RspUpdateObject, SceneToEditor::RspEditorState, SceneToEditor::RspTerrainBrushChanged,
            SceneToEditor::RspOnObjectSelected, SceneToEditor::RspObjectPositionChanged,
            SceneToEditor::RspObjectSizeChanged, SceneToEditor::RspObjectDirectionChanged,
            SceneToEditor::RspPointLinkChanged, SceneToEditor::RspZoneFlagChanged,
            SceneToEditor::RspZoneFlagBathChanged, SceneToEditor::RspCameraChanged,
            SceneToEditor::RspZoneHeightMapDataChanged, SceneToEditor::RspVoxelFileChanged,
            SceneToEditor::RspObjectFieldChanged>(module);
  // room/
  ListTypes<NumberedMessage, PlayerEnterRoomNotifyB2R, PlayerLeaveBattleNotifyB2R, KickPlayerR2B, ServerInfoNotifyB2R,
            RoomInfoNotifyB2R, DestroyRoomNotifyB2R, RoomEventNotifyB2R, RoomEventNotifyR2B, RoomDesc, QueryAllRoomDesc,
            AllRoomDesc, EchoTextCommand, RoomFinishInfoB2R::PlayerResult, RoomFinishInfoB2R, UnitKillMonsterB2R,
            UnitGotItemB2R, UnitGotMoneyB2R, UnitUseItemB2R, ClientCostRequestB2R, ClientCostResponseR2B,
            CloseRoomNotifyR2B, SendMessageR2B, SendMessageB2R, SendEventB2R, CreateRoomInfoR2B, CreateUnitInfoR2B,
            RoomInfo, CreateRoomRequestR2B, CreateRoomResponseB2R, PlayerWillConnectRequestR2B,
            PlayerWillConnectResponseB2R, EnterRoomRequestC2B, EnterRoomResponseB2C, LeaveRoomRequestC2B,
            KickedByServerNotifyB2C>(module);
}

}  // namespace QuarnCore::GameData::Zone
