#pragma once

#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace QuarnCore::Engine {

// A file for a bundle; its extension decides the kind of asset.
struct PackedFile {
  std::string Name;
  Ref<ByteArray> Bytes;
};

struct BundlePlan {
  std::string Name;  // its path below the output folder
  std::vector<PackedFile> Files;
  std::vector<std::string> Dependencies;
};

Ref<ByteArray> PackBundle(const std::vector<PackedFile>& files);
// The bundle that holds the manifest of these.
Ref<ByteArray> PackRootBundle(const std::vector<BundlePlan>& bundles);

// One bundle for each folder below `source` that has files, in the order of their names: "ui/Bag/a.png" becomes the
// asset `assetPrefix` + "ui/bag/a.png" of the bundle "ui/bag.ab", and the files of `source` itself go into "main.ab".
// A bundle needs those whose assets its templates name.
std::vector<BundlePlan> PlanBundles(const std::string& source, const std::string& assetPrefix);

}  // namespace QuarnCore::Engine
