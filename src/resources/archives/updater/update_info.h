#pragma once

#include <functional>
#include <string>

#include "resources/archives/updater/remote_file_info.h"
#include "resources/http/uri.h"

namespace QuarnCore::MPQ::Updater {

// What an update would have to fetch, found without touching a file.
class UpdateInfo {
 public:
  // May change the list.
  using BeforeCheck = std::function<void(FileRecords& list)>;
  using CheckVaild = std::function<bool(const RemoteFileInfo& inf)>;

  UpdateInfo(Http::Uri remote_version_url, std::string version_suffix, std::string local_save_root,
             std::string local_bundle_root, BeforeCheck beforeCheck = nullptr, CheckVaild checkVaild = nullptr);

  // Fetches the list and makes the sums, on the caller's thread. Every failure is raised; a list in neither form is a
  // FormatError.
  void run();
  bool exist_bundle(const RemoteFileInfo& inf) const { return ExistsInBundle(bundleFiles, inf); }
  int64_t NeedDownload() const { return TotalDownloadBytes - CurrentDownloadBytes; }

  Http::Uri RemoteVersionURL;
  std::string VersionSuffix;
  std::string LocalSaveRoot;
  std::string LocalBundleRoot;
  int64_t TotalDownloadBytes = 0;
  int64_t CurrentDownloadBytes = 0;
  std::string VersionText;

 private:
  FileRecords PlaceEntries();

  CheckVaild mOnCheckVaild;
  BeforeCheck mBeforeCheck;
  FileMap bundleFiles;
};

}  // namespace QuarnCore::MPQ::Updater
