#include "resources/http/downloader.h"

#include <chrono>

#include "core/log/exception_ext.h"
#include "core/threading/thread_name.h"

namespace QuarnCore::IO {

Downloader::Downloader(Stream& input, int32_t bufferSize) : input(input) {
  if (bufferSize < 1) throw ArgumentOutOfRangeError("bufferSize");
  io_buffer.resize(bufferSize);
}

void Downloader::Run() {
  const int32_t limit = BytesLimitPerSec;
  const size_t chunk = limit > 0 ? std::min<size_t>(io_buffer.size(), limit) : io_buffer.size();
  try {
    while (!exit && CopyChunk(std::span(io_buffer).first(chunk), static_cast<float>(limit) / 1000)) {
    }
  } catch (...) {
    error.SetValue(std::current_exception());
    ExceptionExt::PrintStackTrace(std::current_exception());
  }
  done = true;
}

bool Downloader::CopyChunk(std::span<uint8_t> room, float bytesPerMS) {
  using std::chrono::milliseconds;
  const auto elapsedMS = [start = std::chrono::steady_clock::now()] {
    const auto elapsed = std::chrono::duration_cast<milliseconds>(std::chrono::steady_clock::now() - start);
    return static_cast<float>(std::max<int64_t>(elapsed.count(), 1));
  };
  const int32_t count = input.Read(room);
  if (count < 1) return false;
  total_readed += count;
  ProcessBytes(room.first(count));

  const float excess = static_cast<float>(count) - bytesPerMS * elapsedMS();
  if (BytesLimitPerSec > 0 && bytesPerMS > 0 && excess > 0) {
    std::this_thread::sleep_for(milliseconds(static_cast<int64_t>(excess / bytesPerMS)));
  }
  currentBytesPerSec = static_cast<float>(count) * 1000 / elapsedMS();
  return true;
}

DownloaderStream::DownloaderStream(Ref<Stream> src, int32_t bufferSize, bool leaveOpen, int32_t trunkSize)
    : leaveOpen(leaveOpen), source(std::move(src)), downloader(*source, trunkSize), maxBufferSize(bufferSize) {
  downloader.BytesLoaded.Subscribe(Bind(this, &DownloaderStream::Downloader_BytesLoaded));
}

void DownloaderStream::Start() {
  const std::lock_guard guard(lock_);
  if (std::exchange(running, true)) throw InvalidOperationError("The downloader has been started already");
  thread = std::thread([this] {
    Threading::NameThisThread("DownloaderStreamTask");
    downloader.Run();
    const std::lock_guard ended(lock_);
    changed_.notify_all();
  });
}

void DownloaderStream::Downloader_BytesLoaded(std::span<const uint8_t> chunk) {
  std::unique_lock guard(lock_);
  if (disposed) return;
  buffers.emplace_back().Write(chunk);
  buffers.back().SetPosition(0);
  currentBufferSize += static_cast<int32_t>(chunk.size());
  changed_.notify_all();
  changed_.wait(guard, [this] { return disposed || buffers.empty() || currentBufferSize < maxBufferSize; });
}

int32_t DownloaderStream::Read(std::span<uint8_t> data) {
  std::unique_lock guard(lock_);
  if (!running) throw InvalidOperationError("Downloader not start !!!");
  changed_.wait(guard, [this] { return !buffers.empty() || disposed || downloader.IsDone(); });
  if (buffers.empty()) return 0;
  const int32_t count = buffers.front().Read(data);
  if (buffers.front().BytesLeft() == 0) buffers.pop_front();
  currentBufferSize -= count;
  changed_.notify_all();
  return count;
}

void DownloaderStream::Stop() {
  downloader.Exit();
  {
    const std::lock_guard guard(lock_);
    disposed = true;
    buffers.clear();
    currentBufferSize = 0;
  }
  changed_.notify_all();
  if (thread.joinable()) thread.join();
}

void DownloaderStream::Dispose() {
  Stop();
  if (!leaveOpen) source->Dispose();
}

}  // namespace QuarnCore::IO
