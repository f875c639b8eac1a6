#include <algorithm>

#include "client/files/file_manager.h"
#include "core/function_ref.h"
#include "core/text/text_utils.h"
#include "io/files/cfiles.h"
#include "io/files/directory_content.h"

namespace QuarnCore::Client::Tools {
namespace {

using ExtensionTest = FunctionRef<bool(const Text& extension)>;

void AddFitting(const Texts& files, ExtensionTest fits, Texts& found) {
  for (const std::string& file : files) {
    if (fits(FileManager::GetExtension(file))) found.push_back(StringTools::ChangePathFormat(file));
  }
}

void AddTree(const std::string& path, ExtensionTest fits, const Texts& excluded, Texts& found) {
  const IO::DirectoryContent entries(path);
  AddFitting(entries.files, fits, found);
  for (const std::string& folder : entries.directories) {
    const auto names = [&](const std::string& name) {
      return CUtils::StringEqualsIgnoreCase(name, IO::CFiles::FileName(folder));
    };
    if (std::ranges::none_of(excluded, names)) AddTree(folder, fits, excluded, found);
  }
}

std::optional<Texts> ListTree(const std::string& path, ExtensionTest fits, const Texts& excluded = {}) {
  if (!FileManager::IsDirectoryExists(path)) return std::nullopt;
  Texts found;
  AddTree(path, fits, excluded, found);
  return found;
}

Texts ListFolder(const std::string& path, ExtensionTest fits) {
  Texts found;
  if (FileManager::IsDirectoryExists(path)) AddFitting(IO::DirectoryContent(path).files, fits, found);
  return found;
}

void LowerAll(Texts& texts) {
  for (std::string& text : texts) text = LowerCased(text);
}

bool IsListed(const Text& extension, const Texts& lowerCased) {
  return extension && std::ranges::count(lowerCased, LowerCased(*extension)) > 0;
}

}  // namespace

std::optional<Texts> FileManager::GetAllFiles(const std::string& path, const std::string& exName) {
  return ListTree(path, [&](const Text& ex) { return exName.empty() || IsListed(ex, {LowerCased(exName)}); });
}

std::optional<Texts> FileManager::GetAllFilesExcept(const std::string& path, const std::string& exName,
                                                    const Texts& excludFolderName) {
  const auto differs = [&](const Text& ex) { return ex != exName; };
  return ListTree(path, differs, excludFolderName);
}

std::optional<Texts> FileManager::GetAllFilesIncludeList(const std::string& path, Texts& exName) {
  if (IsDirectoryExists(path)) LowerAll(exName);
  return ListTree(path, [&](const Text& ex) { return IsListed(ex, exName); });
}

Texts FileManager::GetAllFilesExceptList(const std::string& path, Texts& exName, const Texts& excludFolderName) {
  LowerAll(exName);
  const auto unlisted = [&](const Text& ex) { return !IsListed(ex, exName); };
  Texts found;
  AddTree(path, unlisted, excludFolderName, found);
  return found;
}

std::optional<Texts> FileManager::GetSubFolders(const std::string& path) {
  if (!IsDirectoryExists(path)) return std::nullopt;
  const IO::DirectoryContent entries(path);
  Texts folders;
  std::ranges::merge(entries.directories, entries.links, std::back_inserter(folders));
  for (std::string& folder : folders) folder = StringTools::ChangePathFormat(folder);
  return folders;
}

Texts FileManager::GetSubFiles(const std::string& path, const std::string& exName) {
  return ListFolder(path, [&](const Text& ex) { return ex == exName; });
}

Texts FileManager::GetSubFilesExcept(const std::string& path, const std::string& exName) {
  return ListFolder(path, [&](const Text& ex) { return ex != exName; });
}

}  // namespace QuarnCore::Client::Tools
