/*
 * Deletes, copies and moves files and folder trees for FileManager. Deleting and copying walk a
 * tree by recursion over IO::DirectoryContent, which lists files, folders and links apart, so a
 * link inside the tree is handled as a link and not entered. A file that can't be removed or
 * copied is logged and the walk goes on. CopyFile and CopyDir throw before they change anything
 * when making room for the target would delete the source; these guards compare files by identity,
 * not by spelling.
 */
#include <algorithm>
#include <filesystem>

#include "client/files/file_manager.h"
#include "core/errors.h"
#include "engine/log/engine_log.h"
#include "io/files/cfiles.h"
#include "io/files/directory_content.h"

namespace QuarnCore::Client::Tools {
namespace {

namespace fs = std::filesystem;

void RemoveOrWarn(const std::string& path, const std::string& warning) {
  std::error_code error;
  fs::remove(path, error);
  if (error) Engine::EngineLog::Warning(warning + error.message() + " " + path);
}

// "link/" would name the folder behind the link.
std::string WithoutEndSeparator(const std::string& path) {
  const size_t last = path.find_last_not_of('/');
  return last == path.npos ? path : path.substr(0, last + 1);
}

bool IsLink(const std::string& path) {
  std::error_code unknown;
  return fs::is_symlink(path, unknown);
}

bool AreSameFile(const fs::path& a, const fs::path& b) {
  std::error_code unknown;
  return fs::equivalent(a, b, unknown);
}

bool IsOrLiesIn(const std::string& path, const std::string& folder) {
  std::error_code unknown;
  // With /a/b/c and the folder /a/b, the loop compares /a/b/c and then /a/b, which matches.
  // canonical gives an empty path on failure, and that ends the loop with false, as the root does
  // after its own comparison.
  for (fs::path at = fs::canonical(path, unknown);; at = at.parent_path()) {
    if (AreSameFile(at, folder)) return true;
    if (!at.has_relative_path()) return false;
  }
}

// Without a list of names to keep the folder must go; with one it goes when it has become empty.
void DeleteTree(const std::string& path, const Texts* keep) {
  if (!FileManager::IsDirectoryExists(path)) return;
  if (IsLink(path)) return RemoveOrWarn(path, "删除文件夹异常 : ");
  IO::DirectoryContent entries(path);
  entries.files.insert(entries.files.end(), entries.links.begin(), entries.links.end());
  for (const std::string& file : entries.files) {
    if (keep && std::ranges::count(*keep, IO::CFiles::FileName(file)) > 0) {
      Engine::EngineLog::Error("排除" + IO::CFiles::FileName(file));
    } else {
      RemoveOrWarn(file, "删除文件异常 : ");
    }
  }
  for (const std::string& folder : entries.directories) DeleteTree(folder, keep);
  if (keep) {
    // A folder that still holds a kept file stays without a warning, since RemoveEmptyDirectory
    // tells of that only by its result.
    FileManager::RemoveEmptyDirectory(path);
  } else {
    RemoveOrWarn(path, "删除文件夹异常 : ");
  }
}

struct TreeCopy {
  const std::string& top;  // of the target
  const Texts& ignoredNames;
  const Texts& ignoredExtensions;
  const FileManager::Progress& progress;

  void Copy(const std::string& source, const std::string& target) const {
    FileManager::CheckDirection(target);
    const IO::DirectoryContent entries(source);
    float index = 0;
    for (const std::string& file : entries.files) {
      // With four files this reports 0, 0.25, 0.5 and 0.75, and it starts again at 0 in each
      // folder.
      if (progress) progress(file, index++ / static_cast<float>(entries.files.size()));
      Logged(file, [&] { IO::CFiles::FileCopy(file, target + "/" + IO::CFiles::FileName(file), true); });
    }
    for (const std::string& folder : entries.directories) {
      if (!IsLeftOut(folder)) Logged(folder, [&] { Copy(folder, target + "/" + IO::CFiles::FileName(folder)); });
    }
    for (const std::string& link : entries.links) {  // as links: following one might never end
      // copy_symlink fails where the target name exists, so such a link is logged and the old
      // entry stays.
      if (!IsLeftOut(link)) Logged(link, [&] { fs::copy_symlink(link, target + "/" + IO::CFiles::FileName(link)); });
    }
  }

