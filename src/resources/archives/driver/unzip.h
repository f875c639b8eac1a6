#pragma once

#include <span>
#include <string_view>

#include "resources/archives/driver/mpq_driver.h"
#include "resources/archives/updater/mpq_updater.h"

namespace QuarnCore::Zelkin {

namespace Unzip {

// Unpacks a package into its archive file and counts the bytes. The suffix of all packages tells their form: the first
// entry of a ".zip", a gzip stream for ".mgz", a zlib stream for ".z". False when the updater is stopped meanwhile; a
// package that holds fewer bytes than the archive is listed with is an EOFException, and a wrong checksum an IOError.
// The archive is put in place when all of it is right.
bool Zelkin_RunUnzipMPQ(MPQ::Updater::MPQUpdater& updater, const MPQ::Updater::RemoteFileInfo& zip_file,
                        const MPQ::Updater::RemoteFileInfo& mpq_file, Concurrent::AtomicLong& current_unzip_bytes,
                        std::string_view suffix = MPQ::Updater::MPQUpdater::ZIP_EXT);

// Fills `dst` from a zlib stream and gives true; an EOFException when that holds less, an IOError when it is damaged.
bool Zelkin_DecompressZ(std::span<const uint8_t> src, std::span<uint8_t> dst);

}  // namespace Unzip

// A driver whose errors of unpacking reach the updater, and through it the host.
class ZelkinMPQDriver : public MPQ::MPQDriver {
 public:
  using MPQDriver::MPQDriver;

  bool RunUnzipSingle(MPQUpdater& updater, RemoteFileInfo& zip, RemoteFileInfo& mpq, Counter& process) override {
    return Unzip::Zelkin_RunUnzipMPQ(updater, zip, mpq, process);
  }
};

}  // namespace QuarnCore::Zelkin
