/*
 * Completes a test's files to a game that can start, installs it and loads the client's first
 * scene. The note functions are defined after loading, since they run on the client's Lua machine.
 */
#include "support/client/shell_world.h"

#include "client/startup/first_scene.h"

namespace Support {

FileTree ShellWorld::WithLeastGame(FileTree sources) {
  // Inserting leaves existing keys alone, so a test's own file wins over the one here.
  sources.insert({
      {"lua/HotUpdate/HotUpdateCtrl.lua", "GameFramework.Lua2Kwend.StartGameContinue()"},
      {"lua/Startup/StartupCtrl.lua", ""},
      {"lua/data/lang/zh_CN/lang_hotupdate.properties", ""},
      {"lua/data/lang/zh_CN/lang.properties", ""},
      {"lang/zh_CN.xml", "<strings/>"},
      {"font/zh_CN.ttf", "read only when a picture is drawn"},
      {"lua/event_script/Main.lua", ""},
      {"lua/event_script/ClientConfig.lua", "return {}"},
  });
  // "_public_icon" becomes pavui/_public_icon/_public_icon_fui.bytes, holding an empty package of
  // that name.
  for (const std::string name : {"_public_icon", "_public_component", "_public_ui_sprite"}) {
    sources.insert({"pavui/" + name + "/" + name + "_fui.bytes", "<package name='" + name + "'/>"});
  }
  return sources;
}

void ShellWorld::Load(const FileTree& sources) {
  Install(WithLeastGame(sources));
  QuarnCore::Client::LoadFirstScene();
  DefineNotes();
}

void ShellWorld::Launch(const FileTree& sources) {
  Load(sources);
  Step(2);
}

}  // namespace Support
