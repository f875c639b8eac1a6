#pragma once

#include <exception>
#include <functional>
#include <string>

#include "core/function_ref.h"
#include "resources/archives/updater/mpq_updater.h"

namespace QuarnCore::MPQ::Updater {

// One update, on the updater's thread; `Steps` tells it in order.
//
// What lets a later run trust the folder: the saved list is replaced only when no file of an older one is left, so it
// always names the digests of what lies there, whole or begun; and with checking on, a file that is whole is checked,
// if need be by the next run: a file beside the list names the one that is being fetched.
class MPQUpdater::RunTask {
 public:
  using Done = std::function<void(const FileMap& all_files)>;

  explicit RunTask(MPQUpdater& updater)
      : log(*updater.log), updater(updater), unchecked_file_(updater.version_file + ".unchecked") {}

  // A failure is told by one event, after which nothing follows. `done` is called only when the run completes.
  void Run(const Done& done);

 private:
  // Each of these gives false when the run ends with it.
  bool Steps();
  bool FetchList();
  bool CleanSaveFolder();
  bool CheckWhatAKillLeft();
  bool ChooseDownloads(FileRecords& wanted);
  bool Download(const FileRecords& wanted);
  bool DownloadOne(RemoteFileInfo& record);
  bool ReportDigests();
  bool Unpack();
  bool UnpackOne(RemoteFileInfo& package);
  bool HasRoomFor(int64_t need);

  void Begin();
  void ReadOldDigests();
  void TakeEntry(const std::string& key, const std::string& md5, int64_t size, const Text& user);
  // The log line that says why the file must go; null for one that stays.
  const char* ReasonToDelete(const std::string& file) const;
  bool IsOurs(const std::string& file) const;
  bool IsMissing(const RemoteFileInfo& record);
  void MarkAsUnchecked(const RemoteFileInfo& record) const;
  void CheckDigest(const RemoteFileInfo& record);

  // Runs a step. Its error is logged and queued, with the message behind `prefix` unless that is to stand alone.
  bool Guarded(const std::string& prefix, FunctionRef<bool()> step, bool with_message = true);
  void Banner(const std::string& title);
  void Tell(int32_t type, std::string message, std::exception_ptr cause = nullptr);
  bool Stopped() const { return updater.is_exit; }

  Log::Logger& log;
  MPQUpdater& updater;
  const std::string unchecked_file_;                 // holds a key
  HashMap<std::string, std::string> _old_files_md5;  // by path: two lists may spell one key differently
  ListedFiles listed_;
  std::exception_ptr first_bad_digest_;
};

}  // namespace QuarnCore::MPQ::Updater
