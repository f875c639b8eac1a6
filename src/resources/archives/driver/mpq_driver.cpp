#include "resources/archives/driver/mpq_driver.h"

#include "core/log/logger.h"
#include "core/text/join.h"
#include "core/text/md5.h"
#include "engine/platform/device.h"
#include "io/files/file_stream.h"
#include "io/io_util.h"
#include "resources/archives/driver/unzip.h"
#include "resources/archives/updater/mpq_updater.h"
#include "resources/http/web_client.h"

namespace QuarnCore::MPQ {

MPQDriver::MPQDriver(Updater::MPQUpdater& updater) : log(updater.GetLogger()) {}

int64_t MPQDriver::GetAvaliableSpace(const std::string& path) {
  return Engine::Device::FreeBytes(path);
}

int64_t MPQDriver::GetTotalSpace(const std::string& path) {
  return Engine::Device::TotalBytes(path);
}

bool MPQDriver::RunGetFileMD5(const std::string& fullname, std::string& md5) {
  md5 = CMD5::OfFile(fullname);
  return true;
}

bool MPQDriver::RunUnzipSingle(MPQUpdater& updater, RemoteFileInfo& zip, RemoteFileInfo& mpq, Counter& process) {
  try {
    return Zelkin::Unzip::Zelkin_RunUnzipMPQ(updater, zip, mpq, process);
  } catch (const std::exception& error) {
    log->Error(error.what(), error);
    return false;
  }
}

bool MPQDriver::RunDownloadSingle(MPQUpdater& updater, RemoteFileInfo& inf, int64_t exist_size, int64_t need_bytes,
                                  Counter& process) {
  IO::FileStream file(inf.file, IO::FileStream::Access::Write);
  file.SetPosition(file.Length());
  IO::Stream* input = nullptr;
  const Ref<Http::WebClient> client = connect_url(updater, inf.key, exist_size, need_bytes, input);
  const bool whole = CopyUntilStopped(updater, *input, file, need_bytes, process);
  file.Dispose();
  client->Dispose();
  return whole;
}

Ref<Http::WebClient> MPQDriver::connect_url(MPQUpdater& updater, const std::string& key, int64_t exist_size,
                                            int64_t expect_length, IO::Stream*& input) {
  for (const std::string& root : updater.UrlRoots()) {
    const std::string url = Http::WebClient::FormatPath(root + key);
    try {
      const auto client = New<Http::WebClient>(url);
      client->TimeoutMS = updater.DownloadTimeoutSEC * 1000;
      if (exist_size > 0) client->Request.Params.Put("Range", "bytes=" + std::to_string(exist_size) + "-");
      input = client->Connect();
      if (!input) std::rethrow_exception(client->Error());
      const Http::HttpResponse& response = *client->Response();
      // A page that tells of an error may happen to be as long as the file.
      if (response.ContentLength == expect_length && response.IsSuccess()) return client;
      throw IOError("下载HTTP.ContentLength尺寸不匹配 : " + std::to_string(response.ContentLength) + "\n" + url + "\n" +
                    response.Status);
    } catch (const std::exception& error) {
      input = nullptr;
      log->Error("下载出错 : " + url + "\n  " + error.what(), error);
    }
  }
  throw IOError("Can not connect to download root : " + CUtils::ListToString(updater.UrlRoots(), ", "));
}

bool CopyUntilStopped(const Updater::MPQUpdater& updater, IO::Stream& input, IO::Stream& output, int64_t bytes,
                      Concurrent::AtomicLong& process) {
  const auto progress = [&](int32_t count) {
    process += count;
    return !updater.IsDisposing();
  };
  return IO::IOUtil::ReadTo(input, output, bytes, progress,
                            static_cast<int32_t>(std::clamp<int64_t>(bytes, 1, 1 << 20)));
}

MPQDriverFactory& MPQDriverFactory::Instance() {
  return CurrentOr<MPQDriverFactory>();
}

std::unique_ptr<MPQDriver> MPQDriverFactory::CreateDriver(Updater::MPQUpdater& updater) {
  return std::make_unique<MPQDriver>(updater);
}

}  // namespace QuarnCore::MPQ
