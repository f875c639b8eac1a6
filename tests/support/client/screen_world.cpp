/*
 * Starts the script services, then the Lua manager, and last defines the note functions, which
 * need its machine.
 */
#include "support/client/screen_world.h"

#include "client/scripting/lua_mgr.h"
#include "client/scripting/script_services.h"

namespace Support {

ScreenWorld::ScreenWorld() {
  QuarnCore::Client::StartScriptServices();
  QuarnCore::Client::LuaMgr::Instance().Init();
  DefineNotes();
}

}  // namespace Support
