/*
 * Keeps which bundle needs which others, converts that to and from lines of tab-separated names,
 * and works out the order in which dependencies can be opened.
 */
#include "engine/bundles/bundle_manifest.h"

#include <set>

#include "core/text/text_utils.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(BundleManifest) {
  d.Class("QuarnCore.Engine.BundleManifest", Base<Asset>);
}

BundleManifest::BundleManifest(std::string_view text) {
  for (const std::string_view line : CUtils::Split(text, '\n')) {
    // ToText ends each line with a line break, so splitting its text leaves an empty last piece.
    if (line.empty()) continue;
    const std::vector<std::string_view> names = CUtils::Split(line, '\t');
    Add(std::string(names.front()), {names.begin() + 1, names.end()});
  }
}

std::string BundleManifest::ToText() const {
  std::string text;
  for (const auto& [bundle, dependencies] : needs_) {
    text += bundle;
    for (const std::string& dependency : dependencies) text += '\t' + dependency;
    text += '\n';
  }
  return text;
}

void BundleManifest::Add(std::string bundle, std::vector<std::string> dependencies) {
  // Either character would split the name when the text is read again.
  if (bundle.find_first_of("\t\n") != std::string::npos) throw ArgumentError("No name for a bundle : " + bundle);
  needs_.Put(std::move(bundle), std::move(dependencies));
}

std::vector<std::string> BundleManifest::AllBundles() const {
  std::vector<std::string> names;
  for (const auto& entry : needs_) names.push_back(entry.Key);
  return names;
}

// Without recursion, since a downloaded manifest chooses the depth.
std::vector<std::string> BundleManifest::AllDependencies(const std::string& bundle) const {
  std::vector<std::string> all;
  std::set<std::string> seen{bundle};
  // Each step holds a bundle and the index of its next dependency. If A needs B and C, and B needs
  // C, the result is C, B. Names in `seen` aren't entered again, which also ends cycles.
  std::vector<std::pair<std::string, size_t>> path{{bundle, 0}};
  while (!path.empty()) {
    auto& [name, next] = path.back();
    const std::vector<std::string>* direct = needs_.Find(name);
    if (!direct || next == direct->size()) {
      all.push_back(std::move(name));
      path.pop_back();
    } else if (const std::string& dependency = (*direct)[next++]; seen.insert(dependency).second) {
      path.emplace_back(dependency, 0);
    }
  }
  all.pop_back();  // the bundle itself
  return all;
}

}  // namespace QuarnCore::Engine
