#pragma once

#include <vector>

#include "lua/machine.h"

// What the client's scripts see. Each room of the client binds its own classes; those of the engine, the resources and
// the widgets are bound here.
namespace QuarnCore::Client {

// All functions below, in their order, with the game events before the widgets.
std::vector<Lua::BindClasses> ScriptClasses();

// The engine stands below "QuarnCore.Engine", under the names of its headers. Where a class of component or asset is
// wanted, scripts pass its table or its name.

// Vectors, rotations, colours and rectangles.
void BindEngineValues(Lua::Binder& binder);
// Scene objects, their components, and assets.
void BindScene(Lua::Binder& binder);
// Time, preferences, the screen, the device and the application.
void BindApplication(Lua::Binder& binder);

// The engine's chores and the two fronts of its log.
void BindAdapter(Lua::Binder& binder);
// The asset manager with its masks, and the hot update.
void BindResources(Lua::Binder& binder);
void BindEventBus(Lua::Binder& binder);
void BindTimeManager(Lua::Binder& binder);
// The build, the data paths and the language managers.
void BindConfiguration(Lua::Binder& binder);
// The streams of message bodies, with the streams' operations as their own, and the message that carries their bytes.
void BindLuaStreams(Lua::Binder& binder);
// The socket manager, the reconnect, addresses, and the text download. Scripts read and write every message and record
// by the fields of its description, and make one with `QuarnCore.IO.ISerializable.Create(fullName)`.
void BindNetwork(Lua::Binder& binder);
// The login road, and the records of account, servers and role.
void BindAccount(Lua::Binder& binder);
// "GameFramework.Lua2Kwend", and the components that forward their notifications to scripts.
void BindFacade(Lua::Binder& binder);

// The toolkit for scripts, in the global table `Ui`. Places and sizes are plain numbers and colours are texts, as in
// descriptors:
//
//   local ok = page:Find("bar/ok")
//   ok.Title = "Fight"   ok:MoveTo(40, 80)   ok:Find("title").Color = "#ffcc00"
//   ok:OnClick("+", function(hit) ... end)
//
// Renderers and canvas elements go by their descriptions.
void BindWidgets(Lua::Binder& binder);
// The window record, its layers and the pointer relay. The page manager is reached through the shell's facade.
void BindWindows(Lua::Binder& binder);
void BindSound(Lua::Binder& binder);
// The SDK wrappers that scripts call themselves.
void BindSdks(Lua::Binder& binder);
void BindRedDots(Lua::Binder& binder);
void BindBattles(Lua::Binder& binder);
// Scenes, maps and paths.
void BindScenes(Lua::Binder& binder);
// The runner game.
void BindRunner(Lua::Binder& binder);
// The reports and the debug switch.
void BindDeveloperTools(Lua::Binder& binder);

}  // namespace QuarnCore::Client
