#include "io/files/folder_replacement.h"

#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <filesystem>
#include <utility>

#include "core/errors.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"

namespace QuarnCore::IO {

namespace fs = std::filesystem;

namespace {

// Behind the place and the number of the process. Nobody's own folders should end so.
constexpr char kNew[] = ".replacement", kOld[] = ".replaced";

fs::path RealPath(const std::string& path) {
  std::error_code error;
  const fs::path real = fs::weakly_canonical(CFiles::FullPath(path), error);
  if (error) throw IOError("Can not resolve " + path + " : " + error.message());
  return real;
}

bool IsAnotherAtWork(pid_t process) {
  return process != ::getpid() && (::kill(process, 0) == 0 || errno != ESRCH);
}

// Where names beside the place begin that nothing has yet: what could not be deleted may still be there. Zeros in front
// leave the number of the process what it is.
std::string FreeNameBeside(const std::string& place) {
  std::string number = std::to_string(::getpid());
  const auto isTaken = [&](const char* kind) { return fs::exists(fs::symlink_status(place + "." + number + kind)); };
  while (isTaken(kNew) || isTaken(kOld)) number.insert(0, "0");
  return place + "." + number;
}

// It first takes a name under which it never comes back, because perhaps only a part of it can be deleted.
void DeleteOld(const std::string& folder, const std::string& place) {
  const std::string waste = FreeNameBeside(place) + kNew;
  std::error_code ignored;  // nobody needs it gone
  fs::rename(folder, waste, ignored);
  fs::remove_all(waste, ignored);
}

// What a killed run has left beside the place. The old folder comes back if there is no new one yet.
void ClearUpBeside(const std::string& place) {
  for (const std::string& folder : CFiles::ListDirectories(fs::path(place).parent_path())) {
    if (!folder.starts_with(place + ".")) continue;
    const std::string_view mark = std::string_view(folder).substr(place.size() + 1);
    uint32_t process = 0;
    const auto [end, error] = std::from_chars(mark.begin(), mark.end(), process);
    const std::string_view kind(end, mark.end());
    if (error != std::errc() || (kind != kNew && kind != kOld)) continue;
    if (IsAnotherAtWork(static_cast<pid_t>(process))) continue;
    if (kind == kNew) {
      std::error_code ignored;
      fs::remove_all(folder, ignored);
    } else if (!fs::exists(place)) {
      CFiles::Move(folder, place);
    } else {
      DeleteOld(folder, place);
    }
  }
}

}  // namespace

bool Overlap(const std::string& a, const std::string& b) {
  const fs::path first = RealPath(a), second = RealPath(b);
  const auto [inFirst, inSecond] = std::ranges::mismatch(first, second);
  return inFirst == first.end() || inSecond == second.end();
}

void RequireApart(const std::string& sources, const std::string& place) {
  const auto check = [&](const std::string& source) {
    if (Overlap(source, place)) throw IOError("It would replace its own sources : " + place);
  };
  check(sources);
  for (const std::string& file : CFiles::ListSources(sources)) check(file);
}

std::string FolderReplacement::Replace(const std::string& folder, const std::string& mark) {
  const std::string place = RealPath(folder);
  ClearUpBeside(place);
  std::error_code missing;
  const bool holdsNothing = !fs::exists(place, missing) || (fs::is_directory(place) && fs::is_empty(place));
  if (!holdsNothing && !CFiles::FileExists(mark)) {
    throw IOError("It would replace files that are no earlier result : " + place);
  }
  const std::string aside = FreeNameBeside(place);
  folders_.push_back({place, aside + kNew, aside + kOld});
  CFiles::CreateDir(aside + kNew);
  return aside + kNew;
}

void FolderReplacement::Write(const std::string& file, std::span<const uint8_t> content) {
  CFiles::CreateFile(file);
  FileStream stream(file, FileStream::Access::Create);
  stream.Write(content);
  stream.Dispose();
}

void FolderReplacement::Finish() {
  for (const Folder& folder : folders_) SyncDisk(folder.made);
  for (Folder& folder : folders_) {
    if (CFiles::DirectoryExists(folder.place)) {
      CFiles::Move(folder.place, folder.old);
      folder.state = Folder::MovedAway;
    }
    CFiles::Move(folder.made, folder.place);
    folder.state = Folder::InPlace;
  }
  for (const Folder& folder : std::exchange(folders_, {})) DeleteOld(folder.old, folder.place);
}

FolderReplacement::~FolderReplacement() {
  std::error_code ignored;
  for (const Folder& folder : folders_) {
    if (folder.state == Folder::InPlace) fs::rename(folder.place, folder.made, ignored);
    if (folder.state != Folder::Written) fs::rename(folder.old, folder.place, ignored);
    fs::remove_all(folder.made, ignored);
  }
}

}  // namespace QuarnCore::IO
