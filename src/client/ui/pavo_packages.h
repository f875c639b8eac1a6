#pragma once

#include <set>
#include <string>

#include "client/ui/pavui_dependency_manager.h"
#include "engine/ui/packages/factory.h"
#include "engine/ui/packages/package.h"

namespace QuarnCore::Client {

// The page manager's half that deals with UI packages: it loads them through the asset manager, from "pavui/<name>/",
// and releases them when nothing shows an item of theirs or depends on them. That is decided once a frame at most, in
// the UI phase; so a package that is only loaded goes again at once, unless it is a public one.
class PavoPackages {
 public:
  PavoPackages(const PavoPackages&) = delete;
  PavoPackages& operator=(const PavoPackages&) = delete;

  // With all that it needs. None, with a line in the log, when its descriptor is missing or wrong.
  Ref<Engine::Ui::Package> LoadPackage(const std::string& pkgName, const Text& rootPkgName = std::nullopt,
                                       std::set<std::string>* loadedSet = nullptr);
  void LoadGObject(const std::string& pkg) { LoadPackage(pkg); }
  void LoadPavoUI(const std::string& pkg) { LoadPackage(pkg); }
  // The three shared packages, and the textures that they had.
  void LoadPublicPkgRes();
  // After all packages were removed: the shared ones, and those of which something is left, as a battle's figures.
  void ReloadPackages();
  // Only asks for a collection, whatever the name.
  void UnloadPackge(const std::string&) { ScheduleCollection(); }

  // Loads the package. The callback gets none when the component can't be made.
  void CreateGObject(const std::string& pkg, const std::string& comname, const Engine::Ui::Factory::Made& callback,
                     bool async);

  // The toolkit reports every change of a shown item here.
  void ChangePackageReference(const Engine::Ui::Item* previous, const Engine::Ui::Item* next);

 protected:
  // There is one for each engine.
  PavoPackages();
  ~PavoPackages();

  void ScheduleCollection();

 private:
  static Engine::Ui::LoadedTexture LoadPackageItemFunc(const std::string& pkgName, const std::string& textureName,
                                                       const std::string& extension);
  static void ReleasePkg(const std::string& pkgName);

  PavuiDependencyManager dependencyManager;
  bool packageCollectionPending = false;
};

}  // namespace QuarnCore::Client
