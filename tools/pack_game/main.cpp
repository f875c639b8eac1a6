// Turns a folder of game sources into what a client reads: an installed package, or an update to one.

#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "io/files/cfiles.h"
#include "resources/packing/game_packer.h"

int main(int argc, char** argv) {
  using namespace AssetMgr::GamePacker;
  const std::vector<std::string> args(argv + 1, argv + argc);
  try {
    if (args.size() == 4 && args[0] == "install") {
      PackInstalled({args[1], args[2]}, args[3]);
      return 0;
    }
    if (args.size() == 7 && args[0] == "update") {
      QuarnCore::IO::CFiles::WriteAllText(args[6], PackUpdate({args[1], args[2]}, args[3], args[4], args[5]));
      return 0;
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "pack_game: %s\n", error.what());
    return 1;
  }
  std::fputs(
      "usage: pack_game install SOURCES VERSION FOLDER\n"
      "         fills the streaming FOLDER of an installed package\n"
      "       pack_game update SOURCES VERSION FOLDER ZIP URL LIST\n"
      "         writes the ZIP that updates what is installed in FOLDER, and the JSON LIST that names it as URL\n"
      "Scripts are scrambled with the password in TABRINE_SCRIPT_KEY, or the built-in one.\n",
      stderr);
  return 2;
}
