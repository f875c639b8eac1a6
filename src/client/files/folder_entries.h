#pragma once

#include <string>
#include <system_error>

#include "client/texts/string_tools.h"

// What the parts of `FileManager` share.
namespace QuarnCore::Client::Tools {

// The paths directly in a folder, sorted.
struct FolderEntries {
  // An IOError when the folder can't be read.
  explicit FolderEntries(const std::string& folder);

  Texts Files;  // also links to files and to nothing
  Texts Folders;
  Texts FolderLinks;
};

std::string LowerCased(std::string text);
// An IOError that names the path, when there is an error.
void CheckFileError(const std::error_code& error, const std::string& path);

}  // namespace QuarnCore::Client::Tools
