#include "io/io_stream_object_pool.h"

#include "core/pools/object_pool.h"

namespace QuarnCore::IO {

namespace {

template <class T>
ObjectPool<T>& Pool() {
  static ObjectPool<T> pool;
  return pool;
}

}  // namespace

AutoReleaseInput IOStreamObjectPool::AllocInputAutoRelease(const IExternalizableFactory* factory,
                                                           MemoryStream& stream) {
  auto input = Pool<MemoryInputStream>().Get();
  input->Renew(&stream, factory);
  return input;
}

AutoReleaseOutput IOStreamObjectPool::AllocOutputAutoRelease(const IExternalizableFactory* factory,
                                                             MemoryStream& stream) {
  auto output = Pool<MemoryOutputStream>().Get();
  output->Renew(&stream, factory);
  return output;
}

AutoReleaseOutput IOStreamObjectPool::AllocOutputAutoRelease(const IExternalizableFactory* factory) {
  auto output = Pool<MemoryOutputStream>().Get();
  output->Renew(nullptr, factory);
  return output;
}

AutoStream IOStreamObjectPool::AllocAutoRelease(const IExternalizableFactory* factory) {
  auto parts = Pool<AutoStreamParts>().Get();
  parts->buffer.SetLength(0);
  parts->input.Renew(&parts->buffer, factory);
  parts->output.Renew(&parts->buffer, factory);
  return AutoStream(std::move(parts));
}

AutoStream IOStreamObjectPool::AllocAutoRelease(const IExternalizableFactory* factory, std::span<const uint8_t> data) {
  AutoStream stream = AllocAutoRelease(factory);
  stream.Buffer().Write(data);
  stream.Flip();
  return stream;
}

}  // namespace QuarnCore::IO
