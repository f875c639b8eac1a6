/*
 * Registers the window classes with the script binder. The strings are the names that scripts use,
 * so changing one changes what scripts must write. BindWindows is the way in: it registers the
 * enums and PavoRoot, then calls the helpers for PavoUI with its stack and for
 * EventTriggerListener. The stack gets two adapters, InstanceAt for reads by position and PairsOf
 * for loops, and both number the instances from 0 at the top.
 */
#include "client/bindings/script_classes.h"
#include "client/ui/pavo_root.h"
#include "client/ui/pavo_ui.h"
#include "client/ui/relays/event_trigger_listener.h"
#include "engine/scene/transform.h"
#include "lua/binder.h"
#include "lua/fields_by_name.h"

namespace QuarnCore::Client {
namespace {

using Instances = PavoUI::InstanceStack;

// Scripts read the stack like a list, from its top down.
Ref<PavoUI::Group> InstanceAt(Instances& stack, const Any& place) {
  int64_t index = 0;
  if (!place.TryGet(index)) return nullptr;  // a name that the class doesn't have
  // With three instances, 0 to 2 are valid. A 3 or -1 fails instead of giving null, so a script
  // that counts must stop at Count - 1.
  if (index < 0 || index >= stack.Count()) ContainerErrors::IndexOutOfRange();
  return *std::next(stack.begin(), index);
}

// The walk stands changes of the stack.
Any PairsOf(Instances& stack) {
  struct Walk {
    std::vector<Ref<PavoUI::Group>> instances;
    size_t next = 0;
  };
  // Copies the Refs, so an instance popped during the loop still comes and one pushed during it
  // doesn't. Each call makes a walk of its own, which the closure keeps alive, so nested loops
  // over one stack don't disturb each other.
  const auto walk = New<Walk>(Walk{{stack.begin(), stack.end()}});
  return Any(New<Lua::HostFunction>([walk](Lua::Arguments& arguments) {
    // Returning no value leaves the first loop variable nil, which ends a Lua for loop.
    if (walk->next == walk->instances.size()) return;
    arguments.Return(walk->next);
    // The position goes out before this step advances it: two instances come as 0 and 1, then the
    // loop ends.
    arguments.Return(walk->instances[walk->next++]);
  }));
}

void BindPavoUI(Lua::Binder& binder) {
  binder.Class<Instances>("Ui.Stack")
      .Method("Push", &Instances::Push)
      .Method("Pop", &Instances::Pop)
      .Method("Peek", [](Instances& stack) { return stack.Peek(); })
      .Method("Clear", &Instances::Clear)
      .Property("Count", &Instances::Count)
      .Property(Lua::kOtherMembers, &InstanceAt)
      .Method("__len", &Instances::Count)
      .Method("__pairs", &PairsOf);
  // Only needPool is bound with a setter; the other properties here have a getter alone.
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

// Binds each event both as a field and through its Set method. No constructor is bound; Get is the
// static way to a listener.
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
