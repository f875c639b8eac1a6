#pragma once

#include <future>
#include <stop_token>

#include "core/streams/memory_stream.h"

namespace QuarnCore::IO {

// A task that was stopped before it began.
QUARN_ERROR(OperationCanceledError, Exception);

// The operations of a memory stream as tasks, complete when they are returned. An error is the task's. After a stop was
// asked for nothing happens, and the task ends with OperationCanceledError.
std::future<int32_t> ReadAsync(MemoryStream& stream, const Ref<ByteArray>& buffer, int32_t offset, int32_t count,
                               const std::stop_token& stop = {});
std::future<void> WriteAsync(MemoryStream& stream, const Ref<ByteArray>& buffer, int32_t offset, int32_t count,
                             const std::stop_token& stop = {});
std::future<void> FlushAsync(MemoryStream& stream, const std::stop_token& stop = {});
// Takes the bytes from the position to the end and writes them to `destination`.
std::future<void> CopyToAsync(MemoryStream& stream, Stream& destination, const std::stop_token& stop = {});

}  // namespace QuarnCore::IO
