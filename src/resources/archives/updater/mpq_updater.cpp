#include "resources/archives/updater/mpq_updater.h"

#include "core/cutils.h"
#include "core/text/encoding.h"
#include "core/threading/thread_name.h"
#include "io/files/cfiles.h"
#include "resources/archives/updater/run_task.h"

namespace QuarnCore::MPQ::Updater {
namespace {

std::string LocalCopyOfList(const std::string& save_root, const std::string& version_suffix) {
  return IO::CFiles::FullPath(IO::CFiles::FullPath(save_root) + MPQUpdater::Separator + version_suffix);
}

}  // namespace

bool MPQUpdater::CheckNeedUpdate(const Http::Uri& remote_version_url, const std::string& version_suffix,
                                 const std::string& local_save_root) {
  const std::string copy = LocalCopyOfList(local_save_root, version_suffix);
  const std::string remote = FetchVersionText(remote_version_url);
  return !IsLineForm(remote) || !IO::CFiles::FileExists(copy) || remote != CUtils::ReadAllText(copy);
}

UpdateInfo MPQUpdater::CheckNeedUpdate(const Http::Uri& remote_version_url, const std::string& version_suffix,
                                       const std::string& local_save_root, const std::string& local_bundle_root,
                                       UpdateInfo::BeforeCheck beforeCheck, UpdateInfo::CheckVaild checkVaild) {
  UpdateInfo info(remote_version_url, version_suffix, local_save_root, local_bundle_root, std::move(beforeCheck),
                  std::move(checkVaild));
  info.run();
  return info;
}

MPQUpdater::MPQUpdater() : log(Log::LoggerFactory::GetLogger("MPQUpdater")) {
  driver = MPQDriverFactory::Instance().CreateDriver(*this);
}

MPQUpdater::~MPQUpdater() {
  Dispose();
}

void MPQUpdater::Init(const std::vector<std::string>& remote_version_prefix, const std::string& version_suffix,
                      const std::string& local_save_root, const std::string& local_bundle_root, bool validate_md5,
                      Ref<MPQUpdaterListener> listener) {
  Init(std::nullopt, remote_version_prefix, version_suffix, local_save_root, local_bundle_root, validate_md5,
       std::move(listener));
}

void MPQUpdater::Init(const std::optional<Http::Uri>& remote_version_url,
                      const std::vector<std::string>& remote_version_prefix, const std::string& version_suffix,
                      const std::string& local_save_root, const std::string& local_bundle_root, bool validate_md5,
                      Ref<MPQUpdaterListener> listener) {
  if (remote_version_prefix.empty()) throw ArgumentError("remote_version_prefix length is 0 !!!");
  if (IO::CFiles::FileEquals(local_save_root, local_bundle_root)) {
    throw ArgumentError("save root cannot be bundle root !!!");
  }
  version_url = remote_version_url ? *remote_version_url : Http::Uri(remote_version_prefix[0] + "/" + version_suffix);
  try {
    IO::CFiles::CreateDir(local_save_root);
  } catch (const IOError&) {
    // A run makes the folders that it needs, and reports when it can't.
  }
  save_root = IO::CFiles::FullPath(local_save_root);
  bundle_root = IO::CFiles::FullPath(local_bundle_root);
  version_file = LocalCopyOfList(save_root, version_suffix);
  url_roots = remote_version_prefix;
  this->listener = std::move(listener);
  is_check_md5 = validate_md5;
  DownloadTimeoutSEC = 30;
}

void MPQUpdater::Start() {
  if (!version_url) throw InvalidOperationError("The updater is not initialised");
  if (is_running && !end_told_) return;
  if (workthread.joinable()) workthread.join();
  end_told_ = is_done = false;
  is_running = true;
  workthread = std::thread(&MPQUpdater::Run, this);
}

void MPQUpdater::Run() {
  Threading::NameThisThread("MPQUpdater");
  log->Guarded([this] {
    {
      const std::lock_guard guard(files_lock_);
      remoteFiles.clear();
      bundleFiles.Clear();
    }
    RunTask(*this).Run([this](const FileMap& listed) {
      const std::lock_guard guard(files_lock_);
      for (const Ref<RemoteFileInfo>& record : listed.Values()) {
        if (record->Exists()) remoteFiles.push_back(record);
      }
    });
  });
  is_running = false;
}

void MPQUpdater::Progress::Measure(int64_t elapsedMS) {
  const int64_t bytes = current.Value();
  const auto gained = static_cast<double>(bytes - std::exchange(last_update_bytes, bytes));
  speed = static_cast<int64_t>(std::clamp(gained / static_cast<double>(elapsedMS) * 1000, -9e18, 9e18));
}

void MPQUpdater::Update() {
  const int64_t now = CUtils::TickTimeMS();
  if (const int64_t elapsed = now - last_update_time; std::abs(elapsed) >= 1000) {
    download_.Measure(elapsed);
    unzip_.Measure(elapsed);
    last_update_time = now;
  }
  events.ProcessMessages([this, alive = WeakRef<bool>(alive_), held = listener](const MPQUpdaterEvent& e) {
    if (!alive.expired()) DoEvent(e);
  });
}

void MPQUpdater::Dispose() {
  is_exit = true;
  OnCheckVaild.Clear();
  log->Guarded([this] {
    if (workthread.joinable()) workthread.join();
  });
}

FileRecords MPQUpdater::GetAllRemoteFiles() const {
  const std::lock_guard guard(files_lock_);
  FileRecords records = remoteFiles;
  records.insert(records.end(), bundleFiles.Values().begin(), bundleFiles.Values().end());
  return records;
}

std::vector<std::string> MPQUpdater::GetAllFiles() const {
  std::vector<std::string> files;
  for (const Ref<RemoteFileInfo>& record : GetAllRemoteFiles()) files.push_back(record->file);
  return files;
}

}  // namespace QuarnCore::MPQ::Updater
