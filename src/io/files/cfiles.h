#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/text/string_filters.h"
#include "core/threading/atomic_number.h"
#include "core/values.h"

namespace QuarnCore {
template <class T>
class Array;
}

// Files and directories are named by their paths; a relative one is taken from the current directory.
namespace QuarnCore::IO {

class IExternalizableFactory;
class IInputStream;
class IOutputStream;

// Chooses files by a list of patterns as StringFilters takes them. A pattern that ends with "/" is tried on the full
// path of a directory, any other on that of a file.
class FileFilters {
 public:
  explicit FileFilters(std::string_view regex);

  // The file and the directory that holds it both pass.
  bool AcceptFile(const std::string& file) const;
  bool AcceptDir(const std::string& dir) const;

 private:
  StringFilters filter_dir;
  StringFilters filter_file;
};

// Every failure of the file system is an IOError that names the path.
namespace CFiles {

// Takes a file's full path. An empty filter takes every file.
using Filter = std::function<bool(const std::string& file)>;
using FileList = std::vector<std::string>;

// ---- Paths ----

// Absolute, without "." and ".." segments and without a slash at its end.
std::string FullPath(const std::string& path);
// What follows the last slash.
std::string FileName(std::string_view path);
inline bool FileEquals(const std::string& a, const std::string& b) {
  return FullPath(a) == FullPath(b);
}
// Replaces / \ : * ? " and |.
std::string ReplaceSpecialChars(std::string name, char replacement = '-');
std::string CurrentSubFile(const std::string& suffix);
inline std::string CurrentSubDir(const std::string& suffix) {
  return CurrentSubFile(suffix);
}
// The full path of what lies below `root`, without as many characters as the root's has.
std::string GetSuffixPath(const std::string& root, const std::string& path, bool keepDirectorySeparatorChar = true);

// ---- Looking ----

bool FileExists(const std::string& path);
bool DirectoryExists(const std::string& path);
// 0 when there is no such file.
int64_t FileLength(const std::string& path);

// Full paths: the files of a directory by name, then those of each subdirectory. A missing directory has none. A link
// to a directory is not followed.
void ListAllFiles(FileList& list, const std::string& dir, const Filter& filter, bool hierarchy = true);
void ListAllFiles(FileList& list, const std::string& dir, const FileFilters& filter, bool hierarchy = true);
FileList ListAllFiles(const std::string& dir, const Filter& filter, bool hierarchy = true);
FileList ListAllFiles(const std::string& dir, const FileFilters& filter, bool hierarchy = true);
// Templates, or a filter that captures nothing would be taken for the flag.
template <std::same_as<bool> Flag = bool>
void ListAllFiles(FileList& list, const std::string& dir, Flag hierarchy = true) {
  ListAllFiles(list, dir, Filter(), hierarchy);
}
template <std::same_as<bool> Flag = bool>
FileList ListAllFiles(const std::string& dir, Flag hierarchy = true) {
  return ListAllFiles(dir, Filter(), hierarchy);
}
// Those that people have written for a packer, also behind links to directories. A link that leads back to where it
// stands is an IOError. Hidden files and folders, an editor's copies and READMEs go to `passed_over`.
FileList ListSources(const std::string& dir, FileList* passed_over = nullptr);
// The directories directly in one, in the same way.
FileList ListDirectories(const std::string& dir);

// ---- Changing ----

// With every missing directory above it.
void CreateDir(const std::string& dir);
// The directory that the file would lie in; not the file.
void CreateFile(const std::string& file);
void FileCopy(const std::string& srcFile, const std::string& dstFile, bool overwrite);
// `progress` counts every file of the source, also those that the filter leaves out. A target
// that lies inside the source is not itself copied.
void DirectoryCopy(const std::string& sourceDirName, const std::string& destDirName, bool copySubDirs = true,
                   const Filter& filter = nullptr, Concurrent::AtomicInteger* progress = nullptr,
                   bool overwrite = false);
// Gives a file or directory another name, in one step. A file of that name is replaced.
void Move(const std::string& from, const std::string& to);
// A file, or a directory with everything in it. False when there is neither.
bool Delete(const std::string& path);
// The same for a file alone.
bool DeleteFile(const std::string& path);

// ---- Content ----

Ref<Array<uint8_t>> ReadAllBytes(const std::string& file);
// Creates the file's directory, and puts the content in place whole or not at all (see ReplaceFile).
void WriteAllBytes(const std::string& file, std::span<const uint8_t> content);
void WriteAllText(const std::string& file, std::string_view content);

// Disposing the stream closes the file. The writer empties a file that exists.
Ref<IInputStream> OpenInputStream(const std::string& file, const IExternalizableFactory* codec = nullptr);
Ref<IOutputStream> OpenOutputStream(const std::string& file, const IExternalizableFactory* codec = nullptr);

// ---- Older spellings ----

inline void listAllFiles(FileList& list, const std::string& dir, const Filter& filter = nullptr) {
  ListAllFiles(list, dir, filter);
}
inline FileList listAllFiles(const std::string& dir, const Filter& filter = nullptr) {
  return ListAllFiles(dir, filter);
}
inline constexpr auto& createDir = CreateDir;
inline constexpr auto& createFile = CreateFile;
inline constexpr auto& fileEquals = FileEquals;

}  // namespace CFiles
}  // namespace QuarnCore::IO
