/*
 * Opens, hides and closes the pages and keeps them in a list whose end is the top. CreateFUI finds
 * or builds a page, applies its mode, moves it to the end and enters it. Nearly every call into a
 * page runs its view, which may come back here and change the list. The loops that call into pages
 * therefore run over a copy, and IsListed and IsOpen are asked again after such calls.
 */
#include "client/ui/pavo_ui_manager.h"

#include <algorithm>

#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/ui/root.h"

namespace QuarnCore::Client {
namespace {

bool IsOpen(const PavoUI& page) {
  return page.pavoUIState() == PavoUIState::OPEN;
}

// An open page may lie inside the component of a closed one.
bool IsSeen(const PavoUI& page) {
  if (!IsOpen(page) || !page.inst || page.inst->IsDisposed()) return false;
  for (Ref<Engine::Ui::Widget> at = page.inst; at; at = at->Parent()) {
    if (!at->Visible) return false;
  }
  return true;
}

bool LiesIn(const PavoUI& page, const PavoUI& outer) {
  return page.inst && outer.inst && page.inst != outer.inst && page.inst->IsWithin(*outer.inst);
}

// Walks up the root parents while AutoCloseParent allows it and keeps the last open page it meets.
// If A was opened from B and B from C, with B hidden and C open, the result is C; with the flag
// off in A it is A. A ring ends at the first page met twice.
Ref<PavoUI> ClosedInsteadOf(const Ref<PavoUI>& page) {
  Ref<PavoUI> topmost = page;
  std::vector<Ref<PavoUI>> passed;  // root parents may form rings
  for (Ref<PavoUI> at = page; at && std::ranges::count(passed, at) == 0;
       at = at->AutoCloseParent ? at->RootParent() : nullptr) {
    if (IsOpen(*at)) topmost = at;
    passed.push_back(at);
  }
  return topmost;
}

}  // namespace

PavoUIManager& PavoUIManager::Instance() {
  return Engine::PerEngine<PavoUIManager>();
}

PavoUIManager::~PavoUIManager() {
  for (const Ref<PavoUI>& page : allPages) page->SetRootParent(nullptr);  // they may form rings
}

Ref<PavoUI> PavoUIManager::CreateFUI(const std::string& pkg, const std::string& pageName, PavoUIType uitype,
                                     const PavoUI::Arguments& args) {
  Ref<PavoUI> known = GetUI(pkg);
  if (known && known->inst && (known->inst->IsDisposed() || (!IsOpen(*known) && known->inst->IsOutdated()))) {
    Close(known);
    // Asked again because a view that reopens its page during Close keeps it listed; that page is
    // then used as it is.
    known = GetUI(pkg);
  }
  const Ref<PavoUI> page = known ? known : Create(pkg, pageName, uitype);
  if (IsListed(page) && (!known || page->needPool())) CheckUIMode(page);
  if (!IsListed(page)) return page;  // a view has closed it
  // With pages A, B, C, opening A gives B, C, A. This happens before OnEnter, so a page that the
  // view opens from there lands above this one.
  std::erase(allPages, page);
  allPages.push_back(page);
  page->OnEnter(args);
  return page;
}

void PavoUIManager::CheckUIMode(const Ref<PavoUI>& page) {
  const PavoUIMode mode = page->pavoUIMode;
  if (mode != PavoUIMode::HideOtherOnly && mode != PavoUIMode::HideOtherAndNeedBack) return;
  for (const Ref<PavoUI>& other : GetAllUIs()) {
    if (other != page && IsOpen(*other) && !LiesIn(*other, *page)) other->OnExitAll();
  }
}

bool PavoUIManager::HideCurrPage() {
  const Ref<PavoUI> page = GetCurrentUI();
  if (!page) {
    Engine::EngineLog::Info("currShowPage is null");
    return false;
  }
  ClosedInsteadOf(page)->OnExit();
  return true;
}

// Only the current page can take a root parent with it; one further down is hidden alone.
void PavoUIManager::HidePage(const std::string& package) {
  const Ref<PavoUI> page = GetUI(package);
  if (!page) return;
  if (page == GetCurrentUI()) {
    HideCurrPage();
  } else {
    page->OnExit();
  }
}

void PavoUIManager::ClosePage(const std::string& package) {
  if (const Ref<PavoUI> page = GetUI(package)) Close(page);
}

void PavoUIManager::CloseAllPages(bool isClearCache) {
  for (const Ref<PavoUI>& page : GetAllUIs()) page->ExitEach();
  if (!isClearCache) return;
  // A page that an earlier round has closed along with its outer page is still in this copy. Close
  // finds it unlisted and stops before destroying it twice.
  for (const Ref<PavoUI>& page : GetAllUIs()) Close(page);
}

Ref<PavoUI> PavoUIManager::GetCurrentUI() const {
  const auto last = std::find_if(allPages.rbegin(), allPages.rend(), [](const auto& page) { return IsSeen(*page); });
  return last == allPages.rend() ? nullptr : *last;
}

Ref<PavoUI> PavoUIManager::FindUI(const std::string& package) const {
  const Ref<PavoUI> page = GetUI(package);
  return page && IsOpen(*page) ? page : nullptr;
}

Ref<PavoUI> PavoUIManager::GetUI(const std::string& package) const {
  const auto found = std::ranges::find(allPages, package, [](const auto& page) { return page->pavoPackage(); });
  return found == allPages.end() ? nullptr : *found;
}

void PavoUIManager::InitPackage(const Any&, const std::function<void(bool done)>& complete, const Any&) {
  if (complete) complete(true);
}

Ref<PavoUI> PavoUIManager::Create(const std::string& pkg, const std::string& pageName, PavoUIType uitype) {
  const auto page = New<PavoUI>(uitype);
  page->InitUI(pkg, pageName);
  const auto show = [&](const Ref<Engine::Ui::Widget>& made) {
    const auto component = As<Engine::Ui::Group>(made);
    // Thrown before the page is listed, so a failed creation leaves no entry behind.
    if (!component) throw NullReferenceError("There is no component ui://" + pkg + "/" + pageName);
    // Listed before OnInit, so that the view can already find its own page there, and close it.
    allPages.push_back(page);
    page->OnInit(component);
    component->SetSize(Engine::Ui::Root::Current()->Size());
  };
  CreateGObject(pkg, pageName, show, false);
  return page;
}

void PavoUIManager::Close(const Ref<PavoUI>& page) {
  const auto ends = [&] { return !IsOpen(*page) && IsListed(page); };  // else a view has opened it again, or closed it
  page->ExitEach();
  // Inner pages close first, because disposing the outer component would take theirs away before
  // their views had been told.
  for (const Ref<PavoUI>& other : GetAllUIs()) {
    if (ends() && LiesIn(*other, *page)) Close(other);
  }
  if (!ends()) return;
  // Removed before OnDestroy, so a view that asks for its package from there no longer gets the
  // dying page.
  std::erase(allPages, page);
  page->OnDestroy();
  ScheduleCollection();
}

}  // namespace QuarnCore::Client