  bool IsLeftOut(const std::string& folder) const {
    const Text extension = FileManager::GetExtension(folder);
    const auto names = [&](const std::string& ignored) { return extension == LowerCased(ignored); };
    // When the target lies in the source, as in copying /a to /a/b, the walk can meet its own
    // output; leaving out `top` keeps it from copying that into itself without end. Files are not
    // tested, so both ignore lists touch only folders and links.
    return AreSameFile(folder, top) || std::ranges::count(ignoredNames, IO::CFiles::FileName(folder)) > 0 ||
           std::ranges::any_of(ignoredExtensions, names);
  }

  // Catches for a single entry, so its siblings still get copied. An error in listing the topmost
  // folder happens outside such a step and reaches the caller of CopyDir.
  static void Logged(const std::string& path, const std::function<void()>& step) {
    try {
      step();
    } catch (const std::exception& error) {
      Engine::EngineLog::Error("CopyDir : " + std::string(error.what()) + " - " + path);
    }
  }
};

}  // namespace

void FileManager::DelFile(const std::string& path) {
  IO::CFiles::DeleteFile(path);
}

void FileManager::DelDir(const std::string& path) {
  DeleteTree(WithoutEndSeparator(path), nullptr);
}

void FileManager::DelDirExceptFile(const std::string& path, const Texts& ignoreFile) {
  DeleteTree(WithoutEndSeparator(path), &ignoreFile);
}

void FileManager::DelDirExceptFile(const std::string& path, const std::string& ignoreFile) {
  DelDirExceptFile(path, Texts{ignoreFile});
}

bool FileManager::RemoveEmptyDirectory(const std::string& directoryName) {
  if (directoryName.empty()) throw ArgumentError("Directory name is invalid.");
  try {
    // fs::remove would take away the link itself, though the folder behind it may be full.
    if (IsLink(WithoutEndSeparator(directoryName))) return false;
    for (const std::string& folder : IO::DirectoryContent(directoryName).directories) RemoveEmptyDirectory(folder);
    std::error_code stillHoldsSomething;
    // The subfolders have gone first where they could, so a tree of nothing but empty folders
    // vanishes whole. A file anywhere makes fs::remove fail for the folders above it, and they
    // stay.
    return fs::remove(directoryName, stillHoldsSomething);
  } catch (const IOError&) {
    return false;
  }
}

void FileManager::CopyFile(const std::string& path, const std::string& tarPath) {
  if (!IsFileExists(path)) return;
  // A file that stands where the target's folder must be is deleted.
  if (AreSameFile(path, fs::path(tarPath).parent_path())) {
    throw ArgumentError("CopyFile : writing " + tarPath + " would delete " + path);
  }
  CheckFileSavePath(tarPath);
  IO::CFiles::FileCopy(path, tarPath, true);
}

void FileManager::CopyDir(const std::string& srcDir, const std::string& targetDir, bool isDeleteTargetDir,
                          const Texts& ignoreCopyFolderName, const Texts& ignoreCopyExName, const Progress& progress) {
  if (!IsDirectoryExists(srcDir)) return;
  if (isDeleteTargetDir) {
    // Must come before DelDir: with /a/b/c as the source and /a/b as the target, the deletion
    // would take the source along.
    if (IsOrLiesIn(srcDir, targetDir))
      throw ArgumentError("CopyDir : deleting " + targetDir + " would delete " + srcDir);
    DelDir(targetDir);
  }
  TreeCopy{targetDir, ignoreCopyFolderName, ignoreCopyExName, progress}.Copy(srcDir, targetDir);
}

void FileManager::CopyDir(const std::string& srcDir, const std::string& targetDir, bool isDeleteTargetDir,
                          const Progress& progress) {
  CopyDir(srcDir, targetDir, isDeleteTargetDir, {}, {}, progress);
}

void FileManager::MoveFolder(const std::string& orgPath, const std::string& tarPath) {
  if (!IsDirectoryExists(orgPath)) return;
  CheckDirection(tarPath);
  IO::CFiles::Move(orgPath, tarPath);
}

void FileManager::MoveFile(const std::string& orgPath, const std::string& tarPath) {
  if (!IO::CFiles::FileExists(orgPath) || AreSameFile(orgPath, tarPath)) return;
  std::error_code error;
  fs::rename(orgPath, tarPath, error);
  if (!error) return;
  // A rename can't cross file systems, so only then is the file copied; the original goes after
  // the copy has returned without an error.
  if (error != std::errc::cross_device_link) throw IOError(error.message() + ": " + tarPath);
  IO::CFiles::FileCopy(orgPath, tarPath, true);
  DelFile(orgPath);
}

}  // namespace QuarnCore::Client::Tools
