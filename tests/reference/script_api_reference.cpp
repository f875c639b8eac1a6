/*
 * Builds the listing of what Lua scripts can call, by starting the client's script services in a
 * test world and asking the running machine. The world has to stand before OtherGlobals and
 * BoundClasses look into its machine, and lives until the text is complete.
 */
#include "client/scripting/lua_mgr.h"
#include "client/scripting/script_services.h"
#include "reference/references.h"
#include "reference/script_listings.h"
#include "support/client/scripted_world.h"

namespace Reference {
namespace {

constexpr const char* kOpening = R"(# What Lua scripts can call

- `object:Method(...)`, `object.Property`; what is marked `static` belongs to the class: `Class.Name`.
- `Class(...)` makes an object. `object:OnClick("+", f)` subscribes a function to an event, "-" unsubscribes it.
- Behind a colon stands what comes back, or the type of a property. `?` marks a number or a text that may be nil;
  objects, lists, tables and functions may be nil wherever the operation can do without them.
- `List`, `Array` and `Map` are shared with the compiled side and count from 0; where one is taken, a table does as well.
- An `integer` behind which an enumeration stands takes that enumeration's numbers.
- Objects of a class that has no entry are only handed on.
- `QuarnCore.IO.ISerializable.Create("Full.Name")` makes a message or a record, here or in `zone-data.md`, whose fields
  are then read and set by name. Behind its name stands its number, and behind each field the type in which it travels:
  [Your own game](../your-own-game.md#accounts-and-the-game-server) tells how.
)";

// As the client's own start leaves it.
struct StartedScripts : Support::ScriptedWorld {
  // The base has built its world by the time this body runs. The services are then started ahead
  // of Init.
  StartedScripts() {
    QuarnCore::Client::StartScriptServices();
    QuarnCore::Client::LuaMgr::Instance().Init();
  }
};

}  // namespace

std::string ScriptApiReference() {
  StartedScripts world;
  // C++ leaves open which of these calls runs first, so none may count on another. The sum fixes
  // just the order of the texts.
  return kOpening + OtherGlobals(world.Scripts()) + Containers() + BoundClasses(world.Scripts()) + EventScripts() +
         Messages();
}

}  // namespace Reference
