#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/streams/memory_stream.h"

namespace QuarnCore::IO {

// The bytes of a file, read and written through a buffer. Every failure of the system is an IOError with the path.
class FileStream final : public Stream {
 public:
  enum class Access {
    Read,
    Write,   // from the start of a file that is created when missing; what lies behind the written bytes stays
    Create,  // a new file; an existing one is emptied
  };
  FileStream(std::string path, Access access);
  // Writes what is still held back, and only logs a failure: call Dispose first to learn of it.
  ~FileStream() override;

  int32_t Read(std::span<uint8_t> data) override;
  void Write(std::span<const uint8_t> data) override;
  void SetPosition(int64_t value) override;
  int64_t Length() const override;
  void SetLength(int64_t value) override;
  void Flush() override { Settle(); }
  // Waits until the bytes are on the disk.
  void Sync();
  // Closes the file. Later calls do nothing.
  void Dispose() override;

 private:
  // Writes the held bytes, or drops those read ahead, and empties the window.
  void Settle();
  void WriteAt(const uint8_t* data, size_t size, int64_t offset);
  [[noreturn]] void Fail(const char* action) const;

  const std::string path_;
  int file_ = -1;
  bool writing_ = false;  // what the window holds
  std::unique_ptr<uint8_t[]> buffer_;
};

// Replaces a file by what `write` puts on the stream, or creates it. Until all of it is on the disk the old file stays
// as it is; after a failure it still does.
void ReplaceFile(const std::string& path, const std::function<void(Stream& output)>& write);
// Its two steps, for files that change together. The first gives the file that is to take the place; after a failure,
// either leaves none. Who writes many without waiting for each calls SyncDisk before the first takes its place.
std::string WriteAside(const std::string& path, const std::function<void(Stream& output)>& write, bool waits = true);
void PutInPlace(const std::string& aside, const std::string& path);
// Waits until all that was written to the folder's disk is there.
void SyncDisk(const std::string& folder);
// Whether the file is one that ReplaceFile was writing aside when the process was killed. One that this process is
// writing now is not.
bool IsLeftByReplaceFile(const std::string& path);

}  // namespace QuarnCore::IO
