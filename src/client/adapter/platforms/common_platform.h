#pragma once

#include "resources/driver/hollen_platform.h"

namespace QuarnCore::Hollen3D::Platform {

// What every platform does in the same way; they differ in how they learn of space.
class CommonPlatform : public IHollenPlatform {
 public:
  // An error in the engine's log.
  void Assert(const std::string& msg) override;
  bool NativeDecompressFile(MPQ::Updater::MPQUpdater& updater, MPQ::Updater::RemoteFileInfo& zip_file,
                            MPQ::Updater::RemoteFileInfo& mpq_file,
                            Concurrent::AtomicLong& current_unzip_bytes) override;
  bool NativeDecompressMemory(std::span<const uint8_t> src, std::span<uint8_t> dst) override;
  // An IOError when the file cannot be read.
  bool NativeGetFileMD5(const std::string& fullname, std::string& md5) override;
};

}  // namespace QuarnCore::Hollen3D::Platform
