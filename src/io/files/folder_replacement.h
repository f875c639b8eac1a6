#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace QuarnCore::IO {

// Whether one of the two lies in the other, or both are the same place, links followed. They need not exist.
bool Overlap(const std::string& a, const std::string& b);
// An IOError when replacing `place` would take away something of the folder `sources`, or what a link in it leads to.
void RequireApart(const std::string& sources, const std::string& place);

// Folders that are made anew while the old ones stay. Each is written aside, next to its place; `Finish` then puts all
// of them there. Without it, and after a failure, the old ones are as they were. What a killed process has left is
// cleared up by the next one that replaces the folder.
class FolderReplacement {
 public:
  FolderReplacement() = default;
  ~FolderReplacement();
  FolderReplacement(const FolderReplacement&) = delete;
  FolderReplacement& operator=(const FolderReplacement&) = delete;

  // Where to write what `folder` shall hold. An IOError when it can't be made, and for a folder with something in it
  // while there is no file `mark`, which each earlier result has: it is somebody's own.
  std::string Replace(const std::string& folder, const std::string& mark);
  // Creates a file there. It doesn't wait for the disk: `Finish` does, once for all.
  static void Write(const std::string& file, std::span<const uint8_t> content);
  void Finish();

 private:
  struct Folder {
    std::string place, made, old;
    enum { Written, MovedAway, InPlace } state = Written;
  };
  std::vector<Folder> folders_;
};

}  // namespace QuarnCore::IO
