/*
 * Answers the driver's requests by passing them on: messages to the engine's log, archives and
 * compressed memory to the unzip code, and file hashes to CMD5.
 */
#include "client/adapter/platforms/common_platform.h"

#include "core/text/md5.h"
#include "engine/log/engine_log.h"
#include "resources/archives/driver/unzip.h"

namespace QuarnCore::Hollen3D::Platform {

// Takes no condition and does not stop the caller; it only logs.
void CommonPlatform::Assert(const std::string& msg) {
  Engine::EngineLog::Error(msg);
}

bool CommonPlatform::NativeDecompressFile(MPQ::Updater::MPQUpdater& updater, MPQ::Updater::RemoteFileInfo& zip_file,
                                          MPQ::Updater::RemoteFileInfo& mpq_file,
                                          Concurrent::AtomicLong& current_unzip_bytes) {
  return Zelkin::Unzip::Zelkin_RunUnzipMPQ(updater, zip_file, mpq_file, current_unzip_bytes);
}

bool CommonPlatform::NativeDecompressMemory(std::span<const uint8_t> src, std::span<uint8_t> dst) {
  return Zelkin::Unzip::Zelkin_DecompressZ(src, dst);
}

bool CommonPlatform::NativeGetFileMD5(const std::string& fullname, std::string& md5) {
  md5 = CMD5::OfFile(fullname);
  // A failure leaves as an exception from the line above, before `md5` is assigned.
  return true;
}

}  // namespace QuarnCore::Hollen3D::Platform
