#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/ui/pavo_packages.h"
#include "client/ui/pavo_ui.h"
#include "core/collections/array_list.h"

namespace QuarnCore::Client {

// The owner of the pages, one for each package: which is current, and which come back when it is hidden. A view may
// open, hide and close pages from inside any of its calls but `OnInit`, which comes before its page is known here. A
// page that it opens there stays current.
class PavoUIManager final : public PavoPackages {
 public:
  static PavoUIManager& Instance();
  ~PavoUIManager();

  // As CreateFUI, after putting the current page on top of the back stack if it is another one and not hidden.
  Ref<PavoUI> OpenUI(const std::string& pkg, const std::string& pageName, PavoUIType uitype,
                     const PavoUI::Arguments& args = {});
  // Shows the package's page and makes it current. It is created at the first call, as large as the screen; its mode is
  // applied then, and later only if it is pooled. A NullReferenceError when the package has no such component.
  Ref<PavoUI> CreateFUI(const std::string& pkg, const std::string& pageName, PavoUIType uitype,
                        const PavoUI::Arguments& args = {});
  void CheckUIMode(const Ref<PavoUI>& page);

  // Hides the current page, or the root parent that it closes with; the top of the back stack becomes current. False
  // when there is no current page.
  bool HideCurrPage();
  // An unknown package is ignored by these two.
  void HidePage(const std::string& package);
  void ClosePage(const std::string& package);
  // Hides every page; with the flag it closes them.
  void CloseAllPages(bool isClearCache);

  Ref<PavoUI> GetCurrentUI() const { return currShowUI; }
  // Only an open one.
  Ref<PavoUI> FindUI(const std::string& package) const;
  Ref<PavoUI> GetUI(const std::string& package) const { return allPages.Get(package); }
  std::vector<Ref<PavoUI>> GetAllUIs() const;

  // There is nothing to prepare: it reports success.
  static void InitPackage(const Any& table, const std::function<void(bool done)>& complete, const Any& progress);

 private:
  // After a view's call: whether it has opened a page, where the one that is left was current.
  bool IsCurrentOpen() const;
  void PutOnBackStack(const Ref<PavoUI>& page);
  void DropHiddenPages();  // from the back stack
  void Enter(const Ref<PavoUI>& page, const PavoUI::Arguments& args);
  // Both may be called again for the same page, by a view that closes pages meanwhile.
  void Destroy(const Ref<PavoUI>& page);
  void Forget(const Ref<PavoUI>& page);
  // The names of the pages that it passes.
  std::vector<std::string> ClimbToRootParent();
  void GoBack();
  void TidyBackStack(const std::vector<std::string>& passed);

  HashMap<std::string, Ref<PavoUI>> allPages;
  ArrayList<Ref<PavoUI>> stackPages;  // the last is the top
  Ref<PavoUI> currShowUI;
  int64_t lastEntry_ = 0;
};

}  // namespace QuarnCore::Client
