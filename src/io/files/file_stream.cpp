#include "io/files/file_stream.h"

#include <fcntl.h>
#include <linux/magic.h>
#include <sys/stat.h>
#include <sys/vfs.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <charconv>
#include <cstdio>
#include <cstring>

#include "core/finally.h"
#include "core/log/exception_ext.h"
#include "core/log/logger.h"

namespace QuarnCore::IO {

namespace {
constexpr size_t kBuffer = 16384;
constexpr std::string_view kAsideSuffix = ".new";
std::atomic<uint32_t> lastAside = 0;

// SyncDisk ends there: only a file's own Sync reaches the disk.
bool IsBelowFuse(const std::string& path) {
  struct statfs disk {};
  return ::statfs(path.c_str(), &disk) == 0 && disk.f_type == FUSE_SUPER_MAGIC;
}

}  // namespace

FileStream::FileStream(std::string path, Access access)
    : path_(std::move(path)), buffer_(std::make_unique<uint8_t[]>(kBuffer)) {
  const int flags = access == Access::Read    ? O_RDONLY
                    : access == Access::Write ? O_RDWR | O_CREAT
                                              : O_RDWR | O_CREAT | O_TRUNC;
  file_ = ::open(path_.c_str(), flags | O_CLOEXEC, 0666);
  if (file_ < 0) Fail("open");
  cursor_ = readable_ = writable_ = buffer_.get();
  MarkPosition(0);
}

FileStream::~FileStream() {
  ExceptionExt::Logger().Guarded([this] { Dispose(); });
}

void FileStream::Fail(const char* action) const {
  throw IOError(std::string("Can not ") + action + " " + path_ + " : " + std::strerror(errno));
}

void FileStream::WriteAt(const uint8_t* data, size_t size, int64_t offset) {
  while (size > 0) {
    const ssize_t written = ::pwrite(file_, data, size, offset);
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) Fail("write");
    data += written;
    offset += written;
    size -= static_cast<size_t>(written);
  }
}

void FileStream::Settle() {
  uint8_t* start = buffer_.get();
  const int64_t passed = cursor_ - start;
  const int64_t position = Position();
  // The window is empty before the write, so that one that fails is not tried again by every later call.
  cursor_ = readable_ = writable_ = start;
  MarkPosition(position);
  if (std::exchange(writing_, false)) WriteAt(start, static_cast<size_t>(passed), position - passed);
}

int32_t FileStream::Read(std::span<uint8_t> data) {
  if (data.empty()) return 0;
  if (writing_ || cursor_ == readable_) {
    Settle();
    uint8_t* target = data.size() < kBuffer ? buffer_.get() : data.data();
    ssize_t count = 0;
    do {
      count = ::pread(file_, target, std::min(std::max(data.size(), kBuffer), size_t{INT32_MAX}), Position());
    } while (count < 0 && errno == EINTR);
    if (count < 0) Fail("read");
    if (target == data.data()) {
      MarkPosition(Position() + count);
      return static_cast<int32_t>(count);
    }
    readable_ = target + count;
  }
  const size_t count = std::min(data.size(), static_cast<size_t>(readable_ - cursor_));
  std::memcpy(data.data(), cursor_, count);
  cursor_ += count;
  return static_cast<int32_t>(count);
}

void FileStream::Write(std::span<const uint8_t> data) {
  if (file_ < 0) {  // or the buffer would take it
    errno = EBADF;
    Fail("write");
  }
  if (!writing_ || data.size() > static_cast<size_t>(writable_ - cursor_)) Settle();
  if (data.size() >= kBuffer) {
    WriteAt(data.data(), data.size(), Position());
    MarkPosition(Position() + std::ssize(data));
    return;
  }
  writing_ = true;
  writable_ = buffer_.get() + kBuffer;
  if (!data.empty()) std::memcpy(cursor_, data.data(), data.size());
  cursor_ += data.size();
}

void FileStream::SetPosition(int64_t value) {
  if (value < 0) throw ArgumentOutOfRangeError("SR.ArgumentOutOfRange_NeedNonNegNum");
  Settle();
  MarkPosition(value);
}

int64_t FileStream::Length() const {
  struct stat status {};
  if (::fstat(file_, &status) != 0) Fail("read");
  return writing_ ? std::max<int64_t>(status.st_size, Position()) : status.st_size;
}

void FileStream::SetLength(int64_t value) {
  Settle();
  if (::ftruncate(file_, value) != 0) Fail("resize");
  MarkPosition(std::min(Position(), value));
}

void FileStream::Sync() {
  Settle();
  if (::fsync(file_) != 0) Fail("write");
}

void FileStream::Dispose() {
  if (file_ < 0) return;
  const Finally closed{[this] { ::close(std::exchange(file_, -1)); }};
  Settle();
}

std::string WriteAside(const std::string& path, const std::function<void(Stream& output)>& write, bool waits) {
  const std::string aside =
      path + "." + std::to_string(::getpid()) + "-" + std::to_string(++lastAside).append(kAsideSuffix);
  try {
    FileStream file(aside, FileStream::Access::Create);
    write(file);
    if (waits || IsBelowFuse(aside)) file.Sync();
    file.Dispose();
  } catch (...) {
    ::unlink(aside.c_str());
    throw;
  }
  return aside;
}

void PutInPlace(const std::string& aside, const std::string& path) {
  if (std::rename(aside.c_str(), path.c_str()) == 0) return;
  const int error = errno;
  ::unlink(aside.c_str());
  throw IOError("Can not replace " + path + " : " + std::strerror(error));
}

void SyncDisk(const std::string& folder) {
  const int directory = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY);
  const bool isDone = directory >= 0 && ::syncfs(directory) == 0;
  const int error = errno;
  if (directory >= 0) ::close(directory);
  if (!isDone) throw IOError("Can not write " + folder + " : " + std::strerror(error));
}

void ReplaceFile(const std::string& path, const std::function<void(Stream& output)>& write) {
  PutInPlace(WriteAside(path, write), path);
}

bool IsLeftByReplaceFile(const std::string& path) {
  std::string_view rest = path;
  const auto take_number_behind = [&](char mark, uint32_t& number) {
    const size_t at = rest.find_last_not_of("0123456789");
    if (at == std::string_view::npos || rest[at] != mark) return false;
    const std::string_view digits = rest.substr(at + 1);
    rest = rest.substr(0, at);
    return std::from_chars(digits.begin(), digits.end(), number).ec == std::errc();
  };
  if (!rest.ends_with(kAsideSuffix)) return false;
  rest.remove_suffix(kAsideSuffix.size());
  uint32_t count = 0;
  uint32_t process = 0;
  if (!take_number_behind('-', count) || !take_number_behind('.', process)) return false;
  return process != static_cast<uint32_t>(::getpid()) || count > lastAside;
}

}  // namespace QuarnCore::IO
