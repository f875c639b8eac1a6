/*
 * Unpacks package archives from a zip file, either on the calling thread (UnpackFiles) or on a
 * thread of its own (CopyZipFiles). Both write through WriteEntry, which streams an entry in
 * pieces. The threaded copy keeps its state in one ZipCopy per engine: the thread writes its
 * figures under `lockobj`, and GetProgress reads them under the same lock. A new copy first stops
 * and joins the thread of the one before.
 */
#include "client/files/file_utils.h"

#include <cmath>
#include <mutex>
#include <numbers>
#include <thread>

#include "core/errors.h"
#include "core/function_ref.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "files/join_inside.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"
#include "resources/zip/zip_archive.h"

namespace QuarnCore::Client {
namespace {

using Hollen3D::Debugger;

std::string FolderOf(const IO::ZipEntry& entry) {
  const size_t slash = entry.Name.rfind('/');
  return slash == std::string::npos ? "" : entry.Name.substr(0, slash);
}

void WriteEntry(const IO::ZipReader& zip, const IO::ZipEntry& entry, const std::string& target,
                FunctionRef<void()> afterRead) {
  IO::CFiles::CreateFile(target);
  IO::ReplaceFile(target, [&](IO::Stream& output) {
    const auto input = zip.Open(entry);
    uint8_t piece[8192];
    while (const auto count = static_cast<size_t>(input->Read(piece))) {
      output.Write({piece, count});
      afterRead();
    }
  });
}

void UnpackEntry(const IO::ZipReader& zip, const IO::ZipEntry& entry, const std::string& dir) {
  const std::string folder = FolderOf(entry);
  const size_t mark = folder.find("/MPQ");
  if (mark == std::string::npos) return;
  Debugger::Log("theEntry.Name: " + entry.Name);
  Debugger::Log("MPQ: " + folder + " fileName: " + entry.Name.substr(folder.size() + 1));

  // For "assets/MPQ/zh/a.mpq" the folder is "assets/MPQ/zh" and `mark` is 6, so "MPQ/zh" is made
  // below `dir`. A folder "MPQ" at the top of the zip has no slash before it and was passed over
  // above.
  const std::string targetFolder = IO::JoinInside(dir, folder.substr(mark + 1));
  if (!IO::CFiles::DirectoryExists(targetFolder)) {
    Debugger::Log("create dir: " + targetFolder);
    IO::CFiles::CreateDir(targetFolder);
  }
  if (entry.IsDirectory()) return;
  const size_t start = entry.Name.find("MPQ/");
  // The search for "/MPQ" also accepts a folder "a/MPQ2", where no "MPQ/" follows; the error then
  // ends the whole unpacking.
  if (start == std::string::npos) throw ArgumentOutOfRangeError("No folder MPQ in " + entry.Name);
  const std::string target = IO::JoinInside(dir, entry.Name.substr(start));
  if (IO::CFiles::FileExists(target)) return;
  Debugger::Log("write file: " + target);
  WriteEntry(zip, entry, target, [] {});
}

struct ZipCopy {
  void Run(const std::stop_token& stop, const IO::ZipReader& zip, const std::vector<std::string>& list,
           const std::string& dir) {
    int32_t copied = 0;
    int32_t reads = 0;
    const auto countRead = [&] {
      // The throw leaves WriteEntry in the middle of an entry, so a stop takes effect once the
      // current piece is read and written.
      if (stop.stop_requested()) throw IOError("The copy was stopped");
      const std::lock_guard guard(lockobj);
      // The division is one of integers: it gives 0 for the first 4999 reads, then 2 * atan(1) /
      // pi = 0.5, and about 0.7 from read 10000.
      progress = static_cast<float>(2 * std::atan(++reads / 5000) / std::numbers::pi);
    };
    for (auto entry = zip.Entries().begin(); copied < std::ssize(list); ++entry) {
      if (entry == zip.Entries().end()) throw IOError("The zip file lacks some of the listed files");
      for (const std::string& name : list) {
        if (!entry->Name.ends_with(name)) continue;
        // The test yields 1 or 0 as the start, so one leading slash is dropped: "/MPQ/a" is joined
        // as "MPQ/a".
        WriteEntry(zip, *entry, IO::JoinInside(dir, name.substr(name.starts_with('/'))), countRead);
        // The count is raised inside this log call, and the end of the outer loop depends on it.
        Engine::EngineLog::Info("复制完成 count " + std::to_string(++copied));
        const std::lock_guard guard(lockobj);
        copyFiles = copied;
      }
    }
    const std::lock_guard guard(lockobj);
    isFinish = true;
  }

  std::mutex lockobj;
  int32_t copyFiles = 0;
  int32_t totalFiles = 0;
  float progress = 0;
  bool isFinish = false;
  std::jthread thread;  // it ends before the others
};

}  // namespace

void FileUtils::UnpackFiles(const std::string& file, const std::string& dir) {
  Debugger::Log("GameLocal.AndroidLocal UnpackFiles" + file + " " + dir);
  Engine::Guarded([&] {
    IO::CFiles::CreateDir(dir);
    const IO::ZipReader zip(file);
    for (const IO::ZipEntry& entry : zip.Entries()) UnpackEntry(zip, entry, dir);
  });
}

int32_t FileUtils::CountFiles(const std::string& file) {
  Debugger::Log("GameLocal.CountFiles" + file);
  int32_t count = 0;
  Engine::Guarded([&] {
    const IO::ZipReader zip(file);
    // The folder part must hold "MPQ/", so "a/MPQ/zh/f" counts and "a/MPQ/f" doesn't.
    for (const IO::ZipEntry& entry : zip.Entries()) count += FolderOf(entry).find("MPQ/") != std::string::npos;
  });
  return count;
}

void FileUtils::CopyZipFiles(const std::string& zipfile, std::vector<std::string> list, const std::string& dir,
                             const std::function<void(const std::string&)>&) {
  const auto zip = New<IO::ZipReader>(zipfile);
  IO::CFiles::CreateDir(dir);
  Engine::EngineLog::Info("开始复制");
  ZipCopy& copy = Engine::PerEngine<ZipCopy>();
  // The assignment stops and joins the old thread. It must come before the lock, which that thread
  // takes after each piece; joining while holding it would deadlock.
  copy.thread = {};
  const std::lock_guard guard(copy.lockobj);
  copy.copyFiles = 0;
  // Read before the capture below moves `list` away.
  copy.totalFiles = static_cast<int32_t>(list.size());
  copy.isFinish = false;
  copy.thread = std::jthread([&copy, zip, list = std::move(list), dir](const std::stop_token& stop) {
    // An exception that left the thread's function would end the program.
    try {
      copy.Run(stop, *zip, list, dir);
    } catch (const std::exception& error) {
      if (!stop.stop_requested()) Engine::EngineLog::Failure(error);
    }
  });
}

bool FileUtils::GetProgress(int64_t& current, int64_t& total, float& progress) {
  ZipCopy& copy = Engine::PerEngine<ZipCopy>();
  const std::lock_guard guard(copy.lockobj);
  current = copy.copyFiles;
  total = copy.totalFiles;
  progress = copy.progress;
  return copy.isFinish;
}

void FileUtils::TryResetCopy() {
  ZipCopy& copy = Engine::PerEngine<ZipCopy>();
  const std::lock_guard guard(copy.lockobj);
  if (copy.totalFiles <= 0) copy.isFinish = true;
}

}  // namespace QuarnCore::Client
