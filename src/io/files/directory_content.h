#pragma once

#include <string>
#include <vector>

namespace QuarnCore::IO {

// The paths directly in a directory, each list sorted.
struct DirectoryContent {
  DirectoryContent() = default;
  // An IOError when it can't be read.
  explicit DirectoryContent(const std::string& dir);

  std::vector<std::string> files;  // also links to files and to nothing
  std::vector<std::string> directories;
  std::vector<std::string> links;  // to directories
};

}  // namespace QuarnCore::IO
