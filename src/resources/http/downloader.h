#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

#include "core/event.h"
#include "core/streams/forward_stream.h"
#include "core/threading/atomic_reference.h"

namespace QuarnCore::IO {

// Reads a stream chunk by chunk, hands each to its subscribers, and keeps below a speed if asked. `Run` is called once;
// everything else from any thread.
class Downloader {
 public:
  // The input outlives the run, and is never closed here.
  Downloader(Stream& input, int32_t bufferSize);
  virtual ~Downloader() = default;

  // Until the input ends, `Exit` is called or an error occurs, which is logged and kept.
  void Run();
  // The run ends after the chunk under way.
  void Exit() { exit = true; }

  float CurrentBytePerSec() const { return currentBytesPerSec; }
  int64_t BytesReaded() const { return total_readed; }
  std::exception_ptr Error() const { return error.Value(); }
  bool IsDone() const { return done; }

  // None below 1. A run keeps the rate that it began with; a change only switches its throttle off and on.
  std::atomic<int32_t> BytesLimitPerSec{0};
  // On the running thread. The bytes are valid during the call.
  Event<std::span<const uint8_t>> BytesLoaded;

 protected:
  virtual void ProcessBytes(std::span<const uint8_t> chunk) { BytesLoaded(chunk); }

 private:
  bool CopyChunk(std::span<uint8_t> room, float bytesPerMS);

  Stream& input;
  std::vector<uint8_t> io_buffer;
  std::atomic<float> currentBytesPerSec{0};
  std::atomic<int64_t> total_readed{0};
  Concurrent::AtomicReference<std::exception_ptr> error;
  std::atomic<bool> done{false};
  std::atomic<bool> exit{false};
};

// A downloader on a thread of its own, read as a stream. A slow reader holds the copying up: less than the bound and
// one chunk is ever buffered. A transfer that fails just ends the stream; `Error` tells.
class DownloaderStream : public ForwardStream {
 public:
  DownloaderStream(Ref<Stream> src, int32_t bufferSize, bool leaveOpen, int32_t trunkSize);
  ~DownloaderStream() override { Stop(); }

  void Start();
  // Waits for a chunk, and never reads past its end.
  int32_t Read(std::span<uint8_t> data) override;
  void SetPosition(int64_t) override {}
  // Waits for a read of the source that is under way.
  void Dispose() override;

  bool CanRead() const { return true; }
  bool CanSeek() const { return false; }
  bool CanWrite() const { return false; }
  float CurrentBytePerSec() const { return downloader.CurrentBytePerSec(); }
  int64_t BytesReaded() const { return downloader.BytesReaded(); }
  std::exception_ptr Error() const { return downloader.Error(); }
  bool IsDone() const { return downloader.IsDone(); }
  int32_t BytesLimitPerSec() const { return downloader.BytesLimitPerSec; }
  void SetBytesLimitPerSec(int32_t value) { downloader.BytesLimitPerSec = value; }
  int32_t CurrentBufferSize() const { return currentBufferSize; }

 protected:
  const bool leaveOpen;

 private:
  void Downloader_BytesLoaded(std::span<const uint8_t> chunk);
  void Stop();

  const Ref<Stream> source;
  Downloader downloader;
  const int32_t maxBufferSize;

  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<MemoryStream> buffers;
  std::atomic<int32_t> currentBufferSize{0};
  bool disposed = false;
  bool running = false;
  std::thread thread;
};

}  // namespace QuarnCore::IO
