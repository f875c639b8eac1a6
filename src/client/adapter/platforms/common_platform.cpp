#include "client/adapter/platforms/common_platform.h"

#include "core/text/md5.h"
#include "engine/log/engine_log.h"
#include "engine/not_available.h"
#include "io/files/file_stream.h"

namespace QuarnCore::Hollen3D::Platform {

void CommonPlatform::Assert(const std::string& msg) {
  Engine::EngineLog::Error(msg);
}

bool CommonPlatform::NativeDecompressFile(MPQ::Updater::MPQUpdater&, MPQ::Updater::RemoteFileInfo&,
                                          MPQ::Updater::RemoteFileInfo&, Concurrent::AtomicLong&) {
  Engine::FailNotAvailable("Unpacking a package");
}

bool CommonPlatform::NativeDecompressMemory(std::span<const uint8_t>, std::span<uint8_t>) {
  Engine::FailNotAvailable("Unpacking a package");
}

bool CommonPlatform::NativeGetFileMD5(const std::string& fullname, std::string& md5) {
  IO::FileStream file(fullname, IO::FileStream::Access::Read);
  md5 = CMD5::CalculateMD5(file);
  return true;
}

}  // namespace QuarnCore::Hollen3D::Platform
