#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "core/event.h"
#include "core/threading/atomic_reference.h"
#include "core/threading/message_queue.h"
#include "resources/archives/driver/mpq_driver.h"
#include "resources/archives/updater/mpq_updater_event.h"
#include "resources/archives/updater/update_info.h"
#include "resources/archives/updater/version_list.h"

namespace QuarnCore::MPQ::Updater {

// Brings a save folder of archives and plain files up to date with a version list, on a thread of its own (see
// RunTask). The host calls everything here from one thread: `Init`, `Start`, and then `Update` once a frame, which
// hands the run's events to the listener. A run may be cut off anywhere; the next one goes on from what it has left.
class MPQUpdater final : public VersionList {
 public:
  using RemoteFileInfo = Updater::RemoteFileInfo;
  using UpdateInfo = Updater::UpdateInfo;
  class RunTask;
  enum class Status : int32_t { Error = -1, NA = 0, Checking = 1, Downloading = 2, Unzipping = 3, Done = 4 };

  static constexpr std::string_view ZIP_EXT = ".z";
  static constexpr std::string_view MPQ_EXT = ".mpq";

  // ---- Checks without an updater. They wait for the list and raise every failure. ----

  // False only when the list is in the line form and equals the copy that the last run has saved.
  static bool CheckNeedUpdate(const Http::Uri& remote_version_url, const std::string& version_suffix,
                              const std::string& local_save_root);
  static UpdateInfo CheckNeedUpdate(const Http::Uri& remote_version_url, const std::string& version_suffix,
                                    const std::string& local_save_root, const std::string& local_bundle_root,
                                    UpdateInfo::BeforeCheck beforeCheck = nullptr,
                                    UpdateInfo::CheckVaild checkVaild = nullptr);

  MPQUpdater();
  ~MPQUpdater();

  // A file's address is a download root followed directly by its key. The list lies at the given address, or at the
  // first root, "/" and the suffix. An ArgumentError without a root, and when the two folders are one.
  void Init(const std::optional<Http::Uri>& remote_version_url, const std::vector<std::string>& remote_version_prefix,
            const std::string& version_suffix, const std::string& local_save_root, const std::string& local_bundle_root,
            bool validate_md5, Ref<MPQUpdaterListener> listener);
  void Init(const std::vector<std::string>& remote_version_prefix, const std::string& version_suffix,
            const std::string& local_save_root, const std::string& local_bundle_root, bool validate_md5,
            Ref<MPQUpdaterListener> listener);
  // Does nothing while a run is going. A run that has queued its last event counts as over.
  void Start();
  // The listener may destroy the updater, and then hears no more.
  void Update();
  // Stops the run for good, without an event, and waits for it: at most until the driver call under way returns.
  void Dispose();

  // From any thread.
  void QueueEvent(MPQUpdaterEvent evt) { events.Enqueue(std::move(evt)); }
  void DoEvent(const MPQUpdaterEvent& e) { listener->onEvent(*this, e); }

  // What the last run has completed in the save root, then what the bundle root serves.
  FileRecords GetAllRemoteFiles() const;
  std::vector<std::string> GetAllFiles() const;

  const Ref<Log::Logger>& GetLogger() const { return log; }
  const std::string& LocalSaveRoot() const { return save_root; }
  const std::vector<std::string>& UrlRoots() const { return url_roots; }
  const std::string& UrlRoot() const { return url_roots.at(0); }
  std::string VersionText() const { return version_text.Value(); }

  Text CurrentDownloadFile() const { return download_.file.Value(); }
  int64_t TotalDownloadBytes() const { return download_.total; }
  int64_t CurrentDownloadBytes() const { return download_.current.Value(); }
  int64_t CurrentDownloadSpeed() const { return download_.speed; }
  Text CurrentUnzipFile() const { return unzip_.file.Value(); }
  int64_t TotalUnzipBytes() const { return unzip_.total; }
  int64_t CurrentUnzipBytes() const { return unzip_.current.Value(); }
  int64_t CurrentUnzipSpeed() const { return unzip_.speed; }

  Status CurrentStatus() const { return status; }
  bool IsDone() const { return is_done; }
  bool IsRunning() const { return is_running; }
  bool IsDisposing() const { return is_running && is_exit; }

  // Asked on the run's thread about each entry. One that is refused counts as not listed, so its file is deleted.
  AskEvent<bool, RemoteFileInfo> OnCheckVaild;
  std::atomic<bool> DoNotUnzip{false};
  std::atomic<int32_t> DownloadTimeoutSEC{0};

 private:
  // Of the downloads, or of the unpacking.
  struct Progress {
    void Measure(int64_t elapsedMS);

    std::atomic<int64_t> total{0};
    Concurrent::AtomicLong current{0};
    Concurrent::AtomicReference<Text> file;
    std::atomic<int64_t> speed{0};  // bytes a second
    int64_t last_update_bytes = 0;
  };

  void Run();

  const Ref<Log::Logger> log;
  std::unique_ptr<MPQDriver> driver;
  std::optional<Http::Uri> version_url;
  std::string version_file;
  std::vector<std::string> url_roots;
  Concurrent::AtomicReference<std::string> version_text;
  std::string save_root;
  std::string bundle_root;
  Ref<MPQUpdaterListener> listener;
  MessageQueue<MPQUpdaterEvent> events;
  std::atomic<Status> status{Status::NA};

  mutable std::mutex files_lock_;  // only the run changes these two
  FileRecords remoteFiles;
  FileMap bundleFiles;

  Progress download_;
  Progress unzip_;
  int64_t last_update_time = 0;
  bool is_check_md5 = false;
  std::atomic<bool> is_running{false};
  std::atomic<bool> is_exit{false};
  std::atomic<bool> is_done{false};
  std::atomic<bool> end_told_{false};
  const Ref<bool> alive_ = New<bool>(true);
  std::thread workthread;
};

}  // namespace QuarnCore::MPQ::Updater
