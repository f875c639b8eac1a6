#pragma once

#include <exception>
#include <functional>
#include <string>

#include "files/default_resource_loader.h"
#include "resources/archives/mpq_directory.h"

namespace QuarnCore::MPQ {

namespace Updater {
class MPQUpdater;
}

// A read-only file system over package archives. Of entries with one key the newest serves, and of equally new ones
// the first that was loaded. A folder's key list ".dir", unless it is empty, names the keys that are still current.
//
// Loading comes first, on one thread; afterwards any threads read. An archive that cannot be loaded is an IOError,
// and those before it stay.
class MPQFileSystem final : public IO::IResourceSource {
 public:
  using KeyList = HashMap<std::string, std::string>;
  using DataCallback = std::function<void(const Ref<IO::ByteArray>& data, const std::exception_ptr& error)>;

  static constexpr char DirectorySeparatorChar = DirectoryTree::kSeparator;

  // ---- Loading ----

  // The archives of the folder by name, then those of each sub-folder. False when there is no such folder.
  bool Init(const std::string& mpq_dir);
  // The archives that the updater's last run has left.
  bool Init(const Updater::MPQUpdater& updater);
  // From trimmed line to line; a line that comes twice is a DuplicateKeyError.
  static KeyList LoadDir(const std::string& dir_file);
  bool LoadMPQ(const std::string& fileinfo, const KeyList& dir = {});
  // Without registering them.
  static EntryList LoadEntries(const std::string& fileinfo);
  // False when the entry that is there stays.
  bool putEntry(const Ref<MPQFileEntry>& re);
  // Closes the archives and forgets the keys. The directory tree stays.
  void Dispose();

  // ---- Reading: none for no entry ----

  Ref<MPQFileEntry> FindEntry(std::string_view path) const { return indexer.Get(path); }
  EntryList ListEntrys() const { return {indexer.Values().begin(), indexer.Values().end()}; }
  const MPQDirectoryInfo& RootDirectory() const { return dir_root.Root(); }
  const MPQDirectoryInfo* GetDirectory(std::string_view fullPath) const { return dir_root.Find(fullPath); }

  static Ref<IO::ByteArray> GetEntryData(const Ref<MPQFileEntry>& e) { return e ? e->GetFileData() : nullptr; }
  static IO::LoadTask GetEntryDataAsync(const Ref<MPQFileEntry>& e);
  // Calls back on a pool thread, or at once for no entry. A callback that raises an error is called again with it.
  static void GetEntryDataAsync(const Ref<MPQFileEntry>& e, DataCallback cb);
  static std::unique_ptr<MPQStream::EntryStream> OpenEntryStream(const Ref<MPQFileEntry>& e);

  Ref<IO::ByteArray> GetData(std::string_view name) const { return GetEntryData(FindEntry(name)); }
  IO::LoadTask GetDataAsync(std::string_view name) const { return GetEntryDataAsync(FindEntry(name)); }
  void GetDataAsync(std::string_view name, DataCallback cb) const { GetEntryDataAsync(FindEntry(name), std::move(cb)); }
  auto OpenStream(std::string_view name) const { return OpenEntryStream(FindEntry(name)); }

  // ---- As a source of the resource loaders ----

  bool Exist(const std::string& path) override { return indexer.ContainsKey(path); }
  bool TryLoad(const std::string& path, Ref<IO::ByteArray>& data) override;
  bool TryOpen(const std::string& path, IO::OpenStream& stream) override;
  bool TryList(const std::string& path, Ref<Array<std::string>>& names) override;

  // ---- Older spellings ----

  bool init(const auto& source) { return Init(source); }
  auto findEntry(std::string_view path) const { return FindEntry(path); }
  auto getData(std::string_view name) const { return GetData(name); }
  auto getDataAsync(std::string_view name, auto... cb) const { return GetDataAsync(name, std::move(cb)...); }
  auto openStream(std::string_view name) const { return OpenStream(name); }
  static auto getEntryData(const Ref<MPQFileEntry>& e) { return GetEntryData(e); }
  static auto getEntryDataAsync(const Ref<MPQFileEntry>& e, auto... cb) {
    return GetEntryDataAsync(e, std::move(cb)...);
  }
  static auto openEntryStream(const Ref<MPQFileEntry>& e) { return OpenEntryStream(e); }

 private:
  void LoadArchivesAmong(const std::vector<std::string>& files, const std::string& folder);

  HashMap<std::string, Ref<MPQFileEntry>> indexer;
  // Every one that was loaded: entries of a file that is loaded twice stay with the first.
  std::vector<Ref<MPQStream>> mpq_files;
  DirectoryTree dir_root;
};

// Sets the root and the archive of all default loaders.
class MPQResourceLoader : public IO::DefaultResourceLoader {
 public:
  MPQResourceLoader(const std::string& root, Ref<MPQFileSystem> fs);
};

}  // namespace QuarnCore::MPQ
