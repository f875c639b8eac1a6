/*
 * Decides which packages can go. Calls record who needs whom and how often each package is in use;
 * CollectUnused then follows the needs from the packages in use and the persistent ones, and
 * releases the rest.
 */
#include "client/ui/pavui_dependency_manager.h"

#include <algorithm>
#include <set>

namespace QuarnCore::Client {

void PavuiDependencyManager::AddDependency(const std::string& pkgName, const std::string& dependencyPkgName) {
  RegisterPackage(pkgName);
  // The dependency gets an entry of its own too, since CollectUnused only releases packages that
  // are keys of this map.
  RegisterPackage(dependencyPkgName);
  Names& needed = dependencies.At(pkgName);
  if (pkgName != dependencyPkgName && std::ranges::count(needed, dependencyPkgName) == 0) {
    needed.push_back(dependencyPkgName);
  }
}

void PavuiDependencyManager::AddRef(const std::string& pkgName) {
  RegisterPackage(pkgName);
  references.Put(pkgName, references.Get(pkgName) + 1);
}

void PavuiDependencyManager::RemoveRef(const std::string& pkgName) {
  int32_t* count = references.Find(pkgName);
  // An entry disappears when its count reaches zero, so the remaining keys are just the packages
  // in use.
  if (count && --*count <= 0) references.Remove(pkgName);
}

PavuiDependencyManager::Names PavuiDependencyManager::Counted() const {
  Names names;
  for (const std::string& name : references.Keys()) names.push_back(name);
  return names;
}

// If "Bag" is counted and needs "Icons", both stay; "X" and "Y" that need only each other both go.
void PavuiDependencyManager::CollectUnused() {
  Names work = Counted();
  work.insert(work.end(), persistentPackages.begin(), persistentPackages.end());
  std::set<std::string> reached;
  while (!work.empty()) {
    // A name met for the second time adds nothing to the work, which is what ends a ring.
    const Names* needed = reached.insert(work.back()).second ? dependencies.Find(work.back()) : nullptr;
    work.pop_back();
    if (needed) work.insert(work.end(), needed->begin(), needed->end());
  }

  // What stays needs only what stays, so no set of dependencies has to change.
  Names unused;
  for (const std::string& name : dependencies.Keys()) {
    if (!reached.contains(name)) unused.push_back(name);
  }
  // All entries are gone before the first callback runs, so a callback that registers a package
  // again does not lose it here.
  for (const std::string& name : unused) dependencies.Remove(name);
  for (const std::string& name : unused) onRelease(name);
}

}  // namespace QuarnCore::Client
