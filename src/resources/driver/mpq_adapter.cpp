/*
 * Makes a package updater that is initialised but not started. Before that it asks the platform
 * service for the space at the save root, on the calling thread. SetDirver therefore belongs
 * before this call, as a service set later has not been asked.
 */
#include "resources/driver/mpq_adapter.h"

#include "io/files/cfiles.h"
#include "resources/archives/updater/mpq_updater.h"

namespace QuarnCore::Hollen3D::Impl {

Ref<MPQ::Updater::MPQUpdater> HollenDriver::CreateMPQUpdater(const std::optional<Http::Uri>& remote_version_url,
                                                             const std::vector<std::string>& remote_version_prefix,
                                                             const std::string& version_suffix,
                                                             const std::string& local_save_root,
                                                             const std::string& local_bundle_root, bool validate_md5,
                                                             Ref<MPQ::Updater::MPQUpdaterListener> listener) {
  // A platform may learn these on the main thread only, and keeps them for the updater's.
  Platform()->GetAvaliableSpace(IO::CFiles::FullPath(local_save_root));
  // Both results are dropped on purpose: the calls matter for what the service may remember, so
  // they must not be removed as unused. The dummy just answers INT64_MAX.
  Platform()->GetTotalSpace(IO::CFiles::FullPath(local_save_root));
  const auto updater = New<MPQ::Updater::MPQUpdater>();
  updater->Init(remote_version_url, remote_version_prefix, version_suffix, local_save_root, local_bundle_root,
                validate_md5, std::move(listener));
  return updater;
}

}  // namespace QuarnCore::Hollen3D::Impl
