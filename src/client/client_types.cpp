#include "client/client_types.h"

#include "client/adapter/helper_components.h"
#include "client/adapter/hollen_exe_launcher.h"
#include "client/adapter/platforms/hollen_platform_android.h"
#include "client/adapter/platforms/hollen_platform_win32.h"
#include "client/battle/battle_mgr.h"
#include "client/battle/guaji_scene.h"
#include "client/battle/hud/battle_number.h"
#include "client/battle/hud/battle_number_mgr.h"
#include "client/battle/hud/head_bar_ui.h"
#include "client/battle/sample_battle.h"
#include "client/battle/view/effects/effect_loader.h"
#include "client/battle/view/effects/gizmos_cylinder.h"
#include "client/battle/view/object_root.h"
#include "client/config/game_path.h"
#include "client/developer/console_log_output.h"
#include "client/developer/fps_logic.h"
#include "client/developer/fps_quelt.h"
#include "client/developer/free_camera.h"
#include "client/developer/hollen_debug_gui.h"
#include "client/event_script/client_events.h"
#include "client/events/gm_command.h"
#include "client/mini_game/charactor_move.h"
#include "client/mini_game/monster_trigger_event.h"
#include "client/mini_game/obstruct.h"
#include "client/mini_game/soldier_ctrl.h"
#include "client/network/http/http_request.h"
#include "client/network/http/text_download.h"
#include "client/scenes/maps/map_cameras.h"
#include "client/scenes/maps/map_mgr.h"
#include "client/scenes/maps/time_peak_item.h"
#include "client/scenes/new_battle_mgr.h"
#include "client/scripting/lua_bridge.h"
#include "client/sdk/device/android_interfaces.h"
#include "client/sdk/device/android_plugin.h"
#include "client/sdk/device/pc_platform.h"
#include "client/sdk/device/platform_mgr.h"
#include "client/sdk/publisher/hollen_extension.h"
#include "client/sdk/sdk_helper.h"
#include "client/sound/sound_manager.h"
#include "client/startup/sample_scene_launcher.h"
#include "client/startup/tabrine_main.h"
#include "client/ui/relays/bus_relays.h"
#include "client/ui/relays/event_trigger_listener.h"
#include "client/ui/relays/screen_adapters.h"
#include "engine/engine_types.h"
#include "protocol/protocol_types.h"
#include "reflection/type.h"
#include "resources/resource_types.h"
#include "zone/host/runtime/zone_host_types.h"

namespace QuarnCore::Client {

const Module& ClientTypes() {
  using namespace Battles;
  using namespace Runner;
  using namespace Scenes;
  static const Module& module = *new Module{
      "Client",
      {// adapter
       &TypeOf<Hollen3D_Android::HollenPlatformAndroid>, &TypeOf<Hollen3D_Win32::HollenPlatformWin32>,
       &TypeOf<Hollen3D::HollenDelayInvoke>, &TypeOf<Hollen3D::HollenMainThreadDispatcher>,
       &TypeOf<Hollen3D::HollenTotalComponent>, &TypeOf<Hollen3D::HollenExeLauncher>, &TypeOf<ConsoleLogOutput>,
       &TypeOf<FreeCamera>,
       // screens, sound, SDKs
       &TypeOf<EventTriggerListener>, &TypeOf<EventFirer>, &TypeOf<EventFunction>, &TypeOf<CanvasScalerAdapter>,
       &TypeOf<ImageScaleAdapter>, &TypeOf<SoundManager>, &TypeOf<PlatformMgr>, &TypeOf<AndroidPlugin>,
       &TypeOf<PcPlatform>, &TypeOf<AndroidCallbackInterfaces>, &TypeOf<sdkHelper::SdkHelper>,
       &TypeOf<HBSdk::HollenExtension>, &TypeOf<HollenDebugGUI>, &TypeOf<Tools::FPSQuelt>,
       // battles
       &TypeOf<BattleMgr>, &TypeOf<GuaJiScene>, &TypeOf<SampleBattle>, &TypeOf<BattleNumberMgr>, &TypeOf<BattleNumber>,
       &TypeOf<HeadBarUI>, &TypeOf<ObjectRoot>, &TypeOf<SkelderEffect>, &TypeOf<GizmosCylinder>,
       // scenes
       &TypeOf<NewBattleMgr>, &TypeOf<PortmapMgr>, &TypeOf<WorldmapMgr>, &TypeOf<TimePeakMgr>, &TypeOf<PortmapCamera>,
       &TypeOf<WorldmapCamera>, &TypeOf<TimePeakCamera>, &TypeOf<TimePeakItem>,
       // the runner game
       &TypeOf<SoldierCtrl>, &TypeOf<Obstruct>, &TypeOf<MonsterTriggerEvent>, &TypeOf<CharactorMove>,
       // the shell
       &TypeOf<TabrineMain>, &TypeOf<BuildParams>, &TypeOf<BattleData>, &TypeOf<GMCommand>,
       &TypeOf<SampleSceneLauncher>, &TypeOf<HttpRequest>, &TypeOf<FpsLogic>, &TypeOf<LuaBridge::QueltSimple>,
       &TypeOf<LuaBridge::QueltUpdate>, &TypeOf<GamePath::AppConfigMgr>,
       // events of scripts
       &TypeOf<ResetLocationEvent>, &TypeOf<GetActorUUIDEvent>},
      {&Tabrine::Core::ProtocolTypes, &Game3D::Host::ZoneHostTypes, &Engine::EngineTypes, &AssetMgr::ResourceTypes}};
  return module;
}

}  // namespace QuarnCore::Client
