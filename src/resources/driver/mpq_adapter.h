/*
 * Connects package updaters to the platform service. The factory, which the driver holds in force,
 * makes an adapter for an updater, and the adapter passes questions of space, MD5 and unpacking
 * on. The service is looked up at each call, so an adapter made before SetDirver still uses the
 * one set later.
 */
#pragma once

#include "resources/archives/driver/mpq_driver.h"
#include "resources/driver/hollen_driver.h"

namespace QuarnCore::Hollen3D::Impl {

// A package driver that leaves all but the download to the platform service.
class HollenDriver::MPQAdapter final : public MPQ::MPQDriver {
 public:
  using MPQDriver::MPQDriver;

  int64_t GetAvaliableSpace(const std::string& path) override { return Platform()->GetAvaliableSpace(path); }
  int64_t GetTotalSpace(const std::string& path) override { return Platform()->GetTotalSpace(path); }
  // While the dummy is in place, this and the unpacking below throw NotImplementedError instead of
  // returning false.
  bool RunGetFileMD5(const std::string& fullname, std::string& md5) override {
    return Platform()->NativeGetFileMD5(fullname, md5);
  }
  bool RunUnzipSingle(MPQUpdater& updater, RemoteFileInfo& zip, RemoteFileInfo& mpq, Counter& process) override {
    return Platform()->NativeDecompressFile(updater, zip, mpq, process);
  }
};

class HollenDriver::MPQAdapterFactory : public MPQ::MPQDriverFactory {
 public:
  // Each call makes a new adapter bound to that updater, and the caller owns it.
  std::unique_ptr<MPQ::MPQDriver> CreateDriver(MPQ::Updater::MPQUpdater& updater) override {
    return std::make_unique<MPQAdapter>(updater);
  }
};

}  // namespace QuarnCore::Hollen3D::Impl
