#include "resources/archives/updater/update_info.h"

#include "core/errors.h"
#include "resources/archives/updater/version_list.h"

namespace QuarnCore::MPQ::Updater {

UpdateInfo::UpdateInfo(Http::Uri remote_version_url, std::string version_suffix, std::string local_save_root,
                       std::string local_bundle_root, BeforeCheck beforeCheck, CheckVaild checkVaild)
    : RemoteVersionURL(std::move(remote_version_url)),
      VersionSuffix(std::move(version_suffix)),
      LocalSaveRoot(std::move(local_save_root)),
      LocalBundleRoot(std::move(local_bundle_root)),
      mOnCheckVaild(std::move(checkVaild)),
      mBeforeCheck(std::move(beforeCheck)) {}

FileRecords UpdateInfo::PlaceEntries() {
  FileRecords records;
  const auto place = [&](const std::string& key, const std::string& md5, int64_t size, const Text& user) {
    const Placement places(LocalBundleRoot, LocalSaveRoot, key, md5, size, user);
    const bool bundled = places.InBundle();
    if (bundled) bundleFiles.Put(key, places.bundled);
    records.push_back(bundled ? places.bundled : places.saved);
  };
  if (!VersionList::TryForEachVersionTextEntrys(VersionText, place)) {
    throw FormatError("CHECK_VERSION : Begin End \n" + VersionText);
  }
  return records;
}

void UpdateInfo::run() {
  VersionText = VersionList::FetchVersionText(RemoteVersionURL);
  FileRecords records = PlaceEntries();
  if (mBeforeCheck) mBeforeCheck(records);

  ListedFiles listed;
  for (const Ref<RemoteFileInfo>& record : records) {
    if (bundleFiles.ContainsKey(record->key) || (mOnCheckVaild && !mOnCheckVaild(*record))) continue;
    if (listed.Add(record) != ListedFiles::Kind::Archive) TotalDownloadBytes += record->size;
  }
  for (const Ref<RemoteFileInfo>& record : listed.Downloadable()) {
    CurrentDownloadBytes += exist_bundle(*record) || listed.IsUnpacked(*record) ? record->size : record->LocalLength();
  }
}

}  // namespace QuarnCore::MPQ::Updater
