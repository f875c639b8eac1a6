/*
 * Lends typed memory streams from pools that the whole process shares, one pool for each pooled
 * type. A loan is renewed with the caller's factory before it is handed out, because a pooled
 * object still carries the settings of its last use. Readers and writers are lent singly, or as a
 * pair over one common buffer.
 */
#include "io/io_stream_object_pool.h"

#include "core/pools/object_pool.h"

namespace QuarnCore::IO {

namespace {

template <class T>
ObjectPool<T>& Pool() {
  static auto& pool = *new ObjectPool<T>;  // threads may borrow until the process ends
  return pool;
}

template <class T>
Loan<T> Renewed(const IExternalizableFactory* factory, MemoryStream* stream) {
  auto loan = Pool<T>().Get();
  loan->Renew(stream, factory);
  return loan;
}

}  // namespace

AutoReleaseInput IOStreamObjectPool::AllocInputAutoRelease(const IExternalizableFactory* factory,
                                                           MemoryStream& stream) {
  return Renewed<MemoryInputStream>(factory, &stream);
}

AutoReleaseOutput IOStreamObjectPool::AllocOutputAutoRelease(const IExternalizableFactory* factory,
                                                             MemoryStream& stream) {
  return Renewed<MemoryOutputStream>(factory, &stream);
}

AutoReleaseInput IOStreamObjectPool::AllocInputAutoRelease(const IExternalizableFactory* factory) {
  return Renewed<MemoryInputStream>(factory, nullptr);
}

AutoReleaseOutput IOStreamObjectPool::AllocOutputAutoRelease(const IExternalizableFactory* factory) {
  return Renewed<MemoryOutputStream>(factory, nullptr);
}

AutoStream IOStreamObjectPool::AllocAutoRelease(const IExternalizableFactory* factory) {
  auto parts = Pool<AutoStreamParts>().Get();
  // The buffer may still hold the bytes of the previous loan.
  parts->buffer.SetLength(0);
  parts->input.Renew(&parts->buffer, factory);
  // Reader and writer share one buffer and so one position: after writing, Flip is needed before
  // the same bytes can be read.
  parts->output.Renew(&parts->buffer, factory);
  return AutoStream(std::move(parts));
}

AutoStream IOStreamObjectPool::AllocAutoRelease(const IExternalizableFactory* factory, std::span<const uint8_t> data) {
  AutoStream stream = AllocAutoRelease(factory);
  stream.Buffer().Write(data);
  // Writing 10 bytes leaves the position at 10, where the reader would find nothing; this takes it
  // back to 0.
  stream.Flip();
  return stream;
}

}  // namespace QuarnCore::IO
