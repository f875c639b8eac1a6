// Turns a folder of game sources into what a client reads: an installed package, or an update to one.

#include <algorithm>
#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "core/errors.h"
#include "io/files/cfiles.h"
#include "io/files/folder_replacement.h"
#include "resources/packing/game_packer.h"
#include "tools/source_list.h"

namespace {

using namespace QuarnCore;
using namespace AssetMgr::GamePacker;

constexpr char kUsage[] =
    "usage: pack_game install SOURCES VERSION FOLDER\n"
    "         fills the streaming FOLDER of an installed package; what its ab/ and ClientScript/HotUpdate/ held is\n"
    "         replaced\n"
    "       pack_game update SOURCES VERSION FOLDER ZIP URL LIST\n"
    "         writes the ZIP that updates the release in FOLDER, and the JSON LIST that names it as URL. FOLDER is an\n"
    "         install of the release that the players have, so after an update one of that update's sources: a ZIP\n"
    "         leaves out what is already as in FOLDER.\n"
    "VERSION is made of numbers. Give an install three of them, such as 1.0.0: only then does the client of the next\n"
    "install delete this one's updates from the players' disks.\n"
    "Scripts are scrambled with the password in TABRINE_SCRIPT_KEY, or the built-in one.\n";

// False, with a line for each, when there are mistakes in them.
bool CheckSources(const Release& release) {
  if (release.Version.find_first_not_of("0123456789.") != std::string::npos || release.Version.empty()) {
    throw ArgumentError("\"" + release.Version + "\" is no version");
  }
  if (ListSourcesAndTellOthers(release.SourceFolder).empty()) {
    throw IOError("There are no game sources in " + release.SourceFolder);
  }
  const std::vector<std::string> mistakes = MistakesIn(release.SourceFolder);
  for (const std::string& mistake : mistakes) std::fprintf(stderr, "%s\n", mistake.c_str());
  return mistakes.empty();
}

void Update(const Release& release, const std::string& baseFolder, const std::string& zip, const std::string& url,
            const std::string& list) {
  for (const std::string& written : {zip, list}) {
    IO::RequireApart(release.SourceFolder, written);
    IO::RequireApart(baseFolder + "/ab", written);
  }
  if (IO::Overlap(zip, list)) throw ArgumentError("ZIP and LIST are the same file");
  IO::CFiles::WriteAllText(list, PackUpdate(release, baseFolder, zip, url));
}

}  // namespace

int main(int argc, char** argv) {
  const std::vector<std::string> args(argv + 1, argv + argc);
  if (args == std::vector<std::string>{"--help"}) return std::fputs(kUsage, stdout) < 0;
  const bool installs = args.size() == 4 && args[0] == "install", updates = args.size() == 7 && args[0] == "update";
  if ((!installs && !updates) || std::ranges::count(args, "") > 0) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  try {
    const Release release{args[1], args[2]};
    if (!CheckSources(release)) return 1;
    if (installs) PackInstalled(release, args[3]);
    if (updates) Update(release, args[3], args[4], args[5], args[6]);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "pack_game: %s\n", error.what());
    return 1;
  }
}
