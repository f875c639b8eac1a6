#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "core/threading/atomic_number.h"
#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::MPQ::Updater {
class MPQUpdater;
class MPQUpdaterListener;
class RemoteFileInfo;
}  // namespace QuarnCore::MPQ::Updater

namespace QuarnCore::Hollen3D::Platform {

// What the engine driver needs of the operating system, from any thread. The driver makes the class of the running
// platform by its full name, so that class is described, with this base, and stands in a registered module.
class IHollenPlatform : public Object {
 public:
  virtual void Assert(const std::string& msg) = 0;
  // Of the volume that holds the path, in bytes.
  virtual int64_t GetAvaliableSpace(const std::string& path) = 0;
  virtual int64_t GetTotalSpace(const std::string& path) = 0;
  // Unpacks a package that an updater has downloaded into its archive file, and adds the bytes to the counter.
  virtual bool NativeDecompressFile(MPQ::Updater::MPQUpdater& updater, MPQ::Updater::RemoteFileInfo& zip_file,
                                    MPQ::Updater::RemoteFileInfo& mpq_file,
                                    Concurrent::AtomicLong& current_unzip_bytes) = 0;
  virtual bool NativeDecompressMemory(std::span<const uint8_t> src, std::span<uint8_t> dst) = 0;
  virtual bool NativeGetFileMD5(const std::string& fullname, std::string& md5) = 0;

  QUARN_DESCRIBED(IHollenPlatform);
};

}  // namespace QuarnCore::Hollen3D::Platform
