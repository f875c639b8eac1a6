#include "client/bindings/script_classes.h"

#include "client/account/account_bindings.h"
#include "client/battle/battle_classes.h"
#include "client/bindings/adapter_bindings.h"
#include "client/bindings/engine_bindings.h"
#include "client/bindings/resource_bindings.h"
#include "client/bindings/service_bindings.h"
#include "client/bindings/widget_bindings.h"
#include "client/developer/developer_bindings.h"
#include "client/mini_game/runner_classes.h"
#include "client/network/network_bindings.h"
#include "client/red_dots/red_dot_bindings.h"
#include "client/scenes/scene_classes.h"
#include "client/scripting/facade_bindings.h"
#include "client/scripting/lua_streams.h"
#include "client/sdk/sdk_bindings.h"
#include "client/sound/sound_bindings.h"
#include "client/ui/window_bindings.h"
#include "gameevent/lua/bindings.h"

namespace QuarnCore::Client {

std::vector<Lua::BindClasses> ScriptClasses() {
  return {
      &BindEngineValues,                      //
      &BindScene,                             //
      &BindApplication,                       //
      &BindAdapter,                           //
      &BindResources,                         //
      &BindEventBus,                          //
      &BindTimeManager,                       //
      &BindConfiguration,                     //
      &BindLuaStreams,                        //
      &BindNetwork,                           //
      &BindAccount,                           //
      &BindFacade,                            //
      &QuarnCore::GameEvent::BindGameEvents,  //
      &BindWidgets,                           //
      &BindWindows,                           //
      &BindSound,                             //
      &BindSdks,                              //
      &BindRedDots,                           //
      &BindBattles,                           //
      &BindScenes,                            //
      &BindRunner,                            //
      &BindDeveloperTools,
  };
}

}  // namespace QuarnCore::Client
