/*
 * Runs each memory stream operation on the calling thread before the function returns, and hands
 * back a future that already holds the result or the error.
 */
#include "core/streams/memory_stream_async.h"

namespace QuarnCore::IO {

namespace {

template <class F>
auto Completed(const std::stop_token& stop, const F& act) {
  // The task stores whatever the lambda throws, so an error comes out of get() on the future, not
  // out of this call. The captures by reference hold because task() runs before this function
  // returns.
  std::packaged_task task([&] {
    if (stop.stop_requested()) throw OperationCanceledError("A task was canceled.");
    return act();
  });
  task();
  return task.get_future();
}

}  // namespace

std::future<int32_t> ReadAsync(MemoryStream& stream, const Ref<ByteArray>& buffer, int32_t offset, int32_t count,
                               const std::stop_token& stop) {
  return Completed(stop, [&] { return stream.Read(buffer, offset, count); });
}

std::future<void> WriteAsync(MemoryStream& stream, const Ref<ByteArray>& buffer, int32_t offset, int32_t count,
                             const std::stop_token& stop) {
  return Completed(stop, [&] { stream.Write(buffer, offset, count); });
}

std::future<void> FlushAsync(MemoryStream& stream, const std::stop_token& stop) {
  return Completed(stop, [&] { stream.Flush(); });
}

std::future<void> CopyToAsync(MemoryStream& stream, Stream& destination, const std::stop_token& stop) {
  return Completed(stop, [&] {
    // Past the end BytesLeft is negative; without the clamp the cast would make it a huge size.
    const auto left = static_cast<size_t>(std::max<int64_t>(stream.BytesLeft(), 0));
    const uint8_t* bytes = stream.TryTake(left);
    if (left > 0) destination.Write({bytes, left});
  });
}

}  // namespace QuarnCore::IO
