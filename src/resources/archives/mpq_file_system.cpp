/*
 * Loads package archives into one index from key to entry, with a directory tree beside it for
 * listing. Loading goes folder by folder: the key list is read first, then each archive's entries
 * are filtered by it and offered to putEntry, which decides between rivals by date. Reading looks
 * the key up in the index and lets the entry fetch its bytes from the archive it refers to.
 */
#include "resources/archives/mpq_file_system.h"

#include <cstdio>

#include "core/collections/array.h"
#include "core/text/encoding.h"
#include "core/text/text_utils.h"
#include "io/files/cfiles.h"
#include "resources/archives/updater/mpq_updater.h"

namespace QuarnCore::MPQ {
namespace {

Ref<MPQStream> OpenArchive(const std::string& file, EntryList& entries) {
  const auto archive = New<MPQStream>(file);
  if (!archive->initEntrys(entries)) throw IOError("Cannot Init MPQ file : " + archive->MPQFile());
  return archive;
}

}  // namespace

// Each folder is filtered by its own ".dir" alone; the list of the folder above is not passed
// down.
bool MPQFileSystem::Init(const std::string& mpq_dir) {
  if (!IO::CFiles::DirectoryExists(mpq_dir)) return false;
  LoadArchivesAmong(IO::CFiles::ListAllFiles(mpq_dir, false), mpq_dir);
  return std::ranges::all_of(IO::CFiles::ListDirectories(mpq_dir), [this](const auto& below) { return Init(below); });
}

bool MPQFileSystem::Init(const Updater::MPQUpdater& updater) {
  LoadArchivesAmong(updater.GetAllFiles(), updater.LocalSaveRoot());
  return true;
}

void MPQFileSystem::LoadArchivesAmong(const std::vector<std::string>& files, const std::string& folder) {
  const KeyList current = LoadDir(folder + "/.dir");
  for (const std::string& file : files) {
    if (Updater::HasSuffix(file, Updater::MPQUpdater::MPQ_EXT)) LoadMPQ(file, current);
  }
}

// A missing file and an empty one both give an empty list, which LoadMPQ takes as "no filter", not
// as "nothing is current".
MPQFileSystem::KeyList MPQFileSystem::LoadDir(const std::string& dir_file) {
  KeyList keys;
  const std::string text = IO::CFiles::FileExists(dir_file) ? CUtils::ReadAllText(dir_file) : "";
  if (text.empty()) return keys;
  CUtils::ProcessAllLines(text, [&](const std::string& line) {
    // Lines that differ only in the blanks around them collide here, and so do two blank lines.
    keys.Add(std::string(CUtils::Trim(line)), line);
    return std::string();
  });
  return keys;
}

bool MPQFileSystem::LoadMPQ(const std::string& fileinfo, const KeyList& dir) {
  EntryList entries;
  mpq_files.push_back(OpenArchive(fileinfo, entries));
  for (const Ref<MPQFileEntry>& entry : entries) {
    if (dir.Count() == 0 || dir.ContainsKey(entry->key)) {
      putEntry(entry);
    } else {
      std::printf("MPQFileSystem : 目录里已经不存在但是老的MPQ里存在: ignore entry \"%s\" not exist in .dir file!!!\n",
                  entry->key.c_str());
    }
  }
  return true;
}

EntryList MPQFileSystem::LoadEntries(const std::string& fileinfo) {
  EntryList entries;
  // The returned entries hold the archive open. It isn't in mpq_files, so Dispose doesn't close
  // it.
  OpenArchive(fileinfo, entries);
  return entries;
}

bool MPQFileSystem::putEntry(const Ref<MPQFileEntry>& re) {
  const Ref<MPQFileEntry> present = FindEntry(re->key);
  // With 100 present, another 100 is turned away and 101 replaces it. Index and tree change
  // together below, so they name the same entry.
  if (present && present->f_date >= re->f_date) return false;
  indexer.Put(re->key, re);
  dir_root.File(re);
  return true;
}

void MPQFileSystem::Dispose() {
  indexer.Clear();
  // Dropping the references would not be enough: the tree's entries still hold the archives.
  // Closing them makes later reads through such entries fail.
  for (const Ref<MPQStream>& archive : std::exchange(mpq_files, {})) archive->Dispose();
}

IO::LoadTask MPQFileSystem::GetEntryDataAsync(const Ref<MPQFileEntry>& e) {
  // The task captures its own reference, so the entry and its archive outlive the caller's.
  return e ? IO::LoadTask::Run([e] { return e->GetFileData(); }) : IO::LoadTask::FromResult(nullptr);
}

void MPQFileSystem::GetEntryDataAsync(const Ref<MPQFileEntry>& e, DataCallback cb) {
  if (!e) return cb(nullptr, nullptr);
  Threading::RunOnPool([e, cb = std::move(cb)] {
    try {
      cb(e->GetFileData(), nullptr);
    } catch (...) {
      // The caller has long moved on, so the error travels as an argument, with null for the data.
      cb(nullptr, std::current_exception());
    }
  });
}

std::unique_ptr<MPQStream::EntryStream> MPQFileSystem::OpenEntryStream(const Ref<MPQFileEntry>& e) {
  return e ? e->fs->OpenStream(e) : nullptr;
}

// False means only that there is no such entry, and `data` is null then. A failed read throws.
bool MPQFileSystem::TryLoad(const std::string& path, Ref<IO::ByteArray>& data) {
  data = GetData(path);
  return data != nullptr;
}

bool MPQFileSystem::TryOpen(const std::string& path, IO::OpenStream& stream) {
  stream = OpenStream(path);
  return stream != nullptr;
}

// Lists bare file names without sub-folders. An empty directory gives true and an empty array; for
// an unknown one `names` is left alone.
bool MPQFileSystem::TryList(const std::string& path, Ref<Array<std::string>>& names) {
  const MPQDirectoryInfo* directory = GetDirectory(path);
  if (!directory) return false;
  std::vector<std::string> found;
  for (const MPQFileInfo* file : directory->GetFiles()) found.push_back(file->Name());
  names = New<Array<std::string>>(found);
  return true;
}

MPQResourceLoader::MPQResourceLoader(const std::string& root, Ref<MPQFileSystem> fs) : DefaultResourceLoader(root) {
  SetMPQ(std::move(fs));
}

}  // namespace QuarnCore::MPQ
