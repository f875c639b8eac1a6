// Packs a folder of assets into bundles: one for each of its folders, and the root bundle that lists them.

#include <cstdio>
#include <exception>

#include "engine/bundles/bundle_packer.h"

int main(int argc, char** argv) {
  using namespace QuarnCore::Engine;
  if (argc < 3 || argc > 5) {
    std::fputs(
        "usage: pack_bundles SOURCE OUTPUT [ROOT [PREFIX]]\n"
        "  ROOT     the name of the root bundle; ab.ab unless given\n"
        "  PREFIX   stands before each asset's path; assets/gameassets/ unless given\n",
        stderr);
    return 2;
  }
  try {
    const auto bundles = PlanBundles(argv[1], argc > 4 ? argv[4] : "assets/gameassets/");
    WriteBundles(bundles, argv[2], argc > 3 ? argv[3] : "ab.ab");
    for (const BundlePlan& bundle : bundles) std::printf("%s: %zu assets\n", bundle.Name.c_str(), bundle.Files.size());
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "pack_bundles: %s\n", error.what());
    return 1;
  }
}
