#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/collections/hash_map.h"

namespace QuarnCore::Client {

// Which UI packages need which, and how many shown items each has.
class PavuiDependencyManager {
 public:
  using Names = std::vector<std::string>;
  using Release = std::function<void(const std::string& pkgName)>;

  PavuiDependencyManager(Names persistent, Release release)
      : persistentPackages(std::move(persistent)), onRelease(std::move(release)) {}

  void RegisterPackage(const std::string& name) { dependencies.TryAdd(name, {}); }
  void AddDependency(const std::string& pkgName, const std::string& dependencyPkgName);
  void AddRef(const std::string& pkgName);
  // Nothing happens for a package without a count.
  void RemoveRef(const std::string& pkgName);
  Names Counted() const;

  // Forgets and releases every package that no persistent or counted one leads to, rings included.
  void CollectUnused();

 private:
  HashMap<std::string, Names> dependencies;
  HashMap<std::string, int32_t> references;
  const Names persistentPackages;
  const Release onRelease;
};

}  // namespace QuarnCore::Client
