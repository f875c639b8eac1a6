#pragma once

#include <memory>
#include <string>

#include "core/in_force.h"
#include "core/log/logger.h"
#include "core/streams/memory_stream.h"
#include "core/threading/atomic_number.h"

namespace QuarnCore::Http {
class WebClient;
}

namespace QuarnCore::MPQ {

namespace Updater {
class MPQUpdater;
class RemoteFileInfo;
}  // namespace Updater

// All that a package updater needs of the platform. It is called on the updater's thread.
class MPQDriver {
 public:
  using MPQUpdater = Updater::MPQUpdater;
  using RemoteFileInfo = Updater::RemoteFileInfo;
  using Counter = Concurrent::AtomicLong;

  explicit MPQDriver(MPQUpdater& updater);
  virtual ~MPQDriver() = default;

  // Of the volume that holds the path, in bytes.
  virtual int64_t GetAvaliableSpace(const std::string& path);
  virtual int64_t GetTotalSpace(const std::string& path);
  virtual bool RunGetFileMD5(const std::string& fullname, std::string& md5);
  // False when the updater is stopped meanwhile, and after an error, which is logged.
  virtual bool RunUnzipSingle(MPQUpdater& updater, RemoteFileInfo& zip, RemoteFileInfo& mpq, Counter& process);
  // Appends the bytes that the local file lacks. False when the updater is stopped meanwhile; a transfer that ends
  // short is an error. What has arrived stays in the file.
  virtual bool RunDownloadSingle(MPQUpdater& updater, RemoteFileInfo& inf, int64_t exist_size, int64_t need_bytes,
                                 Counter& process);
  // The first download root that offers exactly the missing bytes. `input` lives as long as the client.
  virtual Ref<Http::WebClient> connect_url(MPQUpdater& updater, const std::string& key, int64_t exist_size,
                                           int64_t expect_length, IO::Stream*& input);

 protected:
  const Ref<Log::Logger> log;
};

// Copies and counts so many bytes. False when the updater is stopped, and then the last piece is never written, so the
// output can't be taken for complete. An input that ends before is an EOFException.
bool CopyUntilStopped(const Updater::MPQUpdater& updater, IO::Stream& input, IO::Stream& output, int64_t bytes,
                      Concurrent::AtomicLong& process);

// Chooses the driver of every new updater.
class MPQDriverFactory : public Replaceable<MPQDriverFactory> {
 public:
  static MPQDriverFactory& Instance();

  virtual std::unique_ptr<MPQDriver> CreateDriver(Updater::MPQUpdater& updater);
};

}  // namespace QuarnCore::MPQ
