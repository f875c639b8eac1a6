#include "client/ui/window_bindings.h"

#include "client/ui/pavo_root.h"
#include "client/ui/pavo_ui.h"
#include "client/ui/relays/event_trigger_listener.h"
#include "engine/scene/transform.h"
#include "lua/binder.h"

namespace QuarnCore::Client {
namespace {

void BindPavoUI(Lua::Binder& binder) {
  using Instances = PavoUI::InstanceStack;
  binder.Class<Instances>("Ui.Stack")
      .Method("Push", &Instances::Push)
      .Method("Pop", &Instances::Pop)
      .Method("Peek", [](Instances& stack) { return stack.Peek(); })
      .Method("Clear", &Instances::Clear)
      .Property("Count", &Instances::Count);
  binder.Class<PavoUI>("PavoUI")
      .Constructor<PavoUIType>()
      .Property("pavoPackage", &PavoUI::pavoPackage)
      .Property("pavoUIName", &PavoUI::pavoUIName)
      .Property("pavoUIState", &PavoUI::pavoUIState)
      .Field("pavoURL", &PavoUI::pavoURL)
      .Field("pavoUIType", &PavoUI::pavoUIType)
      .Field("pavoUIMode", &PavoUI::pavoUIMode)
      .Field("inst", &PavoUI::inst)
      .Field("Window", &PavoUI::Window)
      .Field("AutoCloseParent", &PavoUI::AutoCloseParent)
      .Property("needPool", &PavoUI::needPool, &PavoUI::SetNeedPool)
      .Property("pool", &PavoUI::pool)
      .Property("stack", &PavoUI::stack)
      .Property("RootParent", &PavoUI::RootParent)
      .Method("SetRootParent", &PavoUI::SetRootParent)
      .Method("HasGInStack", &PavoUI::HasGInStack)
      .Method("InitUI", &PavoUI::InitUI)
      .Method("OnInit", &PavoUI::OnInit)
      .Method("OnEnter", &PavoUI::OnEnter)
      .Method("OnExit", &PavoUI::OnExit)
      .Method("OnExitAll", &PavoUI::OnExitAll)
      .Method("OnDestroy", &PavoUI::OnDestroy)
      .Method("ReloadResource", &PavoUI::ReloadResource)
      .Method("RemoveResource", &PavoUI::RemoveResource)
      .Method("RemovePackage", &PavoUI::RemovePackage)
      .Static("CallMethod", &PavoUI::CallMethod);
}

void BindEventTriggerListener(Lua::Binder& binder) {
  using Listener = EventTriggerListener;
  binder.Class<Listener>("EventTriggerListener")
      .Static("Get", &Listener::Get)
      .Field("onEventClick", &Listener::onEventClick)
      .Field("onDown", &Listener::onDown)
      .Field("onUp", &Listener::onUp)
      .Field("onBeginDrag", &Listener::onBeginDrag)
      .Field("onDrag", &Listener::onDrag)
      .Field("onEndDrag", &Listener::onEndDrag)
      .Field("onUpdate", &Listener::onUpdate)
      .Method("SetClickEvent", &Listener::SetClickEvent)
      .Method("SetDownEvent", &Listener::SetDownEvent)
      .Method("SetUpEvent", &Listener::SetUpEvent)
      .Method("SetBeginDragEvent", &Listener::SetBeginDragEvent)
      .Method("SetDragEvent", &Listener::SetDragEvent)
      .Method("SetEndDragEvent", &Listener::SetEndDragEvent)
      .Method("SetUpdateEvent", &Listener::SetUpdateEvent);
}

}  // namespace

void BindWindows(Lua::Binder& binder) {
  binder.Enum<PavoUIType>();
  binder.Enum<PavoUIMode>();
  binder.Enum<PavoUIState>();
  binder.Class<PavoRoot>("PavoRoot")
      .StaticProperty("Instance", &PavoRoot::Instance)
      .StaticField("ScaleFator", &PavoRoot::ScaleFator)
      .Field("LowestRoot", &PavoRoot::LowestRoot)
      .Field("LowRoot", &PavoRoot::LowRoot)
      .Field("HudRoot", &PavoRoot::HudRoot)
      .Field("NormalRoot", &PavoRoot::NormalRoot)
      .Field("PopRoot", &PavoRoot::PopRoot)
      .Method("SetRoot", &PavoRoot::SetRoot);
  BindPavoUI(binder);
  BindEventTriggerListener(binder);
}

}  // namespace QuarnCore::Client
