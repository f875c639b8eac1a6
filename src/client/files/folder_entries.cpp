/*
 * Sorts what lies directly in a folder into files, folders and links to folders, and holds the
 * lower-casing and the error check shared with other code.
 */
#include "client/files/folder_entries.h"

#include <unicode/locid.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <filesystem>

#include "core/errors.h"

namespace QuarnCore::Client::Tools {

FolderEntries::FolderEntries(const std::string& folder) {
  std::error_code error, unknown;
  for (std::filesystem::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
    // is_directory follows links, so a link to a folder passes the first test and is told apart by
    // the second.
    Texts& kind = !at->is_directory(unknown) ? Files : at->is_symlink(unknown) ? FolderLinks : Folders;
    kind.push_back(at->path().string());
  }
  CheckFileError(error, folder);
  for (Texts* kind : {&Files, &Folders, &FolderLinks}) std::ranges::sort(*kind);
}

std::string LowerCased(std::string text) {
  icu::UnicodeString units = icu::UnicodeString::fromUTF8(text);
  // toUTF8String appends to what `text` holds.
  text.clear();
  return units.toLower(icu::Locale::getRoot()).toUTF8String(text);
}

void CheckFileError(const std::error_code& error, const std::string& path) {
  if (error) throw IOError(error.message() + ": " + path);
}

}  // namespace QuarnCore::Client::Tools
