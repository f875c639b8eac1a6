#include "io/files/cfiles.h"

#include <algorithm>
#include <filesystem>

#include "core/collections/array.h"
#include "core/text/text_bytes.h"
#include "core/text/text_utils.h"
#include "io/files/directory_content.h"
#include "io/files/file_stream.h"
#include "io/memory_streams.h"

namespace QuarnCore::IO {

namespace {

namespace fs = std::filesystem;

void CheckFileStep(const std::error_code& error, const char* action, const std::string& path) {
  if (error) throw IOError(std::string("Can not ") + action + " " + path + " : " + error.message());
}

std::string PatternsOf(std::string_view list, bool directories) {
  std::string patterns;
  for (std::string_view entry : CUtils::Split(list, ';')) {
    if (entry.empty() || entry.ends_with('/') != directories) continue;
    if (directories) entry.remove_suffix(1);
    (patterns += entry) += ';';
  }
  return patterns;
}

// Full paths; a missing directory holds nothing.
DirectoryContent ContentOf(const std::string& dir) {
  return CFiles::DirectoryExists(dir) ? DirectoryContent(CFiles::FullPath(dir)) : DirectoryContent();
}

struct TreeCopy {
  void Copy(const std::string& source, const std::string& target, bool deep) const {
    const DirectoryContent content = ContentOf(source);
    CFiles::CreateDir(target);
    for (const std::string& file : content.files) {
      if (!filter || filter(file)) CFiles::FileCopy(file, target + "/" + CFiles::FileName(file), overwrite);
      if (progress) progress->IncrementAndGet();
    }
    if (!deep) return;
    for (const std::string& dir : content.directories) {
      std::error_code missing;
      if (!fs::equivalent(dir, top_target, missing)) Copy(dir, target + "/" + CFiles::FileName(dir), true);
    }
  }

