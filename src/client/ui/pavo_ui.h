#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/ui/pavo_types.h"
#include "core/collections/stack.h"
#include "engine/ui/packages/pool.h"
#include "engine/ui/widgets/group.h"

namespace QuarnCore::Client {

// One window: the top component of a UI package, and the Lua table "<package>View" that is told of each step of its
// life by a function of the step's name. The table is looked up at every call; a missing function is skipped, and a
// failing one is logged.
class PavoUI final : public Object, public std::enable_shared_from_this<PavoUI> {
 public:
  using Group = Engine::Ui::Group;
  using Arguments = std::vector<Any>;
  using InstanceStack = Stack<Ref<Group>>;

  explicit PavoUI(PavoUIType type) : pavoUIType(type) {}
  PavoUI(const PavoUI&) = delete;
  PavoUI& operator=(const PavoUI&) = delete;

  PavoUIType pavoUIType;
  // The view chooses it in its OnInit.
  PavoUIMode pavoUIMode = PavoUIMode::DoNothing;
  // The component that is shown, and its URL.
  Ref<Group> inst;
  std::string pavoURL;
  // The view's own; it is disposed with the window.
  Ref<Group> Window;
  // Closing this window as the current page closes its root parent instead.
  bool AutoCloseParent = true;

  const std::string& pavoPackage() const { return package_; }
  const std::string& pavoUIName() const { return name_; }
  PavoUIState pavoUIState() const { return state_; }
  // The window that this one was opened from, until it exits or another page takes over.
  const Ref<PavoUI>& RootParent() const { return rootParent; }
  void SetRootParent(Ref<PavoUI> parent) { rootParent = std::move(parent); }

  // ---- Windows with several instances: the view takes them from the pool and pushes them ----

  bool needPool() const { return needPool_; }
  // The first call makes the pool, whatever the value. An instance that the pool makes becomes `inst`, hidden.
  void SetNeedPool(bool need);
  const Ref<Engine::Ui::Pool>& pool() const { return pool_; }
  const Ref<InstanceStack>& stack() const { return stack_; }
  bool HasGInStack() const { return stack_->Count() > 0; }

  // ---- The steps ----

  void InitUI(std::string package, std::string name);
  void OnInit(Ref<Group> com);
  // A popup is shown beside the widget under "targetGobj" in the last table or map of `args` that has one, and exits
  // when it is closed from outside. An error is logged. What is subscribed to the window's widgets from now on takes
  // the place of what was since the last call.
  void OnEnter(const Arguments& args = {});
  // Nothing happens for one that is not open. While `stack` has further instances, the next of them becomes `inst`, and
  // the window is open again.
  void OnExit();
  // OnExit for each instance.
  void ExitEach();
  // Another page takes over: it counts as hidden, and the view has to hide it. The instances of `stack` go.
  void OnExitAll();
  void OnDestroy();

  // The textures of the package "<package>_res": dropped, and loaded again at the next OnEnter at the latest.
  void RemoveResource();
  void ReloadResource();
  // Drops the textures of its own package.
  void RemovePackage();

  // The function's result; none when it is missing or fails.
  static Any CallMethod(const std::string& module, const std::string& func, const Arguments& args = {});

  QUARN_DESCRIBED(PavoUI);

 private:
  void CallView(const char* func, const Arguments& args = {}) { CallMethod(m_pavoLuaTag, func, args); }
  void BeginUse();
  // A popup's instance exits when it is taken off the screen.
  void WatchPopup();
  void Exit(const Ref<Group>& instance);
  void GiveBack(const Ref<Group>& instance);
  void GiveAllBack();

  std::string package_;
  std::string name_;
  std::string m_pavoLuaTag;
  PavoUIState state_ = PavoUIState::NONE;
  Ref<PavoUI> rootParent;
  bool needPool_ = false;
  Ref<Engine::Ui::Pool> pool_;
  Ref<InstanceStack> stack_ = New<InstanceStack>();
  Ref<Group> cacheObject;  // the home of a pooled popup
  std::map<const Group*, Subscription> popupClosed_;
  bool isRemoveResource = false;
};

}  // namespace QuarnCore::Client
