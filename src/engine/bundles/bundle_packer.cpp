/*
 * Sorts a source folder into bundles, one for each folder that holds files, and packs them.
 * PlanBundles reads the files and works out which bundles each one needs; PackBundle then packs a
 * plan's files, and PackRootBundle writes the names and dependencies of all plans into a manifest.
 */
#include "engine/bundles/bundle_packer.h"

#include <algorithm>
#include <map>

#include "engine/assets/object_template.h"
#include "engine/bundles/bundle_format.h"
#include "engine/bundles/bundle_manifest.h"
#include "io/files/cfiles.h"

namespace QuarnCore::Engine {
namespace {

using BundleOfAsset = std::map<std::string, std::string>;

void AddDependencies(BundlePlan& plan, const PackedFile& file, const BundleOfAsset& homes) {
  const AssetKind kind = AssetKindOf(file.Name);
  if (kind != AssetKind::Template && kind != AssetKind::Data) return;
  for (const std::string& name : AssetsNamedIn(AsText(*file.Bytes))) {
    const std::vector<std::string> keys = KeysNamedBy(file.Name, name);
    // Takes the first key that has a home, in the order in which an open bundle tries them when it
    // loads the template.
    const auto key = std::ranges::find_if(keys, [&](const std::string& it) { return homes.contains(it); });
    if (key == keys.end()) continue;  // it may come with another root bundle
    const std::string& home = homes.at(*key);
    if (home != plan.Name && std::ranges::count(plan.Dependencies, home) == 0) plan.Dependencies.push_back(home);
  }
}

}  // namespace

Ref<ByteArray> PackBundle(const std::vector<PackedFile>& files) {
  std::vector<BundleEntry> entries;
  // The entries only refer to the files' bytes, which must live until the bundle is written.
  for (const PackedFile& file : files) entries.push_back({AssetKindOf(file.Name), file.Name, AsSpan(*file.Bytes)});
  return WriteBundleEntries(entries);
}

Ref<ByteArray> PackRootBundle(const std::vector<BundlePlan>& bundles) {
  BundleManifest manifest;
  for (const BundlePlan& plan : bundles) manifest.Add(plan.Name, plan.Dependencies);
  // Kept in a variable because the entry's content points into it.
  const Ref<ByteArray> text = ToBytes(manifest.ToText());
  const BundleEntry entry{AssetKind::Manifest, std::string(BundleManifest::AssetName), AsSpan(*text)};
  return WriteBundleEntries({&entry, 1});
}

std::vector<BundlePlan> PlanBundles(const std::string& source, const std::string& assetPrefix) {
  if (!IO::CFiles::DirectoryExists(source)) throw IOError("No such folder : " + source);
  std::map<std::string, BundlePlan> byName;
  BundleOfAsset homes;
  for (const std::string& file : IO::CFiles::ListSources(source)) {
    const std::string path = BundleKey(IO::CFiles::GetSuffixPath(source, file, false));
    const size_t slash = path.rfind('/');
    // A path "ui/icons/a.png" goes to "ui/icons.ab", and a file without a folder to "main.ab".
    const std::string name = (slash == std::string::npos ? "main" : path.substr(0, slash)) + ".ab";
    BundlePlan& plan = byName[name];
    plan.Name = name;
    plan.Files.push_back({BundleKey(assetPrefix) + path, IO::CFiles::ReadAllBytes(file)});
    homes[plan.Files.back().Name] = name;
  }
  std::vector<BundlePlan> plans;
  // A second pass, since a file may name an asset that is listed later, and `homes` must be
  // complete. The map yields the plans sorted by name.
  for (auto& [name, plan] : byName) {
    for (const PackedFile& file : plan.Files) AddDependencies(plan, file, homes);
    plans.push_back(std::move(plan));
  }
  return plans;
}

}  // namespace QuarnCore::Engine
