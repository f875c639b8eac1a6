/*
 * Registers the developer tools with the script binder. The reports and profiler switches are
 * bound as static members, while the debug GUI also has instance methods, a property and a field.
 * The quoted names are what scripts use: a C++ member can be renamed freely, but changing a string
 * breaks the scripts that rely on it.
 */
#include "client/bindings/script_classes.h"
#include "client/developer/hollen_debug_gui.h"
#include "client/developer/memory_util.h"
#include "client/developer/sys_info_util.h"
#include "lua/binder.h"

namespace QuarnCore::Client {

void BindDeveloperTools(Lua::Binder& binder) {
  using namespace DebugTool;
  binder.Class<MemoryUtil>("DebugTool.MemoryUtil").Static("GetMemoryString", &MemoryUtil::GetMemoryString);
  binder.Class<ProfilerUtil>("DebugTool.ProfilerUtil")
      .Static("AllGC", &ProfilerUtil::AllGC)
      .Static("HollenGC", &ProfilerUtil::HollenGC)
      .Static("LuaGC", &ProfilerUtil::LuaGC)
      .StaticProperty("DynamicBatching", &ProfilerUtil::DynamicBatching, &ProfilerUtil::SetDynamicBatching);
  binder.Class<SysInfoUtil>("DebugTool.SysInfoUtil").Static("GetDesc", &SysInfoUtil::GetDesc);
  binder.Enum<ESysInfo>();
  binder.Enum<ViewType>();

  // A script's function is its own identity, so that it can be taken off again.
  using ViewChangeEventHandler = Lua::Callback<void(ViewType)>;
  // The script name `OnPointerClick` leads to the C++ method `OnPointer`. `ShowDebugInfo` is bound
  // with a single function, without a separate setter as `DynamicBatching` has.
  binder.Described<HollenDebugGUI>()
      .StaticField("DEBUG_MODE", &HollenDebugGUI::DEBUG_MODE)
      .Static("SetDebug", &HollenDebugGUI::SetDebug)
      .Static("IsOpen", &HollenDebugGUI::IsOpen)
      .Static("InitDebuger", &HollenDebugGUI::InitDebuger)
      .Static("CloseDebuger", &HollenDebugGUI::CloseDebuger)
      .Static("GetInstance", &HollenDebugGUI::GetInstance)
      .Method("AddViewChangeListener",
              [](HollenDebugGUI& self, const Ref<Lua::Function>& listener) {
                // A null function is ignored, so the event never holds a handler with nothing to
                // call.
                if (listener) self.ViewChangeEvent.Subscribe(ViewChangeEventHandler(listener));
              })
      .Method("RemoveViewChangeListener",
              [](HollenDebugGUI& self, const Ref<Lua::Function>& listener) {
                // The handler is built afresh and matched by its function. A script must therefore
                // pass the very function it added; a new closure with the same body removes
                // nothing.
                if (listener) self.ViewChangeEvent.Unsubscribe(ViewChangeEventHandler(listener));
              })
      .Method("Init", &HollenDebugGUI::Init)
      .Method("Log", &HollenDebugGUI::Log)
      .Method("ErrorLog", &HollenDebugGUI::ErrorLog)
      .Method("OnPointerClick", &HollenDebugGUI::OnPointer)
      .Property("ShowDebugInfo", &HollenDebugGUI::ShowDebugInfo)
      .Field("mVQSkin", &HollenDebugGUI::mVQSkin);
}

}  // namespace QuarnCore::Client
