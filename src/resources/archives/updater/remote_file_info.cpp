#include "resources/archives/updater/remote_file_info.h"

#include <strings.h>

#include "files/join_inside.h"
#include "io/files/cfiles.h"
#include "resources/archives/updater/mpq_updater.h"

namespace QuarnCore::MPQ::Updater {
namespace {

// Unlike the kind of an entry, this knows the suffix in lower case only.
std::string_view WithoutPackageSuffix(std::string_view name) {
  if (name.ends_with(MPQUpdater::ZIP_EXT)) name.remove_suffix(MPQUpdater::ZIP_EXT.size());
  return name;
}

}  // namespace

std::string PathOfKey(const std::string& root, std::string_view key) {
  key.remove_prefix(std::min(key.find_first_not_of(MPQUpdater::Separator), key.size()));
  return IO::JoinInside(IO::CFiles::FullPath(root), key);
}

bool HasSuffix(std::string_view text, std::string_view suffix) {
  return text.size() >= suffix.size() &&
         strncasecmp(text.data() + text.size() - suffix.size(), suffix.data(), suffix.size()) == 0;
}

RemoteFileInfo::RemoteFileInfo(std::string md5, int64_t size, std::string key, std::string file, Text userdata)
    : md5(std::move(md5)), size(size), key(std::move(key)), file(std::move(file)), userdata(std::move(userdata)) {}

bool RemoteFileInfo::Exists() const {
  return IO::CFiles::FileExists(file);
}

int64_t RemoteFileInfo::LocalLength() const {
  return IO::CFiles::FileLength(file);
}

Placement::Placement(const std::string& bundle_root, const std::string& save_root, const std::string& key,
                     const std::string& md5, int64_t size, const Text& userdata)
    : bundled(New<RemoteFileInfo>(md5, size, key, PathOfKey(bundle_root, key), userdata)),
      saved(New<RemoteFileInfo>(md5, size, key, PathOfKey(save_root, key), userdata)) {}

bool ExistsInBundle(const FileMap& bundleFiles, const RemoteFileInfo& inf) {
  const Ref<RemoteFileInfo> bundled = bundleFiles.Get(WithoutPackageSuffix(inf.key));
  return bundled && bundled->Exists();
}

ListedFiles::Kind ListedFiles::Add(const Ref<RemoteFileInfo>& record) {
  const Kind kind = HasSuffix(record->key, MPQUpdater::ZIP_EXT)   ? Kind::Package
                    : HasSuffix(record->key, MPQUpdater::MPQ_EXT) ? Kind::Archive
                                                                  : Kind::Plain;
  _all_files.Put(record->file, record);
  (kind == Kind::Package ? _zip_files : kind == Kind::Archive ? _mpq_files : _bin_files).Put(record->file, record);
  return kind;
}

FileRecords ListedFiles::Downloadable() const {
  FileRecords records(_zip_files.Values().begin(), _zip_files.Values().end());
  records.insert(records.end(), _bin_files.Values().begin(), _bin_files.Values().end());
  return records;
}

Ref<RemoteFileInfo> ListedFiles::ArchiveOf(const RemoteFileInfo& package) const {
  return _mpq_files.Get(WithoutPackageSuffix(package.file));
}

bool ListedFiles::IsUnpacked(const RemoteFileInfo& package) const {
  const Ref<RemoteFileInfo> archive = ArchiveOf(package);
  return archive && archive->IsCompletion();
}

}  // namespace QuarnCore::MPQ::Updater
