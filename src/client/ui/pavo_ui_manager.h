#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/ui/pavo_packages.h"
#include "client/ui/pavo_ui.h"

namespace QuarnCore::Client {

// The owner of the pages, one for each package, in the order in which they were entered. The last one that is open and
// seen is the current one, so whoever closes a page, by whatever way, uncovers the one below it. A view may open, hide
// and close any page from inside any of its calls; its own that it closes in its `OnInit` never appears. A page whose
// component lies inside that of another closes before it. One whose component is disposed is made anew when opened, and
// so is a hidden one whose package has been loaded anew since, as for another language.
class PavoUIManager final : public PavoPackages {
 public:
  static PavoUIManager& Instance();
  ~PavoUIManager();

  // Shows the package's page. It is created at the first call, as large as the screen; its mode is applied then, and
  // later only if it is pooled. A NullReferenceError when the package has no such component.
  Ref<PavoUI> CreateFUI(const std::string& pkg, const std::string& pageName, PavoUIType uitype,
                        const PavoUI::Arguments& args = {});
  // What it hides stays hidden when the page is closed. It hides no page that lies inside this one.
  void CheckUIMode(const Ref<PavoUI>& page);

  // Hides the current page, or the topmost open root parent that it closes with. False when there is no current page.
  bool HideCurrPage();
  // An unknown package is ignored by these two.
  void HidePage(const std::string& package);
  // A page that its view opens again as it exits stays.
  void ClosePage(const std::string& package);
  // Hides every page; with the flag it then closes them, and what their views have opened meanwhile.
  void CloseAllPages(bool isClearCache);

  Ref<PavoUI> GetCurrentUI() const;
  // Only an open one.
  Ref<PavoUI> FindUI(const std::string& package) const;
  Ref<PavoUI> GetUI(const std::string& package) const;
  std::vector<Ref<PavoUI>> GetAllUIs() const { return allPages; }

  // There is nothing to prepare: it reports success.
  static void InitPackage(const Any& table, const std::function<void(bool done)>& complete, const Any& progress);

 private:
  Ref<PavoUI> Create(const std::string& pkg, const std::string& pageName, PavoUIType uitype);
  void Close(const Ref<PavoUI>& page);
  bool IsListed(const Ref<PavoUI>& page) const { return GetUI(page->pavoPackage()) == page; }

  std::vector<Ref<PavoUI>> allPages;
};

}  // namespace QuarnCore::Client
