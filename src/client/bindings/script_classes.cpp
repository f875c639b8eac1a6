/*
 * Gives the list of functions that bind the client's classes for scripts. Nothing is bound here:
 * the caller gets pointers, and a class is bound once its function is run with a binder.
 */
#include "client/bindings/script_classes.h"

#include "gameevent/lua/bindings.h"

namespace QuarnCore::Client {

std::vector<Lua::BindClasses> ScriptClasses() {
  // A function declared in the header gets into this list only by an entry here. The empty
  // comments at the line ends keep the formatter from joining the entries.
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
