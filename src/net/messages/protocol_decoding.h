#pragma once

#include <exception>
#include <functional>
#include <mutex>
#include <queue>

#include "core/disposable.h"
#include "net/messages/package.h"

namespace QuarnCore::Sandrel {

// Cuts chunks of any size into the packages of the game server. T points to an IRecvMessage and owns it.
//
// `complete` gets each package once it is whole. When its message head can't be read, or `complete` itself fails, it
// gets that package with the error, and decoding goes on with the next. After a package head that is bad or too large
// there is no telling where the next one begins: that is reported too, and all further bytes are ignored.
template <class T>
class ProtocolDecoding : public Disposable {
 public:
  using Alloc = std::function<T()>;
  // May take the package over.
  using Complete = std::function<void(T& package, const std::exception_ptr& error)>;

  ProtocolDecoding(int32_t maxRequestLength, Alloc alloc, Complete complete)
      : maxRequestLength(maxRequestLength), alloc(std::move(alloc)), complete(New<Complete>(std::move(complete))) {}

  // An error that `complete` raises over an error reaches the caller, once the whole chunk is decoded.
  void OnReceived(std::span<const uint8_t> data) {
    while (!data.empty() && !broken_ && !IsDisposed()) {
      if (readed < kHead) {
        ReadHead(data);
      } else if (Fill(data, recv->BufferLength())) {
        Finish();
      }
    }
    if (escaped_) std::rethrow_exception(std::exchange(escaped_, nullptr));
  }
  void OnReceived(const IO::MemoryStream& mem) { OnReceived(mem.Bytes()); }
  void OnReceived(const IO::ByteSegment& mem) { OnReceived(mem.Bytes()); }

 protected:
  // An unfinished package is handed over with an error.
  void Disposing() override {
    if (readed > 0) {
      T package = Take();
      Report(*complete, package, std::make_exception_ptr(EOFException("EOF of stream")));
    }
    escaped_ = nullptr;
    complete = nullptr;
    alloc = nullptr;
  }

 private:
  static constexpr int32_t kHead = IProtocol::FIXED_HEAD_SIZE;

  // Moves bytes from the front of `data` into the package; true when that then has so many.
  bool Fill(std::span<const uint8_t>& data, int32_t length) {
    const size_t count = std::min<size_t>(data.size(), length - readed);
    recv->FillBuffer(data.first(count));
    data = data.subspan(count);
    return (readed += static_cast<int32_t>(count)) == length;
  }

  void ReadHead(std::span<const uint8_t>& data) {
    try {
      if (readed == 0) recv = alloc();
      if (!Fill(data, kHead)) return;
      recv->ReadHead();
      if (recv->PkgLength >= maxRequestLength) FailAtLength(recv->PkgLength, maxRequestLength);
    } catch (...) {
      broken_ = true;
      const Ref<Complete> callback = complete;
      T package = Take();
      Report(*callback, package, std::current_exception());
    }
  }

  void Finish() {
    const Ref<Complete> callback = complete;  // which may dispose this decoder
    T package = Take();
    try {
      package->BeginBody();
      (*callback)(package, nullptr);
    } catch (...) {
      Report(*callback, package, std::current_exception());
    }
  }

  T Take() {
    readed = 0;
    return std::exchange(recv, T());
  }

  void Report(const Complete& callback, T& package, const std::exception_ptr& error) {
    try {
      callback(package, error);
    } catch (...) {
      if (!escaped_) escaped_ = std::current_exception();
    }
  }

  const int32_t maxRequestLength;
  Alloc alloc;
  Ref<Complete> complete;
  T recv{};
  int32_t readed = 0;  // of `recv`, with its head
  bool broken_ = false;
  std::exception_ptr escaped_;
};

// The same behind a queue: any threads hand chunks over, and one at a time decodes them.
template <class T>
class ProtocolDecodingQueue : public Disposable {
 public:
  using Decoding = ProtocolDecoding<T>;

  ProtocolDecodingQueue(int32_t maxRequestLength, typename Decoding::Alloc alloc, typename Decoding::Complete complete)
      : decoding(maxRequestLength, std::move(alloc), std::move(complete)) {}

  void Enqueue(Ref<IO::MemoryStream> mem) {
    RequireArgument(mem, "mem");
    const std::lock_guard guard(lock_);
    recvQueue.push(std::move(mem));
  }

  // After an error the later chunks stay queued.
  void DecodeQueue() {
    while (const Ref<IO::MemoryStream> chunk = TakeOldest()) decoding.OnReceived(*chunk);
  }

 protected:
  void Disposing() override {
    decoding.Dispose();
    const std::lock_guard guard(lock_);
    recvQueue = {};
  }

 private:
  Ref<IO::MemoryStream> TakeOldest() {
    const std::lock_guard guard(lock_);
    if (recvQueue.empty()) return nullptr;
    const Ref<IO::MemoryStream> oldest = std::move(recvQueue.front());
    recvQueue.pop();
    return oldest;
  }

  Decoding decoding;
  std::mutex lock_;
  std::queue<Ref<IO::MemoryStream>> recvQueue;
};

}  // namespace QuarnCore::Sandrel
