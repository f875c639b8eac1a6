#include "client/bindings/script_classes.h"

#include "client/bindings/widget_bindings.h"
#include "client/red_dots/red_dot_bindings.h"
#include "client/sdk/sdk_bindings.h"
#include "client/sound/sound_bindings.h"
#include "client/tools/developer/developer_bindings.h"
#include "client/ui/window_bindings.h"

namespace QuarnCore::Client {

std::vector<Lua::BindClasses> ScriptClasses() {
  return {
      &BindWidgets,  //
      &BindWindows,  //
      &BindSound,    //
      &BindSdks,     //
      &BindRedDots,  //
      &BindDeveloperTools,
  };
}

}  // namespace QuarnCore::Client
