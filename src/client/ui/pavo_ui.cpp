/*
 * Takes one window through its life: InitUI and OnInit, then OnEnter and OnExit as often as it is
 * shown and hidden, and OnDestroy at the end. OnEnter and OnExit settle state and visibility
 * before they call the Lua view. The view may call back into the window from there, so they work
 * on their own copy of `inst` and check afterwards what has changed. With a pool, several
 * instances can be shown at once through `stack_`.
 */
#include "client/ui/pavo_ui.h"

#include <algorithm>

#include "client/scripting/util.h"
#include "client/ui/pavo_root.h"
#include "core/log/exception_ext.h"
#include "engine/log/engine_log.h"
#include "engine/ui/packages/package.h"
#include "lua/references.h"

namespace QuarnCore::Client {

namespace Ui = Engine::Ui;

QUARN_DESCRIBE(PavoUI) {
  d.Class("PavoUI", Base<Object>);
}

namespace {

// Later arguments overwrite earlier ones. A table entry that is no widget is passed over, while a
// map that has the key replaces the target even with null.
Ref<Ui::Widget> PopupTargetIn(const PavoUI::Arguments& args) {
  const std::string key = "targetGobj";
  Ref<Ui::Widget> target;
  for (const Any& argument : args) {
    if (Ref<Lua::Table> table; argument.TryGet(table) && table) {
      for (const auto& [name, value] : table->Pairs()) {
        if (name == Any(key) && value.Is<Ref<Ui::Widget>>()) value.TryGet(target);
      }
    } else if (Ref<HashMap<std::string, Ref<Ui::Widget>>> map; argument.TryGet(map) && map && map->ContainsKey(key)) {
      target = map->Get(key);
    }
  }
  return target;
}

}  // namespace

void PavoUI::SetNeedPool(bool need) {
  needPool_ = need;
  if (pool_) return;
  pool_ = New<Ui::Pool>();
  // The window owns the pool, so a strong reference here would keep both alive for ever.
  pool_->OnMade = [weak = weak_from_this()](const Ref<Ui::Widget>& made) {
    made->IsWindow = true;
    made->Visible = false;
    if (const auto window = weak.lock()) window->inst = As<Group>(made);
  };
}

void PavoUI::InitUI(std::string package, std::string name) {
  package_ = std::move(package);
  name_ = std::move(name);
  m_pavoLuaTag = package_ + "View";
}

void PavoUI::OnInit(Ref<Group> com) {
  com->Batching = com->IsWindow = true;
  com->Visible = false;
  inst = com;
  pavoURL = com->Url();
  pavoUIMode = PavoUIMode::DoNothing;
  // Pooling is reset before the view's OnInit, so what the view chooses there holds, and the pool
  // exists either way.
  SetNeedPool(false);
  CallView("OnInit", {Ref<PavoUI>(shared_from_this())});
  if (needPool_ && !com->Visible) pool_->Give(com);  // the view may have opened the window
  if (needPool_ && pavoUIType == PavoUIType::POP) {
    cacheObject = New<Group>();
    cacheObject->Name = com->Name + "cacheRoot";
  }
  com->Name = package_;
}

void PavoUI::OnEnter(const Arguments& args) {
  const auto keep = shared_from_this();
  try {
    if (isRemoveResource) ReloadResource();
    const Ref<Group> shown = inst;
    // The view's OnExit can open the window again before its instance has left `stack_`. Without
    // the removal BeginUse would take it for one still in use.
    if (state_ != PavoUIState::OPEN) stack_->Remove(shown);  // it exits just now
    BeginUse();
    if (pavoUIType == PavoUIType::POP && needPool_) shown->Home = cacheObject;
    // Comes before WatchPopup, which does nothing for a window that is not open.
    state_ = PavoUIState::OPEN;
    WatchPopup();
    shown->Visible = true;
    PavoRoot::Instance()->SetRoot(shown, pavoUIType, nullptr, PopupTargetIn(args));
    CallView("OnEnter", args);
    if (!needPool_ || inst == shown) return;
    WatchPopup();  // the view has taken another instance
    // A view that keeps the first instance beside the new one has pushed it; if not, it goes back
    // to the pool.
    if (std::ranges::count(*stack_, shown) == 0) GiveBack(shown);
  } catch (const std::exception& error) {
    Engine::EngineLog::Error("ui enter error =" + ExceptionExt::MessageAndStack(error));
  }
}

void PavoUI::BeginUse() {
  if (Window) Window->LetReplace(inst->UsedSince());
  const bool isInUse = std::ranges::count(*stack_, inst) > 0;  // the view shows another one beside it
  if (!isInUse) inst->BeginUse();
}

void PavoUI::OnExit() {
  if (state_ != PavoUIState::OPEN) return;
  const auto keep = shared_from_this();
  const Ref<Group> left = inst;  // the view may open the window again, with another instance
  rootParent = nullptr;
  // Set before the view is told, so an OnExit called from inside the view's own OnExit returns at
  // once.
  state_ = PavoUIState::HIDE;
  left->Visible = false;
  popupClosed_.erase(left.get());
  CallView("OnExit");
  if (!needPool_) return;
  if (!left->Visible) GiveBack(left);  // else it is shown again
  // A visible instance makes the window count as open again; with several, the one visited last
  // ends up as `inst`.
  for (const Ref<Group>& instance : *stack_) {
    if (!instance->Visible) continue;  // its exit has closed this one
    inst = instance;
    state_ = PavoUIState::OPEN;
  }
}

void PavoUI::ExitEach() {
  if (!needPool_ || !HasGInStack()) return OnExit();
  const std::vector<Ref<Group>> instances(stack_->begin(), stack_->end());  // the view may show more meanwhile
  for (const Ref<Group>& instance : instances) {
    if (std::ranges::count(*stack_, instance) > 0) Exit(instance);
  }
}

void PavoUI::Exit(const Ref<Group>& instance) {
  // The view may close the window while another instance exits.
  if (instance->Visible && std::ranges::count(*stack_, instance) > 0) state_ = PavoUIState::OPEN;
  if (state_ != PavoUIState::OPEN) return;
  inst = instance;
  OnExit();
}

void PavoUI::OnExitAll() {
  rootParent = nullptr;
  state_ = PavoUIState::HIDE;
  if (needPool_) GiveAllBack();
  CallView("OnExitAll");
}

void PavoUI::OnDestroy() {
  const auto keep = shared_from_this();
  if (needPool_) GiveAllBack();
  if (pool_) pool_->Clear();
  stack_->Clear();
  for (const Ref<Group>& held : {inst, Window, cacheObject}) {
    if (held && !held->IsDisposed()) held->Dispose();  // else it stays inside the one that it went with
  }
  CallView("OnDestroy");
  rootParent = nullptr;  // windows may be each other's
}

// The map holds one subscription per instance, so entering again replaces the listener instead of
// adding a second. The listener captures plain pointers, as a strong one would let the instance
// keep itself alive.
void PavoUI::WatchPopup() {
  if (pavoUIType != PavoUIType::POP || state_ != PavoUIState::OPEN) return;
  popupClosed_[inst.get()] =
      inst->OnRemoved.Listen([this, instance = inst.get()] { Exit(StaticCast<Group>(instance->shared_from_this())); });
}

// The listener is dropped before the pool takes the instance, so that leaving the screen here does
// not count as a close from outside.
void PavoUI::GiveBack(const Ref<Group>& instance) {
  instance->Visible = false;
  popupClosed_.erase(instance.get());
  stack_->Remove(instance);
  pool_->Give(instance);
}

// The reference is copied because GiveBack removes the very stack entry that it was read from.
void PavoUI::GiveAllBack() {
  while (HasGInStack()) GiveBack(Ref<Group>(stack_->Peek()));
}

void PavoUI::RemoveResource() {
  isRemoveResource = true;
  if (package_.empty()) return;
  if (const auto resources = Ui::Package::Find(package_ + "_res")) resources->UnloadTextures();
}

void PavoUI::ReloadResource() {
  isRemoveResource = false;
  if (const auto resources = Ui::Package::Find(package_ + "_res")) resources->ReloadTextures();
}

void PavoUI::RemovePackage() {
  if (const auto own = Ui::Package::Find(package_)) own->UnloadTextures();
}

Any PavoUI::CallMethod(const std::string& module, const std::string& func, const Arguments& args) {
  return Util::CallMethod(module, func, args);
}

}  // namespace QuarnCore::Client
