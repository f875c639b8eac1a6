/*
 * Loads UI packages together with what they need, and releases those that fall out of use.
 * LoadPackage records a package and its dependencies, reads the descriptor and adds it to the
 * toolkit, which gets a loader for the package's textures. From then on a toolkit hook reports
 * changes of shown items, which move the reference counts. Loads and changes alike ask for a
 * collection, and this runs later from a timer and releases through ReleasePkg.
 */
#include "client/ui/pavo_packages.h"

#include <utility>

#include "engine/assets/texture.h"
#include "engine/log/engine_log.h"
#include "engine/ui/timer.h"
#include "resources/assets/asset_mgr.h"

namespace QuarnCore::Client {

namespace Ui = Engine::Ui;
using AssetMgr::LoaderMaskUtil;

namespace {

constexpr const char* kSharedPackages[] = {"_public_component", "_public_icon", "_public_ui_sprite"};

PavuiDependencyManager::Names PersistentPackages() {
  // "loading" and "loading_res" are kept as well, but LoadPublicPkgRes doesn't load them.
  PavuiDependencyManager::Names names(std::begin(kSharedPackages), std::end(kSharedPackages));
  names.insert(names.end(), {"loading", "loading_res"});
  return names;
}

// The package name appears twice: the descriptor of "loading" is
// "pavui/loading/loading_fui.bytes".
std::string PackageFilePath(const std::string& pkgName, const std::string& file) {
  return "pavui/" + pkgName + "/" + pkgName + "_" + file;
}

std::string DescriptorPath(const std::string& pkgName) {
  return PackageFilePath(pkgName, "fui.bytes");
}

void UnloadPackageFile(const std::string& subPath) {
  if (const auto assets = AssetMgr::AssetMgr::instance()) assets->UnLoad(subPath);
}

}  // namespace

PavoPackages::PavoPackages() : dependencyManager(PersistentPackages(), &ReleasePkg) {
  Ui::Package::Hooks() = {
      .OnItemChanged = [this](const Ui::Item* previous,
                              const Ui::Item* next) { ChangePackageReference(previous, next); },
      .OnTextureDropped = [](const Ref<Engine::Texture>&, const std::string& path) { UnloadPackageFile(path); },
  };
}

PavoPackages::~PavoPackages() {
  // The hook captures `this`, so it must not outlive the object.
  Ui::Package::Hooks() = {};
}

Ref<Ui::Package> PavoPackages::LoadPackage(const std::string& pkgName, const Text& rootPkgName,
                                           std::set<std::string>* loadedSet) {
  dependencyManager.RegisterPackage(pkgName);
  // Recorded before the early return below, so a package that several others need gets a
  // dependency from each of them.
  if (rootPkgName) dependencyManager.AddDependency(*rootPkgName, pkgName);
  std::set<std::string> firstPass;
  if (!loadedSet) loadedSet = &firstPass;
  Ref<Ui::Package> package = Ui::Package::Find(pkgName);
  // The set is shared by the whole recursion and ends cycles: if A needs B and B needs A, the
  // second visit to A stops here.
  if (!loadedSet->insert(pkgName).second) return package;

  // This only asks. The collection comes later, so the caller has time to show something from the
  // package first.
  ScheduleCollection();
  if (!package) {
    const auto bytes = AssetMgr::AssetMgr::instance()->LoadBytes(DescriptorPath(pkgName), LoaderMaskUtil::PAVUI_BYTES);
    if (bytes) package = Ui::Package::Add(Engine::AsText(*bytes), &LoadPackageItemFunc);
    if (!package) {
      Engine::EngineLog::Error("LoadPackage error realPath=" + DescriptorPath(pkgName));
      return nullptr;
    }
  }
  // Also walked for a package that was already loaded, so missing dependencies are loaded again.
  // One that fails is logged, but this package is still returned.
  for (const std::string& needed : package->Needs()) LoadPackage(needed, pkgName, loadedSet);
  return package;
}

void PavoPackages::LoadPublicPkgRes() {
  for (const char* name : kSharedPackages) {
    if (const auto package = LoadPackage(name)) package->ReloadTextures();
  }
}

void PavoPackages::ReloadPackages() {
  LoadPublicPkgRes();
  for (const std::string& name : dependencyManager.Counted()) LoadPackage(name);
}

void PavoPackages::CreateGObject(const std::string& pkg, const std::string& comname, const Ui::Factory::Made& callback,
                                 bool async) {
  LoadPackage(pkg);
  if (async) return Ui::Factory::MakeLater(pkg, comname, callback);
  const Ref<Ui::Widget> made = Ui::Factory::Make(pkg, comname);
  if (callback) callback(made);
}

void PavoPackages::ChangePackageReference(const Ui::Item* previous, const Ui::Item* next) {
  // With two items only their packages count, so a change within one package does nothing. With
  // one or none, equal means that both are null.
  if (previous && next ? previous->PackageName == next->PackageName : previous == next) return;
  if (next) dependencyManager.AddRef(next->PackageName);
  if (previous) dependencyManager.RemoveRef(previous->PackageName);
  ScheduleCollection();
}

void PavoPackages::ScheduleCollection() {
  // Many requests before the timer fires make a single collection.
  if (std::exchange(packageCollectionPending, true)) return;
  Ui::Timer::After(0, [this] {
    // Cleared first, so a request that arises during the collection schedules another instead of
    // being lost.
    packageCollectionPending = false;
    dependencyManager.CollectUnused();
  });
}

Ui::LoadedTexture PavoPackages::LoadPackageItemFunc(const std::string& pkgName, const std::string& textureName,
                                                    const std::string& extension) {
  const std::string path = PackageFilePath(pkgName, textureName + extension);
  const auto asset = AssetMgr::AssetMgr::instance()->LoadAsset(path, TypeOf<Engine::Texture>(), LoaderMaskUtil::TEMP);
  return {As<Engine::Texture>(asset), path};
}

void PavoPackages::ReleasePkg(const std::string& pkgName) {
  Engine::EngineLog::Info("ReleasePkg pkgName=" + pkgName);
  Ui::Package::Remove(pkgName);
  UnloadPackageFile(DescriptorPath(pkgName));
}

}  // namespace QuarnCore::Client
