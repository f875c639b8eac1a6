#pragma once

#include <string>
#include <vector>

// Makes what a client reads out of a folder of game sources. A file's path below that folder, in lower case, is the sub
// path by which it is loaded, and each folder becomes a bundle. Scripts, below "lua/", are scrambled; those below
// "lua/HotUpdate/" stay raw files, come with the installed package alone, and no update can change them.
namespace AssetMgr::GamePacker {

struct Release {
  std::string SourceFolder;
  std::string Version;  // of the resources; an installed one is the application's, too
  std::string Platform = "android";
};

// A line for each mistake in the scripts, the windows and the tables of texts, with its file and line.
std::vector<std::string> MistakesIn(const std::string& sourceFolder);

// Fills the streaming folder of an installed package: "ab/" with the bundles, the two root bundles, "manifest.bin" and
// "version.json", and "ClientScript/HotUpdate/". These two folders are replaced whole, at the end; everything else
// stays. An IOError when they overlap the sources or hold something else than an earlier package.
void PackInstalled(const Release& release, const std::string& streamingFolder);

// Writes the package that takes a client from the release in `baseFolder`, which PackInstalled has filled, to this one:
// the files that differ, the index, and a delete list for the bundles that have gone. So that must be the release that
// the players have, with the last update, and have another version. Gives the package list for DoActionForce, in which
// the package is called `url`.
std::string PackUpdate(const Release& release, const std::string& baseFolder, const std::string& zipFile,
                       const std::string& url);

}  // namespace AssetMgr::GamePacker