  const std::string& top_target;
  const CFiles::Filter& filter;
  Concurrent::AtomicInteger* progress;
  bool overwrite;
};

// `around` are the real paths of the directories that the walk is in.
void AddThroughLinks(CFiles::FileList& list, const std::string& dir, std::vector<fs::path>& around) {
  const fs::path real = fs::canonical(dir);
  for (const fs::path& outer : around) {
    if (std::ranges::mismatch(real, outer).in1 == real.end())
      throw IOError("A link leads back to where it is : " + dir);
  }
  around.push_back(real);
  DirectoryContent content(dir);
  std::ranges::move(content.files, std::back_inserter(list));
  std::vector<std::string> below;
  std::ranges::merge(content.directories, content.links, std::back_inserter(below));
  for (const std::string& each : below) AddThroughLinks(list, each, around);
  around.pop_back();
}

// By its path below the sources.
bool IsSource(const fs::path& path) {
  const bool is_hidden = std::ranges::any_of(path, [](const fs::path& step) { return step.native().starts_with('.'); });
  const std::string name = path.filename(), kind = path.extension();
  const bool is_copy =
      name.ends_with('~') || name.starts_with('#') || kind == ".bak" || kind == ".orig" || kind == ".swp";
  return !is_hidden && !is_copy && !CUtils::StringEqualsIgnoreCase(path.stem().native(), "readme");
}

// A typed stream that keeps its file alive.
template <class Typed>
Ref<Typed> OpenTyped(const std::string& path, FileStream::Access access, const IExternalizableFactory* codec) {
  struct Both {
    Both(const std::string& path, FileStream::Access access, const IExternalizableFactory* codec)
        : file(path, access), typed(&file, codec) {}
    FileStream file;
    Typed typed;
  };
  const auto both = std::make_shared<Both>(path, access, codec);
  return std::shared_ptr<Typed>(both, &both->typed);
}

}  // namespace

DirectoryContent::DirectoryContent(const std::string& dir) {
  std::error_code error, vanished;
  for (fs::directory_iterator it(dir, error); !error && it != fs::end(it); it.increment(error)) {
    auto& kind = !it->is_directory(vanished) ? files : it->is_symlink(vanished) ? links : directories;
    kind.push_back(it->path());
  }
  CheckFileStep(error, "list", dir);
  for (auto* kind : {&files, &directories, &links}) std::ranges::sort(*kind);
}

FileFilters::FileFilters(std::string_view regex)
    : filter_dir(PatternsOf(regex, true)), filter_file(PatternsOf(regex, false)) {}

bool FileFilters::AcceptFile(const std::string& file) const {
  const fs::path path = CFiles::FullPath(file);
  return filter_dir.Accept(path.parent_path().native()) && filter_file.Accept(path.native());
}

bool FileFilters::AcceptDir(const std::string& dir) const {
  return filter_dir.Accept(CFiles::FullPath(dir));
}

namespace CFiles {

std::string FullPath(const std::string& path) {
  std::error_code error;
  std::string full = fs::absolute(path.empty() ? "." : path, error).lexically_normal();
  CheckFileStep(error, "resolve", path);
  if (full.size() > 1 && full.ends_with('/')) full.pop_back();
  return full;
}

std::string FileName(std::string_view path) {
  return std::string(path.substr(path.rfind('/') + 1));
}

std::string ReplaceSpecialChars(std::string name, char replacement) {
  constexpr std::string_view kSpecial = "/\\:*?\"|";
  const auto special = [&](char letter) { return kSpecial.find(letter) != std::string_view::npos; };
  std::replace_if(name.begin(), name.end(), special, replacement);
  return name;
}

std::string CurrentSubFile(const std::string& suffix) {
  return FullPath(".") + "/" + suffix;
}

std::string GetSuffixPath(const std::string& root, const std::string& path, bool keepDirectorySeparatorChar) {
  std::string suffix = FullPath(path).erase(0, FullPath(root).size());
  if (!keepDirectorySeparatorChar && suffix.starts_with('/')) suffix.erase(0, 1);
  return suffix;
}

bool FileExists(const std::string& path) {
  std::error_code missing;
  return fs::is_regular_file(path, missing);
}

bool DirectoryExists(const std::string& path) {
  std::error_code missing;
  return fs::is_directory(path, missing);
}

int64_t FileLength(const std::string& path) {
  std::error_code missing;
  const uintmax_t length = fs::file_size(path, missing);
  return missing ? 0 : static_cast<int64_t>(length);
}

void ListAllFiles(FileList& list, const std::string& dir, const Filter& filter, bool hierarchy) {
  DirectoryContent content = ContentOf(dir);
  for (std::string& file : content.files) {
    if (!filter || filter(file)) list.push_back(std::move(file));
  }
  if (!hierarchy) return;
  for (const std::string& below : content.directories) ListAllFiles(list, below, filter, true);
}

void ListAllFiles(FileList& list, const std::string& dir, const FileFilters& filter, bool hierarchy) {
  const Filter accepts = [&](const std::string& file) { return filter.AcceptFile(file); };
  ListAllFiles(list, dir, accepts, hierarchy);
}

FileList ListAllFiles(const std::string& dir, const Filter& filter, bool hierarchy) {
  FileList list;
  ListAllFiles(list, dir, filter, hierarchy);
  return list;
}

FileList ListAllFiles(const std::string& dir, const FileFilters& filter, bool hierarchy) {
  FileList list;
  ListAllFiles(list, dir, filter, hierarchy);
  return list;
}

FileList ListSources(const std::string& dir, FileList* passed_over) {
  FileList list;
  std::vector<fs::path> around;
  if (DirectoryExists(dir)) AddThroughLinks(list, FullPath(dir), around);
  const auto sources = std::ranges::stable_partition(
      list, [&](const std::string& file) { return IsSource(GetSuffixPath(dir, file, false)); });
  if (passed_over) passed_over->assign(sources.begin(), sources.end());
  list.erase(sources.begin(), sources.end());
  return list;
}

FileList ListDirectories(const std::string& dir) {
  return ContentOf(dir).directories;
}

void CreateDir(const std::string& dir) {
  std::error_code error;
  if (!dir.empty() && !DirectoryExists(dir)) fs::create_directories(dir, error);
  CheckFileStep(error, "create", dir);
}

void CreateFile(const std::string& file) {
  CreateDir(fs::path(file).parent_path());
}

void FileCopy(const std::string& srcFile, const std::string& dstFile, bool overwrite) {
  CreateFile(dstFile);
  std::error_code error;
  fs::copy_file(srcFile, dstFile, overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::none, error);
  CheckFileStep(error, "copy", srcFile + " to " + dstFile);
}

void DirectoryCopy(const std::string& sourceDirName, const std::string& destDirName, bool copySubDirs,
                   const Filter& filter, Concurrent::AtomicInteger* progress, bool overwrite) {
  if (!DirectoryExists(sourceDirName)) {
    throw IOError("Source directory does not exist or could not be found: " + sourceDirName);
  }
  TreeCopy{destDirName, filter, progress, overwrite}.Copy(sourceDirName, destDirName, copySubDirs);
}

void Move(const std::string& from, const std::string& to) {
  std::error_code error;
  fs::rename(from, to, error);
  CheckFileStep(error, "move", from + " to " + to);
}

bool Delete(const std::string& path) {
  std::error_code error;
  if (!fs::exists(fs::symlink_status(path, error))) return false;
  fs::remove_all(path, error);
  CheckFileStep(error, "delete", path);
  return true;
}

bool DeleteFile(const std::string& path) {
  return FileExists(path) && Delete(path);
}

Ref<ByteArray> ReadAllBytes(const std::string& file) {
  FileStream input(file, FileStream::Access::Read);
  if (input.Length() > INT32_MAX) throw IOError("The file is too large : " + file);
  return IOUtil::ReadExpect(input, static_cast<int32_t>(input.Length()));
}

void WriteAllBytes(const std::string& file, std::span<const uint8_t> content) {
  CreateFile(file);
  ReplaceFile(file, [&](Stream& output) { output.Write(content); });
}

void WriteAllText(const std::string& file, std::string_view content) {
  WriteAllBytes(file, BytesOfText(content));
}

Ref<IInputStream> OpenInputStream(const std::string& file, const IExternalizableFactory* codec) {
  return OpenTyped<InputStream>(file, FileStream::Access::Read, codec);
}

Ref<IOutputStream> OpenOutputStream(const std::string& file, const IExternalizableFactory* codec) {
  return OpenTyped<OutputStream>(file, FileStream::Access::Create, codec);
}

}  // namespace CFiles
}  // namespace QuarnCore::IO
