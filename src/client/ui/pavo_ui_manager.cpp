#include "client/ui/pavo_ui_manager.h"

#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/ui/root.h"

namespace QuarnCore::Client {
namespace {

bool IsPutAway(const PavoUI& page) {
  return page.pavoUIState() == PavoUIState::HIDE || page.pavoUIState() == PavoUIState::CLOSE;
}

}  // namespace

PavoUIManager& PavoUIManager::Instance() {
  return Engine::PerEngine<PavoUIManager>();
}

PavoUIManager::~PavoUIManager() {
  for (const Ref<PavoUI>& page : allPages.Values()) page->SetRootParent(nullptr);  // they may form rings
}

Ref<PavoUI> PavoUIManager::OpenUI(const std::string& pkg, const std::string& pageName, PavoUIType uitype,
                                  const PavoUI::Arguments& args) {
  if (currShowUI && currShowUI->pavoPackage() != pkg) PutOnBackStack(currShowUI);
  return CreateFUI(pkg, pageName, uitype, args);
}

Ref<PavoUI> PavoUIManager::CreateFUI(const std::string& pkg, const std::string& pageName, PavoUIType uitype,
                                     const PavoUI::Arguments& args) {
  if (const Ref<PavoUI> known = allPages.Get(pkg); known && known->IsDestroyed()) {
    Forget(known);  // its view opens it again from OnDestroy
  } else if (known) {
    if (known->needPool() || known->pavoUIState() == PavoUIState::CLOSE) CheckUIMode(known);
    Enter(known, args);
    return known;
  }
  const auto page = New<PavoUI>(uitype);
  page->InitUI(pkg, pageName);
  const auto show = [&](const Ref<Engine::Ui::Widget>& made) {
    const auto component = As<Engine::Ui::Group>(made);
    if (!component) throw NullReferenceError("There is no component ui://" + pkg + "/" + pageName);
    page->OnInit(component);
    made->SetSize(Engine::Ui::Root::Current()->Size());
    allPages.Add(pkg, page);
    CheckUIMode(page);
    Enter(page, args);
  };
  CreateGObject(pkg, pageName, show, false);
  return page;
}

void PavoUIManager::CheckUIMode(const Ref<PavoUI>& page) {
  const PavoUIMode mode = page->pavoUIMode;
  if (mode != PavoUIMode::HideOtherOnly && mode != PavoUIMode::HideOtherAndNeedBack) return;
  for (const Ref<PavoUI>& other : GetAllUIs()) {
    if (other != page && other->pavoUIState() == PavoUIState::OPEN) other->OnExitAll();
  }
  if (currShowUI) PutOnBackStack(currShowUI);  // only one that a view has opened meanwhile is not hidden
  stackPages.Remove(page);
  DropHiddenPages();
  currShowUI = nullptr;
  if (mode == PavoUIMode::HideOtherAndNeedBack && !page->IsDestroyed()) stackPages.Add(page);
}

bool PavoUIManager::HideCurrPage() {
  if (!currShowUI) {
    Engine::EngineLog::Info("currShowPage is null");
    return false;
  }
  const std::vector<std::string> passed = ClimbToRootParent();
  const Ref<PavoUI> page = currShowUI;
  if (page->pavoUIMode == PavoUIMode::HideOtherAndNeedBack) {
    GoBack();
    return true;
  }
  if (page->needPool()) {
    page->OnExit();
    if (!IsCurrentOpen() && !page->HasGInStack()) currShowUI = nullptr;
  } else if (page->pavoUIState() == PavoUIState::OPEN) {
    page->OnExit();
    if (!IsCurrentOpen()) currShowUI = nullptr;
  }
  TidyBackStack(passed);
  return true;
}

void PavoUIManager::HidePage(const std::string& package) {
  const Ref<PavoUI> page = GetUI(package);
  if (!page) return;
  if (page == currShowUI) {
    HideCurrPage();
  } else {
    stackPages.Remove(page);
    page->OnExit();
  }
}

void PavoUIManager::ClosePage(const std::string& package) {
  const Ref<PavoUI> page = GetUI(package);
  if (!page) return;
  page->OnExit();
  Destroy(page);
  ScheduleCollection();
}

void PavoUIManager::CloseAllPages(bool isClearCache) {
  for (const Ref<PavoUI>& page : GetAllUIs()) page->OnExit();
  if (isClearCache) {
    for (const Ref<PavoUI>& page : GetAllUIs()) Destroy(page);
    if (allPages.Count() == 0) allPages.Clear();  // or later pages would take the freed places, last first
    stackPages.Clear();
  }
  if (!IsCurrentOpen()) currShowUI = nullptr;
}

Ref<PavoUI> PavoUIManager::FindUI(const std::string& package) const {
  const Ref<PavoUI> page = GetUI(package);
  return page && page->pavoUIState() == PavoUIState::OPEN ? page : nullptr;
}

std::vector<Ref<PavoUI>> PavoUIManager::GetAllUIs() const {
  std::vector<Ref<PavoUI>> pages;
  for (const Ref<PavoUI>& page : allPages.Values()) pages.push_back(page);
  return pages;
}

void PavoUIManager::InitPackage(const Any&, const std::function<void(bool done)>& complete, const Any&) {
  if (complete) complete(true);
}

bool PavoUIManager::IsCurrentOpen() const {
  return currShowUI && !IsPutAway(*currShowUI);
}

void PavoUIManager::PutOnBackStack(const Ref<PavoUI>& page) {
  if (IsPutAway(*page)) return;
  stackPages.Remove(page);
  stackPages.Add(page);
}

void PavoUIManager::DropHiddenPages() {
  for (int32_t place = stackPages.Count() - 1; place >= 0; --place) {
    if (IsPutAway(*stackPages[place])) stackPages.RemoveAt(place);
  }
}

void PavoUIManager::Enter(const Ref<PavoUI>& page, const PavoUI::Arguments& args) {
  page->EntryNumber = ++lastEntry_;
  if (!page->IsDestroyed()) page->OnEnter(args);
  if (page->IsDestroyed() || IsPutAway(*page)) return;  // its view may have closed or hidden it
  const auto isOver = [&](const Ref<PavoUI>& other) { return other->EntryNumber > page->EntryNumber; };
  if (!IsCurrentOpen() || !isOver(currShowUI)) {
    currShowUI = page;
    return;
  }
  // Its view has opened others over it.
  stackPages.Remove(page);
  int32_t place = stackPages.Count();
  while (place > 0 && isOver(stackPages[place - 1])) --place;
  stackPages.Insert(place, page);
}

void PavoUIManager::Destroy(const Ref<PavoUI>& page) {
  if (!page->IsDestroyed()) page->OnDestroy();
  Forget(page);
}

void PavoUIManager::Forget(const Ref<PavoUI>& page) {
  if (GetUI(page->pavoPackage()) == page) allPages.Remove(page->pavoPackage());
  stackPages.Remove(page);
  if (currShowUI == page) currShowUI = nullptr;
}

std::vector<std::string> PavoUIManager::ClimbToRootParent() {
  std::vector<std::string> passed;
  ArrayList<Ref<PavoUI>> seen{currShowUI};
  while (currShowUI->RootParent() && currShowUI->AutoCloseParent && !seen.Contains(currShowUI->RootParent())) {
    passed.push_back(currShowUI->pavoUIName());
    currShowUI = Ref<PavoUI>(currShowUI->RootParent());
    seen.Add(currShowUI);
  }
  return passed;
}

void PavoUIManager::GoBack() {
  const auto top = [this] { return stackPages.Count() > 0 ? stackPages[stackPages.Count() - 1] : nullptr; };
  const Ref<PavoUI> page = currShowUI;
  if (top() != page) return;
  page->OnExit();
  if (const int32_t place = stackPages.LastIndexOf(page); place >= 0 && IsPutAway(*page)) stackPages.RemoveAt(place);
  if (IsCurrentOpen()) return;
  currShowUI = nullptr;
  if (const Ref<PavoUI> below = top()) Enter(below, {});
}

void PavoUIManager::TidyBackStack(const std::vector<std::string>& passed) {
  for (const std::string& name : passed) {
    int32_t place = stackPages.Count() - 1;
    while (place >= 0 && stackPages[place]->pavoUIName() != name) --place;
    if (place >= 0) stackPages.RemoveAt(place);
  }
  if (stackPages.Count() == 0) return;
  DropHiddenPages();
  if (IsCurrentOpen()) return;
  if (stackPages.Count() == 0) return Engine::EngineLog::Info("currShowUI is null");
  currShowUI = stackPages[stackPages.Count() - 1];
}

}  // namespace QuarnCore::Client
