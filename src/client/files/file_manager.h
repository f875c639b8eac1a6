#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "client/texts/string_tools.h"
#include "core/text/encoding.h"
#include "core/threading/task.h"

namespace QuarnCore::Client::Tools {

// Files and folders by their paths. What the system refuses is an IOError, except where an operation says that it logs
// and goes on. An extension is what follows the last dot of a name, without the dot.
struct FileManager {
  using Bytes = Ref<Array<uint8_t>>;
  using Progress = std::function<void(const std::string& file, float done)>;

  // ---- Tests and reads (file_manager.cpp) ----

  // True for every path on Android while the start-up object says that resources are files: those inside the
  // installed package can't be tested.
  static bool IsFileExists(const std::string& path);
  static bool IsDirectoryExists(const std::string& path);
  static int64_t GetFileSize(const std::string& path);
  // None for a path without a separator, and for a name whose only dot is its first character.
  static Text GetExtension(std::string_view path);

  // A missing file reads as none, or as the empty text. Texts are UTF-8 unless they begin with another byte-order mark.
  static std::optional<Texts> ReadAllLines(const std::string& path);
  static std::string ReadFileText(const std::string& path, bool needUtf8 = true);
  static Bytes ReadFileBytes(const std::string& path);

  // On a pool thread, and so are the callbacks. After an error a callback is not called.
  static Threading::Task<std::optional<Texts>> ReadAllLinesAsync(std::string path);
  static Threading::Task<std::string> ReadFileTextAsync(std::string path, bool needUtf8 = true);
  static Threading::Task<Bytes> ReadFileBytesAsync(std::string path);
  static void ReadAllLinesAsync(std::string path, std::function<void(const std::optional<Texts>&)> callback);
  static void ReadFileTextAsync(std::string path, std::function<void(const std::string&)> callback, bool needUtf8);
  static void ReadFileBytesAsync(std::string path, std::function<void(const Bytes&)> callback);

  // The client has no cipher for files: these read and write nothing.
  static std::string ReadEncryptText(const std::string&) { return ""; }
  static Text ReadEncryptText(const Bytes&) { return std::nullopt; }
  static void SaveEncryptFile(const std::string&, std::string_view) {}
  static void SaveEncryptFile(const std::string&, const Bytes&) {}

  // ---- Writes; all create the file's folder first ----

  // Creates the folder that the path's file lies in. A file in that folder's place is deleted.
  static void CheckFileSavePath(const std::string& path);
  static void CheckDirection(const std::string& path);
  static void SaveFileByCode(const std::string& path, std::string_view content, const TextEncoding& code);
  static void SaveFile(const std::string& path, std::string_view content, bool needUtf8 = true);
  // Appends.
  static void SaveLine(const std::string& path, std::string_view content);
  static void SaveAllLines(const std::string& path, const Texts& lines);
  static void SaveBytes(const std::string& path, std::span<const uint8_t> bytes);

  // ---- Listings, by name within each folder, files before subfolders (file_listings.cpp) ----
  // A missing folder gives none, or an empty list where there is no none. Links to folders are not entered.

  // Ignoring case; all files for an empty `exName`.
  static std::optional<Texts> GetAllFiles(const std::string& path, const std::string& exName = "");
  // The extension is compared exactly, the folders' names ignoring case.
  static std::optional<Texts> GetAllFilesExcept(const std::string& path, const std::string& exName,
                                                const Texts& excludFolderName = {});
  // These two turn the caller's extensions into lower case. For the second a missing folder is an error.
  static std::optional<Texts> GetAllFilesIncludeList(const std::string& path, Texts& exName);
  static Texts GetAllFilesExceptList(const std::string& path, Texts& exName, const Texts& excludFolderName = {});
  static std::optional<Texts> GetSubFolders(const std::string& path);
  static Texts GetSubFiles(const std::string& path, const std::string& exName);
  static Texts GetSubFilesExcept(const std::string& path, const std::string& exName);

  // ---- Deletes, copies and moves (file_moves.cpp) ----

  static void DelFile(const std::string& path);
  // These log what they can't delete, and go on. A symbolic link is removed and never entered.
  static void DelDir(const std::string& path);
  static void DelDirExceptFile(const std::string& path, const Texts& ignoreFile);
  static void DelDirExceptFile(const std::string& path, const std::string& ignoreFile);
  // Removes every folder of the tree that holds no file. True when the top one went too.
  static bool RemoveEmptyDirectory(const std::string& directoryName);

  static void CopyFile(const std::string& path, const std::string& tarPath);
  // Logs what it can't copy, and goes on. The two lists name folders to leave out; so is a target that lies in the
  // source. Deleting a target that is or holds the source is an ArgumentError.
  static void CopyDir(const std::string& srcDir, const std::string& targetDir, bool isDeleteTargetDir,
                      const Texts& ignoreCopyFolderName, const Texts& ignoreCopyExName, const Progress& progress);
  static void CopyDir(const std::string& srcDir, const std::string& targetDir, bool isDeleteTargetDir,
                      const Progress& progress = nullptr);
  // The target must be missing or empty.
  static void MoveFolder(const std::string& orgPath, const std::string& tarPath);
  static void MoveFile(const std::string& orgPath, const std::string& tarPath);
};

}  // namespace QuarnCore::Client::Tools
