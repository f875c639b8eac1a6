#include "resources/archives/updater/run_task.h"

#include <algorithm>

#include "core/text/encoding.h"
#include "core/text/text_bytes.h"
#include "core/text/text_utils.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"

namespace QuarnCore::MPQ::Updater {
namespace {

constexpr char kServedByBundle[] = "文件已包括在Bundle目录中。忽略下载 : {0}";

std::string ExtensionOf(const std::string& path) {
  return path.substr(std::min(path.rfind('.'), path.size()));
}

// Runs `work`, and then `last` whether that has failed or not.
bool Finally(FunctionRef<bool()> work, FunctionRef<void()> last) {
  bool result = false;
  try {
    result = work();
  } catch (...) {
    last();
    throw;
  }
  last();
  return result;
}

}  // namespace

void MPQUpdater::RunTask::Run(const Done& done) {
  try {
    if (!Steps()) return;
    Banner("= 完成 =");
    done(listed_._all_files);  // first, so that whoever sees the flag finds the files
    updater.status = Status::Done;
    updater.is_done = true;
    Tell(MPQUpdaterEvent::TYPE_COMPLETE, "COMPLETE");
  } catch (const std::exception& error) {
    updater.status = Status::Error;
    log.Error(error.what(), error);
    Tell(MPQUpdaterEvent::TYPE_ERROR, std::string("ERROR : ") + error.what(), std::current_exception());
  }
}

bool MPQUpdater::RunTask::Steps() {
  Begin();
  ReadOldDigests();
  if (!FetchList() || !CleanSaveFolder()) return false;
  IO::CFiles::WriteAllText(updater.version_file, updater.VersionText());

  FileRecords wanted;
  if (!CheckWhatAKillLeft() || !ChooseDownloads(wanted) || !Download(wanted) || !ReportDigests()) return false;
  return updater.DoNotUnzip || Unpack();
}

void MPQUpdater::RunTask::Begin() {
  for (Progress* progress : {&updater.download_, &updater.unzip_}) {
    progress->total = 0;
    progress->current.SetValue(0);
  }
  updater.status = Status::Checking;
  Banner("= 检测上次下载的 =");
}

void MPQUpdater::RunTask::ReadOldDigests() {
  if (!IO::CFiles::FileExists(updater.version_file)) return;
  Tell(MPQUpdaterEvent::TYPE_VALIDATING, "VALIDATING");
  log.Guarded([this] {
    TryForEachVersionTextEntrys(
        CUtils::ReadAllText(updater.version_file),
        [this](auto& key, auto& md5, int64_t, auto&) { _old_files_md5.Put(PathOfKey(updater.save_root, key), md5); });
  });
}

// ---- The new list ----

bool MPQUpdater::RunTask::FetchList() {
  Banner("= 下载更新列表 =");
  Tell(MPQUpdaterEvent::TYPE_VALIDATING, "VALIDATING");
  return Guarded("CHECK_VERSION : ", [this] {
    const std::string text = FetchVersionText(*updater.version_url);
    updater.version_text.SetValue(text);
    if (TryForEachVersionTextEntrys(text, Bind(this, &RunTask::TakeEntry))) return !Stopped();
    Tell(MPQUpdaterEvent::TYPE_ERROR, "CHECK_VERSION : Begin End \n" + text);
    return false;
  });
}

void MPQUpdater::RunTask::TakeEntry(const std::string& key, const std::string& md5, int64_t size, const Text& user) {
  if (Stopped()) return;
  const Placement places(updater.bundle_root, updater.save_root, key, md5, size, user);
  if (places.InBundle()) {
    log.InfoFormat(kServedByBundle, key);
    const std::lock_guard guard(updater.files_lock_);
    return updater.bundleFiles.Put(key, places.bundled);
  }
  if (places.bundled->Exists()) {
    log.InfoFormat("检测Bundle资源不一致 : {0}\n  bundle size = {1}\n  remote size = {2}", places.bundled->file,
                   places.bundled->LocalLength(), size);
  }
  if (!updater.OnCheckVaild(*places.saved).value_or(true)) return;
  const bool archive = listed_.Add(places.saved) == ListedFiles::Kind::Archive;
  (archive ? updater.unzip_ : updater.download_).total += size;
}

bool MPQUpdater::RunTask::CleanSaveFolder() {
  Banner("= 删除下载列表中没有的文件 =");
  return Guarded("CLEANUP : ", [this] {
    for (const std::string& file : IO::CFiles::ListAllFiles(updater.save_root)) {
      if (Stopped()) return false;
      if (const char* reason = ReasonToDelete(file)) {
        log.InfoFormat(reason, file);
        IO::CFiles::DeleteFile(file);
      }
    }
    return true;
  });
}

// The bundle root may lie in the save root.
bool MPQUpdater::RunTask::IsOurs(const std::string& file) const {
  const std::string bundle = updater.bundle_root + Separator;
  return file != updater.version_file && file != unchecked_file_ &&
         !(bundle.starts_with(updater.save_root + Separator) && file.starts_with(bundle));
}

const char* MPQUpdater::RunTask::ReasonToDelete(const std::string& file) const {
  if (!IsOurs(file)) return nullptr;
  const Ref<RemoteFileInfo> record = listed_._all_files.Get(file);
  if (!record) return "Save文件不存在于远程列表中。\n  删除 : {0}";
  if (record->LocalLength() > record->size) return "Save文件尺寸大于远程，不可能。\n  删除重新下载 : {0}";
  const std::string* old = _old_files_md5.Find(file);
  const bool changed = old && !CUtils::StringEqualsIgnoreCase(*old, record->md5);
  return changed ? "Save文件之前的MD5和本次不一致。\n  删除重新下载 : {0}" : nullptr;
}

bool MPQUpdater::RunTask::CheckWhatAKillLeft() {
  if (!updater.is_check_md5 || !IO::CFiles::FileExists(unchecked_file_)) return true;
  return Guarded("CLEANUP : ", [this] {
    const std::string key = CUtils::ReadAllText(unchecked_file_);
    for (const Ref<RemoteFileInfo>& record : listed_._all_files.Values()) {
      if (record->key == key && record->IsCompletion()) CheckDigest(*record);
    }
    first_bad_digest_ = nullptr;  // this run fetches the file again
    IO::CFiles::DeleteFile(unchecked_file_);
    return true;
  });
}

// ---- Downloading ----

bool MPQUpdater::RunTask::ChooseDownloads(FileRecords& wanted) {
  updater.status = Status::Downloading;
  Banner("= 下载" + std::string(ZIP_EXT) + "资源 =");
  return std::ranges::all_of(listed_.Downloadable(), [&](const Ref<RemoteFileInfo>& record) {
    return !Stopped() && Guarded("Validate : " + record->file + " : ", [&] {
      if (IsMissing(*record)) wanted.push_back(record);
      return true;
    });
  });
}

bool MPQUpdater::RunTask::IsMissing(const RemoteFileInfo& record) {
  int64_t have = record.size;
  if (ExistsInBundle(updater.bundleFiles, record)) {
    log.InfoFormat(kServedByBundle, record.key);
  } else if (listed_.IsUnpacked(record)) {
    log.InfoFormat("压缩文件对应MPQ已经完整。忽略下载 : {0}", record.file);
  } else if (have = record.LocalLength(); have >= record.size) {
    log.InfoFormat("文件已存在，并且尺寸一致。忽略下载 : {0}", record.file);
  }
  updater.download_.current += have;
  return have < record.size;
}

bool MPQUpdater::RunTask::Download(const FileRecords& wanted) {
  if (!wanted.empty()) Tell(MPQUpdaterEvent::TYPE_DOWNLOADING, "DOWNLOADING");
  return std::ranges::all_of(wanted, [this](const Ref<RemoteFileInfo>& record) {
    return !Stopped() && Guarded("DOWNLOAD_ZIPS : " + record->file + " : ", [&] { return DownloadOne(*record); });
  });
}

bool MPQUpdater::RunTask::DownloadOne(RemoteFileInfo& record) {
  const int64_t have = record.LocalLength();
  const int64_t need = record.size - have;
  IO::CFiles::CreateFile(record.file);
  if (!HasRoomFor(need)) return false;

  Progress& progress = updater.download_;
  progress.file.SetValue(record.key);
  log.InfoFormat("开始下载: {0} ", record.key);
  const int64_t before = progress.current.Value();
  if (updater.is_check_md5) MarkAsUnchecked(record);
  const bool arrived =
      Finally([&] { return updater.driver->RunDownloadSingle(updater, record, have, need, progress.current); },
              [&] {
                progress.file.SetValue(std::nullopt);
                if (!updater.is_check_md5) return;
                if (record.IsCompletion()) CheckDigest(record);
                IO::CFiles::DeleteFile(unchecked_file_);
              });
  if (!arrived) return false;
  progress.current.SetValue(before + need);
  return true;
}

// Without waiting for the disk: a kill loses nothing that the system has been handed.
void MPQUpdater::RunTask::MarkAsUnchecked(const RemoteFileInfo& record) const {
  IO::FileStream mark(unchecked_file_, IO::FileStream::Access::Create);
  mark.Write(BytesOfText(record.key));
  mark.Dispose();
}

// At once and also when the run is stopping: no later run looks at a file that is whole.
void MPQUpdater::RunTask::CheckDigest(const RemoteFileInfo& record) {
  try {
    std::string md5;
    if (updater.driver->RunGetFileMD5(record.file, md5) && CUtils::StringEqualsIgnoreCase(md5, record.md5)) return;
    log.ErrorFormat("MD5不匹配，删除重新下 : {0}", record.key);
    throw IOError("file md5 not validate : " + record.key);
  } catch (const std::exception&) {
    if (!first_bad_digest_) first_bad_digest_ = std::current_exception();
    IO::CFiles::DeleteFile(record.file);
  }
}

bool MPQUpdater::RunTask::ReportDigests() {
  Banner("= 下载完毕，检测MD5 =");
  if (Stopped()) return false;
  Tell(MPQUpdaterEvent::TYPE_VALIDATING, "VALIDATING");
  return !first_bad_digest_ ||
         Guarded("DOWNLOAD_OVER : ", [this]() -> bool { std::rethrow_exception(first_bad_digest_); });
}

// ---- Unpacking ----

bool MPQUpdater::RunTask::Unpack() {
  updater.status = Status::Unzipping;
  Banner("= 解压" + std::string(ZIP_EXT) + "资源 =");
  FileRecords packages;
  for (const Ref<RemoteFileInfo>& package : listed_._zip_files.Values()) {
    if (Stopped()) return false;
    const Ref<RemoteFileInfo> archive = listed_.ArchiveOf(*package);
    if (archive && archive->IsCompletion()) {
      updater.unzip_.current += archive->size;
      log.InfoFormat("文件完整，不需要解压缩: {0} ", archive->file);
      IO::CFiles::DeleteFile(package->file);  // a kill may have left it
    } else if (archive && package->Exists()) {
      packages.push_back(package);
    }
  }
  if (!packages.empty()) Tell(MPQUpdaterEvent::TYPE_UNZIP, "UNZIP");
  return std::ranges::all_of(packages, [this](const Ref<RemoteFileInfo>& package) {
    const auto unpack = [&] { return UnpackOne(*package); };
    return !Stopped() && Guarded("UNZIP : " + package->file, unpack, false);
  });
}

bool MPQUpdater::RunTask::UnpackOne(RemoteFileInfo& package) {
  RemoteFileInfo& archive = *listed_.ArchiveOf(package);
  if (!HasRoomFor(archive.size)) return false;
  if (!package.Exists()) return true;

  Progress& progress = updater.unzip_;
  progress.file.SetValue(package.key);
  log.InfoFormat("开始解压缩: {0} -> {1}", package.key, ExtensionOf(archive.file));
  const int64_t before = progress.current.Value();
  const bool unpacked =
      Finally([&] { return updater.driver->RunUnzipSingle(updater, package, archive, progress.current); },
              [&] {
                progress.file.SetValue(std::nullopt);
                IO::CFiles::DeleteFile(package.file);
              });
  if (!unpacked) return false;
  progress.current.SetValue(before + archive.size);
  if (archive.IsCompletion()) return true;
  log.ErrorFormat("解压缩失败: {0}", ExtensionOf(package.file));
  Tell(MPQUpdaterEvent::TYPE_ERROR, "UNZIP : " + package.file);
  return false;
}

// ---- Shared by the steps ----

bool MPQUpdater::RunTask::HasRoomFor(int64_t need) {
  const int64_t free = updater.driver->GetAvaliableSpace(updater.save_root);
  if (need < free) return true;
  Tell(MPQUpdaterEvent::TYPE_NOT_ENOUGH_SPACE,
       "Space not available! \n free=" + std::to_string(free) + " \n need=" + std::to_string(need));
  return false;
}

bool MPQUpdater::RunTask::Guarded(const std::string& prefix, FunctionRef<bool()> step, bool with_message) {
  try {
    return step();
  } catch (const std::exception& error) {
    log.Error(error.what(), error);
    Tell(MPQUpdaterEvent::TYPE_ERROR, with_message ? prefix + error.what() : prefix, std::current_exception());
    return false;
  }
}

void MPQUpdater::RunTask::Banner(const std::string& title) {
  const std::string rule(28, '=');
  for (const std::string& line : {rule, title, rule}) log.Info(line);
}

void MPQUpdater::RunTask::Tell(int32_t type, std::string message, std::exception_ptr cause) {
  if (type == MPQUpdaterEvent::TYPE_COMPLETE || type < 0) updater.end_told_ = true;
  updater.QueueEvent({type, std::move(message), std::move(cause)});
}

}  // namespace QuarnCore::MPQ::Updater
