#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/collections/hash_map.h"
#include "engine/assets/asset.h"

namespace QuarnCore::Engine {

// What a root bundle holds: the names of the bundles that were packed with it, and which of them needs which.
class BundleManifest final : public Asset {
 public:
  // Its name in the root bundle.
  static constexpr std::string_view AssetName = "bundle_manifest";

  BundleManifest() = default;
  // A line for each bundle: its name, then those it needs, parted by tabs.
  explicit BundleManifest(std::string_view text);
  std::string ToText() const;

  void Add(std::string bundle, std::vector<std::string> dependencies);

  std::vector<std::string> AllBundles() const;
  // Direct and indirect ones, each once and after those it needs; never the bundle itself. Empty for an unknown name.
  std::vector<std::string> AllDependencies(const std::string& bundle) const;

  QUARN_DESCRIBED(BundleManifest);

 private:
  HashMap<std::string, std::vector<std::string>> needs_;
};

}  // namespace QuarnCore::Engine
